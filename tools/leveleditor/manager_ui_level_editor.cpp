/*
 * Brings the editor up and keeps its table, its current level and the file of edits in step. Init
 * waits for the login, marks the scene as LevelEdit, loads the table and then sets up the two
 * panels, which rely on that order. A save or a removal changes both the table in memory and
 * m_Edits, and Export writes out the edits alone. The grids are drawn apart from the scene, by a
 * second camera that copies the main one's pose in the late step.
 */
#include "tools/leveleditor/manager_ui_level_editor.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/util_control_input.h"
#include "core/helpers/static_function.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/data/user_folder.h"
#include "engine/draw/camera.h"
#include "engine/effects/ribbon.h"
#include "engine/input/input.h"
#include "engine/platform/platform.h"
#include "specs/stage_table.h"
#include "tools/leveleditor/level_info.h"
#include "tools/leveleditor/level_test.h"

// Lines in its object's plane, as thin on the screen at every zoom.
class LevelEdit_Grid : public Renderer {
public:
	// These count cells, so there is one line more in each direction.
	int columns = 1, rows = 1;
	float cell = 1;
	Color color;

	// The longer side is taken for all three axes, so the box is the same whichever way the grid
	// is turned.
	Bounds GetBounds() const override { return {GetObject().GetPosition(), Vec3(cell * float(std::max(columns, rows)))}; }
	void Submit(DrawList &list) override
	{
		// The grid is centred on its object: 4 columns of 10 give a half width of 20 and lines at
		// -20, -10, 0, 10 and 20.
		const Vec2 half = Vec2(columns, rows) * cell * 0.5f;
		for(int column = 0; column <= columns; column++)
			SubmitLine(list, {float(column) * cell - half.x, 0, 0}, {0, half.y, 0});
		for(int row = 0; row <= rows; row++)
			SubmitLine(list, {0, float(row) * cell - half.y, 0}, {half.x, 0, 0});
	}

private:
	void SubmitLine(DrawList &list, Vec3 middle, Vec3 toEnd)
	{
		constexpr float kPixels = 1.5f;
		m_Ends = {GetObject().ToWorld(middle - toEnd), GetObject().ToWorld(middle + toEnd)};
		BandLook look;
		// Converts 1.5 pixels into world units at the line's first end, and that width holds for
		// its whole length.
		look.startWidth = look.endWidth = list.PixelSize(m_Ends[0]) * kPixels;
		look.startColor = look.endColor = color;
		SubmitBand(list, GetSharedMaterial(), m_Ends, look);
	}

	// Overwritten by each line, which reuses the storage.
	std::vector<Vec3> m_Ends;
};
COMPONENT(LevelEdit_Grid, material, castShadows, columns, rows, cell, color)

// The grids have a camera of their own, so that neither waves nor islands hide them. It keeps to the main camera.
class LevelEdit_UI_SuportTool : public Component {
public:
	Handle<Camera> m_SurfaceUICam;
	Handle<LevelEdit_Grid> m_AreaGrid, m_FromationGrid;

	void OnLateStep() override
	{
		const Handle<Camera> main = Camera::Main();
		// The main camera is tested first, as its pose is read below. Without one, or during a
		// battle, the grids and their camera are all switched off.
		const bool isShown = main && Manager_UI_LevelEditor::IsEditing();
		m_AreaGrid->SetEnabled(isShown);
		m_FromationGrid->SetEnabled(isShown);
		m_SurfaceUICam->SetEnabled(isShown);
		if(isShown)
			m_SurfaceUICam->GetObject().SetPose(main->GetObject().GetPosition(), main->GetObject().GetRotation());
	}
};
COMPONENT(LevelEdit_UI_SuportTool, m_SurfaceUICam, m_AreaGrid, m_FromationGrid)

COMPONENT(Manager_UI_LevelEditor, m_SeaMineField, isBackupData)

namespace {

constexpr float kFaintGrid = 0.1f, kStrongGrid = 0.5f;
constexpr float kGridAboveSea = 0.1f;

// What a trial earns changes the device's records, and the back end hears nothing of it.
const RecordsApart whileEditing([] { return LevelEditor::Present() != nullptr; });

} // namespace

void Manager_UI_LevelEditor::OnCreated()
{
	// An instance that can't register stops here, so it neither announces itself nor starts a
	// second Init.
	if(!Register(Lives::ThroughScenes))
		return;
	LevelEditor::Announce(this);
	StartRoutine(Init());
}

