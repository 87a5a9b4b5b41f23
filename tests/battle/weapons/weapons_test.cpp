/*
 * Tests of the ships' weapons: how armour and range turn a shot into damage, how turrets and
 * torpedo mounts aim and fire, and what shells, torpedoes, depth charges and mines do on arrival.
 * A test opens a small skirmish, usually freezes the ships, and then either steps one ship's
 * weapons by hand or puts shots straight into the pools of the global effect control. Results are
 * read back from the units' survivability, their battle logs and the pooled shots. Units are
 * numbered in the order in which the lines given to Open name them, so an index such as Unit(1)
 * depends on that text.
 */
#include "battle/control/prediction_status.h"
#include "battle/control/result_info.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/battle_log.h"
#include "battle/units/hits/sea_mine.h"
#include "battle/units/projectiles/ballistic.h"
#include "battle/units/projectiles/torpedoes.h"
#include "battle/units/weapons/weapon.h"
#include "specs/aircraft_spec.h"
#include "tests/battle/units/skirmish_run.h"

namespace {

using Turret = UnitControl_Weapon::Turret;

class Weapons : public SkirmishRun {
protected:
	static EffectControl_Global &Shots() { return *Game().m_GlobalEffectControl; }

	// Nobody moves or fires by herself any more; shots still fly.
	static void Freeze()
	{
		// Both steps are needed: disabling the control stops new orders, and zeroing the predicted
		// speed makes the guns' lead fall on the ship herself. Weapons then work only when a test
		// calls StepWeapons, as Fights does.
		for(const Ref<UnitControl> &unit : Game().m_StageLevelUnit) {
			unit->UC_Ship->SetEnabled(false);
			unit->UC_Ship->m_PredictionStatus->m_MoveSpeed = 0;
		}
	}
	// Only her weapons work, for so many seconds or until the test holds.
	template<class Test>
	static bool Fights(UnitControl_Ship &ship, float seconds, Test test)
	{
		// The weapons are stepped inside the condition, before the test is asked, so a shot fired
		// in this step already counts. A test that returns false throughout simply uses up the
		// time.
		return Within(seconds, [&] {
			ship.StepWeapons();
			return test();
		});
	}
	template<class Shot>
	static std::vector<Shot *> Flying(const EffectControl_Global::Pool<Shot> &pool)
	{
		// A pool keeps its spent shots for reuse, so only those still in the Move sequence count.
		// The result keeps the pool's order and points at the pool's own shots.
		std::vector<Shot *> flying;
		for(Shot *shot : pool.m_Shots)
			if(shot->m_Sequence == Projectile::Sequence::Move)
				flying.push_back(shot);
		return flying;
	}
	// Counted from full strength, so tests that strike more than once compare it before and after
	// each blow.
	static int Lost(size_t unit) { return Unit(unit).SurvivabilityMax - Unit(unit).Survivability; }

	// A level shell from the starboard side, as if it had just struck that ship there.
	static ShootMainGun &Strike(size_t shooter, size_t victim, Vec3 point, float penetration, float fuse)
	{
		// The last shell of the pool is borrowed without being fired and filled in by hand, so
		// only HitCheck_MainGun decides the outcome. The caller gets the same shell back to read
		// the verdict written into it.
		ShootMainGun &shell = *Shots().m_ShootMainGunA.m_Shots.back();
		shell.m_UnitControl = &Unit(shooter);
		shell.m_Direction = -Ship(victim).m_ThisT->Right();
		// The figures are chosen so that their sum tells which parts were applied: 407 is four
		// times the damage plus the critical 7, and 13 is a tenth of it plus the 3 for not
		// piercing.
		shell.m_AttackSpec = {.m_Damage = 100,
		                      .m_FuseRate = fuse,
		                      .m_CriticalBonus = 7,
		                      .m_NonPierce = 3,
		                      .m_BeltPenetration = penetration,
		                      .m_BeltArmorRate = 1};
		// A fire would add damage of its own and spoil the exact sums. This changes the shooter's
		// own figures for the rest of the test.
		Ship(shooter).m_SpecStatus->MainGun.FireChance = 0;
		RayHit hit;
		// The shell travels to port, so going back three units along its course puts the hit point
		// to starboard of the given one.
		hit.point = point - shell.m_Direction * 3.f;
		Ship(victim).HitCheck_MainGun(shell, hit);
		return shell;
	}
	static Vec3 Inside(size_t unit, ModuleType type)
	{
		// Takes the first module of the type, so the ship must have one with at least one box. The
		// point is in world space and holds only while she lies still.
		const ModuleStatus &module = *std::ranges::find(Ship(unit).m_ModuleStatus, type, &ModuleStatus::Type);
		return module.Root->ToWorld(module.Boxes.at(0).center);
	}
};

} // namespace

