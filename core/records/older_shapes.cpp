/*
 * Lists for RECORD the fields of the older record shapes, in the order of the header. Element
 * types come before the records that hold lists of them, for example PointEventData before
 * EventData and PercentageElement before PercentageTable. Two types are derived and use
 * RECORD_EXTENDS, which takes the base after the type and then the fields that the type adds.
 */
#include "core/records/older_shapes.h"

// DailyMission names only MissionIndex, and SpecialMission only MissionList, because their other
// fields are in the row of Mission, which stands before both. A field added to Mission therefore
// belongs in that one row and not in the derived ones. KeyChain has no fields, so its row consists
// of the type alone. The prefix in names such as m_RewardType and m_Key is part of the member's
// name and has to stay.
RECORD(PointEventData, Index, Point, GetPointLimit, CurrentGetPoint, RewardIndex, RewardCount, RequirePoint, isConfirm)
RECORD(EventData, LevelUpLastReward, LevelUpReward_Base, LevelUpReward_Package, isFirstAttendance, AttendanceList, MissionList,
       MissionConditionList, PointEventDataList, EventMissionLimitCount)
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
RECORD(LeaderBoardElement, PlayfabID, Icon, Name, Rank, Value)
RECORD(LeaderBoard, LeaderBoardName, LeaderBoardList)
RECORD(ShopPackageStatus, Index, BgResourceIndex, WarningTextIndex, PackageType, PackageTypeValue, LimitType, LimitCount,
       SellType, SellPrice, Tag, DisCountRateIndex, NameIndex, SubDescriptionIndex, PreviewDescription, ItemIndex, ItemCount,
       RelayItemIndex, RelayItemCount, ConditionType, ConditionValue, ConditionMoveScene, ConditionNameIndex)
RECORD(ShopDailyDealStatus, Index, NameIndex, CategoryNameIndex, DisCountRateIndex, RewardIndex, RewardCount, Rate, SellPrice)
RECORD(TodayDeal, StartTime, TodayList)
RECORD(PercentageElement, ItemIndex, CreateRate)
RECORD(PercentageTable, Index, List)
RECORD(RewardPackage, m_RewardType, m_RewardIndex, m_RewardCount)
RECORD(PackageData, LevelUpLastReward, MissionPackageIndex, MissionPackageSlot, MissionPackageValue)
RECORD(PostData, Index, InitDate, Name, Description, ItemType, ItemIndex, ItemCount, LimitTime, isOpen, Receipt)
RECORD(VCRecharge, VCType, VCLimit, VCRechargeTime, VCRechargeAmount, LastCharge)
RECORD(SlotLimit, FleetLimit, ProduceShipLimit, ProducePartLimit, RepairListLimit, ExpeditionSlotLimit, SecurityZoneLimit,
       ShipInventory, PartInventory, CrewInventory)
RECORD(KeyChain)
RECORD(OpeningLocalizedData, m_Key, m_Eng, m_Kor, m_Jpn, m_Rus, m_Deu, m_Chn_T)
RECORD(OverhaulData, InstanceId, StartTime, Time)
RECORD(RepairData, ID, Slot, StartTime, RepairTime, MaxHealth)
RECORD(ProduceItem, Type, Slot, Index, StartTime, ProduceTime)
RECORD(ExpeditionData, ExpeditionIndex, Fleet, ShipIDList, StartTime)
RECORD(ExpeditionStatus, Index, ExpeditionTime, UnlockLevel, TotalLevel, RewardIndex, RewardValue)
RECORD(CVTechTreeStatus, Index, Nation, isPremium, BuildTime, Price_Gold, Condition_TargetIndex, Condition_TargetLevel,
       BuildRewardIndex, BuildRewardCount)
