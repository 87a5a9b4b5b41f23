/*
 * Fights battles to their end and compares what the client books for itself with what the back end
 * stores. A test starts a battle with Fight, sinks a group through Decide to learn which writes
 * follow, applies the local result where there is one, and ends in ExpectAgreement, which reads
 * the stored records back and expects no difference. Other tests skip the battle and queue writes
 * by hand, to see what the back end refuses or caps. The account lasts for a whole test, so later
 * battles and loop passes build on what earlier ones left.
 */
#include "backend/agreement.h"
#include "core/records/lookup.h"
#include "rules/battle_earnings.h"
#include "rules/resources.h"
#include "tests/battle/control/battle_run.h"

namespace {

using Names = std::vector<std::string>;

// The entries of EscortList count from 0 and the stages from 1, so entry 0 with fleet -1 is stage
// 1, which isn't out, and entries 1 and 2 are stages 2 and 3, under way with fleets of their own.
class Settlement : public BattleRun {
protected:
	// The sample's times count from the first of January. The cruiser has more experience than her next levels cost.
	Settlement()
	    : BattleRun("set BuildingData/PortData/EscortList/0/Fleet -1\n"
	                "set BuildingData/PortData/EscortList/1/Fleet 2\n"
	                "set BuildingData/PortData/EscortList/1/StartTime 2025-12-29T12:00:00\n"
	                "set BuildingData/PortData/EscortList/2/Fleet 3\n"
	                "set BuildingData/PortData/EscortList/2/StartTime 2025-12-29T12:00:00\n"
	                "set BuildingData/DockyardData/CarrierBuildIndex Carrier_us_Essex\n"
	                "set BuildingData/DockyardData/CarrierBuildEndTime 2026-01-09T12:00:00\n"
	                "set MaterialList/[Index=Consumable_015]/Count 5\n"
	                "set BuildingData/LabData/ConsumableLevel/Consumable_001 4\n"
	                "set ShipList/[InstanceId=Cruiser_uk_Leander-1]/Experience 100000\n"
	                "set FleetDataList/0/ConsumableList '[\"Consumable_001\", \"Consumable_015\", \"0\"]'")
	{}

