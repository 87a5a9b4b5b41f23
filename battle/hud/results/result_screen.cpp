/*
 * Fills and shows the result panels of exercises, escorts and ranked battles from the battle's
 * record and the player's data. SetData is the way in: it runs the panel's own Fill and then shows
 * the root group, or merely hides it. The ranked panel stores the verdict's colour, compares the
 * player's card from before the battle with the present one, and goes on to a preseason, placement
 * or season view. The latter two share the rank badges and the progress bar.
 */
#include "battle/hud/results/result_screen.h"

#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"

namespace {

constexpr size_t kEscortRewards = 3;
constexpr int kPointsATier = 100;

// Whatever is not Success counts as a defeat; there is no third verdict.
bool IsWon() { return CurrentBattle().ResultType == ObjectiveResultType::Success; }

// What the tables don't know has no icon.
void ShowReward(const Obj &slot, const std::string &type, int value)
{
	// These two types take their icon by name, such as Icon_EXP_Crew, without a look into the
	// material table.
	if(type == "EXP_Warship" || type == "EXP_Crew")
		SetPicture(slot, "Icon", "ui_general", "Icon_" + type);
	else if(const Ref<MaterialStatus> &material = FindIndex(Tables().MaterialStatusList, type))
		SetPicture(slot, "Icon", "ui_material", material->ImageResource);
	else
		Show(slot, "Icon", false);
	SetText(slot, "Value", Format(value, "n0"));
}

// The choice of text carries the sign, so the number itself is positive: -12 gives the loss text
// with 12. A change of 0 reads as points earned.
std::string PointsGained(int points)
{
	return LocalizationText(points < 0 ? "UI_Menu_PvP_Season_Battle_PointLoss" : "UI_Menu_PvP_Season_Battle_PointEarned",
	                        std::abs(points));
}

std::string PointsHeld(const std::string &score) { return LocalizationText("UI_Menu_PvP_Season_Battle_CurrentPoints", score); }

} // namespace

void ResultScreen::SetData(bool view)
{
	// Filling comes first, so the panel never appears with old figures. Hiding leaves the contents
	// as they were.
	if(view)
		Fill();
	ShowGroup("", view);
}

Color ResultScreen::ShowVerdict() const
{
	Show(m_Root, "Victory", IsWon());
	Show(m_Root, "Defeat", !IsWon());
	return m_Root->Find<Text>(IsWon() ? "Victory" : "Defeat")->GetColor();
}

void ResultScreen::ShowGroup(std::string_view path, bool shown) const { SetShown(*m_Root->Find<CanvasGroup>(path), shown); }

void Result_DailyUI::Fill()
{
	const BattleInfo_Ingame &battle = CurrentBattle();
	SetText(m_Root, "Category", LocalizationText(battle.BattleDaily->Name));
	ShowReward(m_Root->Find("Basic"), battle.Reward_BasicIndex, battle.Reward_Basic);
	SetText(m_Root, "Basic/Result", battle.Reward_BasicInfo);
	ShowReward(m_Root->Find("Bonus"), battle.Reward_BonusIndex, battle.Reward_Bonus);
	SetText(m_Root, "Bonus/Result", battle.Reward_BonusInfo);
}

void Result_EscortUI::Fill()
{
	const BattleInfo_Ingame &battle = CurrentBattle();
	ShowVerdict();
	SetText(m_Root, "Result",
	        LocalizationText(IsWon() ? "UI_Menu_Port_04_Convoys_SelectSquadron_Battle_Notice"
	                                 : "UI_Menu_Port_04_Convoys_SelectSquadron_Battle_Notice_Defeat"));
	// All or nothing: unless there are exactly three reward types, all three slots are hidden. The
	// counts must be as many as the types, or at() throws.
	const bool isPaid = battle.BattleEscort_RewardType.size() == kEscortRewards;
	for(size_t i = 0; i < kEscortRewards; i++) {
		const Obj slot = m_Root->Find("Slot" + Numbered(int(i) + 1));
		slot->SetActive(isPaid);
		if(isPaid)
			ShowReward(slot, battle.BattleEscort_RewardType[i], battle.BattleEscort_RewardCount.at(i));
	}
}

// --- Ranked battles

// A place on the ladder: a player's, or a row's.
struct Result_PvpUI::Standing {
	// A tier is the same only if both numbers are. Score is kept as text because the two sources
	// below format it differently.
	int RankMain, RankSub;
	std::string Score;

