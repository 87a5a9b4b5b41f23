#pragma once
// The boards of the fortress mode, as content/fortress/boards.json draws them, and the level that is built from one.

#include "core/game.h"
#include "modes/fortress/turn_unit_status.h"

namespace Hexmarch {

struct BoardPlan {
	struct Placed {
		std::string Mark; // one letter of the map
		MapUnitType Type = MapUnitType::Fleet;
		int Player = 1;
		AI_Type AI = AI_Type::Wait;
		std::vector<std::string> Ships;
		bool IsObjective = false; // to be destroyed, or to be defended
		float MovementPoints = 0; // how far a fortress fires
	};
	static constexpr char kLand = '#', kSpawn = 'S', kPoint = 'P';

	std::string Name;
	std::vector<std::string> Map;
	std::vector<Placed> Units;
	ObjectiveStatus_ClearType Objective = ObjectiveStatus_ClearType::KillTarget;
	std::vector<MapUnitType> HireType;
	int HireCount = 0;

	const Placed *UnitAt(char mark) const; // null where there is none
	bool IsLand(char mark) const;          // also beneath all that is no fleet
};

const BoardPlan &FindBoard(const std::string &name); // throws DataError
Obj BuildLevel(const BoardPlan &plan, int enemyLevel);
// The board as a drawing that fills an element of the interface.
Obj DrawBoard(const BoardPlan &plan, Object &frame);

} // namespace Hexmarch
