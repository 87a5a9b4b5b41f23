#include "rules/collection_book.h"

#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/resources.h"

const Records<CollectionStatus> &BookChapter(std::string_view type)
{
	static const Records<CollectionStatus> none;
	const Collection &book = Player().CollectionData;
	return type == "WarShip" ? book.ShipCollection
	       : type == "Part"  ? book.PartCollection
	       : type == "Crew"  ? book.CrewCollection
	                         : none;
}

Ref<CollectionStatus> BookEntry(std::string_view type, std::string_view index) { return FindIndex(BookChapter(type), index); }

bool IsNews(std::string_view type, const CollectionStatus &entry)
{
	return !entry.isOpen || (type == "WarShip" && !entry.isReward);
}

bool HasBookNews(std::string_view type, std::string_view word)
{
	return std::ranges::any_of(BookChapter(type), [&](const Ref<CollectionStatus> &entry) {
		return IsNews(type, *entry) && entry->Index.find(word) != std::string::npos;
	});
}

bool HasBookNews() { return HasBookNews("WarShip") || HasBookNews("Part") || HasBookNews("Crew"); }

bool ClaimDiscovery(std::string_view ship, DateTime utcNow)
{
	const Ref<CollectionStatus> entry = BookEntry("WarShip", ship);
	if(!entry || entry->isReward)
		return false;
	entry->isReward = true;
	ChangeResource(ResourceStack("Resource_002"), kDiscoveryDiamonds, false, utcNow);
	return true;
}
