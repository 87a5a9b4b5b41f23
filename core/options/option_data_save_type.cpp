/*
 * Writes a chosen set of option fields as one JSON object, in the order of the list here, finding
 * each field by name in the record's table.
 */
#include "core/options/option_data_save_type.h"

#include "engine/data/json.h"

std::string OptionDataSaveType::Write(const OptionData &options)
{
	std::string text;
	for(const char *name : {"NightNoti", "ProductionNoti", "RepairNoti", "MaxResourceNoti", "ExpeditionNoti", "MasterVolume",
	                        "MusicVolume", "BattleSFXVolume", "UISFXVolume", "BatteryOptimization", "isShadow", "GraphicQuality",
	                        "isQuickProduce", "m_Language", "isProducePresentation", "Resolution", "Frame"}) {
		// The result is dereferenced unchecked, so each listed name must be a registered field.
		const Field &field = *RecordOf<OptionData>().Find(name);
		text += (text.empty() ? "{\"" : ",\"") + std::string(name) + "\":";
		WriteJson(field.type(), field.In(&options), text);
	}
	return text + "}";
}