TEST(AttackSpec, ALongShotThreatensTheDeckAndAShortOneTheBelt)
{
	O_MainGunSpec gun;
	gun.Range = 200;
	gun.Damage = {1000};
	gun.Penetration = {400};
	gun.FuseRate = {2};
	gun.PenetrationRate = {0.5f};
	gun.MaxFallAngle = {90};
	// Belt penetration runs from 400 * 1.5 = 600 at the muzzle to 400 * 0.5 = 200 at full range,
	// and the deck's from 0 to 200. Halfway, the fall angle is 45 degrees and both armour rates
	// are 1 / cos 45 = 1.41421. A plate that the shot runs along gets the rate 0.
	const struct {
		float distance, belt, deck, beltRate, deckRate;
	} cases[] = {{0, 600, 0, 1, 0}, {100, 400, 100, 1.41421f, 1.41421f}, {200, 200, 200, 0, 1}};
	for(const auto &shot : cases) {
		AttackSpec attack;
		// The muzzle is 5 high, yet the first case must count as distance 0: only the way over the
		// water matters.
		attack.SetData(gun, 0, {0, 5, 0}, {0, 0, shot.distance});
		EXPECT_FLOAT_EQ(attack.m_BeltPenetration, shot.belt);
		EXPECT_FLOAT_EQ(attack.m_DeckPenetration, shot.deck);
		EXPECT_NEAR(attack.m_BeltArmorRate, shot.beltRate, 1e-4);
		EXPECT_NEAR(attack.m_DeckArmorRate, shot.deckRate, 1e-4);
	}
}

TEST(AttackSpec, ABombFallsStraightOnTheDeck)
{
	O_DiveBomberSpec bomb;
	bomb.Damage = 1000;
	bomb.Penetration = 300;
	AttackSpec attack;
	attack.SetData(bomb);
	// The deck rate of 1 is the one a shell gets above when it falls at 90 degrees.
	EXPECT_EQ(std::tuple(attack.m_Damage, attack.m_DeckPenetration, attack.m_DeckArmorRate), std::tuple(1000, 300, 1));
}

TEST(Arc, RunsFromMuzzleToTargetAndSurvivesAShotAtItsOwnPlace)
{
	// The level shot covers 180 at 90 a second, so it flies for 2 seconds. Halfway it has risen
	// for one second against a pull of 30, which gives 30 * 1 * 1 / 2 = 15.
	const Arc level(kZero, {0, 0, 180}, 90, 30), downhill({0, 6, 0}, {90, 0, 0}, 90, 30), nowhere({4, 2, 4}, {4, 0, 4}, 90, 30);
	EXPECT_NEAR(glm::distance(level.At(1), Vec3(0, 15, 90)), 0, 1e-4);
	EXPECT_NEAR(downhill.At(0).y, 6, 1e-4);
	EXPECT_NEAR(glm::distance(downhill.At(downhill.Duration()), Vec3(90, 0, 0)), 0, 1e-4);
	// There is no level distance here, so the flight time must not become zero and be divided by.
	// A result that is not a number would fail this check as well.
	EXPECT_NEAR(glm::distance(nowhere.At(1.f / 30), Vec3(4, 2, 4)), 0, 0.1);
	// The frame that goes past its end takes it no farther.
	EXPECT_EQ(downhill.At(downhill.Duration() + 0.1f), downhill.At(downhill.Duration()));
}

