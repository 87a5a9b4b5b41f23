#pragma once
// What the battle modes are made of: the tables' rows, and the copies (O_) that the game reads.

#include "core/records/enums.h"

// --- Rows

struct BattleFront_Path {
	std::string Index;
	int Number = 0;
	std::string Type; // "Destination", "Empty", "BattleArea", "MissionArea", "Replenishment" or "ReplaceSquadron"
	std::string StartDeploy;
	std::string Scene;
	std::string Level;
	std::vector<int> NextNumber; // 0: no link
	std::string MissionText;
	std::string BGM;
};

struct BattleFront_Reward {
	int Gold = 0;
	int Prium = 0;
	int Lenium = 0;
	float WreckChance = 0;
	int WreckMax = 0;
};

struct BattleFront {
	std::string Index;
	std::string Name;
	std::string Description;
	std::string Objective;
	std::string Background;
	std::string Normal;
	Records<BattleFront_Path> NormalArea;
	std::string NormalRange;
	int NormalLevel = 0;
	int NormalBattleScore = 0;
	std::string Hard;
	Records<BattleFront_Path> HardArea;
	std::string HardRange;
	int HardLevel = 0;
	int HardBattleScore = 0;
	std::string Impossible;
	Records<BattleFront_Path> ImpossibleArea;
	std::string ImpossibleRange;
	int ImpossibleLevel = 0;
	int ImpossibleBattleScore = 0;
	BattleFront_Reward Reward;
	int Exp = 0;
	std::vector<std::string> DialogIndex;
};

// A designer's row, from which a BattleFront is made. Areas are the keys of their nodes.
struct BattleFront_Main {
	std::string Index;
	std::string Name;
	std::string Description;
	std::string Objective;
	std::string Background;
	std::string Normal;
	std::string NormalArea;
	std::string Hard;
	std::string HardArea;
	std::string Impossible;
	std::string ImpossibleArea;
	BattleFront_Reward Reward;
	int Exp = 0;
	std::vector<std::string> DialogIndex;
};

// Basic and Bonus: the reward a unit achieved on each of the three objectives.
struct BattleDaily_Reward {
	std::string Goal;
	std::string Total;
	std::string BasicTargetInfo;
	std::string BasicObject;
	std::string BasicObjectCount;
	int BasicTargetCount = 0;
	int BasicAreaCount = 0;
	std::string BonusTargetInfo;
	std::string BonusObject;
	std::string BonusObjectCount;
	int BonusTargetCount = 0;
	int BonusAreaCount = 0;
	std::string BasicIndex;
	std::string BonusIndex;
	std::vector<int> Basic;
	std::vector<int> Bonus;
};

struct BattleDaily_BermudaReward {
	float ContainerRate = 0;
	float KeyRate = 0;
	int Gold = 0;
	int Prium = 0;
	int Lenium = 0;
	float WreckChance = 0;
	float UpRate = 0;
};

struct BattleDaily {
	std::string Index;
	std::string Name;
	std::string Description;
	float Time = 0;
	BattleDaily_Reward DailyReward;
	std::string Difficulty;
	int EnemyLevel = 0;
	int GradeMin = 0;
	int GradeMax = 0;
	int ShipExp = 0;
	int ShipAdditionalExp = 0;
	int CrewExp = 0;
	int CrewAdditionalExp = 0;
	BattleDaily_BermudaReward BermudaReward;
	int UnlockDiamond = 0;
	std::string Scene;
};

struct BattleEscort {
	int Chapter = 0;
	int Stage = 0;
	int PlayerLevel = 0;
	int UnlockPrice = 0;
	std::string Level;
	std::string Scene;
	int EnemyLevel = 0;
};

// --- Copies

struct O_BattleFront_Path {
	int Number = 0;
	std::string Type;
	std::string StartDeploy;
	std::string Scene;
	std::string Level;
	std::vector<int> NextNumber; // only real links
	std::string MissionText;
	std::string BGM;

	O_BattleFront_Path() = default;
	explicit O_BattleFront_Path(const BattleFront_Path &origin);
};

struct O_BattleFront_Reward : BattleFront_Reward {
	float DifficultyRate(DifficultyType gameDifficulty) const;
};

struct O_BattleFront {
	std::string Index;
	std::string Name;
	std::string Description;
	std::string Objective;
	std::string Background;
	// By difficulty.
	std::vector<std::string> DifficultyPrefab;
	std::vector<std::string> DifficultyRange;
	std::vector<int> DifficultyLevel;
	std::vector<int> DifficultyBattleScore;
	Records<O_BattleFront_Path> NormalPath;
	Records<O_BattleFront_Path> HardPath;
	Records<O_BattleFront_Path> ImpossiblePath;
	O_BattleFront_Reward Reward;
	int Exp = 0;
	std::vector<std::string> DialogIndex;

	O_BattleFront() = default;
	explicit O_BattleFront(const BattleFront &origin);
	// The route's first node that is fought on this stage layout; none when there is none.
	Ref<O_BattleFront_Path> GetPath(int difficulty, const std::string &levelIndex) const;
};

struct O_BattleDaily_Reward : BattleDaily_Reward {
	// The reward for what was achieved on each objective.
	int GetDailyReward_Basic(const std::vector<int> &check) const;
	int GetDailyReward_Bonus(const std::vector<int> &check) const;
};

struct O_BattleDaily_BermudaReward : BattleDaily_BermudaReward {};

struct O_BattleDaily {
	std::string Index;
	std::string Name;
	std::string Description;
	float Time = 0;
	std::vector<int> DailyLevel{15, 45, 75}; // the marks on the fleet panel
	O_BattleDaily_Reward DailyReward;
	std::string Difficulty;
	int EnemyLevel = 0;
	int GradeMin = 0;
	int GradeMax = 0;
	int ShipExp = 0;
	int ShipAdditionalExp = 0;
	int CrewExp = 0;
	int CrewAdditionalExp = 0;
	O_BattleDaily_BermudaReward BermudaReward;
	int UnlockDiamond = 0;
	std::string Scene;

	O_BattleDaily() = default;
	explicit O_BattleDaily(const BattleDaily &origin);
};

struct O_BattleEscort {
	std::string Index; // "BattleEscort_2_5" for chapter 2, stage 5
	int Chapter = 0;
	int Stage = 0;
	int PlayerLevel = 0;
	int UnlockPrice = 0;
	std::string Level;
	std::string Scene;
	int EnemyLevel = 0;

	O_BattleEscort() = default;
	explicit O_BattleEscort(const BattleEscort &origin);
};
