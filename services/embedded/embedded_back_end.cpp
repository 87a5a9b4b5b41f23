/*
 * Carries out each request against the account store as soon as it is made and leaves only the
 * answer to Later. Login puts an account into m_Account; the requests that need one go through
 * Serve, which turns being offline, being signed out or a database error into a failure. Cloud
 * functions go further: ExecuteCloudScript applies the fault that is set, Execute opens the
 * transaction, and RunFunction checks the order of batches and runs the function. An exception on
 * that way leaves m_BrokeOff up, and the next function call or GetReadOnlyData then loads the
 * account from the file again.
 */
#include "services/embedded/embedded_back_end.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "rules/player_name.h"
#include "services/embedded/cloud_function.h"
#include "services/embedded/faults.h"
#include "services/embedded/title_content.h"
#include "services/embedded/wrong_clock.h"
#include "services/later.h"
#include "services/network.h"
#include "specs/surroundings.h"

namespace {

constexpr double kLateSeconds = 7; // long enough for the game to show that it waits
// AccountSetting fills an account from this sample later, so as a credential it starts an empty
// account like any unknown id.
constexpr const char *kNewPlayer = "new";

// In whole seconds, as times are stored and as the game tells them.
DateTime Now() { return {World::Get().Clock.UtcNow().milliseconds / 1000 * 1000}; }

// The closure holds its own copy of the callback and the result, because it runs when the
// request's locals are gone.
template<class T>
void Answer(const Reply<T> &reply, T result, double seconds = 0)
{
	Later(seconds, [reply, result = std::move(result)] { reply.Success(result); });
}

template<class T>
void Fail(const Reply<T> &reply, ServiceError error)
{
	Later(0, [reply, error = std::move(error)] { reply.Failure(error); });
}

// Stands for being offline, for a request that didn't arrive and for a lost answer alike, so the
// caller can't tell from it whether the request was carried out.
ServiceError Unreachable(const std::string &endpoint)
{
	return {0, 0, "ConnectionError", "The service doesn't answer", endpoint};
}

// But for damage, the request may succeed another time.
ServiceError StorageFault(const std::string &endpoint, const DatabaseError &error)
{
	LogWarning(endpoint + " can't be carried out: " + error.what());
	const char *name = error.Why == DatabaseError::Cause::Locked    ? "StorageLocked"
	                   : error.Why == DatabaseError::Cause::Damaged ? "StorageDamaged"
	                                                                : "StorageFull";
	return {kStorageFault, 0, name, "The account can't be stored", endpoint};
}

// Walks the list of known records and not the map, so entries are added in that list's order and
// keys outside it are left out.
DataMap InOrderOfReading(const DataMap &stored)
{
	DataMap ordered;
	for(const StoredRecord &record : StoredRecords())
		if(const std::string *json = stored.Find(record.Key))
			ordered[record.Key] = *json;
	return ordered;
}

// No write tells how long the player has played, so the time between calls stands for it. A long gap is a break.
void CountPlayTime(Ledger &ledger, DateTime now)
{
	constexpr double kLongestGap = 600;
	// A gap of 45 seconds adds 45, one of two hours adds 600, and a clock that was set back adds 0
	// instead of taking time away.
	ledger.Played += int(std::clamp(now.SecondsSince(ledger.LastSeen), 0., kLongestGap));
}

// A refusal is a function result with an error code in it, so it reaches the game through Success
// and not through Failure.
CustomExeCuteCloudScriptResult Refused(AnswerCode code, std::string description)
{
	CustomExeCuteCloudScriptResult answer;
	answer.ErrorCode = int(code);
	answer.Description = std::move(description);
	return answer;
}

} // namespace

// The work runs before this returns, so it may capture the caller's locals by reference. It has to
// answer as its last step: a DatabaseError thrown after an answer would send a failure as well.
template<class T, class Work>
void EmbeddedBackEnd::Serve(const std::string &endpoint, const Reply<T> &reply, Work work)
{
	if(!IsOnline())
		return Fail(reply, Unreachable(endpoint));
	if(!m_Account)
		return Fail(reply, {0, 401, "NotSignedIn", "Nobody is signed in", endpoint});
	try {
		work();
	} catch(const DatabaseError &error) {
		Fail(reply, StorageFault(endpoint, error));
	}
}

