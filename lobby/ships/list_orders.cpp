// Which of the player's things a list shows, and in what order.

#include <tuple>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "lobby/ships/item_lists.h"
#include "rules/fitting.h"
#include "rules/fleet.h"
#include "rules/ship.h"
#include "specs/calculate_ship.h"

namespace {

bool Holds(const Codes &codes, const std::string &code) { return std::ranges::find(codes, code) != codes.end(); }

// By containment, so that the button "TB" lets the category "T" through.
bool Passes(const std::string &state, const std::string &code) { return state == "All" || state.find(code) != state.npos; }
// The grade is sought by its digits: "2_4" lets 2 and 4 through, but not 3.
bool Passes(const std::string &state, int grade) { return state == "All" || Passes(state, std::to_string(grade)); }

// The result is emptied before `all` is read, so the two must not be the same list. Null entries
// are dropped before the test, which may therefore rely on a record being there.
template<class T, class Test>
void Choose(Records<T> &result, const Records<T> &all, Test isListed)
{
	result.clear();
	for(const Ref<T> &each : all)
		if(each && isListed(*each))
			result.push_back(each);
}

// Groups keep their order whatever the direction. Within one, `isBetter` leads when ascending and trails otherwise.
// Equals stay in the order in which they were obtained, so that a list doesn't shuffle when it is drawn again.
template<class T, class Group, class Better>
void Sort(Records<T> &list, bool ascending, Group groupOf, Better isBetter)
{
	// The stable sort is what keeps equals in the order of the source list.
	std::ranges::stable_sort(list, [&](const Ref<T> &a, const Ref<T> &b) {
		if(groupOf(*a) != groupOf(*b))
			return groupOf(*a) < groupOf(*b);
		// Descending swaps the arguments rather than negating the answer. A negated test would
		// call each of two equals better than the other, and that is no valid order for a sort.
		return ascending ? isBetter(*a, *b) : isBetter(*b, *a);
	});
}

constexpr auto kOneGroup = [](const auto &) { return 0; };

// 12 of "Crew_012".
int IndexNumber(const std::string &index) { return std::atoi(index.c_str() + index.find('_') + 1); }

// --- Ships and carriers

void SortShips(Records<PossessionShip> &ships, bool isFleetFirst, bool ascending, bool isOverhaul)
{
	using Ship = const PossessionShip &;
	// The overhaul list knows no fleets: the most strained ship leads when ascending, and grade
	// decides between equal strain.
	if(isOverhaul)
		return Sort(ships, ascending, kOneGroup,
		            [](Ship a, Ship b) { return std::tie(a.HullStress, a.Grade) > std::tie(b.HullStress, b.Grade); });
	// Ships without a fleet get the highest number and so come last: fleets 2, 0, 1 are listed as
	// 1, 2, 0. With the switch off all ships share that number and form one group.
	auto fleetOf = [=](Ship ship) { return isFleetFirst && ship.Fleet > 0 ? ship.Fleet : std::numeric_limits<int>::max(); };
	// Level counts before grade, so level 30 of grade 2 is better than level 20 of grade 5.
	Sort(ships, ascending, fleetOf, [](Ship a, Ship b) { return std::tie(a.Level, a.Grade) > std::tie(b.Level, b.Grade); });
}

bool IsBare(const PossessionShip &ship)
{
	// A free slot holds "0", not an empty text. A list without any slots also counts as bare.
	auto isEmpty = [](const std::string &slot) { return slot == "0"; };
	return std::ranges::all_of(ship.CrewList, isEmpty) && std::ranges::all_of(ship.EquipList, isEmpty);
}

bool CanOverhaul(const PossessionShip &ship) { return !IsDocked(ship) && ship.HullStress >= 1 && !IsOnEscort(ship); }

bool IsLeftOut(const PossessionShip &ship, const O_ShipSpecStatus &type, const ShipFilter &filter)
{
	// The ship named by AnalysisShipID is left out whatever the filter says. The other reasons
	// each need their flag or an entry in an ignore list.
	return ship.InstanceId == Player().BuildingData.LabData.AnalysisShipID || (filter.UnlockCheck && ship.isLock) ||
	       (filter.NoFleet && ship.Fleet != 0) || (filter.EmptyShip && !IsBare(ship)) ||
	       (filter.Overhaul && !CanOverhaul(ship)) || (filter.Dismantle && IsDocked(ship)) ||
	       Holds(filter.IgnoreIndexList, ship.Index) || Holds(filter.IgnoreInstanceIdList, ship.InstanceId) ||
	       Holds(filter.IgnoreTypeList, type.Category);
}

// --- Parts and modules

template<class T>
bool IsIgnored(const T &item, const std::string &type, const FittingFilter &filter)
{
	return Holds(filter.IgnoreIndexList, item.Index) || Holds(filter.IgnoreInstanceIdList, item.InstanceId) ||
	       Holds(filter.IgnoreEquipTypeList, type);
}

// One match in any of the three lists is enough. Empty lists match nothing, so a filter without
// targets leaves the choice to the bar and the flags.
template<class T>
bool IsTarget(const T &item, const std::string &type, const FittingFilter &filter)
{
	return Holds(filter.TargetIndexList, item.Index) || Holds(filter.TargetInstanceIdList, item.InstanceId) ||
	       Holds(filter.TargetEquipTypeList, type);
}

} // namespace

