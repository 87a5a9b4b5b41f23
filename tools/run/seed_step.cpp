// For a journey that leans on what the computer chooses, whatever the game has drawn before:
//
//     seed 3                         chance begins anew from that number

#include "core/game.h"
#include "engine/journey/player.h"

namespace {

const JourneyStep seed("seed", 1, 1,
                       [](JourneyPlayer &, const JourneyWords &words) { random::Seed(unsigned(ToNumber(words[0]))); });

} // namespace
