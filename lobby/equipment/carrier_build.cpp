/*
 * Drives the popup in which a carrier is paid for, built and launched. CarrierBuild_DetailRefresh
 * remembers a row of the tables, and ShowState draws the start page or the building page,
 * depending on whether that row is the carrier on the slip. The window clock then calls ShowTime,
 * which counts down and turns to the launch page when no time is left. Each action first asks a
 * rule function, which may refuse; only after it agrees is the write sent and the popup redrawn. A
 * launch ends differently: the popup stays as it is until Launched closes it.
 */
#include "lobby/equipment/carrier_build.h"

#include "backend/send_at_once.h"
#include "core/kit/count_picker.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_change.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "rules/carrier_build.h"
#include "specs/ship_spec.h"

COMPONENT(CarrierBuild)
HANDLERS(CarrierBuild, CarrierBuild_BuildStart, CarrierBuild_CategoryClick, CarrierBuild_ResourceRefresh,
         CarrierBuild_ResourceConfirm, CarrierBuild_ProgressRewardClick, CarrierBuild_BuildConfirm)

namespace {

// ShowLaunch moves the card to the second place, so ShowState has to put it back to the first on
// every redraw.
constexpr Vec3 kCardPlace{312, -136, 0}, kLaunchCardPlace{496, -136, 0};

// Battles shorten the wait by themselves; the popup only tells of them.
constexpr std::pair<const char *, const char *> kBattles[] = {{"Bermuda", "UI_Menu_Shipyard_04_PopUp_Battle_Bermuda"},
                                                              {"Frontline", "UI_Menu_Shipyard_04_PopUp_Battle_Frontline"},
                                                              {"Daily", "UI_Menu_Shipyard_04_PopUp_Battle_DailyExercise"}};

const BackRow s_Back(30, "CarrierBuild", {.closes = "Popup_CarrierBuild"});
const WindowClock s_Clock("CarrierBuild", [] { Screen<CarrierBuild>()->ShowTime(); });

const DockyardStatus &Table() { return Tables().BuildingStatus.DockyardStatus; }

std::string SecondsText(double seconds) { return LocalizationText("UI_Menu_Shipyard_04_Sec", Format(seconds, "n0")); }

} // namespace

// The first test matters when no row has been chosen: with an empty slip as well, two null
// references would compare equal.
bool CarrierBuild::IsOnSlip() const { return CurrentCarrierBuildStatus && CurrentCarrierBuildStatus == CarrierOnSlip(); }

Handle<CountPicker> CarrierBuild::Units() const { return Window()->Find<CountPicker>("Group_Building/Group_CountUI/Count"); }

// The chosen cell carries its place as its name, so a cell "02" stands for entry 2 of
// CarrierResourceIndex. ShowCategories must therefore fill the cells in the order of the table.
std::string CarrierBuild::ChosenCategory() const
{
	return RT_CarrierBuildCategory_Select ? Nearest(Table().CarrierResourceIndex, NumberOf(RT_CarrierBuildCategory_Select)) : "";
}

// An Index without a row leaves the popup and the previous choice untouched. The row must be
// stored before ShowState, which works on CurrentCarrierBuildStatus.
void CarrierBuild::CarrierBuild_DetailRefresh(std::string Index)
{
	const Ref<CarrierBuildStatus> &carrier = FindIndex(Tables().CarrierBuildStatusList, Index);
	if(!carrier)
		return;
	CurrentCarrierBuildStatus = carrier;
	const Obj window = Window();
	Lobby().OpenPopup("CarrierBuild", window->GetParent());
	SetText(window, "Image_TopBG/Text_Name", ShipNameOf(Index));
	CarrierFrameSetting(window->Find("Group_Infomation/CarrierSlot"), Index);
	for(int slot = 0; slot < kCarrierRewards; slot++) {
		const Obj cell = window->Find("Group_Infomation/Text_Progress/" + Numbered(slot));
		ShowMaterialIcon(cell, "Image_Icon", Nearest(carrier->RewardIndex, slot));
		SetText(cell, "Text", Format(Nearest(carrier->RewardCount, slot), "n0"));
	}
	// The popup is reused for each carrier, so a category chosen on an earlier visit has to be
	// cleared before ShowCategory reads it.
	Choose(RT_CarrierBuildCategory_Select, {});
	ShowState();
}

