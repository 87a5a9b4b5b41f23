/*
 * Drives the level editor through played journeys, the way a user would, and compares the levels
 * it builds with the stored ones. The fixture starts the game in the editor; Load picks a level
 * from the list, which lays its groups out on the sea, and BuildLevel reads the scene back into a
 * level. Saving writes the edits, which one test then makes into game tables through a Workbench.
 * The closing test checks small behaviours on a tree of its own.
 */
#include <filesystem>

#include <gtest/gtest.h>

#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/data/user_folder.h"
#include "engine/draw/camera.h"
#include "engine/effects/particles.h"
#include "engine/tree/tree.h"
#include "specs/stage_table.h"
#include "tools/leveleditor/level_info.h"
#include "tools/leveleditor/manager_ui_level_editor.h"
#include "tools/run/game_run.h"
#include "tools/tables/workbench.h"

namespace {

bool IsNear(Vec3 a, Vec3 b) { return glm::distance(a, b) < 0.01f; }

// Takes over the directions that only rounding tells apart, so that all else can be compared exactly.
template<class T>
void Forgive(std::vector<T> &saved, const std::vector<T> &stored)
{
	// equal is false for lists of different length, so a missing or extra entry stays visible to
	// the comparison.
	if(std::ranges::equal(saved, stored, [](const T &a, const T &b) { return glm::length(a - b) < 0.0001f; }))
		saved = stored;
}

// Starts a captain's account in the editor for each test and fails a test that logs an error on
// the way. m_Errors is initialized before the constructor's body plays the journey, so errors
// during the start count too. m_Runs lives as long as the test, and Play continues its journey
// without starting a run.
class LevelEditorTest : public testing::Test {
protected:
	explicit LevelEditorTest(const std::string &changes = "")
	{
		PlayJourney(changes + "\nstart account=captain scene=LevelEditor\nhover MouseMode/Move", "test", &m_Runs, "");
	}
	~LevelEditorTest() override { EXPECT_EQ(ErrorCount(), m_Errors) << LastError(); }

	static Manager_UI_LevelEditor &Editor() { return *Manager_UI_LevelEditor::Instance(); }
	static LevelEdit_UI_LevelInfo &Window() { return *Editor().m_LevelInfo; }
	static Records<StageLevelStatus> &Table() { return Editor().m_LevelEdit_Data.StageLevelStatusList; }
	static void Play(const std::string &steps) { PlayJourney(steps, "test", nullptr, ""); }
	static void Load(const std::string &index) { Play("row LevelList " + index + "\ntap LevelList/Load"); }

private:
	const int m_Errors = ErrorCount();
	JourneyRuns m_Runs;
};

class LevelEditorBeforeTheTutorial : public LevelEditorTest {
protected:
	LevelEditorBeforeTheTutorial() : LevelEditorTest("set PlayerData/CompleteTutorialIndex []") {}
};

} // namespace

TEST_F(LevelEditorTest, EveryLayoutComesBackFromTheSeaAsItWas)
{
	ASSERT_GT(Table().size(), 400u);
	for(const Ref<StageLevelStatus> &stored : Table()) {
		Editor().SetLevelInfo(*stored);
		Window().LayOutCurrentLevel();
		StageLevelStatus saved = Window().BuildLevel();
		for(auto groups : {&StageLevelStatus::FleetInfo, &StageLevelStatus::ExtraInfo})
			for(size_t i = 0; i < (saved.*groups).size(); i++) {
				StageLevel_GroupInfo &group = *(saved.*groups)[i];
				const StageLevel_GroupInfo &origin = *((*stored).*groups).at(i);
				if(IsNear(group.RootForward, origin.RootForward))
					group.RootForward = origin.RootForward;
				Forgive(group.MemberForward, origin.MemberForward);
				if(groups == &StageLevelStatus::FleetInfo) { // nobody reads a ship's own heading
					group.MemberForward = origin.MemberForward;
					EXPECT_FALSE(group.Member.empty()) << stored->Index << " can't be tried";
				}
			}
		Forgive(saved.EnvironmentInfo.Rotation, stored->EnvironmentInfo.Rotation);
		Forgive(saved.SeaMineInfo.Forward, stored->SeaMineInfo.Forward);
		if(stored->BattleScore == 0) // only the campaign's maps are made with one
			saved.BattleScore = 0;
		ASSERT_EQ(ToJson(saved), ToJson(*stored));
		// The sea is cleared and a frame run, so that nothing of this level is read into the next.
		Window().GroupReset();
		Window().EnvironmentReset();
		World::Get().Frame();
	}
}

