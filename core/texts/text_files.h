#pragma once
// Texts as they are written: JSON files with one entry a key, in all six languages.
//
//     { "UI_Menu_Back": {"Kor": "뒤로", "Eng": "Back", "Jpn": "戻る", "Rus": "Назад", "Deu": "Zurück", "ChnT": "返回"} }
//
// content/texts holds the game's, content/scenes/opening/texts those that are shown before the sign-in.
// All files of a folder are read together, so that a new screen brings a file of its own.

#include "core/records/common.h"

struct TextEntry {
	std::string Kor;
	std::string Eng;
	std::string Jpn;
	std::string Rus;
	std::string Deu;
	std::string ChnT;
};

// In the order of the files' names. A key that stands twice or lacks a language is logged as
// an error with its file; the first one counts, and English fills the gap.
OrderedMap<TextEntry> ReadTextFiles(std::string_view folder);

// A name that doesn't open its line loses its capital in English and Russian; German nouns keep theirs.
std::string InsideALine(std::string name, std::string_view language);
