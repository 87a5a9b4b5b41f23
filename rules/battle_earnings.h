#pragma once
// What a battle earns: experience, resources, stars and unlocks. The battle's record applies these rules when it
// is settled, and the back end applies them again to what it is told. Works on the records in force.

#include "core/records/battle_modes.h"
#include "rules/writes.h"
#include "specs/reward_spec.h"

// An open action type is the result, "Success" or "Fail".
constexpr WriteKind kFrontEventWrite{"BattleFrontEvent"};
constexpr WriteKind kFrontExpWrite{"BattleFrontExp", WriteKind::kAny};
constexpr WriteKind kFrontRewardWrite{"BattleFrontReward", "Success"};
constexpr WriteKind kFrontClearWrite{"BattleFrontClear", WriteKind::kAny};
constexpr WriteKind kDailyClearWrite{"BattleDailyClear", WriteKind::kAny};
constexpr WriteKind kBermudaExpWrite{"BermudaExp", WriteKind::kAny};
constexpr WriteKind kBermudaRewardWrite{"BermudaReward", "Success"};
constexpr WriteKind kBermudaClearWrite{"BermudaClear", WriteKind::kAny};
constexpr WriteKind kDestroyShipWrite{"BattleDestroyShip"};
constexpr WriteKind kFleetConsumableWrite{"BattleFleetConsumable"};
constexpr WriteKind kDockyardCarrierWrite{"BattleDockyardCarrier"};
constexpr WriteKind kFirstTutorialWrite{"Tutorial_000"};

// No write tells how many battles a sortie had, so the back end tallies the won ones from each departure on.
constexpr const char *kSortieWins = "SortieWins";

// What the earnings of one battle follow from.
struct BattleDeeds {
	BattleType Type = BattleType::None;
	const O_BattleFront *Front = nullptr;
	int Difficulty = 0;
	const O_BattleDaily *Daily = nullptr; // an exercise's row, or a Bermuda run's
	int DestroyEnemyCount = 0;
	int BattleCount = 0;  // won in the run, this one included
	int Reward_Basic = 0; // of an exercise
	DateTime EndTime;     // decides which boost is in force
};

// --- Experience. In the campaign it shrinks as a level outgrows the stage's, and is gone twenty above it.

int GetShipExp(const BattleDeeds &deeds, int shipLevel);
int GetCrewExp(const BattleDeeds &deeds, int crewLevel);
int GetCommanderExp(const BattleDeeds &deeds, int commanderLevel);

Records<PossessionCrew> CrewsOf(const Records<PossessionShip> &ships);

// What a victory gave.
struct FleetGrowth {
	std::vector<int> ShipExp; // by slot
	std::vector<int> CrewExp; // in the order of CrewsOf
};
FleetGrowth GrowFleet(const BattleDeeds &deeds, const FleetData &fleet, RewardSpecStatus &modifiers); // her commander too
void TrainAcademyCrews();          // every battle of the campaign teaches them, won or lost
int GetPlayerExp(BattleType type); // for each battle of a run that was won
void NotePlayerLevel();            // in the statistics, after every victory

// --- The campaign

struct FrontPay {
	int Gold = 0, Prium = 0, Lenium = 0;
};
FrontPay PayFront(const BattleDeeds &deeds, RewardSpecStatus &modifiers);
float WreckChance(const BattleDeeds &deeds, RewardSpecStatus &modifiers); // in percent

bool IsFrontReached(const O_BattleFront &front);
// Counts a sortie that reached its destination, opens what it opens, and answers whether it brought a new star.
bool ClearFront(const O_BattleFront &front, int difficulty);

const Records<O_BattleFront_Path> &RouteOf(const O_BattleFront &front, int difficulty);
int MostBattles(const Records<O_BattleFront_Path> &route); // on its longest way

void CompleteFirstTutorial();

// --- Exercises and the Bermuda run

// An exercise has three routes, each with a basic and a bonus group. The player's fleet is group 0.
struct Exercise {
	static constexpr size_t kRoutes = 3, kGroups = 1 + 2 * kRoutes;

	const char *Index; // of its row
	BattleType Type;
	const char *Stage; // of its layout
	size_t FirstBasicGroup, FirstBonusGroup;
};
const Exercise *FindExercise(std::string_view index); // null for any other row

// By what was achieved on each route. Pays what is no experience, keeps the best results and uses up an attempt.
void ClearExercise(const O_BattleDaily &row, const std::vector<int> &basicValue, const std::vector<int> &bonusValue);

constexpr int kFirstBlankDigit = 5; // a Bermuda draw is told as one digit, and the lower ones have won
void PayBermuda(int battleCount, bool container, bool key);
void CountBermudaBattle(int destroyed);

// --- After every battle

void CountKills(int cv, int bb, int cl, int dd, int ss);
void UseUpConsumables(const std::vector<std::string> &consumables);
// A victory ("Frontline", "Daily" or "Bermuda") brings the carrier on the slip nearer to her launch. False, and no
// change, when there is none or the dockyard knows no such victory.
bool HastenCarrier(std::string_view victory);

// --- Numbers as the back end is told them. They travel with seven digits, so the game works with those too.

float AsTold(float value);
// The modifiers of experience, "32V0T10V5", and of gold, prium and lenium: the added percent and the added amount.
std::string ExperienceCheck(RewardSpecStatus &modifiers);
std::string RewardCheck(RewardSpecStatus &modifiers);
// False when the text is no such check.
bool ReadExperienceCheck(std::string_view text, RewardSpecStatus &modifiers);
bool ReadRewardCheck(std::string_view text, RewardSpecStatus &modifiers);
// The numbers between the separators; none at all when one of them is no number.
std::vector<float> ReadNumbers(std::string_view text, std::string_view separators);
