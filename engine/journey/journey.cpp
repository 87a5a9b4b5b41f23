/*
 * Plays a written journey against the running world. PlayJourney cuts the text into lines and
 * gives the words of each to one Player, whose Step picks the action by its verb. Actions find
 * elements by path, inject input and run frames, and those that wait repeat their test after each
 * frame until it holds or m_Patience is used up. Errors in the log are measured against m_Errors,
 * a count that the Player keeps from line to line. A failure is thrown as an exception, to which
 * PlayJourney adds the source and the line's number.
 */
#include "engine/journey/journey.h"

#include <charconv>
#include <filesystem>
#include <functional>
#include <optional>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"
#include "engine/platform/platform.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

constexpr double kFrame = 1.0 / 30;
constexpr double kPatience = 20; // seconds that a step may wait
// At 1/30 s a frame, the moving part of a drag takes 0.4 s.
constexpr int kDragFrames = 12;

// --- Words.

std::vector<std::string> SplitWords(std::string_view line)
{
	std::vector<std::string> words;
	size_t i = 0;
	while(true) {
		// The cast matters for bytes above 127, as in UTF-8 text: std::isspace must not be given a
		// negative char. A carriage return before the line's end counts as space too.
		while(i < line.size() && std::isspace(static_cast<unsigned char>(line[i])))
			i++;
		// A # starts a comment only where a word could start, so "a#b" stays one word. A blank
		// line gives no words at all.
		if(i == line.size() || line[i] == '#')
			return words;
		std::string word;
		// Quotes let a word hold spaces or be empty; there is no way to escape one inside. In `tap
		// "My Button"` the quotes are at 4 and 14, so the word is the 9 characters from 5, and
		// reading goes on at 15.
		if(line[i] == '"') {
			size_t end = line.find('"', i + 1);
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

double ToNumber(const std::string &word)
{
	double number = 0;
	auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
	// The number must fill the whole word, so "12x" fails, and so does an empty word.
	if(error != std::errc() || end != word.data() + word.size())
		throw JourneyFailed("'" + word + "' is no number");
	return number;
}

// "90s", "15m", "8h", "2d"
double ToSeconds(const std::string &word)
{
	static const std::vector<std::pair<char, double>> units = {{'s', 1}, {'m', 60}, {'h', 3600}, {'d', 86400}};
	// The last letter is the unit and the rest the number: "8h" gives 8 * 3600 = 28800. A number
	// without a unit fits none of them and fails.
	for(auto [letter, seconds] : units)
		if(word.ends_with(letter))
			return ToNumber(word.substr(0, word.size() - 1)) * seconds;
	throw JourneyFailed("'" + word + "' is no time like 8h");
}

// --- Elements.

std::vector<std::string_view> SplitPath(std::string_view path)
{
	std::vector<std::string_view> names;
	while(!path.empty()) {
		size_t slash = path.find('/');
		// Leading, trailing and doubled slashes leave empty names, which are dropped. The others
		// point into the path, so its text must live as long as they do.
		if(std::string_view name = path.substr(0, slash); !name.empty())
			names.push_back(name);
		path = slash == path.npos ? std::string_view() : path.substr(slash + 1);
	}
	return names;
}

// Whether the names lead up from this object; "..." skips any number of objects.
bool FitsPath(const Object *object, const std::vector<std::string_view> &names, size_t count)
{
	// No names left means a fit, whatever lies above, so a path may begin below any root. Asked
	// before the null test, because a path from the root itself ends with no object left.
	if(count == 0)
		return true;
	if(!object)
		return false;
	std::string_view name = names[count - 1];
	if(name == "..." || name == "…") {
		// Tries the rest of the path at this object and then at each parent, so "..." can skip
		// none, one or many.
		for(const Object *above = object; above; above = above->GetParent().get())
			if(FitsPath(above, names, count - 1))
				return true;
		return count == 1;
	}
	return object->GetName() == name && FitsPath(object->GetParent().get(), names, count - 1);
}

Rect ScreenRect()
{
	const Screen &screen = GetScreen();
	return {0, 0, float(screen.width), float(screen.height)};
}

// The part of an element that lies on the screen and in the scrolled views around it.
Rect VisiblePart(const Object &object)
{
	// The caller makes sure that the object has a Layout. The result is empty in width or height
	// when nothing is left in view.
	Rect part = object.Layout()->GetScreenRect().Overlap(ScreenRect());
	for(const Object *at = &object; at; at = at->GetParent()) {
		// The object's own mask is left out, as it cuts what lies below it.
		if(Handle<Mask> mask = at->Get<Mask>(); at != &object && mask && mask->IsEnabled() && at->Layout())
			part = part.Overlap(at->Layout()->GetScreenRect());
		// Comes after the mask test, so a mask on the lifted canvas itself still cuts, but those
		// further up do not.
		if(Handle<Canvas> canvas = at->Get<Canvas>(); canvas && canvas->GetOrder() != 0)
			break; // lifted out of them
	}
	return part;
}

bool IsShown(const Object &object)
{
	if(!object.IsActive())
		return false;
	// Without a Layout there is no rectangle to measure, so being active is enough.
	if(!object.Layout())
		return true;
	bool fades = true; // with the groups above it
	for(Obj above = const_cast<Object *>(&object); above; above = above->GetParent()) {
		Handle<Canvas> canvas = above->Get<Canvas>();
		Handle<CanvasGroup> group = above->Get<CanvasGroup>();
		// A disabled canvas hides the element from any height; a faded group does so only while
		// fades still holds.
		if((canvas && !canvas->IsEnabled()) || (fades && group && group->IsEnabled() && group->GetAlpha() <= 0))
			return false;
		// Turned off after this group's alpha was tested, so the group itself still counts and
		// just those above it are ignored.
		fades = fades && !(group && group->IgnoresParents());
	}
	Rect part = VisiblePart(object);
	return part.width > 0 && part.height > 0;
}

// Where a finger would touch it.
Vec2 TouchPoint(const Object &object)
{
	// Aims at what is left in view, so an element half scrolled away is not touched outside its
	// mask.
	if(object.Layout())
		return VisiblePart(object).Center();
	if(Handle<Camera> camera = Camera::Main())
		return Vec2(camera->WorldToScreen(object.GetPosition()));
	return ScreenRect().Center();
}

// --- The player.

class Player {
public:
	// Errors logged before the journey are already in the count and do not fail it.
	Player(JourneyGame *game, std::string pictures) : m_Game(game), m_Pictures(std::move(pictures)) { m_Errors = ErrorCount(); }

	// Needs at least one word; PlayJourney skips empty lines. `within` sets the patience for one
	// step, since it goes back to kPatience at the start of the next: from `within 600 see
	// "Result"`, 600 is taken and `see "Result"` is played.
	void Play(const std::vector<std::string> &words)
	{
		size_t first = 0;
		m_Patience = kPatience;
		if(words[0] == "within") {
			m_Patience = ToNumber(Word(words, 1));
			first = 2;
		}
		std::vector<std::string> rest(words.begin() + std::ptrdiff_t(first), words.end());
		Step(Word(rest, 0), rest);
		// Frame checks the log too, but a step such as start or restart may log an error without
		// running one.
		if(ErrorCount() != m_Errors)
			throw JourneyFailed("the game logged an error: " + LastError());
	}

private:
	// Turns a missing argument into a failed step instead of a read past the end.
	static const std::string &Word(const std::vector<std::string> &words, size_t index)
	{
		if(index >= words.size())
			throw JourneyFailed("the step is not complete");
		return words[index];
	}

	void Step(const std::string &verb, const std::vector<std::string> &words)
	{
		// Word 0 is the verb, so arguments count from 1.
		auto word = [&words](size_t index) -> const std::string & { return Word(words, index); };
		if(verb == "start")
			Start(words);
		else if(verb == "see")
			Await("it is not shown", [&] { return bool(FindShown(word(1))); });
		else if(verb == "gone")
			Await("it is still shown", [&] { return !AnyShown(word(1)); });
		else if(verb == "text")
			AwaitText(word(1), word(2));
		else if(verb == "tap")
			Tap(word(1));
		else if(verb == "type")
			Type(word(1), word(2));
		else if(verb == "drag")
			Drag(word(1), word(2));
		else if(verb == "scroll")
			Scroll(word(1), float(ToNumber(word(2))));
		else if(verb == "key")
			PressKey(word(1));
		else if(verb == "wait")
			Wait(ToNumber(word(1)));
		else if(verb == "error")
			AwaitError(word(1));
		else if(verb == "service") {
			if(!m_Game || !m_Game->SwitchService(word(1), word(2)))
				throw JourneyFailed("no service '" + word(1) + "' that can be set to '" + word(2) + "'");
		} else if(verb == "advance") {
			// Sets the calendar time, while Wait and Becomes measure RealTime. "2d" moves it by
			// 172800 seconds.
			Clock &clock = World::Get().Clock;
			clock.SetUtc(clock.UtcNow().AddSeconds(ToSeconds(word(1))));
		} else if(verb == "restart" || verb == "kill")
			Game().Restart(verb == "restart");
		else if(verb == "picture")
			TakePicture(word(1));
		else
			throw JourneyFailed("nobody knows how to '" + verb + "'");
	}

	JourneyGame &Game()
	{
		if(!m_Game)
			throw JourneyFailed("there is no game to start");
		return *m_Game;
	}

	void Start(const std::vector<std::string> &words)
	{
		JourneyOptions options;
		for(size_t i = 1; i < words.size(); i++) {
			// Splits at the first equals sign, so a value may contain more: "a=b=c" is option "a"
			// with the value "b=c".
			size_t equals = words[i].find('=');
			if(equals == std::string::npos)
				throw JourneyFailed("'" + words[i] + "' is no option like language=Kor");
			options.emplace_back(words[i].substr(0, equals), words[i].substr(equals + 1));
		}
		Game().Start(options);
	}

	// --- Waiting.

	void Frame()
	{
		World::Get().Frame(kFrame);
		// AwaitError lifts this check while it waits, or the error it wants would end the journey.
		if(ErrorCount() != m_Errors && !m_ExpectsError)
			throw JourneyFailed("the game logged an error: " + LastError());
	}

	void Wait(double seconds)
	{
		// Half a frame less keeps rounding from adding a frame: for 1 second the end is at 0.983,
		// which 29 frames (0.967) miss and 30 reach, even if their sum falls just short of 1.
		double end = World::Get().Clock.RealTime() + seconds - kFrame / 2;
		while(World::Get().Clock.RealTime() < end)
			Frame();
	}

	// Plays on until the test holds; false when patience ends first.
	bool Becomes(const std::function<bool()> &test)
	{
		double end = World::Get().Clock.RealTime() + m_Patience;
		// The test comes before the first frame, so what already holds costs no time, and it is
		// asked once more after the last frame. An exception from the test ends the wait at once.
		while(!test()) {
			if(World::Get().Clock.RealTime() >= end)
				return false;
			Frame();
		}
		return true;
	}

	void Await(const char *complaint, const std::function<bool()> &test)
	{
		if(!Becomes(test))
			throw JourneyFailed(complaint);
	}

	// FindShown throws when two elements fit; for `gone` that still means that something is shown.
	static bool AnyShown(const std::string &path)
	{
		try {
			return bool(FindShown(path));
		} catch(const JourneyFailed &) {
			return true;
		}
	}

	void AwaitText(const std::string &path, const std::string &expected)
	{
		std::string last = "nothing";
		bool reads = Becomes([&] {
			// Looked up anew for each test, since the game may replace the element between frames.
			Obj element = FindShown(path);
			Handle<Text> text = element ? element->GetBelow<Text>() : nullptr;
			// Kept for the complaint, which names the last text read even if the element has
			// vanished since.
			if(text)
				last = "'" + text->GetText() + "'";
			return text && text->GetText().find(expected) != std::string::npos;
		});
		if(!reads)
			throw JourneyFailed("it reads " + last);
	}

	void AwaitError(const std::string &expected)
	{
		m_ExpectsError = true;
		Await("no such error was logged",
		      [&] { return ErrorCount() > m_Errors && LastError().find(expected) != std::string::npos; });
		m_ExpectsError = false;
		// Takes the expected error into the count, or the check at the end of Play would fail the
		// step. An error from an earlier step cannot satisfy this one, as it would have ended the
		// journey there.
		m_Errors = ErrorCount();
	}

	// --- Touching.

	// Waits until a touch at the element's place would reach it.
	Vec2 AwaitReachable(const std::string &path)
	{
		Vec2 point{0};
		std::string blocker = "it is not shown";
		bool reachable = Becomes([&] {
			Obj element = FindShown(path);
			if(!element)
				return false;
			// The point comes from the very test that succeeds, with no frame after it, so the
			// touch goes where the hit test looked.
			point = TouchPoint(*element);
			Obj hit = HitTest(point);
			blocker = hit ? "'" + hit->GetPath() + "' lies over it" : "touches are locked there, or pass through";
			return hit && hit->IsBelow(element);
		});
		if(!reachable)
			throw JourneyFailed(blocker);
		return point;
	}

	// One frame of a finger on a phone, else of the mouse and its button.
	void Touch(Vec2 point, TouchPhase phase)
	{
		if(IsPhone())
			input::InjectTouch(0, point, phase);
		else if(phase == TouchPhase::Moved)
			input::InjectMouseMove(point);
		else
			input::InjectMouse(point, phase == TouchPhase::Began);
		// Gives each phase a frame of its own, so that press and release do not fall into the same
		// one.
		Frame();
	}

	void Tap(const std::string &path)
	{
		// Both touches use this point, even if the element moves under the first.
		Vec2 point = AwaitReachable(path);
		Touch(point, TouchPhase::Began);
		Touch(point, TouchPhase::Ended);
	}

	void Type(const std::string &path, const std::string &text)
	{
		Tap(path);
		Handle<InputField> field = FindShown(path)->GetBelow<InputField>();
		if(!field)
			throw JourneyFailed("it is no input field");
		// What stands there goes first, one letter a key.
		PressKey("End");
		while(!field->GetText().empty()) {
			size_t before = field->GetText().size();
			PressKey("Backspace");
			// Without this a field that refuses the key would keep the loop going for good.
			if(field->GetText().size() == before)
				throw JourneyFailed("its text cannot be deleted");
		}
		// Goes in as one piece of typed text, not key by key, so it may hold letters that FindKey
		// has no key for.
		input::InjectText(text);
		Frame();
	}

	void Drag(const std::string &from, const std::string &to)
	{
		Vec2 start = AwaitReachable(from);
		// Unlike the start, the target is not waited for. Its point is fixed before the press, so
		// it does not follow a target that moves.
		Obj target = FindShown(to);
		if(!target)
			throw JourneyFailed("'" + to + "' is not shown");
		Vec2 end = TouchPoint(*target);
		Touch(start, TouchPhase::Began);
		// Starts at 1 because the press was already at the start, and ends exactly on the target:
		// from x 0 to 120 the moves go to 10, 20 and so on up to 120.
		for(int i = 1; i <= kDragFrames; i++)
			Touch(Lerp(start, end, float(i) / kDragFrames), TouchPhase::Moved);
		Touch(end, TouchPhase::Ended);
	}

	void Scroll(const std::string &path, float notches)
	{
		// The wheel's event carries no place, so the pointer has to be over the element first.
		input::InjectMouseMove(AwaitReachable(path));
		input::InjectWheel({0, notches});
		Frame();
		Frame();
	}

	void PressKey(const std::string &name)
	{
		Key key = FindKey(name);
		if(key == Key::None)
			throw JourneyFailed("there is no key '" + name + "'");
		// Down and up get a frame each.
		input::InjectKey(key, true);
		Frame();
		input::InjectKey(key, false);
		Frame();
	}

	void TakePicture(const std::string &name)
	{
		Device *device = Device::Get();
		if(!device)
			throw JourneyFailed("nothing can be drawn on this machine");
		std::filesystem::path file = std::filesystem::path(m_Pictures) / name;
		std::filesystem::create_directories(file.parent_path());
		// An old picture of that name would make the check below pass although nothing was
		// written.
		std::filesystem::remove(file);
		device->RequestPicture(file.string());
		// The request is made before this frame, and the file must exist when it is over.
		Frame();
		if(!std::filesystem::exists(file))
			throw JourneyFailed("the picture was not written");
		CheckTexts();
	}

	// A text that grew, or is longer in another language, is cut off at the end of its rectangle.
	static void CheckTexts()
	{
		for(const Obj &root : World::Get().AllRoots())
			for(const Handle<Text> &text : root->GetAllBelow<Text>())
				if(text->IsActive() && IsShown(text->GetObject()) && !text->HasRoom())
					throw JourneyFailed("'" + text->GetText() + "' has no room in '" + text->GetObject().GetPath() + "'");
	}

	// Not owned, and null when the journey runs without a game.
	JourneyGame *m_Game;
	std::string m_Pictures;
	double m_Patience = kPatience;
	// The errors already accounted for; a different count in the log means a new one.
	int m_Errors = 0;
	bool m_ExpectsError = false;
};

} // namespace

Obj FindShown(std::string_view path)
{
	std::vector<std::string_view> names = SplitPath(path);
	if(names.empty())
		throw JourneyFailed("the path is empty");
	Obj found;
	auto walk = [&](auto &&self, const Obj &object) -> void {
		if(!object->IsActive())
			return;
		// The last name is compared first, which rules out most objects before any parents are
		// climbed.
		if(object->GetName() == names.back() && FitsPath(object, names, names.size()) && IsShown(*object)) {
			if(found)
				throw JourneyFailed("two shown elements fit: '" + found->GetPath() + "' and '" + object->GetPath() + "'");
			// The search does not stop here, so that a second match is noticed.
			found = object;
		}
		for(const Obj &child : object->Children())
			self(self, child);
	};
	for(const Obj &root : World::Get().AllRoots())
		walk(walk, root);
	return found;
}

void PlayJourney(std::string_view journey, std::string_view source, JourneyGame *game, const std::string &pictureFolder)
{
	Player player(game, pictureFolder);
	// Blank lines and comments count as well, so the number agrees with a text editor's.
	for(int number = 1; !journey.empty(); number++) {
		size_t end = journey.find('\n');
		std::string line(journey.substr(0, end));
		// The last line may lack a line break; the rest then becomes empty and the loop ends.
		journey = end == journey.npos ? std::string_view() : journey.substr(end + 1);
		try {
			std::vector<std::string> words = SplitWords(line);
			if(!words.empty())
				player.Play(words);
		} catch(const std::exception &failure) {
			// Catches any standard exception, so a file system error names its line too.
			throw JourneyFailed(std::string(source) + ":" + std::to_string(number) + ": " + line + ": " + failure.what());
		}
	}
}

} // namespace engine
