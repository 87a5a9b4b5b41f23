#pragma once
// Whether the device has a connection. A desktop counts as online unless the system says
// otherwise; the switch "network" ("on", "off") is how a run goes offline.

bool IsOnline();
