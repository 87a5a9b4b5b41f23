/*
 * Moves a value of an interface element from an origin to a target over time. Each SetTween method
 * wraps its element in an access object that can read, write and tell whether the element is still
 * there, and passes it to Start, which either writes the target at once or starts Run as a routine
 * of its own. Run works on whatever type the access object names; Blend supplies the arithmetic,
 * and bools are switched at the end. Running tweens share m_SkipCheck, which OnStep renews.
 */
#include "core/kit/tween_ui.h"

#include "engine/data/format.h"
#include "engine/input/input.h"

COMPONENT(TweenUI)

namespace {

// What a tween changes: a value of one type on one thing.
template<class Target, class T, T (*Read)(Target &), void (*Write)(Target &, T)>
struct Property {
	using Value = T;
	Handle<Target> target;

	// Run asks this after each frame and ends the tween once the target is gone.
	explicit operator bool() const { return bool(target); }
	T Get() const { return Read(*target); }
	void Set(T value) const { Write(*target, value); }
};

bool GetActive(Object &object) { return object.IsActiveSelf(); }
void SetActive(Object &object, bool active) { object.SetActive(active); }
bool IsShown(Canvas &canvas) { return canvas.IsEnabled(); }
void Show(Canvas &canvas, bool enabled) { canvas.SetEnabled(enabled); }
Vec3 GetPosition(Object &object) { return object.GetLocalPosition(); }
void SetPosition(Object &object, Vec3 position) { object.SetLocalPosition(position); }
Vec3 GetScale(Object &object) { return object.GetLocalScale(); }
void SetScale(Object &object, Vec3 scale) { object.SetLocalScale(scale); }
float GetGroupAlpha(CanvasGroup &group) { return group.GetAlpha(); }
void SetGroupAlpha(CanvasGroup &group, float alpha) { group.SetAlpha(alpha); }
Vec2 GetSize(LayoutRect &rect) { return rect.GetSizeDelta(); }
void SetSize(LayoutRect &rect, Vec2 size) { rect.SetSizeDelta(size); }
Vec2 GetMin(LayoutRect &rect) { return rect.GetOffsetMin(); }
void SetMin(LayoutRect &rect, Vec2 offset) { rect.SetOffsetMin(offset); }
Vec2 GetMax(LayoutRect &rect) { return rect.GetOffsetMax(); }
void SetMax(LayoutRect &rect, Vec2 offset) { rect.SetOffsetMax(offset); }
Color GetColor(Graphic &graphic) { return graphic.GetColor(); }
void SetColor(Graphic &graphic, Color color) { graphic.SetColor(color); }

// A graphic's alpha over the colour that it had when the tween began.
struct GraphicAlpha {
	using Value = float;
	Handle<Graphic> target;
	Color color;

	// Reads the colour right away, so the graphic has to exist when the tween is set up.
	explicit GraphicAlpha(Handle<Graphic> graphic) : target(graphic), color(graphic->GetColor()) {}
	explicit operator bool() const { return bool(target); }
	float Get() const { return target->GetColor().a; }
	// Red, green and blue come from the stored colour, so a change made to them during the tween
	// is overwritten at the next step.
	void Set(float alpha) const { target->SetColor(color.WithAlpha(alpha)); }
};

template<class T>
T Blend(T target, T origin, float rest)
{
	// rest runs from 1 at the origin to 0 at the target: from 2 to 10 with rest 0.25 gives 10 - 8
	// * 0.25 = 8.
	return target + (origin - target) * rest;
}
Color Blend(Color target, Color origin, float rest)
{
	return {Blend(target.r, origin.r, rest), Blend(target.g, origin.g, rest), Blend(target.b, origin.b, rest),
	        Blend(target.a, origin.a, rest)};
}

} // namespace

void TweenUI::OnStep() { m_SkipCheck = input::PointerUp(); }

template<class Access>
void TweenUI::Start(Access access, bool setOrigin, typename Access::Value origin, typename Access::Value target, Timing timing)
{
	// The origin is not written in this case. The handle is checked neither here nor before Run
	// sets the origin, so the target must exist.
	if(timing.delay == 0 && timing.interval == 0)
		access.Set(target);
	else
		StartRoutine(Run(access, setOrigin, origin, target, timing));
}

