// Fortress games in the running game. Naval battles are settled by a stand-in, unless a test has them fought out.

#include <gtest/gtest.h>

#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_partners.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/ui/text.h"
#include "modes/fortress/fortress_hud.h"
#include "modes/fortress/level.h"
#include "modes/fortress/manager_fortress.h"
#include "modes/fortress/manager_ui_pve.h"
#include "modes/fortress/popups.h"
#include "modes/fortress/unit_info_panel.h"
#include "modes/sortie/manager_battle.h"
#include "specs/calculate_ship.h"
#include "specs/ship_spec.h"
#include "tools/run/game_run.h"

using namespace Hexmarch;

namespace {

using MapHandle = Handle<Fortress_Object>;

Manager_UI_PVE &Stages() { return *Manager_UI_PVE::Instance(); }
int Left(const MapHandle &unit) { return unit->UnitSpecStatus->GetSurvivability(); }
// Also true before a level has begun, so ask it only after Deploy.
bool IsDecided() { return !Fortress().isInit; }
bool IsIdle() { return !Turn().IsActionRunning(); }

// Asks before each frame, so a condition that already holds costs no time. The default 600 frames
// of 0.1 s are a minute of game time.
bool RunUntil(const std::function<bool()> &test, int frames = 600)
{
	for(; frames > 0; frames--) {
		if(test())
			return true;
		World::Get().Frame(0.1);
	}
	return false;
}

// As the player gives it.
void Order(const char *action, Cell &cell)
{
	// The action must be chosen first, as the click on the cell is understood by the action in
	// force.
	Fortress().ActionClick(action);
	cell.SelectCell();
}

// Each ship that is afloat keeps that share of what she had.
UnitSpecStatus_PVE::BattleOutcome Keeping(const Fortress_Object &unit, float share)
{
	const UnitSpecStatus_PVE &status = *unit.UnitSpecStatus;
	UnitSpecStatus_PVE::BattleOutcome outcome;
	for(size_t slot = 0; slot < status.FleetStatus.size(); slot++) {
		// A ship that is sunk counts as 0. One with a full hull of 1000, in a fleet at a rate of
		// 0.5, comes out of a share of 0.8 with 400.
		const int full = status.CurrentStatus.Live[slot] ? status.FleetStatus[slot]->m_ShipSpecStatus->Hull.Survivability : 0;
		outcome.push_back(int(float(full) * status.GetSurvivabilityRate(false) * share));
	}
	return outcome;
}

class FortressGame : public testing::Test {
protected:
	// An error logged during a test fails it, even where its own checks have passed.
	~FortressGame() override { EXPECT_EQ(ErrorCount(), m_Errors) << LastError(); }

	// The runs are kept in m_Runs, so several calls in one test continue the same game.
	void Play(const std::string &steps) { PlayJourney(steps, "test", &m_Runs, ""); }
	void OpenStages(const std::string &account)
	{
		Play("start account=" + account +
		     " scene=MainScene time=2026-05-01T12:00\nwithin 60 tap Lobby/Battle\ntap Group_Main/Group_PvE\nhover "
		     "StageInfo/MapInfo");
	}

	// The first fleets, one to each spawn cell.
	void Deploy(int fleets)
	{
		// The canvas is shown once the level is ready to take fleets.
		ASSERT_TRUE(RunUntil([] { return Fortress().m_CanvasRoot->IsActive(); }));
		// The earlier function is copied into launch before it is replaced, so a test that clears
		// m_Battle still gets the real battle. The count goes up either way.
		Fortress().StartBattle = [this, launch = Fortress().StartBattle](const FortressEncounter &encounter) {
			m_Battles++;
			if(!m_Battle)
				return launch(encounter);
			// The attacker is Unit and the attacked is Target. Which of them is the player's
			// depends on whose turn it is, while SetBattleEnd wants the player's side first.
			const MapHandle ally = Turn().IsPlayersTurn() ? Turn().Unit : Turn().Target;
			const MapHandle enemy = Turn().IsPlayersTurn() ? Turn().Target : Turn().Unit;
			const Vec2 kept = m_Battle(float(Left(ally)), float(Left(enemy)));
			// The result is set before this function returns, so no battle scene is loaded.
			Turn().SetBattleEnd(Keeping(*ally, kept.x), Keeping(*enemy, kept.y));
			return true;
		};
		for(int fleet = 0; Cell * cell : Board().Cells)
			if(Hex(*cell).SpownPoint && fleet < fleets) {
				// SelectUnit puts the fleet on the spawn point that is set at that moment. Fleets
				// are numbered in the order of the cells, and a fleet without a cell is left out.
				Turn().SpawnPoint = &Hex(*cell);
				Fortress().SelectUnit(fleet++);
			}
		Fortress().GameStart();
	}

