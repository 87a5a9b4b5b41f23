/*
 * Fills a numbered list, fades a message in and out, switches the language and shows each volume
 * as the mixer's decibels. The first run puts fresh options in place before it sets both volumes,
 * since the other order would wipe them out. The two grid methods share m_Columns: a drag writes a
 * card's column there, and the check reads it.
 */
#include "tools/gallery/kit_gallery.h"

#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/text_components.h"
#include "engine/data/format.h"
#include "engine/sound/mixer.h"

COMPONENT(KitGallery, Tween, Message, List, Rows)
HANDLERS(KitGallery, ShowMessage, Language, Master, Music)

void KitGallery::OnFirstRun()
{
	List->SetFiller([](Obj cell, int row) {
		if(row >= 0)
			cell->Find("Text")->Get<Text>()->SetText("No. " + std::to_string(row + 1));
	});
	List->ClearCells();
	List->SetCount(Rows);
	List->Refill();
	Player().OptionData = OptionData(true);
	Master(100);
	Music(100);
}

void KitGallery::ShowMessage()
{
	// Flipped first, so the fade below runs towards the new state: the first call goes from 0 to
	// 1.
	m_IsMessageShown = !m_IsMessageShown;
	Tween->SetTweenAlpha(Message, false, m_IsMessageShown ? 0 : 1, m_IsMessageShown ? 1 : 0, 0, 0.15f);
}

void KitGallery::Language(std::string code)
{
	Player().OptionData.m_Language = code;
	for(const auto &text : GetObject().GetAllBelow<Orvendale::LocalizationText>(true)) {
		if(text->Key.empty())
			continue;
		text->Get<Text>()->SetFont(BoldFont());
		text->LocalizationRefresh();
	}
}

void KitGallery::Master(float volume)
{
	Player().OptionData.MasterVolume = int(volume);
	Player().OptionData.VolumeRefreshMaster();
	ShowVolume("Master_Vol", "Volumes/Text_Master");
}

void KitGallery::Music(float volume)
{
	Player().OptionData.MusicVolume = int(volume);
	Player().OptionData.VolumeRefreshBGM();
	ShowVolume("BGM_Vol", "Volumes/Text_Music");
}

void KitGallery::ShowVolume(const char *parameter, const char *path)
{
	// Stays 0 when there is no mixer, and the text then reads "0 dB".
	float decibels = 0;
	if(Ref<Mixer> mixer = Mixer::Find("Audio/InGame/Mixer/InGame"))
		mixer->GetParameter(parameter, decibels);
	Find(path)->Get<Text>()->SetText(Format(decibels, "0.##") + " dB");
}

bool KitGallery::Formation_ShipPositionCheck(int RemoveSlot, int Cur_X, int)
{
	// The moved card is left out, or its old place would block it. With card 1 at column 5, card 0
	// may go to 3 (two cells away) but not to 4.
	return std::all_of(m_Columns.begin(), m_Columns.end(), [&](const auto &card) {
		return card.first == RemoveSlot || std::abs(card.second - Cur_X) >= ShipLength(card.first);
	});
}

void KitGallery::Formation_ShipPosition_DragSet(int Slot, int Cur_X, int) { m_Columns[Slot] = Cur_X; }
