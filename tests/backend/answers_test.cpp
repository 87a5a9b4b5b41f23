// What answers do to the records in memory, and to whoever waits for them.

#include "backend/answer_views.h"
#include "backend/manager_ad.h"
#include "core/records/lookup.h"
#include "engine/data/json.h"
#include "lobby/frame/manager_ui.h"
#include "rules/items.h"
#include "rules/resources.h"
#include "services/embedded/database.h"
#include "services/embedded/write_handler.h"
#include "backend/queued_function.h"
#include "tests/backend/back_end_run.h"

namespace {

std::vector<std::string> s_Refreshed;
size_t s_Shown = 0;

// A target matches a part of the name, and the first in order takes it: TestDockShip contains both
// TestDock and Test but reaches only this one, while OtherTest reaches the second.
const RefreshTarget first(1, "TestDock", [](const std::string &name) { s_Refreshed.push_back("dock " + name); });
const RefreshTarget second(2, "Test", [](const std::string &name) { s_Refreshed.push_back("any " + name); });
const ReceivedView view([](const ReceivedItems &items, const std::string &) { s_Shown += items.Modules.size(); });

const WriteHandler give({"Test", "Give"}, [](WriteCall &write) {
	auto carrier = std::make_shared<PossessionShip>();
	carrier->InstanceId = carrier->Index = "TestCarrier";
	carrier->Category = "CV";
	write.GiveShip(carrier);
	for(int i = 0; i < 7; i++)
		write.GiveModule(MakeModule(Tables().ModernizationStatusList[0]->Index, 1));
});

const WriteHandler docks({"Test", "Docks"}, [](WriteCall &write) {
	auto dock = std::make_shared<DockyardSlotData>();
	dock->Type = "Build";
	dock->Grade = 3;
	// Both slots get the same dock, so that either one shows by its type and its grade of 3
	// whether the answer reached it.
	write.Player.BuildingData.DockyardData.SlotDataList = {dock, dock};
	write.Send(&PlayerRecords::BuildingData);
});

class AnswersTest : public BackEndRun {
protected:
	// These outlive a test, so each one has to start from nothing.
	AnswersTest() { s_Refreshed.clear(), s_Shown = 0; }

	void Send(std::vector<SendData> writes)
	{
		for(SendData &write : writes)
			Manager_Playfab::Instance()->SendDataList.push_back(std::make_shared<SendData>(std::move(write)));
		Manager_Playfab::Instance()->ImmediateSendData = true;
		// Sent isn't answered yet: the queue can be empty while the writes are on their way, so
		// the calls have to be gone as well.
		EXPECT_TRUE(RunUntil([] {
			return Manager_Playfab::Instance()->SendDataList.empty() && Manager_Playfab::Instance()->FunctionStack.empty();
		}));
	}
};

} // namespace

TEST_F(AnswersTest, EveryAcceptedWriteReactsOnce)
{
	Manager_Playfab &player = SignInToEnd("somebody");
	// Other stays because no write of that type is sent. The third write names an unknown function
	// and the fourth has no Error, so both are refused and refresh nothing: three refreshes from
	// five writes.
	player.SendDataReturnStayList = {"ErrorLog", "Test", "Other"};
	Send({{"ErrorLog", "", {{"Error", "{}"}, {"RefreshTarget", "TestDockShip"}}},
	      {"ErrorLog", "", {{"Error", "{}"}, {"RefreshTarget", "OtherTest"}}},
	      {"Test", "Unknown", {{"RefreshTarget", "TestUnknown"}}},
	      {"ErrorLog", "", {{"RefreshTarget", "TestRefused"}}},
	      {"ErrorLog", "", {{"Error", "{}"}, {"RefreshTarget", "TestDockShip"}}}});
	EXPECT_EQ(s_Refreshed, (std::vector<std::string>{"dock TestDockShip", "any OtherTest", "dock TestDockShip"}));
	EXPECT_EQ(player.SendDataReturnStayList, std::vector<std::string>{"Other"});
}

