// What aircraft do between gathering and their approach to land. A mission chooses a way point for
// the current plan, flies to it, and decides when the next plan begins; the aircraft's status step
// does the firing and dropping. Distances and heights count in the aircraft's own turning circle.
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/projectiles/projectile.h"
#include "battle/units/ship/unit_control_ship.h"

namespace {

using enum FlightPlan;

constexpr float kFarAhead = 10000;

Vec3 AtHeight(Vec3 point, float height) { return {point.x, height, point.z}; }

class FlightMission {
public:
	explicit FlightMission(UnitControl_Aircraft &aircraft) : self(aircraft) {}
	virtual ~FlightMission() = default;

	// Its very first step only takes the measures that it keeps for the whole battle.
	void Advance()
	{
		if(std::exchange(m_Prepared, true))
			Step();
		else
			Prepare();
	}

protected:
	virtual void Prepare() {}
	virtual void Step() = 0;

	const O_FuselageSpec &Fuselage() const { return self.m_SpecStatus->Fuselage; }

	UnitControl_Aircraft &self;

private:
	bool m_Prepared = false;
};

// The leader decides for the squadron: a new target starts the attack afresh, none sends it home.
class SquadronMission : public FlightMission {
public:
	using FlightMission::FlightMission;

protected:
	void Step() override
	{
		if(self.m_FlightPlan != Return || HasCarrier())
			m_Course = self.forwardTD;
		// After its drop the squadron keeps its last target.
		if(self.GetSquadronAttackChance())
			m_TargetRefresh = RefreshTarget();
		if(!self.IsLeader())
			FollowLeader();
		else if(!HasTarget())
			SetSquadronPlan(Return);
		else if(m_TargetRefresh)
			SetSquadronPlan(Plan);
		self.SetData();
		Fly();
	}

	virtual bool RefreshTarget() = 0; // true when it is another one
	virtual bool HasTarget() const = 0;
	virtual void FollowLeader() {}
	virtual void Fly() = 0;

	void SetSquadronPlan(FlightPlan plan) const { self.m_SquadronInfo->SetSquadronPlan(plan); }
	bool NeedsWayPoint() const { return self.wayPoint == kZero; }
	float DistanceToWayPoint() const { return glm::distance(self.currentPoint, self.wayPoint); }
	void FormColumn() const { self.SetSquadronPointInterval(1.5f, 0, 5); }
	void FormLine() const { self.SetSquadronPointInterval(5, 0, 1.5f); }

	// True for a follower, who has nothing to do but to fly to its place. Without a leader there is none, and it lands.
	bool KeepsFormation() const
	{
		if(self.IsLeader())
			return false;
		if(!self.Leader().m_Live) {
			self.SetPlan(Approach);
			return true;
		}
		self.wayPoint = self.m_SquadronInfo->GetSquadronPoint(self.m_SquardronNumber);
		self.ManeuverCruise(true);
		return true;
	}

	// To a point astern of the carrier and above her. Without a carrier the squadron flies on for ever.
	void FlyHome() const
	{
		if(KeepsFormation())
			return;
		const Vec3 below = HasCarrier() ? self.m_LandingPoint->GetPosition() -
		                                          self.m_MotherShip->m_PredictionStatus->m_Forward * (2 * self.turnDiameter)
		                                : self.currentPoint + m_Course * kFarAhead;
		self.wayPoint = below + kUp * self.turnDiameter;
		FormColumn();
		self.ManeuverCruise(true);
		if(DistanceToWayPoint() < self.turnDiameter && HasCarrier())
			SetSquadronPlan(Approach);
	}

private:
	bool HasCarrier() const { return self.m_MotherShip->m_SlotStatus == ShipSlotStatus::Play; }

	bool m_TargetRefresh = false;
	Vec3 m_Course{0}; // on which it flies on: always following its own nose, it would fly in circles
};

// --- Against aircraft

// Closes in formation; then each fighter chases the target until it is down, and breaks away to the right.
class Mission_Fighter : public SquadronMission {
public:
	using SquadronMission::SquadronMission;

private:
	void Prepare() override { m_PlanDistance = 2 * self.turnDiameter; }
	bool HasTarget() const override { return bool(m_Target); }

	bool RefreshTarget() override
	{
		self.SetAircraftTarget();
		return std::exchange(m_Target, self.aircraftTarget) != self.aircraftTarget;
	}

