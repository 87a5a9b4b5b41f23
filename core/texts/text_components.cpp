/*
 * Sets texts and typefaces of a layout to suit the player's language. LocalizationText waits for
 * the main text table before it sets its text, while UI_OpeningLocalizedKey takes the packaged
 * texts at once. TextFontChanger picks the typeface through BoldFont or RegularFont, and
 * FontChange puts that component on the texts of a whole object.
 */
#include "core/texts/text_components.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/texts/texts.h"
#include "engine/draw/text_mesh.h"

COMPONENT(Orvendale::LocalizationText, Key)
COMPONENT(Orvendale::UI_OpeningLocalizedKey, m_Key)
COMPONENT(Orvendale::TextFontChanger)

namespace {

const Font *FontOf(std::string language, const char *weight)
{
	if(language.empty())
		language = CurrentLanguage();
	// These three share one typeface: "Jpn" in bold loads Font/NotoSansCJKkr-Bold.
	bool isAsian = language == "Kor" || language == "Jpn" || language == "ChnT";
	return Font::Load((isAsian ? "Font/NotoSansCJKkr-" : "Font/NotoSansDisplay-") + std::string(weight));
}

} // namespace

const Font *BoldFont(std::string_view language) { return FontOf(std::string(language), "Bold"); }
const Font *RegularFont(std::string_view language) { return FontOf(std::string(language), "Regular"); }

namespace Orvendale {

// Shared cards carry one for whoever gives them a key.
void LocalizationText::OnFirstRun()
{
	if(!Key.empty())
		StartRoutine(ShowWhenReady());
}

Routine LocalizationText::ShowWhenReady()
{
	// Before the table is filled, a look-up would only return the key, and the key would be shown.
	co_await Until([] { return !Tables().LocalizingDataList.empty(); });
	LocalizationRefresh();
}

void LocalizationText::LocalizationRefresh()
{
	Handle<Text> text = Get<Text>();
	if(text && !Key.empty())
		text->SetText(LocalizingText(Key));
}

void UI_OpeningLocalizedKey::OnFirstRun()
{
	if(!m_Key.empty())
		SetText();
}

void UI_OpeningLocalizedKey::SetText() { SetText(LocalizationText_Local(m_Key)); }

void UI_OpeningLocalizedKey::SetText(const std::string &value)
{
	// The same member is passed twice, as the language of the last call and as the place for the
	// current one. It starts empty, which counts as a change, so the first call gets through.
	if(!RefreshLanguage(m_LastLanguage, m_LastLanguage))
		return;
	if(Handle<Text> text = Get<Text>())
		text->SetText(value);
	else if(Handle<TextMesh> mesh = Get<TextMesh>())
		mesh->text = value;
}

void TextFontChanger::OnCreated()
{
	Handle<Text> text = Get<Text>();
	if(!text)
		return;
	// The weight is read from the name of the font the layout came with, so this must happen
	// before SetFont replaces it.
	bool isBold = text->GetFont()->GetName().find("Bold") != std::string::npos;
	text->SetFont(isBold ? BoldFont() : RegularFont());
}

void FontChange(Obj target)
{
	for(const Handle<Text> &text : target->GetAllBelow<Text>(true))
		text->GetObject().GetOrAdd<TextFontChanger>();
}

} // namespace Orvendale
