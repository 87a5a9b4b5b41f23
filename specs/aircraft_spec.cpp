/*
 * Turns an aircraft's table values into those that she flies and fights with. The constructors
 * copy the table, SetLevelValue raises survivability and damage, SetHullStress scales damage, and
 * SetGame converts speeds and ranges to the scale of the world. The steps change the values in
 * place, so running one twice applies its factor twice. A fresh copy of the table row is the way
 * back.
 */
#include "specs/aircraft_spec.h"

#include "core/texts/texts.h"

namespace {

struct Handling {
	float pitch, pitchInverse, roll, yaw;
};
constexpr Handling kFighterHandling{110, 20, 360, 60};
constexpr Handling kTorpedoHandling{80, 40, 260, 40};
constexpr Handling kDiveHandling{90, 30, 300, 50};
constexpr Handling kHeavyHandling{50, 10, 150, 30};

// Null for a category without handling of its own; the caller then leaves its fields alone.
const Handling *HandlingOf(std::string_view category)
{
	if(category == "F")
		return &kFighterHandling;
	if(category == "T")
		return &kTorpedoHandling;
	if(category == "D")
		return &kDiveHandling;
	if(category == "FB" || category == "SC" || category == "AGR")
		return &kHeavyHandling;
	return nullptr;
}

// Rounds down once, after both factors are applied. Damage 105 with a level factor of 1.1 and a
// rate of 1 gives 115.5, so 115.
int Levelled(int damage, int level, float rate) { return FloorToInt(AirLevelFactor(level) * float(damage) * rate); }

} // namespace

// --- Airframe

O_FuselageSpec::O_FuselageSpec(const FuselageSpec &origin)
    : MaxSpeed(origin.MaxSpeed), Survivability(origin.Survivability), Evasion(origin.Evasion)
{}

void O_FuselageSpec::SetLevelValue(int level, float rate) { Survivability = Levelled(Survivability, level, rate); }

void O_FuselageSpec::SetGame(float scaleFactor)
{
	// Aircraft fly at one and a half times their table speed: 200 counts as 300 before the unit
	// and the scale are applied.
	MaxSpeed *= 1.5f;
	MaxSpeed *= kKnotToMetrePerSecond;
	MaxSpeed *= scaleFactor;
}

void O_FuselageSpec::SetActionStatus(std::string_view category)
{
	m_Gravity = 10;
	// These derive from MaxSpeed, so it has to be converted before. With 100 the minimum is 60,
	// the cruise 100 and the top 150; acceleration is half the upper gap, 25, and deceleration the
	// whole lower gap, 40.
	m_MinSpeed = MaxSpeed * 0.6f;
	m_CruiseSpeed = MaxSpeed;
	m_MaxSpeed = MaxSpeed * 1.5f;
	m_Accel = (m_MaxSpeed - m_CruiseSpeed) * 0.5f;
	m_Decel = m_CruiseSpeed - m_MinSpeed;
	if(const Handling *handling = HandlingOf(category)) {
		m_PitchSpeed = handling->pitch;
		m_PitchInverseSpeed = handling->pitchInverse;
		m_RollSpeed = handling->roll;
		m_YawSpeed = handling->yaw;
		m_BalanceAccel = m_RollSpeed;
	}
}

StatTable O_FuselageSpec::Stats()
{
	static const Stat stats[] = {FOR_EACH(STAT, O_FuselageSpec, MaxSpeed, Survivability, Evasion)};
	return stats;
}

// --- Weapons

O_FighterSpec::O_FighterSpec(const FighterSpec &origin)
    : Damage(origin.Damage), RoundPerMin(origin.RoundPerMin), Accuracy(origin.Accuracy), UseCheck(origin.Damage > 0)
{}

void O_FighterSpec::SetLevelValue(int level, float rate)
{
	// UseCheck was fixed at construction from the table damage, so a weapon that the aircraft
	// lacks stays at its table value and isn't scaled.
	if(UseCheck)
		Damage = Levelled(Damage, level, rate);
}

StatTable O_FighterSpec::Stats()
{
	static const Stat stats[] = {FOR_EACH(STAT, O_FighterSpec, Damage, RoundPerMin, Accuracy)};
	return stats;
}

O_TorpedoBomberSpec::O_TorpedoBomberSpec(const TorpedoBomberSpec &origin)
    : Damage(origin.Damage), Range(origin.Range), TorpedoSpeed(origin.TorpedoSpeed), FloodChance(origin.FloodChance),
      UseCheck(origin.Damage > 0)
{}

void O_TorpedoBomberSpec::SetLevelValue(int level, float rate)
{
	if(UseCheck)
		Damage = Levelled(Damage, level, rate);
}

void O_TorpedoBomberSpec::SetGame(float scaleFactor)
{
	if(!UseCheck)
		return;
	// A table range of 3 becomes 3000 before scaling. The torpedo's speed doesn't get the extra
	// half that the airframe's gets.
	Range = Range * 1000 * scaleFactor;
	TorpedoSpeed = TorpedoSpeed * kKnotToMetrePerSecond * scaleFactor;
}

StatTable O_TorpedoBomberSpec::Stats()
{
	static const Stat stats[] = {FOR_EACH(STAT, O_TorpedoBomberSpec, Damage, Range, TorpedoSpeed, FloodChance)};
	return stats;
}

