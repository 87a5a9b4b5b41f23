/*
 * Copies values component by component; Bullet's transform takes a rotation and a position but no
 * scale, so a caller has to put scale into the shape.
 */
#pragma once
// Between the engine's vectors and Bullet's.

#include <LinearMath/btTransform.h>

#include "engine/core/math.h"

namespace engine::detail {

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline Vec3 FromBullet(const btVector3 &v) { return {v.x(), v.y(), v.z()}; }
inline btTransform ToBullet(Vec3 position, Quat rotation)
{
	return btTransform(btQuaternion(rotation.x, rotation.y, rotation.z, rotation.w), ToBullet(position));
}

} // namespace engine::detail