TEST_F(Weapons, TheLeadMeetsAShipThatKeepsHerCourse)
{
	Open({"own 0 0 0 BB_us_Iowa", "enemy 0 400 90 BB_jp_Yamato"});
	Freeze();
	PredictionStatus &course = *Ship(1).m_PredictionStatus;
	// Her predicted speed is zero after Freeze, so the lead must be exactly where she is now.
	EXPECT_EQ(ImpactPoint::CalPoint(kZero, 90, Ship(1)), course.TimePredictionWorld(0, true));
	course.SetData(0, 0, 1, 10, 10, MoveAxis::Forward, TurnAxis::Neutral);
	const Vec3 lead = ImpactPoint::CalPoint(kZero, 90, Ship(1));
	// The lead is right when shell and ship need the same time to reach it. The gun stands at the
	// origin, so the flight time is the lead's own length over 90, about 4.4 seconds at 400.
	EXPECT_NEAR(glm::distance(lead, course.TimePredictionWorld(glm::length(lead) / 90, true)), 0, 0.2);
}

TEST_F(Weapons, OnlyTurretsThatCanBearFireAndABrokenOneHoldsItsLoad)
{
	Open({"own 0 0 0 BB_us_Iowa", "enemy 1 -110 0 TV_us_T2_Tanker"});
	Freeze();
	// The tanker has to outlast all the salvos, or the guns would lose their target halfway.
	Unit(1).Survivability = 1 << 30;
	UnitControl_Ship &ship = Ship(0);
	Turret &fore = ship.m_MainGunF->m_Turrets[0], &aft = ship.m_MainGunB->m_Turrets[0];
	// Long enough for the fore turret to reach its stop; the target lies almost dead astern.
	Fights(ship, 25, [] { return false; });
	EXPECT_FLOAT_EQ(std::abs(fore.m_Yaw), 130) << "it stops at the end of its traverse";
	EXPECT_LT(fore.m_ReloadTime, GameTime()) << "and stays loaded";
	EXPECT_GT(aft.m_ReloadTime, GameTime());
	// A turret fires all its barrels together, so the count of shots grows by whole salvos.
	EXPECT_EQ(Unit(0).m_BattleLog->MainGun_ShootCount % aft.m_Barrel, 0);
	// The turret's transform is read next, so it has to be brought to the yaw that the aiming has
	// reached.
	ship.PoseTurrets();
	EXPECT_LT(Angle(aft.m_Turret->Forward(), Level(Unit(1).GetCurrentPos() - aft.m_Turret->GetPosition())), 2);

	const float left = aft.m_ReloadTime - GameTime();
	// A break lasts 100 over the repair rate, here 100 / 12.5 = 8 seconds. The ship then fights
	// for just those 8 seconds, and the time left to reload must come out unchanged: the reload
	// stands still while the turret is broken.
	ship.GetModule(aft.m_ModuleNum).SetModuleBreak(100 / 8.f);
	Fights(ship, 8, [] { return false; });
	EXPECT_NEAR(aft.m_ReloadTime - GameTime(), left, 0.1);
}

TEST_F(Weapons, GunsAreSurestAtPointBlank)
{
	Open({"own 0 0 0 BB_us_Iowa", "enemy 1 -70 0 TV_us_T2_Tanker"});
	Freeze();
	UnitControl_Ship &ship = Ship(0);
	const UnitControl_Weapon &aft = *ship.m_MainGunB;
	ASSERT_TRUE(Fights(ship, 60, [] { return Unit(0).m_BattleLog->MainGun_ShootCount > 0; }));
	// The scatter checked next shrinks with the range, so the target must really lie within a
	// fifth of it. The bound of 0.21 leaves a little over that fifth.
	ASSERT_LT(aft.m_TargetRange, 0.2f * aft.m_ShootRange);
	for(const ShootMainGun *shell : Flying(Shots().m_ShootMainGunA))
		EXPECT_LE(glm::distance(shell->m_TargetPoint, aft.m_PredictionPoint), 0.21f * aft.m_Turrets[0].m_Precision);

	O_SecondaryGunSpec &guns = ship.m_SpecStatus->SecondaryGun;
	// With no accuracy and no belt armour, only the last argument still decides: 0 is a sure hit
	// and 1 a sure miss. One hit does the damage of all the barrels, and the miss must add nothing
	// to the sum.
	guns.Accuracy[0] = 0;
	Ship(1).m_SpecStatus->Hull.BeltArmor = 0;
	const int before = Lost(1);
	EXPECT_TRUE(Ship(1).HitCheck_SecondaryGun(ship, 0, 0));
	EXPECT_FALSE(Ship(1).HitCheck_SecondaryGun(ship, 0, 1));
	EXPECT_EQ(Lost(1) - before, guns.Damage[0] * guns.Barrel[0]);
}

