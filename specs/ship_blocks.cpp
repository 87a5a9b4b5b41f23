// The blocks of a ship's specification: what they take from the table, how they grow and how they enter a scene.

#include "specs/ship_spec.h"

#include "specs/surroundings.h"

namespace {

// Growth with completeness and level: the base grows with the stars, the increase comes in over a hundred levels.
void Grow(int &value, int increase, float levelFactor, float completenessFactor)
{
	// The result replaces the base, so a second call would grow the grown value. A base of 1000
	// with an increase of 500, completeness 1.5 and level factor 0.5 becomes 1500 + 250 = 1750;
	// fractions are cut downwards.
	value = FloorToInt(float(value) * completenessFactor + float(increase) * levelFactor);
}
void Grow(std::vector<int> &values, const std::vector<int> &increases, float levelFactor, float completenessFactor)
{
	// Needs an increase for every value. Both lists come from TakeMounted with the same sizes, so
	// they have the same length.
	for(size_t i = 0; i < values.size(); i++)
		Grow(values[i], increases[i], levelFactor, completenessFactor);
}

void KilometresToScene(float &range, float scaleFactor)
{
	// Kilometres to metres, then to scene units: 15 km at a scale of 0.5 becomes 7500.
	range *= 1000;
	range *= scaleFactor;
}

// Table rows mark an empty gun slot with size 0; the working copy has only guns that are there.
template<class To, class From>
void TakeMounted(std::vector<To> &to, const std::vector<From> &from, const std::vector<float> &size)
{
	// The loop runs over the sizes, not over the list it copies, so all lists of a weapon end up
	// equally long and one index means the same gun in each. Sizes {380, 0, 150} with a list {a,
	// b} give {a, default}: the second slot is empty, and the third has no entry of its own.
	for(size_t i = 0; i < size.size(); i++)
		if(size[i] != 0)
			to.push_back(i < from.size() ? To(from[i]) : To());
}

// What each class gains with every level; classes not named gain nothing.
struct GainPerLevel {
	float CV, BB, CL, DD;
	float Of(std::string_view category) const
	{
		// Codes are compared whole, so submarines and auxiliaries end at 0.
		return category == "CV" ? CV : category == "BB" ? BB : category == "CL" ? CL : category == "DD" ? DD : 0;
	}
};
// At level 100 a battleship has gained 30, a carrier 15.
constexpr GainPerLevel kTorpedoDefenseGain{0.15f, 0.3f, 0.25f, 0.2f};
// Carriers are named here with 0, which has the same effect as not being named.
constexpr GainPerLevel kPrecisionGain{0, 0.075f, 0.05f, 0.025f};

} // namespace

// --- Hull

O_HullSpec::O_HullSpec(const HullSpec &origin)
    : Length(origin.Length), Beam(origin.Beam), Draft(origin.Draft), Maneuverability(origin.Maneuverability),
      Acceleration(origin.Acceleration), RudderSpeed(origin.RudderSpeed), Survivability(origin.Survivability),
      SurvivabilityIncrease(origin.SurvivabilityIncrease), Armor(origin.Armor), BeltArmor(origin.BeltArmor),
      BeltArmorIncrease(origin.BeltArmorIncrease), DeckArmor(origin.DeckArmor), DeckArmorIncrease(origin.DeckArmorIncrease),
      TurretArmor(origin.TurretArmor), TurretArmorIncrease(origin.TurretArmorIncrease), TorpedoDefense(origin.TorpedoDefense),
      Deception(origin.Deception), FireResistance(origin.FireResistance), FloodResistance(origin.FloodResistance),
      DamageControlPerSec(origin.DamageControlPerSec), DepthCharger(origin.DepthCharger),
      DetectableRange(float(origin.DetectableRange)), EffectResourceIndex(origin.EffectResourceIndex)
{
	if(Maneuverability == 0)
		Acceleration = RudderSpeed = 0; // what does not move does not turn either
}

void O_HullSpec::SetLevelCompletenessValue(float levelFactor, float completenessFactor)
{
	// Armor itself stays as the table has it; only belt, deck and turrets grow.
	Grow(Survivability, SurvivabilityIncrease, levelFactor, completenessFactor);
	Grow(BeltArmor, BeltArmorIncrease, levelFactor, completenessFactor);
	Grow(DeckArmor, DeckArmorIncrease, levelFactor, completenessFactor);
	Grow(TurretArmor, TurretArmorIncrease, levelFactor, completenessFactor);
}