	void FollowLeader() override
	{
		if(self.Leader().m_FlightPlan == Return || !self.Leader().m_Live)
			self.SetPlan(Return);
	}

	void Fly() override
	{
		switch(self.m_FlightPlan) {
		case Plan:
			return Close();
		case Induce:
		case Assult:
			return Chase();
		case Escape:
			self.wayPoint = AtHeight(self.currentPoint + (self.forwardTD + self.rightTD) * self.turnDiameter, self.turnDiameter);
			return self.ManeuverFree(Fuselage().m_MinSpeed, true);
		default:
			return FlyHome();
		}
	}

	void Close()
	{
		if(KeepsFormation())
			return;
		self.wayPoint = AtHeight(m_Target->currentPoint, self.turnDiameter);
		FormColumn();
		self.ManeuverCruise(true);
		if(DistanceToWayPoint() < m_PlanDistance)
			SetSquadronPlan(Induce);
	}

	void Chase()
	{
		if(!m_Target) { // a follower whose leader has been lost
			KeepsFormation();
			return;
		}
		self.wayPoint = m_Target->currentPoint;
		self.ManeuverFree(Fuselage().m_MaxSpeed, true);
		if(self.m_FlightPlan == Induce && m_Target->m_GiveUp)
			self.SetPlan(Assult);
		else if(self.m_FlightPlan == Assult && !m_Target->m_Live)
			self.SetPlan(Escape);
	}

	Handle<UnitControl_Aircraft> m_Target;
	float m_PlanDistance = 0;
};

// --- Against ships

class StrikeMission : public SquadronMission {
public:
	using SquadronMission::SquadronMission;

protected:
	bool HasTarget() const override { return bool(m_Target); }

	bool RefreshTarget() override
	{
		self.SetShipTarget();
		return std::exchange(m_Target, self.shipTarget) != self.shipTarget;
	}

	const PredictionStatus &Course() const { return *m_Target->m_PredictionStatus; }
	Vec3 FromTarget() const { return Level(self.currentPoint - Course().m_Position); }

	void Release(Vec3 point) const
	{
		self.attackCheck = true;
		self.attackPoint = point;
		self.SetPlan(Escape);
	}

	Handle<UnitControl_Ship> m_Target;
};

// Flies out to a distance, turns in and comes down, runs in abreast, drops together and climbs away.
class Mission_TorpedoBomber : public StrikeMission {
public:
	using StrikeMission::StrikeMission;

private:
	void Prepare() override { m_PlanDistance = 2 * Fuselage().m_CruiseSpeed + 2 * self.turnDiameter; }
	const O_TorpedoBomberSpec &Torpedo() const { return self.m_SpecStatus->TorpedoBomber; }

	void Fly() override
	{
		switch(self.m_FlightPlan) {
		case Plan:
			return RunOut();
		case Induce:
			return Descend();
		case Assult:
			return RunIn();
		case Escape:
			return ClimbAway();
		default:
			return FlyHome();
		}
	}

	void RunOut()
	{
		if(KeepsFormation())
			return;
		const Vec3 outside = Normalise(FromTarget()) * (m_PlanDistance + self.turnDiameter);
		self.wayPoint = AtHeight(Course().m_Position + outside, self.turnDiameter);
		FormColumn();
		self.ManeuverCruise(true);
		if(glm::length(FromTarget()) > m_PlanDistance)
			SetSquadronPlan(Induce);
	}

	void Descend()
	{
		if(KeepsFormation())
			return;
		if(NeedsWayPoint()) {
			self.wayPoint = AtHeight(self.currentPoint - FromTarget() * 0.5f, self.safeAltitude);
			FormLine();
		}
		self.ManeuverCruise(true);
		if(self.currentPoint.y < self.turnRadius)
			SetSquadronPlan(Assult);
	}

	void RunIn()
	{
		if(KeepsFormation()) {
			if(self.Leader().m_FlightPlan != Assult)
				Drop(self.forwardSquard);
			return;
		}
		if(NeedsWayPoint()) {
			const Vec3 side = RandomHeading();
			m_DeltaPoint = side * random::Range(0.2f, 1.f);
		}
		// The aircraft carries the torpedo part of the way, so the lead is that of a faster one.
		const float range = Torpedo().Range;
		const Vec3 below = Manager_Game::Instance()->WaterEffPos(self.currentPoint);
		const Vec3 lead = ImpactPoint::CalPoint(below, 1.3f * Torpedo().TorpedoSpeed, *m_Target);
		const float distance = glm::length(Level(lead - self.currentPoint));
		self.wayPoint = UnitControl_Aircraft::PredictionDeception(lead, m_DeltaPoint, *m_Target, distance, range);
		if(self.currentPoint.y < self.safeAltitude)
			self.wayPoint.y = self.safeAltitude;
		FormLine();
		self.ManeuverCruise(true);
		// A squadron that is not in line yet holds on for longer.
		if(distance < range * (self.m_SquadronInfo->CruiseReady ? 0.9f : 0.6f))
			Drop(self.forwardTD);
	}

