#pragma once
// The goods and the naval command's perks that the code itself speaks of, by the codes under which accounts and tables
// keep them. All goods stand in content/backend/materials.json, all perks in bonuses.json beside it.
//
// Tests write the codes out, so that a wrong one here shows.

#include <array>

// --- Goods
constexpr const char *kGold = "Resource_001";
constexpr const char *kDiamonds = "Resource_002";
constexpr const char *kStone = "Resource_101";
constexpr const char *kWood = "Resource_102";
constexpr const char *kSupplies = "Resource_103";
constexpr const char *kTestReports = "Resource_201";
constexpr const char *kPrium = "Resource_202";
constexpr const char *kLenium = "Resource_203";
constexpr const char *kBooks = "Resource_301";
constexpr const char *kFuel = "Resource_401"; // of test flights
constexpr const char *kPartDrawings = "Resource_501";
constexpr const char *kShipDrawings = "Resource_502";
constexpr const char *kMasterDrawings = "Resource_503";
constexpr const char *kWreck = "Wreck_001";
constexpr const char *kCrate = "Box_001";
constexpr const char *kCrateKey = "Key_001";
constexpr const char *kGoldPaint = "Paint_001";
constexpr const char *kSilverPaint = "Paint_002";
// From the plainest to the finest.
constexpr const char *kFoods[] = {"Resource_302", "Resource_303", "Resource_304", "Resource_305", "Resource_306"};
constexpr std::array<const char *, 3> kPlateGrades{"Plate_001", "Plate_002", "Plate_003"};

// --- Perks, and what each changes
constexpr const char *kShipyardSubsidy = "WarEffort_000";    // the gold for a ship
constexpr const char *kRightOfWay = "WarEffort_001";         // a train's load
constexpr const char *kResearchFund = "WarEffort_002";       // the price of a consumable's research
constexpr const char *kNightShift = "WarEffort_004";         // consumables from an order
constexpr const char *kSupplyLine = "WarEffort_006";         // supplies each hour
constexpr const char *kRecruitingPosters = "WarEffort_007";  // the wait for recruits
constexpr const char *kGoodGalley = "WarEffort_008";         // what crews learn from food
constexpr const char *kNewFurnaces = "WarEffort_009";        // the odds of fine plates
constexpr const char *kFlotillaDrill = "WarEffort_100";      // how destroyers turn
constexpr const char *kEscortContracts = "WarEffort_101";    // an escort's pay
constexpr const char *kEconomicalSteaming = "WarEffort_103"; // the supplies for a sortie
constexpr const char *kForwardBase = "WarEffort_104";        // how far a fleet gets
constexpr const char *kRepairShip = "WarEffort_105";         // repairs between two battles
constexpr const char *kPrizeLaw = "WarEffort_106";           // the campaign's gold
constexpr const char *kConvoySchool = "WarEffort_107";       // an escort's experience
constexpr const char *kOverhaulRoutine = "WarEffort_108";    // an overhaul's time
constexpr const char *kWarCouncil = "WarEffort_109";         // the campaign's experience
constexpr const char *kLoadingTrials = "WarEffort_200";      // how fast main guns fire
