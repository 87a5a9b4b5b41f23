/*
 * Lists the ships in Screen<ItemLists>()->SortShipList and keeps the picked ship's id in the
 * caller's string; a tap changes that string, tells the caller, and then faces and cells are
 * redrawn from it.
 */
#include "lobby/ships/ship_picker.h"

#include "core/kit/elements.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"

void ShowShipPicker(const Obj &popup, std::string &picked, SecondTap secondTap, Listener onChange)
{
	const Obj window = popup->Find("Image_Popup"), list = window->Find("ScrollView");
	picked.clear();
	ShowFaces(window, false);
	ShowRecords(
	        list, Screen<ItemLists>()->SortShipList,
	        [&picked](const Obj &cell, const PossessionShip &ship) {
		        ShipFrameSetting(cell, ship, true);
		        Show(cell, "Image_isSelect", ship.InstanceId == picked);
	        },
	        [=, &picked](const Ref<PossessionShip> &ship) {
		        if(picked == ship->InstanceId && secondTap == SecondTap::Keeps)
			        return;
		        // Written before onChange runs, so the caller's handler already sees the new id.
		        picked = picked == ship->InstanceId ? "" : ship->InstanceId;
		        onChange();
		        ShowFaces(window, !picked.empty());
		        RedrawList(list);
	        });
}
