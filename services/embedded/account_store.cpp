/*
 * Reads and writes accounts as rows of one SQLite file. Load fills an Account with its columns and
 * stored texts and turns these into records; SaveRecords turns the records back into texts and
 * writes those that differ. The methods open no transaction themselves: the caller takes one from
 * Begin, works, and commits it. Names and sessions are written at once by Rename and StartSession,
 * the other columns by SaveState.
 */
#include "services/embedded/account_store.h"

#include <random>

#include "engine/data/old_json.h"
#include "engine/data/parse.h"
#include "engine/text/utf8.h"
#include "services/embedded/account_file.h"

// The names are part of the file's format: LastPlayed looks for LastSeen in the stored JSON by
// this name.
RECORD(Ledger, LastBatch, Told, Played, LastSeen, SetBackFrom, SetBackTo)

namespace {

// These lie among the records, under keys that name none.
constexpr const char *kTallies = "Tallies", *kLedger = "Ledger";

// Value and sum change in one statement, so they can't part. The update keeps the row's rowid, and
// with it the order in which Load reads the records.
constexpr const char *kSaveRecord = "INSERT INTO records VALUES(?1, ?2, ?3, checksum(?1, ?2, ?3)) "
                                    "ON CONFLICT DO UPDATE SET value = excluded.value, sum = excluded.sum";

std::string RandomId()
{
	std::random_device random;
	// Two numbers of eight hexadecimal digits each, padded with zeros, and the closing zero byte
	// make 17.
	char text[17];
	std::snprintf(text, sizeof text, "%08X%08X", random(), random());
	return text;
}

} // namespace

void Account::SetUp(const DataMap &records)
{
	// A record for which no text is given keeps what Records holds. The empty stored text equals
	// no JSON, which is how SaveRecords finds it changed.
	for(const StoredRecord &record : StoredRecords()) {
		if(const std::string *json = records.Find(record.Key))
			ReadRecord(record, Records, *json);
		Stored[record.Key].clear(); // the next save writes all of them
	}
}

PlayerRecords Account::ReadRecords(std::vector<std::string> *misfits) const
{
	PlayerRecords fresh;
	// Id, name and icon come from the accounts table, not from the stored texts, so they are
	// carried over. A record without a text keeps its defaults.
	fresh.m_PlayfabID = Records.m_PlayfabID;
	fresh.m_PlayerName = Records.m_PlayerName;
	fresh.m_PlayerIcon = Records.m_PlayerIcon;
	for(const StoredRecord &record : StoredRecords())
		if(const std::string *json = Stored.Find(record.Key))
			ReadRecord(record, fresh, *json, misfits);
	return fresh;
}

void Account::ReadStored()
{
	// Stored, id, name and icon must be filled before. Tallies and ledger start from an empty
	// object when the account has none yet.
	Records = ReadRecords(&Misfits);
	ReadWhatFits(ValueOf<OrderedMap<int>>(), &Tallies, Stored.Get(kTallies, "{}"), kTallies, Misfits);
	ReadWhatFits(ValueOf<::Ledger>(), &Ledger, Stored.Get(kLedger, "{}"), kLedger, Misfits);
}

std::string PlainName(std::string_view typed)
{
	constexpr std::string_view kWide = "\u3000"; // the blank of Japanese keyboards
	std::string name = SmallLetters(typed);
	for(size_t at; (at = name.find(kWide)) != name.npos;)
		name.replace(at, kWide.size(), " ");
	return std::string(Trim(name));
}

// The members are initialised in the order of their declaration, so the file is checked and
// perhaps replaced before m_Database opens it. The other way round, the connection would hold the
// file that was put aside.
AccountStore::AccountStore(const std::string &path) : m_Path(path), m_Restored(PrepareAccountFile(path)), m_Database(path) {}

// The connection is still open here, since members are destroyed after the body.
AccountStore::~AccountStore() { KeepSoundCopy(m_Database, m_Path); }

Transaction AccountStore::Begin()
{
	CheckDiskSwitch();
	// The wait is worked out anew for each transaction: of 5 seconds with 3 gone, 2 remain. Once
	// the time is over the rest is negative, which counts as zero, and a lock fails at once.
	if(m_PatienceEnds)
		m_Database.SetPatience(std::chrono::duration<double>(*m_PatienceEnds - std::chrono::steady_clock::now()).count());
	return Transaction(m_Database);
}

void AccountStore::SetPatience(std::optional<double> seconds)
{
	// A number sets one end for all that follows; none brings back the wait of kPatience for each
	// statement.
	m_PatienceEnds.reset();
	if(seconds)
		m_PatienceEnds = std::chrono::steady_clock::now() + std::chrono::milliseconds(int(*seconds * 1000));
	else
		m_Database.SetPatience(kPatience);
}

std::string AccountStore::Find(SignInMethod method, const std::string &credential)
{
	// Accounts may exist whose names differ only in what doesn't matter. The shortest has no blanks by accident.
	const std::string typed = method == SignInMethod::CustomId ? PlainName(credential) : "";
	std::string similar;
	Query query(m_Database, "SELECT account, credential FROM identities WHERE method = ? ORDER BY length(credential), credential",
	            int(method));
	// An exact match wins even if a similar name came earlier, so the search goes on after the
	// first similar one. For methods other than CustomId typed is empty and only the exact
	// credential counts.
	while(query.Next()) {
		if(query.Text(1) == credential)
			return query.Text(0);
		if(similar.empty() && !typed.empty() && PlainName(query.Text(1)) == typed)
			similar = query.Text(0);
	}
	return similar;
}