// Redraws the page from the records, undoing what ShowLaunch has hidden. It runs after opening,
// after a start and after a speed-up, and keeps the chosen category.
void CarrierBuild::ShowState()
{
	const Obj window = Window();
	window->Find("Group_Infomation/CarrierSlot")->SetLocalPosition(kCardPlace);
	Show(window, "Group_Infomation/Text_RemainTime");
	Show(window, "Group_BuildStart", !IsOnSlip());
	Show(window, "Group_Building", IsOnSlip());
	Show(window, "Group_Launch", false);
	if(!IsOnSlip())
		return ShowStart();
	SetText(window, "Group_Infomation/Text_RemainTime/Text_CompleteTime",
	        LocalizationText("UI_Menu_Shipyard_04_PopUp_CompleteDate") +
	                Player().BuildingData.DockyardData.CarrierBuildEndTime.Format("yyyy-MM-dd HH:mm"));
	ShowCategories();
	ShowCategory();
	// The seconds left are never below 0, so -1 differs from them and forces ShowTime to draw,
	// even if the same number was shown last.
	m_ShownSeconds = -1;
	ShowTime();
}

// The wait and the date tell what a start at this moment would give. They are not refreshed while
// the page stays open, since ShowTime returns early for a carrier that is not on the slip.
void CarrierBuild::ShowStart() const
{
	const CarrierBuildStatus &carrier = *CurrentCarrierBuildStatus;
	const Obj time = Window()->Find("Group_Infomation/Text_RemainTime"), start = Window()->Find("Group_BuildStart");
	ShowProgress(WriteTime());
	SetText(time, "Text_Value", SecondsText(carrier.BuildTime));
	SetText(time, "Text_CompleteTime",
	        LocalizationText("UI_Menu_Shipyard_04_PopUp_CompleteDate") +
	                WriteTime().AddSeconds(carrier.BuildTime).Format("yyyy-MM-dd"));
	// Ownership only picks the explanation once building is ruled out; a carrier not owned names
	// the ship and the level she must reach.
	const bool mayBuild = MayBuildCarrier(carrier), isOwned = FindIndex(Player().CarrierList, carrier.Index) != nullptr;
	SetText(start, "Text_Description",
	        mayBuild  ? LocalizationText("UI_Menu_Shipyard_04_PopUp_Guide")
	        : isOwned ? LocalizationText("UI_Menu_Shipyard_04_PopUp_Owned")
	                  : LocalizationText("UI_Menu_Shipyard_04_PopUp_Condition", ShipNameOf(carrier.ConditionIndex),
	                                     carrier.ConditionLevel));
	// ShowPrice stands first because it also draws the price; behind a false mayBuild it would be
	// skipped. The price needs at least one entry for front().
	ShowFaces(start, ShowPrice(start->Find("ResourceFrame"), CarrierPrice(carrier).front()) && mayBuild);
}

// A carrier that is not on the slip shows 0% and every reward as still ahead, even while another
// is being built. On the slip, 37.5 percent reads "37.5%" and fills 0.375 of the bar.
void CarrierBuild::ShowProgress(DateTime now) const
{
	const Obj bar = Window()->Find("Group_Infomation/Text_Progress");
	const float percent = IsOnSlip() ? CarrierPercent(now) : 0;
	SetText(Window(), "Image_TopBG/Text_Percent", Format(percent, "0.##") + "%");
	SetFill(bar, "Image_FG", percent * 0.01f);
	for(int slot = 0; slot < kCarrierRewards; slot++) {
		const CarrierReward state = IsOnSlip() ? CarrierRewardState(slot, now) : CarrierReward::Ahead;
		Show(bar->Find(Numbered(slot)), "Image_Cover", state == CarrierReward::Taken);
		Show(bar->Find(Numbered(slot)), "Image_isSelect", state == CarrierReward::Reached);
	}
}

