/*
 * Turns a key into the text of a language and fills values into it. LocalizingText and
 * LocalizationText search the main table through its index, the _Local functions the packaged
 * texts. Both ways choose the language in Column, return the key if there is no row, and pass
 * values on to FillIn. CurrentLanguage gives the player's choice, or the system's language while
 * none is made. Start-up also hands GroupSign to the engine.
 */
#include "core/texts/texts.h"

#include <initializer_list>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/local_setting.h"
#include "engine/core/log.h"
#include "engine/data/group_sign.h"
#include "engine/platform/platform.h"

namespace {

// The two tables differ in what they call Traditional Chinese.
template<class Row>
const std::string &Column(const Row &row, std::string Row::*traditional, std::string_view language)
{
	if(language == "Kor")
		return row.Kor;
	if(language == "Jpn")
		return row.Jpn;
	if(language == "Rus")
		return row.Rus;
	if(language == "Deu")
		return row.Deu;
	if(language == "ChnT")
		return row.*traditional;
	// English also serves an empty language or one without a column.
	return row.Eng;
}

// Tables also hold names that are their own text: only what is spelt like a key is missed.
void ReportMissing(std::string_view key)
{
	// UI_Menu_Back would be reported; a name like Iowa or a whole sentence would not.
	if(key.find('_') != key.npos && key.find(' ') == key.npos)
		LogSlip("no text '" + std::string(key) + "'");
}

const std::string *FindText(std::string_view key)
{
	GameTables &tables = Tables();
	const LocalizingData *row = tables.LocalizingIndex.Find(tables.LocalizingDataList, key);
	// While the table is still empty every key would be missing, so none is reported.
	if(!row && !tables.LocalizingDataList.empty())
		ReportMissing(key);
	// Points into a row of the table, so the callers copy the text or fill it in before they
	// return.
	return row ? &Column(*row, &LocalizingData::ChnT, Player().OptionData.m_Language) : nullptr;
}

// Puts the values where the text has "#1", "#2" and so on; any other "#" stands for itself.
std::string FillIn(const std::string &text, std::initializer_list<std::string_view> values)
{
	std::string filled;
	size_t length = text.size();
	for(std::string_view value : values)
		length += value.size();
	filled.reserve(length);
	size_t from = 0;
	// Only the text is searched, not what was filled in, so a "#" inside a value stays as it is.
	for(size_t mark = text.find('#'); mark != text.npos; mark = text.find('#', mark + 1)) {
		// "#1" gives 0. A character below '1' wraps round to a huge number and fails the range
		// check, just as a digit too high does, and a "#" at the very end is given a number that
		// fails it. Only one digit is read: "#12" is the first value followed by "2".
		size_t number = mark + 1 < text.size() ? size_t(text[mark + 1] - '1') : values.size();
		if(number >= values.size())
			continue;
		// In "Lv #1!" the mark is at 3: "Lv " and the value are appended, from becomes 5, and the
		// "!" follows after the loop.
		filled.append(text, from, mark - from).append(values.begin()[number]);
		from = mark + 2;
	}
	return filled.append(text, from);
}

const std::string *FindLocalText(std::string_view key)
{
	const Localizing_ClientData *row = LocalSetting::Packaged().Find(key);
	if(!row)
		ReportMissing(key);
	return row ? &Column(*row, &Localizing_ClientData::Chn_TW, CurrentLanguage()) : nullptr;
}

// Where the comma is the decimal sign, "259,200 s" reads as four minutes. No line breaks at a narrow no-break space.
const char *GroupSign()
{
	const std::string language = CurrentLanguage();
	return language == "Deu" || language == "Rus" ? "\u202F" : ",";
}

// The variable exists for its initialiser, which runs as the program's static objects are set up.
// Only the function's address is handed over, so the player's language isn't needed yet.
const bool s_GroupsRead = (engine::SetGroupSign(&GroupSign), true);

} // namespace

std::string LocalizingText(std::string_view key)
{
	const std::string *text = FindText(key);
	return text ? *text : std::string(key);
}

std::string LocalizationText(std::string_view key) { return LocalizingText(key); }

std::string LocalizationText(std::string_view key, const TextValue &value1, const TextValue &value2, const TextValue &value3,
                             const TextValue &value4)
{
	const std::string *text = FindText(key);
	// An entry that is its own text is returned as it stands, without filling in.
	if(!text || *text == key)
		return std::string(key);
	// The first value decides how the others are read. After a text, value4 is left out and empty
	// values stay empty.
	if(!value1.IsNumber())
		return FillIn(*text, {value1.Get(), value2.Get(), value3.Get()});
	// After a number, an empty value reads as "0": with the number 5 and an empty value2, "#1/#2"
	// becomes "5/0".
	auto number = [](const TextValue &value) { return value.Get().empty() ? "0" : value.Get(); };
	return FillIn(*text, {value1.Get(), number(value2), number(value3), number(value4)});
}

std::string LocalizationText_Local(std::string_view key)
{
	const std::string *text = FindLocalText(key);
	return text ? *text : std::string(key);
}

std::string LocalizationText_Local(std::string_view key, const TextValue &value1)
{
	const std::string *text = FindLocalText(key);
	return text && *text != key ? FillIn(*text, {value1.Get()}) : std::string(key);
}

std::string DefaultLanguage()
{
	// The system's code must match exactly: "zh-TW" gives ChnT, while a plain "zh" ends at
	// English.
	const std::pair<const char *, const char *> languages[] = {
	        {"ko", "Kor"}, {"ja", "Jpn"}, {"ru", "Rus"}, {"de", "Deu"}, {"zh-TW", "ChnT"}};
	for(auto [system, language] : languages)
		if(SystemLanguage() == system)
			return language;
	return "Eng";
}

std::string CurrentLanguage()
{
	const std::string &chosen = Player().OptionData.m_Language;
	return chosen.empty() ? DefaultLanguage() : chosen;
}

bool RefreshLanguage(std::string &language, const std::string &languageType)
{
	std::string last = languageType; // may be the same text
	language = CurrentLanguage();
	// True if nothing was set yet or the language has changed. Going from "Eng" to "Deu" gives
	// true once; the next call with the updated text gives false.
	return last.empty() || last != language;
}
