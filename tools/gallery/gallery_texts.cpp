// Nobody signs in for a gallery: this fetches the texts straight from their files, and the
// language from the system.

#include "core/game.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/text_files.h"
#include "core/texts/texts.h"

class GalleryTexts : public Component {
public:
	void OnCreated() override
	{
		Player().OptionData.m_Language = DefaultLanguage();
		Records<LocalizingData> &rows = Tables().LocalizingDataList;
		if(!rows.empty())
			return;
		for(auto &[key, text] : ReadTextFiles("texts"))
			rows.push_back(std::make_shared<LocalizingData>(
			        LocalizingData{key, text.Kor, text.Eng, text.Jpn, text.Rus, text.Deu, text.ChnT}));
	}
	// The next run may be another journey.
	void OnDestroyed() override { Player().OptionData = {}; }
};

COMPONENT(GalleryTexts)
