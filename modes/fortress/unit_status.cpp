#include "modes/fortress/unit_status.h"

#include <numeric>

#include "battle/control/battle_info_ingame.h"
#include "engine/data/copy.h"
#include "specs/calculate_ship.h"

RECORD_ENUM(MapUnitType, Base, Fortress, CoastGun, Radar, Airport, Drydock, Fleet, Torpedo, F, T, D)

namespace {

using Status = UnitSpecStatus_PVE;

constexpr int kFireDamage = 25;
constexpr float kFloodShare = 0.005f;
constexpr int kFighterSight = 5;
constexpr float kTorpedoForce = 13; // equal fleets of seven can stand two or three turns of torpedoes

template<class T>
T Sum(const std::vector<T> &values)
{
	return std::accumulate(values.begin(), values.end(), T(0));
}

float Share(float part, float whole) { return whole > 0 ? part / whole : 0; }

// Barrels and rate of fire both count by their square root.
template<class Guns>
float Barrels(const Guns &guns, size_t kind)
{
	return std::sqrt(float(guns.Barrel[kind] * guns.Turret[kind]));
}

template<class Guns>
float Rate(const Guns &guns, size_t kind)
{
	return std::sqrt(guns.RoundPerMin[kind]);
}

float Squared(int value) { return float(value) * float(value); }

// Near shells pass through without doing much; far ones have lost their force.
struct Band {
	float damage, penetration, flak;
};
Band BandOf(float distance)
{
	return distance < 2 ? Band{0.5f, 1, 1} : distance < 3 ? Band{1, 0.75f, 0.5f} : Band{0.75f, 0.5f, 0.25f};
}

} // namespace

// --- The blocks

void Status::UnitSpecStatus_Hull::SetData(const Ships &ships)
{
	for(const O_ShipSpecStatus *ship : ships) {
		const O_HullSpec &hull = ship->Hull;
		Survivability += hull.Survivability;
		Armor += hull.BeltArmor + hull.DeckArmor + hull.TurretArmor;
		Maneuverability += hull.Maneuverability;
		Deception += hull.Deception;
		TorpedoDefense += hull.TorpedoDefense;
		FireResistance += hull.FireResistance;
		FloodResistance += hull.FloodResistance;
		DamageControlPerSec += hull.DamageControlPerSec;
	}
	Survivability = RoundToInt(0.05f * float(Survivability));
	for(float *mean : {&Maneuverability, &TorpedoDefense, &FireResistance, &FloodResistance})
		*mean = Share(*mean, float(ships.size()));
	DamageControlPerSec = Share(DamageControlPerSec, float(2 * ships.size()));
}

void Status::UnitSpecStatus_Weapon_N::SetData_MainGun(const Ships &ships)
{
	*this = {};
	float armed = 0;
	for(const O_ShipSpecStatus *ship : ships) {
		const O_MainGunSpec &guns = ship->MainGun;
		if(!guns.UseCheck)
			continue;
		armed++;
		Range += guns.Range;
		FireChance += guns.FireChance;
		for(size_t k = 0; k < guns.Damage.size(); k++) {
			Damage.push_back(RoundToInt(Squared(guns.Damage[k]) * 0.0005f * Barrels(guns, k) * Rate(guns, k) * 0.02f));
			Penetration.push_back(RoundToInt(Squared(guns.Penetration[k]) * 0.0005f * Barrels(guns, k) * Rate(guns, k)));
		}
		Precision.insert(Precision.end(), guns.Precision.begin(), guns.Precision.end());
	}
	UseCheck = armed > 0;
	Range = Share(Range, armed);
	FireChance = Share(FireChance, 2 * armed);
}

