/*
 * Gives birth to particles, moves them and writes them out as quads for the renderer. OnStep
 * drives it: Advance cuts the frame into slices, and in each of them Move ages and shifts what
 * lives before Bear adds what is due through Add. Meets notes hits in m_Meetings while Move runs,
 * and Announce tells the components once the whole frame is done. Add and Move also keep m_Min and
 * m_Max, from which GetBounds answers without a walk over the particles. Submit then asks for room
 * for all quads at once and lets SubmitOne fill it, particle by particle.
 */
#include "engine/effects/particles.h"

#include "engine/core/world.h"
#include "engine/effects/waves.h"
#include "engine/physics/queries.h"

RECORD(engine::ParticleBurst, time, count, more)
RECORD_ENUM(engine::EmitterShape, Point, Cone, Sphere, Hemisphere, Box, Circle)
RECORD_ENUM(engine::ParticleFacing, Camera, Flat, Upright, Along)
RECORD_ENUM(engine::ParticleHits, None, Water, World)

namespace engine {

COMPONENT(ParticleSystem, duration, loop, playOnStart, prewarm, delay, max, seed, local, rate, rateScale, rateByDistance, bursts,
          shape, angle, radius, shapePosition, shapeRotation, shapeScale, lifetime, speed, size, rotation, spin, color,
          otherColor, sizes, colors, gravity, drag, turbulence, wind, facing, stretch, leastPixels, growsAbove, hits, bounce,
          waterHeight, material, sortingLayer, sortingOrder)

namespace {

constexpr float kLongestStep = 0.1f; // longer ones are cut, so that fast particles keep their arcs
constexpr float kGravity = 9.81f;
// GrowthFrom is held to this limit, and Farthest and GetBounds reckon with it, so the three must
// share one value.
constexpr float kMostGrowth = 4;

// The generator yields 31 bits at most; without the lowest 7 the largest is 0xffffff, so both 0
// and 1 can come out.
float Random01(std::minstd_rand &random) { return float(random() >> 7) / float(0xffffff); }

// Within a cube of side 1 around the origin, from a single draw.
Vec3 RandomJolt(std::minstd_rand &random)
{
	// Ten bits go to each axis, which spares two further draws for every particle in every step.
	const auto bits = uint32_t(random());
	return Vec3(int(bits & 1023), int(bits >> 10 & 1023), int(bits >> 20 & 1023)) * (1 / 1023.f) - 0.5f;
}

// A list runs evenly over a life.
template<class T>
T Along(const std::vector<T> &list, float share, T fallback)
{
	if(list.empty())
		return fallback;
	// Three entries at share 0.75 give place 1.5, halfway between the second and the third. At
	// share 1 both indices stop at the last entry.
	float place = Clamp01(share) * float(list.size() - 1);
	size_t index = std::min(size_t(place), list.size() - 1);
	return Lerp(list[index], list[std::min(index + 1, list.size() - 1)], place - float(index));
}

// Where a particle begins and which way it flies, in the emitter's space: z is forward.
void Place(EmitterShape shape, float angle, float radius, std::minstd_rand &random, Vec3 &position, Vec3 &direction)
{
	// The root spreads points evenly over a disc; without it they would crowd at the centre. Both
	// draws are made for every shape.
	float turn = Random01(random) * kFullTurn, reach = std::sqrt(Random01(random));
	Vec3 round{std::cos(turn), std::sin(turn), 0};
	position = kZero;
	direction = kForward;
	switch(shape) {
	case EmitterShape::Point:
		break;
	case EmitterShape::Cone:
		position = round * (radius * reach);
		// Position and direction share `round` and `reach`, so those born at the rim lean outwards
		// most. The angle stops at 89 because the tangent has no bound towards 90.
		direction = Normalise(kForward + round * (std::tan(std::min(angle, 89.f) * kDegToRad) * reach));
		break;
	case EmitterShape::Sphere:
	case EmitterShape::Hemisphere: {
		// An even draw of the height covers a sphere's surface evenly, and the cube root below
		// does the same for its volume.
		float height = Random01(random) * 2 - 1;
		if(shape == EmitterShape::Hemisphere)
			height = std::abs(height);
		float flat = std::sqrt(std::max(1 - height * height, 0.f));
		direction = {round.x * flat, round.y * flat, height};
		position = direction * (radius * std::cbrt(Random01(random)));
		break;
	}
	case EmitterShape::Box:
		// The box has side 1 and takes no notice of radius; shapeScale gives it its size in Add.
		position = Vec3(Random01(random), Random01(random), Random01(random)) - Vec3(0.5f);
		break;
	case EmitterShape::Circle:
		position = round * radius;
		direction = round;
		break;
	}
}

} // namespace

int ParticleBurst::Draw(std::minstd_rand &random) const
{
	// With count 5 and more 8 this gives 5, 6 or 7. When more is not above count, nothing is drawn
	// from the generator.
	return more > count ? count + int(random() % unsigned(more - count)) : count;
}

template<class F>
void ParticleSystem::EachBelow(F call)
{
	// Callers pass withChildren as false to each system found, so none of them starts a walk of
	// its own.
	for(Handle<ParticleSystem> &system : GetObject().GetAllBelow<ParticleSystem>(true))
		if(system != this)
			call(*system);
}

float ParticleSystem::Draw(Vec2 range) { return range.x + (range.y - range.x) * Random01(m_Random); }

void ParticleSystem::Seed()
{
	// With a seed other than 0, each start from rest repeats the same draws.
	m_Random.seed(seed ? seed : unsigned(EffectRandom().Range(1, 1 << 30)));
	m_Seeded = true;
}

// --- Control

void ParticleSystem::Play(bool withChildren)
{
	// A system that already plays is not started over, though those below it are still told.
	if(!m_Playing) {
		Seed();
		m_Playing = true;
		// Time before zero is the delay: Bear bears nothing until it has passed.
		m_Time = -delay;
		m_Owed = 0;
		m_Last = GetObject().GetPosition();
		// The delay is taken out of this: with duration 5 and delay 2, only 3 seconds of births
		// are made up for.
		if(prewarm && loop)
			Advance(duration);
	}
	if(withChildren)
		EachBelow([](ParticleSystem &system) { system.Play(false); });
}

void ParticleSystem::Stop(bool withChildren)
{
	m_Playing = false;
	if(withChildren)
		EachBelow([](ParticleSystem &system) { system.Stop(false); });
}

void ParticleSystem::Clear(bool withChildren)
{
	m_Particles.clear();
	// The base class is called directly, so cameras forget the system but m_Playing stays as it
	// was. Add brings it back with the next particle.
	Renderer::OnDisabled();
	if(withChildren)
		EachBelow([](ParticleSystem &system) { system.Clear(false); });
}

void ParticleSystem::Emit(int count)
{
	// Emit may come before any Play, and would otherwise draw from an unseeded generator.
	if(!m_Seeded)
		Seed();
	for(int i = 0; i < count; i++)
		Add(0);
}

void ParticleSystem::Simulate(float seconds, bool withChildren)
{
	if(!m_Playing)
		Play(false);
	Advance(seconds);
	if(withChildren)
		EachBelow([&](ParticleSystem &system) { system.Simulate(seconds, false); });
}

// Cameras know of it only while it has particles: a battle has thousands of systems that wait.
void ParticleSystem::OnEnabled()
{
	// Particles can be here already, since Add leaves this call out while the component is
	// inactive.
	if(!m_Particles.empty())
		Renderer::OnEnabled();
	if(playOnStart)
		Play(false);
}

void ParticleSystem::OnDisabled()
{
	m_Playing = false;
	m_Particles.clear();
	Renderer::OnDisabled();
}

void ParticleSystem::OnStep()
{
	if(!m_Playing && m_Particles.empty())
		return;
	// Emptied here and not after Announce, so that GetCollisions can still answer once the
	// callbacks are over.
	m_Meetings.clear();
	Advance(World::Get().Clock.Delta());
	if(m_Particles.empty())
		Renderer::OnDisabled();
	if(!m_Meetings.empty())
		Announce();
}

void ParticleSystem::Advance(float seconds)
{
	while(seconds > 0) {
		float step = std::min(seconds, kLongestStep);
		// Move comes first because Add already carries a newborn along by its own age; the other
		// way round it would travel twice.
		Move(step);
		if(m_Playing)
			Bear(step);
		seconds -= step;
	}
	m_Last = GetObject().GetPosition();
}

// --- Particles

void ParticleSystem::Bear(float seconds)
{
	float before = m_Time;
	m_Time += seconds;
	if(m_Time <= 0)
		return;
	// After the last round it counts as playing until its last particle is gone.
	if(!loop && before >= duration) {
		m_Playing = !m_Particles.empty();
		return;
	}
	for(const ParticleBurst &burst : bursts) {
		// Once a round: that of the time between two steps.
		float round = loop ? std::floor(m_Time / duration) * duration : 0;
		// Two rounds are tried, as a step may cross from one into the next. With duration 2 and a
		// burst at 1.95, the step from 3.9 to 4.05 has round 4 and finds the burst at 3.95. The
		// start of a step belongs to it and the end does not, so a burst on the border comes once.
		for(float at : {burst.time + round - duration, burst.time + round})
			if(at >= 0 && at >= before && at < m_Time)
				Emit(burst.Draw(m_Random));
	}
	m_Owed += rate * rateScale * seconds;
	if(rateByDistance > 0)
		m_Owed += rateByDistance * rateScale * glm::length(GetObject().GetPosition() - m_Last);
	// Spread over the step, else a slow frame shows them in clumps.
	int count = int(m_Owed);
	// The fraction waits for the next step: 2.5 owed bears 2 now and leaves 0.5.
	m_Owed -= float(count);
	// Two births in a step of 0.1 get the ages 0.025 and 0.075.
	for(int i = 0; i < count; i++)
		Add(seconds * (float(i) + 0.5f) / float(count));
}

void ParticleSystem::Add(float age)
{
	// When it is full, new ones are dropped and not made up for later.
	if(int(m_Particles.size()) >= max)
		return;
	Vec3 position, direction;
	Place(shape, angle, radius, m_Random, position, direction);
	Quat turn = shapeRotation == kZero ? Quat(1, 0, 0, 0) : Euler(shapeRotation);
	position = shapePosition + turn * (position * shapeScale);
	direction = turn * direction;

	const Object &object = GetObject();
	Particle particle;
	particle.age = age;
	// The lower limit keeps the division by life in SubmitOne away from zero.
	particle.life = std::max(Draw(lifetime), 0.01f);
	particle.size = Draw(size);
	particle.angle = Draw(rotation);
	particle.spin = Draw(spin);
	// An alpha of 0 in otherColor means that it is not set. One draw mixes all channels, so
	// colours stay on the line between the two.
	particle.color = otherColor.a > 0 ? Lerp(color, otherColor, Random01(m_Random)) : color;
	particle.position = position;
	particle.velocity = direction * Draw(speed);
	// Only x is read, so scales are taken to be the same on all axes. Local particles get theirs
	// from the matrix in Submit.
	const float scale = local ? 1 : object.GetScale().x;
	if(!local) {
		particle.size *= scale;
		particle.velocity = object.GetRotation() * particle.velocity * scale;
		// Those born during the step start half of the object's way back: 2 metres behind if it
		// moved 4. Bursts and Emit pass age 0 and start where it is now.
		particle.position = object.ToWorld(position) - (object.GetPosition() - m_Last) * (age > 0 ? 0.5f : 0.f);
	}
	// Taken before the flight of its first moments, since growth spreads a burst around this
	// point.
	particle.origin = particle.position;
	particle.position += particle.velocity * age;
	const bool isFirst = m_Particles.empty();
	const Vec3 seen = Farthest(particle);
	m_Min = isFirst ? seen : glm::min(m_Min, seen);
	m_Max = isFirst ? seen : glm::max(m_Max, seen);
	m_Scale = isFirst ? scale : std::max(m_Scale, scale);
	m_Particles.push_back(particle);
	// Cameras learn of the system with its first particle.
	if(isFirst && IsActive())
		Renderer::OnEnabled();
}

void ParticleSystem::Move(float seconds)
{
	if(m_Particles.empty())
		return;
	Vec3 min(std::numeric_limits<float>::max()), max = -min;
	float scale = local ? 1 : GetObject().GetScale().x;
	// Wind works through drag, pulling the velocity towards that of the wind; without drag it does
	// nothing.
	const Vec3 pull = (wind * drag + Vec3(0, -kGravity * gravity, 0)) * (scale * seconds);
	// Held at 0, else a drag of 15 over 0.1 seconds would give -0.5 and turn the flight around.
	const float slow = std::max(1 - drag * seconds, 0.f), jolt = turbulence * scale * seconds * 2;
	const bool mayHit = hits != ParticleHits::None;
	Particle *particle = m_Particles.data(), *end = particle + m_Particles.size();
	while(particle != end) {
		const Vec3 before = particle->position;
		Vec3 velocity = particle->velocity * slow + pull;
		if(jolt > 0)
			velocity += RandomJolt(m_Random) * jolt;
		particle->velocity = velocity;
		particle->position = before + velocity * seconds;
		particle->angle += particle->spin * seconds;
		particle->age += seconds;
		// The last particle takes the place of one that ends, and the pointer stays so that it is
		// moved too. The order of particles is therefore not kept.
		if(particle->age >= particle->life || (mayHit && Meets(*particle, before))) {
			*particle = *--end;
			continue;
		}
		const Vec3 seen = Farthest(*particle);
		min = {std::min(min.x, seen.x), std::min(min.y, seen.y), std::min(min.z, seen.z)};
		max = {std::max(max.x, seen.x), std::max(max.y, seen.y), std::max(max.z, seen.z)};
		particle++;
	}
	m_Particles.resize(size_t(end - m_Particles.data()));
	m_Min = min;
	m_Max = max;
}

// True when it ends there.
bool ParticleSystem::Meets(Particle &particle, Vec3 before)
{
	Meeting meeting;
	if(hits == ParticleHits::Water) {
		// Only a way down through the surface counts; what was already beneath it goes on
		// unhindered.
		if(particle.position.y > waterHeight || before.y < waterHeight)
			return false;
		meeting.collision.point = {particle.position.x, waterHeight, particle.position.z};
	} else {
		RayHit hit = RaycastSegment(before, particle.position);
		if(!hit)
			return false;
		meeting.object = hit.object;
		meeting.collision.point = hit.point;
		meeting.collision.normal = hit.normal;
	}
	meeting.collision.velocity = particle.velocity;
	Vec3 normal = meeting.collision.normal;
	// Lifted a little off the surface, so that the next step does not start on or behind it.
	particle.position = meeting.collision.point + normal * 0.001f;
	// Mirrored at the surface: (3, -4, 0) on level water with bounce 0.5 leaves as (1.5, 2, 0).
	particle.velocity = (particle.velocity - normal * (2 * glm::dot(particle.velocity, normal))) * bounce;
	m_Meetings.push_back(meeting);
	return bounce <= 0;
}

void ParticleSystem::Announce()
{
	std::vector<Handle<Object>> told;
	std::vector<Meeting> meetings = m_Meetings; // a callback may start something here
	Handle<Object> self = &GetObject();
	for(const Meeting &meeting : meetings) {
		// However many particles hit an object, it is told once; GetCollisions has the single
		// hits. Water has no object and counts as one.
		if(std::find(told.begin(), told.end(), meeting.object) != told.end())
			continue;
		told.push_back(meeting.object);
		auto tell = [](Handle<Object> whom, Handle<Object> what) {
			if(!whom || !what)
				return;
			for(Handle<Component> &component : whom->GetAll<Component>())
				if(component && component->IsActive())
					Guarded("a particle's collision", [&] { component->OnParticleCollision(*what); });
		};
		// For water, the system's own object stands in as the other side.
		tell(self, meeting.object ? meeting.object : self);
		if(meeting.object)
			tell(meeting.object, self);
	}
}

std::vector<ParticleCollision> ParticleSystem::GetCollisions(const Object &other) const
{
	std::vector<ParticleCollision> collisions;
	for(const Meeting &meeting : m_Meetings)
		if(meeting.object == &other || (!meeting.object && &other == &GetObject()))
			collisions.push_back(meeting.collision);
	return collisions;
}

// --- Drawing

Bounds ParticleSystem::GetBounds() const
{
	const Object &object = GetObject();
	if(m_Particles.empty())
		return {object.GetPosition()};
	// The box holds middles only, so it is widened by a whole size, which also covers the corners
	// of a turned square.
	float largest = std::max(size.x, size.y);
	if(!sizes.empty())
		largest *= *std::ranges::max_element(sizes);
	if(facing == ParticleFacing::Along)
		largest += std::max(std::abs(speed.x), std::abs(speed.y)) * stretch;
	largest *= growsAbove > 0 ? m_Scale * kMostGrowth : m_Scale;
	Bounds bounds = Bounds::Between(m_Min - Vec3(largest), m_Max + Vec3(largest));
	return local ? bounds.Transformed(object.GetMatrix()) : bounds;
}

// Where it is seen at most, from however high.
Vec3 ParticleSystem::Farthest(const Particle &particle) const
{
	// The formula by which SubmitOne places a particle, at full growth: born at 10 and now at 12,
	// it reaches 18.
	return growsAbove > 0 ? particle.origin + (particle.position - particle.origin) * kMostGrowth : particle.position;
}

// The height alone decides, so that from low down nothing outgrows the ships however far away it is.
float ParticleSystem::GrowthFrom(Vec3 eye) const
{
	// With growsAbove 100, an eye at 50 gives 1, at 250 gives 2.5 and at 1000 gives 4.
	return growsAbove > 0 ? std::clamp(std::abs(eye.y) / growsAbove, 1.f, kMostGrowth) : 1;
}

void ParticleSystem::Submit(DrawList &list)
{
	const Ref<Material> &look = GetSharedMaterial();
	if(!isSeen || m_Particles.empty() || !look || list.GetView().shadows)
		return;
	if(facing == ParticleFacing::Flat && list.GetView().mirrored)
		return; // what lies on the water has no image in it
	Mat4 place = local ? GetObject().GetMatrix() : Mat4(1);
	const float scale = local ? GetObject().GetScale().x : 1, growth = GrowthFrom(list.Eye());
	const Vec3 center = GetBounds().center;
	const bool flat = facing == ParticleFacing::Flat;
	const int steps = flat ? StepsOverWaves(center, size.y * m_Scale * growth, list.GetView()) : 1;
	// The room asked for must match what SubmitOne writes: four corners for each of steps * steps
	// pieces.
	Vertex *corners = list.AddQuads(look, int(m_Particles.size()) * steps * steps, center);
	for(const Particle &particle : m_Particles)
		corners = SubmitOne(particle, list, place, scale, growth, steps, corners);
}

// Returns where the next one's corners go.
Vertex *ParticleSystem::SubmitOne(const Particle &particle, const DrawList &list, const Mat4 &place, float scale, float growth,
                                  int steps, Vertex *corners) const
{
	float share = particle.age / particle.life;
	float half = particle.size * Along(sizes, share, 1.f) * scale * growth * 0.5f;
	uint32_t paint = PackColor(particle.color * Along(colors, share, Color()));
	Vec3 middle = Vec3(place * Vec4(particle.origin + (particle.position - particle.origin) * growth, 1));
	if(leastPixels > 0)
		half = std::max(half, leastPixels * list.PixelSize(middle) * 0.5f);
	Vec3 right = list.Right(), up = list.Up();
	bool round = facing == ParticleFacing::Camera || facing == ParticleFacing::Upright; // lit like a ball
	if(facing == ParticleFacing::Flat) {
		// A single piece is raised as a whole here; with several, each corner is laid on the waves
		// below.
		if(steps == 1)
			middle = OnWaves(middle, list.GetView());
		right = kRight;
		up = kForward;
	} else if(facing == ParticleFacing::Upright) {
		up = kUp;
		right = Normalise(glm::cross(up, list.Forward()));
	}
	if(facing == ParticleFacing::Along) {
		Vec3 flight = glm::mat3(place) * particle.velocity;
		// At speed 10, stretch 0.1, half 0.2 and no growth this is 0.5 + 0.2, so the picture is
		// 1.4 long and 0.4 wide.
		up = flight * (stretch * growth * 0.5f) + Normalise(flight) * half;
		right = Normalise(glm::cross(flight, middle - list.Eye())) * half;
	} else {
		float turn = particle.angle * kDegToRad, c = std::cos(turn) * half, s = std::sin(turn) * half;
		// Kept apart because the next line still needs the old right. From here on both axes are
		// half an edge long.
		Vec3 across = right * c + up * s;
		up = up * c - right * s;
		right = across;
	}
	const Vec2 places[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
	// A corner lies 1.414 times half from the middle, so this makes the normals there of length 1.
	float outwards = half > 0 ? 0.7071f / half : 0;
	for(int piece = 0; piece < steps * steps; piece++)
		for(Vec2 corner : places) {
			// With steps 2, piece 3 begins at (0.5, 0.5), so the pieces together show the picture
			// once.
			const Vec2 spot = (corner + Vec2(piece % steps, piece / steps)) / float(steps);
			const Vec3 offset = right * (spot.x * 2 - 1) - up * (spot.y * 2 - 1), point = middle + offset;
			*corners++ = {steps > 1 ? OnWaves(point, list.GetView()) : point, round ? offset * outwards : kUp, spot, paint};
		}
	return corners;
}

} // namespace engine
