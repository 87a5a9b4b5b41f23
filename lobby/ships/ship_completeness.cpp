/*
 * Raises a ship's completeness through two stacked popups. Opening the first clears the price and
 * compares her present figures with those of a copy one step higher. Tapping the price slot opens
 * the picker, where a tap changes only m_Pick; confirming there copies it to
 * PerfectionResourceInstanceId, which the popup draws and finally pays with. That final confirm
 * applies the rule to the local ship first and queues the write only if it succeeds.
 */
#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "lobby/ships/ship_window.h"
#include "rules/resources.h"
#include "rules/ship.h"
#include "specs/calculate_ship.h"

using namespace StaticFunction;

// Raises the completeness of the ship in the ship window by one step. The popup shows what she gains; a picker
// above it asks what is paid: test reports, or one of her sister ships.
class ShipCompleteness : public Component {
public:
	void Ship_PerfectionClick();
	void Ship_PerfectionResourceSlotClick();
	// `price` is kTestReports or a sister's id. A second tap takes the pick back.
	void Ship_PerfectionResourceClick(std::string price);
	void Ship_PerfectionResourceConfirm();
	void SHip_PerfectionResourceRelease();
	void Ship_PerfectionConfirm();

private:
	Obj Popup() const { return Find("Popup_ShipPerfectionUpgrade"); }
	Obj Picker() const { return Find("Popup_ShipPerfectionUpgradeSelect"); }
	void Ship_PerfectionPopupRefresh() const;
	void ShowPrice() const;
	void Ship_PerfectionResourceListRefresh();
	void ShowPick() const;

	std::string PerfectionResourceInstanceId; // what the popup shows, and so what is paid; empty: nothing yet
	std::string m_Pick;                       // in the picker, until it is confirmed
};
COMPONENT(ShipCompleteness)
HANDLERS(ShipCompleteness, Ship_PerfectionClick, Ship_PerfectionResourceSlotClick, Ship_PerfectionResourceClick,
         Ship_PerfectionResourceConfirm, SHip_PerfectionResourceRelease, Ship_PerfectionConfirm)

namespace {

// The name is the one OpenPopup is called with, and .closes names the object that Popup() finds;
// the next row pairs with Picker() in the same way.
const BackRow s_Popup(38, "PerfectionPopup", {.closes = "Popup_ShipPerfectionUpgrade", .topBar = false});
const BackRow s_Picker(43, "PerfectionResourcePopup", {.closes = "Popup_ShipPerfectionUpgradeSelect", .topBar = false});

const Ref<PossessionShip> &Ship() { return Manager_UI::Instance()->Current_ShipData; }

struct Gain {
	const char *weapon, *stat; // as an effect names them
	std::string value;
};

// The order is fixed: Ship_PerfectionPopupRefresh writes entry i to the row numbered i and pairs
// two results by index, so a new gain needs a row at the same place.
std::vector<Gain> GainsOf(const O_ShipSpecStatus &ship)
{
	// An unused weapon gives a dash rather than dropping out, so later entries keep their rows.
	auto first = [](const auto &weapon, const auto &values) { return weapon.UseCheck ? Format(Nearest(values, 0), "n0") : "-"; };
	return {{"", "Survivability", Format(ship.Hull.Survivability, "n0")},
	        {"MainGun", "Damage", first(ship.MainGun, ship.MainGun.Damage)},
	        {"MainGun", "Penetration", first(ship.MainGun, ship.MainGun.Penetration)},
	        {"SecondaryGun", "Damage", first(ship.SecondaryGun, ship.SecondaryGun.Damage)},
	        {"SecondaryGun", "Penetration", first(ship.SecondaryGun, ship.SecondaryGun.Penetration)},
	        {"Torpedo", "Damage", first(ship.Torpedo, ship.Torpedo.Damage)},
	        {"", "TurretArmor", Format(ship.Hull.TurretArmor, "n0")},
	        {"", "BeltArmor", Format(ship.Hull.BeltArmor, "n0")},
	        {"", "DeckArmor", Format(ship.Hull.DeckArmor, "n0")}};
}

bool HasReports() { return ResourceCount(kTestReports) >= CompletenessPrice(*Ship()); }

void DrawReports(const Obj &card)
{
	if(const Ref<MaterialStatus> &reports = FindIndex(Tables().MaterialStatusList, kTestReports)) {
		SetPicture(card, "Image_Material", "ui_material", reports->ImageResource);
		SetText(card, "Image_Name/Text", MaterialName(*reports));
	}
	SetText(card, "Image_Count/Text_Cur", Format(ResourceCount(kTestReports), "n0"), HasReports() ? Blue : Red);
	SetText(card, "Image_Count/Text_Price", Format(CompletenessPrice(*Ship()), "n0"));
}

// The ship window steps through the sorted list, so that is put back afterwards.
Records<PossessionShip> SpareSisters()
{
	ItemLists &lists = *Screen<ItemLists>();
	// ShipSorting leaves its result in SortShipList, so the browsed order is copied before the
	// call overwrites it.
	Records<PossessionShip> browsed = lists.SortShipList;
	// Same Index as the ship but not her InstanceId: others of her kind, without herself.
	lists.ShipSorting({.UnlockCheck = true,
	                   .NoFleet = true,
	                   .EmptyShip = true,
	                   .Dismantle = true,
	                   .OnlyTarget = true,
	                   .TargetIndexList = {Ship()->Index},
	                   .IgnoreInstanceIdList = {Ship()->InstanceId}});
	return std::exchange(lists.SortShipList, std::move(browsed));
}

} // namespace

