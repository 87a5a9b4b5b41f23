#include "battle/units/ship/ship_lookout.h"

#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/physics/navigation.h"

namespace {

constexpr float kInterval = 0.25f, kStep = 2; // seconds
constexpr float kWayOut = 120;                // degrees: whoever can still turn so far gets clear of any coast
constexpr float kOffShore = 4, kApart = 3;    // from her side to a coast, and to a friend's
constexpr float kLandFirst = 100;             // times as bad as a friend
constexpr float kReluctance = 1;              // to leave her course for a trifle
constexpr float kObedience = 20;              // the same for a ship that was sent somewhere
constexpr float kOnCourse = 45;               // degrees: a ship with an order need not turn to her point first
constexpr float kAstern = 0.3f;               // of her length: who is farther back than this gives way alone
// Of her top speed. Who slows down more for a friend never catches up with her fleet; a coast or an order may take more.
constexpr float kHalfAhead = 0.6f, kSlowAhead = 0.3f;

float Cross(Vec3 a, Vec3 b) { return a.x * b.z - a.z * b.x; }

float DistanceToLine(Vec3 point, Vec3 start, Vec3 way)
{
	return glm::distance(point, start + way * Clamp01(glm::dot(point - start, way) / glm::dot(way, way)));
}

// Whether the player has sent her somewhere. A convoy's point comes from its level.
bool HasOrder(const UnitControl_Ship &ship)
{
	return ship.m_UnitControl->UnitControlable && (ship.m_ManualTarget_UC || ship.m_ManualTarget_Point != kNoPoint);
}

} // namespace

// Her hull as it sails on.
class ShipLookout::Hull {
public:
	float turn = 0;  // still to be made; then she holds her course
	float speed = 1; // that she takes up, as a share of the highest

	explicit Hull(const UnitControl_Ship &ship)
	{
		const PredictionStatus &now = *ship.m_PredictionStatus;
		m_Position = now.m_Position;
		m_Forward = now.m_Forward;
		m_Speed = now.m_MoveSpeed;
		m_TopSpeed = now.m_MaxMoveSpeed;
		m_TurnSpeed = now.m_TurnSpeed;
		m_Rudder = std::max(ship.m_SpecStatus->Hull.RudderSpeed, 1.f);
		m_Acceleration = ship.m_SpecStatus->Hull.Acceleration;
		m_Length = now.m_Length;
		m_Stern = now.m_BodyCenter.z - 0.5f * now.m_Length;
		m_Margin = 0.5f * now.m_Beam + kOffShore;
	}

	void Advance()
	{
		const float angle = Swing() * kDegToRad;
		const Vec3 before = m_Forward;
		m_Forward = Normalise(before * std::cos(angle) + RightOf(before) * std::sin(angle));
		m_Position += Normalise(before + m_Forward) * (m_Speed * kStep);
		const float wanted = speed * m_TopSpeed;
		m_Speed = m_Speed > wanted ? std::max(m_Speed - kBrakingPower * m_Acceleration * kStep, wanted)
		                           : std::min(m_Speed + m_Acceleration * kStep, wanted);
	}

	Keel GetKeel() const { return {m_Position + m_Forward * m_Stern, m_Forward * m_Length}; }

	// How far she is into water that is too near to land. Her stern may swing close by, and a touch is far worse than a
	// long time near a coast.
	float Shoal() const
	{
		const Keel keel = GetKeel();
		float depth = std::max(0.f, m_Margin - kOffShore - OffShore(keel.stern));
		for(const float place : {0.5f, 1.f})
			depth = std::max(depth, m_Margin - OffShore(keel.stern + keel.toBow * place));
		return depth * depth * depth * depth;
	}

	// The same for all of a turn away from her course.
	float ShoalOnTheWayOut(float angle) const
	{
		Hull leaving = *this;
		leaving.turn = angle;
		float shoal = Shoal();
		for(int step = StepsToTurnAway(); step > 0; step--) {
			leaving.Advance();
			shoal += leaving.Shoal();
		}
		return shoal;
	}