	// Neither constructor is explicit, so a player's card or a table row can be handed directly to
	// ShowSeason and ShowRanks.
	Standing(const PvpOpponentStatus &card) : RankMain(card.RankMain), RankSub(card.RankSub), Score(Format(card.RankScore, "n0"))
	{}
	Standing(const BattlePvp_RankUp &row) : RankMain(row.RankMain), RankSub(row.RankSub), Score(Format(row.Score)) {}
};

void Result_PvpUI::Fill()
{
	// Must come first, because the views below tint their points with m_Verdict.
	m_Verdict = ShowVerdict();
	// The difference is right only once the battle's outcome has reached Player(): 1500 before and
	// 1530 now make 30 points.
	const PvpOpponentStatus &before = Manager_UI_Loading::Instance()->PvpInfo_Ingame->Player, &now = Player().PvpInfoData.Player;
	const int points = now.RankScore - before.RankScore;
	// No rank is at stake before the season, nor in a trial of the level editor.
	const bool isRanked = !Tables().BattlePvp.IsPreseason() && !LevelEditor::Present();
	ShowGroup("Preseason", !isRanked);
	ShowGroup("Season", isRanked);
	// The card from before the battle decides between season and placement, so the battle that
	// completes the placement is still shown as part of it.
	if(!isRanked)
		ShowPreseason(points, now);
	else if(before.PlacementComplete)
		ShowSeason(before, now, points);
	else
		ShowPlacement(now);
}

void Result_PvpUI::ShowPreseason(int points, const PvpOpponentStatus &now) const
{
	SetText(m_Root, "Preseason/RankScoreDelta", PointsGained(points), m_Verdict);
	SetText(m_Root, "Preseason/RankScore", PointsHeld(Format(now.RankScore)), m_Verdict);
}

// Each win of the placement climbs one row of the ladder, whose top is row 0.
void Result_PvpUI::ShowPlacement(const PvpOpponentStatus &now) const
{
	const BattlePvp &table = Tables().BattlePvp;
	if(!IsWon()) {
		ShowRanks(nullptr, table.GetRankRow(now.RankMaxNum));
		return ShowProgress(0, now, Format(now.RankScore, "n0"));
	}
	// With RankMaxNum 10, the third win climbs from row 8 to row 7.
	const int row = now.RankMaxNum - now.WinCount;
	const Standing previous = table.GetRankRow(row + 1), reached = table.GetRankRow(row);
	ShowRanks(&previous, reached);
	// A row counts as one whole tier, so a win reads as 100 points here, whatever the difference
	// of the scores.
	ShowProgress(kPointsATier, now, reached.Score);
}

void Result_PvpUI::ShowSeason(const Standing &before, const PvpOpponentStatus &now, int points) const
{
	// A change of either number, up or down, puts both ranks side by side. The Standing behind
	// before is a temporary made from the card; it lives until this call returns, so its address
	// may be passed on but not stored.
	const bool staysInTier = before.RankMain == now.RankMain && before.RankSub == now.RankSub;
	ShowRanks(staysInTier ? nullptr : &before, now);
	ShowProgress(points, now, Format(now.RankScore, "n0"));
}

void Result_PvpUI::ShowRanks(const Standing *previous, const Standing &current) const
{
	auto show = [](const Obj &badge, const Standing &standing) {
		const BattlePvp &table = Tables().BattlePvp;
		badge->Find<Image>("Icon")->SetSprite(table.GetRankIcon(standing.RankMain));
		SetText(badge, "Rank", table.GetRankTierName(standing.RankMain, standing.RankSub));
		SetText(badge, "Point", PointsHeld(standing.Score));
	};
	// Exactly one of the two groups is visible, and the current badge chosen below has to lie in
	// that one.
	ShowGroup("Season/RankUp", previous != nullptr);
	ShowGroup("Season/Rank", previous == nullptr);
	if(previous)
		show(m_Root->Find("Season/RankUp/PreviousRank"), *previous);
	const Obj badge = m_Root->Find(previous ? "Season/RankUp/CurrentRank" : "Season/Rank/CurrentRank");
	show(badge, current);
	SetColor(badge, "Point", m_Verdict);
}

void Result_PvpUI::ShowProgress(int points, const PvpOpponentStatus &now, const std::string &score) const
{
	const Obj season = m_Root->Find("Season");
	SetText(season, "RankScoreDelta", PointsGained(points), m_Verdict);
	// Clamped so that the bar stays within its frame and the number between 0 and 100.
	const float fill = Clamp01(now.GetRankScoreProgressRate());
	SetFill(season, "Progress/ValueBar", fill);
	// The margin keeps 53 points of 100, which a float holds as 0.5299, from reading 52.
	SetText(season, "Progress/Value", OutOf(FloorToInt(fill * kPointsATier + 0.001f), kPointsATier) + " (" + score + ")");
}
