/*
 * Runs skirmishes and checks what can be seen and heard in them: gunfire, music and weather, the
 * pool of sound sources, breakdowns, wakes, sinking hulls, flak and tow lines. A test describes
 * the ships in a few lines of text, often changes one of them directly, lets time pass and then
 * reads sources, particle systems or bounds from the current world. Sounds are counted by a part
 * of their clip's name, so these checks depend on how clips are named. One test needs no battle
 * and bursts an emitter in a world of its own.
 */
#include "battle/effects/custom_wake.h"
#include "battle/effects/effect_control_audio.h"
#include "battle/effects/effect_control_global.h"
#include "battle/effects/effect_control_smoke.h"
#include "battle/effects/effect_control_wake.h"
#include "battle/effects/sunk_control.h"
#include "battle/effects/weapon_emit_control.h"
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/battle_log.h"
#include "battle/units/weapons/weapon.h"
#include "core/kit/manager_audio.h"
#include "engine/draw/renderer.h"
#include "engine/effects/particles.h"
#include "engine/effects/ribbon.h"
#include "engine/tree/tree.h"
#include "tests/battle/units/skirmish_run.h"
#include "tests/engine/loudness.h"
#include "tools/run/battle_steps.h"

namespace {

class BattleEffects : public SkirmishRun {
protected:
	void OpenShown(const std::vector<std::string> &lines)
	{
		Skirmish(50, lines).Open(false);
		Pass(0.3);
	}
	static EffectControl_Audio &Audio() { return *Game().m_AudioControl; }
	static bool Plays(const Obj &effect) { return effect->GetBelow<ParticleSystem>()->IsPlaying(); }
	// How many sources play a sound whose name holds that.
	static int Sounding(std::string_view part)
	{
		// A source counts only if it plays, has some volume and holds a clip; the clip is tested
		// before its name is read.
		return int(std::ranges::count_if(World::Get().FindComponents<SoundSource>(), [&](const SoundSource *source) {
			return source->IsPlaying() && source->volume > 0 && source->GetClip() &&
			       source->GetClip()->name.find(part) != std::string::npos;
		}));
	}
};

} // namespace

TEST(WeaponEmitControl, BurstsOverlapInOneHierarchyOrTakeACopyEach)
{
	World world;
	world.Frame();
	// Both types have to show the same particles and may differ only in how many hierarchies hold
	// them.
	for(WeaponEffectType type : {WeaponEffectType::New, WeaponEffectType::Legacy}) {
		const Obj emitter = BuildTree(R"(<o name="Splash"> <WeaponEmitControl particle="Particle"/> <o name="Particle">
			<ParticleSystem playOnStart="false" duration="2"> <bursts count="3"/> </ParticleSystem> </o> </o>)");
		WeaponEmitControl &control = *emitter->Get<WeaponEmitControl>();
		control.Init(type);
		// No frame runs between the bursts, so none can end early: 101 bursts of 3 particles have
		// to make 303.
		for(int burst = 0; burst < 101; burst++)
			control.Emit({float(burst), 0, 0});
		int particles = 0;
		for(const ParticleSystem *system : emitter->GetAllBelow<ParticleSystem>())
			particles += system->Count();
		EXPECT_EQ(particles, 303);
		// The system lasts 2 seconds, so after 2.1 the old bursts are over. One more burst then
		// has to reuse an entry: the list stays at 1 or 101 and doesn't grow to 102.
		world.Run(2.1);
		control.Emit(kZero);
		EXPECT_EQ(control.m_ParticleStatusLIst.size(), type == WeaponEffectType::New ? 1u : 101u);
	}
	// The limits belong to the heavier class: 202.9 is still DD, while 203 is already CA and 305
	// already BB.
	EXPECT_EQ(CalibreClassOf(202.9f), CalibreClass::DD);
	EXPECT_EQ(CalibreClassOf(203), CalibreClass::CA);
	EXPECT_EQ(CalibreClassOf(305), CalibreClass::BB);
}

