#include "services/cloud_answer.h"

#include "engine/data/record.h"

RECORD(CustomExeCuteCloudScriptResult, ErrorCode, Description, LackItemIndex, RefreshItemList, BattleStatus, BattleRewardList,
       CustomData, RefreshCallVersion)