void O_HullSpec::SetCategoryLevelValue(std::string_view category, int level)
{
	// Counts the level itself, not the steps above the first, so level 1 already brings one gain:
	// a battleship of level 10 gets 3. It adds to what is there, so a second call would add again.
	TorpedoDefense += float(level) * kTorpedoDefenseGain.Of(category);
}

// Everything is multiplied in place, so a hull may go through this once only. Afterwards lengths,
// speed and ranges are in scene units, while survivability and armor keep their table numbers.
void O_HullSpec::SetGame(float scaleFactor)
{
	Length *= scaleFactor;
	Beam *= scaleFactor;
	Draft *= scaleFactor;
	RudderSpeed *= 1.5f;
	// Speed goes from knots to metres per second to scene units, after a raise by half: 30 in the
	// table moves like 45 knots. RudderSpeed gets the same raise but no conversion.
	Maneuverability *= 1.5f;
	Maneuverability *= kKnotToMetrePerSecond;
	Maneuverability *= scaleFactor;
	Acceleration *= scaleFactor;
	// Scaled as it stands, without the step from kilometres that DetectableRange takes.
	Deception *= scaleFactor;
	KilometresToScene(DetectableRange, scaleFactor);
}

StatTable O_HullSpec::Stats()
{
	// "Armor" reads a value of its own, but a buff on it strengthens belt, deck and turrets.
	static const Stat stats[] = {FOR_EACH(STAT, O_HullSpec, Maneuverability, Acceleration, RudderSpeed, Survivability, BeltArmor,
	                                      DeckArmor, TurretArmor, TorpedoDefense, Deception, FireResistance, FloodResistance,
	                                      DamageControlPerSec, DepthCharger, DetectableRange) Stat{
	        "Armor",
	        STAT_NUMBER(O_HullSpec, Armor),
	        {STAT_NUMBER(O_HullSpec, BeltArmor), STAT_NUMBER(O_HullSpec, DeckArmor), STAT_NUMBER(O_HullSpec, TurretArmor)}}};
	// The table is built on the first call and shared by all hulls: it names members of the class,
	// not the values of one ship.
	return stats;
}

// --- Main gun

O_MainGunSpec::O_MainGunSpec(const MainGunSpec &origin)
    : Range(origin.Range), RotationSpeed(origin.TurnSpeed), Info(origin.Info), FireChance(origin.FireChance)
{
	// The filter is the table's own Size throughout. The member Size has lost its empty slots
	// after this line, so its indexes no longer fit the other lists of the row.
	TakeMounted(Size, origin.Size, origin.Size);
	TakeMounted(Barrel, origin.Barrel, origin.Size);
	TakeMounted(Turret, origin.Turret, origin.Size);
	TakeMounted(TurretAngle, origin.TurretAngle, origin.Size);
	TakeMounted(RoundPerMin, origin.RoundPerMin, origin.Size);
	TakeMounted(ResourceIndex, origin.ResourceIndex, origin.Size);
	TakeMounted(EffectResourceIndex, origin.EffectResourceIndex, origin.Size);
	TakeMounted(Damage, origin.Damage, origin.Size);
	TakeMounted(DamageIncrease, origin.DamageIncrease, origin.Size);
	TakeMounted(Penetration, origin.Penetration, origin.Size);
	TakeMounted(PenetrationIncrease, origin.PenetrationIncrease, origin.Size);
	TakeMounted(PenetrationRate, origin.PenetrationRate, origin.Size);
	TakeMounted(FuseRate, origin.FuseRate, origin.Size);
	TakeMounted(Precision, origin.Precision, origin.Size);
	TakeMounted(MaxFallAngle, origin.MaxFallAngle, origin.Size);
	// A row whose sizes are all 0 leaves no gun, and the weapon counts as not fitted. The other
	// lists are then empty too, so this must be asked before taking element 0.
	UseCheck = !Size.empty();
}

void O_MainGunSpec::SetLevelCompletenessValue(float levelFactor, float completenessFactor)
{
	// Rates, precision and reload don't grow here; precision has its own gain by class.
	Grow(Damage, DamageIncrease, levelFactor, completenessFactor);
	Grow(Penetration, PenetrationIncrease, levelFactor, completenessFactor);
}