// By the whole seconds that writes carry, so that what is offered can be taken.
void CarrierBuild::ShowTime()
{
	if(!IsOnSlip())
		return;
	// One reading of the time serves the whole method, so the bar, the seconds and the limit of
	// the picker agree.
	const DateTime now = WriteTime();
	// Rounding up keeps the launch page away until nothing is left: 0.2 seconds still count as 1,
	// and a time already past counts as 0.
	const int left = int(std::ceil(std::max(CarrierSecondsLeft(now), 0.0)));
	// Stores the new number and compares the old one, so frames within the same second stop here.
	if(std::exchange(m_ShownSeconds, left) == left)
		return;
	ShowProgress(now);
	SetText(Window(), "Group_Infomation/Text_RemainTime/Text_Value", SecondsText(left));
	// The most units that fit shrink as the wait does, so a count picked earlier has to come down
	// with them.
	if(left == 0)
		ShowLaunch();
	else if(CarrierSecondsPerUnit(ChosenCategory()) > 0)
		Units()->LowerTo(MostCarrierMaterial(ChosenCategory(), now));
}

void CarrierBuild::ShowLaunch() const
{
	const Obj window = Window();
	window->Find("Group_Infomation/CarrierSlot")->SetLocalPosition(kLaunchCardPlace);
	Show(window, "Group_Infomation/Text_RemainTime", false);
	Show(window, "Group_Building", false);
	Show(window, "Group_Launch");
	SetText(window, "Group_Launch/Text_Description",
	        LocalizationText("UI_Menu_Shipyard_04_PopUp_Complete", ShipNameOf(CurrentCarrierBuildStatus->Index)));
}

// Any carrier on the slip blocks a start, and the player is told so. Other refusals come from
// StartCarrier and stay silent, as the page already explains them.
void CarrierBuild::CarrierBuild_BuildStart()
{
	const CarrierBuildStatus &carrier = *CurrentCarrierBuildStatus;
	if(CarrierOnSlip())
		return Toast("UI_Menu_Shipyard_04_PopUp_Warning");
	if(!StartCarrier(carrier.Index, WriteTime()))
		return;
	QueueWrite(kCarrierStartWrite, {{"TargetIndex", carrier.Index}, {"StartTime", WriteTime()}});
	ReportSpending("Dockyard_CarrierBuild", CarrierPrice(carrier));
	PlaySound("Button_Purchase");
	ItemChange::Tell(Changed::CarrierBuild);
	ShowState();
}

// --- What shortens the wait

void CarrierBuild::ShowCategories() const
{
	const Obj group = Window()->Find("Group_Building");
	const std::vector<std::string> &categories = Table().CarrierResourceIndex;
	ShowMarks(group, "", int(categories.size()));
	// The place i joins the cell, its category and its seconds; a count of 60 is written as
	// "-60s".
	for(int i = 0; i < int(categories.size()); i++) {
		const Obj cell = group->Find(Numbered(i));
		SetPicture(cell, "Image_Icon", "ui_general", "UI_Icon_Battle"); // unless it is a material
		ShowMaterialIcon(cell, "Image_Icon", categories[size_t(i)]);
		SetText(cell, "Text", "-" + Format(Nearest(Table().CarrierResourceCount, i), "n0") + "s");
	}
}

void CarrierBuild::CarrierBuild_CategoryClick(Obj Target)
{
	if(!Choose(RT_CarrierBuildCategory_Select, Target))
		return;
	PlaySound();
	ShowCategory();
}

