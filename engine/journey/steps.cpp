// The steps that every journey knows; journey.h shows how they are written.

#include <filesystem>

#include "engine/core/world.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/journey/player.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

using Player = JourneyPlayer;
using Words = JourneyWords;

constexpr int kDragFrames = 12;
constexpr float kPinchRadius = 80;   // pixels from the middle to each finger, at first
constexpr double kTapInterval = 0.3; // of "tap until"

// --- The run

// "90s", "15m", "8h", "2d"
double ToSeconds(const std::string &word)
{
	// The last letter picks the factor: "15m" is 15 * 60 = 900 seconds. A word that ends in none
	// of these letters, a bare "90" for one, is refused below.
	static const std::vector<std::pair<char, double>> units = {{'s', 1}, {'m', 60}, {'h', 3600}, {'d', 86400}};
	for(auto [letter, seconds] : units)
		if(word.ends_with(letter))
			return ToNumber(word.substr(0, word.size() - 1)) * seconds;
	throw JourneyFailed("'" + word + "' is no time like 8h");
}

void Start(Player &player, const Words &words)
{
	JourneyOptions options;
	for(const std::string &word : words) {
		const size_t equals = word.find('=');
		if(equals == std::string::npos)
			throw JourneyFailed("'" + word + "' is no option like language=Kor");
		options.emplace_back(word.substr(0, equals), word.substr(equals + 1));
	}
	player.Game().Start(options);
}

void SwitchService(Player &player, const Words &words)
{
	if(!player.Game().SwitchService(words[0], words[1]))
		throw JourneyFailed("no service '" + words[0] + "' that can be set to '" + words[1] + "'");
}

void Advance(Player &, const Words &words)
{
	// Moves the world's clock on from what it reads now. No frame is played here, so the game
	// meets the new time in the frames of later steps.
	Clock &clock = World::Get().Clock;
	clock.SetUtc(clock.UtcNow().AddSeconds(ToSeconds(words[0])));
}

void SetFrames(Player &player, const Words &words)
{
	if(words[0] != "even" && words[0] != "uneven")
		throw JourneyFailed("frames are 'even' or 'uneven'");
	const unsigned seed = words.size() > 1 ? unsigned(ToNumber(words[1])) : 1;
	player.SetFrames(words[0] == "even" ? std::nullopt : std::optional(UnevenFrames(seed)));
}

// --- Looking

// Only what is drawn in the world can be shown and yet lie beside the picture.
bool IsInPicture(const Object &object)
{
	// An object with a layout gets no camera here and so counts as in the picture, as does one
	// without renderers below it. For the rest one visible part is enough.
	const Handle<Camera> camera = object.Layout() ? nullptr : Camera::Main();
	const std::vector<Handle<Renderer>> parts = object.GetAllBelow<Renderer>();
	return !camera || parts.empty() ||
	       std::ranges::any_of(parts, [&](const Renderer *part) { return camera->Sees(part->GetBounds()); });
}

bool Sees(const std::string &path)
{
	const Obj found = FindShown(path);
	return found && IsInPicture(*found);
}

bool AnyShown(const std::string &path)
{
	// A search that ends in JourneyFailed counts as shown: Gone keeps waiting and "tap until"
	// stops tapping, where Sees alone would pass the failure on.
	try {
		return Sees(path);
	} catch(const JourneyFailed &) {
		return true;
	}
}

void See(Player &player, const Words &words)
{
	player.Await("it is not shown", [&] { return Sees(words[0]); });
}

void Gone(Player &player, const Words &words)
{
	// An object drawn in the world also counts as gone once the camera no longer sees it, even if
	// it still exists.
	player.Await("it is still shown", [&] { return !AnyShown(words[0]); });
}

void AwaitText(Player &player, const std::string &path, const std::function<bool(const std::string &)> &fits)
{
	// Keeps the latest reading for the complaint; it stays "nothing" when no text turned up at
	// all. The element is looked up anew in each test, so one that is replaced meanwhile is picked
	// up.
	std::string last = "nothing";
	const bool reads = player.Becomes([&] {
		Obj element = FindShown(path);
		Handle<Text> text = element ? element->GetBelow<Text>() : nullptr;
		if(text)
			last = "'" + text->GetText() + "'";
		return text && fits(WithPlainSpaces(text->GetText()));
	});
	if(!reads)
		throw JourneyFailed("it reads " + last);
}

