// Her first fleet carries consumables and is repaired on the way; her third is on escort, her fourth in overhaul.

#include "core/records/goods.h"
#include "tools/tables/captain/captain.h"

namespace {

void Provision(Captain &captain)
{
	FleetData &fleet = *captain.Player.FleetDataList[0];
	for(size_t slot = 0; slot < 2; slot++) {
		fleet.ConsumableList[slot] = Tables().ConsumableStatusList[slot]->Index;
		captain.Stock(fleet.ConsumableList[slot], 20);
	}
	captain.Player.BuildingData.NavalCommandData.WarEffortList.push_back(kRepairShip);
}

void KeepFleetsBusy(Captain &captain)
{
	BuildingData &port = captain.Player.BuildingData;
	for(int stage = 1; stage <= 3; stage++) // she has won the first chapter
		port.PortData.EscortList.push_back(std::make_shared<EscortData>(2, stage));
	port.PortData.EscortList[0]->Fleet = 2;
	port.PortData.EscortList[0]->Risk = 80; // two trips more, and the raiders come
	port.PortData.EscortList[0]->StartTime = captain.Now.AddHours(-1);

	DockyardSlotData &dock = *port.DockyardData.SlotDataList.back();
	dock.Type = "Overhaul";
	dock.Index = captain.Player.FleetDataList[3]->ShipList[1];
	dock.StartTime = captain.Now.AddHours(-1);
	dock.EndTime = captain.Now.AddHours(5);
}

const CaptainAddition provisions(Provision), busyFleets(KeepFleetsBusy);

} // namespace
