#include "services/embedded/account_file.h"

#include <filesystem>
#include <fstream>

#include "engine/core/log.h"
#include "services/switches.h"

namespace {

namespace fs = std::filesystem;
using Cause = DatabaseError::Cause;

// SQLite finds what breaks its own order; a changed byte inside a value is found by the row's checksum.
constexpr const char *kTables = R"(
CREATE TABLE IF NOT EXISTS accounts(
	id TEXT PRIMARY KEY, name TEXT UNIQUE COLLATE NOCASE, icon TEXT, session TEXT, language TEXT, profile_version INTEGER,
	call_version INTEGER) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS identities(
	method INTEGER, credential TEXT, account TEXT REFERENCES accounts ON DELETE CASCADE, sum INTEGER,
	PRIMARY KEY(method, credential)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS records(
	account TEXT REFERENCES accounts ON DELETE CASCADE, key TEXT, value TEXT, sum INTEGER, PRIMARY KEY(account, key));
CREATE TABLE IF NOT EXISTS kept_writes(
	account TEXT REFERENCES accounts ON DELETE CASCADE, time TEXT, data_type TEXT, action_type TEXT, value TEXT);
CREATE TABLE IF NOT EXISTS ranked_cards(
	account TEXT REFERENCES accounts ON DELETE CASCADE, season INTEGER, score INTEGER, sum INTEGER, card TEXT,
	PRIMARY KEY(account, season));
CREATE INDEX IF NOT EXISTS ranked_order ON ranked_cards(season, score DESC, account);
)";

// In a sound file none of them finds a row.
constexpr const char *kSearchesForDamage[] = {
        "SELECT 1 FROM pragma_integrity_check WHERE integrity_check <> 'ok'",
        "SELECT 1 FROM pragma_foreign_key_check",
        "SELECT 1 FROM records WHERE sum <> checksum(account, key, value)",
        "SELECT 1 FROM identities WHERE sum <> checksum(method, credential, account)",
        "SELECT 1 FROM ranked_cards WHERE sum <> checksum(account, season, score, card)",
        "SELECT id, name, icon, session, language, profile_version, call_version FROM accounts WHERE 0"};

std::string s_Disk = "on";
const ServiceSwitch disk("disk", [](std::string_view setting) {
	if(setting != "on" && setting != "full" && setting != "locked" && setting != "damaged")
		return false;
	s_Disk = setting;
	return true;
});

void LoseAPage(const std::string &path)
{
	constexpr size_t kPage = 4096;
	std::fstream(path, std::ios::in | std::ios::out | std::ios::binary).seekp(kPage) << std::string(kPage, '\0');
}

std::string CopyPath(const std::string &path) { return path + ".copy"; }

void CheckForDamage(const Database &database)
{
	for(const char *search : kSearchesForDamage)
		if(Query(database, search).Next())
			throw DatabaseError(search, Cause::Damaged);
}

// The rows of a file from before there were checksums stay without.
void AddChecksums(Database &database)
{
	for(const std::string table : {"identities", "records"})
		if(!Query(database, "SELECT 1 FROM pragma_table_info(?) WHERE name = 'sum'", table).Next())
			database.Run(("ALTER TABLE " + table + " ADD COLUMN sum INTEGER").c_str());
}

// The old copy stays until the new one is whole.
void WriteCopy(const Database &database, const std::string &path)
{
	const std::string fresh = CopyPath(path) + ".new";
	fs::remove(fresh);
	Query(database, "VACUUM INTO ?", fresh).Run();
	fs::rename(fresh, CopyPath(path));
}

template<class Work>
void TryCopy(Work work)
{
	try {
		work();
	} catch(const std::runtime_error &error) {
		engine::LogWarning(std::string("The copy of the accounts stays as it was: ") + error.what());
	}
}

bool OpensSound(const std::string &path)
{
	if(fs::exists(path) && fs::is_empty(path) && fs::exists(CopyPath(path)))
		return false;
	try {
		Database database(path);
		database.Run(kTables);
		AddChecksums(database);
		CheckForDamage(database);
		TryCopy([&] { WriteCopy(database, path); });
		return true;
	} catch(const DatabaseError &error) {
		if(error.Why != Cause::Damaged)
			throw;
		engine::LogWarning(path + " is damaged: " + error.what());
		return false;
	}
}

void PutAside(const std::string &path)
{
	std::string aside = path + ".damaged";
	for(int number = 2; fs::exists(aside); number++)
		aside = path + ".damaged" + std::to_string(number);
	for(const char *part : {"", "-wal", "-shm"}) // whoever repairs it needs all of them
		if(fs::exists(path + part))
			fs::rename(path + part, aside + part);
}

engine::DateTime LastPlayed(const std::string &path)
{
	Database database(path);
	Query last(database, "SELECT max(json_extract(value, '$.LastSeen')) FROM records WHERE key = 'Ledger'");
	return last.Next() ? engine::DateTime::Parse(last.Text(0)) : engine::DateTime();
}

// The copy is made ready first: were the disk full, no file at all would look like a new beginning.
engine::DateTime GoOnFromCopy(const std::string &path)
{
	const std::string ready = path + ".new";
	const bool hasCopy = fs::exists(CopyPath(path));
	if(hasCopy)
		fs::copy_file(CopyPath(path), ready, fs::copy_options::overwrite_existing);
	PutAside(path);
	if(hasCopy) {
		fs::rename(ready, path);
		if(OpensSound(path))
			return LastPlayed(path);
		PutAside(path);
	}
	Database(path).Run(kTables);
	return {};
}

} // namespace

std::optional<engine::DateTime> PrepareAccountFile(const std::string &path)
{
	if(s_Disk == "damaged") {
		s_Disk = "on";
		LoseAPage(path);
	}
	const std::string folder = fs::path(path).parent_path();
	try {
		return OpensSound(path) ? std::nullopt : std::optional(GoOnFromCopy(path));
	} catch(const std::runtime_error &error) {
		engine::LogWarning(error.what());
		const auto *ofDatabase = dynamic_cast<const DatabaseError *>(&error);
		if(ofDatabase && ofDatabase->Why == Cause::Locked)
			throw std::runtime_error("Another program is holding the saved games in " + folder + ". Close it and start again.");
		throw std::runtime_error("The game can't save in " + folder + ". Is the disk full, or the folder write-protected?");
	}
}

void KeepSoundCopy(Database &database, const std::string &path)
{
	TryCopy([&] {
		CheckForDamage(database);
		WriteCopy(database, path);
	});
}

void CheckDiskSwitch()
{
	if(s_Disk == "full" || s_Disk == "locked")
		throw DatabaseError("the disk is " + s_Disk, s_Disk == "full" ? Cause::Unwritable : Cause::Locked);
}
