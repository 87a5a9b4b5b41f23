/*
 * Carries a level between the editor's current record and the window, and answers the buttons for
 * whole levels. LevelLoad has the editor load the chosen row, and LayOutCurrentLevel then fills
 * the fields, the groups, the land and the mines from the current record. LevelSave goes the other
 * way: BuildLevel gathers the fields, the working values and what stands on the sea, and the
 * editor gets the result before it saves. Init has to come first, as it finds the lists and fields
 * that the other methods write to.
 */
#include "tools/leveleditor/level_info.h"

#include "battle/control/level_scenery.h"
#include "core/kit/elements.h"
#include "core/kit/manager_bundle_data.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "engine/data/format.h"
#include "specs/ship_spec.h"
#include "tools/leveleditor/manager_ui_level_editor.h"

COMPONENT(LevelEdit_UI_LevelInfo, m_SelectDoubleClick)
HANDLERS(LevelEdit_UI_LevelInfo, LevelNew, LevelLoad, LevelSave, LevelRemove, LevelSelect, StageDifficultyChange, StageTimeChange,
         StageLevelChange, FleetExtraMode_Change, GroupAdd, GroupRemove, GroupSelect, GroupInfo_LegionSwitch,
         GroupInfo_ControlableChange, GroupInfo_ObjectiveTypeSwitch, GroupInfo_ObjectiveCountChange,
         GroupInfo_ObjectiveAlarmChange, GroupInfo_SpownDelayChange, GroupInfo_SpownLastCountChange, MemberAdd, MemberRemove,
         MemberSelect, ShipSelect, MouseModeSwitch)

namespace {

// kDifficulties is the number at which the difficulty button wraps round to the first value; it
// has to follow the enum.
constexpr int kHighestLevel = 101, kDifficulties = 3;

Manager_UI_LevelEditor &Editor() { return *Manager_UI_LevelEditor::Instance(); }

// A scene change may have taken the old one already.
void Replace(Obj &object, Obj next)
{
	if(object)
		Destroy(object);
	object = next;
}

} // namespace

void LevelEdit_UI_LevelInfo::Init()
{
	m_Root = GetObject().GetChild(0);
	m_Group = m_Root->Get<CanvasGroup>();
	// Ships go to the fleet's list and every other type to the extras'. The specs are copied, so
	// the window's lists don't share them with the table.
	for(const Ref<O_ShipSpecStatus> &spec : Tables().ShipSpecStatusList)
		(spec->GetUnitType() == UnitType::Ship ? m_FleetObjectSpecList : m_ExtraObjectSpecList)
		        .push_back(std::make_shared<O_ShipSpecStatus>(*spec));
	InitMouse();

	m_LevelList = LevelEdit_List(m_Root->Find("LevelList/Scrollbar"));
	m_GroupList = LevelEdit_List(m_Root->Find("GroupList/Scrollbar"));
	m_MemberList = LevelEdit_List(m_Root->Find("MemberList/Scrollbar"));
	m_ObjectList = LevelEdit_List(m_Root->Find("ObjectList/Scrollbar"));
	m_LevelInfoStageField = m_Root->Find<InputField>("LevelInfo/Stage/InputField");
	m_LevelInfoWayField = m_Root->Find<InputField>("LevelInfo/Way/InputField");
	// From here on the lists and fields are written to, so they must all have been found above.
	RefreshLevelLIst();
	RefreshLevelInfo();
	EnvironmentReset();
	GroupReset();
	isInit = true;
}

// --- Between the record and the sea

StageLevelStatus LevelEdit_UI_LevelInfo::BuildLevel() const
{
	return MakeStageLevel(m_LevelInfoStageField->GetText(), m_LevelInfoWayField->GetText(), m_LevelInfoDifficulty,
	                      m_LevelInfoLevel, m_FleetInfoList, m_ExtraInfoList, m_EnvironmentRoot, m_LevelInfoTime, m_SeaMineRoot);
}

void LevelEdit_UI_LevelInfo::LayOutCurrentLevel()
{
	const StageLevelStatus &level = Editor().m_LevelStatus_Current;
	// The old choice is dropped before the list is drawn, so no row appears chosen.
	m_SelectLevelNum = -1;
	RefreshLevelLIst();
	RefreshLevelInfo();

	// The loops below append, so the groups of the level before must be gone from the lists and
	// from the sea.
	GroupClear();
	for(const Ref<StageLevel_GroupInfo> &group : level.FleetInfo)
		m_FleetInfoList.emplace_back(*group, UnitType::Ship);
	for(const Ref<StageLevel_GroupInfo> &group : level.ExtraInfo)
		m_ExtraInfoList.emplace_back(*group, UnitType::Extra);
	// This redraws the group list too, so it has to wait until the new groups are in.
	ClearSelections();

	// Fresh, empty roots must stand before land and mines are cloned into them; otherwise the new
	// pieces would join those of the level before.
	EnvironmentReset();
	SetEnvironmentResource(level.EnvironmentInfo);
	SetEnvironmentSuportResource(level);
	SetSeaMineResource(level.SeaMineInfo);
}

void LevelEdit_UI_LevelInfo::EnvironmentReset()
{
	Replace(m_EnvironmentRoot, NewObject("LandRoot"));
	Replace(m_SeaMineRoot, NewObject("SeaMineRoot"));
}

