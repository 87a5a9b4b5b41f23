// One train is on its way and another has arrived. A destroyer waits in the first dock to be taken out; the second is
// free, and the last one overhauls a ship of her fourth fleet (sortie.cpp).

#include "core/records/lookup.h"
#include "specs/ship_spec.h"
#include "tools/tables/captain/captain.h"

namespace {

const CaptainAddition jobs([](Captain &captain) {
	BuildingData &port = captain.Player.BuildingData;
	port.TrainStationData.TrainSlot = 2;
	*port.TrainStationData.TrainList[0] = {"GoldMaterial", captain.Now.AddHours(-0.5), 7200, 0.5f};
	*port.TrainStationData.TrainList[1] = {"PriumLenium", captain.Now.AddHours(-5), 14400, 0.5f};
	*port.DockyardData.SlotDataList[0] = {.Type = "Ship",
	                                      .Index = "Destroyer_us_Fletcher",
	                                      .Grade = FindIndex(Tables().ShipSpecStatusList, "Destroyer_us_Fletcher")->Grade,
	                                      .EndTime = captain.Now.AddHours(-1),
	                                      .StartTime = captain.Now.AddHours(-4)};
});

} // namespace
