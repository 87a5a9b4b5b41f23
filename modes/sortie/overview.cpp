// The window's first page: the five modes, how each stands, and the way to the two that have a screen of their own.

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/layout_rect.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/window_clock.h"
#include "modes/sortie/battle_entry.h"
#include "modes/sortie/manager_battle.h"
#include "modes/sortie/sortie_mode.h"
#include "story/first_visit.h"

namespace {

// The stage whose victory opens each mode.
constexpr CampaignStage kOpensDaily[] = {{0, 5}, {0, 8}, {1, 3}};
// Both positions count from 0, so {0, 7} is the eighth stage of the first chapter. Ranked opens
// with the same stage as the first daily mission, {0, 5}.
constexpr CampaignStage kOpensBermuda{0, 7}, kOpensRanked{0, 5};
constexpr const char *kWhatOpens = "UI_Menu_Unlock_FrontLineCleared";

constexpr int kAllStars = 150;
constexpr int kBattlesATurn = 3; // once round the chart of the foggy sea
constexpr double kDay = 86400;

// False, and the player is told, while the stage is not won.
bool MayEnter(CampaignStage opening)
{
	// The message goes out here, so a caller only has to return when the answer is false.
	if(!opening.IsCleared())
		Toast(kWhatOpens, opening.Name());
	return opening.IsCleared();
}

// The cover only shows that a mode is closed. The click handlers ask MayEnter again, so both must
// be given the same stage.
void ShowCover(const Obj &mode, CampaignStage opening)
{
	Show(mode, "Image_Cover", !opening.IsCleared());
	SetText(mode, "Image_Cover/Text_Title", LocalizationText(kWhatOpens, opening.Name()));
}

void ShowCampaign(const Obj &mode)
{
	const CampaignStage stage = LastOpenStage();
	// A stage without a row in the campaign's table gives no front, and the description then falls
	// back to a dash.
	const Ref<O_BattleFront> &front = FindIndex(Tables().BattleFrontList, stage.Index());
	SetText(mode, "Image_BattleStar/Text_Value", OutOf(Player().BuildingData.NavalCommandData.BattleStar, kAllStars));
	SetText(mode, "Text_Stage", "[" + stage.Name() + "]");
	SetText(mode, "Text_Description", front ? LocalizationText(front->Description) : "-");
}

void ShowDailyMissions(const Obj &mode)
{
	// The stored count is held between 0 and the daily limit for display only; a count of -1 would
	// read as 0, and the player's data stays as it is.
	const int tickets = std::clamp(Player().PlayerData.DailyMissionCount, 0, kDailyTickets);
	SetText(mode, "Text_Ticket", "(" + Format(tickets) + "/" + Format(kDailyTickets) + ")");
	// Rows, missions and openings are matched by position. A fourth opening would also need a
	// fourth row in the window and a fourth entry in the table of missions.
	for(size_t i = 0; i < std::size(kOpensDaily); i++) {
		const Obj row = mode->Find("Scroll View/Content/" + Numbered(int(i)));
		const O_BattleDaily &mission = *Tables().BattleDailyList.at(i);
		SetText(row, "Text_Title", LocalizationText(mission.Name));
		SetText(row, "Text_Description", LocalizationText(mission.Description));
		ShowCover(row, kOpensDaily[i]);
	}
}

void ShowBermuda(const Obj &mode)
{
	const Handle<Text> turns = mode->Find<Text>("Text_Turn");
	// The record is kept in battles and shown in whole rounds: 7 battles make 7 / 3 = 2, and the
	// started third round is dropped.
	turns->SetText(Format(Player().BattleData.BermudaBestTurn / kBattlesATurn, "n0"));
	// The label stands 10 units behind the number, so it can be placed only after the number's
	// text, and with it its width, is known.
	turns->Find("Text")->Layout()->SetAnchoredPosition({turns->GetPreferredWidth() + 10, -14});
	ShowCover(mode, kOpensBermuda);
}

void ShowRank(const Obj &mode, const PvpLog_Season &entry)
{
	const BattlePvp &ranked = Tables().BattlePvp;
	const bool hasFought = entry.BattleCount > 0;
	// Ranks are numbered downwards, so the row before the present one holds the score that leads
	// to the next better rank.
	const int nextScore = ranked.GetRankRow(ranked.GetRankNum_ScoreRanking(entry.RankScore, entry.Ranking) - 1).Score;
	SetText(mode, "Text_WinRate/Text_Value", entry.GetWinRate());
	SetText(mode, "Text_WinRate/Text_WinLose", hasFought ? OutOf(entry.WinCount, entry.BattleCount) : "");
	mode->Find<Image>("Image_Rank")->SetSprite(ranked.GetRankIcon(entry));
	SetText(mode, "Image_Rank/Text_Rank", ranked.GetRankTierName(entry));
	// The bar fills with the score's last two digits: 1250 gives 50 of 100, half a bar. The text
	// beside it sets the whole score against the next rank's.
	SetFill(mode, "Image_Rank/Image_FG", entry.RankScore % 100, 100);
	SetText(mode, "Image_Rank/Text_Point", hasFought ? OutOf(entry.RankScore, nextScore) : "");
}

void ShowRanked(const Obj &mode)
{
	const BattlePvp &ranked = Tables().BattlePvp;
	const Ref<PvpLog_Season> logged = Player().PvpLogData.FindSeason(ranked.Season);
	// Worked on as a copy, so that a player with no log for this season gets an empty entry. Its
	// battle count of 0 is what leaves the win and point texts blank in ShowRank.
	const PvpLog_Season entry = logged ? *logged : PvpLog_Season();
	SetText(mode, "Text_Title", LocalizationText("UI_Menu_Departure_PVP", ranked.Season));
	Show(mode, "Text_Pts", ranked.IsPreseason());
	for(const char *part : {"Image_Rank", "Text_WinRate", "Text_Reward", "Reward_00", "Reward_01"})
		Show(mode, part, !ranked.IsPreseason());
	if(ranked.IsPreseason())
		SetText(mode, "Text_Pts", LocalizationText("UI_Menu_PvP_Season_Point", Format(entry.RankScore, "n0")));
	else
		ShowRank(mode, entry);
	Show(mode, "Image_Pause", ranked.Pause);
	// Emptied here because ShowSortieTimes writes it only while the season is not paused;
	// otherwise an old time would stay beside the pause picture.
	SetText(mode, "Text_ResetTime", "");
	ShowCover(mode, kOpensRanked);
}

std::string SeasonTime(double left)
{
	if(left <= 0)
		return LocalizationText("UI_Menu_PvP_SeasonEnd");
	// Whole days are cut, not rounded: 164160 seconds are 1.9 days and read as 1. Below 86400
	// seconds the clock takes over, so 0 days is never shown.
	return left < kDay ? CounterClock(left) : LocalizationText("UI_Menu_HQ_01_02_RankingDaysLeft", int(left / kDay));
}

// When the daily missions begin anew, and when the ranked season ends.
void ShowSortieTimes()
{
	// The clock is handed over at program start, independently of the window, so there may be no
	// window to write to.
	if(!Manager_Battle::Instance())
		return;
	const Obj modes = Manager_Battle::Instance()->Find("Group_Main");
	const Manager_Playfab &player = *Manager_Playfab::Instance();
	DateTime now = World::Get().Clock.UtcNow(), nextDay = player.LimitData.DailyLimit.LastCheckTime.AddDays(1);
	modes->Find<Text>("Group_Daily/Text_Time")->SetText(CounterClock(nextDay.SecondsSince(now)));
	if(!player.BattlePvp.Pause)
		modes->Find<Text>("Group_PvP/Text_ResetTime")->SetText(SeasonTime(player.BattlePvp.End.SecondsSince(now)));
}

const WindowClock sortieTimes("Battle", &ShowSortieTimes);

} // namespace

