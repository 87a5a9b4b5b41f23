// Level-ups and storage on both sides, and the facilities' countdowns on screens that have just their elements.

#include "backend/manager_ad.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "facilities/command/manager_academy.h"
#include "facilities/command/manager_port.h"
#include "facilities/production/manager_dockyard.h"
#include "facilities/production/manager_train_station.h"
#include "lobby/buildings/building_effects.h"
#include "lobby/frame/lobby_task.h"
#include "rules/building.h"
#include "rules/countdowns.h"
#include "rules/resources.h"
#include "rules/storage.h"
#include "tests/lobby/lobby_run.h"

namespace {

// Checks the buildings from two ends, by writes to the back end and by countdowns on screen.
// BuildingWritesTest signs a player in, sends writes and reads a rise in the error count as a
// refusal. CountdownsTest makes a bare tree of elements from their paths, hands it to a screen as
// its root and fills in the records. Then Open names the window and starts the lobby's tasks, At
// sets the clock and runs frames, and the labels are read. The tree has to exist before Open,
// since the tasks work on it.
class BuildingWritesTest : public BackEndRun {
protected:
	Manager_Playfab &player = SignInToEnd("captain");

	bool IsAccepted(WriteKind kind, const WriteValues &values)
	{
		const int errors = ErrorCount();
		QueueWrite(kind, values);
		player.SendWritesNow();
		// The answer comes some frames later, so the errors are compared only once the player has
		// settled. Any other error raised meanwhile would read as a refusal too.
		RunUntil([&] { return player.IsSettled(); });
		return ErrorCount() == errors;
	}
	bool Confirm(const char *type, bool isQuick)
	{
		return IsAccepted(kLevelUpConfirmWrite.As(type), {{"EndTime", WriteTime()}, {"isQuick", isQuick}});
	}
};

class CountdownsTest : public LobbyRun {
protected:
	Obj root = NewObject("Screen");
	// Taken once, so that At counts from the same instant however often it is called, and can also
	// turn the clock back.
	const DateTime now = World::Get().Clock.UtcNow();

	// What is named like a text is one; all else is a picture and a button.
	void Make(std::initializer_list<std::string> paths)
	{
		for(const std::string &path : paths) {
			Obj parent = root;
			// Walks the path one part at a time and reuses elements that exist, so paths may share
			// their parents. For "Group_Progress/Text_Time" the parts start at 0 and 15; the
			// second finds no further slash, which makes `end` npos and stops the loop.
			for(size_t start = 0, end = 0; end != path.npos; start = end + 1) {
				end = path.find('/', start);
				const std::string name = path.substr(start, end - start);
				const bool isText = name.starts_with("Text") && end == path.npos;
				const Obj known = parent->TryFind(name);
				parent = known ? known
				               : BuildTree("<o name='" + name + "' w='10' h='10'>" + (isText ? "<Text/>" : "<Image/><Button/>") +
				                                   "</o>",
				                           parent);
			}
		}
	}
	void Open(const char *window)
	{
		root->SetParent(&frame->GetObject(), false);
		frame->CurrentWindow = window;
		LobbyTask::StartAll(*frame);
	}
	// Seconds after `now`; the clock then stands while frames pass.
	void At(double seconds)
	{
		for(int i = 0; i < 4; i++) {
			// A tenth early leaves a little more than the whole seconds, which are then cut down
			// to the expected number: 1800 into 7200 seconds, about 5400.1 remain and read
			// 01:30:00. Setting it again before each frame keeps frame time from adding up.
			m_World->Clock.SetUtc(now.AddSeconds(seconds - 0.1));
			m_World->Frame(kFrame);
		}
	}
	std::string Reads(const std::string &path) { return root->Find<Text>(path)->GetText(); }
	// Looks at the element's own switch, whatever its parents are set to.
	bool Shows(const std::string &path) { return root->Find(path)->IsActiveSelf(); }
};

} // namespace

