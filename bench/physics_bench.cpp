// Rays, and where ships can sail, as a battle asks for them: 400 shells a frame against the
// hulls of 100 moving ships and an island.

#include <benchmark/benchmark.h>

#include "engine/core/world.h"
#include "engine/physics/navigation.h"
#include "engine/physics/queries.h"

using namespace engine;

namespace {

// Times ray queries and path planning in two scenes built from the same kind of island mesh.
// Battle sends a fixed set of short segments against moving capsule hulls and one island, once
// through the engine's query and once through a plain loop over the shapes, which serves as the
// yardstick. Archipelago bakes a navigation surface around twelve islands and plans paths on it.
// Both seed the random generator first, so a scene of a given size is built alike in each run.
constexpr int kRays = 400;

// Makes a hill of rings + 1 circles of vertices, from the shore inwards. In the last circle the
// vertices all meet at the summit, so the upper triangle of each pair there has no area.
Ref<Mesh> Island(int around, int rings, float radius, float height)
{
	auto mesh = std::make_shared<Mesh>();
	for(int ring = 0; ring <= rings; ring++)
		for(int i = 0; i < around; i++) {
			float angle = float(i) / float(around) * 6.2832f, out = 1 - float(ring) / float(rings);
			// Ranges from 0.65 to 1.35, so a radius of 60 gives a shore between 39 and 81 from the
			// centre.
			float uneven = 1 + 0.25f * std::sin(angle * 3) + 0.1f * std::sin(angle * 7);
			// The height follows a parabola: with a height of 30 the shore lies at -2, halfway in
			// it is 20.5, and the summit is 28.
			mesh->vertices.push_back({{std::cos(angle) * out * radius * uneven, (1 - out * out) * height - 2,
			                           std::sin(angle) * out * radius * uneven}});
		}
	for(int ring = 0; ring < rings; ring++)
		for(int i = 0; i < around; i++) {
			// The remainder closes the circle: with 48 around, vertex 47 is joined to vertex 0 of
			// its own ring.
			uint32_t a = uint32_t(ring * around + i), b = uint32_t(ring * around + (i + 1) % around);
			uint32_t above = uint32_t(around);
			// Both triangles are wound the same way, which the plain loop relies on to tell the
			// outer side from the inner.
			for(uint32_t index : {a, a + above, b, b, a + above, b + above})
				mesh->triangles.push_back(index);
		}
	mesh->Changed();
	return mesh;
}

struct Hull {
	Handle<CapsuleVolume> volume;
	Vec3 velocity;
	// What the plain loop knows of it.
	Vec3 center, along;
	// Half the length of the axis without the rounded ends: a height of 24 and a radius of 2 give
	// 24 / 2 - 2 = 10. It is written by hand in the constructor and must follow the volume's
	// measures.
	float radius, halfLine;
};

class Battle {
public:
	explicit Battle(int ships)
	{
		random::Seed(3);
		Obj island = NewObject("island");
		island->Layer = LayerNumber("Island");
		Handle<MeshVolume> shore = island->Add<MeshVolume>();
		shore->shape = m_Island = Island(48, 10, 60, 30);
		for(int i = 0; i < ships; i++) {
			Obj ship = NewObject("ship");
			ship->Layer = LayerNumber(i % 2 ? "AllyShip" : "EnemyShip");
			ship->SetPose({random::Range(-400.f, 400.f), 0, random::Range(-400.f, 400.f)},
			              Euler(0, random::Range(0.f, 360.f), 0));
			Handle<CapsuleVolume> hull = ship->Add<CapsuleVolume>();
			hull->axis = Axis::Z, hull->radius = 2, hull->height = 24;
			m_Hulls.push_back({hull, ship->Forward() * 5.f, {}, {}, 2, 10});
		}
		for(int i = 0; i < kRays; i++) {
			// The segments are drawn once and stay the same in each frame; only the ships move
			// beneath them.
			Vec3 from(random::Range(-400.f, 400.f), random::Range(0.f, 30.f), random::Range(-400.f, 400.f));
			m_Rays.emplace_back(from, from + random::OnUnitSphere() * 4.f);
		}
		m_World.Frame();
	}

	void Sail()
	{
		// The velocity is never changed, so each ship sails straight on, 5 * 0.03 = 0.15 a call.
		for(Hull &hull : m_Hulls)
			hull.volume->GetObject().SetPosition(hull.volume->GetObject().GetPosition() + hull.velocity * 0.03f);
	}
	int Cast()
	{
		int hits = 0;
		for(auto &[from, to] : m_Rays)
			hits += bool(RaycastSegment(from, to));
		return hits;
	}

