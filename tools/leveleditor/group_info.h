#pragma once
// A level as it lies on the editor's sea, and the way from there back to its record.

#include "core/game.h"
#include "core/records/stage_level.h"

struct O_ShipSpecStatus;

// One group of units: a root on the sea, its settings, and a spec and a model for each member.
class LevelEdit_GroupInfo {
public:
	::Legion Legion = ::Legion::Ally;
	bool Controlable = false;
	StageLevel_ObjectiveType ObjectiveType = StageLevel_ObjectiveType::None;
	int ObjectiveCount = 0;
	bool ObjectiveAlarm = false;
	bool SpownStay = false;
	float SpownDelay = 0;
	int SpownLastCount = 0;
	Obj GroupRoot = NewObject("GroupRoot"); // its pose is the group's start
	Vec3 WayTarget{0};
	bool WayTargetUse = false;
	int Level = 1;
	float SurvivabilityRate = 1, DamageRate = 1;
	int LeaderNum = -1;
	// One entry a member.
	Records<O_ShipSpecStatus> MemberList;
	std::vector<Obj> MemberObj; // none where there is no model

	LevelEdit_GroupInfo() = default;
	LevelEdit_GroupInfo(const StageLevel_GroupInfo &origin, UnitType unitType);
	Ref<StageLevel_GroupInfo> ToRecord() const;

	// Place and heading are in the group's frame.
	void AddMember(Ref<O_ShipSpecStatus> spec, Vec3 position, Vec3 forward);
	void AddMember(Ref<O_ShipSpecStatus> spec); // somewhere on the formation's grid
	void RemoveMember(int num);
	void Remove(); // from the sea
	int MemberCount() const { return int(MemberList.size()); }

	void SetGroupObjectiveCount(int delta);

private:
	struct Place {
		Vec3 position, forward;
	};
	std::vector<Place> m_FirstPlace; // by member: what is stored of one that has no model to move
};

using LevelEdit_Groups = std::vector<LevelEdit_GroupInfo>;

// The record of what stands on the sea. A root may be none.
StageLevelStatus MakeStageLevel(const std::string &stage, const std::string &way, DifficultyType difficulty, int level,
                                const LevelEdit_Groups &fleetInfo, const LevelEdit_Groups &extraInfo, const Obj &environmentRoot,
                                float time, const Obj &seaMineRoot);
