/*
 * Draws the naval command's frame of tabs and the profile and ranked pages under the user tab.
 * Opening draws the locked tabs and then presses UserInfo in code. A press stores the chosen
 * button, and a refresh reads that button's name to pick the top bar's resources and the function
 * that draws the page. The stored buttons are thus the state that ties the methods together, and a
 * refresh needs one to be set first. The helpers in the unnamed namespace fill one group each from
 * the player's records and the game's tables.
 */
#include "facilities/command/manager_naval_command.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/graphic.h"
#include "lobby/equipment/item_change.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/player_picture.h"
#include "rules/account.h"
#include "rules/collection_book.h"
#include "rules/naval_command.h"
#include "specs/ship_spec.h"
#include "story/first_visit.h"

COMPONENT(Manager_NavalCommand, RT_NavalCommand)
HANDLERS(Manager_NavalCommand, NavalCommand_TypeClick, NavalCommand_UserInfoTypeClick, NavalCommand_IconPurchase,
         NavalCommand_EquipIcon, NavalCommand_WarEffortClick, NavalCommand_WarEffort, NavalCommand_Sort)

namespace {

constexpr int kScorePerStep = 100; // of the ranked ladder's gauge

// Dereferences the screen without a test, so a caller must know that it exists.
Manager_NavalCommand &Command() { return *Screen<Manager_NavalCommand>(); }

const FacilityScreen s_Command("NavalCommand", {.start = [] { Command().NavalCommand_Start(); },
                                                .end = [] { return Command().NavalCommand_EndPresentation(); },
                                                .root = [] { return Command().RT_NavalCommand; }});
// Redraws the list alone, without choosing a tab or touching the top bar.
const ItemChange s_Commanders(Changed::Commanders, "NavalCommand", [] { Command().NavalCommand_CommanderListRefresh(); });
// Records can be set right while this screen does not exist, hence the test before Command() is
// used.
const TrueRecordsView s_TrueRecords([] {
	if(Screen<Manager_NavalCommand>())
		Command().ShowAgain();
});

// The account level that opens a tab.
int LevelFor(std::string_view tab) { return tab == "WarEffort" ? 15 : tab == "Commander" ? 20 : 0; }

void ShowIdentity(const Obj &group)
{
	const PlayerRecords &player = Player();
	group->Find<Image>("Image_Frame")->SetSprite(PlayerFramePicture(player.m_PlayerIcon));
	group->Find<Image>("Image_Icon")->SetSprite(PlayerEmblemPicture(player.m_PlayerIcon));
	SetText(group, "Text_Level", "Lv " + Format(player.PlayerData.Level, "n0"));
	SetText(group, "Text_Name", player.m_PlayerName);
	SetFill(group, "Image_ExpFG", player.PlayerData.Experience, StaticFunction::GetAccountRequireExp(player.PlayerData.Level));
	SetText(group, "Text_ID/Text", player.m_PlayfabID);
}

// Carriers come first. Unlike the book's totals, these count the enemy's ships too.
std::string ShareByClass()
{
	std::string line;
	for(const std::string category : {"CV", "BB", "CL", "DD"}) {
		const auto all =
		        std::ranges::count_if(Tables().ShipSpecStatusList, [&](const auto &ship) { return ship->Category == category; });
		// A class without ships in the table shows 0 and is not divided by. With 2 of 3 ships
		// discovered the text ends in (66.67)%, since the format keeps at most two decimals.
		const float percent = all > 0 ? float(DiscoveredShips(category)) / float(all) * 100 : 0;
		line += (line.empty() ? "" : " / ") + LocalizationText("Text_Shiptype_" + category + "_Short") + " (" +
		        Format(percent, "0.##") + ")%";
	}
	return line;
}

void ShowService(const Obj &group)
{
	const Manager_Playfab &back = *Manager_Playfab::Instance();
	// The stored total plus the time since PlayTimeStart, so the figure grows during a session.
	// The hours below are cut, not rounded: 7199 seconds show as 1.
	const int seconds = int(std::nearbyint(World::Get().Clock.RealTime() - back.PlayTimeStart + back.PlayerData.PlayTime));
	SetText(group, "Image_BattleStar/Text_Value", Format(back.BuildingData.NavalCommandData.BattleStar, "n0"));
	SetText(group, "Image_Battle/Text_Value", Format(back.AnalyticsStatus.Get("BattleCount"), "n0"));
	SetText(group, "Image_PlayTime/Text_Value", Format(seconds / 3600, "n0") + " H");

	const Collection &book = back.CollectionData;
	const int found = int(book.ShipCollection.size() + book.PartCollection.size() + book.CrewCollection.size());
	const int all = int(back.ShipSpecStatusList.size() + back.PartStatusList.size() + back.CrewStatusList.size());
	// With nothing found both texts are a dash and the division is not reached. Otherwise 1 of 3
	// gives 333, then 33.3, and is shown as 33%.
	SetText(group, "Image_Collection/Text_Value",
	        found ? Format(std::nearbyint(float(found) / float(all) * 1000) * 0.1f, "n0") + "%" : "-");
	SetText(group, "Image_Collection/Text_Count", found ? Format(found, "n0") + "/" + Format(all, "n0") : "-");
	SetText(group, "Text_ShipTypePlay/Text_Value", ShareByClass());
}

void ShowPreseason(const Obj &group, const PvpLog_Season &entry)
{
	SetText(group, "", LocalizationText("UI_Menu_PvP_Preseason"));
	SetText(group, "Text_Value", Format(entry.RankScore, "n0"));
	// Text and bar show only the way through the current step: a score of 1250 reads as 50 of 100
	// with the bar half full, while the value above keeps the whole 1250.
	SetText(group, "Text_Exp", OutOf(entry.RankScore % kScorePerStep, kScorePerStep));
	SetFill(group, "Image_ExpFG", entry.RankScore % kScorePerStep, kScorePerStep);
}

void ShowSeason(const Obj &group, const PvpLog_Season &entry)
{
	const BattlePvp &ladder = Tables().BattlePvp;
	// A better rank has a smaller row number, so a player in row 5 is shown the score that row 4
	// asks for.
	const int nextRank = ladder.GetRankNum_ScoreRanking(entry.RankScore, entry.Ranking) - 1; // rows run from the top
	SetText(group, "", LocalizationText("UI_Menu_HQ_01_02_CurrentSeason", entry.Season));
	SetText(group, "Text_Value", ladder.GetRankTierName(entry));
	group->Find<Image>("Image_Icon")->SetSprite(ladder.GetRankIcon(entry));
	// Before the season's first battle there is no target to read, and the text is blank.
	SetText(group, "Text_Exp", entry.BattleCount < 1 ? "" : OutOf(entry.RankScore, ladder.GetRankRow(nextRank).Score));
	SetFill(group, "Image_ExpFG", entry.RankScore % kScorePerStep, kScorePerStep);
}

void ShowRanked(const Obj &group)
{
	const BattlePvp &ladder = Tables().BattlePvp;
	const PvpLog &log = Player().PvpLogData;
	// The log can hold null entries, so each is tested before its season is compared with the
	// ladder's.
	const auto entry =
	        std::ranges::find_if(log.SeasonLog, [&](const auto &season) { return season && season->Season == ladder.Season; });
	// A matching entry counts only once PvpInfoInit is set. This flag also guards every use of the
	// iterator below, which may be the list's end.
	const bool hasEntry = Player().PvpInfoInit && entry != log.SeasonLog.end();
	const bool isPreseason = ladder.SeasonTypeCheck() == BattlePvp_SeasonType::Preseason;
	// Exactly one of the three groups is shown: none to report, preseason or season.
	Show(group, "Text_Empty", !hasEntry);
	Show(group, "Text_Preseason", hasEntry && isPreseason);
	Show(group, "Text_Season", hasEntry && !isPreseason);
	if(hasEntry && isPreseason)
		ShowPreseason(group->Find("Text_Preseason"), **entry);
	else if(hasEntry)
		ShowSeason(group->Find("Text_Season"), **entry);
	if(isPreseason)
		SetText(group, "Group_Status/Text_Date", ladder.GetSeason() + " : " + ladder.GetSchedule());
	// These four come from the log as a whole and are written even when this season has no entry.
	SetText(group, "Group_Status/Image_Ranking/Text_Value", log.GetSeasonRank());
	SetText(group, "Group_Status/Image_BestPoint/Text_Value", log.GetPreseasonScore());
	SetText(group, "Group_Status/Image_Battle/Text_Value", log.GetBattleCount());
	SetText(group, "Group_Status/Image_WinRate/Text_Value", log.GetWinRate());
}

} // namespace

