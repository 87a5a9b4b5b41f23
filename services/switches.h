#pragma once
// Everything outside the game can fail. Each stand-in announces a switch by name, and a
// test or a journey turns it: SwitchService("network", "off"). "on" is normal for all.

#include <string_view>

class ServiceSwitch {
public:
	// `set` answers false for a setting it doesn't know.
	using Set = bool (*)(std::string_view setting);
	ServiceSwitch(const char *name, Set set);
};

// False when there is no such service or it doesn't know the setting.
bool SwitchService(std::string_view name, std::string_view setting);
// Everything back to "on": what a new run starts from.
void ResetServices();
