/*
 * Keeps the two announced sources and asks them anew at each question, unless a WithoutBattle is
 * alive.
 */
#include "specs/surroundings.h"

namespace {

const BattleView *(*s_RunningBattle)() = nullptr;
const BattleInfo_Fleet *(*s_HeldBattle)() = nullptr;
// A count rather than a flag, so that when guards are nested the battle stays hidden until the
// last one ends.
int s_WithoutBattle = 0;

} // namespace

const BattleView *RunningBattle() { return s_RunningBattle && s_WithoutBattle == 0 ? s_RunningBattle() : nullptr; }
const BattleInfo_Fleet *HeldBattle() { return s_HeldBattle && s_WithoutBattle == 0 ? s_HeldBattle() : nullptr; }

void SetRunningBattle(const BattleView *(*source)()) { s_RunningBattle = source; }
void SetHeldBattle(const BattleInfo_Fleet *(*source)()) { s_HeldBattle = source; }

WithoutBattle::WithoutBattle() { s_WithoutBattle++; }
WithoutBattle::~WithoutBattle() { s_WithoutBattle--; }
