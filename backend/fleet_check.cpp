/*
 * Tells whether all fleets are empty, and if so alerts the player when a manager exists.
 */
#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "rules/fleet.h"

bool StaticFunction::AllFleetEmptyCheck()
{
	if(!AllFleetEmpty())
		return false;
	if(Manager_Playfab::Instance())
		Manager_Playfab::Instance()->AlarmPopup("UI_Menu_PvP_NoSquadron");
	return true;
}
