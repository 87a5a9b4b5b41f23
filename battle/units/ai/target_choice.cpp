// Whom a unit sees, and whom she, her weapons and her squadrons go for.
#include <numeric>

#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/manager_game.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/ship/unit_control_ship.h"

namespace {

constexpr float kRechooseAfterFiring = 2;
constexpr float kDepthChargeRefresh = 0.2f;

// An index in a ranking is a place in this list, and likewise for the squadrons below, so the
// rankings fit only as long as the lists stay as they were when ranked.
const Records<UnitControl> &Units() { return Manager_Game::Instance()->m_StageLevelUnit; }
const Records<LegionAircraftSquadronInfo> &Squadrons() { return Manager_Game::Instance()->m_GroupSquadron; }

bool IsInduced(const UnitControl &unit) { return unit.GetObjectiveType() == StageLevel_ObjectiveType::EnduceValue; }

bool IsExposed(const UnitControl &unit)
{
	// Detected, still in play and not finished with its objective; ListUnits ranks nobody else.
	return unit.DetectCheck && !unit.ObjectiveComplete && unit.UC_Ship->m_SlotStatus == ShipSlotStatus::Play;
}

bool Matches(const UnitControl &unit, AI_TargetCategory category)
{
	switch(category) {
	case AI_TargetCategory::All:
		return true;
	case AI_TargetCategory::All_Warship:
		return unit.UC_Ship->m_SpecStatus->CheckCategory_Warship();
	case AI_TargetCategory::All_Other:
		return !unit.UC_Ship->m_SpecStatus->CheckCategory_Warship();
	case AI_TargetCategory::Leader:
		// The type is tested first, so that FleetLeaderCheck is asked of ships alone.
		return unit.UnitType == UnitType::Ship && unit.UC_Ship->FleetLeaderCheck();
	case AI_TargetCategory::CV:
		return unit.m_MainCategory == MainCategory::CV;
	case AI_TargetCategory::BB:
		return unit.m_MainCategory == MainCategory::BB;
	case AI_TargetCategory::CL:
		return unit.m_MainCategory == MainCategory::CL;
	case AI_TargetCategory::DD:
		return unit.m_MainCategory == MainCategory::DD;
	// The aircraft categories end here: they match squadrons, through the overload below, but no
	// unit.
	default:
		return false;
	}
}

bool Matches(const LegionAircraftSquadronInfo &squadron, AI_TargetCategory category)
{
	const MainCategory type = squadron.Type;
	switch(category) {
	case AI_TargetCategory::All:
		return true;
	case AI_TargetCategory::F:
		return type == MainCategory::F;
	case AI_TargetCategory::TB:
		return type == MainCategory::TB;
	case AI_TargetCategory::DB: // whatever attacks from above
		// So a wish for DB also accepts an SC squadron, while a wish for SC accepts nothing but
		// SC.
		return type == MainCategory::DB || type == MainCategory::FB || type == MainCategory::SC || type == MainCategory::AGR;
	case AI_TargetCategory::FB:
		return type == MainCategory::FB;
	case AI_TargetCategory::SC:
		return type == MainCategory::SC;
	case AI_TargetCategory::AGR:
		return type == MainCategory::AGR;
	default:
		return false;
	}
}

} // namespace

// --- Rankings.

void TargetRanking::Reset(size_t count)
{
	// Each round starts without candidates; only entries that are set afterwards take part.
	m_Values.assign(count, kNoCandidate);
	m_IsSorted = false;
	// The last order is kept as the start of the next sort. Only a changed count brings it back to
	// 0, 1, 2 and so on, which keeps it a complete list of valid indices.
	if(m_Order.size() != count) {
		m_Order.resize(count);
		std::iota(m_Order.begin(), m_Order.end(), 0);
	}
}

