/*
 * Runs the tutorial and dialog director inside a started lobby and lets time pass to see lines
 * typed, controls waited for and rewards given; the typewriter's text cutting is checked without a
 * lobby. Steps are entered by script index and sequence number, and Pass then has to run the clock
 * before a timed effect shows.
 */
#include "core/kit/elements.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "lobby/frame/facility_screen.h"
#include "story/manager_dialog.h"
#include "story/tutorial_scripts.h"
#include "tests/lobby/lobby_run.h"

TEST(Typewriter, CountsLettersAndKeepsSpansClosed)
{
	// Spaces and closed tags don't count as letters: of the coloured line the 7th letter ends the
	// span and the 8th is the mark after it. A cut inside a span still gets its closing tag, while
	// a lone < or an unclosed tag counts as text.
	const struct {
		const char *line;
		size_t letters;
		const char *typed;
	} cases[] = {
	        {"함대 출항", 2, "함대"},
	        {"함대 출항", 3, "함대 출"},
	        {"a <color=#F0B64A>big gun</color>!", 2, "a <color=#F0B64A>b</color>"},
	        {"a <color=#F0B64A>big gun</color>!", 7, "a <color=#F0B64A>big gun</color>"},
	        {"a <color=#F0B64A>big gun</color>!", 8, "a <color=#F0B64A>big gun</color>!"},
	        {"1 < 2", 2, "1 <"},
	        {"a <color=#open", 2, "a <"},
	        {"end  ", 9, "end  "},
	};
	for(const auto &[line, letters, typed] : cases)
		EXPECT_EQ(TypedPart(line, letters), typed) << line << ", " << letters;
}

class Story : public LobbyRun {
protected:
	static Manager_Dialog &Director() { return *Manager_Dialog::Instance(); }
};

// The rows of the ship list exist only while it is open; the first fleet's journey touches them.
TEST_F(Story, EveryControlThatAScriptNamesIsOnItsScreen)
{
	for(const TutorialScript &script : TutorialScripts())
		for(const TutorialStep &step : script.Steps) {
			const std::string_view path = step.Path;
			if(!path.empty() && path.find("ScrollView/Content") == path.npos) {
				EXPECT_TRUE(step.FindControl()) << script.Index << ": " << path;
			}
		}
}

TEST_F(Story, AControlThatNeverShowsEndsTheTutorialAndFreesThePlayer)
{
	Director().TutorialStart("Tutorial_002", 12); // points into the ship list, which is closed
	EXPECT_TRUE(Director().isTutorialStart);
	// Long enough for the director to give up waiting.
	Pass(4);
	EXPECT_FALSE(Director().isTutorialStart);
	EXPECT_FALSE(Director().GetObject().IsActive());
	EXPECT_FALSE(frame->IsInputLocked());
}

TEST_F(Story, ATouchCompletesALineAndOnlyTheNextOnePassesIt)
{
	Director().TutorialStart("Tutorial_002", 3);
	const Handle<Text> line = Director().Find<Text>("Group_Dialog/Image_Dialog/Text_Dialog");
	// Short enough that the line is still being typed.
	Pass(0.2);
	const std::string begun = line->GetText();
	Director().DialogClick();
	Pass(0.1);
	// Typing alone wouldn't add this much in a tenth of a second, so the touch did it.
	EXPECT_GT(line->GetText().size(), begun.size() + 5);
	// The sequence already names the step after the one shown, so a start at 3 reads 4.
	EXPECT_EQ(Director().CurrentTutorialSequence, 4);
	Director().DialogClick();
	EXPECT_EQ(Director().CurrentTutorialSequence, 5);
}

TEST_F(Story, TheLastBattleOfEachChapterHasAStartScene)
{
	for(const char *stage : {"1_10", "2_10", "3_10", "4_5"}) {
		const O_BattleFront &front = *FindIndex(Tables().BattleFrontList, std::string("Battlefront_") + stage);
		const auto last = std::ranges::find_if(front.NormalPath, [](const auto &node) { return node->Type == "Destination"; });
		// A scene's index ends in the number of its node and the moment, here 04 for the start.
		const std::string moment = Numbered((*last)->Number) + "04";
		EXPECT_TRUE(std::ranges::any_of(front.DialogIndex, [&](const std::string &scene) { return scene.ends_with(moment); }))
		        << stage;
	}
}

TEST_F(Story, TheAcademysRewardIsOneCrew)
{
	const size_t before = player.CrewList.size();
	Director().TutorialStart("Tutorial_005", 23);
	Pass(3);
	EXPECT_EQ(player.CrewList.size(), before + 1);
	EXPECT_TRUE(Director().Find("Popup_Result/Image_Popup/Group_Slot/CrewSlot")->IsActive());
}

TEST_F(Story, AWonStageTellsItsSceneOnlyWithTheScenarioOption)
{
	Director().DialogStart("01010001", false);
	EXPECT_FALSE(Director().isDialog);
	player.OptionData.isScenario = true;
	Director().DialogStart("01010001", false);
	EXPECT_TRUE(Director().isDialog);
}
