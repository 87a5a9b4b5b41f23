#pragma once
// The end of every battle for the player: once it is settled, this panel shows the result screen
// of its mode, and when the player confirms it hands back to whoever started the battle.

#include "battle/hud/hud_panel.h"
#include "battle/hud/results/result_standard_ui.h"

class LegionUnitGroupInfo;

class IngameNormalResultUI : public HudPanel {
public:
	void Init();
	void Open(float delayStack);
	void NormalEnd();
	void PvpNext(); // from the ranked screen to the standard one

	void SwitchInfoType() { m_Standard.SwitchInfoType(); }
	void SwitchDetailInfoType(Obj tab) { m_Standard.SwitchDetailInfoType(tab); }

private:
	void Refresh() override;
	void ShowScreen(float delay);
	void HandBack();

	Result_StandardUI m_Standard;
	Result_DailyUI m_Daily;
	Result_EscortUI m_Escort;
	Result_PvpUI m_Pvp;
	Result_PveUI m_Pve;
	bool viewPvp = false; // a ranked battle's standard screen has its turn
	bool m_Opened = false;
};

// How a battle that was fought for the fortress mode returns to its map. That mode announces itself:
//
//     const FortressHandBack handBack([](LegionUnitGroupInfo *ally, LegionUnitGroupInfo *enemy) { ... });
class FortressHandBack {
public:
	using Call = void (*)(LegionUnitGroupInfo *allyMain, LegionUnitGroupInfo *enemyMain);
	explicit FortressHandBack(Call call);
};
