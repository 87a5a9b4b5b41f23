/*
 * Fights battles to the end, frame by frame, and adds up their outcomes in a TrialTally. A Voyage
 * puts player records of its own in force for as long as it lives, and its Fight carries the
 * ships' remaining hit points from one battle into the next. The sortie, run, escort and exercise
 * trials differ in which battles they hand to it and when they stop. A meeting of two fleets goes
 * by a Skirmish instead, but shares FightOut with the others.
 */
#include "tools/run/sea_trial.h"

#include <sstream>

#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/records/game_tables.h"
#include "core/records/lookup.h"
#include "rules/battle_earnings.h"
#include "rules/items.h"
#include "specs/calculate_ship.h"
#include "tools/run/skirmish.h"
#include "tools/tables/sample_account.h"

namespace {

constexpr float kBrief = 60, kLong = 300;

double s_Frame = 1.0 / 30;

using Helm = void (*)(Manager_Game &game);

// Answers whether it was won.
bool FightOut(Manager_Game &game, TrialTally &tally, Helm helm = nullptr)
{
	const LegionUnitGroupInfo &own = *game.m_GroupInfo_AllyMain;
	const float start = GameTime();
	// Noted before the first frame, since the losses are a difference: 6 afloat at the start and 4
	// at the end add 2.
	const int afloat = own.liveListEnd;
	while(game.m_GameSequence == SequenceType::Play) {
		if(helm)
			helm(game);
		World::Get().Frame(s_Frame);
	}
	const float seconds = GameTime() - start;
	const bool won = game.m_LevelObjectiveResult == ObjectiveResultType::Success;
	tally.Battles++;
	tally.Victories += won;
	tally.ShipsLost += afloat - own.liveListEnd;
	// Both bounds are strict: a battle of exactly 60 or 300 seconds is neither brief nor long.
	tally.Brief += seconds < kBrief;
	tally.Long += seconds > kLong;
	tally.TimedOut += game.GetTimeOver();
	tally.Seconds += seconds;
	return won;
}

// One fleet from the port until it is beaten or comes home.
class Voyage {
public:
	explicit Voyage(const FleetPlan &fleet) : m_Player(Beginner()), m_InForce(Tables(), m_Player)
	{
		m_Player.OptionData.m_Language = "Eng";
		Commission(fleet);
	}

	bool Fight(const Ref<BattleInfo_Ingame> &battle, TrialTally &tally, Helm helm = nullptr)
	{
		battle->SetFleet(0, true);
		Manager_Game &game = OpenBattle(battle);
		ForEachShip(game, [&](UnitControl &unit, PossessionShip &ship) {
			// A ship that hasn't fought yet enters with a share of 1. Rounding up keeps a nearly
			// sunk one afloat: 0.001 of 900 is 0.9 and becomes 1.
			unit.SetSurvivabilityOrigin(CeilToInt(m_Left.Get(ship.Index, 1) * float(unit.SurvivabilityMax)));
		});
		const bool won = FightOut(game, tally, helm);
		ForEachShip(game, [&](UnitControl &unit, PossessionShip &ship) {
			// A sunk ship leaves the fleet but keeps her entry, with a share of 0, so that End
			// still counts her.
			m_Left[ship.Index] = unit.GetSurvivabilityPer();
			if(unit.Survivability == 0)
				LeaveFleet(ship);
		});
		return won;
	}

	void End(bool success, TrialTally &tally) const
	{
		tally.Tries++;
		tally.Successes += success;
		// The mean of the ships that fought: 0.5 and 0 add 0.25. Dividing inside the loop lets a
		// voyage without a battle add nothing, instead of dividing by zero.
		for(const auto &[index, share] : m_Left)
			tally.Left += share / float(m_Left.size());
	}

private:
	template<class Use>
	static void ForEachShip(const Manager_Game &game, Use use)
	{
		for(const UnitControl_Ship *member : game.m_GroupInfo_AllyMain->m_Member)
			if(member->m_SlotStatus != ShipSlotStatus::Empty)
				use(*member->m_UnitControl, *member->m_CalculateShip->m_PossessionShip);
	}

