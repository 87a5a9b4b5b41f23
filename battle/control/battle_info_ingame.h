#pragma once
// The record of one battle, handed from the screen that launches it to the battle and on to the result panels: its
// mode, level, objective and fleet, and afterwards what it earned. The loading screen holds it across the scene
// changes. A sortie and a Bermuda run keep one record for all their battles, so its totals are the run's.
//
// A set-up that finds its tables wanting throws DataError. Written in one file a concern: battle_info_ingame,
// battle_fleet, battle_settlement. The arithmetic lies in rules/battle_earnings.h, where the back end finds it too.
#include "battle/control/battle_partners.h"
#include "core/records/battle_modes.h"
#include "core/records/facilities.h"
#include "rules/escort.h"
#include "specs/reward_spec.h"
#include "specs/surroundings.h"

class LegionUnitGroupInfo;
class Manager_Game;
class UnitControl;
struct BattleDeeds;

class BattleInfo_Ingame : public BattleInfo_Fleet, public std::enable_shared_from_this<BattleInfo_Ingame> {
public:
	// --- Mode and opponent. BattleType, FleetData and the fleet's ships, synergies and consumables are the base's.
	std::string TutorialIndex;      // "Tutorial_000" in the first tutorial's battles
	bool TutorialReadyStart = true; // false: the tutorial's dialog starts the battle, not the ready panel
	Ref<O_BattleFront> BattleFront;
	Ref<O_BattleDaily> BattleDaily; // an exercise or a Bermuda run
	Ref<O_BattleEscort> BattleEscort;
	Ref<PvpFleetInfo> BattlePVP;
	bool BattlePvp_Placement = false;
	Ref<FortressEncounter> BattlePVE;
	const FortressSide *BattlePVE_Ally = nullptr, *BattlePVE_Enemy = nullptr; // its two sides
	::DifficultyType DifficultyType = ::DifficultyType::Normal;
	bool LevelCustom = false; // the level brings the player's ships: nothing is earned

	// --- Level and objective
	Ref<O_BattleFront_Path> LevelPath;
	Ref<StageLevelStatus> LevelStatus; // a copy of its own
	std::string StartDialog, EndDialog;
	Legion ObjectiveTargetLegion = Legion::Neutral;
	StageLevel_ObjectiveType ObjectiveTargetType = StageLevel_ObjectiveType::None;
	std::string ObjectiveInfo;

	// --- Result
	bool AbandonCheck = false;
	ObjectiveResultType ResultType = ObjectiveResultType::Checking;
	bool LastBattle = false; // at the route's destination
	int BattleCount = 0;     // won in this run

	// --- The fleet. Its ships and crews are the player's own records.
	int FleetNum = -1;
	Ref<CVTacticsData> FleetCVTactics;
	std::vector<float> FleetHullStressDelta; // by slot
	std::vector<int> FleetShipExp;           // by slot
	Records<PossessionCrew> FleetCrewList;
	std::vector<int> FleetCrewExp;
	int FleetLeaderNum = -1;
	int FleetPremiumCount = 0;
	RewardSpecStatus RewardSpec;
	bool FleetMain = false; // damage is carried from battle to battle
	std::vector<int> FleetMain_HP = std::vector<int>(::FleetData::kSlots, -1);

	// --- What was earned
	int TotalShipExp = 0, TotalCrewExp = 0;
	std::vector<std::string> RewardIndex;
	std::vector<int> RewardCount;
	int GoldCount = 0, PriumCount = 0, LeniumCount = 0, WreckCount = 0;
	bool WreckRefresh = false; // a wreck was found in the last battle
	int BattleStarCount = 0;
	DateTime BattleEndTime;
	int DestroyEnemyCount = 0;

	// --- An exercise, by route
	std::vector<int> RewardCheck_BasicValue, RewardCheck_BasicCount;
	int RewardCheck_BasicValueTotal = 0, RewardCheck_BasicCountTotal = 0;
	std::string Reward_BasicIndex, Reward_BasicInfo;
	int Reward_Basic = 0;
	std::vector<int> RewardCheck_BonusValue, RewardCheck_BonusCount;
	int RewardCheck_BonusValueTotal = 0, RewardCheck_BonusCountTotal = 0;
	std::string Reward_BonusIndex, Reward_BonusInfo;
	int Reward_Bonus = 0;

	// --- A Bermuda run
	int ContainerCount = 0, KeyCount = 0, ShipExpCount = 0, CrewExpCount = 0;
	std::string BermudaReward;

