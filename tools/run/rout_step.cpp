/*
 * Waits for an idle player's turn, then zeroes the survivability of one side's units and runs each
 * one's hit check.
 */
#include "tools/run/rout_step.h"

#include "engine/journey/player.h"
#include "modes/fortress/manager_fortress.h"

using namespace Hexmarch;

bool CanRout()
{
	return Manager_Fortress::Instance() && Fortress().isInit && Turn().IsPlayersTurn() && !Turn().IsActionRunning();
}

namespace {

const JourneyStep rout("rout", 1, 1, [](JourneyPlayer &player, const JourneyWords &words) {
	player.Await("it is not the player's turn", CanRout);
	// Walks a copy, so the loop holds even if a hit check changes the board's list. Any word but
	// `allies` picks units numbered above 0.
	for(const Handle<Unit> &unit : std::vector(Board().Units))
		if(words[0] == "allies" ? unit->PlayerNumber == 0 : unit->PlayerNumber > 0) {
			MapUnit(unit)->UnitSpecStatus->CurrentStatus.Survivability = 0;
			MapUnit(unit)->HitCheck();
		}
	player.Frame();
});

} // namespace
