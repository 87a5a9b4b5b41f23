/*
 * Holds one unit's state in battle and answers for its position, sighting, hit points and
 * objective. The constructor copies side, category and type from the ship, and later calls read
 * the rest through UC_Ship. Where a unit is depends on its type: a ship is placed by her
 * prediction status, an extra by its own object. Hit points and a running induce objective are two
 * views of one number, so SetDamage and AdvanceEnduce each bring Survivability and EnduceProgress
 * into step. CompleteObjective raises the flag that closes SetDamage, SetTargetPointCheck and
 * SetEnduceCheck to further change.
 */
#include "battle/units/unit_control.h"

#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/control/result_info.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/battle_log.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "specs/calculate_ship.h"

namespace {

constexpr float kEnduceStartRange = 75, kEnduceRunningRange = 25;
constexpr int kEnduceDone = 100;
constexpr float kWayPastGoal = 10000;

Ref<UnitEffect> FindEffect(std::string_view index) { return FindIndex(Tables().UnitEffect, index); }
Ref<UnitEffect> FindFirstEffect(const std::vector<std::string> &indices) { return FindEffect(Nearest(indices, 0)); }

bool StandsAshore(const UnitControl_Ship &ship)
{
	const std::string &model = ship.m_SpecStatus->ObjectResourceIndex;
	return ship.m_MainCategory == MainCategory::CG || ship.m_MainCategory == MainCategory::AF || model == "TA_Base_01" ||
	       model == "TA_OilTank_00";
}

} // namespace

UnitControl::UnitControl(UnitControl_Ship &ship, int survivability)
    : m_BattleLog(std::make_shared<BattleLog>()), m_Legion(ship.m_Legion), m_MainCategory(ship.m_MainCategory),
      UnitType(ship.m_UnitType), UC_Ship(&ship), DetectCheck(ship.m_SlotStatus == ShipSlotStatus::Play),
      SurvivabilityOrigin(survivability), Survivability(survivability), SurvivabilityMax(survivability),
      m_Ashore(StandsAshore(ship))
{
	if(const Ref<PossessionShip> &owned = ship.m_CalculateShip->m_PossessionShip)
		m_Level = owned->Level;
	// A ship that enters with no hit points looks up no effects, so all of them stay none.
	if(survivability != 0)
		SetEffect();
}

void UnitControl::SetEffect()
{
	const O_ShipSpecStatus &spec = *UC_Ship->m_SpecStatus;
	StatusEffect = FindEffect(spec.Hull.EffectResourceIndex);
	if(spec.MainGun.UseCheck)
		for(const std::string &index : spec.MainGun.EffectResourceIndex)
			MainGunEffect.push_back(FindEffect(index));
	if(spec.SecondaryGun.UseCheck)
		SecondaryGunEffect = FindFirstEffect(spec.SecondaryGun.EffectResourceIndex);
	if(spec.Torpedo.UseCheck)
		TorpedoEffect = FindFirstEffect(spec.Torpedo.EffectResourceIndex);
	if(spec.AAGun.UseCheck)
		AAGunEffect = FindEffect(spec.AAGun.EffectResourceIndex);
}

BattleLog *UnitControl::GetBattleLog() const
{
	// Every unit made from a ship has a log, but only the allied side's group 0 is handed its own;
	// callers must expect null.
	const bool ofOwnFleet = UC_Ship && UC_Ship->m_Legion == Legion::Ally && UC_Ship->m_LegionGroup == 0;
	return ofOwnFleet ? m_BattleLog.get() : nullptr;
}

// --- Where it is.

Obj UnitControl::GetTransform() const
{
	// The member UnitType hides the enum of the same name, hence the leading colons.
	return UnitType == ::UnitType::Extra || UnitType == ::UnitType::Ship ? UC_Ship->m_ThisT : Obj();
}

Vec3 UnitControl::GetCurrentPos() const
{
	// A ship that was lost in an earlier battle is nowhere.
	if(UnitType == ::UnitType::Ship && UC_Ship->m_PredictionStatus)
		return UC_Ship->m_PredictionStatus->BodyCenterWorld();
	return UnitType == ::UnitType::Extra ? UC_Ship->m_ThisT->GetPosition() : kNoPoint;
}

bool UnitControl::GetVolumeCheck(Vec3 point, float volumeDelta) const
{
	return UC_Ship->m_PredictionStatus->BodyVolumeCheck(point, volumeDelta);
}

Vec3 UnitControl::GetSecondaryGunHitPoint(Vec3 shootPoint) const
{
	if(UnitType != ::UnitType::Ship)
		return UnitType == ::UnitType::Extra ? GetCurrentPos() : kZero;
	// On the side, and in the half, that faces the gun.
	const PredictionStatus &hull = *UC_Ship->m_PredictionStatus;
	const Vec3 toGun = shootPoint - GetCurrentPos();
	// The signs pick the quarter that faces the gun: from ahead to starboard x is 0.45 to 0.48 and
	// z 0 to 0.45, from astern to port both turn negative.
	const float x = random::Range(0.45f, 0.48f) * Sign(glm::dot(hull.m_Right, toGun));
	const float y = random::Range(0.1f, 0.25f);
	const float z = random::Range(0.f, 0.45f) * Sign(glm::dot(hull.m_Forward, toGun));
	return hull.BodyPointWorld({x, y, z});
}

// --- Being seen.

