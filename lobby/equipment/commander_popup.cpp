/*
 * Shows one commander, recruited or not, with a card, a recruiting button and tabs for skills,
 * proficiency and history. Commander_PopupRefresh sets the row of the tables and the player's
 * record together; a null record means not recruited, and the pages adapt to that. Feeding and
 * recruiting first ask a rule function and queue their write only if it agrees. Feeding then
 * updates the open page, while recruiting runs Commander_PopupRefresh again to find the new
 * record.
 */
#include "lobby/equipment/commander_popup.h"

#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/feeding_panel.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/item_lines.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "rules/growth.h"

COMPONENT(CommanderPopup)
HANDLERS(CommanderPopup, Commander_TypeClick, Commander_SkillClick, Commander_LevelUpResourceClick,
         Commander_LevelUpResourceClick_All, NavalCommand_CommanderPurchase)

namespace {

// The position here is the number of the skill, so kWeakness must stay the position of the
// weakness cell.
constexpr const char *kSkillCells[] = {"Text_Strength/00", "Text_Strength/01", "Text_Strength/02", "Text_Weakness/00"};
constexpr int kWeakness = 3;

const BackRow s_Back(4, "CommanderPopup", {.closes = "Popup_CommanderInfomation", .before = [](BackAction &) {
	                                           ItemChange::Tell(Changed::Commanders);
                                           }});

FeedingPanel::Eater AsEater(const CommanderData &commander)
{
	return {commander.Proficiency, commander.Experience, ExperienceNeeded(commander)};
}

} // namespace

Handle<FeedingPanel> CommanderPopup::Feeding() const { return Window()->Find<FeedingPanel>("Group_Exp"); }

// An unknown Index changes nothing. The row and the record must both be set before the Show
// methods run, as these read the members without checking the row.
void CommanderPopup::Commander_PopupRefresh(std::string Index)
{
	const Ref<CommanderStatus> &row = FindIndex(Tables().CommanderStatusList, Index);
	if(!row)
		return;
	PlaySound();
	Current_CommanderStatus = row;
	Current_CommanderData = FindIndex(Player().CommanderDataList, Index);
	Lobby().OpenPopup("CommanderPopup", Window()->GetParent());
	SetText(Window(), "Image_TopBG/Text_Name", LocalizationText(row->Name));
	ShowCard();
	ShowRecruiting();
	// Proficiency is named for a commander without a record because ShowTab would dereference that
	// record there. The tabs must be reset before ShowTab, which reads the name of the chosen one.
	ResetTabs(Window(), RT_CommanderType_Select, Current_CommanderData ? "" : "Proficiency");
	ShowTab();
}

void CommanderPopup::ShowCard() const
{
	const Obj card = Window()->Find("CommanderSlot");
	const bool isOwned = Current_CommanderData != nullptr;
	// The card needs a record, so one that is not recruited gets a blank one with nothing but the
	// index set.
	CommanderData stranger;
	stranger.Index = Current_CommanderStatus->Index;
	CommanderFrameSetting(card, isOwned ? *Current_CommanderData : stranger, true);
	Show(card, "Image_Cover", !isOwned);
	Show(card, "Image_Appoint");
	SetText(card, "Image_Appoint/Text", LocalizationText(isOwned ? "Text_Appointed" : "UI_Menu_HQ_03_State_Waiting"));
}

// One of the three button faces is visible at a time: normal when owned, otherwise active or
// inactive depending on whether the price can be paid.
void CommanderPopup::ShowRecruiting() const
{
	const Obj group = Window()->Find("Group_Skill");
	const bool isOwned = Current_CommanderData != nullptr;
	const ResourcePrice price{Current_CommanderStatus->UnlockResource, Current_CommanderStatus->UnlockPrice};
	ShowPrice(group->Find("Resource"), price);
	Show(group, "Resource", !isOwned);
	Show(group, "Image_Normal", isOwned);
	Show(group, "Image_Active", !isOwned && CanPay({price}));
	Show(group, "Image_Inactive", !isOwned && !CanPay({price}));
}

void CommanderPopup::Commander_TypeClick(Obj Target)
{
	// The click is answered with a sound alone, since feeding needs a record.
	if(!Current_CommanderData && Target->GetName() == "Proficiency")
		PlaySound();
	else if(ChooseTab(RT_CommanderType_Select, Target))
		ShowTab();
}

// Needs a chosen tab, and a record if that tab is Proficiency. A name other than the first two
// fills the history.
void CommanderPopup::ShowTab()
{
	const std::string &tab = RT_CommanderType_Select->GetName();
	Show(Window(), "Group_Skill", tab == "Skill");
	Show(Window(), "Group_Exp", tab == "Proficiency");
	Show(Window(), "Group_History", tab == "History");
	if(tab == "Skill")
		ShowSkills();
	else if(tab == "Proficiency")
		Feeding()->Start(AsEater(*Current_CommanderData));
	else
		Commander_HistoryRefresh();
}

