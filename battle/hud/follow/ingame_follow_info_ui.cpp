/*
 * Each step takes the selected unit and the target of her way, and hands them to the two panels by
 * the side she is on. A panel writes name, level, score and ticks only when its unit changes, and
 * the health text and bar also when the survivability differs. Init has to run first, because the
 * step does nothing until the handles are found.
 */
#include "battle/hud/follow/ingame_follow_info_ui.h"

#include "battle/control/util_control_camera.h"
#include "battle/hud/follow/follow_widget.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/kit/elements.h"
#include "engine/data/format.h"
#include "specs/calculate_ship.h"

COMPONENT(IngameFollowInfoUI)

namespace {

// Before the battle the two panels stand at the screen's sides, with the start button between them.
constexpr Vec2 kFrameSize{768, 84};
constexpr float kSideMargin = 40;

} // namespace

IngameFollowInfoUI::InfoUI::InfoUI(Obj root)
    : m_Root(root), m_Group(root->Get<CanvasGroup>()), m_HealthBar(root->Find<Image>("HealthBar/Value")),
      m_CurrentHP(root->Find<Text>("CurrentHP"))
{}

void IngameFollowInfoUI::InfoUI::SetValue(const UnitControl *unitControl)
{
	SetShown(*m_Group, unitControl != nullptr);
	if(!unitControl)
		return;
	// The exchange stores the new unit and yields the old one, so a change of unit goes on to the
	// health lines even if both have the same survivability.
	if(std::exchange(m_Target_UC, unitControl) != unitControl)
		ShowWho();
	else if(m_CurrentHPValue == unitControl->GetSurvivability())
		return;
	m_CurrentHPValue = unitControl->GetSurvivability();
	m_CurrentHP->SetText(Format(m_CurrentHPValue, "n0") + "/" + Format(unitControl->GetSurvivabilityMax(), "n0"));
	m_HealthBar->SetFill(unitControl->GetSurvivabilityPer());
}

void IngameFollowInfoUI::InfoUI::ShowWho()
{
	const UnitControl_Ship &ship = *m_Target_UC->UC_Ship;
	ShowCategory(*m_Root->Find<Image>("Category"), *m_Target_UC);
	SetText(m_Root, "Name", ship.m_SpecStatus->Name);
	SetText(m_Root, "Level", "Lv " + Format(m_Target_UC->m_Level));
	SetText(m_Root, "BattleScore/Value", Format(ship.m_CalculateShip->m_BattleScore, "n0"));
	ShowTicks(*m_Root->Find("HealthBar"), int(ship.m_SpecStatus->Hull.Survivability));
}

void IngameFollowInfoUI::Init()
{
	m_Group = Get<CanvasGroup>();
	m_Icon = Find<Image>("Icon");
	m_Ally = InfoUI(Find("Ally"));
	m_Enemy = InfoUI(Find("Enemy"));
	m_IsInit = true;
}

void IngameFollowInfoUI::OnStep()
{
	if(!m_IsInit)
		return;
	const SequenceType sequence = CurrentSequence();
	// From End on nobody counts as selected, which hides the frame just as an empty selection
	// does.
	const Ref<UnitControl> selected = sequence < SequenceType::End ? BattleCamera().GetSelectUnit_Main() : nullptr;
	SetShown(*m_Group, selected != nullptr);
	if(!selected)
		return;

	const bool isFought = sequence == SequenceType::Play;
	// With half a canvas of 960 the frame becomes (960 - 40) * 2 = 1840 wide.
	const Vec2 size = isFought ? kFrameSize : Vec2((HalfCanvas().x - kSideMargin) * 2, kFrameSize.y);
	if(LayoutRect &frame = *GetObject().Layout(); frame.GetSize() != size)
		frame.SetSizeDelta(size);
	m_Icon->SetEnabled(isFought);

	const UnitControl *target = selected->UC_Ship->GetWayTarget();
	if(target && target->UC_Ship->m_SlotStatus != ShipSlotStatus::Play)
		target = nullptr; // a ship in formation keeps hers until the leader has another
	const bool isAlly = selected->m_Legion == Legion::Ally;
	// For a selected enemy the roles swap: her target goes to the ally's panel, and a missing
	// target hides it.
	m_Ally.SetValue(isAlly ? selected.get() : target);
	m_Enemy.SetValue(isAlly ? target : selected.get());
}