TEST_F(BuildingWritesTest, TheBackEndChargesByTheTimeAndRefusesWhatTheRulesForbid)
{
	const int diamonds = ResourceCount("Resource_002");
	for(const char *type : {"Port", "Formation"})
		EXPECT_FALSE(IsAccepted(kLevelUpWrite.As(type), {{"StartTime", WriteTime()}})) << type;
	EXPECT_FALSE(Confirm("Lab", true)) << "none runs";
	for(const char *type : {"Lab", "NavalCommand"})
		ASSERT_TRUE(IsAccepted(kLevelUpWrite.As(type), {{"StartTime", WriteTime()}}));
	m_World->Clock.SetUtc(World::Get().Clock.UtcNow().AddSeconds(890)); // a good half of its time is left
	// Too early for an ordinary confirmation, while the quick one that follows is accepted at the
	// same moment.
	EXPECT_FALSE(Confirm("Lab", false));
	EXPECT_TRUE(Confirm("Lab", true));
	m_World->Clock.SetUtc(World::Get().Clock.UtcNow().AddHours(2));
	EXPECT_TRUE(Confirm("NavalCommand", true));
	EXPECT_FALSE(IsAccepted(kStorageWrite, {{"TargetType", "Module"}}));
	// Two raises reach the limit and the third is refused, so the sum below holds the storage
	// price only twice.
	for(bool isBelowLimit : {true, true, false})
		EXPECT_EQ(IsAccepted(kStorageWrite, {{"TargetType", "Crew"}}), isBelowLimit);

	// Starts anew and signs in again, so the values below are those the back end kept. The
	// fixture's `player` is not used from here on.
	Start();
	EXPECT_EQ(SignInToEnd("captain").PlayerData.CrewInventory, 120);
	EXPECT_EQ(BuildingOf("Lab").Level, 3);
	EXPECT_EQ(Player().AnalyticsStatus.Get("PlayerLevel"), 15);
	EXPECT_EQ(ResourceCount("Resource_002"), diamonds - 15 + 100 - 2 * kStoragePrice);
	BuildingOf("Factory").Level = 0;
	EXPECT_FALSE(MayRaiseBuilding("Factory")) << "it is not open yet";
}

TEST_F(BuildingWritesTest, TheFactorysOddsCountItsPerk)
{
	player.BuildingStatus.FactoryStatus.First = {60};
	player.BuildingStatus.FactoryStatus.Second = {30};
	player.BuildingData.NavalCommandData.WarEffortList = {"WarEffort_009"};
	// The perk is a share of each chance and not added points: 60 becomes 66 and 30 becomes 33,
	// and the last row gets the 1 that is left of 100.
	FindIndex(player.WarEffortStatusList, "WarEffort_009")->Value = 10;
	const std::vector<BuildingEffect> rows = BuildingEffects("Factory", 1);
	EXPECT_EQ(rows[0].Value + " " + rows[1].Value + " " + rows[2].Value, "66% 33% 1%");
}

