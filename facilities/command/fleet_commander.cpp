/*
 * Lets the player choose, compare and release the commander of the fleet on screen. A click in the
 * list sets Current_CommanderData, which the comparison and the appointment then read; each
 * refresh of the list drops it. Every change goes through Appoint, which alters the fleet, hands
 * over the write and redraws the fleet's information. The skill panels keep a commander of their
 * own and are filled through SetCommander.
 */
#include "facilities/command/fleet_commander.h"

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "engine/ui/listeners.h"
#include "facilities/command/manager_formation.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/commander_popup.h"
#include "lobby/equipment/item_lines.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "rules/formation.h"
#include "specs/commander_skills.h"

COMPONENT(FleetCommander)
HANDLERS(FleetCommander, Formation_CommanderClick, Commander_Replace, Commander_Release, Commander_Info)

// A commander's four skills as icons, and the words on the chosen one. Each panel keeps its own choice.
class CommanderSkillPanel : public Component {
public:
	void SetCommander(const CommanderData &commander);
	void Commander_SkillClick(Obj Target);

private:
	void Describe() const;

	// Null until SetCommander finds a row. Describe reads it unchecked, so both of its callers
	// test it first.
	Ref<CommanderStatus> m_Commander;
	int m_Proficiency = 0;
	Obj RT_Commander_Skill_Select;
};
COMPONENT(CommanderSkillPanel)
HANDLERS(CommanderSkillPanel, Commander_SkillClick)

namespace {

const BackRow s_List(15, "CommanderList", {.closes = "Popup_FormationCommanderList"});
const BackRow s_Comparison(46, "CommanderCompare", {.closes = "Popup_FormationCommanderCompare", .topBar = false});

Manager_Formation &Formation() { return *Screen<Manager_Formation>(); }

bool Appoint(const std::string &index)
{
	// The change comes first: if it is refused, nothing is written or redrawn. An empty index
	// releases the commander.
	if(!ChangeCommander(Formation().FleetIndex(), index))
		return false;
	ReplaceWrite(kCommanderChange, "TargetFleet", {{"TargetFleet", Formation().FleetIndex()}, {"TargetIndex", index}});
	Formation().Formation_FleetInfomationRefresh();
	return true;
}

void ShowSide(const Obj &side, const CommanderData &commander)
{
	CommanderFrameSetting(side->Find("CommanderSlot"), commander, false);
	side->Find<CommanderSkillPanel>("Group_Skill/Image_BG")->SetCommander(commander);
}

} // namespace

void FleetCommander::Formation_CommanderClick()
{
	PlaySound();
	if(Formation().RefuseOnEscort())
		return;
	Lobby().OpenPopup("CommanderList", Popup());
	Formation_CommanderListRefresh();
}

void FleetCommander::DropPick()
{
	Current_CommanderData = nullptr;
	// A closed list needs no redraw, since opening it refreshes it anyway.
	if(Popup()->IsActiveSelf())
		Formation_CommanderListRefresh();
}

void FleetCommander::Formation_CommanderListRefresh()
{
	// Dropped before the cells are drawn, so that none is marked and ShowPick falls back to the
	// hint.
	Current_CommanderData = nullptr;
	ItemLists &lists = *Screen<ItemLists>();
	lists.CommanderSorting(true);
	ShowRecords(
	        Popup()->Find("Image_Popup/ScrollView"), lists.SortCommanderList,
	        [this](const Obj &cell, const CommanderData &commander) {
		        CommanderFrameSetting(cell, commander, true);
		        // Reads the pick when the cell is drawn, so a click can move the mark by a redraw,
		        // without sorting again.
		        Show(cell, "Image_isSelect", &commander == Current_CommanderData.get());
	        },
	        [this](const Ref<CommanderData> &commander) { Formation_CommanderSlotClick(commander); });
	ShowPick();
}

void FleetCommander::Formation_CommanderSlotClick(const Ref<CommanderData> &commander)
{
	PlaySound();
	// Stores the new pick and compares the old one in a single step; a second click on the same
	// commander changes nothing.
	if(std::exchange(Current_CommanderData, commander) == commander)
		return;
	RedrawList(Popup()->Find("Image_Popup/ScrollView"));
	ShowPick();
}

void FleetCommander::ShowPick() const
{
	const Obj window = Popup()->Find("Image_Popup");
	Show(window, "Group_Skill", bool(Current_CommanderData));
	Show(window, "Text_Hint", !Current_CommanderData);
	ShowFaces(window, bool(Current_CommanderData));
	if(Current_CommanderData)
		window->Find<CommanderSkillPanel>("Group_Skill")->SetCommander(*Current_CommanderData);
}

void FleetCommander::ShowComparison(const CommanderData &serving) const
{
	const Obj comparison = Find("Popup_FormationCommanderCompare");
	Lobby().OpenPopup("CommanderCompare", comparison);
	ShowSide(comparison->Find("Image_Popup/Group_Before"), serving);
	ShowSide(comparison->Find("Image_Popup/Group_After"), *Current_CommanderData);
}

// Of the list and of the comparison.
void FleetCommander::Commander_Replace()
{
	PlaySound();
	if(!Current_CommanderData || Formation().RefuseOnEscort())
		return;
	const Ref<CommanderData> serving = FindIndex(Player().CommanderDataList, Formation().Fleet().Commander);
	// The first call, from the list, only opens the comparison. The second finds it active and
	// goes on to appoint. A fleet without a commander skips this step.
	if(serving && !Find("Popup_FormationCommanderCompare")->IsActiveSelf())
		return ShowComparison(*serving);
	if(!Appoint(Current_CommanderData->Index))
		return;
	// The commander who served was looked up before the appointment, so this still tells a
	// replacement from a first appointment.
	Toast(serving ? "UI_Menu_Fleet_Commander_PopUp_Notice" : "UI_Menu_Fleet_Commander_Equipped");
	// A replacement has the comparison open as well as the list; a first appointment has just the
	// list to leave.
	if(serving)
		CloseQuestionAnd(Popup());
	else
		Lobby().BackButton();
}

void FleetCommander::Commander_Release()
{
	PlaySound();
	// The commander is tested first, so a fleet without one never gets as far as the escort's
	// refusal.
	if(!Formation().Fleet().Commander.empty() && !Formation().RefuseOnEscort())
		Appoint("");
}

void FleetCommander::Commander_Info() { Screen<CommanderPopup>()->Commander_PopupRefresh(Formation().Fleet().Commander); }

// --- Skills

void CommanderSkillPanel::SetCommander(const CommanderData &commander)
{
	m_Commander = FindIndex(Tables().CommanderStatusList, commander.Index);
	m_Proficiency = commander.Proficiency;
	if(!m_Commander)
		return;
	for(int skill = 0; skill < int(std::size(kCommanderSkills)); skill++)
		ShowCommanderSkill(Find(Numbered(skill)), *m_Commander, skill, m_Proficiency);
	// Each commander starts with the first skill. The words are written whatever Choose answers,
	// because they must change with the commander even if this icon was chosen before.
	Choose(RT_Commander_Skill_Select, Find("00"));
	Describe();
}

void CommanderSkillPanel::Commander_SkillClick(Obj Target)
{
	PlaySound();
	if(m_Commander && Choose(RT_Commander_Skill_Select, Target))
		Describe();
}

void CommanderSkillPanel::Describe() const
{
	DescribeCommanderSkill(GetHost(), *m_Commander, NumberOf(RT_Commander_Skill_Select), m_Proficiency);
}
