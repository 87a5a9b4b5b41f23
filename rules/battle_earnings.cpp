/*
 * Turns a finished battle's deeds into experience, resources and campaign progress. Experience
 * starts from a gain by battle type, is boosted, then shifted by the distance between level and
 * stage; GrowFleet applies it to commander, ships and crews. ClearFront opens facilities and
 * convoys, gives the star and moves the current stage on. Modifiers can be written as a check text
 * and read back, and writing rounds them, so it settles the numbers that later calls use. Changes
 * go straight to the player's records in force.
 */
#include "rules/battle_earnings.h"

#include <charconv>
#include <numeric>
#include <optional>

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "engine/data/format.h"
#include "rules/events.h"
#include "rules/fleet.h"
#include "rules/items.h"
#include "rules/markers.h"
#include "rules/resources.h"
#include "rules/sortie.h"
#include "specs/ship_list.h"
#include "specs/ship_spec.h"

namespace {

// Counted from 1 and handed to RunningBoost as a number, so the order must not change.
enum Boost { kShipExpBoost = 1, kCrewExpBoost, kGoldBoost, kCrystalBoost, kWreckBoost };

constexpr int kLevelReach = 20; // that far above a stage nothing is learnt there, that far below it twice as much
constexpr int kMostShipExp = 2500;
constexpr int kChapterEnd = CampaignStage::kPerChapter - 1;
constexpr int kLastEscortChapter = 5; // these count from 1
constexpr int kEscortsAChapter = 3;

using Cal_Value = RewardSpecStatus::Cal_Value;

// --- Experience

bool IsExercise(BattleType type) { return type >= BattleType::Daily01 && type <= BattleType::Daily03; }

// 0 outside the campaign, where a level makes no difference.
int StageLevel(const BattleDeeds &deeds)
{
	return deeds.Type == BattleType::BattleFront ? Nearest(deeds.Front->DifficultyLevel, deeds.Difficulty) : 0;
}

int ExerciseGain(const BattleDeeds &deeds, std::string_view reward)
{
	// Reward_Basic goes to the one kind the exercise names, so ships and crews don't both learn
	// from it.
	return IsExercise(deeds.Type) && deeds.Daily->DailyReward.BasicIndex == reward ? deeds.Reward_Basic : 0;
}

int ShipGain(const BattleDeeds &deeds)
{
	if(deeds.Type == BattleType::BattleFront)
		return deeds.Front->Exp * deeds.DestroyEnemyCount;
	// Each battle of the run raises the worth of a kill: with ShipExp 10 and ShipAdditionalExp 2,
	// four kills in the third battle give 4 * (10 + 2 * 2) = 56.
	if(deeds.Type == BattleType::Bermuda)
		return deeds.DestroyEnemyCount * (deeds.Daily->ShipExp + deeds.Daily->ShipAdditionalExp * (deeds.BattleCount - 1));
	return ExerciseGain(deeds, "EXP_Warship");
}

int CrewGain(const BattleDeeds &deeds)
{
	// Rounded for one kill before multiplying, so kills count alike: level 16 gives 32 each, three
	// kills 96.
	if(deeds.Type == BattleType::BattleFront)
		return RoundToInt(std::pow(float(StageLevel(deeds)), 1.25f)) * deeds.DestroyEnemyCount;
	if(deeds.Type == BattleType::Bermuda)
		return deeds.DestroyEnemyCount * (deeds.Daily->CrewExp + deeds.Daily->CrewAdditionalExp * (deeds.BattleCount - 1));
	return ExerciseGain(deeds, "EXP_Crew");
}

int Boosted(int gain, Boost number, DateTime time)
{
	const EventStatus_Boost *boost = RunningBoost(number, time);
	// Value is a percentage: 20 on a gain of 50 adds 10.
	return boost ? gain + RoundToInt(boost->Value * float(gain) * 0.01f) : gain;
}

float BoostFactor(Boost number, DateTime time)
{
	const EventStatus_Boost *boost = RunningBoost(number, time);
	return boost ? boost->Value * 0.01f + 1 : 1;
}

// Five percent less for each level above the stage's, and as much more for each below.
int AdjustedByLevel(int gain, int levelsAbove)
{
	// A gain of 100 becomes 50 ten levels above the stage and 150 ten below. From 20 above on it
	// is 0; there is no limit downwards here, so callers that want one clamp first.
	return levelsAbove >= kLevelReach ? 0 : RoundToInt(float(gain) + float(levelsAbove * gain) * -0.05f);
}

// --- Resources

int Pay(const char *index, const char *counter, int amount)
{
	// Stack and counter take the same amount, and it is returned so PayFront can report it.
	ResourceStack(index).Count += amount;
	Player().AnalyticsStatus[counter] += amount;
	return amount;
}

// --- The campaign's progress

std::optional<CampaignStage> ReadPlace(std::string_view numbers, int first)
{
	// Needs exactly two numbers. The parameter first is where the text starts counting: "2_5" with
	// 1 gives chapter 1 and stage 4.
	const std::vector<float> both = ReadNumbers(numbers, "_");
	return both.size() == 2 ? std::optional(CampaignStage{int(both[0]) - first, int(both[1]) - first}) : std::nullopt;
}

// "Battlefront_2_5"
std::optional<CampaignStage> PlaceOf(const O_BattleFront &front)
{
	// Without an underscore find gives npos, which plus one is 0, so the whole text is tried.
	return ReadPlace(std::string_view(front.Index).substr(front.Index.find('_') + 1), 1);
}

void OpenFacilities(CampaignStage cleared)
{
	BuildingData &port = Player().BuildingData;
	// The pairs hold references, so setting level below writes to the port itself.
	const std::pair<int &, int> openedByStage[] = {
	        {port.TrainStationData.Level, 1}, {port.AcademyData.Level, 4}, {port.FactoryData.Level, 6}, {port.LabData.Level, 9}};
	// A facility already above 0 is left alone, so a replayed stage can't set it back.
	for(auto [level, stage] : openedByStage)
		if(level == 0 && cleared >= CampaignStage{0, stage})
			level = 1;
}

// A chapter's last stage opens the convoys of the next.
void OpenEscorts(CampaignStage cleared)
{
	Records<EscortData> &escorts = Player().BuildingData.PortData.EscortList;
	// The list is taken to be in chapter order, its last entry the furthest chapter, so nothing is
	// added twice.
	const int last = escorts.empty() ? 0 : escorts.back()->Chapter;
	// The cleared chapter counts from 0 and escorts from 1: chapter 1 reaches 2, or 3 after its
	// last stage, and never past 5.
	const int reached = std::min(cleared.Chapter + (cleared.Stage >= kChapterEnd ? 2 : 1), kLastEscortChapter);
	for(int chapter = last + 1; chapter <= reached; chapter++)
		for(int stage = 1; stage <= kEscortsAChapter; stage++)
			escorts.push_back(std::make_shared<EscortData>(chapter, stage));
}

// Stars come in the order of the difficulties.
bool EarnStar(CampaignStage cleared, int difficulty)
{
	// The stars held must equal the difficulty beaten: with one star, difficulty 1 earns the
	// second, while 0 and 2 earn nothing.
	OrderedMap<int> &stars = Player().BattleData.BattleStar;
	if(stars.Get(cleared.Key()) != difficulty)
		return false;
	stars[cleared.Key()]++;
	Player().BuildingData.NavalCommandData.BattleStar++;
	return true;
}

void Advance(CampaignStage cleared)
{
	BattleData &progress = Player().BattleData;
	// Replaying an earlier stage doesn't move the campaign, nor does the last stage of the last
	// chapter.
	if(progress.CurrentStage != cleared.Key() || cleared >= CampaignStage{kLastStage.Chapter, kChapterEnd})
		return;
	const CampaignStage next = cleared.Stage < kChapterEnd ? CampaignStage{cleared.Chapter, cleared.Stage + 1}
	                                                       : CampaignStage{cleared.Chapter + 1, 0};
	progress.CurrentStage = next.Key();
	progress.BattleStar[next.Key()] = 0;
}

// The battles from that node on. No way is longer than the route has nodes.
int LongestWay(const Records<O_BattleFront_Path> &route, int number, size_t nodesLeft)
{
	// The count of nodes left ends the walk even if the nodes lead in a circle; a number outside
	// the route ends it too.
	if(nodesLeft == 0 || size_t(number) >= route.size())
		return 0;
	const O_BattleFront_Path &node = *route[size_t(number)];
	int ahead = 0;
	for(int next : node.NextNumber)
		ahead = std::max(ahead, LongestWay(route, next, nodesLeft - 1));
	// A node without a Level is passed through and adds no battle.
	return ahead + !node.Level.empty();
}

// --- Check texts

std::string WriteCheck(std::initializer_list<Cal_Value *> values)
{
	// The modifiers themselves are replaced by the rounded numbers, so what is worked out
	// afterwards agrees with whoever reads the text. Two values give a text like 20V0T0V50.
	std::string text;
	for(Cal_Value *value : values) {
		value->CalValue(0); // from its first use on it holds what it adds
		*value = Cal_Value::Adding(AsTold(value->Multiple), AsTold(value->Plus_Minus));
		text += (text.empty() ? "" : "T") + Format(value->Multiple) + "V" + Format(value->Plus_Minus);
	}
	return text;
}

bool ReadCheck(std::string_view text, std::initializer_list<Cal_Value *> values)
{
	constexpr float kLargest = 100000; // far above any fleet's, and far below what would overflow an amount
	const std::vector<float> numbers = ReadNumbers(text, "VT");
	// Two numbers for each value, checked before the first is set, so a refused text changes
	// nothing.
	if(numbers.size() != values.size() * 2 || std::ranges::any_of(numbers, [](float n) { return n < -100 || n > kLargest; }))
		return false;
	const float *number = numbers.data();
	for(Cal_Value *value : values) {
		*value = Cal_Value::Adding(number[0], number[1]);
		number += 2;
	}
	return true;
}

} // namespace

