/*
 * Holds plain tables that the rules read and that carry no logic of their own. Each facility has a
 * struct, and BuildingStatus gathers them; it is a member of GameTables beside ShipTable,
 * PartTable and ExpTable, so a value is reached by a path such as
 * Tables().BuildingStatus.DockyardStatus.Slot. Most values are lists picked by position, while
 * single numbers hold for every level. Nearest can read such a list past its end: with three
 * entries, position 5 is clamped to 2 and gives the last one.
 */
#pragma once
// What the facilities cost and yield. Lists run by level unless a row says otherwise.

#include "core/records/common.h"

// One position across the five lists describes one step, so they have to grow together. Nothing in
// the struct checks that they are equally long.
struct BuildingLevelUp {
	std::vector<int> Gold;
	std::vector<int> Stone;
	std::vector<int> Wood;
	std::vector<int> Time;
	std::vector<int> QuickDiamond;
};

// The perks of each branch by their keys, and the price of the first, second and third.
struct WarEffort {
	std::vector<int> Price;
	std::vector<int> SecondPrice;
	std::vector<int> ThirdPrice;
	std::vector<std::string> Policy;
	std::vector<std::string> Strategy;
	std::vector<std::string> Technology;
};

// The only facility table with a BuildingLevelUp of its own; the others in BuildingStatus have
// none. The leading :: on the last two members names the type outside the struct, since inside it
// the member takes over the same name.
struct NavalCommandStatus {
	std::vector<int> FleetLimit;
	std::vector<int> MaterialPerHour;
	::WarEffort WarEffort;
	::BuildingLevelUp BuildingLevelUp;
};

// These are fractional numbers, unlike the whole amounts in most of the cost tables, so a
// calculation with them has to decide where it rounds.
struct EscortBonus {
	std::vector<float> Reward;
	std::vector<float> Time;
	std::vector<float> Experience;
};

struct PortStatus {
	std::vector<int> MaterialStorage;
	std::vector<int> StoneWoodStorage;
	std::vector<float> SupplyTimeReduce;
	std::vector<float> SupplyBonus;
	::EscortBonus EscortBonus;
};

// Unlike the player's TrainStationData, which changes as trains run, this is the same for every
// player. The goods each have a list of their own instead of a key and a count.
struct TrainStationStatus {
	std::vector<int> UnlockPrice;
	std::vector<float> TimeFactor;
	std::vector<int> Gold;
	std::vector<int> Material;
	std::vector<int> Prium;
	std::vector<int> Lenium;
	std::vector<int> Stone;
	std::vector<int> Wood;
};

// The six prices are single numbers and do not depend on a position. They start at zero, so a
// table that was not filled in reads as free of charge.
struct FactoryStatus {
	int PlatePriceStone = 0;
	int PlatePriceWood = 0;
	int PlatePriceMaterial = 0;
	int PlateUpgradeCtoB = 0;
	int PlateUpgradeBtoA = 0;
	int ConsumablePrice = 0;
	std::vector<float> First;
	std::vector<float> Second;
	std::vector<float> TenPlate;
	std::vector<float> EightPlate;
};

// A row with single numbers, found by its Type. As it has no Index, FindIndex does not compile for
// it; FindBy with &ProduceResource::Type does the work.
struct ProduceResource {
	std::string Type;
	int Stone = 0;
	int Wood = 0;
	int Gold = 0;
	int Time = 0;
};

// Here a Type selects the row first and a position in one of the three lists comes second.
// PartPercentageStatus below has no Type, because DockyardStatus holds just one of it.
struct ShipPercentageStatus {
	std::string Type;
	std::vector<float> BattleShip;
	std::vector<float> Cruiser;
	std::vector<float> Destroyer;
};

struct PartPercentageStatus {
	std::vector<float> MainCannon;
	std::vector<float> SubCannon;
	std::vector<float> Torpedo;
	std::vector<float> AntiAir;
	std::vector<float> Armor;
	std::vector<float> Module;
};

