// The dockyard's carriers: each nation's line, which is built one after the other, and those that it sells for diamonds.
// The building itself has a popup of its own (lobby/equipment/carrier_build.h).

#include "backend/answer_views.h"
#include "backend/send_at_once.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "facilities/production/manager_dockyard.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/carrier_build.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "rules/carrier_build.h"
#include "rules/dockyard.h"
#include "rules/ship.h"
#include "specs/aircraft_spec.h"
#include "specs/ship_spec.h"
#include "story/first_visit.h"

namespace {

// Draws the carrier page for one nation at a time, either as rows of its build line or as slots
// with its premium offers, and runs the purchase popup of those offers. CarrierBuildSetting and
// CarrierBuild_CountryClick both end in ShowCarriers, which reads nation and kind of page from the
// number of the chosen button. Taps on a row's buttons lead to the build popup, a tap on a premium
// price to the purchase popup. A purchase is paid for first and sent second; its answer comes back
// through s_Bought, which redraws the page and closes the popup.
constexpr size_t kSquadrons = 3, kBonuses = 7;

Manager_Dockyard &Dockyard() { return *Screen<Manager_Dockyard>(); }
const DockyardData &Yard() { return Player().BuildingData.DockyardData; }
// May find nothing, so callers that look up a condition or a package's component test the result
// before they use it.
const Ref<O_ShipSpecStatus> &ShipRow(std::string_view index) { return FindIndex(Tables().ShipSpecStatusList, index); }

void ShowCarrierCard(const Obj &parent, const std::string &index, int completeness)
{
	CarrierFrameSetting(parent->Find("CarrierSlot"), index);
	// Captures by value, because the tap comes long after this call and its arguments are gone.
	OnTap(parent, "CarrierSlot", [=] { Ship_SimpleInfomation(index, kTopShipLevel, completeness); });
}

// Empty for one that came another way.
std::string LaunchDate(const std::string &carrier)
{
	const DateTime *launch = Yard().CompleteCarrierDateList.Find(carrier);
	return launch ? launch->Format("yyyy-MM-dd") : "";
}

void ShowBuildRow(const Obj &row, const CarrierBuildStatus &carrier)
{
	const int grade = ShipRow(carrier.Index)->Grade;
	const bool isOwned = FindIndex(Player().CarrierList, carrier.Index) != nullptr, mayBuild = MayBuildCarrier(carrier);
	// isDone speaks of the yard's one running build and not of this row, so it means something
	// only together with isOnSlip.
	const bool isOnSlip = mayBuild && Yard().CarrierBuildIndex == carrier.Index, isDone = CarrierSecondsLeft(WriteTime()) <= 0;
	SetText(row, "Image_Tier/Text", StaticFunction::ToRoman(grade));
	ShowCarrierCard(row, carrier.Index, grade);
	SetText(row, "CarrierSlot/Text",
	        LocalizationText(isOwned    ? "UI_Menu_Shipyard_04_Commission"
	                         : isOnSlip ? "UI_Menu_Shipyard_04_TimeLefts"
	                                    : "UI_Menu_Shipyard_04_BuildTime"));
	SetText(row, "CarrierSlot/Text_Time",
	        isOwned ? LaunchDate(carrier.Index) : LocalizationText("UI_Menu_Shipyard_04_Sec", Format(carrier.BuildTime, "n0")));
	Show(row, "CarrierSlot/Image_Cover", !isOwned && !mayBuild);
	// A carrier whose condition names no known ship has nothing to require, and the cover's text
	// is left as it is.
	if(const Ref<O_ShipSpecStatus> &before = ShipRow(carrier.ConditionIndex))
		SetText(row, "CarrierSlot/Image_Cover/Text",
		        LevelText(carrier.ConditionLevel) + " " + LocalizationText(before->NameIndex) + " " +
		                LocalizationText("Text_Required"));
	SetColor(row, "Image_Line", isOwned || mayBuild ? StaticFunction::White : StaticFunction::Gray);
	Show(row, "Group_Button/Image_Commision", isOwned);
	// At most one of these three shows: Build needs a free choice, while Boost and Launch share
	// the carrier on the slip and split on isDone. With 0 seconds left, Boost goes and Launch
	// comes.
	Show(row, "Group_Button/Image_Build", mayBuild && !isOnSlip);
	Show(row, "Group_Button/Image_Boost", isOnSlip && !isDone);
	Show(row, "Group_Button/Image_Launch", isOnSlip && isDone);
	// The index is copied into the tap, since ShowCarriers refills the list that the row's carrier
	// comes from.
	for(const char *button : {"Group_Button/Image_Build", "Group_Button/Image_Boost", "Group_Button/Image_Launch"})
		OnTap(row, button, [index = carrier.Index] { Dockyard().CarrierBuild_DetailClick(index); });
}

// The first that sells a carrier of that nation and tier; null when none does.
const StorePackageStatus *PremiumPackage(const char *nation, int grade)
{
	for(const Ref<StorePackageStatus> &package : Tables().StorePackageStatusList) {
		const std::string &kind = package->PackageSubType;
		// Both marks are sought anywhere in the subtype, so their order and any text around them
		// don't matter.
		if(package->PackageType != "Premium" || kind.find("CV") == kind.npos || kind.find(nation) == kind.npos)
			continue;
		// A package's first component is its carrier. One that the ship table doesn't know is
		// passed over like one of the wrong tier.
		if(const auto &carrier = ShipRow(Nearest(package->BaseComponentIndex, 0));
		   carrier && carrier->Premium && carrier->Grade == grade)
			return package.get();
	}
	return nullptr;
}

void ShowPremiumSlot(const Obj &slot, const char *nation)
{
	// Slots count from 0 and tiers from 1: slot 3 asks for tier 4.
	const int grade = NumberOf(slot) + 1;
	const StorePackageStatus *package = PremiumPackage(nation, grade);
	Show(slot, "Group_Empty", !package);
	Show(slot, "Group_Slot", package);
	if(!package)
		return;
	const Obj offer = slot->Find("Group_Slot");
	SetText(offer, "Image_Tier/Text", StaticFunction::ToRoman(grade));
	ShowCarrierCard(offer, package->BaseComponentIndex[0], kTopCompleteness);
	Show(offer, "Image_Inactive", IsPremiumCarrierSold(*package));
	Show(offer, "Image_Diamond", !IsPremiumCarrierSold(*package));
	// Too few diamonds just turn the price red. The button still opens the popup, where canBuy
	// decides whether the purchase can be pressed.
	const bool canPay = ResourceCount(kDiamonds) >= package->DiamondPrice;
	SetText(offer, "Image_Diamond/Image_Price/Text_Price", Format(package->DiamondPrice, "n0"),
	        canPay ? StaticFunction::White : StaticFunction::Red);
	Show(offer, "Image_Diamond/Image_Price/Plate", !canPay); // red on the blue button would be lost
	OnTap(offer, "Image_Diamond", [index = package->Index] { Dockyard().CarrierBuild_PremiumClick(index); });
}

void ShowPremiumContents(const Obj &group, const StorePackageStatus &package, const O_ShipSpecStatus &carrier)
{
	ShowCarrierCard(group, carrier.Index, kTopCompleteness);
	for(size_t i = 0; i < kSquadrons; i++) {
		const std::string path = "Text_Aircraft/" + Numbered(int(i));
		// A deck with two aircraft fills slots 0 and 1; slot 2 gets an empty index, finds no
		// aircraft and is hidden.
		const std::string index = i < carrier.FlightDeck.Aircraft.size() ? carrier.FlightDeck.Aircraft[i] : "";
		const Ref<O_AircraftSpecStatus> &aircraft = FindIndex(Tables().AircraftSpecStatusList, index);
		Show(group, path, bool(aircraft));
		if(aircraft)
			AircraftFrameSetting(group->Find(path), *aircraft);
		OnTap(group, path, [index] { Aircraft_SimpleInfomation(index); });
	}
	// Starts at 1 because component 0 is the carrier herself, so component 1 goes to slot 0 and
	// component 7 to slot 6. Entries past the end of the list are treated like those marked "null"
	// and hide their slot.
	for(size_t i = 1; i <= kBonuses; i++) {
		const std::string path = "Text_Bonus/" + Numbered(int(i) - 1);
		const std::string index = i < package.BaseComponentIndex.size() ? package.BaseComponentIndex[i] : "null";
		Show(group, path, index != "null");
		if(index != "null")
			ShowGoods(group->Find(path), {index, Nearest(package.BaseComponentCount, int(i))});
		OnTap(group, path, [index] { Material_SimpleInfomation(index); });
	}
}

void RedrawCarriers()
{
	if(Dockyard().Shows("CarrierBuild"))
		Dockyard().CarrierBuildSetting();
}

const BackRow s_Premium(31, "PremiumCarrier", {.closes = "Popup_PremiumCarrier"});
const ItemChange s_Carriers(Changed::CarrierBuild, "Dockyard", RedrawCarriers);

const RefreshTarget s_Bought(20, "PremiumCarrier", [](const std::string &) {
	// The answer can come when the dockyard's screen is gone, and Dockyard() dereferences it, so
	// this test has to be first.
	if(!Screen<Manager_Dockyard>())
		return;
	RedrawCarriers();
	Toast("UI_Menu_Store_Purchase_Package_Notice");
	// With another window on top, the back button would close that one instead.
	if(Lobby().WindowSegments().back() == "PremiumCarrier")
		Lobby().BackButton();
});

} // namespace

