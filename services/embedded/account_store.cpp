#include "services/embedded/account_store.h"

#include <filesystem>
#include <random>

#include "engine/core/log.h"
#include "engine/data/json.h"

namespace {

constexpr const char *kTallies = "Tallies"; // lie among the records, under a key that names none

constexpr const char *kTables = R"(
CREATE TABLE IF NOT EXISTS accounts(
	id TEXT PRIMARY KEY, name TEXT UNIQUE COLLATE NOCASE, icon TEXT, session TEXT, language TEXT, profile_version INTEGER,
	call_version INTEGER) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS identities(
	method INTEGER, credential TEXT, account TEXT REFERENCES accounts ON DELETE CASCADE,
	PRIMARY KEY(method, credential)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS records(
	account TEXT REFERENCES accounts ON DELETE CASCADE, key TEXT, value TEXT, PRIMARY KEY(account, key));
CREATE TABLE IF NOT EXISTS kept_writes(
	account TEXT REFERENCES accounts ON DELETE CASCADE, time TEXT, data_type TEXT, action_type TEXT, value TEXT);
)";

// A damaged file would keep the player out for good. It is put aside, and a new one begins.
const std::string &PutAsideIfDamaged(const std::string &path)
{
	try {
		Database(path).Run(kTables);
	} catch(const DatabaseError &error) {
		if(!error.IsDamaged)
			throw;
		engine::LogError(path + " is damaged and was put aside: " + error.what());
		for(const char *part : {"", "-wal", "-shm"}) // whoever repairs it needs all of them
			if(std::filesystem::exists(path + part))
				std::filesystem::rename(path + part, path + ".damaged" + part);
	}
	return path;
}

std::string RandomId()
{
	std::random_device random;
	char text[17];
	std::snprintf(text, sizeof text, "%08X%08X", random(), random());
	return text;
}

} // namespace

void Account::SetUp(const DataMap &records)
{
	for(const StoredRecord &record : StoredRecords()) {
		if(const std::string *json = records.Find(record.Key))
			ReadRecord(record, Records, *json);
		Stored[record.Key].clear(); // the next save writes all of them
	}
}

void Account::ReadStored()
{
	PlayerRecords fresh;
	fresh.m_PlayfabID = Records.m_PlayfabID;
	fresh.m_PlayerName = Records.m_PlayerName;
	fresh.m_PlayerIcon = Records.m_PlayerIcon;
	for(const auto &[key, json] : Stored)
		if(const StoredRecord *record = FindRecord(key))
			ReadRecord(*record, fresh, json);
	Records = std::move(fresh);
	Tallies = FromJson<OrderedMap<int>>(Stored.Get(kTallies, "{}"), kTallies);
}

AccountStore::AccountStore(const std::string &path) : m_Database(PutAsideIfDamaged(path)) { m_Database.Run(kTables); }

std::string AccountStore::Find(SignInMethod method, const std::string &credential)
{
	Query query(m_Database, "SELECT account FROM identities WHERE method = ? AND credential = ?", int(method), credential);
	return query.Next() ? query.Text(0) : std::string();
}

void AccountStore::Link(const std::string &account, SignInMethod method, const std::string &credential)
{
	Query(m_Database, "INSERT INTO identities VALUES(?, ?, ?)", int(method), credential, account).Run();
}

void AccountStore::Create(Account &account, SignInMethod method, const std::string &credential)
{
	account.Records.m_PlayfabID = RandomId();
	Query(m_Database, "INSERT INTO accounts(id, icon) VALUES(?, ?)", account.Id(), account.Records.m_PlayerIcon).Run();
	// Without its name when another player bears it already: the game will ask for one.
	if(const std::string name = std::exchange(account.Records.m_PlayerName, ""); !name.empty())
		Rename(account, name);
	Link(account.Id(), method, credential);
	for(const auto &[key, json] : account.Stored)
		Query(m_Database, "INSERT INTO records VALUES(?, ?, ?)", account.Id(), key, json).Run();
}

void AccountStore::Delete(const std::string &account) { Query(m_Database, "DELETE FROM accounts WHERE id = ?", account).Run(); }

Account AccountStore::Load(const std::string &id)
{
	Account account;
	Query row(m_Database,
	          "SELECT name, icon, session, language, profile_version, call_version, "
	          "EXISTS(SELECT 1 FROM identities WHERE account = id AND method = ?) FROM accounts WHERE id = ?",
	          int(SignInMethod::Google), id);
	if(!row.Next())
		throw DatabaseError("no account " + id);
	account.Records.m_PlayfabID = id;
	account.Records.m_PlayerName = row.Text(0);
	account.Records.m_PlayerIcon = row.Text(1);
	account.Session = row.Text(2);
	account.Language = row.Text(3);
	account.ProfileVersion = int(row.Number(4));
	account.CallVersion = std::max(1, int(row.Number(5)));
	account.GoogleLinked = row.Number(6) != 0;
	Query records(m_Database, "SELECT key, value FROM records WHERE account = ? ORDER BY rowid", id);
	while(records.Next())
		account.Stored[records.Text(0)] = records.Text(1);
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
	auto save = [&](const char *key, std::string json) {
		std::string &stored = account.Stored[key];
		if(stored == json)
			return;
		Query(m_Database, "INSERT INTO records VALUES(?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value", account.Id(),
		      key, json)
		        .Run();
		stored = std::move(json);
	};
	for(const StoredRecord &record : StoredRecords())
		if(account.IsSetUp() || account.Stored.Contains(record.Key))
			save(record.Key, WriteRecord(record, account.Records));
	if(account.IsSetUp())
		save(kTallies, ToJson(account.Tallies));
}

bool AccountStore::Rename(Account &account, const std::string &name)
{
	Query taken(m_Database, "SELECT 1 FROM accounts WHERE name = ? AND id <> ?", name, account.Id());
	if(taken.Next())
		return false;
	Query(m_Database, "UPDATE accounts SET name = ? WHERE id = ?", name, account.Id()).Run();
	account.Records.m_PlayerName = name;
	return true;
}

void AccountStore::StartSession(Account &account)
{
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
