/*
 * Holds the records that calculations read and a battle that they can look up. A test first adds
 * types and other table rows, then ships and parts that refer to them by index, and may adjust a
 * row through the reference it gets back. The calculations are not handed the account, so it must
 * live as long as they run. TestBattle works the same way: creating one starts the fight for all
 * calculations, and destroying it ends the fight.
 */
#pragma once
// A small account for tests of calculations: one ship of each class with round numbers, and a table entry or an
// owned piece wherever a test wants one.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "specs/calculate_ship.h"
#include "specs/surroundings.h"

struct TestAccount {
	GameTables tables;
	PlayerRecords player;
	// Built from the two members above, so it has to be declared after them; it is also destroyed
	// before them.
	RecordsInForce inForce{tables, player};

	// The reference is to the shared object and not to the list's slot, so it stays good when the
	// list grows.
	template<class T>
	static T &Add(Records<T> &list, T record)
	{
		return *list.emplace_back(std::make_shared<T>(std::move(record)));
	}

	// A ship type with every block in use, each number 100 where nothing else is asked for.
	O_ShipSpecStatus &AddType(const std::string &index, const std::string &category)
	{
		UnitSpecStatus row;
		row.Index = index;
		row.Category = category;
		row.Grade = 3;
		row.Hull.Maneuverability = 30;
		row.Hull.Survivability = row.Hull.BeltArmor = row.Hull.DeckArmor = row.Hull.TurretArmor = 100;
		row.MainGun.Range = 10;
		row.MainGun.Size = {20};
		row.MainGun.Barrel = row.MainGun.Turret = {2};
		row.MainGun.RoundPerMin = {2};
		row.MainGun.Damage = row.MainGun.Penetration = row.MainGun.Precision = {100};
		row.AAGun = {3, 60, 100, 50, ""};
		if(category == "CV") {
			row.FlightDeck.HangarCapacity = 50;
			row.FlightDeck.AirControlCapacity = 5;
		}
		return Add(tables.ShipSpecStatusList, O_ShipSpecStatus(row, false, 1));
	}

	O_AircraftSpecStatus &AddAircraft(const std::string &index, const std::string &category)
	{
		UnitSpecStatus row;
		row.Index = index;
		row.Category = category;
		row.Grade = 3;
		row.Fuselage = {300, 1000, 10};
		(category == "F" ? row.Fighter.Damage : category == "T" ? row.TorpedoBomber.Damage : row.DiveBomber.Damage) = 1000;
		return Add(tables.AircraftSpecStatusList, O_AircraftSpecStatus(row, false, 1));
	}

	// The first name is made of the type's index alone, so two ships of one type share it.
	Ref<PossessionShip> AddShip(const std::string &index, int level = 1)
	{
		auto ship = std::make_shared<PossessionShip>("Ship_" + index, index, level);
		(ship->Category == "CV" ? player.CarrierList : player.ShipList).push_back(ship);
		return ship;
	}

	// A part, already in the ship's next free slot.
	void Equip(PossessionShip &ship, const std::string &block, const std::string &key, const std::string &calculate, float value)
	{
		PartStatus row;
		// The number is the table's size before the row is added, so the first part is Part_0 and
		// the next Part_1. The ship must still have an empty entry in EquipList for it.
		row.Index = "Part_" + std::to_string(tables.PartStatusList.size());
		row.Category = {block};
		row.Type = {key};
		row.Calculate = {calculate};
		row.Value = {value};
		row.IncreaseValue = {0};
		Add(tables.PartStatusList, O_PartStatus(row));
		PossessionPart part;
		part.Index = part.InstanceId = row.Index;
		part.Grade = 5;
		part.Level = 1;
		Add(player.PartList, part);
		*std::find(ship.EquipList.begin(), ship.EquipList.end(), "") = part.InstanceId;
	}

	// Returned rather than added, as camouflages, flags and signals share this row type and the
	// caller picks the list.
	static CamouflageStatus Paint(const std::string &index, const std::string &block, const std::string &key,
	                              const std::string &calculate, float value)
	{
		CamouflageStatus row;
		row.Index = index;
		row.Category = block;
		row.Type = key;
		row.Calculate = calculate;
		row.Value = value;
		return row;
	}
};

// A battle as calculations see it, while the object lives.
struct TestBattle final : BattleView, BattleInfo_Fleet {
	float scale = 1;
	int allies = 0, alliesSunk = 0, enemies = 0, enemiesSunk = 0;

	explicit TestBattle(::BattleType type)
	{
		BattleType = type;
		s_Current = this;
		// The installed functions outlive the battle; they read s_Current, so after the destructor
		// they answer null, which means no battle. One battle can be current at a time.
		SetRunningBattle([]() -> const BattleView * { return s_Current; });
		SetHeldBattle([]() -> const BattleInfo_Fleet * { return s_Current; });
	}
	~TestBattle() { s_Current = nullptr; }
	// A copy's destructor would clear s_Current while the first battle still runs.
	TestBattle(const TestBattle &) = delete;

	float ScaleFactor() const override { return scale; }
	int MainGroupCount(ShipSlotStatus status) const override { return status == ShipSlotStatus::Play ? allies : alliesSunk; }
	int EnemyCount(ShipSlotStatus status) const override { return status == ShipSlotStatus::Play ? enemies : enemiesSunk; }

private:
	static inline const TestBattle *s_Current = nullptr;
};
