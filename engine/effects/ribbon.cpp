#include "engine/effects/ribbon.h"

#include "engine/core/world.h"

namespace engine {

COMPONENT(LineRenderer, points, circle, worldSpace, closed, startWidth, endWidth, widthScale, startColor, endColor, flat, tile,
          material, sortingLayer, sortingOrder)
COMPONENT(TrailRenderer, time, minStep, startWidth, endWidth, widthScale, startColor, endColor, flat, tile, emitting, material,
          sortingLayer, sortingOrder)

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

} // namespace

Vec3 AboveWaves(Vec3 point, Vec3 eye)
{
	constexpr float kHigher = 0.05f, kNearest = 0.1f;
	float above = eye.y - point.y;
	return above <= 0 ? point : point + (eye - point) * std::min(kHigher / above, kNearest);
}

void SubmitBand(DrawList &list, const Ref<Material> &material, const std::vector<Vec3> &points, const BandLook &look, bool closed,
                float along)
{
	int count = int(points.size()), rows = count + (closed ? 1 : 0);
	if(count < 2 || !material || look.widthScale <= 0 || list.GetView().shadows)
		return;
	DrawList::Triangles band = list.AddTriangles(material, rows * 2, (rows - 1) * 6, points[size_t(count / 2)]);
	Vec3 side{0};
	for(int i = 0; i < rows; i++) {
		auto at = [&](int index) { return points[size_t(closed ? (index + count) % count : std::clamp(index, 0, count - 1))]; };
		Vec3 point = at(i), heading = at(i + 1) - at(i - 1);
		Vec3 across = Normalise(glm::cross(look.flat ? kUp : list.Eye() - point, heading));
		// A stretch that points at the eye has no side of its own: it keeps its neighbour's.
		if(across != kZero)
			side = across;
		float share = float(i) / float(rows - 1);
		Vec3 half = side * (Lerp(look.startWidth, look.endWidth, share) * look.widthScale * 0.5f);
		uint32_t color = PackColor(Lerp(look.startColor, look.endColor, share));
		if(i > 0)
			along -= glm::length(point - at(i - 1));
		float u = look.tile > 0 ? along * look.tile : share;
		for(float edge : {-1.f, 1.f}) {
			Vec3 corner = point + half * edge;
			*band.vertices++ = {look.flat ? AboveWaves(corner, list.Eye()) : corner, kUp, {u, edge * 0.5f + 0.5f}, color};
		}
	}
	for(uint32_t row = 0; row + 1 < uint32_t(rows); row++)
		for(uint32_t corner : {0, 1, 3, 0, 3, 2})
			*band.indices++ = row * 2 + corner;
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
	BandLook look{startWidth, endWidth, widthScale, startColor, endColor, flat, tile};
	if(worldSpace) {
		SubmitBand(list, GetSharedMaterial(), points, look, closed);
		return;
	}
	std::vector<Vec3> placed = points;
	for(Vec3 &point : placed)
		point = GetObject().ToWorld(point);
	look.widthScale *= GetObject().GetScale().x;
	SubmitBand(list, GetSharedMaterial(), placed, look, closed);
}

void TrailRenderer::OnLateStep()
{
	double now = World::Get().Clock.PreciseTime();
	size_t old = 0;
	while(old < m_Places.size() && m_Places[old].born + time <= now)
		old++;
	m_Places.erase(m_Places.begin(), m_Places.begin() + std::ptrdiff_t(old));
	Vec3 here = GetObject().GetPosition();
	float step = m_Places.empty() ? minStep : glm::length(here - m_Places.back().point);
	if(emitting && time > 0 && step >= minStep)
		m_Places.push_back({here, now, m_Places.empty() ? 0 : m_Places.back().along + step});
}

void TrailRenderer::OnDisabled()
{
	Clear();
	Renderer::OnDisabled();
}

Bounds TrailRenderer::GetBounds() const
{
	Vec3 here = GetObject().GetPosition();
	Bounds bounds{here, Vec3(startWidth * widthScale)};
	for(const Place &place : m_Places)
		bounds = bounds.With(place.point);
	return bounds;
}

void TrailRenderer::Submit(DrawList &list)
{
	if(m_Places.empty() || time <= 0)
		return;
	// From the object back to the oldest place.
	m_Points.clear();
	float along = m_Places.back().along;
	if(emitting) {
		m_Points.push_back(GetObject().GetPosition());
		along += glm::length(m_Points[0] - m_Places.back().point);
	}
	for(size_t i = m_Places.size(); i-- > 0;)
		m_Points.push_back(m_Places[i].point);
	SubmitBand(list, GetSharedMaterial(), m_Points, {startWidth, endWidth, widthScale, startColor, endColor, flat, tile}, false,
	           along);
}

} // namespace engine
