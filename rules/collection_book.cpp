/*
 * Reads the player's collection by chapter, tells which entries still call for attention, and pays
 * diamonds once for each discovered ship. The questions about news and numbers scan the chapter
 * anew each time, so they follow the entries' flags without any counter to keep in step.
 */
#include "rules/collection_book.h"

#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/resources.h"

namespace {

// An entry has only the ship's index, which names her class. The first word that fits counts.
std::string_view CategoryOf(const CollectionStatus &ship)
{
	constexpr std::pair<const char *, const char *> kWords[] = {
	        {"BattleShip", "BB"}, {"Cruiser", "CL"}, {"Destroyer", "DD"}, {"Carrier", "CV"}};
	for(const auto &[word, category] : kWords)
		if(ship.Index.find(word) != std::string::npos)
			return category;
	// A ship that fits no word belongs to no category: she is missing from the counts by category,
	// yet still counts as news for the whole chapter.
	return "";
}

} // namespace

const Records<CollectionStatus> &BookChapter(std::string_view type)
{
	// Gives an unknown type an empty chapter that outlives the call, as a reference is returned.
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
	// Parts and crew are settled once opened; a ship also needs her reward claimed, so one that is
	// claimed but unopened remains news.
	return !entry.isOpen || (type == "WarShip" && !entry.isReward);
}

bool HasBookNews(std::string_view type)
{
	return std::ranges::any_of(BookChapter(type), [&](const auto &entry) { return IsNews(type, *entry); });
}

bool HasBookNews() { return HasBookNews("WarShip") || HasBookNews("Part") || HasBookNews("Crew"); }

int DiscoveredShips(std::string_view category)
{
	return int(std::ranges::count_if(BookChapter("WarShip"), [&](const auto &ship) { return CategoryOf(*ship) == category; }));
}

bool HasShipNews(std::string_view category)
{
	return std::ranges::any_of(BookChapter("WarShip"),
	                           [&](const auto &ship) { return CategoryOf(*ship) == category && IsNews("WarShip", *ship); });
}

bool ClaimDiscovery(std::string_view ship, DateTime utcNow)
{
	const Ref<CollectionStatus> entry = BookEntry("WarShip", ship);
	if(!entry || entry->isReward)
		return false;
	// The entry is shared with the book, so this marks the record itself and a second claim is
	// refused above.
	entry->isReward = true;
	ChangeResource(ResourceStack(kDiamonds), kDiscoveryDiamonds, false, utcNow);
	return true;
}
