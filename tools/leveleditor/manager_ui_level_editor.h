#pragma once
// The level editor, which exists only in a run that starts in the scene "LevelEditor". It holds the stage table and the
// current level, writes every save and removal into the file of edits, and outlives the battles that try a level.

#include "battle/control/battle_partners.h"
#include "core/kit/singleton.h"
#include "specs/stage_edits.h"

class LevelEdit_UI_LevelInfo;
class LevelEdit_UI_LevelTest;
class UtilControl_Input;

class Manager_UI_LevelEditor : public Orvendale::Singleton<Manager_UI_LevelEditor>, public LevelEditor {
public:
	Handle<UtilControl_Input> m_InputControl;
	Obj m_Grid_StageArea, m_Grid_FleetFormation;
	LevelEdit_Data m_LevelEdit_Data;        // battles read a copy of their own
	StageLevelStatus m_LevelStatus_Current; // as it was last loaded, saved or tried
	Handle<LevelEdit_UI_LevelInfo> m_LevelInfo;
	Handle<LevelEdit_UI_LevelTest> m_LevelTest;
	Obj m_SeaMineField; // a template
	bool isBackupData = true;

	void OnCreated() override;
	void OnStep() override;
	const StageLevelStatus &EditedLevel() const override { return m_LevelStatus_Current; }
	bool GetInit() const { return m_IsInit; }
	static bool IsEditing(); // and neither loading nor trying a level

	// --- The table. Numbers are places in it.
	void SetLevelInfo(StageLevelStatus levelStatus) { m_LevelStatus_Current = std::move(levelStatus); }
	int LevelListCompair() const; // the first entry with the current level's stage and way, of any difficulty; else -1
	void LevelLoad(int selectNum);
	void LevelSave();
	void LevelRemove(int selectNum);

	void SetFormationAssist(Vec3 pos, Quat rot) const;
	void ShowGrids(bool isShown) const;

private:
	Routine Init();
	void LevelListLoad();
	void Export() const;

	StageEdits m_Edits;
	bool m_View_StageArea = false; // its grid is drawn strongly
	bool m_IsInit = false;
};

// Tells the designer what went wrong.
void ShowEditorMessage(const std::string &text);