template<class Access>
Routine TweenUI::Run(Access access, bool setOrigin, typename Access::Value origin, typename Access::Value target, Timing timing)
{
	// A bool has no values in between, so it keeps its state through delay and interval.
	constexpr bool isSwitch = std::is_same_v<typename Access::Value, bool>;
	float delay = timing.delay, time = timing.interval;
	// Written before the delay, so the element waits in its starting state.
	if(setOrigin)
		access.Set(origin);
	do {
		co_await NextFrame();
		if(!access)
			co_return;
		// With both times at 0 the same pass blends with rest 0 and leaves the loop, on the
		// target.
		if(timing.isSkip && m_SkipCheck) {
			delay = time = 0;
			origin = access.Get();
		}
		// The frame that ends the delay counts in full towards the interval: with delay 0.1,
		// interval 0.5 and frames of 0.06, the second frame leaves delay at -0.02 and time at
		// 0.44.
		float passed = World::Get().Clock.RealDelta();
		delay -= passed;
		if(delay > 0)
			continue;
		time = std::clamp(time - passed, 0.f, timing.interval);
		// An interval of 0 would divide by zero; rest 0 puts the target in place.
		if constexpr(!isSwitch)
			access.Set(Blend(target, origin, timing.interval > 0 ? Clamp01(time / timing.interval) : 0));
	} while(delay > 0 || time > 0);
	if constexpr(isSwitch)
		access.Set(target);
}

// The interval just lengthens the wait: delay 0.2 and interval 0.3 switch after about 0.5 seconds.
void TweenUI::SetTweenActive(Obj obj, bool setOrigin, bool origin, bool target, float delay, float interval, bool isSkip)
{
	Start(Property<Object, bool, GetActive, SetActive>{obj}, setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenCanvasEnable(Handle<Canvas> canvas, bool setOrigin, bool origin, bool target, float delay, float interval,
                                   bool isSkip)
{
	Start(Property<Canvas, bool, IsShown, Show>{canvas}, setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenPos(Obj obj, bool setOrigin, Vec3 origin, Vec3 target, float delay, float interval, bool isSkip)
{
	Start(Property<Object, Vec3, GetPosition, SetPosition>{obj}, setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenAlpha(Handle<CanvasGroup> canvasGroup, bool setOrigin, float origin, float target, float delay,
                            float interval, bool isSkip)
{
	Start(Property<CanvasGroup, float, GetGroupAlpha, SetGroupAlpha>{canvasGroup}, setOrigin, origin, target,
	      {delay, interval, isSkip});
}

void TweenUI::SetTweenAlpha(Handle<RawImage> image, bool setOrigin, float origin, float target, float delay, float interval,
                            bool isSkip)
{
	Start(GraphicAlpha(image), setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenAlpha(Handle<Image> image, bool setOrigin, float origin, float target, float delay, float interval,
                            bool isSkip)
{
	Start(GraphicAlpha(image), setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenAlpha(Handle<Text> text, bool setOrigin, float origin, float target, float delay, float interval,
                            bool isSkip)
{
	Start(GraphicAlpha(text), setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenColor(Handle<Image> image, bool setOrigin, Color origin, Color target, float delay, float interval,
                            bool isSkip)
{
	// Writes all four channels, so a tween of the alpha on the same image competes with it.
	Start(Property<Graphic, Color, GetColor, SetColor>{image}, setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenColor(Handle<Text> text, bool setOrigin, Color origin, Color target, float delay, float interval,
                            bool isSkip)
{
	Start(Property<Graphic, Color, GetColor, SetColor>{text}, setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenSize(Obj obj, bool setOrigin, Vec2 origin, Vec2 target, float delay, float interval, bool isSkip)
{
	// obj must not be null here, since its layout is looked up before the tween starts.
	Start(Property<LayoutRect, Vec2, GetSize, SetSize>{obj->Layout()}, setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenSize(Obj obj, bool setOrigin, Vec3 origin, Vec3 target, float delay, float interval, bool isSkip)
{
	Start(Property<Object, Vec3, GetScale, SetScale>{obj}, setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenOffsetMin(Obj obj, bool setOrigin, Vec2 origin, Vec2 target, float delay, float interval, bool isSkip)
{
	Start(Property<LayoutRect, Vec2, GetMin, SetMin>{obj->Layout()}, setOrigin, origin, target, {delay, interval, isSkip});
}

void TweenUI::SetTweenOffsetMax(Obj obj, bool setOrigin, Vec2 origin, Vec2 target, float delay, float interval, bool isSkip)
{
	Start(Property<LayoutRect, Vec2, GetMax, SetMax>{obj->Layout()}, setOrigin, origin, target, {delay, interval, isSkip});
}

std::string TweenUI::SetSplitValue(int value) { return Format(value, "n0"); }