// --- Experience

int GetShipExp(const BattleDeeds &deeds, int shipLevel)
{
	const int gain = Boosted(ShipGain(deeds), kShipExpBoost, deeds.EndTime), stage = StageLevel(deeds);
	// A gain of 100 for a level 30 ship at stage 40 becomes 150. The cap holds in the campaign
	// alone and comes after boost and adjustment.
	return stage == 0 ? gain : std::min(AdjustedByLevel(gain, std::max(shipLevel - stage, -kLevelReach)), kMostShipExp);
}

int GetCrewExp(const BattleDeeds &deeds, int crewLevel)
{
	const int gain = Boosted(CrewGain(deeds), kCrewExpBoost, deeds.EndTime), stage = StageLevel(deeds);
	return stage == 0 ? gain : AdjustedByLevel(gain, std::max(crewLevel - stage, -kLevelReach));
}

// No boost helps a commander, but there is no limit to what a stage far above him teaches.
int GetCommanderExp(const BattleDeeds &deeds, int commanderLevel)
{
	const int gain = CrewGain(deeds), stage = StageLevel(deeds);
	// Without a lower clamp, 40 levels below the stage turn 100 into 300.
	return stage == 0 ? gain : AdjustedByLevel(gain, commanderLevel - stage);
}

Records<PossessionCrew> CrewsOf(const Records<PossessionShip> &ships)
{
	Records<PossessionCrew> crews;
	// Empty places and ids the player doesn't own are skipped, so the result doesn't line up with
	// the ships.
	for(const Ref<PossessionShip> &ship : ships)
		for(size_t i = 0; ship && i < ship->CrewList.size(); i++)
			if(const Ref<PossessionCrew> &crew = FindInstance(Player().CrewList, ship->CrewList[i]))
				crews.push_back(crew);
	return crews;
}

