#pragma once
// Texts in layouts that follow the player's language.

#include "core/game.h"
#include "engine/ui/text.h"

namespace Orvendale {

// Shows the text of its key as soon as the texts are there.
class LocalizationText : public Component {
public:
	std::string Key;
	void LocalizationRefresh();
	void OnFirstRun() override;

private:
	Routine ShowWhenReady();
};

// The same for the screens before the sign-in, from the texts that are packaged with the game.
class UI_OpeningLocalizedKey : public Component {
public:
	std::string m_Key;
	std::string m_LastLanguage; // in which the text was last set
	void SetText();
	void SetText(const std::string &value);
	void OnFirstRun() override;
};

// Gives its text the bold or the regular font of the player's language, once.
class TextFontChanger : public Component {
public:
	void OnCreated() override;
};

// Fits every text at or below an object that way, inactive ones included.
void FontChange(Obj target);

} // namespace Orvendale

// The typefaces of a language; the current one's if none is named.
const Font *BoldFont(std::string_view language = "");
const Font *RegularFont(std::string_view language = "");
