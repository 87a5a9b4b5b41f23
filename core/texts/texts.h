#pragma once
// Every text that a player sees, by its key, in the player's language.
//
// The main table comes with the game's tables after the sign-in; the local one is packaged
// and serves the screens before it. A key that neither has is shown itself.

#include <concepts>
#include <string>
#include <string_view>

#include "engine/data/format.h"

// What takes the place of "#1" to "#4": a text, or a number in its plain form. Only for
// passing on to the functions below: a text is not copied.
class TextValue {
public:
	TextValue() = default;
	TextValue(const std::string &text) : m_Text(text) {}
	TextValue(const char *text) : m_Text(text) {}
	TextValue(float number) : m_Number(engine::Format(number)), m_Text(m_Number), m_IsNumber(true) {}
	template<std::integral T>
	TextValue(T number) : m_Number(engine::Format(number)), m_Text(m_Number), m_IsNumber(true)
	{}
	TextValue(const TextValue &) = delete;
	std::string_view Get() const { return m_Text; }
	bool IsNumber() const { return m_IsNumber; }

private:
	std::string m_Number;
	std::string_view m_Text;
	bool m_IsNumber = false;
};

std::string LocalizingText(std::string_view key);
std::string LocalizationText(std::string_view key);
// A placeholder without a value reads as nothing beside texts and as 0 beside numbers; texts serve three.
std::string LocalizationText(std::string_view key, const TextValue &value1, const TextValue &value2 = {},
                             const TextValue &value3 = {}, const TextValue &value4 = {});

std::string LocalizationText_Local(std::string_view key);
std::string LocalizationText_Local(std::string_view key, const TextValue &value1); // for "#1" alone

// --- Languages: "Kor", "Eng", "Jpn", "Rus", "Deu", "ChnT".

// The system's language, English when it is none of them.
std::string DefaultLanguage();
// The player's choice, before the sign-in the default.
std::string CurrentLanguage();
// Answers the current language; true when a text last set in the other one must be set again.
bool RefreshLanguage(std::string &language, const std::string &languageType);