	// What the player's side and the enemy keep, by their strengths. The stronger wins, and dearly if it was close.
	// Without it the battles are real.
	std::function<Vec2(float, float)> m_Battle = [](float ally, float enemy) {
		// A strength of 100 against 60 keeps the root of 1 - 0.36, which is 0.8, and the weaker
		// side keeps nothing. Equal strengths sink each other.
		auto kept = [](float own, float other) { return own > other ? std::sqrt(1 - other * other / (own * own)) : 0; };
		return Vec2(kept(ally, enemy), kept(enemy, ally));
	};
	int m_Battles = 0;
	// Taken when the fixture is made, so errors from opening the game count too.
	const int m_Errors = ErrorCount();
	JourneyRuns m_Runs;
};

// --- The stages, played by a simple script

// The nearest of what the objective wants hired, else the nearest enemy fleet.
Fortress_Object *NextGoal(const Fortress_Object &unit)
{
	// An objective that names nothing for hire is met by fighting, so the goal is then an enemy
	// fleet.
	const std::vector<MapUnitType> &wanted = Fortress().ObjectiveStatus_Current.HireType;
	Fortress_Object *goal = nullptr;
	for(const Handle<Unit> &listed : Board().Units) {
		Fortress_Object *other = MapUnit(listed);
		// Enemies have a player number above 0, and what is for hire has one below 0. Once hired
		// it is no longer below 0 and stops being a goal.
		const bool isWanted = wanted.empty() ? other->PlayerNumber > 0 && other->Type() == MapUnitType::Fleet
		                                     : other->PlayerNumber < 0 && std::ranges::count(wanted, other->Type()) > 0;
		// At equal distance the one listed first stays. With nothing left to go for the answer is
		// null.
		if(isWanted && (!goal || unit.DistanceTo(*other) < unit.DistanceTo(*goal)))
			goal = other;
	}
	return goal;
}

// The tables pass a style as a number from 0 to 2 and kStyles has the names in this order, so a
// new style needs a change there as well.
enum class Style { AllWeapons, WithoutTorpedoes, OnlyEndTurn };

// Unlike NextGoal it takes only fleets that player 0 can see, since weapons are aimed at the
// result.
Fortress_Object *NearestEnemyFleet(const Fortress_Object &unit)
{
	Fortress_Object *nearest = nullptr;
	for(const Handle<Unit> &listed : Board().Units)
		if(Fortress_Object *other = MapUnit(listed); other->IsEnemyOf(unit) && other->Type() == MapUnitType::Fleet &&
		                                             other->IsSeenBy(0) &&
		                                             (!nearest || unit.DistanceTo(*other) < unit.DistanceTo(*nearest)))
			nearest = other;
	return nearest;
}

// Straight at it, and on to full range. They hit the harder the farther they have run.
void FireTorpedo(Fortress_Object &unit, const Fortress_Object &target)
{
	const float range = unit.UnitSpecStatus->Torpedo.Range;
	// With a range of 4.5 it fires at distances from 2 to 4.
	if(unit.DistanceTo(target) < 2 || float(unit.DistanceTo(target)) > range)
		return;
	Fortress().ActionClick("Torpedo");
	// The click may have been refused, and aiming without the torpedo action in force must not
	// happen.
	if(Turn().ActionType != TurnActionType::Torpedo)
		return;
	const Vec3 heading = Normalise(target.Position() - unit.Position());
	// The aim lies at full range in the target's direction and not on the target. The range is in
	// cells, and the width of a cell turns it into a length on the map.
	unit.Attack_Ready_Torpedo(unit.Position() + heading * (range * MyOtherHexagon::dimensions.x));
	unit.Attack_Ready_TorpedoShoot(1);
}

// It sails at its goal, and fires on the way. An enemy too strong for it gets its guns instead.
void PlayOneAction(Style style)
{
	// Tries one thing after another. Each later step runs only if the action points are still what
	// they were, meaning that nothing before it was accepted.
	Fortress_Object &unit = *Turn().Unit, *goal = NextGoal(unit), *enemy = NearestEnemyFleet(unit);
	const int points = Turn().ActionPoint;
	if(style == Style::OnlyEndTurn)
		return Fortress().TurnEndClick();
	// Hiring comes before fighting, as a stage that wants something hired is won that way.
	if(goal && goal->HireCheck) {
		goal->Cell->SelectCell();
		return Fortress().Popup_Hire->Hire();
	}
	// Bombers are sent only as the first action of a turn.
	if(enemy && points == TurnUnitStatus::kActionPoints)
		Order("DiveBomber", *enemy->Cell);
	if(enemy && Turn().ActionPoint == points && style == Style::AllWeapons)
		FireTorpedo(unit, *enemy);
	if(goal && Turn().ActionPoint == points) {
		// The path runs from the goal to the ship, so its last entry is the next cell to enter.
		Cell &next = *unit.FindPath_Custom(Board().Cells, *goal->Cell).back();
		// Entering an occupied cell means a battle, in which the side with less left is sunk.
		// Equal strengths count as too strong, because both would go down.
		const bool isTooStrong = next.CurrentUnit && Left(MapUnit(next.CurrentUnit)) >= Left(&unit);
		Order(isTooStrong ? "MainGun" : "Move", next);
	}
	// Nothing was accepted, so the turn is given up; otherwise the script would stand still until
	// the frames run out.
	if(Turn().ActionPoint == points)
		Fortress().TurnEndClick(); // refused while an action runs
}

int CountForHire()
{
	return int(std::ranges::count_if(Board().Units, [](const Handle<Unit> &unit) {
		const MapUnitType type = MapUnit(unit)->Type();
		return type == MapUnitType::Radar || type == MapUnitType::Airport || type == MapUnitType::Drydock;
	}));
}

class FortressStages : public FortressGame {
protected:
	// Answers whether the script has won it.
	bool PlayStage(const std::string &stage, DifficultyType difficulty, unsigned seed, Style style = Style::AllWeapons)
	{
		SCOPED_TRACE(stage + ", seed " + std::to_string(seed));
		// Seeded before the stage is opened, so that what is drawn by lot while it is built
		// repeats too.
		random::Seed(seed);
		// Ends the stage before this one, since several are played in one test.
		Stages().Stage_BattleEnd();
		Stages().Stage_Select("Fortress_" + stage, int(difficulty));
		Stages().Stage_Battle();
		Deploy(3);
		const int forHire = CountForHire();
		// Called once a frame, it does one thing at most: fight out a battle that has begun, or
		// give one order when the player has the turn and nothing is running.
		auto play = [this, style] {
			if(!IsDecided() && Turn().BattleSequence == SequenceType::Play)
				FightOut();
			else if(!IsDecided() && Turn().IsPlayersTurn() && IsIdle())
				PlayOneAction(style);
			return IsDecided();
		};
		// 4000 frames are 400 s of game time. With only End turn a game may stay undecided, and it
		// then counts as not won.
		EXPECT_TRUE(RunUntil(play, 4000) || style == Style::OnlyEndTurn); // nobody may come
		EXPECT_TRUE(!m_Battle || CountForHire() == forHire) << "passing fire has destroyed what is for hire";
		return Fortress().ObjectiveResult == ObjectiveResultType::Success;
	}

private:
	void FightOut()
	{
		// The journey starts the battle and confirms its result; the second wait lets the fortress
		// game take over again before the script goes on.
		Play("within 60 tap GameStart\nwithin 960 tap Pve/Confirm");
		EXPECT_TRUE(RunUntil([] { return Turn().BattleSequence != SequenceType::Play; }));
	}
};

class FortressDifficulties : public FortressStages, public testing::WithParamInterface<int> {};

using Bout = std::tuple<const char *, int, int>; // stage, difficulty and style
class FortressTable : public FortressStages, public testing::WithParamInterface<Bout> {};

// --- Single rules, on a small board where nobody has a turn until the test gives it

class FortressPond : public FortressGame {
protected:
	FortressPond() { OpenStages("captain"); }