	// --- An escort
	Ref<::EscortData> EscortData;
	int BattleEscort_Risk = 0, BattleEscort_Count = 0, BattleEscort_FinalExp = 0;
	OrderedMap<int> BattleReward_Escort;
	std::vector<std::string> BattleEscort_RewardType; // with "EXP_Warship" last
	std::vector<int> BattleEscort_RewardCount;

	BattleInfo_Ingame() = default;
	BattleInfo_Ingame(Ref<O_BattleFront> battleFront, ::DifficultyType difficulty, bool levelCustom);
	explicit BattleInfo_Ingame(Ref<O_BattleDaily> battleDaily);
	explicit BattleInfo_Ingame(Ref<O_BattleEscort> battleEscort);
	explicit BattleInfo_Ingame(const PvpFleetInfo &enemy);
	explicit BattleInfo_Ingame(const FortressEncounter &pveInfo);

	// --- The level, by mode
	void SetBattleFrontInit(const std::string &levelIndex);
	void SetBattleDailyInit();
	void SetBattleEscortInit();
	void SetBattlePvpInit(const BattlePvp_LevelStatus &levelStatus);
	void SetBattlePveInit(const BattlePvp_LevelStatus &levelStatus);

	std::string GetBGM() const;
	int GetDifficultyValue() const { return int(DifficultyType); }
	bool IsDaily() const { return BattleType >= ::BattleType::Daily01 && BattleType <= ::BattleType::Daily03; }
	bool IsFirstTutorialFront() const;

	// --- The fleet, after the level. A number below 0 takes the level's own ships.
	void SetFleet(int fleetNum, bool main);
	int GetFleetHP(int num, int value); // what the ship in that slot starts with, of her full value; 0: lost before
	void SetFleetResultHP(int num, const UnitControl &unit);

	// --- Settlement, in the battle
	// False when it lacks its player, its escort or an exercise's groups: then nothing is earned and nothing told.
	bool CanSettle(const Manager_Game &game) const;
	void SetResult_RewardSpec(const LegionUnitGroupInfo &groupInfo);
	void SetResult_BattleFront(ObjectiveResultType objectiveResult, bool abandonCheck);
	void SetResult_BattleDaily(ObjectiveResultType objectiveResult, bool abandonCheck);
	void SetResult_Bermuda(ObjectiveResultType objectiveResult, bool abandonCheck);
	void SetResult_Escort(ObjectiveResultType objectiveResult, bool abandonCheck);
	Routine SetResult_Pvp(ObjectiveResultType objectiveResult, bool abandonCheck);
	void SetResult_Pve(ObjectiveResultType objectiveResult, bool abandonCheck) { TakeResult(objectiveResult, abandonCheck); }
	void TakeResult(ObjectiveResultType objectiveResult, bool abandonCheck); // the outcome and nothing else
	void SetResult_DestroyShip(int cv, int bb, int cl, int dd, int ss);
	void SetResult_FleetConsumable();
	void SetResult_DockyardCarrier();

	// --- Settlement, afterwards
	void SetResult_BattleFront_ClearLocal();  // when the sortie's result has been shown
	void SetResult_BattleEscort_ClearLocal(); // on the way home
	void SetResult_Firebase() const;

	int GetCurrentTotalShipExp() const;
	int GetCurrentTotalCrewExp() const;

private:
	// --- battle_info_ingame.cpp
	void SetObjective(const std::string &key);
	void SetDialogs();
	void SetExerciseLevel();
	void SetBermudaLevel();
	void SetDuelLevel(const BattlePvp_LevelStatus &levelStatus, int opponents);

	// --- battle_fleet.cpp
	void SetOwnFleet(int fleetNum, bool main);
	void SetLevelFleet();
	void SetFleetConsumable();
	void SetFleetPremium();
	void Refresh_Fleet();
	void HandBackSurvivability() const;

	// --- battle_settlement.cpp
	bool IsWon() const { return ResultType == ObjectiveResultType::Success; }
	BattleDeeds Deeds() const;
	void Refresh_Player() const;
	void Refresh_Reward(const std::string &index, int count);
	void ReportBattleEvents() const;
	void SetResult_BattleFront_Exp();
	void SetResult_BattleFront_Reward();
	void CountRoutes();
	void Refresh_Reward_Bermuda();
	void Refresh_Reward_Escort();
	WriteValues FleetReport() const;
	WriteValues FrontReport() const;
	void Report(WriteKind kind, const WriteValues &values) const;
	void OweCredit();
	bool TakeCredit();

	bool m_Owed = false; // the back end has been told of something that the game has yet to credit
};

// Each synergy that these ships have, in the order of the slots, and how many of them have it.
void CountSynergies(const Records<PossessionShip> &ships, std::vector<std::string> &synergies, std::vector<int> &stacks);
