// The buttons of the editor's window that change groups and their members.

#include "core/kit/elements.h"
#include "engine/data/format.h"
#include "specs/ship_spec.h"
#include "tools/leveleditor/level_info.h"

namespace {

using Group = LevelEdit_GroupInfo;

// The number of objective types is where the type button wraps round, so it has to follow the
// enum.
constexpr int kObjectiveTypes = 5, kMostSpawns = 100;
constexpr float kDoubleClick = 0.5f; // seconds

} // namespace

// The number counts within the current mode's list and throws if it lies past the end. Whoever
// changes the mode or shortens the list must therefore choose anew.
Group *LevelEdit_UI_LevelInfo::SelectedGroup() { return m_SelectGroupNum < 0 ? nullptr : &Groups().at(size_t(m_SelectGroupNum)); }

std::string LevelEdit_UI_LevelInfo::GroupName(size_t number)
{
	// Numbers start at 0 and have at least two digits, so the third group's name ends in "_02".
	return std::string(EnumName(Groups()[number].Legion)) + "_" + Format(number, "00");
}

// --- Groups

void LevelEdit_UI_LevelInfo::GroupClear()
{
	// Both modes are cleared, whichever is shown. Remove has to run while the list still holds the
	// group, because it is what destroys the models and the root.
	for(LevelEdit_Groups *groups : {&m_FleetInfoList, &m_ExtraInfoList}) {
		for(Group &group : *groups)
			group.Remove();
		groups->clear();
	}
}

void LevelEdit_UI_LevelInfo::GroupReset()
{
	GroupClear();
	ClearSelections();
}

void LevelEdit_UI_LevelInfo::ClearSelections()
{
	// The object's number is dropped as well, since it counts in a list that depends on the mode.
	SelectGroup(-1);
	m_SelectObjectNum = -1;
	RefreshObjectList();
}

void LevelEdit_UI_LevelInfo::SelectGroup(int number)
{
	m_SelectGroupNum = number;
	// A member's number means nothing in another group. Both numbers must be set before the
	// refreshes, which read them.
	m_SelectMemberNum = -1;
	RefreshGroupLIst();
	RefreshGroupInfo();
	RefreshMemberLIst();
}

void LevelEdit_UI_LevelInfo::FleetExtraMode_Change()
{
	FleetExtraMode = IsFleetMode() ? FleetExtraModeChange::Extra : FleetExtraModeChange::Fleet;
	// Numbers chosen in one mode would point at other entries in the next, or past its end.
	ClearSelections();
}

void LevelEdit_UI_LevelInfo::GroupAdd()
{
	Groups().emplace_back();
	// The new group stands last, and is chosen at once so that members can be added to it.
	SelectGroup(int(Groups().size()) - 1);
}

void LevelEdit_UI_LevelInfo::GroupRemove()
{
	if(!SelectedGroup())
		return;
	// The objects go first, while the group can still be reached. After the erase the later groups
	// move down one, so the choice starts again at the first, or at none.
	SelectedGroup()->Remove();
	Groups().erase(Groups().begin() + m_SelectGroupNum);
	SelectGroup(Groups().empty() ? -1 : 0);
}

void LevelEdit_UI_LevelInfo::GroupSelect(Obj button)
{
	// The number is passed back to SelectGroup for what else that does: it drops the chosen member
	// and redraws the lists.
	if(m_GroupList.Toggle(button, m_SelectGroupNum))
		SelectGroup(m_SelectGroupNum);
}

// --- A group's settings

void LevelEdit_UI_LevelInfo::EditGroup(const std::function<void(Group &)> &change)
{
	// Every settings button comes through here, so without a chosen group none of them does
	// anything.
	if(!SelectedGroup())
		return;
	change(*SelectedGroup());
	RefreshGroupInfo();
	// A group's label contains its legion, so the list has to be drawn again as well.
	RefreshGroupLIst();
}

void LevelEdit_UI_LevelInfo::GroupInfo_LegionSwitch()
{
	EditGroup([](Group &group) { group.Legion = group.Legion == Legion::Ally ? Legion::Enemy : Legion::Ally; });
}

void LevelEdit_UI_LevelInfo::GroupInfo_ControlableChange()
{
	EditGroup([](Group &group) { group.Controlable = !group.Controlable; });
}

void LevelEdit_UI_LevelInfo::GroupInfo_ObjectiveTypeSwitch()
{
	EditGroup([](Group &group) {
		// The types go round: after 4 comes (4 + 1) % 5 = 0.
		group.ObjectiveType = StageLevel_ObjectiveType((int(group.ObjectiveType) + 1) % kObjectiveTypes);
	});
}

void LevelEdit_UI_LevelInfo::GroupInfo_ObjectiveCountChange(int delta)
{
	EditGroup([delta](Group &group) { group.SetGroupObjectiveCount(delta); });
}

void LevelEdit_UI_LevelInfo::GroupInfo_ObjectiveAlarmChange()
{
	EditGroup([](Group &group) { group.ObjectiveAlarm = !group.ObjectiveAlarm; });
}

