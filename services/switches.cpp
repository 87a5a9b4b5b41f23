/*
 * Maps the name of each service to the function that sets it.
 */
#include "services/switches.h"

#include <map>

namespace {

std::map<std::string_view, ServiceSwitch::Set> &Switches()
{
	// Switches register while globals are constructed, in no fixed order between files, so the map
	// is made on first use.
	static std::map<std::string_view, ServiceSwitch::Set> switches;
	return switches;
}

} // namespace

ServiceSwitch::ServiceSwitch(const char *name, Set set) { Switches()[name] = set; }

bool SwitchService(std::string_view name, std::string_view setting)
{
	auto found = Switches().find(name);
	return found != Switches().end() && found->second(setting);
}

void ResetServices()
{
	for(auto &[name, set] : Switches())
		set("on");
}
