/*
 * Reads the back end's JSON texts, one for each table name, into GameTables. Read parses a single
 * table, and ReadCopies also wraps each row in the type that calculations use. Tables that mix
 * several kinds of row, such as units, camouflage and missions, are split into lists by category
 * or by a word in a key. LoadPackagedTables runs the whole path from the packaged files, with the
 * texts ahead of everything else. Lists that are filled row by row are cleared first, so loading
 * again replaces them.
 */
#include "specs/load_tables.h"

#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "specs/aircraft_spec.h"
#include "specs/equipment_spec.h"
#include "specs/ship_spec.h"

namespace {

// A missing table is logged and comes back as an empty value, so loading goes on with the next
// one.
template<class T>
T Read(const OrderedMap<std::string> &titleData, const std::string &key)
{
	if(const std::string *text = titleData.Find(key))
		return FromJson<T>(*text, key);
	LogError("The back end delivers no table " + key);
	return {};
}

// Each row is parsed as plain data and then built into its copy; the order of the table is kept.
template<class Copy, class Row>
Records<Copy> ReadCopies(const OrderedMap<std::string> &titleData, const std::string &key)
{
	Records<Copy> copies;
	for(const Row &row : Read<std::vector<Row>>(titleData, key))
		copies.push_back(std::make_shared<Copy>(row));
	return copies;
}

bool IsOneOf(std::string_view code, std::initializer_list<std::string_view> codes)
{
	return std::find(codes.begin(), codes.end(), code) != codes.end();
}

void LoadPaint(const OrderedMap<std::string> &titleData, GameTables &tables)
{
	tables.CamouflageStatusList.clear();
	tables.FlagStatusList.clear();
	tables.SignalStatusList.clear();
	for(const auto &row : Read<Records<CamouflageStatus>>(titleData, "CamouflageStatus")) {
		// The word in NameIndex decides the list, and "Flag" is tried first: a name with both
		// words goes to the flags, one with neither to the camouflages.
		auto has = [&](const char *word) { return row->NameIndex.find(word) != std::string::npos; };
		(has("Flag")     ? tables.FlagStatusList
		 : has("Signal") ? tables.SignalStatusList
		                 : tables.CamouflageStatusList)
		        .push_back(row);
	}
}

void LoadModes(const OrderedMap<std::string> &titleData, GameTables &tables)
{
	tables.BattleFrontList = ReadCopies<O_BattleFront, BattleFront>(titleData, "BattleFront");
	tables.BattleEscortList = ReadCopies<O_BattleEscort, BattleEscort>(titleData, "BattleEscort");
	tables.BattleDailyList.clear();
	tables.BattleBermudaList.clear();
	for(const auto &row : ReadCopies<O_BattleDaily, BattleDaily>(titleData, "BattleDaily")) {
		// Whatever lacks this word in its index lands in the other list, so a new daily mission
		// must carry it.
		bool daily = row->Index.find("DailyMission") != std::string::npos;
		(daily ? tables.BattleDailyList : tables.BattleBermudaList).push_back(row);
	}
}

} // namespace

// Unreleased types keep their place in the order, so that it stays the same when they are released.
// Each entry is read where it stays, since a copy of a hull or of torpedoes differs from its original.
void LoadUnits(const OrderedMap<std::string> &titleData, GameTables &tables)
{
	tables.ShipSpecStatusList.clear();
	tables.AircraftSpecStatusList.clear();
	int sortOrder = 0;
	for(const auto &entry : Read<Records<UnitSpecStatus>>(titleData, "UnitSpecStatus")) {
		UnitSpecStatus &unit = *entry;
		// Counted before anything is skipped: if the second of three rows is unreleased, the third
		// still gets 3. A row of a category in neither list below uses up a number too.
		sortOrder++;
		if(!unit.Release)
			continue;
		if(IsOneOf(unit.Category, {"CV", "BB", "CL", "DD", "SS", "TV", "AT", "TA", "OA", "CG", "FT", "AF"}))
			tables.ShipSpecStatusList.push_back(std::make_shared<O_ShipSpecStatus>(unit, true, sortOrder));
		if(!IsOneOf(unit.Category, {"F", "T", "D", "FB", "SC", "AGR"}))
			continue;
		// Level bombers carry the dive bomber's numbers in a block of their own; nobody else has that block.
		unit.FlatBomber = unit.Category == "FB" ? FlatBomberSpec(unit.DiveBomber) : FlatBomberSpec();
		// The copy is made last, as it has to take over the FlatBomber block set just above.
		tables.AircraftSpecStatusList.push_back(std::make_shared<O_AircraftSpecStatus>(unit, true, sortOrder));
	}
}

