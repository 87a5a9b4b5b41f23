#pragma once
// How the battle stands: the clock, each side's ships and strength, the objective, and a banner
// for each sinking. Sinkings that come faster than they can be read wait their turn.

#include "battle/hud/hud_panel.h"
#include "engine/ui/text.h"

class LegionUnitGroupInfo;
class UnitControl;
class UnitControl_Ship;
struct ResultInfo;

class IngameProgressUI : public HudPanel {
public:
	struct BattleResultColor {
		Color Background, Inner;
	};
	BattleResultColor m_BattleResultColor_Ally, m_BattleResultColor_Enemy;

	void Init();

private:
	// One side's main group: a mark for each ship, and the hit points of all.
	class StatusBar {
	public:
		// The marks run that way from the clock: -1 or 1.
		void Init(const Obj &root, const std::string &side, const LegionUnitGroupInfo *group, float direction);
		void Refresh();

	private:
		struct Mark {
			Handle<UnitControl_Ship> Ship;
			Handle<Image> Icon;
		};

		const LegionUnitGroupInfo *m_Group = nullptr; // none: no bar
		std::vector<Mark> m_Check;
		Handle<Image> m_HP;
	};

	void Refresh() override;
	void ShowProgress();
	void ShowClock();
	void Announce(const ResultInfo &sinking);
	void ShowShooter(const UnitControl *shooter);
	const BattleResultColor &ColorsOf(const UnitControl &unit) const;

	Handle<Text> m_Time, m_Objective;
	int m_Second = -1; // on the clock
	StatusBar m_AllyProgress, m_EnemyProgress;
	Obj m_BattleResult;
	float m_NextBanner = 0; // game time
};