std::span<const int> TargetRanking::Sorted()
{
	// Sorted at the first request and then reused until the next Reset, so a ranking that nobody
	// asks for costs no sorting.
	if(!m_IsSorted) {
		// By insertion: the last order is nearly always still right.
		auto key = [&](int index) { return std::pair(m_Values[size_t(index)], index); };
		// Equal values are settled by index, so the result does not depend on how the last order
		// stood.
		for(size_t sorted = 1; sorted < m_Order.size(); sorted++)
			for(size_t place = sorted; place > 0 && key(m_Order[place]) < key(m_Order[place - 1]); place--)
				std::swap(m_Order[place], m_Order[place - 1]);
		// Entries without a candidate hold a negative value and therefore stand in front. With
		// units 0 and 3 unlisted, unit 1 at 5 and unit 2 at 3, the order is 0, 3, 2, 1 and the
		// answer is 2, 1.
		const auto first = std::ranges::partition_point(m_Order, [&](int index) { return m_Values[size_t(index)] < 0; });
		m_FirstCandidate = size_t(first - m_Order.begin());
		m_IsSorted = true;
	}
	return std::span(m_Order).subspan(m_FirstCandidate);
}

// --- Looking around.

void UnitControl_AI::SetTargetSortInfo(UnitControl &requester)
{
	// Fills the rankings that the target methods below read, so it has to run before them.
	const Vec3 position = requester.GetCurrentPos();
	const float nearest = ListUnits(requester, position);
	// A dived submarine is found only by who comes near.
	const bool dived = requester.UnitType == UnitType::Ship && requester.YaxisType == YaxisStatus::Dive;
	// With nobody listed, nearest is the largest float, so the test fails for a dived submarine.
	// YaxisType has been read above, before SetYaxisType runs.
	requester.SetDetectPoint(!dived || nearest < requester.UC_Ship->m_SpecStatus->Hull.DetectableRange);
	requester.SetYaxisType();
	ListSquadrons(requester, position);
}

float UnitControl_AI::ListUnits(const UnitControl &requester, Vec3 position)
{
	const Records<UnitControl> &units = Units();
	// Done before the early return below, so that a transport is left with empty rankings and not
	// with those of the round before.
	for(TargetRanking *ranking : {&m_ByCurrentHp, &m_ByMaxHp, &m_ByDistance})
		ranking->Reset(units.size());

	float nearest = std::numeric_limits<float>::max();
	const StageLevel_ObjectiveType objective = requester.GetObjectiveType();
	if(objective == StageLevel_ObjectiveType::TargetPointCount && !requester.UC_Ship->m_SpecStatus->GetArmsCheck())
		return nearest; // a transport only looks ahead
	// What is to be induced waits for the player's ships, whichever side it is on.
	const bool waitsForPlayer = objective == StageLevel_ObjectiveType::EnduceValue;
	for(size_t i = 0; i < units.size(); i++) {
		const UnitControl &unit = *units[i];
		// The rankings of a unit that waits for the player can therefore hold ships of her own
		// legion.
		const bool ofInterest = waitsForPlayer ? unit.UnitControlable && !IsInduced(unit)
		                                       : unit.m_Legion != requester.m_Legion && unit.m_Legion != Legion::Neutral;
		if(!ofInterest || !IsExposed(unit))
			continue;
		// Measured to DetectPoint and not to the unit's current position, so range tests made with
		// this ranking go by where she was detected.
		const float distance = glm::length(Level(unit.DetectPoint - position));
		m_ByCurrentHp.Set(i, float(unit.Survivability));
		m_ByMaxHp.Set(i, float(unit.SurvivabilityMax));
		m_ByDistance.Set(i, distance);
		nearest = std::min(nearest, distance);
	}
	return nearest;
}

void UnitControl_AI::ListSquadrons(const UnitControl &requester, Vec3 position)
{
	const Records<LegionAircraftSquadronInfo> &squadrons = Squadrons();
	m_ByDistance_Air.Reset(squadrons.size());
	// A squadron without Target stays unlisted. The first member stands for the whole squadron, so
	// one with Target must have a member.
	for(size_t i = 0; i < squadrons.size(); i++)
		if(const LegionAircraftSquadronInfo &squadron = *squadrons[i]; squadron.Target && squadron.Legion != requester.m_Legion)
			m_ByDistance_Air.Set(i, glm::length(Level(squadron.Member[0]->currentPoint - position)));
}

