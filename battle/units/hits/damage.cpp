// The last step of every hit, and the chance that it sets a ship on fire or floods her. She has at
// most one fire and one flooding at a time; further hits neither roll for them nor make them last.
#include "battle/control/battle_partners.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/battle_log.h"
#include "battle/units/hits/sea_mine.h"
#include "battle/units/ship/unit_control_ship.h"

namespace {

constexpr float kSpeedWhileFlooded = 50, kFireEffect = 25; // percent

// What each second costs a ship.
struct Toll {
	float floodShare; // of her full hit points
	int fire;         // beside her level
};
// Categories without a row of their own share the default one.
Toll TollOf(MainCategory category)
{
	switch(category) {
	case MainCategory::CV:
		return {0.0026f, 250};
	case MainCategory::BB:
		return {0.003f, 150};
	case MainCategory::CL:
		return {0.0025f, 100};
	case MainCategory::SS:
		return {0.05f, 10};
	default:
		return {0.0022f, 50};
	}
}

DebuffStatus &DebuffOf(UnitControl_Ship &ship, DebuffType type)
{
	// Whatever is not fire is taken for flooding, so the type has to be checked before this is
	// called.
	return type == DebuffType::Fire ? ship.m_DS_Fire : ship.m_DS_Flood;
}

bool CanCatch(UnitControl_Ship &ship, DebuffType type)
{
	// The type is tested first because DebuffOf would answer for any other type with the flooding
	// status. Units that are objects neither burn nor flood.
	return (type == DebuffType::Fire || type == DebuffType::Flood) && !ship.m_UnitControl->IsObject() &&
	       DebuffOf(ship, type).GetEndCheck();
}

// Flooding grows with the size of the ship and is rounded down: a BB of 40900 hit points loses 122
// a second. Fire ignores her size and adds a level instead: a BB at level 30 loses 150 + 30 = 180.
// The level is the unit's own if it is UnitControlable, otherwise that of its group.
int DamagePerSecond(const UnitControl_Ship &ship, DebuffType type)
{
	const UnitControl &unit = *ship.m_UnitControl;
	const Toll toll = TollOf(ship.m_MainCategory);
	if(type == DebuffType::Flood)
		return FloorToInt(toll.floodShare * float(unit.SurvivabilityMax));
	return toll.fire + (unit.UnitControlable ? unit.m_Level : ship.m_LegionGroupInfo->m_GroupInfo->Level);
}

// It lasts until her crew has it under control. False when it would do nothing.
bool Start(UnitControl_Ship &ship, DebuffType type, UnitControl *requester)
{
	// Rounding down can leave nothing for a small hull: a CL of 300 hit points gives 0.75, thus 0,
	// and no flooding starts.
	const int damage = DamagePerSecond(ship, type);
	if(damage < 1)
		return false;
	// The time is what it takes to work off 100 percent: at 2 a second it ends after 50 seconds.
	const float endTime = GameTime() + 100 / ship.m_SpecStatus->Hull.DamageControlPerSec;
	DebuffOf(ship, type)
	        .SetData(requester, 0, endTime, damage, damage, type == DebuffType::Fire ? kFireEffect : kSpeedWhileFlooded);
	return true;
}

// Chance and resistance are percentages: a chance of 10 against a resistance of 40 leaves 6, and a
// resistance of 100 leaves none. Start stands last because it changes the ship, so it runs only
// once the other tests have passed. True means that a fire or flooding has really begun, which
// callers rely on for their counts.
bool Roll(UnitControl_Ship &ship, DebuffType type, float chance, UnitControl *requester)
{
	const O_HullSpec &hull = ship.m_SpecStatus->Hull;
	const float resistance = type == DebuffType::Fire ? hull.FireResistance : hull.FloodResistance;
	return CanCatch(ship, type) && random::Range(0.f, 100.f) < chance * (1 - resistance * 0.01f) && Start(ship, type, requester);
}

} // namespace

void UnitControl_Ship::SetDamage(int damage, bool hitBelt, bool nearMiss, PierceStatus pierceStatus, bool moduleHit)
{
	UnitControl &unit = *m_UnitControl;
	// With m_IsSink off, a blow that would use up the remaining hit points is dropped whole, not
	// cut down to leave some.
	if(!Manager_Game::Instance()->m_EditControl.m_IsSink && damage >= unit.Survivability)
		return;
	damage = std::max(damage, 0);
	// unit.SetDamage has to stay the first operand: it deals the damage, while the interface only
	// shows it and may be absent.
	if(BattleInterface *interface = BattleInterface::Present(); unit.SetDamage(damage) && interface)
		interface->ShowDamage(unit, damage, hitBelt, nearMiss, pierceStatus, moduleHit);
	if(unit.Survivability == 0)
		SetDestroy();
}

void UnitControl_Ship::SetDamage(int damage) { SetDamage(damage, false, false, PierceStatus::Pierce, false); }

void UnitControl_Ship::SetDebuff_Normal(DebuffType type, UnitControl &requester)
{
	const O_ShipSpecStatus &spec = *requester.UC_Ship->m_SpecStatus;
	const bool isFire = type == DebuffType::Fire;
	BattleLog *log = requester.GetCommandedLog();
	// Roll comes before the test of the log, so an attacker without a log still starts the fire or
	// flooding; only the count is skipped.
	if(!Roll(*this, type, isFire ? spec.MainGun.FireChance : spec.Torpedo.FloodChance, &requester) || !log)
		return;
	if(isFire)
		log->SetMainGun_FireCount();
	else
		log->SetTorpedo_FloodCount();
}

void UnitControl_Ship::SetDebuff_Aircraft(DebuffType type, const UnitControl_Aircraft &requester)
{
	const O_AircraftSpecStatus &spec = *requester.m_SpecStatus;
	const float chance = type == DebuffType::Fire ? spec.DiveBomber.FireChance : spec.TorpedoBomber.FloodChance;
	// The carrier's unit is named as the source, not the aircraft.
	Roll(*this, type, chance, requester.m_MotherShip->m_UnitControl.get());
}

void UnitControl_Ship::SetDebuff_SeaMine(DebuffType type, const UnitControl_SeaMine &requester)
{
	// Mines only flood, and no unit is named as the source.
	if(type == DebuffType::Flood)
		Roll(*this, type, requester.GetFloodChance(), nullptr);
}

void UnitControl_Ship::SetDebuff_Citadel(UnitControl *requester)
{
	// There is no roll here: neither chance nor resistance counts, only whether she can be flooded
	// at all. The requester may be null, and then nothing is logged.
	if(!CanCatch(*this, DebuffType::Flood) || !Start(*this, DebuffType::Flood, requester))
		return;
	if(BattleLog *log = requester ? requester->GetCommandedLog() : nullptr)
		log->SetTorpedo_FloodCount();
}
