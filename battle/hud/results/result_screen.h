#pragma once
// What the five result screens share: each is a plain object over its part of the result panel,
// and is either hidden or filled from the battle's record and shown. They change nothing.

#include "battle/hud/hud_panel.h"

class ResultScreen {
public:
	virtual ~ResultScreen() = default;

	void Init(Obj root) { m_Root = root; }
	void SetData(bool view);

protected:
	virtual void Fill() = 0;
	// "Victory" or "Defeat"; answers the colour of the one shown.
	Color ShowVerdict() const;
	void ShowGroup(std::string_view path, bool shown) const;

	Obj m_Root;
};

// An exercise: its name and its two rewards, without a verdict.
class Result_DailyUI : public ResultScreen {
	void Fill() override;
};

class Result_EscortUI : public ResultScreen {
	void Fill() override;
};

// A battle of the fortress mode: only the verdict.
class Result_PveUI : public ResultScreen {
	void Fill() override { ShowVerdict(); }
};

struct PvpOpponentStatus;

// A ranked battle: the rank before and after, the points, and how far it is to the next tier.
class Result_PvpUI : public ResultScreen {
	struct Standing;

	void Fill() override;
	void ShowPreseason(int points, const PvpOpponentStatus &now) const;
	void ShowPlacement(const PvpOpponentStatus &now) const;
	void ShowSeason(const Standing &before, const PvpOpponentStatus &now, int points) const;
	void ShowRanks(const Standing *previous, const Standing &current) const; // side by side, or the current one alone
	void ShowProgress(int points, const PvpOpponentStatus &now, const std::string &score) const;

	Color m_Verdict;
};
