#pragma once
// What a player owns and arranges: ships, parts, crews, commanders, modules, tactics, fleets.
//
// Empty slots hold "0" in a ship's part and crew lists and in fleets, and the empty text in
// module slots. Fleets count from 1 in a ship's and a commander's Fleet (0: none).
// How these records grow is written in specs/, what that costs in rules/.

#include "core/records/common.h"

// A set of orders for the tactical AI, from the tables or made by the player.
struct TacticsStatus {
	std::string Index;
	std::string Category; // "Warship" for ships, "Squadron" for fleets
	std::string Name = "C";
	std::string Description;
	std::vector<std::string> Shiptype;
	std::string Priority;
	std::string Distance;

	TacticsStatus() = default;
	explicit TacticsStatus(const std::string &type); // one made by the player
};

struct PossessionShip {
	std::string InstanceId;
	std::string Index;
	std::string Category;
	int Grade = 0;
	bool isLock = false; // safe from being dismantled
	int Fleet = 0;
	int Level = 0;
	int Experience = 0;
	int Completeness = 0; // 1 to 5
	float HullStress = 0; // percent
	int EquipMax = 0;
	std::vector<std::string> EquipList; // parts, or a carrier's aircraft types
	int CrewMax = 0;
	std::vector<std::string> CrewList;
	std::vector<std::string> ModernizationList;
	std::string EquipCamouflage;
	std::string EquipSignal;
	std::string EquipFlag;
	std::string Tactics; // "Custom" for its own
	TacticsStatus CustomTactics;
	// Not stored: what the last battle gave, until the result screen has shown it.
	int levelDelta = 0;
	int expDelta = 0;

	PossessionShip() = default;
	PossessionShip(const std::string &id, const std::string &index, int level); // nobody's: enemies, bots, previews
	void LevelUp(int gainExp);
	int LevelUpCheck();
	int ExpUpCheck();
	void HullStressRefresh(float delta);
	float HullStressDebuff() const;
};

struct PossessionPart {
	std::string InstanceId;
	std::string Index;
	std::string Category;
	bool isLock = false;
	int Grade = 0;
	int Level = 0;
	int Experience = 0;
	int EnhanceLevel = 0;
	std::string EquipShipID; // "0" when on no ship
	DateTime PurchaseDate;
	DateTime LastUpdateDate;
};

struct PossessionCrew {
	std::string InstanceId;
	std::string Index;
	bool isLock = false;
	int Proficiency = 0;
	int Experience = 0;
	std::string EquipShipID; // "0" when on no ship
	// Not stored: the values before the last battle.
	int lastProficiency = 0;
	int lastExp = 0;

	PossessionCrew() = default;
	PossessionCrew(const std::string &index, const std::string &instanceid); // newly obtained
	void ProficiencyUp(int gainExp);
	int ProficiencyUpCheck() const { return Proficiency - lastProficiency; }
};

struct CommanderData {
	std::string Index;
	int Fleet = 0;
	int Proficiency = 0;
	int Experience = 0;
	// Not stored: the values before the last battle.
	int lastProficiency = 0;
	int lastExp = 0;

	void ProficiencyUp(int gainExp);
	int ProficiencyUpCheck() const { return Proficiency - lastProficiency; }
};

// Whom a carrier's squadrons go for.
struct CVTacticsData {
	std::string Index;
	std::vector<std::string> FighterTarget{"Irrelevant", "F", "TB", "DB"};
	std::vector<std::string> TorpedoTarget{"Irrelevant"};
	std::string TorpedoPriority = "Close";
	std::vector<std::string> DiveTarget{"Irrelevant"};
	std::string DivePriority = "Close";
};

struct ModernizationModData {
	bool isLock = false;
	int Grade = 0;
	std::string Category;
	std::string Type;
	std::string ValueType;
	float Value = 0;
};

struct ModernizationData {
	std::string Index;
	std::string InstanceId;
	bool isLock = false;
	std::string EquipShipId; // empty when on no ship
	int Grade = 0;
	Records<ModernizationModData> ModList;

	// A copy has lines of its own.
	ModernizationData() = default;
	ModernizationData(const ModernizationData &origin);
	ModernizationData &operator=(const ModernizationData &origin) { return *this = ModernizationData(origin); }
	ModernizationData &operator=(ModernizationData &&) = default;
	Ref<ModernizationData> Clone() const { return std::make_shared<ModernizationData>(*this); }
};

// Slot 0 is the carrier's, 1 to 6 are the warships'. Empty slots stand at -1, -1.
struct FleetData {
	std::string FlagShipID;
	std::string Commander;
	std::string FormationTactics;
	std::vector<std::string> ConsumableList;
	std::vector<std::string> ShipList;
	std::vector<int> ShipPosition_X;
	std::vector<int> ShipPosition_Y;
	TacticsStatus CustomTactics;
	// Not stored.
	Ref<PossessionShip> checkShip; // the ship that the last EmptyCheck found

	static constexpr int kConsumables = 3, kSlots = 7;
	static FleetData MakeEmpty(); // a fleet as the player first gets it
	// True when no slot holds a warship that the player owns.
	bool EmptyCheck();
};

// How often each tip of the loading screen was seen.
struct ToolTipStatus {
	int OpenNumber = 0;
	std::vector<int> ViewCount;

	void OpenCheck(int openCount, int tooltipNum);
};
