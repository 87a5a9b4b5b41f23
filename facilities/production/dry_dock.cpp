// The dockyard's dry docks: their rows, and the panel of the chosen one, which builds a ship or a part or overhauls a ship.

#include "backend/answer_views.h"
#include "backend/game_client.h"
#include "backend/manager_ad.h"
#include "backend/send_at_once.h"
#include "core/kit/elements.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "facilities/production/manager_dockyard.h"
#include "lobby/buildings/storage_purchase.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/ship_presentation.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/ship_picker.h"
#include "rules/common_writes.h"
#include "rules/countdowns.h"
#include "rules/dockyard.h"
#include "rules/items.h"
#include "specs/equipment_spec.h"
#include "story/first_visit.h"

namespace {

// Draws the dock rows and the panel of the chosen dock, and starts, finishes or cancels its job.
// RT_DryDock_SlotSelect holds the chosen row and RT_DryDock_TypeSelect the kind of job; the panel
// is found through the second, so a kind must be chosen before it is drawn. A refresh runs from
// the rows through ShowChosenDock and ChooseJobType to ShowJobPanel, which picks the build or the
// overhaul panel. Orders change the player's data before their write goes out. Answers come back
// through s_Answer, and the window clock notices a job that runs out.
constexpr int kDocks = 7, kAdHours = 8;
constexpr int kHighGrade = 4; // from which the analytics hear of a ship
// Must be the same name when the credit is owed and when it is settled, or the experience held
// back for a ship would not be released.
constexpr const char *kShipCredit = "BuiltShip";

Manager_Dockyard &Dockyard() { return *Screen<Manager_Dockyard>(); }

const BackRow s_List(26, "DryDockOverhaulList", {.closes = "Popup_DockyardOverhaulList"});
const BackRow s_Result(27, "DryDockResult", {.closes = "Dockyard/Popup_ProduceResult"});
const BackRow s_Cancel(29, "OverhaulCancel", {.closes = "Dockyard/Popup_OverhaulCancel"});
const WindowClock s_Clock("Lobby_Dockyard", [] {
	if(Screen<Manager_Dockyard>())
		Dockyard().WatchChosenJob();
});

const RefreshTarget s_Answer(40, "DryDock", [](const std::string &name) {
	if(!Screen<Manager_Dockyard>())
		return;
	// StartBuild puts these names together from the type: "Ship" gives "DryDockShipStart". Answers
	// to a finish or an ad carry other names and just redraw.
	if(name == "DryDockShipStart")
		Toast("UI_Menu_Shipyard_03_Warship_Notice");
	else if(name == "DryDockPartStart")
		Toast("UI_Menu_Shipyard_03_Equipment_Notice");
	Dockyard().Dockyard_DryDockRefresh();
});

// Shares its window with the ad for the day's envelopes, so it claims the dockyard whenever the
// daily page is not showing.
const AdSlot s_Ad(
        "Overhaul", kAdHours, "OverhaulAdsView",
        [](const std::string &window) { return window == "Lobby_Dockyard" && !Dockyard().Shows("Daily"); },
        [](double hours) {
	        // The dock is read when the ad is over, not when it began, and by then the screen or
	        // the choice may be gone.
	        if(Screen<Manager_Dockyard>() && Dockyard().RT_DryDock_SlotSelect)
		        SendAtOnce(kOverhaulAdWrite, {{"Value", Format(hours)},
		                                      {"Slot", NumberOf(Dockyard().RT_DryDock_SlotSelect)},
		                                      {"AdsTime", WriteTime()},
		                                      {"RefreshTarget", "DryDock"}});
        });

// The job's button and panel; empty for a job that the game doesn't know.
std::string PanelOf(const DockyardSlotData &job)
{
	return job.Type == "Ship" ? "WarShip" : job.Type == "Part" ? "Equipment" : job.Type == "Overhaul" ? "Overhaul" : "";
}

// Until the back end has said what is built there, a dock takes no order.
bool IsBeingStarted(int slot) { return Client().IsAwaitingAnswer(kProduceStartWrite, {{"Slot", slot}}); }

int LevelThatOpens(int slot)
{
	const std::vector<int> &docks = Tables().BuildingStatus.DockyardStatus.Slot; // how many, by level
	// Finds the first level with more docks than the slot's number. With counts 1, 1, 2, 3, slot 1
	// needs a count above 1, which is first met at position 2. If no level opens the slot, the
	// result is the length of the list.
	return int(std::ranges::find_if(docks, [slot](int count) { return count > slot; }) - docks.begin());
}

void ShowRow(const Obj &row, int slot)
{
	const DockyardSlotData *job = DockJob(slot);
	// Just an overhaul's index names a ship that the player owns. If she can't be found, the row
	// falls back to the plain picture of a job.
	const Ref<PossessionShip> ship = job && job->Type == "Overhaul" ? FindShip(job->Index) : nullptr;
	SetText(row, "Text_Number", Format(slot + 1));
	Show(row, "Group_Empty", IsDockFree(slot));
	// A dock is locked when it has no job and yet isn't free, so Empty, Lock and a job exclude
	// each other.
	Show(row, "Group_Lock", !job && !IsDockFree(slot));
	Show(row, "Group_Dry", job && !ship);
	Show(row, "ShipSlot", bool(ship));
	if(ship)
		ShipFrameSetting(row->Find("ShipSlot"), *ship, true);
	else if(job)
		SetPicture(row, "Group_Dry/Image_Icon", "ui_general",
		           job->Type == "Part" ? "UI_Icon_Equipment_State_SecondaryGun" : "UI_Icon_Shipyard_Shiptype_CL");
	SetText(row, "Group_Lock/Text_Level", LevelText(LevelThatOpens(slot)) + " " + LocalizationText("UI_Menu_Shipyard"));
}

} // namespace

