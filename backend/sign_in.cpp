// Signing in and out. Every way in ends in the same answer, from which the load goes on
// (post_login.cpp): the custom id, or on a phone another maker's account or the device.

#include "backend/manager_playfab.h"
#include "backend/scenes/opening/manager_ui_opening.h"
#include "backend/storage_faults.h"
#include "core/texts/texts.h"
#include "engine/data/preferences.h"
#include "engine/platform/platform.h"
#include "services/platform_accounts.h"

namespace {

// Read by _GpgsSignIn to decide whether the player must choose again. It is written when a guest
// login starts, when Google says yes and when an account is linked, and blanked by the sign-out.
constexpr const char *kLastMethod = "locallog"; // "", "Google" or "Local"
// The places matter: 0 is the user id, 1 the email, 2 the identity token. TakeApple writes and
// AppleQuickLogin reads them by number.
constexpr const char *kAppleKeys[] = {"AppleUserId", "AppleEmail", "IdentityToken"};

// The choice of the title screen.
constexpr const char *kSelectLogin = "Manager_UI_Opening/Sequence/Login/SelectLogin";

} // namespace

// Adds to the log where SetLog replaces it. The refresh flag goes up even when the text is
// switched off.
void Manager_Playfab::LogStep(const std::string &line)
{
	if(m_LogOutput)
		m_LogText += "\n" + line;
	m_LoginProgressRefresh = true;
}

void Manager_Playfab::SignIn() { StartRoutine(_SignIn()); }

// One entry for both directions: if either service already counts as signed in, the call signs out
// instead. Otherwise the platform picks the way in, and m_CustomLoginOnly overrules the platform.
Routine Manager_Playfab::_SignIn()
{
	co_await NextFrame();
	co_await Until([this] { return NetworkStatusCheck(); });
	if(GpgsStatusCheck() || PlayFabStatusCheck())
		SignOut();
	else if(!m_CustomLoginOnly && GetPlatform() == Platform::Android) {
		// Awaited, so that Play Games is activated before GpgsSignIn asks it whether the player is
		// authenticated.
		co_await _GpgsInit();
		GpgsSignIn();
	} else if(!m_CustomLoginOnly && GetPlatform() == Platform::Apple)
		AppleSignin();
	else
		PlayfabSignIn();
}

void Manager_Playfab::PlayfabSignIn()
{
	if(m_CustomLoginOnly)
		Login(SignInMethod::CustomId, m_SignID);
	else
		Login(SignInMethod::Google, GooglePlayGames::ServerAuthCode());
}

void Manager_Playfab::LocalLogin() { Login(SignInMethod::AndroidDevice, DeviceId()); }
void Manager_Playfab::GoogleAccountLogin() { Login(SignInMethod::Google, GooglePlayGames::ServerAuthCode()); }
void Manager_Playfab::ApplePlayfabSignIn() { Login(SignInMethod::Apple, Appleidentytoken); }

void Manager_Playfab::Login(SignInMethod method, const std::string &credential) { StartRoutine(_Login(method, credential)); }

// The credential is taken by value because the routine pauses before it is used, when a reference
// to the caller's string might be dead. The answers keep copies of their own for the next try.
Routine Manager_Playfab::_Login(SignInMethod method, std::string credential)
{
	CallChange(true);
	co_await NetworkStatusDelay();
	// The answer can come after the manager is gone, so each callback tests the handle first.
	Handle<Manager_Playfab> self = this;
	BackEnd().Login(method, credential,
	                {[self](const LoginResult &result) {
		                 if(self)
			                 self->PlayfabSignInSuccess(result);
	                 },
	                 // Again, and by the same way: a guest stays a guest.
	                 [self, method, credential](const ServiceError &error) {
		                 if(!self)
			                 return;
		                 self->LogStep("Login Failure => " + error.Report());
		                 self->CallChange(false);
		                 // A storage fault has shown its popup and ends the tries. Any other error
		                 // starts _Login from the top, which waits in NetworkStatusDelay again
		                 // before it asks.
		                 if(!TellOfStorageFault(error))
			                 self->Login(method, credential);
	                 }});
}

// --- Sign-out

void Manager_Playfab::SignOut()
{
	// The flag goes up in the same step as the test, so a second call while _SignOut is paused
	// starts no second run.
	if(!std::exchange(m_SigningOut, true))
		StartRoutine(_SignOut());
}

