#include "services/network.h"

#include "services/switches.h"

namespace {

bool s_Online = true;

const ServiceSwitch network("network", [](std::string_view setting) {
	if(setting != "on" && setting != "off")
		return false;
	s_Online = setting == "on";
	return true;
});

} // namespace

bool IsOnline() { return s_Online; }
