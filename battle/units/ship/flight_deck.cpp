// A carrier's side of flying: one runway, a hangar of armed aircraft, and a queue of landed ones to be armed.
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/units/battle_log.h"
#include "battle/units/ship/unit_control_ship.h"

void UnitControl_Ship::PrepareFlightDeck()
{
	const O_FlightDeckSpec &deck = m_SpecStatus->FlightDeck;
	m_HasFlightDeck = deck.UseCheck && deck.LaunchPerMin > 0 && !m_SquadronInfo.empty();
	if(!m_HasFlightDeck)
		return;
	lunchInterval = ReloadSeconds(deck.LaunchPerMin);
	reloadInterval = ReloadSeconds(deck.RearmamentPerMin);
	readyStack = deck.HangarCapacity;
	if(BattleLog *log = m_UnitControl->GetCommandedLog())
		log->SetAircraft_Capacity(readyStack);
}

void UnitControl_Ship::FlightDeck()
{
	if(!m_HasFlightDeck || !IsUnderWay() || DiveCheck())
		return;
	for(LegionAircraftSquadronInfo *squadron : m_SquadronInfo) {
		squadron->SetSquadronInfo();
		if(squadron->Ready && runwayReady <= GameTime())
			TryLaunch(*squadron);
	}
	Rearm();
}

// A squadron waits for its full strength only while more aircraft are being armed.
void UnitControl_Ship::TryLaunch(LegionAircraftSquadronInfo &squadron)
{
	const int strength = int(squadron.Member.size());
	const bool enough = readyStack >= strength || reloadStack == 0;
	if(readyStack == 0 || !enough || !squadron.LunchCheck())
		return;
	runwayReady = GameTime() + lunchInterval * float(strength);
	squadron.Lunch(readyStack);
	readyStack = std::max(0, readyStack - strength);
	if(BattleLog *log = m_UnitControl->GetCommandedLog())
		log->SetAircraft_Sorty();
}

void UnitControl_Ship::Rearm()
{
	if(reloadStack == 0) {
		reloadTime = 0;
	} else if(reloadTime == 0) {
		reloadTime = GameTime() + reloadInterval;
	} else if(reloadTime < GameTime()) {
		readyStack++;
		reloadStack--;
		reloadTime = GameTime() + reloadInterval;
	}
}
