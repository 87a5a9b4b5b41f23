#pragma once
// The editor's test panel: plays the level on the sea, saved or not, as a battle of the mode that its stage names,
// and lays it out again when that is over. The ships are the layout's own.

#include "tools/leveleditor/widgets.h"

class LevelEdit_UI_LevelTest : public Component {
public:
	void Init();
	void OnStep() override;
	void LevelTest();
	void LevelEdit(); // back to the editor

private:
	Routine _LevelTest();

	Handle<CanvasGroup> m_Group;
	LevelEdit_SelectButtonUI m_LevelTest, m_LevelEdit;
	RoutineHandle m_Trial;
};