// A category listed in kBattles gets a description, one with seconds per unit gets the picker, and
// anything else leaves the request to choose.
void CarrierBuild::ShowCategory() const
{
	const Obj group = Window()->Find("Group_Building");
	const std::string category = ChosenCategory();
	// The category is a std::string, so this compares the text and not the pointers.
	const auto battle = std::ranges::find_if(kBattles, [&](const auto &entry) { return entry.first == category; });
	const bool isBattle = battle != std::end(kBattles), isMaterial = CarrierSecondsPerUnit(category) > 0;
	Show(group, "Text_NoSelect", !isBattle && !isMaterial);
	Show(group, "Group_DescriptionUI", isBattle);
	Show(group, "Group_CountUI", isMaterial);
	if(isMaterial)
		Units()->Start(MostCarrierMaterial(category, WriteTime()));
	if(!isBattle)
		return;
	const int seconds = Nearest(Table().CarrierResourceCount, NumberOf(RT_CarrierBuildCategory_Select));
	SetText(group, "Group_DescriptionUI/Text_Name", LocalizationText(battle->second));
	SetText(group, "Group_DescriptionUI/Text_Description",
	        LocalizationText(battle->second + std::string("_Description"), Format(seconds, "n0")));
}

void CarrierBuild::CarrierBuild_ResourceRefresh()
{
	const Obj group = Window()->Find("Group_Building/Group_CountUI");
	const std::string material = ChosenCategory();
	const int count = Units()->Count();
	// Both faces get the same text, since ShowFaces decides only afterwards which is seen. Three
	// units of 60 seconds each give -180.
	for(const char *label : {"Image_Active/Text", "Image_Inactive/Text"})
		SetText(group, label, SecondsText(-count * CarrierSecondsPerUnit(material)));
	// The price is drawn for a count of 0 too, but the button then stays inactive however much the
	// player owns.
	ShowFaces(group, ShowPrice(group->Find("ResourceFrame"), {material, count}) && count > 0);
}

void CarrierBuild::CarrierBuild_ResourceConfirm()
{
	const std::string material = ChosenCategory();
	const int count = Units()->Count();
	if(!IsOnSlip() || !SpeedUpCarrier(material, count, WriteTime()))
		return;
	QueueWrite(kCarrierSpeedUpWrite, {{"TargetIndex", material}, {"TargetCount", count}});
	ReportSpending("Dockyard_CarrierBuild", {{material, count}});
	PlaySound("Button_Purchase");
	RT_CarrierBuildCategory_Select->Find<GainEffect>("FX_UI_UseFood")->Play();
	// The category is still chosen, so the picker starts again with the limit of the shortened
	// wait. If no time is left, this leads straight to the launch page.
	ShowState();
}

// --- Rewards and the launch

void CarrierBuild::CarrierBuild_ProgressRewardClick(Obj Target)
{
	// The cell is named by its slot. IsOnSlip comes first so that a click on the page of another
	// carrier never takes a reward of the one being built.
	if(!IsOnSlip() || !TakeCarrierReward(NumberOf(Target), WriteTime()))
		return;
	QueueWrite(kCarrierRewardWrite, {{"TargetSlot", NumberOf(Target)}, {"StartTime", WriteTime()}});
	PlaySound("SFX_Acquired");
	Target->Find<GainEffect>("FX_UI_AcquireResource")->Play();
	// Drawn directly, because ShowTime would skip it until the next second.
	ShowProgress(WriteTime());
}

void CarrierBuild::CarrierBuild_BuildConfirm()
{
	if(!IsOnSlip() || !LaunchCarrier(WriteTime()))
		return;
	SendAtOnce(kCarrierLaunchWrite, {{"RefreshTarget", "CarrierBuild"}, {"StartTime", WriteTime()}});
}

// Only when this popup is the last window may DropWindow be called; otherwise it would drop
// whatever the player has opened since. The other screens are told in either case.
void CarrierBuild::Launched()
{
	if(Lobby().WindowSegments().back() == "CarrierBuild") {
		DropWindow();
		Window()->GetParent()->SetActive(false);
	}
	ItemChange::Tell(Changed::CarrierBuild);
}