void ShipCompleteness::Ship_PerfectionClick()
{
	if(!CanRaiseCompleteness(*Ship()))
		return;
	PlaySound();
	// A price chosen at an earlier opening, perhaps for another ship, must not carry over.
	PerfectionResourceInstanceId.clear();
	Ship_PerfectionPopupRefresh();
	Manager_UI::Instance()->OpenPopup("PerfectionPopup", Popup());
}

void ShipCompleteness::Ship_PerfectionPopupRefresh() const
{
	const O_ShipSpecStatus &spec = *Manager_UI::Instance()->Current_ShipStatus->m_ShipSpecStatus;
	const Obj window = Popup()->Find("Image_Popup"), effect = window->Find("Group_Effect");
	SetText(window, "Image_TopBG/Text_Name", LocalizationText(spec.NameIndex));
	SetText(window, "Image_TopBG/Text_Level", LevelText(Ship()->Level));

	// Works on a copy, since raising the shared record itself would change the player's ship just
	// by looking. At completeness 2 the copy has 3, and its figures fill the Text_Next column.
	const auto raised = std::make_shared<PossessionShip>(*Ship());
	raised->Completeness++;
	O_CalculateShip preview;
	preview.SetData(raised);
	for(auto [path, tier] :
	    {std::pair{"Image_TopBG/Text_Cur", Ship()->Completeness}, {"Image_TopBG/Text_Next", raised->Completeness}})
		SetText(effect, path, GetCompleteness(tier), GetCompletenessColor(tier));

	const std::vector<Gain> now = GainsOf(spec), next = GainsOf(*preview.m_ShipSpecStatus);
	for(size_t i = 0; i < now.size(); i++) {
		const Obj row = effect->Find("Image_BG/" + Numbered(int(i)));
		SetText(row, "", StaticFunction::PartEffectDescription(now[i].weapon, now[i].stat, "", 0));
		SetText(row, "Text_Cur", now[i].value);
		SetText(row, "Text_Next", next[i].value);
	}
	ShowPrice();
}

void ShipCompleteness::ShowPrice() const
{
	const Obj requirements = Popup()->Find("Image_Popup/Group_Requirements"), price = requirements->Find("Group_Resource");
	// Looked up afresh in the player's list, so an id that is no longer there counts as no choice:
	// Group_Empty shows and the confirm is not live.
	const Ref<PossessionShip> &sister = FindInstance(Player().ShipList, PerfectionResourceInstanceId);
	const bool isReports = PerfectionResourceInstanceId == kTestReports, isChosen = sister || isReports;
	Show(price, "Group_Empty", !isChosen);
	Show(price, "Group_Material", isReports);
	Show(price, "Group_Ship", bool(sister));
	Show(price, "Release", isChosen);
	if(isReports)
		DrawReports(price->Find("Group_Material"));
	if(sister)
		ShipFrameSetting(price->Find("Group_Ship"), *sister, true);
	ShowFaces(requirements, isChosen);
}

