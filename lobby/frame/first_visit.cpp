/*
 * Keeps one function that starts tutorials, the last one announced, and calls it for a named
 * tutorial only while that is missing from the player's completed ones.
 */
#include "lobby/frame/first_visit.h"

#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "lobby/frame/manager_ui.h"

namespace {

void (*s_Start)(const std::string &tutorial) = nullptr;

} // namespace

FirstVisit::FirstVisit(void (*start)(const std::string &tutorial)) { s_Start = start; }

void FirstVisit::Tutorial(const std::string &index)
{
	if(s_Start && Manager_UI::Instance()->isTutorial && !std::ranges::count(Player().PlayerData.CompleteTutorialIndex, index))
		s_Start(index);
}
