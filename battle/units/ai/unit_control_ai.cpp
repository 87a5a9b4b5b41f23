// The tactics that a unit is given, and the point that she steers to by them.
#include "battle/units/ai/unit_control_ai.h"

#include "battle/control/battle_info_ingame.h"
#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/units/ship/unit_control_ship.h"
#include "battle/units/weapons/weapon.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "specs/calculate_ship.h"

namespace {

// Farther out than this, a ship that wants to draw off circles the middle instead of running into a corner.
constexpr float kInsideStandard = 350;
constexpr float kBeyondTheArea = 1e6f;
constexpr float kPatrolReach = 300, kPatrolArrival = 10;
constexpr float kIdlePatrol = 60; // seconds

TacticsStatus ChosenTactics(const std::string &index, const TacticsStatus &custom)
{
	if(index == "Custom")
		return custom;
	const Ref<TacticsStatus> &listed = FindIndex(Tables().TacticsStatusList, index);
	return listed ? *listed : TacticsStatus();
}

// The leader sails by her fleet's tactics, every other ship by her own.
TacticsStatus PlayerTactics(const UnitControl_Ship &ship, const BattleInfo_Ingame &battle)
{
	const FleetData *fleet = battle.BattlePVE_Ally ? &battle.BattlePVE_Ally->FleetInfo.FleetData : battle.FleetData.get();
	if(ship.FleetLeaderCheck())
		return fleet ? ChosenTactics(fleet->FormationTactics, fleet->CustomTactics) : TacticsStatus();
	const PossessionShip &owned = *ship.m_CalculateShip->m_PossessionShip;
	return ChosenTactics(owned.Tactics, owned.CustomTactics);
}

TacticsStatus AnyTactics(std::string_view category)
{
	std::vector<const TacticsStatus *> candidates;
	for(const Ref<TacticsStatus> &tactics : Tables().TacticsStatusList)
		if(tactics->Category == category)
			candidates.push_back(tactics.get());
	return candidates.empty() ? TacticsStatus() : *candidates[size_t(random::Range(0, int(candidates.size())))];
}

// At right angles to a line, to the side that a ship is heading for.
Vec3 Abeam(Vec3 line, Vec3 heading)
{
	const Vec3 side = Normalise(glm::cross(line, kUp));
	return glm::dot(side, heading) < 0 ? -side : side;
}

} // namespace

// --- Tactics.

void UnitControl_AI::Init_AI(const UnitControl &requester)
{
	const UnitControl_Ship &ship = *requester.UC_Ship;
	const BattleInfo_Ingame &battle = Manager_Game::Instance()->BattleInfo();
	const bool commanded = requester.UnitControlable;
	AI_Main.AiSetting_Custom(requester.m_MainCategory, commanded ? PlayerTactics(ship, battle)
	                                                             : AnyTactics(ship.FleetLeaderCheck() ? "Squadron" : "Warship"));
	if(requester.m_MainCategory != MainCategory::CV && requester.m_MainCategory != MainCategory::AF)
		return;

	if(!commanded) {
		AI_Main.Target_Distance = AI_BattleRange::Distance3;
	} else if(ship.FleetLeaderCheck()) {
		// A carrier keeps her own distance even when she leads.
		const auto own = AI_TacticsStatus::ReadBattleRange(ship.m_CalculateShip->m_PossessionShip->CustomTactics.Distance);
		if(AI_TacticsStatus::IsFixed(own))
			AI_Main.Target_Distance = own;
	}
	const bool hasAirTactics = commanded && battle.BattleType != BattleType::PVE && battle.FleetCVTactics;
	const CVTacticsData air = hasAirTactics ? *battle.FleetCVTactics : CVTacticsData();
	AI_FIghter.AiSetting(MainCategory::F, air);
	AI_TorpedoBomber.AiSetting(MainCategory::TB, air);
	AI_DIveBomber.AiSetting(MainCategory::DB, air);
	AI_FlatBomber.AiSetting(MainCategory::FB, air);
	AI_SpecialCargo.AiSetting(MainCategory::SC, air);
	AI_AirToGroundRocket.AiSetting(MainCategory::AGR, air);
}

