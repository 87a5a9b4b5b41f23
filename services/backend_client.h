#pragma once
// The hosted back end as the game sees it: who is signed in, the game's tables, the player's
// records and the cloud functions that change them. The game talks to nothing but this class,
// so that a hosted service can stand in the embedded one's place.
//
// Every request is answered exactly once, on the main thread and some frames later, never
// inside the call. Records and tables travel as JSON text under fixed keys.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/ordered_map.h"

// A request that did not get through, or that the service itself turned down.
struct ServiceError {
	int Code = 0; // the service's own number
	int HttpStatus = 0;
	std::string Name, Message, Endpoint;

	std::string Report() const { return Endpoint + ": " + Message; }
};
constexpr int kNameNotAvailable = 1058; // another player bears the name already

template<class T>
struct Reply {
	std::function<void(const T &)> Success;
	std::function<void(const ServiceError &)> Failure;
};
struct Done {};

using DataMap = engine::OrderedMap<std::string>; // JSON text by key

enum class SignInMethod { CustomId, AndroidDevice, Google, Apple };

struct EntityKey {
	std::string Id, Type;
};

struct LoginResult {
	std::string PlayerId;
	EntityKey Entity;
	bool GoogleLinked = false, FacebookLinked = false;
	bool HasProfile = false; // an account that was just created has none
	std::string DisplayName, AvatarUrl;
	std::shared_ptr<const DataMap> TitleData;
	DataMap ReadOnlyData;
};

struct EntityProfile {
	std::string Language; // empty until it was set
	int Version = 0;
};

struct CatalogItem {
	std::string ItemId, ItemClass;
	std::vector<std::string> Tags;
	std::string CustomData; // JSON object of texts
	engine::OrderedMap<unsigned> VirtualCurrencyPrices;
	std::vector<std::string> BundledItems;
	engine::OrderedMap<unsigned> BundledCurrencies;
	std::string DisplayName, Description; // text keys
	unsigned UsageCount = 0;              // of what is used up; 0 for what lasts
};

// The script behind a cloud function broke off.
struct ScriptError {
	std::string Error, Message, StackTrace;
};

struct CloudScriptResult {
	std::string FunctionName;
	std::string FunctionResult; // JSON
	std::vector<std::string> Logs;
	std::shared_ptr<ScriptError> Error; // none: it ran to its end
	double ExecutionTimeSeconds = 0;
	int APIRequestsIssued = 0;
};

class BackEndClient {
public:
	virtual ~BackEndClient() = default;

	// Creates the account when there is none.
	virtual void Login(SignInMethod method, const std::string &credential, Reply<LoginResult> reply) = 0;
	virtual bool IsSignedIn() const = 0;
	virtual void ForgetCredentials() = 0;
	// Fails with status 400 when the Google account belongs to another player.
	virtual void LinkGoogleAccount(const std::string &serverAuthCode, Reply<Done> reply) = 0;

	virtual void GetProfile(const EntityKey &entity, Reply<EntityProfile> reply) = 0;
	virtual void SetProfileLanguage(const EntityKey &entity, const std::string &language, int expectedVersion,
	                                Reply<Done> reply) = 0;
	virtual void UpdateDisplayName(const std::string &name, Reply<Done> reply) = 0;

	virtual void GetCatalogItems(const std::string &version, Reply<std::vector<CatalogItem>> reply) = 0;
	virtual void GetReadOnlyData(const std::vector<std::string> &keys, Reply<DataMap> reply) = 0;
	// The parameter is a JSON object.
	virtual void ExecuteCloudScript(const std::string &function, const std::string &parameter,
	                                Reply<CloudScriptResult> reply) = 0;

	virtual std::string GetTitleId() const = 0;
	// From now until the next sign-out the game has so much time in all to wait inside its requests, as for a file that
	// another program holds.
	virtual void SetPatience(double seconds) = 0;
	// Before the game ends: waits until what was asked for is carried out, at most so long.
	virtual void Finish(double seconds) = 0;
};

// The one in use: the embedded back end with the accounts of the user's folder, unless another
// was set for this run.
BackEndClient &BackEnd();
void SetBackEnd(std::unique_ptr<BackEndClient> client);
