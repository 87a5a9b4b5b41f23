#pragma once
// The functions that the embedded back end runs for the game. Each registers itself by name:
//
//     const CloudFunction limitCheck("LimitCheck", [](CloudCall &call) { ... });

#include "engine/data/json.h"
#include "services/cloud_answer.h"
#include "services/embedded/account.h"

class AccountStore;

struct CloudCall {
	::Account &Account;
	AccountStore &Store;
	const std::string &Parameter; // JSON object
	DateTime Now;
	CustomExeCuteCloudScriptResult Answer;
	DataMap Data;                                           // becomes the answer's custom data
	std::vector<std::pair<std::string, const char *>> Sent; // records to add to it, by name and key
	std::string Bare;                                       // an answer that has a form of its own, as JSON

	PlayerRecords &Records() { return Account.Records; }
	template<class T>
	T Read() const
	{
		return FromJson<T>(Parameter, "parameter");
	}
	// The player's record of that key goes with the answer, as it is at the end of the call.
	void Send(const char *key) { Sent.emplace_back(key, key); }
	void SendAs(std::string name, const char *key) { Sent.emplace_back(std::move(name), key); }
	void SendAll();
	void Pass(const DataMap &texts, const std::string &key); // one of them, as it is
	// The answer's text, once the records are saved.
	std::string Finish();
};

class CloudFunction {
public:
	using Run = void (*)(CloudCall &call);
	CloudFunction(const char *name, Run run);
	static Run Find(std::string_view name); // null: no such function
};
