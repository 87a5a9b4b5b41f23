/*
 * Plays the part of the phone makers' sign-in services and of their protected storage. One flag,
 * set by the switch "accounts", decides whether sign-ins succeed. Requests answer through Later,
 * so a caller hears the result in a later frame and never inside its own call. Secrets are kept in
 * a map in memory.
 */
#include "services/platform_accounts.h"

#include <map>

#include "engine/core/world.h"
#include "engine/platform/platform.h"
#include "services/later.h"
#include "services/switches.h"

namespace {

bool s_Available = false;
bool s_Authenticated = false; // with Google Play Games

const ServiceSwitch accounts("accounts", [](std::string_view setting) {
	s_Available = setting == "available";
	// Turning the switch also ends a sign-in that was made before, so the game has to authenticate
	// again under the new setting.
	s_Authenticated = false;
	return s_Available || setting == "on";
});
// A game that is started anew has to ask again.
const engine::System endOfRun(
        engine::Phase::Input, 0, [] {}, nullptr, [] { s_Authenticated = false; });

} // namespace

namespace GooglePlayGames {

void Activate() {}

void Authenticate(std::function<void(bool)> answer)
{
	Later(0, [answer = std::move(answer)] {
		// Availability is read when the answer runs, not when it was asked for, so a switch turned
		// in between still counts. The flag is set before the callback, which can therefore rely
		// on IsAuthenticated.
		s_Authenticated = s_Available;
		answer(s_Authenticated);
	});
}

bool IsAuthenticated() { return s_Authenticated; }
std::string ServerAuthCode() { return "google-" + engine::DeviceId(); }
std::string Email() { return "player@example.com"; }
void SignOut() { s_Authenticated = false; }

} // namespace GooglePlayGames

namespace AppleAccount {

void Login(bool, std::function<void(const Credential &)> success, std::function<void()> failure)
{
	Later(0, [success = std::move(success), failure = std::move(failure)] {
		if(s_Available)
			success({"apple-" + engine::DeviceId(), "player@example.com", "token-" + engine::DeviceId()});
		else
			failure();
	});
}

void GetCredentialState(const std::string &, std::function<void(CredentialState)> success, std::function<void()> failure)
{
	Later(0, [success = std::move(success), failure = std::move(failure)] {
		if(s_Available)
			success(CredentialState::Authorized);
		else
			failure();
	});
}

} // namespace AppleAccount

namespace {

std::map<std::string, std::string> s_Secrets;

} // namespace

std::string SecureStore::Get(const std::string &key)
{
	// Looking up with find, not with [], keeps a read from adding an empty entry. A missing key
	// and a stored empty text give the same answer.
	auto found = s_Secrets.find(key);
	return found == s_Secrets.end() ? std::string() : found->second;
}

void SecureStore::Set(const std::string &key, const std::string &value) { s_Secrets[key] = value; }
