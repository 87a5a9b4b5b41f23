/*
 * Checks how a notice gets from rows to the screen and to the clipboard: first how the parts of a
 * key settle a line's style and depth, then how a player's rows are laid out and copied. The
 * second part needs a signed-in player, because the notice takes its rows from the manager's list.
 */
#include "backend/notice.h"

#include "engine/platform/platform.h"
#include "engine/tree/tree.h"
#include "tests/backend/back_end_run.h"

using NoticeTest = BackEndRun;

TEST(NoticeKeys, TellStyleAndDepth)
{
	using Key = std::vector<std::string>;
	// A number at the end doesn't hide the style before it, so N, Contents, 2 is still Contents.
	// Of two styles in one key the later one counts. Reward, 1 gives no style and depth 0.
	const std::tuple<Key, const char *, int> cases[] = {
	        {{"N", "Subtitle"}, "Subtitle", 0},
	        {{"N", "Subtitle", "Contents"}, "Contents", 1},
	        {{"N", "1", "Subtitle", "2", "Subtitle"}, "Subtitle", 2},
	        {{"N", "Contents", "2"}, "Contents", 1},
	        {{"N", "1", "HelpMail", "2"}, "HelpMail", 0},
	        {{"Reward", "1"}, "", 0},
	};
	for(const auto &[key, style, depth] : cases) {
		EXPECT_EQ(UI_Notice::StyleOf(key), style);
		EXPECT_EQ(UI_Notice::DepthOf(key), depth) << key.size() << " parts, " << style;
	}
}

TEST_F(NoticeTest, ItIsWrittenOneBelowTheOtherAndCopied)
{
	Manager_Playfab &player = SignInToEnd("veteran");
	player.NoticeStatusList.clear();
	for(auto [key, text] : {std::pair("N_Title", "Title"),
	                        {"N_NoteDate", "Today"},
	                        {"N_1_Subtitle", "Port"},
	                        {"N_1_Contents", "One"},
	                        {"N_2_Contents", "Two"},
	                        {"N_2_Contents_Reward", "<UI_Menu_Port> < 500"}}) {
		auto row = std::make_shared<NoticeStatus>();
		row->Key = key;
		row->Eng = text;
		player.NoticeStatusList.push_back(row);
	}
	Obj root = BuildTree(R"(<o name="Root"> <Canvas/> <o name="Notice" use="scenes/opening/cards/notice" active="true"/> </o>)");
	Handle<UI_Notice> notice = root->GetBelow<UI_Notice>();
	ASSERT_TRUE(RunUntil([&] { return notice->isInit; }));

	std::vector<Obj> lines = notice->m_InfoScroll->GetContent()->GetObject().Children();
	lines.erase(lines.begin(), lines.begin() + 2); // the overview and the template
	// Six rows give four lines, as the title and the date don't become lines of this list.
	ASSERT_EQ(lines.size(), 4u);
	auto top = [&](size_t line) { return lines[line]->Layout()->GetAnchoredPosition().y; };
	// Heights grow upwards, so the top less the height is the lower edge of the line above. With a
	// top of -10, a height of 20 and the next top at -46, the gap is 16.
	auto gap = [&](size_t line) { return top(line - 1) - lines[line - 1]->Layout()->GetSize().y - top(line); };
	EXPECT_NEAR(gap(1), 16, 0.001f);
	EXPECT_NEAR(gap(2), 0, 0.001f);
	EXPECT_NEAR(gap(3), 17, 0.001f);
	EXPECT_FLOAT_EQ(lines[3]->Layout()->GetAnchoredPosition().x, 16);

	notice->SetText();
	// The date is left out, a name in angle brackets is replaced by its text, a lone < stays, and
	// the deeper line is indented.
	EXPECT_EQ(GetClipboard(), "Title\nPort\nOne\nTwo\n  Port < 500");
}
