// How things stand: is there a connection, is somebody signed in, is an answer awaited.

#include "backend/manager_playfab.h"
#include "core/kit/tween_ui.h"
#include "engine/input/input.h"
#include "engine/platform/platform.h"
#include "lobby/frame/manager_ui.h"
#include "services/network.h"
#include "services/platform_accounts.h"

namespace {

constexpr double kPatience = 3; // seconds that an answer may take before anything is shown

double Now() { return World::Get().Clock.RealTime(); }

// In steps, ten a second, like the hand of a clock.
void Spin(const Obj &spinner, int direction)
{
	constexpr int kStep = 30;
	spinner->SetLocalEuler({0, 0, float(direction * kStep * (int64_t(Now() * 10) % (360 / kStep)))});
}

} // namespace

bool Manager_Playfab::NetworkStatusCheck() const { return IsOnline(); }

Routine Manager_Playfab::NetworkStatusDelay() const
{
	co_await RealSeconds(0.5);
	co_await Until([this] { return NetworkStatusCheck(); });
}

bool Manager_Playfab::GpgsStatusCheck() const { return GetPlatform() == Platform::Android && GooglePlayGames::IsAuthenticated(); }
bool Manager_Playfab::PlayFabStatusCheck() const { return BackEnd().IsSignedIn(); }
bool Manager_Playfab::IsViewOpening() { return std::exchange(isViewOpening, false); }
bool Manager_Playfab::ServerLock(std::string_view titleId) const { return BackEnd().GetTitleId() == titleId; }

// --- Awaited answers

void Manager_Playfab::CallChange(bool Up)
{
	isCallBackWait += Up ? 1 : -1;
	if(Up && isCallBackWait == 1 && !isCall)
		StartRoutine(CallBackWait());
}

Routine Manager_Playfab::CallBackWait()
{
	isCall = true;
	const double patience = Now() + kPatience;
	co_await While([&] { return isCallBackWait > 0 && Now() < patience; });
	if(isCallBackWait > 0 && m_ConnectingRT)
		co_await ServerConnecting();
	co_await While([this] { return isCallBackWait > 0; });
	isCall = false;
}

// After as long again the player sees that the game waits: "Connecting" with one to three dots.
Routine Manager_Playfab::ServerConnecting()
{
	constexpr double kDotSeconds = 0.3;
	constexpr size_t kDots = 3;
	const std::string word = "Connecting";
	double next = Now() + kPatience;
	for(size_t dots = 1; isCallBackWait > 0; co_await NextFrame()) {
		if(Now() < next)
			continue;
		if(!m_ConnectingRT->IsActiveSelf()) {
			m_ConnectingRT->SetActive(true);
			Tween().SetTweenAlpha(m_ConnectingRT->Get<CanvasGroup>(), true, 0, 1, 0, 0.15f);
		}
		m_ConnectingRT->GetBelow<Text>()->SetText(word + std::string(dots, '.'));
		dots = (dots + 1) % (kDots + 1);
		next += kDotSeconds;
	}
	m_ConnectingRT->SetActive(false);
}

// --- Signs that every frame keeps up to date

void Manager_Playfab::ShowNetworkStatus()
{
	if(m_NetworkStatusLog) {
		m_NetworkStatusLog->GetObject().SetActive(m_ViewLog);
		if(m_ViewLog)
			m_NetworkStatusLog->SetText(CurFunctionName + "(" + EnumName(CurFunctionStatus) + ")\n  RunStack (" +
			                            std::to_string(CurFunctionRunStack) + ") / ErrorStack (" +
			                            std::to_string(CurFunctionErrorStack) +
			                            ")\n ServerRunStack : " + std::to_string(ServerRun));
	}
	if(!m_NetworkStatusErrorRT)
		return;
	m_NetworkStatusErrorRT->SetActive(!NetworkStatusCheck());
	Spin(m_NetworkStatusErrorRT->Find("Progressing"), 1);
}

void Manager_Playfab::ShowProgress()
{
	if(!m_ProgressingRT)
		return;
	// The search for an opponent has a waiting screen of its own.
	m_ProgressingRT->SetActive(CurFunctionName != "GetPvpMatch" && ServerRunCheck());
	if(!m_ProgressingRT->IsActiveSelf())
		return;
	const bool lobby = bool(Manager_UI::Instance());
	for(const auto &[name, shown] : {std::pair("Center", lobby), std::pair("Minimal", !lobby)}) {
		Obj spinner = m_ProgressingRT->Find(name);
		spinner->SetActive(shown);
		Spin(spinner, -1);
	}
}

// A ring grows where the player taps and fades on the way.
void Manager_Playfab::ShowClick()
{
	constexpr float kSeconds = 0.2f;
	if(!ClickCircle)
		return;
	Object &circle = ClickCircle->GetObject();
	const bool tapped =
	        IsPhone() ? !input::Touches().empty() && input::Touches()[0].phase == TouchPhase::Ended : input::MouseDown();
	if(tapped) {
		Vec2 place = IsPhone() ? input::Touches()[0].position : input::MousePosition();
		circle.SetPosition(Vec3(place, 0));
		m_ClickProgress = 0;
	}
	if(m_ClickProgress >= 1)
		return;
	m_ClickProgress = std::min(1.f, m_ClickProgress + World::Get().Clock.RealDelta() / kSeconds);
	circle.SetLocalScale(Vec3(m_ClickProgress));
	ClickCircle->SetColor(ClickCircle->GetColor().WithAlpha(1 - m_ClickProgress));
}

void Manager_Playfab::IsInputError()
{
	constexpr int kInputError = 5000;
	if(!Manager_UI::Instance())
		m_ErrorCode = kInputError;
	ErrorPopup("[Error 02] Invalid access. \nErrorCode: " + std::to_string(m_ErrorCode));
}
