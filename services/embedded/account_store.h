#pragma once
// The file that holds all accounts. Each request is one transaction: after a kill at any
// moment the file is sound and holds whatever was answered.

#include <chrono>
#include <optional>

#include "services/embedded/account.h"
#include "services/embedded/account_file.h"
#include "services/embedded/database.h"
#include "services/embedded/ranked_cards.h"

// A typed name as names are compared: capitals don't matter, nor do blanks around it, which nobody sees.
std::string PlainName(std::string_view typed);

class AccountStore {
public:
	explicit AccountStore(const std::string &path);
	~AccountStore();
	// Once after the file was found damaged: see PrepareAccountFile.
	std::optional<DateTime> TakeRestored() { return std::exchange(m_Restored, std::nullopt); }
	// Before an account with misfits is saved: answers with the name of a file that keeps all as it was.
	std::string KeepAsItWas() { return KeepBesideAccounts(m_Path); }

	Transaction Begin();
	// For another program's lock, in all transactions from now on together. Without, each waits for a moment.
	void SetPatience(std::optional<double> seconds);
	// Within a transaction: what was changed since the mark is undone, and the mark stays.
	void Mark() { m_Database.Run("SAVEPOINT mark"); }
	void UndoToMark() { m_Database.Run("ROLLBACK TO mark"); }

	// The account that a way of signing in leads to; empty when there is none.
	std::string Find(SignInMethod method, const std::string &credential);
	void Link(const std::string &account, SignInMethod method, const std::string &credential);
	void Create(Account &account, SignInMethod method, const std::string &credential);
	void Delete(const std::string &account);

	Account Load(const std::string &id);
	// Writes the records that differ from the stored texts.
	void SaveRecords(Account &account);
	void SaveState(const Account &account); // everything else about the account
	// False when another player bears the name.
	bool Rename(Account &account, const std::string &name);
	// A new sign-in ends the one before it, on whatever device that was.
	void StartSession(Account &account);
	bool IsCurrent(const Account &account);

	RankedCards Ranked() { return RankedCards(m_Database); }

	// A write that this version doesn't know, for one that does.
	void Keep(const Account &account, const SendData &write, DateTime now);

private:
	const std::string m_Path;
	std::optional<DateTime> m_Restored;
	Database m_Database;
	std::optional<std::chrono::steady_clock::time_point> m_PatienceEnds; // the game's clock stands while it waits
};
