/*
 * Opens the file of accounts at the start, adds missing tables and columns, searches it for damage
 * and, when it is sound, copies it to the same path plus ".copy". A damaged file, or one without
 * accounts while the copy has some, moves aside; the copy takes its place after the same checks,
 * and failing that an empty file does. The cause in a DatabaseError decides the way: Damaged leads
 * to the replacement, the others end as a sentence for the player.
 */
#include "services/embedded/account_file.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <utility>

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

// "full" and "locked" stay in force, while PrepareAccountFile sets "damaged" and "outdated" back
// to "on" as it carries them out.
std::string s_Disk = "on";
const ServiceSwitch disk("disk", [](std::string_view setting) {
	constexpr std::string_view kSettings[] = {"on", "full", "locked", "damaged", "outdated"};
	if(std::find(std::begin(kSettings), std::end(kSettings), setting) == std::end(kSettings))
		return false;
	s_Disk = setting;
	return true;
});

// Overwrites bytes 4096 to 8191 with zeros. Opening for reading and writing doesn't create a file,
// so a missing one stays missing.
void LoseAPage(const std::string &path)
{
	constexpr size_t kPage = 4096;
	std::fstream(path, std::ios::in | std::ios::out | std::ios::binary).seekp(kPage) << std::string(kPage, '\0');
}

void ChangeAType(const std::string &path)
{
	// The sums are made anew, so the search for damage passes and the wrong type shows only when
	// the record is read.
	Database(path).Run("UPDATE records SET value = json_set(value, '$.PlayTime', 'long') WHERE key = 'PlayerData';"
	                   "UPDATE records SET sum = checksum(account, key, value)");
}

std::string CopyPath(const std::string &path) { return path + ".copy"; }

void CheckForDamage(const Database &database)
{
	// The last search never gives a row, but it can't be prepared when a column of accounts is
	// missing, and that error counts as damage too. A row whose sum is NULL passes, because a
	// comparison with NULL isn't true.
	for(const char *search : kSearchesForDamage)
		if(Query(database, search).Next())
			throw DatabaseError(search, Cause::Damaged);
}

// The rows of a file from before there were checksums stay without.
void AddChecksums(Database &database)
{
	// CREATE TABLE IF NOT EXISTS leaves an old table as it is, so the column is added here. It
	// comes last, where the inserts without column names expect it.
	for(const std::string table : {"identities", "records"})
		if(!Query(database, "SELECT 1 FROM pragma_table_info(?) WHERE name = 'sum'", table).Next())
			database.Run(("ALTER TABLE " + table + " ADD COLUMN sum INTEGER").c_str());
}

// What lies there stays until the copy is whole.
void CopyTo(const std::string &place, const Database &database)
{
	// VACUUM INTO refuses a file that has content, so what an interrupted run left is removed
	// first. The rename then replaces the old copy in one step.
	const std::string fresh = place + ".new";
	fs::remove(fresh);
	Query(database, "VACUUM INTO ?", fresh).Run();
	fs::rename(fresh, place);
}

bool HoldsAccounts(const Database &database) { return Query(database, "SELECT 1 FROM accounts").Next(); }

bool HoldsAccounts(const std::string &path)
{
	// Opening would create a missing file, so that case is answered before.
	if(!fs::exists(path) || fs::is_empty(path))
		return false;
	Database database(path);
	return Query(database, "SELECT 1 FROM sqlite_master WHERE name = 'accounts'").Next() && HoldsAccounts(database);
}

// One without accounts is worth nothing, and may stand before a copy that has them.
void WriteCopy(const Database &database, const std::string &path)
{
	if(HoldsAccounts(database))
		CopyTo(CopyPath(path), database);
}

template<class Work>
void TryCopy(Work work)
{
	// Errors of the database and of the file system both derive from runtime_error. They end in
	// the log, so a copy that fails stops neither the start nor the end of the game.
	try {
		work();
	} catch(const std::runtime_error &error) {
		engine::LogWarning(std::string("The copy of the accounts stays as it was: ") + error.what());
	}
}

