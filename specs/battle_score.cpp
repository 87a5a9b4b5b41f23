/*
 * Turns a ship's finished stats into whole scores from 0 to 100 and keeps no state between calls.
 * Gun, speed, torpedo and aircraft scores add up capped shares, so excess in one stat cannot make
 * up for a lack in another; durability and anti-aircraft scores cap the total alone. Weapons and
 * decks that are not in use add nothing.
 */
#include "specs/battle_score.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"

namespace {

// What a stat adds: its part of the value that earns the full share, never more than that.
float Share(float value, float full) { return Clamp01(value / full); }

int Finish(float score) { return std::clamp(RoundToInt(score), 0, 100); }

// All barrels of all kinds of gun firing once.
template<class Guns>
float Broadside(const Guns &guns)
{
	// The product is taken in 64 bits, because damage times barrels times turrets can outgrow an
	// int.
	float total = 0;
	for(size_t i = 0; i < guns.Size.size(); i++)
		total += float(int64_t(guns.Damage[i]) * guns.Barrel[i] * guns.Turret[i]);
	return total;
}

} // namespace

int CalBattleScore::Score_Durability(const O_ShipSpecStatus &spec)
{
	const O_HullSpec &hull = spec.Hull;
	// These terms have no cap of their own. Survivability 50000, armour 900 in all and defences of
	// 50 in all give 0.5 each, so 1.5 * 100 / 3 scores 50.
	float score = float(hull.Survivability) / 100000;
	score += float(hull.BeltArmor + hull.DeckArmor + hull.TurretArmor) / 1800;
	score += (hull.TorpedoDefense + hull.FireResistance + hull.FloodResistance + hull.DamageControlPerSec) / 100;
	return Finish(score * 100 / 3);
}

int CalBattleScore::Score_Gun(const O_ShipSpecStatus &spec)
{
	float score = 0;
	if(const O_MainGunSpec &gun = spec.MainGun; gun.UseCheck)
		score += (Share(Broadside(gun), 150000) + Share(gun.RoundPerMin[0], 20) + Share(float(gun.Penetration[0]), 500) +
		          Share(gun.Range, 5) + Share(gun.Precision[0], 50) + Share(gun.FireChance, 25)) *
		         100 / 6;
	// Secondary guns add up to 20 points on top of the main guns' 100; Finish cuts off the excess.
	if(const O_SecondaryGunSpec &gun = spec.SecondaryGun; gun.UseCheck)
		score += (Share(float(gun.Damage[0]), 2000) + Share(gun.RoundPerMin[0], 20) + Share(float(gun.Penetration[0]), 250) +
		          Share(gun.Range, 3) + Share(gun.Accuracy[0], 40)) *
		         100 / 5 * 0.2f;
	return Finish(score);
}

int CalBattleScore::Score_Speed(const O_ShipSpecStatus &spec)
{
	return Finish((Share(spec.Hull.Maneuverability, 150) + Share(spec.Hull.Deception, 250) * 0.5f) * 100 * 0.35f);
}

int CalBattleScore::Score_Torpedo(const O_ShipSpecStatus &spec)
{
	const O_TorpedoSpec &torpedo = spec.Torpedo;
	if(!torpedo.UseCheck)
		return 0;
	return Finish((Share(Broadside(torpedo), 400000) + Share(torpedo.RoundPerMin[0], 2) +
	               Share(torpedo.Range[0] * torpedo.TorpedoSpeed[0], 5 * 250) + Share(torpedo.FloodChance, 50)) *
	              100 * 0.25f);
}

int CalBattleScore::Score_Aircraft(const O_ShipSpecStatus &spec, const std::vector<Ref<O_AircraftSpecStatus>> &squadrons)
{
	const O_FlightDeckSpec &deck = spec.FlightDeck;
	if(!deck.UseCheck)
		return 0;
	int tier = 0;
	for(const auto &squadron : squadrons)
		tier += squadron->Grade;
	// Whole-number average: grades 3, 4 and 4 count as 11 / 3 = 3. Without squadrons the division
	// is skipped.
	if(!squadrons.empty())
		tier /= int(squadrons.size());
	int groups = deck.FighterSquadron + deck.TorpedoBomberSquadron + deck.DiveBomberSquadron;
	return Finish((Share(float(deck.HangarCapacity), 100) + Share(float(deck.AirControlCapacity), 5) +
	               Share(deck.LaunchPerMin, 20) + Share(deck.RearmamentPerMin, 4) + Share(float(tier), 5) +
	               Share(float(groups), 7)) *
	              100 / 6);
}

int CalBattleScore::Score_AA(const O_ShipSpecStatus &spec, int level)
{
	const O_AAGunSpec &gun = spec.AAGun;
	if(!gun.UseCheck)
		return 0;
	// The damage is the catalogue's: level counts once, for the whole score.
	const auto &entry = FindIndex(Tables().ShipSpecStatusList, spec.Index);
	// A ship that the table lacks falls back on its own damage.
	float shares = float(entry ? entry->AAGun.Damage : gun.Damage) / 500 + gun.RoundPerMin / 50 + gun.Range / 3;
	return Finish(float(level) / 100 * ((shares + gun.Accuracy / 50) * 100 * 0.25f));
}