TEST_F(CountdownsTest, ATrainMovesAlongItsTrackAndArrives)
{
	for(const std::string line : {"00", "03"})
		Make({"Group_Train/" + line + "/Group_Active/Image_Status/Text",
		      "Group_Train/" + line + "/Group_Active/Image_Status/Text_Time"});
	Make({"Group_Progress/Text_Time", "Group_Progress/Text_Amount", "Group_Progress/Text_Status", "Group_Progress/Image_Train",
	      "Group_Progress/Image_End", "Image_Active", "Image_Inactive", "Image_Cancel", "Image_Unload"});
	for(int mark = 0; mark < 10; mark++) {
		// Mark number n stands at x = n + 1, which lets the train's position tell at which mark it
		// is.
		Make({"Group_Progress/" + Numbered(mark)});
		root->Find("Group_Progress/" + Numbered(mark))->Layout()->SetAnchoredPosition({float(mark + 1), 0});
	}
	const auto screen = frame->GetObject().GetOrAdd<Manager_TrainStation>();
	screen->RT_TrainStation = root;
	screen->RT_TrainStation_TrainSlotSelect = root->Find("Group_Train/03");
	TrainStationData &station = player.BuildingData.TrainStationData;
	station.TrainSlot = 1;
	station.isPremium = true;
	*station.TrainList[0] = {"Other", now.AddSeconds(-1), 0, 0};
	*station.TrainList[3] = {"Other", now, 7200, 0};
	Open("Lobby_TrainStation");

	At(1800);
	// This train left a second before `now` on a trip of no length, so it has arrived although it
	// is not the selected one.
	EXPECT_EQ(Reads("Group_Train/00/Group_Active/Image_Status/Text"), "Arrived");
	EXPECT_EQ(Reads("Group_Progress/Text_Time") + " " + Reads("Group_Progress/Text_Amount"), "01:30:00 25%");
	// A quarter of the way puts the train at mark 2, whose x is 3. Its height is not the mark's,
	// which is 0.
	EXPECT_EQ(root->Find("Group_Progress/Image_Train")->Layout()->GetAnchoredPosition(), Vec2(3, -394));
	EXPECT_TRUE(Shows("Image_Cancel") && !Shows("Image_Unload"));
	// One second late: the time stops at zero and the share at 100%, and unloading takes the place
	// of cancelling.
	At(7201);
	EXPECT_EQ(Reads("Group_Progress/Text_Time") + " " + Reads("Group_Progress/Text_Amount"), "00:00:00 100%");
	EXPECT_TRUE(!Shows("Image_Cancel") && Shows("Image_Unload"));
}

TEST_F(CountdownsTest, TheRecruitsAdOpensOnlyWhileThereIsTimeToSave)
{
	const std::string ads = "Group_Recruit/Group_Empty/Group_Ads/";
	const std::string notYet = "Group_Recruit/Group_Empty/Image_Inactive";
	Make({"Group_Recruit/Group_Time/Text_Time", notYet, ads + "Image_Inactive/Text", ads + "Image_Active"});
	// Both start hidden, so that a face found showing later was switched on by the countdown.
	for(const std::string &face : {notYet, ads + "Image_Active"})
		root->Find(face)->SetActive(false);
	NewObject("Manager_Ad")->Add<Manager_Ad>();
	frame->GetObject().GetOrAdd<Manager_Academy>()->RT_Academy = root;
	player.BuildingStatus.AcademyStatus.RecruitTime = {3600};
	player.BuildingData.NavalCommandData.WarEffortList = {"WarEffort_007"};
	// The half second must not count: 3600 - 600 leaves 3000 seconds, or 00:50:00, whereas 2999.5
	// would read 00:49:59.
	FindIndex(player.WarEffortStatusList, "WarEffort_007")->Value = -600.5f;
	player.BuildingData.AcademyData.RecruitTime = now;
	player.BuildingData.AcademyData.RecruitAdsTime = now.AddSeconds(100);
	Open("Lobby_Academy");

	At(0);
	EXPECT_EQ(Reads("Group_Recruit/Group_Time/Text_Time"), "00:50:00 left");
	EXPECT_EQ(Reads(ads + "Image_Inactive/Text"), "00:01:40");
	// The ad's own wait of 100 seconds is long over, but so is the recruiting, and an ad would
	// have nothing to shorten.
	At(3001);
	EXPECT_EQ(Reads("Group_Recruit/Group_Time/Text_Time"), "00:00:00 left");
	EXPECT_FALSE(Shows(ads + "Image_Active"));
	// The clock goes back to where the ad is ready and some 2900 seconds of recruiting remain.
	At(101);
	EXPECT_TRUE(Shows(ads + "Image_Active") && !Shows(ads + "Image_Inactive"));
}