void O_MainGunSpec::SetCategoryLevelValue(std::string_view category, int level)
{
	// Every gun gets the same gain: 7.5 for a battleship of level 100, nothing for a carrier.
	for(float &precision : Precision)
		precision += float(level) * kPrecisionGain.Of(category);
}

void O_MainGunSpec::SetGame(float scaleFactor)
{
	// One range serves all main guns, unlike torpedoes, where each mount has its own. It is in
	// kilometres until this call.
	if(UseCheck)
		KilometresToScene(Range, scaleFactor);
}

// gunType is an index into the mounted guns, not a slot of the table row, and must be below the
// size of Precision.
float O_MainGunSpec::GetPrecisionRange(int gunType) const { return ScatterRadius(Precision[size_t(gunType)]); }

StatTable O_MainGunSpec::Stats()
{
	// CriticalBonus, NearDamage and NonPierce are stats like the others, though the constructor
	// takes nothing for them from the table row.
	static const Stat stats[] = {FOR_EACH(STAT, O_MainGunSpec, Range, RotationSpeed, RoundPerMin, Damage, Penetration,
	                                      PenetrationRate, FuseRate, Precision, MaxFallAngle, FireChance, CriticalBonus,
	                                      NearDamage, NonPierce)};
	return stats;
}

// --- Secondary gun

O_SecondaryGunSpec::O_SecondaryGunSpec(const SecondaryGunSpec &origin) : Range(origin.Range), Info(origin.Info)
{
	// Filtered by the table's sizes as for the main gun, so the lists stay in step with each
	// other.
	TakeMounted(Size, origin.Size, origin.Size);
	TakeMounted(Barrel, origin.Barrel, origin.Size);
	TakeMounted(Turret, origin.Turret, origin.Size);
	TakeMounted(RoundPerMin, origin.RoundPerMin, origin.Size);
	TakeMounted(EffectResourceIndex, origin.EffectResourceIndex, origin.Size);
	TakeMounted(Damage, origin.Damage, origin.Size);
	TakeMounted(DamageIncrease, origin.DamageIncrease, origin.Size);
	TakeMounted(Penetration, origin.Penetration, origin.Size);
	TakeMounted(PenetrationIncrease, origin.PenetrationIncrease, origin.Size);
	TakeMounted(FuseRate, origin.FuseRate, origin.Size);
	TakeMounted(Accuracy, origin.Accuracy, origin.Size);
	UseCheck = !Size.empty();
}

void O_SecondaryGunSpec::SetLevelCompletenessValue(float levelFactor, float completenessFactor)
{
	// Only damage and penetration grow. Accuracy gets no gain by class, unlike the main gun's
	// precision.
	Grow(Damage, DamageIncrease, levelFactor, completenessFactor);
	Grow(Penetration, PenetrationIncrease, levelFactor, completenessFactor);
}

void O_SecondaryGunSpec::SetGame(float scaleFactor)
{
	if(UseCheck)
		KilometresToScene(Range, scaleFactor);
}

StatTable O_SecondaryGunSpec::Stats()
{
	// A stat must be named here to be in the table that is handed out; Size, Barrel and Turret are
	// not.
	static const Stat stats[] = {FOR_EACH(STAT, O_SecondaryGunSpec, Range, RoundPerMin, Damage, Penetration, FuseRate, Accuracy)};
	return stats;
}

// --- Torpedo

O_TorpedoSpec::O_TorpedoSpec(const TorpedoSpec &origin) : Info(origin.Info), FloodChance(origin.FloodChance)
{
	// Range and speed are lists here, one entry for each mount. Those who want a single number
	// take the first, which exists only while UseCheck is set.
	TakeMounted(Size, origin.Size, origin.Size);
	TakeMounted(Barrel, origin.Barrel, origin.Size);
	TakeMounted(Turret, origin.Turret, origin.Size);
	TakeMounted(ShootAngle, origin.ShootAngle, origin.Size);
	TakeMounted(RoundPerMin, origin.RoundPerMin, origin.Size);
	TakeMounted(ResourceIndex, origin.ResourceIndex, origin.Size);
	TakeMounted(EffectResourceIndex, origin.EffectResourceIndex, origin.Size);
	TakeMounted(Damage, origin.Damage, origin.Size);
	TakeMounted(DamageIncrease, origin.DamageIncrease, origin.Size);
	TakeMounted(Range, origin.Range, origin.Size);
	TakeMounted(TorpedoSpeed, origin.TorpedoSpeed, origin.Size);
	UseCheck = !Size.empty();
}

