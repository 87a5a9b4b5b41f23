#pragma once
// Aircraft from the features by which people tell them apart: engines, nose, wing, tail, gear.

#include "engine/models/model.h"
#include "engine/models/part.h"

namespace engine {

struct AircraftPlan {
	float length = 9, span = 11;
	int engines = 1;
	bool radial = true; // a round nose; else a slim one
	bool biplane = false;
	bool twinTail = false;
	bool fixedGear = false;
	bool floats = false;
	bool round = false;   // wings that end in a curve
	float gull = 0;       // how far the wing dips, or with a minus rises, before it goes up to the tips
	float taper = 0.55f;  // chord at the tips
	float canopy = 0.22f; // its length as a share of the fuselage
	float fat = 1;        // of the fuselage
	Color top{0.3f, 0.36f, 0.3f, 0}, bottom{0.68f, 0.72f, 0.74f, 0}, nose{0.12f, 0.12f, 0.13f, 0};
	std::string mark;          // national mark: de, fr, jp, kr, ru, uk, us
	std::string load = "bomb"; // bomb, torpedo, none
};

// From a file's line; what it leaves out is as above.
AircraftPlan ReadAircraft(const Part &part);
// Nodes: Prop_Turn, Pos_Gunfire, Pos_Bomb, Bomb_Load or Torpedo_Load, Prop_Trail, Gear (GearF when fixed).
ModelNode BuildAircraft(const AircraftPlan &plan);

} // namespace engine