Routine Manager_UI_LevelEditor::Init()
{
	m_InputControl = GetObject().GetOrAdd<UtilControl_Input>();
	m_Grid_StageArea = Find("Grid_StageArea");
	m_Grid_FleetFormation = Find("Grid_FleetFormation");
	co_await NextFrame();
	// The client may not exist yet when the editor starts, so its instance is tested before its
	// login state.
	co_await Until([] { return Manager_Playfab::Instance() && Manager_Playfab::Instance()->m_LoginSequenceComplete; });
	// IsEditing is true from here on. The routine doesn't wait again before its end, so the panels
	// are set up in the same go.
	Manager_UI_Loading::Instance()->m_SceneType = SceneType::LevelEdit;
	LevelListLoad();
	m_LevelInfo = Find<LevelEdit_UI_LevelInfo>("LevelInfo");
	m_LevelInfo->Init();
	m_LevelTest = Find<LevelEdit_UI_LevelTest>("LevelTest");
	m_LevelTest->Init();
	m_IsInit = true;
}

void Manager_UI_LevelEditor::OnStep()
{
	if(IsPhone() || !input::KeyDown(Key::A))
		return;
	// The flag starts as false, so the first press makes the grid strong, with an alpha of 0.5,
	// and the next one faint again.
	m_View_StageArea = !m_View_StageArea;
	m_Grid_StageArea->Get<Renderer>()->GetMaterial()->SetColor(Color().WithAlpha(m_View_StageArea ? kStrongGrid : kFaintGrid));
}

bool Manager_UI_LevelEditor::IsEditing()
{
	return Manager_UI_Loading::Instance() && Manager_UI_Loading::Instance()->m_SceneType == SceneType::LevelEdit;
}

// --- The table

// The packaged table lacks what has been saved since the last build.
void Manager_UI_LevelEditor::LevelListLoad()
{
	m_LevelEdit_Data.StageLevelStatusList = ReadPackagedStages();
	// The edits are kept as well as laid over the table, since later saves and removals add to
	// them and Export writes them whole.
	m_Edits = ReadStageEdits();
	m_Edits.LayOver(m_LevelEdit_Data.StageLevelStatusList);
}

int Manager_UI_LevelEditor::LevelListCompair() const
{
	const Records<StageLevelStatus> &table = m_LevelEdit_Data.StageLevelStatusList;
	const auto found = std::ranges::find_if(table, [this](const Ref<StageLevelStatus> &entry) {
		return entry->Stage == m_LevelStatus_Current.Stage && entry->Way == m_LevelStatus_Current.Way;
	});
	return found == table.end() ? -1 : int(found - table.begin());
}

void Manager_UI_LevelEditor::LevelLoad(int selectNum)
{
	// The -1 that LevelListCompair gives for "not found" must be caught before this call: cast to
	// size_t, it lies far outside the table.
	m_LevelStatus_Current = *m_LevelEdit_Data.StageLevelStatusList.at(size_t(selectNum));
}

void Manager_UI_LevelEditor::LevelSave()
{
	StoreLevel(m_LevelEdit_Data.StageLevelStatusList, m_LevelStatus_Current);
	m_Edits.Save(m_LevelStatus_Current);
	Export();
}

void Manager_UI_LevelEditor::LevelRemove(int selectNum)
{
	Records<StageLevelStatus> &table = m_LevelEdit_Data.StageLevelStatusList;
	// The index has to be read before the entry is erased. Afterwards the later entries move up:
	// once number 3 is gone, the former 4 is the new 3, and any number held elsewhere must follow.
	m_Edits.Remove(table.at(size_t(selectNum))->Index);
	table.erase(table.begin() + selectNum);
	Export();
}

// Each file holds all edits, so the next save makes up for one that failed.
void Manager_UI_LevelEditor::Export() const
{
	// The stages file has to stay first, because the message about a failure is chosen by
	// comparing with files[0].
	std::vector<std::string> files{ResourcePath(kStageEditsFile)};
	if(isBackupData)
		files.push_back(UserFolder() + "/LevelEdit_Data(Backup).json");
	const std::string text = m_Edits.ToText();
	// Each file has its own try, so a failure with the first doesn't keep the backup from being
	// written.
	for(const std::string &file : files)
		try {
			WriteFile(file, text);
			Log("Save Level Edit Data!");
		} catch(const std::exception &error) {
			LogWarning(error.what());
			ShowEditorMessage(file == files[0] ? "Not saved: stages.json can't be written." : "The backup can't be written.");
		}
}

// --- The grids

void Manager_UI_LevelEditor::SetFormationAssist(Vec3 pos, Quat rot) const
{
	// The lift is along the world's up axis and doesn't depend on the grid's rotation.
	m_Grid_FleetFormation->SetPose(pos + kUp * kGridAboveSea, rot);
}

void Manager_UI_LevelEditor::ShowGrids(bool isShown) const
{
	m_Grid_StageArea->SetActive(isShown);
	m_Grid_FleetFormation->SetActive(isShown);
}

void ShowEditorMessage(const std::string &text)
{
	// The popup's routine runs on the client, which must therefore exist; Init waits for it before
	// it sets up the panels.
	Manager_Playfab &client = *Manager_Playfab::Instance();
	client.StartRoutine(client._AlarmPopup(text, StaticFunction::Red));
}