// Callers pass the -1 on to DockJob, where it stands for no dock and hence no job.
int Manager_Dockyard::ChosenDock() const { return RT_DryDock_SlotSelect ? NumberOf(RT_DryDock_SlotSelect) : -1; }

Obj Manager_Dockyard::JobPanel() const { return TabGroup(RT_Dockyard->Find("Group_DryDock"), RT_DryDock_TypeSelect); }

void Manager_Dockyard::ShowCaption() const
{
	const Records<DockyardSlotData> &docks = Player().BuildingData.DockyardData.SlotDataList;
	// A dock can be a null entry or one without a type, and both count as idle. Four docks with
	// one of each give 2 busy of 4.
	const auto busy = std::ranges::count_if(docks, [](const auto &dock) { return dock && !dock->Type.empty(); });
	SetText(RT_Dockyard, "Group_Type/DryDock/Text", LocalizationText("UI_Menu_Shipyard_DryDock", busy, docks.size()));
}

void Manager_Dockyard::Dockyard_DryDockSetting()
{
	// The old choice is dropped first, so that the refresh draws just the rows and the click below
	// counts as a new choice of dock 00 and draws the panel.
	Choose(RT_DryDock_SlotSelect, {});
	DropTab(RT_Dockyard->Find("Group_DryDock"), RT_DryDock_TypeSelect);
	Dockyard_DryDockRefresh();
	Dockyard_DryDockSlotClick(RT_Dockyard->Find("Group_DryDock/Scroll View/Content/00"));
}

void Manager_Dockyard::Dockyard_DryDockRefresh()
{
	for(int slot = 0; slot < kDocks; slot++)
		ShowRow(RT_Dockyard->Find("Group_DryDock/Scroll View/Content/" + Numbered(slot)), slot);
	ShowCaption();
	// Answers also arrive while another page shows or before a dock is chosen; then the rows and
	// the caption suffice.
	if(RT_DryDock_SlotSelect && Shows("DryDock"))
		ShowChosenDock();
}