struct DisassembleResource {
	std::string Type;
	std::vector<int> Wreck;
	std::vector<int> Gold;
	std::vector<int> TestReport;
};

struct DockyardStatus {
	int QuickProducePrice = 0;
	std::vector<int> OverhaulTime;
	std::vector<float> OverhaulFactor;
	std::vector<int> Slot;
	// The :: is needed because the member has the name of its element type. Without it the name
	// would change its meaning within the struct.
	Records<::ProduceResource> ProduceResource;
	int WreckStone = 0; // gained by each wreck used
	int WreckWood = 0;
	std::vector<float> DailyMainCannon;
	std::vector<float> DailySubCannon;
	std::vector<float> DailyTorpedo;
	std::vector<float> DailyAntiAir;
	std::vector<float> DailyArmor;
	std::vector<float> DailyModule;
	std::vector<float> DailyBattleShip;
	std::vector<float> DailyCruiser;
	std::vector<float> DailyDestroyer;
	Records<ShipPercentageStatus> ShipPercentageStatusList;
	::PartPercentageStatus PartPercentageStatus;
	// Keys and numbers lie in two separate lists, and the struct does not tie their lengths
	// together. Code that walks both has to mind the shorter one.
	std::vector<std::string> CarrierResourceIndex;
	std::vector<int> CarrierResourceCount;
	Records<DisassembleResource> DisassembleResourceList;
};

struct AircraftResearchStatus {
	std::vector<std::string> ResourceIndex;
	std::vector<int> ResourceCount;
};

// The first six lists hold whole numbers and the four after them fractions. PotentialPrium and
// PotentialLenium are therefore float, while ResearchPrium and ResearchLenium are int.
struct LabStatus {
	std::vector<int> ConsumableReduce;
	std::vector<int> ConsumableCount;
	std::vector<int> ResearchBook;
	std::vector<int> ResearchPrium;
	std::vector<int> ResearchLenium;
	std::vector<int> PotentialTime;
	std::vector<float> PotentialTimeFactor;
	std::vector<float> PotentialPowerSource;
	std::vector<float> PotentialPrium;
	std::vector<float> PotentialLenium;
	Records<AircraftResearchStatus> AircraftResearchStatusList;
};

struct AcademyStatus {
	std::vector<int> RecruitTime;
	std::vector<int> BaseProficiency;
	std::vector<int> TrainingSlot;
	std::vector<int> TrainingExperience;
};

// The laboratory stands before the academy here but after it in BuildingData. Match the two
// structs by member name, not by position.
struct BuildingStatus {
	::NavalCommandStatus NavalCommandStatus;
	::PortStatus PortStatus;
	::TrainStationStatus TrainStationStatus;
	::FactoryStatus FactoryStatus;
	::DockyardStatus DockyardStatus;
	::LabStatus LabStatus;
	::AcademyStatus AcademyStatus;
};

// --- Prices and experience

// A list of numbers under a key, such as a ship category.
struct ValueContainer {
	// The key of the entry. FindBy(list, &ValueContainer::Type, key) finds it, and of two entries
	// with the same key the first counts. An unknown key gives an empty reference, which has to be
	// tested before Price is read.
	std::string Type;
	std::vector<int> Price;
};

struct ShipTable {
	Records<ValueContainer> BattlePrice; // supplies for a sortie by category, then by grade from 1
	std::vector<int> OperationRadius;    // carriers, battleships, cruisers, all others
	std::vector<int> ScreenValue;
	Records<ValueContainer> CompletenessResource;
};

// The four lists go by key and then by position, whereas the two prices between grades are single
// numbers for all parts.
struct PartTable {
	Records<ValueContainer> Plate;
	Records<ValueContainer> Prium;
	Records<ValueContainer> Lenium;
	int CtoBPrice = 0;
	int BtoAPrice = 0;
	Records<ValueContainer> Exp;
};

// Part has a list for each key, while Ship and Crew have one list for all.
struct ExpTable {
	std::vector<int> Ship;
	std::vector<int> Crew;
	Records<ValueContainer> Part;
	std::vector<int> FoodResourceExp;
};
