#pragma once
// The file of accounts through what happens to a computer. It is checked when the game starts and when it ends, and
// a copy of the last sound one lies beside it. A damaged one is put aside, never to be overwritten, and the game
// goes on from the copy.
//
// The switch "disk" brings the faults about: "full", "locked", and before the next start "damaged" (a page is lost) or
// "outdated" (a field is of another type than this version's).

#include <optional>

#include "engine/data/datetime.h"
#include "services/embedded/database.h"

// Leaves a sound file with all its tables at that path. When it had to be replaced, answers when its copy was last
// played, zero for no copy. Throws a sentence for the player where accounts can't be kept.
std::optional<engine::DateTime> PrepareAccountFile(const std::string &path);
void KeepSoundCopy(Database &database, const std::string &path); // unless it is damaged, or there is no room
// One more copy, which is never overwritten. Answers with its name.
std::string KeepBesideAccounts(const std::string &path);
void CheckDiskSwitch(); // throws as a write would
