#include "battle/control/camera_framing.h"

#include <limits>

namespace {

// Where the edges of a view through some points cross a plane behind them all, along one axis of the picture.
struct ProjectionHits {
	float Max = std::numeric_limits<float>::lowest(), Min = std::numeric_limits<float>::max();

	void Add(float place, float halfSpan)
	{
		Max = std::max(Max, place + halfSpan);
		Min = std::min(Min, place - halfSpan);
	}
	ProjectionHits AddPadding(float paddingToMax, float paddingToMin) const { return {Max + paddingToMax, Min - paddingToMin}; }
	float Middle() const { return (Max + Min) / 2; }
	float RequiredDistance(float fovTan) const { return (Max - Min) * 0.5f / fovTan; }
};

} // namespace

// Any plane across the view gives the same pose, so the one through the first point saves looking for the farthest.
PositionAndRotation TargetPositionAndRotation(std::span<const Vec3> points, Quat rotation, Vec2 fovTan,
                                              const EditControl &paddings)
{
	const Quat inverse = glm::conjugate(rotation);
	const float plane = (inverse * points[0]).z;
	ProjectionHits across, up;
	for(const Vec3 &point : points) {
		const Vec3 seen = inverse * point;
		across.Add(seen.x, fovTan.x * (plane - seen.z));
		up.Add(seen.y, fovTan.y * (plane - seen.z));
	}
	across = across.AddPadding(paddings.m_PaddingRight, paddings.m_PaddingLeft);
	up = up.AddPadding(paddings.m_PaddingUp, paddings.m_PaddingDown);
	const float distance = std::max(across.RequiredDistance(fovTan.x), up.RequiredDistance(fovTan.y));
	return {rotation * Vec3(across.Middle(), up.Middle(), plane - distance), rotation};
}

PositionAndRotation Between(const PositionAndRotation &end, const PositionAndRotation &start, float factor)
{
	const Quat nearer = glm::dot(end.Rotation, start.Rotation) < 0 ? -start.Rotation : start.Rotation;
	return {Lerp(end.Position, start.Position, factor), glm::normalize(glm::lerp(end.Rotation, nearer, Clamp01(factor)))};
}

void EasedMove::Start(const PositionAndRotation &origin, float seconds)
{
	m_Origin = origin;
	m_Left = m_Length = seconds;
}

PositionAndRotation EasedMove::Advance(const PositionAndRotation &target)
{
	m_Left = std::max(m_Left - World::Get().Clock.RealDelta(), 0.f);
	return Between(target, m_Origin, glm::smoothstep(0.f, m_Length, m_Left));
}
