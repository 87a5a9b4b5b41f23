// What the dockyard delivers without a dock: the day's order, ships at once and carriers, with the published odds.

#include "backend/answer_views.h"
#include "backend/manager_ad.h"
#include "core/helpers/static_function.h"
#include "core/kit/gain_effect.h"
#include "core/kit/tweens.h"
#include "facilities/production/manager_dockyard.h"
#include "facilities/production/works.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/carrier_build.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/first_visit.h"
#include "lobby/ships/ship_stats.h"
#include "rules/carrier_build.h"
#include "rules/dockyard.h"
#include "specs/aircraft_spec.h"
#include "specs/calculate_ship.h"
#include "specs/ship_spec.h"

namespace {

constexpr int kGrades = 5, kTopLevel = 100, kSquadrons = 3, kBonuses = 7;
constexpr float kEnvelopeStep = 0.5f, kRadarSize = 100;

Manager_Dockyard &Dockyard() { return *Screen<Manager_Dockyard>(); }
DockyardData &Yard() { return Player().BuildingData.DockyardData; }
const DockyardStatus &Table() { return Tables().BuildingStatus.DockyardStatus; }
const Ref<O_ShipSpecStatus> &ShipRow(const std::string &index) { return FindIndex(Tables().ShipSpecStatusList, index); }

const BackRow s_Sheet(20, "DockyardDailyOrder", {.before = [](BackAction &) { Dockyard().PutSheetAway(); }});
const BackRow s_DailyOdds(21, "DailyChance", {.closes = "Popup_DailyChance"});
const BackRow s_ShipOdds(24, "DryDockWarShipChance", {.closes = "Popup_WarShipChance"});
const BackRow s_PartOdds(25, "DryDockEquipmentChance", {.closes = "Popup_DryDockEquipment"});
const BackRow s_Premium(31, "PremiumCarrier", {.closes = "Popup_PremiumCarrier"});

// Mail and boxes deliver under this name too, with the dockyard closed.
const RefreshTarget s_Daily(10, "DockyardDaily", [](const std::string &) {
	if(Screen<Manager_Dockyard>() && Dockyard().Shows("Daily"))
		Dockyard().Dockyard_DailyRefresh();
});

void RedrawCarriers()
{
	if(Dockyard().Shows("CarrierBuild"))
		Dockyard().CarrierBuildSetting();
}
const ItemChange s_Carriers(Changed::CarrierBuild, "Dockyard", RedrawCarriers);

const RefreshTarget s_Bought(20, "PremiumCarrier", [](const std::string &) {
	if(!Screen<Manager_Dockyard>())
		return;
	RedrawCarriers();
	Toast("UI_Menu_Store_Purchase_Package_Notice");
	if(Lobby().WindowSegments().back() == "PremiumCarrier")
		Lobby().BackButton();
});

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
	Show(envelope, "Image", false);
	const Obj letter = envelope->Find("Image_Open");
	letter->SetLocalPosition(letter->Get<TweenMove>()->m_Start);
}

void FillSheet(const Obj &sheet, int number, const DailyProduceData &offer)
{
	const bool isShip = offer.Type == "Ship";
	const char *name = isShip ? "Text_Shiptype_DD_Full" : "Equipment_Name_Module";
	for(const EnvelopeKind &kind : EnvelopeKinds())
		if(offer.Type == kind.Type && offer.Category == kind.Category)
			name = kind.Name;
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
			const float odds = Nearest(columns[column], grade);
			SetText(chart, Format(grade) + Format(column) + "/Text", Format(odds) + "%");
			sum += odds;
		}
		SetText(chart, "Grade_" + Numbered(grade) + "/Text_Percent", "(" + Format(sum) + "%)");
	}
	SetText(popup, "Image_Popup/Text_Description", LocalizationText(rules));
}

void ShowCarrierCard(const Obj &parent, const std::string &index, int completeness)
{
	CarrierFrameSetting(parent->Find("CarrierSlot"), index);
	BindTap(parent, "CarrierSlot", [=] { Ship_SimpleInfomation(index, kTopLevel, completeness); });
}

