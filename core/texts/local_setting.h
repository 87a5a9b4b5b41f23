#pragma once
// The texts that are packaged with the game and shown before the sign-in.

#include "core/kit/sheet_types.h"
#include "core/records/story.h"

class LocalSetting : public SheetTypes {
public:
	// The one that comes with the game, read when it is first asked for.
	static const LocalSetting &Packaged();

	const Localizing_ClientData *Find(std::string_view key) const;

	Records<Localizing_ClientData> Localizing_ClientList;
};
