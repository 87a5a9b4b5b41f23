// What battles report. The back end can't see a battle: it takes strain, modifiers and lucky finds as told, holds
// kills and targets to what the layouts have, and works out the earnings itself. Its answers bring no records,
// because the game credits a sortie's star and an escort's pay only when their results have been shown.

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "rules/account.h"
#include "rules/account_level.h"
#include "rules/battle_earnings.h"
#include "rules/escort_orders.h"
#include "rules/fleet.h"
#include "rules/resources.h"
#include "services/embedded/write_handler.h"
#include "specs/stage_table.h"

namespace {

constexpr int kLongestRun = 10000;

const Records<StageLevelStatus> &Stages()
{
	// Read on the first call and kept until the program ends, so references to its stages stay
	// valid between writes.
	static const Records<StageLevelStatus> stages = ReadPackagedStages();
	return stages;
}

// Guards and extras count too.
int EnemiesIn(const StageLevelStatus &stage)
{
	size_t count = 0;
	// A stage with an enemy group of 3, an allied group of 2 and an extra enemy group of 4 counts
	// 7.
	for(const auto *groups : {&stage.FleetInfo, &stage.ExtraInfo})
		for(const Ref<StageLevel_GroupInfo> &group : *groups)
			count += group->Legion == Legion::Ally ? 0 : group->Member.size();
	return int(count);
}

// The largest number of enemies in a single stage that passes the test, not a sum over stages.
// When no stage passes it is 0, and Kills then accepts nothing but 0.
template<class Test>
int MostEnemies(Test isMeant)
{
	int most = 0;
	for(const Ref<StageLevelStatus> &stage : Stages())
		if(isMeant(*stage))
			most = std::max(most, EnemiesIn(*stage));
	return most;
}

// A told number outside the range refuses the whole write; it isn't cut down to the limit as
// strain is.
int Kills(const WriteCall &write, int told, int most)
{
	write.Require(told >= 0 && told <= most, "more kills than there are enemies");
	return told;
}

int BermudaKills(const WriteCall &write, int told)
{
	return Kills(write, told, MostEnemies([](const StageLevelStatus &stage) { return stage.Stage == "Bermuda"; }));
}

// The outcome is the write's own action type. Any other word is refused, so false means that a
// defeat was told.
bool IsWon(const WriteCall &write)
{
	const std::string &result = write.Write.ActionType;
	write.Require(result == "Success" || result == "Fail", "neither won nor lost");
	return result == "Success";
}

// The fleet that fought, with the strain that her ships came home with.
const FleetData &TakeFleet(const WriteCall &write)
{
	// A negative number turns into a huge size_t and fails the size check. The second half of that
	// check refuses a place in the list that holds no fleet.
	const size_t number = size_t(write.Number("TargetFleet"));
	write.Require(number < write.Player.FleetDataList.size() && write.Player.FleetDataList[number], "no such fleet");
	const FleetData &fleet = *write.Player.FleetDataList[number];
	const Records<PossessionShip> ships = ShipsOf(fleet);
	const std::vector<float> strain = ReadNumbers(write.Text("HullStressList"), "_");
	// Empty slots need a value too, because strain and ships are matched by position: three slots
	// with the middle one empty take a text like "12_0_40".
	write.Require(strain.size() == ships.size(), "not one strain a slot");
	for(size_t slot = 0; slot < ships.size(); slot++)
		if(ships[slot]) {
			ships[slot]->HullStress = std::clamp(strain[slot], 0.f, 100.f);
			ships[slot]->LevelUp(0); // a level may cost less since her last battle
		}
	return fleet;
}

// --- The campaign

BattleDeeds FrontDeeds(const WriteCall &write)
{
	// The three sortie writes below share these checks, so experience, reward and clearing can't
	// be told for a front that is unknown or not reached. The front is a bare pointer into the
	// tables, which go on owning it.
	BattleDeeds deeds;
	deeds.Type = BattleType::BattleFront;
	deeds.Front = FindIndex(Tables().BattleFrontList, write.Text("BattleFrontIndex")).get();
	deeds.Difficulty = write.Number("BattleFrontDifficulty");
	write.Require(deeds.Front && deeds.Difficulty >= 0 && deeds.Difficulty <= int(DifficultyType::Impossible), "no such front");
	write.Require(IsFrontReached(*deeds.Front), "the front isn't reached yet");
	deeds.EndTime = write.Time("EndTime");
	return deeds;
}

const WriteHandler frontEvent(kFrontEventWrite, [](WriteCall &write) {
	for(const auto &[type, count] : write.Record<OrderedMap<int>>("EventStatus")) {
		// One foreign type or a count other than 1 refuses the write; an empty map passes and
		// changes nothing.
		write.Require(type == "Battle_Operation" && count == 1, "not what one battle counts");
		StaticFunction::EventPointCalculate(type, count, write.Now);
	}
});

const WriteHandler frontExp(kFrontExpWrite, [](WriteCall &write) {
	// Strain and the academy's training come before the result is looked at, so they stand after a
	// defeat as well.
	const FleetData &fleet = TakeFleet(write);
	TrainAcademyCrews();
	if(!IsWon(write))
		return;
	BattleDeeds deeds = FrontDeeds(write);
	// Kills are held to the largest stage that lies on a path of this front at this difficulty,
	// since the write doesn't say which stage was fought.
	auto isOnRoute = [&](const StageLevelStatus &stage) {
		return deeds.Front->GetPath(deeds.Difficulty, stage.Index) != nullptr;
	};
	deeds.DestroyEnemyCount = Kills(write, write.Number("DestroyEnemyCount"), MostEnemies(isOnRoute));
	RewardSpecStatus modifiers;
	write.Require(ReadExperienceCheck(write.Text("Check"), modifiers), "no modifiers of experience");
	GrowFleet(deeds, fleet, modifiers);
	// Counted for frontClear, which pays account experience by this tally and refuses to clear a
	// front without a win.
	write.Tallies[kSortieWins]++;
});

const WriteHandler frontReward(kFrontRewardWrite, [](WriteCall &write) {
	const BattleDeeds deeds = FrontDeeds(write);
	const std::string_view check = write.Text("Check");
	// The last two characters tell whether a wreck was found, "T1" for yes and "T0" for no, and
	// what stands before them are the modifiers. The ending is tested first, so the text has at
	// least two characters when substr cuts them off.
	const bool wreck = check.ends_with("T1");
	RewardSpecStatus modifiers;
	write.Require((wreck || check.ends_with("T0")) && ReadRewardCheck(check.substr(0, check.size() - 2), modifiers),
	              "no modifiers of rewards");
	PayFront(deeds, modifiers);
	if(wreck)
		ResourceStack(kWreck).Count++;
});

// A lost one changes nothing: after a shortcut's battle the sortie even goes on.
const WriteHandler frontClear(kFrontClearWrite, [](WriteCall &write) {
	const BattleDeeds deeds = FrontDeeds(write);
	if(!IsWon(write))
		return;
	// Taking the tally sets it back to 0, so the same wins can't pay twice and the next sortie
	// counts from the start.
	const int wins = std::exchange(write.Tallies[kSortieWins], 0);
	write.Require(wins > 0, "no battle was won");
	// The wins that pay are limited by the route: after 7 wins on a route where MostBattles gives
	// 5, experience is paid for 5.
	AddAccountExperience(GetPlayerExp(deeds.Type) * std::min(wins, MostBattles(RouteOf(*deeds.Front, deeds.Difficulty))));
	NotePlayerLevel();
	ClearFront(*deeds.Front, deeds.Difficulty);
});

const WriteHandler firstTutorial(kFirstTutorialWrite, [](WriteCall &) { CompleteFirstTutorial(); });

// --- Exercises

// What was achieved on each route, against the groups from that one on.
std::vector<int> Achieved(const WriteCall &write, const char *key, const Exercise &exercise, size_t firstGroup)
{
	// The stage that an exercise names must be among the packaged ones, because the result is
	// dereferenced at once.
	const StageLevelStatus &stage = *FindBy(Stages(), &StageLevelStatus::Stage, exercise.Stage);
	// Extras are put behind the guards in one list, and firstGroup counts through both: with three
	// groups in FleetInfo, 3 is the first extra group.
	Records<StageLevel_GroupInfo> groups = stage.FleetInfo;
	groups.insert(groups.end(), stage.ExtraInfo.begin(), stage.ExtraInfo.end());
	const std::vector<float> told = ReadNumbers(write.Text(key), "_");
	write.Require(told.size() == Exercise::kRoutes, "not one result a route");
	std::vector<int> achieved;
	// A route's result can't exceed the members of its own group. Fractions are dropped before the
	// check, so 2.9 counts as 2.
	for(size_t route = 0; route < Exercise::kRoutes; route++)
		achieved.push_back(Kills(write, int(told[route]), int(groups.at(firstGroup + route)->Member.size())));
	return achieved;
}

const WriteHandler dailyClear(kDailyClearWrite, [](WriteCall &write) {
	BattleDeeds deeds;
	deeds.Daily = FindIndex(Tables().BattleDailyList, write.Text("BattleDailyIndex")).get();
	// An unknown index leaves Daily null and so exercise null as well; the check below covers both
	// cases.
	const Exercise *exercise = deeds.Daily ? FindExercise(deeds.Daily->Index) : nullptr;
	write.Require(exercise && IsWon(write), "no such exercise, or a lost one");
	write.Require(write.Player.PlayerData.DailyMissionCount > 0, "no attempt is left");
	const std::vector<int> basic = Achieved(write, "BasicValue", *exercise, exercise->FirstBasicGroup);
	const std::vector<int> bonus = Achieved(write, "BonusValue", *exercise, exercise->FirstBonusGroup);
	deeds.Type = exercise->Type;
	// The basic results alone make the reward in the deeds; the bonus results go to ClearExercise
	// and nowhere else.
	deeds.Reward_Basic = deeds.Daily->DailyReward.GetDailyReward_Basic(basic);
	deeds.EndTime = write.Time("EndTime");
	RewardSpecStatus none;
	NotePlayerLevel();
	GrowFleet(deeds, TakeFleet(write), none);
	ClearExercise(*deeds.Daily, basic, bonus);
});

// --- The Bermuda run

int RunLength(const WriteCall &write, int told)
{
	// Shared by the experience and the reward of a run, so both hold the told length to 1 up to
	// kLongestRun.
	write.Require(told > 0 && told <= kLongestRun, "no number of battles");
	return told;
}

const WriteHandler bermudaExp(kBermudaExpWrite, [](WriteCall &write) {
	const FleetData &fleet = TakeFleet(write);
	// The strain is already taken over by now, so a lost run still wears the fleet but earns no
	// experience.
	if(!IsWon(write))
		return;
	BattleDeeds deeds;
	deeds.Type = BattleType::Bermuda;
	deeds.Daily = FindIndex(Tables().BattleBermudaList, write.Text("BattleDailyIndex")).get();
	// Battles and kills come in one text: "12T30" is a run of 12 battles with 30 kills. Two
	// numbers are required before either is read.
	const std::vector<float> info = ReadNumbers(write.Text("Info"), "T");
	write.Require(deeds.Daily && info.size() == 2, "no such run");
	deeds.BattleCount = RunLength(write, int(info[0]));
	deeds.DestroyEnemyCount = BermudaKills(write, int(info[1]));
	deeds.EndTime = write.Time("EndTime");
	RewardSpecStatus none;
	NotePlayerLevel();
	GrowFleet(deeds, fleet, none);
});

const WriteHandler bermudaReward(kBermudaRewardWrite, [](WriteCall &write) {
	const std::vector<float> digits = ReadNumbers(write.Text("Check"), "T");
	write.Require(digits.size() == 2, "not two draws");
	// Each of the two digits is a draw of its own: one below kFirstBlankDigit wins, one equal to
	// it or above is a blank.
	PayBermuda(RunLength(write, write.Number("BattleCount")), digits[0] < kFirstBlankDigit, digits[1] < kFirstBlankDigit);
});

const WriteHandler bermudaClear(kBermudaClearWrite,
                                [](WriteCall &write) { CountBermudaBattle(BermudaKills(write, write.Number("DestroyCount"))); });

// --- Escorts

const WriteHandler escortStart(kEscortStartWrite, [](WriteCall &write) {
	write.Require(StartEscort(write.Number("Chapter"), write.Number("Stage"), write.Number("Fleet"), write.Time("StartTime")),
	              "that fleet can't go there");
});

// One that a battle ends stays at full risk until "EscortClear" tells of a victory.
const WriteHandler escortCease(kEscortCeaseWrite, [](WriteCall &write) {
	const Ref<EscortData> escort = FindEscort(write.Number("Chapter"), write.Number("Stage"));
	write.Require(IsEscortRunning(escort.get()), "no fleet is out there");
	const DateTime end = write.Time("EndTime");
	const EscortPay pay = CalculateEscortRewrad(*escort, end, write.Number("Count"));
	// The told count goes into the calculation and must come back unchanged. If 5 cycles are told
	// and the calculation allows 3, the write is refused instead of being paid for 3.
	write.Require(pay.Count == write.Number("Count"), "not so many cycles have passed");
	// A missing "Battle" reads as false and ends the escort the ordinary way.
	if(write.Flag("Battle"))
		EndEscort(*escort, pay, kFullRisk, end);
	else
		CeaseEscort(*escort, pay, end);
});

const WriteHandler escortClear(kEscortClearWrite, [](WriteCall &write) {
	const Ref<EscortData> escort = FindEscort(write.Number("Chapter"), write.Number("Stage"));
	// A negative Fleet means that no fleet is assigned any more. Together with full risk that
	// marks an escort ended by a battle and not yet cleared.
	write.Require(escort && escort->Fleet < 0 && escort->Risk == kFullRisk, "no battle has ended that escort");
	// This also makes a second report of the same victory fail the check above.
	escort->Risk = 0;
	write.Player.AnalyticsStatus["EscortBattleCount"]++;
	NotePlayerLevel();
});

// --- After every battle

const WriteHandler destroyShip(kDestroyShipWrite, [](WriteCall &write) {
	// The fleet of a ranked or fortress opponent stands in no layout.
	int left = std::max(MostEnemies([](const StageLevelStatus &) { return true; }), FleetData::kSlots);
	std::vector<int> kills;
	// All five classes draw on one allowance: with 10 left, 6 carriers leave 4 for the other four.
	// The keys must stay in the order of CountKills' arguments, because the results are passed on
	// by position.
	for(const char *key : {"Destroy_CV", "Destroy_BB", "Destroy_CL", "Destroy_DD", "Destroy_SS"})
		left -= kills.emplace_back(Kills(write, write.Number(key), left));
	CountKills(kills[0], kills[1], kills[2], kills[3], kills[4]);
});

const WriteHandler fleetConsumable(kFleetConsumableWrite, [](WriteCall &write) {
	// Starting with one empty entry lets each '+' open the next: "a+b" gives "a" and "b". An empty
	// text still gives one entry, an empty index, which has to pass the lookup like the others.
	std::vector<std::string> consumables(1);
	for(char letter : write.Text("ConsumableList"))
		if(letter == '+')
			consumables.emplace_back();
		else
			consumables.back() += letter;
	// The whole list is checked before anything is used up.
	for(const std::string &index : consumables)
		write.Require(FindIndex(Tables().ConsumableStatusList, index) != nullptr, "no such consumable");
	UseUpConsumables(consumables);
});

const WriteHandler dockyardCarrier(kDockyardCarrierWrite, [](WriteCall &write) {
	write.Require(HastenCarrier(write.Text("BattleType")), "no carrier is hastened by that");
});

} // namespace
