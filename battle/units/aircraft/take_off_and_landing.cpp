// From the deck until the squadron has gathered, and from the end of its mission back to the deck.
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/prediction_status.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/ship/unit_control_ship.h"

void UnitControl_Aircraft::TakeOff()
{
	if(m_FlightPlan < FlightPlan::Ready || m_FlightPlan > FlightPlan::Gathering)
		return;
	m_FlightSequence = FlightSequence::TakeOff;
	if(m_FlightPlan == FlightPlan::Ready) {
		WaitForRunway();
		return;
	}
	SetData();
	if(m_FlightPlan == FlightPlan::Launch)
		RunAlongDeck();
	else
		ClimbOut();
}

// The leader goes at once, the others in turn.
void UnitControl_Aircraft::WaitForRunway()
{
	if(!HasHome()) {
		SetEnd();
		return;
	}
	if(takeOffTime == 0)
		takeOffTime = GameTime() + m_MotherShip->lunchInterval * float(m_SquardronNumber);
	if(takeOffTime >= GameTime())
		return;
	takeOffTime = 0;
	SetPlan(FlightPlan::Launch);
	m_ThisT->SetPose(m_TakeOffPoint->GetPosition(), m_MotherShip->m_UnitBody->GetRotation());
}

void UnitControl_Aircraft::RunAlongDeck()
{
	const Vec3 takeOffPoint = m_TakeOffPoint->GetPosition();
	m_ThisT->SetRotation(m_MotherShip->m_UnitBody->GetRotation());
	wayPoint = takeOffPoint + m_MotherShip->m_PredictionStatus->m_Forward * 5.f;
	ManeuverLaunch();
	if(glm::dot(takeOffPoint - currentPoint, forward) < 0)
		SetPlan(FlightPlan::TakeOff);
}

// It circles a point ahead of the carrier, climbing gently to the height of a loop, until all are up.
void UnitControl_Aircraft::ClimbOut()
{
	if(!Leader().m_Live) { // nobody would ever send them on their mission
		SetPlan(FlightPlan::Approach);
		return;
	}
	// Nobody follows from a sunk carrier, and around her wreck, which lies still, they would hardly climb.
	if(IsLeader() && !HasHome() && m_SquadronInfo->IsAloft()) {
		m_SquadronInfo->SetSquadronPlan(FlightPlan::Plan);
		return;
	}
	const PredictionStatus &carrier = *m_MotherShip->m_PredictionStatus;
	const Vec3 centre = carrier.m_Position + Normalise(Level(carrier.m_Forward)) * turnDiameter;
	wayPoint = centre - Normalise(RightOf(centre - currentPoint)) * turnDiameter;
	wayPoint.y = currentPoint.y + (currentPoint.y < turnDiameter ? 0.1f : -0.1f);

	if(m_FlightPlan == FlightPlan::TakeOff) {
		ManeuverFree(m_SpecStatus->Fuselage.m_CruiseSpeed, true);
		if(currentPoint.y > turnRadius)
			SetPlan(FlightPlan::Gathering);
		return;
	}
	ManeuverFree(m_SpecStatus->Fuselage.m_MinSpeed, true);
	if(IsLeader() && m_SquadronInfo->SquadronFlightPlanReady())
		m_SquadronInfo->SetSquadronPlan(FlightPlan::Plan);
}

// Whoever is about to touch down when his carrier is lost still does, unless her deck goes under before.
bool UnitControl_Aircraft::HasDeck() const
{
	return HasHome() || (m_FlightPlan == FlightPlan::Landing && m_LandingPoint->GetPosition().y > 0);
}

void UnitControl_Aircraft::Landing()
{
	if(m_FlightPlan < FlightPlan::Approach)
		return;
	if(m_FlightPlan == FlightPlan::End || !HasDeck()) {
		SetEnd();
		return;
	}
	m_FlightSequence = FlightSequence::Landing;
	SetData();
	if(m_FlightPlan == FlightPlan::Approach)
		Approach();
	else
		TouchDown();
}

// Whether it is coming up to its way point from astern, and is nearer than that.
bool UnitControl_Aircraft::IsComingUp(float within) const
{
	const Vec3 way = wayPoint - currentPoint;
	return glm::dot(way, m_MotherShip->m_PredictionStatus->m_Forward) > 0 && glm::length(way) < within;
}

void UnitControl_Aircraft::Approach()
{
	const PredictionStatus &carrier = *m_MotherShip->m_PredictionStatus;
	wayPoint = m_LandingPoint->GetPosition() - carrier.m_Forward * (1.5f * turnDiameter) + kUp * turnDiameter;
	ManeuverApproach(carrier.m_Length, true);
	if(IsComingUp(turnRadius))
		SetPlan(FlightPlan::Landing);
}

void UnitControl_Aircraft::TouchDown()
{
	const PredictionStatus &carrier = *m_MotherShip->m_PredictionStatus;
	wayPoint = m_LandingPoint->GetPosition();
	ManeuverLanding(carrier.m_MoveSpeed, carrier.m_Length);
	if(!IsComingUp(carrier.m_Beam))
		return;
	m_MotherShip->FlightDeck_Landing();
	SetEnd();
}
