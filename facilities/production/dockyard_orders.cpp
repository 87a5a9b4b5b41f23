// What the dockyard delivers without a dock: the day's order and ships at once, with the published odds.

#include "backend/answer_views.h"
#include "backend/manager_ad.h"
#include "backend/send_at_once.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/kit/tweens.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "facilities/production/manager_dockyard.h"
#include "lobby/buildings/storage_purchase.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/ships/ship_stats.h"
#include "rules/dockyard.h"
#include "rules/ship.h"
#include "specs/calculate_ship.h"
#include "specs/ship_spec.h"

namespace {

// Shows the day's envelopes with the sheet inside them, the ships that can be had at once, and the
// popups with the odds. Dockyard_DailySlotClick marks an envelope as open and starts the routine
// that brings up its sheet; from there Dockyard_DailyConfirm takes the offer, or the back button
// puts the sheet away. RT_Daily_Select holds the envelope that is being read, and isPresentation
// keeps further taps out while the routine runs. A confirmed order changes the player's data, is
// sent, and is drawn without waiting for the answer.
constexpr int kGrades = 5;
constexpr float kEnvelopeStep = 0.5f, kRadarSize = 100;

Manager_Dockyard &Dockyard() { return *Screen<Manager_Dockyard>(); }
DockyardData &Yard() { return Player().BuildingData.DockyardData; }
const DockyardStatus &Table() { return Tables().BuildingStatus.DockyardStatus; }

// Going back must also reset the envelope and forget the choice, so it runs PutSheetAway instead
// of just closing a popup by name.
const BackRow s_Sheet(20, "DockyardDailyOrder", {.before = [](BackAction &) { Dockyard().PutSheetAway(); }});
const BackRow s_DailyOdds(21, "DailyChance", {.closes = "Popup_DailyChance"});
const BackRow s_ShipOdds(24, "DryDockWarShipChance", {.closes = "Popup_WarShipChance"});
const BackRow s_PartOdds(25, "DryDockEquipmentChance", {.closes = "Popup_DryDockEquipment"});

// Mail and boxes deliver under this name too, with the dockyard closed.
const RefreshTarget s_Daily(10, "DockyardDaily", [](const std::string &) {
	if(Screen<Manager_Dockyard>() && Dockyard().Shows("Daily"))
		Dockyard().Dockyard_DailyRefresh();
});

// The dry docks have an ad in the same window; whether the daily page shows tells which of the two
// is meant.
const AdSlot s_Ad(
        "DailyProduce", 1, "DailyAdsView",
        [](const std::string &window) { return window == "Lobby_Dockyard" && Dockyard().Shows("Daily"); },
        [](double) {
	        SendAtOnce(kEnvelopeAdWrite, {{"RefreshTarget", "DockyardDaily"}});
        });

void ShowEnvelope(const Obj &envelope, bool isOpen)
{
	for(const char *part : {"Image_Back", "Image_Open", "Image_Front"})
		Show(envelope, part, isOpen);
	// This part is seen only while an envelope is opened for the first time. The routine shows it,
	// and at rest it is hidden for open and closed envelopes alike.
	Show(envelope, "Image", false);
	const Obj letter = envelope->Find("Image_Open");
	// The tween has left the letter raised; without this it would still stick out after the sheet
	// is put away.
	letter->SetLocalPosition(letter->Get<TweenMove>()->m_Start);
}

void FillSheet(const Obj &sheet, int number, const DailyProduceData &offer)
{
	const bool isShip = offer.Type == "Ship";
	// These two names are fallbacks for an offer that matches no kind in both type and category.
	const char *name = isShip ? "Text_Shiptype_DD_Full" : "Equipment_Name_Module";
	for(const EnvelopeKind &kind : EnvelopeKinds())
		if(offer.Type == kind.Type && offer.Category == kind.Category)
			name = kind.Name;
	// Envelopes count from 0 and the pictures from 1, so envelope 0 takes picture 1.
	SetPicture(sheet, "Image_OrderNum", "ui_general", "Img_Envelope_Document_Number_" + Numbered(number + 1));
	SetText(sheet, "Text_Type",
	        LocalizationText(isShip ? "UI_Menu_Shipyard_01_Rules_Chart_02" : "UI_Menu_Shipyard_01_Rules_Chart_01"));
	SetText(sheet, "Text_Category", LocalizationText(name));
	ShowMarks(sheet, "Group_Grade", offer.Grade);
}

// A row a grade, with its sum; a column a list.
void OpenOdds(const char *window, const Obj &popup, const std::vector<std::vector<float>> &columns, const char *rules)
{
	Lobby().OpenPopup(window, popup);
	const Obj chart = popup->Find("Image_Popup/Text_Chart");
	for(int grade = 0; grade < kGrades; grade++) {
		float sum = 0;
		for(size_t column = 0; column < columns.size(); column++) {
			// Fields are named by grade, then column: grade 2 in column 1 goes to "21/Text". The
			// caller's order of lists must therefore match the chart's columns. Odds of 1.5, 2 and
			// 3 in one row add up to 6.5 for its sum.
			const float odds = Nearest(columns[column], grade);
			SetText(chart, Format(grade) + Format(column) + "/Text", Format(odds) + "%");
			sum += odds;
		}
		SetText(chart, "Grade_" + Numbered(grade) + "/Text_Percent", "(" + Format(sum) + "%)");
	}
	SetText(popup, "Image_Popup/Text_Description", LocalizationText(rules));
}

} // namespace

