#pragma once
// Animations that sit on an element and are set up in its layout.

#include "core/game.h"
#include "engine/core/curve.h"

// Slides its element from one point to another along a curve, on real time: once, there and
// back, or for ever.
class TweenMove : public Component {
public:
	Vec3 m_Start{0};
	Vec3 m_End{0};
	float m_Time = 0; // of one pass; there and back together with PingPong
	Curve m_Curve = Curve::Line();
	bool isAwake = false;     // starts by itself whenever it is shown
	bool isAnchorPos = false; // moves the anchored position, not the local one
	bool m_isReverse = false; // from the end to the start
	bool PingPong = false;
	bool Loop = false;
	bool m_isPlay = false;

	void TweenMoveStart(); // nothing while it moves, or while its object is hidden
	void TweenMoveStop();
	// After that many seconds of game time; in the lobby the element then fades out and is switched off.
	void TweenMoveStop(float Timer);

	void OnEnabled() override;
	void OnDisabled() override;

private:
	Routine Move(Vec3 start, Vec3 end, float time);
	Routine StopAfter(float seconds);
	void Place(Vec3 point);
	RoutineHandle Tween;
};

// Turns a spinner by 30 degrees every tenth of a second of game time.
class TweenLotation : public Component {
public:
	bool isAwakePlay = false; // one more start whenever it is shown

	void TweenLotationStart();
	void OnFirstRun() override;
	void OnEnabled() override;

private:
	Routine Turn();
};

// Lays curves over the pose that its object has at the start, each along or around one axis.
class TweenControl : public Component {
public:
	enum class TweenPlayType { PosAxisX, PosAxisY, PosAxisZ, RotAxisX, RotAxisY, RotAxisZ };
	enum class TweenPlayMode { Once, Loop, PingPong };

	struct ValueControl {
		bool use = true;
		TweenPlayType playType = TweenPlayType::PosAxisX;
		float from = 0;
		float to = 0;
		float delay = 0;
		float time = 0; // of one pass; 0 holds the end value
		TweenPlayMode playMode = TweenPlayMode::Once;
		Curve curve = Curve::Line();
	};
	std::vector<ValueControl> TweenControls;

	void OnCreated() override;

private:
	Routine Play();
};