TEST_F(BattleEffects, NoNumberOfShotsDrownsTheMusicTheSeaOrAClick)
{
	Skirmish(50, {"own 0 0 0 BB_us_Iowa", "enemy 0 420 0 TV_us_T2_Tanker"}).Launch();
	ASSERT_TRUE(Within(20, [] { return Manager_Game::Instance() && Game().m_IsInit; }));
	Pass(2);
	Manager_Audio &interface = *Manager_Audio::Instance();
	// More than there are voices, and too faint to be told from silence.
	for(int i = 0; i < 100; i++) {
		const Handle<SoundSource> shot = MakeSoundSource("Audio/InGame/SE/AudioSource/Effect_Ingame_Gun_380_Fire_01");
		shot->blend = 0;
		shot->volume = 0.0006f;
		// A loop keeps its voice busy through all three measurements below instead of running out.
		shot->loop = true;
		shot->PlayDelayed(float(i) * 0.01f);
	}
	const Handle<SoundSource> sources[] = {interface.m_BGM, Audio().m_AudioWeather, interface.m_UI};
	// Each source is heard with the other two muted, so the loudness measured can't come from
	// them, and the shots are too faint to account for it. The click is there for the turn of
	// m_UI.
	for(const Handle<SoundSource> &source : sources) {
		for(const Handle<SoundSource> &other : sources)
			other->mute = other != source;
		const Loudness loudness = Listen(0.5f, [&] { interface.SoundOneShot("Button_Normal"); });
		EXPECT_GT(loudness.left, 0.005) << source->GetObject().GetPath();
	}
}

TEST_F(BattleEffects, SoundFollowsABattleAndDoesNotOutliveIt)
{
	Skirmish(50, {"own 0 0 0 BB_us_Iowa", "enemy 0 420 0 TV_us_T2_Tanker"}).Launch();
	ASSERT_TRUE(Within(20, [] { return Manager_Game::Instance() && Game().m_IsInit; }));
	Pass(6);
	ASSERT_EQ(Game().m_GameSequence, SequenceType::Ready);
	EXPECT_EQ(Manager_Audio::Instance()->m_BGM_Type, Manager_Audio::BGM_Type::Ingame);
	EXPECT_TRUE(Manager_Audio::Instance()->m_BGM->IsPlaying());
	EXPECT_EQ(Sounding("Sea_Open"), 1) << "the weather waits for the start";

	Game().PlaySequence();
	// Enough survivability to outlast the shells, so that the battle doesn't end before the sounds
	// have been counted.
	Unit(1).Survivability = 1 << 30;
	// A reference, so that the condition below sees the count go up while the world runs.
	const int &shells = Unit(0).m_BattleLog->MainGun_ShootCount;
	ASSERT_TRUE(Within(40, [&] { return shells >= 6; }));
	// Three shells share one sound, so 6 shells make 2. The clip may carry either calibre's name,
	// hence the sum.
	EXPECT_EQ(Sounding("Gun_380_Fire") + Sounding("Gun_460_Fire"), shells / 3);

	// The fire is set to last 100 seconds, far beyond the battle, so its sound has to be stopped
	// by the end of the battle and can't just run out.
	Ship(0).m_DS_Fire.SetData(nullptr, 0, GameTime() + 100, 1, 1, 25);
	Pass(0.1);
	EXPECT_EQ(Sounding("Debuff_FIre"), 1);
	Sink(Unit(1));
	ASSERT_TRUE(Within(5, [] { return Game().m_GameSequence == SequenceType::End; }));
	// From End on a new sound is refused, and those already playing have 1.2 seconds to fall
	// silent. From Result on new sounds are accepted again.
	EXPECT_FALSE(Audio().PlayAudioSE("FX_Dive_Sonar_0", 1, kZero));
	EXPECT_TRUE(Within(1.2f, [] { return Sounding("FX_") + Sounding("Effect_") + Sounding("Sea_Open") == 0; }));

	ASSERT_TRUE(Within(30, [] { return Game().m_GameSequence == SequenceType::Result; }));
	EXPECT_TRUE(Audio().PlayAudioSE("FX_Dive_Sonar_0", 1, kZero));
	// The sound started just before may still be playing, so this also shows that leaving the
	// battle silences it.
	Game().Unload();
	World::Get().LoadScene("MainScene");
	Pass(0.2);
	EXPECT_EQ(Sounding("FX_") + Sounding("Effect_") + Sounding("Sea_Open"), 0);
	EXPECT_NE(Manager_Audio::Instance()->m_BGM_Type, Manager_Audio::BGM_Type::Ingame);
}

