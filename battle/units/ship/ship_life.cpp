// A unit's life once she is set up: her step, fire and flooding, reserve, tow and loss, and the orders she takes.
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/result_info.h"
#include "battle/effects/effect_control_audio.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/battle_log.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/physics/navigation.h"
#include "engine/physics/volume.h"
#include "specs/calculate_ship.h"

namespace {

// Some bonuses depend on how the battle stands, so her numbers are worked out anew this often.
constexpr float kSpecRefreshInterval = 0.2f;

// By what a debuff was caused, as far as the statistics and the kill feed care.
struct Cause {
	ShootType weapon;
	void (BattleLog::*credit)(int damage);
};

Cause CauseOf(DebuffType type, const UnitControl &requester)
{
	const bool fromAir = requester.m_MainCategory == MainCategory::CV || requester.m_MainCategory == MainCategory::AF;
	if(type == DebuffType::Flood)
		return fromAir ? Cause{ShootType::AirTorpedo, &BattleLog::SetAircraft_TorpedoBomber_Damage}
		               : Cause{ShootType::Torpedo, &BattleLog::SetTorpedo_FloodDamage};
	return fromAir ? Cause{ShootType::AirBomb, &BattleLog::SetAircraft_DiveBomber_Damage}
	               : Cause{ShootType::MainGun, &BattleLog::SetMainGun_FireDamage};
}

void PlayOrderSound()
{
	if(const Handle<Manager_Audio> &audio = Manager_Audio::Instance())
		audio->SoundOneShot("Button_Normal");
}

} // namespace

void UnitControl_Ship::OnStep()
{
	const Manager_Game *game = Manager_Game::Instance();
	if(!game || !game->m_IsInit || !m_IsInit)
		return;
	AI_Target_Unit = m_UC_AI->m_Target_UC ? m_UC_AI->m_Target_UC->UC_Ship : nullptr;
	AI_Target_Point = m_UC_AI->m_Target_Point;

	if(m_SlotStatus == ShipSlotStatus::Stay) {
		if(m_UnitType == UnitType::Ship)
			m_UnitBody->SetActive(false);
		return;
	}
	if(!m_Prepared) {
		Prepare();
		return;
	}
	Status();
	Fairway();
	Control();
	Move();
	BodyBalance();
	Dive();
	if(m_Legion == Legion::Neutral)
		return;
	FlightDeck();
	StepWeapons();
}

// Her first step: by now she has a group, and it is known whether the player commands her.
void UnitControl_Ship::Prepare()
{
	m_Prepared = true;
	m_OriginSpec = std::make_shared<O_ShipSpecStatus>(*FindIndex(Tables().ShipSpecStatusList, m_SpecStatus->Index));
	m_OriginSpec->Name = LocalizationText(m_OriginSpec->NameIndex);
	RefreshSpec();
	m_UC_AI->Init_AI(*m_UnitControl);
	Target_HoldForwardType = m_MainCategory == MainCategory::SS || m_SpecStatus->Index == "DD_S100_001";
	PrepareFlightDeck();
}

bool UnitControl_Ship::IsUnderWay() const
{
	return m_SlotStatus == ShipSlotStatus::Play && Manager_Game::Instance()->m_GameSequence != SequenceType::Ready;
}

// --- Her state.

void UnitControl_Ship::Status()
{
	if(m_Legion == Legion::Neutral || m_SlotStatus != ShipSlotStatus::Play ||
	   Manager_Game::Instance()->m_GameSequence != SequenceType::Play)
		return;
	if(m_SpecRefreshTime < GameTime()) {
		m_SpecRefreshTime = GameTime() + kSpecRefreshInterval;
		RefreshSpec();
	}
	Suffer(m_DS_Flood);
	Suffer(m_DS_Fire);
}

void UnitControl_Ship::RefreshSpec()
{
	m_SpecStatus = nullptr; // so that the record can be used again
	m_CalculateShip->SetShipSpec_Ingame(*m_OriginSpec);
	m_SpecStatus = m_CalculateShip->m_ShipSpecStatus;
	m_SpecStatus->SetGame(Manager_Game::Instance()->ScaleFactor());
	m_SpecVersion++;
}

// One second's damage of a fire or a flooding, when it is due.
void UnitControl_Ship::Suffer(DebuffStatus &debuff)
{
	if(m_SlotStatus != ShipSlotStatus::Play || !debuff.IntervalCheck())
		return;
	// Written first: the player no longer commands a ship that the damage has sunk.
	if(BattleLog *log = m_UnitControl->GetCommandedLog())
		log->SetHull_Debuff(debuff.DamageOrigin, debuff.Damage);
	SetDamage(debuff.Damage);

	UnitControl *requester = debuff.UnitControl;
	if(!requester)
		return;
	const Cause cause = CauseOf(debuff.Type, *requester);
	if(BattleLog *log = requester->GetCommandedLog())
		(log->*cause.credit)(debuff.Damage);
	if(m_SlotStatus == ShipSlotStatus::Destroy)
		Manager_Game::Instance()->m_ResultInfo.push_back(
		        std::make_shared<ResultInfo>(cause.weapon, requester, m_UnitControl.get()));
}

