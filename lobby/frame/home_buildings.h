#pragma once

#include <span>

#include "core/game.h"

struct HomeBuilding {
	const char *type;
	const char *title;   // the key of its name
	const char *label;   // below the lobby home's "Group_Center"
	const char *model;   // below the harbour; "_Level01" to "_Level03" and "_Upgrade" follow
	const char *anchor;  // where the label points, below the harbour
	bool always = false; // stands from the first day

	std::string ModelAt(int level) const; // its name among the harbour's models
};
std::span<const HomeBuilding> HomeBuildings();
const HomeBuilding *FindHomeBuilding(std::string_view type); // null for what is no building

// The supplies that come in each hour, over the naval command. A perk may have raised them since the home was last seen.
void ShowSupplyRate(const Object &home);
// Every screen shows the same width of the home port, whatever its shape.
void FitHarbour(const Object &port);
