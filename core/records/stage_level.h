#pragma once
// A battle map as it was laid out: scenery, sea mines, who starts where and what each group must achieve.
// A battle works on a copy, which has groups of its own, never on the table's entry.

#include "core/records/enums.h"

struct StageLevel_EnvironmentInfo {
	// One entry an object.
	std::vector<std::string> Index;
	std::vector<Vec3> Position;
	std::vector<Quat> Rotation;
	std::vector<Vec3> Scale;
};

struct StageLevel_SeaMineInfo {
	// One entry a mine.
	std::vector<Vec3> Position;
	std::vector<Vec3> Forward;
	std::vector<Vec3> Scale;
};

struct StageLevel_GroupInfo {
	::Legion Legion = ::Legion::Neutral;
	bool Controlable = false; // filled with the player's own fleet
	StageLevel_ObjectiveType ObjectiveType = StageLevel_ObjectiveType::None;
	int ObjectiveCount = 0;
	bool ObjectiveAlarm = false; // its result helps to decide the battle
	bool SpownStay = false;      // holds its position until released
	float SpownDelay = 0;
	int SpownLastCount = 0;
	Vec3 RootPoint{0};
	Vec3 RootForward{0};
	Vec3 WayTargetPoint{0};
	bool WayTargetUse = false;
	int Level = 0;
	float SurvivabilityRate = 0;
	float DamageRate = 0;
	int LeaderNum = 0; // position in Member; -1: none
	// One entry a ship; positions are relative to the root.
	std::vector<std::string> Member;
	std::vector<Vec3> MemberPosition;
	std::vector<Vec3> MemberForward;
};

struct StageLevelStatus {
	std::string Index = "0_0_Normal_0"; // stage, difficulty and way
	std::string Stage = "0_0";
	DifficultyType Difficulty = DifficultyType::Normal;
	std::string Way = "0";
	float Time = 600;
	StageLevel_EnvironmentInfo EnvironmentInfo;
	StageLevel_SeaMineInfo SeaMineInfo;
	int Level = 1;
	Records<StageLevel_GroupInfo> FleetInfo;
	Records<StageLevel_GroupInfo> ExtraInfo;
	int BattleScore = 0; // of an average enemy that must be destroyed

	StageLevelStatus() = default;
	StageLevelStatus(const StageLevelStatus &origin);
	StageLevelStatus &operator=(const StageLevelStatus &origin) { return *this = StageLevelStatus(origin); }
	StageLevelStatus &operator=(StageLevelStatus &&) = default;
	Ref<StageLevelStatus> Clone() const { return std::make_shared<StageLevelStatus>(*this); }

	float GetDifficultyFactor() const;
};

// The packaged table "LevelEdit/LevelEdit_Data": every battle map there is.
struct LevelEdit_Data {
	Records<StageLevelStatus> StageLevelStatusList;
};
