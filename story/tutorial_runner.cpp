// Plays a tutorial's script, one step a touch. A control that doesn't show up ends the tutorial and frees the player.

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/catalogue.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "engine/ui/controls.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/ship_presentation.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/prices.h"
#include "rules/items.h"
#include "rules/markers.h"
#include "specs/equipment_spec.h"
#include "specs/ship_spec.h"
#include "story/first_visit.h"
#include "story/manager_dialog.h"
#include "story/tutorial_scripts.h"

namespace {

// kGlance includes kReveal: a glance without a delay fades in for one second and then stands for
// two.
constexpr float kDimTime = 3, kDimAlpha = 0.6f, kCountdown = 5, kReveal = 1, kGlance = 3, kLongestWaitForControl = 3;

// The port's lessons follow the first battle, and never break into one another.
bool MayTeach()
{
	const Handle<Manager_Dialog> &director = Manager_Dialog::Instance();
	return director && !director->isTutorialStart && !director->isDialog && HasMarker("Tutorial_000");
}

bool IsDue(const TutorialScript &script)
{
	// A script without a counter is due until it is completed; one with a counter also waits until
	// the player's count has reached 1.
	return !HasMarker(script.Index) && (!script.Counter || Player().AnalyticsStatus.Get(script.Counter) >= 1);
}

Routine StartDueTutorial(Handle<Manager_UI> frame)
{
	// The first due script wins, so the order of the scripts is their priority. The task returns
	// at once and doesn't wait for the tutorial to end.
	const auto due = std::ranges::find_if(TutorialScripts(), IsDue);
	if(frame->isTutorial && MayTeach() && due != TutorialScripts().end())
		Manager_Dialog::Instance()->TutorialStart(due->Index, 0);
	co_return;
}

const LobbyTask s_DueTutorial(60, [](Manager_UI &frame) { return StartDueTutorial(&frame); });

void ShowReward(const Obj &group, const TutorialStatus &tutorial)
{
	Show(group, "Resource", tutorial.RewardType == "Material");
	Show(group, "Warship", tutorial.RewardType == "Warship" || tutorial.RewardType == "Crew");
	if(tutorial.RewardType == "Material") {
		ShowGoods(group->Find("Resource"), {tutorial.RewardIndex, tutorial.RewardCount});
	} else if(tutorial.RewardType == "Warship") {
		// Dereferenced unchecked: the reward index of a Warship tutorial must exist in the ship
		// table.
		const O_ShipSpecStatus &ship = *FindIndex(Tables().ShipSpecStatusList, tutorial.RewardIndex);
		SetText(group, "Warship/Text_Type", StaticFunction::GetShipCategory(ship.Category));
		SetText(group, "Warship/Text_Name", LocalizationText(ship.NameIndex));
	} else if(tutorial.RewardType == "Crew") {
		SetText(group, "Warship/Text_Type", LocalizationText("UI_Menu_Store_Custom_01"));
		SetText(group, "Warship/Text_Name", LocalizationText("Tutorial_PopUp_Reward_Crew"));
	}
}

} // namespace

void FirstVisit::Tutorial(const std::string &index)
{
	if(Manager_UI::Instance()->isTutorial && !HasMarker(index) && MayTeach())
		Manager_Dialog::Instance()->TutorialStart(index, 0);
}

void Manager_Dialog::TutorialStart(const std::string &Index, int StartSequence)
{
	CurrentTutorialStatus = FindIndex(Tables().TutorialStatusList, Index);
	Dialog = CurrentTutorialStatus ? FindIndex(Tables().DialogTableList, CurrentTutorialStatus->DialogIndex) : nullptr;
	// A tutorial needs both its own record and its dialog's; if either is missing, the overlay
	// closes.
	if(!Dialog)
		return End();
	Log("TutorialStart : " + Index);
	isTutorialStart = true;
	CurrentDialogSequence = 0;
	// An Open tutorial has no steps: its scene is told whole, and _DialogStart pays the reward at
	// the end.
	if(CurrentTutorialStatus->TutorialType == "Open")
		return DialogStart(CurrentTutorialStatus->DialogIndex, true);
	Begin();
	// The number of the step before the first one played, since _TutorialNext counts up before it
	// looks: 0 begins with step 1.
	CurrentTutorialSequence = StartSequence;
	Manager_Playfab::Instance()->Firebase_TutorialEvent(Index, true);
	Coroutine_Tutorial = StartRoutine(_TutorialNext());
}

