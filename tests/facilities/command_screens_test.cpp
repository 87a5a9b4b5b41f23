// What the naval command and the academy make of records that are not as usual.

#include "facilities/command/manager_academy.h"
#include "facilities/command/manager_naval_command.h"
#include "tests/lobby/lobby_run.h"

namespace {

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

	player.PlayerData.EmblemList = {"Emblem_0100", "Frame_01", "Frame_02"};
	for(const char *worn : {"Frame_01", "Frame_02", "Frame_03"})
		command.NavalCommand_EquipFrame(worn);
	EXPECT_EQ(player.m_PlayerIcon, "Frame_02/Emblem_0100");
	EXPECT_EQ(std::ranges::count_if(player.SendDataList, [](const auto &write) { return write->ActionType == "IconChange"; }), 1);
}

TEST_F(CommandScreens, ATraineeThatIsGoneLeavesAnEmptyPlace)
{
	player.CrewList.back()->Proficiency = 100;
	player.BuildingData.AcademyData.TrainingList = {"Gone", player.CrewList.back()->InstanceId};
	Enter("Academy");
	Screen<Manager_Academy>()->Academy_TypeClick(frame->Find("Academy/Group_Type/Training"));
	EXPECT_TRUE(IsShown("Academy/Group_Training/00/Group_Empty"));
	EXPECT_EQ(TextOf("Academy/Group_Training/01/Group_Crew/Text_Percent"), "100%");
}
