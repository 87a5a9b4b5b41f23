/*
 * Turns rows of points into bands of triangles whose width and colour run from one end to the
 * other. Both renderers bring their points into world space, fill a BandLook and hand the two to
 * SubmitBand, which writes vertices and indices into the draw list. A line is given its points or
 * makes a circle of them when created. A trail records its own in OnLateStep, and Submit reads
 * them newest first.
 */
#include "engine/effects/ribbon.h"

#include "engine/core/world.h"
#include "engine/effects/waves.h"

namespace engine {

COMPONENT(LineRenderer, points, circle, worldSpace, closed, smooth, startWidth, endWidth, widthScale, startColor, endColor, flat,
          tile, leastPixels, mostPixels, material, sortingLayer, sortingOrder)
COMPONENT(TrailRenderer, time, minStep, startWidth, endWidth, widthScale, startColor, endColor, flat, tile, leastPixels, emitting,
          spread, material, sortingLayer, sortingOrder)

namespace {

Bounds BoundsOf(const std::vector<Vec3> &points, float width, Vec3 fallback)
{
	if(points.empty())
		return {fallback};
	Vec3 min = points[0], max = min;
	for(const Vec3 &point : points) {
		min = glm::min(min, point);
		max = glm::max(max, point);
	}
	Bounds bounds = Bounds::Between(min, max);
	bounds.extents += Vec3(width);
	return bounds;
}

// More points between these, on a curve through all of them.
std::vector<Vec3> Bend(const std::vector<Vec3> &points)
{
	// Each stretch is a cubic Hermite curve whose slope at a point is half the difference of its
	// neighbours. Step 0 gives the stretch's first point and its end is left to the next, so the
	// last point is added after the loop: 3 points become 2 * 4 + 1 = 9.
	constexpr int kSteps = 4;
	std::vector<Vec3> curve;
	int last = int(points.size()) - 1;
	for(int i = 0; i < last; i++) {
		auto at = [&](int index) { return points[size_t(std::clamp(index, 0, last))]; };
		Vec3 from = at(i), to = at(i + 1), leaving = (to - at(i - 1)) * 0.5f, arriving = (at(i + 2) - from) * 0.5f;
		for(int step = 0; step < kSteps; step++) {
			float t = float(step) / kSteps, t2 = t * t, t3 = t2 * t;
			curve.push_back(from * (2 * t3 - 3 * t2 + 1) + leaving * (t3 - 2 * t2 + t) + to * (3 * t2 - 2 * t3) +
			                arriving * (t3 - t2));
		}
	}
	if(last >= 0)
		curve.push_back(points.back());
	return curve;
}

} // namespace

void SubmitBand(DrawList &list, const Ref<Material> &material, const std::vector<Vec3> &points, const BandLook &look, bool closed,
                float along)
{
	// A closed band gets one more row, on the first point again but with the last share: 3 points
	// make shares of 0, 1/3, 2/3 and 1.
	int count = int(points.size()), rows = count + (closed ? 1 : 0);
	if(count < 2 || !material || look.widthScale <= 0 || list.GetView().shadows || (look.flat && list.GetView().mirrored))
		return;
	const View &view = list.GetView();
	const Vec3 middle = points[size_t(count / 2)];
	const float width = std::max(look.startWidth, look.endWidth) * look.widthScale;
	const int steps = look.afloat ? StepsOverWaves(middle, width, view) : 1;
	// These counts must match what the loops below write, as they only move the pointers on.
	DrawList::Triangles band = list.AddTriangles(material, rows * (steps + 1), (rows - 1) * steps * 6, middle);
	Vec3 side{0};
	for(int i = 0; i < rows; i++) {
		auto at = [&](int index) { return points[size_t(closed ? (index + count) % count : std::clamp(index, 0, count - 1))]; };
		Vec3 point = at(i), heading = at(i + 1) - at(i - 1);
		Vec3 across = Normalise(glm::cross(look.flat ? kUp : list.Eye() - point, heading));
		// A stretch that points at the eye has no side of its own: it keeps its neighbour's.
		if(across != kZero)
			side = across;
		// The divisor stays above 0 because a trail puts its object and at least one place behind
		// the lead points.
		float share = float(std::max(i - look.lead, 0)) / float(rows - 1 - look.lead);
		float scale = look.widthScale;
		// With a leastPixels of 2, pixels of 0.5 metres and a startWidth of 0.5, the scale is at
		// least 2.
		if(look.leastPixels > 0)
			scale = std::max(scale, look.leastPixels * list.PixelSize(point) / look.startWidth);
		Vec3 half = side * (Lerp(look.startWidth, look.endWidth, share) * scale * 0.5f);
		Color paint = Lerp(look.startColor, look.endColor, share);
		// Full up to mostPixels, half as opaque at 1.5 times that width and gone at twice.
		if(look.mostPixels > 0)
			paint.a *= Clamp01(2 - look.startWidth * scale / (look.mostPixels * list.PixelSize(point)));
		if(i > 0)
			along -= glm::length(point - at(i - 1));
		if(i < look.lead)
			paint.a *= float(i) / float(look.lead);
		const uint32_t color = PackColor(paint);
		float u = look.tile > 0 ? along * look.tile : share;
		for(int step = 0; step <= steps; step++) {
			const float edge = float(step * 2) / float(steps) - 1;
			Vec3 corner = point + half * edge;
			if(look.flat)
				corner = look.afloat ? OnWaves(corner, view) : AboveWaves(corner, view);
			float v = (look.flip ? -edge : edge) * 0.5f + 0.5f;
			*band.vertices++ = {corner, kUp, {u, v}, color};
		}
	}
	// No quad starts at the last corner of a row. With one step a row has 2 corners, and the first
	// quad is 0, 1, 3 and 0, 3, 2.
	const uint32_t row = uint32_t(steps) + 1;
	for(uint32_t first = 0; first < uint32_t(rows - 1) * row; first++)
		if((first + 1) % row != 0)
			for(uint32_t corner : {0u, 1u, row + 1, 0u, row + 1, row})
				*band.indices++ = first + corner;
}

void LineRenderer::OnCreated()
{
	for(int i = 0; i < circle; i++)
		points.push_back(Euler(0, 360.f * float(i) / float(circle), 0) * Vec3(0, 0, 0.5f));
}

Bounds LineRenderer::GetBounds() const
{
	const Object &object = GetObject();
	Bounds bounds = BoundsOf(points, std::max(startWidth, endWidth) * widthScale, worldSpace ? object.GetPosition() : kZero);
	return worldSpace ? bounds : bounds.Transformed(object.GetMatrix());
}

void LineRenderer::Submit(DrawList &list)
{
	BandLook look{startWidth, endWidth, widthScale, startColor, endColor, flat, tile, leastPixels, mostPixels};
	if(worldSpace && !smooth) {
		SubmitBand(list, GetSharedMaterial(), points, look, closed);
		return;
	}
	m_Placed = smooth ? Bend(points) : points;
	if(!worldSpace) {
		for(Vec3 &point : m_Placed)
			point = GetObject().ToWorld(point);
		// The loop above places only the points; the widths take the object's scale here, from x
		// alone.
		look.widthScale *= GetObject().GetScale().x;
	}
	SubmitBand(list, GetSharedMaterial(), m_Placed, look, closed);
}

void TrailRenderer::OnLateStep()
{
	double now = World::Get().Clock.PreciseTime();
	size_t old = 0;
	while(old < m_Places.size() && m_Places[old].born + time <= now)
		old++;
	m_Places.erase(m_Places.begin(), m_Places.begin() + std::ptrdiff_t(old));
	Vec3 here = GetObject().GetPosition();
	// An empty trail counts as a full step, so its first place is laid at once. Otherwise the way
	// is measured from the last place, not the last frame: at 0.04 metres a frame and a minStep of
	// 0.1, every third frame lays one.
	float step = m_Places.empty() ? minStep : glm::length(here - m_Places.back().point);
	if(emitting && time > 0 && step >= minStep)
		m_Places.push_back({here, now, m_Places.empty() ? 0 : m_Places.back().along + step});
}

void TrailRenderer::OnDisabled()
{
	// Otherwise the band would stretch from the old places to wherever the object is switched on
	// again.
	Clear();
	Renderer::OnDisabled();
}

float TrailRenderer::Length() const
{
	if(m_Places.empty())
		return 0;
	return m_Places.back().along - m_Places[0].along + glm::length(GetObject().GetPosition() - m_Places.back().point);
}

Bounds TrailRenderer::GetBounds() const
{
	Vec3 here = GetObject().GetPosition();
	Vec3 min = glm::min(here, here + lead), max = glm::max(here, here + lead);
	for(const Place &place : m_Places) {
		min = glm::min(min, place.point);
		max = glm::max(max, place.point);
	}
	Bounds bounds = Bounds::Between(min, max);
	bounds.extents += Vec3(std::max(startWidth, endWidth) * widthScale + Length() * spread);
	return bounds;
}

void TrailRenderer::Submit(DrawList &list)
{
	if(m_Places.empty() || time <= 0)
		return;
	constexpr int kLeadSteps = 12; // with fewer it would not lie on the waves
	BandLook look{startWidth, endWidth, widthScale, startColor, endColor, flat, tile, leastPixels};
	look.afloat = flat;
	look.lead = emitting && lead != kZero ? kLeadSteps : 0;
	// From the object back to the oldest place.
	m_Points.clear();
	// SubmitBand counts back from here, so each place gets its own along again. With the newest at
	// 20, the object 0.3 further and a lead of 2 metres, the band begins at 22.3.
	float along = m_Places.back().along;
	if(emitting) {
		const Vec3 here = GetObject().GetPosition();
		for(int step = look.lead; step > 0; step--)
			m_Points.push_back(here + lead * (float(step) / kLeadSteps));
		m_Points.push_back(here);
		along += glm::length(here - m_Places.back().point) + glm::length(lead);
	}
	for(size_t i = m_Places.size(); i-- > 0;)
		m_Points.push_back(m_Places[i].point);
	if(spread <= 0) {
		SubmitBand(list, GetSharedMaterial(), m_Points, look, false, along);
		return;
	}
	// Both bands start together at the object, and each place moves sideways by spread times the
	// way back to it: 2 metres to either side after 10 at a spread of 0.2. Headings come from
	// m_Points, which stays unmoved.
	for(float side : {1.f, -1.f}) {
		m_Side = m_Points;
		float sailed = 0;
		for(size_t i = size_t(look.lead) + 1; i < m_Points.size(); i++) {
			Vec3 heading = m_Points[i - 1] - m_Points[i];
			sailed += glm::length(heading);
			m_Side[i] += Normalise(glm::cross(kUp, heading)) * (side * spread * sailed);
		}
		look.flip = side > 0;
		SubmitBand(list, GetSharedMaterial(), m_Side, look, false, along);
	}
}

} // namespace engine
