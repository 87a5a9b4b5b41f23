/*
 * Sails, damages and sinks ships in small battles and checks their courses, formations, control
 * types, targets, modules and objectives. A typical test opens a battle from text lines, gives an
 * order or alters a ship's state, and lets frames pass while a lambda keeps the extreme value
 * seen, such as the nearest distance or the lowest speed. A point order that has been carried out
 * shows as m_ManualTarget_Point going back to kNoPoint. The first ship of a group is its flagship,
 * and the offset after an @ is turned with the group's heading.
 */
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/prediction_status.h"
#include "battle/control/result_info.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/battle_log.h"
#include "engine/physics/navigation.h"
#include "engine/physics/queries.h"
#include "tests/battle/units/skirmish_run.h"

namespace {

// Far away and unarmed: it keeps a battle going without taking part.
const std::string kBystander = "works 450 450 0 TA_Barge_01";

using Ships = SkirmishRun;

// --- Sailing

TEST_F(Ships, AFleetRoundsAnIslandAndFormsUpAgain)
{
	Open({"own 0 -200 0 CL_us_Omaha DD_us_Benson DD_us_Benson DD_us_Gearing@0,-30", "land 0 -40 0 Island_03", kBystander});
	Ship(0).SetManualTarget_Point({0, 0, 490});
	bool stranded = false;
	ASSERT_TRUE(Within(330, [&] {
		// A ray from 50 above each ship straight down meets the island layer only if she is over
		// land. The |= keeps one such frame on record for the rest of the voyage.
		for(size_t i = 0; i < 4; i++)
			stranded |= bool(Raycast(Unit(i).GetCurrentPos() + kUp * 50.f, -kUp, 50, LayerBits({"Island"})));
		return Unit(0).GetCurrentPos().z > 400;
	}));
	EXPECT_FALSE(stranded);
	for(size_t i = 1; i < 4; i++) {
		// The formation gives each ship's place relative to the flagship, so it is turned into
		// world coordinates before it is compared.
		const Vec3 slot = Ship(0).m_ThisT->ToWorld(Ship(i).m_LegionGroupInfo->GetFleetFormationLLDir(&Ship(i)));
		EXPECT_LT(glm::distance(slot, Ship(i).m_ThisT->GetPosition()), 15) << i;
	}
}

TEST_F(Ships, APointWithinHerTurningCircleIsReachedOnEitherSide)
{
	// Offsets in the ship's own frame: to starboard, to port, ahead on one side and astern on the
	// other.
	for(const Vec3 beside : {Vec3(40, 0, 0), Vec3(-40, 0, 0), Vec3(35, 0, 20), Vec3(-15, 0, -15)}) {
		Open({"own 0 -100 0 BB_us_Iowa", kBystander});
		Ship(0).SetManualTarget_Point({0, 0, 490});
		// She needs way on her, since from a standstill the turning circle would hardly matter.
		Pass(40);
		const Vec3 point = Ship(0).m_ThisT->ToWorld(beside);
		Ship(0).SetManualTarget_Point(point);
		float slowest = Ship(0).m_MoveSpeed;
		EXPECT_TRUE(Within(240, [&] {
			slowest = std::min(slowest, Ship(0).m_MoveSpeed);
			// Any change of the point counts as arrival, as the order is dropped once it is
			// fulfilled.
			return Ship(0).m_ManualTarget_Point != point;
		})) << beside.x;
		// She has to get there by manoeuvring: dropping to a quarter of her top speed or less
		// counts as failure.
		EXPECT_GT(slowest, 0.25f * Ship(0).m_SpecStatus->Hull.Maneuverability);
	}
}

TEST_F(Ships, AnOrderToTheFarSideTakesHerRoundTheIsland)
{
	Open({"own 59 -53 0 BB_jp_Nagato", "land 0 0 117 Island_01", kBystander});
	// Full speed from the first moment leaves her little room to turn away.
	Ship(0).m_MoveSpeed = Ship(0).m_SpecStatus->Hull.Maneuverability; // along its coast
	Ship(0).SetManualTarget_Point({-99, 0, -22});
	float nearest = 100;
	EXPECT_TRUE(Within(240, [&] {
		const PredictionStatus &hull = *Ship(0).m_PredictionStatus;
		// Three points of the hull are measured, because her centre can be well clear while an end
		// touches the shore.
		nearest = std::min(
		        {nearest, OffShore(hull.BodyVolume(true)), OffShore(hull.BodyCenterWorld()), OffShore(hull.BodyVolume(false))});
		return Ship(0).m_ManualTarget_Point == kNoPoint;
	}));
	EXPECT_GT(nearest, 1);
}

TEST_F(Ships, SheGivesWayToHerFlagshipWhoKeepsHerCourse)
{
	Open({"own 0 -300 0 BB_jp_Nagato BB_jp_Nagato@15,0", kBystander});
	for(size_t i : {0, 1})
		Ship(i).SetManualTarget_Point({0, 0, 100});
	float nearest = 100, aside = 0;
	Within(180, [&] {
		const PredictionStatus &flagship = *Ship(0).m_PredictionStatus, &other = *Ship(1).m_PredictionStatus;
		// The other hull is sampled at five places along its length, as the distance between
		// centres would overlook a bow or stern cutting in.
		for(const float place : {-0.5f, -0.25f, 0.f, 0.25f, 0.5f})
			nearest = std::min(nearest, glm::distance(flagship.BodyCenterWorld(), other.BodyPointWorld({0, 0, place})));
		// She starts at x = 0 and is bound for x = 0, so her x alone tells how far she was pushed
		// off her course.
		aside = std::max(aside, std::abs(flagship.m_Position.x));
		return Ship(0).m_ManualTarget_Point == kNoPoint;
	});
	EXPECT_GT(nearest, Ship(0).m_PredictionStatus->m_Beam);
	EXPECT_LT(aside, 1);
}

TEST_F(Ships, AFleetThatSeesNobodyKeepsTogetherAmidTheArea)
{
	Open({"own 0 300 0 CL_us_Omaha DD_us_Benson DD_us_Benson", "enemy 0 480 180 DD_jp_Fubuki"});
	// Held in reserve, the destroyer can't be seen, so the fleet has no target to steer for.
	Ship(3).SetStayControl(false);
	Pass(1);
	ASSERT_FALSE(Ship(0).GetWayTarget());
	float farthest = 0, apart = 0;
	int looks = 0;
	Within(400, [&] {
		const Vec3 flagship = Ship(0).m_ThisT->GetPosition();
		farthest = std::max(farthest, glm::length(flagship));
		// Counts once for each escort in each frame, so apart / looks is the mean distance over
		// both ships and the whole time.
		for(size_t i = 1; i < 3; i++, looks++)
			apart += glm::distance(flagship, Ship(i).m_ThisT->GetPosition());
		// Never satisfied, so that the full 400 seconds are observed.
		return false;
	});
	EXPECT_LT(farthest, 450);
	EXPECT_LT(apart / float(looks), 70); // one may fall behind for a while when the flagship turns
}

TEST_F(Ships, AnOrderTakesAShipOutOfTheFormationUntilSheIsCalledBack)
{
	Open({"own 0 0 0 CL_us_Omaha DD_us_Benson DD_us_Benson", kBystander});
	EXPECT_EQ(Ship(1).GetControlType(), AI_ControlType::Fleet);
	const Vec3 point{-90, 0, 80};
	Ship(1).SetManualTarget_Point(point);
	EXPECT_EQ(Ship(1).GetControlType(), AI_ControlType::Manual);
	// Arrival leaves her on Auto: she does not rejoin the fleet unless told to.
	ASSERT_TRUE(Within(90, [] { return Ship(1).GetControlType() == AI_ControlType::Auto; }));
	EXPECT_LT(glm::distance(Ship(1).m_ThisT->GetPosition(), point), 2);

	// The flagship remains on Fleet whatever she is told, even with a point of her own to sail to;
	// the formation is tied to her.
	Ship(0).SetControlType(AI_ControlType::Auto);
	Ship(1).SetControlType(AI_ControlType::Fleet);
	EXPECT_EQ(Ship(0).GetControlType(), AI_ControlType::Fleet);
	Ship(0).SetManualTarget_Point(point);
	EXPECT_EQ(Ship(0).GetControlType(), AI_ControlType::Fleet);

	// With the flagship gone the others fall back to Auto, and an order to return to Fleet is
	// refused.
	Ship(0).SetDamage(Unit(0).Survivability);
	EXPECT_EQ(Ship(2).GetControlType(), AI_ControlType::Auto);
	Ship(1).SetControlType(AI_ControlType::Fleet);
	EXPECT_EQ(Ship(1).GetControlType(), AI_ControlType::Auto);
}

TEST_F(Ships, AShipAmidHerFleetGoesWhereSheIsSent)
{
	// She has a battleship on each beam and a cruiser astern, so each of these ways leads past or
	// through a neighbour.
	for(const Vec3 way : {Vec3(90, 0, -60), Vec3(-90, 0, -60), Vec3(60, 0, 0), Vec3(-60, 0, 0), Vec3(0, 0, -90)}) {
		Open({"own 0 -300 0 BB_jp_Nagato BB_us_Iowa@14,0 BB_jp_Nagato@28,0 CL_us_Omaha@14,-35", kBystander});
		// Time for the fleet to gather way, so that she has to leave a moving formation.
		Pass(30);
		Ship(1).SetManualTarget_Point(Ship(1).m_ThisT->ToWorld(way));
		EXPECT_TRUE(Within(200, [] { return Ship(1).GetManualTarget_Point() == kNoPoint; })) << way.x << " " << way.z;
	}
}

TEST_F(Ships, AFlagshipThatIsSentThroughHerFleetKeepsClearOfIt)
{
	// The first way cuts across the ship on her starboard side; the second leads back between the
	// two that follow 16 to either side of her.
	for(const Vec3 way : {Vec3(120, 0, -20), Vec3(10, 0, -150)}) {
		Open({"own 0 -200 0 BB_jp_Nagato BB_us_Iowa@16,-6 BB_us_Iowa@-16,-6", kBystander});
		Pass(30);
		Ship(0).SetManualTarget_Point(Ship(0).m_ThisT->ToWorld(way));
		float nearest = 100;
		EXPECT_TRUE(Within(200, [&] {
			const PredictionStatus &flagship = *Ship(0).m_PredictionStatus;
			for(size_t i : {1, 2})
				for(const float place : {-0.4f, -0.2f, 0.f, 0.2f, 0.4f})
					nearest = std::min(nearest, glm::distance(flagship.BodyCenterWorld(),
					                                          Ship(i).m_PredictionStatus->BodyPointWorld({0, 0, place})));
			return Ship(0).GetManualTarget_Point() == kNoPoint;
		}));
		EXPECT_GT(nearest, Ship(0).m_PredictionStatus->m_Beam) << way.x << " " << way.z;
	}
}

TEST_F(Ships, AFloodingSlowsHerDown)
{
	Open({"own 0 -400 0 DD_us_Benson", kBystander});
	const float top = Ship(0).m_SpecStatus->Hull.Maneuverability;
	ASSERT_TRUE(Within(40, [&] { return Ship(0).m_MoveSpeed > top - 0.05f; }));
	// The last value is the share of her speed that remains, in percent: 60 leaves 0.6 of the top.
	// Both damage values are 0, so she is slowed without being hurt, and the flooding outlasts the
	// 20 seconds below.
	Ship(0).m_DS_Flood.SetData(nullptr, 1, GameTime() + 30, 0, 0, 60);
	Pass(20);
	EXPECT_NEAR(Ship(0).m_MoveSpeed, 0.6f * top, 0.05f);
}

TEST_F(Ships, AReserveIsNeitherSeenNorStruckNorMovedUntilReleased)
{
	Open({"own 0 0 0 DD_us_Benson", "enemy 0 400 180 DD_jp_Fubuki"});
	const Vec3 place = Unit(1).GetCurrentPos();
	// The ray starts 10 above her and ends 10 below, and meets nothing but the layer of enemy
	// ships.
	auto isStruck = [&] { return bool(Raycast(Unit(1).GetCurrentPos() + kUp * 10.f, -kUp, 20, LayerBits({"EnemyShip"}))); };
	Ship(1).SetStayControl(false);
	Pass(3);
	// Compared exactly: a reserve must not even drift.
	EXPECT_EQ(Unit(1).GetCurrentPos(), place);
	EXPECT_FALSE(isStruck());
	EXPECT_FALSE(Ship(0).GetWayTarget());
	Ship(1).SetStayControl(true);
	Pass(1);
	EXPECT_TRUE(isStruck());
	EXPECT_EQ(Ship(0).GetWayTarget(), &Unit(1));
}

TEST_F(Ships, ATugTowsTheNearestShipAsternUntilSheIsSunk)
{
	Open({"own 0 -400 0 DD_us_Benson", "convoy 0 0 90 AT_us_Navajo TV_us_T2_Tanker@0,-15 TV_us_Liberty_Ship@8,12", kBystander});
	EXPECT_EQ(Unit(2).m_Legion, Legion::Neutral);
	// The Liberty ship is nearer, with offsets 8 and 12 making about 14.4 against the tanker's 15,
	// but she lies ahead. The tug must pass her over for the tanker astern.
	EXPECT_FALSE(Ship(3).TrailerCheck());
	auto towLength = [] { return glm::distance(Ship(1).m_ThisT->GetPosition(), Ship(2).m_UnitBody->GetPosition()); };
	const float length = towLength();
	Pass(30);
	EXPECT_GT(Ship(1).m_ThisT->GetPosition().x, 20);
	EXPECT_NEAR(Ship(1).m_MoveSpeed, 1, 0.05f); // as every convoy
	EXPECT_NEAR(towLength(), length, 0.01f);
	Ship(1).SetDamage(Unit(1).Survivability);
	Pass(0.1);
	// Cut loose, the tanker has no speed of her own.
	EXPECT_EQ(Ship(2).m_MoveSpeed, 0);
}

TEST_F(Ships, ASubmarineIsOutOfReachWhileDivedAndStaysUpWhileSheBurns)
{
	Open({"own 0 -450 0 CL_us_Omaha", "enemy 0 450 180 SS_us_Gato", kBystander});
	ASSERT_TRUE(Within(5, [] { return Unit(1).YaxisType == YaxisStatus::Dive; }));
	Pass(1);
	EXPECT_FALSE(Unit(1).DetectCheck);
	// With the submarine out of sight, the cruiser turns to the far-off barge.
	EXPECT_EQ(Ship(0).GetWayTarget(), &Unit(2));
	EXPECT_FALSE(Raycast(Unit(1).GetCurrentPos() + kUp * 10.f, -kUp, 20, LayerBits({"EnemyShip"})));

	ASSERT_TRUE(Within(65, [] { return Unit(1).DetectCheck; }));
	// Set on fire as soon as she is up, for 15 seconds. She stays up for all of the next 40 and
	// dives in the 10 after that.
	Ship(1).m_DS_Fire.SetData(nullptr, 1, GameTime() + 15, 0, 0, 0);
	EXPECT_FALSE(Within(40, [] { return Ship(1).DiveCheck(); }));
	EXPECT_TRUE(Within(10, [] { return Ship(1).DiveCheck(); }));
}

// --- Targets

TEST_F(Ships, TacticsChooseByClassFirstAndFallBackOnTheirOrder)
{
	// The group faces back towards the cruiser, so offsets astern put its ships farther off: the
	// destroyer at 380, the battleship at 420 and the light cruiser at 460.
	Open({"own 0 0 0 CL_us_Omaha", "enemy 0 380 180 DD_jp_Fubuki BB_jp_Yamato@0,-40 CL_jp_Tone@0,-80"});
	using enum AI_TargetCategory;
	// The first listed class that is present decides: without a carrier, {CV, DD, BB} yields the
	// destroyer, and HCS does not get to weigh her against the battleship. Without a submarine,
	// {SS} falls back on every class in the order of its priority. An empty list yields the first
	// enemy, not the farthest.
	const struct {
		std::vector<AI_TargetCategory> categories;
		AI_Priority priority;
		size_t unit;
	} cases[] = {{{CV, DD, BB}, AI_Priority::HCS, 1}, {{SS}, AI_Priority::HMS, 2},   {{All}, AI_Priority::Far, 3},
	             {{All}, AI_Priority::LCS, 1},        {{CL}, AI_Priority::Close, 3}, {{}, AI_Priority::Far, 1},
	             {{All}, AI_Priority::HCS, 2}};
	for(const auto &[categories, priority, unit] : cases)
		EXPECT_EQ(Ship(0).m_UC_AI->GetTarget_UC({categories, priority}, kAxisPass_Standard), &Unit(unit)) << EnumName(priority);
}

TEST_F(Ships, WeaponsTakeWhatTheyCanReach)
{
	// The three ships lie 50 to port, 80 and 250 to starboard, and the oil tank 30 ahead is unit
	// 4.
	Open({"own 0 0 0 TV_us_T2_Tanker", "enemy 0 0 0 TV_jp_Kinai_Maru@-50,0 TV_jp_Kinai_Maru@80,0 TV_jp_Kinai_Maru@250,0",
	      "works 0 30 0 TA_OilTank_00"});
	UnitControl_AI &ai = *Ship(0).m_UC_AI;
	// A wanted target is kept while it is in range, here 250 within 300. At a range of 200 the gun
	// takes the nearest one instead, which is the tank.
	EXPECT_EQ(ai.GetMainGunTarget(&Unit(3), 300), &Unit(3));
	EXPECT_EQ(ai.GetMainGunTarget(&Unit(3), 200), &Unit(4));
	EXPECT_EQ(ai.GetTorpedoTarget(&Unit(4), 200), &Unit(1)); // nothing ashore
	// The gun looks to starboard, so the nearer ship to port does not count. The one at 80 is in
	// reach at 100 but not at 70.
	EXPECT_EQ(ai.GetSecondaryGunTarget(kZero, 100, Vec3(1, 0, -0.1f)), &Unit(2));
	EXPECT_EQ(ai.GetSecondaryGunTarget(kZero, 70, Vec3(1, 0, -0.1f)), nullptr);
	EXPECT_EQ(ai.GetInvadeUnit(100), &Unit(1)); // the first, not the nearest

	Ship(0).SetManualTarget_UC(&Unit(3));
	Pass(0.2);
	EXPECT_EQ(Ship(0).GetWayTarget(), &Unit(3));
	Ship(3).SetDamage(Unit(3).Survivability);
	Pass(0.2);
	// Sinking the ordered target clears the order, and she chooses for herself again.
	EXPECT_FALSE(Ship(0).m_ManualTarget_UC);
	EXPECT_NE(Ship(0).GetWayTarget(), &Unit(3));
}

// --- Damage and objectives

TEST_F(Ships, AFatalFloodingIsLoggedOnceAndNoFireFollowsIt)
{
	Open({"own 0 -400 0 DD_us_Benson DD_us_Benson", "works 450 450 0 AF_LandBase_01"});
	// One more than she can take, so the first tick of the flooding sinks her.
	const int fatal = Unit(1).Survivability + 1;
	Ship(1).m_DS_Flood.SetData(&Unit(2), 1, GameTime() + 10, fatal, fatal, 70);
	Ship(1).m_DS_Fire.SetData(&Unit(2), 1, GameTime() + 10, 5, 5, 0);
	Pass(2);
	ASSERT_EQ(Game().m_ResultInfo.size(), 1u);
	// Flooding is reported under the same damage type as an air torpedo; the temporary record is
	// built just to obtain it.
	EXPECT_EQ(Game().m_ResultInfo[0]->DamageType, ResultInfo(ShootType::AirTorpedo, nullptr, nullptr).DamageType);
	// Exactly one tick of flooding: a second one, or 5 from the fire, would raise the sum.
	EXPECT_EQ(Unit(1).GetBattleLog()->Hull_Damage_Debuff, fatal);
	EXPECT_FLOAT_EQ(Unit(1).GetHullStress(), 10);
}

TEST_F(Ships, AnInduceStartsFromNothingIsSetBackByHitsAndCompletes)
{
	Skirmish skirmish(50, {"own 0 0 0 TV_us_T2_Tanker", kBystander, "works 0 200 0 TA_Barge_01"});
	// The objective is part of the stage, so it must be changed before opening. Entry 1 is the
	// second installation line, which becomes unit 2.
	skirmish.Stage.ExtraInfo[1]->ObjectiveType = StageLevel_ObjectiveType::EnduceValue;
	skirmish.Stage.ExtraInfo[1]->Legion = Legion::Ally;
	Open(skirmish);
	UnitControl &wreck = Unit(2);
	EXPECT_FALSE(wreck.SetDamage(1));
	EXPECT_EQ(wreck.GetEnduceProgress(), 0);
	EXPECT_FALSE(wreck.DetectCheck);

	// Until this is switched on she gains no progress and stays undetected.
	wreck.SetEnduceCheck(true);
	wreck.SetDamage(1);
	// A hit at zero progress does not push it below zero.
	EXPECT_EQ(wreck.GetEnduceProgress(), 0);
	ASSERT_TRUE(Within(31, [&] { return wreck.GetEnduceProgress() == 30; }));
	// A tenth of her full strength costs 10 points, 30 down to 20. The remaining 80 then fill up
	// at about one a second.
	wreck.SetDamage(wreck.SurvivabilityMax / 10);
	EXPECT_EQ(wreck.GetEnduceProgress(), 20);
	EXPECT_TRUE(Within(81, [&] { return wreck.ObjectiveComplete; }));
	// Hits were paid for in progress and not in hull strength.
	EXPECT_EQ(wreck.Survivability, wreck.SurvivabilityMax);
}

TEST_F(Ships, ARayInsideABattleshipFindsHerEngineRoomAndHerTurrets)
{
	// The slanting heading makes a mix-up of world and ship axes show.
	Open({"own 0 0 70 BB_us_Iowa DD_us_Benson", kBystander});
	// Fires a ray from 5 to starboard of the point straight across the ship. It returns the
	// module's address, so the checks compare identity and not merely type.
	auto struckAt = [](UnitControl_Ship &ship, Vec3 point) {
		const ModuleHit hit = ship.FindHitModule(point + ship.m_ThisT->Right() * 5.f, -ship.m_ThisT->Right());
		return hit ? &ship.GetModule(hit.moduleNum) : nullptr;
	};
	const ModuleStatus &engine = Ship(0).GetModule(0), &turret = Ship(0).GetModule(1);
	ASSERT_EQ(turret.Type, ModuleType::MainGun);
	EXPECT_EQ(struckAt(Ship(0), engine.Root->ToWorld(engine.Boxes.at(0).center)), &engine);
	// A little below the turret's root the ray meets it; 3 above, it passes over.
	EXPECT_EQ(struckAt(Ship(0), turret.Root->GetPosition() - kUp * 0.2f), &turret);
	EXPECT_EQ(struckAt(Ship(0), turret.Root->GetPosition() + kUp * 3.f), nullptr);
	EXPECT_EQ(struckAt(Ship(1), Unit(1).GetCurrentPos()), nullptr); // a destroyer's engine can't be hit
}

} // namespace
