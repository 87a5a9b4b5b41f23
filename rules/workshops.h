#pragma once
// The laboratory and the factory: levels of consumables, the analysis of a ship, and the making of plates and
// consumables. Works on the records in force. A change that answers false has changed nothing.

#include <array>

#include "core/records/catalogue.h"
#include "rules/price.h"
#include "rules/writes.h"

constexpr WriteKind kConsumableLevelWrite{"Lab", "ConsumableLevelUp"};  // "TargetIndex", "StartTime"
constexpr WriteKind kAnalysisStartWrite{"Lab", "AnalysisStart"};        // "TargetId", "StartTime"
constexpr WriteKind kAnalysisConfirmWrite{"Lab", "AnalysisConfirm"};    // "EndTime"
constexpr WriteKind kPlatesWrite{"Factory", "Produce_Plate"};           // "TargetList", "Count", "StartTime"
constexpr WriteKind kConsumablesWrite{"Factory", "Produce_Consumable"}; // "TargetIndex", "Count", "StartTime"

// --- The laboratory
constexpr int kTopConsumableLevel = 10;

int LevelOfConsumable(const std::string &index);                // 1 at least
Price ConsumableLevelPrice(const ConsumableStatus &consumable); // books, prium, lenium; all 0 at the top
bool RaiseConsumable(const std::string &index, DateTime utcNow);

int AnalysisSeconds(int grade);
Records<ModernizationStatus> AnalysisCandidates(std::string_view category);
bool StartAnalysis(const std::string &shipId, DateTime utcNow); // its result is the back end's draw
bool IsAnalysisDone(DateTime utcNow);                           // over, and its result known
bool HasRoomForModule();
bool FinishAnalysis(DateTime utcNow); // the ship is gone; the module comes from the back end

// --- The factory. Both productions give their account experience.
constexpr std::array<int, 3> kPlateBatches{6, 8, 10};

using FactoryOdds = std::array<float, 3>; // percent, in the order of the lists above
FactoryOdds PlateGradeOdds();
FactoryOdds PlateBatchOdds();
Price PlatePrice(int units, DateTime utcNow); // stone, wood, supplies
int AffordableUnits(const ResourcePrice &unit);
OrderedMap<int> DrawPlates(int units);
bool ProducePlates(int units, const OrderedMap<int> &plates, DateTime utcNow);

ResourcePrice ConsumablePrice(int units, DateTime utcNow);
int MostConsumableUnits(DateTime utcNow); // by the price without the laboratory's reduction
int ConsumableYield(int units);
bool ProduceConsumables(const std::string &index, int units, DateTime utcNow);
