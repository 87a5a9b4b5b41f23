/*
 * Works out the experience a level needs, books the player's deeds to events, and makes ids.
 * EventPointCalculate walks the event table and either credits a running event or closes one that
 * isn't running. GenerateGUID draws random ids until the player owns nothing of that type under
 * it.
 */
#include "rules/account.h"

#include <random>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/event_rewards.h"

namespace {

void Credit(const EventStatus_Basic &event, const std::string &type, int count)
{
	PlayerData &player = Player().PlayerData;
	EventRecord(event.Index);
	int &points = player.PlayerEventList[event.Index];
	// Stops at the end of the shorter list; if several conditions name the type, their points add
	// up.
	for(size_t i = 0; i < event.PointCondition.size() && i < event.PointValue.size(); i++)
		if(event.PointCondition[i] == type)
			points += count * event.PointValue[i];
}

std::string NewId()
{
	static std::random_device device; // not the game's generator, which tests and replays seed
	std::string id;
	for(int digit = 0; digit < 32; digit++) {
		unsigned value = device() % 16;
		if(digit == 12)
			value = 4; // the version of random identifiers
		// The 17th digit is held to 8, 9, A or B, as the format of random identifiers demands.
		if(digit == 16)
			value = 8 + value % 4;
		if(digit == 8 || digit == 12 || digit == 16 || digit == 20)
			id += '-';
		id += "0123456789ABCDEF"[value];
	}
	return id;
}

bool IsTaken(std::string_view type, const std::string &id)
{
	return (type == "Ship" && FindInstance(Player().ShipList, id)) || (type == "Part" && FindInstance(Player().PartList, id)) ||
	       (type == "Crew" && FindInstance(Player().CrewList, id));
}

} // namespace

int StaticFunction::GetAccountRequireExp(int Level)
{
	// The factor is a hair above a tenth, so that levels whose square ends in 5 round up.
	double tens = std::nearbyint(std::pow(std::sqrt(double(Level)), 4) * double(0.1f));
	// Level 5 gives just over 2.5 tens, which rounds to 3, so 50 in all. Level 1 needs 20.
	return int(tens) * 10 + 20;
}

void StaticFunction::EventPointCalculate(const std::string &Type, int Count, DateTime utcNow)
{
	const auto &events = Tables().Event.EventStatusList;
	for(size_t i = 1; i < events.size(); i++) { // the first is no limited-time event
		const EventStatus_Basic &event = *FindIndex(events, events[i]->Index);
		if(event.StartDate.empty())
			continue;
		if(IsEventRunning(event, utcNow))
			Credit(event, Type, Count);
		else
			CloseEvent(event);
	}
}

std::string StaticFunction::GenerateGUID(std::string_view Type)
{
	std::string id = NewId();
	while(IsTaken(Type, id))
		id = NewId();
	return id;
}
