// Seasons, ranks and cards as the player reads them: their texts and pictures.

#include "core/kit/manager_bundle_data.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/frame/player_picture.h"

namespace {

// Ranks count from 1, Bronze, to 7, Challenger_Plus, and the last two share icon 6.
constexpr int kTopRank = 7, kTopIcon = 6, kTiers = 5;
constexpr const char *kRankNames[kTopRank] = {"Bronze", "Silver", "Gold", "Platinum", "Master", "Challenger", "Challenger_Plus"};
constexpr const char *kTierNumbers[kTiers] = {"I", "II", "III", "IV", "V"};
constexpr const char *kDate = "yyyy-MM-dd";

Sprite GetImage(const char *bundle, const std::string &name) { return Manager_BundleData::Instance()->GetImage(bundle, name); }

std::string Replaced(std::string text, std::string_view mark, const std::string &value)
{
	// Replaces the first mark alone; a text without it comes back unchanged, so a translation has
	// to keep the placeholder letter by letter for the date to appear.
	if(const size_t place = text.find(mark); place != std::string::npos)
		text.replace(place, mark.size(), value);
	return text;
}

// The row on which a logged season stands; null without a battle.
const BattlePvp_RankUp *RowOf(const BattlePvp &table, const PvpLog_Season &entry)
{
	// A negative row means that none fits, and is tested before it is used as an index. An entry
	// without battles gives null even if its score would fit a row.
	const int row = table.GetRankNum_ScoreRanking(entry.RankScore, entry.Ranking);
	return entry.BattleCount > 0 && row >= 0 ? &table.GetRankRow(row) : nullptr;
}

// What is found may be null, so the callers test it.
const Ref<MaterialStatus> &RankRewardOf(const PvpOpponentStatus &card)
{
	return FindIndex(Tables().MaterialStatusList, card.GetRankRow().RankUpRewardIndex);
}

std::string CountOrDash(int count) { return count < 1 ? "-" : Format(count, "n0"); }

// Takes a percentage, not a fraction: 62.5 becomes "62.5%", and zero or less a dash.
std::string RateOrDash(float percent) { return percent <= 0 ? "-" : Format(percent, "0.##") + "%"; }

} // namespace

// --- Seasons and ranks

std::string BattlePvp::GetSeason() const
{
	return IsPreseason() ? LocalizationText("UI_Menu_PvP_Preseason") : LocalizationText("UI_Menu_HQ_01_02_CurrentSeason", Season);
}

std::string BattlePvp::GetSchedule() const
{
	if(IsPreseason())
		return Replaced(LocalizationText("UI_Menu_PvP_Preseason_Schedule"), "YYYY.MM.DD", Start.Format(kDate));
	// Whole days, the rest cut off: 36 hours before the end this gives 1, and on the last day 0.
	const int days = int(End.SecondsSince(World::Get().Clock.UtcNow()) / (24 * 3600));
	return Replaced(LocalizationText("UI_Menu_PvP_Season_Schedule_Date", days), "YYYY.MM.DD ~ YYYY.MM.DD",
	                Start.Format(kDate) + " ~ " + End.Format(kDate));
}

std::string BattlePvp::GetRule() const
{
	return LocalizationText(IsPreseason() ? "UI_Menu_PvP_Preseason_Rule_Description" : "UI_Menu_PvP_Season_Rule_Description");
}

Sprite BattlePvp::GetRankIcon(int season, int rankMain) const
{
	// Icon 0 stands for a preseason, whatever the rank. In a season rank 4 gives 4, and so
	// "Icon_PvP_Grade_04", while 6, 7 and anything out of range give 6.
	const int icon = season < 1 ? 0 : rankMain >= 1 && rankMain < kTopIcon ? rankMain : kTopIcon;
	return GetImage("ui_pvp", "Icon_PvP_Grade_" + Format(icon, "00"));
}