void Manager_Dockyard::CarrierBuildSetting()
{
	// RedrawCarriers comes through here too, so the first button is taken only when none is
	// chosen; otherwise a redraw would throw the player back to it.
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
	// Buttons 0 and 1 belong to US, 2 and 3 to JP, and the odd ones sell. Button 3 is not below 2
	// and leaves a remainder of 1, so it shows the premium carriers of JP.
	const char *nation = NumberOf(RT_CarrierBuild_Select) < 2 ? "US" : "JP";
	const bool isPremium = NumberOf(RT_CarrierBuild_Select) % 2 == 1;
	// The reference names the member list, freshly copied from the table. Erasing the other nation
	// therefore leaves the table whole for the next switch.
	Records<CarrierBuildStatus> &carriers = CurrenteCarrierBuildStatusList = Tables().CarrierBuildStatusList;
	std::erase_if(carriers, [&](const Ref<CarrierBuildStatus> &carrier) { return carrier->Country != nation; });
	Show(group, "Premium", isPremium);
	Show(group, "Scroll View", !isPremium);
	// A row's number is its place in the filtered list. Rows beyond the list's size are inactive
	// and must be skipped below, or they would index past its end.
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
	// One carrier is built at a time. While the slip is taken, a tap on that same carrier passes
	// and a tap on another gets the warning.
	if(!Yard().CarrierBuildIndex.empty() && Yard().CarrierBuildIndex != Index)
		return Toast("UI_Menu_Shipyard_04_PopUp_Warning");
	Screen<CarrierBuild>()->CarrierBuild_DetailRefresh(Index);
}

