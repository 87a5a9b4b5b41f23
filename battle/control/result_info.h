#pragma once
// One event of a battle: a sinking, or an objective completed. Units append them to the battle's
// list; the kill feed announces the sinkings, and the closing camera looks at the last event.

#include "core/records/enums.h"

class UnitControl;

struct ResultInfo {
	bool Check = false; // announced
	::ResultType ResultType = ::ResultType::None;
	::DamageType DamageType = ::DamageType::Gun;
	UnitControl *Shooter = nullptr;
	UnitControl *Target = nullptr; // sunk, or has completed her objective

	ResultInfo(::ResultType resultType, UnitControl *target) : ResultType(resultType), Target(target) {}
	ResultInfo(ShootType shootType, UnitControl *shooter, UnitControl *target);
};
