#pragma once
// Where to draw what lies flat on the water, so that waves don't cut through it: towards the eye, as if it lay a
// little higher, which leaves its place in the picture.

#include "engine/draw/renderer.h"

namespace engine {

// Above all waves: for marks, which may be far longer than a wave.
Vec3 AboveWaves(Vec3 point, const View &view);
// For foam. It rides on the waves of a rough sea, since above all of them it would lie over the ships' decks.
Vec3 OnWaves(Vec3 point, const View &view);
// Into how many pieces foam of that size has to be cut, so that it bends over them.
int StepsOverWaves(Vec3 middle, float size, const View &view);

} // namespace engine
