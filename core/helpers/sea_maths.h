#pragma once
// Small mathematics for whoever tunes ships: sines by whole degree, where circles and lines meet on the sea's
// plane, and the drag of a hull. Nothing here knows a scene.

#include <array>

#include "engine/core/math.h"

namespace Orvendale {

using engine::Vec2;
using engine::Vec3;

class Trigonometric {
public:
	Trigonometric();
	float Sin(float degree) const { return m_Sin[IndexOf(degree)]; }
	float Cos(float degree) const { return m_Cos[IndexOf(degree)]; }
	// Steepest one degree before the vertical, and held there over the whole backward half.
	float Tan(float degree) const;

private:
	static size_t IndexOf(float degree);
	std::array<float, 360> m_Sin, m_Cos;
};

// Each call leaves its answer in the fields. Only x and z count; answers have the height 0.
class MathGeometry {
public:
	int m_IntersectionCount = 0;
	std::array<Vec3, 2> m_IntersectionPoint{}; // zero beyond the count

	// --- Of CrashPoint, for each place where the two turning circles cross
	std::array<bool, 2> m_UseCheck{}; // both ships will be there at about the same time
	std::array<Vec3, 2> m_Point{};
	std::array<Vec2, 2> m_Time{};                     // until the first (x) and the second ship (y) is there
	std::array<Vec2, 2> m_TimeSign{Vec2(1), Vec2(1)}; // -1: it lies behind her

	void Init() { *this = {}; }
	void IntersectionCircle2Line(Vec3 center, float radius, Vec3 point01, Vec3 point02);
	void IntersectionCircle2SegmentLine(Vec3 center, float radius, Vec3 point01, Vec3 point02); // strictly between the two
	void IntersectionCircle2Circle(Vec3 center01, float radius01, Vec3 center02, float radius02);

	// For two manoeuvre records, such as a battle's PredictionStatus.
	template<class Course>
	void CrashPoint(const Course &requester, const Course &target, float crashInterval)
	{
		auto turnOf = [](const Course &course) {
			return Turn{course.m_Position, course.m_Forward, course.WorldCenter(), course.m_TurnRadius, course.m_TurnSpeed};
		};
		CrashPoint({turnOf(requester), turnOf(target)}, crashInterval);
	}

private:
	struct Turn {
		Vec3 position, forward, center;
		float radius, speed;
	};
	void CrashPoint(const std::array<Turn, 2> &ships, float crashInterval);
	void SetPoints(std::initializer_list<Vec2> points);
};

struct MathPhysics {
	static constexpr float GravityForce = 9.8f, Density = 1000, AirDragCoefficientByTurn = 1.2f;

	static float AirDragCoefficient(float speed = 0) { return speed < 0 ? 0.65f : 0.55f; } // more when going astern
	static float DragForce(float density, float speed, float width, float height, float airDragCoefficient)
	{
		return density * 0.5f * speed * speed * width * height * airDragCoefficient;
	}
	static float DragForce(float speed, float width, float height)
	{
		return DragForce(Density, speed, width, height, AirDragCoefficient(speed));
	}
	static float TurnDragForce(float speed, float width, float height)
	{
		return DragForce(Density, speed, width, height, AirDragCoefficientByTurn) * 0.5f;
	}
	static float DragForce2Speed(float power, float width, float height)
	{
		return std::sqrt(power / DragForce(1, width, height));
	}
	static float TurnDragForce2Speed(float power, float width, float height)
	{
		return std::sqrt(power / TurnDragForce(1, width, height));
	}
};

} // namespace Orvendale
