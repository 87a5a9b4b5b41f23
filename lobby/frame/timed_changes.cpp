// Changes of interface elements over time: fades, colours, sizes, turns, typing, counting.

#include "engine/data/format.h"
#include "engine/text/utf8.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/manager_ui.h"

namespace {

// One of the two halves of a toggle, which therefore takes 0.15 seconds in all.
constexpr float kToggleStep = 0.075f;

// Ends on exactly the second value.
template<class T>
T Between(T start, T end, float t)
{
	return t >= 1 ? end : Lerp(start, end, t);
}

// A text cut into its letters and the colour tags between them.
struct Letter {
	std::string text;
	// Put before the letter when it is shown, so a tag is never typed out character by character.
	std::string tagsBefore;
	bool insideRun = false;
};

// "<color=red>Hi</color>!" gives "H" with the opening tag before it, "i", and "!" with the closing
// tag before it; only "H" and "i" are inside the run. Tags after the last letter belong to no
// letter and are dropped, which is why _TextEffect closes an open run itself.
std::vector<Letter> SplitLetters(std::string_view text)
{
	constexpr std::string_view open = "<color", close = "</color>";
	std::vector<Letter> letters;
	std::string tags;
	bool inside = false;
	for(size_t i = 0; i < text.size();) {
		bool opens = text.substr(i, open.size()) == open, closes = text.substr(i, close.size()) == close;
		size_t end = text.find('>', i);
		// A tag that lacks its ">" is not taken as one and is split into letters like other text.
		if((opens || closes) && end != text.npos) {
			tags += text.substr(i, end + 1 - i);
			inside = opens;
			i = end + 1;
			continue;
		}
		size_t size = FindLetter(text.substr(i), 1);
		// The exchange also empties the collected tags, so that each goes to one letter only.
		letters.push_back({std::string(text.substr(i, size)), std::exchange(tags, {}), inside});
		i += size;
	}
	return letters;
}

} // namespace

// Drives every tween: t grows by the frame's share of the whole time and is capped, so the last
// call of show gets exactly 1. With a time of 0.5 a frame of 0.1 seconds adds 0.2. A time of zero
// or less gives a single call with 1.
Routine Manager_UI::_Change(float time, bool realTime, bool canSkip, Change show)
{
	for(float t = 0; t < 1;) {
		const Clock &clock = World::Get().Clock;
		t = time > 0 ? std::min(t + (realTime ? clock.RealDelta() : clock.Delta()) / time, 1.f) : 1;
		// The flag is only read here, so one skip can finish several running changes.
		if(canSkip && m_isSkip)
			t = 1;
		show(t);
		co_await NextFrame();
	}
}

void Manager_UI::TweenAlpha(Handle<CanvasGroup> group, float start, float end, float time)
{
	// The values are captured by copy because the routine outlives this call, and the handle is
	// tested at each step because the element may vanish meanwhile.
	StartRoutine(_Change(time, true, true, [=](float t) {
		if(group)
			group->SetAlpha(Between(start, end, t));
	}));
}

void Manager_UI::TweenAlpha(Handle<Image> image, float start, float end, float time)
{
	// Red, green and blue are read now and written again at each step, so a colour set from
	// elsewhere during the fade is overwritten.
	TweenColor(image, image->GetColor().WithAlpha(start), image->GetColor().WithAlpha(end), time);
}

void Manager_UI::TweenAlpha(Handle<Text> text, float start, float end, float time)
{
	TweenColor(text, text->GetColor().WithAlpha(start), text->GetColor().WithAlpha(end), time);
}

void Manager_UI::TweenColor(Handle<Image> image, Color start, Color end, float time)
{
	StartRoutine(_Change(time, true, true, [=](float t) {
		if(image)
			image->SetColor(Between(start, end, t));
	}));
}

void Manager_UI::TweenColor(Handle<Text> text, Color start, Color end, float time)
{
	StartRoutine(_Change(time, true, true, [=](float t) {
		if(text)
			text->SetColor(Between(start, end, t));
	}));
}

void Manager_UI::TweenScale(Obj element, Vec3 start, Vec3 end, float time)
{
	StartRoutine(_Change(time, true, true, [=](float t) {
		if(element)
			element->SetLocalScale(Between(start, end, t));
	}));
}

void Manager_UI::TweenRotation(Obj target, Quat start, Quat end, float time)
{
	// Unlike the fades and scalings, a turn follows the game's clock and cannot be skipped.
	StartRoutine(_Change(time, false, false, [=](float t) {
		// A quaternion and its negative are the same rotation, so the sign is flipped where needed
		// to turn the shorter way. The weighted sum is shorter than one and must be normalized.
		if(target)
			target->SetLocalRotation(t >= 1 ? end
			                                : glm::normalize(start * (1 - t) + (glm::dot(start, end) < 0 ? -end : end) * t));
	}));
}

