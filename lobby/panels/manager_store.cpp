// The store: the day's goods with the ad for parts, and resources in packages. All is paid in diamonds.

#include "backend/answer_views.h"
#include "backend/manager_ad.h"
#include "backend/send_at_once.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/kit/on_tap.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "rules/markers.h"
#include "rules/store.h"

// Sells the day's goods and packages of resources for diamonds, on the tabs of one screen.
// Store_Start opens it and selects the Daily tab, and Shop_Refresh redraws whichever tab
// RT_Shop_TypeSelect holds. A purchase first asks the rule, then sends its write at once and ends
// in ShowPurchase, which reports, thanks and redraws. Answers from the back end lead to the same
// redraw, while the clock rewrites only the times on the daily tab.
class Manager_Store : public Component {
public:
	Obj RT_Store;

	void Store_Start();
	Routine Store_EndPresentation();
	void Shop_TypeClick(Obj Target);
	void Shop_Refresh(); // the selected tab
	void Store_PartAdsClick();
	void Store_RedDotSetting() const;
	void ShowTimes() const;

private:
	void Shop_ResourceRefresh();
	void Shop_ResourcePurchaseClick(const StorePackageStatus &package);
	void Store_DailySetting();
	void Store_DailyRefresh();
	void Store_DailyPurchaseClick(Obj Slot);
	void ShowPurchase(const char *content, int price);

	Obj RT_Shop_TypeSelect;
};

COMPONENT(Manager_Store, RT_Store)
HANDLERS(Manager_Store, Shop_TypeClick, Store_PartAdsClick)

namespace {

constexpr int kOffersInRow = 3;
constexpr double kGoodsMinutes = 1430; // the goods' clock ends ten minutes before the day does
// The rows of the resource tab with the sub type of their packages.
constexpr std::pair<const char *, const char *> kRows[] = {{"Gold", "Gold"},       {"Stone", "Stone"}, {"Wood", "Wood"},
                                                           {"Supply", "Material"}, {"Wreck", "Wreck"}, {"Food", "Food"}};

// All of an offer but its picture. True when the player can pay.
bool ShowOffer(const Obj &slot, const std::string &name, const std::string &material, const std::string &amount, int price)
{
	SetText(slot, "Image_TopBG/Text_Name", name);
	SetText(slot, "Text_Count", amount);
	// Written anew on each draw, because Store_DailyRefresh puts another text here for an item
	// that is bought.
	SetText(slot, "Image_Inactive/Text", LocalizationText("Text_Purchase"));
	// The name is captured by value, since the tap comes after the caller's string may be gone.
	OnTap(slot, "Image_Resource", [material] { Material_SimpleInfomation(material); });
	return Lobby().ResourceConditionSet(slot->Find("ResourceFrame"), kDiamonds, price);
}

// Zero or less means that the wait is over. The value goes on falling below zero, so callers test
// for <= 0.
double SecondsToPartAd() { return Player().PlayerData.StorePartAdsTime.SecondsSince(World::Get().Clock.UtcNow()); }

// It is enough that the component exists: without a selected tab Shop_Refresh draws nothing.
void RedrawOpenStore()
{
	if(Screen<Manager_Store>())
		Screen<Manager_Store>()->Shop_Refresh();
}

const FacilityScreen s_Screen("Store", {.start = [] { Screen<Manager_Store>()->Store_Start(); },
                                        .end = [] { return Screen<Manager_Store>()->Store_EndPresentation(); },
                                        .root = [] { return Screen<Manager_Store>()->RT_Store; }});
const RefreshTarget s_Answer(50, "Store", [](const std::string &) { RedrawOpenStore(); });
const TrueRecordsView s_TrueRecords(RedrawOpenStore);
const WindowClock s_Clock("Lobby_Store", [] { Screen<Manager_Store>()->ShowTimes(); });
const LobbyDots s_Dots([] {
	if(Screen<Manager_Store>())
		Screen<Manager_Store>()->Store_RedDotSetting();
});

} // namespace

