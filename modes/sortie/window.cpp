// The window itself: how it comes and goes, its way back, and what it does around a battle.

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "core/kit/elements.h"
#include "core/kit/manager_audio.h"
#include "core/kit/tween_ui.h"
#include "core/records/goods.h"
#include "core/texts/texts.h"
#include "engine/input/input.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/resource_view.h"
#include "modes/sortie/battle_entry.h"
#include "modes/sortie/manager_battle.h"
#include "modes/sortie/sortie_mode.h"
#include "rules/resources.h"

COMPONENT(Manager_Battle)
HANDLERS(Manager_Battle, Battle_PVEClick, Battle_PVPClick, Battle_DailyMissionClick, Battle_BermudaClick, Battle_BackButton,
         Battle_RetreatConfirm, BattleResultEnd)

namespace {

constexpr float kFade = Manager_UI::kFade;
constexpr int kOrderInLobby = 1, kOrderOverBattle = 500;
constexpr const char *kSupplyCounter = "Top/Group_Resource/Image_Material";

Manager_Battle &Window() { return *Manager_Battle::Instance(); }

void HideResult(const Obj &window)
{
	for(const char *part : {"Text", "Text_Name", "Group_Info", "Image_Close", ""})
		Show(window->Find("Group_BFResult"), part, false);
	Show(window, "Group_StageInfomation", false);
}

// --- The window's place in the lobby

Routine BeforeHome()
{
	// With neither mode open this falls back to "PVP", whose window then fails the test below, and
	// the sortie window itself is reset instead.
	const SortieMode &mode = SortieMode::Named(IsWindowOpen("PVE") ? "PVE" : "PVP");
	if(IsWindowOpen(mode.Window)) {
		mode.Call.close();
		co_await Seconds(kFade);
		Lobby().TopBarEnable(true);
	} else
		Window().Battle_InspectorRefresh();
}

const FacilityScreen sortie("Battle", {.start = [] { Window().Battle_Start(true); },
                                       .end = [] { return Window().Battle_EndPresentation(); },
                                       .beforeHome = BeforeHome,
                                       .root = [] { return Manager_Battle::Instance() ? Window().RT_Battle : nullptr; }});

const ResourceView supplies(kSupplies, [] { return FacilityScreen::FindPart("Battle", kSupplyCounter); });

// Claims the back key while a fleet is chosen; -1 stands for none. The answer is fixed before the
// button runs, so it does not depend on what the button changes. The instance is tested first
// because Window() dereferences it.
const BackClaim fleetIsOut(1, [] {
	const bool isOut = Manager_Battle::Instance() && Window().SelectFleetNum != -1;
	if(isOut)
		Window().Battle_BackButton();
	return isOut;
});

const BackRow stages(67, "Frontline",
                     {.closing = [](BackAction &) { return Lobby().UIObjEndPresentation(Window().Find("Group_Stage")); },
                      .opening = [](BackAction &) { return Lobby().UIObjStartPresentation(Window().Find("Group_Main")); }});

// Battle_InspectorRefresh drops the chosen fleet and route, so the stage page that opens next
// starts with nothing selected.
void LeaveRoute(BackAction &)
{
	Show(Window().RT_Battle, "Top", false);
	Window().Battle_InspectorRefresh();
	Lobby().TopBarEnable(true);
}

const BackRow route(68, "StageInfo",
                    {.before = LeaveRoute,
                     .closing = [](BackAction &) { return Lobby().UIObjEndPresentation(Window().Find("Group_StageInfomation")); },
                     .opening = [](BackAction &) { return Lobby().UIObjStartPresentation(Window().Find("Group_Stage")); }});

// The lobby opens the window after its own fade; the mode's page or popup is there by then.
Routine ReturnFromBattle(BattleType type)
{
	Lobby().LobbyButtonClick("Battle");
	Lobby().WindowChange(true, "Battle", true);
	// A front goes back to its chapter pages and Bermuda to its popup. What remains is a daily
	// battle, passed as its distance from Daily01, so Daily01 itself gives 0.
	if(type == BattleType::BattleFront) {
		Manager_Audio::Instance()->isSkip = true;
		Window().Battle_FrontlineClick();
	} else if(type == BattleType::Bermuda)
		Window().Battle_BermudaClick();
	else
		Window().Battle_DailyMissionClick(int(type) - int(BattleType::Daily01));
	co_return;
}

const BattleReturn afterBattle({BattleType::BattleFront, BattleType::Daily01, BattleType::Daily02, BattleType::Daily03,
                                BattleType::Bermuda},
                               ReturnFromBattle);

// Blends the two rotations component by component and normalises each step, as a plain blend would
// not keep unit length. The element is taken by value because the routine outlives the call that
// starts it.
Routine Turn(Obj element, Quat start, Quat end, float time)
{
	for(float passed = 0; passed < time; passed += World::Get().Clock.Delta()) {
		element->SetLocalRotation(glm::normalize(start + (end - start) * (passed / time)));
		co_await NextFrame();
	}
	// The loop stops short of the full time, so the exact end is set here. With a time of zero the
	// loop is skipped, and nothing is divided by it.
	element->SetLocalRotation(end);
}

} // namespace