// --- The day's orders

void Manager_Dockyard::Dockyard_DailyRefresh()
{
	const Obj group = RT_Dockyard->Find("Group_Daily");
	const bool isOpen = AreEnvelopesOffered(WriteTime());
	for(int number = 0; number < kMostEnvelopes; number++) {
		// Outside the offering time each slot gets null, which hides it whatever the list still
		// holds.
		const DailyProduceData *offer = isOpen ? Envelope(number) : nullptr;
		Show(group, Numbered(number), offer);
		if(offer)
			ShowEnvelope(group->Find(Numbered(number)), offer->isOpen);
	}
	Show(group, "Text_NewSuggestion", !isOpen);
	Show(group, "Text_Time", !isOpen); // beneath envelopes, a clock at zero would read as if they had run out
	ShowAdOffer(isOpen);
}

void Manager_Dockyard::ShowAdOffer(bool isOffered) const
{
	const Obj group = RT_Dockyard->Find("Group_Daily");
	const int count = int(Yard().DailyProduceList.size());
	const bool isReady = Manager_Ad::Instance()->isAdsReady("DailyProduce");
	// At most one of the two faces shows, depending on whether an ad is loaded. A full list or a
	// withdrawn offer hides both.
	Show(group, "Image_Active", isOffered && count < kMostEnvelopes && isReady);
	Show(group, "Image_Inactive", isOffered && count < kMostEnvelopes && !isReady);
	// The number is that of the next envelope: with three in the list, the caption says 4.
	for(const char *caption : {"Image_Active/Text", "Image_Inactive/Text"})
		SetText(group, caption, LocalizationText("UI_Menu_Shipyard_01_Suggestion", count + 1));
}

void Manager_Dockyard::Dockyard_DailySlotClick(Obj Target)
{
	DailyProduceData *offer = Envelope(NumberOf(Target));
	// A second tap during the routine would change RT_Daily_Select and the sheet's contents
	// beneath the running animation.
	if(isPresentation || !offer)
		return;
	RT_Daily_Select = Target;
	PlaySound("Button_Envelope");
	ShowAdOffer(false);
	// The exchange sets the flag and gives back its old value, so the write is queued on the first
	// opening and reading again sends nothing.
	const bool isNew = !std::exchange(offer->isOpen, true);
	if(isNew)
		QueueWrite(kEnvelopeOpenWrite, {{"TargetSlot", NumberOf(Target)}});
	FillSheet(RT_Dockyard->Find("Group_Daily/Image_Oder"), NumberOf(Target), *offer);
	StartRoutine(Dockyard_DailySlotClickPresentation(isNew));
}

// The letter rises from its envelope, whose seal breaks the first time; then the sheet comes up.
Routine Manager_Dockyard::Dockyard_DailySlotClickPresentation(bool isNew)
{
	// The routine keeps its own handle, since PutSheetAway clears the member.
	const Obj envelope = RT_Daily_Select, sheet = RT_Dockyard->Find("Group_Daily/Image_Oder");
	const InputHold hold;
	isPresentation = true;
	// The sheet's button stays hidden until the sheet has arrived, one step after it starts to
	// move.
	Show(sheet, "Image_Active", false);
	if(isNew) {
		for(const char *part : {"Image_Back", "Image", "Image_Front"})
			Show(envelope, part);
		envelope->Find<GainEffect>("FX_UI_Envelope")->Play();
	}
	envelope->Find<TweenMove>(isNew ? "Image" : "Image_Open")->TweenMoveStart();
	co_await Seconds(kEnvelopeStep);

	sheet->SetActive(true);
	sheet->Get<TweenMove>()->TweenMoveStart();
	// From here on the back button finds s_Sheet under this name.
	Lobby().WindowChange(true, "DockyardDailyOrder", false);
	co_await Seconds(kEnvelopeStep);

	Show(sheet, "Image_Active");
	// Dockyard_DailyConfirm stores the chosen number in this slot, so -1 means that no order has
	// been taken and the ad may return.
	ShowAdOffer(Yard().DailyProduceSlot == -1);
	isPresentation = false;
}

void Manager_Dockyard::PutSheetAway()
{
	// Drawn as open without a test, because an envelope is marked open before its sheet can
	// appear.
	if(RT_Daily_Select)
		ShowEnvelope(RT_Daily_Select, true);
	RT_Daily_Select = nullptr;
	Show(RT_Dockyard, "Group_Daily/Image_Oder", false);
}

