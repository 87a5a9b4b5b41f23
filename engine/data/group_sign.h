#pragma once
// What stands between the thousands of a number (format.h): a comma, until the game names a sign of its own.

namespace engine {

// Asked for each number, since the player's language can change at any time.
void SetGroupSign(const char *(*sign)());

} // namespace engine
