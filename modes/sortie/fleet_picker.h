#pragma once
// The popup in which a fleet is chosen: ten rows, and beside them all about the chosen one. The lobby has one, for
// every mode (battle_entry.h opens it), and the sortie window another, for the exchange on a route.
//
// It knows fleets but no mode. Whoever opens it brings an errand: what is asked of the fleet, and what the confirm
// does. A fleet that may not go can still be looked at; only the confirm is withheld.

#include <functional>

#include "core/game.h"

struct O_BattleFront;

class FleetPicker : public Component {
public:
	struct Errand {
		std::vector<int> Taken = {};         // fleets that serve elsewhere in the same undertaking
		std::vector<std::string> Shown = {}; // of the parts along the popup's foot, such as "ResourceFrame"
		// Fills those parts, below `panel`, for a fleet. True when she meets what is asked.
		std::function<bool(const Obj &panel, int fleet)> Terms = {};
		Listener Confirm = {};
		// Only her likeness fights: neither dock nor escort keeps her, but she needs a warship.
		bool AsSnapshot = false;
		int Chosen = -1; // at the start, in place of the first that is free
	};

	bool isUnderWay = false; // on a route or on the fortress map: fleets that are taken can be looked at too

	// Draws the rows and chooses the first fleet that is free. False when there is none.
	bool SelectFleetRefresh(Errand errand);
	void SelectFleetClick(Obj Target);
	int ChosenFleet() const; // -1: none
	void ClearChoice();

	void OnStep() override;

private:
	bool IsTaken(int fleet) const;
	bool IsAtHand(int fleet) const;
	const char *Hindrance(int fleet) const; // its text's key; null for a fleet that is free
	void ShowRow(int fleet) const;
	void SelectFleetInfomationRefresh(int FleetNum);
	void ShowTerms(int fleet) const;
	void ShowConsumables(int fleet);
	void SelectFleetConsumableSimpleInfo(Obj Target, const std::string &Index);
	void ShowShips(int fleet) const;

	Errand m_Errand;
	int m_SuppliesSeen = 0;
	Obj RT_FleetSelect, RT_FleetConsumableSelect;
};

// Fills "Group_BattleInfo" with what a stage asks.
void ShowRouteDemands(const Obj &panel, const O_BattleFront &front, int difficulty);
