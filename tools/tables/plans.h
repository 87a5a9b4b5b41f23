#pragma once
// The forms of the source files under content/backend. An effect is written as a text, see EffectLine.

#include "core/records/facility_tables.h"

// --- Units

struct GhostPlan {
	std::string Type;
	std::vector<std::string> Models; // whose numbers it takes, one a grade
};

struct InstallationPlan {
	std::string Index; // also the name of its model
	std::string Category;
	float Size = 0; // metres
	int Survivability = 0;
	int Armor = 0;
	int Calibre = 0; // of its guns; 0 for a target that can't shoot
	int Barrels = 1;
	int AntiAir = 0;
	std::vector<std::string> Aircraft;
};

struct AircraftPlan {
	std::string Country;
	std::string Type;
	int Grade = 1;
	std::string Name; // the same in every language
	float Knots = 0;
	bool Npc = false;
};

// --- What ships carry

struct PartPlan {
	std::string Index;
	std::vector<std::string> Fits; // classes
	std::vector<std::string> Effects;
};

struct ModulePlan {
	std::string From;
	std::string Equip;
	std::string Effect;
};

struct CrewPlan {
	std::vector<std::string> Effects;
	std::string With; // a stat and the amount at which the second skill has its full strength
};

struct CommanderSkillPlan {
	std::string Effect;
	std::string For;
	std::string Line;
	std::string Per;
};

struct CommanderPlan {
	std::string Type;
	std::string Country;
	int Rank = 0;
	std::string Resource;
	int Price = 0;
	int Battles = 0; // told in the history
	std::vector<CommanderSkillPlan> Skills;
};

struct WearPlan {
	std::string Name;
	std::string Model;
	std::string Effect;
	std::string Resource;
	int Price = 0;
};

struct CustomizationPlan {
	std::vector<WearPlan> Schemes;
	std::vector<WearPlan> Signals;
	std::vector<WearPlan> Flags;
};

struct BonusPlan {
	std::string Name;
	std::string Effect;
	std::string For;
	float Amount = 0;         // of a war effort that acts outside the ships' values
	std::vector<float> Steps; // of a synergy
};

struct BonusesPlan {
	std::vector<BonusPlan> Synergies;
	std::vector<BonusPlan> Consumables;
	std::vector<BonusPlan> WarEfforts;
};

struct CarrierYardPlan {
	std::vector<int> ConditionLevel;
	std::vector<int> BuildTime;
	std::vector<int> BuildPrice;
	std::vector<ValueContainer> Rewards; // materials, with their amounts by grade
};
