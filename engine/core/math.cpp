/*
 * Works out blends, angles, rotations and chance. Normalise returns zero for a vector too short to
 * have a direction, and the rotation functions test for exactly that before they build on it.
 * Angle differences go through DeltaAngle, which picks the short way round. Chance has two
 * sources, one behind the functions in random and one given out by EffectRandom, and random::Seed
 * sets both.
 */
#include "engine/core/math.h"

#include <random>

namespace engine {

Color Lerp(Color a, Color b, float fraction)
{
	return {Lerp(a.r, b.r, fraction), Lerp(a.g, b.g, fraction), Lerp(a.b, b.b, fraction), Lerp(a.a, b.a, fraction)};
}

// Equal bounds would divide by zero. Falling bounds work: 8 between 10 and 0 gives 0.2.
float InverseLerp(float a, float b, float value) { return a == b ? 0 : Clamp01((value - a) / (b - a)); }

float MoveTowards(float current, float target, float maxStep)
{
	// The last step lands on the target itself, so it cannot overshoot.
	if(std::abs(target - current) <= maxStep)
		return target;
	return current + Sign(target - current) * maxStep;
}

Vec3 MoveTowards(Vec3 current, Vec3 target, float maxStep)
{
	Vec3 way = target - current;
	float length = glm::length(way);
	return length <= maxStep || length == 0 ? target : current + way / length * maxStep;
}

// Rounding down wraps negatives upward: -30 in 360 gives 330. The clamp catches what float
// rounding leaves outside.
float Repeat(float value, float length) { return std::clamp(value - std::floor(value / length) * length, 0.f, length); }

float DeltaAngle(float from, float to)
{
	// From 350 to 10 the difference of -340 becomes 20; from 10 to 350 it is 340, hence -20.
	float delta = Repeat(to - from, 360);
	return delta > 180 ? delta - 360 : delta;
}

float LerpAngle(float a, float b, float fraction) { return a + DeltaAngle(a, b) * Clamp01(fraction); }

float MoveTowardsAngle(float current, float target, float maxStep)
{
	float delta = DeltaAngle(current, target);
	if(-maxStep < delta && delta < maxStep)
		return target;
	// Aims at current + delta and not at target: from 350 to 10 in steps of 5 it heads for 370 and
	// returns 355.
	return MoveTowards(current, current + delta, maxStep);
}

Vec3 Normalise(Vec3 v)
{
	float length = glm::length(v);
	return length > 1e-5f ? v / length : kZero;
}

Vec2 Normalise(Vec2 v)
{
	float length = glm::length(v);
	return length > 1e-5f ? v / length : Vec2(0);
}

float Angle(Vec3 from, Vec3 to)
{
	float lengths = std::sqrt(glm::dot(from, from) * glm::dot(to, to));
	if(lengths < 1e-15f)
		return 0;
	// Rounding can push the quotient just past 1, where acos gives no number.
	return std::acos(std::clamp(glm::dot(from, to) / lengths, -1.f, 1.f)) * kRadToDeg;
}

float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) { return Angle(from, to) * Sign(glm::dot(axis, glm::cross(from, to))); }

Vec3 ProjectOnPlane(Vec3 v, Vec3 normal)
{
	float square = glm::dot(normal, normal);
	// Dividing by the squared length lets the normal have any length but zero.
	return square < 1e-12f ? v : v - normal * (glm::dot(v, normal) / square);
}

Quat AngleAxis(float degrees, Vec3 axis)
{
	Vec3 unit = Normalise(axis);
	return unit == kZero ? Quat(1, 0, 0, 0) : glm::angleAxis(degrees * kDegToRad, unit);
}

// The rightmost turn acts first: z, then x, then y. EulerAngles relies on this order.
Quat Euler(float x, float y, float z) { return AngleAxis(y, kUp) * AngleAxis(x, kRight) * AngleAxis(z, kForward); }

Vec3 EulerAngles(Quat q)
{
	// Read back from the rotated axes. Straight up or down, roll and yaw turn around the
	// same line: all of the turn is given to yaw, so that writing the angles back keeps the pose.
	glm::mat3 m = glm::mat3_cast(glm::normalize(q));
	Vec3 forward = m[2];
	// The hypot is never negative, so x stays within 90 degrees of level.
	float x = std::atan2(-forward.y, std::hypot(forward.x, forward.z));
	float y, z;
	if(std::abs(forward.y) < 0.99999f) {
		y = std::atan2(forward.x, forward.z);
		z = std::atan2(m[0].y, m[1].y);
	} else {
		y = std::atan2(-m[0].z, m[0].x);
		z = 0;
	}
	auto positive = [](float radians) {
		float degrees = radians * kRadToDeg;
		return degrees < 0 ? degrees + 360 : degrees;
	};
	return {positive(x), positive(y), positive(z)};
}

