#pragma once

#include "core/game.h"
#include "engine/ui/controls.h"

// Binds the button at that path, in place of whatever it did for its last content.
inline void OnTap(const Obj &root, std::string_view path, Listener action)
{
	const Handle<Button> button = root->Find<Button>(path);
	button->RemoveAllListeners();
	button->AddListener(std::move(action));
}