	// Has to stay ahead of m_InForce: members are built in this order and destroyed in reverse, so
	// the records outlast their being in force.
	PlayerRecords m_Player;
	RecordsInForce m_InForce;
	OrderedMap<float> m_Left;
};

// Once a salvage has begun, its raiders come out; the fleet sinks them, and then sails to the next site.
void LeadToTheWrecks(Manager_Game &game)
{
	// With three routes, groups 1 to 3 would be the raiders and 4 to 6 the wrecks, in the same
	// order. The first route with raiders afloat decides the orders and ends the search.
	for(size_t route = 0; route < Exercise::kRoutes; route++) {
		const LegionUnitGroupInfo &raiders = *game.m_GroupInfo.at(1 + route);
		if(raiders.liveListEnd == 0)
			continue;
		const UnitControl &wreck = *game.m_GroupInfo.at(1 + Exercise::kRoutes + route)->m_Member.at(0)->m_UnitControl;
		const Vec3 goal = wreck.EnduceTrigger ? kNoPoint : Level(wreck.GetCurrentPos());
		for(UnitControl_Ship *ship : game.m_GroupInfo_AllyMain->m_Member)
			if(ship->m_SlotStatus == ShipSlotStatus::Play && ship->m_ManualTarget_Point != goal)
				ship->SetManualTarget_Point(goal);
		return;
	}
}

// Left alone, ships fight the escorts while the merchantmen get away.
void LeadToTheConvoys(Manager_Game &game)
{
	// The fleet gets one target at a time: the first merchantman, by route and then by place, who
	// is neither sunk nor marked ObjectiveComplete. Ships that have her as their target already
	// get no new order.
	for(size_t route = 0; route < Exercise::kRoutes; route++)
		for(const UnitControl_Ship *merchantman : game.m_GroupInfo.at(1 + route)->m_Member) {
			UnitControl *target = merchantman->m_UnitControl.get();
			if(target->Survivability == 0 || target->ObjectiveComplete)
				continue;
			for(UnitControl_Ship *ship : game.m_GroupInfo_AllyMain->m_Member)
				if(ship->m_SlotStatus == ShipSlotStatus::Play && ship->m_ManualTarget_UC != target)
					ship->SetManualTarget_UC(target);
			return;
		}
}

// Gunnery asks for good guns only.
Helm HelmFor(BattleType exercise)
{
	return exercise == BattleType::Daily02 ? LeadToTheWrecks : exercise == BattleType::Daily03 ? LeadToTheConvoys : nullptr;
}

// Each name is led by a space, so that the result can be joined to a line for Skirmish::Place. The
// odds lie wholly on the last grade, as in {0, 0, 1} for grade 3; a grade below 1 would leave no
// last entry to set.
std::string DrawShips(const std::string &classes, int grade)
{
	std::string ships;
	std::istringstream words(classes);
	for(std::string type; words >> type;) {
		std::vector<float> odds(size_t(grade), 0);
		odds.back() = 1;
		ships += " " + DrawShip(type, odds);
	}
	return ships;
}

} // namespace

void TrialTally::operator+=(const TrialTally &more)
{
	// A new int counter has to join this list, and a new float the lines below it, or it is lost
	// when tallies are added.
	for(int TrialTally::*count : {&TrialTally::Tries, &TrialTally::Successes, &TrialTally::Battles, &TrialTally::Victories,
	                              &TrialTally::ShipsLost, &TrialTally::Brief, &TrialTally::Long, &TrialTally::TimedOut})
		this->*count += more.*count;
	Seconds += more.Seconds;
	Left += more.Left;
}

void SetTrialFrame(double seconds) { s_Frame = seconds; }

TrialTally TrySortie(const FleetPlan &fleet, const CampaignStep &step)
{
	TrialTally tally;
	Voyage voyage(fleet);
	bool goesOn = true;
	for(const Ref<O_BattleFront_Path> &node : step.Way()) {
		// A lost battle ends the way, and a node without a level has no battle. A way without
		// battles counts as a success.
		if(!goesOn || node->Level.empty())
			continue;
		const auto battle = std::make_shared<BattleInfo_Ingame>(step.Front, DifficultyType(step.Difficulty), false);
		battle->SetBattleFrontInit(node->Level);
		goesOn = voyage.Fight(battle, tally);
	}
	voyage.End(goesOn, tally);
	return tally;
}

TrialTally TryBermuda(const FleetPlan &fleet, const Ref<O_BattleDaily> &depth, int mostBattles)
{
	TrialTally tally;
	Voyage voyage(fleet);
	const auto run = std::make_shared<BattleInfo_Ingame>(depth);
	// One BattleInfo_Ingame serves the whole run and is set up anew before each battle. The limit
	// is tested after a battle, so one is fought even if mostBattles is 0.
	do
		run->SetBattleDailyInit();
	while(voyage.Fight(run, tally) && tally.Battles < mostBattles);
	voyage.End(tally.Victories > 0, tally);
	return tally;
}

TrialTally TryEscort(const FleetPlan &fleet, const Ref<O_BattleEscort> &escort)
{
	TrialTally tally;
	Voyage voyage(fleet);
	const auto battle = std::make_shared<BattleInfo_Ingame>(escort);
	battle->SetBattleEscortInit();
	voyage.End(voyage.Fight(battle, tally), tally);
	return tally;
}

ExercisePay TryExercise(const FleetPlan &fleet, const Ref<O_BattleDaily> &exercise, bool isLed)
{
	TrialTally tally;
	Voyage voyage(fleet);
	const auto battle = std::make_shared<BattleInfo_Ingame>(exercise);
	battle->SetBattleDailyInit();
	voyage.Fight(battle, tally, isLed ? HelmFor(battle->BattleType) : nullptr);
	return {battle->Reward_Basic, battle->Reward_Bonus};
}

TrialTally TryMeeting(const std::string &own, const std::string &enemy, int level, int grade)
{
	TrialTally tally;
	Skirmish meeting(level, {"own 0 -230 0" + DrawShips(own, grade), "enemy 0 200 180" + DrawShips(enemy, grade)});
	// Has to come before Open, which hands the battle a copy of the Stage.
	meeting.Stage.FleetInfo[0]->LeaderNum = -1; // as the enemy has none
	Manager_Game &game = meeting.Open();
	tally.Tries = 1;
	tally.Successes = FightOut(game, tally);
	auto share = [](const LegionUnitGroupInfo &group) {
		return float(group.SurvivabilityCurrent) / float(group.SurvivabilityMax);
	};
	tally.Left = share(*game.m_GroupInfo_AllyMain);
	return tally;
}
