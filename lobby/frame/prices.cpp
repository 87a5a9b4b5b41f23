/*
 * Fills price and goods widgets from resource names and counts, and reports to analytics what was
 * paid or gained. Nothing here changes what the player owns.
 */
#include "lobby/frame/prices.h"

#include "backend/game_client.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "lobby/frame/lobby.h"

bool ShowPrice(const Obj &widget, const ResourcePrice &price)
{
	return Lobby().ResourceConditionSet(widget, std::string(price.Index), price.Count);
}

void ShowMaterialIcon(const Obj &root, const char *path, std::string_view material)
{
	// A material without a row leaves the picture as it was.
	if(const Ref<MaterialStatus> &row = FindIndex(Tables().MaterialStatusList, material))
		SetPicture(root, path, "ui_material", row->ImageResource);
}

void ShowGoods(const Obj &entry, const ResourcePrice &goods)
{
	ShowMaterialIcon(entry, "Image_Icon", goods.Index);
	SetText(entry, "Text", Format(goods.Count, "n0"));
}

bool ShowPrices(const Obj &group, const Price &price)
{
	bool canPay = true;
	// The &= has no short circuit, so each widget is filled even after one price proves too high.
	// An empty price counts as payable.
	for(size_t i = 0; i < price.size(); i++)
		canPay &= ShowPrice(group->Find("Resource_" + Numbered(int(i))), price[i]);
	return canPay;
}

void ReportSpending(const char *content, const Price &price)
{
	for(const ResourcePrice &part : price)
		Client().Firebase_ConsumeResource(content, std::string(part.Index), part.Count);
	// Once after the loop, since one refresh covers all the parts.
	Lobby().ResourceRefresh();
}

void ReportGain(const char *content, const Price &gain)
{
	for(const ResourcePrice &part : gain)
		Client().Firebase_GetResource(content, std::string(part.Index), part.Count);
	Lobby().ResourceRefresh();
}
