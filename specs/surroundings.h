#pragma once
// What a ship's numbers depend on outside the tables and records: the battle that runs, and the battle record
// that the loading manager holds. Whoever keeps them announces a source; each question answers "none" while
// there is no battle.

#include "core/records/enums.h"
#include "core/records/owned.h"

// The running battle as ship calculations see it.
class BattleView {
public:
	virtual float ScaleFactor() const = 0;
	virtual int MainGroupCount(ShipSlotStatus status) const = 0; // ships of the player's main group in that state
	virtual int EnemyCount(ShipSlotStatus status) const = 0;     // ships of all enemy groups in that state

protected:
	~BattleView() = default;
};
const BattleView *RunningBattle();
void SetRunningBattle(const BattleView *(*source)());

// The part of the battle hand-over record that ship calculations read: the mode and the player's fleet as it sails.
struct BattleInfo_Fleet {
	::BattleType BattleType = ::BattleType::None;
	Ref<::FleetData> FleetData;
	std::vector<Ref<PossessionShip>> FleetShipList; // by slot, empty where none sails
	std::vector<std::string> FleetSynergyList;
	std::vector<int> FleetSynergeStack;
	std::vector<std::string> FleetConsumableList;
	std::vector<int> FleetConsumableLevel;
};
const BattleInfo_Fleet *HeldBattle();
void SetHeldBattle(const BattleInfo_Fleet *(*source)());

// While one of these lives there is no battle: the back end calculates for an account, not for the screen.
class WithoutBattle {
public:
	WithoutBattle();
	~WithoutBattle();
	WithoutBattle(const WithoutBattle &) = delete;
	WithoutBattle &operator=(const WithoutBattle &) = delete;
};
