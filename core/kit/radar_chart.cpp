/*
 * Builds a fan of triangles around a centre point, with one corner per value, and hands it to the
 * chart.
 */
#include "core/kit/radar_chart.h"

void DrawRadarChart(engine::MeshGraphic &chart, float radius, const std::vector<float> &values)
{
	int count = int(values.size());
	std::vector<engine::Vec2> points{engine::Vec2(0)};
	std::vector<int> triangles;
	for(int i = 0; i < count; i++) {
		// Counted from the top, anticlockwise.
		float angle = (30 - 360 * float(i) / float(count)) * engine::kDegToRad;
		float length = radius * (0.1f + 0.9f * values[size_t(i)]);
		points.push_back(engine::Vec2(-std::sin(angle), std::cos(angle)) * length);
		// The modulo closes the ring: with six values the last triangle is 0, 6, 1.
		triangles.insert(triangles.end(), {0, i + 1, (i + 1) % count + 1});
	}
	chart.SetMesh(std::move(points), std::move(triangles));
}