void ShowBuildRow(const Obj &row, const CarrierBuildStatus &carrier)
{
	const int grade = ShipRow(carrier.Index)->Grade;
	const bool isOwned = FindIndex(Player().CarrierList, carrier.Index) != nullptr, mayBuild = MayBuildCarrier(carrier);
	const bool isOnSlip = mayBuild && Yard().CarrierBuildIndex == carrier.Index, isDone = CarrierSecondsLeft(WriteTime()) <= 0;
	const DateTime *launch = Yard().CompleteCarrierDateList.Find(carrier.Index);
	SetText(row, "Image_Tier/Text", StaticFunction::ToRoman(grade));
	ShowCarrierCard(row, carrier.Index, grade);
	SetText(row, "CarrierSlot/Text",
	        LocalizationText(isOwned    ? "UI_Menu_Shipyard_04_Commission"
	                         : isOnSlip ? "UI_Menu_Shipyard_04_TimeLefts"
	                                    : "UI_Menu_Shipyard_04_BuildTime"));
	SetText(row, "CarrierSlot/Text_Time",
	        !isOwned ? LocalizationText("UI_Menu_Shipyard_04_Sec", Format(carrier.BuildTime, "n0"))
	        : launch ? launch->Format("yyyy-MM-dd")
	                 : "");
	Show(row, "CarrierSlot/Image_Cover", !isOwned && !mayBuild);
	if(const Ref<O_ShipSpecStatus> &before = ShipRow(carrier.ConditionIndex))
		SetText(row, "CarrierSlot/Image_Cover/Text",
		        "Lv. " + Format(carrier.ConditionLevel, "n0") + " " + LocalizationText(before->NameIndex) + " " +
		                LocalizationText("Text_Required"));
	SetColor(row, "Image_Line", isOwned || mayBuild ? StaticFunction::White : StaticFunction::Gray);
	Show(row, "Group_Button/Image_Commision", isOwned);
	Show(row, "Group_Button/Image_Build", mayBuild && !isOnSlip);
	Show(row, "Group_Button/Image_Boost", isOnSlip && !isDone);
	Show(row, "Group_Button/Image_Launch", isOnSlip && isDone);
	for(const char *button : {"Group_Button/Image_Build", "Group_Button/Image_Boost", "Group_Button/Image_Launch"})
		BindTap(row, button, [index = carrier.Index] { Dockyard().CarrierBuild_DetailClick(index); });
}

const StorePackageStatus *PremiumPackage(const char *nation, int grade)
{
	for(const Ref<StorePackageStatus> &package : Tables().StorePackageStatusList) {
		const std::string &kind = package->PackageSubType;
		if(package->PackageType != "Premium" || kind.find("CV") == kind.npos || kind.find(nation) == kind.npos)
			continue;
		if(const auto &carrier = ShipRow(Nearest(package->BaseComponentIndex, 0));
		   carrier && carrier->Premium && carrier->Grade == grade)
			return package.get();
	}
	return nullptr;
}

void ShowPremiumSlot(const Obj &slot, const char *nation)
{
	const int grade = NumberOf(slot) + 1;
	const StorePackageStatus *package = PremiumPackage(nation, grade);
	Show(slot, "Group_Empty", !package);
	Show(slot, "Group_Slot", package);
	if(!package)
		return;
	const Obj offer = slot->Find("Group_Slot");
	SetText(offer, "Image_Tier/Text", StaticFunction::ToRoman(grade));
	ShowCarrierCard(offer, package->BaseComponentIndex[0], kGrades);
	Show(offer, "Image_Inactive", IsPremiumCarrierSold(*package));
	Show(offer, "Image_Diamond", !IsPremiumCarrierSold(*package));
	SetText(offer, "Image_Diamond/Image_Price/Text_Price", Format(package->DiamondPrice, "n0"),
	        ResourceCount("Resource_002") < package->DiamondPrice ? StaticFunction::Red : StaticFunction::White);
	BindTap(offer, "Image_Diamond", [index = package->Index] { Dockyard().CarrierBuild_PremiumClick(index); });
}

void ShowPremiumContents(const Obj &group, const StorePackageStatus &package, const O_ShipSpecStatus &carrier)
{
	ShowCarrierCard(group, carrier.Index, kGrades);
	for(size_t i = 0; i < kSquadrons; i++) {
		const std::string path = "Text_Aircraft/" + Numbered(int(i));
		const std::string index = i < carrier.FlightDeck.Aircraft.size() ? carrier.FlightDeck.Aircraft[i] : "";
		const Ref<O_AircraftSpecStatus> &aircraft = FindIndex(Tables().AircraftSpecStatusList, index);
		Show(group, path, bool(aircraft));
		if(aircraft)
			AircraftFrameSetting(group->Find(path), *aircraft);
		BindTap(group, path, [index] { Aircraft_SimpleInfomation(index); });
	}
	for(size_t i = 1; i <= kBonuses; i++) {
		const std::string path = "Text_Bonus/" + Numbered(int(i) - 1);
		const std::string index = i < package.BaseComponentIndex.size() ? package.BaseComponentIndex[i] : "null";
		Show(group, path, index != "null");
		if(index != "null")
			ShowGoods(group->Find(path), {index, Nearest(package.BaseComponentCount, int(i))});
		BindTap(group, path, [index] { Material_SimpleInfomation(index); });
	}
}

} // namespace

// --- The day's orders