void UnitControl_Ship::EnableVolumes(bool enabled)
{
	for(const Handle<Volume> &volume : m_HitVolumes)
		volume->SetEnabled(enabled);
}

void UnitControl_Ship::EnableAgents(bool enabled)
{
	if(!m_PathMain)
		return;
	m_PathMain->SetEnabled(enabled);
	m_PathSub->SetEnabled(enabled);
}

void UnitControl_Ship::SetStayControl(bool active)
{
	if(m_SlotStatus == ShipSlotStatus::Destroy || m_SlotStatus == ShipSlotStatus::Empty)
		return;
	m_SlotStatus = active ? ShipSlotStatus::Play : ShipSlotStatus::Stay;
	m_UnitBody->SetActive(active);
	EnableAgents(active);
	EnableVolumes(active);
}

void UnitControl_Ship::SetDestroy()
{
	m_SlotStatus = ShipSlotStatus::Destroy;
	m_UnitControl->SetDetectPoint(false);
	EnableAgents(false);
	EnableVolumes(false);
	Manager_Game::Instance()->m_AudioControl->PlayAudioSE(m_UnitControl->StatusEffect.get(), "Destroy",
	                                                      m_UnitBody->GetPosition());
	if(m_UnitBodyDestroy) {
		m_UnitBody->SetActive(false);
		m_UnitBodyDestroy->SetActive(true);
	}
	if(FleetLeaderCheck())
		m_LegionGroupInfo->SetSinkFleetLeader();
}

// --- Towing.

// A tug takes the nearest ship of her group that is not ahead of her.
void UnitControl_Ship::SetTrailTarget()
{
	if(m_MainCategory != MainCategory::AT)
		return;
	const Vec3 position = m_UnitControl->GetCurrentPos();
	UnitControl_Ship *nearest = nullptr;
	float nearestDistance = std::numeric_limits<float>::max();
	for(UnitControl_Ship *member : m_LegionGroupInfo->m_Member) {
		if(member->m_MainCategory == MainCategory::AT || !member->m_UnitBody)
			continue;
		const Vec3 offset = member->m_UnitControl->GetCurrentPos() - position;
		if(glm::dot(offset, m_ThisT->Forward()) <= 0 && glm::length(offset) < nearestDistance) {
			nearest = member;
			nearestDistance = glm::length(offset);
		}
	}
	if(nearest)
		nearest->SetTrailerShip(this);
}

void UnitControl_Ship::SetTrailerShip(UnitControl_Ship *trailer)
{
	m_Trailer = trailer;
	m_Legion = m_UnitControl->m_Legion = Legion::Neutral;
	m_UnitBody->SetParent(trailer->m_ThisT);
}

// --- Orders.

bool UnitControl_Ship::FleetLeaderCheck() const { return m_LegionGroupInfo && m_LegionGroupInfo->m_FleetLeader == this; }

void UnitControl_Ship::SetControlType(AI_ControlType controlType)
{
	if(m_SlotStatus != ShipSlotStatus::Play)
		return;
	m_ControlType = controlType;
	if(FleetLeaderCheck() || controlType == AI_ControlType::Manual)
		return;
	if(controlType == AI_ControlType::Fleet) {
		if(m_LegionGroupInfo->m_FleetLeaderLive)
			m_LegionGroupInfo->m_FleetLeader->SetControlType(AI_ControlType::Fleet);
		else
			m_ControlType = AI_ControlType::Auto;
	}
	m_ManualTarget_UC = nullptr;
	m_ManualTarget_Point = kNoPoint;
	if(m_ControlType == AI_ControlType::Auto)
		m_UC_AI->RefreshTarget(true);
}

void UnitControl_Ship::SetManualTarget_UC(UnitControl *ucTarget)
{
	if(m_UnitControl->ObjectiveComplete)
		return;
	m_ManualTarget_UC = ucTarget;
	if(!ucTarget)
		m_UC_AI->RefreshTarget(true);
	FollowOrders();
}

void UnitControl_Ship::SetManualTarget_Point(Vec3 wayPoint)
{
	if(m_UnitControl->ObjectiveComplete)
		return;
	m_ManualTarget_Point = wayPoint;
	FollowOrders();
}

// An order takes a ship out of the formation, and without one she is on her own. The leader takes the fleet along.
void UnitControl_Ship::FollowOrders()
{
	PlayOrderSound();
	if(!FleetLeaderCheck())
		m_ControlType = m_ManualTarget_UC || m_ManualTarget_Point != kNoPoint ? AI_ControlType::Manual : AI_ControlType::Auto;
}

UnitControl *UnitControl_Ship::GetManualTarget_UC()
{
	const UnitControl *target = m_ManualTarget_UC;
	if(target && (target->Survivability == 0 || !target->DetectCheck || target->YaxisType == YaxisStatus::Dive))
		SetManualTarget_UC(nullptr);
	return m_ManualTarget_UC;
}

UnitControl *UnitControl_Ship::GetWayTarget() const { return m_UC_AI->m_Target_UC; }

Vec3 UnitControl_Ship::GetWayPoint(bool onlyManual) const
{
	return onlyManual || m_ManualTarget_Point != kNoPoint ? m_ManualTarget_Point : m_UC_AI->m_CurrentShipWayPoint;
}
