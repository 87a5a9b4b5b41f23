/*
 * Lists for RECORD the fields of the tables of costs and yields, in the order of the header. Small
 * tables come first and the ones that hold them follow: BuildingLevelUp and WarEffort, then
 * NavalCommandStatus, then BuildingStatus with all the facilities. ShipTable, PartTable and
 * ExpTable stand outside BuildingStatus and share ValueContainer, which is why that comes before
 * them.
 */
#include "core/records/facility_tables.h"

// Several members bear the name of their own type, such as WarEffort in NavalCommandStatus or
// EscortBonus in PortStatus. The first name in a row is the type; the same name further along in
// another row is the member.
RECORD(BuildingLevelUp, Gold, Stone, Wood, Time, QuickDiamond)
RECORD(WarEffort, Price, SecondPrice, ThirdPrice, Policy, Strategy, Technology)
RECORD(NavalCommandStatus, FleetLimit, MaterialPerHour, WarEffort, BuildingLevelUp)
RECORD(EscortBonus, Reward, Time, Experience)
RECORD(PortStatus, MaterialStorage, StoneWoodStorage, SupplyTimeReduce, SupplyBonus, EscortBonus)
RECORD(TrainStationStatus, UnlockPrice, TimeFactor, Gold, Material, Prium, Lenium, Stone, Wood)
RECORD(FactoryStatus, PlatePriceStone, PlatePriceWood, PlatePriceMaterial, PlateUpgradeCtoB, PlateUpgradeBtoA, ConsumablePrice,
       First, Second, TenPlate, EightPlate)
RECORD(ProduceResource, Type, Stone, Wood, Gold, Time)
RECORD(ShipPercentageStatus, Type, BattleShip, Cruiser, Destroyer)
RECORD(PartPercentageStatus, MainCannon, SubCannon, Torpedo, AntiAir, Armor, Module)
RECORD(DisassembleResource, Type, Wreck, Gold, TestReport)
RECORD(DockyardStatus, QuickProducePrice, OverhaulTime, OverhaulFactor, Slot, ProduceResource, WreckStone, WreckWood,
       DailyMainCannon, DailySubCannon, DailyTorpedo, DailyAntiAir, DailyArmor, DailyModule, DailyBattleShip, DailyCruiser,
       DailyDestroyer, ShipPercentageStatusList, PartPercentageStatus, CarrierResourceIndex, CarrierResourceCount,
       DisassembleResourceList)
RECORD(AircraftResearchStatus, ResourceIndex, ResourceCount)
RECORD(LabStatus, ConsumableReduce, ConsumableCount, ResearchBook, ResearchPrium, ResearchLenium, PotentialTime,
       PotentialTimeFactor, PotentialPowerSource, PotentialPrium, PotentialLenium, AircraftResearchStatusList)
RECORD(AcademyStatus, RecruitTime, BaseProficiency, TrainingSlot, TrainingExperience)
RECORD(BuildingStatus, NavalCommandStatus, PortStatus, TrainStationStatus, FactoryStatus, DockyardStatus, LabStatus,
       AcademyStatus)
RECORD(ValueContainer, Type, Price)
RECORD(ShipTable, BattlePrice, OperationRadius, ScreenValue, CompletenessResource)
RECORD(PartTable, Plate, Prium, Lenium, CtoBPrice, BtoAPrice, Exp)
RECORD(ExpTable, Ship, Crew, Part, FoodResourceExp)
