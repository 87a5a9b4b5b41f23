#pragma once
// Cargo runs: which lines the player has, what a run brings, and its way from departure to unloading. Works on the
// records in force. A change that answers false has changed nothing.

#include <array>

#include "core/records/facilities.h"
#include "rules/price.h"
#include "rules/writes.h"

constexpr WriteKind kTrainUnlockWrite{"TrainStation", "TrainUnlock"};
constexpr WriteKind kTrainStartWrite{"TrainStation", "TrainStart"};   // "Slot", "Type", "StartTime", "Time", "Ratio", "DataReset"
constexpr WriteKind kTrainEndWrite{"TrainStation", "TrainEnd"};       // "Slot", "EndTime", "isAds", "isRestart"
constexpr WriteKind kTrainCancelWrite{"TrainStation", "TrainCancel"}; // "Slot"

constexpr int kPremiumTrainLine = 3, kPremiumLineLevel = 8; // the station's level that opens it
constexpr int kTrainAdFactor = 3, kTrainExperience = 2;
constexpr std::array<int, 4> kTrainTimes{7200, 14400, 28800, 43200};
constexpr std::array<const char *, 3> kCargoTypes{"GoldMaterial", "PriumLenium", "Other"};

int CargoOf(std::string_view type); // its place among the types
int TimeStepOf(int seconds);        // any other time counts as the longest

bool IsLineOpen(int line);
const TrainData *RunOf(int line); // null while the line is idle
bool HasArrived(const TrainData &run, DateTime utcNow);

Price NextLinePrice();
bool UnlockLine(DateTime utcNow);

// The run's two resources, without boost and ad.
Price PlainCargo(int line, const TrainData &run);
Price ArrivedCargo(int line, const TrainData &run, bool isAds, DateTime utcNow);
// False while the store of something that it would bring is full.
bool HasRoomForCargo(const TrainData &run);

bool StartRun(int line, const TrainData &run);
// Also beyond the stores' caps. The account's experience is left to the caller.
bool UnloadRun(int line, bool isAds, bool isRestart, DateTime utcNow);
bool CancelRun(int line);