Sprite BattlePvp::GetRankIcon(const PvpLog_Season &entry) const
{
	// Without a row the season is passed as 0, which gives the preseason's icon.
	const BattlePvp_RankUp *row = RowOf(*this, entry);
	return row ? GetRankIcon(entry.Season, row->RankMain) : GetRankIcon(0, 0);
}

std::string BattlePvp::GetRankMain(int season, int rankMain) const
{
	if(season < 1)
		return LocalizationText("UI_Menu_PvP_Preseason");
	// Rank 3 reads kRankNames[2], "Gold". A rank outside 1 to 6 is taken as the top one, which
	// also keeps the index within the array.
	return LocalizationText(std::string("PvP_Ranking_") +
	                        kRankNames[(rankMain >= 1 && rankMain < kTopRank ? rankMain : kTopRank) - 1]);
}

// The tiers of the top rank are places on the leaderboard.
std::string BattlePvp::GetRankSub(int season, int rankMain, int rankSub) const
{
	// Keeps the index into kTierNumbers between 0 and 4; a caller gets an empty text for anything
	// else.
	if(season < 1 || rankSub < 1 || rankSub > kTiers)
		return "";
	return LocalizationText(rankMain == kTopRank ? "UI_Menu_PvP_Season_Ranking_" + Format(rankSub, "00")
	                                             : std::string("Text_Number_") + kTierNumbers[rankSub - 1]);
}

std::string BattlePvp::GetRankTierName(int season, int rankMain, int rankSub) const
{
	return GetRankMain(season, rankMain) + " " + GetRankSub(season, 1, rankSub);
}

std::string BattlePvp::GetRankTierName(const PvpLog_Season &entry) const
{
	const BattlePvp_RankUp *row = RowOf(*this, entry);
	return row ? GetRankTierName(entry.Season, row->RankMain, row->RankSub) : "-";
}

// --- Cards

Sprite PvpOpponentStatus::GetPlayerIcon() const { return PlayerEmblemPicture(PlayerIcon); }

Sprite PvpOpponentStatus::GetPlayerFrame() const { return PlayerFramePicture(PlayerIcon); }

Sprite PvpOpponentStatus::GetRankRewardIcon() const
{
	const auto &material = RankRewardOf(*this);
	return material ? GetImage("ui_material", material->ImageResource) : nullptr;
}

std::string PvpOpponentStatus::GetRankRewardName() const
{
	const auto &material = RankRewardOf(*this);
	return material ? LocalizationText(material->Name) : "";
}

std::string PvpOpponentStatus::GetRankScore_CurrentMax() const
{
	return Format(RankScore) + " / " + Format(Tables().BattlePvp.GetRankRow(RankMaxNum).Score);
}

std::string PvpOpponentStatus::GetWinRate_Rate_WinBattleCount() const
{
	// GetWinRate is a fraction here, so 3 wins in 4 battles read "75% (3 / 4)".
	return Format(GetWinRate() * 100, "n0") + "% (" + Format(WinCount) + " / " + Format(BattleCount) + ")";
}

// --- The log

std::string PvpLog_Season::GetWinRate() const
{
	// Testing the wins first avoids dividing by zero battles, and a season without a win shows a
	// dash, not "0%". 5 of 8 gives "62.5%".
	return RateOrDash(WinCount < 1 ? 0 : float(WinCount) / float(BattleCount) * 100);
}

std::string PvpLog::GetSeasonRank() const
{
	// Filtered before the lookup, since neither kNoRank nor a negative number is a row.
	if(SeasonRankNum == kNoRank || SeasonRankNum < 0)
		return "-";
	const BattlePvp_RankUp &row = Tables().BattlePvp.GetRankRow(SeasonRankNum);
	return Tables().BattlePvp.GetRankTierName(1, row.RankMain, row.RankSub); // a season's name also during a preseason
}

std::string PvpLog::GetPreseasonScore() const { return CountOrDash(PreseasonScore); }

std::string PvpLog::GetWinRate() const { return RateOrDash(WinRate); }

std::string PvpLog::GetBattleCount() const { return CountOrDash(BattleCount); }