TEST_F(Weapons, GunsThatFirstAimInAPauseStillFire)
{
	Skirmish(50, {"own 0 0 0 BB_us_Iowa", "enemy 120 380 90 TV_us_T2_Tanker"}).Open();
	// Ten frames pass while game time hardly moves, so the guns take their first aim with a step
	// close to zero. The scale goes back to 1 before the wait, or ten seconds of game time would
	// hardly come.
	World::Get().Clock.TimeScale = 0.0001f;
	for(int frame = 0; frame < 10; frame++)
		World::Get().Frame();
	World::Get().Clock.TimeScale = 1;
	EXPECT_TRUE(Within(10, [] { return Unit(0).m_BattleLog->MainGun_ShootCount >= 6; }));
}

TEST_F(Weapons, GunsThatFirstAimInAStalledFrameStillTakeCare)
{
	Skirmish(50, {"own 0 0 0 DD_us_Fletcher", "enemy 60 60 90 TV_us_T2_Tanker"}).Open();
	// The first aim falls into frames with a step of kLongestFrame. The gun must still turn onto
	// the target before it calls itself ready.
	for(int frame = 0; frame < 2; frame++)
		World::Get().Frame(Clock::kLongestFrame);
	const Turret &gun = Ship(0).m_MainGunF->m_Turrets[0];
	ASSERT_TRUE(Within(20, [&] { return gun.m_AimReady; }));
	Ship(0).PoseTurrets();
	// The ships are not frozen here and the bearing is to where the target is now, not to the
	// lead, so the allowance is wider than for a ship at rest.
	EXPECT_LT(Angle(gun.m_Turret->Forward(), Level(Unit(1).GetCurrentPos() - gun.m_Turret->GetPosition())), 10);
}

TEST_F(Weapons, TorpedoesLeaveInAFanAndMountsTakeTurns)
{
	Open({"own 0 0 0 DD_us_Fletcher", "enemy 50 0 0 TV_us_T2_Tanker"});
	Freeze();
	UnitControl_Ship &ship = Ship(0);
	// Leaves the torpedoes as the weapon under test, with no main guns to sink the tanker first.
	ship.m_MainGuns.clear();
	const Turret &mount = ship.m_Torpedoes.at(0)->m_Turrets.at(0);
	const size_t tubes = size_t(mount.m_Barrel);
	ASSERT_TRUE(Fights(ship, 60, [&] { return Flying(Shots().m_ShootTorpedoA).size() == tubes; }));
	const std::vector<ShootTorpedo *> fan = Flying(Shots().m_ShootTorpedoA);
	// The angle is signed, so the first and last torpedo must lie at the two edges of the fan and
	// in this order.
	EXPECT_NEAR(SignedAngle(fan.front()->m_Direction, fan.back()->m_Direction, kUp), mount.m_SalvoAngle, 0.3);
	// The second mount must wait for more than 0.3 seconds after the first, but fire within the
	// second that follows.
	EXPECT_FALSE(Fights(ship, 0.3f, [&] { return Flying(Shots().m_ShootTorpedoA).size() > tubes; }));
	EXPECT_TRUE(Fights(ship, 1, [&] { return Flying(Shots().m_ShootTorpedoA).size() > tubes; }));
	EXPECT_TRUE(Within(30, [] { return Unit(0).m_BattleLog->Torpedo_HitCount > 0; }));
}

