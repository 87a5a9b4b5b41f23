/*
 * Fills the widgets that several screens share: amounts of goods, prices, cells of consumables and
 * a list from which one ship is picked. The functions keep nothing themselves; the picker writes
 * its choice into the caller's string.
 */
#include "facilities/production/works.h"

#include "lobby/equipment/cards.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "rules/workshops.h"

void ShowGoods(const Obj &entry, const ResourcePrice &goods)
{
	ShowMaterialIcon(entry, "Image_Icon", goods.Index);
	SetText(entry, "Text", Format(goods.Count, "n0"));
}

bool ShowPrices(const Obj &group, const Price &price)
{
	bool canPay = true;
	// Written with &= and not &&, so the remaining parts are drawn even after one that cannot be
	// paid.
	for(size_t i = 0; i < price.size(); i++)
		canPay &= ShowPrice(group->Find("Resource_" + Numbered(int(i))), price[i]);
	return canPay;
}

void ShowConsumables(const Obj &group)
{
	const Obj content = group->Find("Scroll View/Content");
	ShowMarks(content, "", int(Tables().ConsumableStatusList.size()));
	for(const Obj &cell : content->Children()) {
		// Cells not in use may carry numbers beyond the table, for which ConsumableAt would throw.
		if(!cell->IsActiveSelf())
			continue;
		const ConsumableStatus &consumable = ConsumableAt(cell);
		SetPicture(cell, "Image_Icon", "ui_material", consumable.ResourceIndex);
		SetText(cell, "Text_Level", LevelText(LevelOfConsumable(consumable.Index)));
		SetText(cell, "Text_Count", Format(ResourceCount(consumable.Index), "n0"));
	}
}

const ConsumableStatus &ConsumableAt(const Obj &cell) { return *Tables().ConsumableStatusList.at(size_t(NumberOf(cell))); }

void ShowShipPicker(const Obj &popup, std::string &picked, bool canUnpick)
{
	const Obj window = popup->Find("Image_Popup"), list = window->Find("ScrollView");
	// Emptied before the list is drawn, as each cell compares itself with it.
	picked.clear();
	ShowFaces(window, false);
	ShowRecords(
	        list, Screen<ItemLists>()->SortShipList,
	        [&picked](const Obj &cell, const PossessionShip &ship) {
		        ShipFrameSetting(cell, ship, true);
		        Show(cell, "Image_isSelect", ship.InstanceId == picked);
	        },
	        [=, &picked](const Ref<PossessionShip> &ship) {
		        picked = canUnpick && picked == ship->InstanceId ? "" : ship->InstanceId;
		        ShowFaces(window, !picked.empty());
		        RedrawList(list);
	        });
}
