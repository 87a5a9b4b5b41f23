#pragma once
// What players do, for the makers of the game: one JSON line an event in the user's folder.
// Nothing leaves the device.

#include <initializer_list>
#include <string>
#include <variant>

struct AnalyticsParameter {
	const char *Name;
	std::variant<int64_t, std::string> Value;
};

void LogAnalytics(const std::string &event, std::initializer_list<AnalyticsParameter> parameters = {});
void SetAnalyticsUser(const std::string &id);
void MuteAnalytics(bool muted); // from then on nothing is written