// A ship whose type is not in the game is in no list.
void ItemLists::ShipSorting(const ShipFilter &filter)
{
	Choose(SortShipList, Player().ShipList, [&](const PossessionShip &ship) {
		const Ref<O_ShipSpecStatus> &type = FindIndex(Tables().ShipSpecStatusList, ship.Index);
		// The missing type has to be caught first, since IsLeftOut is handed the type itself.
		// Leaving out also comes before the targets below, so a target that is locked stays out
		// under UnlockCheck.
		if(!type || IsLeftOut(ship, *type, filter))
			return false;
		if(Holds(filter.TargetIndexList, ship.Index) || Holds(filter.TargetInstanceIdList, ship.InstanceId) ||
		   Holds(filter.TargetTypeList, type->Category))
			return true;
		// Reached only by ships that are no target. Overhaul skips grade and type here, as
		// CanOverhaul has already made the choice.
		return !filter.OnlyTarget &&
		       (filter.Overhaul || (Passes(ShipSort_Grade, type->Grade) && Passes(ShipSort_Type, type->Category)));
	});
	SortShips(SortShipList, ShipSort_isFleet, ShipSort_Ascending, filter.Overhaul);
}

void ItemLists::CarrierSorting(bool NoFleet, bool Overhaul)
{
	Choose(SortCarrierList, Player().CarrierList, [&](const PossessionShip &carrier) {
		const Ref<O_ShipSpecStatus> &type = FindIndex(Tables().ShipSpecStatusList, carrier.Index);
		// Overhaul lifts the grade bar here and, in SortShips, puts strain before level. NoFleet
		// holds in either case.
		return type && !(NoFleet && carrier.Fleet != 0) && (Overhaul || Passes(CarrierSort_Grade, type->Grade));
	});
	SortShips(SortCarrierList, CarrierSort_isFleet, CarrierSort_Ascending, Overhaul);
}

void ItemLists::CrewSorting(const CrewFilter &filter)
{
	Choose(SortCrewList, Player().CrewList, [&](const PossessionCrew &crew) {
		// Targets are tested first, so a crew that is both target and ignored is listed. For parts
		// and modules it is the other way round.
		if(Holds(filter.TargetIndexList, crew.Index) || Holds(filter.TargetInstanceIdList, crew.InstanceId))
			return true;
		// A crew that serves on no ship has "0" as its EquipShipID.
		return !Holds(filter.IgnoreIndexList, crew.Index) && !Holds(filter.IgnoreInstanceIdList, crew.InstanceId) &&
		       !(filter.UnlockCheck && crew.isLock) && !(filter.NotEquip && crew.EquipShipID != "0") &&
		       !(filter.isTraining && Holds(Player().BuildingData.AcademyData.TrainingList, crew.InstanceId));
	});
	// The higher proficiency is better, then the lower index number. Comparing numbers keeps 9
	// ahead of 10, which text would turn round unless padded with zeros. Descending reverses both.
	Sort(SortCrewList, CrewSort_Ascending, kOneGroup, [](const PossessionCrew &a, const PossessionCrew &b) {
		return a.Proficiency != b.Proficiency ? a.Proficiency > b.Proficiency : IndexNumber(a.Index) < IndexNumber(b.Index);
	});
}

