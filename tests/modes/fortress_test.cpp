#include <gtest/gtest.h>

#include "battle/control/battle_partners.h"
#include "modes/fortress/level.h"
#include "modes/fortress/manager_fortress.h"
#include "modes/fortress/manager_ui_pve.h"
#include "modes/fortress/popups.h"
#include "specs/ship_spec.h"
#include "specs/calculate_ship.h"
#include "tools/run/game_run.h"

using namespace Hexmarch;

namespace {

using Outcome = UnitSpecStatus_PVE::BattleOutcome;

// A captain at the stage screen, whose naval battles the test decides.
class FortressGame : public testing::Test {
protected:
	FortressGame()
	{
		PlayJourney("start account=captain scene=MainScene time=2026-05-01T12:00\nwithin 60 tap Lobby/Battle\n"
		            "tap Group_Main/Group_PvE\nhover StageInfo/MapInfo",
		            "test", &m_Runs, "");
	}
	// EXPECT, because ASSERT can't be used in a destructor.
	~FortressGame() override { EXPECT_EQ(ErrorCount(), m_Errors) << LastError(); }

	static void Frame() { World::Get().Frame(0.1); }
	// The test is asked before the first frame and once more after the loop, so it has to give the
	// same answer twice running. False means that the frames ran out.
	static bool RunUntil(const std::function<bool()> &test, int frames = 600)
	{
		while(!test() && frames-- > 0)
			Frame();
		return test();
	}

	void Begin(const std::string &stage)
	{
		Manager_UI_PVE &screen = *Manager_UI_PVE::Instance();
		screen.Stage_BattleEnd();
		screen.Stage_Select("Fortress_" + stage, 0);
		screen.Stage_Battle();
		// A failure here leaves only Begin, and the calling test goes on.
		ASSERT_TRUE(RunUntil([] { return Fortress().m_CanvasRoot->IsActive(); }));
		Fortress().StartBattle = [this](const FortressEncounter &) {
			m_Battles++;
			// Turn().Unit is the attacker, so on the enemy's turn the player's fleet is the
			// Target. SetBattleEnd takes the player's side first either way.
			Outcome ally = Share(Turn().IsPlayersTurn() ? *Turn().Unit : *Turn().Target, m_AllyLeft);
			Turn().SetBattleEnd(ally, Share(Turn().IsPlayersTurn() ? *Turn().Target : *Turn().Unit, m_EnemyLeft));
			return true;
		};
		for(int fleet = 0; Cell * cell : Board().Cells)
			if(Hex(*cell).SpownPoint && fleet < 3) {
				// SelectUnit is given only the fleet's number, so its place has to be set
				// beforehand. The first three spawn points get fleets 0, 1 and 2.
				Turn().SpawnPoint = &Hex(*cell);
				Fortress().SelectUnit(fleet++);
			}
		Fortress().GameStart();
	}

	static Outcome Share(const Fortress_Object &unit, float share)
	{
		Outcome outcome;
		// An empty slot still gets its 0, which keeps the outcome in line with the fleet's slots.
		// The share is of the hull's full strength, so repeated draws at 0.5 don't wear a fleet
		// down.
		for(const Ref<const O_CalculateShip> &ship : unit.UnitSpecStatus->FleetStatus)
			outcome.push_back(ship ? int(float(ship->m_ShipSpecStatus->Hull.Survivability) * share) : 0);
		return outcome;
	}

	// Makes for the nearest enemy fleet and attacks it, a cell at a time.
	static void Act()
	{
		Fortress_Object &unit = *Turn().Unit;
		Unit *prey = nullptr;
		for(const Handle<Unit> &other : Board().Units)
			if(other->PlayerNumber > 0 && MapUnit(other)->Type() == MapUnitType::Fleet &&
			   (!prey || unit.DistanceTo(*other) < unit.DistanceTo(*prey)))
				prey = other;
		const CellList path = prey ? unit.FindPath_Custom(Board().Cells, *prey->Cell) : CellList();
		Fortress().ActionClick("Move");
		if(!path.empty())
			path.back()->SelectCell();
		Fortress().TurnEndClick(); // refused while the move runs
	}

	// Takes over what is still to be hired once no enemy fleet is left.
	static void HireOne()
	{
		for(const Handle<Unit> &other : Board().Units)
			if(other->PlayerNumber < 0 && MapUnit(other)->Type() != MapUnitType::Drydock) {
				const CellList path = Turn().Unit->FindPath_Custom(Board().Cells, *other->Cell);
				// Hiring returns without ending the turn, so the fleet can go on in a later frame.
				if(MapUnit(other)->HireCheck) {
					other->Cell->SelectCell();
					return Fortress().Popup_Hire->Hire();
				}
				Fortress().ActionClick("Move");
				path.back()->SelectCell();
				break;
			}
		Fortress().TurnEndClick();
	}

	static bool PlayUntil(const std::function<bool()> &isOver)
	{
		auto isEnemyFleet = [](const Handle<Unit> &unit) {
			return unit->PlayerNumber > 0 && MapUnit(unit)->Type() == MapUnitType::Fleet;
		};
		return RunUntil(
		        [&] {
			        // isOver comes first, so no move is made once the game is decided, not even
			        // when RunUntil asks again. During enemy turns and running actions the frames
			        // simply pass.
			        if(!isOver() && Turn().IsPlayersTurn() && !Turn().IsActionRunning())
				        std::ranges::any_of(Board().Units, isEnemyFleet) ? Act() : HireOne();
			        return isOver();
		        },
		        4000);
	}
	static bool IsDecided() { return !Fortress().isInit; }

