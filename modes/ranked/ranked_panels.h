#pragma once
// The panels and popups of the ranked screen. They are plain parts of it, and draw from the records in force.

#include "core/game.h"

struct PvpLeaderboardStatus;

// Anything on the screen that fades in and out. It counts as open while it takes input, and begins closed.
class FadeGroup {
public:
	void Init(Obj root);
	bool IsOpen() const;
	void Open() { Fade(true); }
	void Close() { Fade(false); }
	void Toggle() { Fade(!IsOpen()); }
	void SetOpen(bool isOpen); // without the fade

	Obj m_Root;

private:
	void Fade(bool isOpen);
};

// The season, its rules and its rewards.
class InfoUI : public FadeGroup {
public:
	void Refresh() const;
};

// Before the placement battles where they may lead, after them where they have led.
class PlacementUI : public FadeGroup {
public:
	void Refresh() const;
	void PayReward() const;
};

// One page of the leaderboards.
class Popup_LeaderBoardUI : public FadeGroup {
public:
	void Refresh(const PvpLeaderboardStatus &leaderboard) const;
};

// Where a season is played: the rank, five opponents and the win streak. Its popups lie beside it, so that the
// season's end can open them too.
class MainUI : public FadeGroup, OwnsItsRoutines {
public:
	void Init(Obj root);
	void Refresh();
	void Tick(); // the countdown to the next battle

	void Opponent_SelectSlotButton(const Obj &button);
	void Select_WinStreakRewardButton(const Obj &button);
	void Select_WinStreak_Popup_Select(const Obj &button) const;
	Routine Schedule_Switch(std::string type); // "Refill", "Refill_Yes", "Refind", "Refind_Yes"
	Routine Rank_Switch(std::string type);     // "SeasonReward", "Leaderboard", "Top50", "HOF"
	void ClosePopups();                        // those that are of no use once the season has ended
	void CloseTables();                        // the others: the ladder's rewards and the leaderboards

private:
	void ShowRefill();
	void ShowBoard(bool isTop50);

	FadeGroup m_BattleCountRefill_Popup, m_OpponentRefind_Popup, m_WinStreakReward_Popup;
	FadeGroup m_SeasonReward_Popup, m_PreseasonReward_Popup, m_Leaderboard_Popup;
	Popup_LeaderBoardUI m_Leaderboard_Popup_Top50, m_Leaderboard_Popup_HOF;
	Obj m_Schedule_TimeCurrent;
	double m_NextTick = 0;
};

// How the season went, and its reward.
class EndUI : public FadeGroup {
public:
	void Refresh() const;
	void Claim() const;
};

// Shows the rewards that are pending, and credits them in the same step.
class Popup_RewardUI : public FadeGroup {
public:
	void RefreshReward_Check();
	void Close();
};

// --- What several of them show

void ShowGoods(const Obj &slot, const std::string &material, std::string count); // in "Icon" and "Count"
// The ladder's rewards, a column a rank, in a view that scrolls across.
void ShowSeasonRewards(const Obj &scroll);
std::string PointsText(int score);
std::string FleetText(); // which one is registered
