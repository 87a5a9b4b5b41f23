#pragma once
// Every change is made twice, by a screen on the device and by a handler on the back end. This says where the two
// have come apart, and what may differ by design. Journeys fail on a difference; in play the stored records win.

#include "core/records/player_records.h"
#include "services/backend_client.h"

// What to ask the back end for, and its answer as records. Whatever differs by design is as the device has it.
std::vector<std::string> KeysOfAllRecords();
PlayerRecords ReadStoredRecords(const DataMap &stored, const PlayerRecords &device);
void KeepComputerOpponents(PlayerRecords &stored, const PlayerRecords &device);

// One line each: "MaterialList/Resource_001/Count is 70 on the device and 100 in store".
std::vector<std::string> Differences(const PlayerRecords &device, const PlayerRecords &stored);

// False while the signed-in player's records differ by design: something is under way or owed, a battle or a
// picker is open.
bool ShouldRecordsAgree();
