/*
 * Names the fields of both structs, so that generic code such as ToJson can reach them.
 */
#include "services/cloud_answer.h"

#include "engine/data/record.h"

RECORD(CallParameter, AppVersion, UUID, CallVersion, Batch, After)
RECORD(CustomExeCuteCloudScriptResult, ErrorCode, Description, LackItemIndex, RefreshItemList, BattleStatus, BattleRewardList,
       CustomData, RefreshCallVersion)
