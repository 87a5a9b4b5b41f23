/*
 * Plays journeys with steps that register themselves. A JourneyStep enters its verb, its limits of
 * words and its function in the table of KnownSteps, and JourneyPlayer::Play looks the verb up
 * there. PlayAll feeds it line by line and is entered again by Include for shared steps, with
 * m_Sources as the stack of texts being played. Waiting and touching all pass through Frame, which
 * advances the world, notices StopJourney and checks the log against m_Errors.
 */
#include "engine/journey/player.h"

#include <csignal>
#include <filesystem>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/data/json.h"
#include "engine/data/parse.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/platform/platform.h"
#include "engine/ui/pointer.h"

namespace engine {
namespace {

constexpr double kFrame = 1.0 / 30;
constexpr double kPatience = 20; // seconds that a step may wait

// Of a type that a signal handler may write. Nothing sets it back, so a later journey in the same
// process stops at its first frame too.
volatile std::sig_atomic_t s_IsStopped = false;

// The limits count the words after the verb.
struct KnownStep {
	size_t fewestWords, mostWords;
	JourneyStep::Play play;
};

// Created at the first call, so that a JourneyStep with static lifetime can register before this
// file's own statics are set up.
std::map<std::string, KnownStep> &KnownSteps()
{
	static std::map<std::string, KnownStep> steps;
	return steps;
}

std::vector<std::string> SplitWords(std::string_view line)
{
	std::vector<std::string> words;
	size_t i = 0;
	while(true) {
		while(i < line.size() && std::isspace(static_cast<unsigned char>(line[i])))
			i++;
		if(i == line.size() || line[i] == '#')
			return words;
		std::string word;
		// Either kind of quote ends only at its own kind, so '"hi" there' in single quotes keeps
		// the double ones.
		if(line[i] == '"' || line[i] == '\'') {
			size_t end = line.find(line[i], i + 1);
			if(end == line.npos)
				throw JourneyFailed("a quotation mark is missing");
			word = line.substr(i + 1, end - i - 1);
			i = end + 1;
		} else
			while(i < line.size() && !std::isspace(static_cast<unsigned char>(line[i])))
				word += line[i++];
		words.push_back(std::move(word));
	}
}

double ToCoordinate(const std::string &word, int whole)
{
	// "50%" of a screen 1280 wide is 640; without the sign the number is taken as it is.
	return word.ends_with('%') ? ToNumber(word.substr(0, word.size() - 1)) * whole / 100 : ToNumber(word);
}

} // namespace

JourneyStep::JourneyStep(const char *verb, size_t fewestWords, size_t mostWords, Play play)
{
	// A verb registered again replaces the earlier entry.
	KnownSteps()[verb] = {fewestWords, mostWords, play};
}

double ToNumber(const std::string &word)
{
	double number = 0;
	if(!ParseNumber(word, number))
		throw JourneyFailed("'" + word + "' is no number");
	return number;
}

// Expects the leading @, which CanReach checks. Two numbers are a point on the screen, three a
// point in the world, which needs a main camera.
Vec2 ToScreenPoint(const std::string &place)
{
	const std::vector<std::string_view> parts = Split(std::string_view(place).substr(1), ',');
	const JourneyWords numbers(parts.begin(), parts.end());
	if(numbers.size() == 2)
		return Vec2(ToCoordinate(numbers[0], GetScreen().width), ToCoordinate(numbers[1], GetScreen().height));
	if(numbers.size() != 3 || !Camera::Main())
		throw JourneyFailed("'" + place + "' is no place on the screen or before a camera");
	const Vec3 point = Camera::Main()->WorldToScreen(Vec3(ToNumber(numbers[0]), ToNumber(numbers[1]), ToNumber(numbers[2])));
	// A point behind the camera would still project to some place, so it becomes (-1, -1), which
	// CanReach refuses as off the screen.
	return point.z < 0 ? Vec2(-1) : Vec2(point);
}

bool Compares(double value, const std::string &sign, double with)
{
	const std::pair<const char *, bool> results[] = {{"=", value == with},  {"!=", value != with}, {"<", value < with},
	                                                 {"<=", value <= with}, {">", value > with},   {">=", value >= with}};
	// An unknown sign falls through to the failure below. "=" compares exactly, without tolerance.
	for(auto [known, result] : results)
		if(sign == known)
			return result;
	throw JourneyFailed("'" + sign + "' compares nothing");
}

JourneyPlayer::JourneyPlayer(JourneyGame *game, std::string pictureFolder)
    : m_Game(game), m_Pictures(std::move(pictureFolder)), m_Errors(ErrorCount())
{}

std::string JourneyPlayer::PathInPictures(const std::string &name) const
{
	// An absolute name replaces the picture folder instead of going below it. Folders in the name
	// are created on the way.
	const std::filesystem::path path = std::filesystem::path(m_Pictures) / name;
	std::filesystem::create_directories(path.parent_path());
	return path.string();
}

void JourneyPlayer::PlayAll(std::string_view steps, const std::string &source)
{
	m_Sources.push_back(source);
	for(int number = 1; !steps.empty(); number++) {
		const size_t end = steps.find('\n');
		const std::string line(steps.substr(0, end));
		steps = end == steps.npos ? std::string_view() : steps.substr(end + 1);
		try {
			const size_t played = m_Played.size();
			if(JourneyWords words = SplitWords(line); !words.empty())
				Play(std::move(words));
			// m_Played collects the lines as they were played. An include has by now added the
			// shared file's lines, so its own line is left out; had it added none, the line itself
			// would be kept.
			if(m_Played.size() == played)
				m_Played += line + "\n";
		} catch(const std::exception &failure) {
			// For shared steps this wraps twice, so the message names the line of the include
			// first and then the line inside the shared file.
			throw JourneyFailed(source + ":" + std::to_string(number) + ": " + line + ": " + failure.what());
		}
	}
	m_Sources.pop_back();
}

void JourneyPlayer::Include(const std::string &name)
{
	namespace fs = std::filesystem;
	// Starts from the journey's own folder, even for an include inside shared steps, and takes the
	// nearest match on the way up. The loop ends at the file system's root, which has no relative
	// part.
	for(fs::path folder = fs::absolute(m_Sources.front()).parent_path(); folder.has_relative_path();
	    folder = folder.parent_path()) {
		const std::string file = fs::proximate(folder / "shared" / (name + ".steps")).string();
		// Looks only at texts still being played, so the same steps may be included twice in a row
		// but not from within themselves.
		if(std::find(m_Sources.begin(), m_Sources.end(), file) != m_Sources.end())
			throw JourneyFailed("it includes itself");
		if(fs::exists(file))
			return PlayAll(ReadFile(file), file);
	}
	throw JourneyFailed("there are no such shared steps");
}

void JourneyPlayer::Play(JourneyWords words)
{
	m_Patience = kPatience;
	// `within 600 see "Result"` sets 600 seconds and leaves `see "Result"`. With no step behind
	// the number, "within" itself is looked up as a verb.
	if(words[0] == "within" && words.size() > 2) {
		m_Patience = ToNumber(words[1]);
		words.erase(words.begin(), words.begin() + 2);
	}
	// Looked up before the verb is erased, so that the step's function gets its arguments from 0.
	const auto known = KnownSteps().find(words[0]);
	if(known == KnownSteps().end())
		throw JourneyFailed("nobody knows how to '" + words[0] + "'");
	words.erase(words.begin());
	const KnownStep &step = known->second;
	if(words.size() < step.fewestWords)
		throw JourneyFailed("the step is not complete");
	if(words.size() > step.mostWords)
		throw JourneyFailed("'" + words[step.mostWords] + "' is left over");
	step.play(*this, words);
	// Catches errors that a step logged without running a frame.
	CheckLog();
}

JourneyGame &JourneyPlayer::Game() const
{
	if(!m_Game)
		throw JourneyFailed("there is no game behind this journey");
	return *m_Game;
}

// --- Waiting

void JourneyPlayer::CheckLog()
{
	if(ErrorCount() == m_Errors || m_ExpectsError)
		return;
	// An empty m_Excused excuses nothing; it is tested first because find would see it in any
	// text. Only the latest error is compared.
	if(m_Excused.empty() || LastError().find(m_Excused) == std::string::npos)
		throw JourneyFailed("the game logged an error: " + LastError());
	// Moves the count past the excused error, so that it is not judged again at the next check.
	m_Errors = ErrorCount();
}

void JourneyPlayer::Frame()
{
	// Checked before the world moves on, so a stop takes effect between frames and not inside one.
	if(s_IsStopped)
		throw JourneyFailed("the journey was stopped");
	World::Get().Frame(m_UnevenFrames ? m_UnevenFrames->Next() : kFrame);
	CheckLog();
}

void JourneyPlayer::Wait(double seconds)
{
	// The half frame absorbs rounding: with even frames, 1 second ends after 30 and not 31.
	const double end = World::Get().Clock.RealTime() + seconds - kFrame / 2;
	while(World::Get().Clock.RealTime() < end)
		Frame();
}

bool JourneyPlayer::Becomes(const std::function<bool()> &test)
{
	const double end = World::Get().Clock.RealTime() + m_Patience;
	while(!test()) {
		if(World::Get().Clock.RealTime() >= end)
			return false;
		Frame();
	}
	return true;
}

void JourneyPlayer::Await(const std::string &complaint, const std::function<bool()> &test)
{
	if(!Becomes(test))
		throw JourneyFailed(complaint);
}

void JourneyPlayer::AwaitError(const std::string &expected)
{
	m_ExpectsError = true;
	Await("no such error was logged", [&] { return ErrorCount() > m_Errors && LastError().find(expected) != std::string::npos; });
	m_ExpectsError = false;
	// Without this the expected error would still count as new in the CheckLog that ends Play.
	m_Errors = ErrorCount();
}

// --- Touching

bool JourneyPlayer::CanReach(const std::string &place, Vec2 &point, std::string &blocker)
{
	if(place.starts_with('@')) {
		point = ToScreenPoint(place);
		blocker = "it is not on the screen";
		// A place given by @ is only checked against the screen's bounds, edges included; no hit
		// test asks what lies there.
		return point.x >= 0 && point.y >= 0 && point.x <= float(GetScreen().width) && point.y <= float(GetScreen().height);
	}
	Obj element = FindShown(place);
	if(!element) {
		blocker = "it is not shown";
		return false;
	}
	point = TouchPoint(*element);
	Obj hit = HitTest(point);
	// Filled in even when the touch gets through; AwaitReachable reads it only after a failure.
	blocker = hit ? "'" + hit->GetPath() + "' lies over it" : "touches are locked there, or pass through";
	return hit && hit->IsBelow(element);
}

// Tests the place anew after each frame, so an element that slides in is touched where it stands
// when it can first be reached.
Vec2 JourneyPlayer::AwaitReachable(const std::string &place)
{
	Vec2 point{0};
	std::string blocker;
	if(!Becomes([&] { return CanReach(place, point, blocker); }))
		throw JourneyFailed(blocker);
	return point;
}

void JourneyPlayer::Touch(Vec2 point, TouchPhase phase, int button)
{
	// A finger has no buttons, so button counts only for a press or release of the mouse.
	if(IsPhone())
		input::InjectTouch(0, point, phase);
	else if(phase == TouchPhase::Moved)
		input::InjectMouseMove(point);
	else
		input::InjectMouse(point, phase == TouchPhase::Began, button);
	Frame();
}

void JourneyPlayer::Tap(Vec2 point)
{
	Touch(point, TouchPhase::Began);
	Touch(point, TouchPhase::Ended);
}

void StopJourney() { s_IsStopped = true; }

void PlayJourney(std::string_view journey, std::string_view source, JourneyGame *game, const std::string &pictureFolder)
{
	JourneyPlayer(game, pictureFolder).PlayAll(journey, std::string(source));
}

} // namespace engine
