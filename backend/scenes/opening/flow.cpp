/*
 * Runs the title screen as a chain of routines: Init awaits the logo, the network check, the
 * title, the permission and PlayLogin in turn. SignIn, called by PlayLogin or by the button,
 * starts _SignIn, which polls flags on Client() each frame and clears the progress and reset flags
 * as it reads them. When the load is complete, AskOrJoin puts a question or calls Join, which
 * leads to the first tutorial or to the lobby. Waits count real seconds or frames, so the order of
 * the awaits is the order of the screens.
 */
#include "backend/game_client.h"
#include "backend/notice.h"
#include "backend/scenes/manager_ui_loading.h"
#include "backend/scenes/opening/manager_ui_opening.h"
#include "backend/scenes/opening/opening_director.h"
#include "battle/control/battle_partners.h"
#include "core/kit/manager_audio.h"
#include "core/kit/manager_pad.h"
#include "core/kit/tween_ui.h"
#include "core/texts/text_components.h"
#include "core/texts/texts.h"
#include "core/version.h"
#include "engine/data/format.h"
#include "engine/platform/platform.h"
#include "modes/sortie/manager_battle.h"
#include "rules/markers.h"
#include "rules/player_name.h"
#include "services/network.h"
#include "services/storage_permission.h"

COMPONENT(Manager_UI_Opening, m_Group, m_ViewLog, m_Log, m_Fade, m_BI, m_Main, m_LoginGroup, m_AccountGroup, m_LoginProgressGroup,
          m_Logo, m_MainBG, m_Title, m_MainImage, m_MainImageKor, m_Network_NotReachable, m_Network_ReachableViaCarrierData,
          m_Network_ReachableViaLocalArea, m_MainVersionLog, m_LoginProgressInfo, m_LoginProgressBar, m_CustomAccountInput,
          m_NetworkCautionGroup, m_NetworkCautionRetry, m_PermissionPopupGroup, m_PermissionPopupAgree, m_PermissionPopupEnd,
          m_PermissionPopupSetting, m_Movie, m_MovieSkip, m_TermsGroup, m_DeleteAccountGroup, m_NameSetting, m_TermsRows,
          m_TermsComplete, m_NameSettingButton, m_TermAlarmBG, m_TermsAlarm, m_NameInput, m_NameCapacyty,
          m_Conversion_ChangeGroup, m_Conversion_ChangeListGroup, m_Conversion_Notice, m_Conversion_Count,
          m_Conversion_AcceptButton, m_Conversion_InacceptButton, m_FirstTutorialGroup, m_FirstTutorialTextGroup,
          m_FirstTutorialText)
HANDLERS(Manager_UI_Opening, SelectPermissionPopup, SignIn, NetworkCautionCheck, OpeningQuit, LoginSelect, MovieSkip, SelectTerms,
         SelectTermsInfo, SelectDeleteAccount, SetName, VersionChange_Info_Conversion_Change,
         VersionChange_Check_Conkversion_Change, VersionChange_Info_Conversion_Compensation,
         VersionChange_Check_Conversion_Compensation, VersionChange_Accept_Conversion)

namespace {

constexpr float kFade = 0.15f;
constexpr int kProgressSteps = 16;

} // namespace

// Switches at once. A caller that wants a fade starts an alpha tween on the same panel right
// afterwards.
void ShowPanel(CanvasGroup &panel, bool shown)
{
	panel.SetAlpha(shown ? 1.f : 0.f);
	panel.SetInteractable(shown);
	panel.SetReceivesTouches(shown);
}

void Manager_UI_Opening::OnCreated()
{
	m_TweenUI = GetObject().GetOrAdd<TweenUI>();
	World::Get().Clock.TimeScale = 1;
	m_MainVersionLog->SetText(std::string("Ver ") + kGameVersion);
	ChoosePicture();
	StartRoutine(Init());
}

void Manager_UI_Opening::ChoosePicture()
{
	// An empty list leaves the picture that m_MainBG already has.
	const std::vector<std::string> &pictures = DefaultLanguage() == "Kor" ? m_MainImageKor : m_MainImage;
	if(!pictures.empty())
		m_MainBG->SetSprite(FindSprite(pictures[size_t(EffectRandom().Range(0, int(pictures.size())))]));
}

