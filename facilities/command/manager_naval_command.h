#pragma once
// The headquarters: the player's profile with ranked records and emblems, the perks of the war effort, and all
// commanders. The frame and the profile are in manager_naval_command.cpp, what can be bought in naval_command_offers.cpp.

#include "core/game.h"

struct PlayerEmblemStatus;
struct PlayerIcon;

class Manager_NavalCommand : public Component {
public:
	Obj RT_NavalCommand;

	void NavalCommand_Start();
	Routine NavalCommand_EndPresentation();
	void NavalCommand_TypeClick(Obj Target);
	void NavalCommand_Refresh();
	void NavalCommand_UserInfoTypeClick(Obj Target);
	void ShowAgain(); // after the records were set right

	void NavalCommand_IconPurchase();
	void NavalCommand_EquipIcon();
	void NavalCommand_EquipFrame(const std::string &FrameIndex);

	void NavalCommand_WarEffortClick(Obj Target);
	void NavalCommand_WarEffort();

	void NavalCommand_CommanderListRefresh();
	void NavalCommand_Sort(Obj Target);

private:
	void NavalCommand_UserInfoRefresh();

	Obj Icons() const { return RT_NavalCommand->Find("Group_UserInfo/Group_Icon"); }
	void NavalCommand_EmblemSetting();
	void ShowEmblems();
	void ShowFrames();
	void ShowIconCell(const Obj &cell, const PlayerEmblemStatus &row);
	void NavalCommand_IconClick(const std::string &Index);
	void NavalCommand_UserIconRefresh();
	void Wear(const PlayerIcon &icon);

	void NavalCommand_WarEffortListRefresh();
	void ShowPerk();

	Obj NavalCommand_Type_Select, NavalCommand_UserInfoType_Select;
	Obj NavalCommand_WarEffort_Select, NavalCommand_CommanderSort_Select;
	std::string CurIconIndex; // this and the commanders' filter outlast the screen's closing
};