// Nobody deletes the last account without beginning another: a file with none has lost what its copy holds.
bool OpensSound(const std::string &path)
{
	try {
		// The copy is opened only when the file has no accounts. If neither has any, this is a
		// first start and goes on below.
		if(!HoldsAccounts(path) && HoldsAccounts(CopyPath(path)))
			return false;
		Database database(path);
		database.Run(kTables);
		AddChecksums(database);
		// Tables and columns must be there before this, since a search that meets a missing one
		// fails as damage. The copy is written only after it, or damage would spread to the copy.
		CheckForDamage(database);
		TryCopy([&] { WriteCopy(database, path); });
		return true;
	} catch(const DatabaseError &error) {
		// A locked file or a full disk says nothing about the content, so the file must not be put
		// aside for it.
		if(error.Why != Cause::Damaged)
			throw;
		engine::LogWarning(path + " is damaged: " + error.what());
		return false;
	}
}

constexpr const char *kParts[] = {"", "-wal", "-shm"}; // whoever repairs a file needs all of them

// With "x.damaged" taken it tries "x.damaged2", then "x.damaged3". A name counts as taken even if
// only its "-wal" or "-shm" exists, so no earlier file gets mixed with this one.
std::string FreePlace(const std::string &path)
{
	auto isTaken = [](const std::string &place) {
		return std::any_of(std::begin(kParts), std::end(kParts), [&](const char *part) { return fs::exists(place + part); });
	};
	std::string place = path;
	for(int number = 2; isTaken(place); number++)
		place = path + std::to_string(number);
	return place;
}

void PutAside(const std::string &path)
{
	// All parts move under one name. A "-wal" left behind could be taken for that of the next file
	// at this path.
	const std::string aside = FreePlace(path + ".damaged");
	for(const char *part : kParts)
		if(fs::exists(path + part))
			fs::rename(path + part, aside + part);
}

engine::DateTime LastPlayed(const std::string &path)
{
	Database database(path);
	// max gives one row even without any ledger; its text is then empty.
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
		// The copy goes through the same checks as any file. If it fails them it is put aside too,
		// under the next free name, and an empty file follows.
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
	// The exchange sets the switch back before the fault is brought about, so it strikes once.
	if(s_Disk == "damaged" || s_Disk == "outdated")
		(std::exchange(s_Disk, "on") == "damaged" ? LoseAPage : ChangeAType)(path);
	const std::string folder = fs::path(path).parent_path();
	try {
		return OpensSound(path) ? std::nullopt : std::optional(GoOnFromCopy(path));
	} catch(const std::runtime_error &error) {
		engine::LogWarning(error.what());
		// Errors of the file system carry no cause and get the second sentence, as do all causes
		// but Locked.
		const auto *ofDatabase = dynamic_cast<const DatabaseError *>(&error);
		if(ofDatabase && ofDatabase->Why == Cause::Locked)
			throw std::runtime_error("Another program is holding the saved games in " + folder + ". Close it and start again.");
		throw std::runtime_error("The game can't save in " + folder + ". Is the disk full, or the folder write-protected?");
	}
}

void KeepSoundCopy(Database &database, const std::string &path)
{
	// Damage throws before anything is written, so the copy from an earlier sound state survives.
	TryCopy([&] {
		CheckForDamage(database);
		WriteCopy(database, path);
	});
}

std::string KeepBesideAccounts(const std::string &path)
{
	const std::string place = FreePlace(path + ".unread");
	// A connection of its own sees only what is committed, so changes of a transaction still open
	// elsewhere don't get into this copy.
	CopyTo(place, Database(path));
	return fs::path(place).filename();
}

void CheckDiskSwitch()
{
	// The other settings pass, since they act on the file before it is opened.
	if(s_Disk == "full" || s_Disk == "locked")
		throw DatabaseError("the disk is " + s_Disk, s_Disk == "full" ? Cause::Unwritable : Cause::Locked);
}
