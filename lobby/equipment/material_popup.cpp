/*
 * Shows one material and lets the player upgrade, exchange, break up or open it.
 * Current_MaterialStatus, set by a click on a material or by LobbyWreckUse, is what the handlers
 * work on. For a trade, OpenAction starts the counter, the refresh handlers show the figures for
 * its count, and Confirm makes the trade and queues the write. Opening has no counter: UseAtOnce
 * pays the price and sends the write directly. Both ways end by drawing the popup again and
 * telling the other screens.
 */
#include "lobby/equipment/material_popup.h"

#include "backend/manager_ad.h"
#include "backend/send_at_once.h"
#include "core/kit/count_picker.h"
#include "core/kit/elements.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_change.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "rules/materials.h"

COMPONENT(MaterialPopup)
HANDLERS(MaterialPopup, LobbyWreckUse, Material_UpgradePopup, Material_UpgradeResourceRefresh, Material_UpgradeConfirm,
         Material_UsePopup, Material_UseResourceRefresh, Material_UseConfirm, Material_ExchangePopup,
         Material_ExchangeResourceRefresh, Material_ExchangeConfirm)

// One of the popups that ask how often.
struct MaterialPopup::Action {
	const char *Window;
	// Called anew for each drawing and again on confirming, so no trade is kept from the time the
	// popup opened.
	Trade (*TradeOf)(const MaterialStatus &material);
	WriteKind Write;
	const char *Content; // for the analytics
	const char *Notice;
};

namespace {

constexpr const char *kInformation = "MaterialInfomation";
constexpr MaterialPopup::Action kUpgrade{"MaterialUpgrade", UpgradeOf, kMaterialUpgradeWrite, "Material_Upgrade",
                                         "UI_Menu_Port_03_Resource_Upgrade_Notice"};
constexpr MaterialPopup::Action kBreakUp{"MaterialUse", BreakUpOf, kMaterialUseWrite, "Material_Use",
                                         "UI_Menu_Port_03_Resource_Use_Notice"};
constexpr MaterialPopup::Action kExchange{"MaterialExchange", ExchangeOf, kMaterialExchangeWrite, "Material_Exchange",
                                          "UI_Menu_Port_03_Resource_Exchange_Notice"};

const BackRow s_BreakUpOverLobby(0, kBreakUp.Window, {.closes = "Popup_MaterialUse"});
const BackRow s_Information(57, kInformation, {.closes = "Popup_MaterialInfomation"});
const BackRow s_Upgrade(59, kUpgrade.Window, {.closes = "Popup_MaterialUpgrade"});
const BackRow s_BreakUp(60, kBreakUp.Window, {.closes = "Popup_MaterialUse"});
const BackRow s_Exchange(61, kExchange.Window, {.closes = "Popup_MaterialExchange"});

const AdSlot s_BoxOpen(
        "BoxOpen", 1, "BoxOpenAdsView", [](const std::string &window) { return window == "Lobby_Port_MaterialInfomation"; },
        [](double) {
	        // The popup is looked up when the callback runs, and nothing happens if there is none.
	        // True asks for the price that applies with an ad.
	        if(const Handle<MaterialPopup> popup = Screen<MaterialPopup>())
		        popup->UseAtOnce(true);
        });

void ShowCard(const Obj &card, std::string_view material, std::string count)
{
	// Without a row the frame stays as it is, but the count is still written.
	if(const Ref<MaterialStatus> &row = FindIndex(Tables().MaterialStatusList, material))
		MaterialFrameSetting(card, *row);
	SetText(card, "Text_Count", std::move(count));
}

// The card with the stock that a change would leave.
void ShowStock(const Obj &card, std::string_view material, int change = 0)
{
	// A change of -3 on a stock of 10 shows 7. The stock itself is not touched.
	ShowCard(card, material, Format(ResourceCount(material) + change, "n0"));
}

void ShowSpent(const Obj &card, const ResourcePrice &spent)
{
	ShowCard(card, spent.Index, OutOf(spent.Count, ResourceCount(spent.Index)));
}

} // namespace

