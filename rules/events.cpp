#include "rules/events.h"

namespace {

// "20260501"
DateTime Day(const std::string &digits)
{
	return digits.size() == 8 ? DateTime::Parse(digits.substr(0, 4) + "-" + digits.substr(4, 2) + "-" + digits.substr(6, 2))
	                          : DateTime();
}

} // namespace

DateTime EventEnd(const EventStatus_Basic &event) { return Day(event.EndDate).AddDays(1); }

bool IsEventRunning(const EventStatus_Basic &event, DateTime utcNow)
{
	return !event.StartDate.empty() && Day(event.StartDate) < utcNow && utcNow < EventEnd(event);
}