void Manager_UI_Opening::ShowConnection()
{
	const Reachability now = GetReachability();
	m_Network_NotReachable->SetActive(now == Reachability::None);
	m_Network_ReachableViaCarrierData->SetActive(now == Reachability::MobileData);
	m_Network_ReachableViaLocalArea->SetActive(now == Reachability::LocalNetwork);
}

void Manager_UI_Opening::OnStep()
{
	ShowConnection();
	m_Log->GetObject().SetActive(m_ViewLog);
	// This runs from the first frame on, while Init may still be waiting for Manager_Playfab, so
	// the instance is tested before Client() is used.
	if(m_ViewLog && Manager_Playfab::Instance())
		m_Log->SetText(Client().m_LogText);
}

Routine Manager_UI_Opening::Init()
{
	co_await RealSeconds(2);
	co_await PlayBI();
	for(auto &text : GetObject().GetAllBelow<Orvendale::UI_OpeningLocalizedKey>(true))
		text->SetText();
	co_await NextFrame();
	// Everything below works through Client(), so the routine holds here until the manager exists.
	co_await Until([] { return bool(Manager_Playfab::Instance()); });
	if(!Client().NetworkStatusCheck())
		co_await NetworkCaution();
	// Started before the title appears, so that loading runs on behind it; PlayLogin later waits
	// for isAllBundleLoaded.
	if(IsPhone() && Manager_Pad::Instance())
		Manager_Pad::Instance()->AssetBundleStart();
	co_await PlayMain();
	if(GetPlatform() == Platform::Android && GetStoragePermission() != StoragePermission::Granted)
		co_await PlayPermission();
	co_await PlayLogin();
}

// The makers' sign, and then the cover lifts from the title.
Routine Manager_UI_Opening::PlayBI()
{
	TweenUI &tween = *m_TweenUI;
	const Vec2 size = m_Logo->Layout().GetSizeDelta();
	// All tweens are queued at once and ordered by their delays. The logo is in at 0.3 s, has
	// grown at 1.35 s, and fades from 1.85 to 2.15 s; then the sign and the cover fade until 2.75
	// s. The wait of 3.25 s below leaves half a second to spare, and must grow if a tween is made
	// longer.
	tween.SetTweenAlpha(m_BI, true, 0, 1, 0, kFade);
	tween.SetTweenAlpha(m_Logo, true, 0, 1, 0.15f, kFade);
	tween.SetTweenSize(&m_Logo->GetObject(), true, size, size * 1.05f, 0.15f, 1.2f);
	tween.SetTweenAlpha(m_Logo, false, 1, 0, 1.85f, 0.3f);
	tween.SetTweenAlpha(m_BI, false, 1, 0, 2.15f, 0.6f);
	m_Fade->SetAlpha(1);
	tween.SetTweenAlpha(m_Fade, false, 1, 0, 2.15f, 0.6f);
	co_await RealSeconds(3.25);
	m_BI->SetReceivesTouches(false);
	m_Fade->SetReceivesTouches(false);
}

// The picture draws back slowly while the player signs in.
Routine Manager_UI_Opening::PlayMain()
{
	m_TweenUI->SetTweenAlpha(m_Main, true, 0, 1, 0, kFade);
	m_TweenUI->SetTweenSize(&m_MainBG->GetObject(), true, Vec3(1.2f), Vec3(1), kFade, 10);
	// Waits for the fade only; the ten seconds of shrinking go on under the steps that follow.
	co_await RealSeconds(kFade);
}

Routine Manager_UI_Opening::NetworkCaution()
{
	// Cleared first, so that a tap from an earlier showing can't end this one.
	m_NetworkCautionCheck = false;
	ShowPanel(*m_NetworkCautionGroup, true);
	while(!m_NetworkCautionCheck) {
		// The button shows only while there is a connection, so the player can't retry without
		// one.
		m_NetworkCautionRetry->SetActive(Client().NetworkStatusCheck());
		co_await NextFrame();
	}
	ShowPanel(*m_NetworkCautionGroup, false);
}

