/*
 * Reads the packaged texts into rows on first use and finds them by key.
 */
#include "core/texts/local_setting.h"

#include "core/texts/text_files.h"

const LocalSetting &LocalSetting::Packaged()
{
	// A static local is initialised once, even if several threads ask together, so the files are
	// read a single time and the reference stays good until the program shuts down.
	static const LocalSetting packaged = [] {
		LocalSetting setting;
		// The row is filled by position, so this list must keep the order of its fields; ChnT
		// lands in Chn_TW.
		for(auto &[key, text] : ReadTextFiles("scenes/opening/texts"))
			setting.Localizing_ClientList.push_back(std::make_shared<Localizing_ClientData>(
			        Localizing_ClientData{key, text.Kor, text.Eng, text.Jpn, text.Rus, text.Deu, text.ChnT}));
		return setting;
	}();
	return packaged;
}

const Localizing_ClientData *LocalSetting::Find(std::string_view key) const
{
	for(const Ref<Localizing_ClientData> &row : Localizing_ClientList)
		if(row->Index == key)
			return row.get();
	return nullptr;
}
