/*
 * Plays small battles around carriers and air bases and checks how squadrons take off, fly their
 * missions, land, are armed again, and cope with the loss of a leader or a carrier. Each test
 * opens a battle from text lines, picks aircraft through Squadron(), and then lets frames pass
 * until a condition holds or calls a unit's methods directly. Opening already lets 0.3 seconds
 * pass, so the first checks see a battle in motion. Member[0] serves as the leader of a squadron
 * and the members after it as wingmen.
 */
#include <set>

#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/battle_log.h"
#include "tests/battle/units/skirmish_run.h"

namespace {

class Squadrons : public SkirmishRun {
protected:
	// Returns the first squadron of that type on the ship. A type she does not carry throws, so a
	// badly chosen carrier fails the test with a message instead of dereferencing the end of the
	// list.
	static LegionAircraftSquadronInfo &Squadron(size_t carrier, MainCategory type)
	{
		const std::vector<LegionAircraftSquadronInfo *> &all = Ship(carrier).m_SquadronInfo;
		const auto found = std::ranges::find(all, type, &LegionAircraftSquadronInfo::Type);
		if(found == all.end())
			throw std::runtime_error("she has no such squadron");
		return **found;
	}
};

TEST_F(Squadrons, EveryKindTakesOffFliesItsMissionAndLands)
{
	for(const char *carrier : {"CV_us_Langley", "CV_jp_Taiho"}) {
		Open({std::string("own 0 -150 0 ") + carrier, "enemy 0 150 180 CV_jp_Hosho"});
		// Neither carrier can sink, so flying can go on for the full 500 seconds.
		Game().m_EditControl.m_IsSink = false;
		std::set<MainCategory> flown, landed;
		std::map<const UnitControl_Aircraft *, FlightPlan> lastPlan;
		Within(500, [&] {
			for(const LegionAircraftSquadronInfo *squadron : Ship(0).m_SquadronInfo)
				for(UnitControl_Aircraft *aircraft : squadron->Member) {
					// Entered in the first frame for every squadron that has members, flown yet or
					// not. The run therefore ends early only when each of these types has landed
					// at least once.
					flown.insert(squadron->Type);
					// Topped up every frame, so gunfire does not take an aircraft out of the air
					// before it can land.
					if(aircraft->m_Live)
						aircraft->m_Surviverity = 1000000;
					// The exchange stores this frame's plan and yields the one from the frame
					// before. An aircraft that was landing a frame ago and is no longer live
					// counts as landed.
					if(std::exchange(lastPlan[aircraft], aircraft->m_FlightPlan) == FlightPlan::Landing && !aircraft->m_Live)
						landed.insert(squadron->Type);
				}
			return landed == flown;
		});
		EXPECT_EQ(landed, flown) << carrier;
	}
}

TEST_F(Squadrons, AntiAirGunsFireAtTheirOwnRate)
{
	Open({"own 0 -150 0 CV_us_Yorktown", "enemy 0 150 180 CL_us_Brooklyn"});
	Game().m_EditControl.m_IsSink = false;
	// Seconds between two shots: 120 rounds a minute, for instance, would give 0.5.
	const float reload = 60 / Ship(1).m_SpecStatus->AAGun.RoundPerMin;
	// With the last shot put at -1000, the first interval comes out above 1000 and can't become
	// the shortest.
	float shortest = 1000, before = -1000;
	int shots = 0;
	// A change of aaHitTime counts as a shot. Ten shots give nine intervals, and the shortest is
	// compared because pauses without a target only lengthen an interval.
	ASSERT_TRUE(Within(200, [&, loaded = Ship(1).aaHitTime]() mutable {
		if(std::exchange(loaded, Ship(1).aaHitTime) != loaded) {
			shortest = std::min(shortest, GameTime() - std::exchange(before, GameTime()));
			shots++;
		}
		return shots == 10;
	}));
	EXPECT_NEAR(shortest, reload, 0.1);
}

TEST_F(Squadrons, TheHangarGivesWhatItHasAndWaitsOnlyForThoseBeingArmed)
{
	Open({"own 0 -150 0 CV_us_Yorktown", "works 0 300 0 TA_Barge_01"});
	UnitControl_Ship &carrier = Ship(0);
	LegionAircraftSquadronInfo &first = Squadron(0, MainCategory::TB), &second = Squadron(0, MainCategory::DB);
	EXPECT_TRUE(Squadron(0, MainCategory::F).Ready); // nobody to fight
	ASSERT_FALSE(first.Ready);
	// With a single place in the squadron, the live count of 1 below would prove nothing.
	ASSERT_GT(second.Member.size(), 1u);
	// Aircraft sent up are taken from the ready stack, here one for each member of the torpedo
	// squadron.
	EXPECT_EQ(carrier.readyStack, Unit(0).GetBattleLog()->Aircraft_Capacity - int(first.Member.size()));

	// The hangar is emptied and one aircraft is brought in. The second squadron has to wait out
	// the whole reloadInterval for it, then goes up with that one alone, which leaves both stacks
	// at zero.
	carrier.readyStack = 0;
	carrier.runwayReady = 0;
	carrier.FlightDeck_Landing();
	EXPECT_FALSE(Within(carrier.reloadInterval, [&] { return !second.Ready; }));
	Pass(0.3);
	EXPECT_EQ(second.GetLiveCount(), 1);
	EXPECT_EQ(carrier.readyStack + carrier.reloadStack, 0);
}

TEST_F(Squadrons, ALeaderHasAPlaceOnDeckAndHisWingmenGatherWithinALoop)
{
	Open({"own 0 -150 0 CV_us_Yorktown", "works 0 300 0 TA_Barge_01"});
	UnitControl_Aircraft &leader = *Squadron(0, MainCategory::TB).Member[0], &wingman = *Squadron(0, MainCategory::TB).Member[1];
	const Obj parked = Ship(0).m_UnitBody->Find("DeckPlanes/Pos_D");
	// The wingman comes first: once the leader has cleared the parked aircraft, it could not show
	// that a wingman leaves it standing.
	wingman.SetDackUnit(false);
	EXPECT_TRUE(parked->IsActiveSelf());
	leader.SetDackUnit(false);
	EXPECT_FALSE(parked->IsActiveSelf());

	// The distances lie on either side of the turning diameter: 9 is within 10 and counts as
	// gathered, 11 does not.
	wingman.turnDiameter = 10;
	for(const float distance : {9.f, 11.f}) {
		wingman.currentPoint = leader.wayPoint + distance * kRight;
		EXPECT_EQ(wingman.GetSquadronGatheringReady(), distance < 10);
	}
}

TEST_F(Squadrons, WhenTheirCarrierSinksNobodyTakesOffAndWhoeverIsUpGoesOnHisMission)
{
	Open({"own 0 -150 0 DD_us_Benson CV_us_Yorktown", "works 0 300 0 TA_Barge_01"});
	UnitControl_Aircraft &leader = *Squadron(1, MainCategory::TB).Member[0], &last = *Squadron(1, MainCategory::TB).Member.back();
	// Catches the moment when the leader is taking off while the last member still waits, so that
	// one sinking tests both.
	ASSERT_TRUE(Within(20, [&] { return leader.m_FlightPlan == FlightPlan::TakeOff; }));
	ASSERT_EQ(last.m_FlightPlan, FlightPlan::Ready);
	Ship(1).SetDamage(Unit(1).Survivability);
	Pass(0.1);
	EXPECT_FALSE(last.m_Live);
	EXPECT_EQ(leader.m_FlightSequence, FlightSequence::Mission);
	// An aircraft that never left the deck is not counted as a loss.
	EXPECT_EQ(Unit(1).GetBattleLog()->Aircraft_Loss, 0);
}

TEST_F(Squadrons, WhoeverComesInToLandWhenTheirCarrierSinksFliesOnOnlyWhileHerDeckIsAboveWater)
{
	Open({"own 0 -200 0 DD_us_Benson CV_us_Yorktown", "works 0 300 0 TA_Barge_01"});
	const UnitControl_Aircraft &leader = *Squadron(1, MainCategory::TB).Member[0];
	ASSERT_TRUE(Within(200, [&] { return leader.m_FlightPlan == FlightPlan::Landing; }));
	Ship(1).SetDamage(Unit(1).Survivability);
	Pass(0.1);
	EXPECT_TRUE(leader.m_Live);
	// Puts the hull 3 below the surface by hand, so the test need not wait for her to go down.
	Ship(1).m_UnitBody->SetLocalPosition(kUp * -3.f);
	Pass(0.1);
	EXPECT_FALSE(leader.m_Live);
}

TEST_F(Squadrons, WhoeverIsOnHisWayHomeWhenTheirCarrierSinksFliesStraightOn)
{
	Open({"own 0 -200 0 DD_us_Benson CV_us_Yorktown", "works 0 300 0 TA_Barge_01"});
	const UnitControl_Aircraft &leader = *Squadron(1, MainCategory::TB).Member[0];
	ASSERT_TRUE(Within(200, [&] { return leader.m_FlightPlan == FlightPlan::Return; }));
	Ship(1).SetDamage(Unit(1).Survivability);
	const Vec3 before = leader.currentPoint;
	constexpr float kSeconds = 60;
	World::Get().Run(kSeconds, 1.0 / 60);
	// Measured in a straight line, so a turn or a circle would shorten it. At a speed of 5 she
	// would cover 300 in a minute and must end more than 285 away.
	EXPECT_GT(glm::distance(leader.currentPoint, before), 0.95f * kSeconds * leader.speed);
}

TEST_F(Squadrons, WhoeverComesInSteeplyPullsOutAboveTheSeaAndLands)
{
	Open({"own 0 -200 0 CV_us_Yorktown", "works 0 300 0 AF_LandBase_01"});
	for(const size_t base : {0, 1}) {
		UnitControl_Aircraft &leader = *Squadron(base, MainCategory::DB).Member[0];
		leader.Scramble();
		// Skips the mission, so the approach starts from the pose set below: 40 behind the base, 9
		// up and pitched by 80 degrees.
		leader.SetPlan(FlightPlan::Landing);
		const Object &body = *Ship(base).m_UnitBody;
		leader.m_ThisT->SetPose(body.GetPosition() - body.Forward() * 40.f + kUp * 9.f, body.GetRotation() * Euler(80, 0, 0));
		float lowest = 100;
		// A landing and a crash both end with m_Live false, so the lowest height reached has to
		// tell them apart.
		EXPECT_TRUE(Within(10, [&] {
			lowest = std::min(lowest, leader.m_ThisT->GetPosition().y);
			return !leader.m_Live;
		})) << base;
		// Short of a carrier there is hardly room: it may skim the water.
		EXPECT_GT(lowest, base == 0 ? 0 : UnitControl_Aircraft::safeAltitude) << base;
	}
}

TEST_F(Squadrons, WhoeverHasLostHisLeaderComesHomeAndTheSquadronFliesAgain)
{
	for(const FlightPlan fallen : {FlightPlan::Gathering, FlightPlan::Plan, FlightPlan::Assult}) {
		Open({"own 0 -200 0 CV_us_Yorktown", "works 0 300 0 TA_Barge_01"});
		Game().m_EditControl.m_IsSink = false;
		LegionAircraftSquadronInfo &squadron = Squadron(0, MainCategory::TB);
		UnitControl_Aircraft &leader = *squadron.Member[0], &wingman = *squadron.Member[1];
		// The wingman must be at Gathering or later, because one still on deck has no way home to
		// find.
		ASSERT_TRUE(Within(200, [&] { return leader.m_FlightPlan == fallen && wingman.m_FlightPlan >= FlightPlan::Gathering; }));
		leader.HitCheck_AAGun(Unit(0), 1000, 1000000, 1);
		ASSERT_FALSE(leader.m_Live);
		// The leader being live again is the sign that the squadron has been sent up anew.
		EXPECT_TRUE(Within(100, [&] { return leader.m_Live; })) << EnumName(fallen);
	}
}

TEST_F(Squadrons, ACrippledAircraftComesInToLandAtItsOwnSpeed)
{
	Open({"own 0 -200 0 CV_us_Yorktown", "works 0 300 0 TA_Barge_01"});
	UnitControl_Aircraft &leader = *Squadron(0, MainCategory::TB).Member[0];
	ASSERT_TRUE(Within(200, [&] { return leader.m_FlightPlan == FlightPlan::Landing; }));
	// Set only once the approach has begun, and then judged over a single frame, in which the path
	// is as good as straight.
	leader.m_GiveUp = true;
	const Vec3 before = leader.m_ThisT->GetPosition();
	World::Get().Frame();
	EXPECT_NEAR(glm::distance(before, leader.m_ThisT->GetPosition()), leader.speed * FrameTime(), 0.01);
}

TEST_F(Squadrons, OnlyALinedUpFighterOrFlakBringsAnAircraftDown)
{
	Open({"own 0 -150 0 CV_us_Yorktown", "enemy 0 300 180 CV_jp_Soryu"});
	UnitControl_Aircraft &bomber = *Squadron(0, MainCategory::TB).Member[0], &fighter = *Squadron(1, MainCategory::F).Member[0];
	// Without being lined up, even 300 bursts only make the bomber give up its mission; a single
	// lined-up one then brings it down.
	for(int burst = 0; burst < 300; burst++)
		bomber.HitCheck_Air(fighter, false);
	EXPECT_TRUE(bomber.m_Live && bomber.m_GiveUp);
	bomber.HitCheck_Air(fighter, true);
	EXPECT_FALSE(bomber.m_Live);
	EXPECT_EQ(Unit(1).m_BattleLog->Aircraft_Fighter_ShotDownCount, 1);

	UnitControl_Aircraft &wingman = *Squadron(0, MainCategory::TB).Member[1];
	// Only the second argument and the evasion vary. 0 does nothing, 100 against an evasion of 100
	// does nothing either, and 1000 against the usual evasion is fatal.
	wingman.HitCheck_AAGun(Unit(1), 0, 1000000, 1);
	float &evasion = wingman.m_SpecStatus->Fuselage.Evasion, usual = std::exchange(evasion, 100);
	wingman.HitCheck_AAGun(Unit(1), 100, 1000000, 1);
	EXPECT_TRUE(wingman.m_Live);
	evasion = usual;
	wingman.HitCheck_AAGun(Unit(1), 1000, 1000000, 1);
	EXPECT_EQ(Unit(1).m_BattleLog->AAGun_ShotDownCount, 1);
	// One lost to the fighter and one to flak, each credited above in a count of its own.
	EXPECT_EQ(Unit(0).GetBattleLog()->Aircraft_Loss, 2);
}

TEST_F(Squadrons, AFireThatABomberSetsIsItsCarriersDoing)
{
	Open({"own 0 -150 0 CV_us_Yorktown", "enemy 0 300 180 BB_jp_Yamato"});
	const UnitControl_Aircraft &bomber = *Squadron(0, MainCategory::DB).Member[0];
	// So high that the fire is certain to break out.
	bomber.m_SpecStatus->DiveBomber.FireChance = 1e4f;
	Ship(1).SetDebuff_Aircraft(DebuffType::Fire, bomber);
	EXPECT_EQ(Ship(1).m_DS_Fire.UnitControl, &Unit(0));
}

TEST_F(Squadrons, EachCargoAircraftOfTheBomberBaseReleasesItsRocket)
{
	Open({"own 0 -150 90 TV_us_T2_Tanker", "works 0 200 180 AF_LandBase_02"}, 80);
	Game().m_EditControl.m_IsSink = false;
	const LegionAircraftSquadronInfo &rockets = Squadron(1, MainCategory::AGR);
	auto areFlying = [&] {
		return std::ranges::all_of(rockets.Member, [](const auto &rocket) { return rocket->m_FlightPlan == FlightPlan::Assult; });
	};
	ASSERT_TRUE(Within(150, areFlying));
	// Read only when all rockets are in flight, so damage from before that moment can't pass for
	// theirs.
	const int before = Unit(0).GetBattleLog()->Hull_Damage;
	EXPECT_TRUE(Within(20, [&] { return Unit(0).GetBattleLog()->Hull_Damage > before; }));
}

} // namespace
