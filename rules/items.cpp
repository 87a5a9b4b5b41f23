/*
 * Turns table indexes into records for ships, parts, crews and modules, draws such indexes by
 * weighted odds, and moves the records in and out of the player's lists. A draw gives an index, a
 * Make function builds the record from it, and an Add function stores it. A fitted item is
 * recorded on both sides: the item names its ship, and a slot list of the ship names the item.
 * Whatever takes an item off or removes it has to clear both sides. Carriers live in a list of
 * their own, so searches for a ship cover two lists.
 */
#include "rules/items.h"

#include <numeric>
#include <stdexcept>

#include "core/records/empty_slot.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/account.h"
#include "rules/fitting.h"
#include "specs/equipment_spec.h"
#include "specs/ship_list.h"
#include "specs/ship_spec.h"

namespace {

constexpr size_t kPartSlots = 4, kAircraftSlots = 6, kCrewSlots = 2;
// Lottery adds its graded groups in blocks of this size, and Draw reads the grade back from a
// group's place in its block.
constexpr size_t kGrades = 5;

using Indexes = std::vector<std::string>;

// Throws instead of returning an empty row, so the Make functions fail before anything has reached
// the player's lists. The result refers to the table's own record and is not a copy.
template<class T>
const T &RowOf(const Records<T> &table, const std::string &index)
{
	const Ref<T> &row = FindIndex(table, index);
	if(!row)
		throw std::invalid_argument("the tables have no " + index);
	return *row;
}

template<class T, class Fits>
Indexes IndexesWhere(const Records<T> &table, Fits fits)
{
	Indexes found;
	for(const Ref<T> &row : table)
		if(fits(*row))
			found.push_back(row->Index);
	return found;
}

// Groups of candidates, each with the odds of being the one from which any is taken.
class Lottery {
public:
	void Add(Indexes candidates, float odds)
	{
		// A group without candidates gets no weight, so Draw can't choose it and then pick from
		// nothing. It still takes its place, since leaving it out would shift the grades of all
		// groups after it.
		m_Odds.push_back(candidates.empty() ? 0 : odds);
		m_Groups.push_back(std::move(candidates));
	}
	// A group for each of the five grades.
	template<class Candidates>
	void AddGrades(const std::vector<float> &odds, Candidates ofGrade)
	{
		// Grades beyond the end of a short odds list get weight 0, and entries after the fifth are
		// ignored.
		for(size_t i = 0; i < kGrades; i++)
			Add(ofGrade(int(i) + 1), i < odds.size() ? odds[i] : 0);
	}
	// Draws twice: first a group by weight, then one of its candidates with equal chance. With
	// graded groups, place 7 is the third of the second block, so 7 % 5 + 1 gives grade 3.
	DrawnPart Draw() const
	{
		const size_t place = size_t(DrawPlace(m_Odds));
		const Indexes &group = m_Groups[place];
		return {group[size_t(random::Range(0, int(group.size())))], int(place % kGrades) + 1};
	}

private:
	std::vector<Indexes> m_Groups;
	std::vector<float> m_Odds;
};

// Equal chances for all candidates, as there is only one group. An empty list leaves no weight,
// and the draw throws.
std::string DrawAny(Indexes candidates)
{
	Lottery lottery;
	lottery.Add(std::move(candidates), 1);
	return lottery.Draw().Index;
}

// Premium::With adds the premium ships to the ordinary ones and doesn't leave the latter out. When
// a grade has no fitting ship, the other grades share its chance in proportion: of 50, 30 and 20
// with the last one empty, the first has 50 in 80.
void AddShips(Lottery &lottery, std::string_view category, const std::vector<float> &odds, Premium premium)
{
	lottery.AddGrades(odds, [&](int grade) {
		return IndexesWhere(Tables().ShipSpecStatusList, [&](const O_ShipSpecStatus &ship) {
			return ship.Dictionary && ship.Category == category && ship.Grade == grade &&
			       (!ship.Premium || premium == Premium::With);
		});
	});
}

void AddParts(Lottery &lottery, std::string_view type, const std::vector<float> &odds)
{
	const Indexes parts = IndexesWhere(Tables().PartStatusList,
	                                   [&](const O_PartStatus &part) { return type.empty() || part.EquipmentType == type; });
	// Each grade offers the same parts, since here the grade comes from the draw and not from the
	// table row.
	lottery.AddGrades(odds, [&](int) { return parts; });
}

// The collection book lists what the player has ever had.
void Discover(Records<CollectionStatus> &collection, const std::string &index)
{
	// Owning a second item of the same index adds no second entry, and the functions that remove
	// items leave the entry in place.
	if(!FindIndex(collection, index))
		collection.push_back(std::make_shared<CollectionStatus>(CollectionStatus{index}));
}

// Empties the slot that holds the item, on whichever ship.
void EmptySlots(std::vector<std::string> PossessionShip::*slots, const std::string &id, const char *empty)
{
	for(const auto *ships : {&Player().ShipList, &Player().CarrierList})
		for(const Ref<PossessionShip> &ship : *ships) {
			std::vector<std::string> &list = (*ship).*slots;
			// Only a ship that really held the item is changed and calculated again.
			if(std::find(list.begin(), list.end(), id) == list.end())
				continue;
			std::replace(list.begin(), list.end(), id, std::string(empty));
			RecalculateShip(ship);
		}
}

// Clears only the item's side of the link, which is enough when the ship herself is about to go.
// The mark for "no ship" differs by kind of item, so the caller passes it.
template<class T>
void Free(const Records<T> &items, std::string T::*shipId, const std::string &id, const char *none)
{
	for(const Ref<T> &item : items)
		if((*item).*shipId == id)
			(*item).*shipId = none;
}

template<class T>
void Remove(Records<T> &items, const std::string &id)
{
	// A copy of the Ref, not a reference into the list: std::erase moves the list's elements while
	// it compares them with this value, and the record must outlive TakeOff.
	if(const Ref<T> item = FindInstance(items, id)) {
		TakeOff(*item);
		std::erase(items, item);
	}
}

template<class T>
void AddMissingSlots(std::vector<T> &slots, const std::vector<T> &empty)
{
	// Appends only the tail that is lacking, so filled slots keep their place: a list of 2 against
	// 4 empty ones gets the last 2. A longer list stays as it is.
	if(slots.size() < empty.size())
		slots.insert(slots.end(), empty.begin() + ptrdiff_t(slots.size()), empty.end());
}

} // namespace

