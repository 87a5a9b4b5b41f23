/*
 * Runs once, and leaves the model as it stands if the ray meets no island or there is no parent.
 */
#include "battle/effects/land_target.h"

#include "engine/core/layers.h"
#include "engine/physics/queries.h"

COMPONENT(LandTarget, m_TargetPlate, m_TargetDecal)

void LandTarget::OnFirstRun()
{
	constexpr float kAbove = 100;
	RayHit ground = Raycast(GetObject().GetPosition() + kUp * kAbove, -kUp, kFarAway, LayerBits({"Island"}));
	Obj model = GetObject().GetParent();
	if(!ground || !model)
		return;
	model->SetPose(ground.point, LookRotation(model->Forward(), ground.normal));
	if(!m_TargetPlate)
		return;
	m_TargetPlate->SetLocalPosition(-kForward * (m_TargetDecal->GetLocalScale().z * 0.5f));
	// Without the ground's normal, so the plate does not lean sideways with the model.
	m_TargetPlate->SetRotation(LookRotation(model->Forward()));
}