void ShipCompleteness::SHip_PerfectionResourceRelease()
{
	PlaySound();
	PerfectionResourceInstanceId.clear();
	ShowPrice();
}

void ShipCompleteness::Ship_PerfectionConfirm()
{
	// The price is copied because the member is cleared before its last use. The report cost is
	// read before the raise, since it is worked out from the ship that RaiseCompleteness changes.
	const std::string price = PerfectionResourceInstanceId;
	const int reports = CompletenessPrice(*Ship());
	const DateTime now = WriteTime();
	if(!RaiseCompleteness(Ship(), price, now))
		return;
	// Only a raise that the rule accepted is queued, with the same time that the rule was given.
	QueueWrite(kCompletenessUp, {{"TargetInstanceId", Ship()->InstanceId}, {"TargetIndex", price}, {"StartTime", now}});
	PerfectionResourceInstanceId.clear();
	// When a sister was the price, she must also leave the list the ship window steps through, or
	// it could still step to her.
	std::erase_if(Screen<ItemLists>()->SortShipList, [&](const Ref<PossessionShip> &ship) { return ship->InstanceId == price; });

	Manager_Playfab &back = *Manager_Playfab::Instance();
	if(price == kTestReports)
		back.Firebase_ConsumeResource("Ship_Perfection", kTestReports, reports);
	Manager_UI::Instance()->ResourceRefresh();
	PlaySound("Button_Purchase");
	back.AlarmPopup("UI_Menu_Port_01_01_PerfectionUpgrade_Notice");
	Manager_UI::Instance()->BackButton();
	Screen<ShipWindow>()->Ship_ShipInfomationRefresh(Ship());
}

// --- The picker. It starts without a pick, and only its confirm hands one to the popup.

void ShipCompleteness::Ship_PerfectionResourceSlotClick()
{
	// Plays the tap sound and drops the earlier price, so leaving the picker without confirming
	// leaves the popup with none.
	SHip_PerfectionResourceRelease();
	Manager_UI::Instance()->OpenPopup("PerfectionResourcePopup", Picker());
	Ship_PerfectionResourceListRefresh();
}

void ShipCompleteness::Ship_PerfectionResourceListRefresh()
{
	// Cleared before the rows are drawn, because their draw function compares each sister with
	// m_Pick.
	m_Pick.clear();
	const Obj view = Picker()->Find("Image_Popup/ScrollView/Viewport");
	DrawReports(view->Find("MaterialSlot"));
	ShowRecords(
	        view->Find("Ships"), SpareSisters(),
	        [this](const Obj &cell, const PossessionShip &sister) {
		        ShipFrameSetting(cell, sister, true);
		        Show(cell, "Image_isSelect", sister.InstanceId == m_Pick);
	        },
	        [this](const Ref<PossessionShip> &sister) { Ship_PerfectionResourceClick(sister->InstanceId); });
	ShowPick();
}

void ShipCompleteness::Ship_PerfectionResourceClick(std::string price)
{
	PlaySound();
	// Tapping sister A twice leaves the pick empty; tapping B after A replaces A, so there is one
	// pick at most.
	m_Pick = price == m_Pick ? "" : price;
	ShowPick();
}

void ShipCompleteness::ShowPick() const
{
	const Obj window = Picker()->Find("Image_Popup");
	Show(window, "ScrollView/Viewport/MaterialSlot/Image_isSelect", m_Pick == kTestReports);
	RedrawList(window->Find("ScrollView/Viewport/Ships"));
	// Reports can be picked even when there are too few, but then the confirm stays dead; a sister
	// needs no such count.
	ShowFaces(window, m_Pick == kTestReports ? HasReports() : !m_Pick.empty());
}

void ShipCompleteness::Ship_PerfectionResourceConfirm()
{
	// The price is stored and drawn before the picker closes, so the popup below it is already up
	// to date.
	PerfectionResourceInstanceId = m_Pick;
	ShowPrice();
	Manager_UI::Instance()->BackButton();
}
