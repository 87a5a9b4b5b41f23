/*
 * Init gives each funnel node of the hull a plume by its name, and OnStep then only narrows them.
 * Nothing here widens a plume again, and OnStep waits until Init has set the unit.
 */
#include "battle/effects/effect_control_smoke.h"

#include "battle/control/manager_game.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/effects/ribbon.h"

COMPONENT(EffectControl_Smoke, m_EffectObject)

float FunnelStrength(std::string_view pointName)
{
	return pointName == "Pos_Smoke" ? 1 : pointName == "Pos_Smoke_B" ? 2.5f : pointName == "Pos_Smoke_C" ? 1.25f : 0;
}

void EffectControl_Smoke::Init(UnitControl_Ship &unit)
{
	m_Unit = &unit;
	const Obj model = m_EffectObject ? m_EffectObject : GetObject().GetChild(0);
	for(const Obj &point : unit.m_UnitBody->Children()) {
		const float strength = FunnelStrength(point->GetName());
		if(strength == 0)
			continue;
		// The first funnel takes the model itself, later ones a copy that carries the scale and
		// width already set, so both are written anew.
		const Obj smoke = m_Volume.empty() ? model : Clone(model);
		smoke->SetParent(point, false);
		// A thick plume is a long one too: squeezed together its lumps would look like the teeth of a saw.
		const float length = Manager_Game::Instance()->ScaleFactor() * std::sqrt(strength);
		smoke->SetLocalScale(Vec3(length) / point->GetScale());
		m_Volume.push_back(smoke->Get<LineRenderer>());
		m_Volume.back()->widthScale = strength;
	}
	GetObject().SetActive(!m_Volume.empty());
}

void EffectControl_Smoke::OnStep()
{
	if(!m_Unit || (m_Unit->m_SlotStatus == ShipSlotStatus::Play && !m_Unit->DiveCheck() && !m_Unit->TrailerCheck()))
		return;
	// A width of 2.5 is gone after 2.5 seconds, one of 1 after a single second.
	for(const Handle<LineRenderer> &line : m_Volume)
		line->widthScale = std::max(line->widthScale - FrameTime(), 0.f);
}
