#pragma once
// The six strengths of a ship as one filled shape, for an element that holds a MeshGraphic
// over the picture "Radar".

#include <vector>

#include "engine/ui/graphic.h"

// Values from 0 to 1, clockwise from the upper left. The least still reaches a tenth of the radius.
void DrawRadarChart(engine::MeshGraphic &chart, float radius, const std::vector<float> &values);
