#pragma once
// The size of the battle's canvases, and the way between their units and the screen's pixels.

#include "core/game.h"

class IngameResolutionUI : public Component {
public:
	Vec3 GetScale() const;      // pixels a unit
	Vec2 GetResolution() const; // in units
	Vec3 GetScreenInputLocalPos(Vec3 pixels) const { return pixels / GetScale(); }
	Vec3 GetScreenWorldPos(Vec3 units) const { return units * GetScale(); }
	Vec3 GetScreenCenterWorldPos() const { return GetScreenWorldPos(Vec3(GetResolution() / 2.f, 0)); }
};
