// What a decided battle changes in the player's records, and how the back end is told of it.

#include <numeric>

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"
#include "rules/battle_earnings.h"
#include "rules/resources.h"

namespace {

// OweCredit and TakeCredit must name the same debt to the back end's manager, so both use this.
constexpr const char *kCredit = "Battle";

std::string Text(const std::string &text) { return text; }
std::string Text(int number) { return Format(number); }

// The separator goes before every value but the first: 4, 2 and 5 with "_" give "4_2_5", and an
// empty list gives an empty text.
template<class T>
std::string Join(const std::vector<T> &values, const char *separator)
{
	std::string text;
	for(size_t i = 0; i < values.size(); i++)
		text += (i == 0 ? "" : separator) + Text(values[i]);
	return text;
}

WriteValues operator+(WriteValues values, const WriteValues &more)
{
	values.insert(values.end(), more.begin(), more.end());
	return values;
}

int Sum(const std::vector<int> &values) { return std::reduce(values.begin(), values.end()); }

// The chance is in percent. At 0 or below it can't win, for no draw lies under 0.
bool Roll(float percent) { return random::Range(0.f, 100.f) < percent; }

// A level's own fleet and the very first battle are won or lost, and that is all.
bool EarnsNothing(const BattleInfo_Ingame &battle) { return battle.LevelCustom || battle.LevelStatus->Index == "1_0_Normal_2"; }

// Every group that isn't an ally's counts, neutral ones included. The result is for this battle
// alone, not for the run.
int CountDestroyedEnemies()
{
	int destroyed = 0;
	for(const Ref<LegionUnitGroupInfo> &group : Manager_Game::Instance()->m_GroupInfo)
		destroyed += group->m_Legion == Legion::Ally ? 0 : group->GetLostCount();
	return destroyed;
}

} // namespace

// --- For every mode

bool BattleInfo_Ingame::CanSettle(const Manager_Game &game) const
{
	if(BattleEscort && !IsEscortRunning(FindEscort(BattleEscort->Chapter, BattleEscort->Stage).get()))
		return false;
	// CountRoutes picks an exercise's groups by their place in this list without looking at its
	// size, so a level with too few of them has to be turned away here.
	return game.m_GroupInfo_AllyMain && (!IsDaily() || game.m_GroupInfo.size() >= Exercise::kGroups);
}

void BattleInfo_Ingame::SetResult_RewardSpec(const LegionUnitGroupInfo &groupInfo)
{
	std::vector<const O_CalculateShip *> ships;
	for(const UnitControl_Ship *ship : groupInfo.m_Member)
		if(ship->m_CalculateShip)
			ships.push_back(ship->m_CalculateShip.get());
	RewardSpec.StatusMerge(ships, FleetPremiumCount);
}

// Each settlement calls this first: IsWon reads the result, and the deeds and reports carry the
// end time set here.
void BattleInfo_Ingame::TakeResult(ObjectiveResultType objectiveResult, bool abandonCheck)
{
	ResultType = objectiveResult;
	AbandonCheck = abandonCheck;
	BattleEndTime = WriteTime();
}

// A snapshot for the pay rules. Whoever calls it must have brought BattleCount and
// DestroyEnemyCount up to date before, or the pay is worked out from the previous battle's
// numbers.
BattleDeeds BattleInfo_Ingame::Deeds() const
{
	return {BattleType,        BattleFront.get(), GetDifficultyValue(), BattleDaily.get(),
	        DestroyEnemyCount, BattleCount,       Reward_Basic,         BattleEndTime};
}

void BattleInfo_Ingame::Refresh_Player() const
{
	if(!IsWon())
		return;
	// A sortie comes here once, at its end, so its wins are paid together: with 50 a battle, three
	// wins give 150.
	Manager_Playfab::Instance()->AccountLevelUp(GetPlayerExp(BattleType) * BattleCount);
	NotePlayerLevel();
}

// The list for the result panels, with the total of the run so far.
void BattleInfo_Ingame::Refresh_Reward(const std::string &index, int count)
{
	if(count == 0 || !FindIndex(Tables().MaterialStatusList, index))
		return;
	// A known index has its count replaced, not raised, which is why callers pass running totals:
	// 300 gold and then 200 more arrive as 300 and 500. A new index extends both lists, since
	// SetResult_Firebase reads them in step.
	const size_t place = size_t(std::ranges::find(RewardIndex, index) - RewardIndex.begin());
	if(place == RewardIndex.size()) {
		RewardIndex.push_back(index);
		RewardCount.emplace_back();
	}
	RewardCount[place] = count;
}