	// May be called again within a test: it ends the running level, builds a new one and takes new
	// handles, as the old ones belong to units that are gone.
	void Begin(int fleets = 1)
	{
		using enum UnitSpecStatus_PVE::UnitSpecStatus_UnitType;
		BoardPlan plan;
		// Twelve columns and five rows, counted from the top left. So h is at 3,2, a at 5,2 and b
		// at 11,0; the radar is at 2,1, the airport at 4,1, the drydock at 2,2, and the spawn
		// cells are 8 to 11 in row 4.
		plan.Map = {"~~~~~~~~~~~b", //
		            "~~R~A~~~~~~~", //
		            "~~Dh~a~~~~~~", //
		            "~~~~~~~~~~~~", //
		            "~~~~~~~~SSSS"};
		plan.Objective = ObjectiveStatus_ClearType::DefenceTarget;
		plan.Units = {{"h", Fleet, 0, AI_Type::Wait, "Raiders"},          {"a", Fleet, 1, AI_Type::Action, "Raiders"},
		              {"b", Fleet, 1, AI_Type::Patrol, "Raiders"},        {"R", Radar, kNeutral, AI_Type::Wait, "Outpost"},
		              {"A", Airport, kNeutral, AI_Type::Wait, "Outpost"}, {"D", Drydock, kNeutral, AI_Type::Wait, "Outpost"}};
		Stages().Stage_BattleEnd();
		Stages().Close();
		Stages().CurrentLevel = BuildLevel(plan, DifficultyType::Normal, 20);
		// The count belongs to one board, and a test may go through several.
		m_Battles = 0;
		Deploy(fleets);
		for(const Handle<Unit> &unit : Board().Units) {
			// At speed 0 a unit never comes to its turn, which leaves the order of turns to
			// GiveTurn.
			MapUnit(unit)->UnitSpecStatus->CurrentStatus.TurnSpeed = 0;
			// Without secondary guns, the losses a test reckons come from the weapon it uses.
			MapUnit(unit)->UnitSpecStatus->SecondaryGun_N.UseCheck = false;
		}
		m_Own = On(3, 2);
		m_Enemy = On(5, 2);
		GiveAircraft(*m_Own->UnitSpecStatus);
		GiveAircraft(*m_Enemy->UnitSpecStatus);
	}

	// What a computer's carrier has on board is drawn by lot.
	static void GiveAircraft(UnitSpecStatus_PVE &status)
	{
		// Fixed loads make the damage predictable: two bombers of 7 each take 14.
		status.FlightDeck.DiveBomberSquadron = status.FlightDeck.FighterSquadron = 2;
		status.CurrentStatus.HangarCapacity = status.CurrentStatus.AirControlCapacity = 99;
		status.DiveBomber = {.Category = "D", .Survivability = 100, .MaxSpeed = 3, .Damage = 7};
		status.Fighter = {.Category = "F", .Survivability = 100, .Damage = 7};
	}

	// Twelve is the width of the map in Begin: 3,2 is cell 27.
	static Cell &At(int column, int row) { return *Board().Cells[size_t(row * 12 + column)]; }
	static MapHandle On(int column, int row) { return MapUnit(At(column, row).CurrentUnit); }

	static void EndTurn()
	{
		// Ends the turn directly, without the refusal that the button has while an action runs. As
		// everyone stands at speed 0, nobody follows and Unit becomes null.
		Fortress().TurnEnd();
		ASSERT_TRUE(RunUntil([] { return !Turn().Unit; }));
	}
	static void GiveTurn(const MapHandle &unit)
	{
		EndTurn();
		// For a moment this unit is the only one that moves on the time line, so the turn must
		// come to it. Speed 0 afterwards keeps it from getting a second one.
		unit->UnitSpecStatus->CurrentStatus.TurnSpeed = 10;
		ASSERT_TRUE(RunUntil([&] { return Turn().Unit == unit; }));
		unit->UnitSpecStatus->CurrentStatus.TurnSpeed = 0;
		unit->UnitSpecStatus->CurrentStatus.TurnDelay = 1;
	}
	static void Carry(const char *action, Cell &cell)
	{
		// Order returns while the ship still sails or the shells still fly; the wait lets a test
		// check the result on the next line.
		Order(action, cell);
		ASSERT_TRUE(RunUntil(IsIdle));
	}
	static void Hire(int column, int row)
	{
		// The click on the cell opens the popup for what stands there, and Hire confirms it.
		At(column, row).SelectCell();
		Fortress().Popup_Hire->Hire();
		ASSERT_TRUE(RunUntil(IsIdle));
	}
	static void Sink(const MapHandle &unit)
	{
		// Lowering the number alone doesn't remove the unit; HitCheck draws the consequence.
		unit->UnitSpecStatus->CurrentStatus.Survivability = 0;
		unit->HitCheck();
	}
	void SettleBattlesAt(float allyKeeps, float enemyKeeps)
	{
		// Replaces the reckoning by strengths with fixed shares: 1 keeps everything and 0 sinks
		// the fleet.
		m_Battle = [=](float, float) { return Vec2(allyKeeps, enemyKeeps); };
	}

