#pragma once
// The small pieces of the editor's window. Each wraps elements of the layout, which it shows and hides but never destroys.

#include "core/game.h"
#include "engine/ui/text.h"

// Shown and taking input, or neither.
void ShowGroup(CanvasGroup &group, bool isShown);

// The marker of a group or a member on the screen. Only a group's has a target and a heading.
class LevelEdit_FocusInfo {
public:
	explicit LevelEdit_FocusInfo(Obj root);
	void SetActive(bool isActive, bool isSelected) const;
	void SetName(std::string name) const { m_Name->SetText(std::move(name)); }
	// Places are pixels of the screen.
	void SetPosition(Vec3 pos) const { m_Root->SetPosition({pos.x, pos.y, 0}); }
	void SetTarget(Vec3 pos, bool isView) const;
	void SetForward(Vec3 forward) const; // in the world

private:
	Obj m_Root;
	Handle<CanvasGroup> m_Group;
	Handle<Text> m_Name;
	Obj m_Target, m_TargetLine, m_Forward;
};

// A row of a list, or a button of the test panel. Hidden at first.
class LevelEdit_SelectButtonUI {
public:
	LevelEdit_SelectButtonUI() = default;
	explicit LevelEdit_SelectButtonUI(Obj root);
	void SetActive(bool isActive) const { ShowGroup(*m_Group, isActive); }
	void Refresh(std::string name, Vec3 localPosition) const;
	bool ButtonCheck(const Obj &button) const { return m_Group->GetAlpha() == 1 && m_Root == button; }

	Obj m_Root;

private:
	Handle<CanvasGroup> m_Group;
	Handle<Text> m_Text;
};

// A scroll view whose rows are copies of its content's "Button"; "Selected" lies on the chosen one.
class LevelEdit_List {
public:
	LevelEdit_List() = default;
	explicit LevelEdit_List(const Obj &view);
	void Refresh(const std::vector<std::string> &labels, int selected);
	// A click chooses its row, or nothing when that was chosen. False when the button is no row of this list.
	bool Toggle(const Obj &button, int &selected) const;

private:
	Obj m_Content, m_Select;
	LevelEdit_SelectButtonUI m_Button;
	std::vector<LevelEdit_SelectButtonUI> m_Rows;
};

inline constexpr Vec3 kOutOfSight{0, 10000, 0};