void BattleInfo_Ingame::Report(WriteKind kind, const WriteValues &values) const
{
	if(LevelEditor::Present())
		return;
	const std::string result(EnumName(ResultType));
	// A kind that leaves its action open is narrowed to the name of the result, so TakeResult must
	// have run before.
	QueueWrite(kind.ActionType == WriteKind::kAny ? kind.As(result) : kind, values);
}

WriteValues BattleInfo_Ingame::FleetReport() const
{
	std::vector<std::string> stress;
	// An empty slot is written as 0 rather than left out, so that each value keeps the place of
	// its slot.
	for(const Ref<PossessionShip> &ship : FleetShipList)
		stress.push_back(Format(ship ? ship->HullStress : 0.f));
	return {{"TargetFleet", FleetNum}, {"HullStressList", Join(stress, "_")}};
}

void BattleInfo_Ingame::OweCredit()
{
	m_Owed = true;
	Manager_Playfab::Instance()->OweCredit(kCredit);
}

// True once for what was owed.
bool BattleInfo_Ingame::TakeCredit()
{
	Manager_Playfab::Instance()->SettleCredit(kCredit);
	// The flag is cleared as it is read. A second call returns false, and the callers then pay
	// nothing twice.
	return std::exchange(m_Owed, false);
}

// --- The campaign

void BattleInfo_Ingame::SetResult_BattleFront(ObjectiveResultType objectiveResult, bool abandonCheck)
{
	TakeResult(objectiveResult, abandonCheck);
	if(EarnsNothing(*this))
		return;
	if(IsWon()) {
		BattleCount++;
		ReportBattleEvents();
	}
	LastBattle = LevelPath && LevelPath->Type == "Destination";
	DestroyEnemyCount = CountDestroyedEnemies();
	SetResult_BattleFront_Exp();
	if(IsWon())
		SetResult_BattleFront_Reward();
	// A sortie ends with a defeat or at its destination. A win on the way sends no clear report,
	// as the fleet sails on with the same record.
	if(!IsWon() || LastBattle)
		Report(kFrontClearWrite, FrontReport() + WriteValues{{"EndTime", BattleEndTime}});
	if(IsWon() && LastBattle)
		OweCredit();
}

WriteValues BattleInfo_Ingame::FrontReport() const
{
	return {{"BattleFrontIndex", BattleFront->Index}, {"BattleFrontDifficulty", GetDifficultyValue()}};
}

void BattleInfo_Ingame::ReportBattleEvents() const
{
	Manager_UI_Loading &loading = *Manager_UI_Loading::Instance();
	loading.SetBattleEvent("Battle_Operation", 1);
	if(!loading.BattleEventCheck())
		return;
	// The events are read for the report before RefreshBattleEvent touches them.
	Report(kFrontEventWrite, {{"EventStatus", ToJson(loading.GetBattleEvent())}});
	loading.RefreshBattleEvent();
}

void BattleInfo_Ingame::SetResult_BattleFront_Exp()
{
	const std::string check = ExperienceCheck(RewardSpec);
	TrainAcademyCrews();
	Refresh_Fleet();
	HandBackSurvivability();
	// The fleet's report is put together after Refresh_Fleet, so it carries the hull stress that
	// the ships have from then on. After a defeat it goes out alone, without the front or the
	// kills.
	const WriteValues victory{{"DestroyEnemyCount", DestroyEnemyCount}, {"Check", check}, {"EndTime", BattleEndTime}};
	Report(kFrontExpWrite, IsWon() ? FleetReport() + FrontReport() + victory : FleetReport());
}

void BattleInfo_Ingame::SetResult_BattleFront_Reward()
{
	const std::string check = RewardCheck(RewardSpec);
	const FrontPay pay = PayFront(Deeds(), RewardSpec);
	// WreckMax limits the whole sortie, as WreckCount runs on from battle to battle. With a limit
	// of 2 and two wrecks found, no roll is made at all; otherwise a battle yields one at most.
	WreckRefresh = WreckCount < BattleFront->Reward.WreckMax && Roll(WreckChance(Deeds(), RewardSpec));
	if(WreckRefresh)
		ResourceStack(kWreck).Count++;
	// Each total grows inside the call, so the panels get the sum of the sortie and not this
	// battle's share. WreckRefresh adds 0 or 1.
	Refresh_Reward(kGold, GoldCount += pay.Gold);
	Refresh_Reward(kPrium, PriumCount += pay.Prium);
	Refresh_Reward(kLenium, LeniumCount += pay.Lenium);
	Refresh_Reward(kWreck, WreckCount += WreckRefresh);
	Report(kFrontRewardWrite,
	       FrontReport() + WriteValues{{"Check", check + (WreckRefresh ? "T1" : "T0")}, {"EndTime", BattleEndTime}});
}