// --- Making

Ref<PossessionShip> MakeShip(const std::string &index, int completeness, int level)
{
	const O_ShipSpecStatus &spec = RowOf(Tables().ShipSpecStatusList, index);
	const bool isCarrier = spec.Category == "CV";
	auto ship = std::make_shared<PossessionShip>();
	ship->InstanceId = isCarrier ? index : StaticFunction::GenerateGUID("Ship");
	ship->Index = index;
	ship->Category = spec.Category;
	ship->Grade = spec.Grade;
	ship->Level = level;
	SetCompleteness(*ship, completeness);
	if(isCarrier)
		ship->EquipList = spec.FlightDeck.Aircraft;
	// Has to follow the category, which decides the number of slots, and the deck's aircraft,
	// whose assignment would replace the padded list.
	AddMissingSlots(*ship);
	ship->EquipCamouflage = "Default";
	ship->EquipSignal = "1_Signal_00";
	ship->EquipFlag = "1_Flag_00";
	ship->Tactics = ship->Category == "CV" ? "Custom" : "Tactic_000"; // a carrier always sails by orders of her own
	ship->CustomTactics = TacticsStatus("Warship");
	if(isCarrier)
		ResetCarrierOrders(ship->CustomTactics);
	return ship;
}

Ref<PossessionPart> MakePart(const std::string &index, int grade, DateTime utcNow)
{
	auto part = std::make_shared<PossessionPart>();
	part->InstanceId = StaticFunction::GenerateGUID("Part");
	part->Index = index;
	// An unknown index throws here. The grade, in contrast, is taken from the caller unchecked
	// against the table.
	part->Category = RowOf(Tables().PartStatusList, index).EquipmentType;
	part->Grade = grade;
	part->Level = 1;
	part->EquipShipID = kEmptySlot;
	part->PurchaseDate = part->LastUpdateDate = utcNow;
	return part;
}

Ref<PossessionCrew> MakeCrew(const std::string &index, const std::string &id)
{
	return std::make_shared<PossessionCrew>(RowOf(Tables().CrewStatusList, index).Index,
	                                        id.empty() ? StaticFunction::GenerateGUID("Crew") : id);
}

