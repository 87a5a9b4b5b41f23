/*
 * Describes the player's records as a table of rows, each with a key and typed access to its
 * fields, and does the reading, writing, merging and comparing through that table. ReadRecord
 * parses a text into a fresh value, assigns it and then repairs what depends on it; WriteRecord
 * goes the other way. Ships are the special case: one text holds them, two lists keep them in
 * memory. Walks over times go down through the value types, so a new row is covered without
 * further code.
 */
#include "services/player_data.h"

#include <algorithm>

#include "engine/data/old_json.h"
#include "engine/data/merge.h"
#include "rules/items.h"

namespace {

// Turns a member pointer into two plain functions, one for the field's type and one for its
// address. The lambda captures nothing, which is what lets it become a function pointer.
template<auto Member>
StoredRecord::Part Part()
{
	using Type = std::remove_cvref_t<decltype(std::declval<PlayerRecords &>().*Member)>;
	return {&ValueOf<Type>, [](PlayerRecords &records) -> void * { return &(records.*Member); }};
}

template<auto... Members>
StoredRecord Stored(const char *key, const char *answerKey = nullptr)
{
	return {key, answerKey ? answerKey : key, {Part<Members>()...}};
}

Records<PossessionShip> AllShips(const PlayerRecords &records)
{
	Records<PossessionShip> all = records.ShipList;
	// Carriers are appended backwards because SplitCarriers takes them out backwards. Held as C2,
	// C1 they are written as C1, C2, and reading gives C2, C1 again.
	all.insert(all.end(), records.CarrierList.rbegin(), records.CarrierList.rend());
	return all;
}

// The ships' row is the one with two parts, so a second row with several parts would be taken for
// ships as well.
bool HoldsShips(const StoredRecord &record) { return record.Parts.size() > 1; }

template<class T>
void AddMissingSlots(const Records<T> &owners)
{
	for(const Ref<T> &owner : owners)
		if(owner)
			::AddMissingSlots(*owner);
}

// Goes down through records, shared values, lists and maps until it meets a time; other kinds are
// passed over. A null shared value ends that branch.
template<class Visit>
void VisitTimes(const ValueType &type, void *value, Visit &visit)
{
	if(type.kind == ValueKind::Time)
		visit(*static_cast<DateTime *>(value));
	else if(type.kind == ValueKind::Record)
		for(const Field &field : type.record().fields)
			VisitTimes(field.type(), field.In(value), visit);
	else if(type.kind == ValueKind::Shared && type.target(value))
		VisitTimes(type.element(), type.target(value), visit);
	else if(type.kind == ValueKind::List || type.kind == ValueKind::Map)
		for(size_t i = 0; i < type.count(value); i++)
			VisitTimes(type.element(), type.at(value, i), visit);
}

template<class Visit>
void VisitTimes(PlayerRecords &records, Visit visit)
{
	// Only stored rows are walked, so times in the leaderboards are neither moved nor checked.
	for(const StoredRecord &record : StoredRecords())
		for(const StoredRecord::Part &part : record.Parts)
			VisitTimes(part.Type(), part.In(records), visit);
}

} // namespace

const std::vector<StoredRecord> &StoredRecords()
{
	using R = PlayerRecords;
	// The order is part of the behaviour. Reading Terms copies Value03 into OptionData.NightNoti,
	// so OptionData has to come earlier, or it would overwrite that value.
	static const std::vector<StoredRecord> records = {
	        Stored<&R::OptionData>("OptionData"), // the terms set one of them
	        Stored<&R::m_AccountInfo>("AccountInfo"),
	        Stored<&R::AnalyticsStatus>("AnalyticsStatus"),
	        Stored<&R::ToolTipStatus>("ToolTipStatus"),
	        Stored<&R::PlayerData>("PlayerData"),
	        Stored<&R::QuestDataList>("QuestData"),
	        Stored<&R::LimitData>("LimitData"),
	        Stored<&R::m_Terms>("Terms"),
	        Stored<&R::BuildingData>("BuildingData"),
	        Stored<&R::FleetDataList>("FleetDataList"),
	        Stored<&R::MailDataList>("MailList"),
	        Stored<&R::CollectionData>("CollectionData"),
	        Stored<&R::BattleData>("BattleData", "ChangeBattleData"),
	        Stored<&R::CommanderDataList>("CommanderData"),
	        Stored<&R::AircraftList>("AircraftList"),
	        Stored<&R::ShipList, &R::CarrierList>("ShipList"),
	        Stored<&R::PartList>("PartList"),
	        Stored<&R::CrewList>("CrewList"),
	        Stored<&R::MaterialList>("MaterialList", "ChangeMaterialList"),
	        Stored<&R::ModernizationList>("ModernizationList"),
	        Stored<&R::CamouflageDataList>("CamouflageList"),
	        Stored<&R::CVTacticsDataList>("CVTacticsDataList"),
	        Stored<&R::TimerGroupList>("TimerGroup"),
	        Stored<&R::CustomPackageSaveDataList>("CustomPackageSaveData"),
	        Stored<&R::PvpInfoData>("PvpInfo"), // opponents are made to match it
	        Stored<&R::PvpInfo_Opponent>("PvpInfo_Opponent"),
	        Stored<&R::PvpLogData>("PvpLog"),
	};
	return records;
}