void Status::UnitSpecStatus_Weapon_N::SetData_SecondaryGun(const Ships &ships)
{
	*this = {};
	float armed = 0;
	for(const O_ShipSpecStatus *ship : ships) {
		const O_SecondaryGunSpec &guns = ship->SecondaryGun;
		if(!guns.UseCheck)
			continue;
		armed++;
		Range += guns.Range;
		for(size_t k = 0; k < guns.Damage.size(); k++) {
			Damage.push_back(RoundToInt(Barrels(guns, k) * float(guns.Damage[k]) * Rate(guns, k) * 0.05f));
			Penetration.push_back(RoundToInt(Squared(guns.Penetration[k]) * 0.001f * Barrels(guns, k) * Rate(guns, k)));
			Accuracy.push_back(guns.Accuracy[k] * 0.01f);
		}
	}
	UseCheck = armed > 0;
	Range = Share(Range, armed);
}

int Status::UnitSpecStatus_Weapon_N::TotalDamage() const { return UseCheck ? Sum(Damage) : 0; }

void Status::UnitSpecStatus_Weapon::SetData_MainGun(const Ships &ships)
{
	UnitSpecStatus_Weapon_N guns;
	guns.SetData_MainGun(ships);
	UseCheck = guns.UseCheck;
	Range = guns.Range;
	Damage = Sum(guns.Damage);
	Penetration = Sum(guns.Penetration);
	Precision = Sum(guns.Precision);
	FireChance = guns.FireChance;
}

void Status::UnitSpecStatus_Weapon::SetData_AAGun(const Ships &ships)
{
	for(const O_ShipSpecStatus *ship : ships)
		if(const O_AAGunSpec &guns = ship->AAGun; guns.UseCheck) {
			UseCheck = true;
			Damage += RoundToInt(std::sqrt(guns.RoundPerMin) * float(guns.Damage) * (guns.Accuracy * 0.01f));
		}
}

void Status::UnitSpecStatus_Weapon::SetData_Torpedo(const Ships &ships)
{
	int armed = 0, kinds = 0;
	int64_t force = 0; // squares of a torpedo's damage outgrow an int
	for(const O_ShipSpecStatus *ship : ships) {
		const O_TorpedoSpec &tubes = ship->Torpedo;
		if(!tubes.UseCheck)
			continue;
		armed++;
		for(size_t k = 0; k < tubes.Damage.size(); k++, kinds++) {
			Capacity += tubes.Barrel[k] * tubes.Turret[k];
			force += std::llrint(Squared(tubes.Damage[k]) * Rate(tubes, k));
		}
		for(float speed : tubes.TorpedoSpeed)
			Speed += float(RoundToInt(speed));
		for(float range : tubes.Range)
			Range += float(RoundToInt(range));
		FloodChance += 2 * tubes.FloodChance;
	}
	UseCheck = kinds > 0;
	if(!UseCheck)
		return;
	Speed = Speed / float(kinds) * 0.3f * 0.01f;
	Range = Range / float(kinds) * 150 * 0.01f;
	Damage = RoundToInt(float(force / kinds) * 0.01f);
	FloodChance /= float(armed);
}

void Status::UnitSpecStatus_FlightDeck::SetData(const O_FlightDeckSpec &deck)
{
	UseCheck = true;
	HangarCapacity += deck.HangarCapacity;
	AirControlCapacity += deck.AirControlCapacity;
	TorpedoBomberSquadron += deck.TorpedoBomberSquadron;
	DiveBomberSquadron += deck.DiveBomberSquadron;
	FighterSquadron += deck.FighterSquadron;
	RearmamentPerMin += deck.RearmamentPerMin + 0.1f * deck.LaunchPerMin;
}

// --- Air groups

