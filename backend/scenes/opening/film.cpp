// The opening film: a new player sees it while the game loads.

#include "backend/manager_playfab.h"
#include "backend/scenes/opening/manager_ui_opening.h"
#include "backend/scenes/opening/opening_director.h"
#include "core/kit/manager_audio.h"

void Manager_UI_Opening::MoviePlay()
{
	m_ViewMovie = true;
	Manager_Playfab::Instance()->Firebase_CustomEvent("OpeningMovie_Start");
	Manager_Audio::Instance()->SetBGMType(Manager_Audio::BGM_Type::Loading); // the film has its own music
	m_Movie->OpeningPlay();
	m_MovieSkip->SetActive(true);
	m_Group->SetAlpha(0);
}

void Manager_UI_Opening::MovieSkip() { MovieEnd(); }

// Skipped, over, or broken off: the title comes back, once.
void Manager_UI_Opening::MovieEnd()
{
	if(!std::exchange(m_ViewMovie, false))
		return;
	Log("MovieEnd");
	Manager_Audio::Instance()->SetBGMType(Manager_Audio::BGM_Type::Opening);
	m_Movie->OpeningSkip();
	Manager_Playfab::Instance()->Firebase_CustomEvent("OpeningMovie_End");
	m_MovieSkip->SetActive(false);
	m_Group->SetAlpha(1);
}