void Manager_Battle::OnCreated()
{
	if(!Register(Lives::ThroughScenes))
		return;
	Announce(this);
	RT_Battle = &GetObject();
	RT_Battle->SetActive(false);
}

// Between two battles there is no lobby to hear the back key, nor to show supplies that arrive. Of those who claim the
// key, the window comes after errors and changes of scene.
void Manager_Battle::OnStep()
{
	// VeiwControl switches this picture off for the length of a battle, which also rests
	// everything below.
	if(!Find("Image_BG")->IsActiveSelf())
		return;
	if(input::KeyDown(Key::Escape) && !Manager_UI::Instance())
		BackClaim::IsTaken();
	const int supplies = ResourceCount(kSupplies);
	// The new count is stored before the comparison, so each change is handled once: seen 50, now
	// 80 goes on, and the next step finds 80 and returns.
	if(std::exchange(m_SuppliesSeen, supplies) == supplies)
		return;
	ShowSupplies();
	if(Chart()->Find("Group_Replenishment")->IsActive()) // a retreat leaves it behind on the hidden chart
		OfferSupplies();
	if(Manager_UI::Instance() && Lobby().Find("Popup_Bermuda")->IsActive() && !BermudaTimerRoutine)
		Battle_BermudaRefresh();
}

// --- Opening and closing

void Manager_Battle::Battle_Start(bool buttonAudio)
{
	if(buttonAudio)
		PlaySound();
	AddWindow("Battle", true);
	// The window has to be active before its pages are filled and its fade begins.
	ShowBackdrop();
	Lobby().ResourceSetting("Material");
	Battle_MainSetting();
	Lobby().StartRoutine(Battle_StartPresentation());
}

void Manager_Battle::ShowBackdrop()
{
	RT_Battle->SetActive(true);
	VeiwControl(true);
	// This runs at each opening and after each return from a mode's battle, hence the test that
	// keeps the receiver from being listed twice.
	std::vector<Handle<TouchReceiver>> &locked = Lobby().graphicRaycasters;
	if(!std::ranges::count(locked, Get<TouchReceiver>()))
		locked.push_back(Get<TouchReceiver>());
}

Routine Manager_Battle::Battle_StartPresentation()
{
	// A local of the routine lasts until the routine ends, so the hold covers the whole fade.
	const InputHold hold;
	Lobby().TweenAlpha(Get<CanvasGroup>(), 0, 1, kFade);
	co_await Seconds(kFade);
}