TEST_F(BattleEffects, ThePoolOfSourcesGrowsAndNeverTakesALoop)
{
	OpenShown({"own 0 -400 0 BB_us_Iowa", "enemy 0 400 0 BB_jp_Yamato"});
	// No time passes between the calls, so no source comes free and each call has to add one to
	// the pool: 150, and 2 ships with 3 each, make 156.
	for(int sound = 0; sound < 150; sound++) {
		const Handle<SoundSource> source = Audio().PlayAudioSE("Effect_Ingame_Torpedo_Hit_0", 3, kZero);
		EXPECT_FALSE(source->GetObject().GetParent());
		// The pitch varies between 0.8 and 1; the tolerance is a little over 0.1 to allow for
		// rounding.
		EXPECT_NEAR(source->pitch, 0.9f, 0.1001f);
	}
	EXPECT_EQ(Game().m_EditControl.m_AudioPoolCount, 150 + 2 * 3) << "each ship keeps three, silent as they are";
	EXPECT_EQ(Sounding("Torpedo_Hit"), 150);
}

TEST_F(BattleEffects, AShipShowsHerTroublesAndNoneInReserve)
{
	OpenShown({"own 0 -400 0 CL_jp_Takao", "enemy 0 400 0 TV_us_T2_Tanker"});
	UnitControl_Ship &ship = Ship(0);
	const Obj fire = ship.Find("Condition/CA_Breakdown_Fire");
	ModuleStatus &turret = ship.GetModule(ship.m_MainGunF->m_Turrets[0].m_ModuleNum);
	const Obj breakdown = turret.Root->Find("CA_Breakdown_MainGun");
	// The cruiser has the effects whose names begin with CA, and the battleship's aren't on her at
	// all.
	EXPECT_FALSE(ship.GetObject().TryFind("Condition/BB_Breakdown_Fire"));
	EXPECT_FALSE(Plays(fire));

	// Set to last 100 seconds, so the fire still burns when she is taken out of play below; the
	// breakdown's effect is over within about 2.
	ship.m_DS_Fire.SetData(nullptr, 0, GameTime() + 100, 1, 1, 25);
	turret.SetModuleBreak(100 / 2.f);
	Pass(0.1);
	EXPECT_TRUE(Plays(fire) && Plays(breakdown));
	EXPECT_EQ(Sounding("Debuff_Break"), 1);
	Pass(2);
	EXPECT_FALSE(Plays(breakdown));
	EXPECT_EQ(Sounding("Debuff_Break"), 0);

	// She leaves play first and returns second, so the second pass shows that effect and sound
	// come back by themselves for a fire that went on burning.
	for(bool inPlay : {false, true}) {
		ship.SetStayControl(inPlay);
		Pass(0.1);
		EXPECT_EQ(Plays(fire), inPlay);
		EXPECT_EQ(Sounding("Debuff_FIre"), int(inPlay));
	}
}

TEST_F(BattleEffects, ASunkShipGoesUnderEitherWayEvenInAPause)
{
	OpenShown({"own 0 -400 0 DD_us_Fletcher DD_us_Benson DD_us_Gearing BB_us_Iowa CL_us_Brooklyn BB_jp_Nagato",
	           "enemy 0 400 0 TV_us_T2_Tanker"});
	Pass(10);
	EXPECT_NEAR(Ship(1).m_EC_Wake->m_BackWake.at(0).wake->timer, 0.5, 0.06);
	// Ship 0 is left out and stays afloat, so her side still has a ship while the others go down.
	const size_t lost[] = {1, 2, 3, 4, 5};
	for(size_t ship : lost)
		Ship(ship).SetDamage(Unit(ship).Survivability);
	Pass(3);
	EXPECT_EQ(Ship(1).m_EC_Smoke->m_Volume.at(0)->widthScale, 0);

	// The stage and the way of sinking are set by hand, so chance decides neither: ship 2 rolls
	// over and the others don't.
	for(size_t ship : lost) {
		Ship(ship).m_SunkControl->goingRoll = ship == 2;
		Ship(ship).m_SunkControl->sunkSequence = SunkControl::Stage::Explosion;
	}
	// The tiny time scale stands for a pause, so the hulls can sink only if they don't go by
	// scaled time. The single frame of 3600 seconds must not fling them away, and the 2700
	// ordinary frames after it let the sinking finish.
	World::Get().Clock.TimeScale = 0.0001f;
	World::Get().Frame(3600); // the computer sleeps
	for(int frame = 0; frame < 30 * 90; frame++)
		World::Get().Frame();
	for(size_t ship : lost) {
		EXPECT_LT(glm::length(Level(Ship(ship).m_UnitBody->GetLocalPosition())), 50) << ship;
		// The centre plus half the height is the top of the hull's box; below 0 means that all of
		// it is under water.
		const Bounds hull = Ship(ship).m_UnitBody->Get<Renderer>()->GetBounds();
		EXPECT_LT(hull.center.y + hull.extents.y, 0) << ship;
	}
	EXPECT_LT(Ship(2).m_UnitBody->Up().y, -0.8) << "keel up";
}

