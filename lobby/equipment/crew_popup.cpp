/*
 * Fills the popup of one crew and carries the player's taps to its record. Crew_CrewPopupRefresh
 * stores the record in Current_CrewData and picks the first tab, so it has to run before the other
 * handlers, which use both without a test. Locking and feeding alter the crew, record a write for
 * it, draw its card again and tell the screens beneath.
 */
#include "lobby/equipment/crew_popup.h"

#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/feeding_panel.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/item_lines.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/ships/list_view.h"
#include "rules/fitting.h"
#include "rules/growth.h"

COMPONENT(CrewPopup)
HANDLERS(CrewPopup, Crew_TypeClick, Crew_LockChange, Crew_LevelUpResourceClick, Crew_LevelUpResourceClick_All)

namespace {

const BackRow s_Back(12, "CrewInfomation", {.closes = "Popup_CrewInfomation", .topBar = false});

// The needed experience is worked out from the crew as it stands now, so this has to be built anew
// after a meal.
FeedingPanel::Eater AsEater(const PossessionCrew &crew) { return {crew.Proficiency, crew.Experience, ExperienceNeeded(crew)}; }

} // namespace

Handle<FeedingPanel> CrewPopup::Feeding() const { return Window()->Find<FeedingPanel>("Group_Exp"); }

void CrewPopup::Crew_CrewPopupRefresh(Ref<PossessionCrew> possessionCrew)
{
	const Ref<O_CrewStatus> &row = FindIndex(Tables().CrewStatusList, possessionCrew->Index);
	// A crew whose index has no row leaves the popup, its sound and the crew shown before as they
	// were.
	if(!row)
		return;
	PlaySound();
	Current_CrewData = std::move(possessionCrew);
	const Obj window = Window();
	Lobby().OpenPopup("CrewInfomation", window->GetParent());
	SetText(window, "Image_TopBG/Text_Name", LocalizationText(row->NameIndex));
	SetText(window, "Group_Overview/Image_BG/Text_Description", LocalizationText(row->DescriptionIndex));
	CrewFrameSetting(window->Find("CrewSlot"), *Current_CrewData, true);
	Show(window, "Lock", IsOwned());
	DrawLockPair(window->Find("Lock"), Current_CrewData->isLock);
	ResetTabs(window, RT_CrewType_Select, IsOwned() ? "" : "Proficiency");
	ShowTab();
}

void CrewPopup::Crew_TypeClick(Obj Target)
{
	// A crew that is not owned stays on its first tab: a tap gives the sound alone. ChooseTab
	// makes its own sound, so the other branch must not add one.
	if(!IsOwned())
		PlaySound();
	else if(ChooseTab(RT_CrewType_Select, Target))
		ShowTab();
}

void CrewPopup::ShowTab() const
{
	const bool isSkill = RT_CrewType_Select->GetName() == "Skill";
	Show(Window(), "Group_Overview", isSkill);
	Show(Window(), "Group_Exp", !isSkill);
	// Coming back to the food tab starts the panel afresh, which sets the gains it shows back to
	// zero.
	if(isSkill)
		Window()->Find<CrewSkills>("Group_Overview/Group_Skill/Image_BG")->SetCrew(*Current_CrewData);
	else
		Feeding()->Start(AsEater(*Current_CrewData));
}

void CrewPopup::Crew_LockChange(bool isLock)
{
	PlaySound();
	Current_CrewData->isLock = isLock;
	// This lock alone is spelt with a capital.
	ReplaceWrite(kCrewLockWrite, "TargetID", {{"TargetID", Current_CrewData->InstanceId}, {"isLock", isLock ? "True" : "False"}});
	DrawLockPair(Window()->Find("Lock"), isLock);
	CrewFrameSetting(Window()->Find("CrewSlot"), *Current_CrewData, true);
	ItemChange::Tell(Changed::Crews);
}

void CrewPopup::Crew_LevelUpResourceClick_All(int food) { Feed(food, Feeding()->ExpCalculate(food)); }

void CrewPopup::Feed(int food, int count)
{
	const PossessionCrew &crew = *Current_CrewData;
	// The top is tested first, so a crew that has reached it never gets to FeedCrew. When FeedCrew
	// refuses, nothing is written, reported or drawn.
	if(crew.Proficiency >= kTopProficiency || !FeedCrew(crew.InstanceId, kFoods[food], count, WriteTime()))
		return;
	AddToWrite(kCrewFoodWrite, {{"TargetIndex", crew.InstanceId}, {"ResourceIndex", kFoods[food]}}, count,
	           {{"StartTime", WriteTime()}});
	ReportSpending("Crew_LevelUp", {{kFoods[food], count}});
	PlaySound();
	// ShowMeal compares these figures with those the panel still holds from before, so it must
	// come after FeedCrew.
	Feeding()->ShowMeal(AsEater(crew), food, count);
	CrewFrameSetting(Window()->Find("CrewSlot"), crew, true);
	ItemChange::Tell(Changed::Crews);
}
