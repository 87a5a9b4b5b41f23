/*
 * Makes the starting state of a sample account and writes the finished account as JSON text.
 * Beginner fills the records from the stored sample "new", PlaceInFleet enters ships into a fleet,
 * and the WriteAccount overload for PlayerRecords turns each record into text before handing them
 * to the one that joins them.
 */
#include "tools/tables/sample_account.h"

#include "services/embedded/title_content.h"
#include "services/player_data.h"

PlayerRecords Beginner()
{
	PlayerRecords player;
	// A key that FindRecord doesn't know is passed over.
	for(const auto &[key, json] : ReadSample("new").Records)
		if(const StoredRecord *record = FindRecord(key))
			ReadRecord(*record, player, json);
	player.OptionData.m_Language.clear();                       // the language of whoever plays it
	player.PlayerData.CompleteTutorialIndex = {"Tutorial_000"}; // past the first battle
	return player;
}

Terms AgreedTerms(DateTime time) { return {"1", true, true, false, time}; }

// Each ship has a row to herself, the carrier the middle one; light ships lead. The place is that of the bow.
void PlaceInFleet(FleetData &fleet, int number, int slot, PossessionShip &ship)
{
	// Row 3 is kept for slot 0. Slots 1 to 3 take rows 0 to 2 and slots 4 to 6 their own number,
	// so no two share a row.
	constexpr int kMiddle = 3;
	const std::string &type = ship.Category;
	// Ship and fleet point at each other, so both sides are set together.
	ship.Fleet = number;
	fleet.ShipList[size_t(slot)] = ship.InstanceId;
	fleet.ShipPosition_X[size_t(slot)] = type == "CV" ? 4 : type == "BB" ? 5 : type == "CL" ? 7 : 8;
	fleet.ShipPosition_Y[size_t(slot)] = slot == 0 ? kMiddle : slot <= kMiddle ? slot - 1 : slot;
}

std::string WriteAccount(const std::string &name, const DataMap &records, DateTime made)
{
	std::string json = "{\"Name\":" + ToJson(name) + ",\"Icon\":\"Frame_00/Emblem_0100\",";
	if(!made.IsZero())
		json += "\"Made\":" + ToJson(made.ToString()) + ",";
	json += "\"Records\":{";
	// The values are JSON already and go in unquoted; only the keys are escaped. The text ends in
	// '{' just before the first record, which therefore gets no comma.
	for(const auto &[key, value] : records)
		json += (json.back() == '{' ? "" : ",") + ToJson(key) + ":" + value;
	return json + "}}";
}

std::string WriteAccount(const std::string &name, const PlayerRecords &player, std::string_view without, DateTime made)
{
	DataMap records;
	for(const StoredRecord &record : StoredRecords())
		if(record.Key != without)
			records[record.Key] = WriteRecord(record, player);
	return WriteAccount(name, records, made);
}
