#pragma once
// The few numbers that make a ship: dimensions, speed, armour and where everything stands.
// Her battle values and her 3D model both grow from this one plan (content/ships.json), so
// that the turret the player sees is the turret that fires.

#include <string>
#include <vector>

#include "core/game.h"

// Mounts of one kind. Places run along the hull, 0 at the bow and 1 at the stern.
struct MountPlan {
	int Calibre = 0; // millimetres
	int Barrels = 1;
	std::vector<float> At;    // on the centreline
	std::vector<int> Up;      // decks above the weather deck, one per entry of At; missing ones are 0
	std::vector<float> Sides; // one mount on either beam
	std::vector<int> SidesUp;

	int Count() const;
	int UpOf(size_t place) const;
	int SidesUpOf(size_t place) const;
};

struct ShipPlan {
	std::string Type;   // class code: BB, CL, DD, CV, SS, TV (transport), AT (tug)
	std::string Nation; // de, fr, jp, kr, ru, uk, us
	std::string Name;
	int Grade = 1;
	int Year = 0;
	bool Premium = false;
	bool Npc = false;                      // sails in stages only: no place in the player's catalogue
	float Length = 0, Beam = 0, Draft = 0; // metres
	int Tons = 0;
	float Knots = 0;
	int Belt = 0, Deck = 0, Face = 0; // armour in millimetres; Face is the main turret's
	std::vector<MountPlan> Main, Second, Torpedo;
	int AntiAir = 0; // weight of the light anti-air battery, 0 to 100
	std::vector<float> Funnels, Masts;
	float Bridge = 0;
	int Hangar = 0;        // aircraft
	int Squadrons = 0;     // that a carrier directs at once
	std::vector<int> Wing; // aircraft in a squadron: fighters, torpedo bombers, dive bombers

	std::string Index() const; // key in the tables: BattleShip_us_Iowa
	std::string Model() const; // name of the 3D model: BB_us_Iowa
};

// Names of the mounts' nodes in the model: the battle finds a ship's guns by them.
std::string MainMountName(const MountPlan &mount);    // Gun_406x3
std::string SecondMountName(size_t kind);             // Sub_1 for the first kind
std::string TorpedoMountName(const MountPlan &mount); // Torpedo_533x5