TEST_F(AnswersTest, ARecordThatCannotBeReadLeadsToTheTitle)
{
	Manager_Playfab &player = SignInToEnd("somebody");
	auto call = std::make_shared<QueuedFunction>();
	call->Name = "ServerCall";
	CloudScriptResult result;
	// The answer and its CustomData can be read; only the list inside breaks off, after its first
	// brace.
	result.FunctionResult = R"({"CustomData":"{\"ChangeMaterialList\":\"[{\"}"})";
	player.ExecuteCloudScriptSuccess(call, result);
	EXPECT_TRUE(player.m_ErrorPopupSetup);
}

TEST_F(AnswersTest, NewThingsAreFiledAndModulesComeFiveAtATime)
{
	Manager_Playfab &player = SignInToEnd("somebody");
	Send({{"Test", "Give", {}}});
	ASSERT_EQ(player.CarrierList.size(), 1u);
	EXPECT_TRUE(FindIndex(player.CollectionData.ShipCollection, "TestCarrier"));
	EXPECT_EQ(s_Shown, 5u);
	// Nothing new comes with this answer; it brings out the two modules that were held back.
	Send({{"ErrorLog", "", {{"Error", "{}"}}}});
	EXPECT_EQ(s_Shown, 7u);
	EXPECT_EQ(player.ModernizationList.size(), 7u);
}

TEST_F(AnswersTest, ScreensKeepTheBuildingsThatTheyHold)
{
	Manager_Playfab &player = SignInToEnd("somebody");
	auto &trains = player.BuildingData.TrainStationData.TrainList;
	auto &docks = player.BuildingData.DockyardData.SlotDataList;
	trains = {std::make_shared<TrainData>()};
	docks = {std::make_shared<DockyardSlotData>(), std::make_shared<DockyardSlotData>()};
	const Ref<TrainData> train = trains[0];
	const Ref<DockyardSlotData> dock = docks[1];

	// The order makes the race: the docks write leaves first, then slot 1 and the train change on
	// the device, so the answer is older than what the player has done.
	player.SendDataList.push_back(std::make_shared<SendData>(SendData{"Test", "Docks", {}}));
	player.LastSendData();
	train->Type = "Steel";
	dock->Type = "Overhaul";
	player.SendDataList.push_back(std::make_shared<SendData>(SendData{"Dockyard", "OverhaulStart", {{"Slot", "1"}}}));
	ASSERT_TRUE(RunUntil([&] { return player.FunctionStack.empty(); }));
	EXPECT_EQ(docks[0]->Type, "Build") << "the back end knows better";
	// Slot 1 has a write of its own under way, so the answer leaves it alone, down to the grade,
	// which stays 0 and doesn't become 3.
	EXPECT_EQ(docks[1], dock);
	EXPECT_EQ(dock->Type, "Overhaul");
	EXPECT_EQ(dock->Grade, 0);
	ASSERT_EQ(trains.size(), 1u);
	EXPECT_EQ(trains[0], train);
	EXPECT_EQ(train->Type, "Steel");
}

