#pragma once
// Where a shot has to go to meet a ship that keeps her speed and her rate of turn. The time of
// flight and the place depend on each other, so the two are worked out in rounds until they agree.
#include <array>

#include "core/game.h"

class UnitControl_Ship;

struct ImpactPoint {
	static Vec3 CalPoint(Vec3 shooterPos, float shootSpeed, const UnitControl_Ship &target);
};

// The leads that one ship has worked out in this frame. Her turrets mostly ask the same question,
// and a secondary gun's answer takes all eleven rounds.
class KnownLeads {
public:
	Vec3 Get(Vec3 shooterPos, float shootSpeed, const UnitControl_Ship &target);

private:
	struct Lead {
		const UnitControl_Ship *target = nullptr;
		float speed = 0;
		Vec3 point{0};
	};
	std::array<Lead, 8> m_Leads;
	size_t m_Count = 0;
	int m_Frame = -1;
};

// Any level direction, to which a shot strays.
Vec3 RandomHeading();
