/*
 * Keeps one reachability value, a local network until the switch "network" changes it, and hands
 * it to whoever asks.
 */
#include "services/network.h"

#include "services/switches.h"

namespace {

Reachability s_Reachability = Reachability::LocalNetwork;

const ServiceSwitch network("network", [](std::string_view setting) {
	// An unknown setting is refused before anything is assigned, so the old value stays.
	if(setting != "on" && setting != "off" && setting != "mobile")
		return false;
	s_Reachability = setting == "on"       ? Reachability::LocalNetwork
	                 : setting == "mobile" ? Reachability::MobileData
	                                       : Reachability::None;
	return true;
});

} // namespace

Reachability GetReachability() { return s_Reachability; }