void Status::UnitSpecStatus_Aircraft::SetData(const O_AircraftSpecStatus &spec)
{
	SquadronCount = MaxSquadronCount = 1;
	Category = spec.Category;
	Survivability = MaxSurvivability = RoundToInt((0.01f * spec.Fuselage.Evasion + 1) * float(spec.Fuselage.Survivability));
	MaxSpeed = 0.01f * spec.Fuselage.MaxSpeed;
	if(Category == "T") {
		Damage = RoundToInt(float(spec.TorpedoBomber.Damage) * 0.1f);
		FloodChance = spec.TorpedoBomber.FloodChance;
	} else if(Category == "D") {
		Damage = RoundToInt(std::sqrt(spec.DiveBomber.Precision) * float(spec.DiveBomber.Damage) * 0.02f);
		FireChance = spec.DiveBomber.FireChance;
	} else {
		DetectRange = kFighterSight;
		Damage = RoundToInt(std::sqrt(spec.Fighter.RoundPerMin) * float(spec.Fighter.Damage) * spec.Fighter.Accuracy);
	}
}

void Status::UnitSpecStatus_Aircraft::SetLunch(int squadronCount)
{
	SquadronCount = MaxSquadronCount = squadronCount;
	MaxSurvivability = Survivability * SquadronCount;
}

void Status::UnitSpecStatus_Aircraft::AAGunHit(const UnitSpecStatus_PVE &shooter, float shootDis)
{
	if(shooter.AAGun.UseCheck)
		Lose(RoundToInt(float(shooter.AAGun.Damage) * BandOf(shootDis).flak));
}

// A group keeps all its squadrons for as long as it has any strength.
void Status::UnitSpecStatus_Aircraft::Lose(int damage)
{
	Survivability = std::max(0, Survivability - damage);
	SquadronCount = Survivability > 0 && MaxSurvivability > 0 ? MaxSquadronCount : 0;
}

// --- What changes

void Status::UnitSpecStatus_Current::Init(const UnitSpecStatus_PVE &unit)
{
	Survivability = unit.Hull.Survivability;
	Armor = unit.Hull.Armor;
	TorpedoCapacity = unit.Torpedo.Capacity;
	HangarCapacity = unit.FlightDeck.HangarCapacity;
	AirControlCapacity = unit.FlightDeck.AirControlCapacity;
	auto set = [this](float turnSpeed, int sight, int actions, int move, int reach) {
		TurnSpeed = turnSpeed, DetectRange = sight, ActionPoint = actions, MovePoint = move, MainGunPoint = reach;
	};
	switch(const int reach = RoundToInt(unit.MainGun.Range); unit.UnitType) {
	case MapUnitType::Fleet:
		return set(0.01f * unit.Hull.Maneuverability, 4, 3, 1, reach);
	case MapUnitType::Fortress:
		return set(0.3f, 5, 4, 0, reach);
	case MapUnitType::CoastGun:
		return set(0, 4, 2, 0, 3);
	case MapUnitType::Radar:
		return set(0, 5, 0, 0, 0);
	case MapUnitType::Airport:
		return set(0, 4, 0, 0, 0);
	default:
		return set(0, 0, 0, 0, 0);
	}
}

float Status::UnitSpecStatus_Current::GetTurnCount() const
{
	return TurnSpeed > 0 ? TurnDelay / GetTurnSpeed() : std::numeric_limits<float>::infinity();
}

float Status::UnitSpecStatus_Current::Delay_Refresh(float clock)
{
	TurnDelay -= GetTurnSpeed() * clock;
	if(TurnDelay > 0)
		return TurnDelay;
	TurnDelay += 1;
	return 0;
}

// The unit keeps the share of its ships' full strength that is still afloat. Every battle restores its armour.
void Status::UnitSpecStatus_Current::SetResult(const BattleOutcome &fleet, const UnitSpecStatus_PVE &unitStatus)
{
	float total = 0, remaining = 0;
	for(size_t slot = 0; slot < Live.size(); slot++) {
		const Ref<const O_CalculateShip> &ship = unitStatus.FleetStatus[slot];
		Live[slot] = ship && slot < fleet.size() && fleet[slot] > 0;
		total += ship ? float(ship->m_ShipSpecStatus->Hull.Survivability) : 0;
		remaining += Live[slot] ? float(fleet[slot]) : 0;
	}
	const int full = unitStatus.Hull.Survivability;
	Survivability = std::min(RoundToInt(Share(remaining * float(full), total)), full);
	Armor = unitStatus.Hull.Armor;
}

