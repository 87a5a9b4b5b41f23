// Level-ups of the port's buildings, and more storage.

#include "rules/building.h"
#include "rules/storage.h"
#include "rules/train_station.h"
#include "services/embedded/write_handler.h"

namespace {

const WriteHandler start(kLevelUpWrite, [](WriteCall &write) {
	write.Require(StartBuildingLevelUp(write.Write.DataType, write.Time("StartTime")), "it can't rise now");
});

// The price goes by the time alone: the naval command says "isQuick" also when its time is over.
const WriteHandler confirm(kLevelUpConfirmWrite, [](WriteCall &write) {
	const std::string &type = write.Write.DataType;
	const DateTime end = write.Time("EndTime");
	write.Require(write.Flag("isQuick") || BuildingSecondsLeft(type, end) <= 0, "its time is not over");
	write.Require(FinishBuildingLevelUp(type, end), "no level-up runs, or diamonds are lacking");
	TrainStationData &station = write.Player.BuildingData.TrainStationData;
	if(type == "TrainStation" && station.Level >= kPremiumLineLevel && !std::exchange(station.isPremium, true))
		write.Send(&PlayerRecords::BuildingData);
});

const WriteHandler storage(kStorageWrite, [](WriteCall &write) {
	write.Require(BuyStorage(write.Text("TargetType"), write.Now), "no more room can be bought");
});

} // namespace
