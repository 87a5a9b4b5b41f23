#include "services/embedded/wrong_clock.h"

#include "services/player_data.h"

namespace {

void AddDays(const ValueType &type, void *value, double days)
{
	if(type.kind == ValueKind::Time) {
		DateTime &time = *static_cast<DateTime *>(value);
		if(!time.IsZero())
			time = time.AddDays(days);
	} else if(type.kind == ValueKind::Record)
		for(const Field &field : type.record().fields)
			AddDays(field.type(), field.In(value), days);
	else if(type.kind == ValueKind::Shared && type.target(value))
		AddDays(type.element(), type.target(value), days);
	else if(type.kind == ValueKind::List || type.kind == ValueKind::Map)
		for(size_t i = 0; i < type.count(value); i++)
			AddDays(type.element(), type.at(value, i), days);
}

} // namespace

bool FollowClockBack(PlayerRecords &player, DateTime now)
{
	constexpr double kDay = 86400;
	const DateTime lastDay = player.LimitData.DailyLimit.LastCheckTime;
	if(lastDay <= now)
		return false;
	const double days = now.Date().SecondsSince(lastDay) / kDay;
	for(const StoredRecord &record : StoredRecords())
		for(const StoredRecord::Part &part : record.Parts)
			AddDays(part.Type(), part.In(player), days);
	return true;
}