void Manager_Dialog::TutorialNext()
{
	// A step that is still running swallows the touch, so two steps can't overlap.
	if(!Coroutine_Tutorial && CurrentTutorialStatus)
		Coroutine_Tutorial = StartRoutine(_TutorialNext());
}

// Counts up by one and plays the step of that number; a number without a step speaks the next line
// of the dialog instead. With steps 1 and 4 in a script, 2 and 3 are spoken lines and 5 ends the
// tutorial. A script can therefore leave out its plain lines.
Routine Manager_Dialog::_TutorialNext()
{
	const int number = ++CurrentTutorialSequence;
	const std::string index = CurrentTutorialStatus->Index;
	Log("CurrentTutorialSequence : " + index + " / " + std::to_string(number));
	const auto script = std::ranges::find(TutorialScripts(), index, &TutorialScript::Index);
	// The last entry's number is taken as the end of the script, so the steps have to be listed in
	// ascending order.
	if(script == TutorialScripts().end() || number > script->Steps.back().Number || !Manager_UI::Instance()) {
		End();
		co_return;
	}
	const auto step = std::ranges::find(script->Steps, number, &TutorialStep::Number);
	if(step == script->Steps.end())
		co_await NextLine();
	else
		co_await Perform(&*step);
}

Routine Manager_Dialog::Perform(const TutorialStep *step)
{
	using enum TutorialStep::Kind;
	// A step without a control prepares the screen now. One with a path does so in PointAt, after
	// its control has turned up.
	if(step->Before && *step->Path == '\0')
		step->Before();
	switch(step->What) {
	case DimIntro:
		// The using enum above hides the methods that share a name with a step, hence the this.
		co_await this->DimIntro();
		break;
	case Talk:
		co_await Resume(step->Delay);
		break;
	case Countdown: {
		// With Next the popup announces another tutorial than the one that is running.
		const Ref<TutorialStatus> task = step->Next ? FindIndex(Tables().TutorialStatusList, step->Next) : CurrentTutorialStatus;
		co_await this->Countdown(task);
		break;
	}
	case Touch:
	case TouchOn:
	case Look:
	case Glance:
		co_await PointAt(step);
		break;
	case EndPopup:
		co_await ClearStage();
		TutorialPopupSetting(*CurrentTutorialStatus, false);
		break;
	case PresentShip:
		this->PresentShip();
		break;
	case ShipResult:
		Show(GetHost(), "NoClickUI");
		ShowResult("Ship_00");
		ShipFrameSetting(Find("Popup_Result/Image_Popup/Group_Slot/Ship_00"), CurrentTutorialStatus->RewardIndex);
		break;
	case Reward:
		PlaySound("SFX_Acquired");
		TutorialResultPush();
		CompleteTutorial();
		isDataReset = false;
		Show(GetHost(), "Popup_Tutorial", false);
		co_await Appear("Popup_MaterialResult");
		break;
	case CrewReward:
		RewardCrew();
		break;
	case Close:
		// Cleared before the fade, so the back button is free while the overlay goes. Close sets
		// no marker, so an earlier step such as Reward has to; Finish sets it by itself.
		isTutorialStart = false;
		co_await Fade(GetHost(), 1, 0, kFade);
		End();
		break;
	case Chain:
		this->Chain(*step);
		break;
	case Finish:
		CompleteTutorial();
		End();
		break;
	}
}