	int StepsToTurnAway() const { return int(kWayOut / (m_Rudder * kStep)) + 2; }
	bool IsNearLand() const
	{
		return OffShore(m_Position) <
		       m_TopSpeed * kStep * float(std::max(StepsToTurnAway() + 1, int(kSteps))) + m_Length + m_Margin;
	}

private:
	// The rudder comes over within a step.
	float Swing()
	{
		const float wanted = turn == 0 ? 0 : turn > 0 ? m_Rudder : -m_Rudder;
		const float shifting = std::min(std::abs(wanted - m_TurnSpeed) / m_Rudder, kStep);
		const float angle = 0.5f * (m_TurnSpeed + wanted) * shifting + wanted * (kStep - shifting);
		m_TurnSpeed = wanted;
		if(turn == 0)
			return angle;
		const bool isDone = angle * turn > 0 && std::abs(angle) >= std::abs(turn);
		const float made = isDone ? turn : angle;
		turn -= made;
		if(isDone)
			m_TurnSpeed = 0;
		return made;
	}

	Vec3 m_Position, m_Forward;
	float m_Speed, m_TopSpeed, m_TurnSpeed, m_Rudder, m_Acceleration;
	float m_Length, m_Stern, m_Margin;
};

void ShipLookout::Watch(const UnitControl_Ship &ship)
{
	constexpr int kWatches = 8; // not everybody looks in the same frame
	if(GameTime() < m_NextLook)
		return;
	m_NextLook = GameTime() + (m_NextLook == 0 ? kInterval * float(ship.m_Number % kWatches) / kWatches : kInterval);
	m_Beam = ship.DiveCheck() ? 0 : ship.m_PredictionStatus->m_Beam;
	m_HasOrder = HasOrder(ship);
	ListFriends(ship);

	constexpr float kSlightly = 15, kHard = 45;
	const std::optional<float> turns[] = {{}, 0, kSlightly, -kSlightly, kHard, -kHard};
	const Hull now(ship);
	float least = std::numeric_limits<float>::max();
	for(const float speed : {1.f, kHalfAhead, kSlowAhead}) {
		if(least == 0 || (speed == kSlowAhead && least < kLandFirst && !m_HasOrder))
			break;
		for(const std::optional<float> &turn : turns) {
			const float trouble = Try(now, {turn, speed}) + Reluctance({turn, speed});
			if(trouble < least) {
				least = trouble;
				m_Chosen = {turn, speed};
				m_Course = m_Trial;
			}
			if(least == 0)
				break;
		}
	}
	m_Brakes = m_Chosen.speed < 1 && ship.m_MoveSpeed > m_Chosen.speed * ship.m_PredictionStatus->m_MaxMoveSpeed;
}

// What she has against it in clear water. With an order she would rather slow down than not turn to her point. Where
// friends to whom she gives way have one too she doesn't insist, or a fleet that is sent to one place would run into itself.
float ShipLookout::Reluctance(const Manoeuvre &manoeuvre) const
{
	if(m_Overtakes)
		return kReluctance * (1 - manoeuvre.speed);
	if(!manoeuvre.turn)
		return 0;
	return m_HasOrder ? (m_FriendHasOrder ? kReluctance : kObedience) * manoeuvre.speed : kReluctance;
}

void ShipLookout::Correct(MoveAxis &engine, TurnAxis &rudder) const
{
	if(m_Brakes)
		engine = MoveAxis::Back;
	if(const std::optional<float> &turn = m_Chosen.turn)
		rudder = *turn == 0 ? TurnAxis::Reset : *turn > 0 ? TurnAxis::Right : TurnAxis::Left;
}