void Contains(Player &player, const Words &words)
{
	AwaitText(player, words[0], [&](const std::string &text) {
		// Words broken up by tags are found once those are stripped; a search for the tag itself
		// succeeds in the raw text.
		return text.find(words[1]) != text.npos || StripTags(text).find(words[1]) != text.npos;
	});
}

void Reads(Player &player, const Words &words)
{
	AwaitText(player, words[0], [&](const std::string &text) { return StripTags(text) == words[1]; });
}

// "Lv. 1,250 / 3,000" gives 1250, and so does it with narrow spaces in place of the commas.
std::optional<double> FirstNumber(std::string text)
{
	for(std::string_view sign : {",", "\u202F"})
		for(size_t at; (at = text.find(sign)) != text.npos;)
			text.erase(at, sign.size());
	const size_t first = text.find_first_of("0123456789");
	if(first == text.npos)
		return std::nullopt;
	// Reading from the first digit stops where the number ends, so "1250 / 3000" gives 1250. A
	// minus lies before that digit and is put back by hand: "-12" is read as 12, then multiplied
	// by -1.
	return std::stod(text.substr(first)) * (first > 0 && text[first - 1] == '-' ? -1 : 1);
}

void Number(Player &player, const Words &words)
{
	AwaitText(player, words[0], [&](const std::string &text) {
		const std::optional<double> number = FirstNumber(StripTags(text));
		return number && Compares(*number, words[1], ToNumber(words[2]));
	});
}

// A template rather than an argument, because JourneyStep takes a plain function pointer, which
// cannot carry a value along.
template<bool wanted>
void Enabled(Player &player, const Words &words)
{
	player.Await(wanted ? "no such control is enabled" : "no such control is disabled", [&] {
		Obj element = FindShown(words[0]);
		Handle<Control> control = element ? element->GetBelow<Control>() : nullptr;
		// A missing control fails both tests, so "disabled" too waits for one that is shown.
		return control && control->IsInteractable() == wanted;
	});
}

// A text that grew, or is longer in another language, is cut off at the end of its rectangle.
void CheckTexts()
{
	for(const Obj &root : World::Get().AllRoots())
		for(const Handle<Text> &text : root->GetAllBelow<Text>())
			if(text->IsActive() && IsShown(text->GetObject()) && !text->HasRoom())
				throw JourneyFailed("'" + text->GetText() + "' has no room in '" + text->GetObject().GetPath() + "'");
}

void TakePicture(Player &player, const Words &words)
{
	Device *device = Device::Get();
	if(!device)
		throw JourneyFailed("nothing can be drawn on this machine");
	const std::string file = player.PathInPictures(words[0]);
	// A picture left by an earlier run would pass the test for existence below, even if nothing
	// was written this time.
	std::filesystem::remove(file);
	device->RequestPicture(file);
	player.Frame();
	if(!std::filesystem::exists(file))
		throw JourneyFailed("the picture was not written");
	// Comes last, so the picture is already there to look at when a text without room ends the
	// journey.
	CheckTexts();
}

// --- Keys

void SetKey(Player &player, const std::string &name, bool down)
{
	const Key key = FindKey(name);
	if(key == Key::None)
		throw JourneyFailed("there is no key '" + name + "'");
	// Each change of the key gets a frame of its own, so a strike shows the game down and up in
	// separate frames.
	input::InjectKey(key, down);
	player.Frame();
}

void StrikeKey(Player &player, const std::string &name)
{
	SetKey(player, name, true);
	SetKey(player, name, false);
}

// write "Nelson": wherever the caret is.
void Write(Player &player, const Words &words)
{
	// The last word is the text for both callers: "write" has that one word, "type" has the path
	// before it.
	input::InjectText(words.back());
	player.Frame();
}

void Type(Player &player, const Words &words)
{
	player.Tap(player.AwaitReachable(words[0]));
	Handle<InputField> field = FindShown(words[0])->GetBelow<InputField>();
	if(!field)
		throw JourneyFailed("it is no input field");
	// What stands there goes first, one letter a key.
	StrikeKey(player, "End");
	while(!field->GetText().empty()) {
		// If the size stays the same the field does not take the key, and without this comparison
		// the loop would run for ever.
		const size_t before = field->GetText().size();
		StrikeKey(player, "Backspace");
		if(field->GetText().size() == before)
			throw JourneyFailed("its text cannot be deleted");
	}
	Write(player, words);
}