	// The same shapes one after the other.
	int CastPlainly()
	{
		// Sail has moved the hulls since the last call, so their places are read anew.
		for(Hull &hull : m_Hulls) {
			hull.center = hull.volume->GetObject().GetPosition();
			hull.along = hull.volume->GetObject().Forward();
		}
		int hits = 0;
		for(auto &[from, to] : m_Rays) {
			// Distances are fractions of the segment: 0 to 1 lies on it, and 2 stands for a miss.
			float nearest = 2;
			for(const Hull &hull : m_Hulls)
				nearest = std::min(nearest, Meet(from, to - from, hull));
			for(size_t i = 0; i < m_Island->triangles.size(); i += 3)
				nearest = std::min(nearest, Meet(from, to - from, &m_Island->triangles[i]));
			hits += nearest <= 1;
		}
		return hits;
	}

private:
	static float Meet(Vec3 from, Vec3 way, const Hull &hull)
	{
		// Splits start and way into parts along and across the hull's axis, which leaves a
		// quadratic for reaching the wall. From 5 off the axis, moving 4 straight towards it with
		// radius 2: a = 16, b = -20, c = 21, root = 64, t = 0.75, which is 3 units travelled.
		Vec3 offset = from - hull.center;
		float start = glm::dot(offset, hull.along), slope = glm::dot(way, hull.along);
		Vec3 across = offset - hull.along * start, step = way - hull.along * slope;
		float a = glm::dot(step, step), b = glm::dot(across, step), c = glm::dot(across, across) - hull.radius * hull.radius;
		float root = b * b - a * c;
		if(root < 0)
			return 2;
		float t = (-b - std::sqrt(root)) / a;
		// A start inside the wall gives a negative t and counts as a miss. If a and b are both
		// zero, t is not a number, fails the comparison and is a miss too.
		return t >= 0 && std::abs(start + slope * t) <= hull.halfLine ? t : 2;
	}
	float Meet(Vec3 from, Vec3 way, const uint32_t *face) const
	{
		// Vertices are taken as world positions, which holds only while the island's object is
		// left unmoved and unturned.
		Vec3 a = m_Island->vertices[face[0]].position;
		Vec3 b = m_Island->vertices[face[1]].position - a, c = m_Island->vertices[face[2]].position - a;
		Vec3 p = glm::cross(way, c), offset = from - a, q = glm::cross(offset, b);
		float scale = glm::dot(b, p), u = glm::dot(offset, p) / scale, v = glm::dot(way, q) / scale;
		float t = glm::dot(c, q) / scale;
		// A positive scale means the face is met from outside. It is tested first, so the
		// quotients of a zero scale are never used.
		return scale > 0 && u >= 0 && v >= 0 && u + v <= 1 && t >= 0 ? t : 2;
	}

	// Declared first, so it exists before the constructor makes objects and outlives the handles
	// to them.
	World m_World;
	Ref<Mesh> m_Island;
	std::vector<Hull> m_Hulls;
	std::vector<std::pair<Vec3, Vec3>> m_Rays;
};

void RaysInAFrame(benchmark::State &state)
{
	Battle battle(int(state.range(0)));
	for(auto _ : state) {
		battle.Sail();
		benchmark::DoNotOptimize(battle.Cast());
	}
}
BENCHMARK(RaysInAFrame)->Arg(100)->Arg(400)->Unit(benchmark::kMicrosecond);

void RaysInAFramePlainLoop(benchmark::State &state)
{
	Battle battle(int(state.range(0)));
	for(auto _ : state) {
		// Sailing is timed here as in RaysInAFrame, so the two differ only in how they cast.
		battle.Sail();
		benchmark::DoNotOptimize(battle.CastPlainly());
	}
}
BENCHMARK(RaysInAFramePlainLoop)->Arg(100)->Arg(400)->Unit(benchmark::kMicrosecond);

// Twelve islands in a square of a kilometre.
class Archipelago {
public:
	Archipelago()
	{
		random::Seed(5);
		Ref<Mesh> mesh = Island(48, 10, 40, 30);
		for(int i = 0; i < 12; i++) {
			Obj island = NewObject("island");
			island->Layer = LayerNumber("Island");
			// Four columns by three rows: island 7 has column 3 and, by whole-number division, row
			// 1, so it stands at x 345, z 0.
			island->SetPosition({float(i % 4) * 230 - 345, 0, float(i / 4) * 280 - 280});
			island->SetEuler({0, random::Range(0.f, 360.f), 0});
			island->Add<MeshVolume>()->shape = mesh;
		}
		m_Surface = NewObject("water")->Add<NavigationSurface>();
		m_World.Frame();
	}
	void Bake() { m_Surface->Bake(); }

private:
	World m_World;
	Handle<NavigationSurface> m_Surface;
};

void BakeWater(benchmark::State &state)
{
	Archipelago sea;
	for(auto _ : state)
		sea.Bake();
}
BENCHMARK(BakeWater)->Unit(benchmark::kMillisecond);

void PlanAPath(benchmark::State &state)
{
	Archipelago sea;
	// The constructor does not bake, so the surface must be baked before the first path is asked
	// for.
	sea.Bake();
	for(auto _ : state) {
		Vec3 from(random::Range(-490.f, 490.f), 0, random::Range(-490.f, 490.f));
		Vec3 to(random::Range(-490.f, 490.f), 0, random::Range(-490.f, 490.f));
		benchmark::DoNotOptimize(PlanPath(from, to));
	}
}
BENCHMARK(PlanAPath)->Unit(benchmark::kMicrosecond);

} // namespace
