#pragma once
// One player as the embedded back end knows them: the records to work on, and beside them
// the texts that lie in the file, so that a change that went wrong can be undone.

#include "services/player_data.h"
#include "services/backend_client.h"

struct Account {
	PlayerRecords Records; // with the player's id, name and icon
	DataMap Stored;
	OrderedMap<int> Tallies; // see WriteCall
	std::string Session;     // of the sign-in that counts
	std::string Language;    // of the profile
	int ProfileVersion = 0;
	bool GoogleLinked = false;
	int CallVersion = 1; // rises with each batch of writes that was applied
	// The last of these batches with their answers: one that comes again is answered again and
	// not applied twice. Several may be on their way when the game pauses.
	std::vector<std::pair<std::string, std::string>> Answered;
	DateTime Told; // the newest time that the game's writes named; at first that of the sign-in
	// Modules that the player has and the game wasn't told of yet.
	::Records<ModernizationData> UnsentModules;

	const std::string &Id() const { return Records.m_PlayfabID; }
	// An account has its records from its set-up on; older ones are converted first.
	bool IsSetUp() const { return Stored.Contains("BuildingData"); }
	// Gives the account its first records, by key.
	void SetUp(const DataMap &records);
	void ReadStored();
};
