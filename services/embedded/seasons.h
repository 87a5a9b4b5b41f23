#pragma once
// What whoever runs a hosted back end sets by hand from time to time: this year's dates of the
// events, and the boost in force.

#include "core/records/common.h"
#include "services/backend_client.h"

// Changes whenever something is due.
int64_t SeasonOf(DateTime now);
void OpenSeason(DataMap &tables, DateTime now);
