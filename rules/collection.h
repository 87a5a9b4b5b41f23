#pragma once
// The collection book lists what the player has ever had.

#include "core/records/lookup.h"
#include "core/records/player.h"

inline void Discover(Records<CollectionStatus> &collection, const std::string &index)
{
	if(!FindIndex(collection, index))
		collection.push_back(std::make_shared<CollectionStatus>(CollectionStatus{index}));
}