// --- The unit

Status::UnitSpecStatus_PVE(int playerNumber, int unitNumber, const PvpFleetInfo &fleetInfo, UnitSpecStatus_UnitType unitType)
    : UnitType(unitType), PlayerNumber(playerNumber), UnitNumber(unitNumber)
{
	SetFleetInfo(fleetInfo);
	for(const Ref<const O_CalculateShip> &ship : FleetStatus) {
		CurrentStatus.UnitID.push_back(ship ? ship->m_PossessionShip->InstanceId : "");
		CurrentStatus.Live.push_back(ship != nullptr);
	}
	const Ships ships = ShipsAfloat();
	Hull.SetData(ships);
	MainGun.SetData_MainGun(ships);
	AAGun.SetData_AAGun(ships);
	SetTorpedo(ships);
	MainGun_N.SetData_MainGun(ships);
	SecondaryGun_N.SetData_SecondaryGun(ships);
	SetCarriers();
	CurrentStatus.Init(*this);
	if(UnitType == MapUnitType::Base || UnitType == MapUnitType::Fortress || UnitType == MapUnitType::CoastGun)
		StripInstallation();
}

void Status::SetFleetInfo(const PvpFleetInfo &fleetInfo)
{
	FleetInfo = std::make_shared<PvpFleetInfo>(DeepCopy(fleetInfo));
	Records<PossessionShip> ships;
	for(int slot = 0; slot < int(FleetInfo->ShipInfo.size()); slot++)
		ships.push_back(FleetInfo->GetShip(slot));
	std::vector<std::string> synergies;
	std::vector<int> stacks;
	CountSynergies(ships, synergies, stacks);
	for(size_t slot = 0; slot < ships.size(); slot++) {
		const auto ship = ships[slot] ? std::make_shared<O_CalculateShip>() : nullptr;
		if(ship)
			ship->SetData(*FleetInfo, int(slot), synergies, stacks);
		FleetStatus.push_back(ship);
	}
}

// The formula squares a torpedo's damage, which grows with her ship's level as hulls do. Its root lets the level in once.
void Status::SetTorpedo(const Ships &ships)
{
	std::vector<O_ShipSpecStatus> tubes(ships.size());
	Ships scaled;
	for(size_t i = 0; i < ships.size(); i++) {
		tubes[i].Torpedo = ships[i]->Torpedo;
		for(int &damage : tubes[i].Torpedo.Damage)
			damage = RoundToInt(std::sqrt(kTorpedoForce * float(damage)));
		scaled.push_back(&tubes[i]);
	}
	Torpedo.SetData_Torpedo(scaled);
}

// The last squadron of each kind stands for all of that kind.
void Status::SetCarriers()
{
	for(const Ref<const O_CalculateShip> &ship : FleetStatus) {
		if(!ship || !ship->m_ShipSpecStatus->FlightDeck.UseCheck)
			continue;
		FlightDeck.SetData(ship->m_ShipSpecStatus->FlightDeck);
		for(const Ref<O_AircraftSpecStatus> &squadron : ship->m_SquadronSpecStatus)
			for(const auto &[category, group] : {std::pair("T", &TorpedoBomber), {"D", &DiveBomber}, {"F", &Fighter}})
				if(squadron && squadron->Category == category)
					group->SetData(*squadron);
	}
}

// Fortresses and coast guns keep their main guns, a base nothing.
void Status::StripInstallation()
{
	SecondaryGun_N.UseCheck = AAGun.UseCheck = Torpedo.UseCheck = FlightDeck.UseCheck = false;
	TorpedoBomber.Category = DiveBomber.Category = Fighter.Category = "";
	if(UnitType == MapUnitType::Base)
		MainGun.UseCheck = MainGun_N.UseCheck = false;
}

