#pragma once
// The boards of the fortress mode, as content/fortress/boards.json draws them, and the level that is built from one.

#include "core/game.h"
#include "core/records/enums.h"
#include "modes/fortress/turn_unit_status.h"

namespace Hexmarch {

struct BoardPlan {
	struct Placed {
		std::string Mark; // one letter of the map
		MapUnitType Type = MapUnitType::Fleet;
		int Player = 1;
		AI_Type AI = AI_Type::Wait;
		std::string Force;        // of forces.json
		bool IsObjective = false; // to be destroyed, or to be defended
		float MovementPoints = 0; // how far a fortress fires
	};
	static constexpr char kWater = '~', kLand = '#', kSpawn = 'S', kPoint = 'P';

	std::string Name;
	std::vector<std::string> Map;
	std::vector<Placed> Units;
	ObjectiveStatus_ClearType Objective = ObjectiveStatus_ClearType::KillTarget;
	std::vector<MapUnitType> HireType;
	int HireCount = 0;

	glm::ivec2 Size() const { return {Map.front().size(), Map.size()}; }
	char MarkAt(glm::ivec2 coord) const { return Map[size_t(coord.y)][size_t(coord.x)]; }
	const Placed *UnitAt(char mark) const; // null where there is none
	bool IsLand(char mark) const;          // also beneath all that is no fleet
};

constexpr Vec2 kCellPitch{MyOtherHexagon::dimensions.x * 0.75f, MyOtherHexagon::dimensions.y};
// The first row is the northernmost.
inline Vec2 PlaceOfCell(glm::ivec2 coord)
{
	return kCellPitch * Vec2(float(coord.x), 0.5f * float(coord.x & 1) - float(coord.y));
}

const BoardPlan &FindBoard(const std::string &name); // throws DataError
Obj BuildLevel(const BoardPlan &plan, DifficultyType difficulty, int enemyLevel);
// The board as a drawing that fills an element of the interface.
Obj DrawBoard(const BoardPlan &plan, Object &frame);

} // namespace Hexmarch