Routine Manager_UI_Opening::PlayLogin()
{
	ShowPanel(*m_LoginGroup, true);
	m_TweenUI->SetTweenAlpha(m_Title, true, 0, 1, 0, 2);
	co_await RealSeconds(2);
	// On a phone the account buttons stay away until every bundle is loaded; isUISetting is raised
	// again each frame until then.
	for(; IsPhone() && Manager_Pad::Instance() && !Manager_Pad::Instance()->isAllBundleLoaded; co_await NextFrame())
		Manager_Pad::Instance()->isUISetting = true;
	m_CustomAccountInput->GetObject().SetActive(Client().m_CustomLoginOnly);
	m_CustomAccountInput->SetText(Manager_Playfab::PlayedLast());
	m_AccountGroup->SetReceivesTouches(true);
	m_AccountGroup->SetInteractable(true);
	m_TweenUI->SetTweenAlpha(m_AccountGroup, true, 0, 1, 0, kFade);
	GetObject().Find("Sequence/Login/Account/SignIn")->SetActive(true);
	// Without automatic sign-in, or when an account has to be typed in, the routine ends here and
	// the button calls SignIn.
	if(!Client().m_AutoLogin || Client().m_CustomLoginOnly)
		co_return;
	// SignIn returns without a word when there is no network, so the automatic attempt would be
	// lost if it were made too early.
	co_await Until([] { return Client().NetworkStatusCheck(); });
	SignIn();
}

void Manager_UI_Opening::SignIn()
{
	if(!Client().NetworkStatusCheck())
		return;
	if(Client().m_CustomLoginOnly) {
		const std::string &account = m_CustomAccountInput->GetText();
		Manager_Playfab::PlayAs(account); // who is offered next time
		// An empty field leaves m_SignID as it was.
		if(!account.empty())
			Client().m_SignID = account;
	}
	GetObject().Find("Sequence/Login/Account/SignIn")->SetActive(false);
	// When this check already holds, the load and the questions are passed over.
	if(Client().PlayFabStatusCheck())
		Join();
	else
		StartRoutine(_SignIn());
}

Routine Manager_UI_Opening::_SignIn()
{
	Client().SignIn();
	// A reset ends this wait too. It isn't cleared here, so the loop below finds it and brings the
	// account buttons back.
	co_await Until([] { return Client().m_LocalLogin.find("Confirm") != std::string::npos || Client().m_LoginProgressReset; });
	m_AccountGroup->SetReceivesTouches(false);
	m_TweenUI->SetTweenAlpha(m_AccountGroup, true, 1, 0, 0, kFade);
	m_TweenUI->SetTweenAlpha(m_LoginProgressGroup, true, 0, 1, 0, kFade);
	while(!Client().m_LoginSequenceComplete) {
		// The condition is polled each frame; m_ViewMovie keeps a running film from being started
		// again.
		if(Client().IsViewOpening() && !m_ViewMovie)
			MoviePlay();
		// An error or a notice has taken over; after an update notice the load goes on by itself.
		co_await While([] { return Client().m_ErrorCode != 0; });
		co_await NextFrame();
		if(Client().m_ConversionStay && Client().m_ConversionStart)
			co_await VersionChangeSetting();
		// The attempt is over. A waiting refresh is dropped and the count returns to 0, so that
		// the next attempt begins at the first step; then the buttons come back and this routine
		// ends. Another SignIn starts a new one.
		if(std::exchange(Client().m_LoginProgressReset, false)) {
			Client().m_LoginProgressRefresh = false;
			m_LoginProgressCount = 0;
			MovieEnd();
			GetObject().Find("Sequence/Login/Account/SignIn")->SetActive(true);
			m_AccountGroup->SetReceivesTouches(true);
			m_TweenUI->SetTweenAlpha(m_AccountGroup, true, 0, 1, 0, kFade);
			m_TweenUI->SetTweenAlpha(m_LoginProgressGroup, true, 1, 0, 0, kFade);
			co_return;
		}
		// A flag, not a counter: several refreshes within one frame move the bar by one step.
		if(std::exchange(Client().m_LoginProgressRefresh, false))
			ShowProgress();
	}
	// The load may complete in fewer steps than the bar has, so it is filled outright.
	m_LoginProgressBar->SetFill(1);
	m_TweenUI->SetTweenAlpha(m_LoginProgressGroup, true, 1, 0, 0, kFade);
	// Passes at once when no film was played or it was skipped, since the end time is then 0.
	// Otherwise the loaded game waits for the film to finish.
	co_await Until([this] { return m_Movie->IsPlayComplete(); });
	MovieEnd();
	AskOrJoin();
}