	void Drop(Vec3 heading) const { Release(Level(self.currentPoint + heading * Torpedo().Range)); }

	void ClimbAway()
	{
		if(self.IsLeader())
			self.wayPoint = AtHeight(self.m_MotherShip->m_PredictionStatus->m_Position, self.turnDiameter);
		else {
			const Vec3 toLeader = self.Leader().currentPoint - self.currentPoint;
			if(NeedsWayPoint())
				m_ReturnDistance = glm::length(toLeader);
			self.wayPoint = AtHeight(self.currentPoint + Normalise(toLeader) * m_ReturnDistance, self.turnDiameter);
		}
		self.ManeuverFree(Fuselage().m_CruiseSpeed, true);
		if((self.IsLeader() || !self.Leader().m_Live) && self.currentPoint.y > self.turnRadius)
			SetSquadronPlan(Return);
	}

	float m_PlanDistance = 0, m_ReturnDistance = 0;
	Vec3 m_DeltaPoint{0}; // to which side this run misjudges the target
};

// Passes a point on a circle around the target; then one after the other tips over, releases low and pulls out.
class Mission_DiveBomber : public StrikeMission {
public:
	using StrikeMission::StrikeMission;

private:
	void Prepare() override
	{
		m_PlanDistance = 1.5f * self.turnDiameter;
		m_AssultTime = Fuselage().m_CruiseSpeed > 0 ? self.turnDiameter / Fuselage().m_CruiseSpeed : 0;
	}

	void Fly() override
	{
		switch(self.m_FlightPlan) {
		case Plan:
			return RollIn();
		case Induce:
			return StringOut();
		case Assult:
			return Dive();
		case Escape:
			return PullOut();
		default:
			return FlyHome();
		}
	}

	// From afar the circle's nearest point; from close by one off to the side, so that there is room to line up.
	Vec3 RollInOffset() const
	{
		const Vec3 offset = FromTarget();
		const float distance = glm::length(offset);
		if(distance > m_PlanDistance + self.turnDiameter)
			return Normalise(offset) * m_PlanDistance;
		const float aside = std::sqrt(std::max(m_PlanDistance * m_PlanDistance - distance * distance / 4, 0.f));
		return offset / 2.f - Normalise(RightOf(offset)) * aside;
	}

	void RollIn()
	{
		if(KeepsFormation())
			return;
		if(NeedsWayPoint()) {
			m_DeltaPoint = RollInOffset();
			FormColumn();
		}
		self.wayPoint = AtHeight(Course().TimePredictionWorld(m_AssultTime, true) + m_DeltaPoint, 2 * self.turnDiameter);
		self.ManeuverCruise(true);
		const Vec3 toPoint = Level(self.wayPoint - self.currentPoint);
		if(glm::length(toPoint) < self.turnDiameter && glm::dot(toPoint, self.forward) < 0)
			SetSquadronPlan(Induce);
	}

	// Each has its own mark, half a second beyond that of the one before.
	void StringOut()
	{
		if(NeedsWayPoint()) {
			const float ahead = self.turnRadius + 0.5f * Fuselage().m_CruiseSpeed * float(self.m_SquardronNumber);
			self.wayPoint = AtHeight(self.currentPoint + self.forwardSquard * ahead, 2 * self.turnDiameter);
		}
		self.ManeuverFree(Fuselage().m_CruiseSpeed, true);
		if(DistanceToWayPoint() < self.turnRadius)
			self.SetPlan(Assult);
	}