void O_TorpedoSpec::SetLevelCompletenessValue(float levelFactor, float completenessFactor)
{
	// Torpedoes have no penetration, so damage alone grows.
	Grow(Damage, DamageIncrease, levelFactor, completenessFactor);
}

void O_TorpedoSpec::SetGame(float scaleFactor)
{
	// No question of UseCheck is needed, since without tubes both lists are empty. Speed is
	// converted from knots as for the hull, but without its raise by half.
	for(float &speed : TorpedoSpeed) {
		speed *= kKnotToMetrePerSecond;
		speed *= scaleFactor;
	}
	for(float &range : Range)
		KilometresToScene(range, scaleFactor);
}

StatTable O_TorpedoSpec::Stats()
{
	static const Stat stats[] = {FOR_EACH(STAT, O_TorpedoSpec, RoundPerMin, Damage, Range, TorpedoSpeed, FloodChance)};
	return stats;
}

// --- Anti-air gun

O_AAGunSpec::O_AAGunSpec(const AAGunSpec &origin)
    : Range(origin.Range), RoundPerMin(origin.RoundPerMin), Damage(origin.Damage), Accuracy(origin.Accuracy),
      EffectResourceIndex(origin.EffectResourceIndex), UseCheck(origin.Range > 0)
{}

void O_AAGunSpec::SetLevelValue(int level)
{
	// Level works here as one factor on the whole damage, without an increase from the table or
	// any completeness. The result is rounded down and stored, so a second call would apply the
	// factor again.
	if(UseCheck)
		Damage = FloorToInt(AirLevelFactor(level) * float(Damage));
}

void O_AAGunSpec::SetGame(float scaleFactor)
{
	// UseCheck was set from Range when the block was built and is not worked out again, so a later
	// change of Range doesn't switch the weapon on or off.
	if(UseCheck)
		KilometresToScene(Range, scaleFactor);
}

StatTable O_AAGunSpec::Stats()
{
	static const Stat stats[] = {FOR_EACH(STAT, O_AAGunSpec, Range, RoundPerMin, Damage, Accuracy)};
	return stats;
}

// --- Depth charge

O_DepthChargeSpec::O_DepthChargeSpec(const DepthChargeSpec &origin)
    : Range(origin.Range), RoundPerMin(origin.RoundPerMin), Damage(origin.Damage),
      EffectResourceIndex(origin.EffectResourceIndex), UseCheck(origin.Range > 0)
{}

void O_DepthChargeSpec::SetGame(float scaleFactor)
{
	// The range is all that changes; damage and rate are the same in port and in a scene.
	if(UseCheck)
		KilometresToScene(Range, scaleFactor);
}

StatTable O_DepthChargeSpec::Stats()
{
	static const Stat stats[] = {FOR_EACH(STAT, O_DepthChargeSpec, Range, RoundPerMin, Damage)};
	return stats;
}

// --- Flight deck

O_FlightDeckSpec::O_FlightDeckSpec(const FlightDeckSpec &origin)
    : HangarCapacity(origin.HangarCapacity), AirControlCapacity(origin.AirControlCapacity),
      FighterSquadron(origin.FighterSquadron), TorpedoBomberSquadron(origin.TorpedoBomberSquadron),
      DiveBomberSquadron(origin.DiveBomberSquadron), LaunchPerMin(origin.LaunchPerMin), RearmamentPerMin(origin.RearmamentPerMin),
      Range(origin.Range), Aircraft(origin.Aircraft), UseCheck(origin.HangarCapacity > 0)
{}

StatTable O_FlightDeckSpec::Stats()
{
	// Range and Aircraft are carried by the block but are not among its stats.
	static const Stat stats[] = {FOR_EACH(STAT, O_FlightDeckSpec, HangarCapacity, AirControlCapacity, FighterSquadron,
	                                      TorpedoBomberSquadron, DiveBomberSquadron, LaunchPerMin, RearmamentPerMin)};
	return stats;
}