TEST_F(LevelEditorTest, TheMouseMovesTurnsAndAims)
{
	Load("Daily_Gunnery_Normal_0");
	// W moves, R sets the way target and E turns. The first drags act on the whole fleet; from the
	// tap on a member's name on, she is the chosen one.
	Play("row GroupList Ally_00\nkey W\ndrag @0,0,0 @40,0,60\nkey R\ndrag @0,0,0 @-50,0,90\n"
	     "tap MemberList/.../Content/[" +
	     FindIndex(Tables().ShipSpecStatusList, Window().BuildLevel().FleetInfo[0]->Member[0])->Name +
	     "]\nkey E\ndrag @0,0,0 @140,0,60\nkey W\ndrag @0,0,0 @60,0,60");
	const StageLevel_GroupInfo fleet = *Window().BuildLevel().FleetInfo[0];
	EXPECT_LT(glm::distance(fleet.RootPoint, Vec3(40, 0, 60)), 1);
	EXPECT_LT(glm::distance(fleet.WayTargetPoint, Vec3(-50, 0, 90)), 1);
	EXPECT_LT(Angle(fleet.RootForward, kRight), 1) << "with a ship chosen the whole fleet turns";
	// Her 20 to the side in the world are 20 ahead in the fleet's own frame, since the fleet now
	// heads right.
	EXPECT_LT(glm::distance(fleet.MemberPosition[0], Vec3(0, 0, 20)), 1) << "but she moves alone";

	Play("drag MouseMode/Move @100,0,0");
	EXPECT_EQ(ToJson(*Window().BuildLevel().FleetInfo[0]), ToJson(fleet)) << "a drag from the panel never reaches the sea";

	const Object &eye = Camera::Main()->GetObject();
	const Vec3 before = eye.GetPosition();
	Play("tap LevelInfo/Way/InputField\nkey Q\ndrag @50%,50% +100,0\nscroll @50%,50% 2");
	// The camera moves against the drag, so the sea follows the pointer; each of the two wheel
	// steps lowers it by 30.
	EXPECT_TRUE(IsNear(eye.GetPosition(), before - Vec3(100, 60, 0)));
	Play("scroll @50%,50% -99");
	EXPECT_EQ(eye.GetPosition().y, 1600);
}

TEST_F(LevelEditorTest, ATurnedExtraGroupTurnsNoFurtherWithEachSave)
{
	Load("Daily_Gunnery_Normal_0");
	Play("tap GroupList/Mode\nrow GroupList Enemy_00\nkey E\ndrag @0,0,100 @100,0,-20\ntap LevelList/Save");
	// A turn applied again on load or save would add up over the rounds, so one pass isn't enough
	// to show it.
	for(int round = 0; round < 2; round++) {
		Load("Daily_Gunnery_Normal_0");
		Window().LevelSave();
		EXPECT_LT(Angle(Editor().EditedLevel().ExtraInfo[0]->MemberForward[0], kRight), 1);
	}
}

TEST_F(LevelEditorTest, WhatIsMovedStandsOnTheGroundOrFloats)
{
	Load("Daily_Gunnery_Normal_0");
	auto tanks = [] { return *Window().BuildLevel().ExtraInfo.at(5); };
	auto moveTo = [](Vec3 point) { Play("drag @0,0,0 @" + Format(point.x) + ",0," + Format(point.z)); };
	const StageLevel_GroupInfo stored = tanks();
	ASSERT_GT(stored.MemberPosition.at(0).y, 0.3f) << "on land";
	Play("tap GroupList/Mode\nrow GroupList Enemy_05\nkey W");
	moveTo({0, 0, -100});
	EXPECT_EQ(tanks().MemberPosition[0].y, 0);
	moveTo(stored.RootPoint);
	EXPECT_NEAR(tanks().MemberPosition[0].y, stored.MemberPosition[0].y, 0.5f);
}

