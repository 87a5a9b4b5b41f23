// What the player is told wherever they are: short messages, errors, and the notices about
// updates and maintenance.

#include "backend/manager_playfab.h"
#include "backend/queued_function.h"
#include "backend/scenes/manager_ui_loading.h"
#include "backend/scenes/opening/manager_ui_opening.h"
#include "core/kit/tween_ui.h"
#include "core/texts/text_components.h"
#include "core/texts/texts.h"
#include "engine/platform/platform.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/manager_ui.h"
#include "services/cloud_answer.h"

namespace {

constexpr float kFade = 0.15f;
constexpr float kPaused = 0.0001f; // the game's time while an error is up

constexpr Color kWhite{1, 1, 1, 1};

constexpr const char *kStorePage = "https://kelvarin.example/update";

void Show(const Handle<CanvasGroup> &group, bool shown)
{
	if(group)
		ShowPanel(*group, shown);
}

// The way back leads nowhere while the player is told something, has to wait, or the scene changes.
const BackClaim told(0, [] {
	const Handle<Manager_Playfab> &player = Manager_Playfab::Instance();
	const Handle<Manager_UI_Loading> &loading = Manager_UI_Loading::Instance();
	return (player && player->CoversScreen()) || (loading && !loading->LoadingEndCheck());
});

} // namespace

bool Manager_Playfab::CoversScreen() const
{
	return m_ErrorPopupSetup || (m_UM_CautionGroup && m_UM_CautionGroup->GetAlpha() > 0) ||
	       (m_ConnectingRT && m_ConnectingRT->IsActiveSelf());
}

TweenUI &Manager_Playfab::Tween() { return *GetObject().GetOrAdd<TweenUI>(); }

// --- Short messages

void Manager_Playfab::AlarmPopup(const std::string &key, Color color) { StartRoutine(_AlarmPopup(LocalizationText(key), color)); }

// One that is asked for while another shows is dropped.
Routine Manager_Playfab::_AlarmPopup(std::string text, Color color)
{
	if(std::exchange(isAlarm, true))
		co_return;
	Log(text);
	if(m_AlarmPopupRT)
		co_await ShowToast(text, color == Color{0, 0, 0, 0} ? kWhite : color);
	isAlarm = false;
}

Routine Manager_Playfab::ShowToast(std::string text, Color color)
{
	Handle<CanvasGroup> group = m_AlarmPopupRT->Get<CanvasGroup>();
	Obj strip = m_AlarmPopupRT->Find("Image");
	Handle<Text> line = m_AlarmPopupRT->Find<Text>("Text");
	strip->Get<Image>()->SetColor(color);
	line->SetText(text);
	constexpr float kMargins = 96, kNarrowest = 320, kWidest = 1120;
	const Vec2 size(std::clamp(line->GetPreferredWidth() + kMargins, kNarrowest, kWidest), m_AlarmPopupRT->Layout()->GetHeight());
	m_AlarmPopupRT->Layout()->SetSize(size);
	m_AlarmPopupRT->SetActive(true);
	group->SetAlpha(1);
	Tween().SetTweenSize(strip, true, Vec2(0, -size.y), Vec2(0), 0, 0.1f); // fills the message, so 0 is its full height
	co_await Seconds(1.15);
	Tween().SetTweenAlpha(group, true, 1, 0, 0, kFade);
	co_await Seconds(kFade);
	m_AlarmPopupRT->SetActive(false);
}

// --- Errors. The only way on leads through the title.

void Manager_Playfab::ErrorPopup(const std::string &description)
{
	if(m_ViewLog)
		Log(CurFunctionName + "\n" + description);
	if(std::exchange(m_ErrorPopupSetup, true))
		return;
	World::Get().Clock.TimeScale = kPaused;
	if(m_TouchGuard)
		m_TouchGuard->SetActive(true);
	if(m_ErrorPopupRT)
		StartRoutine(_ErrorPopup(description));
}