void MaterialPopup::Material_MaterialClick(const MaterialData &materialData)
{
	const Ref<MaterialStatus> &row = FindIndex(Tables().MaterialStatusList, materialData.Index);
	if(!row)
		return;
	PlaySound();
	// Set before the refresh below, which reads the material from here and not from an argument.
	Current_MaterialStatus = row;
	Lobby().OpenPopup(kInformation, Window(kInformation)->GetParent());
	Material_MaterialPopupRefresh();
}

void MaterialPopup::Material_MaterialPopupRefresh() const
{
	const Obj window = Window(kInformation), use = window->Find("Group_Use"), exchange = window->Find("Group_Exchange");
	const MaterialStatus &material = *Current_MaterialStatus;
	SetText(window, "Image_TopBG/Text", MaterialName(material));
	SetText(window, "Text_Description", MaterialDescription(material));
	ShowStock(window->Find("MaterialSlot"), material.Index);

	// A trade that spends nothing is one this material does not have, and its group is hidden. A
	// trade that exists but cannot be made now has a Most of 0: the exchange stays visible with
	// its inactive face.
	Show(window, "Group_Upgrade", !UpgradeOf(material).Spends.empty());
	exchange->SetActive(!ExchangeOf(material).Spends.empty());
	ShowFaces(exchange, ExchangeOf(material).Most > 0);
	Show(window, "Group_Ads", NeedsKey(material));
	ShowFaces(window->Find("Group_Ads"), CanPay(OpeningPrice(material, true)));
	use->SetActive(!material.Interaction.empty());
	// Reads the states set just above, so it must stay below both SetActive calls.
	Show(window, "Group_None", !use->IsActiveSelf() && !exchange->IsActiveSelf() && material.ComposeIndex.empty());
	if(!use->IsActiveSelf())
		return;
	const Price opening = OpeningPrice(material, false);
	// The widget names what is used up: the key for a material that needs one, otherwise the
	// material itself.
	ShowPrice(use->Find("ResourceFrame"), {NeedsKey(material) ? material.Interaction : material.Index, material.UseableCount});
	// Without an opening price the button stands for breaking up, so it depends on how often that
	// can be done.
	ShowFaces(use, opening.empty() ? BreakUpOf(material).Most > 0 : CanPay(opening));
}

// --- The popups that ask how often. Their figures are of one time at least, so that a lack shows.

void MaterialPopup::OpenAction(const std::string &name, const Trade &trade)
{
	PlaySound();
	Lobby().OpenPopup(name, Window(name)->GetParent());
	Window(name)->Find<CountPicker>("Count")->Start(trade.Most);
}

int MaterialPopup::CountIn(const std::string &name) const
{
	// The counter can stand at 0 when nothing can be traded; the figures are then those of one.
	// Confirm gets the same 1, so it relies on MakeTrade to refuse.
	return std::max(Window(name)->Find<CountPicker>("Count")->Count(), 1);
}

void MaterialPopup::Confirm(const Action &action)
{
	// Worked out before MakeTrade changes the stock and used again below, so the reports name what
	// was really traded.
	const Trade trade = action.TradeOf(*Current_MaterialStatus);
	const int count = CountIn(action.Window);
	if(!MakeTrade(trade, count, WriteTime()))
		return;
	QueueWrite(action.Write, {{"TargetIndex", Current_MaterialStatus->Index}, {"Count", count}, {"StartTime", WriteTime()}});
	ReportSpending(action.Content, trade.Times(count).Spends);
	ReportGain(action.Content, trade.Times(count).Gains);
	PlaySound("Button_Purchase");
	Toast(action.Notice);
	// The question is still open here. Tell goes down the path from it until it finds a window
	// with a redraw for materials.
	ItemChange::Tell(Changed::Materials);
	Material_MaterialPopupRefresh();
	Lobby().BackButton();
}

void MaterialPopup::Material_UpgradePopup() { OpenAction(kUpgrade.Window, UpgradeOf(*Current_MaterialStatus)); }