TEST_F(LevelEditorTest, GroupsAndMembersKeepToTheirLimits)
{
	LevelEdit_UI_LevelInfo &window = Window();
	window.GroupInfo_LegionSwitch(); // there is none yet
	window.MemberAdd();
	// The wait keeps the first tap from pairing with the next ones: it only chooses the row, and
	// the two that follow are the double click.
	Play("tap GroupList/Add\ntap GroupList/Add\nrow ObjectList Iowa\nwait 1\nrow ObjectList Iowa\nrow ObjectList Iowa");
	LevelEdit_GroupInfo &group = window.m_FleetInfoList.at(1);
	EXPECT_EQ(group.MemberCount(), 1) << "a double click on the chosen row adds it";
	window.MemberAdd();
	window.GroupInfo_ObjectiveCountChange(5);
	EXPECT_EQ(group.ObjectiveCount, 2);
	window.GroupInfo_ObjectiveCountChange(-5);
	EXPECT_EQ(group.ObjectiveCount, 1);
	window.GroupInfo_SpownDelayChange(1000);
	window.GroupInfo_SpownLastCountChange(-1);
	window.GroupInfo_LegionSwitch();
	// The delay stops at 900 and the count at 0. Switching sides renames the group, whose number
	// is its place in the list.
	Play("reads SpownDelay/Value 900\nreads SpownLastCount/Value 0\nsee GroupList/.../Content/[Enemy_01]");
	window.MemberRemove();
	EXPECT_EQ(window.m_SelectMemberNum, 0);
	window.MemberRemove();
	EXPECT_EQ(window.m_SelectMemberNum, -1);
	// Removing the first group moves the second up, from 01 to 00, and leaves it chosen.
	Play("row GroupList Ally_00\ntap GroupList/Remove\nsee GroupList/.../Content/[Enemy_00]\nreads Legion/Value Enemy");
}

TEST_F(LevelEditorTest, ClearingTheRowLeavesTheLevelsValues)
{
	Load("1_2_Hard_2");
	const std::string before = ToJson(Window().BuildLevel());
	// The second tap on the same row clears the choice, and the level loaded before must still be
	// there.
	Play("row LevelList 1_2_Normal_1\nrow LevelList 1_2_Normal_1");
	EXPECT_EQ(Window().m_SelectLevelNum, -1);
	EXPECT_EQ(ToJson(Window().BuildLevel()), before);
	EXPECT_EQ(Table().at(size_t(Editor().LevelListCompair()))->Index, "1_2_Normal_2");
}

TEST_F(LevelEditorTest, TheNextBuildHasTheChangedTheNewAndNotTheRemoved)
{
	const size_t count = Table().size();
	const std::string first = (*std::ranges::find(Table(), "1_2", &StageLevelStatus::Stage))->Index;
	Load(first);
	const int level = Editor().EditedLevel().Level + 10;
	// The first save replaces the loaded level; the typed way changes its index, so the second
	// adds a new one.
	Play("tap Level/Up10\ntap LevelList/Save\ntype Way/InputField x\ntap LevelList/Save");
	const std::string added = Editor().EditedLevel().Index;
	Play("row LevelList PVP_Normal_4\ntap LevelList/Remove");
	EXPECT_EQ(ReadFile(UserFolder() + "/LevelEdit_Data(Backup).json"), ReadResource(kStageEditsFile));
	EXPECT_NE(ReadFile(ContentFolder() + "/" + kStageEditsFile), ReadResource(kStageEditsFile));

	Workbench bench;
	const auto made = FromJson<LevelEdit_Data>(bench.Made("LevelEdit/LevelEdit_Data.json")).StageLevelStatusList;
	ASSERT_EQ(made.size(), count);
	EXPECT_EQ(FindIndex(made, first)->Level, level);
	EXPECT_EQ(made.back()->Index, added);
	EXPECT_FALSE(FindIndex(made, "PVP_Normal_4"));
	const auto fronts = FromJson<std::vector<BattleFront>>(bench.Table("BattleFront"));
	EXPECT_EQ(std::ranges::find(fronts, "Battlefront_1_2", &BattleFront::Index)->NormalLevel, level);
}

