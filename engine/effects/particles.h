#pragma once
// Smoke, spray, sparks and fire: many small pictures that are born, drift and fade.
//
//     <ParticleSystem rate="20" lifetime="2 3" speed="1" size="0.5 1" sizes="0.4;1;1.6"
//                     colors="#ffd080;#554433cc;#33333300" shape="Cone" angle="12">
//         <bursts count="30"/>
//     </ParticleSystem>
//
// Pairs of numbers are ranges to draw from; lists run over a particle's life. A system costs
// nothing while it has no particles, and all that share a material are drawn together.

#include <random>
#include <vector>

#include "engine/draw/renderer.h"

namespace engine {

struct ParticleBurst {
	float time = 0;
	int count = 1, more = 0; // `more` above count: any number from count up to, not including, it
	int Draw(std::minstd_rand &random) const;
};

enum class EmitterShape { Point, Cone, Sphere, Hemisphere, Box, Circle };
enum class ParticleFacing { Camera, Flat, Upright, Along }; // Along: stretched out along its flight
enum class ParticleHits { None, Water, World };

// Where a particle met something.
struct ParticleCollision {
	Vec3 point{0}, normal{0, 1, 0}, velocity{0};
};

class ParticleSystem : public Renderer {
public:
	ParticleSystem() = default;
	ParticleSystem(const ParticleSystem &other) = default;

	// --- The system.
	float duration = 1;
	bool loop = true;
	bool playOnStart = true;
	bool prewarm = false; // starts as if it had run for one duration
	float delay = 0;
	int max = 500;
	unsigned seed = 0;  // 0: another one each time
	bool local = false; // particles move with the object

	// --- What is born, how often and where.
	float rate = 0, rateScale = 1; // a second
	float rateByDistance = 0;      // a metre that the object moves
	std::vector<ParticleBurst> bursts;
	EmitterShape shape = EmitterShape::Cone;
	float angle = 20, radius = 0;
	Vec3 shapePosition{0}, shapeRotation{0}, shapeScale{1};
	Vec2 lifetime{1, 1}, speed{1, 1}, size{1, 1};
	Vec2 rotation{0, 0}, spin{0, 0};     // degrees, and degrees a second
	Color color, otherColor{0, 0, 0, 0}; // when it is set, any mixture of the two

	// --- Over its life.
	std::vector<float> sizes;
	std::vector<Color> colors;
	float gravity = 0, drag = 0, turbulence = 0;
	Vec3 wind{0};

	// --- How it looks, and what it meets.
	ParticleFacing facing = ParticleFacing::Camera;
	float stretch = 0.1f;  // seconds of flight that one is long
	float leastPixels = 0; // across, however far away it is
	// To be read from the sky: a camera higher than this sees each burst larger by as much, around where it began. 0: never.
	float growsAbove = 0;
	ParticleHits hits = ParticleHits::None;
	float bounce = 0; // 0: it ends there
	float waterHeight = 0;
	bool isSeen = true; // it goes on without being drawn

	// --- Control.
	void Play(bool withChildren = true);
	void Stop(bool withChildren = true); // no new ones; those that are there live on
	void Clear(bool withChildren = true);
	void Emit(int count);                                   // at once, whether it plays or not
	void Simulate(float seconds, bool withChildren = true); // ahead, and goes on from there
	bool IsPlaying() const { return m_Playing; }
	int Count() const { return int(m_Particles.size()); }
	// Of one of them; in the world, unless they are local.
	Vec3 GetPosition(int particle) const { return m_Particles[size_t(particle)].position; }
	Vec3 GetVelocity(int particle) const { return m_Particles[size_t(particle)].velocity; }
	// What this frame's particles hit on that object. Callbacks come to components on either side.
	std::vector<ParticleCollision> GetCollisions(const Object &other) const;

	Bounds GetBounds() const override;
	void Submit(DrawList &list) override;
	void OnEnabled() override;
	void OnDisabled() override;
	void OnStep() override;

private:
	struct Particle {
		Vec3 position, velocity, origin;
		float age, life;
		float size, angle, spin;
		Color color;
	};
	struct Meeting {
		Handle<Object> object;
		ParticleCollision collision;
	};

	void Advance(float seconds);
	void Bear(float seconds);
	void Add(float age);
	void Move(float seconds);
	bool Meets(Particle &particle, Vec3 before);
	void Announce();
	Vec3 Farthest(const Particle &particle) const;
	float GrowthFrom(Vec3 eye) const;
	Vertex *SubmitOne(const Particle &particle, const DrawList &list, const Mat4 &place, float scale, float growth, int steps,
	                  Vertex *corners) const;
	void Seed();
	float Draw(Vec2 range);
	template<class F>
	void EachBelow(F call);

	std::vector<Particle> m_Particles;
	std::vector<Meeting> m_Meetings;
	std::minstd_rand m_Random;
	bool m_Seeded = false;
	Vec3 m_Last{0};               // the object's place in the last frame
	Vec3 m_Min{0}, m_Max{0};      // around the middles of its particles
	float m_Scale = 0;            // the largest at which one of them was born
	float m_Time = 0, m_Owed = 0; // since Play, and parts of a particle
	bool m_Playing = false;
};

} // namespace engine
