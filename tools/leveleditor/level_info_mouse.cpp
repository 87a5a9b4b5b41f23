// What the editor's window does in every frame: the mouse on the sea, and the markers over it.

#include "battle/control/util_control_input.h"
#include "engine/core/layers.h"
#include "engine/data/format.h"
#include "engine/draw/camera.h"
#include "engine/physics/queries.h"
#include "specs/ship_spec.h"
#include "tools/leveleditor/level_info.h"
#include "tools/leveleditor/manager_ui_level_editor.h"

namespace {

// An entry's place in kModes is also its mode number: InitMouse puts its button at the same place
// in m_MouseModeButtons, and MouseModeSwitch casts that place to LevelEdit_MouseMode. Reordering
// the table without the enumeration would make buttons and keys choose the wrong modes.
struct ModeChoice {
	const char *button;
	Key key;
};
constexpr ModeChoice kModes[] = {{"Panning", Key::Q}, {"Move", Key::W}, {"Forward", Key::E}, {"Target", Key::R}};

// kHighest also starts the ray in SetDown, so an island rising above 1600 would not be found from
// there.
constexpr float kZoomByWheel = 300, kZoomByPinch = 0.75f, kLowest = 100, kHighest = 1600;

// Read from the events, since a field that is typed into keeps the keys' states to itself.
bool IsPressed(Key key)
{
	return std::ranges::any_of(input::EventsOfFrame(), [key](const input::Event &event) {
		return event.kind == input::Event::KeyPress && Key(event.code) == key;
	});
}

// On the island under it, or else on the water.
void SetDown(Object &body)
{
	// The ray falls from 1600 to 0 whatever the body's present height, so one that was left inside
	// a hill or high above it still lands on the surface.
	const Vec3 place = body.GetPosition();
	const RayHit ground = RaycastSegment({place.x, kHighest, place.z}, {place.x, 0, place.z}, LayerBits({"Island"}));
	body.SetPosition({place.x, ground ? ground.point.y : 0, place.z});
}

// Hands out the markers of a pool for one frame.
class Markers {
public:
	Markers(std::vector<LevelEdit_FocusInfo> &pool, const Obj &original) : m_Pool(pool), m_Original(original) {}
	const LevelEdit_FocusInfo &Next()
	{
		// Growing the pool can move its elements, so a returned marker must be finished with
		// before the next call on the same pool.
		if(m_Used == m_Pool.size())
			m_Pool.emplace_back(Clone(m_Original, m_Original->GetParent()));
		return m_Pool[m_Used++];
	}
	void HideRest() const
	{
		// With five markers in the pool and three handed out, numbers 3 and 4 still show the last
		// frame's places until they are hidden here.
		for(size_t i = m_Used; i < m_Pool.size(); i++)
			m_Pool[i].SetActive(false, false);
	}

private:
	std::vector<LevelEdit_FocusInfo> &m_Pool;
	Obj m_Original;
	size_t m_Used = 0;
};

} // namespace

void LevelEdit_UI_LevelInfo::InitMouse()
{
	m_FocusFleet = m_Root->Find("Focus/Fleet")->GetChild(0);
	m_FocusMember = m_Root->Find("Focus/Member")->GetChild(0);
	// Both originals serve just as templates for Clone, so they are parked away from the screen
	// while their copies do the showing.
	m_FocusFleet->SetPosition(kOutOfSight);
	m_FocusMember->SetPosition(kOutOfSight);

	const Obj bar = m_Root->Find("MouseMode");
	for(size_t mode = 0; mode < std::size(kModes); mode++)
		m_MouseModeButtons[mode] = bar->Find(kModes[mode].button);
	m_MouseModeSelected = bar->Find("Selected");
	MouseModeSwitch(m_MouseModeButtons[0]);
}

void LevelEdit_UI_LevelInfo::OnStep()
{
	if(!isInit)
		return;
	const bool isEditing = Manager_UI_LevelEditor::IsEditing();
	// The group is updated before the early return, or else the window would stay visible when a
	// battle begins.
	ShowGroup(*m_Group, isEditing);
	if(!isEditing)
		return;
	if(!m_Cam)
		m_Cam = Camera::Main();
	// The order matters within a frame: a key changes the mode before the pointer is read, and the
	// markers and the grid follow once the camera and bodies have moved.
	MouseModeSwitchByKey();
	MouseModeControl();
	RefreshFocus();
	PlaceFormationGrid();
}

// --- The mouse

void LevelEdit_UI_LevelInfo::MouseModeSwitch(Obj button)
{
	const auto found = std::ranges::find(m_MouseModeButtons, button);
	if(found == m_MouseModeButtons.end())
		return;
	MouseMode = LevelEdit_MouseMode(found - m_MouseModeButtons.begin());
	m_MouseModeSelected->SetPosition(button->GetPosition());
}

void LevelEdit_UI_LevelInfo::MouseModeSwitchByKey()
{
	// If several of these keys go down in one frame, the earliest in kModes wins.
	for(size_t mode = 0; mode < std::size(kModes); mode++)
		if(IsPressed(kModes[mode].key))
			return MouseModeSwitch(m_MouseModeButtons[mode]);
}

