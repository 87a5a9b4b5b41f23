// What is done for one ship: her lock, her completeness, her dress, and the orders that she or her fleet follows.

#include "rules/ship.h"
#include "core/records/lookup.h"
#include "rules/items.h"
#include "rules/tactics.h"
#include "services/embedded/write_handler.h"

namespace {

// The handlers dereference the result at once, so the lookup and its check belong together. The
// key is a parameter because writes name the ship differently.
Ref<PossessionShip> ShipOf(const WriteCall &write, const char *key = "TargetID")
{
	Ref<PossessionShip> ship = FindShip(write.Text(key));
	write.Require(bool(ship), "no such ship");
	return ship;
}

FleetData &FleetOf(const WriteCall &write)
{
	// A negative number becomes a huge size_t here, so the one comparison below refuses -1 as well
	// as an index past the end. The slot itself can be empty, which is refused too.
	const size_t fleet = size_t(write.Number("TargetFleet"));
	write.Require(fleet < write.Player.FleetDataList.size() && write.Player.FleetDataList[fleet], "no such fleet");
	return *write.Player.FleetDataList[fleet];
}

const WriteHandler lock(kShipLock, [](WriteCall &write) { ShipOf(write)->isLock = write.Flag("isLock"); });

const WriteHandler completeness(kCompletenessUp, [](WriteCall &write) {
	// This write carries the ship's id under "TargetInstanceId", not under the default "TargetID".
	write.Require(RaiseCompleteness(ShipOf(write, "TargetInstanceId"), write.Text("TargetIndex"), write.Time("StartTime")),
	              "she is complete, or the price can't be paid");
});

const WriteHandler purchase(kCamouflagePurchase, [](WriteCall &write) {
	write.Require(BuyDress(write.Text("TargetIndex"), write.Text("TargetCamouflage"), write.Time("StartTime")),
	              "not for sale, owned already or too dear");
});

const WriteHandler wear(kCamouflageEquip, [](WriteCall &write) {
	write.Require(WearDress(ShipOf(write), write.Text("TargetType"), write.Text("TargetCamouflage")), "not owned for her kind");
});

// --- Tactics

void SetCustom(const WriteCall &write, OwnedTactics owner)
{
	// Ships and fleets share this path and the one below: OwnedTactics wraps either, so a change
	// here reaches both kinds of write.
	write.Require(owner.SetCustom(write.Record<TacticsStatus>("TargetTactics")), "unknown orders");
}

void Apply(const WriteCall &write, OwnedTactics owner)
{
	write.Require(owner.Apply(write.Text("TargetIndex")), "no such tactic");
}

const WriteHandler shipOrders(kShipCustomTactics, [](WriteCall &write) { SetCustom(write, OwnedTactics(*ShipOf(write))); });
const WriteHandler shipTactic(kShipTacticsApply, [](WriteCall &write) { Apply(write, OwnedTactics(*ShipOf(write))); });
const WriteHandler fleetOrders(kFleetCustomTactics, [](WriteCall &write) { SetCustom(write, OwnedTactics(FleetOf(write))); });
const WriteHandler fleetTactic(kFleetTacticsApply, [](WriteCall &write) { Apply(write, OwnedTactics(FleetOf(write))); });

const WriteHandler carrierOrders(kCarrierTactics, [](WriteCall &write) {
	// Carriers are held apart from the other ships, so this looks in CarrierList alone. The
	// carrier is tested before && and is dereferenced after that, so an index that finds nothing
	// ends in the refusal.
	const Ref<PossessionShip> &carrier = FindIndex(write.Player.CarrierList, write.Text("TargetIndex"));
	const CarrierTactics orders{write.Record<TacticsStatus>("TargetTactics"), write.Record<CVTacticsData>("CVTactics")};
	write.Require(carrier && ChangeCarrierTactics(*carrier, orders), "no such carrier, or unknown orders");
});

} // namespace