void Manager_Dockyard::Dockyard_DailyRefresh()
{
	const Obj group = RT_Dockyard->Find("Group_Daily");
	const bool isOpen = AreEnvelopesOffered(WriteTime());
	for(int number = 0; number < kMostEnvelopes; number++) {
		const DailyProduceData *offer = isOpen ? Envelope(number) : nullptr;
		Show(group, Numbered(number), offer);
		if(offer)
			ShowEnvelope(group->Find(Numbered(number)), offer->isOpen);
	}
	Show(group, "Text_NewSuggestion", !isOpen);
	ShowAdOffer(isOpen);
}

void Manager_Dockyard::ShowAdOffer(bool isOffered) const
{
	const Obj group = RT_Dockyard->Find("Group_Daily");
	const int count = int(Yard().DailyProduceList.size());
	const bool isReady = Manager_Ad::Instance()->isAdsReady("DailyProduce");
	Show(group, "Image_Active", isOffered && count < kMostEnvelopes && isReady);
	Show(group, "Image_Inactive", isOffered && count < kMostEnvelopes && !isReady);
	for(const char *caption : {"Image_Active/Text", "Image_Inactive/Text"})
		SetText(group, caption, LocalizationText("UI_Menu_Shipyard_01_Suggestion", count + 1));
}

void Manager_Dockyard::Dockyard_DailySlotClick(Obj Target)
{
	DailyProduceData *offer = Envelope(NumberOf(Target));
	if(isPresentation || !offer)
		return;
	RT_Daily_Select = Target;
	PlaySound("Button_Envelope");
	ShowAdOffer(false);
	const bool isNew = !std::exchange(offer->isOpen, true);
	if(isNew)
		QueueWrite(kEnvelopeOpenWrite, {{"TargetSlot", NumberOf(Target)}});
	FillSheet(RT_Dockyard->Find("Group_Daily/Image_Oder"), NumberOf(Target), *offer);
	StartRoutine(PresentEnvelope(isNew));
}

Routine Manager_Dockyard::PresentEnvelope(bool isNew)
{
	const Obj envelope = RT_Daily_Select, sheet = RT_Dockyard->Find("Group_Daily/Image_Oder");
	Lobby().ClickBlock(false);
	isPresentation = true;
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
	Lobby().WindowChange(true, "DockyardDailyOrder", false);
	co_await Seconds(kEnvelopeStep);

	Show(sheet, "Image_Active");
	ShowAdOffer(Yard().DailyProduceSlot == -1);
	isPresentation = false;
	Lobby().ClickBlock(true);
}

void Manager_Dockyard::PutSheetAway()
{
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
	if(!HasRoomFor(offer->Type))
		return Toast(offer->Type == "Ship" ? "UI_Menu_Port_01_Expansion_Warships_Warning"
		                                   : "UI_Menu_Port_02_Expansion_Equipment_Warning");
	Yard().DailyProduceList.clear();
	Yard().DailyProduceSlot = number;
	SendAtOnce(kEnvelopeConfirmWrite, {{"TargetSlot", number}, {"StartTime", WriteTime()}, {"RefreshTarget", "DockyardDaily"}});
	Dockyard_DailyRefresh();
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
		for(int grade = 0; grade < kGrades; grade++)
			SetText(chart, Format(row) + Format(grade) + "/Text", Format(Nearest(Table().*kind.Odds, grade)) + "%");
	}
}

void Manager_Dockyard::ShowShipOdds(const char *odds, const char *rules) const
{
	if(const auto &row = FindBy(Table().ShipPercentageStatusList, &ShipPercentageStatus::Type, odds))
		OpenOdds("DryDockWarShipChance", Find("Popup_WarShipChance"), {row->BattleShip, row->Cruiser, row->Destroyer}, rules);
}

void Manager_Dockyard::Dockyard_DryDockEquipmentChangePopup()
{
	const PartPercentageStatus &odds = Table().PartPercentageStatus;
	OpenOdds("DryDockEquipmentChance", Find("Popup_DryDockEquipment"),
	         {odds.MainCannon, odds.SubCannon, odds.Torpedo, odds.AntiAir, odds.Armor, odds.Module},
	         "UI_Menu_Shipyard_DryDock_Rules");
}

// --- Ships at once

