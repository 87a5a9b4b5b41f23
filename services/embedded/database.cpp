/*
 * Wraps SQLite so that failed calls throw a DatabaseError with a cause, on which callers base what
 * they do. A Query is prepared and bound as it is constructed, stepped by Next or Run, and
 * finalized at its end. A Transaction rolls back unless Commit succeeded. Queries and transactions
 * must end before their Database closes.
 */
#include "services/embedded/database.h"

#include <algorithm>

#include <sqlite3.h>

namespace {

DatabaseError::Cause CauseOf(int result)
{
	switch(result) {
	case SQLITE_BUSY:
	case SQLITE_LOCKED:
	case SQLITE_PROTOCOL:
		return DatabaseError::Cause::Locked;
	case SQLITE_NOTADB:
	case SQLITE_CORRUPT:
	case SQLITE_ERROR: // our own statements don't fit its tables
		return DatabaseError::Cause::Damaged;
	// A full disk, a read-only file and a broken constraint all end here.
	default:
		return DatabaseError::Cause::Unwritable;
	}
}

void Check(int result, sqlite3 *database, const char *what)
{
	// Row and done are how a step reports success. Without a handle the message comes from the
	// code alone.
	if(result != SQLITE_OK && result != SQLITE_DONE && result != SQLITE_ROW)
		throw DatabaseError(std::string(what) + ": " + (database ? sqlite3_errmsg(database) : sqlite3_errstr(result)),
		                    CauseOf(result));
}

// FNV-1a.
void Checksum(sqlite3_context *context, int count, sqlite3_value **values)
{
	uint64_t sum = 0xcbf29ce484222325;
	for(int i = 0; i < count; i++) {
		// Numbers are read as text, so 7 and "7" give the same sum; NULL adds nothing. The product
		// wraps at 64 bits by design.
		const unsigned char *text = sqlite3_value_text(values[i]);
		for(int place = 0, size = sqlite3_value_bytes(values[i]); place < size; place++)
			sum = (sum ^ text[place]) * 0x100000001b3;
	}
	sqlite3_result_int64(context, int64_t(sum));
}

} // namespace

Database::Database(const std::string &path)
{
	int result = sqlite3_open(path.c_str(), &m_Handle);
	try {
		Check(result, nullptr, path.c_str());
		SetPatience(kPatience);
		Check(sqlite3_create_function(m_Handle, "checksum", -1, SQLITE_UTF8, nullptr, Checksum, nullptr, nullptr), m_Handle,
		      "checksum");
		// With the write-ahead log a killed process loses nothing that was committed.
		Run("PRAGMA journal_mode = WAL");
		Run("PRAGMA synchronous = NORMAL");
		// SQLite has this off for each new connection, and deleting an account relies on it.
		Run("PRAGMA foreign_keys = ON");
	} catch(...) {
		// A constructor that throws gets no destructor call, and SQLite may give a handle even
		// when opening fails.
		sqlite3_close(m_Handle);
		throw;
	}
}

Database::~Database() { sqlite3_close(m_Handle); }

void Database::Run(const char *sql) { Check(sqlite3_exec(m_Handle, sql, nullptr, nullptr, nullptr), m_Handle, sql); }

// 0.25 becomes 250 milliseconds; zero means not to wait.
void Database::SetPatience(double seconds) { sqlite3_busy_timeout(m_Handle, std::max(0, int(seconds * 1000))); }

// The public constructor delegates to this one, so once it is done the destructor runs even if a
// Bind throws, and the statement is released.
Query::Query(const Database &database, const char *sql, std::nullptr_t) : m_Database(database.Get())
{
	Check(sqlite3_prepare_v2(m_Database, sql, -1, &m_Statement, nullptr), m_Database, sql);
}

Query::~Query() { sqlite3_finalize(m_Statement); }

void Query::Bind(int place, std::string_view text)
{
	// SQLite makes its own copy, since the text may be gone before the first step.
	Check(sqlite3_bind_text64(m_Statement, place, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8), m_Database, "bind");
}

void Query::Bind(int place, int64_t number) { Check(sqlite3_bind_int64(m_Statement, place, number), m_Database, "bind"); }

bool Query::Next()
{
	int result = sqlite3_step(m_Statement);
	Check(result, m_Database, sqlite3_sql(m_Statement));
	return result == SQLITE_ROW;
}

void Query::Run()
{
	while(Next())
		;
}

std::string Query::Text(int column) const
{
	// NULL, such as the name of an account without one, becomes an empty text.
	const void *text = sqlite3_column_text(m_Statement, column);
	return text ? std::string(static_cast<const char *>(text), size_t(sqlite3_column_bytes(m_Statement, column))) : std::string();
}

int64_t Query::Number(int column) const { return sqlite3_column_int64(m_Statement, column); }

// IMMEDIATE takes the write lock now, so a wait for another program happens here and not in the
// middle of the work.
Transaction::Transaction(Database &database) : m_Database(database) { m_Database.Run("BEGIN IMMEDIATE"); }

Transaction::~Transaction()
{
	// Calls SQLite directly, because Run could throw and a destructor must not.
	if(m_Open)
		sqlite3_exec(m_Database.Get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

void Transaction::Commit()
{
	// If this throws, m_Open stays true and the destructor rolls back.
	m_Database.Run("COMMIT");
	m_Open = false;
}
