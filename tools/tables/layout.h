#pragma once
// Lays out battle maps: land, and groups of ships and shore targets that start there.

#include "core/records/stage_level.h"
#include "tools/tables/land.h"
#include "tools/tables/workbench.h"

// Picks ships by class and grade from some navies, each time another one.
class ShipPicker {
public:
	ShipPicker(const Workbench &bench, std::vector<std::string> navies, int start);
	// The ships of "DD2x3 CL1".
	std::vector<std::string> Pick(const std::string &fleet);

private:
	std::string PickOne(const std::string &type, int grade);

	const Workbench &m_Bench;
	std::vector<std::string> m_Navies;
	int m_Next = 0;
};

// For a group that a real battle fills from a player's fleet: the level editor tries its maps with these.
std::vector<std::string> StandIns(const Workbench &bench);

class Layout {
public:
	// Places the land of one of the seas, and the player's fleet south of it. Ships are named where the player has none yet.
	Layout(const Workbench &bench, const std::string &stage, DifficultyType difficulty, int way, const std::string &sea,
	       const std::vector<std::string> &playerShips = {});

	// Ships in formation: destroyers ahead, carriers behind.
	StageLevel_GroupInfo &Fleet(Legion legion, const std::vector<std::string> &ships, Vec3 place, Vec3 forward);
	// Things that don't sail, in a row or on the flattest ground near the place.
	StageLevel_GroupInfo &Afloat(Legion legion, const std::vector<std::string> &things, Vec3 place);
	StageLevel_GroupInfo &Ashore(Legion legion, const std::vector<std::string> &things, Vec3 place);
	void Mines(Vec3 place, float wide, float deep);

	StageLevelStatus Stage;
	StageLevel_GroupInfo &Player() { return *Stage.FleetInfo.front(); }

private:
	StageLevel_GroupInfo &AddFixed(Legion legion, Vec3 place);

	Land m_Land;
};

// What a group's fate means to the battle.
void MustBeSunk(StageLevel_GroupInfo &group);
void MustSurvive(StageLevel_GroupInfo &group, int count);
void SailsTo(StageLevel_GroupInfo &group, Vec3 goal, int count);