// Open pages fade along with the window, and are switched off only after the wait; doing so
// earlier would cut the fade short.
Routine Manager_Battle::Battle_EndPresentation()
{
	constexpr const char *kPages[] = {"Group_Stage", "Group_StageInfomation"};
	const InputHold hold;
	for(const char *page : kPages)
		if(Find(page)->IsActiveSelf())
			Lobby().TweenAlpha(Find<CanvasGroup>(page), 1, 0, kFade);
	// An active "Top" means the window's own bar stands in for the lobby's, so the two are
	// exchanged and the route on the chart is hidden.
	if(Find("Top")->IsActiveSelf()) {
		Show(RT_Battle, "Top", false);
		Lobby().TopBarEnable(true);
		if(RT_CurrentStageRoute)
			RT_CurrentStageRoute->SetActive(false);
	}
	Lobby().TweenAlpha(Get<CanvasGroup>(), 1, 0, kFade);
	co_await Seconds(kFade);
	for(const char *page : kPages)
		Show(RT_Battle, page, false);
	RT_Battle->SetActive(false);
}

void Manager_Battle::ShowTop()
{
	Show(RT_Battle, "Top");
	ShowSupplies();
}

void Manager_Battle::ShowSupplies() const
{
	// Between battles there is no lobby to refresh its views, so the counter is drawn directly.
	if(Manager_UI::Instance())
		Lobby().ResourceRefresh();
	else
		ResourceView::Draw(*Find(kSupplyCounter), kSupplies);
}

// Takes the supplies locally first and queues the write only if that succeeds; on refusal nothing
// is queued and nothing redrawn. Both use the same time. A cost of 30 is written as a count of
// -30.
bool Manager_Battle::PaySupplies(int cost, SupplyUse use)
{
	const DateTime now = WriteTime();
	if(!SpendSupplies(cost, use, now))
		return false;
	WriteValues values{{"StartTime", now}, {"TargetIndex", kSupplies}, {"Count", -cost}};
	if(use == SupplyUse::UnderWay)
		values.emplace_back("isUnderWay", true);
	QueueWrite(kSpendSuppliesWrite, values);
	ShowSupplies();
	return true;
}

// --- The way back

void Manager_Battle::Battle_BackButton()
{
	PlaySound();
	// A press during an unfinished step back makes its sound but starts no second one, which would
	// otherwise fade the same popup twice.
	if(!BackButtonRoutine)
		BackButtonRoutine = StartRoutine(_Battle_BackButton());
}

Routine Manager_Battle::_Battle_BackButton()
{
	// The two popups lie over everything else, so they go first. Returning after one of them means
	// that each press closes a single layer.
	for(const char *path : {"UI/Popup_AccountLevelUp", "UI/Popup_SynergyStatus"})
		if(const Obj popup = Manager_Playfab::Instance()->Find(path); popup->IsActiveSelf()) {
			co_await FadeOut(popup);
			if(Manager_UI::Instance()) // there it was a window
				DropWindow();
			co_return;
		}
	// A Bermuda run can be left only once isBermudaEnd is set, and a front only while SailRoutine
	// is not running. Otherwise the press has no effect beyond a frame's wait.
	if(CurrentBattleType == "Bermuda" && isBermudaEnd)
		co_await BackFromBermuda();
	else if(CurrentBattleType == "BattleFront" && !SailRoutine)
		co_await BackFromRoute();
	else
		co_await NextFrame();
}

// The run's totals come first, the lobby next.
Routine Manager_Battle::BackFromBermuda()
{
	const Obj totals = Find("Popup_BermudaCancel");
	// The first press brings up the totals and stops there; the next finds them open, closes them,
	// forgets the run and loads the lobby.
	if(!totals->IsActiveSelf()) {
		co_await FadeIn(totals);
		co_return;
	}
	co_await FadeOut(totals);
	ForgetBermudaRun();
	Manager_UI_Loading::Instance()->SetLevelEnd(0);
}

