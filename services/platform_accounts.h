#pragma once
// Sign-ins that other makers offer on their phones. On this platform there are none: every
// request fails. The switch "accounts" set to "available" makes both work, for runs that pose
// as a phone; "on" is how they are normally.

#include <functional>
#include <string>

namespace GooglePlayGames {

void Activate();
void Authenticate(std::function<void(bool success)> answer);
bool IsAuthenticated();
std::string ServerAuthCode();
std::string Email();
void SignOut();

} // namespace GooglePlayGames

namespace AppleAccount {

struct Credential {
	std::string UserId, Email, IdentityToken;
};
enum class CredentialState { Authorized, Revoked, NotFound };

// The quick way asks nothing of a player who has signed in here before.
void Login(bool quick, std::function<void(const Credential &)> success, std::function<void()> failure);
void GetCredentialState(const std::string &userId, std::function<void(CredentialState)> success, std::function<void()> failure);

} // namespace AppleAccount

// The phone's protected storage, for what must not lie open on the device. Here it lasts for the run.
namespace SecureStore {

std::string Get(const std::string &key);
void Set(const std::string &key, const std::string &value);

} // namespace SecureStore
