/*
 * Drives the popup of one part, with a tab for its level and one for its improvement, and a second
 * popup in which the parts to be fed to it are chosen. Part_PartClick sets the part that
 * everything else works on. Choosing changes only a list of ids, from which GrowthOf foretells the
 * gain; the part itself is raised by FeedPart at the confirm. Improvement needs no such choice and
 * is done in one step. Both confirms queue a write and report the spending only after the rules
 * have accepted the change, and then call ShowGrown.
 */
#include "lobby/equipment/part_popup.h"

#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/item_lines.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "rules/fitting.h"
#include "rules/growth.h"
#include "story/first_visit.h"

COMPONENT(PartPopup)
HANDLERS(PartPopup, Part_TypeClick, Part_LockChange, Part_LevelUpResourceSetting, Part_LevelUpConfirm, Part_ImprovementConfirm)

namespace {

const BackRow s_Back(50, "PartInfomation", {.closes = "Popup_PartInfomation", .topBar = false, .before = [](BackAction &) {
	                                            // Part_LockChange redraws only this popup, so the
	                                            // other views learn of a changed lock when it is
	                                            // left.
	                                            ItemChange::Tell(Changed::Parts);
                                            }});
const BackRow s_Picker(51, "PartLevelUpList", {.closes = "Popup_PartLevelUpSelect", .topBar = false});
const ItemChange s_Bar(Changed::PartBar, "PartLevelUpList", [] { Screen<PartPopup>()->Part_LevelUpResourceRefresh(); });

std::string Plus(int number) { return "+" + Format(number, "n0"); }

// Its effects now, and after one more step of what `grows`.
void ShowNextEffects(const Obj &group, const PossessionPart &part, int PossessionPart::*grows, int top)
{
	const Obj lines = group->Find("Image_BG");
	// The step is taken on a copy, so the player's record stays as it is. The pointer to member
	// lets the same code serve Level and EnhanceLevel.
	PossessionPart next = part;
	next.*grows += 1;
	const O_PartStatus grown = ScaledPart(next);
	ShowPartEffects(lines, ScaledPart(part), "Text_CurValue");
	// A part already at the top makes a copy at top + 1, and each next value becomes a dash. One
	// step below the top, the copy is exactly at the top and its values are still shown.
	for(int i = 0; i < kPartEffects; i++)
		SetText(lines->Find(Numbered(i)), "Text_NextValue", next.*grows > top ? "-" : PartEffectValue(grown, i));
}

// The bar of what it has, over that of what it would gain.
void ShowExperience(const Obj &group, const PossessionPart &part, const PartGrowth &growth)
{
	// Measured at the level it would reach, not the present one. A part at level 3 that would come
	// to 5 shows +2, and both bars are scaled by what level 5 needs.
	const int needed = PartExperienceNeeded(part.Grade, growth.Level), levels = growth.Level - part.Level;
	SetText(group, "Text_Level", LevelText(part.Level));
	SetText(group, "Text_UpLevel", levels > 0 ? Plus(levels) : "");
	SetText(group, "Text_GetExp", growth.Gained > 0 ? Plus(growth.Gained) : "");
	SetText(group, "Text_Value", OutOf(growth.Experience, needed));
	// Once a level would be gained, the present experience belongs to a level left behind, so this
	// bar is emptied and only the other one is filled.
	SetFill(group, "Image_FG", levels > 0 ? 0 : part.Experience, needed);
	// Filled up to the whole resulting experience and not just the gain; the bar above covers the
	// part that was there before.
	SetFill(group, "Image_GetExp", growth.Gained > 0 ? growth.Experience : 0, needed);
}

} // namespace

void PartPopup::Part_PartClick(Ref<PossessionPart> possessionPart)
{
	PlaySound();
	Current_PartData = std::move(possessionPart);
	Lobby().OpenPopup("PartInfomation", Window()->GetParent());
	ResetTabs(Window(), RT_PartType_Select);
	Part_PartPopupRefresh();
	FirstVisit::Tutorial("Tutorial_115");
}

void PartPopup::Part_TypeClick(Obj Target)
{
	if(ChooseTab(RT_PartType_Select, Target))
		Part_PartPopupRefresh();
}

void PartPopup::Part_PartPopupRefresh() const
{
	const Obj window = Window();
	ShowPartTitle(window, ScaledPart(*Current_PartData));
	PartFrameSetting(window->Find("PartSlot"), *Current_PartData);
	DrawLockPair(window->Find("Lock"), Current_PartData->isLock);
	const bool isLevel = RT_PartType_Select->GetName() == "Level";
	Show(window, "Group_Overview", isLevel);
	Show(window, "Group_Improvement", !isLevel);
	if(isLevel)
		Part_OverviewRefresh();
	else
		Part_ImprovementRefresh();
}

void PartPopup::Part_OverviewRefresh() const
{
	const Obj group = Window()->Find("Group_Overview");
	const PossessionPart &part = *Current_PartData;
	ShowNextEffects(group, part, &PossessionPart::Level, kTopPartLevel);
	// With the part's own level and no gain given, the texts for gained levels and experience stay
	// blank and the second bar is empty.
	ShowExperience(group->Find("Group_Exp"), part, {.Level = part.Level, .Experience = part.Experience});
	ShowFaces(group, part.Level < kTopPartLevel);
}

