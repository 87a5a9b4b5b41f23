/*
 * Makes the record of a sinking, sorting the weapon that caused it into a broader kind of damage.
 */
#include "battle/control/result_info.h"

namespace {

DamageType DamageOf(ShootType shootType)
{
	switch(shootType) {
	case ShootType::Torpedo:
		return DamageType::Torpedo;
	case ShootType::DepthCharge:
		return DamageType::DepthCharge;
	case ShootType::AirGun:
	case ShootType::AirTorpedo:
	case ShootType::AirBomb:
		return DamageType::Aircraft;
	// Whatever has no case of its own counts as gunfire.
	default:
		return DamageType::Gun;
	}
}

} // namespace

ResultInfo::ResultInfo(ShootType shootType, UnitControl *shooter, UnitControl *target)
    : ResultType(::ResultType::Destroy), DamageType(DamageOf(shootType)), Shooter(shooter), Target(target)
{}
