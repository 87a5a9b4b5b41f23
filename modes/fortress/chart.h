#pragma once
// A board painted as a sea chart: coasts that wander round its land cells, bands of depth, shaded hills, the grid and
// a graduated border. It is one picture, so that all the scenery of the map costs a single rectangle to draw.

#include "engine/ui/layout_rect.h"
#include "modes/fortress/level.h"

namespace engine {
class Texture;
}

namespace Hexmarch {

Rect ChartArea(const BoardPlan &plan); // of the map's plane: the cells and a margin
// Of that area, the southernmost row first. None in a run without pictures.
Ref<Texture> PaintChart(const BoardPlan &plan, float pixelsPerUnit);

} // namespace Hexmarch