void AccountStore::Link(const std::string &account, SignInMethod method, const std::string &credential)
{
	// The sum takes the values in the same order as the search for damage. A credential that is
	// already linked makes this throw, as method and credential are the primary key.
	Query(m_Database, "INSERT INTO identities VALUES(?1, ?2, ?3, checksum(?1, ?2, ?3))", int(method), credential, account).Run();
}

void AccountStore::Create(Account &account, SignInMethod method, const std::string &credential)
{
	account.Records.m_PlayfabID = RandomId();
	// This row comes first, because identities and records refer to it and foreign keys are
	// enforced.
	Query(m_Database, "INSERT INTO accounts(id, icon) VALUES(?, ?)", account.Id(), account.Records.m_PlayerIcon).Run();
	// Without its name when another player bears it already: the game will ask for one.
	if(const std::string name = std::exchange(account.Records.m_PlayerName, ""); !name.empty())
		Rename(account, name);
	Link(account.Id(), method, credential);
	// Adopt gets the text itself and runs before the texts are written, so what it changes there
	// is saved below.
	if(std::string *state = account.Stored.Find("PvpInfo"))
		Ranked().Adopt(*state, account.Id());
	for(const auto &[key, json] : account.Stored)
		Query(m_Database, kSaveRecord, account.Id(), key, json).Run();
}

// The rows of the other tables go with it by ON DELETE CASCADE.
void AccountStore::Delete(const std::string &account) { Query(m_Database, "DELETE FROM accounts WHERE id = ?", account).Run(); }

Account AccountStore::Load(const std::string &id)
{
	Account account;
	Query row(m_Database,
	          "SELECT name, icon, session, language, profile_version, call_version, "
	          "EXISTS(SELECT 1 FROM identities WHERE account = id AND method = ?) FROM accounts WHERE id = ?",
	          int(SignInMethod::Google), id);
	if(!row.Next())
		throw DatabaseError("no account " + id, DatabaseError::Cause::Damaged);
	account.Records.m_PlayfabID = id;
	account.Records.m_PlayerName = row.Text(0);
	account.Records.m_PlayerIcon = row.Text(1);
	account.Session = row.Text(2);
	account.Language = row.Text(3);
	account.ProfileVersion = int(row.Number(4));
	// Create leaves this column NULL, which reads as 0, so a new account begins with 1.
	account.CallVersion = std::max(1, int(row.Number(5)));
	account.GoogleLinked = row.Number(6) != 0;
	Query records(m_Database, "SELECT key, value FROM records WHERE account = ? ORDER BY rowid", id);
	while(records.Next())
		account.Stored[records.Text(0)] = records.Text(1);
	// Must follow the columns above, as ReadRecords takes id, name and icon from the account.
	account.ReadStored();
	return account;
}

void AccountStore::SaveState(const Account &account)
{
	Query(m_Database, "UPDATE accounts SET icon = ?, language = ?, profile_version = ?, call_version = ? WHERE id = ?",
	      account.Records.m_PlayerIcon, account.Language, account.ProfileVersion, account.CallVersion, account.Id())
	        .Run();
}

void AccountStore::SaveRecords(Account &account)
{
	// The stored text changes only after the statement succeeded, so a write that throws is tried
	// again by the next save.
	auto save = [&](const char *key, std::string json) {
		std::string &stored = account.Stored[key];
		if(stored == json)
			return;
		Query(m_Database, kSaveRecord, account.Id(), key, json).Run();
		stored = std::move(json);
	};
	// Before the set-up only records that already have a text are written. Afterwards all are,
	// including those that the file lacks.
	for(const StoredRecord &record : StoredRecords())
		if(account.IsSetUp() || account.Stored.Contains(record.Key))
			save(record.Key, WriteRecord(record, account.Records));
	if(!account.IsSetUp())
		return;
	save(kTallies, ToJson(account.Tallies));
	save(kLedger, ToJson(account.Ledger));
}

bool AccountStore::Rename(Account &account, const std::string &name)
{
	// The column compares without regard to the case of ASCII letters, so "anna" is taken when
	// another has "Anna". The player's own row is left out, so they can change the capitals of
	// their name.
	Query taken(m_Database, "SELECT 1 FROM accounts WHERE name = ? AND id <> ?", name, account.Id());
	if(taken.Next())
		return false;
	Query(m_Database, "UPDATE accounts SET name = ? WHERE id = ?", name, account.Id()).Run();
	account.Records.m_PlayerName = name;
	return true;
}

void AccountStore::StartSession(Account &account)
{
	// The new value makes IsCurrent false for each Account loaded with the one before.
	account.Session = RandomId();
	Query(m_Database, "UPDATE accounts SET session = ? WHERE id = ?", account.Session, account.Id()).Run();
}

bool AccountStore::IsCurrent(const Account &account)
{
	Query query(m_Database, "SELECT 1 FROM accounts WHERE id = ? AND session = ?", account.Id(), account.Session);
	return query.Next();
}

void AccountStore::Keep(const Account &account, const SendData &write, DateTime now)
{
	Query(m_Database, "INSERT INTO kept_writes VALUES(?, ?, ?, ?, ?)", account.Id(), now.ToString(), write.DataType,
	      write.ActionType, ToJson(write.Value))
	        .Run();
}