Routine Manager_Dialog::DimIntro()
{
	const Obj group = Find("Group_Dialog");
	group->SetActive(true);
	Show(group, "Image_Dialog", false);
	Show(group, "Background");
	co_await Fade(group->Find("Background"), 0, kDimAlpha, kDimTime);
	// Goes straight on to the next step without a touch, inside the same routine, so touches
	// during the dimming are ignored.
	co_await _TutorialNext();
}

Routine Manager_Dialog::NextLine()
{
	// Once the lines have run out, the step passes silently.
	if(size_t(CurrentDialogSequence) < Dialog->DialogList.size())
		co_await Say(Dialog->DialogList[size_t(CurrentDialogSequence++)]);
}

Routine Manager_Dialog::Resume(float delay)
{
	HideHighlights();
	for(const char *popup : {"Popup_Tutorial", "Popup_MaterialResult", "Popup_Result"})
		Show(GetHost(), popup, false);
	if(delay > 0)
		co_await RealSeconds(delay);
	// The fades are started, not awaited: the next line is already being typed while the panel
	// comes in.
	for(const char *part : {"Group_Dialog", "Group_Dialog/Image_Dialog"})
		if(!Find(part)->IsActiveSelf())
			StartRoutine(Appear(part));
	co_await NextLine();
}

Routine Manager_Dialog::ClearStage()
{
	HideHighlights();
	// Popup and panel fade side by side, and both are awaited. The texts are cleared last, when
	// the panel can no longer be seen.
	const RoutineHandle popup = StartRoutine(Vanish("Popup_Tutorial"));
	co_await Vanish("Group_Dialog");
	co_await EndOf{popup};
	ClearTexts();
}

Routine Manager_Dialog::Countdown(Ref<TutorialStatus> tutorial)
{
	const Obj info = Find("Popup_Tutorial/Image_Popup/Group_Info");
	TutorialPopupSetting(*tutorial, true);
	for(float left = kCountdown; left > 0; left -= World::Get().Clock.RealDelta()) {
		SetFill(info, "Image_Description/Image_FG", 1 - left / kCountdown);
		SetFill(info, "Image_Circle/Image_FG", 1 - left / kCountdown);
		// Rounded to the nearest, so 5 stands until 4.5 seconds are left, and 0 shows for the last
		// half second.
		SetText(info, "Image_Circle/Text", Format(int(std::nearbyint(left))));
		co_await NextFrame();
	}
	Show(info, "Image_Circle", false);
	Show(info, "Group_TimeEnd");
}

void Manager_Dialog::TutorialPopupSetting(const TutorialStatus &tutorial, bool isStart)
{
	const Obj window = Find("Popup_Tutorial/Image_Popup"), info = window->Find("Group_Info");
	SetPicture(info, "", "ui_tutorial", tutorial.Image);
	SetText(window, "Image_TopBG/Text_Name", LocalizationText(tutorial.Name));
	SetText(info, "Image_Description/Text", LocalizationText(isStart ? tutorial.StartDescription : tutorial.EndDescription));
	for(const char *reward : {"Warship", "Resource", "Group_TimeEnd"})
		Show(info, reward, false);
	// At the start the reward is written into the hidden Group_TimeEnd, which Countdown uncovers
	// when the time is up. At the end it shows at once.
	ShowReward(isStart ? info->Find("Group_TimeEnd") : info, tutorial);
	Show(info, "Image_Description/Image_FG", isStart);
	Show(info, "Image_Circle", isStart);
	StartRoutine(Appear("Popup_Tutorial"));
}

