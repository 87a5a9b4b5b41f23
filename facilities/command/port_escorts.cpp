/*
 * Draws the port's escort page and carries out the orders given on it. Port_EscortRefresh draws
 * the chapter tabs and clicks the first one, which fills the route list kept by Manager_Port and
 * draws a card for each open route. The card buttons then pass only their place in that list, so
 * it must hold the chapter on view. Deploying and ceasing each take two steps joined by
 * CurrentEscortStatus: the first remembers the route, the second changes the records, queues the
 * write and redraws the chapter.
 */
#include "facilities/command/port_escorts.h"

#include "backend/game_client.h"
#include "backend/scenes/manager_ui_loading.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "facilities/command/manager_port.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "modes/sortie/battle_entry.h"
#include "rules/countdowns.h"
#include "rules/escort_orders.h"
#include "rules/fleet.h"
#include "rules/resources.h"
#include "rules/sortie.h"
#include "story/first_visit.h"

COMPONENT(PortEscorts)
HANDLERS(PortEscorts, Port_EscortChapterClick, Port_EscortQuestion, Port_EscortDeploy, Port_EscortCancelSetting,
         Port_EscortCancel, Port_EscortBattle)

namespace {

// kRewards counts the goods' slots beside the experience slot. Routes or goods beyond these counts
// are simply not drawn.
constexpr int kChapters = 5, kRoutes = 3, kRewards = 2;

// The window names must match those given to OpenPopup further down.
const BackRow s_Rules(32, "EscortRules", {.closes = "Popup_EscortRules"});
const BackRow s_Cease(33, "CeasePopup", {.closes = "Popup_EscortCease"});

// Returned by reference, so that ShowChapter can replace the whole list through it.
Records<EscortStatus> &Routes() { return Screen<Manager_Port>()->TargetEscortList; }
Obj Page() { return Screen<Manager_Port>()->RT_Port->Find("Group_Escort"); }
// A null result is read throughout as a route that isn't open to the player yet.
Ref<EscortData> EscortOn(const EscortStatus &route) { return FindEscort(route.Chapter, route.Stage); }

Records<EscortStatus> RoutesOf(int chapter)
{
	// This is a copy, so the erasing below leaves the table itself whole.
	Records<EscortStatus> routes = Tables().EscortStatusList;
	std::erase_if(routes, [chapter](const Ref<EscortStatus> &route) { return !route || route->Chapter != chapter; });
	return routes;
}

bool IsOpen(int chapter)
{
	// One route with an escort record opens the chapter, and a chapter without routes counts as
	// closed. RoutesOf has already dropped null entries, so each route can be dereferenced.
	return std::ranges::any_of(RoutesOf(chapter), [](const Ref<EscortStatus> &route) { return bool(EscortOn(*route)); });
}

// An escort stores beyond the port's room, but none sets out for stone or wood when that is full.
bool IsStoreFull(const EscortStatus &route)
{
	// One full store is enough: a route that pays both stone and wood is refused when only the
	// wood has reached its cap.
	return std::ranges::any_of(route.RewardIndex, [](const std::string &index) {
		return (index == kStone || index == kWood) && ResourceCount(index) >= StorageCap(index);
	});
}

// Slot "00" is the experience, the others are goods.
void ShowPay(const Obj &slots, int experience, const std::vector<std::string> &goods, const std::vector<int> &amounts)
{
	SetText(slots, "00/Image_Count/Text", Format(experience, "n0"));
	for(size_t i = 0; i < kRewards; i++) {
		const Obj slot = slots->Find(Numbered(int(i) + 1));
		// A place without goods, or with an index the table doesn't know, gives null and its slot
		// is hidden.
		const Ref<MaterialStatus> material = i < goods.size() ? FindIndex(Tables().MaterialStatusList, goods[i]) : nullptr;
		slot->SetActive(bool(material));
		if(!material)
			continue;
		SetPicture(slot, "Image_Icon", "ui_material", material->ImageResource);
		SetText(slot, "Image_Count/Text", Format(Nearest(amounts, int(i)), "n0"));
	}
}

void ShowTerms(const Obj &card, const EscortStatus &route)
{
	SetText(card, "Text_Name", LocalizationText(route.Name));
	SetText(card, "Image_Bottom/Text_Penalty", LocalizationText("UI_Menu_Port_04_Convoys_EnemyActivity", route.Risk));
	SetText(card, "Text_LevelRequire", LocalizationText("UI_Menu_Port_04_Convoys_LevelCondition", route.Level));
	SetText(card, "Text_BaseTime/Text_Value", LongClock(route.Time));
	ShowPay(card, route.Experience, route.RewardIndex, route.RewardValue);
}

// A card is in one of three states: at home it offers to deploy, under way it offers to cancel,
// and at full risk it offers only the battle.
void ShowState(const Obj &card, const EscortStatus &route, const EscortData &escort)
{
	const bool isOut = IsEscortRunning(&escort);
	// An escort at home shows the risk stored in its record. Only a running one has its progress
	// worked out, with its fleet's time bonus.
	EscortProgress progress{escort.Risk, 0};
	if(isOut)
		progress = ProgressOfEscort(escort, route, EscortBonusOf(escort.Fleet).time, World::Get().Clock.UtcNow());
	const bool isAttacked = isOut && progress.Risk == kFullRisk;
	SetText(card, "Image_Bottom/Text_Risk", std::to_string(progress.Risk) + "%");
	SetFill(card, "Image_Bottom/Image_FG", progress.Risk, kFullRisk);
	SetColor(card, "Image_Squadron", StaticFunction::White.WithAlpha(isOut ? 1 : 0.25f));
	// Fleets are counted from zero, so fleet 0 is shown as 1.
	SetText(card, "Image_Fleet/Text", std::to_string(escort.Fleet + 1));
	// At full risk the clock reads zero in red, whatever seconds the progress still gives.
	SetText(card, "Text_Time", LongClock(isAttacked ? 0 : progress.SecondsLeft) + " /",
	        isAttacked ? StaticFunction::Red : StaticFunction::White);
	Show(card, "Text_Time", isOut);
	Show(card, "Image_Fleet", isOut);
	Show(card, "Image_Deploy", !isOut);
	Show(card, "Image_Cancel", isOut && !isAttacked);
	Show(card, "Image_Battle", isAttacked);
}

// A locked chapter is told by its pale plate: its name stays white.
void DrawChapterTab(const Obj &tab, bool isOpen)
{
	DrawTab(tab, TabLook::Unselected);
	if(!isOpen)
		SetColor(tab, "", StaticFunction::White.WithAlpha(0.25f));
}

void CloseCeasePopup()
{
	Lobby().StartRoutine(Lobby().UIObjEndPresentation(Lobby().Find("Popup_EscortCease")));
	DropWindow();
}

} // namespace