	MapHandle m_Own, m_Enemy;
};

} // namespace

TEST_P(FortressDifficulties, ComeToAnEndAndCanBeWon)
{
	const auto difficulty = DifficultyType(GetParam());
	OpenStages(difficulty == DifficultyType::Normal ? "captain" : "veteran");
	for(const char *stage : {"Strait", "Roadstead", "Narrows", "Outposts"}) {
		bool isWon = false;
		for(unsigned seed = 1; seed <= 3; seed++)
			isWon |= PlayStage(stage, difficulty, seed);
		EXPECT_TRUE(isWon) << stage;
	}
}
INSTANTIATE_TEST_SUITE_P(Difficulty, FortressDifficulties, testing::Values(0, 1, 2));

// Tells who wins what, with every battle fought out. After a change to content/fortress/ or to the weapons run
// build/play/unit_tests --gtest_also_run_disabled_tests --gtest_filter=*FortressTable*
TEST_P(FortressTable, DISABLED_GamesWon)
{
	constexpr unsigned kGames = 6;
	const auto [stage, difficulty, style] = GetParam();
	OpenStages(difficulty == 0 ? "captain" : "veteran");
	m_Battle = nullptr;
	int won = 0, battles = 0;
	// The exchange reads the battles of the game just played and sets the count back for the next
	// one.
	for(unsigned seed = 1; seed <= kGames; seed++, battles += std::exchange(m_Battles, 0))
		won += PlayStage(stage, DifficultyType(difficulty), seed, Style(style));
	constexpr const char *kStyles[] = {"all weapons", "without torpedoes", "only End turn"};
	std::cout << stage << ", " << EnumName(DifficultyType(difficulty)) << ", " << kStyles[style] << ": " << won << " of "
	          << kGames << " won, " << battles << " battles\n";
}
INSTANTIATE_TEST_SUITE_P(Stages, FortressTable,
                         testing::Combine(testing::Values("Strait", "Roadstead", "Narrows", "Outposts"), testing::Range(0, 3),
                                          testing::Range(0, 3)));

TEST_F(FortressStages, HardIsTooMuchForFleetsThatWinNormal)
{
	OpenStages("captain");
	int wins = 0;
	for(const char *stage : {"Strait", "Roadstead", "Narrows", "Outposts"})
		wins += PlayStage(stage, DifficultyType::Hard, 1);
	// The same script and the same accounts may win one of the four at most, by luck.
	EXPECT_LE(wins, 1);
}

TEST_F(FortressStages, OneIsWonWithItsBattlesFoughtOut)
{
	OpenStages("captain");
	m_Battle = nullptr;
	EXPECT_TRUE(PlayStage("Strait", DifficultyType::Normal, 1, Style::WithoutTorpedoes)); // which would leave nobody to fight
	EXPECT_GT(m_Battles, 0);
}

TEST_F(FortressPond, ThePlayerWaitsForWhatIsRunningAndForHisTurn)
{
	Begin();
	GiveTurn(m_Own);
	// The expected damage is worked out on a copy by the game's own rule, so the test holds when
	// the weapons change.
	UnitSpecStatus_PVE hitOnce = *m_Enemy->UnitSpecStatus;
	hitOnce.MainGunHit(*m_Own->UnitSpecStatus, 2);
	Order("MainGun", At(5, 2));
	World::Get().Frame();
	// A second click on the target and another action, both while the first salvo is on its way.
	// Neither may count.
	At(5, 2).SelectCell();
	Fortress().ActionClick("Move");
	ASSERT_TRUE(RunUntil(IsIdle));
	// Time for a second salvo to strike, if one had been fired by mistake.
	World::Get().Run(2);
	EXPECT_EQ(std::tuple(Left(m_Enemy), m_Enemy->UnitSpecStatus->GetArmor()),
	          std::tuple(hitOnce.GetSurvivability(), hitOnce.GetArmor()));
	EXPECT_EQ(Turn().ActionPoint, 1);

	Order("Move", At(3, 3));
	// Refused while the ship sails. She keeps her turn even with no action points left.
	Fortress().TurnEndClick();
	World::Get().Run(1);
	EXPECT_TRUE(Turn().Unit == m_Own && Turn().ActionPoint == 0);

	// A fleet of a type that has no behaviour passes, and takes no orders from the player meanwhile.
	const MapHandle patrol = On(11, 0);
	GiveTurn(patrol);
	// Sets the action past the button, so that the click on the cell is the only thing left to
	// refuse.
	Fortress().SetTurnActionType(TurnActionType::Move);
	At(11, 1).SelectCell();
	EXPECT_TRUE(RunUntil([] { return !Turn().Unit; }, 5));
	EXPECT_EQ(patrol->Cell, &At(11, 0));
}

