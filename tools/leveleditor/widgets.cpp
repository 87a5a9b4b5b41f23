/*
 * Turns the editor's state into changes of its layout: places, sizes, texts and visibility. Being
 * visible is a matter of alpha and input flags, so hidden elements stay in the layout and can be
 * used again. A list fits its rows to the labels in Refresh, while Toggle turns a clicked element
 * back into a row number.
 */
#include "tools/leveleditor/widgets.h"

namespace {

constexpr float kUnselectedAlpha = 0.6f;
constexpr float kLineWidth = 4;

void PointUpAlong(Object &element, Vec2 direction)
{
	// The angle is measured from straight up: (0, 1) gives 0 degrees, and (1, 0) gives -90, a
	// quarter turn clockwise.
	element.SetEuler({0, 0, std::atan2(-direction.x, direction.y) * kRadToDeg});
}

} // namespace

void ShowGroup(CanvasGroup &group, bool isShown)
{
	// Shown means an alpha of exactly 1, which ButtonCheck compares against to pass over hidden
	// rows.
	group.SetAlpha(isShown ? 1 : 0);
	group.SetInteractable(isShown);
	group.SetReceivesTouches(isShown);
}

// --- Markers

LevelEdit_FocusInfo::LevelEdit_FocusInfo(Obj root)
    : m_Root(root), m_Group(root->Get<CanvasGroup>()), m_Name(root->Find<Text>("Name")), m_Target(root->TryFind("Target")),
      m_TargetLine(root->TryFind("TargetLine")), m_Forward(root->TryFind("Forward"))
{
	ShowGroup(*m_Group, false);
	SetName("");
}

void LevelEdit_FocusInfo::SetActive(bool isActive, bool isSelected) const
{
	// This changes nothing but the alpha, so the input that the constructor switched off stays off
	// and markers don't catch clicks meant for the sea.
	m_Group->SetAlpha(!isActive ? 0 : isSelected ? 1 : kUnselectedAlpha);
}

// The line has its middle on the target; the layout draws only the half that leads to the marker.
void LevelEdit_FocusInfo::SetTarget(Vec3 pos, bool isView) const
{
	if(!isView) {
		m_Target->SetPosition(kOutOfSight);
		m_TargetLine->Layout()->SetSizeDelta(Vec2(0));
		return;
	}
	m_Target->SetPosition({pos.x, pos.y, 0});
	m_TargetLine->SetPosition({pos.x, pos.y, 0});
	const Vec2 dir = Vec2(m_Root->GetPosition()) - Vec2(pos);
	const float pixelsAUnit = m_Root->GetScale().y;
	// The length is doubled because half of the line is not drawn, and divided by the scale
	// because sizes are in layout units. For 100 pixels at a scale of 2 it is 100 units, or 100
	// pixels on either side of the target.
	m_TargetLine->Layout()->SetSizeDelta({kLineWidth, 2 * glm::length(dir) / pixelsAUnit});
	PointUpAlong(*m_TargetLine, dir);
}

// The world's z axis becomes the screen's up, so a heading along +z points straight up.
void LevelEdit_FocusInfo::SetForward(Vec3 forward) const { PointUpAlong(*m_Forward, {forward.x, forward.z}); }

// --- Rows

LevelEdit_SelectButtonUI::LevelEdit_SelectButtonUI(Obj root)
    : m_Root(root), m_Group(root->Get<CanvasGroup>()), m_Text(root->GetBelow<Text>())
{
	SetActive(false);
}

void LevelEdit_SelectButtonUI::Refresh(std::string name, Vec3 localPosition) const
{
	m_Text->SetText(std::move(name));
	m_Root->SetLocalPosition(localPosition);
	SetActive(true);
}

LevelEdit_List::LevelEdit_List(const Obj &view)
    : m_Content(view->Find("Content")), m_Select(m_Content->Find("Selected")), m_Button(m_Content->Find("Button"))
{}

void LevelEdit_List::Refresh(const std::vector<std::string> &labels, int selected)
{
	const float height = m_Button.m_Root->Layout()->GetHeight();
	// The rows grow to the longest list so far; a shorter one hides the surplus below.
	while(m_Rows.size() < labels.size())
		m_Rows.emplace_back(Clone(m_Button.m_Root, m_Content));
	for(size_t i = 0; i < m_Rows.size(); i++)
		if(i < labels.size())
			m_Rows[i].Refresh(labels[i], {0, -float(i) * height, 0});
		else
			m_Rows[i].SetActive(false);
	LayoutRect &content = *m_Content->Layout();
	// The content gets the height of the labelled rows, so hidden ones add nothing to scroll
	// through: 5 labels at a height of 30 make 150.
	content.SetSizeDelta({content.GetSizeDelta().x, height * float(labels.size())});
	// The mark becomes a child of the chosen row and so lies on it. This comes after the rows have
	// been added, as the selected number must be one of them.
	m_Select->SetParent(selected < 0 ? m_Content : m_Rows.at(size_t(selected)).m_Root, false);
	m_Select->SetLocalPosition(selected < 0 ? kOutOfSight : kZero);
}

bool LevelEdit_List::Toggle(const Obj &button, int &selected) const
{
	const auto row = std::ranges::find_if(m_Rows, [&](const LevelEdit_SelectButtonUI &one) { return one.ButtonCheck(button); });
	if(row == m_Rows.end())
		return false;
	const int clicked = int(row - m_Rows.begin());
	// Just the number changes here; the mark moves with the next Refresh.
	selected = clicked == selected ? -1 : clicked;
	return true;
}
