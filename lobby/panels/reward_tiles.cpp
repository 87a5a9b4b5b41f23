/*
 * Fills a reward tile with its goods and makes it answer a tap, and separately marks it as
 * claimable or claimed.
 */
#include "lobby/panels/reward_tiles.h"

#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/prices.h"

void ShowRewardToLookAt(const Obj &tile, const std::string &material, int count)
{
	ShowGoods(tile, {material, count});
	OnTap(tile, "", [material] { Material_SimpleInfomation(material); });
}

void ShowClaim(const Obj &tile, bool isClaimable, bool isClaimed)
{
	// A claimed tile loses the mark even while isClaimable still holds.
	Show(tile, "Image_isSelect", isClaimable && !isClaimed);
	Show(tile, "Image_Cover", isClaimed);
}