void Manager_Dockyard::Dockyard_EmergencyRefresh()
{
	const Obj group = RT_Dockyard->Find("Group_Emergency");
	if(const Ref<O_ShipSpecStatus> &featured = ShipRow(Tables().ServerRefreshData.NormaPackageShip)) {
		O_CalculateShip atHerBest;
		atHerBest.SetShipSpecOrigin(featured->Index, kTopLevel, kGrades);
		SetPicture(group, "Image_Icon", "ui_general", featured->GetCategoryIcon());
		SetText(group, "Text_Name", LocalizationText(featured->NameIndex));
		ShipFrameSetting(group->Find("ShipSlot"), featured->Index);
		RaderChartRefresh(group->Find("RadarMesh"), kRadarSize, atHerBest);
	}
	for(const int ships : {1, 5}) {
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
	if(!PayEmergency(Count, WriteTime()))
		return Toast("UI_Menu_Port_01_Expansion_Warships_Warning");
	SendAtOnce(kEmergencyWrite, {{"Count", Count}, {"StartTime", WriteTime()}, {"RefreshTarget", "Emergency"}});
	ReportSpending("Dockyard_Emetrgency", EmergencyPrice(Count));
	Dockyard_EmergencyRefresh();
}

// --- Carriers

void Manager_Dockyard::CarrierBuildSetting()
{
	if(!RT_CarrierBuild_Select)
		Choose(RT_CarrierBuild_Select, RT_Dockyard->Find("Group_CarrierBuild/Group_Nation/00"));
	ShowCarriers();
	FirstVisit::Tutorial("Tutorial_119");
}

void Manager_Dockyard::CarrierBuild_CountryClick(Obj Target)
{
	if(!Choose(RT_CarrierBuild_Select, Target))
		return;
	PlaySound();
	ShowCarriers();
}

// Each nation has two buttons: what it builds, and what it sells.
void Manager_Dockyard::ShowCarriers()
{
	const Obj group = RT_Dockyard->Find("Group_CarrierBuild");
	const char *nation = NumberOf(RT_CarrierBuild_Select) < 2 ? "US" : "JP";
	const bool isPremium = NumberOf(RT_CarrierBuild_Select) % 2 == 1;
	Records<CarrierBuildStatus> &carriers = CurrenteCarrierBuildStatusList = Tables().CarrierBuildStatusList;
	std::erase_if(carriers, [&](const Ref<CarrierBuildStatus> &carrier) { return carrier->Country != nation; });
	Show(group, "Premium", isPremium);
	Show(group, "Scroll View", !isPremium);
	ShowMarks(group, "Scroll View/Content", int(carriers.size()));
	for(const Obj &row : group->Find(isPremium ? "Premium/Content" : "Scroll View/Content")->Children())
		if(isPremium)
			ShowPremiumSlot(row, nation);
		else if(row->IsActiveSelf())
			ShowBuildRow(row, *carriers[size_t(NumberOf(row))]);
}

void Manager_Dockyard::CarrierBuild_DetailClick(std::string Index)
{
	PlaySound();
	if(!Yard().CarrierBuildIndex.empty() && Yard().CarrierBuildIndex != Index)
		return Toast("UI_Menu_Shipyard_04_PopUp_Warning");
	Screen<CarrierBuild>()->CarrierBuild_DetailRefresh(Index);
}

void Manager_Dockyard::CarrierBuild_PremiumClick(std::string Index)
{
	PlaySound();
	const StorePackageStatus &package = *FindIndex(Tables().StorePackageStatusList, Index);
	const O_ShipSpecStatus &carrier = *ShipRow(package.BaseComponentIndex.at(0));
	const Obj popup = Find("Popup_PremiumCarrier"), purchase = popup->Find("Image_Popup/Group_Purchase");
	Lobby().OpenPopup("PremiumCarrier", popup);
	ShowPremiumContents(popup->Find("Image_Popup/Group_Infomation"), package, carrier);
	SetText(popup, "Image_Popup/Image_TopBG/Text_Name", LocalizationText(carrier.NameIndex));
	SetText(purchase, "Text_Name", LocalizationText(carrier.NameIndex));
	SetText(purchase, "Text_Description", LocalizationText(carrier.DescriptionIndex));
	SetText(purchase, "Text_LimitDescription",
	        LocalizationText("UI_Menu_Store_Description_PerAccount", 0, package.PurchaseLimitCount));
	for(const char *price : {"Image_Diamond/Image_Price/Text_Price", "Image_Inactive/Image_Price/Text_Price"})
		SetText(purchase, price, Format(package.DiamondPrice, "n0"));
	const bool canPay = ResourceCount("Resource_002") >= package.DiamondPrice;
	Show(purchase, "Image_Diamond", canPay);
	Show(purchase, "Image_Inactive", !canPay);
	BindTap(purchase, "Image_Diamond", [Index] { Dockyard().CarrierBuild_PremiumPurchaseClick(Index); });
}

void Manager_Dockyard::CarrierBuild_PremiumPurchaseClick(std::string Index)
{
	if(!PayPremiumCarrier(Index, WriteTime()))
		return;
	SendAtOnce(kPremiumCarrierWrite,
	           {{"TargetIndex", Index}, {"Receipt", "Free"}, {"PurchaseTime", WriteTime()}, {"RefreshTarget", "PremiumCarrier"}});
	Manager_Playfab::Instance()->isImmediatePresentation = true;
	PlaySound("Button_Purchase");
	Lobby().ResourceRefresh();
}
