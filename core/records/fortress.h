#pragma once
// The timed stages of the fortress mode, three rows a stage: Normal, Hard, Impossible.

#include "core/records/common.h"

struct BattlePve {
	struct BattlePve_Map {
		std::string ResourceSmall;
		std::string ResourceInfo;
	};
	struct BattlePve_Objective {
		std::string Type;
		int Value = 0;
	};
	struct BattlePve_BadgeChange {
		float Rate = 0;
		std::string Type;
	};
	struct BattlePve_EXP {
		int Fleet = 0;
		int CoastGun = 0;
		int Base = 0;
		int Fortress = 0;
	};
	struct BattlePve_Reward {
		std::string Type;
		std::string Index;
		int LimitFree = 0;
		int LimitPurchase = 0;
		std::string CostType;
		int CostValue = 0;
	};

	std::string Index;
	std::string Difficulty;
	std::string Title; // shared by the rows of a stage, which it names
	std::string Description;
	std::string Schedule; // first and last day, eight digits each, joined by "/"
	DateTime ScheduleStart;
	DateTime ScheduleEnd;
	BattlePve_Map Map;
	BattlePve_Objective Objective;
	int StartSP = 0;
	std::string EnemyLevel;
	std::string StageLevel;
	BattlePve_BadgeChange BadgeChangeWin;
	BattlePve_BadgeChange BadgeChangeLose;
	BattlePve_EXP ShipExp;
	BattlePve_EXP CrewExp;
	BattlePve_Reward Reward;
};
