#pragma once
// Fades, slides and switches for interface elements. A tween waits its delay and then moves
// the value from the origin to the target in a straight line, on real time, so that it runs
// on while the game is paused. With both times 0 the target is there at once.
//
// Nobody keeps track of tweens: two on one value both run, and the later one of a frame
// wins. One that may be skipped jumps to its end when the player lets go of the pointer.

#include "core/game.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"

class TweenUI : public Component {
public:
	// Without setOrigin the value stays as it is until the delay is over.
	void SetTweenActive(Obj obj, bool setOrigin, bool origin, bool target, float delay, float interval, bool isSkip = false);
	void SetTweenCanvasEnable(Handle<Canvas> canvas, bool setOrigin, bool origin, bool target, float delay, float interval,
	                          bool isSkip = false);
	void SetTweenPos(Obj obj, bool setOrigin, Vec3 origin, Vec3 target, float delay, float interval, bool isSkip = false);
	void SetTweenAlpha(Handle<CanvasGroup> canvasGroup, bool setOrigin, float origin, float target, float delay, float interval,
	                   bool isSkip = false);
	void SetTweenAlpha(Handle<RawImage> image, bool setOrigin, float origin, float target, float delay, float interval,
	                   bool isSkip = false);
	void SetTweenAlpha(Handle<Image> image, bool setOrigin, float origin, float target, float delay, float interval,
	                   bool isSkip = false);
	void SetTweenAlpha(Handle<Text> text, bool setOrigin, float origin, float target, float delay, float interval,
	                   bool isSkip = false);
	void SetTweenColor(Handle<Image> image, bool setOrigin, Color origin, Color target, float delay, float interval,
	                   bool isSkip = false);
	void SetTweenColor(Handle<Text> text, bool setOrigin, Color origin, Color target, float delay, float interval,
	                   bool isSkip = false);
	// A pair is the element's size delta, a triple its local scale.
	void SetTweenSize(Obj obj, bool setOrigin, Vec2 origin, Vec2 target, float delay, float interval, bool isSkip = false);
	void SetTweenSize(Obj obj, bool setOrigin, Vec3 origin, Vec3 target, float delay, float interval, bool isSkip = false);
	void SetTweenOffsetMin(Obj obj, bool setOrigin, Vec2 origin, Vec2 target, float delay, float interval, bool isSkip = false);
	void SetTweenOffsetMax(Obj obj, bool setOrigin, Vec2 origin, Vec2 target, float delay, float interval, bool isSkip = false);

	static std::string SetSplitValue(int value); // 1234567 as 1,234,567

	void OnStep() override;
	bool m_SkipCheck = false; // the pointer was let go in this frame

private:
	struct Timing {
		float delay, interval;
		bool isSkip;
	};
	template<class Access>
	void Start(Access access, bool setOrigin, typename Access::Value origin, typename Access::Value target, Timing timing);
	template<class Access>
	Routine Run(Access access, bool setOrigin, typename Access::Value origin, typename Access::Value target, Timing timing);
};