Ref<ModernizationData> MakeModule(const std::string &index, int grade)
{
	auto module = std::make_shared<ModernizationData>();
	module->Index = RowOf(Tables().ModernizationStatusList, index).Index;
	module->InstanceId = StaticFunction::GenerateGUID("Module");
	module->Grade = grade;
	// Each mod gets a record of its own; one shared Ref would make a change to one mod show in all
	// of them.
	for(int i = 0; i < kMods; i++)
		module->ModList.push_back(std::make_shared<ModernizationModData>());
	return module;
}

// Sets only the limits and leaves the slot lists alone. Completeness counts from 1: at 3 the third
// entry gives 2 open part slots, and from 3 on there is a second crew slot.
void SetCompleteness(PossessionShip &ship, int completeness)
{
	ship.Completeness = completeness;
	ship.EquipMax = Nearest<int>({1, 2, 2, 3, 4}, completeness - 1);
	ship.CrewMax = completeness < 3 ? 1 : 2;
}

void AddMissingSlots(PossessionShip &ship)
{
	const bool isCarrier = ship.Category == "CV";
	AddMissingSlots(ship.EquipList, Indexes(isCarrier ? kAircraftSlots : kPartSlots, kEmptySlot));
	AddMissingSlots(ship.CrewList, Indexes(kCrewSlots, kEmptySlot));
	// Empty module slots hold an empty string and not kEmptySlot, just as TakeOff leaves them.
	AddMissingSlots(ship.ModernizationList, Indexes(kModuleSlots));
}

// Ships and positions are parallel lists: LeaveFleet uses a ship's slot number as the index into
// both position lists, so they must be at least as long as the ship list.
void AddMissingSlots(FleetData &fleet)
{
	const FleetData empty = FleetData::MakeEmpty();
	AddMissingSlots(fleet.ConsumableList, empty.ConsumableList);
	AddMissingSlots(fleet.ShipList, empty.ShipList);
	AddMissingSlots(fleet.ShipPosition_X, empty.ShipPosition_X);
	AddMissingSlots(fleet.ShipPosition_Y, empty.ShipPosition_Y);
}

void ResetCarrierOrders(TacticsStatus &orders)
{
	orders.Shiptype = {"Irrelevant"};
	orders.Priority = "Close";
	orders.Distance = "Distance3";
}

// --- Drawing

int DrawPlace(const std::vector<float> &odds)
{
	// Walks along the weights until the drawn number is used up. With odds 50, 30 and 20, a draw
	// of 60 leaves 10 after the first and falls below 0 at the second, so the place is 1. If a
	// remainder is left at the end, through rounding or a draw of the full sum, the last place
	// with a weight stands.
	float rest = random::Range(0.f, std::accumulate(odds.begin(), odds.end(), 0.f));
	int drawn = -1;
	for(size_t i = 0; i < odds.size() && (drawn < 0 || rest >= 0); i++)
		if(odds[i] > 0) {
			drawn = int(i);
			rest -= odds[i];
		}
	if(drawn < 0)
		throw std::invalid_argument("there is nothing to draw");
	return drawn;
}

std::string DrawShip(std::string_view odds, Premium premium)
{
	Lottery lottery;
	// The three classes go into one lottery, so their weights compete with each other and settle
	// class and grade at once. An unknown name leaves the lottery empty, and Draw throws.
	if(const auto &row =
	           FindBy(Tables().BuildingStatus.DockyardStatus.ShipPercentageStatusList, &ShipPercentageStatus::Type, odds)) {
		AddShips(lottery, "BB", row->BattleShip, premium);
		AddShips(lottery, "CL", row->Cruiser, premium);
		AddShips(lottery, "DD", row->Destroyer, premium);
	}
	return lottery.Draw().Index;
}

std::string DrawShip(std::string_view category, const std::vector<float> &gradeOdds, Premium premium)
{
	Lottery lottery;
	AddShips(lottery, category, gradeOdds, premium);
	return lottery.Draw().Index;
}

DrawnPart DrawPart()
{
	const PartPercentageStatus &odds = Tables().BuildingStatus.DockyardStatus.PartPercentageStatus;
	Lottery lottery;
	AddParts(lottery, "MainGun", odds.MainCannon);
	AddParts(lottery, "SecondaryGun", odds.SubCannon);
	AddParts(lottery, "Torpedo", odds.Torpedo);
	AddParts(lottery, "AAGun", odds.AntiAir);
	AddParts(lottery, "Armor", odds.Armor);
	AddParts(lottery, "Module", odds.Module);
	return lottery.Draw();
}