	static Manager_Playfab &Client() { return *Manager_Playfab::Instance(); }
	// Has the client send what is queued and runs on until it reports itself settled, so that a
	// later look at the stored records or at ErrorCount includes those writes.
	void Flush()
	{
		Client().LastSendData();
		EXPECT_TRUE(RunUntil([] { return Client().IsSettled(); }));
	}
	// What sinking that group tells the back end.
	Names Decide(size_t beaten)
	{
		// Writes left over from before have to be gone first, or they would be listed as if this
		// battle had caused them.
		Flush();
		SinkGroup(beaten);
		Names told;
		// A write with an action type reads like BattleFrontExp/Success, one without it is the
		// bare data type, like BattleDestroyShip. The order of the list is kept, and tests rely on
		// it when they pick an entry by its index.
		for(const Ref<SendData> &write : Player().SendDataList)
			if(write->DataType != "BattleDockyardCarrier" &&
			   write->DataType != "BattleFleetConsumable") // have a test of their own
				told.push_back(write->DataType + (write->ActionType.empty() ? "" : "/" + write->ActionType));
		return told;
	}
	// The answer arrives through a callback, so the world has to run until the optional is filled.
	// If the request fails, it stays empty: the expectation reports that, and the caller gets an
	// empty map instead of a read from an empty optional.
	DataMap Stored()
	{
		Flush();
		std::optional<DataMap> stored;
		BackEnd().GetReadOnlyData(KeysOfAllRecords(), {[&](const DataMap &data) { stored = data; }, [](const ServiceError &) {}});
		EXPECT_TRUE(RunUntil([&] { return stored.has_value(); }));
		return stored.value_or(DataMap());
	}
	// The counters belong to the account and not to one battle, so a test takes the sum beforehand
	// and looks at the difference.
	static int Kills()
	{
		int kills = 0;
		for(const char *counter : {"KillCV", "KillBB", "KillCL", "KillDD", "KillSS"})
			kills += Player().AnalyticsStatus.Get(counter);
		return kills;
	}
	// Compares with an empty list instead of asking whether there are differences, so that a
	// failure prints their names.
	void ExpectAgreement() { EXPECT_EQ(Differences(Player(), ReadStoredRecords(Stored(), Player())), Names()); }
};

// The captain's next stage is 2-8, and he has a fleet with a commander, crews and a carrier.
TEST_F(Settlement, ASortieEarnsTheSameOnBothSidesAndItsStarCountsOnce)
{
	// Gold and experience are looked at again only after the second battle and so cover the whole
	// sortie; the kills cover the first battle alone.
	const int gold = ResourceCount("Resource_001"), experience = Player().PlayerData.Experience, kills = Kills();
	Fight("2_8_Normal_1", 0);
	// Losing a third of her survivability gives the hull stress of 3.33 expected below, a third of
	// the 10 that a sunk ship takes in the test of a defeat.
	Group(0).m_Member[1]->SetDamage(Group(0).m_Member[1]->m_UnitControl->SurvivabilityMax / 3);
	EXPECT_EQ(Decide(1), (Names{"BattleFrontEvent", "BattleFrontExp/Success", "BattleFrontReward/Success", "BattleDestroyShip"}));
	EXPECT_EQ(Kills() - kills, int(Group(1).m_Member.size()));
	EXPECT_GT(Record().FleetShipExp[1], 0);
	EXPECT_NEAR(Record().FleetShipList[1]->HullStress, 3.33, 0.01);
	ExpectAgreement();

	// The second battle continues the sortie through Loading and Begin, without another Fight. The
	// record carries on too: its GoldCount is compared below with the gold of both battles.
	ASSERT_TRUE(Loading().SetLevelStart_BattleFront(0, "IngameScene_Navmesh", "2_8_Normal_4", 0, true));
	Begin();
	EXPECT_EQ(Group(0).SurvivabilityCurrent, Group(0).SurvivabilityMax) << "no sortie window carries any damage";
	BattleFront_Reward &reward = Record().BattleFront->Reward;
	// With a chance of 100 and the count already at its maximum, only the cap can keep another
	// wreck from being found.
	reward.WreckChance = 100;
	Record().WreckCount = reward.WreckMax;
	EXPECT_EQ(Decide(1).at(3), "BattleFrontClear/Success");
	EXPECT_EQ(ResourceCount("Resource_001") - gold, Record().GoldCount);
	EXPECT_EQ(Record().RewardCount.at(0), Record().GoldCount);
	EXPECT_EQ(Record().WreckCount, reward.WreckMax) << "no sortie finds more";
	Flush();
	EXPECT_EQ(Player().BattleData.CurrentStage, "01_07") << "the answer credits nothing";

	// The second call has to change nothing: the stage moves once, from 01_07 to 01_08, the star
	// stays at 1 and the experience at 20. Stage keys count from zero, so 01_07 is stage 2-8.
	Record().SetResult_BattleFront_ClearLocal();
	Record().SetResult_BattleFront_ClearLocal();
	EXPECT_EQ(Player().BattleData.CurrentStage, "01_08");
	EXPECT_EQ(Player().BattleData.BattleStar["01_07"], 1);
	EXPECT_EQ(Player().PlayerData.Experience - experience, 20);
	ExpectAgreement();
}

TEST_F(Settlement, ADefeatLeavesOnlyStrain)
{
	Fight("Battlefront_2_8");
	EXPECT_EQ(Decide(0), (Names{"BattleFrontExp/Fail", "BattleFrontClear/Fail", "BattleDestroyShip"}));
	// The list has one number for each of seven places, joined by underscores: places 1 to 4 take
	// 10 each and the empty ones 0.
	EXPECT_EQ(Player().SendDataList[0]->Value,
	          (OrderedMap<std::string>{{"TargetFleet", "1"}, {"HullStressList", "0_10_10_10_10_0_0"}}));
	Record().SetResult_BattleFront_ClearLocal();
	EXPECT_EQ(Record().TotalShipExp + Record().GoldCount + Record().BattleStarCount, 0);
	ExpectAgreement();
}

TEST_F(Settlement, ALevelsOwnFleetWinsButEarnsNothing)
{
	Fight("Battlefront_1_0", -1);
	EXPECT_EQ(Decide(1), Names{"BattleDestroyShip"});
	EXPECT_EQ(Record().ResultType, ObjectiveResultType::Success);
	// Decide leaves this write out of its list, so its absence has to be checked separately.
	EXPECT_FALSE(WaitingWrite(kDockyardCarrierWrite));
	ExpectAgreement();
}

TEST_F(Settlement, AnExerciseIsASuccessEvenWithoutAFleetLeft)
{
	for(const char *exercise : {"DailyMission_001", "DailyMission_002", "DailyMission_003"}) {
		SCOPED_TRACE(exercise);
		Fight(exercise, 0);
		SinkGroup(1, 2);
		SinkGroup(4, 1);
		// Sinking group 0 is a defeat on a battlefront, but here the clear is still written as a
		// success.
		EXPECT_EQ(Decide(0), (Names{"BattleDailyClear/Success", "BattleDestroyShip"}));
		EXPECT_EQ(Record().RewardCheck_BonusValueTotal, Record().BattleType == BattleType::Daily02 ? 2 : 1);
		EXPECT_GT(Record().Reward_Bonus, 0);
		ExpectAgreement();
	}
	// Each pass uses up one of the day's three attempts, so a fourth exercise in the loop would
	// have none left.
	EXPECT_EQ(Player().PlayerData.DailyMissionCount, 0);
}

TEST_F(Settlement, ARunTeachesMoreWithEveryBattle)
{
	Fight("Bermuda_01");
	const int boxes = ResourceCount("Box_001"), keys = ResourceCount("Key_001");
	// Rates of 0 and 100 take chance out of the rewards, which makes no box and one key the only
	// right result.
	Record().BattleDaily->BermudaReward.ContainerRate = 0;
	Record().BattleDaily->BermudaReward.KeyRate = 100;
	EXPECT_EQ(Decide(1), (Names{"BermudaExp/Success", "BermudaReward/Success", "BermudaClear/Success", "BattleDestroyShip"}));
	EXPECT_EQ(std::pair(ResourceCount("Box_001") - boxes, ResourceCount("Key_001") - keys), std::pair(0, 1));
	// Experience per ship sunk, so that battles with different numbers of kills can be compared.
	const int firstAKill = Record().FleetShipExp[1] / Record().DestroyEnemyCount;
	// The first pass wins and the second loses. Each continues the same run, so a victory pays the
	// additional experience on top of the first battle's rate, while a defeat pays none at all.
	for(size_t beaten : {1u, 0u}) {
		ASSERT_TRUE(Loading().SetLevelStart_Bermuda(0, "IngameScene_Navmesh", "Bermuda_01", 1, false));
		Begin();
		Decide(beaten);
		// A lost battle can end without a kill, so the divisor is held at 1 or more.
		const int aKill = Record().FleetShipExp[1] / std::max(Record().DestroyEnemyCount, 1);
		EXPECT_EQ(aKill, beaten == 1 ? firstAKill + Record().BattleDaily->ShipAdditionalExp : 0);
	}
	// Three battles were fought, but the first isn't counted.
	EXPECT_EQ(Record().BattleCount, 2);
	ExpectAgreement();
}

TEST_F(Settlement, AnEscortThatIsNotOutSettlesNothing)
{
	Fight("BattleEscort_1_1");
	// In an escort battle group 2 is the one to beat for a victory; here even that writes nothing,
	// though the battle still reaches its result.
	EXPECT_EQ(Decide(2), Names());
	EXPECT_TRUE(ReachesResult());
	ExpectAgreement();
}

TEST_F(Settlement, AnEscortIsPaidWonOrLostAndOnlyAVictoryClearsItsRoute)
{
	for(int stage : {2, 3}) {
		const bool wins = stage == 2;
		// A reference and not a copy, because the risk is read again at the end to see what the
		// settlement made of it.
		const EscortData &escort = *FindEscort(1, stage);
		const int experience = Player().PlayerData.Experience;
		Fight("BattleEscort_1_" + std::to_string(stage), escort.Fleet);
		// A victory puts EscortClear/Success second. A defeat has no such write, so
		// BattleDestroyShip moves up into its place.
		EXPECT_EQ(Decide(wins ? 2 : 0).at(1), wins ? "EscortClear/Success" : "BattleDestroyShip");
		// The cycles are rounded up: a risk of 30 for each would give 100 / 30 = 3.33 and so 4
		// cycles.
		EXPECT_EQ(Record().BattleEscort_Count, CeilToInt(100.f / float(FindEscortStatus(1, stage)->Risk)))
		        << "cycles end at full risk";
		EXPECT_EQ(Record().BattleEscort_RewardType.back(), "EXP_Warship");
		const std::string paidIn = Record().BattleEscort_RewardType[0];
		// Taken after the battle, so the difference below is only what the flush and the local
		// settlement pay in.
		const int stock = ResourceCount(paidIn);
		Flush();
		Record().SetResult_BattleEscort_ClearLocal();
		EXPECT_EQ(ResourceCount(paidIn) - stock, Record().BattleEscort_RewardCount[0]);
		EXPECT_EQ(escort.Risk, wins ? 0 : 100);
		EXPECT_EQ(Player().PlayerData.Experience, experience);
		ExpectAgreement();
	}
}

TEST_F(Settlement, ThePortsOwnCeaseKeepsTheRiskAndPaysTheAccount)
{
	const int experience = Player().PlayerData.Experience;
	// Queued by hand, with no battle before it. Two cycles have to leave twice the stage's risk on
	// the escort and 10 experience on the account.
	QueueWrite(kEscortCeaseWrite, {{"Chapter", 1}, {"Stage", 2}, {"Count", 2}, {"EndTime", WriteTime()}});
	const PlayerRecords stored = ReadStoredRecords(Stored(), Player());
	EXPECT_EQ(stored.BuildingData.PortData.EscortList[1]->Risk, 2 * FindEscortStatus(1, 2)->Risk);
	EXPECT_EQ(stored.PlayerData.Experience - experience, 10);
}

TEST_F(Settlement, ConsumablesAreUsedUpAndAVictoryHastensTheCarrier)
{
	// The ampersand belongs to launch alone: launch follows the live record, while planned is a
	// copy of the time as it was before any battle.
	const DateTime &launch = Player().BuildingData.DockyardData.CarrierBuildEndTime, planned = launch;
	const int shells = ResourceCount("Consumable_001"), manuals = ResourceCount("Consumable_015"); // these are for experience
	Fight("DailyMission_001", 0);
	Game().SetAbandonCheck(true);
	Pass(kFrame);
	EXPECT_EQ(launch, planned) << "an abandoned exercise is no victory";

	Fight("2_8_Normal_1", 0);
	// Level 4 is set for Consumable_001 by the fixture, Consumable_015 has level 1, and the slot
	// with "0" adds no entry.
	EXPECT_EQ(Record().FleetConsumableLevel, (std::vector{4, 1}));
	Decide(1);
	EXPECT_LT(launch, planned);
	// The abandoned exercise counts here as well: the two fights together cost two of the first
	// consumable but only one of the second.
	EXPECT_EQ(ResourceCount("Consumable_001"), shells - 2);
	EXPECT_EQ(ResourceCount("Consumable_015"), manuals - 1);
	EXPECT_GT(Record().RewardSpec.ShipExp.Multiple + Record().RewardSpec.CrewExp.Multiple, 0);
	ExpectAgreement();
}

TEST_F(Settlement, TheBackEndRefusesWhatNoBattleCanHaveDone)
{
	const WriteValues fleet{{"TargetFleet", 1}, {"HullStressList", "0_0_0_0_0_0_0"}, {"EndTime", WriteTime()}};
	// Works on a copy of the common fleet values, so rows of the table can't affect each other
	// through them.
	auto won = [&](const char *front, int kills) {
		WriteValues values = fleet;
		values.insert(
		        values.end(),
		        {{"BattleFrontIndex", front}, {"BattleFrontDifficulty", 0}, {"DestroyEnemyCount", kills}, {"Check", "0V0T0V0"}});
		return values;
	};
	auto exercised = [&](const char *achieved) {
		WriteValues values = fleet;
		values.insert(values.end(),
		              {{"BattleDailyIndex", "DailyMission_001"}, {"BasicValue", achieved}, {"BonusValue", "0_0_0"}});
		return values;
	};
	const WriteKind frontExp = kFrontExpWrite.As("Success"), dailyClear = kDailyClearWrite.As("Success");
	// The third value is a part of the expected refusal, or nullptr for a write that has to pass.
	// The order of the rows matters: the refused 4_5_0 costs no attempt, the next three exercises
	// use up the day's three, and only then is the fourth refused for want of one. Another
	// accepted exercise further up would shift that.
	const std::tuple<WriteKind, WriteValues, const char *> writes[] = {
	        {frontExp, won("Battlefront_9_9", 1), "no such front"},
	        {frontExp, won("Battlefront_2_9", 1), "isn't reached"},
	        {frontExp, won("Battlefront_1_1", 4), "more kills"},
	        {kFrontExpWrite.As("Fail"), {{"TargetFleet", 9}, {"HullStressList", "0"}}, "no such fleet"},
	        {kFrontClearWrite.As("Success"), won("Battlefront_2_8", 0), "no battle was won"},
	        {dailyClear, exercised("4_5_0"), "more kills"},
	        {dailyClear, exercised("4_4_4"), nullptr},
	        {dailyClear, exercised("0_0_0"), nullptr},
	        {dailyClear, exercised("0_0_0"), nullptr},
	        {dailyClear, exercised("0_0_0"), "no attempt"},
	        {kEscortCeaseWrite, {{"Chapter", 1}, {"Stage", 2}, {"Count", 99}, {"EndTime", WriteTime()}}, "not so many cycles"},
	        {kEscortClearWrite, {{"Chapter", 1}, {"Stage", 2}}, "no battle has ended"}};
	for(const auto &[kind, values, refusal] : writes) {
		QueueWrite(kind, values);
		Flush();
		// A refusal adds 1 to the expected count and an accepted write 0. Errors add up over the
		// table, so one wrong row would upset all the counts after it; hence the assertion, which
		// stops the test there.
		ASSERT_EQ(ErrorCount(), expectedErrors += refusal != nullptr) << kind.DataType << ": " << LastError();
		EXPECT_TRUE(!refusal || LastError().find(refusal) != std::string::npos) << LastError();
	}
}

TEST_F(Settlement, NoSortiePaysForMoreBattlesThanItsLongestWayHas)
{
	const WriteValues won{{"TargetFleet", 1},
	                      {"HullStressList", "0_0_0_0_0_0_0"},
	                      {"BattleFrontIndex", "Battlefront_1_1"},
	                      {"BattleFrontDifficulty", 0},
	                      {"DestroyEnemyCount", 0},
	                      {"Check", "0V0T0V0"},
	                      {"EndTime", WriteTime()}};
	// Five victories are reported for one sortie before its single clear, and together they may
	// bring no more than 20 experience. The reports carry no kills.
	for(int battle = 0; battle < 5; battle++)
		QueueWrite(kFrontExpWrite.As("Success"), won);
	QueueWrite(kFrontClearWrite.As("Success"), won);
	// Stored flushes the queue before it reads, and the client's own record serves as the starting
	// value.
	EXPECT_EQ(ReadStoredRecords(Stored(), Player()).PlayerData.Experience - Player().PlayerData.Experience, 20);
}

} // namespace