TEST_F(FortressPond, TheComputersReckoningOfAMoveKeepsToWaterInReach)
{
	Begin();
	// With two points the enemy's cell at 5,2 is in reach though it is occupied, and 6,2 is three
	// cells away.
	m_Own->MovementPoints = 2;
	const CellList reach = m_Own->GetAvailableDestinations_Custom(Board().Cells);
	auto reaches = [&](int column, int row) { return std::ranges::count(reach, &At(column, row)) > 0; };
	EXPECT_TRUE(reaches(3, 3) && reaches(5, 2));
	EXPECT_FALSE(reaches(3, 2)) << "her own cell";
	EXPECT_FALSE(reaches(2, 2)) << "land";
	EXPECT_FALSE(reaches(6, 2)) << "too far";
}

TEST_F(FortressPond, TheCellOfABattleGoesToWhoeverIsLeft)
{
	for(const auto &[allyKeeps, enemyKeeps] : {std::pair(0.5f, 0.5f), {1, 0}, {0, 1}, {0, 0}}) {
		SCOPED_TRACE(testing::Message() << allyKeeps << " against " << enemyKeeps);
		Begin();
		SettleBattlesAt(allyKeeps, enemyKeeps);
		GiveTurn(m_Own);
		// The first move goes beside the enemy and the second into his cell, which starts the
		// battle.
		Carry("Move", At(4, 2));
		Carry("Move", At(5, 2));
		Fortress().ActionClick("Move"); // must not begin another
		World::Get().Run(0.5);
		EXPECT_EQ(std::tuple(m_Battles, bool(m_Own), bool(m_Enemy)), std::tuple(1, allyKeeps > 0, enemyKeeps > 0));
		// If the enemy lives he keeps 5,2, and a surviving attacker is back on 4,2. If he is sunk
		// the attacker has 5,2. When both are sunk, both handles give null and the cell is empty.
		EXPECT_EQ(On(5, 2).get(), m_Enemy ? m_Enemy.get() : m_Own.get());
		EXPECT_EQ(On(4, 2).get(), m_Enemy ? m_Own.get() : nullptr);
		// Sinking him brings 15 SP on top of the 100 at the start, even when the attacker goes
		// down with him.
		EXPECT_EQ(Turn().SP, m_Enemy ? 100 : 115);
	}
}

TEST_F(FortressPond, AnAbandonedBattleHarmsOnlyThePlayer)
{
	Begin();
	// The battle must be real here, as it is abandoned from its own pause menu.
	m_Battle = nullptr;
	const int own = Left(m_Own), enemy = Left(m_Enemy);
	GiveTurn(m_Own);
	Carry("Move", At(4, 2));
	Order("Move", At(5, 2));
	// One ship is sunk on each side before the battle is left, so there is a loss that the enemy
	// must not be charged with.
	Play("within 60 tap GameStart\nwatch Sequence = Play\nsink allies 1\nsink enemies 1\nkey Escape");
	Play("tap PauseUI/.../Abandon\ntap AbandonMission/Confirm\nwithin 60 tap Pve/Confirm");
	ASSERT_TRUE(RunUntil(IsIdle));
	EXPECT_EQ(Left(m_Enemy), enemy);
	EXPECT_LT(Left(m_Own), own);

	// No more when it was the enemy who attacked.
	const int left = Left(m_Own);
	// Turns the roles round by hand. The last argument marks the battle as abandoned: both sides
	// are said to keep half, yet only the player's may fall.
	Turn().Unit = m_Enemy;
	Turn().Target = m_Own;
	Turn().SetBattleEnd(Keeping(*m_Own, 0.5f), Keeping(*m_Enemy, 0.5f), true);
	EXPECT_EQ(Left(m_Enemy), enemy);
	EXPECT_LT(Left(m_Own), left);
	// Puts the turn back as it was, so that the level can be closed in a state it knows.
	Turn().Unit = m_Own;
	Turn().Target = nullptr;
}

TEST_F(FortressPond, ADragMovesTheMapAndNotTheFleet)
{
	Begin();
	GiveTurn(m_Own);
	Fortress().ActionClick("Torpedo"); // has the view over the fleet
	World::Get().Frame();
	Fortress().ActionClick("Move");
	const Vec3 view = Fortress().GameCamera->GetObject().GetPosition();
	// The drag begins on a cell that she could sail to, so if it were taken for a tap she would
	// move. The tap below shows that the same cell is accepted.
	Play("drag Cell_3_3 +40,0");
	EXPECT_NE(Fortress().GameCamera->GetObject().GetPosition(), view);
	EXPECT_EQ(m_Own->Cell, &At(3, 2));
	Play("tap Cell_3_3");
	EXPECT_EQ(m_Own->Cell, &At(3, 3));
}

// The journey's tap finds the element itself, not the map beneath it.
TEST_F(FortressPond, PlatesKeepTapsAndDragsFromTheMap)
{
	Begin();
	GiveTurn(m_Own);
	World::Get().Frame();
	const Vec3 view = Fortress().GameCamera->GetObject().GetPosition();
	for(const std::string plate : {"AllyTurn", "Hint", "EndTurn/Plate", "TimeLine/Track"})
		EXPECT_NO_THROW(Play("tap " + plate + "\ndrag " + plate + " +20,0")) << plate;
	EXPECT_EQ(Fortress().GameCamera->GetObject().GetPosition(), view);
}

TEST_F(FortressPond, NamesInTheTurnOrderCanBeReadWhereSignsMeet)
{
	Begin();
	GiveTurn(m_Own);
	for(const Handle<Unit> &unit : Board().Units) {
		// Equal speeds and delays put the signs on the same spot of the time line, the hardest
		// case for the names.
		MapUnit(unit)->UnitSpecStatus->CurrentStatus.TurnSpeed = 1;
		MapUnit(unit)->UnitSpecStatus->CurrentStatus.TurnDelay = 0.02f;
	}
	World::Get().Frame();
	std::vector<Rect> names;
	for(const Obj &marker : Fortress().m_CanvasRoot->Find("TimeLine")->Children())
		if(marker->IsActive() && marker->Find("Name"))
			names.push_back(marker->Find("Name")->Layout()->GetScreenRect());
	// Makes sure that there is a name for each unit; with none found the loop below would pass
	// without comparing anything.
	EXPECT_EQ(names.size(), Board().Units.size());
	for(size_t i = 0; i < names.size(); i++)
		for(size_t k = 0; k < i; k++) {
			const Rect shared = names[i].Overlap(names[k]);
			// Two names may touch by less than one pixel in one direction. Each pair is looked at
			// once.
			EXPECT_LT(std::min(shared.width, shared.height), 1) << i << " and " << k;
		}
}

