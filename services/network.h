#pragma once
// Whether the device has a connection, and of what kind. A desktop counts as online;
// the switch "network" ("on", "off", "mobile") is how a run changes it.

enum class Reachability { None, MobileData, LocalNetwork };
Reachability GetReachability();
inline bool IsOnline() { return GetReachability() != Reachability::None; }