// Undoes the topmost layer: without a fleet the lobby's own back action runs, then come the fleet
// popup and the open retreat question. If none of these applies the question is asked, unless the
// result is showing, where the press does nothing.
Routine Manager_Battle::BackFromRoute()
{
	const Obj question = Find("Popup_BattleCancel");
	if(SelectFleetNum == -1) {
		if(Manager_UI::Instance())
			Lobby().BackButton();
	} else if(Find("Popup_FleetSelect")->IsActiveSelf())
		SelectFleetPopupEnd();
	else if(question->IsActiveSelf())
		co_await FadeOut(question);
	else if(!Find("Group_BFResult")->IsActiveSelf()) {
		SetText(question, "Image_Popup/Image_TopBG/Text_Line",
		        LocalizationText("UI_Menu_Departure_Frontline_Title", ChosenStage().Name()));
		co_await FadeIn(question);
	}
}

void Manager_Battle::Battle_RetreatConfirm()
{
	// The guard also stops a second confirmation, since the call below fills BackButtonRoutine.
	if(BackButtonRoutine) // the question is still coming, or answered already
		return;
	// With the question open, the back action is what fades it out. The failure is recorded before
	// the result routine starts.
	Battle_BackButton();
	Manager_UI_Loading::Instance()->BI_Ingame->ResultType = ObjectiveResultType::Fail;
	StartRoutine(BattleFrontResult(false));
}

// --- Around a battle

void Manager_Battle::BattleStart()
{
	// Lifts the window's canvas from order 1 to 500 for the battle; Battle_InspectorRefresh puts
	// it back.
	Get<Canvas>()->SetOrder(kOrderOverBattle);
	Show(RT_Battle, "Top", false);
	// The window turns transparent and deaf to touches but stays active, unlike in
	// Battle_EndPresentation.
	VeiwControl(false);
	Show(RT_Battle, "Popup_BattleCancel", false);
}

void Manager_Battle::VeiwControl(bool isView)
{
	Log(isView ? "VeiwControl : True" : "VeiwControl : False");
	Show(RT_Battle, "Image_BG", isView);
	// The route page has a canvas group of its own, which Battle_EndPresentation may have left at
	// zero alpha, so it is restored together with the window's.
	for(const Handle<CanvasGroup> &group : {Find<CanvasGroup>("Group_StageInfomation"), Get<CanvasGroup>()}) {
		group->SetAlpha(isView ? 1 : 0);
		group->SetInteractable(isView);
		group->SetReceivesTouches(isView);
	}
	if(isView && !Manager_UI::Instance()) // the lobby may have gone with its input locked
		Get<TouchReceiver>()->SetEnabled(true);
}

Routine Manager_Battle::BattleEnd(bool isWin)
{
	const BattleInfo_Ingame &battle = *Manager_UI_Loading::Instance()->BI_Ingame;
	Log("Battle - BattleEnd : " + std::string(EnumName(battle.BattleType)));
	if(battle.BattleType == BattleType::BattleFront) {
		// The route music returns only between battles; after the last one this step leaves the
		// music alone.
		if(!battle.LastBattle)
			Manager_Audio::Instance()->SetBGMType(Manager_Audio::BGM_Type::Route);
		VeiwControl(true);
		SailRoutine = StartRoutine(Battle_BattleFrontEnd(isWin)); // no retreat until the fleet lies still again
	} else if(battle.BattleType == BattleType::Bermuda) {
		VeiwControl(true);
		Battle_BermudaEnd(isWin);
	} else if(battle.IsDaily() || battle.BattleType == BattleType::PVP)
		VeiwControl(true);
	co_await NextFrame();
}

void Manager_Battle::BattleResultEnd()
{
	PlaySound();
	HideResult(RT_Battle);
	Show(RT_Battle, "Top", false);
	// Giving up the fleet here, ahead of both ways out, ends the claim on the back key.
	SelectFleetNum = -1;
	// After a battle scene the lobby must be loaded first, and the steps below need it to be
	// there. They run only when the result was shown with the lobby present.
	if(!Manager_UI::Instance())
		return Manager_UI_Loading::Instance()->SetLevelEnd(0);
	Manager_Audio::Instance()->SetBGMType(Manager_Audio::BGM_Type::Main);
	Lobby().BackButton();
	Battle_InspectorRefresh();
}