void Manager_Dockyard::Dockyard_DryDockSlotClick(Obj Target)
{
	const int slot = NumberOf(Target);
	// Has to be read before Choose moves the selection, since it asks about the dock that is being
	// left.
	const bool wasBusy = DockJob(ChosenDock());
	// A locked dock, neither free nor busy, stops here before Choose can select it.
	if((!IsDockFree(slot) && !DockJob(slot)) || !Choose(RT_DryDock_SlotSelect, Target))
		return;
	PlaySound();
	// Going from a dock that builds a part to a free one thus opens the ship panel, while going
	// between free docks keeps the kind.
	if(wasBusy) // its job was not the player's choice
		DropTab(RT_Dockyard->Find("Group_DryDock"), RT_DryDock_TypeSelect);
	ShowChosenDock();
}

// A busy dock shows its own kind of job and locks the others; a free one keeps the kind that was chosen last.
void Manager_Dockyard::ShowChosenDock()
{
	const Obj group = RT_Dockyard->Find("Group_DryDock");
	const DockyardSlotData *job = DockJob(ChosenDock());
	// The name is copied before DropTab clears the selection; after that the kind chosen last
	// would be lost and the panel would fall back to ships.
	const std::string panel = job ? PanelOf(*job) : RT_DryDock_TypeSelect ? RT_DryDock_TypeSelect->GetName() : "WarShip";
	DropTab(group, RT_DryDock_TypeSelect);
	for(const Obj &button : group->Find("Group_Type")->Children())
		DrawTab(button, job ? TabLook::Locked : TabLook::Unselected);
	// For an unknown kind of job no tab is chosen, which is why WatchChosenJob tests the selection
	// before it asks for the panel.
	if(!panel.empty())
		ChooseJobType(group->Find("Group_Type/" + panel));
}

void Manager_Dockyard::Dockyard_DryDockTypeClick(Obj Target)
{
	if(DockJob(ChosenDock())) // its panel is shown, the others are locked
		return;
	PlaySound();
	// Choosing the same tab again would clear the ship that was picked for an overhaul.
	if(Target != RT_DryDock_TypeSelect)
		ChooseJobType(Target);
}

void Manager_Dockyard::ChooseJobType(const Obj &button)
{
	// Comes before ShowJobPanel, which finds its panel through this selection.
	SelectTab(RT_Dockyard->Find("Group_DryDock"), RT_DryDock_TypeSelect, button);
	// A redraw of the chosen dock passes here too, so a picked ship doesn't outlive a refresh.
	// Whatever still needs her id must use it first.
	CurrentOverhaulShip.clear();
	ShowJobPanel();
}

// A job that runs out beneath the player's eyes gets its button for taking out.
void Manager_Dockyard::WatchChosenJob()
{
	const DockyardSlotData *job = RT_DryDock_TypeSelect && Shows("DryDock") ? DockJob(ChosenDock()) : nullptr;
	// The clock calls this again and again. Once ShowJobPanel has turned the button on, the last
	// test fails, so the panel is drawn once and not at each call.
	if(job && job->EndTime <= WriteTime() && !JobPanel()->Find("Image_Complete")->IsActiveSelf())
		ShowJobPanel();
}

// The finish-now faces of a running job are the clock's to show.
void Manager_Dockyard::ShowJobPanel() const
{
	const Obj panel = JobPanel();
	const DockyardSlotData *job = DockJob(ChosenDock());
	// A job whose end equals the present second counts as finished, in step with the test in
	// WatchChosenJob. One that ends at 12:00:00 is complete at 12:00:00 sharp.
	const bool isRunning = job && job->EndTime > WriteTime();
	// Hidden without regard to the state, so no face of the former dock is left over. For a free
	// dock the panel's own method brings the right one back.
	for(const char *face : {"Image_Active", "Image_Inactive", "Image_ImmediatelyActive", "Image_ImmediatelyInactive"})
		Show(panel, face, false);
	Show(panel, "Image_Complete", job && !isRunning);
	if(RT_DryDock_TypeSelect->GetName() == "Overhaul")
		ShowOverhaulPanel(job, isRunning);
	else
		ShowBuildPanel(job, isRunning);
}

