/*
 * Fills a scroll list with a cell for each consumable, where the number in a cell's name is its
 * row in the table.
 */
#include "facilities/production/consumable_shelf.h"

#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "engine/data/format.h"
#include "lobby/equipment/cards.h"
#include "rules/resources.h"
#include "rules/workshops.h"

void ShowConsumables(const Obj &group)
{
	const Obj content = group->Find("Scroll View/Content");
	ShowMarks(content, "", int(Tables().ConsumableStatusList.size()));
	for(const Obj &cell : content->Children()) {
		// Cells that are switched off are passed over, since their numbers may lie beyond the
		// table, where ConsumableAt would throw.
		if(!cell->IsActiveSelf())
			continue;
		const ConsumableStatus &consumable = ConsumableAt(cell);
		SetPicture(cell, "Image_Icon", "ui_material", consumable.ResourceIndex);
		SetText(cell, "Text_Level", LevelText(LevelOfConsumable(consumable.Index)));
		SetText(cell, "Text_Count", Format(ResourceCount(consumable.Index), "n0"));
	}
}

const ConsumableStatus &ConsumableAt(const Obj &cell) { return *Tables().ConsumableStatusList.at(size_t(NumberOf(cell))); }
