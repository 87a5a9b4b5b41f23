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
	int Barrels = 1, Turrets = 1;
	int AntiAir = 0;
	std::vector<std::string> Aircraft;
	std::string Ship; // whose guns it has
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

// --- What players earn and buy

// Written as an amount and what it is: "20 Resource_002".
struct Goods {
	std::string Index;
	int Count = 0;
};
Goods ParseGoods(const std::string &text);
// Tables keep a list of goods as two: what, and how much.
void AddGoods(const std::vector<std::string> &texts, std::vector<std::string> &indices, std::vector<int> &counts);

std::string TwoDigits(size_t number);

struct EmblemPlan {
	std::string Category;
	std::string Name;
	std::string Resource;
	std::string Counter;
	int Price = 0;
};

struct QuestPlan {
	std::string Counter;
	int Goal = 0;
	int Anchors = 0;
};

struct QuestChestPlan {
	int Anchors = 0;
	std::vector<std::string> Goods;
};

struct QuestBoardPlan {
	std::vector<QuestPlan> Quests;
	std::vector<QuestChestPlan> Chests;
};

struct QuestsPlan {
	QuestBoardPlan Daily;
	QuestBoardPlan Weekly;
	std::vector<std::vector<std::string>> Ads;
};

struct StoreRowPlan {
	std::string Material;
	std::vector<std::vector<int>> Offers; // amount and price
};

struct StoreCarrierPlan {
	std::string Model;
	int Price = 0;
	std::vector<std::string> Bonus;
};

struct StorePlan {
	OrderedMap<StoreRowPlan> Resources;
	OrderedMap<int> Daily; // prices by goods
	std::vector<StoreCarrierPlan> Carriers;
};

struct SeasonRewardPlan {
	std::string Goods;
	int Points = 0;
	int Limit = 0;
};

struct SeasonPlan {
	std::string Name;
	std::string Type;
	std::vector<std::string> Days;
	OrderedMap<int> Points;
	std::vector<SeasonRewardPlan> Rewards;
};

struct EventsPlan {
	std::vector<std::string> Attendance;
	std::vector<std::string> Flagship;
	std::vector<SeasonPlan> Seasons;
	OrderedMap<float> Boosts;
};

// --- Battles. A fleet is written by class and grade: "DD2x3 CL1".

struct FrontStagePlan {
	int Level = 1; // on Normal
	int Route = 1;
	std::string Sea;
	std::string Mission;
	std::vector<std::vector<std::string>> Fleets; // by difficulty
	std::vector<int> OnTheWay;                    // likewise: what the first battles' levels have over the last one's
};

struct FrontChapterPlan {
	std::vector<std::string> Navies; // whose ships the raiders sail
	std::vector<FrontStagePlan> Stages;
};

struct FrontsPlan {
	OrderedMap<std::vector<std::string>> Routes;
	std::vector<FrontChapterPlan> Chapters;
};

struct DailyPlan {
	std::string Name; // of its stage
	float Time = 0;
	std::vector<int> Targets;
	std::string Reward;
	std::vector<int> Basic; // by distance
	std::string Bonus;
	std::vector<int> BonusAmounts;
};

struct BermudaPlan {
	int Level = 0;
	std::vector<int> Grades; // lowest and highest of the ghosts
	int Ship = 0, Crew = 0;  // experience for an enemy
	float Container = 0, Key = 0;
	int Diamonds = 0;
};

struct EscortStagePlan {
	int Level = 0;
	int Time = 0;
	int Risk = 0;
	int Experience = 0;
	std::vector<std::string> Goods;
};

struct EscortPlan {
	std::string Sea;
	std::string Raiders;
	std::vector<EscortStagePlan> Stages;
};

std::string EscortMap(size_t chapter);   // the picture of a chapter's route
std::string EscortStage(size_t chapter); // where its convoys are fought over

struct ModesPlan {
	std::vector<DailyPlan> Daily;
	std::vector<BermudaPlan> Bermuda;
	std::vector<std::string> BermudaSeas, BermudaFleets;
	std::vector<EscortPlan> Escort;
	OrderedMap<float> Ranked; // seas with their weight in the draw
};

// --- The story

struct TutorialPlan {
	int Number = 0;
	std::string Scene;
	std::string Reward;
};
