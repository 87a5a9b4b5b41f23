#pragma once
// The ranked screen: a canvas of its own that shows one of four panels, with their popups above it. It settles the
// player's state with the back end whenever it opens, decides which panel is due, and hands each button to the panel
// that owns it. It goes with the lobby; what must outlast a battle lies in the player's state.

#include "core/kit/singleton.h"
#include "modes/ranked/ranked_panels.h"

class Manager_UI_PVP : public Orvendale::Singleton<Manager_UI_PVP> {
public:
	enum class Panel { Init, Info, Placement, Main, End }; // Init: none, the screen is closed

	void OnCreated() override;
	void OnStep() override;

	void Open();
	void Close();
	bool IsOpen() const { return m_Group.IsOpen(); }
	void Redraw();
	// With `needInit` the state is settled first.
	void SwitchInfo(Panel info, bool needInit);
	void StartBattle(int slot);

	// --- Buttons. Once the season has ended, those that would play on lead to its end instead.
	void Info_Join();
	void Placement_BattleStart();
	void Placement_Claim();
	void Main_Schedule_Switch(std::string type);
	void Main_Rank_Switch(std::string type);
	void Main_Opponent_SelectOpponent(Obj button);
	void Main_WinStreak_SelectWinStreakReward(Obj button);
	void Main_WinStreak_Popup_Select(Obj button);
	void Popup_SwitchFleet();
	void Popup_SelectFleetConfirm();
	void End_Rank_Switch(std::string type) { Main_Rank_Switch(std::move(type)); }
	void End_Claim() { m_End.Claim(); }
	void End_Close() { PVP_Backbutton(); }
	void Popup_Reward_Close() { m_Popup_Reward.Close(); }
	void PVP_Backbutton();
	void PVP_HomeButton();

private:
	bool SeasonEnd();
	Routine _SwitchInfo(Panel info, bool needInit);
	void StopSwitch();
	Routine Leave();
	void ClosePanels();
	void OpenPanel(Panel panel);

	FadeGroup m_Group;
	InfoUI m_Info;
	PlacementUI m_Placement;
	MainUI m_Main;
	EndUI m_End;
	Popup_RewardUI m_Popup_Reward;
	Obj m_Popup_SelectFleet;
	Panel SwitchInfo_Last = Panel::Init;
	RoutineHandle m_Switch;
};