void Manager_Store::Store_Start()
{
	OpenFacility("Store", RT_Store);
	// The write is queued only if SetMarker says yes, and it carries the very time that was set on
	// the device.
	if(const DateTime now = WriteTime(); SetMarker(kStoreMarker, now))
		QueueWrite(kMarkerWrite, {{"TargetIndex", kStoreMarker}, {"Time", now}});
	// Selecting the tab draws the goods, so it comes before the fade brings the screen into view.
	Shop_TypeClick(RT_Store->Find("Group_Type/Daily"));
	StartRoutine(FadeInFacility(RT_Store));
}

Routine Manager_Store::Store_EndPresentation()
{
	// The tab is let go in the callback given to the fade and not up front. Shop_TypeClick redraws
	// only when SwitchTab reports a switch, so a tab that stayed selected could keep the next
	// opening from drawing.
	return FadeOutFacility(RT_Store, {this, [this] { DropTab(RT_Store, RT_Shop_TypeSelect); }});
}

void Manager_Store::Shop_TypeClick(Obj Target)
{
	if(SwitchTab(RT_Store, RT_Shop_TypeSelect, Target))
		Shop_Refresh();
}

void Manager_Store::Shop_Refresh()
{
	// Answers and true records can ask for a redraw while no tab is selected, and then there is no
	// name to read.
	if(!RT_Shop_TypeSelect)
		return;
	if(RT_Shop_TypeSelect->GetName() == "Daily")
		Store_DailySetting();
	else
		Shop_ResourceRefresh();
}

void Manager_Store::Shop_ResourceRefresh()
{
	for(const auto &[row, subType] : kRows) {
		const Records<StorePackageStatus> packages = PackagesOf(subType);
		for(int place = 0; place < kOffersInRow; place++) {
			const Obj slot =
			        RT_Store->Find("Group_Resource/Scroll View/Content/Group_" + std::string(row) + "/" + Numbered(place));
			// With two packages the places 0 and 1 show and place 2 is hidden. The test below then
			// skips it, which keeps the index into the packages in range.
			slot->SetActive(place < std::ssize(packages));
			if(!slot->IsActiveSelf())
				continue;
			const Ref<StorePackageStatus> package = packages[size_t(place)];
			const std::string amount = Format(package->BaseComponentCount.at(0), "n0");
			SetPicture(slot, "Image_Resource", "ui_store", package->ResourceIndex);
			// ShowOffer's result picks the face. The purchase hangs on Image_Active alone, so an
			// offer the player can't pay has no purchase to tap.
			ShowFaces(slot, ShowOffer(slot, LocalizationText(package->Name, amount), package->BaseComponentIndex.at(0), amount,
			                          package->DiamondPrice));
			// The handler holds its own reference to the package, as the list it came from ends
			// with this pass of the loop.
			OnTap(slot, "Image_Active", [this, package] { Shop_ResourcePurchaseClick(*package); });
		}
	}
}

void Manager_Store::Shop_ResourcePurchaseClick(const StorePackageStatus &package)
{
	const DateTime now = WriteTime();
	// If the rule declines, nothing is sent, reported or shown. Otherwise the write repeats the
	// time the rule was given.
	if(!BuyPackage(package, now))
		return;
	SendAtOnce(kPackageWrite, {{"TargetIndex", package.Index}, {"PurchaseTime", now}});
	Manager_Playfab::Instance()->Firebase_ResourceProductPurchaseEvent(package);
	ShowPurchase("Store_ResourcePurchase", package.DiamondPrice);
}

void Manager_Store::Store_DailySetting()
{
	// The goods are marked as seen before the redraw, because Store_RedDotSetting looks for that
	// mark to decide on the red dots.
	if(SeeDailyGoods())
		QueueWrite(kSeenTodayWrite, {{"TargetType", "Daily"}, {"Target", kDailyGoodsMark}});
	Store_DailyRefresh();
}

