// Crews that are free to train or to retire, and a collection book that is read but for a few entries.

#include "engine/data/format.h"
#include "tools/tables/captain/captain.h"

namespace {

// The first of each kind is locked; these are second ones.
void HireSpareCrews(Captain &captain)
{
	for(const int crew : {2, 4, 5, 6})
		captain.Crew("Crew_" + Format(crew, "000")).Proficiency = 10 + crew;
}

void ReadBook(Captain &captain)
{
	constexpr std::string_view kUnseen[] = {"Destroyer_jp_Kagero", "Carrier_jp_Hosho", "SecondaryGun_002", "Crew_002"};
	Collection &book = captain.Player.CollectionData;
	for(const Records<CollectionStatus> *chapter : {&book.ShipCollection, &book.PartCollection, &book.CrewCollection})
		for(const Ref<CollectionStatus> &entry : *chapter) {
			entry->isOpen = std::ranges::count(kUnseen, entry->Index) == 0;
			entry->isReward = entry->isOpen && chapter == &book.ShipCollection;
		}
}

const CaptainAddition crews(HireSpareCrews), book(ReadBook);

} // namespace
