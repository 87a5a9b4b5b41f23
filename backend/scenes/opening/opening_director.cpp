/*
 * Switches stage and timeline together and keeps an end time on the real clock; OpeningSkip resets
 * it to 0, which any positive clock reading counts as complete.
 */
#include "backend/scenes/opening/opening_director.h"

COMPONENT(OpeningDirector, playTime)

void OpeningDirector::OnCreated()
{
	director = GetObject().GetChild(0);
	playableDirector = director->Get<Timeline>();
}

void OpeningDirector::OpeningPlay()
{
	endTime = World::Get().Clock.RealTime() + playTime;
	director->SetActive(true);
	playableDirector->Play();
}

void OpeningDirector::OpeningSkip()
{
	endTime = 0;
	playableDirector->Stop();
	director->SetActive(false);
}

bool OpeningDirector::IsPlayComplete() const { return endTime < World::Get().Clock.RealTime(); }