void UnitControl::SetDetectPoint(bool detect)
{
	// A unit with an induce objective stays unseen until the induce has started, however close the
	// enemy is.
	const bool waitsForInduce = !EnduceTrigger && GetObjectiveType() == StageLevel_ObjectiveType::EnduceValue;
	const Vec3 position = GetCurrentPos();
	DetectCheck = detect && !waitsForInduce && InBattleArea(position);
	// When sight is lost the old point is kept, so it still tells where the unit was last seen.
	if(DetectCheck)
		DetectPoint = position;
}

void UnitControl::SetYaxisType()
{
	// Settled first, so that a shore unit is never asked whether it dives or how high its body
	// lies.
	if(m_Ashore)
		YaxisType = YaxisStatus::Ground;
	else if(UC_Ship->DiveCheck())
		YaxisType = YaxisStatus::Dive;
	else if(UC_Ship->m_UnitBody->GetPosition().y < Manager_Game::Instance()->m_EditControl.m_WaterEffectUp)
		YaxisType = YaxisStatus::Surface;
	else
		YaxisType = YaxisStatus::Ground;
}

// --- Hit points.

bool UnitControl::SetDamage(int damage)
{
	if(ObjectiveComplete)
		return false;
	if(GetObjectiveType() == StageLevel_ObjectiveType::EnduceValue) {
		// An induce cannot sink the unit, since its hit points stop at 1. The inner max keeps the
		// upper bound from falling below the lower one, which std::clamp does not allow. With 100
		// of 200 left, a hit of 40 leaves 60 and sets a running induce back to 30 percent.
		Survivability = std::clamp(Survivability - damage, 1, std::max(1, SurvivabilityMax));
		if(EnduceTrigger)
			EnduceProgress = RoundToInt(GetSurvivabilityPer() * 100);
		return false;
	}
	if(Survivability < damage)
		UnitControlable = DetectCheck = false;
	Survivability = std::max(0, Survivability - damage);
	return true;
}

float UnitControl::ShareOfMax(int survivability) const
{
	return SurvivabilityMax < 1 ? 0 : Clamp01(float(survivability) / float(SurvivabilityMax));
}

float UnitControl::GetHullStress() const
{
	// Counted from the start of this battle, so damage she brought along adds no stress: 30 lost
	// of a maximum of 100 gives 3. Hit points above the starting value give 0.
	const int lost = SurvivabilityOrigin - Survivability;
	return lost < 0 || SurvivabilityMax == 0 ? 0 : float(lost) * 10 / float(SurvivabilityMax);
}

// --- Objectives.

StageLevel_ObjectiveType UnitControl::GetObjectiveType() const
{
	const LegionUnitGroupInfo *group = UC_Ship ? UC_Ship->m_LegionGroupInfo : nullptr;
	return group ? group->GetGroupObjective() : StageLevel_ObjectiveType::None;
}

bool UnitControl::GetObjectiveAlarm() const
{
	return UnitType == ::UnitType::Ship && UC_Ship->m_LegionGroupInfo->m_GroupInfo->ObjectiveAlarm;
}

void UnitControl::CompleteObjective()
{
	ObjectiveComplete = true;
	Manager_Game::Instance()->m_ResultInfo.push_back(std::make_shared<ResultInfo>(ResultType::Objective, this));
}

void UnitControl::SetTargetPointCheck(Vec3 localPoint, Vec3 bound)
{
	// The bound is a half extent on each axis: with 5, 5, 5 a unit at 4, 0, -6 is still outside.
	if(Survivability == 0 || ObjectiveComplete || glm::any(glm::greaterThan(glm::abs(localPoint), bound)))
		return;
	// She sails on out of the battle. The order has to come first: afterwards she takes none.
	const LegionUnitGroupInfo &group = *UC_Ship->m_LegionGroupInfo;
	// The heading is the group's, from its root to its way target, but it is laid off from her own
	// position.
	const Vec3 onward = Normalise(group.m_GroupInfo->WayTargetPoint - group.Root->GetPosition());
	UC_Ship->SetManualTarget_Point(GetCurrentPos() + onward * kWayPastGoal);
	CompleteObjective();
}

float UnitControl::GetEnduceTriggerRange() const { return EnduceTrigger ? kEnduceRunningRange : kEnduceStartRange; }

void UnitControl::SetEnduceCheck(bool force)
{
	if(Manager_Game::Instance()->m_GameSequence != SequenceType::Play || Survivability == 0 || ObjectiveComplete)
		return;
	// Once started, the progress runs on without asking here whether anyone is still near.
	if(EnduceTrigger) {
		AdvanceEnduce();
	} else if(force || UC_Ship->m_UC_AI->GetInvadeUnit(kEnduceStartRange)) {
		EnduceTrigger = true;
		EnduceProgress = 0;
		EnduceProgressInterval = 0;
		Survivability = 1; // a hit reads the progress off the hit points, so the two agree from the start
	}
}

// A percent a second.
void UnitControl::AdvanceEnduce()
{
	EnduceProgressInterval += FrameTime();
	if(EnduceProgressInterval <= 1)
		return;
	// Taking off one second instead of starting again from zero carries the rest over: 1.02 leaves
	// 0.02 for the next percent.
	EnduceProgressInterval -= 1;
	EnduceProgress = std::min(EnduceProgress + 1, kEnduceDone);
	// A maximum of 400 at 30 percent gives 120. With a small maximum the first percents round to
	// 0, and zero hit points would make SetEnduceCheck stop for good, so 1 is the least.
	Survivability = std::max(1, RoundToInt(float(SurvivabilityMax * EnduceProgress) * 0.01f));
	if(EnduceProgress == kEnduceDone)
		CompleteObjective();
}
