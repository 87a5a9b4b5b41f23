#pragma once
// A battle made up on the spot, for tests, measurements and journeys. The player is lent her ships, all of one
// level, and earns nothing. Each line places something; x, z and a heading in degrees say where:
//
//     own 0 -200 0 BB_us_Iowa DD_us_Fletcher         the player's fleet, in a wedge behind the first, who leads
//     enemy 0 200 180 CL_jp_Takao DD_jp_Kagero@30,0  has to be sunk; after "@" a place of her own, right and ahead
//     ally 150 -200 0 CL_uk_Belfast                  friends who fight by themselves
//     convoy -80 0 90 AT_us_Navajo TV_us_T2_Tanker   friends who sail straight on
//     works 0 100 180 CG_Battery_01                  the enemy's installations
//     land 0 0 60 Island_03
//     mines 0 -100 0 75 25                           width and depth
//
// In a journey: `skirmish 40` with the level, `place ...` for each line, and `engage` or `engage casual`.

#include "core/records/stage_level.h"

class BattleInfo_Ingame;
class Manager_Game;

class Skirmish {
public:
	explicit Skirmish(int level = 1, const std::vector<std::string> &lines = {});
	// Throws DataError for a line that makes no sense.
	void Place(const std::string &line);

	// Behind the loading panel, as the player gets into a battle.
	void Launch() const;
	// At once and under way, without the interface and with the camera standing still. In casual mode it has no
	// effects either, and the camera is off.
	Manager_Game &Open(bool casual = true) const;

	StageLevelStatus Stage;

private:
	void HandOver() const;
};

// Plays frames until the tables and the player's records are there.
void AwaitSignIn();
// Plays frames until the battle whose scene is coming stands, and starts it without the interface and the camera.
Manager_Game &StartUnwatched(bool casual);
// The same for one that is ready to be fought, at once and in casual mode.
Manager_Game &OpenBattle(Ref<BattleInfo_Ingame> battle);