DrawnPart DrawPart(std::string_view type, const std::vector<float> &gradeOdds)
{
	Lottery lottery;
	AddParts(lottery, type, gradeOdds);
	return lottery.Draw();
}

std::string DrawCrew()
{
	return DrawAny(IndexesWhere(Tables().CrewStatusList, [](const O_CrewStatus &) { return true; }));
}

// --- Owning

const Ref<PossessionShip> &FindShip(std::string_view id)
{
	// The result refers into the player's list, so copy it before changing that list, as
	// RemoveShip does.
	const Ref<PossessionShip> &ship = FindInstance(Player().ShipList, id);
	return ship ? ship : FindInstance(Player().CarrierList, id);
}

// The Add functions don't look at the room in the inventory; callers check that beforehand where
// it matters.
void AddShip(const Ref<PossessionShip> &ship)
{
	PlayerRecords &player = Player();
	(ship->Category == "CV" ? player.CarrierList : player.ShipList).push_back(ship);
	Discover(player.CollectionData.ShipCollection, ship->Index);
	RecalculateShip(ship);
}

void AddPart(const Ref<PossessionPart> &part)
{
	Player().PartList.push_back(part);
	Discover(Player().CollectionData.PartCollection, part->Index);
}

void AddCrew(const Ref<PossessionCrew> &crew)
{
	Player().CrewList.push_back(crew);
	Discover(Player().CollectionData.CrewCollection, crew->Index);
}

void AddModule(const Ref<ModernizationData> &module) { Player().ModernizationList.push_back(module); }

// --- Taking away

void LeaveFleet(PossessionShip &ship)
{
	ship.Fleet = 0;
	// Goes through all fleets and all their slots instead of relying on the ship's own fleet
	// number, so a ship that is entered twice is cleared everywhere.
	for(const Ref<FleetData> &fleet : Player().FleetDataList) {
		if(!fleet)
			continue;
		if(fleet->FlagShipID == ship.InstanceId)
			fleet->FlagShipID.clear();
		for(size_t slot = 0; slot < fleet->ShipList.size(); slot++)
			if(fleet->ShipList[slot] == ship.InstanceId) {
				fleet->ShipList[slot] = kEmptySlot;
				fleet->ShipPosition_X[slot] = fleet->ShipPosition_Y[slot] = -1;
			}
	}
}

void TakeOff(PossessionPart &part)
{
	part.EquipShipID = kEmptySlot;
	EmptySlots(&PossessionShip::EquipList, part.InstanceId, kEmptySlot);
}

void TakeOff(PossessionCrew &crew)
{
	crew.EquipShipID = kEmptySlot;
	EmptySlots(&PossessionShip::CrewList, crew.InstanceId, kEmptySlot);
	std::erase(Player().BuildingData.AcademyData.TrainingList, crew.InstanceId);
}

void TakeOff(ModernizationData &module)
{
	module.EquipShipId.clear();
	EmptySlots(&PossessionShip::ModernizationList, module.InstanceId, "");
}

// The id is taken by value, because a caller may pass the string in a fleet slot, which LeaveFleet
// overwrites while the id is still needed.
void RemoveShip(std::string id)
{
	PlayerRecords &player = Player();
	const Ref<PossessionShip> ship = FindShip(id);
	if(!ship)
		return;
	LeaveFleet(*ship);
	Free(player.PartList, &PossessionPart::EquipShipID, id, kEmptySlot);
	Free(player.CrewList, &PossessionCrew::EquipShipID, id, kEmptySlot);
	Free(player.ModernizationList, &ModernizationData::EquipShipId, id, "");
	// She is in one of the two lists; erasing from the other finds nothing and does no harm.
	std::erase(player.ShipList, ship);
	std::erase(player.CarrierList, ship);
	ForgetShip(id);
}

// A fitted part, crew or module first leaves its ship, who is calculated again, so no slot keeps
// the id of an item that is gone.
void RemovePart(std::string id) { Remove(Player().PartList, id); }
void RemoveCrew(std::string id) { Remove(Player().CrewList, id); }
void RemoveModule(std::string id) { Remove(Player().ModernizationList, id); }