void Manager_Store::Store_DailyRefresh()
{
	Store_RedDotSetting();
	for(int place = 0; place < kDailySlots; place++) {
		const Obj slot = RT_Store->Find("Group_Daily/" + Numbered(place));
		const Ref<DailyItemData> item = DailyItem(place);
		// A place without an item today has a null record and is hidden.
		slot->SetActive(item != nullptr);
		if(!item)
			continue;
		const std::string name = MaterialName(*FindIndex(Tables().MaterialStatusList, item->Index));
		const bool canPay = ShowOffer(slot, name, item->Index, "X " + Format(item->Count, "n0"), item->Price);
		ShowMaterialIcon(slot, "Image_Resource", item->Index);
		// A bought item shows its inactive face even if the player could pay again, and the text
		// on that face then says that it was purchased.
		ShowFaces(slot, canPay && !IsDailyItemBought(place));
		if(IsDailyItemBought(place))
			SetText(slot, "Image_Inactive/Text", LocalizationText("Text_Purchased"));
		OnTap(slot, "Image_Active", [this, slot] { Store_DailyPurchaseClick(slot); });
	}
}

void Manager_Store::Store_DailyPurchaseClick(Obj Slot)
{
	// The slot's number is the place of its item, both here and in the write.
	const int place = NumberOf(Slot);
	const DateTime now = WriteTime();
	if(!BuyDailyItem(place, now))
		return;
	SendAtOnce(kDailyItemWrite, {{"TargetSlot", place}, {"PurchaseTime", now}});
	Manager_Playfab::Instance()->Firebase_DailyProductPurchaseEvent(*DailyItem(place));
	Slot->Find<GainEffect>("Image_Resource/FX_UI_StorePurchase_Daily")->Play();
	ShowPurchase("Store_DailyPurchase", DailyItem(place)->Price);
}

// Both kinds of purchase end here, after the rule has agreed and the write was sent. The redraw
// measures the prices on the tab against the diamonds that are left.
void Manager_Store::ShowPurchase(const char *content, int price)
{
	ReportSpending(content, {{kDiamonds, price}});
	PlaySound("Button_Purchase");
	Toast("UI_Menu_Store_Purchase_Resource_Notice");
	ShowMailDot();
	Shop_Refresh();
}

void Manager_Store::Store_PartAdsClick()
{
	if(SecondsToPartAd() <= 0 && Manager_Ad::Instance()->isAdsReady("StorePart"))
		Lobby().AdsStart("StorePart");
}

void Manager_Store::Store_RedDotSetting() const
{
	// Until the goods are marked as seen, the store's button in the lobby and the tab both show a
	// dot. A part ad that can be watched lights only the lobby's dot here; its own dot is set in
	// ShowTimes.
	const bool areGoodsNew = !Player().LimitData.DailyLimit.LimitList.Contains(kDailyGoodsMark);
	Show(Lobby().RT_Lobby, "Group_Right/Store/Image_RedDot", areGoodsNew || SecondsToPartAd() <= 0);
	Show(RT_Store, "Group_Type/Daily/Image_RedDot", areGoodsNew);
}

void Manager_Store::ShowTimes() const
{
	const Obj daily = RT_Store->Find("Group_Daily");
	// With the daily group out of sight there is no timer to write, so the clock's call ends here.
	if(!daily->IsActive())
		return;
	// Counted from the last daily check: if that was at midnight, the timer reaches zero at 23:50.
	const DateTime newGoods = Player().LimitData.DailyLimit.LastCheckTime.AddMinutes(kGoodsMinutes);
	SetText(daily, "Text_Timer", DayClock(newGoods.SecondsSince(World::Get().Clock.UtcNow())));

	const Obj ad = daily->Find("Group_PartAds");
	const double wait = SecondsToPartAd();
	ShowFaces(ad, wait <= 0);
	Show(ad, "Image_RedDot", wait <= 0);
	SetText(ad, "Image_Inactive/Text", PlainClock(wait));
}