// Only a sortie that reached its destination is owed anything.
void BattleInfo_Ingame::SetResult_BattleFront_ClearLocal()
{
	if(!TakeCredit())
		return;
	Refresh_Player();
	// Refresh_Player has paid for all battles of the sortie by now. The stars gained are kept
	// because SetResult_Firebase reports them only if there are some.
	BattleStarCount += ClearFront(*BattleFront, GetDifficultyValue());
}

// --- Exercises

void BattleInfo_Ingame::SetResult_BattleDaily(ObjectiveResultType objectiveResult, bool abandonCheck)
{
	TakeResult(objectiveResult, abandonCheck);
	// Both rewards are worked out from the lists that this fills, whatever the result was; within
	// this method only Refresh_Player and the choice of report ask whether the battle was won.
	CountRoutes();
	const O_BattleDaily_Reward &reward = BattleDaily->DailyReward;
	Reward_BasicIndex = reward.BasicIndex;
	Reward_Basic = reward.GetDailyReward_Basic(RewardCheck_BasicValue);
	Reward_BasicInfo = LocalizationText(reward.BasicObjectCount, RewardCheck_BasicValueTotal, RewardCheck_BasicCountTotal);
	Reward_BonusIndex = reward.BonusIndex;
	Reward_Bonus = reward.GetDailyReward_Bonus(RewardCheck_BonusValue);
	Reward_BonusInfo = LocalizationText(reward.BonusObjectCount, RewardCheck_BonusValueTotal, RewardCheck_BonusCountTotal);

	Refresh_Player();
	Refresh_Fleet();
	ClearExercise(*BattleDaily, RewardCheck_BasicValue, RewardCheck_BonusValue);
	if(Reward_BasicIndex == kWreck)
		WreckCount = Reward_Basic;
	Refresh_Reward(Reward_BasicIndex, Reward_Basic);
	Refresh_Reward(Reward_BonusIndex, Reward_Bonus);
	Report(kDailyClearWrite, FleetReport() + WriteValues{{"BattleDailyIndex", BattleDaily->Index},
	                                                     {"BasicValue", Join(RewardCheck_BasicValue, "_")},
	                                                     {"BonusValue", Join(RewardCheck_BonusValue, "_")},
	                                                     {"EndTime", BattleEndTime}});
}

// What was sunk counts, except for the barges that were to be salvaged.
void BattleInfo_Ingame::CountRoutes()
{
	// The exercise must exist and the level must have its groups, which CanSettle checks by their
	// number.
	const Exercise &exercise = *FindExercise(BattleDaily->Index);
	const Records<LegionUnitGroupInfo> &groups = Manager_Game::Instance()->m_GroupInfo;
	// All four lists start empty, so counting again can't append to an earlier count.
	RewardCheck_BasicValue = RewardCheck_BasicCount = RewardCheck_BonusValue = RewardCheck_BonusCount = {};
	for(size_t route = 0; route < Exercise::kRoutes; route++) {
		// The groups of one kind stand next to each other, one a route: if the first basic group
		// is 2, route 1 has group 3. The bonus groups follow the same pattern from their own
		// start.
		const LegionUnitGroupInfo &basic = *groups[exercise.FirstBasicGroup + route],
		                          &bonus = *groups[exercise.FirstBonusGroup + route];
		RewardCheck_BasicValue.push_back(BattleType == ::BattleType::Daily02 ? basic.ObjectiveValue : basic.GetLostCount());
		RewardCheck_BasicCount.push_back(int(basic.m_Member.size()));
		RewardCheck_BonusValue.push_back(bonus.GetLostCount());
		RewardCheck_BonusCount.push_back(int(bonus.m_Member.size()));
	}
	RewardCheck_BasicValueTotal = Sum(RewardCheck_BasicValue);
	RewardCheck_BasicCountTotal = Sum(RewardCheck_BasicCount);
	RewardCheck_BonusValueTotal = Sum(RewardCheck_BonusValue);
	RewardCheck_BonusCountTotal = Sum(RewardCheck_BonusCount);
}

