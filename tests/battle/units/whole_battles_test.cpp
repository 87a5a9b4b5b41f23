// The catalogue's units and the game's stages, as they are delivered.
#include <numeric>

#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/weapons/weapon.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "engine/journey/uneven_frames.h"
#include "tests/battle/units/skirmish_run.h"
#include "tools/run/battle_steps.h"

namespace {

using WholeBattles = SkirmishRun;

// Adds up the turrets of all groups, because a ship holds them by group while the catalogue lists
// numbers per mounting. Only the totals can be compared.
int CountTurrets(const std::vector<UnitControl_Weapon *> &groups)
{
	int count = 0;
	for(const UnitControl_Weapon *group : groups)
		count += int(group->m_Turrets.size());
	return count;
}

int Sum(const std::vector<int> &turrets) { return std::accumulate(turrets.begin(), turrets.end(), 0); }

// Places one of each unit in the catalogue and compares what was built from its model with what
// its record promises: turret totals, depth charges, squadrons, hit volumes and effects.
TEST_F(WholeBattles, EveryUnitOfTheCatalogueIsArmedFromHerModel)
{
	Skirmish all(1, {"own 0 -400 0 DD_us_Benson"});
	for(const Ref<O_ShipSpecStatus> &spec : Tables().ShipSpecStatusList)
		all.Place((spec->GetUnitType() == UnitType::Ship ? "enemy 0 400 0 " : "works 0 400 0 ") + spec->Index);
	Open(all);
	// Guards against a nearly empty catalogue, with which the loop below would pass without
	// checking much.
	ASSERT_GT(Game().m_StageLevelUnit.size(), 100u);
	for(const Ref<UnitControl> &unit : Game().m_StageLevelUnit) {
		const UnitControl_Ship &ship = *unit->UC_Ship;
		const O_ShipSpecStatus &spec = *ship.m_SpecStatus;
		SCOPED_TRACE(spec.Index);
		EXPECT_EQ(CountTurrets(ship.m_MainGuns), Sum(spec.MainGun.Turret));
		EXPECT_EQ(CountTurrets(ship.m_SecondaryGuns), Sum(spec.SecondaryGun.Turret));
		EXPECT_EQ(CountTurrets(ship.m_Torpedoes), Sum(spec.Torpedo.Turret));
		EXPECT_EQ(ship.m_DepthChargeM.empty(), !spec.DepthCharge.UseCheck);
		EXPECT_EQ(ship.m_SquadronInfo.empty(), !spec.FlightDeck.UseCheck);
		EXPECT_FALSE(ship.m_HitVolumes.empty());
		EXPECT_TRUE(unit->StatusEffect);
	}
}

// Fights the same battle twice from one seed and compares the strength each unit has lost. An
// effect that drew from the shared random numbers or touched a unit would make the lists differ.
TEST_F(WholeBattles, ASeededBattleGoesTheSameWayWithAndWithoutItsEffects)
{
	auto fight = [](bool casual) {
		const Skirmish skirmish(50, {"own 0 -100 0 CL_us_Omaha CV_us_Langley", "enemy 0 100 180 CL_jp_Sendai DD_jp_Fubuki"});
		random::Seed(7);
		skirmish.Open(casual);
		// 1350 frames, a fixed number, so both fights take the same steps.
		for(int frame = 0; frame < 30 * 45; frame++)
			World::Get().Frame();
		std::vector<int> hitPoints;
		for(const Ref<UnitControl> &unit : Game().m_StageLevelUnit)
			hitPoints.push_back(unit->SurvivabilityMax - unit->Survivability);
		return hitPoints;
	};
	const std::vector<int> plain = fight(true);
	// Two battles in which nobody was hit would agree without proving anything.
	EXPECT_GT(Sum(plain), 0);
	// The second fight starts from a fresh run, so nothing left over from the first can influence
	// it.
	Restart();
	EXPECT_EQ(fight(false), plain);
}

// --- Frames of any length

bool IsFinite(Vec3 v) { return std::isfinite(v.x + v.y + v.z); }

// Adds positions and way points before testing them: one infinite or undefined part makes the
// whole sum so, and a single test covers them all.
bool AllIsFinite(const Manager_Game &game)
{
	for(const Ref<UnitControl> &unit : game.m_StageLevelUnit)
		if(const UnitControl_Ship &ship = *unit->UC_Ship; !IsFinite(ship.m_UnitBody->GetPosition() + ship.l_WayPoint))
			return false;
	for(const Ref<LegionAircraftSquadronInfo> &squadron : game.m_GroupSquadron)
		for(const UnitControl_Aircraft *aircraft : squadron->Member)
			if(!IsFinite(aircraft->currentPoint + aircraft->wayPoint + aircraft->attackPoint))
				return false;
	return true;
}

// The time at which a main gun last fired, taken over all turrets. A turret ready again at 130
// with an interval of 10 fired at 120. The result is 0 for a ship without main guns.
float LastSalvo(const UnitControl_Ship &ship)
{
	float last = 0;
	for(const UnitControl_Weapon *group : ship.m_MainGuns)
		for(const auto &turret : group->m_Turrets)
			last = std::max(last, turret.m_ReloadTime - turret.m_ReloadInterval);
	return last;
}

// Nobody can sink, so whoever keels over or falls silent was lost to a long frame.
TEST_F(WholeBattles, ALongOneOnABusyMachineKeepsItsShipsFightingAndItsAircraftOutOfTheWater)
{
	Open({"own 0 -150 0 CL_us_Omaha CV_us_Langley", "enemy 0 150 180 CL_jp_Sendai DD_jp_Fubuki"});
	Game().m_EditControl.m_IsSink = false;
	UnevenFrames frames(1);
	while(Game().m_GameSequence == SequenceType::Play) { // for 15 minutes
		World::Get().Frame(frames.Next());
		ASSERT_TRUE(AllIsFinite(Game()));
		// Up().y is the cosine of the tilt, so 0.9 allows a list of about 25 degrees.
		for(const Ref<UnitControl> &unit : Game().m_StageLevelUnit)
			ASSERT_GT(unit->UC_Ship->m_UnitBody->Up().y, 0.9f);
		// Covers aircraft on deck as well as those in the air.
		for(const LegionAircraftSquadronInfo *squadron : Ship(1).m_SquadronInfo)
			for(const UnitControl_Aircraft *aircraft : squadron->Member)
				ASSERT_GT(aircraft->m_ThisT->GetPosition().y, 0);
	}
	// Ship 1 is the carrier, watched through her aircraft above; the other three must have fired
	// within the last minute.
	for(const size_t ship : {0, 2, 3})
		EXPECT_GT(LastSalvo(Ship(ship)), GameTime() - 60) << ship;
}

// Joins the signed-in run with a parameter, the name of the stage to play.
class StageOfAKind : public SkirmishRun, public testing::WithParamInterface<const char *> {};

// Its frames are short, usual and paused by turns.
TEST_P(StageOfAKind, IsPlayedToItsEnd)
{
	ASSERT_TRUE(LaunchBattle(GetParam(), 0));
	Manager_Game &game = StartUnwatched(true);
	// One round is 10 paused frames, then 120 short ones making 1 second, then 300 usual ones
	// making 10.
	const struct {
		int frames;
		double length;
		bool paused;
	} turns[] = {{10, 1.0 / 30, true}, {120, 1.0 / 120, false}, {300, 1.0 / 30, false}};
	// The end is noticed only between rounds, so frames may go on for up to a round after the
	// battle is over.
	while(game.m_GameSequence == SequenceType::Play)
		for(const auto &turn : turns) {
			game.GamePauseControl(turn.paused);
			for(int frame = 0; frame < turn.frames; frame++)
				World::Get().Frame(turn.length);
			ASSERT_TRUE(AllIsFinite(game));
		}
	// An exercise lasts its time unless the player does well; every other stage is fought out.
	EXPECT_TRUE(game.BattleInfo().IsDaily() || !game.GetTimeOver());
}

// Each test is named after its stage, which works because these names consist of letters, digits
// and underscores, as GoogleTest requires.
INSTANTIATE_TEST_SUITE_P(Kinds, StageOfAKind,
                         testing::Values("1_1_Normal_1", "1_5_Normal_2", "1_7_Normal_2", "1_8_Normal_2", "1_9_Normal_3",
                                         "2_2_Normal_2", "DailyMission_001", "DailyMission_002", "DailyMission_003", "Bermuda_01",
                                         "BattleEscort_1_1"),
                         [](const auto &info) { return std::string(info.param); });

} // namespace