// The order counts: writes are flushed while the send loop and the credentials still exist, then
// the leftovers are kept, the loops stopped, the credentials forgotten, and only then does the
// game leave for the title.
Routine Manager_Playfab::_SignOut()
{
	co_await NetworkStatusDelay();
	if(m_SendLoop)
		co_await FlushWrites();
	// FlushWrites gives up after a few seconds, so some writes may still be unanswered here.
	KeepUnsentWrites();
	StopRoutine(m_SendLoop);
	StopRoutine(m_RechargeLoop);
	if(!m_CustomLoginOnly && GetPlatform() == Platform::Android) {
		// With a blank method the next _GpgsSignIn shows the choice instead of repeating the last
		// way.
		Preferences::Set(kLastMethod, "");
		GpgsSignOut();
	} else if(!m_CustomLoginOnly && GetPlatform() == Platform::Apple) {
		Preferences::Set(kLastMethod, "");
		ForgetApple();
	}
	BackEnd().ForgetCredentials();
	LeaveForTitle();
}

// --- Google Play Games

void Manager_Playfab::GpgsInit() { StartRoutine(_GpgsInit()); }

// Activates Play Games once and then gives it a second. Later calls skip both and only write the
// log line.
Routine Manager_Playfab::_GpgsInit()
{
	if(!m_GpgsInit) {
		co_await NetworkStatusDelay();
		m_GpgsInit = true;
		GooglePlayGames::Activate();
		co_await RealSeconds(1);
	}
	SetLog("Gpgs Init End");
}

void Manager_Playfab::SetLog(const std::string &text)
{
	if(m_LogOutput)
		m_LogText = text;
	m_LoginProgressRefresh = true;
}

void Manager_Playfab::GpgsSignIn() { StartRoutine(_GpgsSignIn()); }

// Waits on m_LocalLogin, which is filled either from the stored method or by the player's choice.
// A stored "Google" goes straight on without the panel, while "" and "Local" bring the panel up.
Routine Manager_Playfab::_GpgsSignIn()
{
	if(GooglePlayGames::IsAuthenticated()) {
		SetLog("Gpgs signed in already");
		co_return;
	}
	CallChange(true);
	co_await NetworkStatusDelay();
	// A guest is asked again at every start.
	std::string last = Preferences::GetText(kLastMethod);
	if(last.empty() || last == "Local")
		ShowSignInChoice();
	else
		m_LocalLogin = last;
	co_await While([this] { return m_LocalLogin.empty(); });

	if(m_LocalLogin == "Local") {
		Preferences::Set(kLastMethod, "Local");
		LocalLogin();
	}
	if(m_LocalLogin == "Google")
		GooglePlayGames::Authenticate([self = Handle<Manager_Playfab>(this)](bool success) {
			if(self)
				self->GpgsAnswer(success);
		});
	else
		CallChange(false);
}

// "Google" is stored only after a yes, so a failed attempt leaves the remembered method as it was.
void Manager_Playfab::GpgsAnswer(bool success)
{
	CallChange(false);
	if(!success) {
		SetLog("Gpgs Login False");
		m_LocalLogin.clear(); // the player chooses anew
		m_LoginProgressReset = true;
		return Firebase_CustomEvent("Google_SignIn_Fail");
	}
	SetLog("Gpgs Login True");
	PlayfabSignIn();
	Preferences::Set(kLastMethod, "Google");
	Firebase_CustomEvent("Google_SignIn_Success");
}

void Manager_Playfab::GpgsSignOut()
{
	SetLog("Gpgs SignOut");
	if(GooglePlayGames::IsAuthenticated())
		GooglePlayGames::SignOut();
}

// Joins a Google account to the player who is signed in.
void Manager_Playfab::GoogleAccountLick()
{
	// Two answers follow one another, first the authentication and then the link, and the handle
	// is tested in both. A refused authentication ends the attempt without a message.
	Handle<Manager_Playfab> self = this;
	GooglePlayGames::Authenticate([self](bool success) {
		if(!self || !success)
			return;
		BackEnd().LinkGoogleAccount(GooglePlayGames::ServerAuthCode(), {[self](const Done &) {
			                                                                if(self)
				                                                                self->LinkSuccess();
		                                                                },
		                                                                [self](const ServiceError &error) {
			                                                                if(self)
				                                                                self->StartRoutine(self->LinkFailed(error));
		                                                                }});
	});
}

// From now on the stored method is "Google", so a former guest is no longer asked at the next
// start.
void Manager_Playfab::LinkSuccess()
{
	isGoogleLinked = true;
	Preferences::Set(kLastMethod, "Google");
}

// That account is another player's: the player may pick a different one.
Routine Manager_Playfab::LinkFailed(ServiceError error)
{
	constexpr int kBelongsToAnother = 400;
	// Any other status ends here, and the player stays signed in without the link.
	if(error.HttpStatus != kBelongsToAnother)
		co_return;
	// The refused account is signed out before GoogleAccountLick authenticates again. The pause
	// leaves the notice on screen for a moment first.
	GpgsSignOut();
	AlarmPopup("UI_Menu_Setting_AccountConflict_Short_Notice");
	co_await RealSeconds(1.5);
	GoogleAccountLick();
}

