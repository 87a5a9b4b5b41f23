#pragma once

#include "core/records/player_records.h"

// One call of a cloud function, from the moment it is asked for until its end is known.
struct QueuedFunction {
	std::string Name;
	std::string Parameter;  // JSON object, or empty; not of "ServerCall", whose writes go instead
	bool FailLoop = false;  // sent again until it succeeds; its caller asks for the end
	bool IsCounted = false; // among the calls under way
	bool IsSent = false;    // its answer is awaited
	bool IsHeld = false;    // waits for the player or for the next batch
	bool IsKept = false;    // from an earlier sign-in: the records are read after its answer
	bool IsAnswered = false;
	bool MetStorageFault = false; // at the last attempt
	int Attempts = 0;
	int Number = 0; // among the calls of this sign-in; by it the back end knows a batch that comes again
	// The player's records as the back end has them once this call is answered. Whatever
	// changed since is laid over the records that the answer brings.
	Ref<PlayerRecords> Known;
	Records<SendData> Writes; // of "ServerCall"
};

// The back end is being asked for the new day's limits and boost.
bool IsDayTurning(const Records<QueuedFunction> &queue);
