#pragma once
// A notice to read: title, date, overview and paragraphs in several styles, laid out once from
// keyed texts that come with the game's tables. A key such as "Note_01_Subtitle_Contents" says
// what its text is and how deep it lies. The player can copy all of it, or one line.

#include "core/game.h"
#include "core/records/story.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"

class UI_Notice : public Component {
public:
	Handle<CanvasGroup> m_Group, m_InfoGroup;
	Handle<Text> m_Title, m_NoteDate, m_CopyTexts, m_Overview, m_Button_CloseText, m_CopyedAlarm;
	Handle<ScrollRect> m_InfoScroll;
	Handle<Text> m_Sub_Info; // what paragraphs are copies of
	Handle<CanvasGroup> m_Sub_Info_SelectAlarm;
	Handle<Text> m_DebugField; // if a layout has one, it shows what was copied
	bool isInit = false;

	void OnEnabled() override;
	void OnStep() override;
	void OpenInfo() { m_Group->GetObject().SetActive(true); }
	void CloseInfo() { m_Group->GetObject().SetActive(false); }
	void SetText();                                       // copies the whole notice
	void SetText_Line(Obj line);                          // or one paragraph
	void SetSubInfoSelectedRefresh() { m_PulseTime = 0; } // says that something was copied
	void GetText();

	// What a key says about its paragraph; an empty style is none.
	static std::string StyleOf(const std::vector<std::string> &key);
	static int DepthOf(const std::vector<std::string> &key);

private:
	struct Paragraph {
		Handle<Text> Line;
		float Gap = 0; // above it
	};

	Routine Init();
	void Write();
	bool SetFixedText(const std::vector<std::string> &key, const std::string &value);
	std::string AddParagraph(const std::vector<std::string> &key, std::string value);
	void Arrange();
	void Copy(const std::string &text);

	std::vector<Paragraph> m_Paragraphs;
	std::string m_LastStyle;
	int m_Depth = 0;
	std::string m_OriginText; // what the copy button copies
	float m_PulseTime = 1;    // of the message that something was copied; over at 1
};
