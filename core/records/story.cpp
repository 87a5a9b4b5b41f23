/*
 * Lists the fields of the text, dialog and tutorial records, and gathers single dialog lines into
 * a table.
 */
#include "core/records/story.h"

RECORD(LocalizingData, Key, Kor, Eng, Jpn, Rus, Deu, ChnT)
RECORD(Localizing_ClientData, Index, Kor, Eng, Jpn, Rus, Deu, Chn_TW)
RECORD(NoticeStatus, Key, Kor, Eng, Jpn, Rus, Deu, ChnT)
RECORD(DialogStatus, Index, CharacterLeft, CharacterCenter, CharacterRight, CharacterName, Show, DialogText, BackgroundIndex,
       ImageName, PrefabName)
RECORD(DialogTable, Index, DialogList)
RECORD(TutorialStatus, Index, DialogIndex, TutorialType, Name, StartDescription, EndDescription, Image, RewardType, RewardIndex,
       RewardCount)

void DialogTable::AddDialog(const DialogStatus &dialogStatus)
{
	// Each line overwrites the table's Index, so the last one added decides it.
	Index = dialogStatus.Index;
	// The table gets a copy of its own: later changes to the argument don't reach it.
	DialogList.push_back(std::make_shared<DialogStatus>(dialogStatus));
}