// --- The main target.

void UnitControl_AI::SetTarget(const UnitControl &requester, UnitControl *manualTarget_UC, Vec3 manualTarget_Point)
{
	// The order matters: a manual target is taken over first and then tested like any other, so
	// one that is no longer valid is dropped and replaced within the same call.
	SetTarget_Force(manualTarget_UC, manualTarget_Point);
	DropInvalidTarget();
	if(refreshTime >= GameTime())
		return;
	// Holds the choice until refreshTime is set again, as RefreshTarget and DropInvalidTarget do.
	refreshTime = kNever;
	m_Target_UC = GetTarget_UC(AI_Main, kAxisPass_Standard);
	SetBattleRange(requester);
}

void UnitControl_AI::SetTarget_Force(UnitControl *manualTarget_UC, Vec3 manualTarget_Point)
{
	// Without a manual target the present one stays, whereas the point is overwritten at each
	// call, even by kNoPoint.
	if(manualTarget_UC)
		m_Target_UC = manualTarget_UC;
	m_Target_Point = manualTarget_Point;
	if(manualTarget_UC || manualTarget_Point != kNoPoint)
		refreshTime = kNever;
}

void UnitControl_AI::DropInvalidTarget()
{
	const UnitControl *target = m_Target_UC;
	if(target && target->DetectCheck && target->UC_Ship->m_SlotStatus == ShipSlotStatus::Play &&
	   kAxisPass_Standard.Passes(*target))
		return;
	m_Target_UC = nullptr;
	// A time already past, so SetTarget goes straight on to choose. As long as nobody can be
	// found, this repeats at each call.
	refreshTime = 0;
}

void UnitControl_AI::RefreshTarget(bool forceRefresh)
{
	// Called at time 100 without force, it lets SetTarget choose again once the time is past 102,
	// and another call before then moves that further on. Persistent tactics stay with their
	// target until it becomes invalid.
	if(forceRefresh)
		refreshTime = 0;
	else
		refreshTime = AI_Main.Target_Distance == AI_BattleRange::Persistent ? kNever : GameTime() + kRechooseAfterFiring;
}

TargetRanking &UnitControl_AI::RankingOf(AI_Priority priority)
{
	// The lowest and the highest priority share one ranking, because GetTarget_UC can read it from
	// either end. Close and Far share the distances in the same way.
	if(priority == AI_Priority::LCS || priority == AI_Priority::HCS)
		return m_ByCurrentHp;
	return priority == AI_Priority::LMS || priority == AI_Priority::HMS ? m_ByMaxHp : m_ByDistance;
}

UnitControl *UnitControl_AI::GetTarget_UC(const AI_TacticsStatus &tacticsStatus, AxisPass axisPass)
{
	// Without any wish the nearest unit is taken at whatever distance, and the priority plays no
	// part.
	if(tacticsStatus.Target_CategoryTypeList.empty())
		return Nearest(axisPass, std::numeric_limits<float>::max());

	const AI_Priority priority = tacticsStatus.Target_Priority;
	const bool highestFirst = priority == AI_Priority::HCS || priority == AI_Priority::HMS || priority == AI_Priority::Far;
	const std::span<const int> order = RankingOf(priority).Sorted();
	auto bestOf = [&](AI_TargetCategory category) -> UnitControl * {
		for(size_t i = 0; i < order.size(); i++) {
			// The rankings ascend, so the highest is read from the back: of distances 300, 500 and
			// 900, Far looks at 900 first.
			UnitControl &unit = *Units()[size_t(order[highestFirst ? order.size() - 1 - i : i])];
			if(axisPass.Passes(unit) && Matches(unit, category))
				return &unit;
		}
		return nullptr;
	};
	// Each category is tried through the whole ranking before the next one, so the list outweighs
	// the priority: with CV before DD, a distant CV is chosen over a near DD.
	for(AI_TargetCategory category : tacticsStatus.Target_CategoryTypeList)
		if(UnitControl *best = bestOf(category))
			return best;
	// If no wish is met, the best unit of any category will do; null is left for when nobody
	// passes axisPass.
	return bestOf(AI_TargetCategory::All);
}

