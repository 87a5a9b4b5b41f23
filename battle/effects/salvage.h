#pragma once
// A salvage at work: its cranes, and the hull that they right.
#include "core/game.h"

namespace engine {
class Animation;
}
class UnitControl;

// Runs the clip "CraneUP" beside it at a speed that others set.
class AnimationSpeedController : public Component {
public:
	void OnFirstRun() override;
	void OnStep() override;

	float animSpeed = 0;
	float animLength = 0;

private:
	Handle<Animation> anim;
};

// Rights the capsized hull on "ShipPos" as its unit's induce goes on; the cranes work while it does.
// Outside a battle the key A starts and stops the work.
class SalvageControl : public Component {
public:
	void OnFirstRun() override;
	void OnStep() override;

	float Progress = 0; // percent
	bool PlayTrigger = false;

private:
	Obj ShipPos;
	std::vector<Handle<AnimationSpeedController>> AniSpeed;
	UnitControl *Unit = nullptr;
};