void Manager_UI::ShakeUI(Obj target, float amount, float interval, float time)
{
	StartRoutine(_ShakeUI(target, amount, interval, time));
}

Routine Manager_UI::_ShakeUI(Obj target, float amount, float interval, float time)
{
	Vec3 home = target->GetLocalPosition();
	float timer = 0;
	int jumps = 0;
	do {
		timer += World::Get().Clock.Delta();
		// The first jump comes at once, then one is due per interval: with 0.05 at 0, 0.05 and 0.1
		// seconds, but never more than one a frame.
		if(timer >= interval * float(jumps)) {
			target->SetLocalPosition({EffectRandom().Range(-amount, amount), EffectRandom().Range(-amount, amount), 0});
			jumps++;
		}
		co_await NextFrame();
	} while(target && timer <= time);
	if(target)
		target->SetLocalPosition(home);
}

void Manager_UI::TextEffect(Handle<Text> text, std::string curstring, float countpersecond)
{
	StartRoutine(_TextEffect(text, std::move(curstring), countpersecond));
}

// At most one letter a frame. A space is never shown on its own: the letter after it follows
// without a pause. A colour run grows inside its tags.
Routine Manager_UI::_TextEffect(Handle<Text> text, std::string curstring, float countpersecond)
{
	std::vector<Letter> letters = SplitLetters(curstring);
	float interval = 1 / countpersecond, timer = 0;
	std::string shown;
	text->SetText("");
	for(size_t i = 0; i < letters.size() && text;) {
		timer += World::Get().Clock.Delta();
		// The skip is used up here, and the whole text appears with its own tags.
		if(m_isSkip) {
			m_isSkip = false;
			text->SetText(curstring);
			co_return;
		}
		// With 20 letters a second, letter i is due after i times 0.05 seconds, so the first
		// appears at once.
		if(timer >= interval * float(i)) {
			shown += letters[i].tagsBefore + letters[i].text;
			bool isSpace = letters[i].text == " ", open = letters[i].insideRun;
			i++;
			// Moves the clock on by one letter, which makes the letter after the space due in the
			// next frame.
			if(isSpace)
				timer += interval;
			// A space at the very end has no letter to wait for and is shown itself. The closing
			// tag goes only into the displayed text; the collected one keeps its run open for the
			// next letter.
			if(!isSpace || i == letters.size())
				text->SetText(open ? shown + "</color>" : shown);
		}
		co_await NextFrame();
	}
}

void Manager_UI::NumberCounting(Handle<Text> text, std::string str, int start, int end, float time)
{
	// With nothing to count, the text is left as it is, without even the prefix.
	if(start == end)
		return;
	StartRoutine(_Change(time, false, true, [=](float t) {
		// Counting in double keeps large numbers exact where a float would round them, and the
		// difference cannot overflow an int.
		if(text)
			text->SetText(str + Format(t >= 1 ? end : start + (double(end) - start) * t, "n0"));
	}));
}

void Manager_UI::ScrollinertiaCancel(Handle<ScrollRect> scrollRect) { scrollRect->SetVelocity(Vec2(0)); }

void Manager_UI::TextSet(Handle<Text> text, const std::string &Value) { text->SetText(Value); }

void Manager_UI::TextSet(Handle<Text> text, const std::string &Value, Color TextColor)
{
	text->SetText(Value);
	text->SetColor(TextColor);
}

void Manager_UI::CircleButtonClick(Obj Target) { StartRoutine(_CircleButtonClick(Target)); }

// The circle shrinks to a dot, or the dot grows to the circle.
Routine Manager_UI::_CircleButtonClick(Obj Target)
{
	const InputHold hold;
	Obj before = Target->Find("Image_Circle"), after = Target->Find("Image_Dot");
	// The dot's scale is the only record of the state. It works because a finished shrink writes
	// exactly zero, and the input hold lasts until both halves are over.
	if(after->GetLocalScale() != kZero)
		std::swap(before, after);
	TweenScale(before, kOne, Vec3(1.5f), kToggleStep);
	co_await Seconds(kToggleStep);
	TweenScale(before, Vec3(1.5f), kZero, kToggleStep);
	TweenAlpha(after->Get<Image>(), 0, 1, kToggleStep);
	TweenScale(after, Vec3(0.5f), kOne, kToggleStep);
	co_await Seconds(kToggleStep);
}