// --- Targets of weapons.

UnitControl *UnitControl_AI::Nearest(AxisPass axisPass, float range)
{
	for(int index : m_ByDistance.Sorted()) {
		// The ranking ascends, so nobody further on can be in range either. A unit at exactly the
		// range still counts.
		if(m_ByDistance.Value(size_t(index)) > range)
			break;
		if(UnitControl &unit = *Units()[size_t(index)]; axisPass.Passes(unit))
			return &unit;
	}
	return nullptr;
}

UnitControl *UnitControl_AI::KeepOrNearest(UnitControl *targetUC, AxisPass axisPass, float range)
{
	// A target that still serves is kept even when another has come nearer, which saves weapons
	// from switching to and fro. m_Number must be the unit's place in Units(), or the distance
	// read is another unit's.
	const bool willDo = targetUC && targetUC->Survivability != 0 && axisPass.Passes(*targetUC) &&
	                    m_ByDistance.Value(size_t(targetUC->UC_Ship->m_Number)) <= range;
	return willDo ? targetUC : Nearest(axisPass, range);
}

UnitControl *UnitControl_AI::GetMainGunTarget(UnitControl *targetUC, float shootRange)
{
	return KeepOrNearest(targetUC, kAxisPass_Standard, shootRange);
}

UnitControl *UnitControl_AI::GetTorpedoTarget(UnitControl *targetUC, float shootRange)
{
	return KeepOrNearest(targetUC, kAxisPass_Torpedo, shootRange);
}

UnitControl *UnitControl_AI::GetSecondaryGunTarget(Vec3 shootPos, float shootRange, Vec3 forward)
{
	for(int index : m_ByDistance.Sorted()) {
		if(m_ByDistance.Value(size_t(index)) > shootRange)
			break;
		UnitControl &unit = *Units()[size_t(index)];
		// The ranked distance counts from the requester, but the direction from shootPos. A
		// product of 0 or more takes in the half plane ahead with its edge: forward (1, 0, 0) and
		// an offset of (0, 0, 5) give 0, which is accepted.
		if(kAxisPass_Standard.Passes(unit) && glm::dot(forward, unit.GetCurrentPos() - shootPos) >= 0)
			return &unit;
	}
	return nullptr;
}

LegionAircraftSquadronInfo *UnitControl_AI::GetAAGunTarget(Legion targetLegion, float shootRange)
{
	const std::span<const int> order = m_ByDistance_Air.Sorted();
	// If the nearest squadron is out of range, so are all the others.
	if(order.empty() || m_ByDistance_Air.Value(size_t(order[0])) > shootRange)
		return nullptr;
	LegionAircraftSquadronInfo *nearest = Squadrons()[size_t(order[0])].get();
	return nearest->Legion == targetLegion ? nearest : nullptr;
}

void UnitControl_AI::SetDepthChargeTarget(const UnitControl &requester, float readyRange)
{
	// Between two refreshes the last list stays in use: one made at time 10 is made again once the
	// time is past 10.2.
	if(GameTime() <= m_DepthChargeTargetInterval)
		return;
	m_DepthChargeTargetInterval = GameTime() + kDepthChargeRefresh;
	m_DepthChargeTargets.clear();
	for(size_t i = 0; i < Units().size(); i++) {
		const UnitControl &unit = *Units()[i];
		const float distance = m_ByDistance.Value(i);
		// A negative distance marks a unit that is not ranked. The legion is tested here too,
		// because the rankings of a unit that waits for the player can hold her own side. The
		// ships are listed in the order of the units, not by distance.
		if(distance >= 0 && distance <= readyRange && kAxisPass_DepthCharge.Passes(unit) && unit.UnitType == UnitType::Ship &&
		   unit.m_Legion != requester.m_Legion && unit.Survivability != 0 && unit.DetectCheck)
			m_DepthChargeTargets.push_back(unit.UC_Ship);
	}
}

