// The naval command's emblems and perks, and the collection book. The device works all of it
// out itself, so no answer carries records.

#include "rules/collection_book.h"
#include "rules/naval_command.h"
#include "services/embedded/write_handler.h"

namespace {

const WriteHandler iconPurchase(kIconPurchaseWrite, [](WriteCall &write) {
	write.Require(BuyIcon(write.Text("EmblemIndex"), write.Now), "the emblem can't be had");
});

const WriteHandler iconChange(kIconChangeWrite, [](WriteCall &write) {
	write.Require(WearIcon(PlayerIcon(write.Text("EmblemString"))), "no frame and emblem of the player's");
});

const WriteHandler warEffort(kWarEffortWrite, [](WriteCall &write) {
	write.Require(ResearchPerk(write.Text("TargetIndex"), write.Time("StartTime")), "the perk can't be researched");
});

const WriteHandler bookOpen(kBookOpenWrite, [](WriteCall &write) {
	const Ref<CollectionStatus> entry = BookEntry(write.Text("Type"), write.Text("Index"));
	write.Require(entry != nullptr, "not discovered");
	entry->isOpen = true;
});

const WriteHandler bookReward(kBookRewardWrite, [](WriteCall &write) {
	write.Require(ClaimDiscovery(write.Text("Index"), write.Now), "not discovered, or paid already");
});

} // namespace
