/*
 * SalvageControl takes its progress from the unit, or from a clock without one, and turns the hull
 * by it. It leaves a speed with each crane's controller, which passes that to the clip in its own
 * step.
 */
#include "battle/effects/salvage.h"

#include "battle/units/ship/unit_control_ship.h"
#include "engine/input/input.h"
#include "engine/motion/animation.h"

COMPONENT(AnimationSpeedController, animSpeed)
COMPONENT(SalvageControl)

constexpr std::string_view kCraneClip = "CraneUP";

void AnimationSpeedController::OnFirstRun()
{
	anim = Get<Animation>();
	anim->SetSpeed(kCraneClip, animSpeed);
	animLength = anim->GetLength(kCraneClip);
}

void AnimationSpeedController::OnStep() { anim->SetSpeed(kCraneClip, animSpeed); }

void SalvageControl::OnFirstRun()
{
	ShipPos = Find("ShipPos");
	AniSpeed = GetObject().GetAllBelow<AnimationSpeedController>();
	if(const Handle<UnitControl_Ship> ship = GetObject().GetAbove<UnitControl_Ship>())
		Unit = ship->m_UnitControl.get();
}

void SalvageControl::OnStep()
{
	constexpr float kDone = 100, kCraneSpeed = 0.05f;
	if(Progress == kDone)
		return;
	if(Unit) {
		// Compared before Progress is raised, or it would never be true. The maximum keeps the
		// hull from rolling back if the unit's value falls.
		PlayTrigger = float(Unit->EnduceProgress) > Progress;
		Progress = std::max(Progress, float(Unit->EnduceProgress));
	} else {
		PlayTrigger ^= input::KeyDown(Key::A);
		if(PlayTrigger)
			Progress = std::min(Progress + FrameTime(), kDone);
	}
	// At 25 percent the hull stands at 135 degrees.
	ShipPos->SetEuler({0, 0, Lerp(180, 0, Progress / kDone)});
	for(const Handle<AnimationSpeedController> &crane : AniSpeed)
		crane->animSpeed = PlayTrigger ? kCraneSpeed : 0;
}
