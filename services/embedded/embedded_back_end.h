#pragma once
// The back end that comes with the game: accounts in one file, the game's tables from its
// content, and the cloud functions. A request is carried out and stored when it is made; its
// answer comes some frames later.
//
// The switch "answers" turns the answers of cloud functions against the game: "fail" (the
// request doesn't arrive), "lost" (it is carried out, the answer isn't heard), "late", "twice",
// "malformed", "error" (the script breaks off), "refuse" (every write is) or an error code with its
// description, such as "1003 ~ 2026.05.27". A function's name in front of it, as in "ServerCall fail",
// spares the others.

#include "services/backend_client.h"
#include "services/embedded/account_store.h"

class EmbeddedBackEnd : public BackEndClient {
public:
	explicit EmbeddedBackEnd(const std::string &file) : m_Store(file) {}

	void Login(SignInMethod method, const std::string &credential, Reply<LoginResult> reply) override;
	bool IsSignedIn() const override { return bool(m_Account); }
	void ForgetCredentials() override;
	void LinkGoogleAccount(const std::string &serverAuthCode, Reply<Done> reply) override;
	void GetProfile(const EntityKey &entity, Reply<EntityProfile> reply) override;
	void SetProfileLanguage(const EntityKey &entity, const std::string &language, int expectedVersion,
	                        Reply<Done> reply) override;
	void UpdateDisplayName(const std::string &name, Reply<Done> reply) override;
	void GetCatalogItems(const std::string &version, Reply<std::vector<CatalogItem>> reply) override;
	void GetReadOnlyData(const std::vector<std::string> &keys, Reply<DataMap> reply) override;
	void ExecuteCloudScript(const std::string &function, const std::string &parameter, Reply<CloudScriptResult> reply) override;
	std::string GetTitleId() const override;
	void SetPatience(double seconds) override { m_Store.SetPatience(seconds); }
	void Finish(double) override {} // every request is carried out when it is made

private:
	LoginResult Login(SignInMethod method, const std::string &credential);
	std::string CreateAccount(SignInMethod method, const std::string &credential); // its id
	void Execute(const std::string &function, const std::string &parameter, CloudScriptResult &result);
	void ReadAgain();
	std::string RunFunction(const std::string &function, const std::string &parameter);
	// For requests of a signed-in player. The work answers, unless it can't be done now.
	template<class T, class Work>
	void Serve(const std::string &endpoint, const Reply<T> &reply, Work work);

	AccountStore m_Store;
	std::unique_ptr<Account> m_Account; // the signed-in one
	bool m_BrokeOff = false;            // the last request did, and left the account half changed
};
