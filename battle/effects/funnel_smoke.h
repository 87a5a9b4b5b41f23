#pragma once
// Smoke from a funnel, drawn as one line through the places of its object's children. The
// mouth of the funnel takes its end along; the others follow the more slowly the farther up
// they are, so that the plume bends behind a ship under way.

#include "core/game.h"
#include "engine/effects/ribbon.h"

class FunnelSmoke_v2 : public Component {
public:
	float lineSpeed = 16; // how fast the line follows

	Handle<LineRenderer> lineRenderer;
	float smokePoints = 0;
	std::vector<Vec3> linePos; // where each child is

	void OnFirstRun() override;
	void OnLateStep() override;
};
