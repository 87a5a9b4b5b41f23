#include "lobby/panels/reward_tiles.h"

#include "core/kit/gain_effect.h"
#include "core/kit/on_tap.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "specs/ship_spec.h"

void ShowReward(const Obj &tile, const std::string &material, int count)
{
	ShowMaterialIcon(tile, "Image_Icon", material);
	SetText(tile, "Text", Format(count, "n0"));
}

void ShowRewardToLookAt(const Obj &tile, const std::string &material, int count)
{
	ShowReward(tile, material, count);
	OnTap(tile, "", [material] { Material_SimpleInfomation(material); });
}

void ShowClaim(const Obj &tile, bool isClaimable, bool isClaimed)
{
	Show(tile, "Image_isSelect", isClaimable && !isClaimed);
	Show(tile, "Image_Cover", isClaimed);
}

void PlayEffect(const Obj &root, std::string_view path) { root->Find<GainEffect>(path)->Play(); }

void ShowMailDot() { Show(Lobby().RT_Lobby, "Group_Right/Mail/Image_RedDot", !Player().MailDataList.empty()); }
