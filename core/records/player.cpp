/*
 * Lists for RECORD the fields of the account, its progress, its small belongings and its battle
 * records, and sets when an account's deletion falls due. Each list names every field its struct
 * declares.
 */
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
RECORD(CustomPackageSaveData, Index, MainComponent, Diamond, Component)
RECORD(MaterialData, Index, Count)
RECORD(AircraftData, Index)
RECORD(CamouflageData, ShipIndex, CamouflageList)
RECORD(CollectionStatus, Index, isOpen, isReward)
RECORD(Collection, ShipCollection, PartCollection, CrewCollection)
RECORD(MailData, InitDate, Type, Name, Description, ItemType, ItemIndex, ItemGrade, ItemCount, LimitTime, Receipt)
RECORD(DailyBattleData, Index, BasicCount, BasicScore, BonusCount, BonusScore)
RECORD(BattleData, DailyBattleList, BermudaBestTurn, GetFirstReward, CurrentStage, BattleStar)

void AccountInfo::SetDeletePropose(bool propose, DateTime utcNow)
{
	DeletePropose = propose;
	// Asked for on day 1 at noon, the deletion falls due on day 8 at noon, and asking again counts
	// from the new time. DeleteDate means nothing while DeletePropose is false, as an old date may
	// remain.
	if(propose)
		DeleteDate = utcNow.AddDays(7);
}
