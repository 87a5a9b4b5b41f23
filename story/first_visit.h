#pragma once
// A screen's own tutorial, for the player who comes to it for the first time.

#include <string>

namespace FirstVisit {

// Starts it, unless it was completed, the port's lessons haven't begun, or the lobby's tutorials are switched off.
void Tutorial(const std::string &index);

} // namespace FirstVisit
