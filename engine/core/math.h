#pragma once
// Vectors, turns and the small arithmetic that game rules are written in.
// Axes are left-handed: x right, y up, z forward. Angles are degrees.

#include <algorithm>
#include <cmath>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

constexpr float kDegToRad = 0.01745329252f;
constexpr float kRadToDeg = 57.29577951f;
constexpr float kFullTurn = 6.2831853f; // radians

inline constexpr Vec3 kZero{0, 0, 0};
inline constexpr Vec3 kOne{1, 1, 1};
inline constexpr Vec3 kRight{1, 0, 0};
inline constexpr Vec3 kUp{0, 1, 0};
inline constexpr Vec3 kForward{0, 0, 1};

struct Color {
	float r = 1, g = 1, b = 1, a = 1;
	bool operator==(const Color &) const = default;
	Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
	Color operator*(Color other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }
};

inline float Clamp01(float value) { return std::clamp(value, 0.f, 1.f); }
// Follows the straight line from a to b; the fraction is held inside 0..1.
inline float Lerp(float a, float b, float fraction) { return a + (b - a) * Clamp01(fraction); }
inline Vec2 Lerp(Vec2 a, Vec2 b, float fraction) { return a + (b - a) * Clamp01(fraction); }
inline Vec3 Lerp(Vec3 a, Vec3 b, float fraction) { return a + (b - a) * Clamp01(fraction); }
Color Lerp(Color a, Color b, float fraction);
// Where value lies between a and b, 0..1; 0 when the two are equal.
float InverseLerp(float a, float b, float value);
float MoveTowards(float current, float target, float maxStep);
Vec3 MoveTowards(Vec3 current, Vec3 target, float maxStep);

// The remainder that never turns negative: Repeat(-10, 360) is 350.
float Repeat(float value, float length);
// The shortest signed turn from one heading to another, -180..180.
float DeltaAngle(float from, float to);
float LerpAngle(float a, float b, float fraction);
float MoveTowardsAngle(float current, float target, float maxStep);

// A vector too short to have a direction normalises to 0 instead of to nonsense.
Vec3 Normalise(Vec3 v);
Vec2 Normalise(Vec2 v);
// The angle between two directions, 0..180; 0 when either has no length.
float Angle(Vec3 from, Vec3 to);
// The same with the sign of the turn around the axis.
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);
Vec3 ProjectOnPlane(Vec3 v, Vec3 normal);

// Applies roll (z), then pitch (x), then yaw (y).
Quat Euler(float x, float y, float z);
inline Quat Euler(Vec3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
// The angles that Euler() turns back into the same rotation, each 0..360.
Vec3 EulerAngles(Quat rotation);
Quat AngleAxis(float degrees, Vec3 axis);
Quat LookRotation(Vec3 forward, Vec3 up = kUp);
Quat FromToRotation(Vec3 from, Vec3 to);
Quat RotateTowards(Quat from, Quat to, float maxDegrees);
Quat Slerp(Quat a, Quat b, float fraction);

// Half to even, the way every rounding to a whole number works unless a rule says otherwise.
int RoundToInt(float value);
int FloorToInt(float value);
int CeilToInt(float value);
float Sign(float value); // 1 for 0

// A generator of chance. Floats include both ends, integers exclude the upper.
class RandomSource {
public:
	RandomSource();
	void Seed(unsigned seed) { m_State = seed; }
	float Range(float min, float max) { return min + (max - min) * Value(); }
	int Range(int min, int maxExclusive);
	float Value(); // 0..1, both included
	Vec3 OnUnitSphere();
	Vec3 InsideUnitSphere() { return OnUnitSphere() * std::cbrt(Value()); }
	Vec2 InsideUnitCircle();

private:
	uint32_t Next();
	uint64_t m_State;
};

// For what is only seen and heard: whether that is shown changes nothing that the rules draw.
RandomSource &EffectRandom();

// The rules' own.
namespace random {
void Seed(unsigned seed); // that of the effects too
float Range(float min, float max);
int Range(int min, int maxExclusive);
float Value(); // 0..1, both included
Vec3 OnUnitSphere();
Vec3 InsideUnitSphere();
Vec2 InsideUnitCircle();
} // namespace random

} // namespace engine
