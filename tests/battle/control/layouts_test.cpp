/*
 * Builds each layout in the table of stages through the mode that offers it and fights its first
 * seconds. Launch gets the wanted layout past the modes' draws, Begin waits for the battle, and
 * then the ships' places, both camera views and the error count are checked. The table is split
 * into shares, each a test with its own captain.
 */
#include "battle/control/util_control_camera.h"
#include "engine/physics/navigation.h"
#include "tests/battle/control/battle_run.h"

namespace {

class EveryLayout : public BattleRun, public testing::WithParamInterface<size_t> {
public:
	static constexpr size_t kShares = 8; // so that no single test is long

protected:
	static constexpr int kSmallFleet = 3; // the campaign's layouts are many

	// The modes draw their layout by chance, so each is offered only this one.
	static bool Launch(const Ref<StageLevelStatus> &stage)
	{
		if(stage->Stage.starts_with("Daily_"))
			return LaunchBattle(stage->Stage == "Daily_Gunnery"   ? "DailyMission_001"
			                    : stage->Stage == "Daily_Salvage" ? "DailyMission_002"
			                                                      : "DailyMission_003",
			                    0);
		if(stage->Stage == "PVP") {
			// The draw is left with a single row. Both sides get the same fleet with all slots
			// filled and nothing damaged.
			Tables().BattlePvp.LevelStatus = {std::make_shared<BattlePvp_LevelStatus>(stage->Index, "IngameScene_Navmesh", 1)};
			const FortressSide side{{}, 0, PvpFleetInfo(0), std::vector<bool>(FleetData::kSlots, true), 1};
			return Loading().SetLevelStart_PVE(0, {side, side});
		}
		for(const Ref<O_BattleEscort> &row : Tables().BattleEscortList)
			if(row->Level == stage->Stage)
				return LaunchBattle(row->Index, 0);
		if(stage->Stage != "Bermuda")
			return LaunchBattle(stage->Index, stage->Stage == "1_0" ? -1 : kSmallFleet);
		// This draw isn't narrowed, so it is repeated until the record holds the wanted layout;
		// only a refused launch ends it without success.
		while(LaunchBattle(Tables().BattleBermudaList.back()->Index, 0))
			if(Record().LevelStatus->Index == stage->Index)
				return true;
		return false;
	}
};

TEST_P(EveryLayout, IsBuiltAndItsFirstSecondsAreFoughtInThePicture)
{
	// Shares meet without gap or overlap: of 20 stages, share 2 takes 20 * 2 / 8 = 5 up to, but
	// not including, 20 * 3 / 8 = 7.
	const Records<StageLevelStatus> &stages = Tables().StageLevelStatusList;
	// Neighbours in the table have the same sea, whose map is baked only once.
	for(size_t number = stages.size() * GetParam() / kShares; number < stages.size() * (GetParam() + 1) / kShares; number++) {
		SCOPED_TRACE(stages[number]->Index);
		ASSERT_TRUE(Launch(stages[number]));
		Begin();
		ASSERT_EQ(Game().m_LevelStatus.Index, stages[number]->Index);
		World::Get().Run(2, 0.25);
		EXPECT_EQ(Game().m_LevelObjectiveResult, ObjectiveResultType::Checking);
		for(const Ref<UnitControl> &unit : Game().m_StageLevelUnit) {
			const Vec3 place = Level(unit->GetCurrentPos());
			EXPECT_TRUE(unit->UC_Ship->m_UnitBody && InBattleArea(place)) << unit->UC_Ship->GetName();
			// Only ships must have navigable water within 1 of their place; other units may stand
			// on land.
			EXPECT_TRUE(unit->UnitType != UnitType::Ship || glm::distance(NearestWater(place), place) < 1) << "aground";
		}
		// Panning comes last, so the check below is of the free camera.
		for(CamModePlayType view : {CamModePlayType::Command, CamModePlayType::Panning}) {
			Game().m_CamControl->SetCamModePlayType(view);
			World::Get().Run(0.75, 0.25);
		}
		EXPECT_TRUE(ShowsOwnShip());
		// Asked for each layout, so that an error is reported with the one that raised it.
		ASSERT_EQ(ErrorCount(), expectedErrors) << LastError();
	}
}

INSTANTIATE_TEST_SUITE_P(Battle, EveryLayout, testing::Range(size_t(0), EveryLayout::kShares));

} // namespace