void ItemLists::PartSorting(const FittingFilter &filter)
{
	using Part = const PossessionPart &;
	Choose(SortPartList, Player().PartList, [&](Part part) {
		const Ref<O_PartStatus> &type = FindIndex(Tables().PartStatusList, part.Index);
		// Ignored parts go before targets are looked at, so the ignore lists win when a part is in
		// both.
		if(!type || IsIgnored(part, type->EquipmentType, filter))
			return false;
		return IsTarget(part, type->EquipmentType, filter) ||
		       (Passes(PartSort_Grade, part.Grade) && Passes(PartSort_Type, type->EquipmentType) &&
		        !(filter.UnlockCheck && part.isLock) && !(filter.NotEquip && part.EquipShipID != "0") &&
		        CanCarry(filter.ShipCategory, *type));
	});
	// False sorts before true: with the switch on, fitted parts lead and spare ones follow, in
	// both directions. With it off, all are one group.
	auto isSpare = [this](Part part) { return PartSort_isFleet && part.EquipShipID == "0"; };
	// Grade and level stand crosswise in the ties, so the index rises while those two fall. Of two
	// parts with the same index, grade 5 at level 1 precedes grade 4 at level 9.
	Sort(SortPartList, PartSort_Ascending, isSpare,
	     [](Part a, Part b) { return std::tie(a.Index, b.Grade, b.Level) < std::tie(b.Index, a.Grade, a.Level); });
}

void ItemLists::ModernizationSort(const FittingFilter &filter)
{
	using Module = const ModernizationData &;
	Choose(SortModernizationList, Player().ModernizationList, [&](Module module) {
		const Ref<ModernizationStatus> &type = FindIndex(Tables().ModernizationStatusList, module.Index);
		if(!type || IsIgnored(module, type->Equip, filter))
			return false;
		// A module that is fitted nowhere has an empty EquipShipId, where parts and crews hold
		// "0". The two tests are not interchangeable.
		return IsTarget(module, type->Equip, filter) ||
		       (Passes(ModernizationSort_Grade, module.Grade) && !(filter.UnlockCheck && module.isLock) &&
		        !(filter.NotEquip && !module.EquipShipId.empty()) &&
		        (filter.ShipCategory.empty() || CanCarry(filter.ShipCategory, *type)));
	});
	auto isSpare = [this](Module module) { return ModernizationSort_isFleet && module.EquipShipId.empty(); };
	Sort(SortModernizationList, ModernizationSort_Ascending, isSpare,
	     [](Module a, Module b) { return std::tie(a.Index, b.Grade) < std::tie(b.Index, a.Grade); });
}

void ItemLists::AircraftSorting(const std::string &TargetCarrier)
{
	using Aircraft = const O_AircraftSpecStatus &;
	// Without an owned carrier of this id, `carrier` stays null. Then neither nation nor deck
	// counts, and the list holds the player's own types that pass the bar.
	const Ref<PossessionShip> &owned = FindInstance(Player().CarrierList, TargetCarrier);
	Ref<O_ShipSpecStatus> carrier = owned ? FindIndex(Tables().ShipSpecStatusList, owned->Index) : nullptr;
	// This goes through the table of types, not the player's aircraft, because a type that came
	// with the deck is listed even if the player owns none. Bar and nation bind those deck types
	// too.
	Choose(SortAircraftList, Tables().AircraftSpecStatusList, [&](Aircraft type) {
		if(!Passes(AircraftSort_Grade, type.Grade) || !Passes(AircraftSort_Type, type.Category) ||
		   (carrier && type.Country != carrier->Country))
			return false;
		return (carrier && Holds(carrier->FlightDeck.Aircraft, type.Index)) || FindIndex(Player().AircraftList, type.Index);
	});
	// The higher grade is better, then the earlier index, compared as text.
	Sort(SortAircraftList, AircraftSort_Ascending, kOneGroup,
	     [](Aircraft a, Aircraft b) { return std::tie(b.Grade, a.Index) < std::tie(a.Grade, b.Index); });
}

void ItemLists::CommanderSorting(bool isEmpty)
{
	using Commander = const CommanderData &;
	// With isEmpty only commanders without a fleet are listed, otherwise all of them.
	Choose(SortCommanderList, Player().CommanderDataList, [=](Commander commander) { return !isEmpty || commander.Fleet == 0; });
	// The direction is fixed, as commanders have no bar: the lowest index number always leads.
	Sort(SortCommanderList, true, kOneGroup,
	     [](Commander a, Commander b) { return IndexNumber(a.Index) < IndexNumber(b.Index); });
}
