/*
 * Converts a hexagon's column and row to cube coordinates and back, so that distance and
 * neighbours become plain arithmetic. Both directions use the same Shift, one subtracting and one
 * adding it, and so undo each other.
 */
#include "modes/fortress/framework/cell.h"

namespace Hexmarch {
namespace {

// Their order is that of every list of neighbours, and so decides between paths of equal cost.
constexpr glm::ivec3 kDirections[] = {{1, -1, 0}, {1, 0, -1}, {0, 1, -1}, {-1, 1, 0}, {-1, 0, 1}, {0, -1, 1}};

} // namespace

CellList Shuffled(CellList cells)
{
	for(size_t left = cells.size(); left > 1; left--)
		std::swap(cells[left - 1], cells[size_t(random::Range(0, int(left)))]);
	return cells;
}

int Hexagon::Shift(int line) const
{
	using enum Hexmarch::HexGridType;
	const int parity = line & 1;
	return (HexGridType == odd_q || HexGridType == odd_r ? line + parity : line - parity) / 2;
}

glm::ivec3 Hexagon::CubeCoord() const
{
	// In odd_q, column 3 and row 5 give x = 3, z = 5 - 2 = 3 and y = -6.
	const auto [column, row] = std::pair(OffsetCoord.x, OffsetCoord.y);
	const int x = LiesInRows() ? column - Shift(row) : column, z = LiesInRows() ? row : row - Shift(column);
	return {x, -x - z, z};
}

glm::ivec2 Hexagon::CubeToOffsetCoords(glm::ivec3 cube) const
{
	return LiesInRows() ? glm::ivec2(cube.x + Shift(cube.z), cube.z) : glm::ivec2(cube.x, cube.z + Shift(cube.x));
}

void Hexagon::CopyFields(Cell &newCell) const
{
	newCell.OffsetCoord = OffsetCoord;
	static_cast<Hexagon &>(newCell).HexGridType = HexGridType;
}

int Hexagon::GetDistance(const Cell &other) const
{
	// A step changes two of the three coordinates by one, hence the half.
	const glm::ivec3 a = CubeCoord(), b = static_cast<const Hexagon &>(other).CubeCoord();
	return (std::abs(a.x - b.x) + std::abs(a.y - b.y) + std::abs(a.z - b.z)) / 2;
}

const CellList &Hexagon::GetNeighbours(const CellList &cells)
{
	// The first list is final, so it must hold the whole board.
	if(std::exchange(m_KnowsNeighbours, true))
		return neighbours;
	for(const glm::ivec3 &direction : kDirections) {
		const auto found = std::ranges::find(cells, CubeToOffsetCoords(CubeCoord() + direction), &Cell::OffsetCoord);
		if(found != cells.end())
			neighbours.push_back(*found);
	}
	return neighbours;
}

} // namespace Hexmarch
