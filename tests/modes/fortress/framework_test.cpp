// The board and its pieces by themselves, without the fortress game.

#include <gtest/gtest.h>

#include "modes/fortress/framework/naive_ai_player.h"
#include "modes/fortress/framework/unit_generators.h"

using namespace Hexmarch;

namespace {

// Size 1 and no marking: a test can reckon in whole coordinates, and needs no pictures.
class PlainCell : public Hexagon {
public:
	Vec3 GetCellDimensions() const override { return Vec3(1); }
	void MarkAsReachable() override {}
	void MarkAsHighlighted() override {}
	void UnMark() override {}
};

class PlainUnit : public Unit {};

class IdlePlayer : public Player {
public:
	// Does nothing, so the human's turn lasts until the test calls EndTurn.
	void Play(CellGrid &) override {}
};

// Undo must take back exactly what Apply gave, or a unit would keep a rest of it after the buff
// has run out.
struct Armoured : Buff {
	void Apply(Unit &unit) override { unit.DefenceFactor += 5; }
	void Undo(Unit &unit) override { unit.DefenceFactor -= 5; }
	Ref<Buff> Clone() const override { return std::make_shared<Armoured>(*this); }
};

// Four rows, and two players of whom the second is the computer.
class HexBoard : public testing::Test {
protected:
	// Stops short of Init, so that a test can add its own unit generator first.
	void Lay(int columns, HexGridType type = HexGridType::odd_q)
	{
		m_Board = NewObject("Board")->Add<CellGrid>();
		m_Board->PlayersParent = NewObject("Players");
		// The computer is created first but has number 1; the human keeps the number a player has
		// by default.
		NewObject("Computer", m_Board->PlayersParent)->Add<NaiveAiPlayer>()->PlayerNumber = 1;
		NewObject("Human", m_Board->PlayersParent)->Add<IdlePlayer>();
		m_Columns = columns;
		// Row by row: with 4 columns, i = 6 is column 2 of row 1. At reckons the same way back, so
		// the two must change together.
		for(int i = 0; i < columns * 4; i++) {
			PlainCell &cell = *NewObject("Cell", &m_Board->GetObject())->Add<PlainCell>();
			cell.OffsetCoord = {i % columns, i / columns};
			cell.HexGridType = type;
			cell.GetObject().SetPosition({cell.OffsetCoord, 0});
		}
	}
	// The generator gets an empty parent, so the board begins without units. A second call lays a
	// new board and m_Board follows it.
	void LayAndBegin(int columns, HexGridType type = HexGridType::odd_q)
	{
		Lay(columns, type);
		m_Board->GetObject().Add<CustomUnitGenerator>()->UnitsParent = NewObject("Units");
		m_Board->Init();
	}
	// Reads by creation order: with 5 columns, column 3 of row 2 is cell 13. It doesn't check the
	// range.
	Cell &At(int column, int row) const { return *m_Board->Cells[size_t(row * m_Columns + column)]; }

	// Adds the unit after Init, so it must be announced to the board by AddUnit. Player is 0 for
	// the human and 1 for the computer.
	Handle<Unit> Place(int player, int column, int row)
	{
		const Handle<Unit> unit = NewObject("Unit")->Add<PlainUnit>();
		unit->PlayerNumber = player;
		unit->HitPoints = unit->AttackFactor = 10;
		unit->AttackRange = 1;
		unit->MovementPoints = 2;
		unit->MovementAnimationSpeed = 8;
		m_Board->AddUnit(*unit, At(column, row));
		return unit;
	}

	// Declared before the handle, so the world outlives it when the fixture is destroyed.
	World m_World;
	Handle<CellGrid> m_Board;
	int m_Columns = 0;
};

} // namespace

COMPONENT(PlainCell)
COMPONENT(PlainUnit)
COMPONENT(IdlePlayer)

TEST(HexPaths, TheHeapSettlesTiesItsOwnWay)
{
	HeapPriorityQueue<char> queue;
	for(const char item : {'a', 'b', 'c', 'd'})
		queue.Enqueue(item, item == 'd' ? 0 : 1);
	std::string order;
	while(queue.Count() > 0)
		order += queue.Dequeue();
	// d goes first with priority 0. The other three are equal and leave as b, c, a, not in the
	// order they came. Among equally short paths such an order can decide, so it is pinned here.
	EXPECT_EQ(order, "dbca");
}