TEST_F(Weapons, OnlyASubmarinesTorpedoTurnsTowardsAFoeNearItAndRunsPastItsAim)
{
	Open({"own 0 -400 0 SS_us_Gato DD_us_Fletcher", "enemy 0 230 0 TV_us_T2_Tanker"});
	Freeze();
	// The tanker lies ahead at x = 0. A submarine's torpedo 60 to the left turns right and one 60
	// to the right turns left; at 200 the foe is too far off. The destroyer's torpedo keeps
	// straight on and is spent once it has passed its aim, one unit ahead.
	const struct {
		size_t shooter;
		float x, turn; // degrees to the right, after a second
		bool runsOn;
	} cases[] = {{0, -60, 2.5f, true}, {0, 60, -2.5f, true}, {0, -200, 0, true}, {1, -60, 0, false}};
	for(const auto &shot : cases)
		Shots().UseShoot(Unit(shot.shooter), ShootType::Torpedo, 0, {shot.x, 0, 200}, {shot.x, 0, 201});
	const std::vector<ShootTorpedo *> torpedoes = Flying(Shots().m_ShootTorpedoA);
	// Shots come back in the order fired, which pairs torpedo i with case i. The pointers stay
	// good after a torpedo is spent, because the pool keeps it.
	ASSERT_EQ(torpedoes.size(), std::size(cases));
	Pass(1);
	for(size_t i = 0; i < torpedoes.size(); i++) {
		EXPECT_NEAR(SignedAngle(kForward, torpedoes[i]->m_Direction, kUp), cases[i].turn, 0.2) << i;
		EXPECT_EQ(torpedoes[i]->m_Sequence == Projectile::Sequence::Move, cases[i].runsOn) << i;
	}
	EXPECT_TRUE(Within(17, [] { return Flying(Shots().m_ShootTorpedoA).empty(); })) << "none looks for ever";
}

TEST_F(Weapons, OnlyTheAntiAirSectorThatBearsFollowsAnAircraftAndThenGoesBackToRest)
{
	Open({"own 0 -400 0 BB_us_Iowa", "enemy 0 400 0 TV_us_T2_Tanker"});
	Freeze();
	const UnitControl_Ship &ship = Ship(0);
	ASSERT_TRUE(ship.m_AAGunR && ship.m_AAGunL);
	// The direction is given in the ship's frame and offered to all sectors at each step; each
	// must decide for itself whether it bears. A zero direction stands for no aircraft.
	auto aim = [&](Vec3 direction) {
		Within(15, [&] {
			for(UnitControl_Weapon *sector : ship.m_AAGuns)
				sector->ReadyControl_AAGun(ship.m_ThisT->DirectionToWorld(direction));
			return false;
		});
	};
	aim({1, 0.3f, 1});
	for(const Turret &mount : ship.m_AAGunR->m_Turrets) {
		EXPECT_GT(ship.m_ThisT->ToLocal(mount.m_Turret->GetPosition()).x, 0);
		// Yaw counts from the mount's place of rest. The direction {1, 0.3, 1} bears 45 degrees to
		// starboard, and from a rest on the beam that is 45 - 90 = -45.
		EXPECT_NEAR(mount.m_Yaw, -45, 2);
		EXPECT_TRUE(mount.m_AimReady);
	}
	EXPECT_EQ(std::ranges::count(ship.m_AAGunL->m_Turrets, true, &Turret::m_AimReady), 0);
	aim(kZero);
	for(const UnitControl_Weapon *sector : ship.m_AAGuns)
		for(const Turret &mount : sector->m_Turrets) {
			EXPECT_NEAR(mount.m_Yaw, 0, 0.1);
			EXPECT_FALSE(mount.m_AimReady);
		}
}