FleetGrowth GrowFleet(const BattleDeeds &deeds, const FleetData &fleet, RewardSpecStatus &modifiers)
{
	if(const Ref<CommanderData> &commander = FindIndex(Player().CommanderDataList, fleet.Commander))
		commander->ProficiencyUp(GetCommanderExp(deeds, commander->Proficiency));
	FleetGrowth growth;
	const Records<PossessionShip> ships = ShipsOf(fleet);
	for(const Ref<PossessionShip> &ship : ships) {
		// An empty place gets 0, so ShipExp keeps the places of the fleet. The gain is worked out
		// before LevelUp can change the level it depends on.
		growth.ShipExp.push_back(ship ? RoundToInt(modifiers.ShipExp.CalValue(float(GetShipExp(deeds, ship->Level)))) : 0);
		if(ship)
			ship->LevelUp(growth.ShipExp.back());
	}
	for(const Ref<PossessionCrew> &crew : CrewsOf(ships)) {
		growth.CrewExp.push_back(RoundToInt(modifiers.CrewExp.CalValue(float(GetCrewExp(deeds, crew->Proficiency)))));
		crew->ProficiencyUp(growth.CrewExp.back());
	}
	for(const Ref<PossessionShip> &ship : ships)
		if(ship)
			RecalculateShip(ship); // her crews serve her better now
	return growth;
}

void TrainAcademyCrews()
{
	const AcademyData &academy = Player().BuildingData.AcademyData;
	const int gain = Nearest(Tables().BuildingStatus.AcademyStatus.TrainingExperience, academy.Level);
	// Going through the crews owned gives one gain to each, even if its id stood in the training
	// list twice.
	for(const Ref<PossessionCrew> &crew : Player().CrewList)
		if(crew && std::ranges::count(academy.TrainingList, crew->InstanceId))
			crew->ProficiencyUp(gain);
}