void EmbeddedBackEnd::Login(SignInMethod method, const std::string &credential, Reply<LoginResult> reply)
{
	// Of the faults only Fail touches a sign-in; the others are for cloud functions.
	if(FaultOf("Login") == AnswerFault::Fail || !IsOnline())
		return Fail(reply, Unreachable("Login"));
	try {
		Answer(reply, Login(method, credential));
	} catch(const DatabaseError &error) {
		Fail(reply, StorageFault("Login", error));
	} catch(const std::exception &error) {
		LogError(std::string("Nobody can sign in: ") + error.what());
		Fail(reply, Unreachable("Login"));
	}
}

// Finding, deleting, creating and starting the session share one transaction, so a sign-in that
// fails halfway leaves the file as it was.
LoginResult EmbeddedBackEnd::Login(SignInMethod method, const std::string &credential)
{
	Transaction transaction = m_Store.Begin();
	std::unique_ptr<Account> account;
	if(const std::string id = m_Store.Find(method, credential); !id.empty()) {
		account = std::make_unique<Account>(m_Store.Load(id));
		const AccountInfo &info = account->Records.m_AccountInfo;
		// A proposed deletion takes effect at the first sign-in on or after its date; the same
		// credential then gets a new account below.
		if(info.DeletePropose && info.DeleteDate <= Now()) {
			m_Store.Delete(id);
			account.reset();
		}
	}
	if(!account)
		account = std::make_unique<Account>(m_Store.Load(CreateAccount(method, credential)));
	// KeepAsItWas has to come before SaveRecords, which writes the defaults over what couldn't be
	// read.
	const std::string unread = account->Misfits.empty() ? "" : m_Store.KeepAsItWas();
	for(const std::string &misfit : account->Misfits)
		LogWarning("Set back to its default: " + misfit);
	// With the count back at 0, RunFunction refuses a call that claims to follow an earlier batch.
	// The old number goes to the game under kLastBatchKey.
	const int lastBatch = std::exchange(account->Ledger.LastBatch, 0);
	// Not before: while a session lasts, the profile adds its time itself.
	account->Records.PlayerData.PlayTime += std::exchange(account->Ledger.Played, 0);
	FollowClock(*account, Now());
	m_Store.SaveRecords(*account);
	m_Store.StartSession(*account);
	transaction.Commit();
	// The account is taken over only once it is stored, so an error before this leaves whoever was
	// signed in, and m_BrokeOff, untouched.
	m_Account = std::move(account);
	m_Account->SignedIn = Now();
	m_BrokeOff = false;

	LoginResult result;
	result.PlayerId = m_Account->Id();
	result.Entity = {m_Account->Id(), "Player"};
	result.GoogleLinked = m_Account->GoogleLinked;
	result.DisplayName = m_Account->Records.m_PlayerName;
	result.AvatarUrl = m_Account->Records.m_PlayerIcon;
	// A name is what makes a profile, so an account that came from no sample has none yet.
	result.HasProfile = !result.DisplayName.empty();
	result.TitleData = TitleData();
	result.ReadOnlyData = InOrderOfReading(m_Account->Stored);
	if(const std::optional<DateTime> restored = m_Store.TakeRestored())
		result.ReadOnlyData[kRestoredKey] = restored->IsZero() ? "" : restored->ToString();
	if(!unread.empty())
		result.ReadOnlyData[kUnreadKey] = unread;
	if(lastBatch > 0)
		result.ReadOnlyData[kLastBatchKey] = std::to_string(lastBatch);
	return result;
}

std::string EmbeddedBackEnd::CreateAccount(SignInMethod method, const std::string &credential)
{
	Account account;
	const std::string name = PlainName(credential);
	// A custom id that names a sample starts with that sample's name, icon and records. They are
	// set before Create, which stores them.
	if(method == SignInMethod::CustomId && HasSample(name) && name != kNewPlayer) {
		SampleAccount sample = ReadSample(name, Now());
		account.Records.m_PlayerName = sample.Name;
		account.Records.m_PlayerIcon = sample.Icon;
		account.Stored = std::move(sample.Records);
	}
	m_Store.Create(account, method, credential);
	return account.Id();
}

// Nothing needs saving here, since requests store their changes before they answer. Until the next
// Login, Serve answers NotSignedIn.
void EmbeddedBackEnd::ForgetCredentials()
{
	m_Account.reset();
	m_Store.SetPatience(std::nullopt);
}

void EmbeddedBackEnd::LinkGoogleAccount(const std::string &serverAuthCode, Reply<Done> reply)
{
	Serve("LinkGoogleAccount", reply, [&] {
		if(!m_Store.Find(SignInMethod::Google, serverAuthCode).empty())
			return Fail(reply, {0, 400, "AlreadyLinked", "The account belongs to another player", "LinkGoogleAccount"});
		m_Store.Link(m_Account->Id(), SignInMethod::Google, serverAuthCode);
		// Set after Link has gone through, so a DatabaseError leaves the flag as it was.
		m_Account->GoogleLinked = true;
		Answer(reply, {});
	});
}

