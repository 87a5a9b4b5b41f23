#include "core/records/player.h"

RECORD(SendData, DataType, ActionType, Value)
RECORD(PlayerData, Level, Experience, PlayTime, DailyMissionCount, QuestCount, QuestIndex, QuestStartValue, CompleteTutorialIndex,
       EmblemList, DailyProduct, WeeklyProduct, PlayerEventList, EventInfoList, ShipInventory, PartInventory, CrewInventory,
       ModernizationInventory, StoreDailyItemList, BermudaLevel, HighDamage, StorePartAdsTime, Quest_DailyPoint,
       Quest_WeeklyPoint)
RECORD(AccountInfo, Mail, JoinDate, DeletePropose, DeleteDate)
RECORD(Terms, Version, Value01, Value02, Value03, Time)
RECORD(LimitForm, LastCheckTime, LimitList)
RECORD(LimitData, AccountLimit, DailyLimit, ThreeDayLimit, WeeklyLimit, MonthlyLimit)
RECORD(TimerGroup, Name, Index, RecordType, Time)
RECORD(VCRecharge, VCType, VCLimit, VCRechargeTime, VCRechargeAmount, LastCharge)
RECORD(SlotLimit, FleetLimit, ProduceShipLimit, ProducePartLimit, RepairListLimit, ExpeditionSlotLimit, SecurityZoneLimit,
       ShipInventory, PartInventory, CrewInventory)
RECORD(CustomPackageSaveData, Index, MainComponent, Diamond, Component)
RECORD(MaterialData, Index, Count)
RECORD(AircraftData, Index)
RECORD(CamouflageData, ShipIndex, CamouflageList)
RECORD(CollectionStatus, Index, isOpen, isReward)
RECORD(Collection, ShipCollection, PartCollection, CrewCollection)
RECORD(MailData, InitDate, Type, Name, Description, ItemType, ItemIndex, ItemGrade, ItemCount, LimitTime, Receipt)
RECORD(PostData, Index, InitDate, Name, Description, ItemType, ItemIndex, ItemCount, LimitTime, isOpen, Receipt)
RECORD(DailyBattleData, Index, BasicCount, BasicScore, BonusCount, BonusScore)
RECORD(BattleData, DailyBattleList, BermudaBestTurn, GetFirstReward, CurrentStage, BattleStar)
RECORD(ExpeditionData, ExpeditionIndex, Fleet, ShipIDList, StartTime)
RECORD(OverhaulData, InstanceId, StartTime, Time)
RECORD(RepairData, ID, Slot, StartTime, RepairTime, MaxHealth)
RECORD(ProduceItem, Type, Slot, Index, StartTime, ProduceTime)
RECORD(PackageData, LevelUpLastReward, MissionPackageIndex, MissionPackageSlot, MissionPackageValue)
RECORD(KeyChain)
RECORD(PositionAndRotation, Position, Rotation)

void AccountInfo::SetDeletePropose(bool propose, DateTime utcNow)
{
	DeletePropose = propose;
	if(propose)
		DeleteDate = utcNow.AddDays(7);
}