void Manager_NavalCommand::NavalCommand_Start()
{
	OpenFacility("NavalCommand", RT_NavalCommand);
	// The lock is only a look. NavalCommand_TypeClick tests the level again at the press.
	for(const char *tab : {"WarEffort", "Commander"})
		DrawTab(RT_NavalCommand->Find("Group_Type")->Find(tab),
		        Player().PlayerData.Level >= LevelFor(tab) ? TabLook::Unselected : TabLook::Locked);
	// Pressed in code so that choosing and drawing take the same path as a player's press. With no
	// page chosen yet, the refresh goes on to press Profile.
	NavalCommand_TypeClick(RT_NavalCommand->Find("Group_Type/UserInfo"));
	StartRoutine(FadeInFacility(RT_NavalCommand));
	FirstVisit::Tutorial("Tutorial_101");
}

Routine Manager_NavalCommand::NavalCommand_EndPresentation()
{
	// Handed to the fade instead of being run here, so that the fade-out decides when the tabs are
	// dropped and the perk tree is scrolled back.
	auto reset = [this] {
		DropTab(RT_NavalCommand, NavalCommand_Type_Select);
		DropTab(RT_NavalCommand->Find("Group_UserInfo"), NavalCommand_UserInfoType_Select);
		RT_NavalCommand->Find("Group_WarEffort/Scroll View/Content")->Layout()->SetAnchoredPosition({0, 0});
	};
	return FadeOutFacility(RT_NavalCommand, {this, reset});
}