// Sails that course on, and tells how badly it goes: 0 is clear water.
float ShipLookout::Try(Hull hull, const Manoeuvre &manoeuvre)
{
	hull.turn = manoeuvre.turn.value_or(m_Turn);
	hull.speed = m_Engine == MoveAxis::Back ? std::min(manoeuvre.speed, kSlowAhead) : manoeuvre.speed;
	const bool nearLand = hull.IsNearLand();
	const size_t steps = nearLand ? std::max(kSteps, size_t(hull.StepsToTurnAway())) : kSteps;
	float shoal = 0, wayOut = 0;
	for(size_t step = 0; step < steps; step++) {
		hull.Advance();
		if(step < kSteps)
			m_Trial[step] = hull.GetKeel();
		// Land ahead is no trouble as long as she could still turn away from it at the next look.
		if(nearLand && step == 0)
			wayOut = std::min(hull.ShoalOnTheWayOut(kWayOut), hull.ShoalOnTheWayOut(-kWayOut));
		if(wayOut > 0)
			shoal += hull.Shoal();
	}
	return kLandFirst * std::min(shoal, wayOut) + Crowding();
}

// --- Friends

// Whoever has no order gives way to one that has. Otherwise the one astern does, and side by side both do. A flagship
// keeps her course, or her fleet would never form up; but an order may take her right through it.
bool ShipLookout::GivesWay(const UnitControl_Ship &ship, const UnitControl_Ship &other)
{
	if(HasOrder(other) && !HasOrder(ship))
		return true;
	if(ship.m_LegionGroupInfo == other.m_LegionGroupInfo) {
		if(other.FleetLeaderCheck())
			return true;
		if(ship.FleetLeaderCheck() && !HasOrder(ship))
			return false;
	}
	const PredictionStatus &now = *ship.m_PredictionStatus;
	return glm::dot(other.m_PredictionStatus->BodyCenterWorld() - now.BodyCenterWorld(), now.m_Forward) > -kAstern * now.m_Length;
}

void ShipLookout::ListFriends(const UnitControl_Ship &ship)
{
	m_Friends.clear();
	m_FriendHasOrder = m_Overtakes = false;
	if(m_Beam == 0)
		return;
	const PredictionStatus &now = *ship.m_PredictionStatus;
	for(const Ref<UnitControl> &unit : Manager_Game::Instance()->m_StageLevelUnit) {
		const UnitControl_Ship &other = *unit->UC_Ship;
		if(&other == &ship || other.m_Legion != ship.m_Legion || other.m_SlotStatus != ShipSlotStatus::Play || !other.m_Lookout ||
		   other.m_Lookout->m_Beam == 0)
			continue;
		const PredictionStatus &her = *other.m_PredictionStatus;
		const float reach = now.m_Length + her.m_Length + kStep * kSteps * (now.m_MaxMoveSpeed + her.m_MaxMoveSpeed);
		if(glm::distance(her.m_Position, now.m_Position) < reach && GivesWay(ship, other)) {
			m_Friends.push_back(other.m_Lookout.get());
			m_FriendHasOrder |= HasOrder(other);
			m_Overtakes |= m_HasOrder && std::abs(m_Turn) < kOnCourse && other.m_LegionGroupInfo != ship.m_LegionGroupInfo;
		}
	}
}

// How near she comes to them, and how soon.
float ShipLookout::Crowding() const
{
	float crowding = 0;
	for(const ShipLookout *other : m_Friends) {
		const float room = 0.5f * (m_Beam + other->m_Beam) + kApart;
		for(size_t step = 0; step < kSteps; step++)
			crowding += std::max(0.f, room - Distance(m_Trial[step], other->m_Course[step])) * (1 - float(step) / kSteps);
	}
	return crowding;
}

float ShipLookout::Distance(const Keel &one, const Keel &other)
{
	const Vec3 between = other.stern - one.stern;
	const float reach = glm::length(one.toBow) + glm::length(other.toBow), apart = glm::length(between);
	if(apart > 2 * reach)
		return apart - reach;
	if(const float area = Cross(one.toBow, other.toBow); std::abs(area) > 1e-4f) {
		const float onOne = Cross(between, other.toBow) / area, onOther = Cross(between, one.toBow) / area;
		if(onOne == Clamp01(onOne) && onOther == Clamp01(onOther))
			return 0;
	}
	return std::min(
	        {DistanceToLine(one.stern, other.stern, other.toBow), DistanceToLine(one.stern + one.toBow, other.stern, other.toBow),
	         DistanceToLine(other.stern, one.stern, one.toBow), DistanceToLine(other.stern + other.toBow, one.stern, one.toBow)});
}
