/*
 * Turns keyed rows of text into a scrollable notice and copies its text to the clipboard. Enabling
 * the component starts a routine that waits for the game's tables, writes the rows and, a frame
 * later, arranges them. Writing sends a row either to one of the fixed texts or to a new
 * paragraph, and gathers m_OriginText on the way, which the copy button uses later. The styles
 * named in a key decide a paragraph's look, gap and indent.
 */
#include "backend/notice.h"

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "core/texts/texts.h"
#include "engine/data/parse.h"
#include "engine/platform/platform.h"

COMPONENT(UI_Notice, m_Group, m_InfoGroup, m_Title, m_NoteDate, m_CopyTexts, m_Overview, m_Button_CloseText, m_CopyedAlarm,
          m_InfoScroll, m_Sub_Info, m_Sub_Info_SelectAlarm, m_DebugField)
HANDLERS(UI_Notice, OpenInfo, CloseInfo, SetText, SetText_Line, SetSubInfoSelectedRefresh, GetText)

namespace {

constexpr float kIndent = 16;

struct Style {
	const char *Name;
	Color Ink;
	int FontSize;
	float SameGap, OtherGap; // above it, after a paragraph of the same or of another style
};
constexpr Style kStyles[] = {
        {"Subtitle", {0.94f, 0.71f, 0.29f, 1}, 36, 16, 64}, {"Contents", {0.95f, 0.97f, 1, 1}, 28, 0, 16},
        {"Warning", {0.89f, 0.41f, 0.35f, 1}, 25, 16, 16},  {"Overview", {0.85f, 0.91f, 0.96f, 1}, 28, 0, 16},
        {"Name", {0.44f, 0.83f, 0.91f, 1}, 28, 32, 32},     {"Description", {0.72f, 0.8f, 0.85f, 1}, 25, 0, 16},
        {"Reward", {0.35f, 0.79f, 0.65f, 1}, 25, 8, 17},    {"EndNotice", {0.95f, 0.97f, 1, 1}, 32, 16, 50},
        {"HelpMail", {0.44f, 0.83f, 0.91f, 1}, 28, 16, 16},
};
constexpr int kSubSubtitleSize = 32; // of a subtitle inside a chapter

const Style *FindStyle(std::string_view name)
{
	for(const Style &style : kStyles)
		if(style.Name == name)
			return &style;
	return nullptr;
}

// The column that the player reads; the conversion's notice is written in two languages only.
const std::string &Column(const NoticeStatus &row, bool title)
{
	const std::string &language = Manager_Playfab::Instance()->OptionData.m_Language;
	if(language == "Kor")
		return row.Kor;
	if(title)
		return row.Eng;
	// A language that is not listed here reads English.
	return language == "Jpn"    ? row.Jpn
	       : language == "Rus"  ? row.Rus
	       : language == "Deu"  ? row.Deu
	       : language == "ChnT" ? row.ChnT
	                            : row.Eng;
}

// "<Resource_001> 500" names what is inside the brackets.
std::string NameRewards(const std::string &text)
{
	std::string named;
	for(size_t start = 0;;) {
		size_t open = text.find('<', start), close = text.find('>', open);
		// If there is no '<', open is npos and the search for '>' fails too, so one test covers
		// both. An unclosed '<' stays in the text as it is.
		if(close == std::string::npos)
			return named + text.substr(start);
		named += text.substr(start, open - start) + LocalizationText(text.substr(open + 1, close - open - 1));
		// In "<Resource_001> 500" the brackets are at 0 and 13, so twelve characters are looked up
		// and the search goes on at 14, with " 500" left over.
		start = close + 1;
	}
}

} // namespace

std::string UI_Notice::StyleOf(const std::vector<std::string> &key)
{
	// The last style in the key wins: "Note_01_Subtitle_Contents" gives "Contents". The first part
	// is not looked at, and an empty key ends the loop at once.
	for(size_t i = key.size(); i-- > 1;)
		if(FindStyle(key[i]))
			return key[i];
	return "";
}

int UI_Notice::DepthOf(const std::vector<std::string> &key)
{
	int depth = 0;
	// Counts the styles before the last part, and once more for a part that follows "Subtitle" and
	// is not the last. "Note_01_Subtitle" has depth 0, "Note_01_Subtitle_Contents" 1 and
	// "Note_01_Subtitle_02_Contents" 2.
	for(size_t i = 0; i + 2 < key.size(); i++)
		depth += (FindStyle(key[i + 1]) && key[i + 1] != "HelpMail") || key[i] == "Subtitle";
	return depth;
}

// Whoever turned the page too soon has ended that.
void UI_Notice::OnEnabled()
{
	if(!isInit)
		StartRoutine(Init());
}

Routine UI_Notice::Init()
{
	m_InfoGroup->SetAlpha(0);
	m_InfoGroup->SetReceivesTouches(false);
	co_await NextFrame();
	co_await NextFrame();
	co_await Until([] { return Manager_Playfab::Instance() && Manager_Playfab::Instance()->m_TitleDataComplete; });
	// A run that was cut short may have written the paragraphs already; writing again would double
	// them, so only the arranging is repeated.
	if(m_Paragraphs.empty())
		Write();
	co_await NextFrame();
	Arrange();
	m_InfoGroup->SetAlpha(1);
	m_InfoGroup->SetReceivesTouches(true);
	// Set last, so that a run that ended early starts again at the next enabling.
	isInit = true;
}