Routine Manager_Playfab::_ErrorPopup(std::string description)
{
	const bool duplicate = m_ErrorCode == int(AnswerCode::DuplicateSignIn);
	m_ErrorPopupRT->Find<Text>("Title")->SetText(duplicate ? LocalizationText_Local("Start_Duplicate_Title") : "ERROR");
	m_ErrorPopupRT->Find<Text>("Description")
	        ->SetText(duplicate ? LocalizationText_Local("Start_Duplicate_Description") : description);
	Handle<CanvasGroup> group = m_ErrorPopupRT->Get<CanvasGroup>();
	group->SetInteractable(false);
	m_ErrorPopupRT->SetActive(true);
	Tween().SetTweenAlpha(group, true, 0, 1, 0, kFade);
	float delay = kFade;
	for(const char *name : {"Title", "Description", "Button"}) {
		constexpr Vec3 kRise{0, 20, 0};
		Obj part = m_ErrorPopupRT->Find(name);
		const Vec3 place = part->GetLocalPosition();
		Tween().SetTweenPos(part, true, place - kRise, place, delay, kFade);
		if(Handle<Text> text = part->Get<Text>())
			Tween().SetTweenAlpha(text, true, 0, 1, delay, kFade);
		else
			Tween().SetTweenAlpha(part->Get<CanvasGroup>(), true, 0, 1, delay, kFade);
		delay += kFade;
	}
	co_await RealSeconds(delay);
	group->SetInteractable(true);
}

void Manager_Playfab::ErrorPopupClick()
{
	if(NetworkStatusCheck())
		StartRoutine(_ErrorPopupClick());
}

Routine Manager_Playfab::_ErrorPopupClick()
{
	if(m_ErrorPopupRT) {
		Handle<CanvasGroup> group = m_ErrorPopupRT->Get<CanvasGroup>();
		group->SetInteractable(false);
		Tween().SetTweenAlpha(group, true, 1, 0, 0, kFade);
		co_await RealSeconds(kFade);
		m_ErrorPopupRT->SetActive(false);
	}
	SignOut();
}

// --- A newer version, or the harbour is closed

void Manager_Playfab::UM_Caution(AppVersionCheckType type, const std::string &description)
{
	m_UM_Type = type;
	if(m_ViewLog)
		Log("UM_Type : " + std::to_string(int(type)) + "\nDescription : " + description);
	if(m_UM_CautionGroup && !m_SigningOut)
		StartRoutine(_UM_Caution(description));
}

Routine Manager_Playfab::_UM_Caution(std::string description)
{
	for(auto &text : m_UM_CautionGroup->GetObject().GetAllBelow<Orvendale::UI_OpeningLocalizedKey>())
		text->SetText();
	co_await NextFrame();
	const bool update = m_UM_Type == AppVersionCheckType::Update || m_UM_Type == AppVersionCheckType::None;
	Show(m_UM_UpdateGroup, update);
	Show(m_UM_UnderMaintenanceGroup, !update);
	if(update)
		m_UM_UpdateVersion->SetText(LocalizationText_Local("Start_UpdateRequired_Version", description));
	else
		m_UM_UnderMaintenanceSchedule->SetText(description);
	Show(m_UM_CautionGroup, true);
	if(Manager_UI_Loading::Instance())
		Manager_UI_Loading::Instance()->PauseBattle();
}

void Manager_Playfab::UM_Check()
{
	for(const auto &group : {m_UM_CautionGroup, m_UM_UpdateGroup, m_UM_UnderMaintenanceGroup})
		Show(group, false);
	if(m_UM_Type != AppVersionCheckType::Update && m_UM_Type != AppVersionCheckType::None)
		return SignOut();
	OpenLink(kStorePage);
	if(Manager_UI::Instance())
		Manager_UI::Instance()->BackGroundUseEnd(); // no answer will do it
	// The player stays where they were. What was turned down is asked for again, which brings
	// the notice back; writes wait for the next batch.
	m_ErrorCode = 0;
	m_ErrorDescription.clear();
	for(const Ref<QueuedFunction> &call : FunctionStack)
		if(call->FailLoop)
			call->IsHeld = false;
}

// A run without a title has nowhere to go back to.
void Manager_Playfab::LeaveForTitle()
{
	World::Get().Clock.TimeScale = 1;
	if(Manager_UI_Loading::Instance())
		Manager_UI_Loading::Instance()->SetSignOut(0);
	else
		SetDestroy();
}