void MaterialPopup::Material_UpgradeResourceRefresh()
{
	const Obj window = Window(kUpgrade.Window);
	const Trade trade = UpgradeOf(*Current_MaterialStatus).Times(CountIn(kUpgrade.Window));
	// The order of Spends counts: the first entry goes to the price widget, the second is the
	// material on the card "Before". at() throws if either is absent, so this may only run for a
	// material that has an upgrade.
	ShowPrice(window->Find("Resource"), trade.Spends.at(0));
	ShowSpent(window->Find("Before"), trade.Spends.at(1));
	ShowStock(window->Find("After"), trade.Gains.at(0).Index, trade.Gains.at(0).Count);
	ShowFaces(window, CanPay(trade.Spends));
}

void MaterialPopup::Material_UpgradeConfirm() { Confirm(kUpgrade); }

void MaterialPopup::Material_ExchangePopup() { OpenAction(kExchange.Window, ExchangeOf(*Current_MaterialStatus)); }

void MaterialPopup::Material_ExchangeResourceRefresh()
{
	const Obj window = Window(kExchange.Window);
	const Trade trade = ExchangeOf(*Current_MaterialStatus).Times(CountIn(kExchange.Window));
	const ResourcePrice &given = trade.Spends.at(0), &taken = trade.Gains.at(0);
	// The stock is shown as the exchange would leave it: giving 20 of 50 shows 30.
	ShowStock(window->Find("Before"), given.Index, -given.Count);
	ShowStock(window->Find("After"), taken.Index, taken.Count);
	SetText(window, "Text_Given", Format(-given.Count, "n0"));
	// Format writes the minus of a negative number by itself, but a plus has to be added.
	SetText(window, "Text_Taken", "+" + Format(taken.Count, "n0"));
	ShowFaces(window, trade.Most > 0);
}

void MaterialPopup::Material_ExchangeConfirm() { Confirm(kExchange); }

void MaterialPopup::LobbyWreckUse()
{
	// No material need have been clicked before this, so the wreck is chosen here. Its row must
	// exist, for Material_UsePopup reads it without a test.
	Current_MaterialStatus = FindIndex(Tables().MaterialStatusList, kWreck);
	Material_UsePopup();
}

void MaterialPopup::Material_UsePopup()
{
	const Trade trade = BreakUpOf(*Current_MaterialStatus);
	// Only a break-up that can be made at least once asks for a count. Otherwise the material is
	// opened at once, if it has a price for that.
	if(trade.Most > 0)
		OpenAction(kBreakUp.Window, trade);
	else
		UseAtOnce(false);
}

void MaterialPopup::Material_UseResourceRefresh()
{
	const Obj window = Window(kBreakUp.Window);
	const Trade trade = BreakUpOf(*Current_MaterialStatus).Times(CountIn(kBreakUp.Window));
	ShowSpent(window->Find("MaterialSlot"), trade.Spends.at(0));
	// The gains fill the numbered rows in the order of the trade, so the first goes to "00".
	for(size_t i = 0; i < trade.Gains.size(); i++)
		SetText(window->Find(Numbered(int(i))), "Text", Format(trade.Gains[i].Count, "n0"));
	ShowFaces(window, trade.Most > 0);
}

void MaterialPopup::Material_UseConfirm() { Confirm(kBreakUp); }

void MaterialPopup::UseAtOnce(bool isAds)
{
	// An ad can end before any material was chosen, hence the test for none. An empty price stops
	// the method, as there is nothing to open this way.
	const Price price = Current_MaterialStatus ? OpeningPrice(*Current_MaterialStatus, isAds) : Price();
	// Pay comes last in the test and before the write, so a refused payment sends and reports
	// nothing.
	if(price.empty() || !Pay(price, WriteTime()))
		return;
	WriteValues values{{"TargetIndex", Current_MaterialStatus->Index}, {"Count", 1}, {"StartTime", WriteTime()}};
	// Only a material with a key can be opened by an ad instead, so only its write says which way
	// was taken.
	if(NeedsKey(*Current_MaterialStatus))
		values.emplace_back("isAds", isAds);
	values.emplace_back("RefreshTarget", "DockyardDaily");
	SendAtOnce(kMaterialUseWrite, values);
	ReportSpending(kBreakUp.Content, price);
	Material_MaterialPopupRefresh();
	ItemChange::Tell(Changed::Materials);
}
