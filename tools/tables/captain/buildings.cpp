// A train is on its way, and a destroyer in the first dock.

#include "core/records/lookup.h"
#include "specs/ship_spec.h"
#include "tools/tables/captain/captain.h"

namespace {

// Both jobs are written into objects that the lists already point to; GrowPort has given each dock
// a fresh one before additions run. The dock's job began an hour ago and ends in two, so a third
// is done.
const CaptainAddition jobs([](Captain &captain) {
	BuildingData &port = captain.Player.BuildingData;
	*port.TrainStationData.TrainList[0] = {"GoldMaterial", captain.Now.AddHours(-0.5), 7200, 0.5f};
	*port.DockyardData.SlotDataList[0] = {.Type = "Ship",
	                                      .Index = "Destroyer_us_Fletcher",
	                                      .Grade = FindIndex(Tables().ShipSpecStatusList, "Destroyer_us_Fletcher")->Grade,
	                                      .EndTime = captain.Now.AddHours(2),
	                                      .StartTime = captain.Now.AddHours(-1)};
});

} // namespace