Status::Ships Status::ShipsAfloat() const
{
	Ships ships;
	for(size_t slot = 0; slot < FleetStatus.size(); slot++)
		if(CurrentStatus.Live[slot])
			ships.push_back(FleetStatus[slot]->m_ShipSpecStatus.get());
	return ships;
}

float Status::GetSurvivabilityRate(bool totalMode) const
{
	return Share(float(CurrentStatus.Survivability), float(Hull.Survivability + (totalMode ? Hull.Armor : 0)));
}

float Status::GetArmorRate(bool totalMode) const
{
	return Share(float(CurrentStatus.Armor), float(Hull.Armor + (totalMode ? Hull.Survivability : 0)));
}

void Status::SetSurvivability(int value)
{
	CurrentStatus.Survivability = std::clamp(CurrentStatus.Survivability + value, 0, Hull.Survivability);
}

void Status::SetArmor(int value) { CurrentStatus.Armor = std::clamp(CurrentStatus.Armor + value, 0, Hull.Armor); }

void Status::SetDebuff()
{
	const float now = World::Get().Clock.Time();
	if(CurrentStatus.Fire && FireInterval < now) {
		FireInterval = now + 1;
		SetSurvivability(-kFireDamage);
	}
	if(CurrentStatus.Flood && FloodInterval < now) {
		FloodInterval = now + 1;
		SetSurvivability(-RoundToInt(float(Hull.Survivability) * kFloodShare));
	}
}

std::string Status::GetName() const
{
	if(UnitType != MapUnitType::Fleet)
		return std::string(EnumName(UnitType)).substr(0, 2);
	return std::to_string(PlayerNumber == 0 ? FleetInfo->FleetNum + 1 : UnitNumber);
}

// --- Hits. A shell wears the armour down, and does the share of its damage by which it exceeds what was left of it.

void Status::MainGunHit(const UnitSpecStatus_PVE &shooter, float shootDis)
{
	const UnitSpecStatus_Weapon &guns = shooter.MainGun;
	if(!guns.UseCheck)
		return;
	const Band band = BandOf(shootDis);
	const float ratio = Hull.Deception > 0 ? guns.Precision / Hull.Deception : 1; // what stands on land deceives nobody
	const float penetration = float(guns.Penetration) * band.penetration * ratio, armor = float(GetArmor());
	if(penetration > armor)
		SetSurvivability(-RoundToInt(float(guns.Damage) * band.damage * ratio * ((penetration - armor) / penetration)));
	SetArmor(-RoundToInt(penetration));
}

void Status::SecondaryGunHit(const UnitSpecStatus_PVE &shooter, float shootDis)
{
	const UnitSpecStatus_Weapon_N &guns = shooter.SecondaryGun_N;
	const Band band = BandOf(shootDis);
	for(size_t i = 0; guns.UseCheck && i < guns.Damage.size(); i++) {
		const float penetration = band.penetration * guns.Accuracy[i] * float(guns.Penetration[i]), armor = float(GetArmor());
		if(penetration > armor)
			SetSurvivability(
			        -RoundToInt(band.damage * guns.Accuracy[i] * float(guns.Damage[i]) * ((penetration - armor) / penetration)));
		SetArmor(-RoundToInt(penetration));
	}
}

void Status::TorpedoHit(const UnitSpecStatus_PVE &shooter, int shootCount, float shootDis)
{
	if(!shooter.Torpedo.UseCheck)
		return;
	const float unprotected = Clamp01(1 - 0.01f * Hull.TorpedoDefense);
	const float force =
	        shootDis * 100 * 0.1f * 1.5f * 0.01f * float(shootCount) * Hull.DamageControlPerSec * float(shooter.Torpedo.Damage);
	SetSurvivability(-RoundToInt(std::min(unprotected * force, float(Hull.Survivability))));
}
