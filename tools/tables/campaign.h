#pragma once
// The campaign's fronts, with the routes and the battle maps that they are made of.

#include "specs/stage_table.h"
#include "tools/tables/workbench.h"

struct Campaign {
	std::vector<BattleFront_Main> Fronts;
	Records<BattleFront_Path> Paths;
	Records<StageLevelStatus> Stages;
};
Campaign MakeCampaign(const Workbench &bench);