void PortEscorts::Port_EscortRefresh()
{
	FirstVisit::Tutorial("Tutorial_104");
	for(int i = 0; i < kChapters; i++) {
		const Obj button = Page()->Find("Group_Type/" + Numbered(i));
		const Records<EscortStatus> routes = RoutesOf(i + 1);
		// The tab's text is the first route's name without its last part: "A_B_01" gives the key
		// "A_B". A name without an underscore is used whole.
		SetText(button, "Text", routes.empty() ? "" : LocalizationText(routes[0]->Name.substr(0, routes[0]->Name.rfind('_'))));
		DrawChapterTab(button, IsOpen(i + 1));
	}
	// All tabs have just been drawn unselected, so the old choice is forgotten before the click,
	// which would otherwise draw it again.
	RT_Port_EscortChapterSelect = nullptr;
	Port_EscortChapterClick(Page()->Find("Group_Type/00"));
}

void PortEscorts::Port_EscortChapterClick(Obj Target)
{
	// Tabs count from 0 and chapters from 1. Tab 2 stands for chapter 3, and its toast names 2,
	// the chapter before it.
	if(!IsOpen(NumberOf(Target) + 1))
		return Toast("UI_Menu_Unlock_FrontLineCleared", Format(NumberOf(Target)));
	PlaySound();
	if(RT_Port_EscortChapterSelect)
		DrawTab(RT_Port_EscortChapterSelect, TabLook::Unselected);
	DrawTab(RT_Port_EscortChapterSelect = Target, TabLook::Selected);
	ShowChapter();
}

void PortEscorts::ShowChapter()
{
	// The list is replaced before anything is drawn, because the picture and the cards read it. An
	// open chapter has at least one route, so the first entry exists.
	Routes() = RoutesOf(NumberOf(RT_Port_EscortChapterSelect) + 1);
	SetPicture(Page(), "Group_Map", "ui_stage", Routes()[0]->BackGroundResource);
	for(size_t i = 0; i < kRoutes; i++) {
		const Obj card = Page()->Find("Group_Map/" + Numbered(int(i)));
		const Ref<EscortData> escort = i < Routes().size() ? EscortOn(*Routes()[i]) : nullptr;
		card->SetActive(bool(escort));
		if(!escort)
			continue;
		ShowTerms(card, *Routes()[i]);
		ShowState(card, *Routes()[i], *escort);
	}
}

void PortEscorts::Port_EscortQuestion()
{
	PlaySound();
	const Obj popup = Find("Popup_EscortRules");
	const EscortBonus &bonus = Tables().BuildingStatus.PortStatus.EscortBonus;
	// The order of these pointers is the order of the chart's rows. Cell "12" is row 1, column 2,
	// and so takes the third value of the time bonus.
	const std::vector<float> *const rows[] = {&bonus.Reward, &bonus.Time, &bonus.Experience};
	for(int row = 0; row < 3; row++)
		for(int column = 0; column < 3; column++)
			SetText(popup, "Image_Popup/Text_Chart/" + std::to_string(row) + std::to_string(column) + "/Text",
			        Format(Nearest(*rows[row], column), "0.#") + "%");
	Lobby().OpenPopup("EscortRules", popup);
}

