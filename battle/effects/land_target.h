#pragma once
// Settles a target on the shore: its model is put on the island beneath it, leaning with the slope.

#include "core/game.h"

class LandTarget : public Component {
public:
	Obj m_TargetPlate; // stands behind the target, if there is one
	Obj m_TargetDecal; // whose length tells how far behind

	void OnFirstRun() override;
};