Routine Manager_Dialog::PointAt(const TutorialStep *step)
{
	co_await ClearStage();
	const Clock &clock = World::Get().Clock;
	const double latest = clock.RealTime() + kLongestWaitForControl;
	const bool isTouch = step->What == TutorialStep::Touch || step->What == TutorialStep::TouchOn;
	// What is only looked at may be a button that shows its other face just now.
	const bool mayBeHidden = !isTouch || step->isTwoFaced;
	// The control is searched for anew on each frame, since its screen may still be opening.
	const auto isThere = [step, mayBeHidden] { return step->FindControl() && (mayBeHidden || step->FindControl()->IsActive()); };
	co_await Until([&] { return isThere() || clock.RealTime() > latest; });
	if(!isThere()) {
		Log(CurrentTutorialStatus->Index + " ends: there is no " + step->Path);
		// No marker is set on this way out, so the tutorial remains due and can come again.
		End();
		co_return;
	}
	if(step->Before)
		step->Before();

	// Looked up once more after Before, which may have changed the screen.
	const Obj control = step->FindControl();
	const Shape shape = std::string_view(step->Path).starts_with("Group_Center/") ? Shape::Circle : Shape::Box;
	Highlight(shape, control, isTouch ? Guide::Touch : Guide::Focus, step->Size);
	// Highlight has already set full opacity, so TouchOn stands there at once, while the others
	// fade in over one second plus the step's delay.
	if(step->What != TutorialStep::TouchOn)
		co_await Fade(m_Frame->GetParent(), 0, 1, kReveal + step->Delay);
	if(step->What == TutorialStep::Glance) {
		co_await RealSeconds(kGlance - kReveal);
		co_await Vanish("Group_Box");
		co_await Resume(0);
		co_return;
	}

	const Listener goOn(this, [this, step, control] {
		// Normally the action runs first and the next step then looks for its control on the
		// screen that the action opened. isActionLast turns this round.
		if(step->isActionLast)
			TutorialNext();
		if(step->Action && control)
			Guarded("a tutorial's touch", [&] { step->Action(control); });
		if(!step->isActionLast)
			TutorialNext();
	});
	// Listened to after the reveal and not before: an earlier touch would run the action while
	// this routine is still going, and TutorialNext would refuse to move on.
	OnFrameTouch(goOn);
	// A control that is only looked at has no touch of its own, so the dark area around it leads
	// on as well.
	if(step->What == TutorialStep::Look)
		Find<Button>("Group_Box/Image_BG")->AddListener(goOn);
}

// She is only shown: every new player owns her. The overlay takes no touches until the presentation has ended.
void Manager_Dialog::PresentShip()
{
	Show(GetHost(), "Popup_Tutorial", false);
	Show(GetHost(), "NoClickUI", false);
	CompleteTutorial();
	// The next step comes from the end of the presentation, not from a touch on the overlay.
	Screen<ShipPresentation>()->ShipPresentationStart(CurrentTutorialStatus->RewardIndex, {this, [this] { TutorialNext(); }});
}

void Manager_Dialog::RewardCrew()
{
	const Records<O_CrewStatus> &kinds = Tables().CrewStatusList;
	// The upper bound is left out of the draw, so the index stays inside the list; an empty list
	// would make at throw.
	const Ref<PossessionCrew> crew = MakeCrew(kinds.at(size_t(random::Range(0, int(kinds.size()))))->Index);
	AddCrew(crew);
	// The write names the very crew that was made, which is why it follows MakeCrew.
	CompleteTutorial({{"TargetCrewIndex", crew->Index}, {"TargetInstanceId", crew->InstanceId}});
	ShowResult("CrewSlot");
	CrewFrameSetting(Find("Popup_Result/Image_Popup/Group_Slot/CrewSlot"), *crew, true);
}

void Manager_Dialog::ShowResult(const char *slot)
{
	PlaySound("SFX_Acquired");
	// Switches off the card of an earlier result; the callers fill in the right one afterwards.
	for(const Obj &card : Find("Popup_Result/Image_Popup/Group_Slot")->Children())
		card->SetActive(card->GetName() == slot);
	Show(GetHost(), "Popup_Tutorial", false);
	StartRoutine(Appear("Popup_Result"));
}

void Manager_Dialog::Chain(const TutorialStep &step)
{
	// Must come before BackButton, which s_NoWayBack would otherwise hold back.
	isTutorialStart = false;
	Manager_UI::Instance()->BackButton();
	if(HasMarker(step.Next))
		End();
	else
		TutorialStart(step.Next, step.NextSequence);
}
