#pragma once
// The cards of everything that is collected (content/ui/card/), filled from a row of the tables and, for
// what the player owns, from its record. They only draw: taps are the caller's, no record changes, and
// they need no lobby. `isFleetUI` asks for the badge of the fleet in which something serves.

#include "core/game.h"

class O_CalculateShip;
struct CommanderData;
struct ConsumableStatus;
struct MaterialData;
struct MaterialStatus;
struct ModernizationData;
struct ModernizationStatus;
struct O_AircraftSpecStatus;
struct O_CrewStatus;
struct O_FlightDeckSpec;
struct O_PartStatus;
struct PossessionCrew;
struct PossessionPart;
struct PossessionShip;

// --- What the player owns
void ShipFrameSetting(Obj Frame, const O_CalculateShip &calculateShip, const PossessionShip &possessionShip, bool isFleetUI);
void CarrierFrameSetting(Obj Frame, const O_CalculateShip &calculateShip, const PossessionShip &possessionCarrier,
                         bool isFleetUI);
void CommanderFrameSetting(Obj Frame, const CommanderData &commanderData, bool isFleetUI);
// A record without an id stands for a crew that is not owned.
void CrewFrameSetting(Obj Frame, const O_CrewStatus &crewStatus, const PossessionCrew &possessionCrew, bool isFleetUI);
void PartFrameSetting(Obj Frame, const O_PartStatus &partsStatus, const PossessionPart &possessionPart);
// Without a module, one of that grade.
void ModernizeFrameSetting(Obj Frame, const ModernizationStatus &modernizationStatus, const ModernizationData *modernizationData,
                           int Grade = 0);
// Also fills the small card "goods".
void MaterialFrameSetting(Obj Frame, const MaterialStatus &materialStatus, const MaterialData &materialData);

// --- The same from the record alone; its row or its calculation is looked up.
void ShipFrameSetting(Obj Frame, const PossessionShip &possessionShip, bool isFleetUI);
void CarrierFrameSetting(Obj Frame, const PossessionShip &possessionCarrier, bool isFleetUI);
void CrewFrameSetting(Obj Frame, const PossessionCrew &possessionCrew, bool isFleetUI);
void PartFrameSetting(Obj Frame, const PossessionPart &possessionPart);
void ModernizeFrameSetting(Obj Frame, const ModernizationData &modernizationData);
void MaterialFrameSetting(Obj Frame, const MaterialData &materialData);

// --- Rows of the tables
void ShipFrameSetting(Obj Frame, const std::string &Index);
void CarrierFrameSetting(Obj Frame, const std::string &Index);
void AircraftFrameSetting(Obj Frame, const O_AircraftSpecStatus &aircraftSpecStatus);
void CrewFrameSetting(Obj Frame, const O_CrewStatus &crewStatus, int Proficiency); // 0 hides the proficiency
void PartFrameSetting(Obj Frame, const O_PartStatus &partsStatus, int Grade);      // 0: of any grade
void MaterialFrameSetting(Obj Frame, const MaterialStatus &materialStatus);

// The marks below `group`, one for each synergy among the ships of that fleet; a tap on one explains it.
void ShowFleetSynergies(const Obj &group, int fleet);

// --- Words that cards share with the screens around them
std::string MaterialName(const MaterialStatus &material);
std::string MaterialDescription(const MaterialStatus &material); // of a consumable at the level that the player has researched
std::string CarrierTier(int grade);
std::string LevelText(int level);
std::string ShipNameOf(const std::string &index);                                         // empty when the tables lack her
std::string SquadronName(const O_AircraftSpecStatus &type, const O_FlightDeckSpec &deck); // with its size on that deck
std::string ConsumableEffect(const ConsumableStatus &consumable, int level);