void PartPopup::Part_ImprovementRefresh() const
{
	const Obj group = Window()->Find("Group_Improvement");
	const PossessionPart &part = *Current_PartData;
	const bool isTop = part.EnhanceLevel >= kTopEnhancement;
	ShowNextEffects(group, part, &PossessionPart::EnhanceLevel, kTopEnhancement);
	Show(group, "Image_Max", isTop);
	Show(group, "Group_Price", !isTop);
	// Leaves before a price is asked for, as there is no further step to pay for.
	if(isTop)
		return;

	const Obj offer = group->Find("Group_Price");
	const Price price = ImprovementPrice(part);
	for(size_t i = 0; i < price.size(); i++)
		ShowPrice(offer->Find("ResourceFrame_" + Numbered(int(i))), price[i]);
	// The name shown is that of the first entry, so the price must have at least one and its order
	// matters.
	if(const Ref<MaterialStatus> &plate = FindIndex(Tables().MaterialStatusList, price.front().Index))
		SetText(offer, "Text_ResourceName", MaterialName(*plate));
	SetText(offer, "Text_Current", Plus(part.EnhanceLevel));
	SetText(offer, "Text_Next", Plus(part.EnhanceLevel + 1));
	ShowFaces(offer, CanPay(price));
}

void PartPopup::Part_LockChange(bool isLock)
{
	PlaySound();
	Current_PartData->isLock = isLock;
	ReplaceWrite(kPartLockWrite, "TargetID", {{"TargetID", Current_PartData->InstanceId}, {"isLock", isLock}});
	Part_PartPopupRefresh();
}

void PartPopup::Part_LevelUpResourceSetting()
{
	PlaySound();
	Lobby().OpenPopup("PartLevelUpList", Picker()->GetParent());
	Part_LevelUpResourceRefresh();
}

void PartPopup::Part_LevelUpResourceRefresh()
{
	ItemLists &lists = *Screen<ItemLists>();
	lists.PartSort_UISet(Picker()->Find("Bar"));
	lists.PartSorting({.UnlockCheck = true, .NotEquip = true, .IgnoreInstanceIdList = {Current_PartData->InstanceId}});
	// A new sorting from the bar also comes through here and drops the choice. It is cleared
	// before the cells are drawn, because `draw` looks each id up in it.
	Part_LevelUpResourceList.clear();
	auto draw = [this](const Obj &cell, const PossessionPart &part) {
		PartFrameSetting(cell, part);
		Show(cell, "Image_isSelect", std::ranges::count(Part_LevelUpResourceList, part.InstanceId) > 0);
	};
	ShowRecords(Picker()->Find("ScrollView"), lists.SortPartList, draw,
	            [this](const auto &part) { Part_LevelUpResourceClick(part->InstanceId); });
	PartFrameSetting(Picker()->Find("Preview"), *Current_PartData);
	ShowChoice();
}

void PartPopup::Part_LevelUpResourceClick(const std::string &id)
{
	PlaySound();
	std::vector<std::string> &chosen = Part_LevelUpResourceList;
	// Gives the number of ids removed: 0 means that the part was not chosen yet, and otherwise
	// this click has taken it out again.
	if(std::erase(chosen, id) == 0) {
		// Growth is tested without the new part, so the one that reaches the top level is still
		// accepted and the next one is refused. Taking a part out is possible even at these
		// limits.
		if(chosen.size() >= kMostFedParts || GrowthOf(*Current_PartData, chosen).Level >= kTopPartLevel)
			return;
		chosen.push_back(id);
	}
	RedrawList(Picker()->Find("ScrollView"));
	ShowChoice();
}

void PartPopup::ShowChoice() const
{
	const Obj picker = Picker();
	const size_t count = Part_LevelUpResourceList.size();
	ShowExperience(picker->Find("Group_Exp"), *Current_PartData, GrowthOf(*Current_PartData, Part_LevelUpResourceList));
	// Also asked with a count of 0, so PartFeedingPrice has to give an entry even then. ShowPrice
	// draws it and tells whether it can be paid.
	const bool canPay = ShowPrice(picker->Find("Resource"), PartFeedingPrice(count).front());
	ShowPickCount(picker, int(count), kMostFedParts, count > 0 && canPay);
}

void PartPopup::Part_LevelUpConfirm()
{
	PlaySound();
	const PossessionPart &part = *Current_PartData;
	// `part` refers to the record itself, whose level may have risen after FeedPart, so the old
	// level is kept for the choice of notice below.
	const int levelBefore = part.Level;
	// On a refusal the picker stays open with its choice intact.
	if(!FeedPart(part.InstanceId, Part_LevelUpResourceList, WriteTime()))
		return;
	QueueWrite(kPartLevelUpWrite, {{"TargetID", part.InstanceId}, {"ResourceList", Part_LevelUpResourceList}});
	ReportSpending("Part_LevelUp", PartFeedingPrice(Part_LevelUpResourceList.size()));
	// Cleared only now, since the write and the report above still need the ids and their number.
	Part_LevelUpResourceList.clear();
	Toast(part.Level > levelBefore ? "UI_Menu_Port_02_Equipment_Level_Notice_00" : "UI_Menu_Port_02_Equipment_Level_Notice_01");
	ShowGrown();
	Lobby().BackButton();
}

void PartPopup::Part_ImprovementConfirm()
{
	// Taken before the improvement, which changes the part that the price is worked out from;
	// afterwards it would no longer be the price paid.
	const Price price = ImprovementPrice(*Current_PartData);
	if(!ImprovePart(Current_PartData->InstanceId, WriteTime()))
		return;
	QueueWrite(kPartImproveWrite, {{"TargetID", Current_PartData->InstanceId}, {"StartTime", WriteTime()}});
	ReportSpending("Part_Improvement", price);
	PlaySound("Button_Purchase");
	Toast("UI_Menu_Port_02_Equipment_Improvement_Notice");
	ShowGrown();
}

void PartPopup::ShowGrown() const
{
	// Redrawn first, so that the effect plays over the new numbers.
	Part_PartPopupRefresh();
	Window()->Find<GainEffect>("FX_UI_Gain")->Play();
	ItemChange::Tell(Changed::Parts);
}
