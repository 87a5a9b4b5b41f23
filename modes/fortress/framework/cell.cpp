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

int Hexagon::RowShift(int column) const
{
	const int parity = column & 1;
	return (HexGridType == Hexmarch::HexGridType::odd_q ? column + parity : column - parity) / 2;
}

glm::ivec3 Hexagon::CubeCoord() const
{
	const int x = OffsetCoord.x, z = OffsetCoord.y - RowShift(x);
	return {x, -x - z, z};
}

glm::ivec2 Hexagon::CubeToOffsetCoords(glm::ivec3 cube) const { return {cube.x, cube.z + RowShift(cube.x)}; }

int Hexagon::GetDistance(const Cell &other) const
{
	const glm::ivec3 a = CubeCoord(), b = static_cast<const Hexagon &>(other).CubeCoord();
	return (std::abs(a.x - b.x) + std::abs(a.y - b.y) + std::abs(a.z - b.z)) / 2;
}

const CellList &Hexagon::GetNeighbours(const CellList &cells)
{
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
