#pragma once
// Who and what serves where: the slots of ships, the places of the academy, and the mods of modules. Works on the
// records in force. Each change answers false, and changes nothing, when the rules forbid it.
//
// A write about slots states all of them, and a newer one takes its place at the queue's end. So the back end may
// hear of an item's new place before it hears that the item left the old one: it is taken from wherever it is.

#include "core/records/owned.h"
#include "rules/writes.h"

constexpr WriteKind kPartChangeWrite{"Ship", "PartChange"};            // "TargetID", "TargetList"
constexpr WriteKind kCrewChangeWrite{"Ship", "CrewChange"};            // the same
constexpr WriteKind kModuleChangeWrite{"Ship", "ModernizationChange"}; // the same
constexpr WriteKind kAircraftChangeWrite{"Carrier", "AircraftChange"}; // "TargetIndex", "TargetList"
constexpr WriteKind kTrainingWrite{"Academy", "TrainingChange"};       // "TrainingList"
constexpr WriteKind kPartLockWrite{"Part", "PartLock"};                // "TargetID", "isLock"
constexpr WriteKind kCrewLockWrite{"Academy", "CrewLock"};             // the same
constexpr WriteKind kModuleLockWrite{"Modernization", "Lock"};         // the same
constexpr WriteKind kModLockWrite{"Modernization", "ModLock"};         // "TargetID", "Slot", "isLock"
constexpr WriteKind kModChangeWrite{"Modernization", "ModChange"};     // "TargetID", "Slot", "ResourceID"
constexpr WriteKind kModuleDiscardWrite{"Modernization", "Discard"};   // "TargetID"

struct O_PartStatus;
struct ModernizationStatus;

using SlotList = std::vector<std::string>;
constexpr int kModuleSlots = 5; // of every ship

// --- Slots. `slots` is the ship's whole list as it is to be; she is calculated again.
bool IsOnEscort(const PossessionShip &ship); // her slots stay as they are meanwhile
bool CanCarry(const std::string &shipCategory, const O_PartStatus &part);
bool CanCarry(const std::string &shipCategory, const ModernizationStatus &module);
bool FitParts(const std::string &shipId, const SlotList &slots);
bool FitCrews(const std::string &shipId, const SlotList &slots);
bool FitModules(const std::string &shipId, const SlotList &slots);
bool LoadAircraft(const std::string &carrierId, const SlotList &slots);

// --- The academy
int TrainingPlaces();
bool SetTraining(const std::vector<std::string> &crewIds);

// --- Modules
constexpr int kMods = 3;
float ModuleEffect(const ModernizationData &module); // its own, by its grade
ModernizationModData *FindMod(const std::string &moduleId, int slot);
// The mod becomes a tenth of the effect of another module, which is used up.
bool ChangeMod(const std::string &moduleId, int slot, const std::string &consumedId);
bool DiscardModule(const std::string &id);
