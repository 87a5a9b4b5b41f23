// The research of aircraft and the building of carriers.

#include "rules/aircraft_research.h"
#include "rules/carrier_build.h"
#include "rules/items.h"
#include "services/embedded/write_handler.h"

namespace {

// The device rolls a test flight's luck.
const WriteHandler research(kResearchWrite, [](WriteCall &write) {
	const std::string &index = write.Text("TargetIndex");
	// One kind of write carries two steps. The presence of Result decides, not its value: a failed
	// flight sends false and still goes to FlyTest, while a write without it pays for a stage.
	if(write.Write.Value.Contains("Result"))
		write.Require(FlyTest(index, write.Number("Count"), write.Flag("Result"), write.Now), "no such test flight is due");
	else
		write.Require(PayResearchStage(index, write.Now), "no stage can be paid");
});

const WriteHandler service(kResearchDoneWrite, [](WriteCall &write) {
	write.Require(TakeIntoService(write.Text("TargetIndex")), "no test flight has succeeded");
});

const WriteHandler start(kCarrierStartWrite, [](WriteCall &write) {
	write.Require(StartCarrier(write.Text("TargetIndex"), write.Time("StartTime")), "the carrier can't be laid down");
});

const WriteHandler speedUp(kCarrierSpeedUpWrite, [](WriteCall &write) {
	write.Require(SpeedUpCarrier(write.Text("TargetIndex"), write.Number("TargetCount"), write.Now), "that speeds no carrier up");
});

const WriteHandler reward(kCarrierRewardWrite, [](WriteCall &write) {
	write.Require(TakeCarrierReward(write.Number("TargetSlot"), write.Time("StartTime")), "that reward is not due");
});

const WriteHandler launch(kCarrierLaunchWrite, [](WriteCall &write) {
	// A copy, because MakeShip needs the index after LaunchCarrier, which may change the
	// dockyard's data.
	const std::string index = write.Player.BuildingData.DockyardData.CarrierBuildIndex;
	// FindShip is asked first: for a carrier the player already has, LaunchCarrier is not run at
	// all and the build stays as it was.
	write.Require(!FindShip(index) && LaunchCarrier(write.Time("StartTime")), "no new carrier is ready");
	write.GiveShip(MakeShip(index));
});

} // namespace