	void Dive()
	{
		if(!m_Target) // a follower whose leader has been lost
			return self.SetPlan(Escape);
		if(NeedsWayPoint()) {
			const Vec3 side = RandomHeading();
			m_ImpactArea = side * (random::Range(0.f, 100.f) / 100) * self.m_SpecStatus->DiveBomber.GetPrecisionRange();
		}
		self.wayPoint = Course().TimePredictionWorld(m_AssultTime, true) + m_ImpactArea;
		self.ManeuverFree(Fuselage().m_CruiseSpeed, true);
		// As late as leaves room for the loop in which it pulls out.
		const float loopCenter = self.currentPoint.y + self.up.y * self.turnRadius;
		if(std::min(self.currentPoint.y, loopCenter) < 1.5f * self.turnRadius ||
		   m_Target->m_SlotStatus == ShipSlotStatus::Destroy)
			Release(self.wayPoint);
	}

	void PullOut()
	{
		if(NeedsWayPoint())
			self.wayPoint = AtHeight(self.currentPoint + self.forwardTD * (2 * self.turnDiameter), self.turnDiameter);
		self.ManeuverFree(Fuselage().m_CruiseSpeed, true);
		if(self.currentPoint.y > self.turnRadius)
			self.SetPlan(Return);
	}

	float m_PlanDistance = 0; // the circle's radius
	float m_AssultTime = 0;   // how far ahead the target's place is foreseen
	Vec3 m_DeltaPoint{0}, m_ImpactArea{0};
};

// Flies level over the target, lets go of what it carries, and leaves the battle: it does not come home.
class OverflightMission : public StrikeMission {
public:
	using StrikeMission::StrikeMission;

protected:
	virtual float AimTime() const = 0; // from the start of the run to the middle of what falls
	virtual void DuringRun() = 0;

private:
	void Fly() override
	{
		if(self.m_FlightPlan == Induce || self.m_FlightPlan == Escape || KeepsFormation())
			return;
		if(self.m_FlightPlan == Plan)
			Close();
		else if(self.m_FlightPlan == Assult)
			Run();
		else
			Leave();
	}

	void Close()
	{
		const float aimTime = AimTime();
		self.wayPoint = AtHeight(Course().TimePredictionWorld(aimTime, true), self.turnDiameter);
		FormColumn();
		self.ManeuverCruise(true);
		if(glm::length(FromTarget()) < aimTime * Fuselage().m_CruiseSpeed)
			SetSquadronPlan(Assult);
	}

	void Run()
	{
		if(NeedsWayPoint()) {
			self.wayPoint = AtHeight(self.currentPoint + self.forwardTD * 1000.f, self.turnDiameter);
			FormLine();
		}
		self.ManeuverCruise(true);
		DuringRun();
	}

	void Leave()
	{
		if(NeedsWayPoint()) {
			const Vec3 away = self.forwardTD * kFarAhead + self.rightTD * random::Range(-100.f, 100.f);
			self.wayPoint = AtHeight(self.currentPoint + away, self.turnDiameter);
			FormColumn();
		}
		self.ManeuverCruise(true);
	}
};

class Mission_FlatBomber : public OverflightMission {
public:
	using OverflightMission::OverflightMission;

private:
	float AimTime() const override
	{
		return self.m_FlatBomberSpec.FallTime(self.currentPoint) + 0.4f * self.m_FlatBomberSpec.AttackTime;
	}

	// A run that has not dropped yet is a new one, also after a loss in the middle of the last.
	void DuringRun() override
	{
		if(self.m_AttackCount > 0) {
			m_RunEnd = GameTime() + 1.5f * self.m_FlatBomberSpec.AttackTime;
			self.attackCheck = true;
			self.attackPoint = Course().TimePredictionWorld(AimTime(), true);
		} else if(m_RunEnd < GameTime())
			SetSquadronPlan(Return);
	}

	float m_RunEnd = 0;
};

class Mission_SpecialCargo : public OverflightMission {
public:
	using OverflightMission::OverflightMission;

private:
	float AimTime() const override
	{
		return self.m_SpecialCargoSpec.FallTime(self.currentPoint) + 0.4f * self.m_SpecialCargoSpec.AttackTime;
	}