// --- The Bermuda run

void BattleInfo_Ingame::SetResult_Bermuda(ObjectiveResultType objectiveResult, bool abandonCheck)
{
	TakeResult(objectiveResult, abandonCheck);
	// The win is counted before the reward, whose odds depend on the number of battles won.
	BattleCount += IsWon();
	DestroyEnemyCount = CountDestroyedEnemies();
	Refresh_Player();
	Refresh_Fleet();
	HandBackSurvivability();
	if(IsWon())
		Refresh_Reward_Bermuda();
	// A trial from the editor stops here, as the count of Bermuda battles below belongs to the
	// player's records and not just to the report.
	if(LevelEditor::Present())
		return;

	// Info holds the wins of the run and the enemies sunk in this battle: the third win with 7
	// sunk reads "3T7".
	const WriteValues victory{{"BattleDailyIndex", BattleDaily->Index},
	                          {"Info", Format(BattleCount) + "T" + Format(DestroyEnemyCount)},
	                          {"EndTime", BattleEndTime}};
	Report(kBermudaExpWrite, IsWon() ? FleetReport() + victory : FleetReport());
	if(IsWon())
		Report(kBermudaRewardWrite, {{"BattleCount", BattleCount}, {"Check", BermudaReward}});
	const Ref<LegionUnitGroupInfo> &ghosts = Manager_Game::Instance()->m_GroupInfo_EnemyMain;
	// Only the enemy's main group counts here, unlike DestroyEnemyCount, and a level without one
	// gives 0. It is told after a defeat too.
	const int destroyed = ghosts ? ghosts->GetSlotStatusCount(ShipSlotStatus::Destroy) : 0;
	CountBermudaBattle(destroyed);
	Report(kBermudaClearWrite, {{"DestroyCount", destroyed}});
}

// The odds rise with every battle of the run.
void BattleInfo_Ingame::Refresh_Reward_Bermuda()
{
	const O_BattleDaily_BermudaReward &odds = BattleDaily->BermudaReward;
	// UpRate is in percent for each battle won before this one. With a rate of 20 the third win
	// has 1 + 20 * 2 / 100 = 1.4, which lifts a chance of 30 to 42.
	const float upRate = odds.UpRate * float(BattleCount - 1) * 0.01f + 1;
	const bool container = Roll(odds.ContainerRate * upRate), key = Roll(odds.KeyRate * upRate);
	// A win keeps the number drawn, while a blank is moved up by kFirstBlankDigit, so the report
	// tells the two apart by that bound. The container stands before the "T", the key after it.
	auto digit = [](bool won) { return Format(random::Range(0, kFirstBlankDigit) + (won ? 0 : kFirstBlankDigit)); };
	BermudaReward = digit(container) + "T" + digit(key);
	PayBermuda(BattleCount, container, key);
	ShipExpCount = TotalShipExp;
	CrewExpCount = TotalCrewExp;
	Refresh_Reward(kCrate, ContainerCount += container);
	Refresh_Reward(kCrateKey, KeyCount += key);
}

// --- An escort

void BattleInfo_Ingame::SetResult_Escort(ObjectiveResultType objectiveResult, bool abandonCheck)
{
	TakeResult(objectiveResult, abandonCheck);
	// This has to come before the reports, which send the count it works out. An escort is owed
	// its credit after a defeat as well, unlike a sortie.
	Refresh_Reward_Escort();
	OweCredit();
	if(LevelEditor::Present())
		return;
	const WriteValues stage{{"Chapter", BattleEscort->Chapter}, {"Stage", BattleEscort->Stage}};
	Report(kEscortCeaseWrite, stage + WriteValues{{"Count", BattleEscort_Count}, {"EndTime", BattleEndTime}, {"Battle", true}});
	if(!IsWon())
		return;
	Player().AnalyticsStatus["EscortBattleCount"]++;
	Report(kEscortClearWrite, stage);
}

