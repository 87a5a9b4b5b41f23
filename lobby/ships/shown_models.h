#pragma once
// Ships and their flags on the lobby's stages. A model is made when it is first shown, and waits in its container for
// the next time.

#include "core/game.h"

// The container's child of that name, made now if it is asked for the first time; none if there is no such ship.
Obj FetchShip(Object &container, const std::string &model);

// Hangs the pieces of a signal set or an ensign on the points "Pos1", "Pos2" and so on of a ship's mount. Those that
// hung there go back into their set; an empty name does only that.
void HangFlags(Object &container, Object &mount, const std::string &name);