template<class Block>
void BombSpec<Block>::SetLevelValue(int level, float rate)
{
	if(!UseCheck)
		return;
	Damage = Levelled(Damage, level, rate);
	// Penetration grows with the level alone. The rate, which comes from the carrier's grade,
	// raises damage only.
	Penetration = std::floor(AirLevelFactor(level) * Penetration);
}

template<class Block>
StatTable BombSpec<Block>::Stats()
{
	static const Stat stats[] = {FOR_EACH(STAT, Block, Damage, Penetration, Precision, FireChance)};
	return stats;
}

// The members of the template are defined in this file, so other files can link them only for the
// blocks instantiated here. A further kind of bomb needs its own line.
template struct BombSpec<O_DiveBomberSpec>;
template struct BombSpec<O_BomberSpec>;

// --- The aircraft

O_AircraftSpecStatus::O_AircraftSpecStatus(const UnitSpecStatus &origin, bool localizeSet, int sortOrder)
    : Dictionary(origin.Dictionary), Premium(origin.Premium), Category(origin.Category), SubCategory(origin.SubCategory),
      Country(origin.Country), NameIndex(origin.NameIndex), DescriptionIndex(origin.DescriptionIndex), Index(origin.Index),
      Grade(origin.Grade), SortOrder(sortOrder), ResourceIndex(origin.ResourceIndex), InfoResourceIndex(origin.InfoResourceIndex),
      ObjectResourceIndex(origin.ObjectResourceIndex), Fuselage(origin.Fuselage), Fighter(origin.Fighter),
      TorpedoBomber(origin.TorpedoBomber), DiveBomber(origin.DiveBomber), Bomber(origin.FlatBomber)
{
	// Without localizeSet no text is looked up, but the indexes are copied all the same, so the
	// texts can still be found later.
	if(localizeSet) {
		Name = LocalizingText(NameIndex);
		Description = LocalizingText(DescriptionIndex);
	}
}

StatBlocks O_AircraftSpecStatus::Blocks()
{
	static const StatBlock blocks[] = {
	        FOR_EACH(STAT_BLOCK, O_AircraftSpecStatus, Fuselage, Fighter, TorpedoBomber, DiveBomber, Bomber)};
	return blocks;
}

void O_AircraftSpecStatus::SetLevelValue(int level, int motherShipGrade)
{
	// Better carriers train better crews.
	float survivabilityRate = 1, damageRate = 1;
	// Grade 1 and below leave both rates at 1. For grade 5, grade is 4: survivability gets 1 +
	// 0.01 * 16 = 1.16 and damage 1 + 0.01 * 8 = 1.08, so survivability gains faster.
	if(motherShipGrade > 1) {
		float grade = float(motherShipGrade - 1);
		survivabilityRate = 1 + 0.01f * grade * grade;
		damageRate = 1 + 0.01f * std::pow(grade, 1.5f);
	}
	Fuselage.SetLevelValue(level, survivabilityRate);
	Fighter.SetLevelValue(level, damageRate);
	TorpedoBomber.SetLevelValue(level, damageRate);
	DiveBomber.SetLevelValue(level, damageRate);
	// Level bombers strike with their table damage.
}

void O_AircraftSpecStatus::SetHullStress(float value)
{
	// Rounds to the nearest number where levels round down: damage 101 at 0.75 gives 75.75, so 76.
	// Because of the rounding, stress applied before the level can give another result than after
	// it. Level bombers are left out here as well.
	auto strain = [&](auto &block) {
		if(block.UseCheck)
			block.Damage = RoundToInt(float(block.Damage) * value);
	};
	strain(Fighter);
	strain(TorpedoBomber);
	strain(DiveBomber);
}

void O_AircraftSpecStatus::SetGame(float scaleFactor)
{
	// The airframe's speed is converted first because SetActionStatus derives the flight limits
	// from it. In the other order they would be in table units.
	Fuselage.SetGame(scaleFactor);
	TorpedoBomber.SetGame(scaleFactor);
	Fuselage.SetActionStatus(Category);
}

std::string O_AircraftSpecStatus::GetTypeName() const
{
	// Categories such as "FB", "SC" and "AGR" fall through to the last name, and so does an
	// unknown one.
	return Category == "F" ? "Fighter" : Category == "T" ? "Torpedo" : Category == "D" ? "Dive" : "Extra";
}

std::string O_AircraftSpecStatus::GetTypeIcon() const
{
	return Category == "F"   ? "Icon_Aircraft_FA"
	       : Category == "T" ? "Icon_Aircraft_TB"
	       : Category == "D" ? "Icon_Aircraft_DB"
	                         : "Icon_Aircraft_Common";
}

std::string O_AircraftSpecStatus::GetTypeIngameIcon() const
{
	// The last choice is the same icon as outside the battle; it has no "Ingame" form here.
	return Category == "F"   ? "Icon_Aircraft_Ingame_FA"
	       : Category == "T" ? "Icon_Aircraft_Ingame_TB"
	       : Category == "D" ? "Icon_Aircraft_Ingame_DB"
	                         : "Icon_Aircraft_Common";
}