TEST_F(FortressPond, AnotherWindowThatTakesTheMouseFiresNoSalvo)
{
	Begin();
	GiveTurn(m_Own);
	Fortress().ActionClick("Torpedo"); // has the view over the fleet
	World::Get().Frame();
	const Vec2 sea = Fortress().GameCamera->WorldToScreen(At(3, 3).Position());
	// The lost mouse comes first, because the real release leaves a salvo in the water and the
	// check for none would then fail.
	for(const bool isLost : {true, false}) {
		input::InjectMouse(sea, true);
		World::Get().Run(0.2);
		// Both ways end the press over the sea, but only the button let go is an order to fire.
		isLost ? input::Inject({input::Event::MouseLost, 0, {}, {}}) : input::InjectMouse(sea, false);
		World::Get().Run(0.2);
		EXPECT_EQ(Fortress().Torpedos.empty(), isLost);
	}
}

TEST_F(FortressPond, TheComputerFightsOneBattleATurnAndAfterItsShot)
{
	int battles = 0, afterShots = 0;
	Begin();
	// Both sides keep everything, so the same meeting can be repeated for twenty turns.
	SettleBattlesAt(1, 1);
	Sink(On(8, 4)); // it has one target then
	// Without torpedoes its shots are those of the guns.
	m_Enemy->UnitSpecStatus->CurrentStatus.TorpedoCapacity = 0;
	random::Seed(1);
	for(int turn = 0; turn < 20; turn++) {
		// Occupy changes who holds the cell and SetPosition where the ship is on the map; the game
		// uses both.
		m_Enemy->Occupy(At(4, 2));
		m_Enemy->GetObject().SetPosition(At(4, 2).Position());
		GiveTurn(m_Enemy);
		bool wasArmedInShot = false;
		ASSERT_TRUE(RunUntil([&] {
			// Notes a turn in which the battle's target was already set while the shot was still
			// on its way.
			wasArmedInShot |= Turn().Target && Turn().ActionWait;
			EXPECT_FALSE(m_Battles > battles && Turn().ActionWait);
			return !Turn().Unit;
		}));
		EXPECT_LE(m_Battles, battles + 1);
		// After such a shot the battle must still come, and come once.
		EXPECT_TRUE(!wasArmedInShot || m_Battles == battles + 1);
		afterShots += wasArmedInShot;
		battles = m_Battles;
		// Her losses are made good after each turn, so that shots don't sink her in the course of
		// the twenty.
		m_Own->UnitSpecStatus->SetSurvivability(m_Own->UnitSpecStatus->Hull.Survivability);
	}
	EXPECT_GT(afterShots, 0);
	// Shows that battles without a shot before them occurred as well, so that the checks above
	// have met both cases.
	EXPECT_GT(battles, afterShots);
}

TEST_F(FortressPond, TheComputerFiresTorpedoesAsFarAsTheyRun)
{
	Begin();
	SettleBattlesAt(1, 1);
	Sink(On(8, 4));
	random::Seed(1);
	// The computer chooses by lot, so it gets up to twenty turns in the same place. The loop stops
	// with the first torpedo in the water.
	auto firesFrom = [this](int column) {
		for(int turn = 0; turn < 20 && Fortress().Torpedos.empty(); turn++) {
			m_Enemy->Occupy(At(column, 2));
			m_Enemy->GetObject().SetPosition(At(column, 2).Position());
			GiveTurn(m_Enemy);
			EXPECT_TRUE(RunUntil([] { return !Turn().Unit; }));
			m_Own->UnitSpecStatus->SetSurvivability(m_Own->UnitSpecStatus->Hull.Survivability);
		}
		return !Fortress().Torpedos.empty();
	};
	EXPECT_FLOAT_EQ(m_Enemy->UnitSpecStatus->Torpedo.Range, 4.5f);
	// Column 8 is five cells from her and beyond 4.5, column 7 is four. The far one is tried
	// first, since torpedoes left over from the near one would spoil it.
	EXPECT_FALSE(firesFrom(8));
	EXPECT_TRUE(firesFrom(7));
}

TEST_F(FortressPond, HiresCostTheirPriceAndDoTheirWork)
{
	Begin();
	GiveTurn(m_Own);
	const int full = Left(m_Own);
	EXPECT_FALSE(Hex(At(9, 0)).CheckDetection(0) && Hex(At(8, 0)).CheckDetection(0));
	Hire(2, 1);
	EXPECT_TRUE(Hex(At(8, 0)).CheckDetection(0) && Hex(At(9, 0)).CheckDetection(0));
	m_Own->UnitSpecStatus->SetSurvivability(-full / 2);
	Hire(2, 2);
	EXPECT_TRUE(RunUntil([&] { return Left(m_Own) == full; }, 40));
	Hire(4, 1); // 45 SP, and 25 are left
	// The radar and the drydock took 75 of the 100 SP. The airport is too dear for the rest, so it
	// stays neutral and nothing is deducted.
	EXPECT_EQ(std::tuple(Turn().SP, On(4, 1)->PlayerNumber), std::tuple(25, kNeutral));

	// A new board gives the full SP back, which the airport needs.
	Begin();
	GiveTurn(m_Own);
	auto isExplored = [](const Cell *cell) { return Hex(*cell).IsExplored(0); };
	EXPECT_FALSE(std::ranges::all_of(Board().Cells, isExplored));
	Hire(4, 1);
	EXPECT_TRUE(std::ranges::all_of(Board().Cells, isExplored));

	// At full strength the dock is done at once: it comes to its last check, which an empty one fails.
	Turn().SP = 60;
	On(2, 2)->UnitSpecStatus->CurrentStatus.Survivability = 0;
	Hire(2, 2);
	EXPECT_FALSE(On(2, 2));
}

