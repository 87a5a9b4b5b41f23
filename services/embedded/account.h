#pragma once
// One player as the embedded back end knows them: the records to work on, and beside them
// the texts that lie in the file, so that a change that went wrong can be undone.

#include "services/player_data.h"
#include "services/backend_client.h"

// What the back end notes of an account for itself.
struct Ledger {
	int LastBatch = 0; // of the sign-in that counts
	DateTime Told;     // the newest time that the game's writes named
	int Played = 0;    // seconds of the last sign-in, which PlayTime doesn't hold yet
	// See wrong_clock.h.
	DateTime LastSeen;
	DateTime SetBackFrom, SetBackTo;
};

struct Account {
	PlayerRecords Records; // with the player's id, name and icon
	DataMap Stored;
	std::vector<std::string> Misfits; // what of it this version's records can't hold
	OrderedMap<int> Tallies;          // see WriteCall
	::Ledger Ledger;
	DateTime SignedIn;
	std::string Session;  // of the sign-in that counts
	std::string Language; // of the profile
	int ProfileVersion = 0;
	bool GoogleLinked = false;
	int CallVersion = 1; // rises with each batch of writes that was applied
	// The last of these batches with their answers: one that comes again is answered again and
	// not applied twice. Several may be on their way when the game pauses.
	std::vector<std::pair<int, std::string>> Answered;
	// Modules that the player has and the game wasn't told of yet.
	::Records<ModernizationData> UnsentModules;

	const std::string &Id() const { return Records.m_PlayfabID; }
	// An account has its records from its set-up on; older ones are converted first.
	bool IsSetUp() const { return Stored.Contains("BuildingData"); }
	// Gives the account its first records, by key.
	void SetUp(const DataMap &records);
	PlayerRecords ReadRecords(std::vector<std::string> *misfits = nullptr) const; // from the stored texts
	void ReadStored();
};