// A torpedo does not ask who is seen: it makes for where a ship was seen last.
UnitControl *UnitControl_AI::GetTorpedoTraceTarget(Legion legion, Vec3 pos, float traceDis)
{
	UnitControl *nearest = nullptr;
	// Squares are compared, which saves the roots. The limit tightens with each find: for a
	// traceDis of 50 it starts at 2500, a ship at an offset of (30, 0, 40) just meets it, and one
	// at (0, 0, 20) lowers it to 400.
	float nearestSquare = traceDis * traceDis;
	// Goes through the units themselves, since the rankings hold distances from the requester and
	// not from pos.
	for(const Ref<UnitControl> &unit : Units()) {
		if(unit->UnitType != UnitType::Ship || unit->m_Legion == legion || unit->Survivability == 0 || unit->ObjectiveComplete)
			continue;
		const Vec3 offset = unit->DetectPoint - pos;
		if(glm::dot(offset, offset) <= nearestSquare) {
			nearest = unit.get();
			nearestSquare = glm::dot(offset, offset);
		}
	}
	return nearest;
}

// --- Targets of squadrons and objectives.

LegionAircraftSquadronInfo *UnitControl_AI::GetFigherTarget(LegionAircraftSquadronInfo *squadronTarget)
{
	// The squadron stays on its target while that has Target and a living member; category and
	// distance are not weighed again.
	if(squadronTarget && squadronTarget->Target && squadronTarget->GetLiveMember())
		return squadronTarget;
	// The nearest of the first category that is met. Unlike GetTarget_UC there is no fallback, so
	// an empty list or one without a match gives null.
	for(AI_TargetCategory category : AI_FIghter.Target_CategoryTypeList)
		for(int index : m_ByDistance_Air.Sorted())
			if(LegionAircraftSquadronInfo &squadron = *Squadrons()[size_t(index)]; Matches(squadron, category))
				return &squadron;
	return nullptr;
}

UnitControl *UnitControl_AI::GetAttackerTarget(MainCategory mainCategory, UnitControl *targetUC)
{
	auto choose = [&](const AI_TacticsStatus &tactics, AxisPass axisPass) {
		// The present target is kept while it has hit points and can be reached by this kind of
		// attack; the tactics matter only for a new choice.
		const bool willDo = targetUC && targetUC->Survivability != 0 && axisPass.Passes(*targetUC);
		return willDo ? targetUC : GetTarget_UC(tactics, axisPass);
	};
	switch(mainCategory) {
	case MainCategory::TB:
		return choose(AI_TorpedoBomber, kAxisPass_Torpedo);
	case MainCategory::DB:
		return choose(AI_DIveBomber, kAxisPass_Standard);
	case MainCategory::FB:
		return choose(AI_FlatBomber, kAxisPass_Standard);
	case MainCategory::SC:
		return choose(AI_SpecialCargo, kAxisPass_Standard);
	case MainCategory::AGR:
		return choose(AI_AirToGroundRocket, kAxisPass_Standard);
	default:
		// Other kinds, fighters among them, get back what they came with, which may be null.
		return targetUC;
	}
}

UnitControl *UnitControl_AI::GetInvadeUnit(float range) const
{
	// Answers with the first ranked unit nearer than range in the order of the units, which need
	// not be the nearest one. A unit at exactly the range is not in yet.
	for(size_t i = 0; i < Units().size(); i++)
		if(const float distance = m_ByDistance.Value(i); distance >= 0 && distance < range)
			return Units()[i].get();
	return nullptr;
}