TEST_F(Weapons, WhatAShellDoesDependsOnWhereItGoesInAndHowDeep)
{
	Open({"own 0 -400 0 BB_us_Iowa", "enemy 0 400 0 BB_jp_Yamato"});
	Freeze();
	UnitControl_Ship &ship = Ship(1);
	const O_HullSpec &hull = ship.m_SpecStatus->Hull;
	const Vec3 bow = ship.m_ThisT->GetPosition(), turret = Inside(1, ModuleType::MainGun), engine = Inside(1, ModuleType::Engine);
	// The fuse rate is 2, so a shell fails below the armour, pierces up to twice the armour and
	// goes right through beyond that. The cases strike the same ship one after another with no
	// time passing, so their order matters: the last row still finds the turret broken by the row
	// before it.
	const struct {
		Vec3 point;
		float penetration;
		PierceStatus pierce;
		int damage;
		bool breaks = false, floods = false;
	} cases[] = {{bow, 0.9f * float(hull.BeltArmor), PierceStatus::NonPierce, 10 + 3},
	             {bow, 1.5f * float(hull.BeltArmor), PierceStatus::Pierce, 100},
	             {bow, 2.1f * float(hull.BeltArmor), PierceStatus::OverPierce, 30},
	             {turret, 0.9f * float(hull.TurretArmor), PierceStatus::NonPierce, 20 + 3},
	             {engine, 1.5f * float(hull.BeltArmor), PierceStatus::Pierce, 400 + 7},
	             {turret, 1.5f * float(hull.TurretArmor), PierceStatus::Pierce, 200 + 7, true},
	             {engine, 2.1f * float(hull.BeltArmor), PierceStatus::OverPierce, 300 + 7, true, true}};
	for(const auto &shot : cases) {
		SCOPED_TRACE(shot.damage);
		const int before = Lost(1);
		EXPECT_EQ(Strike(0, 1, shot.point, shot.penetration, 2).m_HitPierceStatus, shot.pierce);
		EXPECT_EQ(Lost(1) - before, shot.damage);
		EXPECT_EQ(!ship.m_DS_MainGun.GetEndCheck(), shot.breaks);
		EXPECT_EQ(!ship.m_DS_Flood.GetEndCheck(), shot.floods);
	}
	// Flooding takes 0.003 of her full strength, rounded down, so 300 of 100000. It is logged
	// among the torpedo floods though a shell let the water in.
	EXPECT_EQ(ship.m_DS_Flood.Damage, FloorToInt(0.003f * float(Unit(1).SurvivabilityMax)));
	EXPECT_EQ(Unit(0).m_BattleLog->Torpedo_Flood_Count, 1);

	// Once the battle is over even a shell that pierces anything must count as out and do no harm.
	Game().m_GameSequence = SequenceType::End;
	const int before = Lost(1);
	EXPECT_EQ(Strike(0, 1, bow, 1e6f, 1e6f).m_HitType, HitType::Out);
	EXPECT_EQ(Lost(1), before);
}

TEST_F(Weapons, HerDefenceTakesItsShareOfATorpedosDamage)
{
	Open({"own 0 -400 0 DD_us_Fletcher", "enemy 0 400 0 BB_jp_Yamato"});
	Freeze();
	Ship(1).m_SpecStatus->Hull.TorpedoDefense = 30;
	ShootTorpedo &torpedo = *Shots().m_ShootTorpedoA.m_Shots.back();
	torpedo.m_UnitControl = &Unit(0);
	torpedo.m_AttackSpec.m_Damage = 1000;
	Ship(1).HitCheck_Torpedo(torpedo);
	// A defence of 30 takes 30 percent: 1000 * (1 - 0.3) = 700.
	EXPECT_EQ(Lost(1), 700);
}

TEST_F(Weapons, AFatalHitIsInHerOwnLogAndCannotHappenWhileSinkingIsOff)
{
	Open({"own 0 -400 0 DD_us_Fletcher DD_us_Benson", "enemy 0 400 0 BB_jp_Yamato"});
	Freeze();
	Unit(0).Survivability = 50;
	const Vec3 bow = Ship(0).m_ThisT->GetPosition();
	Game().m_EditControl.m_IsSink = false;
	// Unit 2 is the enemy battleship. The huge fuse rate keeps the shell from going right through
	// the thin hull, so it does its full 100 against the 50 left. With sinking off, nothing at all
	// is taken.
	Strike(2, 0, bow, 1e4f, 1e6f);
	EXPECT_EQ(Unit(0).Survivability, 50);

	Game().m_EditControl.m_IsSink = true;
	const int logged = Unit(0).m_BattleLog->Hull_Damage;
	Strike(2, 0, bow, 1e4f, 1e6f);
	EXPECT_EQ(Ship(0).m_SlotStatus, ShipSlotStatus::Destroy);
	// The log gets the whole 100, not just the 50 she had left.
	EXPECT_EQ(Unit(0).m_BattleLog->Hull_Damage - logged, 100);
	ASSERT_EQ(Game().m_ResultInfo.size(), 1u);
	EXPECT_EQ(Game().m_ResultInfo[0]->Shooter, &Unit(2));
}

