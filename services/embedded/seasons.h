#pragma once
// What whoever runs a hosted back end sets by hand from time to time: this year's dates of the
// events, and the boost in force.

#include "core/records/common.h"
#include "services/backend_client.h"

void OpenSeason(DataMap &tables, DateTime now);
