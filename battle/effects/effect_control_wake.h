#pragma once
// Lays a ship's bow wave and wake on the water under her, and switches them by how she moves. It
// leaves the ship at set-up, so that her rolling does not tilt them.
#include "core/game.h"

namespace engine {
class TrailRenderer;
}

class CustomWake_v2;
class UnitControl_Ship;

class EffectControl_Wake : public Component {
public:
	struct Wake {
		Obj point; // on the hull
		Handle<CustomWake_v2> wake;
		Handle<TrailRenderer> trail;
	};

	void Init(UnitControl_Ship &shipControl);
	void OnStep() override;

	std::vector<Wake> m_FrontWake, m_BackWake;
	float shipSpeed = 0;

private:
	std::vector<Wake> PlaceWakes(Object &first, std::string_view pointName) const;
	void FollowSpeed(UnitControl_Ship &driver);

	Handle<UnitControl_Ship> m_ShipControl;
};
