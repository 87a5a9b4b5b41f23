#include "rules/storage.h"

#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "rules/price.h"

int *StorageOf(std::string_view type)
{
	PlayerData &player = Player().PlayerData;
	return type == "Ship"   ? &player.ShipInventory
	       : type == "Part" ? &player.PartInventory
	       : type == "Crew" ? &player.CrewInventory
	                        : nullptr;
}

int StorageLimit(std::string_view type) { return type == "Part" ? 240 : 120; }

bool CanStorageGrow(std::string_view type) { return StorageOf(type) && *StorageOf(type) < StorageLimit(type); }

bool BuyStorage(std::string_view type, DateTime utcNow)
{
	if(!CanStorageGrow(type) || !Pay({{kDiamonds, kStoragePrice}}, utcNow))
		return false;
	*StorageOf(type) += kStorageStep;
	return true;
}
