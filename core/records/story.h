#pragma once
// Texts that are told: dialogs, tutorials, notices, and the rows of the text tables.

#include "core/records/common.h"

struct LocalizingData {
	std::string Key;
	std::string Kor;
	std::string Eng;
	std::string Jpn;
	std::string Rus;
	std::string Deu;
	std::string ChnT;
};

// A text of the table that is packaged with the game, for the screens before the sign-in.
struct Localizing_ClientData {
	std::string Index;
	std::string Kor;
	std::string Eng;
	std::string Jpn;
	std::string Rus;
	std::string Deu;
	std::string Chn_TW;
};

struct NoticeStatus {
	std::string Key;
	std::string Kor;
	std::string Eng;
	std::string Jpn;
	std::string Rus;
	std::string Deu;
	std::string ChnT;
};

// One line of a scene. In the portraits, the name, the background and the object "Clear"
// removes what is shown and an empty text keeps it; an empty picture name hides the picture.
struct DialogStatus {
	std::string Index;
	std::string CharacterLeft;
	std::string CharacterCenter;
	std::string CharacterRight;
	std::string CharacterName;
	int Show = 0; // who speaks: 1 left, 2 centre, 3 right, 4 all
	std::string DialogText;
	std::string BackgroundIndex;
	std::string ImageName;
	std::string PrefabName;
};

struct DialogTable {
	std::string Index;
	Records<DialogStatus> DialogList;

	void AddDialog(const DialogStatus &dialogStatus);
};

struct TutorialStatus {
	std::string Index;
	std::string DialogIndex;
	std::string TutorialType; // "Compulsion" drives the lobby, "Open" plays its scene once
	std::string Name;
	std::string StartDescription;
	std::string EndDescription;
	std::string Image;
	std::string RewardType;
	std::string RewardIndex;
	int RewardCount = 0;
};
