/*
 * Builds a battle fleet out of the packaged tables, with nothing drawn by lot. The constructor
 * loads the tables, gives the player an inventory, sets up the fleet and makes itself the held
 * battle through s_Held, which the destructor empties again. Fit then builds one ship, equips her
 * from that inventory and makes her the whole fleet. As s_Held has room for one, two samples
 * shouldn't be alive together.
 */
#include "tools/sample_fleet.h"

#include "core/records/lookup.h"
#include "specs/load_tables.h"

namespace {

constexpr int kParts = 1000, kCrews = 300, kModules = 500;
constexpr int kEquipSlots = 4, kCrewSlots = 2, kModuleSlots = 5, kConsumables = 3, kSynergies = 3;
constexpr int kProficiency = 90, kLabLevel = 5, kFrontColumn = 7;

const BattleInfo_Fleet *s_Held = nullptr;

std::string Id(const char *kind, int number)
{
	// The offset keeps the number at eight digits, so that the ids have one length: "PART" and 7
	// end in PART10000007.
	return "5F2A9C1E-7B64-4D1B-9E0A-" + std::string(kind) + std::to_string(10000000 + number);
}

template<class T>
const T &Pick(const Records<T> &table, int number)
{
	// Goes round the table: number 85 in a table of 40 gives row 5. The table must not be empty.
	return *table[size_t(number) % table.size()];
}

// The last of the owned things that fit, because a search finds them last.
template<class T, class Fits>
void Take(const Records<T> &owned, std::vector<std::string> &slots, int count, Fits fits)
{
	// Fills the slots from the last one down: with a count of 2, the last thing that fits goes to
	// slot 1 and the one before it to slot 0. If too few fit, the lowest slots keep what they had.
	for(size_t i = owned.size(); i-- > 0 && count > 0;)
		if(fits(*owned[i]))
			slots[size_t(--count)] = owned[i]->InstanceId;
}

} // namespace

SampleFleet::SampleFleet()
{
	// The tables come first, as the inventory is picked from them; the commander below comes from
	// the inventory in turn.
	LoadPackagedTables(tables);
	FillInventory();
	BattleType = ::BattleType::BattleFront;
	FleetData = std::make_shared<::FleetData>(::FleetData::MakeEmpty());
	FleetData->ShipPosition_X[0] = kFrontColumn;
	FleetData->Commander = player.CommanderDataList[0]->Index;
	for(int i = 0; i < kConsumables; i++) {
		FleetConsumableList.push_back(Pick(tables.ConsumableStatusList, i).Index);
		FleetConsumableLevel.push_back(kLabLevel);
	}
	for(int i = 0; i < kSynergies; i++) {
		FleetSynergyList.push_back(Pick(tables.SynergyStatusList, i).Index);
		FleetSynergeStack.push_back(2);
	}
	// Set at the end, so that nobody is handed a half-filled fleet.
	s_Held = this;
	SetHeldBattle([] { return s_Held; });
}

SampleFleet::~SampleFleet() { s_Held = nullptr; }

void SampleFleet::FillInventory()
{
	for(int i = 0; i < kParts; i++) {
		auto part = player.PartList.emplace_back(std::make_shared<PossessionPart>());
		part->InstanceId = Id("PART", i);
		part->Index = Pick(tables.PartStatusList, i).Index;
		part->Grade = 4;
		part->Level = 5;
	}
	for(int i = 0; i < kCrews; i++) {
		auto crew = player.CrewList.emplace_back(std::make_shared<PossessionCrew>());
		crew->InstanceId = Id("CREW", i);
		crew->Index = Pick(tables.CrewStatusList, i).Index;
		crew->Proficiency = kProficiency;
	}
	for(int i = 0; i < kModules; i++) {
		auto module = player.ModernizationList.emplace_back(std::make_shared<ModernizationData>());
		module->InstanceId = Id("MODU", i);
		module->Index = Pick(tables.ModernizationStatusList, i).Index;
		module->Grade = 3;
		for(int extra = 1; extra <= 2; extra++) {
			// The two extras come from the rows that follow the module's own, going round at the
			// end of the table.
			const ModernizationStatus &row = Pick(tables.ModernizationStatusList, i + extra);
			module->ModList.push_back(std::make_shared<ModernizationModData>(
			        ModernizationModData{false, 1, row.Category, row.Type, row.ValueType, row.Grade[0]}));
		}
	}
	for(const auto &research : tables.WarEffortStatusList)
		player.BuildingData.NavalCommandData.WarEffortList.push_back(research->Index);
	auto commander = player.CommanderDataList.emplace_back(std::make_shared<CommanderData>());
	commander->Index = Pick(tables.CommanderStatusList, 0).Index;
	commander->Proficiency = kProficiency;
}

Ref<PossessionShip> SampleFleet::Fit(const std::string &index, int level)
{
	auto ship = std::make_shared<PossessionShip>("Ship", index, level);
	const O_ShipSpecStatus &type = *FindIndex(tables.ShipSpecStatusList, index);
	// A ship with a flight deck carries the aircraft of her type, as many as both lists have room
	// for; another searches the player's parts. The index has to be in the table.
	if(type.FlightDeck.UseCheck)
		for(size_t i = 0; i < std::min(type.FlightDeck.Aircraft.size(), ship->EquipList.size()); i++)
			ship->EquipList[i] = type.FlightDeck.Aircraft[i];
	else
		Take(player.PartList, ship->EquipList, kEquipSlots, [&](const PossessionPart &part) {
			const O_PartStatus &row = *FindIndex(tables.PartStatusList, part.Index);
			// Whatever is neither BB nor CL is fitted by the DD column.
			return ship->Category == "BB" ? row.EquipBB : ship->Category == "CL" ? row.EquipCL : row.EquipDD;
		});
	// With 300 crews that all fit, slots 1 and 0 get numbers 299 and 298. Nothing leaves the
	// inventory, so the next ship gets the same ones.
	Take(player.CrewList, ship->CrewList, kCrewSlots, [](const PossessionCrew &) { return true; });
	Take(player.ModernizationList, ship->ModernizationList, kModuleSlots, [&](const ModernizationData &module) {
		const std::string &equip = FindIndex(tables.ModernizationStatusList, module.Index)->Equip;
		return equip == ship->Category || equip == "All" || equip.empty();
	});
	// The loop runs to the end, so the last paint for this ship wins.
	for(const auto &paint : tables.CamouflageStatusList)
		if(paint->ShipIndex == index)
			ship->EquipCamouflage = paint->Index;
	ship->EquipFlag = Pick(tables.FlagStatusList, 0).Index;
	ship->EquipSignal = Pick(tables.SignalStatusList, 0).Index;
	// She takes the place of a ship fitted earlier, as flagship and in both lists.
	FleetData->ShipList[0] = FleetData->FlagShipID = ship->InstanceId;
	FleetShipList = {ship};
	return ship;
}
