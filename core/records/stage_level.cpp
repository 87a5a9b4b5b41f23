/*
 * Lists the fields of the stage records and makes the copy of a map that a battle can change. The
 * copy constructor sends FleetInfo and ExtraInfo through DeepCopy and takes the other members over
 * as they are. Clone and the copying assignment both go through it, so a member added to
 * StageLevelStatus must be added to its list too, or copies will lack it.
 */
#include "core/records/stage_level.h"

#include "engine/data/copy.h"

RECORD(StageLevel_EnvironmentInfo, Index, Position, Rotation, Scale)
RECORD(StageLevel_SeaMineInfo, Position, Forward, Scale)
RECORD(StageLevel_GroupInfo, Legion, Controlable, ObjectiveType, ObjectiveCount, ObjectiveAlarm, SpownStay, SpownDelay,
       SpownLastCount, RootPoint, RootForward, WayTargetPoint, WayTargetUse, Level, SurvivabilityRate, DamageRate, LeaderNum,
       Member, MemberPosition, MemberForward)
RECORD(StageLevelStatus, Index, Stage, Difficulty, Way, Time, EnvironmentInfo, SeaMineInfo, Level, FleetInfo, ExtraInfo,
       BattleScore)
RECORD(LevelEdit_Data, StageLevelStatusList)

StageLevelStatus::StageLevelStatus(const StageLevelStatus &origin)
    : Index(origin.Index), Stage(origin.Stage), Difficulty(origin.Difficulty), Way(origin.Way), Time(origin.Time),
      EnvironmentInfo(origin.EnvironmentInfo), SeaMineInfo(origin.SeaMineInfo), Level(origin.Level),
      FleetInfo(DeepCopy(origin.FleetInfo)), ExtraInfo(DeepCopy(origin.ExtraInfo)), BattleScore(origin.BattleScore)
{}

float StageLevelStatus::GetDifficultyFactor() const
{
	switch(Difficulty) {
	case DifficultyType::Hard:
		return 1.2f;
	case DifficultyType::Impossible:
		return 1.5f;
	// Normal, like any value without a case of its own, counts as 1.
	default:
		return 1;
	}
}