void CommanderPopup::ShowSkills()
{
	const Obj panel = Window()->Find("Group_Skill/Image_BG");
	// Without a record the cells are drawn at proficiency 0, although DescribeSkill then describes
	// the chosen skill at kTopProficiency.
	const int proficiency = Current_CommanderData ? Current_CommanderData->Proficiency : 0;
	for(int skill = 0; const char *cell : kSkillCells)
		ShowCommanderSkill(panel->Find(cell), *Current_CommanderStatus, skill++, proficiency);
	// DescribeSkill reads the chosen cell, so the first strength is chosen before it runs.
	Choose(RT_CommanderSkill_Select, panel->Find(kSkillCells[0]));
	DescribeSkill();
}

void CommanderPopup::Commander_SkillClick(Obj Target)
{
	PlaySound();
	if(Choose(RT_CommanderSkill_Select, Target))
		DescribeSkill();
}

// One who is not recruited yet is shown at his or her best.
void CommanderPopup::DescribeSkill() const
{
	const Obj &cell = RT_CommanderSkill_Select;
	// Both groups have a cell "00", so the number alone would take the weakness for strength 0.
	// The parent settles it: Text_Strength/02 gives 2, Text_Weakness/00 gives 3.
	const int skill = cell->GetParent()->GetName() == "Text_Weakness" ? kWeakness : NumberOf(cell);
	const int proficiency = Current_CommanderData ? Current_CommanderData->Proficiency : kTopProficiency;
	DescribeCommanderSkill(Window()->Find("Group_Skill/Image_BG"), *Current_CommanderStatus, skill, proficiency);
}

void CommanderPopup::Commander_HistoryRefresh() const
{
	const Obj panel = Window()->Find("Group_History/Image_BG"), page = panel->Find("Scroll View/Content");
	const CommanderStatus &commander = *Current_CommanderStatus;
	SetPicture(panel, "Image_Scene", "ui_commander_crew", commander.Background);
	SetText(page, "Text_Description", LocalizationText(commander.Background));
	// The lines of the layout end the loop, not the battles. With three lines and two battles the
	// third line is hidden, which clears what an earlier commander left; battles beyond the last
	// line are not shown.
	for(size_t i = 0; Obj line = page->TryFind("Text_MajorBattle/" + Numbered(int(i))); i++) {
		// The size is tested first, which keeps the index within the list.
		line->SetActive(i < commander.MajorBattle.size() && !commander.MajorBattle[i].empty());
		if(line->IsActiveSelf())
			SetText(line, "", LocalizationText(commander.MajorBattle[i]));
	}
	// The block follows its first line. IsActiveSelf reads the line's own flag, so the answer
	// holds even if the block itself was hidden for the previous commander.
	Show(page, "Text_MajorBattle", page->Find("Text_MajorBattle/00")->IsActiveSelf());
	SetText(panel, "Text_Rank/Text", StaticFunction::CommanderRankName(commander.Rank));
	// Rank 0 has no picture, so none is requested for it; rank 3 uses "UI_Rank_3Star".
	Show(panel, "Text_Rank/Image_Rank", commander.Rank != 0);
	if(commander.Rank != 0)
		SetPicture(panel, "Text_Rank/Image_Rank", "ui_commander_crew", "UI_Rank_" + Format(commander.Rank) + "Star");
}

void CommanderPopup::Commander_LevelUpResourceClick_All(int food) { Feed(food, Feeding()->ExpCalculate(food)); }

// `food` must be a valid place in kFoods. `commander` refers to the record and is not a copy, so
// ShowMeal gets the values as they stand after the meal.
void CommanderPopup::Feed(int food, int count)
{
	const CommanderData &commander = *Current_CommanderData;
	if(commander.Proficiency >= kTopProficiency || !FeedCommander(commander.Index, kFoods[food], count, WriteTime()))
		return;
	AddToWrite(kCommanderFoodWrite, {{"TargetIndex", commander.Index}, {"ResourceIndex", kFoods[food]}}, count,
	           {{"StartTime", WriteTime()}});
	ReportSpending("Commander_LevelUp", {{kFoods[food], count}});
	PlaySound("Button_Purchase");
	Feeding()->ShowMeal(AsEater(commander), food, count);
	ShowCard();
	ItemChange::Tell(Changed::Commanders);
}

void CommanderPopup::NavalCommand_CommanderPurchase()
{
	const CommanderStatus &commander = *Current_CommanderStatus;
	if(!RecruitCommander(commander.Index, WriteTime()))
		return;
	QueueWrite(kCommanderRecruitWrite, {{"TargetIndex", commander.Index}, {"StartTime", WriteTime()}});
	ReportSpending("Commander_Purchase", {{commander.UnlockResource, commander.UnlockPrice}});
	PlaySound("Button_Purchase");
	Toast("UI_Menu_HQ_03_State_Notice");
	Window()->Find<GainEffect>("FX_UI_Gain")->Play();
	ItemChange::Tell(Changed::Commanders);
	// Current_CommanderData is still null here, so the record has to be looked up again. Index is
	// passed by value, which keeps it intact while the method replaces Current_CommanderStatus.
	Commander_PopupRefresh(commander.Index);
}