void LevelEdit_UI_LevelInfo::SetEnvironmentResource(const StageLevel_EnvironmentInfo &info) const
{
	for(size_t i = 0; i < info.Index.size(); i++) {
		const Obj original = Manager_BundleData::Instance()->GetGameObject("object_environment", info.Index[i]);
		// A piece whose original isn't found is passed over, and the later entries still use their
		// own index i.
		if(!original)
			continue;
		const Obj piece = Clone(original, m_EnvironmentRoot);
		piece->SetLocalPosition(info.Position.at(i));
		piece->SetLocalRotation(info.Rotation.at(i));
		piece->SetLocalScale(info.Scale.at(i));
	}
}

// The walls that ships' paths keep off. They stand outside the land's root, so no save stores them.
void LevelEdit_UI_LevelInfo::SetEnvironmentSuportResource(const StageLevelStatus &levelStatus)
{
	Replace(OBJ_EnvironmentSuport, BuildEnvironmentSuport(levelStatus));
}

void LevelEdit_UI_LevelInfo::SetSeaMineResource(const StageLevel_SeaMineInfo &info) const
{
	for(size_t i = 0; i < info.Position.size(); i++) {
		const Obj field = Clone(Editor().m_SeaMineField, info.Position[i], LookRotation(info.Forward.at(i)), m_SeaMineRoot);
		field->SetLocalScale(info.Scale.at(i));
		// The field is switched on whatever state the template is in.
		field->SetActive(true);
	}
}

// --- The level's buttons

void LevelEdit_UI_LevelInfo::LevelNew()
{
	Editor().SetLevelInfo(MakeStageLevel("", "", DifficultyType::Normal, 1, m_FleetInfoList, m_ExtraInfoList, m_EnvironmentRoot,
	                                     0, m_SeaMineRoot));
	m_SelectLevelNum = -1;
	RefreshLevelLIst();
	RefreshLevelInfo();
	EnvironmentReset();
	GroupReset();
}

void LevelEdit_UI_LevelInfo::LevelLoad()
{
	if(m_SelectLevelNum < 0)
		return;
	Editor().LevelLoad(m_SelectLevelNum);
	LayOutCurrentLevel();
}

void LevelEdit_UI_LevelInfo::LevelSave()
{
	// The editor must hold the level as it now stands on the sea before it is told to save.
	Editor().SetLevelInfo(BuildLevel());
	Editor().LevelSave();
	m_SelectLevelNum = -1;
	RefreshLevelLIst();
}

void LevelEdit_UI_LevelInfo::LevelRemove()
{
	if(m_SelectLevelNum < 0)
		return;
	// The chosen number is handed over and cleared in one step: with row 2 chosen, the editor gets
	// 2 while the member is already -1.
	Editor().LevelRemove(std::exchange(m_SelectLevelNum, -1));
	RefreshLevelLIst();
	GroupClear();
	// This follows the clearing so that the group list is drawn again without the removed groups.
	SelectGroup(-1);
}

// The working values stay as they are: they belong to the level on the sea, not to the row.
void LevelEdit_UI_LevelInfo::LevelSelect(Obj button)
{
	if(m_LevelList.Toggle(button, m_SelectLevelNum))
		RefreshLevelLIst();
}

void LevelEdit_UI_LevelInfo::StageDifficultyChange()
{
	// The values go round: 0, 1, 2, then (2 + 1) % 3 = 0.
	m_LevelInfoDifficulty = DifficultyType((int(m_LevelInfoDifficulty) + 1) % kDifficulties);
	ShowWorkingValues();
}

void LevelEdit_UI_LevelInfo::StageTimeChange(float delta)
{
	// The time stops at both ends: 890 + 30 gives 900, and 10 - 30 gives 0.
	m_LevelInfoTime = std::clamp(m_LevelInfoTime + delta, 0.f, kLongestTime);
	ShowWorkingValues();
}

void LevelEdit_UI_LevelInfo::StageLevelChange(int delta)
{
	// Levels run from 1 to 101, so a step up from 101 changes nothing.
	m_LevelInfoLevel = std::clamp(m_LevelInfoLevel + delta, 1, kHighestLevel);
	ShowWorkingValues();
}

// --- What is shown

void LevelEdit_UI_LevelInfo::RefreshLevelLIst()
{
	std::vector<std::string> labels;
	// Labels keep the order of the records, so a row's number is also the place that LevelLoad and
	// LevelRemove pass to the editor.
	for(const Ref<StageLevelStatus> &level : Editor().m_LevelEdit_Data.StageLevelStatusList)
		labels.push_back(level->Index);
	m_LevelList.Refresh(labels, m_SelectLevelNum);
}

void LevelEdit_UI_LevelInfo::RefreshLevelInfo()
{
	// Everything typed or set in the window since is overwritten by the current record.
	const StageLevelStatus &level = Editor().m_LevelStatus_Current;
	m_LevelInfoStageField->SetText(level.Stage);
	m_LevelInfoWayField->SetText(level.Way);
	m_LevelInfoDifficulty = level.Difficulty;
	m_LevelInfoTime = level.Time;
	m_LevelInfoLevel = level.Level;
	ShowWorkingValues();
}

void LevelEdit_UI_LevelInfo::ShowWorkingValues() const
{
	// The stage and way fields are left out, so pressing a button for difficulty, time or level
	// doesn't disturb what has been typed there.
	SetText(m_Root, "LevelInfo/Difficulty/Value", EnumName(m_LevelInfoDifficulty));
	SetText(m_Root, "LevelInfo/Time/Value", Format(m_LevelInfoTime));
	SetText(m_Root, "LevelInfo/Level/Value", Format(m_LevelInfoLevel));
}
