// Lessons and tips call things by the names that their screens show, so that a player finds them there. Only the
// languages that don't inflect names can be compared letter by letter.

#include <gtest/gtest.h>

#include "core/texts/texts.h"
#include "tests/content/delivered.h"

TEST(Lessons, UseTheNamesOfTheScreens)
{
	const std::pair<const char *, const char *> lessons[] = {
	        {"Dialog_90000002_15", "UI_Menu_Departure_Range"},
	        {"Dialog_90000005_07", "UI_Menu_Item_Proficiency"},
	        {"Dialog_90000009_07", "Material_Name_Resource_301"},
	        {"Dialog_90000009_11", "UI_Lab_Analysis"},
	        {"Dialog_90000102_00", "UI_Command_WarEffort"},
	        {"Tooltip_22", "UI_Command_WarEffort"},
	        {"Dialog_90000105_01", "UI_Dockyard_Overhaul"},
	        {"Dialog_90000105_01", "UI_Menu_Fleet"},
	        {"Dialog_90000106_01", "Material_Name_Resource_201"},
	        {"UI_Ship_Refine_Note", "Material_Name_Resource_201"},
	        {"Dialog_90000109_00", "UI_Academy_Training"},
	        {"Dialog_90000112_00", "UI_Tactics"},
	        {"Dialog_90000115_01", "UI_Factory_Plates"},
	        {"Dialog_90000117_01", "UI_Menu_PvP_Placement"},
	        {"Dialog_90000121_00", "UI_Menu_Item_Module"},
	};
	Delivered all;
	for(const char *language : {"Kor", "Jpn", "ChnT"}) {
		all.Player.OptionData.m_Language = language;
		for(auto [lesson, name] : lessons)
			EXPECT_NE(LocalizationText(lesson).find(LocalizationText(name)), std::string::npos)
			        << lesson << " in " << language << ": " << LocalizationText(lesson) << " without " << LocalizationText(name);
	}
}
