// What the naval command and the academy make of records that are not as usual.

#include "backend/answer_views.h"
#include "facilities/command/fleet_commander.h"
#include "facilities/command/fleet_ships.h"
#include "facilities/command/manager_academy.h"
#include "facilities/command/manager_formation.h"
#include "facilities/command/manager_naval_command.h"
#include "facilities/command/manager_port.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"
#include "tests/lobby/lobby_run.h"

namespace {

// Alters the signed-in player's records, opens a facility's screen on them and calls its handlers
// directly, then compares labels, records or queued writes. Enter has to come before the Screen
// lookups, as it clicks the lobby's button and gives the screen half a second of frames to open.
// Where a test changes records after that, it calls a handler or a refresh next, so that the
// screen meets the change while its earlier state is still held.
class CommandScreens : public LobbyRun {
protected:
	void Enter(const char *facility)
	{
		frame->LobbyButtonClick(facility);
		Pass(0.5);
	}
};

} // namespace

TEST_F(CommandScreens, RankedDataWithoutThisSeasonIsNoneAndOnlyTheLastIconIsSent)
{
	player.PvpInfoInit = true;
	player.PvpLogData.SeasonLog.clear();
	Enter("NavalCommand");
	Manager_NavalCommand &command = *Screen<Manager_NavalCommand>();
	command.NavalCommand_UserInfoTypeClick(frame->Find("NavalCommand/Group_UserInfo/Group_Type/PvP"));
	EXPECT_TRUE(IsShown("NavalCommand/Group_UserInfo/Group_PvP/Text_Empty"));
	EXPECT_FALSE(IsShown("NavalCommand/Group_UserInfo/Group_PvP/Text_Season"));

	// Frame_03 is missing from this list, so the third call must leave the icon at Frame_02.
	player.PlayerData.EmblemList = {"Emblem_0100", "Frame_01", "Frame_02"};
	for(const char *worn : {"Frame_01", "Frame_02", "Frame_03"})
		command.NavalCommand_EquipFrame(worn);
	EXPECT_EQ(player.m_PlayerIcon, "Frame_02/Emblem_0100");
	// Two of the calls name a listed frame, yet just one write may wait: the later has to replace
	// the earlier.
	EXPECT_EQ(std::ranges::count_if(player.SendDataList, [](const auto &write) { return write->ActionType == "IconChange"; }), 1);
}

TEST_F(CommandScreens, AFleetThatIsTakenBackLeavesTheFirstOne)
{
	player.FleetDataList.push_back(std::make_shared<FleetData>(FleetData::MakeEmpty()));
	// FleetNum counts from one, so the new size is also the number of the fleet just added.
	const int last = int(player.FleetDataList.size());
	const std::vector<std::string> first = player.FleetDataList[0]->ShipList;
	player.FleetDataList[0]->Commander.clear();
	Enter("Formation");
	Manager_Formation &fleets = *Screen<Manager_Formation>();
	fleets.FleetNum = last;
	fleets.ShowAgain();
	Screen<FleetShips>()->Formation_ShipClick(false);
	FleetCommander &commanders = *Screen<FleetCommander>();
	commanders.Formation_CommanderClick();
	frame->Find<Button>("Popup_FormationCommanderList/Image_Popup/ScrollView/Content/000")->Click();
	// The fleet goes while the choices of its ship and commander are still open. Confirming them
	// below must not write into fleet 1, to which the screen falls back.
	player.FleetDataList.pop_back();
	const int errors = ErrorCount();
	TrueRecordsView::Run();
	EXPECT_EQ(ErrorCount(), errors);
	EXPECT_EQ(fleets.FleetNum, 1);
	Screen<FleetShips>()->Formation_EquipShipConfirm();
	EXPECT_EQ(player.FleetDataList[0]->ShipList, first);
	commanders.Commander_Replace();
	EXPECT_EQ(player.FleetDataList[0]->Commander, "");
}

TEST_F(CommandScreens, ATraineeThatIsGoneLeavesAnEmptyPlace)
{
	player.CrewList.back()->Proficiency = 100;
	// The id without a crew comes first, so place 01 also shows that the rest of the list is still
	// filled in.
	player.BuildingData.AcademyData.TrainingList = {"Gone", player.CrewList.back()->InstanceId};
	Enter("Academy");
	Screen<Manager_Academy>()->Academy_TypeClick(frame->Find("Academy/Group_Type/Training"));
	EXPECT_TRUE(IsShown("Academy/Group_Training/00/Group_Empty"));
	EXPECT_EQ(TextOf("Academy/Group_Training/01/Group_Crew/Text_Percent"), "100%");
}

TEST_F(CommandScreens, ThePortsListStaysWhereItWasUntilItsRowsChange)
{
	for(int i = 0; i < 40; i++)
		player.ShipList.push_back(std::make_shared<PossessionShip>("Copy_" + std::to_string(i), "Destroyer_us_Fletcher", 1));
	Enter("Port");
	Manager_Port &port = *Screen<Manager_Port>();
	port.Port_TypeClick(port.RT_Port->Find("Group_Type/Ship"));
	const Handle<RecyclingList> list = port.RT_Port->Find<RecyclingList>("Group_Ship/ScrollView");
	// The list starts at 1, so 0.25 is far enough away for a reset to be seen.
	list->SetNormalisedPosition({0, 0.25f});
	port.Port_ShipRefresh();
	EXPECT_NEAR(list->GetNormalisedPosition().y, 0.25f, 0.01f);
	player.ShipList.pop_back();
	port.Port_ShipRefresh();
	EXPECT_NEAR(list->GetNormalisedPosition().y, 1, 0.01f);
}
