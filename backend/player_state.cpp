// From the stored texts to the records in memory.

#include "backend/manager_playfab.h"
#include "core/texts/texts.h"
#include "rules/ranked.h"
#include "services/player_data.h"
#include "specs/ship_list.h"

// Every record that the data holds, in the order of the data: some set what others read.
void Manager_Playfab::ReadRecords(const DataMap &data)
{
	for(const auto &[key, json] : data) {
		const StoredRecord *record = FindRecord(key);
		if(!record)
			continue;
		ReadRecord(*record, *this, json);
		std::string_view name = record->Key;
		if(name == "PvpInfo")
			PvpInfoInit = HasRankedState();
		else if(name == "OptionData") {
			OptionData.GraphicRefresh();
			OptionData.VolumeRefresh();
		}
	}
	if(OptionData.m_Language.empty())
		OptionData.m_Language = DefaultLanguage();
	m_OptionDataComplete = true;
	CalculateShips();
}