// A second press on the chosen tab draws it again.
void Manager_NavalCommand::NavalCommand_TypeClick(Obj Target)
{
	// LevelFor gives 0 for a name it does not list, so UserInfo is open from the start. At level
	// 14 a press on WarEffort names level 15 and leaves the chosen tab as it was.
	if(const int level = LevelFor(Target->GetName()); Player().PlayerData.Level < level) {
		PlaySound();
		return Toast("UI_Menu_Unlock_AccountLevel", Format(level));
	}
	// Must come before the refresh, which reads the name of the stored tab.
	SwitchTab(RT_NavalCommand, NavalCommand_Type_Select, Target);
	NavalCommand_Refresh();
}

void Manager_NavalCommand::NavalCommand_Refresh()
{
	// Needs a chosen tab, as the pointer is not tested here. Names other than the two below lead
	// to the user's pages.
	const std::string &tab = NavalCommand_Type_Select->GetName();
	if(tab == "WarEffort") {
		Lobby().ResourceSetting("Diamond_Book");
		NavalCommand_WarEffortListRefresh();
		// Each refresh of this tab chooses the first policy perk again, so that the info panel has
		// a perk to describe. An earlier choice is not kept.
		NavalCommand_WarEffortClick(RT_NavalCommand->Find("Group_WarEffort/Scroll View/Content/Policy/00"));
		FirstVisit::Tutorial("Tutorial_102");
	} else if(tab == "Commander") {
		Lobby().ResourceSetting("Diamond_Gold_Book");
		NavalCommand_CommanderListRefresh();
		FirstVisit::Tutorial("Tutorial_103");
	} else if(NavalCommand_UserInfoType_Select)
		NavalCommand_UserInfoRefresh();
	else
		NavalCommand_UserInfoTypeClick(RT_NavalCommand->Find("Group_UserInfo/Group_Type/Profile"));
}

void Manager_NavalCommand::ShowAgain()
{
	// Without a chosen tab the refresh would have no name to read. It also sets the lobby's top
	// bar, so it must not run while another window is the current one.
	if(NavalCommand_Type_Select && Lobby().CurrentWindow == "Lobby_NavalCommand")
		NavalCommand_Refresh();
}

void Manager_NavalCommand::NavalCommand_UserInfoTypeClick(Obj Target)
{
	SwitchTab(RT_NavalCommand->Find("Group_UserInfo"), NavalCommand_UserInfoType_Select, Target);
	NavalCommand_UserInfoRefresh();
}

void Manager_NavalCommand::NavalCommand_UserInfoRefresh()
{
	const std::string &page = NavalCommand_UserInfoType_Select->GetName();
	// The button's name completes the path: PvP leads to Group_PvP. Renaming a button means
	// renaming its group too.
	const Obj group = RT_NavalCommand->Find("Group_UserInfo/Group_" + page);
	Lobby().ResourceSetting(page == "Icon" ? "Diamond_GoldPaint_SilverPaint" : "");
	if(page == "Icon")
		return NavalCommand_EmblemSetting();
	if(page == "PvP")
		return ShowRanked(group);
	// Any page that is neither Icon nor PvP is drawn as the profile, so its group must hold these
	// two children.
	ShowIdentity(group->Find("Group_BasicInfo"));
	ShowService(group->Find("Group_Status"));
}