void UnitControl_AI::SetBattleRange(const UnitControl &requester)
{
	m_BattleRange = AI_Main.Get_AI_BattleRange(requester.UC_Ship->m_SpecStatus->GetBattleRange());
	const Vec3 side = RandomHeading();
	m_TaretDeceptionPointRate = side * random::Range(0.2f, 1.f);
}

// --- Where to steer.

Vec3 UnitControl_AI::GetShipWayPoint(const UnitControl_Ship &requester, const UnitControl_Ship *target, float battleRange)
{
	const bool bowOn = requester.Target_HoldForwardType;
	if(!target)
		m_CurrentShipWayPoint = RandomWayCheck(requester, kIdlePatrol, kIdlePatrol);
	else if(bowOn && !requester.m_SpecStatus->Torpedo.UseCheck)
		m_CurrentShipWayPoint = RandomWayCheck(requester, 10, 20);
	else if(bowOn && requester.m_TorpedoHF)
		m_CurrentShipWayPoint = SubmarineWayCheck(requester, *target);
	else
		m_CurrentShipWayPoint = ShipWayCheck(*requester.m_PredictionStatus, target->m_PredictionStatus->m_Position, battleRange);
	return m_CurrentShipWayPoint;
}

Vec3 UnitControl_AI::ShipWayCheck(const PredictionStatus &ship, Vec3 target, float battleRange)
{
	const Vec3 origin = ship.m_Position, toTarget = target - origin;
	const float distance = glm::length(toTarget);
	if(battleRange < distance) {
		// She closes on a tangent to the circle of her range, the one that takes the smaller turn.
		const float tangent = std::sqrt(std::max(distance * distance - battleRange * battleRange, 1e-6f));
		const Vec3 aside = glm::cross(Normalise(toTarget), kUp) * (distance * battleRange / tangent);
		const bool first = Angle(ship.m_Forward, toTarget + aside) < Angle(ship.m_Forward, toTarget - aside);
		return first ? target + aside : target - aside;
	}
	if(distance < battleRange && glm::length(origin) > std::max(glm::length(target), kInsideStandard))
		return origin + Abeam(origin, ship.m_Forward) * kBattleAreaReach;
	// Too near: she draws off at 45 degrees, which keeps most of her guns bearing.
	const Vec3 away = Normalise(Level(-toTarget));
	return origin + (away + Abeam(away, ship.m_Forward)) * kBeyondTheArea;
}

// With loaded tubes she runs at the place where a torpedo would meet the target; otherwise straight away.
Vec3 UnitControl_AI::SubmarineWayCheck(const UnitControl_Ship &requester, const UnitControl_Ship &target)
{
	const Vec3 origin = requester.m_PredictionStatus->m_Position;
	const Vec3 toTarget = target.m_PredictionStatus->m_Position - origin;
	if(!requester.m_TorpedoHF->IsFirstLoaded())
		return origin - toTarget;
	const float speed = requester.m_SpecStatus->ShootSpeed(ShootType::Torpedo);
	return target.m_PredictionStatus->TimePredictionWorld(speed > 0 ? glm::length(toTarget) / speed : 0, true);
}

// A point amid the battle area. She keeps it until she is there or has tired of it. Without a target there is no hurry:
// what lies within her turning circle counts as reached, or she would sail round it.
Vec3 UnitControl_AI::RandomWayCheck(const UnitControl_Ship &requester, float leastSeconds, float mostSeconds)
{
	const PredictionStatus &ship = *requester.m_PredictionStatus;
	const float arrival = m_Target_UC ? kPatrolArrival : std::max(kPatrolArrival, ship.m_MaxSteeringRadius);
	const bool arrived = glm::distance(ship.m_Position, m_PatrolPoint) <= arrival;
	if(arrived || randomWayInterval < GameTime()) {
		randomWayInterval = GameTime() + random::Range(leastSeconds, mostSeconds);
		const Vec3 direction = RandomHeading();
		m_PatrolPoint = direction * random::Range(0.f, kPatrolReach);
	}
	return m_PatrolPoint;
}
