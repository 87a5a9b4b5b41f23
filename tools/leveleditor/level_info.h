#pragma once
// The editor's window: the lists of levels, groups, members and objects, the settings, and the mouse on the sea.
// The level lives as objects on the sea and as the window's working values; it is a record only when it is loaded,
// saved or tried. Everything about groups goes to those of the current mode.

#include "engine/ui/controls.h"
#include "tools/leveleditor/group_info.h"
#include "tools/leveleditor/widgets.h"

enum class FleetExtraModeChange { Fleet, Extra };
enum class LevelEdit_MouseMode { Panning, Move, Forward, Target };

class LevelEdit_UI_LevelInfo : public Component {
public:
	FleetExtraModeChange FleetExtraMode = FleetExtraModeChange::Fleet;
	LevelEdit_MouseMode MouseMode = LevelEdit_MouseMode::Panning;
	LevelEdit_Groups m_FleetInfoList, m_ExtraInfoList;
	// Places in the four lists; -1: none.
	int m_SelectLevelNum = -1, m_SelectGroupNum = -1, m_SelectMemberNum = -1, m_SelectObjectNum = -1;
	bool m_SelectDoubleClick = false;

	void Init();
	StageLevelStatus BuildLevel() const;
	void LayOutCurrentLevel();
	void EnvironmentReset();
	void GroupReset();

	// --- Levels (level_info.cpp)
	void LevelNew();
	void LevelLoad();
	void LevelSave();
	void LevelRemove();
	void LevelSelect(Obj button);
	void StageDifficultyChange();
	void StageTimeChange(float delta);
	void StageLevelChange(int delta);

	// --- Groups and members (level_info_groups.cpp)
	void FleetExtraMode_Change();
	void GroupAdd();
	void GroupRemove();
	void GroupSelect(Obj button);
	void GroupInfo_LegionSwitch();
	void GroupInfo_ControlableChange();
	void GroupInfo_ObjectiveTypeSwitch();
	void GroupInfo_ObjectiveCountChange(int delta);
	void GroupInfo_ObjectiveAlarmChange();
	void GroupInfo_SpownDelayChange(float delta);
	void GroupInfo_SpownLastCountChange(int delta);
	void MemberAdd();
	void MemberRemove();
	void MemberSelect(Obj button);
	void ShipSelect(Obj button);

	// --- Mouse and markers (level_info_mouse.cpp)
	void OnStep() override;
	void MouseModeSwitch(Obj button);

private:
	static constexpr float kLongestTime = 900; // seconds, of a level and of a group's delay

	void RefreshLevelLIst();
	void RefreshLevelInfo();
	void ShowWorkingValues() const;
	void SetEnvironmentResource(const StageLevel_EnvironmentInfo &info) const;
	void SetEnvironmentSuportResource(const StageLevelStatus &levelStatus);
	void SetSeaMineResource(const StageLevel_SeaMineInfo &info) const;

	bool IsFleetMode() const { return FleetExtraMode == FleetExtraModeChange::Fleet; }
	LevelEdit_Groups &Groups() { return IsFleetMode() ? m_FleetInfoList : m_ExtraInfoList; }
	const Records<O_ShipSpecStatus> &Objects() const { return IsFleetMode() ? m_FleetObjectSpecList : m_ExtraObjectSpecList; }
	LevelEdit_GroupInfo *SelectedGroup(); // may be null
	std::string GroupName(size_t number);
	void GroupClear();
	void ClearSelections();
	void SelectGroup(int number);
	void EditGroup(const std::function<void(LevelEdit_GroupInfo &)> &change);
	bool IsDoubleClick(int selected);
	void RefreshGroupLIst();
	void RefreshGroupInfo();
	void RefreshMemberLIst();
	void RefreshObjectList();

	void InitMouse();
	void MouseModeSwitchByKey();
	void MouseModeControl();
	void Aim(LevelEdit_GroupInfo &group, Vec3 point) const;
	void RefreshFocus();
	void PlaceFormationGrid();

	Obj m_Root;
	Handle<CanvasGroup> m_Group;
	Records<O_ShipSpecStatus> m_FleetObjectSpecList, m_ExtraObjectSpecList;
	LevelEdit_List m_LevelList, m_GroupList, m_MemberList, m_ObjectList;
	float m_SelectTime = 0; // until then a click is a double one

	Handle<InputField> m_LevelInfoStageField, m_LevelInfoWayField;
	DifficultyType m_LevelInfoDifficulty = DifficultyType::Normal;
	float m_LevelInfoTime = 0;
	int m_LevelInfoLevel = 1;
	Obj m_EnvironmentRoot, m_SeaMineRoot, OBJ_EnvironmentSuport;

	Handle<Camera> m_Cam;
	std::array<Obj, 4> m_MouseModeButtons; // by mode
	Obj m_MouseModeSelected;
	Obj m_FocusFleet, m_FocusMember; // templates
	std::vector<LevelEdit_FocusInfo> m_FocusGroupList, m_FocusMemberList;
	bool isInit = false;
};