// The entity isn't looked at: the answer is about the signed-in player, with the version that
// SetProfileLanguage wants back.
void EmbeddedBackEnd::GetProfile(const EntityKey &, Reply<EntityProfile> reply)
{
	Serve("GetProfile", reply, [&] { Answer(reply, {m_Account->Language, m_Account->ProfileVersion}); });
}

void EmbeddedBackEnd::SetProfileLanguage(const EntityKey &, const std::string &language, int expectedVersion, Reply<Done> reply)
{
	Serve("SetProfileLanguage", reply, [&] {
		// Guards against writing over a change the caller hasn't seen: of two writes that both
		// expect version 4, the first makes it 5 and the second fails with 409.
		if(expectedVersion != m_Account->ProfileVersion)
			return Fail(reply, {0, 409, "VersionMismatch", "The profile has changed", "SetProfileLanguage"});
		m_Account->Language = language;
		m_Account->ProfileVersion++;
		m_Store.SaveState(*m_Account);
		Answer(reply, {});
	});
}

void EmbeddedBackEnd::UpdateDisplayName(const std::string &name, Reply<Done> reply)
{
	Serve("UpdateDisplayName", reply, [&] {
		if(CheckName(name) != NameFault::None)
			return Fail(reply, {0, 400, "InvalidName", "Not a name", "UpdateDisplayName"});
		if(!m_Store.Rename(*m_Account, name))
			return Fail(reply,
			            {kNameNotAvailable, 400, "NameNotAvailable", "Another player bears the name", "UpdateDisplayName"});
		Answer(reply, {});
	});
}

// The shop's items are the game's materials; no other version is offered.
void EmbeddedBackEnd::GetCatalogItems(const std::string &version, Reply<std::vector<CatalogItem>> reply)
{
	Serve("GetCatalogItems", reply, [&] {
		std::vector<CatalogItem> items;
		// Another version gets an empty list and not a failure, and so does a missing table, which
		// reads as "[]".
		if(version == "Item")
			for(const Ref<MaterialStatus> &material : FromJson<Records<MaterialStatus>>(TitleData()->Get("MaterialStatus", "[]")))
				items.push_back({material->Index,
				                 "Material",
				                 {material->Type},
				                 "{}",
				                 {},
				                 {},
				                 {},
				                 material->Name,
				                 material->Description,
				                 unsigned(material->UseableCount)});
		Answer(reply, std::move(items));
	});
}

void EmbeddedBackEnd::GetReadOnlyData(const std::vector<std::string> &keys, Reply<DataMap> reply)
{
	Serve("GetReadOnlyData", reply, [&] {
		// The flag stays up, as only a committed function call or a sign-in lowers it.
		if(m_BrokeOff)
			ReadAgain();
		if(std::find(keys.begin(), keys.end(), "ModernizationList") != keys.end())
			m_Account->UnsentModules.clear(); // the game gets them all now
		DataMap data;
		// The call version and the icon come from the account itself, the rest from the stored
		// texts. A key that is found nowhere is left out of the answer.
		for(const std::string &key : keys)
			if(key == "CallVersion")
				data[key] = std::to_string(m_Account->CallVersion);
			else if(key == kIconKey)
				data[key] = m_Account->Records.m_PlayerIcon;
			else if(const std::string *json = m_Account->Stored.Find(key))
				data[key] = *json;
		Answer(reply, std::move(data));
	});
}

void EmbeddedBackEnd::ExecuteCloudScript(const std::string &function, const std::string &parameter,
                                         Reply<CloudScriptResult> reply)
{
	Serve(function, reply, [&] {
		// Fail, Error and Code keep the function from running. Lost, Malformed, Twice and Late let
		// it run and spoil only the answer, while Refuse is left to the batch, which refuses write
		// by write.
		const AnswerFault fault = FaultOf(function);
		if(fault == AnswerFault::Fail)
			return Fail(reply, Unreachable(function));

		CloudScriptResult result;
		result.FunctionName = function;
		if(fault == AnswerFault::Error)
			result.Error = std::make_shared<ScriptError>(ScriptError{"ScriptError", "The script broke off", function});
		else if(fault == AnswerFault::Code)
			result.FunctionResult = ToJson(Refused(AnswerCode(FaultCode()), FaultDescription()));
		else
			Execute(function, parameter, result);

		// By now the changes are stored. When the game repeats the batch, RunFunction finds its
		// number in Answered and doesn't apply it twice.
		if(fault == AnswerFault::Lost)
			return Fail(reply, Unreachable(function));
		// Of 40 characters the first 20 are left.
		if(fault == AnswerFault::Malformed)
			result.FunctionResult.resize(result.FunctionResult.size() / 2);
		// Copied, because the second answer below still needs the result.
		if(fault == AnswerFault::Twice)
			Answer(reply, result);
		Answer(reply, std::move(result), fault == AnswerFault::Late ? kLateSeconds : 0);
	});
}