const std::vector<StoredRecord> &PassingRecords()
{
	static const std::vector<StoredRecord> records = {Stored<&PlayerRecords::PvpLeaderboard_Top50>("PvpLeaderboard_Top50"),
	                                                  Stored<&PlayerRecords::PvpLeaderboard_HOF>("PvpLeaderboard_HOF")};
	return records;
}

const StoredRecord &RecordAt(const PlayerRecords &records, const void *field)
{
	// A field is recognised by its address within these very records, so a pointer into a copy of
	// them isn't found. The const_cast serves to get the address; nothing is written.
	for(const auto *list : {&StoredRecords(), &PassingRecords()})
		for(const StoredRecord &record : *list)
			for(const StoredRecord::Part &part : record.Parts)
				if(part.In(const_cast<PlayerRecords &>(records)) == field)
					return record;
	throw std::logic_error("this field of the player's records never travels");
}

const StoredRecord *FindRecord(std::string_view key)
{
	const StoredRecord *found = nullptr;
	// Keys can contain one another: "PvpInfo_Opponent" also contains "PvpInfo", and the longer
	// match wins. Between matches of equal length the earlier row stays.
	for(const StoredRecord &record : StoredRecords())
		if(key.find(record.Key) != key.npos &&
		   (!found || std::string_view(record.Key).size() > std::string_view(found->Key).size()))
			found = &record;
	return found;
}

void ReadRecord(const StoredRecord &record, PlayerRecords &records, const std::string &json, std::vector<std::string> *misfits)
{
	const StoredRecord::Part &part = record.Parts[0];
	// The text is read into a fresh value and assigned when that is done, so nothing of the old
	// state mixes with the new and the player's records stay untouched while parsing.
	std::shared_ptr<void> fresh = part.Type().fresh();
	// The row is recognised by the address of its field. The defaults go in before the text is
	// read, so that stored settings replace them.
	if(part.In(records) == &records.OptionData) { // a setting that was never stored is as a new player's
		auto &options = *static_cast<OptionData *>(fresh.get());
		options = OptionData(true);
		options.m_Language.clear(); // the device chooses
	}
	if(misfits)
		ReadWhatFits(part.Type(), fresh.get(), json, record.Key, *misfits);
	else
		ReadJson(part.Type(), fresh.get(), json, record.Key);
	part.Type().assign(part.In(records), fresh.get());
	if(HoldsShips(record)) {
		// At this point ShipList still holds the carriers too, so they get their missing slots
		// here. After the split this call would pass them by.
		AddMissingSlots(records.ShipList);
		SplitCarriers(records);
	} else if(record.Key == std::string_view("FleetDataList"))
		AddMissingSlots(records.FleetDataList);
	else if(record.Key == std::string_view("Terms"))
		records.OptionData.NightNoti = records.m_Terms.Value03;
}

std::string WriteRecord(const StoredRecord &record, const PlayerRecords &records)
{
	// Writing the first part alone would lose the carriers, so the two lists are joined first.
	if(HoldsShips(record))
		return ToJson(AllShips(records));
	std::string json;
	const StoredRecord::Part &part = record.Parts[0];
	WriteJson(part.Type(), part.In(const_cast<PlayerRecords &>(records)), json);
	return json;
}

void MergeRecord(const StoredRecord &record, PlayerRecords &now, const PlayerRecords *base, const PlayerRecords &truth)
{
	// Each part is merged with its own counterpart, so ships and carriers must already be split in
	// the base and in the truth as they are in the present records.
	for(const StoredRecord::Part &part : record.Parts)
		MergeValue(part.Type(), part.In(now), base ? part.In(const_cast<PlayerRecords &>(*base)) : nullptr,
		           part.In(const_cast<PlayerRecords &>(truth)));
}

bool SameRecord(const StoredRecord &record, const PlayerRecords &a, const PlayerRecords &b)
{
	// A change in either part makes the record differ: one changed carrier is enough for the whole
	// ship list to count as changed.
	return std::all_of(record.Parts.begin(), record.Parts.end(), [&](const StoredRecord::Part &part) {
		return SameValue(part.Type(), part.In(const_cast<PlayerRecords &>(a)), part.In(const_cast<PlayerRecords &>(b)));
	});
}

void MoveTimes(PlayerRecords &records, double seconds)
{
	VisitTimes(records, [seconds](DateTime &time) {
		// A zero time means that none is set. Shifting it would turn it into a real date.
		if(!time.IsZero())
			time = time.AddSeconds(seconds);
	});
}

bool HasUnreadableTime(const PlayerRecords &records)
{
	const DateTime last = DateTime::Of(9999, 12, 31, 23, 59, 59); // years are stored with four digits
	bool found = false;
	// The visitor takes the time by value, so the records stay as they are in spite of the
	// const_cast. One second past the limit is the year 10000, which counts as unreadable.
	VisitTimes(const_cast<PlayerRecords &>(records), [&](DateTime time) { found |= time > last; });
	return found;
}

// Expects ShipList to hold every ship, as it does right after reading. A second call would find no
// carriers there and leave CarrierList empty. From D1, C1, D2, C2 it makes the carriers C2, C1 and
// the ships D1, D2. The copy has to come before the erase, and null entries stay in ShipList.
void SplitCarriers(PlayerRecords &records)
{
	auto isCarrier = [](const Ref<PossessionShip> &ship) { return ship && ship->Category == "CV"; };
	records.CarrierList.clear();
	std::copy_if(records.ShipList.rbegin(), records.ShipList.rend(), std::back_inserter(records.CarrierList), isCarrier);
	std::erase_if(records.ShipList, isCarrier);
}
