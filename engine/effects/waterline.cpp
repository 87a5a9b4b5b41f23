// What seats a hull in the sea: broken foam along her whole waterline, a bow wave that grows with
// her speed, and dark water beside her. It stands on the object that shows the hull, takes its
// outline from that mesh, and is drawn only where a sea is in view. Ships of one class are one draw.

#include "engine/core/world.h"
#include "engine/draw/renderer.h"

namespace engine {
namespace {

constexpr int kStations = 20;
constexpr int kSteps = 4;        // outwards from the hull: with fewer it would not lie on the waves
constexpr float kFullSpeed = 13; // metres a second at which the bow wave is at its highest
constexpr float kFastest = 200;  // what moves faster was put somewhere else

// Where the mesh's edges pass through the water: the half breadth in x, and z.
std::vector<Vec2> CutAtWater(const Mesh &hull)
{
	std::vector<Vec2> cut;
	for(size_t i = 0; i < hull.triangles.size(); i++) {
		const Vec3 a = hull.vertices[hull.triangles[i]].position;
		const Vec3 b = hull.vertices[hull.triangles[i % 3 == 2 ? i - 2 : i + 1]].position;
		if(a.y > 0 && b.y <= 0) {
			const Vec3 point = Lerp(a, b, a.y / (a.y - b.y));
			cut.push_back({std::abs(point.x), point.z});
		}
	}
	std::sort(cut.begin(), cut.end(), [](Vec2 a, Vec2 b) { return a.y < b.y; });
	return cut;
}

// One side, from the stem to the middle of the stern.
std::vector<Vec2> HalfOutline(const std::vector<Vec2> &cut)
{
	const float stem = cut.back().y, stern = cut.front().y;
	std::vector<Vec2> outline = {{0, stem}};
	for(int i = 1; i <= kStations; i++) {
		const float share = float(i) / kStations; // closer together at the ends
		const float z = Lerp(stem, stern + 0.01f, Lerp(share, share * share * (3 - 2 * share), 0.7f));
		const auto fore = std::lower_bound(cut.begin() + 1, cut.end() - 1, z, [](Vec2 point, float at) { return point.y < at; });
		outline.push_back({Lerp(fore[-1].x, fore->x, InverseLerp(fore[-1].y, fore->y, z)), z});
	}
	outline.push_back({0, stern});
	return outline;
}

// A row of corners a station, all on the outline with the way outward as their normal. u runs from the bow to the
// stern; the shader moves the one with v = 1 all the way out, and that with v below 0 by v metres: under the hull.
Ref<Mesh> MakeCollar(const Mesh &hull)
{
	const std::vector<Vec2> cut = CutAtWater(hull);
	if(cut.size() < 2)
		return {};
	const std::vector<Vec2> outline = HalfOutline(cut);
	const float length = cut.back().y - cut.front().y;
	auto collar = std::make_shared<Mesh>();
	for(float side : {-1.f, 1.f})
		for(size_t i = 0; i < outline.size(); i++) {
			const bool isLast = i + 1 == outline.size();
			const Vec2 along = outline[isLast ? i : i + 1] - outline[i == 0 ? i : i - 1];
			const Vec3 out = i == 0 ? kForward * 0.3f : isLast ? -kForward : Normalise(Vec3(-along.y * side, 0, along.x));
			for(uint32_t step = 0; step <= kSteps; step++) {
				const float v = step == 0 ? -std::min(outline[i].x, 2.f) : float(step) / kSteps;
				const uint32_t first = uint32_t(collar->vertices.size()), next = first + kSteps + 1;
				collar->vertices.push_back(
				        {{outline[i].x * side, 0, outline[i].y}, out, {(outline[0].y - outline[i].y) / length, v}});
				if(!isLast && step < kSteps)
					collar->triangles.insert(collar->triangles.end(), {first, first + 1, next + 1, first, next + 1, next});
			}
		}
	collar->Changed();
	return collar;
}

Ref<Mesh> CollarOf(const Ref<Mesh> &hull)
{
	static std::map<std::weak_ptr<Mesh>, Ref<Mesh>, std::owner_less<>> collars;
	std::erase_if(collars, [](const auto &entry) { return entry.first.expired(); });
	auto [entry, isNew] = collars.try_emplace(hull);
	if(isNew)
		entry->second = MakeCollar(*hull);
	return entry->second;
}

} // namespace

class Waterline : public Renderer {
public:
	Waterline()
	{
		castShadows = false;
		material = "materials/effects/Waterline";
		sortingOrder = -4; // under the wakes
	}

	void OnCreated() override { m_Collar = CollarOf(Get<MeshRenderer>()->GetMesh()); }

	Bounds GetBounds() const override
	{
		if(!m_Collar)
			return {GetObject().GetPosition()};
		Bounds bounds = m_Collar->GetBounds();
		bounds.extents += Vec3(3, 0.2f, 3) * bounds.extents.x;
		return bounds.Transformed(GetObject().GetMatrix());
	}

	void Submit(DrawList &list) override
	{
		const Handle<MeshRenderer> shown = Get<MeshRenderer>(); // none in the frame in which the hull is destroyed
		if(!m_Collar || list.GetView().mirrored || !shown || !shown->IsEnabled())
			return;
		const Object &hull = GetObject();
		const float metre = hull.GetScale().x, beam = m_Collar->GetBounds().Size().x;
		// A hull that sinks, dives or rolls over takes it with her.
		const float afloat = Clamp01(2 - std::abs(hull.GetPosition().y) / (metre * 2)) * Clamp01((hull.Up().y - 0.9f) * 20);
		if(afloat > 0)
			list.Add(m_Collar, GetSharedMaterial(), hull.GetMatrix(), {m_Speed, beam, 0, afloat});
	}

	void OnLateStep() override
	{
		const Object &hull = GetObject();
		const float step = World::Get().Clock.Delta();
		const Vec3 moved = hull.GetPosition() - std::exchange(m_Place, hull.GetPosition());
		const float speed = glm::dot(moved, hull.Forward()) / hull.GetScale().x / step;
		if(std::abs(speed) < kFastest)
			m_Speed = Lerp(m_Speed, Clamp01(speed / kFullSpeed), std::min(step, 1.f));
	}

private:
	Ref<Mesh> m_Collar;
	Vec3 m_Place{0};
	float m_Speed = 0; // 0..1
};

COMPONENT(Waterline)

} // namespace engine
