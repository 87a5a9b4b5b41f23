/*
 * Registers the fields of the catalogue structs by name and holds no other code. Each entry ties a
 * struct to the members of its stored JSON, so the lists here and the declarations in the header
 * have to change together.
 */
#include "core/records/catalogue.h"

// The names repeat the struct's fields in their declared order. Renaming a field therefore also
// renames its member in the stored JSON, and text written under the old name no longer matches.
// Names shared by several records, such as Category, Type and Value, do not clash, because each
// list belongs to its own struct.
RECORD(CommanderStatus, Index, Type, Country, UnlockResource, UnlockPrice, Name, Resource, Background, SkillName, SkillResource,
       SkillDescription, SkillTargetLine, SkillTarget, SkillCategory, SkillType, SkillCalculateType, SkillValue, SkillTerm,
       SkillTermTarget, MajorBattle, Rank)
RECORD(CrewStatus, Index, NameIndex, DescriptionIndex, Resource, SkillName, SkillResource, SkillDescription, SkillCategory,
       SkillType, SkillCalculate, SkillValue, SkillTermCategory, SkillTermType, SkillTermValue)
RECORD(PartStatus, Index, EquipmentType, NameIndex, DescriptionIndex, Resource, EquipBB, EquipCL, EquipDD, Category, Type,
       Calculate, Value, IncreaseValue)
RECORD(ConsumableStatus, Index, Name, Description, ConsumableType, ResourceIndex, MainType, SubType, CalType, Value, BookFactor,
       PriumFactor, LeniumFactor)
RECORD(ModernizationStatus, Index, NameIndex, Resource, From, Equip, Category, Type, ValueType, Grade)
RECORD(SynergyStatus, Index, NameIndex, DescriptionIndex, Resource, Target, Category, Type, Cal, Value)
RECORD(CamouflageStatus, Index, NameIndex, DescriptionIndex, ShipIndex, ShipResourceIndex, Category, Type, Calculate, Value,
       ResourceIndex, Price)
RECORD(CarrierBuildStatus, Index, Country, ConditionIndex, ConditionLevel, BuildTime, BuildPrice, RewardIndex, RewardCount)
RECORD(AirCraftMountEffect, Index, NameIndex, DescriptionIndex, IconResourceIndex, StatusDescriptionIndex, StatusIndex,
       StatusValue, CostPoint, CVLevel)
RECORD(PlayerEmblemStatus, Index, Name, Description, Category, EmblemIndex, ResourceIndex, ResourcePrice,
       UnlockConditionDescriptionIndex, UnlockConditionIndex, UnlockConditionValue)
RECORD(WarEffortStatus, Index, NameIndex, WarEffortType, Description, Resource, Target, Category, Type, Calculate, Value)
RECORD(EscortStatus, Chapter, Stage, BackGroundResource, Name, Description, UnlockPrice, Level, RewardIndex, RewardValue,
       Experience, Time, Risk)
RECORD(MaterialStatus, Index, SortOrder, Type, Name, Description, Grade, Image_Large, ImageResource, ComposeIndex, ComposeCount,
       Interaction, UseableCount)
