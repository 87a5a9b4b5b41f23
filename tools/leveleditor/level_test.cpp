/*
 * Sends the layout into a battle and brings the editor back through a single routine. LevelTest
 * builds and checks the level, stores it where the battle will look, and has Launch choose a
 * loader by the stage's name. A successful start creates m_Trial, whose routine follows the
 * loader's m_SceneType into the battle and out again. LevelEdit just asks for the end, so the
 * button and an ordinary finish share the same way back.
 */
#include "tools/leveleditor/level_test.h"

#include "backend/scenes/manager_ui_loading.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "tools/leveleditor/level_info.h"
#include "tools/leveleditor/manager_ui_level_editor.h"

COMPONENT(LevelEdit_UI_LevelTest)
HANDLERS(LevelEdit_UI_LevelTest, LevelTest, LevelEdit)

namespace {

constexpr const char *kBattleScene = "IngameScene_Navmesh";
constexpr int kLayoutsFleet = -1;
constexpr int kEscortStages = 3;
constexpr std::pair<std::string_view, const char *> kExercises[] = {
        {"Daily_Gunnery", "DailyMission_001"}, {"Daily_Salvage", "DailyMission_002"}, {"Daily_Commerce", "DailyMission_003"}};

Manager_UI_LevelEditor &Editor() { return *Manager_UI_LevelEditor::Instance(); }
Manager_UI_Loading &Loading() { return *Manager_UI_Loading::Instance(); }

bool IsPlayable(const StageLevelStatus &level)
{
	// The test for an empty list is needed because none_of is true when there are no groups.
	return !level.FleetInfo.empty() &&
	       std::ranges::none_of(level.FleetInfo, [](const Ref<StageLevel_GroupInfo> &group) { return group->Member.empty(); });
}

// 0 for a stage that no convoy sails.
int EscortChapter(const std::string &stage)
{
	for(const Ref<O_BattleEscort> &row : Tables().BattleEscortList)
		if(row->Level == stage)
			return row->Chapter;
	return 0;
}

// Only a campaign battle is sure to be fought on this very layout: the other modes choose theirs as they always do.
bool Launch(const StageLevelStatus &level)
{
	const std::string &stage = level.Stage;
	// Whole names are compared before parts of names, and a stage that matches nothing below is
	// fought as a campaign battle.
	for(auto [name, row] : kExercises)
		if(stage == name)
			return Loading().SetLevelStart_BattleDaily(0, kBattleScene, row, kLayoutsFleet);
	if(stage.find("Bermuda") != stage.npos)
		return Loading().SetLevelStart_Bermuda(0, kBattleScene, Tables().BattleBermudaList.at(0)->Index, kLayoutsFleet, true);
	if(stage.find("Supply") != stage.npos)
		return Loading().SetLevelStart_Escort(0, EscortChapter(stage), random::Range(1, kEscortStages + 1), kLayoutsFleet);
	if(stage == "PVP")
		return Loading().SetLevelStart_PVP(0, kLayoutsFleet);
	return Loading().SetLevelStart_BattleFront(0, kBattleScene, level.Index, kLayoutsFleet, true);
}

} // namespace

void LevelEdit_UI_LevelTest::Init()
{
	const Obj root = GetObject().GetChild(0);
	m_Group = root->Get<CanvasGroup>();
	m_LevelTest = LevelEdit_SelectButtonUI(root->Find("LevelTest"));
	m_LevelEdit = LevelEdit_SelectButtonUI(root->Find("LevelEdit"));
	m_LevelTest.SetActive(true);
}

void LevelEdit_UI_LevelTest::OnStep()
{
	// m_Group stays empty until Init, which the editor calls after the login.
	if(!m_Group)
		return;
	// During a trial the sea is empty, and the way back is on the same panel.
	const LevelEdit_Groups &groups = Editor().m_LevelInfo->m_FleetInfoList;
	// A member count of 0 counts as false, so groups of 3 and 0 ships hide the panel. An empty
	// list would pass all_of and is excluded separately.
	ShowGroup(*m_Group, m_Trial || (!groups.empty() && std::ranges::all_of(groups, &LevelEdit_GroupInfo::MemberCount)));
}

void LevelEdit_UI_LevelTest::LevelTest()
{
	// The running routine also blocks a second start while the first battle is still loading.
	if(!Manager_UI_LevelEditor::IsEditing() || m_Trial)
		return;
	const StageLevelStatus level = Editor().m_LevelInfo->BuildLevel();
	if(!IsPlayable(level))
		return ShowEditorMessage("A test needs fleet groups, each with a ship.");
	// Both copies must be in place before Launch. Nothing here goes through LevelSave, so a trial
	// leaves the file of edits alone.
	Editor().SetLevelInfo(level);
	StoreLevel(Tables().StageLevelStatusList, level);
	if(Launch(level))
		m_Trial = StartRoutine(_LevelTest());
}

// It follows the battle to its end, whoever brings that about: the return button or a result screen.
Routine LevelEdit_UI_LevelTest::_LevelTest()
{
	m_LevelTest.SetActive(false);
	Editor().ShowGrids(false);
	Editor().m_LevelInfo->EnvironmentReset();
	Editor().m_LevelInfo->GroupReset();

	// Without this wait the next one would pass at once, since the scene isn't Ingame yet while
	// the battle loads.
	co_await Until([] { return Loading().m_SceneType == SceneType::Ingame; });
	m_LevelEdit.SetActive(true);
	co_await Until([] { return Loading().m_SceneType != SceneType::Ingame; });
	m_LevelEdit.SetActive(false);

	// Leaving the battle isn't yet being back: the layout waits until the scene type is LevelEdit
	// again.
	co_await Until([] { return Manager_UI_LevelEditor::IsEditing(); });
	Editor().ShowGrids(true);
	Editor().m_LevelInfo->LayOutCurrentLevel();
	m_LevelTest.SetActive(true);
}

void LevelEdit_UI_LevelTest::LevelEdit()
{
	if(Loading().m_SceneType != SceneType::Ingame)
		return;
	// Hidden right away, so that no further click arrives while the battle is being closed.
	m_LevelEdit.SetActive(false);
	Loading().SetLevelEnd(0);
}
