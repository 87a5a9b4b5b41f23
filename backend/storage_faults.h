#pragma once
// What the player is told when the accounts can't be stored, or were damaged.

#include "core/game.h"
#include "services/backend_client.h"

// The error popup with the cause. False, and nothing is shown, for any other error.
bool TellOfStorageFault(const ServiceError &error);
// After a sign-in that found the file of accounts replaced, or a part of the account unreadable; ends when the player
// has read it.
Routine TellOfMendedAccounts(DataMap signIn);