// --- Building

// The third price is the gold for a start, or the diamonds that finish a running job.
void Manager_Dockyard::ShowBuildPanel(bool isBusy, bool isRunning) const
{
	const Obj panel = JobPanel();
	Show(panel, "Resource_00", !isBusy);
	Show(panel, "Resource_01", !isBusy);
	Show(panel, "Resource_02", !isBusy || isRunning);
	// What follows is the price and time of a new order, which a busy dock can't take.
	if(isBusy)
		return;
	const std::string_view type = RT_DryDock_TypeSelect->GetName() == "WarShip" ? "Ship" : "Part";
	// A copy that belongs to this panel, so changing the gold below affects the display and not
	// what StartBuild charges.
	Price price = BuildPrice(type);
	if(type == "Part" && !CanPay({price[0], price[1]})) // the perk's rebate shows once stone and wood suffice
		price[2].Count = BuildRow(type).Gold;
	for(const char *time : {"Image_Active/Image_Time/Text", "Image_Inactive/Image_Time/Text"})
		SetText(panel, time, DayClock(BuildSeconds(type, WriteTime())));
	// ShowPrices stands first because it draws the prices as well as testing them; they must
	// appear even while the dock waits for an answer.
	ShowFaces(panel, ShowPrices(panel, price) && !IsBeingStarted(ChosenDock()));
}

void Manager_Dockyard::StartBuild(const std::string &type)
{
	const int slot = ChosenDock();
	const DateTime now = WriteTime();
	// The panel may be older than the state, so everything is tested again. The middle test stops
	// a second tap while the first order is on its way.
	if(!IsDockFree(slot) || IsBeingStarted(slot) || !CanPay(BuildPrice(type)))
		return;
	// CanPay has passed by now, so a refusal is told as a lack of room.
	if(!PayBuild(slot, type, now))
		return ToastNoRoom(type);
	// For a ship nothing is entered here; IsBeingStarted keeps her dock from another order until
	// the answer.
	if(type == "Part") // its clock runs at once; which part it is comes with the answer
		SetDockJob(slot, {type, "", 0, now.AddSeconds(BuildRow(type).Time), now});
	SendAtOnce(kProduceStartWrite,
	           {{"Slot", slot}, {"Type", type}, {"StartTime", now}, {"RefreshTarget", "DryDock" + type + "Start"}});
	ReportSpending(("Dockyard_" + type).c_str(), BuildPrice(type));
	Dockyard_DryDockRefresh();
}

bool Manager_Dockyard::FinishJob(const std::string &type, const Obj &pressed, const char *content)
{
	const int slot = ChosenDock();
	const DateTime now = WriteTime();
	const bool isAtOnce = pressed->GetName() == "Image_ImmediatelyActive";
	// Taken before FinishDockJob, because the rest of the job's time, and with it the price, can't
	// be read afterwards.
	const int price = DockJob(slot) ? DockQuickPrice(*DockJob(slot), now) : 0;
	// The plain button can't end a job that still costs diamonds. FinishDockJob stands last
	// because it changes the data, so the other tests must have passed before it runs.
	if(IsBeingStarted(slot) || (price > 0 && !isAtOnce) || !FinishDockJob(slot, type, now))
		return false;
	const char *how = isAtOnce ? "Immediately" : "End";
	// An overhaul returns a ship that is already known and can wait in the queue. A ship or part
	// is sent at once, with a refresh when the answer comes.
	if(type == "Overhaul")
		QueueWrite(kOverhaulEndWrite, {{"Slot", slot}, {"CompleteType", how}, {"EndTime", now}});
	else {
		SendAtOnce(
		        kProduceEndWrite,
		        {{"Slot", slot}, {"Type", type}, {"CompleteType", how}, {"EndTime", now}, {"RefreshTarget", "DryDockComplete"}});
		Client().isImmediatePresentation = false;
	}
	// A job that had run out by itself costs nothing and is not reported as spending.
	if(price > 0)
		ReportSpending(content, {{kDiamonds, price}});
	Dockyard_DryDockRefresh();
	return true;
}

