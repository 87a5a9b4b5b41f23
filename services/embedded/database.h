#pragma once
// SQLite with lifetimes: a statement that fails throws, a transaction that isn't committed is undone.

#include <stdexcept>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

struct DatabaseError : std::runtime_error {
	enum class Cause {
		Unwritable, // the disk is full, or the folder protected
		Locked,     // by another program
		Damaged     // the file is not what it should be, and will not get better
	};
	DatabaseError(const std::string &message, Cause why) : std::runtime_error(message), Why(why) {}
	Cause Why;
};

constexpr double kPatience = 2; // seconds: another start of the game may be writing

// Beside SQL's own functions it knows checksum(a, b, ...), a number that changes with any byte of its arguments.
class Database {
public:
	explicit Database(const std::string &path);
	~Database();
	Database(const Database &) = delete;

	void Run(const char *sql);
	void SetPatience(double seconds); // of each statement that meets another program's lock
	sqlite3 *Get() const { return m_Handle; }

private:
	sqlite3 *m_Handle = nullptr;
};

// One run of one statement:
//     Query query(database, "SELECT name FROM accounts WHERE id = ?", id);
//     while(query.Next()) names.push_back(query.Text(0));
class Query {
public:
	template<class... Values>
	Query(const Database &database, const char *sql, const Values &...values) : Query(database, sql, nullptr)
	{
		int place = 0;
		(Bind(++place, values), ...);
	}
	~Query();
	Query(const Query &) = delete;

	bool Next(); // false after the last row
	void Run();  // for what answers nothing
	std::string Text(int column) const;
	int64_t Number(int column) const;

private:
	Query(const Database &database, const char *sql, std::nullptr_t);
	void Bind(int place, std::string_view text);
	void Bind(int place, int64_t number);
	void Bind(int place, int number) { Bind(place, int64_t(number)); }

	sqlite3 *m_Database;
	sqlite3_stmt *m_Statement = nullptr;
};

class Transaction {
public:
	explicit Transaction(Database &database);
	~Transaction();
	Transaction(const Transaction &) = delete;
	void Commit();

private:
	Database &m_Database;
	bool m_Open = true;
};