void Manager_Dockyard::CarrierBuild_PremiumClick(std::string Index)
{
	PlaySound();
	Lobby().OpenPopup("PremiumCarrier", Find("Popup_PremiumCarrier"));
	CarrierBuild_PremiumPurchaseSetting(Index);
}

void Manager_Dockyard::CarrierBuild_PremiumPurchaseSetting(const std::string &Index)
{
	// Index must name a package whose first component is in the ship table, as both rows are
	// dereferenced at once. PremiumPackage looked both up before the slot got its tap.
	const StorePackageStatus &package = *FindIndex(Tables().StorePackageStatusList, Index);
	const O_ShipSpecStatus &carrier = *ShipRow(package.BaseComponentIndex.at(0));
	const Obj popup = Find("Popup_PremiumCarrier"), purchase = popup->Find("Image_Popup/Group_Purchase");
	ShowPremiumContents(popup->Find("Image_Popup/Group_Infomation"), package, carrier);
	SetText(popup, "Image_Popup/Image_TopBG/Text_Name", LocalizationText(carrier.NameIndex));
	SetText(purchase, "Text_Name", LocalizationText(carrier.NameIndex));
	SetText(purchase, "Text_Description", LocalizationText(carrier.DescriptionIndex));
	SetText(purchase, "Text_LimitDescription",
	        LocalizationText("UI_Menu_Store_Description_PerAccount", 0, package.PurchaseLimitCount));
	// Either face may be the one that shows, so both get the price.
	for(const char *price : {"Image_Diamond/Image_Price/Text_Price", "Image_Inactive/Image_Price/Text_Price"})
		SetText(purchase, price, Format(package.DiamondPrice, "n0"));
	const bool canBuy = !IsPremiumCarrierSold(package) && ResourceCount(kDiamonds) >= package.DiamondPrice;
	Show(purchase, "Image_Diamond", canBuy);
	Show(purchase, "Image_Inactive", !canBuy);
	OnTap(purchase, "Image_Diamond", [Index] { Dockyard().CarrierBuild_PremiumPurchaseClick(Index); });
}

void Manager_Dockyard::CarrierBuild_PremiumPurchaseClick(std::string Index)
{
	// Payment decides: when it fails, nothing is sent and the popup stays as it was.
	if(!PayPremiumCarrier(Index, WriteTime()))
		return;
	// The refresh target is the name under which s_Bought waits for the answer.
	SendAtOnce(kPremiumCarrierWrite,
	           {{"TargetIndex", Index}, {"Receipt", "Free"}, {"PurchaseTime", WriteTime()}, {"RefreshTarget", "PremiumCarrier"}});
	Manager_Playfab::Instance()->isImmediatePresentation = true;
	PlaySound("Button_Purchase");
	CarrierBuild_PremiumPurchaseSetting(Index); // it stays open when something lies above it as the answer comes
	Lobby().ResourceRefresh();
}