// --- Sending a fleet out

void PortEscorts::Port_EscortDeploy(int Stage)
{
	// Stage is the card's place in the list, not the route's own Stage, and at() throws when it
	// lies outside.
	const Ref<EscortStatus> route = Routes().at(size_t(Stage));
	if(IsEscortRunning(EscortOn(*route).get()))
		return;
	if(IsStoreFull(*route))
		return Toast("UI_Menu_Port_04_Convoys_Warning_01");
	PlaySound();
	// Set before the picker opens, because its callback brings no route and
	// Port_EscortDeployConfirm reads this field.
	CurrentEscortStatus = route;
	Screen<BattleEntry>()->PickEscortFleet(route, {this, [this] { Port_EscortDeployConfirm(); }});
}

void PortEscorts::Port_EscortDeployConfirm()
{
	const EscortStatus &route = *CurrentEscortStatus;
	const int fleet = Screen<BattleEntry>()->ChosenFleet();
	// One moment serves the record, the queued write and the spending report, so that they agree.
	const DateTime now = WriteTime();
	// When the start is refused, nothing is queued or reported and the fleet picker stays open.
	if(!StartEscort(route.Chapter, route.Stage, fleet, now))
		return;
	QueueWrite(kEscortStartWrite, {{"Chapter", route.Chapter}, {"Stage", route.Stage}, {"Fleet", fleet}, {"StartTime", now}});
	ReportSpending("Port_EscortStart", {{kSupplies, StaticFunction::FleetTotalMaterial(fleet, now)}});
	Toast("UI_Menu_Port_04_Convoys_SelectSquadron_Deploy_Notice", Format(fleet + 1));
	ShowChapter();
	Lobby().BackButton();
}

// --- Calling it home

void PortEscorts::Port_EscortCancelSetting(int Stage)
{
	CurrentEscortStatus = Routes().at(size_t(Stage));
	const Ref<EscortData> escort = EscortOn(*CurrentEscortStatus);
	if(!IsEscortRunning(escort.get()))
		return;
	// These amounts are a preview for the moment the popup opens. Port_EscortCancel works them out
	// again, so what is paid can differ.
	const EscortPay pay = CalculateEscortRewrad(*escort, WriteTime());
	std::vector<int> amounts;
	// Collected in the order of RewardIndex, because ShowPay pairs goods and amounts by place.
	for(const std::string &index : CurrentEscortStatus->RewardIndex)
		amounts.push_back(pay.Rewards.Get(index));
	const Obj popup = Find("Popup_EscortCease");
	ShowPay(popup->Find("Image_Popup/Group_Resource"), pay.Exp, CurrentEscortStatus->RewardIndex, amounts);
	Lobby().OpenPopup("CeasePopup", popup);
}

void PortEscorts::Port_EscortCancel()
{
	// Confirming counts only while the question's window is open, so a tap after it has closed
	// ceases nothing.
	if(!IsWindowOpen("CeasePopup"))
		return;
	PlaySound();
	CloseCeasePopup();
	const Ref<EscortData> escort = EscortOn(*CurrentEscortStatus);
	if(!IsEscortRunning(escort.get()))
		return ShowChapter(); // her start was refused beneath the question
	const DateTime now = WriteTime();
	const EscortPay pay = CalculateEscortRewrad(*escort, now);
	if(pay.Risk == kFullRisk)
		return ShowChapter(); // the raiders came while the popup stood open

	// Read before CeaseEscort pays out the experience, since afterwards it could already be the
	// new level.
	const int level = Player().PlayerData.Level;
	CeaseEscort(*escort, pay, now);
	QueueWrite(kEscortCeaseWrite,
	           {{"Chapter", escort->Chapter}, {"Stage", escort->Stage}, {"Count", pay.Count}, {"EndTime", now}});
	for(const auto &[index, amount] : pay.Rewards)
		if(amount > 0)
			Client().Firebase_GetResource("Port_Escort", index, amount);
	Toast("UI_Menu_Port_04_Convoys_Cease_Notice");
	ShowChapter();
	Client().ShowAccountExperience(level);
}

void PortEscorts::Port_EscortBattle(int Stage)
{
	// The card's place is turned back into the escort's own chapter, stage and fleet. A route with
	// no running escort is ignored.
	if(const Ref<EscortData> escort = EscortOn(*Routes().at(size_t(Stage))); IsEscortRunning(escort.get()))
		Manager_UI_Loading::Instance()->SetLevelStart_Escort(0, escort->Chapter, escort->Stage, escort->Fleet);
}
