#pragma once
// What a thrifty player owns at each point of the campaign, worked out by the game's own rules and without a battle.
//
// She has what a new account starts with and what her sorties pay, and nothing else: no diamonds, trains, quests or
// gifts, no parts, crews or carrier. She builds a ship whenever she can, sails with the sturdiest two of each class, with
// a third cruiser where routes are long, and gives the rest up to perfect those. She goes on to a stage when her fleet
// has its level, and until then sails the one before again. So real players are better off, and what she can win is open
// to everybody.

#include "core/records/battle_modes.h"
#include "core/records/owned.h"

struct FleetShip {
	std::string Index;
	int Level = 1, Completeness = 1;
};
using FleetPlan = std::vector<FleetShip>;

// The best that there is at that level: a carrier and two of each class, of the highest grade and with all their stars.
FleetPlan FinestFleet(int level);
// Without its heavier ships.
FleetPlan LighterHalf(const FleetPlan &fleet);
FleetPlan AtHalfItsLevel(FleetPlan fleet);
// Makes these ships the first fleet of the records in force, led by the fastest.
void Commission(const FleetPlan &ships);

struct CampaignStep {
	Ref<O_BattleFront> Front;
	int Difficulty = 0;

	int Level() const { return Front->DifficultyLevel.at(size_t(Difficulty)); }
	std::string Name() const; // "2-5"
	// The nodes of the long way, which a fleet takes that has no second one for the shortcuts.
	Records<O_BattleFront_Path> Way() const;
	int RangeAsked() const; // the least that it lets a fleet set out with
};
std::vector<CampaignStep> CampaignSteps(int difficulty); // without the prologue

struct Milestone {
	CampaignStep Step;
	FleetPlan Fleet;    // as she sets out for it
	int Sorties = 0;    // that it took her to get there from the stage before
	int ShipsBuilt = 0; // so far
	int Gold = 0;       // left over
	int Range = 0;      // of the fleet
};

// All of Normal, then those stages of Hard and Impossible that lie above it. The seed is her luck in the dockyard.
class Career {
public:
	explicit Career(unsigned seed);

	const std::vector<Milestone> &Milestones() const { return m_Milestones; }
	// Where she first has that level; her last place for one that she never has.
	const Milestone &AtLevel(int level) const;
	const Milestone &For(const CampaignStep &step) const;
	// A place from which that step should be too much for her: the nearest to half its level, or the same stage a
	// difficulty lower.
	const Milestone &Before(const CampaignStep &step) const;

private:
	std::vector<Milestone> m_Milestones;
};