TEST_F(Weapons, AFireIsStartedOnceAndOnlyAgainstWhatCanBurn)
{
	Open({"own 0 -400 0 BB_us_Iowa", "enemy 0 400 0 BB_jp_Yamato", "works 200 400 0 TA_Barge_01"}, 10);
	Freeze();
	Ship(0).m_SpecStatus->MainGun.FireChance = 1e4f;
	// Ship 1 is set on fire twice. The second attempt must neither add to the damage nor raise the
	// shooter's count, and the barge must not burn at all.
	for(size_t victim : {1, 2, 1})
		Ship(victim).SetDebuff_Normal(DebuffType::Fire, Unit(0));
	EXPECT_EQ(Ship(1).m_DS_Fire.Damage, 10 + 150);
	EXPECT_TRUE(Ship(2).m_DS_Fire.GetEndCheck());
	EXPECT_EQ(Unit(0).m_BattleLog->MainGun_Fire_Count, 1);
	// A fire burns for 100 over the damage control rate: at 5 a second it would last 20 seconds.
	EXPECT_NEAR(Ship(1).m_DS_Fire.EndTime - GameTime(), 100 / Ship(1).m_SpecStatus->Hull.DamageControlPerSec, 0.01);
}

TEST_F(Weapons, AShipCatchesOnlyWhatSheIsNotProofAgainst)
{
	Open({"own 0 -400 0 BB_us_Iowa", "enemy 0 400 0 BB_jp_Yamato DD_jp_Kagero"});
	Freeze();
	// A chance of 100 against a resistance of 100 comes to nothing, and against 0 it is certain,
	// so no luck is left in the outcome.
	Ship(0).m_SpecStatus->MainGun.FireChance = Ship(0).m_SpecStatus->Torpedo.FloodChance = 100;
	Ship(1).m_SpecStatus->Hull.FireResistance = Ship(2).m_SpecStatus->Hull.FloodResistance = 100;
	Ship(1).m_SpecStatus->Hull.FloodResistance = Ship(2).m_SpecStatus->Hull.FireResistance = 0;
	for(size_t victim : {1, 2}) {
		Ship(victim).SetDebuff_Normal(DebuffType::Fire, Unit(0));
		Ship(victim).SetDebuff_Normal(DebuffType::Flood, Unit(0));
		// GetEndCheck is true when nothing is going on, so each ship must be free of just what she
		// is proof against.
		EXPECT_EQ(Ship(victim).m_DS_Fire.GetEndCheck(), victim == 1);
		EXPECT_EQ(Ship(victim).m_DS_Flood.GetEndCheck(), victim == 2);
	}
}

TEST_F(Weapons, AShellPassesFriendsAndSplashesAllFoesNearIt)
{
	Open({"own 0 -400 0 BB_us_Iowa", "ally 0 -300 90 BB_uk_Vanguard", "enemy -4 300 0 DD_jp_Kagero",
	      "enemy 4 300 0 DD_jp_Fubuki"});
	Freeze();
	O_MainGunSpec &gun = Ship(0).m_SpecStatus->MainGun;
	gun.NearDamage = 70;
	const Vec3 friendly = Level(Unit(1).GetCurrentPos()),
	           between = Level(Unit(2).GetCurrentPos() + Unit(3).GetCurrentPos()) / 2.f;
	// The first shell crosses the friend's hull and ends in the sea beyond her. The second comes
	// down between two destroyers 8 apart.
	Shots().UseShoot(Unit(0), ShootType::MainGun, 0, friendly + Vec3(0, 1, -8), friendly + Vec3(0, 0, 8));
	Shots().UseShoot(Unit(0), ShootType::MainGun, 0, between + Vec3(0, 1, -40), between);
	Pass(1);
	EXPECT_EQ(Shots().m_ShootMainGunA.m_Shots[0]->m_HitType, HitType::Sink);
	EXPECT_EQ(Lost(1), 0);
	for(size_t foe : {2, 3})
		EXPECT_EQ(Lost(foe), CeilToInt(0.05f * float(gun.Damage[0])) + 70);
}