TEST_F(FortressPond, SalvosAndSquadronsStrikeAndOutliveTheirLauncher)
{
	Begin();
	auto isSkyClear = [] { return Fortress().Aircraft.empty(); };
	// A copy, because her own status cannot be relied on once she has been sunk.
	const UnitSpecStatus_PVE carrier = *m_Own->UnitSpecStatus;
	const int full = Left(m_Enemy);
	GiveTurn(m_Own);
	Carry("DiveBomber", At(5, 2));
	EndTurn();
	ASSERT_TRUE(RunUntil(isSkyClear));
	EXPECT_EQ(full - Left(m_Enemy), 2 * 7);

	// Bombers whose target is gone fly home; those whose carrier is gone vanish, while its last torpedoes run on.
	const MapHandle far = On(11, 0);
	// Sent past the order of a turn, to have a squadron in the air whose target can be sunk at
	// once.
	Fortress().AddAircraft(*m_Own, "D", 1, *far);
	FortressHud hud(Fortress().m_CanvasRoot);
	hud.FollowSquadron(Fortress().Aircraft.back().get());
	// The newest child is the panel that the hud just made for this squadron.
	const Obj panel = Fortress().m_CanvasRoot->Find("Follow")->Children().back();
	EXPECT_TRUE(panel->IsActiveSelf());
	EXPECT_EQ(panel->Find<Text>("Unit/Name")->GetText(), Fortress().Aircraft.back()->GetObject().GetName());
	hud.FollowSquadron(nullptr);
	EXPECT_FALSE(panel->IsActiveSelf());
	Sink(far);
	EXPECT_TRUE(RunUntil(isSkyClear, 5));
	// Two torpedoes and a salvo of two: afterwards the tubes are empty and the action must be
	// closed.
	m_Own->UnitSpecStatus->CurrentStatus.TorpedoCapacity = 2;
	GiveTurn(m_Own);
	Carry("DiveBomber", At(5, 2));
	Fortress().ActionClick("Torpedo");
	m_Own->Attack_Ready_Torpedo(At(11, 2).Position());
	m_Own->Attack_Ready_TorpedoShoot(2);
	EXPECT_FALSE(Turn().SelectActionEnabled(TurnActionType::Torpedo));
	// Shared, so it can be read to the end even if the unit should be gone.
	const Ref<UnitSpecStatus_PVE> target = m_Enemy->UnitSpecStatus;
	// Copied after the first bombs have struck, so it already contains their 14. Equal numbers at
	// the end mean that the second flight dropped nothing.
	UnitSpecStatus_PVE torpedoed = *target;
	torpedoed.TorpedoHit(carrier, 2, 2);
	Sink(m_Own);
	EXPECT_TRUE(RunUntil(isSkyClear, 5));
	ASSERT_TRUE(RunUntil([] { return Fortress().Torpedos.empty(); }));
	EXPECT_LT(target->GetSurvivability(), full - 2 * 7);
	EXPECT_EQ(target->GetSurvivability(), torpedoed.GetSurvivability());
}

TEST_F(FortressPond, FlakAndFightersWearSquadronsDown)
{
	Begin();
	// An enemy squadron at speed 0 stays over the given cell, so its distance from her is known.
	auto hover = [this](int column, int row) {
		Fortress().AddAircraft(*m_Enemy, "D", 2, *m_Own);
		const Handle<Fortress_Aircraft> squadron = Fortress().Aircraft.back();
		squadron->CurrentSpec.MaxSpeed = 0;
		squadron->GetObject().SetPosition(At(column, row).Position());
		return squadron;
	};
	const Handle<Fortress_Aircraft> near = hover(4, 2), far = hover(6, 2);
	const int strength = far->CurrentSpec.Survivability;
	// One more than a burst of her flak takes, so it survives with 1 and has lost no aircraft yet.
	near->CurrentSpec.Survivability = near->CurrentSpec.MaxSurvivability = m_Own->UnitSpecStatus->AAGun.Damage + 1;
	GiveTurn(m_Own);
	EXPECT_EQ(std::tuple(near->CurrentSpec.Survivability, near->CurrentSpec.SquadronCount), std::tuple(1, 2));

	// Fighters beat the one within their reach, and are spent.
	Carry("Fighter", At(3, 2));
	EXPECT_EQ(m_Own->Fighter.size(), 1u);
	EndTurn();
	EXPECT_TRUE(RunUntil([&] { return m_Own->Fighter.empty(); }, 15));
	// The near squadron is beaten to 0 aircraft, while the one three cells away hasn't lost a
	// point.
	EXPECT_EQ(std::tuple(near->CurrentSpec.SquadronCount, far->CurrentSpec.Survivability), std::tuple(0, strength));
}

