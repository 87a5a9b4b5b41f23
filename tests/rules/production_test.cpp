// The limits of the production rules, and what the screens never offer and the back end must refuse.

#include <gtest/gtest.h>

#include "rules/dockyard.h"
#include "rules/items.h"
#include "rules/train_station.h"
#include "rules/workshops.h"
#include "tests/content/delivered.h"

namespace {

const DateTime kNow = DateTime::Of(2026, 5, 1, 12);

struct ProductionRules : testing::Test, Delivered {
	World world;
};

TEST_F(ProductionRules, ADockIsChargedByTheTimeLeftAndGivesOnce)
{
	Player.BuildingData.DockyardData.SlotDataList.resize(1);
	SetDockJob(0, {"Part", "MainGun_001", 1, kNow.AddSeconds(1000), kNow});
	ResourceStack("Resource_002").Count = 2;
	EXPECT_FALSE(FinishDockJob(0, "Part", kNow));
	EXPECT_FALSE(CancelOverhaul(0));
	EXPECT_TRUE(FinishDockJob(0, "Part", kNow.AddSeconds(616)));
	EXPECT_EQ(ResourceCount("Resource_002"), 1);
	EXPECT_FALSE(FinishDockJob(0, "Part", kNow.AddDays(1)));
}

TEST_F(ProductionRules, AShipIsDismantledOnceAndNotWhileLocked)
{
	const Ref<PossessionShip> ship = MakeShip("Destroyer_us_Fletcher");
	AddShip(ship);
	EXPECT_FALSE(Dismantle("Ship", {ship->InstanceId, ship->InstanceId}, kNow));
	ship->isLock = true;
	EXPECT_FALSE(Dismantle("Ship", {ship->InstanceId}, kNow));
	ship->isLock = false;
	EXPECT_TRUE(Dismantle("Ship", {ship->InstanceId}, kNow));
	EXPECT_FALSE(FindShip(ship->InstanceId));
}

TEST_F(ProductionRules, OnlyOfferedRunsStartAndOnlyArrivedOnesUnload)
{
	TrainStationData &station = Player.BuildingData.TrainStationData;
	station.TrainList.resize(4);
	station.TrainSlot = 1;
	Tables.BuildingStatus.TrainStationStatus.Gold = {999};
	const TrainData run{"GoldMaterial", kNow, 7200, 0.5f};
	EXPECT_FALSE(StartRun(1, run) || StartRun(kPremiumTrainLine, run) || StartRun(-1, run));
	EXPECT_FALSE(StartRun(0, {"Other", kNow, 1, 0.5f}) || StartRun(0, {"Other", kNow, 7200, -3}));
	ASSERT_TRUE(StartRun(0, run));
	EXPECT_FALSE(UnloadRun(0, true, false, kNow.AddSeconds(7199)));
	ResourceStack("Resource_001").Count = 0;
	EXPECT_TRUE(UnloadRun(0, true, false, kNow.AddSeconds(7200)));
	EXPECT_EQ(ResourceCount("Resource_001"), 1500);
}

TEST_F(ProductionRules, PlatesStayWithinWhatCanBeDrawn)
{
	for(const ResourcePrice &part : PlatePrice(2, kNow))
		ResourceStack(part.Index).Count = part.Count;
	auto produce = [](const char *grade, int count, int units) {
		OrderedMap<int> plates;
		plates[grade] = count;
		return ProducePlates(units, plates, kNow);
	};
	EXPECT_FALSE(produce("Plate_003", 21, 2) || produce("Plate_003", 11, 2) || produce("Resource_002", 12, 2));
	EXPECT_FALSE(produce("Plate_003", 0, 0) || produce("Plate_003", 18, 3));
	EXPECT_TRUE(produce("Plate_003", 20, 2));
}

} // namespace