TEST_F(AnswersTest, AnAdPaysOnceOnBothSides)
{
	Manager_Playfab &player = SignInToEnd("somebody");
	Handle<Manager_Ad> ads = NewObject("Manager_Ad")->Add<Manager_Ad>();
	Pass(1);
	SwitchService("ads", "unpaid");
	ads->StartAd("StorePart");
	EXPECT_TRUE(ads->isAds);
	Pass(4);
	EXPECT_FALSE(ads->isAds) << "closed without a reward";
	EXPECT_TRUE(player.PartList.empty());

	SwitchService("ads", "on");
	ads->StartAd("StorePart");
	ASSERT_TRUE(RunUntil([&] { return !player.PartList.empty(); }));
	EXPECT_EQ(player.PartList.size(), 5u);
	EXPECT_EQ(player.AnalyticsStatus.Get("StorePartAdsView"), 1);

	// The id is swapped only while the ad starts, so by the time it ends the ad belongs to another
	// player, and the count stays at 1.
	const std::string id = std::exchange(player.m_PlayfabID, "the next player's");
	ads->StartAd("StorePart");
	player.m_PlayfabID = id;
	Pass(4);
	EXPECT_FALSE(ads->isAds);
	EXPECT_EQ(player.AnalyticsStatus.Get("StorePartAdsView"), 1) << "somebody else has watched it";

	ads->StartAd("Recruit"); // hours less to wait, for somebody who never recruited
	ASSERT_TRUE(RunUntil([&] { return player.AnalyticsStatus.Get("AcademyAdsView") == 1; }));
	// Sends what is still queued, so that the new start finds in the store what the ad has done.
	Send({});
	Start();
	EXPECT_TRUE(SignInToEnd("somebody").BuildingData.AcademyData.RecruitTime.IsZero());
}

TEST_F(AnswersTest, SuppliesArriveByTheHourUntilTheStoreIsFull)
{
	Manager_Playfab &player = SignInToEnd("somebody");
	const int before = ResourceCount("Resource_103"), hourly = player.BuildingStatus.NavalCommandStatus.MaterialPerHour[1];
	// Exactly three hours after the stored charge time, hence three times the hourly amount.
	m_World->Clock.SetUtc(player.BuildingData.NavalCommandData.ResourceChargeTime.AddHours(3));
	Pass(0.1);
	EXPECT_EQ(ResourceCount("Resource_103"), before + 3 * hourly);
	Send({});
	// Read straight from the file, past the game's own records, to show that the store has it too.
	Database file(m_Folder + "/accounts.db");
	Query stored(file, "SELECT value FROM records WHERE key = 'MaterialList'");
	ASSERT_TRUE(stored.Next());
	EXPECT_EQ(FindIndex(FromJson<Records<MaterialData>>(stored.Text(0)), "Resource_103")->Count, before + 3 * hourly);
	// Thirty days are 720 hours. Deliveries stop with the one that reaches the cap, which may
	// overshoot it by less than one hour's worth.
	m_World->Clock.SetUtc(m_Now.AddDays(30));
	Pass(0.1);
	EXPECT_GE(ResourceCount("Resource_103"), StorageCap("Resource_103"));
	EXPECT_LT(ResourceCount("Resource_103"), StorageCap("Resource_103") + hourly);
	const int full = ResourceCount("Resource_103");
	Send({});
	Start();
	SignInToEnd("somebody");
	EXPECT_EQ(ResourceCount("Resource_103"), full);
}

TEST_F(AnswersTest, LevelsPayDiamondsAndCountsAreShort)
{
	Manager_Playfab &player = SignInToEnd("somebody");
	const int diamonds = ResourceCount("Resource_002");
	// Not enough for a level, but the 19 points stay: 19 + 26 = 45 makes two levels of 20 with 5
	// left, from level 1 to 3, at 100 diamonds each.
	EXPECT_FALSE(player.AccountLevelUp(19));
	EXPECT_TRUE(player.AccountLevelUp(21 + 5)) << "two levels of 20 each";
	EXPECT_EQ(player.PlayerData.Level, 3);
	EXPECT_EQ(player.PlayerData.Experience, 5);
	EXPECT_EQ(ResourceCount("Resource_002"), diamonds + 200);
	EXPECT_EQ(Manager_Playfab::NumberChange(999999), "999,999");
	// From a million on, the number is rounded to thousands and marked K: 1,234,567 becomes
	// 1,235K.
	EXPECT_EQ(Manager_Playfab::NumberChange(1000000), "1,000K");
	EXPECT_EQ(Manager_Playfab::NumberChange(1234567), "1,235K");
}
