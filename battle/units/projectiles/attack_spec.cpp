#include "battle/units/projectiles/attack_spec.h"

#include "battle/units/battle_space.h"
#include "specs/aircraft_spec.h"
#include "specs/ship_spec.h"

namespace {

constexpr float kBombFuse = 10000; // a bomb that pierces goes off inside

// How much thicker a plate is for a shot that comes in at that angle from its normal; 0 for one that only grazes it.
float ArmorRate(float angle) { return angle == 90 ? 0 : 1 / std::cos(angle * kDegToRad); }

} // namespace

void AttackSpec::SetData(const O_MainGunSpec &gun, int gunType, Vec3 shootPoint, Vec3 targetPoint)
{
	const size_t kind = size_t(gunType);
	m_Damage = gun.Damage[kind];
	m_FuseRate = gun.FuseRate[kind];
	m_CriticalBonus = gun.CriticalBonus;
	m_NearDamage = gun.NearDamage;
	m_NonPierce = gun.NonPierce;

	const float rangeRate = gun.Range > 0 ? glm::length(Level(targetPoint - shootPoint)) / gun.Range : 0;
	const float penetration = float(gun.Penetration[kind]), penetrationRate = gun.PenetrationRate[kind];
	m_FallAngle = rangeRate * gun.MaxFallAngle[kind];
	m_BeltPenetration = penetration * (penetrationRate + 1 - rangeRate);
	m_DeckPenetration = penetration * penetrationRate * rangeRate;
	m_BeltArmorRate = ArmorRate(m_FallAngle);
	m_DeckArmorRate = ArmorRate(90 - m_FallAngle);
}

void AttackSpec::SetData(const O_DiveBomberSpec &bomb)
{
	m_Damage = bomb.Damage;
	m_FuseRate = kBombFuse;
	m_FallAngle = 90;
	m_DeckPenetration = bomb.Penetration;
	m_DeckArmorRate = 1;
}
