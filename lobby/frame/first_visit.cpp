#include "lobby/frame/first_visit.h"

#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "lobby/frame/manager_ui.h"

namespace {
void (*s_Start)(const std::string &index) = nullptr;
}

TutorialStarter::TutorialStarter(void (*start)(const std::string &index)) { s_Start = start; }

bool HasSeenTutorial(const std::string &index) { return std::ranges::count(Player().PlayerData.CompleteTutorialIndex, index); }

void OfferTutorial(const std::string &index)
{
	if(s_Start && Manager_UI::Instance()->isTutorial && !HasSeenTutorial(index))
		s_Start(index);
}