void LevelEdit_UI_LevelInfo::MouseModeControl()
{
	UtilControl_Input &pointer = *Manager_UI_LevelEditor::Instance()->m_InputControl;
	if(pointer.m_InputUI)
		return;
	Object &eye = m_Cam->GetObject();
	Vec3 place = eye.GetPosition();
	// From a height of 800, a wheel delta of 1 goes down to 500; from 300 it would reach 0 and is
	// held at 100. Without zoom the height isn't clamped at all.
	const float zoom = pointer.m_InputTargetZoomDelta * (pointer.m_TouchPlatform ? kZoomByPinch : kZoomByWheel);
	if(zoom != 0)
		place.y = std::clamp(place.y - zoom, kLowest, kHighest);
	// The camera moves against the drag, with the pointer's vertical movement taken along the
	// world's z axis.
	if(MouseMode == LevelEdit_MouseMode::Panning)
		place -= Vec3(pointer.m_InputDelta.x, 0, pointer.m_InputDelta.y);
	eye.SetPosition(place);
	if(MouseMode != LevelEdit_MouseMode::Panning && pointer.m_InputPoint != kZero && SelectedGroup())
		Aim(*SelectedGroup(), pointer.GetInputSurfacePoint(pointer.m_InputPoint));
}

// The held button points at that place of the sea.
void LevelEdit_UI_LevelInfo::Aim(LevelEdit_GroupInfo &group, Vec3 point) const
{
	// A target is just a point stored in the group, so no body moves and the selected member
	// doesn't matter.
	if(MouseMode == LevelEdit_MouseMode::Target) {
		group.WayTarget = point;
		return;
	}
	const bool turns = MouseMode == LevelEdit_MouseMode::Forward;
	const bool takesGroup = m_SelectMemberNum < 0 || (turns && IsFleetMode()); // ships turn only together
	// In fleet mode with member 2 selected, Move takes that ship but Forward turns the whole
	// group. Outside fleet mode, both take the member. A slot may hold no body, hence the check
	// that follows.
	const Obj subject = takesGroup ? group.GroupRoot : group.MemberObj.at(size_t(m_SelectMemberNum));
	if(!subject)
		return;
	// A gun on a hill turns towards the point without dipping to it.
	const Vec3 heading = ProjectOnPlane(point - subject->GetPosition(), kUp);
	if(!turns)
		subject->SetPosition(point);
	else if(Normalise(heading) != kZero)
		subject->SetRotation(LookRotation(heading));
	if(IsFleetMode())
		return;
	// What isn't a fleet may stand on land: moving or turning the group changes the ground under
	// all its members, while a single member affects just itself.
	for(const Obj &body : group.MemberObj)
		if(body && (takesGroup || body == subject))
			SetDown(*body);
}

// --- Markers

void LevelEdit_UI_LevelInfo::RefreshFocus()
{
	// One pool of labels serves the members of all groups, so a label may belong to another ship
	// in the next frame and has to be filled in completely.
	Markers groups(m_FocusGroupList, m_FocusFleet), members(m_FocusMemberList, m_FocusMember);
	for(size_t number = 0; number < Groups().size(); number++) {
		const LevelEdit_GroupInfo &group = Groups()[number];
		const bool isSelected = int(number) == m_SelectGroupNum;
		const LevelEdit_FocusInfo &marker = groups.Next();
		marker.SetPosition(m_Cam->WorldToScreen(group.GroupRoot->GetPosition()));
		marker.SetTarget(m_Cam->WorldToScreen(group.WayTarget),
		                 IsFleetMode() && group.ObjectiveType == StageLevel_ObjectiveType::TargetPointCount);
		marker.SetForward(group.GroupRoot->Forward());
		marker.SetName(GroupName(number) + (IsFleetMode() ? "_F" : "_Ex"));
		marker.SetActive(true, isSelected);

		// The count includes empty slots, because i must match both MemberList and
		// m_SelectMemberNum.
		for(size_t i = 0; i < group.MemberObj.size(); i++)
			if(const Obj &body = group.MemberObj[i]) {
				const LevelEdit_FocusInfo &label = members.Next();
				label.SetPosition(m_Cam->WorldToScreen(body->GetPosition()));
				label.SetName(group.MemberList[i]->ShipName);
				label.SetActive(true, isSelected && int(i) == m_SelectMemberNum);
			} else if(IsFleetMode())
				LogOnce(EnumName(group.Legion) + Format(number, "n0") + " Member(" + Format(i, "n0") + ") Null.");
	}
	groups.HideRest();
	members.HideRest();
}

void LevelEdit_UI_LevelInfo::PlaceFormationGrid()
{
	const Manager_UI_LevelEditor &editor = *Manager_UI_LevelEditor::Instance();
	// In fleet mode without a selected group, neither branch applies and the grid stays where it
	// was.
	if(!IsFleetMode())
		editor.SetFormationAssist(kOutOfSight, Quat(1, 0, 0, 0));
	else if(const LevelEdit_GroupInfo *group = SelectedGroup())
		editor.SetFormationAssist(group->GroupRoot->GetPosition(), LookRotation(-kUp, group->GroupRoot->Forward()));
}