// --- Sign in with Apple

void Manager_Playfab::AppleSignin() { StartRoutine(_AppleSignin()); }

// Runs again until TakeApple has set isAppleSignComplete. Without a stored user id it takes the
// full login, otherwise the quick one.
Routine Manager_Playfab::_AppleSignin()
{
	if(SecureStore::Get(kAppleKeys[0]).empty()) {
		auto done = std::make_shared<bool>(false); // outlives this routine in the answers
		auto accept = [self = Handle<Manager_Playfab>(this), done](const AppleAccount::Credential &credential) {
			*done = true;
			if(self)
				self->TakeApple(credential);
		};
		// If the first form of the login fails, the second is tried. Each path that ends must set
		// done, or the wait below would never finish.
		AppleAccount::Login(true, accept, [accept, done] { AppleAccount::Login(false, accept, [done] { *done = true; }); });
		co_await Until([&done] { return *done; });
	} else
		co_await AppleQuickLogin();
	// When AppleQuickLogin found the credential no longer authorized, the stored id is blank by
	// now, so the next round takes the full login.
	if(!isAppleSignComplete)
		AppleSignin();
}

// Asks for the state of the stored user id and, if it is still authorized, signs in with the
// stored email and token. If the question itself fails, the stored values stay and the next round
// asks again.
Routine Manager_Playfab::AppleQuickLogin()
{
	using AppleAccount::CredentialState;
	const std::string userId = SecureStore::Get(kAppleKeys[0]);
	if(userId.empty())
		co_return;
	auto done = std::make_shared<bool>(false);
	auto take = [self = Handle<Manager_Playfab>(this), done, userId](CredentialState state) {
		*done = true;
		if(state != CredentialState::Authorized)
			ForgetApple();
		else if(self)
			self->TakeApple({userId, SecureStore::Get(kAppleKeys[1]), SecureStore::Get(kAppleKeys[2])});
	};
	AppleAccount::GetCredentialState(userId, take, [done] { *done = true; });
	co_await Until([&done] { return *done; });
}

// Both Apple ways end here. The token must be in Appleidentytoken before ApplePlayfabSignIn, which
// reads it from there.
void Manager_Playfab::TakeApple(const AppleAccount::Credential &credential)
{
	m_LocalLogin = "Apple";
	Appleidentytoken = credential.IdentityToken;
	AppleEmail = credential.Email;
	SecureStore::Set(kAppleKeys[0], credential.UserId);
	SecureStore::Set(kAppleKeys[1], credential.Email);
	SecureStore::Set(kAppleKeys[2], credential.IdentityToken);
	isAppleSignComplete = true;
	ApplePlayfabSignIn();
}

// Uses no manager, so the answer in AppleQuickLogin may call it after the manager is gone. The
// keys are blanked, and readers take an empty user id as none.
void Manager_Playfab::ForgetApple()
{
	for(const char *key : kAppleKeys)
		SecureStore::Set(key, "");
}

// --- What the player is asked and told

void Manager_Playfab::ShowSignInChoice()
{
	Obj choice = World::Get().Find(kSelectLogin);
	ShowPanel(*choice->Get<CanvasGroup>(), true);
	choice->Find("Group_BG/GoogleSignin")->SetActive(true);
	choice->Find("Group_BG/AppleSignin")->SetActive(false);
}

// Names the account after a sign-in on a phone. On Android, "Google" brings the mail notice,
// "Local" the guest notice with the player's id, and an empty m_LocalLogin neither. On other
// phones everything but "Apple" counts as a guest.
void Manager_Playfab::TellSignIn(const LoginResult &result)
{
	if(m_CustomLoginOnly || !IsPhone())
		return;
	auto has = [this](const char *word) { return m_LocalLogin.find(word) != std::string::npos; };
	if(GetPlatform() == Platform::Android && has("Google")) {
		m_SignMail = GooglePlayGames::Email();
		StartRoutine(_AlarmPopup(LocalizationText_Local("Start_PopUp_SignIn_Google_Notice"), {0, 0, 0, 0}));
	} else if(GetPlatform() == Platform::Android ? has("Local") : !has("Apple")) {
		Firebase_CustomEvent("Local_SignIn_Success");
		m_SignMail = "Local";
		StartRoutine(_AlarmPopup(LocalizationText_Local("Start_PopUp_SignIn_Guest_Notice", result.PlayerId), {0, 0, 0, 0}));
	}
}
