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
	bool IsAnswered = false;
	int Attempts = 0;
	std::string Request; // as it left: sent again it is the same, so that the back end knows it
	// The player's records as the back end has them once this call is answered. Whatever
	// changed since is laid over the records that the answer brings.
	Ref<PlayerRecords> Known;
	Records<SendData> Writes; // of "ServerCall"
};
