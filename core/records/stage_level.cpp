#include "core/records/stage_level.h"

RECORD(StageLevel_EnvironmentInfo, Index, Position, Rotation, Scale)
RECORD(StageLevel_SeaMineInfo, Position, Forward, Scale)
RECORD(StageLevel_GroupInfo, Legion, Controlable, ObjectiveType, ObjectiveCount, ObjectiveAlarm, SpownStay, SpownDelay,
       SpownLastCount, RootPoint, RootForward, WayTargetPoint, WayTargetUse, Level, SurvivabilityRate, DamageRate, LeaderNum,
       Member, MemberPosition, MemberForward)
RECORD(StageLevelStatus, Index, Stage, Difficulty, Way, Time, EnvironmentInfo, SeaMineInfo, Level, FleetInfo, ExtraInfo,
       BattleScore)
RECORD(LevelEdit_Data, StageLevelStatusList)

float StageLevelStatus::GetDifficultyFactor() const
{
	switch(Difficulty) {
	case DifficultyType::Hard:
		return 1.2f;
	case DifficultyType::Impossible:
		return 1.5f;
	default:
		return 1;
	}
}