// The callers fill the card in the popup beforehand; this shows the half that fits and grants the
// experience for that kind.
void Manager_Dockyard::ShowResult(bool isShip) const
{
	const Obj popup = RT_Dockyard->Find("Popup_ProduceResult");
	Show(popup, "Image_Popup/Ship", isShip);
	Show(popup, "Image_Popup/Part", !isShip);
	Lobby().OpenPopup("DryDockResult", popup);
	Client().AccountLevelUp(isShip ? kBuiltShipExperience : kBuiltPartExperience);
}

void Manager_Dockyard::DOckyard_DryDockWarShipCompleteConfirm(Obj Target)
{
	// A copy, since FinishJob ends the job in the dock while its index and grade are needed
	// afterwards.
	const DockyardSlotData job = DockJob(ChosenDock()) ? *DockJob(ChosenDock()) : DockyardSlotData();
	if(!FinishJob("Ship", Target, "Dockyard_ShipConfirm"))
		return;
	// A ship of grade 3 goes unreported, one of grade 4 is counted.
	if(job.Grade >= kHighGrade)
		Client().Firebase_GetShip("Normal", job.Grade);
	ShipFrameSetting(RT_Dockyard->Find("Popup_ProduceResult/Image_Popup/Ship"), job.Index);
	Client().OweCredit(kShipCredit); // her experience comes after her entrance
	// Handed to the presentation, so the result opens after her entrance instead of on top of it.
	// The credit is settled last, when the popup is up.
	auto afterwards = [this] {
		ShowResult(true);
		Client().SettleCredit(kShipCredit);
	};
	Screen<ShipPresentation>()->ShipPresentationStart(job.Index, {this, afterwards});
}

void Manager_Dockyard::DOckyard_DryDockEquipmentCompleteConfirm(Obj Target)
{
	const DockyardSlotData job = DockJob(ChosenDock()) ? *DockJob(ChosenDock()) : DockyardSlotData();
	const Ref<O_PartStatus> part = FindIndex(Tables().PartStatusList, job.Index);
	// The part is looked up before the job is finished. If its index isn't known, as before the
	// answer to the start, the job stays in the dock and nothing is lost.
	if(!part || !FinishJob("Part", Target, "Dockyard_PartConfirm"))
		return;
	PlaySound("SFX_Acquired");
	PartFrameSetting(RT_Dockyard->Find("Popup_ProduceResult/Image_Popup/Part"), *part, job.Grade);
	ShowResult(false);
}

// --- Overhauls

void Manager_Dockyard::ShowOverhaulPanel(bool isBusy, bool isRunning) const
{
	const Obj panel = JobPanel();
	// These make sense while time is left to shorten or a job to cancel; a finished overhaul keeps
	// just its picture and the button for taking her out.
	for(const char *part : {"Group_Ads", "Resource", "Image_Cancel"})
		Show(panel, part, isRunning);
	Show(panel, "Image_Picture", isBusy);
	// A free dock shows the ship picked for the next overhaul, or the empty place for one.
	if(!isBusy)
		return Dockyard_DryDockOverhaulRefresh();
	Show(panel, "Group_Empty", false);
	Show(panel, "Group_Ship", false);
	SetText(panel, "Group_Ads/Image_Active/Text", LocalizationText("Text_Minus_Hours", kAdHours));
	FirstVisit::Tutorial("Tutorial_105");
}

