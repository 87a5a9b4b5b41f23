// The laboratory's analysis: its clock, and the red dots that tell of a finished one.

#include "backend/manager_playfab.h"
#include "engine/ui/listeners.h"
#include "engine/ui/text.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"

namespace {

constexpr float kTurn = 5; // degrees a second

const LabData &Lab() { return Manager_Playfab::Instance()->BuildingData.LabData; }
// The end minus now, so it falls below zero once the analysis is over.
double SecondsLeft() { return Lab().AnalysisEndTime.SecondsSince(World::Get().Clock.UtcNow()); }

void ShowDots()
{
	if(Manager_UI::Instance()->CurrentWindow != "Lobby")
		return;
	// Without a ship there is no dot, even though the end time may lie in the past.
	bool isDone = !Lab().AnalysisShipID.empty() && SecondsLeft() <= 0;
	Obj dot = Manager_UI::Instance()->RT_Lobby->Find("Group_Center/Lab/Image_RedDot");
	// The lobby's dot also serves as the memory of the last state, so both dots are set only when
	// it changes.
	if(dot->IsActiveSelf() == isDone)
		return;
	dot->SetActive(isDone);
	if(Obj tab = FacilityScreen::FindPart("Lab", "Group_Type/Analysis/Image_RedDot"))
		tab->SetActive(isDone);
}

void ShowAnalysisTime()
{
	Obj analysis = FacilityScreen::FindPart("Lab", "Group_Analysis");
	if(!analysis || !analysis->IsActive() || Lab().AnalysisShipID.empty())
		return;
	double left = SecondsLeft();
	analysis->Find<Text>("Group_Button/Image_Inactive/Image_Time/Text")->SetText(LongClock(left));
	// A frame of 0.1 seconds turns the wheel by half a degree. Once time is up the refresh is
	// called on each pass until ModernizeSlot is active.
	if(left > 0)
		analysis->Find("Group_After/Image_Empty/Image_Progress")->Rotate(kForward * (kTurn * World::Get().Clock.Delta()));
	else if(!analysis->Find("Group_After/ModernizeSlot")->IsActive())
		CallHandlers("Manager_Lab.Lab_AnalysisRefresh", *analysis);
}

const WindowClock dots("Lobby", &ShowDots);
const WindowClock clock("Lobby_Lab", &ShowAnalysisTime);

} // namespace