// A request is carried out whole or not at all: whatever goes wrong on the way, the records
// in memory and in the file are those from before it.
void EmbeddedBackEnd::Execute(const std::string &function, const std::string &parameter, CloudScriptResult &result)
{
	constexpr size_t kRemembered = 100; // more than can be under way, with all that got lost
	try {
		// Raised before anything is touched and lowered only after the commit, so every exception
		// on the way leaves it up for the next request.
		if(std::exchange(m_BrokeOff, true))
			ReadAgain();
		const int version = m_Account->CallVersion;
		Transaction transaction = m_Store.Begin();
		result.FunctionResult = RunFunction(function, parameter);
		transaction.Commit();
		m_BrokeOff = false;
		// ServerCall raises the version when it has applied a batch. A refusal or a repeated
		// answer leaves it alone and so isn't remembered again.
		if(m_Account->CallVersion == version)
			return;
		auto &answered = m_Account->Answered;
		answered.emplace_back(m_Account->Ledger.LastBatch, result.FunctionResult);
		if(answered.size() > kRemembered)
			answered.erase(answered.begin());
	} catch(const DatabaseError &) {
		// Passed on to Serve, which reports it as a storage fault that may be tried again, and not
		// as an error of the script.
		throw;
	} catch(const std::exception &reason) {
		LogError("The cloud function " + function + " broke off: " + reason.what());
		result.Error = std::make_shared<ScriptError>(ScriptError{"ScriptError", reason.what(), function});
	}
}

// The session, the time of sign-in and the remembered answers are carried over from memory;
// without the answers, a batch sent again would be applied again. Load comes first, so if it
// throws, the account still has them.
void EmbeddedBackEnd::ReadAgain()
{
	Account untouched = m_Store.Load(m_Account->Id());
	untouched.Session = m_Account->Session;
	untouched.SignedIn = m_Account->SignedIn;
	untouched.Answered = std::move(m_Account->Answered);
	*m_Account = std::move(untouched);
}

std::string EmbeddedBackEnd::RunFunction(const std::string &function, const std::string &parameter)
{
	Account &account = *m_Account;
	// Comes before everything else, so that a device whose session has ended can't change the
	// account.
	if(!m_Store.IsCurrent(account))
		return ToJson(Refused(AnswerCode::DuplicateSignIn, "Signed in on another device"));
	const auto order = FromJson<CallParameter>(parameter, "parameter");
	// The answer got lost: the game sends its writes again, but they are in already.
	for(const auto &[batch, answer] : account.Answered)
		if(order.Batch > 0 && batch == order.Batch)
			return answer;
	// With batch 4 as the last one in, a call after 4 runs, but one after 5 is refused, because
	// batch 5 never came.
	if(order.After > account.Ledger.LastBatch)
		return ToJson(Refused(AnswerCode::OutOfOrder, "An earlier batch is missing"));
	if(order.Batch > 0 && order.After == 0)
		account.Answered.clear(); // the game has them all
	CloudFunction::Run run = CloudFunction::Find(function);
	if(!run)
		throw std::runtime_error("no such function");

	// The rules work on this account's records now, by the tables that the game has.
	RecordsInForce inForce(Tables(), account.Records);
	WithoutBattle withoutBattle;
	CloudCall call{account, m_Store, parameter, Now(), {}, {}, {}, {}};
	run(call);
	// A call without a batch number has 0 here and leaves the count as it is.
	account.Ledger.LastBatch = std::max(account.Ledger.LastBatch, order.Batch);
	// Has to come before LastSeen moves, or the gap would be 0. The maximum below keeps LastSeen
	// from going back with the clock.
	CountPlayTime(account.Ledger, call.Now);
	account.Ledger.LastSeen = std::max(account.Ledger.LastSeen, call.Now);
	// Still inside the transaction of Execute, so these saves and what the function itself stored
	// are kept together or not at all.
	m_Store.SaveRecords(account);
	m_Store.SaveState(account);
	return call.Finish();
}

std::string EmbeddedBackEnd::GetTitleId() const { return "kelvarin"; }