TEST_F(LevelEditorTest, AFailedWriteIsToldAndMadeUpForByTheNext)
{
	const std::string inTheWay = ResourcePath(kStageEditsFile) + ".new";
	const size_t saved = ReadStageEdits().Saved.size();
	// A folder under the name of the temporary file makes the write fail.
	std::filesystem::create_directory(inTheWay);
	Play("tap LevelList/Save\nsee \"Feedback/[Not saved: stages.json can't be written.]\"");
	EXPECT_EQ(ReadStageEdits().Saved.size(), saved);
	std::filesystem::remove(inTheWay);
	Play("tap Difficulty/Switch\ntap LevelList/Save");
	// The level whose write failed is stored along with the new one, which the switched difficulty
	// gave another index.
	EXPECT_EQ(ReadStageEdits().Saved.size(), saved + 2);
}

TEST_F(LevelEditorTest, ATrialThatCannotBeLaunchedLeavesTheLevelOnTheSea)
{
	Load("SupplyRoute_Pacific_Normal_0");
	// A group without members takes the test button away; removing it brings the button back. The
	// stage typed next is one that can't be launched.
	Play("tap GroupList/Add\ngone Panel/LevelTest\ntap GroupList/Remove\n"
	     "type Stage/InputField SupplyRoute_Arctic\ntap Panel/LevelTest\nwait 1\nsee Panel/LevelTest");
	EXPECT_TRUE(Manager_UI_LevelEditor::IsEditing());
	EXPECT_EQ(Window().m_FleetInfoList.size(), 3u);
}

TEST_F(LevelEditorBeforeTheTutorial, AnUnsavedLevelIsTriedAndIsNoTutorial)
{
	Load("1_2_Hard_2");
	// The typed way changes the index, so the table has no such level and the trial must get it
	// from the editor.
	Play("type Way/InputField x\ntap Panel/LevelTest");
	const BattleInfo_Ingame &battle = *Manager_UI_Loading::Instance()->BI_Ingame;
	ASSERT_TRUE(battle.LevelStatus);
	EXPECT_TRUE(battle.LevelStatus->Index.ends_with("x"));
	EXPECT_FALSE(FindIndex(Table(), battle.LevelStatus->Index));
	EXPECT_EQ(battle.TutorialIndex, "");
}

TEST(TestBehaviours, TurnBurstAndMove)
{
	World world;
	const Obj root = BuildTree(R"(<o name="All">
		<AAA_RotTest Rot="0 90 0" LocalRot="90 0 0" resultType="false" m_LegacyCheck="false" MainOBJ="A" LocalOBJ="B" ResultOBJ="C"
		             m_OriginEff="A" m_RotEff="B" m_CalEff="C"/>
		<o name="A"> <ParticleSystem playOnStart="false" lifetime="9 9"/> </o>
		<o name="B"> <ParticleSystem playOnStart="false" lifetime="9 9"> <bursts count="2" more="3"/> </ParticleSystem> </o>
		<o name="C"> <ParticleSystem playOnStart="false" rotation="10 20"/> </o>
		<o name="Circling" position="0 3 10"> <SimpleMove AngularSpeed="36"/> </o>
		<o name="Falling" position="0 5 0"> <Test m_TargetPoint="3 -4 0"/> </o>
	</o>)");
	world.Run(2.5);
	// LocalRot first tips up to forward and Rot then turns forward to the right; the other order
	// would end at forward.
	EXPECT_TRUE(IsNear(root->Find("C")->Up(), kRight));
	EXPECT_EQ(root->Find<ParticleSystem>("A")->Count(), 2);
	EXPECT_EQ(root->Find<ParticleSystem>("B")->Count(), 4);
	EXPECT_EQ(root->Find<ParticleSystem>("C")->rotation, Vec2(0));
	// 36 degrees a second for 2.5 seconds is a quarter circle at the same height.
	EXPECT_LT(glm::distance(root->Find("Circling")->GetPosition(), Vec3(10, 3, 0)), 0.5f);
	// m_TargetPoint works as a direction: 1.25 times (3, -4, 0) from a height of 5 ends at (3.75,
	// 0, 0).
	EXPECT_LT(glm::distance(root->Find("Falling")->GetPosition(), Vec3(3.75f, 0, 0)), 0.4f);
}
