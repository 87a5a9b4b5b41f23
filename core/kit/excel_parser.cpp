/*
 * Finds the record type that belongs to a sheet's name. With StaticType set, FixedType alone
 * decides, and what it finds is noted in TypeList; otherwise FindBelow searches the field types of
 * ExcelParser and then those of Demo_ExcelParser. Both ways give null for an unknown name.
 */
#include "core/kit/excel_parser.h"

#include "engine/core/log.h"

RECORD(ExcelImporterDemoChild, Count, Range, TurnSpeed, Info, ResourceIndex, Size, Barrel, Turret, Reload, Angle,
       EffectResourceIndex)
RECORD(Demo_ExcelClass, ShipName, Category, SubCategory, BeltArmor, DeckArmor, Maneuverability, Mobility, Length, Beam, Draft,
       MainGun, SubGun, Torpedo, StatusEffectResourceIndex, SkinIndex)
RECORD(Demo_ExcelParser, Demo_ExcelDataList)
RECORD(ExcelParser, UnitSpecList, BuildingStatus, StorePackageStatusList, EventStatusList, WarEffortStatusList, EscortStatusList,
       ConsumableStatusList, CommanderStatusList, PlayerIconStatusList, CamouflageStatusList, PartStatusList, CrewStatusList,
       MaterialStatusList, CarrierBuildStatusList, ModernizationStatusList, SynergyStatusList, TacticsStatusList, QuestStatusList,
       ShipTable, PartTable, ExpTable, Dialog, DialogTable, TutorialStatusList, BattleFrontMainList, BattleFrontPathLinst,
       BattleFrontList, BattleDailyList, BattleEscortList, BattlePveList, BattlePvpRankUpList, BattlePvpWinStreakList,
       BattlePvpLevelStatusList, BattlePvp, LocalizingDataList, NoticeAccountChangeList, NoticeStatusList)

namespace {

// Unwraps lists, maps and shared values until something else is left: a list of records gives the
// record, a list of ints gives null.
const RecordType *RecordIn(const ValueType &type)
{
	if(type.kind == ValueKind::List || type.kind == ValueKind::Map || type.kind == ValueKind::Shared)
		return RecordIn(type.element());
	return type.kind == ValueKind::Record ? &type.record() : nullptr;
}

// Among the types of a container's tables and all that they are made of.
const RecordType *FindBelow(const RecordType &container, const std::string &name)
{
	// Depth first: a field's type is compared before its own fields are searched, and the first
	// match wins. Visited types are not remembered, so the walk relies on no record containing
	// itself, even through a list.
	for(const Field &field : container.fields) {
		const RecordType *type = RecordIn(field.type());
		if(!type)
			continue;
		if(type->name == name)
			return type;
		if(const RecordType *found = FindBelow(*type, name))
			return found;
	}
	return nullptr;
}

// Here a sheet may be called something other than its record, as ShipSpecStatus is, which stands
// for UnitSpecStatus.
const RecordType *FixedType(const std::string &sheet)
{
	if(sheet == "ExcelImporterDemo")
		return &RecordOf<Demo_ExcelClass>();
	if(sheet == "ExcelImporterDemoChild")
		return &RecordOf<ExcelImporterDemoChild>();
	if(sheet == "ShipSpecStatus")
		return &RecordOf<UnitSpecStatus>();
	return nullptr;
}

} // namespace

void SheetTypes::SetTypeList(const std::string &typeName)
{
	const RecordType *type = FixedType(typeName);
	// An unknown name adds nothing, and a type asked for twice is listed once.
	if(type && std::find(TypeList.begin(), TypeList.end(), type) == TypeList.end())
		TypeList.push_back(type);
}

const RecordType *SheetTypes::GetTypeList(const std::string &typeName)
{
	const RecordType *found = nullptr;
	// There is no falling back on the search here: a sheet that FixedType does not know gives null
	// even if a container holds its type.
	if(StaticType) {
		SetTypeList(typeName);
		found = FixedType(typeName);
	} else if(found = FindBelow(RecordOf<ExcelParser>(), typeName); !found)
		found = FindBelow(RecordOf<Demo_ExcelParser>(), typeName);
	if(DebugCheck) {
		Log(typeName + " / " + (found ? found->name : "none"));
		for(const Field &field : found ? found->fields : std::vector<Field>())
			Log(field.name);
		Log(std::string(39, '>'));
	}
	return found;
}
