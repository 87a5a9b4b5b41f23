#include "rules/storage.h"

#include "core/records/in_force.h"
#include "core/records/player_records.h"

int *StorageOf(std::string_view type)
{
	PlayerData &player = Player().PlayerData;
	return type == "Ship"   ? &player.ShipInventory
	       : type == "Part" ? &player.PartInventory
	       : type == "Crew" ? &player.CrewInventory
	                        : nullptr;
}

int StorageLimit(std::string_view type) { return type == "Part" ? 240 : 120; }
