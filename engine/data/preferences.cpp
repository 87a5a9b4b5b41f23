/*
 * Answers reads from a map in memory and sends each change to both the map and an SQLite table.
 * Every call goes through Opened(), which creates the Store at first use. Its constructor opens
 * the database, makes the table if there is none and loads all rows, so later reads do not touch
 * the file. When opening fails for good, the map still serves the run and each failed write is
 * logged.
 */
#include "engine/data/preferences.h"

#include <filesystem>
#include <map>
#include <memory>

#include <sqlite3.h>

#include "engine/core/log.h"
#include "engine/data/user_folder.h"

namespace engine {
namespace {

// All values are read once; changes go to the file at once.
class Store {
public:
	explicit Store(const std::string &folder) : Folder(folder)
	{
		int result = Open();
		// sqlite3_open does not read the file yet, so a foreign one is noticed only by the first
		// statements. Other results, such as a busy database, leave the file in place.
		if(result == SQLITE_NOTADB || result == SQLITE_CORRUPT || result == SQLITE_ERROR) {
			// A file that is none of ours, or broken: better new preferences than no game.
			LogError("The preferences could not be read and start anew; the old file is kept as preferences.broken.");
			PutAside();
			result = Open();
		}
		if(result != SQLITE_OK)
			LogError("The preferences in " + folder + " cannot be used: " + sqlite3_errmsg(m_Database));
	}
	~Store() { sqlite3_close(m_Database); }
	Store(const Store &) = delete;

	void Write(std::string_view key, std::string_view value)
	{
		Values[std::string(key)] = value;
		Run("INSERT INTO preferences VALUES(?1, ?2) ON CONFLICT(key) DO UPDATE SET value = ?2", {key, value});
	}
	void Remove(std::string_view key)
	{
		if(auto found = Values.find(key); found != Values.end())
			Values.erase(found);
		Run("DELETE FROM preferences WHERE key = ?1", {key});
	}
	void Clear()
	{
		Values.clear();
		Run("DELETE FROM preferences", {});
	}

	const std::string Folder;
	std::map<std::string, std::string, std::less<>> Values;

private:
	std::string Path() const { return Folder + "/preferences.db"; }

	void PutAside()
	{
		// Closed before the rename, or the connection would go on holding the old file.
		sqlite3_close(m_Database);
		m_Database = nullptr;
		std::error_code error;
		std::filesystem::rename(Path(), Folder + "/preferences.broken", error);
		// A leftover log of the old database must not be taken for one of the new file, which has
		// the same name.
		for(const char *log : {"-wal", "-shm"})
			std::filesystem::remove(Path() + log, error);
	}

	int Open()
	{
		if(int result = sqlite3_open(Path().c_str(), &m_Database); result != SQLITE_OK)
			return result;
		// Sign-ins leave traces here that are nobody else's business.
		std::error_code error;
		// Done before WAL starts, because SQLite gives the -wal and -shm files the permissions of
		// the database.
		std::filesystem::permissions(Path(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, error);
		sqlite3_busy_timeout(m_Database, 2000);
		const char *prepare = "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
		                      "CREATE TABLE IF NOT EXISTS preferences(key TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID";
		auto keep = [](void *values, int, char **columns, char **) {
			static_cast<Store *>(values)->Values[columns[0]] = columns[1];
			return 0;
		};
		int result = sqlite3_exec(m_Database, prepare, nullptr, nullptr, nullptr);
		if(result == SQLITE_OK)
			result = sqlite3_exec(m_Database, "SELECT key, value FROM preferences", keep, this, nullptr);
		return result;
	}

	void Run(const char *sql, std::initializer_list<std::string_view> values)
	{
		sqlite3_stmt *statement = nullptr;
		int result = sqlite3_prepare_v2(m_Database, sql, -1, &statement, nullptr);
		int place = 0;
		// SQLITE_STATIC makes no copy: the views must outlive the statement, which ends in this
		// call. Places count from 1.
		for(std::string_view value : values)
			sqlite3_bind_text(statement, ++place, value.data(), int(value.size()), SQLITE_STATIC);
		if(result == SQLITE_OK)
			result = sqlite3_step(statement);
		// The statements return no rows, so one step finishes them with SQLITE_DONE.
		if(result != SQLITE_DONE)
			LogError(std::string("A preference was not saved: ") + sqlite3_errmsg(m_Database));
		sqlite3_finalize(statement);
	}

	sqlite3 *m_Database = nullptr;
};

// A run that changes its user folder, as tests do, goes over to the file there.
Store &Opened()
{
	static std::unique_ptr<Store> store;
	// References from here last until the user folder changes, as the old store is then destroyed.
	if(!store || store->Folder != UserFolder())
		store = std::make_unique<Store>(UserFolder());
	return *store;
}

} // namespace

bool Preferences::Has(std::string_view key) { return Opened().Values.contains(key); }

std::string Preferences::GetText(std::string_view key, std::string_view fallback)
{
	const auto &values = Opened().Values;
	auto found = values.find(key);
	return found == values.end() ? std::string(fallback) : found->second;
}

void Preferences::Set(std::string_view key, std::string_view value) { Opened().Write(key, value); }
void Preferences::Remove(std::string_view key) { Opened().Remove(key); }
void Preferences::Clear() { Opened().Clear(); }

} // namespace engine