	void DuringRun() override
	{
		self.attackCheck = true;
		SetSquadronPlan(Return);
	}
};

// The aircraft is the rocket: at full speed and without a thought for the sea, until it strikes something.
class Mission_AirToGroundRocket : public FlightMission {
public:
	using FlightMission::FlightMission;

private:
	void Step() override
	{
		const Vec3 before = self.currentPoint; // at first the place of its release
		self.SetData();
		if(self.m_FlightPlan != Assult)
			return;
		self.wayPoint = self.shipTarget ? self.shipTarget->m_PredictionStatus->TimePredictionWorld(0, true)
		                                : self.currentPoint + self.forward;
		self.ManeuverFree(Fuselage().m_MaxSpeed, false);

		const Obstacle obstacle = FindObstacle(before, self.currentPoint, self.m_Legion);
		const Vec3 position = self.m_ThisT->GetPosition();
		if(obstacle.land)
			self.Result(HitType::Ground, position, kNearMissRange);
		else if(obstacle.ship) {
			const HitResult result = obstacle.ship->HitCheck_AirToGroundRocket(self, obstacle.hit);
			self.Result(result.m_HitType, result.m_HitPoint, kNearMissRange);
		} else if(position.y < 0)
			self.Result(HitType::Sink, position, kNearMissRange);
	}
};

std::unique_ptr<FlightMission> MissionOf(UnitControl_Aircraft &aircraft)
{
	switch(aircraft.m_MainCategory) {
	case MainCategory::F:
		return std::make_unique<Mission_Fighter>(aircraft);
	case MainCategory::TB:
		return std::make_unique<Mission_TorpedoBomber>(aircraft);
	case MainCategory::DB:
		return std::make_unique<Mission_DiveBomber>(aircraft);
	case MainCategory::FB:
		return std::make_unique<Mission_FlatBomber>(aircraft);
	case MainCategory::SC:
		return std::make_unique<Mission_SpecialCargo>(aircraft);
	case MainCategory::AGR:
		return std::make_unique<Mission_AirToGroundRocket>(aircraft);
	default:
		return nullptr;
	}
}

// A crippled aircraft holds its course, low and slow.
void Glide(UnitControl_Aircraft &aircraft)
{
	aircraft.SetData();
	aircraft.wayPoint = aircraft.currentPoint + aircraft.forwardTD * 5.f + kUp;
	aircraft.wayPoint.y = std::min(aircraft.wayPoint.y, aircraft.turnRadius);
	aircraft.ManeuverFree(aircraft.m_SpecStatus->Fuselage.m_MinSpeed, true);
}

} // namespace

Routine UnitControl_Aircraft::Mission()
{
	const std::unique_ptr<FlightMission> mission = MissionOf(*this);
	for(;;) {
		co_await NextFrame();
		if(!m_Live || m_FlightPlan < Plan || m_FlightPlan > Return)
			continue;
		m_FlightSequence = FlightSequence::Mission;
		if(m_GiveUp)
			Glide(*this);
		else if(mission)
			mission->Advance();
	}
}

// The leader lays a string of bombs, each aimed as far ahead as the aircraft flies while it falls.
Routine UnitControl_Aircraft::FlatBomber_Attack()
{
	for(;;) {
		co_await NextFrame();
		if(!std::exchange(attackCheck, false))
			continue;
		m_AttackCount = 0;
		const float ahead = m_SpecStatus->Fuselage.m_CruiseSpeed * m_FlatBomberSpec.FallTime(currentPoint);
		// With an attack to make again, it is on a new sortie: the rest of the string went down with it.
		for(int bomb = 0; bomb < m_FlatBomberSpec.AttackCount && m_AttackCount == 0; bomb++) {
			Manager_Game &game = *Manager_Game::Instance();
			const Vec3 aim = game.WaterEffPos(currentPoint) + forwardTD * ahead + rightTD * random::Range(-0.5f, 0.5f);
			game.m_GlobalEffectControl->UseShoot(ShootType::AirBomb, *this, BombPoint.at(0)->GetPosition(), aim);
			for(float waited = 0; waited < m_FlatBomberSpec.AttackInterval && m_AttackCount == 0; waited += FrameTime())
				co_await NextFrame();
		}
		ShowWeapons(m_AttackCount > 0);
	}
}

// The leader releases the rockets of the whole squadron.
Routine UnitControl_Aircraft::SpecialCargo_Attack()
{
	for(;;) {
		co_await NextFrame();
		if(!std::exchange(attackCheck, false))
			continue;
		m_AttackCount = 0;
		for(const Handle<UnitControl_Aircraft> &member : m_SquadronInfo->Member) {
			UnitControl_Aircraft *rocket = member->m_CargoAircraft;
			if(!member->m_Live || !rocket || !rocket->m_Live)
				continue;
			rocket->SetShipTarget(targetUC);
			rocket->m_FlightPlan = Assult;
			rocket->currentPoint = member->currentPoint;
			rocket->m_ThisT->SetPose(member->currentPoint, LookRotation(member->forward));
		}
	}
}