TEST_F(Weapons, APoolGrowsByOneAndHandsOutItsFirstFreeShell)
{
	Open({"own 0 -400 0 BB_us_Iowa", "enemy 0 400 0 BB_jp_Yamato"});
	Freeze();
	const auto &pool = Shots().m_ShootMainGunA.m_Shots;
	auto fire = [](float distance) { Shots().UseShoot(Unit(0), ShootType::MainGun, 0, {100, 1, 0}, {100, 0, distance}); };
	// No frame runs in this loop, so no shell comes free and the 201st has to enlarge the pool of
	// 200. The enemy's pool must stay as it was. Shell 5 is aimed at its own level place, so it
	// alone has ended 1.5 seconds later.
	for(int shell = 0; shell <= 200; shell++)
		fire(shell == 5 ? 0 : 400);
	EXPECT_EQ(pool.size(), 201u);
	EXPECT_EQ(Shots().m_ShootMainGunE.m_Shots.size(), 200u);
	Pass(1.5);
	fire(77);
	EXPECT_EQ(pool.size(), 201u);
	// The aim at 77 marks the new shell and shows that it took the place of shell 5.
	EXPECT_EQ(pool[5]->m_TargetPoint.z, 77);
}

TEST_F(Weapons, ADepthChargeHurtsDivedFoesByTheirDistance)
{
	Open({"own 0 -400 0 DD_us_Fletcher", "enemy 0 400 0 SS_de_Type_VIIC"});
	Freeze();
	Ship(0).m_SpecStatus->DepthCharge.Damage = 3000;
	// Strength enough for all the drops, so each loss shows in full.
	Unit(1).SurvivabilityMax = Unit(1).Survivability = 100000;
	const struct {
		YaxisStatus layer;
		float distance;
		int damage;
	} cases[] = {{YaxisStatus::Dive, 5, 2000}, {YaxisStatus::Dive, 10.2f, 0}, {YaxisStatus::Surface, 1, 0}};
	for(const auto &drop : cases) {
		const int before = Lost(1);
		Unit(1).YaxisType = drop.layer;
		const Vec3 point = Level(Unit(1).GetCurrentPos()) + kRight * drop.distance;
		Shots().UseShoot(Unit(0), ShootType::DepthCharge, 0, point + Vec3(5, 0.3f, 0), point);
		Pass(2);
		EXPECT_NEAR(Lost(1) - before, drop.damage, 5) << drop.distance;
	}
}

TEST_F(Weapons, AMineGoesOffOnceUnderAnyHull)
{
	Open({"own 0 -60 0 BB_us_Iowa", "enemy 400 400 0 TV_us_T2_Tanker", "mines 0 0 0 100 50"});
	const UnitControl_SeaMine &field = *World::Get().FindComponent<UnitControl_SeaMine>();
	// Fifteen mines on 100 by 50 make five columns and three rows, 25 apart, starting at the
	// corner (-50, -25).
	ASSERT_EQ(field.SeaMineList.size(), 15u);
	EXPECT_NEAR(glm::distance(field.SeaMineList.front()->GetPosition(), Vec3(-50, 0, -25)), 0, 1e-3);
	Ship(0).SetManualTarget_Point({0, 0, 200});
	ASSERT_TRUE(Within(120, [] { return Unit(0).GetCurrentPos().z > 45; }));
	// Her course along x = 0 crosses only the middle column, so three mines go off. The damage of
	// exactly three shows that a spent mine does not strike again under the rest of the hull.
	EXPECT_EQ(std::ranges::count(field.LiveList, false), 3);
	EXPECT_EQ(Unit(0).m_BattleLog->Hull_Damage, 3 * field.Damage);
}