void Manager_Dockyard::Dockyard_DailyConfirm()
{
	const int number = RT_Daily_Select ? NumberOf(RT_Daily_Select) : -1;
	const DailyProduceData *offer = Envelope(number);
	if(!offer || !offer->isOpen) // at midnight new envelopes take the place of the one that is read
		return Lobby().BackButton();
	// Tested before anything is changed: without room the envelopes and the sheet stay, and the
	// player can confirm again after making some.
	if(!HasRoomFor(offer->Type))
		return ToastNoRoom(offer->Type);
	// The offer must not be read after this line, as the list that holds the envelopes is emptied.
	Yard().DailyProduceList.clear();
	Yard().DailyProduceSlot = number;
	SendAtOnce(kEnvelopeConfirmWrite, {{"TargetSlot", number}, {"StartTime", WriteTime()}, {"RefreshTarget", "DockyardDaily"}});
	Dockyard_DailyRefresh();
	// Runs s_Sheet, which clears the choice, so the number has to be read and sent before it.
	Lobby().BackButton();
}

// --- The odds

void Manager_Dockyard::Dockyard_DailyChancePopup()
{
	const Obj popup = Find("Popup_DailyChance"), chart = popup->Find("Image_Popup/Text_Chart");
	Lobby().OpenPopup("DailyChance", popup);
	for(size_t row = 0; row < EnvelopeKinds().size(); row++) {
		const EnvelopeKind &kind = EnvelopeKinds()[row];
		SetText(chart, "Kind_" + Format(row), LocalizationText(kind.Name));
		// Here the kind comes first and the grade second, the other way round from OpenOdds. Each
		// kind carries a member pointer to its own list of odds in the table.
		for(int grade = 0; grade < kGrades; grade++)
			SetText(chart, Format(row) + Format(grade) + "/Text", Format(Nearest(Table().*kind.Odds, grade)) + "%");
	}
}

void Manager_Dockyard::ShowShipOdds(const char *odds, const char *rules) const
{
	// An unknown type opens no popup. The three lists are passed in the order of the chart's
	// columns 0 to 2.
	if(const auto &row = FindBy(Table().ShipPercentageStatusList, &ShipPercentageStatus::Type, odds))
		OpenOdds("DryDockWarShipChance", Find("Popup_WarShipChance"), {row->BattleShip, row->Cruiser, row->Destroyer}, rules);
}

void Manager_Dockyard::Dockyard_DryDockEquipmentChangePopup()
{
	const PartPercentageStatus &odds = Table().PartPercentageStatus;
	// Six lists for columns 0 to 5; swapping two would print one part's odds under another's
	// heading.
	OpenOdds("DryDockEquipmentChance", Find("Popup_DryDockEquipment"),
	         {odds.MainCannon, odds.SubCannon, odds.Torpedo, odds.AntiAir, odds.Armor, odds.Module},
	         "UI_Menu_Shipyard_DryDock_Rules");
}

// --- Ships at once

void Manager_Dockyard::Dockyard_EmergencyRefresh()
{
	const Obj group = RT_Dockyard->Find("Group_Emergency");
	// When the refresh data names no known ship, her display is left alone and the prices below
	// are still drawn.
	if(const auto &featured = FindIndex(Tables().ShipSpecStatusList, Tables().ServerRefreshData.NormaPackageShip)) {
		O_CalculateShip atHerBest;
		// The radar shows what she can become, at top level and completeness, and not her state on
		// delivery.
		atHerBest.SetShipSpecOrigin(featured->Index, kTopShipLevel, kTopCompleteness);
		SetPicture(group, "Image_Icon", "ui_general", featured->GetCategoryIcon());
		SetText(group, "Text_Name", LocalizationText(featured->NameIndex));
		ShipFrameSetting(group->Find("ShipSlot"), featured->Index);
		RaderChartRefresh(group->Find("RadarMesh"), kRadarSize, atHerBest);
	}
	for(const int ships : {1, 5}) {
		// ShowPrice stands first because it also draws: behind a failed test for room it would be
		// skipped and the price would stay stale. The names differ in form, "Resource_5" beside
		// "Image_05_Active".
		const bool canOrder =
		        ShowPrice(group->Find("Resource_" + Format(ships)), EmergencyPrice(ships)[0]) && HasRoomFor("Ship", ships);
		Show(group, "Image_" + Numbered(ships) + "_Active", canOrder);
		Show(group, "Image_" + Numbered(ships) + "_Inactive", !canOrder);
	}
}

void Manager_Dockyard::Dockyard_EmergencyConfirm(int Count)
{
	if(!CanPay(EmergencyPrice(Count)))
		return;
	// The price has been checked above, so a refusal here is reported as a lack of room.
	if(!PayEmergency(Count, WriteTime()))
		return ToastNoRoom("Ship");
	SendAtOnce(kEmergencyWrite, {{"Count", Count}, {"StartTime", WriteTime()}, {"RefreshTarget", "Emergency"}});
	ReportSpending("Dockyard_Emetrgency", EmergencyPrice(Count));
	// Paying changes both what can be afforded and the room left, so the buttons are redrawn
	// before the answer.
	Dockyard_EmergencyRefresh();
}