TEST_F(FortressPond, AForecastStandsOverWhatTheGunsCanHit)
{
	Begin();
	// At this value the fleet in column 7, four cells off, gets a forecast and the one in column 8
	// gets none. A coast gun gets none even two cells away.
	m_Own->UnitSpecStatus->CurrentStatus.MainGunPoint = 4;
	GiveTurn(m_Own);
	for(const auto &[column, type, forecasts] :
	    {std::tuple(7, MapUnitType::Fleet, 1), {8, MapUnitType::Fleet, 0}, {5, MapUnitType::CoastGun, 0}}) {
		m_Enemy->Occupy(At(column, 2));
		m_Enemy->GetObject().SetPosition(At(column, 2).Position());
		m_Enemy->UnitSpecStatus->UnitType = type;
		Fortress().ActionClick("MainGun");
		World::Get().Frame();
		EXPECT_EQ(std::ranges::count_if(
		                  Fortress().m_CanvasRoot->Find("Follow")->Children(),
		                  [](const Obj &panel) { return panel->IsActive() && panel->Find("Info/Forecast")->IsActiveSelf(); }),
		          forecasts)
		        << EnumName(type) << " in column " << column;
		// Puts the guns away, so that the click in the next round chooses them afresh.
		Fortress().ActionClick("MainGun");
	}
}

TEST_F(FortressPond, TheUnitPanelComparesWhatTheUnitsHave)
{
	Begin();
	const Handle<UnitInfoPanel> panel = Fortress().UnitInfo;
	auto arm = [](Fortress_Object &unit, int damage, int armor) {
		unit.UnitSpecStatus->MainGun_N.Damage = {damage};
		unit.UnitSpecStatus->CurrentStatus.Armor = armor;
		unit.UnitSpecStatus->CurrentStatus.MainGunPoint = 3;
	};
	// Everyone else gets the same weak values first, so her doubled damage and armour stand out in
	// the comparison.
	for(const Handle<Unit> &unit : Board().Units)
		arm(*MapUnit(unit), 10, 50);
	arm(*m_Own, 20, 100);
	// Returns the full markers for attack, defence and range as three digits: 773 is seven, seven
	// and three.
	auto markers = [&](const MapHandle &unit) {
		unit->UnitHighlighted(*unit);
		World::Get().Frame();
		std::string rows;
		for(const Obj &row : {panel->AttackText, panel->DefenceText, panel->RangeText})
			rows += std::to_string(
			        std::ranges::count(row->Children(), "FullMarker", [](const Obj &marker) { return marker->GetName(); }));
		return rows;
	};
	EXPECT_EQ(markers(m_Own), "773");
	EXPECT_EQ(markers(m_Enemy), "443");
	// Set without HitCheck, so that the unit stays and the panel has to show an empty bar.
	m_Enemy->UnitSpecStatus->CurrentStatus.Survivability = 0;
	World::Get().Frame(); // a shot that strikes beneath the resting pointer
	EXPECT_EQ(panel->HPText->Children()[0]->GetLocalScale().x, 0);
	m_Enemy->UnitDehighlighted(*m_Enemy);

	const MapHandle unseen = On(11, 0);
	unseen->UnitHighlighted(*unseen);
	// Player 0 doesn't see the far corner, and the panel must not give away what is there.
	EXPECT_FALSE(panel->GetObject().IsActiveSelf());
}

TEST_F(FortressPond, TheGameIsLostWithTheLastFleetWhateverThePanelsShow)
{
	Begin(4);
	GiveTurn(m_Own);
	// The radar is now the player's but is no fleet, so it must not keep the game going.
	Hire(2, 1);
	EndTurn();
	// Her own fleet and the four that were deployed. Before each sinking the game must still be
	// open.
	for(const MapHandle &fleet : {m_Own, On(8, 4), On(9, 4), On(10, 4), On(11, 4)}) {
		EXPECT_FALSE(IsDecided());
		Sink(fleet);
		World::Get().Run(0.2);
	}
	EXPECT_EQ(Fortress().ObjectiveResult, ObjectiveResultType::Fail);
	Play("see Panel/Defeat\nreads Panel/Fleet03/Unit/Name 3");
}

TEST_F(FortressGame, AnEmptyFleetIsPassedOverAndADeployedOneShowsItsPanel)
{
	OpenStages("captain");
	// The leading colons pick the function for the player's records, since Hexmarch has a class of
	// the same name.
	std::vector<std::string> &slots = ::Player().FleetDataList[0]->ShipList;
	// A 0 stands for an empty slot. The old list is kept and put back below, because these are the
	// account's own records.
	const std::vector<std::string> ships = std::exchange(slots, std::vector<std::string>(slots.size(), "0"));
	Play("tap Play/Battle_Free\ntap Cell_5_4\ntap Popup_FleetSelect/Image_Popup/Image_Active\nhover Units/2\nsee UnitInfo");
	// Nobody chose a fleet in the popup, yet the second was taken: the first has no ships.
	EXPECT_EQ(Turn().PlayFleet, std::vector{1});
	slots = ships;

	Play("hover Cell_7_4\ngone UnitInfo");
}

TEST_F(FortressGame, LeavingForTheTitleEndsTheLevel)
{
	for(const auto leave : {&Manager_UI_Loading::SetSignOut, &Manager_UI_Loading::SetRefershData}) {
		OpenStages("captain");
		Stages().Stage_Battle();
		// Handles taken before leaving, which turn false when the objects are destroyed.
		const Obj level = Stages().CurrentLevel;
		const Handle<Manager_Battle> sortieWindow = Manager_Battle::Instance();
		Stages().Stage_Battle(); // a second press during the fade
		EXPECT_TRUE(level && Stages().CurrentLevel == level);
		Deploy(1);
		(*Manager_UI_Loading::Instance().*leave)(0);
		ASSERT_TRUE(RunUntil([] { return World::Get().ActiveScene().GetName() == "OpeningScene"; }));
		// The level, its manager and the sortie window must not live on into the title scene.
		EXPECT_FALSE(level || Manager_Fortress::Instance() || sortieWindow);
		Play("gone Manager_UI_PVE/Sequence\ngone LoadGame");
	}
}
