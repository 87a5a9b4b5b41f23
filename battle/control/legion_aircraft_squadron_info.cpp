/*
 * Treats a carrier's planes as one unit: questions about target, place and mission go to the
 * leader, Member[0], while plans and readiness are settled by looping over the members. Planes
 * that are not m_Live are passed over in those loops, so losses do not hold the survivors back.
 * Lunch clears Ready, and SetSquadronInfo sets it again once its count finds nobody alive.
 */
#include "battle/control/legion_aircraft_squadron_info.h"

#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/ship/unit_control_ship.h"

LegionAircraftSquadronInfo::LegionAircraftSquadronInfo(const UnitControl_Ship &motherShip,
                                                       std::vector<Handle<UnitControl_Aircraft>> member)
    : Legion(motherShip.m_Legion), MotherShipNumber(motherShip.m_Number), Member(std::move(member))
{
	for(UnitControl_Aircraft *aircraft : Member) {
		// Each pass overwrites these three, so the last member's values stay; an empty squadron
		// keeps the defaults.
		Index = aircraft->m_SpecStatus->Index;
		Type = aircraft->m_MainCategory;
		Group = aircraft->m_SquadronGroup;
		aircraft->m_SquadronInfo = this;
	}
}

bool LegionAircraftSquadronInfo::LunchCheck()
{
	// Relies on the order of MainCategory: whatever is declared before F is turned away.
	if(Member.empty() || Type < MainCategory::F)
		return false;
	UnitControl_Aircraft &leader = *Member[0];
	if(Type == MainCategory::F) {
		leader.SetAircraftTarget();
		return bool(leader.aircraftTarget);
	}
	leader.SetShipTarget();
	return bool(leader.shipTarget);
}

void LegionAircraftSquadronInfo::Lunch(int readyStack)
{
	// Goes from the leader backwards: four members with a readyStack of 2 scramble positions 0 and
	// 1.
	for(int position = 0; position < std::min(int(Member.size()), readyStack); position++)
		Member[size_t(position)]->Scramble();
	Ready = false;
}

Handle<UnitControl_Aircraft> LegionAircraftSquadronInfo::GetLiveMember() const
{
	if(Member.empty() || !Member[0]->m_Live)
		return nullptr;
	// The leader is known to be alive here, so the search from the back ends at her at the latest
	// and the result can be dereferenced.
	return *std::find_if(Member.rbegin(), Member.rend(), [](const UnitControl_Aircraft *aircraft) { return aircraft->m_Live; });
}

void LegionAircraftSquadronInfo::Refresh_SquadronStatus()
{
	Target = false;
	// On this exit CruiseReady keeps its last value, whereas Target has already dropped.
	if(Member.empty() || !Member[0]->m_Live || !InBattleArea(Member[0]->currentPoint))
		return;
	Target = Member[0]->m_FlightSequence == FlightSequence::Mission;
	CruiseReady = std::ranges::all_of(
	        Member, [](const UnitControl_Aircraft *aircraft) { return !aircraft->m_Live || aircraft->GetSquadronCruiseReady(); });
}

void LegionAircraftSquadronInfo::SetSquadronPlan(FlightPlan flightPlan)
{
	for(UnitControl_Aircraft *aircraft : Member)
		if(aircraft->m_Live)
			aircraft->SetPlan(flightPlan);
}

bool LegionAircraftSquadronInfo::SquadronFlightPlanReady() const
{
	return std::ranges::all_of(Member, [this](const UnitControl_Aircraft *aircraft) {
		return !aircraft->m_Live || aircraft->m_FlightPlan == Member[0]->m_FlightPlan;
	});
}

bool LegionAircraftSquadronInfo::IsAloft() const
{
	// Also true for a squadron that is empty or wholly lost.
	return std::ranges::all_of(Member, [](const UnitControl_Aircraft *aircraft) {
		return !aircraft->m_Live || aircraft->m_FlightPlan >= FlightPlan::TakeOff;
	});
}

Vec3 LegionAircraftSquadronInfo::GetSquadronPoint(int squadronNum) const
{
	return Member.empty() ? kZero : Member[0]->GetSquadronPoint(squadronNum);
}

void LegionAircraftSquadronInfo::SetSquadronInfo()
{
	// Takes the leader's full strength for each member, so a squadron has to be of one type.
	life_Total = Member.empty() ? 0 : float(Member[0]->m_SpecStatus->Fuselage.Survivability) * float(Member.size());
	life_Current = 0;
	live_Count = 0;
	for(const UnitControl_Aircraft *aircraft : Member)
		if(aircraft->m_Live) {
			life_Current += float(aircraft->m_Surviverity);
			live_Count++;
		}
	Ready |= live_Count == 0;
}
