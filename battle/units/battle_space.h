#pragma once
// The measures that all who take part in a battle share: its square of sea, and its clock. Timers hold the
// reading at which they are due, so that nothing has to count down.

#include <limits>

#include "core/game.h"

constexpr float kBattleAreaReach = 500;   // from the origin, along x and z
inline constexpr Vec3 kNoPoint{0, -1, 0}; // where a position is optional
constexpr float kNever = std::numeric_limits<float>::max();

inline float GameTime() { return World::Get().Clock.Time(); }
inline float FrameTime() { return World::Get().Clock.Delta(); }

inline Vec3 Level(Vec3 v) { return {v.x, 0, v.z}; }
// At right angles to a heading, on the sea's plane; as long as the heading's level part.
inline Vec3 RightOf(Vec3 heading) { return {heading.z, 0, -heading.x}; }
inline bool InBattleArea(Vec3 point) { return std::abs(point.x) <= kBattleAreaReach && std::abs(point.z) <= kBattleAreaReach; }
