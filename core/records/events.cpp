#include "core/records/events.h"

RECORD(EventStatus_Basic, Index, EventType, EventSubType, Name, Description, StartDate, EndDate, ImageResource, Rule,
       PointCondition, PointValue, RewardType, RewardIndex, RewardCount, RewardPoint, RewardLimitCount)
RECORD(EventStatus_Boost, Number, Name, Description, Resource, Calculate, Value)
RECORD(EventStatus, EventStatusList, BoostEventStatusList)
RECORD(EventInfomation, EventEndTime, Index, RewardList, RewardDic)
RECORD(PointEventData, Index, Point, GetPointLimit, CurrentGetPoint, RewardIndex, RewardCount, RequirePoint, isConfirm)
RECORD(EventData, LevelUpLastReward, LevelUpReward_Base, LevelUpReward_Package, isFirstAttendance, AttendanceList, MissionList,
       MissionConditionList, PointEventDataList, EventMissionLimitCount)
RECORD(QuestStatus, Index, Type, Description, Condition, Value, RewardIndex, RewardCount)
RECORD(QuestData, Index, Type, Condition, StartValue)
RECORD(AchievementStatus, Index, RelayType, NameIndex, DescriptionIndex, MoveScene, ConditionIndex, ConditionValue, IncreaseValue,
       RewardType, RewardCount)
RECORD(AchievementData, Index, isComplete, CurrentLevel, StartValue)
RECORD(Mission, Index, NameIndex, DescriptionIndex, ResourceIndex, DetailResourceIndex, BgResourceIndex, MissionReward,
       TargetType, OpenType, CommandLevel, LimitCount)
RECORD_EXTENDS(DailyMission, Mission, MissionIndex)
RECORD(RetentionMission, Index, DescriptionIndex, MoveScene, ConditionIndex, ConditionValue, RewardType, RewardCount)
RECORD_EXTENDS(SpecialMission, Mission, MissionList)
RECORD(RetentionMissionTable, Index, List)
RECORD(RetentionMissionElement, MissionIndex, FirstValue, isComplete)
RECORD(RetentionMissionProgress, Index, List)
RECORD(StorePackageStatus, Index, PackageType, PackageSubType, Name, Description, SubDescription, ResourceIndex,
       PurchaseLimitType, PurchaseLimitCount, OpenTimeLimitCondition, OpenTimeLimitConditionValue, OpenTimeLimitValue, OfferType,
       OfferValue, MaxPoint, DiamondPrice, Bonus, BaseComponentIndex, BaseComponentCount, ComponentIndex, ComponentCount,
       ComponentPoint)
RECORD(ShopPackageStatus, Index, BgResourceIndex, WarningTextIndex, PackageType, PackageTypeValue, LimitType, LimitCount,
       SellType, SellPrice, Tag, DisCountRateIndex, NameIndex, SubDescriptionIndex, PreviewDescription, ItemIndex, ItemCount,
       RelayItemIndex, RelayItemCount, ConditionType, ConditionValue, ConditionMoveScene, ConditionNameIndex)
RECORD(ShopDailyDealStatus, Index, NameIndex, CategoryNameIndex, DisCountRateIndex, RewardIndex, RewardCount, Rate, SellPrice)
RECORD(TodayDeal, StartTime, TodayList)
RECORD(DailyItemData, Index, Count, Price)
RECORD(PercentageElement, ItemIndex, CreateRate)
RECORD(PercentageTable, Index, List)
RECORD(RewardPackage, m_RewardType, m_RewardIndex, m_RewardCount)
RECORD(ServerRefreshData, NormaPackageShip, NextCustomPackageShipIndex, NextCustomPackage_EquipmentList,
       NextCustomPackage_CrewList, CustomPackageShipIndex, CustomPackage_EquipmentList, CustomPackage_CrewList,
       BeforeCustomPackageShipIndex, BeforeCustomPackage_EquipmentList, BeforeCustomPackage_CrewList, CustomPackageLastTime,
       EventBuffNum, EventBuffLastTime)
RECORD(LeaderBoardElement, PlayfabID, Icon, Name, Rank, Value)
RECORD(LeaderBoard, LeaderBoardName, LeaderBoardList)