int GetPlayerExp(BattleType type)
{
	return type == BattleType::BattleFront ? 10 : IsExercise(type) ? 15 : type == BattleType::Escort ? 5 : 0;
}

void NotePlayerLevel() { Player().AnalyticsStatus["PlayerLevel"] = Player().PlayerData.Level; }

// --- The campaign

FrontPay PayFront(const BattleDeeds &deeds, RewardSpecStatus &modifiers)
{
	auto amount = [&](int base, float moreADifficulty, Cal_Value &modifier, Boost boost) {
		// Base 100 at difficulty 2 with 0.25 gives 150. The amount is rounded after the
		// difficulty, the modifier and the boost, so changing the order can change the result.
		const int earned = RoundToInt((float(deeds.Difficulty) * moreADifficulty + 1) * float(base));
		return RoundToInt(BoostFactor(boost, deeds.EndTime) * float(RoundToInt(modifier.CalValue(float(earned)))));
	};
	const BattleFront_Reward &reward = deeds.Front->Reward;
	return {Pay(kGold, "GetGold", amount(reward.Gold, 0.25f, modifiers.Gold, kGoldBoost)),
	        Pay(kPrium, "GetPrium", amount(reward.Prium, 0.2f, modifiers.Prium, kCrystalBoost)),
	        Pay(kLenium, "GetLenium", amount(reward.Lenium, 0.2f, modifiers.Lenium, kCrystalBoost))};
}

float WreckChance(const BattleDeeds &deeds, RewardSpecStatus &modifiers)
{
	// A chance of 10 at difficulty 2 becomes 16 before modifiers and boost.
	const float chance = deeds.Front->Reward.WreckChance * (float(deeds.Difficulty) * 0.3f + 1);
	return modifiers.WreckChance.CalValue(chance) * BoostFactor(kWreckBoost, deeds.EndTime);
}

bool IsFrontReached(const O_BattleFront &front)
{
	// Fronts count from 1 and CurrentStage from 0; the two offsets make them comparable. An index
	// with stage 0 becomes -1 and is not reached.
	const std::optional<CampaignStage> place = PlaceOf(front), current = ReadPlace(Player().BattleData.CurrentStage, 0);
	return place && current && place->Stage >= 0 && *place <= *current;
}

bool ClearFront(const O_BattleFront &front, int difficulty)
{
	const std::optional<CampaignStage> place = PlaceOf(front);
	// An index that can't be read changes nothing, not even the counters.
	if(!place)
		return false;
	Player().AnalyticsStatus["BattleCount"]++;
	Player().AnalyticsStatus["BattleFront(" + place->Name() + ")"]++;
	OpenFacilities(*place);
	OpenEscorts(*place);
	const bool star = EarnStar(*place, difficulty);
	Advance(*place);
	return star;
}

const Records<O_BattleFront_Path> &RouteOf(const O_BattleFront &front, int difficulty)
{
	return difficulty == 0 ? front.NormalPath : difficulty == 1 ? front.HardPath : front.ImpossiblePath;
}

int MostBattles(const Records<O_BattleFront_Path> &route) { return LongestWay(route, 0, route.size()); }

void CompleteFirstTutorial() { SetMarker(std::string(kFirstTutorialWrite.DataType), {}); }

// --- Exercises and the Bermuda run

const Exercise *FindExercise(std::string_view index)
{
	// Static, so the pointer handed out stays valid.
	static constexpr Exercise kExercises[] = {{"DailyMission_001", BattleType::Daily01, "Daily_Gunnery", 1, 4},
	                                          {"DailyMission_002", BattleType::Daily02, "Daily_Salvage", 4, 1},
	                                          {"DailyMission_003", BattleType::Daily03, "Daily_Commerce", 1, 4}};
	const Exercise *found = std::ranges::find(kExercises, index, &Exercise::Index);
	return found == std::end(kExercises) ? nullptr : found;
}

