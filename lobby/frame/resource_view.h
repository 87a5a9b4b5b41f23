#pragma once
// A counter outside the top bar that shows one of the player's resources too. Whoever has one
// announces where it lies, and it follows every redraw of the bar:
//
//     const ResourceView supplies(kSupplies, [] { return FacilityScreen::FindPart("Battle", kCounter); });
//
// Its "Text" shows the count, and its "Image_FG", if it has one, how full the port's store is.

#include "core/game.h"

class ResourceView {
public:
	ResourceView(const char *resource, Obj (*counter)()); // none while its screen is not there

	static void RefreshAll();

	// These need no lobby.
	static void Draw(const Object &counter, std::string_view resource);
	static void DrawPrice(const Object &price, std::string_view resource, int amount, bool canPay); // the card "price"
};
