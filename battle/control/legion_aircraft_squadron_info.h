#pragma once
// One squadron of a carrier. Its aircraft exist from the start of the battle and wait far above the sea; the flight
// deck launches them, and again once all are lost. The first member leads. A squadron without members never launches.
#include "core/game.h"
#include "core/records/enums.h"

class UnitControl_Aircraft;
class UnitControl_Ship;

class LegionAircraftSquadronInfo {
public:
	::Legion Legion = ::Legion::Neutral;
	int MotherShipNumber = 0;
	std::string Index; // of the aircraft's type
	MainCategory Type = MainCategory::F;
	int Group = 0;
	std::vector<Handle<UnitControl_Aircraft>> Member;
	bool Ready = true; // on deck
	bool CruiseReady = false;
	bool Target = false; // on its mission over the battle area
	float life_Total = 0, life_Current = 0;
	int live_Count = 0;

	LegionAircraftSquadronInfo(const UnitControl_Ship &motherShip, std::vector<Handle<UnitControl_Aircraft>> member);
	LegionAircraftSquadronInfo(const LegionAircraftSquadronInfo &) = delete; // its members point to it

	bool LunchCheck(); // the leader looks for a target
	void Lunch(int readyStack);
	Handle<UnitControl_Aircraft> GetLiveMember() const; // the last one flying; none once the leader is down

	void Refresh_SquadronStatus(); // every frame, by the leader
	bool GetCruiseReady() const { return CruiseReady; }
	void SetSquadronPlan(FlightPlan flightPlan);
	bool SquadronFlightPlanReady() const;
	bool IsAloft() const; // nobody waits for the runway or is on it
	Vec3 GetSquadronPoint(int squadronNum) const;

	void SetSquadronInfo(); // counts its strength
	float GetLifeRate() const { return life_Total > 0 ? life_Current / life_Total : 0; }
	int GetLiveCount() const { return live_Count; }
};
