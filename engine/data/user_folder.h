#pragma once
// Where the game keeps what belongs to its user: preferences, the embedded back end's
// accounts, logs. A folder in the user's home unless a run names another: tests always do.

#include <string>

namespace engine {

// Exists when it is asked for. Without a trailing "/".
const std::string &UserFolder();
void SetUserFolder(std::string folder);

} // namespace engine