void BattleInfo_Ingame::Refresh_Reward_Escort()
{
	// The escort is looked up and used at once, so it must still be there; CanSettle sees to that.
	// It is kept for SetResult_BattleEscort_ClearLocal.
	EscortData = FindEscort(BattleEscort->Chapter, BattleEscort->Stage);
	const EscortPay pay = CalculateEscortRewrad(*EscortData, BattleEndTime);
	BattleEscort_Risk = pay.Risk;
	BattleEscort_Count = pay.Count;
	BattleEscort_FinalExp = pay.Exp;
	BattleReward_Escort = pay.Rewards;

	// With a count of 0 the goods are hidden from the panels and only the experience is listed,
	// though BattleReward_Escort still holds what was calculated.
	OrderedMap<int> shown = pay.Count > 0 ? pay.Rewards : OrderedMap<int>();
	shown["EXP_Warship"] = pay.Exp;
	for(const auto &[index, amount] : shown) {
		BattleEscort_RewardType.push_back(index);
		BattleEscort_RewardCount.push_back(amount);
		Refresh_Reward(index, amount);
	}
}

void BattleInfo_Ingame::SetResult_BattleEscort_ClearLocal()
{
	// TakeCredit stands first so that the debt is settled even if the escort has ended meanwhile.
	// It also keeps a battle that was never settled from reaching EscortData.
	if(!TakeCredit() || !IsEscortRunning(EscortData.get()))
		return;
	// The pay is rebuilt from the stored fields instead of being calculated again, so the player
	// gets what the settlement worked out. The end time is likewise the battle's and not that of
	// the way home.
	const EscortPay pay{BattleEscort_Risk, BattleEscort_Count, BattleEscort_FinalExp, BattleReward_Escort};
	EndEscort(*EscortData, pay, IsWon() ? 0 : kFullRisk, BattleEndTime);
	Refresh_Player();
}

// --- Against another fleet

Routine BattleInfo_Ingame::SetResult_Pvp(ObjectiveResultType objectiveResult, bool abandonCheck)
{
	TakeResult(objectiveResult, abandonCheck);
	if(LevelEditor::Present())
		co_return;
	// The ranking has to be awaited, which makes this settlement a routine; SetBattleResult
	// follows only when that is done.
	co_await Player().PvpInfoData.SetBattleResult_CurrentRanking(objectiveResult);
	Player().PvpInfoData.SetBattleResult(objectiveResult);
}

// --- After every battle

void BattleInfo_Ingame::SetResult_DestroyShip(int cv, int bb, int cl, int dd, int ss)
{
	CountKills(cv, bb, cl, dd, ss);
	Report(kDestroyShipWrite,
	       {{"Destroy_CV", cv}, {"Destroy_BB", bb}, {"Destroy_CL", cl}, {"Destroy_DD", dd}, {"Destroy_SS", ss}});
}

void BattleInfo_Ingame::SetResult_FleetConsumable()
{
	if(FleetConsumableList.empty())
		return;
	UseUpConsumables(FleetConsumableList);
	Report(kFleetConsumableWrite, {{"ConsumableList", Join(FleetConsumableList, "+")}});
}

void BattleInfo_Ingame::SetResult_DockyardCarrier()
{
	// Escorts and fights against another fleet or a fortress have no name here and hasten nothing.
	const char *victory = BattleFront                           ? "Frontline"
	                      : IsDaily()                           ? "Daily"
	                      : BattleType == ::BattleType::Bermuda ? "Bermuda"
	                                                            : nullptr;
	// HastenCarrier acts on the records, so it is asked last, when all else holds. Only if it
	// reports success does the back end hear of it.
	if(victory && IsWon() && !AbandonCheck && !EarnsNothing(*this) && HastenCarrier(victory))
		Report(kDockyardCarrierWrite, {{"BattleType", victory}});
}

void BattleInfo_Ingame::SetResult_Firebase() const
{
	const std::string index = BattleFront    ? BattleFront->Index
	                          : BattleDaily  ? BattleDaily->Index
	                          : BattleEscort ? BattleEscort->Index
	                                         : "";
	if(index.empty())
		return;
	Manager_Playfab &player = *Manager_Playfab::Instance();
	// A win that was abandoned is logged as not won.
	player.Firebase_BattleResult(index, IsWon() && !AbandonCheck);
	if(BattleStarCount > 0)
		player.Firebase_GetBattleStar(player.BuildingData.NavalCommandData.BattleStar);
	// RewardCount holds running totals, so after a sortie or a Bermuda run this logs the sums of
	// the whole run.
	for(size_t i = 0; i < RewardIndex.size(); i++)
		player.Firebase_GetResource(index, RewardIndex[i], RewardCount[i]);
}
