/*
 * Turns a stored player picture into its two sprites, looking each part up in the emblem table and
 * then in the "ui_player" images.
 */
#include "lobby/frame/player_picture.h"

#include "core/kit/manager_bundle_data.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "rules/naval_command.h"

namespace {

Sprite PictureOf(const std::string &index, const char *fallback)
{
	// The fallback names an image, not a table row, so it needs no second lookup.
	const Ref<PlayerEmblemStatus> &row = FindIndex(Tables().PlayerEmblemStatusList, index);
	return Manager_BundleData::Instance()->GetImage("ui_player", row ? row->EmblemIndex : fallback);
}

} // namespace

Sprite PlayerFramePicture(const std::string &stored) { return PictureOf(PlayerIcon(stored).Frame, "Emblem_Frame_00_Bronze"); }

Sprite PlayerEmblemPicture(const std::string &stored)
{
	return PictureOf(PlayerIcon(stored).Emblem, "Emblem_Category_Fleet_00_Junior");
}