// Brings the window back to a state with nothing chosen: fleets, route, path and counters are
// cleared, the canvas returns to its lobby order and result panels are hidden. Call it when a
// sortie is given up or over, since the current choice is lost.
void Manager_Battle::Battle_InspectorRefresh()
{
	BermudaFleetList.clear();
	ForgetShortcuts();
	if(RT_CurrentStageRoute)
		RT_CurrentStageRoute->SetActive(false);
	SelectFleetNum = CurrentSelectRouteNum = -1;
	CurPath = nullptr;
	MaxOR = CurrentOR = 0;
	Get<Canvas>()->SetOrder(kOrderInLobby);
	HideResult(RT_Battle);
	Show(RT_Battle, "Group_Bermuda", false);
	// A fresh record keeps the last battle's type, result and flags out of the next one.
	Manager_UI_Loading::Instance()->BI_Ingame = std::make_shared<BattleInfo_Ingame>();
}

// --- What others ask

bool Manager_Battle::isUsingFleet(int Fleet) const
{
	// A fleet counts as used when it is the chosen one or stands in a shortcut. Real fleet numbers
	// do not match the -1 of an empty choice.
	return Fleet == SelectFleetNum || std::ranges::count(ShortcutFleetNum, Fleet) > 0;
}

std::string Manager_Battle::GetCurrentChapterIndex() const
{
	// The selected button's name serves as the index; with no selection the result is empty.
	return RT_Frontline_ChapterSelect ? RT_Frontline_ChapterSelect->GetName() : "";
}

std::string Manager_Battle::GetCurrentStageIndex() const
{
	return RT_Frontline_StageSelect ? RT_Frontline_StageSelect->GetName() : "";
}

int Manager_Battle::GetCurrentDifficulty() const { return NumberOf(RT_Frontline_DifficultySelect); }

std::string Manager_Battle::GetCurrentRouteIndex() const
{
	// A selected difficulty requires CurrentBattleFrontInfo to be set as well. A number beyond the
	// front's list makes at() throw.
	return RT_Frontline_DifficultySelect ? CurrentBattleFrontInfo->DifficultyPrefab.at(size_t(GetCurrentDifficulty())) : "";
}

// --- Timed changes

void Manager_Battle::TweenAlpha(Handle<CanvasGroup> group, float start, float end, float time)
{
	// The first timed change adds the TweenUI to the window, and later ones share it.
	RT_Battle->GetOrAdd<TweenUI>()->SetTweenAlpha(group, true, start, end, 0, time);
}

void Manager_Battle::TweenAlpha(Handle<Image> image, float start, float end, float time)
{
	RT_Battle->GetOrAdd<TweenUI>()->SetTweenAlpha(image, true, start, end, 0, time);
}

void Manager_Battle::TweenAlpha(Handle<Text> text, float start, float end, float time)
{
	RT_Battle->GetOrAdd<TweenUI>()->SetTweenAlpha(text, true, start, end, 0, time);
}

void Manager_Battle::TweenScale(Obj element, Vec3 start, Vec3 end, float time)
{
	RT_Battle->GetOrAdd<TweenUI>()->SetTweenSize(element, true, start, end, 0, time);
}

void Manager_Battle::TweenRotation(Obj element, Quat start, Quat end, float time)
{
	StartRoutine(Turn(element, start, end, time));
}

Routine Manager_Battle::FadeIn(Obj panel)
{
	// The panel must be active before the fade, and FadeOut switches it off only afterwards.
	// Awaiting either one therefore means the change is complete, which the back action relies on
	// when it tests IsActiveSelf.
	panel->SetActive(true);
	TweenAlpha(panel->Get<CanvasGroup>(), 0, 1, kFade);
	co_await Seconds(kFade);
}

Routine Manager_Battle::FadeOut(Obj panel)
{
	TweenAlpha(panel->Get<CanvasGroup>(), 1, 0, kFade);
	co_await Seconds(kFade);
	panel->SetActive(false);
}
