#include "core/kit/manager_audio.h"
#include "facilities/production/manager_dockyard.h"
#include "tests/lobby/lobby_run.h"

class Dockyard : public LobbyRun {};

// A click of its own would also drown the sound of what is taken out.
TEST_F(Dockyard, TheDocksClickForATapAndNotForAnAnswer)
{
	frame->LobbyButtonClick("Dockyard");
	Pass(0.5);
	Manager_Dockyard &yard = *Screen<Manager_Dockyard>();
	yard.Dockyard_TypeClick(frame->Find("Dockyard/Group_Type/DryDock"));
	Pass(0.5);
	auto isHeard = [] { return Manager_Audio::Instance()->m_UI->IsPlaying(); };
	ASSERT_FALSE(isHeard());
	yard.Dockyard_DryDockRefresh();
	EXPECT_FALSE(isHeard());
	yard.Dockyard_DryDockSlotClick(frame->Find("Dockyard/Group_DryDock/Scroll View/Content/01"));
	EXPECT_TRUE(isHeard());
}