TEST_F(CountdownsTest, AnEscortsRiskGrowsByCycles)
{
	const std::string map = "Group_Escort/Group_Map/00/";
	Make({map + "Image_Bottom/Text_Risk", map + "Image_Bottom/Image_FG", map + "Text_Time", map + "Image_Cancel",
	      map + "Image_Battle"});
	Records<EscortData> &escorts = player.BuildingData.PortData.EscortList;
	// The unknown escort comes first, so the one after it shows that the countdown goes on past
	// it.
	escorts = {std::make_shared<EscortData>(99, 1), std::make_shared<EscortData>(1, 1)}; // the tables lack the first
	escorts[0]->Fleet = escorts[1]->Fleet = 0;
	escorts[1]->Risk = 10;
	escorts[1]->StartTime = now;
	const Ref<EscortStatus> stage = player.EscortStatusList[0];
	stage->Time = 3600;
	stage->Risk = 15;
	player.ShipList[0]->Category = "BB";
	player.ShipList[1]->Category = "DD";
	player.FleetDataList[0]->ShipList = {"0", player.ShipList[0]->InstanceId, player.ShipList[1]->InstanceId};
	// With a battleship and a destroyer in the fleet, 5 and -10 add up to -5%, which shortens a
	// cycle from 3600 to 3420 seconds.
	player.BuildingStatus.PortStatus.EscortBonus.Time = {5, 0, -10};
	Screen<Manager_Port>()->RT_Port = root;
	Screen<Manager_Port>()->TargetEscortList = {stage};
	Open("Lobby_Port");

	At(6900);
	// Two cycles of 3420 seconds fit into 6900, so the risk is 10 + 2 * 15 = 40%. The third ends
	// at 10260, which is 3360 seconds or 56 minutes away.
	EXPECT_EQ(Reads(map + "Image_Bottom/Text_Risk") + " " + Reads(map + "Text_Time"), "40% 00:56:00 /");
	EXPECT_FALSE(IsShown("Lobby/Group_Center/Port/Image_RedDot"));
	// A cycle without length cannot be divided by; it has to read as full risk with no time left.
	stage->Time = 0;
	At(6901);
	EXPECT_EQ(Reads(map + "Image_Bottom/Text_Risk") + " " + Reads(map + "Text_Time"), "100% 00:00:00 /");
	EXPECT_TRUE(IsShown("Lobby/Group_Center/Port/Image_RedDot") && !Shows(map + "Image_Cancel"));
}