void LoadTexts(const OrderedMap<std::string> &titleData, GameTables &tables)
{
	using Texts = OrderedMap<std::string>;
	tables.LocalizingDataList.clear();
	for(auto &[key, text] : Read<Texts>(titleData, "LocalizingData_Kor")) {
		auto row = std::make_shared<LocalizingData>();
		row->Key = key;
		row->Kor = std::move(text);
		tables.LocalizingDataList.push_back(row);
	}
	// Fills one language's column. A key it lacks is logged and leaves that column empty; a key
	// that the Korean table lacks has no row and is dropped. The text is moved out, since `texts`
	// is thrown away afterwards.
	auto take = [&](const char *table, std::string LocalizingData::*column) {
		Texts texts = Read<Texts>(titleData, table);
		for(const auto &row : tables.LocalizingDataList)
			if(std::string *text = texts.Find(row->Key))
				(*row).*column = std::move(*text);
			else
				LogError(std::string(table) + " lacks " + row->Key);
	};
	take("LocalizingData_Eng", &LocalizingData::Eng);
	take("LocalizingData_Jpn", &LocalizingData::Jpn);
	take("LocalizingData_Rus", &LocalizingData::Rus);
	take("LocalizingData_Deu", &LocalizingData::Deu);
	take("LocalizingData_ChnT", &LocalizingData::ChnT);
}

void LoadGameTables(const OrderedMap<std::string> &titleData, GameTables &tables)
{
	// Takes the type to parse from the table it fills, so a call names only the key and the
	// target.
	auto read = [&](const char *key, auto &table) { table = Read<std::remove_reference_t<decltype(table)>>(titleData, key); };
	read("NoticeStatusAccountExchange", tables.NoticeStatusList_AccountExchange);
	read("NoticeStatus", tables.NoticeStatusList);
	LoadPaint(titleData, tables);
	LoadModes(titleData, tables);
	read("BattlePvp", tables.BattlePvp);
	read("UnitEffect", tables.UnitEffect);
	read("TutorialStatus", tables.TutorialStatusList);
	LoadUnits(titleData, tables);
	tables.PartStatusList = ReadCopies<O_PartStatus, PartStatus>(titleData, "PartStatus");
	tables.CrewStatusList = ReadCopies<O_CrewStatus, CrewStatus>(titleData, "CrewStatus");
	read("MaterialStatus", tables.MaterialStatusList);
	read("CommanderStatus", tables.CommanderStatusList);
	// Cleared by hand because `read` may not run: otherwise rows from an earlier load would stay.
	// The test also spares the log an error for a table that is allowed to be absent.
	tables.ModernizationStatusList.clear();
	if(titleData.Contains("ModernizationStatusList")) // the one table that may be missing
		read("ModernizationStatusList", tables.ModernizationStatusList);
	read("CarrierBuildStatus", tables.CarrierBuildStatusList);
	read("BuildingStatus", tables.BuildingStatus);
	read("PlayerEmblemStatus", tables.PlayerEmblemStatusList);
	read("WarEffortStatus", tables.WarEffortStatusList);
	read("EscortStatus", tables.EscortStatusList);
	read("ConsumableStatus", tables.ConsumableStatusList);
	read("QuestStatus", tables.QuestStatusList);
	read("SynergyStatus", tables.SynergyStatusList);
	read("TacticsStatus", tables.TacticsStatusList);
	read("ShipTable", tables.ShipTable);
	read("PartTable", tables.PartTable);
	read("ExpTable", tables.ExpTable);
	read("DialogTable", tables.DialogTableList);
	read("StorePackageStatusList", tables.StorePackageStatusList);
	read("EventStatus", tables.Event);
	read("ServerRefreshData", tables.ServerRefreshData);
}

OrderedMap<std::string> PackagedTables()
{
	constexpr std::string_view folder = "backend/tables/", ending = ".json";
	OrderedMap<std::string> titleData;
	for(const std::string &file : ListResources(folder, ending)) {
		// Cuts folder and ending off: in "backend/tables/ShipTable.json" the name starts at 15,
		// and 29 - 15 - 5 leaves the 9 letters of "ShipTable". Without a slash, npos + 1 wraps to
		// 0 and the name starts at the front.
		size_t name = file.rfind('/') + 1;
		titleData[file.substr(name, file.size() - name - ending.size())] = ReadResource(file);
	}
	return titleData;
}

void LoadPackagedTables(GameTables &tables)
{
	OrderedMap<std::string> titleData = PackagedTables();
	LoadTexts(titleData, tables);
	LoadGameTables(titleData, tables);
}