void Manager_UI_Opening::ShowProgress()
{
	// Refreshes beyond the last step are ignored, which keeps the fill at 1 or below and the text
	// key within 01 to 16. The fourth step, for example, shows LOGIN_LOG_TEXT_04 and fills 4 / 16
	// = 0.25.
	if(m_LoginProgressCount == kProgressSteps)
		return;
	m_LoginProgressCount++;
	m_LoginProgressInfo->SetText(LocalizationText_Local("LOGIN_LOG_TEXT_" + Format(m_LoginProgressCount, "00")));
	m_LoginProgressBar->SetFill(float(m_LoginProgressCount) / kProgressSteps);
}

// One question at most; each leads on by itself.
void Manager_UI_Opening::AskOrJoin()
{
	// The third consent isn't looked at: with the first two given and the third refused, the
	// player goes on to the checks below.
	if(!Client().m_Terms.Value01 || !Client().m_Terms.Value02) {
		SetTerms();
		ShowPanel(*m_TermsGroup, true);
		m_TweenUI->SetTweenAlpha(m_TermsGroup, true, 0, 1, 0, kFade);
	} else if(Client().m_AccountInfo.DeletePropose) {
		ShowPanel(*m_DeleteAccountGroup, true);
		m_TweenUI->SetTweenAlpha(m_DeleteAccountGroup, true, 0, 1, 0, kFade);
	} else if(NameLetters(Client().m_PlayerName) < kShortestName)
		StartRoutine(PlayNameSetting());
	else
		Join();
}

void Manager_UI_Opening::Join()
{
	Manager_Audio::Instance()->SetBGMType(Manager_Audio::BGM_Type::Loading);
	// Without this marker the scene isn't changed: the first sortie is played on the title's own
	// battle and dialogue objects, which is why they are destroyed only on the way to the lobby.
	if(!HasMarker("Tutorial_000")) {
		Client().Firebase_CustomEvent("FirstTutorial_Begin");
		StartRoutine(FirstTutorial());
		return;
	}
	// The title's were for the first sortie; the lobby brings its own.
	if(Manager_Battle::Instance())
		Manager_Battle::Instance()->ForcedDestroy();
	if(DialogDirector *director = DialogDirector::Present())
		director->ForcedDestroy();
	Manager_UI_Loading::Instance()->SetFirstLoadingControl(0);
}

// A few words on black, behind which the chart of the first sortie is laid out.
Routine Manager_UI_Opening::FirstTutorial()
{
	constexpr float kSlowFade = 1, kPause = 0.3f, kReading = 3;
	m_FirstTutorialGroup->SetReceivesTouches(true);
	m_TweenUI->SetTweenAlpha(m_FirstTutorialGroup, true, 0, 1, 0, kSlowFade);
	co_await RealSeconds(kSlowFade);
	// Hidden only once the black has fully faded in, so the title isn't seen to vanish.
	ShowPanel(*m_Group, false);
	co_await RealSeconds(kPause);
	m_FirstTutorialText->SetText(LocalizationText("Dialogue_Tutorial_Category_00_00_00_00"));
	Orvendale::FontChange(m_FirstTutorialText->GetHost());
	m_TweenUI->SetTweenAlpha(m_FirstTutorialTextGroup, true, 0, 1, 0, kSlowFade);
	co_await RealSeconds(kSlowFade + kReading);
	Manager_Audio::Instance()->SetBGMType(Manager_Audio::BGM_Type::Route);
	// Called while the black still covers the screen, 1 + 0.3 + 1 + 3 = 5.3 s after the start. The
	// dialogue waits for the last fade and for touches to be released.
	Manager_Battle::Instance()->BattleTutorial();
	m_TweenUI->SetTweenAlpha(m_FirstTutorialGroup, true, 1, 0, 0, kSlowFade);
	co_await RealSeconds(kSlowFade);
	m_FirstTutorialGroup->SetReceivesTouches(false);
	DialogDirector::Present()->DialogStart("01000001", false);
}

void Manager_UI_Opening::OpeningQuit() { Manager_UI_Loading::Instance()->QuitControl(); }

// The choice that a phone's first sign-in offers.
void Manager_UI_Opening::LoginSelect(Obj target)
{
	const std::string &name = target->GetName();
	// A button named GoogleSignin sets "Google". Any other name leaves m_LocalLogin unchanged, yet
	// the panel closes all the same.
	for(const char *method : {"Local", "Google", "Apple"})
		if(name == std::string(method) + "Signin")
			Client().m_LocalLogin = method;
	ShowPanel(*GetObject().Find<CanvasGroup>("Sequence/Login/SelectLogin"), false);
}
