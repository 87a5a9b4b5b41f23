// What a unit works with that needs no battle: paths, timers, tactics and the choice of a course.
#include <gtest/gtest.h>

#include "battle/control/prediction_status.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/ship/module_status.h"
#include "battle/units/ship/way_point_data.h"
#include "core/records/owned.h"
#include "engine/core/smooth_damp.h"

namespace {

using Category = AI_TargetCategory;

// Copies a long path, then a shorter one, into the same object. StackEnd is the index of the last
// point and not the number of points: four points give 3. The legs of 5 (3 across, 4 along), 10
// and 10 add up to 25.
TEST(WayPointData, AShorterPathLeavesNothingOfALongerOne)
{
	WayPointData path, copy;
	path.Refresh(std::vector<Vec3>{{0, 0, 0}, {3, 0, 4}, {3, 0, 14}, {13, 0, 14}});
	copy.Copy(path);
	EXPECT_EQ(copy.StackEnd, 3);
	EXPECT_FLOAT_EQ(copy.TotalLength, 25);

	path.Refresh(std::vector<Vec3>{{1, 0, 0}, {1, 0, 2}});
	copy.Copy(path);
	EXPECT_EQ(copy.StackEnd, 1);
	EXPECT_FLOAT_EQ(copy.TotalLength, 2);
	// A direction keeps the length of its leg; it is not normalised.
	EXPECT_EQ(copy.WayDir[0], Vec3(0, 0, 2));

	// A lone point has no leg, so the index stays at 0.
	path.Refresh(std::vector<Vec3>{{1, 0, 0}});
	EXPECT_EQ(path.StackEnd, 0);
}

TEST(ModuleStatus, ATurretIsRepairedAndASecondaryGunNever)
{
	// Repairs are timed by the game clock, which needs a world to run it.
	World world;
	world.Run(1);
	ModuleStatus turret({}, ModuleType::MainGun), secondary({}, ModuleType::SecondaryGun), engine({}, ModuleType::Engine);
	for(ModuleStatus *module : {&turret, &secondary, &engine})
		module->SetModuleBreak(5);
	// An engine counts as repaired at once, although it has just been broken like the others.
	EXPECT_TRUE(engine.RepairEndCheck());
	world.Run(10);
	// Half done after 10 seconds means 20 for the whole repair, so 20.1 are enough to complete it.
	EXPECT_NEAR(turret.GetLastRepairRate(), 0.5f, 0.01f);
	world.Run(10.1);
	EXPECT_TRUE(turret.RepairEndCheck());
	EXPECT_FALSE(secondary.RepairEndCheck());
}

TEST(DebuffStatus, TicksOnceASecondAndCatchesUpUntilItEnds)
{
	World world;
	world.Run(1);
	DebuffStatus flood(DebuffType::Flood);
	EXPECT_FALSE(flood.IntervalCheck());
	flood.SetData(nullptr, 1, GameTime() + 10, 0, 50, 70);
	world.Run(2.1);
	// Of the 10 seconds 7.9 are left, and the fraction is cut off.
	EXPECT_EQ(flood.GetTime(), 7);
	int ticks = 0;
	// Each call hands out one tick that is due. After 2.1 seconds those are the ticks at 0, 1 and
	// 2, so a long frame loses none.
	while(flood.IntervalCheck())
		ticks++;
	EXPECT_EQ(ticks, 3);
	world.Run(8);
	// 10.1 seconds have passed, and ticks not fetched before the end are forfeited.
	EXPECT_FALSE(flood.IntervalCheck());
	EXPECT_TRUE(flood.GetEndCheck());
}

TEST(Tactics, WordsAreReadAsTheShipSeesThem)
{
	TacticsStatus words;
	// For a destroyer, Counter becomes the battleship and Equal her own class. The unknown word is
	// dropped, so four words leave three entries.
	words.Shiptype = {"Counter", "Nonsense", "Equal", "Irrelevant"};
	words.Priority = "HMS";
	words.Distance = "Evasive";
	AI_TacticsStatus tactics;
	tactics.AiSetting_Custom(MainCategory::DD, words);
	EXPECT_EQ(tactics.Target_CategoryTypeList, (std::vector{Category::BB, Category::DD, Category::All}));
	EXPECT_EQ(tactics.Target_Priority, AI_Priority::HMS);
	EXPECT_NEAR(tactics.Get_AI_BattleRange(200), 200, 20);

	// Without a priority the nearest target is taken, and Distance4 sets 400 whatever range is
	// passed in. For a submarine, Counter and Equal both mean the carrier.
	words.Priority.clear();
	words.Distance = "Distance4";
	tactics.AiSetting_Custom(MainCategory::SS, words);
	EXPECT_EQ(tactics.Target_CategoryTypeList, (std::vector{Category::CV, Category::CV, Category::All}));
	EXPECT_EQ(tactics.Target_Priority, AI_Priority::Close);
	EXPECT_EQ(tactics.Get_AI_BattleRange(0), 400);
}

TEST(Tactics, LevelBombersAlwaysPreferSomeClass)
{
	random::Seed(1);
	// The preference is drawn at random, hence forty fresh draws; the seed makes a failure
	// repeatable.
	for(int draw = 0; draw < 40; draw++) {
		AI_TacticsStatus tactics;
		tactics.AiSetting(MainCategory::FB, {});
		ASSERT_EQ(tactics.Target_CategoryTypeList.size(), 2u);
	}
}

TEST(TargetRanking, EqualValuesGoByIndexWhateverTheLastOrderWas)
{
	// Shared by all calls on purpose: the first order leaves 7 ahead of 2, and the second, where
	// both are worth 120, must still put 2 first.
	TargetRanking ranking;
	auto order = [&](std::initializer_list<std::pair<size_t, float>> values) {
		ranking.Reset(8);
		for(auto [index, value] : values)
			ranking.Set(index, value);
		return std::vector(ranking.Sorted().begin(), ranking.Sorted().end());
	};
	EXPECT_EQ(order({{2, 120}, {5, 80}, {7, 10}, {0, 0}}), (std::vector{0, 7, 5, 2}));
	EXPECT_EQ(order({{2, 120}, {5, 80}, {7, 120}}), (std::vector{5, 2, 7}));
	EXPECT_TRUE(order({}).empty());
}

TEST(WayChoice, SheClosesOnATangentCirclesFarOutAndDrawsOffWhenTooNear)
{
	// In the first case the target is 400 ahead and the range 300, so the tangent's slope is 300 /
	// sqrt(400² - 300²), about 1.134. Over a distance of 400 that makes 453.56 to the side.
	const struct {
		Vec3 ship, target, goal;
	} cases[] = {{{0, 0, 0}, {0, 0, 400}, {453.56f, 0, 400}},
	             {{400, 0, 0}, {200, 0, 0}, {400, 0, 499}},
	             {{100, 0, 0}, {0, 0, 0}, {499, 0, 499}},
	             {{-300, 0, 0}, {0, 0, 0}, {-499, 0, 499}}};
	for(const auto &[position, target, goal] : cases) {
		PredictionStatus ship;
		ship.m_Position = position;
		// Clamped to the edge of the area, so a goal far outside can be compared with a fixed
		// point.
		const Vec3 chosen = glm::clamp(UnitControl_AI::ShipWayCheck(ship, target, 300), -499.f, 499.f);
		EXPECT_LT(glm::distance(chosen, goal), 0.01f) << position.x;
	}
}

TEST(SmoothDamp, ArrivesWithoutSwingingPastAtAnyFrameRate)
{
	for(float frame : {1.f / 10, 1.f / 120}) {
		float value = 0, velocity = 0;
		// Five times the smoothing time of 0.3, enough to come within 0.02 of the goal.
		for(float time = 0; time < 1.5f; time += frame) {
			value = SmoothDamp(value, 10.f, velocity, 0.3f, frame);
			ASSERT_LE(value, 10);
		}
		EXPECT_NEAR(value, 10, 0.02f);
	}
}

} // namespace
