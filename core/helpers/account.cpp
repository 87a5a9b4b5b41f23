/*
 * Keeps the player's limited-time events in step with the calendar, and supplies the experience a
 * level requires and new identifiers. EventPointCalculate goes through the event table, leaves the
 * events that aren't running, joins those that are and then adds points. All of it works on the
 * tables and player records in force, so these must be set before the event and identifier
 * functions are called.
 */
#include <cmath>
#include <cstdio>
#include <random>

#include "core/helpers/static_function.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"

namespace Orvendale {
namespace {

// "20260501"; zero when it is no date.
DateTime DayOf(const std::string &digits)
{
	if(digits.size() != 8)
		return {};
	return DateTime::Parse(digits.substr(0, 4) + "-" + digits.substr(4, 2) + "-" + digits.substr(6));
}

// Starts the event at 0 points. One already joined is left alone, so repeated calls keep its
// points.
void Join(const EventStatus_Basic &event, DateTime end)
{
	PlayerData &player = Player().PlayerData;
	if(player.PlayerEventList.Contains(event.Index))
		return;
	player.PlayerEventList[event.Index] = 0;
	player.EventInfoList.push_back(std::make_shared<EventInfomation>(EventInfomation{end, event.Index, {}, {}}));
}

// Takes the event out of both lists that Join fills; if the first doesn't hold it, the second
// isn't searched.
void Leave(const EventStatus_Basic &event)
{
	PlayerData &player = Player().PlayerData;
	if(!player.PlayerEventList.Remove(event.Index))
		return;
	auto joined = std::find_if(player.EventInfoList.begin(), player.EventInfoList.end(),
	                           [&](const Ref<EventInfomation> &info) { return info->Index == event.Index; });
	if(joined != player.EventInfoList.end())
		player.EventInfoList.erase(joined);
}

std::string RandomIdentifier()
{
	static std::mt19937 generator{std::random_device()()};
	unsigned parts[4];
	for(unsigned &part : parts)
		part = unsigned(generator());
	// The third group then begins with 4 and the fourth with 8, 9, A or B: 1234ABCD becomes
	// 12344BCD and prints as 1234-4BCD.
	parts[1] = (parts[1] & 0xffff0fff) | 0x4000; // marks it as a random one
	parts[2] = (parts[2] & 0x3fffffff) | 0x80000000;
	char text[40];
	std::snprintf(text, sizeof text, "%08X-%04X-%04X-%04X-%04X%08X", parts[0], parts[1] >> 16, parts[1] & 0xffff, parts[2] >> 16,
	              parts[2] & 0xffff, parts[3]);
	return text;
}

template<class T>
bool IsTaken(const Records<T> &records, const std::string &id)
{
	return std::any_of(records.begin(), records.end(), [&](const Ref<T> &record) { return record->InstanceId == id; });
}

} // namespace

int StaticFunction::GetAccountRequireExp(int Level)
{
	// The single-precision 0.1 is a little more than a tenth, so levels whose square ends in 5 round up.
	double tenth = double(0.1f) * std::pow(std::sqrt(double(Level)), 4);
	// Level 5 gives 2.50000004, which rounds to 3 and so to 50; an exact 2.5 would round to the
	// even 2 and give 40.
	return int(std::nearbyint(tenth)) * 10 + 20;
}

void StaticFunction::EventPointCalculate(std::string_view Type, int Count, DateTime utcNow)
{
	const Records<EventStatus_Basic> &events = Tables().Event.EventStatusList;
	for(size_t i = 1; i < events.size(); ++i) { // the first is no limited-time event
		const EventStatus_Basic &event =
		        **std::find_if(events.begin(), events.end(), [&](const auto &other) { return other->Index == events[i]->Index; });
		if(event.StartDate.empty())
			continue;
		// The last day counts in full: an EndDate of 20260510 ends the event at midnight as 11 May
		// begins. The very instant of the start is still outside.
		DateTime start = DayOf(event.StartDate), end = DayOf(event.EndDate).AddDays(1);
		if(utcNow <= start || utcNow >= end) {
			Leave(event);
			continue;
		}
		Join(event, end);
		// Conditions and values pair up by position, and the shorter list sets the end. A Count of
		// 3 at a value of 10 adds 30.
		for(size_t condition = 0; condition < event.PointCondition.size() && condition < event.PointValue.size(); ++condition)
			if(event.PointCondition[condition] == Type)
				Player().PlayerData.PlayerEventList[event.Index] += Count * event.PointValue[condition];
	}
}

std::string StaticFunction::GenerateGUID(std::string_view Type)
{
	const PlayerRecords &player = Player();
	std::string id;
	// Draws again while the player owns a record of this type with the same identifier. Other
	// types aren't checked and take the first draw.
	do {
		id = RandomIdentifier();
	} while((Type == "Ship" && IsTaken(player.ShipList, id)) || (Type == "Part" && IsTaken(player.PartList, id)) ||
	        (Type == "Crew" && IsTaken(player.CrewList, id)));
	return id;
}

} // namespace Orvendale