Quat LookRotation(Vec3 forward, Vec3 up)
{
	Vec3 z = Normalise(forward);
	if(z == kZero)
		return {1, 0, 0, 0};
	Vec3 x = Normalise(glm::cross(up, z));
	// Up runs along forward and gives no side, so the shortest turn is taken.
	if(x == kZero)
		return FromToRotation(kForward, z);
	return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Quat FromToRotation(Vec3 from, Vec3 to)
{
	Vec3 a = Normalise(from), b = Normalise(to);
	if(a == kZero || b == kZero)
		return {1, 0, 0, 0};
	float cosine = glm::dot(a, b);
	if(cosine > 0.999999f)
		return {1, 0, 0, 0};
	if(cosine < -0.999999f) {
		// Opposite directions have no axis of their own. Any perpendicular serves, and kUp steps
		// in where a lies close to kRight.
		Vec3 side = glm::cross(std::abs(a.x) < 0.9f ? kRight : kUp, a);
		return AngleAxis(180, side);
	}
	return AngleAxis(Angle(a, b), glm::cross(a, b));
}

Quat Slerp(Quat a, Quat b, float fraction) { return glm::slerp(a, b, Clamp01(fraction)); }

Quat RotateTowards(Quat from, Quat to, float maxDegrees)
{
	// A quaternion and its negative are the same pose, hence abs; the dot product holds half the
	// angle, hence 2.
	float angle = 2 * std::acos(std::min(std::abs(glm::dot(from, to)), 1.f)) * kRadToDeg;
	return angle <= maxDegrees || angle == 0 ? to : Slerp(from, to, maxDegrees / angle);
}

// Halves go to the even neighbour in the default rounding mode: 2.5 gives 2, 3.5 gives 4.
int RoundToInt(float value) { return int(std::nearbyint(value)); }

int FloorToInt(float value) { return int(std::floor(value)); }

int CeilToInt(float value) { return int(std::ceil(value)); }

// Zero counts as positive, so SignedAngle keeps a half turn at 180.
float Sign(float value) { return value < 0 ? -1.f : 1.f; }

// --- Chance.

RandomSource::RandomSource() : m_State(std::random_device{}()) {}

// A counter whose bits are stirred: every seed, however small, gives a sequence of its own.
uint32_t RandomSource::Next()
{
	uint64_t bits = m_State += 0x9e3779b97f4a7c15;
	bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9;
	bits = (bits ^ bits >> 27) * 0x94d049bb133111eb;
	return uint32_t(bits >> 32);
}

// 24 bits are what a float holds exactly, both ends included.
float RandomSource::Value() { return float(Next() >> 8) / float(0xffffff); }

int RandomSource::Range(int min, int maxExclusive)
{
	// Range(5, 2) becomes Range(3, 6), which gives 3 to 5.
	if(min > maxExclusive)
		std::swap(++min, ++maxExclusive); // the first bound is the one included, also when it is the larger
	// Scales 32 random bits to the width and keeps the whole part. Equal bounds give min.
	return int(min + int64_t(Next() * uint64_t(int64_t(maxExclusive) - min) >> 32));
}

Vec3 RandomSource::OnUnitSphere()
{
	// An even spread of heights covers the sphere evenly; ring is its radius at that height, 0.8
	// at 0.6.
	float z = Range(-1.f, 1.f), angle = Range(0.f, 360.f) * kDegToRad, ring = std::sqrt(1 - z * z);
	return {ring * std::cos(angle), ring * std::sin(angle), z};
}

Vec2 RandomSource::InsideUnitCircle()
{
	// Without the root, points would crowd the centre: 0.25 gives radius 0.5, which encloses a
	// quarter of the area.
	float angle = Range(0.f, 360.f) * kDegToRad, radius = std::sqrt(Value());
	return {radius * std::cos(angle), radius * std::sin(angle)};
}

RandomSource &EffectRandom()
{
	static RandomSource source;
	return source;
}

namespace random {
namespace {

// Kept apart from EffectRandom, so draws there do not shift this sequence.
RandomSource &Rules()
{
	static RandomSource source;
	return source;
}

} // namespace

void Seed(unsigned seed)
{
	Rules().Seed(seed);
	EffectRandom().Seed(~seed);
}

float Value() { return Rules().Value(); }
float Range(float min, float max) { return Rules().Range(min, max); }
int Range(int min, int maxExclusive) { return Rules().Range(min, maxExclusive); }
Vec3 OnUnitSphere() { return Rules().OnUnitSphere(); }
Vec3 InsideUnitSphere() { return Rules().InsideUnitSphere(); }
Vec2 InsideUnitCircle() { return Rules().InsideUnitCircle(); }

} // namespace random

} // namespace engine