void ClearExercise(const O_BattleDaily &row, const std::vector<int> &basicValue, const std::vector<int> &bonusValue)
{
	const O_BattleDaily_Reward &reward = row.DailyReward;
	const int basic = reward.GetDailyReward_Basic(basicValue), bonus = reward.GetDailyReward_Bonus(bonusValue);
	// Other basic rewards pay nothing here; experience goes through ExerciseGain.
	if(reward.BasicIndex == kWreck)
		ResourceStack(reward.BasicIndex).Count += basic;
	if(reward.BonusIndex == kGold)
		Pay(kGold, "GetGold", bonus);
	else if(reward.BonusIndex == kFoods[0] || reward.BonusIndex == kPlateGrades[0])
		ResourceStack(reward.BonusIndex).Count += bonus;

	Player().PlayerData.DailyMissionCount--;
	Player().AnalyticsStatus["DailyMissionCount"]++;
	Records<DailyBattleData> &results = Player().BattleData.DailyBattleList;
	if(!FindIndex(results, row.Index)) // the exercise is newer than the account
		results.emplace_back(std::make_shared<DailyBattleData>())->Index = row.Index;
	DailyBattleData &best = *FindIndex(results, row.Index);
	// Counts and scores each keep their own best, which may come from different runs.
	best.BasicCount = std::max(best.BasicCount, std::reduce(basicValue.begin(), basicValue.end()));
	best.BasicScore = std::max(best.BasicScore, basic);
	best.BonusCount = std::max(best.BonusCount, std::reduce(bonusValue.begin(), bonusValue.end()));
	best.BonusScore = std::max(best.BonusScore, bonus);
}

void PayBermuda(int battleCount, bool container, bool key)
{
	int &best = Player().BattleData.BermudaBestTurn;
	best = std::max(best, battleCount);
	if(container)
		ResourceStack(kCrate).Count++;
	if(key)
		ResourceStack(kCrateKey).Count++;
}

void CountBermudaBattle(int destroyed)
{
	Player().AnalyticsStatus["BermudaBattleCount"]++;
	Player().AnalyticsStatus["BermudaEnemyCount"] += destroyed;
}

// --- After every battle

void CountKills(int cv, int bb, int cl, int dd, int ss)
{
	for(auto [counter, count] : {std::pair("KillCV", cv), {"KillBB", bb}, {"KillCL", cl}, {"KillDD", dd}, {"KillSS", ss}})
		Player().AnalyticsStatus[counter] += count;
}

void UseUpConsumables(const std::vector<std::string> &consumables)
{
	// An index listed twice uses up two, and a stack at 0 stays there.
	for(const std::string &index : consumables)
		if(const Ref<MaterialData> &stack = FindIndex(Player().MaterialList, index); stack && stack->Count > 0)
			stack->Count--;
}

bool HastenCarrier(std::string_view victory)
{
	DockyardData &dockyard = Player().BuildingData.DockyardData;
	const DockyardStatus &table = Tables().BuildingStatus.DockyardStatus;
	// An unknown victory gives the size of the list as row, which the next test refuses.
	const size_t row = size_t(std::ranges::find(table.CarrierResourceIndex, victory) - table.CarrierResourceIndex.begin());
	if(dockyard.CarrierBuildIndex.empty() ||
	   row >= std::min(table.CarrierResourceIndex.size(), table.CarrierResourceCount.size()))
		return false;
	dockyard.CarrierBuildEndTime = dockyard.CarrierBuildEndTime.AddSeconds(-table.CarrierResourceCount[row]);
	return true;
}

// --- Numbers as they are told

float AsTold(float value)
{
	// Goes through the text and back, so the number equals what a reader of that text gets.
	const std::vector<float> told = ReadNumbers(Format(value), " ");
	return told.empty() ? 0 : told[0];
}

std::string ExperienceCheck(RewardSpecStatus &modifiers) { return WriteCheck({&modifiers.ShipExp, &modifiers.CrewExp}); }

std::string RewardCheck(RewardSpecStatus &modifiers)
{
	return WriteCheck({&modifiers.Gold, &modifiers.Prium, &modifiers.Lenium});
}

bool ReadExperienceCheck(std::string_view text, RewardSpecStatus &modifiers)
{
	return ReadCheck(text, {&modifiers.ShipExp, &modifiers.CrewExp});
}

bool ReadRewardCheck(std::string_view text, RewardSpecStatus &modifiers)
{
	return ReadCheck(text, {&modifiers.Gold, &modifiers.Prium, &modifiers.Lenium});
}

std::vector<float> ReadNumbers(std::string_view text, std::string_view separators)
{
	constexpr float kLargest = 1e9f; // so that each can become a whole number
	std::vector<float> numbers;
	// The bound includes the end of the text, so "2_" has an empty last piece and fails, as does
	// an empty text; one bad piece gives up the whole list.
	for(size_t start = 0; start <= text.size();) {
		const size_t end = std::min(text.find_first_of(separators, start), text.size());
		float number = 0;
		const auto [stop, error] = std::from_chars(text.data() + start, text.data() + end, number);
		// The size test is written as a negation so that NaN, which from_chars accepts, fails too.
		if(error != std::errc() || stop != text.data() + end || !(std::abs(number) < kLargest))
			return {};
		numbers.push_back(number);
		start = end + 1;
	}
	return numbers;
}
