#pragma once
// Rules of the account: what the next level needs, the points of limited-time events, and ids for what is new.

#include "core/game.h"

namespace StaticFunction {

int GetAccountRequireExp(int Level);

// Credits what the player did ("Use_Manual", "Factory_Steel") to the events that run, and clears away those that are over.
void EventPointCalculate(const std::string &Type, int Count, DateTime utcNow = World::Get().Clock.UtcNow());

// A new identifier that none of the player's ships, parts or crews bears; `Type` is "Ship", "Part" or "Crew".
std::string GenerateGUID(std::string_view Type);

} // namespace StaticFunction