// --- Touching

void Tap(Player &player, const Words &words)
{
	if(words.size() == 1)
		return player.Tap(player.AwaitReachable(words[0]));
	if(words.size() != 3 || words[1] != "until")
		throw JourneyFailed("only 'until' and a path may follow");
	double next = 0;
	player.Await("'" + words[2] + "' is not shown", [&] {
		// The test does the tapping itself. It looks for the awaited element first, so nothing is
		// tapped when that is shown already.
		if(AnyShown(words[2]))
			return true;
		Vec2 point{0};
		std::string blocker;
		// Asks whether a touch would get through now instead of waiting for it, so the awaited
		// element is still looked for while the way is blocked. The interval counts from taps, not
		// from blocked attempts.
		if(const double now = World::Get().Clock.RealTime(); now >= next && Player::CanReach(words[0], point, blocker)) {
			player.Tap(point);
			next = now + kTapInterval;
		}
		return false;
	});
}

void Hold(Player &player, const Words &words)
{
	const Vec2 point = player.AwaitReachable(words[0]);
	player.Touch(point, TouchPhase::Began);
	player.Wait(ToNumber(words[1]));
	player.Touch(point, TouchPhase::Ended);
}

void Hover(Player &player, const Words &words)
{
	input::InjectMouseMove(player.AwaitReachable(words[0]));
	player.Frame();
}

// finger down "Card", finger to @9,9, finger up @9,9: a drag with other steps in between.
void Finger(Player &player, const Words &words)
{
	if(words[0] != "down" && words[0] != "to" && words[0] != "up")
		throw JourneyFailed("a finger goes 'down', 'to' or 'up'");
	const TouchPhase phase = words[0] == "down" ? TouchPhase::Began : words[0] == "to" ? TouchPhase::Moved : TouchPhase::Ended;
	player.Touch(player.AwaitReachable(words[1]), phase);
}

Vec2 DragEnd(Vec2 start, const std::string &to)
{
	if(to.starts_with('@'))
		return ToScreenPoint(to);
	// An offset from the start. The plus is cut off, the minus kept as part of the number:
	// "+10,-5" becomes "@10,-5", and "-30,0" becomes "@-30,0".
	if(to.starts_with('+') || to.starts_with('-'))
		return start + ToScreenPoint("@" + to.substr(to.starts_with('+')));
	Obj target = FindShown(to);
	if(!target)
		throw JourneyFailed("'" + to + "' is not shown");
	return TouchPoint(*target);
}

int ToButton(const std::string &word)
{
	if(word != "right" && word != "middle")
		throw JourneyFailed("'" + word + "' is neither the right nor the middle button");
	return word == "right" ? 1 : 2;
}

void Drag(Player &player, const Words &words)
{
	const int button = words.size() > 2 ? ToButton(words[2]) : 0;
	// Both ends are settled before the finger goes down, the start first because an offset counts
	// from it. A target that moves during the drag is not followed.
	const Vec2 start = player.AwaitReachable(words[0]), end = DragEnd(start, words[1]);
	player.Touch(start, TouchPhase::Began, button);
	for(int i = 1; i <= kDragFrames; i++)
		player.Touch(Lerp(start, end, float(i) / kDragFrames), TouchPhase::Moved);
	player.Touch(end, TouchPhase::Ended, button);
}

void Pinch(Player &player, const Words &words)
{
	const Vec2 middle = player.AwaitReachable(words[0]);
	// The second word is a factor: 2 takes each finger from 80 to 160 pixels from the middle, 0.5
	// takes it to 40.
	const float last = kPinchRadius * float(ToNumber(words[1]));
	auto touch = [&](float radius, TouchPhase phase) {
		// Both fingers are set before the frame is played. Player's Touch plays a frame for one
		// finger, so two calls would move them one after the other.
		input::InjectTouch(0, middle - Vec2(radius, 0), phase);
		input::InjectTouch(1, middle + Vec2(radius, 0), phase);
		player.Frame();
	};
	touch(kPinchRadius, TouchPhase::Began);
	for(int i = 1; i <= kDragFrames; i++)
		touch(Lerp(kPinchRadius, last, float(i) / kDragFrames), TouchPhase::Moved);
	touch(last, TouchPhase::Ended);
}