void Manager_Battle::Battle_MainSetting()
{
	const Obj modes = Find("Group_Main");
	ShowCampaign(modes->Find("Group_Stage"));
	ShowDailyMissions(modes->Find("Group_Daily"));
	ShowBermuda(modes->Find("Group_Bermuda"));
	ShowRanked(modes->Find("Group_PvP"));
	// After a battle the campaign's stages have opened before the window has.
	if(!IsWindowOpen("Frontline"))
		Manager_UI::Instance()->StartRoutine(Manager_UI::Instance()->UIObjStartPresentation(modes));
}

void Manager_Battle::Battle_PVEClick()
{
	PlaySound();
	if(StaticFunction::AllFleetEmptyCheck())
		return;
	// A fortress mode with an empty call is not entered, and the click then ends with its sound
	// and no message.
	if(const SortieMode &fortress = SortieMode::Named("PVE"); !fortress.Call.isEmpty())
		EnterMode(fortress);
}

void Manager_Battle::Battle_PVPClick()
{
	PlaySound();
	// The order decides what the player learns: a paused season ends the click before any message,
	// and the fleets are looked at only once the stage is won.
	if(Tables().BattlePvp.Pause || !MayEnter(kOpensRanked) || StaticFunction::AllFleetEmptyCheck())
		return;
	FirstVisit::Tutorial("Tutorial_117");
	EnterMode(SortieMode::Named("PVP"));
}

void Manager_Battle::Battle_DailyMissionClick(int Num)
{
	// This comes before the check, so that a refused click also leaves the window visible and open
	// to touches.
	ShowBackdrop();
	PlaySound();
	// The cast turns a negative number into a huge one, so the table is read for 0 to 2 only.
	// Other numbers have no opening stage and go on to the entry screen unchecked.
	if(size_t(Num) < std::size(kOpensDaily) && !MayEnter(kOpensDaily[Num]))
		return;
	// Set only after the check; a refused click leaves the earlier type standing.
	CurrentBattleType = "DailyMission";
	Screen<BattleEntry>()->Battle_DailyMissionClick(Num);
}

void Manager_Battle::Battle_BermudaClick()
{
	ShowBackdrop();
	PlaySound();
	if(!MayEnter(kOpensBermuda))
		return;
	PrepareBermuda();
	FirstVisit::Tutorial("Tutorial_118");
}