	float m_AllyLeft = 1, m_EnemyLeft = 0;
	int m_Battles = 0;
	// Set before the constructor's body runs, so errors logged while the game starts count too.
	const int m_Errors = ErrorCount();
	JourneyRuns m_Runs;
};

} // namespace

TEST_F(FortressGame, EveryStageComesToAnEndAndCanBeWon)
{
	for(const char *stage : {"Strait", "Roadstead", "Narrows", "Outposts"}) {
		int wins = 0;
		for(unsigned seed = 1; seed <= 3; seed++) {
			random::Seed(seed);
			Begin(stage);
			ASSERT_TRUE(PlayUntil(IsDecided)) << stage << ", seed " << seed;
			// Each seed must bring the game to an end, but one win in three is enough.
			wins += Fortress().ObjectiveResult == ObjectiveResultType::Success;
		}
		EXPECT_GT(wins, 0) << stage;
	}
}

TEST_F(FortressGame, AfterADrawBothHoldACellAndTheLastFleetLosesTheGame)
{
	m_AllyLeft = m_EnemyLeft = 0.5f;
	Begin("Strait");
	// m_Battles rises inside StartBattle, before the outcome has been dealt with on the map, so
	// the cleared Target is waited for as well.
	ASSERT_TRUE(PlayUntil([&] { return m_Battles == 1 && !Turn().Target; }));
	for(const Handle<Unit> &unit : Board().Units)
		EXPECT_TRUE(unit->Cell->CurrentUnit == unit && unit->Cell->IsTaken) << unit->GetName();

	m_AllyLeft = 0;
	m_EnemyLeft = 1;
	ASSERT_TRUE(PlayUntil(IsDecided));
	EXPECT_EQ(Fortress().ObjectiveResult, ObjectiveResultType::Fail);
}

TEST(FortressRules, TheHeapSettlesTiesItsOwnWay)
{
	HeapPriorityQueue<char> queue;
	for(const char item : {'a', 'b', 'c', 'd'})
		queue.Enqueue(item, item == 'd' ? 0 : 1);
	std::string order;
	while(queue.Count() > 0)
		order += queue.Dequeue();
	// As in a binary heap that swaps only on a strictly smaller priority: d rises past b and a,
	// giving d a c b. Taking d moves the last item, b, to the top, where it stays among equals,
	// and then c does the same.
	EXPECT_EQ(order, "dbca");
}

TEST(FortressRules, WeaponsAreCondensedFromTheShips)
{
	O_ShipSpecStatus ship;
	ship.MainGun.UseCheck = ship.Torpedo.UseCheck = true;
	ship.MainGun.Damage = {400}, ship.MainGun.Penetration = {500}, ship.MainGun.RoundPerMin = {2};
	ship.MainGun.Barrel = ship.MainGun.Turret = {3};
	ship.Torpedo.Barrel = {4}, ship.Torpedo.Turret = {2}, ship.Torpedo.Damage = {300}, ship.Torpedo.RoundPerMin = {1};
	ship.Torpedo.TorpedoSpeed = {50}, ship.Torpedo.Range = {8};
	UnitSpecStatus_PVE unit;
	unit.MainGun.SetData_MainGun({&ship});
	unit.Torpedo.SetData_Torpedo({&ship});
	EXPECT_EQ(std::tuple(unit.MainGun.Damage, unit.MainGun.Penetration), std::tuple(7, 530));
	EXPECT_EQ(std::tuple(unit.Torpedo.Capacity, unit.Torpedo.Damage), std::tuple(8, 900));
	// The float comparison allows for rounding, as 0.15 has no exact binary form.
	EXPECT_FLOAT_EQ(unit.Torpedo.Speed, 0.15f);
	EXPECT_FLOAT_EQ(unit.Torpedo.Range, 12);
}

TEST(FortressRules, ShellsWearArmourDownBeforeTheyHurt)
{
	struct Case {
		float deception, distance;
		int armor, lost, armorLeft;
	};
	UnitSpecStatus_PVE shooter;
	shooter.MainGun = {.Damage = 100, .Penetration = 50, .Precision = 1, .UseCheck = true};
	for(const Case &hit : {Case{2, 1, 10, 15, 0}, {1, 2, 100, 0, 62}, {1, 3, 0, 75, 0}, {0, 1, 10, 40, 0}}) {
		UnitSpecStatus_PVE target;
		target.Hull = {.Survivability = 200, .Armor = 100, .Deception = hit.deception};
		target.CurrentStatus.Survivability = 200;
		// The current armour is set apart from the hull's 100, so a target can start out partly
		// worn down.
		target.CurrentStatus.Armor = hit.armor;
		target.MainGunHit(shooter, hit.distance);
		EXPECT_EQ(std::tuple(200 - target.GetSurvivability(), target.GetArmor()), std::tuple(hit.lost, hit.armorLeft))
		        << hit.distance;
	}
}
