/*
 * Sells more storage room for diamonds. A table has a row for ships, parts and crews, and the
 * functions look theirs up by the type string, so button, popup and toast take their texts and
 * pictures from one place. OfferStorage opens the popup through InventoryPurchaseSetting, whose
 * tap leads on to InventoryConfirm. That one buys, queues the write and draws the facility's
 * button again from the new room.
 */
#include "lobby/buildings/storage_purchase.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "core/records/goods.h"
#include "core/texts/texts.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/ships/item_lists.h"
#include "rules/storage.h"

class StoragePurchase : public Component {
public:
	Obj RT_InventoryPurchase;

	void InventoryPurchaseSetting(std::string Type);
	void InventoryConfirm(const std::string &Type);
};

COMPONENT(StoragePurchase, RT_InventoryPurchase)

namespace {

struct Storage {
	std::string_view type;
	std::string key; // of its title; "_Description", "_Notice" and "_Warning" follow
	const char *icon, *facility, *button;
	size_t (*listed)(const ItemLists &lists);
};

const Storage kStorages[] = {{"Ship", "UI_Menu_Port_01_Expansion_Warships", "Icon_Anchor", "Port",
                              "Group_Ship/Image_LimitPurchase", [](const ItemLists &lists) { return lists.SortShipList.size(); }},
                             {"Part", "UI_Menu_Port_02_Expansion_Equipment", "UI_Icon_Equipment_State_MainGun", "Port",
                              "Group_Part/Image_LimitPurchase", [](const ItemLists &lists) { return lists.SortPartList.size(); }},
                             {"Crew", "UI_Menu_Academy_02_Barracks", "Person", "Academy", "Group_CrewList/Image_LimitPurchase",
                              [](const ItemLists &lists) { return lists.SortCrewList.size(); }}};

// The result of the search is used unchecked, so the type must be exactly "Ship", "Part" or
// "Crew". A new kind of storage needs its row in the table first.
const Storage &StorageNamed(std::string_view type) { return *std::ranges::find(kStorages, type, &Storage::type); }

void ShowInFacility(const Storage &storage)
{
	// Without such a button in the facility there is nothing to draw, and the call does nothing.
	if(const Obj button = FacilityScreen::FindPart(storage.facility, storage.button))
		ShowStorage(button, storage.type);
}

const TrueRecordsView trueRecords([] {
	if(Manager_UI::Instance())
		std::ranges::for_each(kStorages, ShowInFacility);
});
const BackRow purchase(62, "InventoryPurchase", {.closes = "Popup_InventoryPurchase"});

} // namespace

void ShowStorage(const Obj &button, std::string_view type)
{
	const bool canGrow = CanStorageGrow(type);
	SetText(button, "Text_Limit", OutOf(int(StorageNamed(type).listed(*Screen<ItemLists>())), *StorageOf(type)));
	for(const char *part : {"Image_Icon", "Image_Frame"})
		SetColor(button, part, StaticFunction::White.WithAlpha(canGrow ? 1 : 0.25f));
	button->Get<Button>()->SetInteractable(canGrow);
}

void ToastNoRoom(std::string_view type) { Toast((StorageNamed(type).key + "_Warning").c_str()); }

void OfferStorage(const std::string &type)
{
	// Tested here too, not just through the greyed button, so no caller can open the popup for a
	// storage at its limit.
	if(!CanStorageGrow(type))
		return;
	PlaySound();
	Screen<StoragePurchase>()->InventoryPurchaseSetting(type);
}

void StoragePurchase::InventoryPurchaseSetting(std::string Type)
{
	const Storage &storage = StorageNamed(Type);
	const Obj popup = RT_InventoryPurchase->Find("Image_Popup");
	// The room before the purchase. With a room of 100 and a step of 10, the texts below would
	// tell of 100 and 110.
	const int room = *StorageOf(Type);
	SetText(popup, "Image_TopBG/Text_Title", LocalizationText(storage.key));
	SetText(popup, "Text_Description", LocalizationText(storage.key + "_Description", room, room + kStorageStep));
	SetPicture(popup, "Group_Room/Image_Icon", "ui_general", storage.icon);
	SetText(popup, "Group_Room/Text_CurValue", Format(room, "n0"));
	SetText(popup, "Group_Room/Text_NextValue", Format(room + kStorageStep, "n0"));
	ShowFaces(popup, ShowPrice(popup->Find("Resource"), {kDiamonds, kStoragePrice}));
	// The type is captured by value, because the tap comes after this function has returned and
	// its parameter is gone.
	OnTap(popup, "Image_Active", {this, [this, Type] { InventoryConfirm(Type); }});
	Lobby().OpenPopup("InventoryPurchase", RT_InventoryPurchase);
}

void StoragePurchase::InventoryConfirm(const std::string &Type)
{
	// The purchase comes first. If it is refused, nothing is queued, reported or announced, and
	// the popup stays open.
	if(!BuyStorage(Type, WriteTime()))
		return;
	QueueWrite(kStorageWrite, {{"TargetType", Type}});
	const Storage &storage = StorageNamed(Type);
	ReportSpending("InventoryPurchase", {{kDiamonds, kStoragePrice}});
	// Must follow the purchase: ShowStorage reads the room afresh and may now find the storage at
	// its limit.
	ShowInFacility(storage);
	Manager_Playfab::Instance()->AlarmPopup(storage.key + "_Notice");
	Lobby().BackButton();
}