void UI_Notice::Write()
{
	const bool title = Manager_UI_Loading::Instance() && Manager_UI_Loading::Instance()->m_SceneType == SceneType::Opening;
	const Manager_Playfab &player = *Manager_Playfab::Instance();
	for(const Ref<NoticeStatus> &row : title ? player.NoticeStatusList_AccountExchange : player.NoticeStatusList) {
		const std::vector<std::string_view> parts = Split(row->Key, '_');
		const std::vector<std::string> key(parts.begin(), parts.end());
		std::string value = Column(*row, title);
		const bool fixed = SetFixedText(key, value);
		// Title and overview also belong to the copied text; the other fixed texts are only shown.
		// A fixed row has two key parts, so key[1] exists.
		if(fixed && key[1] != "Title" && key[1] != "Overview")
			continue;
		if(!fixed)
			value = AddParagraph(key, value);
		// AddParagraph has to run before this, as it sets the m_Depth that indents the copied line
		// by two spaces a level.
		m_OriginText += (m_OriginText.empty() ? "" : "\n") + std::string(size_t(m_Depth) * 2, ' ') + value;
	}
}

bool UI_Notice::SetFixedText(const std::vector<std::string> &key, const std::string &value)
{
	const std::pair<const char *, const Handle<Text> &> fixed[] = {
	        {"Title", m_Title},       {"NoteDate", m_NoteDate},      {"CopyTexts", m_CopyTexts},
	        {"Overview", m_Overview}, {"Close", m_Button_CloseText}, {"Copyed", m_CopyedAlarm}};
	// "Note_Overview" fills the fixed text, while "Note_01_Overview" has three parts and becomes a
	// paragraph in that style.
	if(key.size() != 2)
		return false;
	for(const auto &[name, text] : fixed)
		if(key[1] == name) {
			text->SetText(value);
			return true;
		}
	return false;
}

std::string UI_Notice::AddParagraph(const std::vector<std::string> &key, std::string value)
{
	const std::string name = StyleOf(key);
	const Style *style = FindStyle(name);
	// Without a style no line appears on the screen, but the text still goes back to Write and
	// into the copy.
	if(!style) {
		Log("Fail");
		return value;
	}
	constexpr size_t kChapterKey = 3;
	if(name == "Reward")
		value = NameRewards(value);
	m_Depth = DepthOf(key);
	LayoutRect &content = *m_InfoScroll->GetContent();
	Obj line = Clone(&m_Sub_Info->GetObject(), &content.GetObject());
	line->SetActive(true);
	Handle<Text> text = line->Get<Text>();
	text->SetTouchable(name == "HelpMail");
	text->SetColor(style->Ink);
	// "Note_01_Subtitle" has three parts and gets 36; "Note_01_Subtitle_02" has four and gets 32.
	text->SetFontSize(name == "Subtitle" && key.size() > kChapterKey ? kSubSubtitleSize : style->FontSize);
	text->SetText(value);
	// Leaves one indent free on the right: at depth 1 in a content 600 wide, the line starts at 16
	// and is 568 wide. The width goes in first, so that the preferred height is asked for with it
	// in place.
	text->Layout().SetSize({content.GetWidth() - float(m_Depth + 1) * kIndent, 0});
	text->Layout().SetSize({text->Layout().GetWidth(), text->GetPreferredHeight()});
	text->Layout().SetAnchoredPosition({float(m_Depth) * kIndent, 0});
	// The first paragraph finds m_LastStyle empty and takes OtherGap.
	m_Paragraphs.push_back({text, m_LastStyle == name ? style->SameGap : style->OtherGap});
	m_LastStyle = name;
	return value;
}

// One below the other, from the overview down.
void UI_Notice::Arrange()
{
	constexpr float kMargin = 16;
	// y falls as the lines go down. From an overview at -40 that is 100 high it starts at -140; a
	// line with gap 16 and height 30 lies at -156 and leaves y at -186.
	float y = m_Overview->Layout().GetAnchoredPosition().y - m_Overview->GetPreferredHeight();
	for(const Paragraph &paragraph : m_Paragraphs) {
		LayoutRect &line = paragraph.Line->Layout();
		y -= paragraph.Gap;
		line.SetAnchoredPosition({line.GetAnchoredPosition().x, y});
		y -= line.GetSize().y;
	}
	LayoutRect &content = *m_InfoScroll->GetContent();
	// y is below zero here, so subtracting it adds the height: -186 gives 16 + 186 = 202.
	content.SetSize({content.GetWidth(), kMargin - y});
}

void UI_Notice::SetText() { Copy(m_OriginText); }
void UI_Notice::SetText_Line(Obj line) { Copy(line->Get<Text>()->GetText()); }

void UI_Notice::Copy(const std::string &text)
{
	SetClipboard(text);
	SetSubInfoSelectedRefresh();
	// Reads the clipboard back, so it must follow SetClipboard.
	GetText();
}

void UI_Notice::GetText()
{
	if(m_DebugField)
		m_DebugField->SetText(GetClipboard());
}

// In for a quarter, there until three quarters, gone after a second.
void UI_Notice::OnStep()
{
	// At 0.1 this gives 0.4, at 0.5 it gives 2, clamped to 1. At rest the time is 1 and the
	// message stays invisible.
	m_Sub_Info_SelectAlarm->SetAlpha(Clamp01(4 * std::min(m_PulseTime, 1 - m_PulseTime)));
	m_PulseTime = std::min(1.f, m_PulseTime + World::Get().Clock.Delta());
}
