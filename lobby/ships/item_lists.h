#pragma once
// The lobby's lists of what the player owns. Each kind of item has one filter bar's state and one
// sorted result, shared by all screens that list that kind: a filter chosen in the port holds in the
// dockyard too. A screen draws its bar (content/ui/bar/), sorts, and shows the result (list_view.h):
//
//     ItemLists &lists = *Screen<ItemLists>();
//     lists.PartSort_UISet(popup->Find("Bar"));
//     lists.PartSorting({.UnlockCheck = true, .NotEquip = true});
//     ShowList(popup->Find("ScrollView"), lists.SortPartList.size(), draw, tap);

#include "core/game.h"
#include "core/records/owned.h"
#include "lobby/equipment/item_change.h"

struct O_AircraftSpecStatus;

using Codes = std::vector<std::string>;

// Target lists lift the bar and OnlyTarget, nothing else.
struct ShipFilter {
	bool UnlockCheck = false; // none that is locked
	bool NoFleet = false;
	bool EmptyShip = false; // without crews and parts
	bool Overhaul = false;  // strained ones that are free for a dock, by strain; the bar only turns them round
	bool Dismantle = false; // none that lies in a dock
	bool OnlyTarget = false;
	Codes TargetIndexList = {}, TargetInstanceIdList = {}, TargetTypeList = {};
	Codes IgnoreIndexList = {}, IgnoreInstanceIdList = {}, IgnoreTypeList = {};
};

// Target lists lift everything.
struct CrewFilter {
	bool UnlockCheck = false;
	bool NotEquip = false;
	bool isTraining = false; // none that is in training
	Codes TargetIndexList = {}, TargetInstanceIdList = {};
	Codes IgnoreIndexList = {}, IgnoreInstanceIdList = {};
};

// Of parts and modules. Target lists lift all but the ignore lists.
struct FittingFilter {
	bool UnlockCheck = false;
	bool NotEquip = false;
	Codes TargetIndexList = {}, TargetInstanceIdList = {}, TargetEquipTypeList = {};
	Codes IgnoreIndexList = {}, IgnoreInstanceIdList = {}, IgnoreEquipTypeList = {};
	std::string ShipCategory = {}; // only what this class can carry
};

class ItemLists : public Component {
public:
	// --- The results, until the next sort of their kind.
	Records<PossessionShip> SortShipList, SortCarrierList;
	Records<O_AircraftSpecStatus> SortAircraftList;
	Records<PossessionPart> SortPartList;
	Records<PossessionCrew> SortCrewList;
	Records<ModernizationData> SortModernizationList;
	Records<CommanderData> SortCommanderList;

	// --- The bars. A grade or a type is "All", or the codes that pass, joined by "_". "Ascending" puts the best first.
	std::string ShipSort_Grade = "All", ShipSort_Type = "All", CarrierSort_Grade = "All";
	std::string AircraftSort_Grade = "All", AircraftSort_Type = "All";
	std::string PartSort_Grade = "All", PartSort_Type = "All", ModernizationSort_Grade = "All";
	bool ShipSort_isFleet = false, CarrierSort_isFleet = false, PartSort_isFleet = false, ModernizationSort_isFleet = false;
	bool ShipSort_Ascending = true, CarrierSort_Ascending = true, AircraftSort_Ascending = true;
	bool PartSort_Ascending = true, CrewSort_Ascending = true, ModernizationSort_Ascending = true;

	// --- Sorting: list_orders.cpp
	void ShipSorting(const ShipFilter &filter = {});
	void CarrierSorting(bool NoFleet = false, bool Overhaul = false);
	void CrewSorting(const CrewFilter &filter = {});
	void PartSorting(const FittingFilter &filter = {});
	void ModernizationSort(const FittingFilter &filter = {});
	// With a carrier: her nation's types that the player owns or that came with her deck.
	void AircraftSorting(const std::string &TargetCarrier = "");
	void CommanderSorting(bool isEmpty);

	// --- Drawing a bar, which holds the groups "Grade", "Type" and "Sort": list_bars.cpp
	void ShipSort_UISet(Obj bar) const;
	void CarrierSort_UISet(Obj bar) const;
	void AircraftSort_UISet(Obj bar) const;
	void PartSort_UISet(Obj bar) const;
	void CrewSort_UISet(Obj bar) const;
	void ModernizationSort_UISet(Obj bar) const;

	// --- Taps on a bar; a button's name is its code. The screen hears of them as an ItemChange.
	void ShipSort_GradeClick(Obj button) { Toggle(ShipSort_Grade, button, Changed::ShipBar); }
	void ShipSort_TypeClick(Obj button) { Toggle(ShipSort_Type, button, Changed::ShipBar); }
	void ShipSorting_Fleet() { Switch(ShipSort_isFleet, !ShipSort_isFleet, Changed::ShipBar); }
	void ShipSorting_Sort(bool isAscending) { Switch(ShipSort_Ascending, isAscending, Changed::ShipBar); }
	void CarrierSort_GradeClick(Obj button) { Toggle(CarrierSort_Grade, button, Changed::CarrierBar); }
	void CarrierSorting_Fleet() { Switch(CarrierSort_isFleet, !CarrierSort_isFleet, Changed::CarrierBar); }
	void CarrierSorting_Sort(bool isAscending) { Switch(CarrierSort_Ascending, isAscending, Changed::CarrierBar); }
	void AircraftSort_GradeClick(Obj button) { Toggle(AircraftSort_Grade, button, Changed::AircraftBar); }
	void AircraftSort_TypeClick(Obj button) { Toggle(AircraftSort_Type, button, Changed::AircraftBar); }
	void AircraftSorting_Sort(bool isAscending) { Switch(AircraftSort_Ascending, isAscending, Changed::AircraftBar); }
	void PartSorting_Grade(Obj button) { Toggle(PartSort_Grade, button, Changed::PartBar); }
	void PartSorting_Type(Obj button);
	void PartSorting_Fleet() { Switch(PartSort_isFleet, !PartSort_isFleet, Changed::PartBar); }
	void PartSorting_Sort(bool isAscending) { Switch(PartSort_Ascending, isAscending, Changed::PartBar); }
	void CrewSorting_Sort(bool isAscending) { Switch(CrewSort_Ascending, isAscending, Changed::CrewBar); }
	void ModernizationSort_GradeClick(Obj button) { Toggle(ModernizationSort_Grade, button, Changed::ModuleBar); }
	void ModernizationSort_Fleet() { Switch(ModernizationSort_isFleet, !ModernizationSort_isFleet, Changed::ModuleBar); }
	void ModernizationSort_Sort(bool isAscending) { Switch(ModernizationSort_Ascending, isAscending, Changed::ModuleBar); }

private:
	static void Toggle(std::string &state, Obj button, Changed bar);
	static void Switch(bool &flag, bool value, Changed bar);
};

// A bar's grade or type after a tap on one of its codes. Only "All" and taking the last code away lead back to "All".
std::string ToggleCode(const std::string &state, const std::string &code);