void LevelEdit_UI_LevelInfo::GroupInfo_SpownDelayChange(float delta)
{
	// The delay stays between 0 and 900 seconds: 890 + 30 gives 900.
	EditGroup([delta](Group &group) { group.SpownDelay = std::min(std::max(group.SpownDelay + delta, 0.f), kLongestTime); });
}

void LevelEdit_UI_LevelInfo::GroupInfo_SpownLastCountChange(int delta)
{
	EditGroup([delta](Group &group) { group.SpownLastCount = std::clamp(group.SpownLastCount + delta, 0, kMostSpawns); });
}

// --- Members

void LevelEdit_UI_LevelInfo::MemberAdd()
{
	Group *group = SelectedGroup();
	if(!group || m_SelectObjectNum < 0)
		return;
	// The member shares its spec with the window's list of objects, and with other members made
	// from the same row.
	group->AddMember(Objects().at(size_t(m_SelectObjectNum)));
	m_SelectMemberNum = group->MemberCount() - 1;
	RefreshMemberLIst();
}

void LevelEdit_UI_LevelInfo::MemberRemove()
{
	Group *group = SelectedGroup();
	if(!group)
		return;
	group->RemoveMember(m_SelectMemberNum);
	// The choice moves to the member before: removing number 2 chooses 1, and removing 0 chooses
	// the new 0. When the last member has gone it is -1.
	m_SelectMemberNum = group->MemberCount() > 0 ? std::max(m_SelectMemberNum - 1, 0) : -1;
	RefreshMemberLIst();
}

void LevelEdit_UI_LevelInfo::MemberSelect(Obj button)
{
	if(!m_MemberList.Toggle(button, m_SelectMemberNum))
		return;
	// The list is drawn before the double click is looked at, because MemberRemove changes the
	// choice and draws it again.
	RefreshMemberLIst();
	if(IsDoubleClick(m_SelectMemberNum))
		MemberRemove();
}

void LevelEdit_UI_LevelInfo::ShipSelect(Obj button)
{
	if(!m_ObjectList.Toggle(button, m_SelectObjectNum))
		return;
	RefreshObjectList();
	if(IsDoubleClick(m_SelectObjectNum))
		MemberAdd();
}

// A click that chooses a row soon after any click on a member or an object.
bool LevelEdit_UI_LevelInfo::IsDoubleClick(int selected)
{
	if(!m_SelectDoubleClick)
		return false;
	const float now = float(World::Get().Clock.Time());
	// A click at 10.0 opens the time until 10.5, so one at 10.3 that chooses a row counts as
	// double. The limit isn't moved then, and a further choice at 10.4 counts too. A click that
	// leaves no row chosen only starts the time anew.
	if(selected >= 0 && now <= m_SelectTime)
		return true;
	m_SelectTime = now + kDoubleClick;
	return false;
}

// --- What is shown

void LevelEdit_UI_LevelInfo::RefreshGroupLIst()
{
	std::vector<std::string> labels;
	for(size_t number = 0; number < Groups().size(); number++)
		labels.push_back(GroupName(number));
	m_GroupList.Refresh(labels, m_SelectGroupNum);
	SetText(m_Root, "GroupList/Name", IsFleetMode() ? "Fleet" : "Extra");
	SetText(m_Root, "GroupInfo/Name", IsFleetMode() ? "Fleet Info" : "Extra Info");
}

void LevelEdit_UI_LevelInfo::RefreshGroupInfo()
{
	const Group *group = SelectedGroup();
	const Obj info = m_Root->Find("GroupInfo");
	// Without a group the values become empty and the checks are hidden, so nothing of the group
	// before stays on show.
	SetText(info, "Legion/Value", group ? EnumName(group->Legion) : "");
	Show(info, "Controlable/Check", group && group->Controlable);
	SetText(info, "ObjectiveType/Value", group ? EnumName(group->ObjectiveType) : "");
	SetText(info, "ObjectiveCount/Value", group ? Format(group->ObjectiveCount) : "");
	Show(info, "ObjectiveAlarm/Check", group && group->ObjectiveAlarm);
	SetText(info, "SpownDelay/Value", group ? Format(group->SpownDelay) : "");
	SetText(info, "SpownLastCount/Value", group ? Format(group->SpownLastCount) : "");
}

void LevelEdit_UI_LevelInfo::RefreshMemberLIst()
{
	std::vector<std::string> labels;
	// Without a group the labels stay empty, which clears the list.
	if(const Group *group = SelectedGroup())
		for(const Ref<O_ShipSpecStatus> &spec : group->MemberList)
			labels.push_back(spec->Name);
	m_MemberList.Refresh(labels, m_SelectMemberNum);
}

void LevelEdit_UI_LevelInfo::RefreshObjectList()
{
	std::vector<std::string> labels;
	// Extras are listed here by ShipName, while the member list shows Name for both modes.
	for(const Ref<O_ShipSpecStatus> &spec : Objects())
		labels.push_back(IsFleetMode() ? spec->Name : spec->ShipName);
	m_ObjectList.Refresh(labels, m_SelectObjectNum);
}
