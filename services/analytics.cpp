/*
 * Appends one JSON object a line to the log, with the user set at that moment.
 */
#include "services/analytics.h"

#include <fstream>

#include <nlohmann/json.hpp>

#include "engine/core/world.h"
#include "engine/data/user_folder.h"

namespace {

std::string s_User;
bool s_Muted = false;

} // namespace

void LogAnalytics(const std::string &event, std::initializer_list<AnalyticsParameter> parameters)
{
	if(s_Muted)
		return;
	nlohmann::ordered_json line = {{"time", engine::World::Get().Clock.UtcNow().ToString()}, {"user", s_User}, {"event", event}};
	// A parameter named time, user or event would overwrite that field.
	for(const AnalyticsParameter &parameter : parameters)
		std::visit([&](const auto &value) { line[parameter.Name] = value; }, parameter.Value);
	// Opened and closed for each event; invalid UTF-8 is replaced, where dump would otherwise
	// throw.
	std::ofstream(engine::UserFolder() + "/analytics.log", std::ios::app)
	        << line.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace) << '\n';
}

void SetAnalyticsUser(const std::string &id) { s_User = id; }
void MuteAnalytics(bool muted) { s_Muted = muted; }