void Manager_Dockyard::Dockyard_DryDockOverhaulRefresh() const
{
	const Obj panel = JobPanel();
	const Ref<PossessionShip> &ship = FindShip(CurrentOverhaulShip);
	Show(panel, "Group_Empty", !ship);
	Show(panel, "Group_Ship", bool(ship));
	// Without a ship, or while the dock waits for an answer, the start can't be pressed.
	ShowFaces(panel, ship && !IsBeingStarted(ChosenDock()));
	if(!ship)
		return;
	ShipFrameSetting(panel->Find("Group_Ship"), *ship, true);
	// The time depends on the ship, so it is written after the test that there is one.
	SetText(panel, "Image_Active/Image_Time/Text", DayClock(OverhaulSeconds(*ship, WriteTime())));
}

void Manager_Dockyard::Dockyard_DryDockOverhaulClick()
{
	const Obj popup = Find("Popup_DockyardOverhaulList");
	Lobby().OpenPopup("DryDockOverhaulList", popup);
	Screen<ItemLists>()->ShipSorting({.Overhaul = true});
	// The picker writes to m_PickedShip and not to the panel's ship, so leaving the list without
	// confirming changes nothing in the panel. A second tap takes the pick back.
	ShowShipPicker(popup, m_PickedShip, SecondTap::Unpicks);
}

void Manager_Dockyard::Dockyard_DryDockOverhaulListConfirm()
{
	// With nothing picked this is empty, and confirming then clears the panel.
	CurrentOverhaulShip = m_PickedShip;
	ShowJobPanel();
	Lobby().BackButton();
}

void Manager_Dockyard::Dockyard_DryDockOverhaulRelease()
{
	CurrentOverhaulShip.clear();
	ShowJobPanel();
}

void Manager_Dockyard::Dockyard_DryDockOverhaulConfirm()
{
	const int slot = ChosenDock();
	// StartOverhaul both tests and changes the data; when it refuses, neither a write nor a
	// message follows.
	if(IsBeingStarted(slot) || !StartOverhaul(slot, CurrentOverhaulShip, WriteTime()))
		return;
	// Must come before the refresh below, which clears CurrentOverhaulShip on its way through
	// ChooseJobType.
	QueueWrite(kOverhaulStartWrite, {{"Slot", slot}, {"TargetId", CurrentOverhaulShip}, {"StartTime", WriteTime()}});
	Toast("UI_Menu_Shipyard_03_Overhaul_Notice_01");
	Dockyard_DryDockRefresh();
}

void Manager_Dockyard::Dockyard_DryDockOverhaulCancelSetting()
{
	Lobby().OpenPopup("OverhaulCancel", RT_Dockyard->Find("Popup_OverhaulCancel"));
}

void Manager_Dockyard::Dockyard_DryDockOverhaulCancelConfirm()
{
	// Beneath the question it may have been finished, or its start have been refused.
	const DockyardSlotData *job = DockJob(ChosenDock());
	// The order matters: CancelOverhaul runs only once a job with time left is certain, so a
	// finished overhaul is never cancelled by a late answer to the question.
	if(job && job->EndTime > WriteTime() && CancelOverhaul(ChosenDock())) {
		QueueWrite(kOverhaulEndWrite, {{"Slot", ChosenDock()}, {"Type", "Cancel"}, {"EndTime", WriteTime()}});
		Toast("UI_Menu_Shipyard_03_Overhaul_Notice_03");
	}
	// The question closes and the docks are redrawn in either case, so the player sees the present
	// state even when nothing was cancelled.
	Lobby().BackButton();
	Dockyard_DryDockRefresh();
}

void Manager_Dockyard::DOckyard_DryDockOverhaulCompleteConfirm(Obj Target)
{
	// Unlike a new ship or part, an overhauled ship gets no result popup; the message appears only
	// if the job was really finished.
	if(FinishJob("Overhaul", Target, "Dockyard_Overhaul"))
		Toast("UI_Menu_Shipyard_03_Overhaul_Notice_02");
}
