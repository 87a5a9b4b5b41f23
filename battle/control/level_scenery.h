#pragma once
// What belongs to a layout without being stored in it. The back end knows nothing of it: it is found by its name.
#include "core/game.h"

struct StageLevelStatus;

// The sea and the weather of a battle, which are only looked at and heard. What is left out is as the scene has it.
struct LevelSky {
	float Hour = 0;
	float Haze = 0;     // where the horizon lies
	float Clouds = 0;   // 0..1
	float Overcast = 0; // 0..1: how much of the light and the colours the clouds take away
	std::string Sea;    // a material
	std::string Sound;  // an ambience
};

// By what their layouts' names begin with. All that fit count, the later ones before the earlier.
const OrderedMap<LevelSky> &LevelSkies();
void SetLevelSky(const std::string &layout);

// A name belongs to a place on a stage and not to the model that lies there. In the order of the layout.
std::vector<std::string> IslandNames(const StageLevelStatus &level);
void NameIslands(const StageLevelStatus &level, const Object &environment);

// Walls for a layout, or a whole stage, whose islands leave a gap that ships must not take; none for all others.
Obj BuildEnvironmentSuport(const StageLevelStatus &level);
