// Changes to a fleet: its ships and their places, its flagship, consumables and commander.

#include "rules/formation.h"
#include "services/embedded/write_handler.h"

namespace {

const WriteHandler ships(kFleetShipChange, [](WriteCall &write) {
	using Cells = std::vector<int>;
	// Braces are evaluated from left to right: the ships are read first, then the X cells, then
	// the Y cells. That order has to match the fields of FleetLineup, since both cell lists have
	// the same type and a swap would still compile.
	const FleetLineup lineup{write.List("TargetList"), write.Record<Cells>("XPosition"), write.Record<Cells>("YPosition")};
	// Ships and cells go in with one call, so the rule judges the line-up as a whole.
	write.Require(ChangeFleetShips(write.Number("TargetFleet"), lineup), "the fleet can't be formed so");
});

const WriteHandler flagship(kFleetFlagShipChange, [](WriteCall &write) {
	write.Require(ChangeFlagShip(write.Number("TargetFleet"), write.Text("TargetFlagShip")), "no such fleet or ship");
});

const WriteHandler consumables(kConsumableChange, [](WriteCall &write) {
	write.Require(ChangeConsumables(write.Number("TargetFleet"), write.List("TargetList")), "the fleet can't carry these");
});

const WriteHandler commander(kCommanderChange, [](WriteCall &write) {
	write.Require(ChangeCommander(write.Number("TargetFleet"), write.Text("TargetIndex")), "the commander can't take the fleet");
});

} // namespace