TEST_F(BattleEffects, AWakeReachesAShipsMiddleOnlyWhileHerSternIsUnderWater)
{
	OpenShown({"own 0 -400 0 BB_us_Iowa CV_us_Essex DD_jp_Kagero DD_us_Fletcher", "enemy 0 400 0 TV_us_T2_Tanker"});
	auto gap = [](size_t number) { // from her middle to where her wake begins
		const Bounds road = Ship(number).m_EC_Wake->m_BackWake.at(0).wake->Get<Renderer>()->GetBounds();
		// The distance from a point to a box: on each axis the part of the offset beyond half the
		// box's size, and 0 where there is none. An offset of 12 against a half size of 10 leaves
		// 2. A point inside gives exactly 0, which is why a check below can ask for equality.
		return glm::length(glm::max(glm::abs(Level(Ship(number).m_UnitBody->GetPosition() - road.center)) - road.extents, kZero));
	};
	auto gapSunk = [&](size_t number, float pitch) {
		Ship(number).SetDamage(Unit(number).Survivability);
		// Slow time lets one frame take in the new pitch while the ship hardly moves. The scale
		// has to be back at 1 before the next Pass.
		World::Get().Clock.TimeScale = 0.1f;
		Ship(number).m_UnitBody->SetLocalEuler({pitch, 0, 0});
		World::Get().Frame();
		World::Get().Clock.TimeScale = 1;
		return gap(number);
	};
	// This ship has to be tried before the 12 seconds pass, while her wake is still too short to
	// reach her middle even with her stern down.
	EXPECT_GT(gapSunk(3, -5), 1) << "she has only just set off";
	Pass(12);
	// Each ship is measured afloat, then with her stern down at -5 and then by the bow at 5. She
	// is already sunk the second time, so only the pitch differs.
	for(size_t number : {0, 1, 2}) {
		EXPECT_GT(gap(number), 1) << number;
		EXPECT_GT(glm::length(Ship(number).m_EC_Wake->m_BackWake.at(0).trail->lead), 0.5) << number << " shows its edge";
		EXPECT_EQ(gapSunk(number, -5), 0) << number;
		EXPECT_GT(gapSunk(number, 5), 1) << number << " by the bow";
	}
}

TEST_F(BattleEffects, FlakBurstsOnlyAroundAnAircraftThatIsUnderFire)
{
	OpenShown({"own 0 -400 0 CV_us_Yorktown", "enemy 0 400 0 TV_us_T2_Tanker"});
	UnitControl_Aircraft &leader = *Ship(0).m_SquadronInfo.at(1)->Member[0];
	ASSERT_TRUE(Within(30, [&] { return leader.m_FlightPlan == FlightPlan::Gathering; }));
	// The fire is set to end 2 seconds from now, so after the 6 seconds below the bursts have to
	// be silent.
	leader.HitCheck_AAGun(Unit(1), 1000, 0, GameTime() + 2);
	EXPECT_TRUE(Within(1, [] { return Sounding("AA_Exp") > 0; }));
	Pass(6);
	EXPECT_EQ(Sounding("AA_Exp"), 0);
}

TEST_F(BattleEffects, TowLinesHoldTheBowOfTheTowedHull)
{
	OpenShown({"own 200 -400 0 DD_us_Fletcher", "enemy 400 400 0 TV_us_T2_Tanker",
	           "convoy -200 0 90 AT_us_Navajo TV_us_T2_Tanker@0,-25"});
	// Ships are numbered in the order of the lines: 0 and 1 are the two sides, 2 is the tug and 3
	// the hull she tows.
	UnitControl_Ship &towed = Ship(3);
	ASSERT_TRUE(towed.TrailerCheck());
	// Moving the hull by hand means that the line can end at her bow only if it is laid anew
	// afterwards.
	towed.m_ThisT->SetPosition({0, 0, 300});
	Pass(1);
	const LineRenderer &line = *towed.Find<LineRenderer>("Condition/TrailerLink/Line_0");
	EXPECT_TRUE(line.IsEnabled());
	EXPECT_LT(glm::distance(line.GetPoint(0), towed.m_UnitBody->Find("Pos_WakeF")->GetPosition()), 2.5);
	Ship(2).SetDamage(Unit(2).Survivability);
	Pass(0.1);
	EXPECT_FALSE(line.IsEnabled());
}
