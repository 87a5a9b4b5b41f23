/*
 * Runs an escort from its start to its settlement. StartEscort ties a fleet to the stage's record.
 * CalculateEscortRewrad works out the whole cycles since then with their risk and pay, and changes
 * nothing; EndEscort hands that pay out and frees the record, and CeaseEscort adds the credit for
 * the account. A Fleet of -1 in the record means that the stage is idle, so the pay has to be
 * calculated before the escort is ended.
 */
#include "rules/escort.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/account.h"
#include "rules/account_level.h"
#include "rules/escort_orders.h"
#include "rules/events.h"
#include "rules/fleet.h"
#include "rules/price.h"
#include "rules/sortie.h"
#include "rules/war_effort.h"

namespace {

constexpr int kEscortBoost = 15;

template<class Row>
Ref<Row> FindStage(const Records<Row> &rows, int chapter, int stage)
{
	for(const Ref<Row> &row : rows)
		if(row && row->Chapter == chapter && row->Stage == stage)
			return row;
	return nullptr;
}

Records<PossessionShip> EscortShips(const EscortData &ed) { return ShipsOf(*Player().FleetDataList.at(size_t(ed.Fleet))); }

// The fleet, the naval command's research and the boost each add to what the one before has made of it.
int Raised(int amount, float fleetPercent, const char *warEffort, const EventStatus_Boost *boost)
{
	// An amount of 100 with 10 percent from the fleet, 5 from research and a 50 percent boost
	// becomes 110, then 116 as 5.5 rounds up to 6, then 174.
	amount += CeilToInt(fleetPercent * float(amount) * 0.01f);
	amount += CeilToInt(WarEffortValue(warEffort) * 0.01f * float(amount));
	if(!boost)
		return amount;
	const bool percent = boost->Calculate.find("Per") != std::string::npos;
	return amount + CeilToInt(percent ? boost->Value * float(amount) * 0.01f : boost->Value);
}

} // namespace

Ref<EscortData> FindEscort(int chapter, int stage)
{
	return FindStage(Player().BuildingData.PortData.EscortList, chapter, stage);
}

Ref<EscortStatus> FindEscortStatus(int chapter, int stage) { return FindStage(Tables().EscortStatusList, chapter, stage); }

bool IsEscortRunning(const EscortData *escort)
{
	const Records<FleetData> &fleets = Player().FleetDataList;
	// The -1 of an idle stage becomes a huge number and fails the bound.
	return escort && size_t(escort->Fleet) < fleets.size() && fleets[size_t(escort->Fleet)] &&
	       FindEscortStatus(escort->Chapter, escort->Stage);
}

bool StartEscort(int chapter, int stage, int fleet, DateTime utcNow)
{
	using namespace StaticFunction;
	const Ref<EscortData> escort = FindEscort(chapter, stage);
	const Ref<EscortStatus> row = FindEscortStatus(chapter, stage);
	const Records<FleetData> &fleets = Player().FleetDataList;
	if(!escort || !row || escort->Fleet != -1 || size_t(fleet) >= fleets.size() || !fleets[size_t(fleet)])
		return false;
	if(isEmptyFleet(*fleets[size_t(fleet)]) || isOverhaulFleet(fleet) || isEscortFleet(fleet) ||
	   FleetTotalLevel(fleet) < row->Level)
		return false;
	if(!Pay({{kSupplies, FleetTotalMaterial(fleet, utcNow)}}, utcNow))
		return false;
	// Risk is left alone: a new escort goes on from what the last one left on the stage.
	escort->Fleet = fleet;
	escort->StartTime = utcNow;
	return true;
}

EscortFleetBonus EscortBonusOf(int fleet)
{
	const EscortBonus &table = Tables().BuildingStatus.PortStatus.EscortBonus;
	EscortFleetBonus sum;
	for(const Ref<PossessionShip> &ship : ShipsOf(*Player().FleetDataList.at(size_t(fleet)))) {
		// A "CV" adds nothing; any other class but BB and CL uses the third row.
		if(!ship || ship->Category == "CV")
			continue;
		const int row = ship->Category == "BB" ? 0 : ship->Category == "CL" ? 1 : 2;
		sum.time += Nearest(table.Time, row);
		sum.reward += Nearest(table.Reward, row);
		sum.experience += Nearest(table.Experience, row);
	}
	return sum;
}

EscortPay CalculateEscortRewrad(const EscortData &ed, DateTime utcNow, int mostCycles)
{
	const EscortStatus &stage = *FindEscortStatus(ed.Chapter, ed.Stage);
	const EscortFleetBonus bonus = EscortBonusOf(ed.Fleet);
	// At least 1, since the elapsed time is divided by it.
	const int cycle = std::max(CeilToInt(bonus.time * float(stage.Time) * 0.01f + float(stage.Time)), 1);
	const int64_t due = (utcNow.milliseconds / 1000 - ed.StartTime.milliseconds / 1000) / cycle;

	EscortPay pay;
	pay.Risk = std::min(ed.Risk, kFullRisk);
	// From a risk of 70 with 10 a cycle, five due cycles give 80, 90 and 100, so three are paid. A
	// time before the start leaves no cycle to count.
	while(pay.Count < std::min<int64_t>(due, mostCycles)) {
		pay.Count++;
		pay.Risk = std::clamp(pay.Risk + stage.Risk, 0, kFullRisk);
		if(pay.Risk == kFullRisk)
			break; // the cycle that brings it there still counts
	}
	const EventStatus_Boost *boost = RunningBoost(kEscortBoost, utcNow);
	pay.Exp = pay.Count * Raised(stage.Experience, bonus.experience, kConvoySchool, boost);
	// Each amount is rounded for one cycle and then multiplied, so every cycle pays the same. A
	// reward that the stage lists twice adds up.
	for(size_t i = 0; i < std::min(stage.RewardIndex.size(), stage.RewardValue.size()); i++)
		pay.Rewards[stage.RewardIndex[i]] += pay.Count * Raised(stage.RewardValue[i], bonus.reward, kEscortContracts, boost);
	return pay;
}

void EndEscort(EscortData &ed, const EscortPay &pay, int risk, DateTime utcNow)
{
	// The ships are found through ed.Fleet, so they are paid before it becomes -1; after that
	// EscortShips would throw.
	if(pay.Count > 0) {
		for(const Ref<PossessionShip> &ship : EscortShips(ed))
			if(ship)
				ship->LevelUp(pay.Exp);
		for(const auto &[index, amount] : pay.Rewards)
			ChangeResource(ResourceStack(index), amount, true, utcNow);
	}
	ed.Fleet = -1;
	ed.Risk = risk;
	ed.StartTime = {};
}

void CeaseEscort(EscortData &ed, const EscortPay &pay, DateTime utcNow)
{
	EndEscort(ed, pay, pay.Risk, utcNow);
	// An escort without a full cycle still ends but earns the account nothing; three cycles earn
	// it 15.
	if(pay.Count == 0)
		return;
	Player().AnalyticsStatus["EscortCount"] += pay.Count;
	AddAccountExperience(kAccountExpACycle * pay.Count);
}
