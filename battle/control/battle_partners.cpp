/*
 * Keeps each battle type's way back in a function's static table, which is ready even for
 * BattleReturn objects built before main.
 */
#include "battle/control/battle_partners.h"

namespace {

BattleReturn::Reopen &WayBack(BattleType type)
{
	static BattleReturn::Reopen ways[size_t(BattleType::PVE) + 1];
	return ways[size_t(type)];
}

} // namespace

BattleReturn::BattleReturn(std::initializer_list<BattleType> types, Reopen reopen)
{
	for(BattleType type : types)
		WayBack(type) = reopen;
}

BattleReturn::Reopen BattleReturn::Find(BattleType type) { return WayBack(type); }