TEST_F(HexBoard, NeighboursComeInTheOrderOfTheirLayout)
{
	using Coords = std::vector<glm::ivec2>;
	auto around = [&](int column, int row) {
		Coords coords;
		for(const Cell *cell : At(column, row).GetNeighbours({}))
			coords.push_back(cell->OffsetCoord);
		return coords;
	};
	LayAndBegin(4);
	EXPECT_EQ(around(1, 1), (Coords{{2, 1}, {2, 0}, {1, 0}, {0, 0}, {0, 1}, {1, 2}}));
	// One shortest way is 0,0 to 1,1 to 2,1 to 3,2 to 3,3: four steps, since a step sideways can
	// gain a row as well.
	EXPECT_EQ(At(0, 0).GetDistance(At(3, 3)), 4);
	LayAndBegin(4, HexGridType::even_q);
	EXPECT_EQ(around(1, 1), (Coords{{2, 2}, {2, 1}, {1, 0}, {0, 1}, {0, 2}, {1, 2}}));
	// In a corner the places off the board are left out, and the rest keep their order.
	EXPECT_EQ(around(0, 0), (Coords{{1, 0}, {0, 1}}));
	LayAndBegin(4, HexGridType::odd_r);
	EXPECT_EQ(around(1, 1), (Coords{{2, 1}, {1, 0}, {0, 0}, {0, 1}, {0, 2}, {1, 2}}));
	EXPECT_EQ(At(0, 0).GetDistance(At(3, 3)), 4);

	PlainCell &copy = *NewObject("Cell")->Add<PlainCell>();
	At(1, 1).CopyFields(copy);
	EXPECT_EQ(copy.OffsetCoord, glm::ivec2(1, 1));
	EXPECT_EQ(copy.HexGridType, HexGridType::odd_r);
	// Cell 0,2 is one of the six around 1,1 in this layout and the only one offered. More cells in
	// the answer would mean that the copy had taken over the neighbours of the original.
	EXPECT_EQ(copy.GetNeighbours({&At(0, 2)}), CellList{&At(0, 2)}) << "it looks for its own";
}

TEST_F(HexBoard, UnitsSnapToTheNearestFreeCell)
{
	Lay(4);
	CustomUnitGenerator &generator = *m_Board->GetObject().Add<CustomUnitGenerator>();
	generator.CellsParent = &m_Board->GetObject();
	generator.UnitsParent = NewObject("Units");
	// The distance to cell 1,1 is about 0.22, to 2,1 about 0.81 and to 1,0 about 0.92. Both units
	// start here, so the second has to take 2,1.
	const Vec3 nearby(1.2f, 0.9f, 0);
	for(int i = 0; i < 2; i++) {
		const Obj unit = NewObject("Unit", generator.UnitsParent);
		unit->Add<PlainUnit>();
		unit->SetPosition(nearby);
	}
	generator.SnapToGrid();
	EXPECT_EQ(generator.UnitsParent->GetChild(0)->GetPosition(), Vec3(1, 1, 0));
	EXPECT_EQ(generator.UnitsParent->GetChild(1)->GetPosition(), Vec3(2, 1, 0));
}

TEST_F(HexBoard, PathsGoRoundWhatIsDearAndEndAtAWall)
{
	LayAndBegin(5);
	const Handle<Unit> unit = Place(0, 0, 0);
	// The straight way to 0,2 leads through this cell; three ordinary cells by way of 1,1 and 1,2
	// are cheaper.
	At(0, 1).MovementCost = 9;
	// A column of taken cells from edge to edge, so column 4 cannot be reached.
	for(int row = 0; row < 4; row++)
		At(3, row).IsTaken = true;
	const Edges edges = unit->GetGraphEdges(m_Board->Cells);
	for(const auto search : {&DijkstraPathfinding::FindPath, &AStarPathfinding::FindPath}) {
		// A path runs from the goal back to the first step and leaves out the starting cell.
		EXPECT_EQ(search(edges, unit->Cell, &At(0, 2)), (CellList{&At(0, 2), &At(1, 2), &At(1, 1)}));
		EXPECT_TRUE(search(edges, unit->Cell, &At(4, 0)).empty());
		EXPECT_TRUE(search(edges, unit->Cell, unit->Cell).empty());
	}
}

