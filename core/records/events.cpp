/*
 * Hands RECORD each struct for events, quests and the store together with its fields, in the order
 * in which the header declares them. The names are the members' own, letter for letter, so a
 * member that is added or renamed changes in both places. The two element types come ahead of
 * EventStatus, which holds a list of each.
 */
#include "core/records/events.h"

// FindIndex needs a string Index, as EventStatus_Basic, QuestStatus and StorePackageStatus have.
// EventStatus_Boost has only an integer Number, which FindBy cannot take either.
RECORD(EventStatus_Basic, Index, EventType, EventSubType, Name, Description, StartDate, EndDate, ImageResource, Rule,
       PointCondition, PointValue, RewardType, RewardIndex, RewardCount, RewardPoint, RewardLimitCount)
RECORD(EventStatus_Boost, Number, Name, Description, Resource, Calculate, Value)
RECORD(EventStatus, EventStatusList, BoostEventStatusList)
RECORD(EventInfomation, EventEndTime, Index, RewardList, RewardDic)
RECORD(QuestStatus, Index, Type, Description, Condition, Value, RewardIndex, RewardCount)
RECORD(QuestData, Index, Type, Condition, StartValue)
RECORD(StorePackageStatus, Index, PackageType, PackageSubType, Name, Description, SubDescription, ResourceIndex,
       PurchaseLimitType, PurchaseLimitCount, OpenTimeLimitCondition, OpenTimeLimitConditionValue, OpenTimeLimitValue, OfferType,
       OfferValue, MaxPoint, DiamondPrice, Bonus, BaseComponentIndex, BaseComponentCount, ComponentIndex, ComponentCount,
       ComponentPoint)
RECORD(DailyItemData, Index, Count, Price)
RECORD(ServerRefreshData, NormaPackageShip, NextCustomPackageShipIndex, NextCustomPackage_EquipmentList,
       NextCustomPackage_CrewList, CustomPackageShipIndex, CustomPackage_EquipmentList, CustomPackage_CrewList,
       BeforeCustomPackageShipIndex, BeforeCustomPackage_EquipmentList, BeforeCustomPackage_CrewList, CustomPackageLastTime,
       EventBuffNum, EventBuffLastTime)
