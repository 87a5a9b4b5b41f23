/*
 * Lists the fields of the two plan records and derives the names by which a ship is found in the
 * tables and in the 3D model. Index spells the class out where Model keeps its code, and the
 * mounts are named by calibre and barrels or by their place in the list.
 */
#include "core/records/ship_plan.h"

RECORD(MountPlan, Calibre, Barrels, At, Up, Sides, SidesUp)
RECORD(ShipPlan, Type, Nation, Name, Grade, Year, Premium, Npc, Length, Beam, Draft, Tons, Knots, Belt, Deck, Face, Main, Second,
       Torpedo, AntiAir, Funnels, Masts, Bridge, Hangar, Squadrons, Wing)

namespace {

std::string Barrels(const MountPlan &mount) { return std::to_string(mount.Calibre) + "x" + std::to_string(mount.Barrels); }

const char *ClassWord(const std::string &type)
{
	if(type == "BB")
		return "BattleShip";
	if(type == "CL")
		return "Cruiser";
	if(type == "DD")
		return "Destroyer";
	if(type == "CV")
		return "Carrier";
	if(type == "TV")
		return "Transport";
	// AT ends here, and so does any code not listed above, SS included: Index deals with
	// submarines before it asks for a word.
	return "Tug";
}

} // namespace

// An entry of Sides stands for two mounts: two places in At and three in Sides make 2 + 2 * 3 = 8.
int MountPlan::Count() const { return int(At.size() + 2 * Sides.size()); }

int MountPlan::UpOf(size_t place) const { return place < Up.size() ? Up[place] : 0; }

int MountPlan::SidesUpOf(size_t place) const { return place < SidesUp.size() ? SidesUp[place] : 0; }

// A submarine's key holds neither nation nor name, so her Grade alone must tell her apart: grade 2
// gives Submarine_002.
std::string ShipPlan::Index() const
{
	// Submarines are numbered: the second kind has its own diving time.
	if(Type == "SS")
		return "Submarine_00" + std::to_string(Grade);
	return std::string(ClassWord(Type)) + "_" + Nation + "_" + Name;
}

std::string ShipPlan::Model() const { return Type + "_" + Nation + "_" + Name; }

std::string MainMountName(const MountPlan &mount) { return "Gun_" + Barrels(mount); }

std::string SecondMountName(size_t kind) { return "Sub_" + std::to_string(kind + 1); }

std::string TorpedoMountName(const MountPlan &mount) { return "Torpedo_" + Barrels(mount); }