TEST_F(HexBoard, ABuffLastsItsTurnsAndTheLastBlowEndsTheGame)
{
	LayAndBegin(4);
	const Handle<Unit> attacker = Place(0, 0, 0), defender = Place(1, 0, 1);
	int ends = 0;
	m_Board->GameEnded += [&] { ends++; };
	// The buff is put into the list by hand, so the test has to call Apply itself.
	defender->Buffs = {Armoured().Clone()};
	defender->Buffs[0]->Duration = 1;
	defender->Buffs[0]->Apply(*defender);
	// With a duration of 1 the buff outlasts the first turn end and is undone at the second.
	defender->OnTurnEnd();
	defender->DefendHandler(*attacker, 3);
	attacker->AttackHandler(*defender);
	attacker->AttackHandler(*defender); // it has no action left
	attacker->OnUnitSelected();
	// The blow of 3 against a defence of 5 still costs 1, the least a blow can do; the attack of
	// 10 costs 5. The other attack must cost nothing.
	EXPECT_EQ(defender->HitPoints, 10 - 1 - 5);
	EXPECT_EQ(attacker->UnitState, UnitState::MarkedAsFinished);

	defender->OnTurnEnd();
	EXPECT_EQ(defender->DefenceFactor, 0);
	// Without the buff 4 is exactly what is left. The unit goes, its cell becomes free, and the
	// game ends once.
	defender->DefendHandler(*attacker, 4);
	EXPECT_FALSE(defender || At(0, 1).IsTaken);
	EXPECT_EQ(std::tuple(ends, m_Board->GameFinished), std::tuple(1, true));
}

TEST_F(HexBoard, TheNaivePlayerClosesInOverTurnsAndAttacks)
{
	LayAndBegin(6);
	const Handle<Unit> prey = Place(0, 0, 1), hunter = Place(1, 5, 1);
	prey->HitPoints = 100;
	std::vector<std::pair<int, int>> course; // the distance and what the prey has left, after each of its turns
	int moves = 0;
	// Counts only moves that change the cell.
	hunter->UnitMoved += [&](const MovementEventArgs &move) { moves += move.OriginCell != move.DestinationCell; };
	for(int turn = 0; turn < 3; turn++) {
		m_Board->EndTurn();
		ASSERT_EQ(m_Board->CurrentPlayerNumber, 1);
		m_World.Run(3);
		ASSERT_EQ(m_Board->CurrentPlayerNumber, 0);
		course.emplace_back(hunter->DistanceTo(*prey), prey->HitPoints);
	}
	// From distance 5 she sails two cells to 3, then two more to 1 and attacks in the same turn,
	// then attacks from where she is. Each attack takes 10.
	EXPECT_EQ(course, (std::vector<std::pair<int, int>>{{3, 100}, {1, 90}, {1, 80}}));
	EXPECT_EQ(moves, 2);
}

TEST_F(HexBoard, RandomUnitsTakeACellEachWhileThereAreAny)
{
	Lay(2);
	RandomUnitGenerator &generator = *m_Board->GetObject().Add<RandomUnitGenerator>();
	generator.UnitsParent = NewObject("Units");
	generator.UnitTemplate = NewObject("Template");
	generator.UnitTemplate->Add<PlainUnit>();
	generator.NumberOfPlayers = 2;
	generator.UnitsPerPlayer = 5;
	m_Board->Init();
	std::string players;
	for(const Handle<Unit> &unit : m_Board->Units)
		players += std::to_string(unit->PlayerNumber);
	// Eight cells for ten units: the first player gets his five and the second the three that
	// remain.
	EXPECT_EQ(players, "00000111");
	EXPECT_TRUE(std::ranges::all_of(m_Board->Cells, &Cell::IsTaken));
}
