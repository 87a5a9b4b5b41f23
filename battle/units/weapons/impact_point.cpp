/*
 * Works out the point at which a shot meets a moving ship, and keeps the answers for one frame.
 * KnownLeads looks for a stored answer first and otherwise asks ImpactPoint, which finds the time
 * of flight and then the target's predicted place at that time.
 */
#include "battle/units/weapons/impact_point.h"

#include "battle/control/prediction_status.h"
#include "battle/units/ship/unit_control_ship.h"

namespace {

constexpr int kRounds = 11;

float FlightTime(Vec3 shooterPos, float shootSpeed, const PredictionStatus &course)
{
	// A time of zero aims at where the target is now, and keeps a speed of zero out of the
	// division.
	if(course.m_MoveSpeed == 0 || shootSpeed <= 0)
		return 0;
	const float closeEnough = FrameTime();
	float time = glm::distance(shooterPos, course.m_Position) / shootSpeed;
	float best = 0, bestGap = kNever;
	for(int round = 0; round < kRounds; round++) {
		float next = glm::distance(shooterPos, course.TimePredictionWorld(time, true)) / shootSpeed;
		float gap = std::abs(time - next), middle = (time + next) / 2;
		if(gap < closeEnough)
			return middle;
		if(gap < bestGap) {
			bestGap = gap;
			best = middle;
		}
		time = next;
	}
	return best; // a shot slower than its target never settles
}

} // namespace

Vec3 ImpactPoint::CalPoint(Vec3 shooterPos, float shootSpeed, const UnitControl_Ship &target)
{
	const PredictionStatus &course = *target.m_PredictionStatus;
	return course.TimePredictionWorld(FlightTime(shooterPos, shootSpeed, course), true);
}

Vec3 KnownLeads::Get(Vec3 shooterPos, float shootSpeed, const UnitControl_Ship &target)
{
	const int frame = World::Get().Clock.Frame();
	if(std::exchange(m_Frame, frame) != frame)
		m_Count = 0;
	// The shooter's position is not compared: whoever asks first in a frame sets the point for the
	// same target and speed.
	for(size_t i = 0; i < m_Count; i++)
		if(m_Leads[i].target == &target && m_Leads[i].speed == shootSpeed)
			return m_Leads[i].point;
	Vec3 point = ImpactPoint::CalPoint(shooterPos, shootSpeed, target);
	// When all eight places are taken, the point is still worked out but not kept.
	if(m_Count < m_Leads.size())
		m_Leads[m_Count++] = {&target, shootSpeed, point};
	return point;
}

Vec3 RandomHeading()
{
	const float x = random::Range(-1.f, 1.f);
	const float z = random::Range(-1.f, 1.f);
	return Normalise(Vec3(x, 0, z));
}