void TurnWheel(Player &player, Vec2 point, float notches)
{
	input::InjectMouseMove(point);
	input::InjectWheel({0, notches});
	player.Frame();
	player.Frame();
}

void Scroll(Player &player, const Words &words) { TurnWheel(player, player.AwaitReachable(words[0]), float(ToNumber(words[1]))); }

// A notch at a time from the list's beginning, each time until it has come to rest.
void FindRow(Player &player, const Words &words)
{
	constexpr float kToTheBeginning = 1000;
	const Vec2 point = player.AwaitReachable(words[0]);
	Handle<ScrollRect> list = FindShown(words[0])->GetBelow<ScrollRect>();
	if(!list)
		throw JourneyFailed("it is no list");
	// Answers whether the list ended up elsewhere; false on the way down means that it has reached
	// its end. The loop plays frames until two readings in a row agree.
	auto roll = [&](float notches) {
		const Vec2 before = list->GetNormalisedPosition();
		TurnWheel(player, point, notches);
		for(Vec2 last = before; last != list->GetNormalisedPosition(); player.Frame())
			last = list->GetNormalisedPosition();
		return before != list->GetNormalisedPosition();
	};
	// With a list "Friends" whose content object is named "Content", the row "Nelson" is sought as
	// "Friends/.../Content/[Nelson]".
	const std::string row = words[0] + "/.../" + list->GetContent()->GetObject().GetName() + "/[" + words[1] + "]";
	// A row already in view is left where it is. Otherwise the list first goes to its beginning,
	// so that single notches from there pass all the rows.
	if(!AnyShown(row))
		roll(kToTheBeginning);
	while(!AnyShown(row))
		if(!roll(-1))
			throw JourneyFailed("no row has that text");
}

constexpr size_t kAny = 99;
// Verb, fewest words, most words, function. The functions index their words relying on these
// limits, and those with optional words look at the number themselves, so a limit and its function
// have to change together.
const JourneyStep s_Steps[] = {
        {"start", 0, kAny, Start},
        {"restart", 0, 0, [](Player &player, const Words &) { player.Game().Restart(true); }},
        {"kill", 0, 0, [](Player &player, const Words &) { player.Game().Restart(false); }},
        {"include", 1, 1, [](Player &player, const Words &words) { player.Include(words[0]); }},
        {"service", 2, 2, SwitchService},
        {"advance", 1, 1, Advance},
        {"frames", 1, 2, SetFrames},
        {"wait", 1, 1, [](Player &player, const Words &words) { player.Wait(ToNumber(words[0])); }},
        {"error", 1, 1, [](Player &player, const Words &words) { player.AwaitError(words[0]); }},
        {"excuse", 1, 1, [](Player &player, const Words &words) { player.Excuse(words[0]); }},
        {"see", 1, 1, See},
        {"gone", 1, 1, Gone},
        {"text", 2, 2, Contains},
        {"reads", 2, 2, Reads},
        {"number", 3, 3, Number},
        {"enabled", 1, 1, Enabled<true>},
        {"disabled", 1, 1, Enabled<false>},
        {"picture", 1, 1, TakePicture},
        {"key", 1, 1, [](Player &player, const Words &words) { StrikeKey(player, words[0]); }},
        {"press", 1, 1, [](Player &player, const Words &words) { SetKey(player, words[0], true); }},
        {"release", 1, 1, [](Player &player, const Words &words) { SetKey(player, words[0], false); }},
        {"type", 2, 2, Type},
        {"write", 1, 1, Write},
        {"tap", 1, 3, Tap},
        {"hold", 2, 2, Hold},
        {"hover", 1, 1, Hover},
        {"finger", 2, 2, Finger},
        {"drag", 2, 3, Drag},
        {"pinch", 2, 2, Pinch},
        {"scroll", 2, 2, Scroll},
        {"find", 2, 2, FindRow},
};

} // namespace
} // namespace engine
