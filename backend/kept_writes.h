#pragma once
// Writes that could not be stored before a sign-out stay with their account for as long as the game runs, and go
// first at its next sign-in.

#include "services/backend_client.h"

// Right after a sign-in, which tells how far the one before it came: an answer may be all that was lost.
void DropArrivedBatches(const std::string &account, const DataMap &signIn);
