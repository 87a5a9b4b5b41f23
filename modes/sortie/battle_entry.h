#pragma once
// The lobby's last steps before a battle: the popups of a daily mission, of the foggy sea and of the campaign's rules,
// and the fleet picker with what each mode asks of a fleet. Every refusal is silent: the buttons' looks tell of it
// beforehand.

#include "core/records/battle_modes.h"
#include "modes/sortie/fleet_picker.h"

struct EscortStatus;

class BattleEntry : public Component {
public:
	Ref<O_BattleDaily> o_BattleDaily; // the mission that was shown last

	// --- The fleet picker. Each opens it as the window "SelectFleet", or says that no fleet is free.
	bool PickFrontFleet();
	void PickBermudaFleet();
	void Battle_DailySelectFleet();
	// The confirm reads ChosenFleet, and then closes the picker by the back action, which forgets the choice.
	void PickEscortFleet(Ref<EscortStatus> stage, Listener confirm);
	int ChosenFleet() const; // -1: none
	FleetPicker &Picker() const;

	// --- The campaign
	void Battle_SelectFleetConfirm();
	void Battle_StageRulePopup();

	// --- Daily missions
	void Battle_DailyMissionClick(int Num);
	void Battle_DailyMissionFleetConfirm();

	// --- The foggy sea
	void Battle_BermudaSquadronClick(int Num);
	void Battle_BermudaFleetConfirm();
	void Battle_BermudaFleetRelease(Obj Target);
	void Battle_BermudaFleetChange(Obj Target);
	void Battle_BermudaEnemyLevelDir(std::string Dir);
	void Battle_BermudaPurchase();
	void Battle_BermudaStart();

private:
	bool OpenPicker(FleetPicker::Errand errand);
};