TEST_F(CountdownsTest, DocksCountDownAndPriceTheChosenJob)
{
	const std::string row = "Group_DryDock/Scroll View/Content/", ship = "Group_DryDock/Group_WarShip/";
	for(const std::string &dock : {row + "00/", row + "01/", row + "02/"})
		Make({dock + "Group_Empty", dock + "Group_Lock", dock + "Group_Dry/Image_Icon", dock + "Group_Dry/Image_Progress",
		      dock + "Group_Dry/Image_Bottom/Text", dock + "ShipSlot/Image_Bottom/Text"});
	Make({"DryDock", ship + "Image_ImmediatelyActive/Image_Time/Text", ship + "Image_ImmediatelyInactive/Image_Time/Text"});
	BuildCard("ui/card/price", root->Find(ship))->SetName("Resource_02");
	const auto screen = frame->GetObject().GetOrAdd<Manager_Dockyard>();
	screen->RT_Dockyard = root;
	screen->RT_Dockyard_TypeSelect = root->Find("DryDock");
	screen->RT_DryDock_SlotSelect = root->Find(row + "00");
	// One slot of each kind: a job of 4000 seconds, one that ends as it begins, and a null for the
	// empty dock.
	player.BuildingData.DockyardData.SlotDataList = {
	        std::make_shared<DockyardSlotData>(DockyardSlotData{"Ship", "", 1, now.AddSeconds(4000), now}),
	        std::make_shared<DockyardSlotData>(DockyardSlotData{"Overhaul", "", 1, now, now}), nullptr};
	Open("Lobby_Dockyard");

	At(3000);
	// Of 4000 seconds 1000 are left, which is 16:40, and three quarters are done.
	EXPECT_EQ(Reads(row + "00/Group_Dry/Image_Bottom/Text"), "00:16:40 (75%)");
	EXPECT_EQ(root->Find<Image>(row + "00/Group_Dry/Image_Icon")->GetSprite()->name, "UI_Icon_Shipyard_Shiptype_BB");
	EXPECT_EQ(Reads(ship + "Resource_02/Text_Price"), "3");
	// Start and end are equal here, so the share has to come out as 100% without a division by
	// zero. This kind of job has its label in ShipSlot, not in Group_Dry.
	EXPECT_EQ(Reads(row + "01/ShipSlot/Image_Bottom/Text"), "00:00:00 (100%)");
	EXPECT_TRUE(Shows(row + "02/Group_Empty") && !Shows(row + "02/Group_Dry"));
	// The icon changes with time while the job stays the same, so the clock is left to run for
	// five seconds.
	Pass(5);
	EXPECT_EQ(root->Find<Image>(row + "00/Group_Dry/Image_Icon")->GetSprite()->name, "UI_Icon_Shipyard_Shiptype_CL");
	At(4001);
	EXPECT_EQ(Reads(row + "00/Group_Dry/Image_Bottom/Text"), "00:00:00 (100%)");
}

TEST_F(CountdownsTest, TheDaysOrdersAndTheCarrierComeDue)
{
	const std::string row = "Group_CarrierBuild/Scroll View/Content/00/";
	Make({"Daily", "CarrierBuild", "Group_Daily/Text_Time", "Group_Daily/Text_NewSuggestion", "Group_Daily/00", "Group_Daily/01",
	      "Group_Daily/02", "Group_Daily/03", "Group_Daily/04", row + "CarrierSlot/Text_Time", row + "Group_Button/Image_Launch",
	      row + "Group_Button/Image_Boost"});
	for(const std::string &hidden : {row + "Group_Button/Image_Launch", std::string("Group_Daily/Text_NewSuggestion")})
		root->Find(hidden)->SetActive(false);
	const auto screen = frame->GetObject().GetOrAdd<Manager_Dockyard>();
	screen->RT_Dockyard = root;
	screen->RT_Dockyard_TypeSelect = root->Find("Daily");
	screen->CurrenteCarrierBuildStatusList = {player.CarrierBuildStatusList[0]};
	DockyardData &dockyard = player.BuildingData.DockyardData;
	dockyard.CarrierBuildIndex = player.CarrierBuildStatusList[0]->Index;
	// One moment serves both countdowns, which show it differently: the day's orders leave out a
	// whole day and read 02:00:00, while the carrier counts all 26 * 3600 = 93,600 seconds.
	dockyard.DailyProduceTime = dockyard.CarrierBuildEndTime = now.AddHours(26);
	Open("Lobby_Dockyard");

	At(0);
	EXPECT_EQ(Reads("Group_Daily/Text_Time"), "02:00:00 left");
	EXPECT_TRUE(Shows("Group_Daily/Text_NewSuggestion") && !Shows("Group_Daily/04"));
	// The selected type is switched before the clock is set again, so the next frames run with the
	// carrier's page chosen.
	screen->RT_Dockyard_TypeSelect = root->Find("CarrierBuild");
	At(0);
	EXPECT_EQ(Reads(row + "CarrierSlot/Text_Time"), "93,600 s");
	// An hour past the end, launching must have replaced boosting.
	At(27 * 3600);
	EXPECT_TRUE(Shows(row + "Group_Button/Image_Launch") && !Shows(row + "Group_Button/Image_Boost"));
}
