#pragma once
// What stands on a ship's deck: guns, towers, funnels, masts, boats and the rest. Each is a
// small drawing in metres, with its foot at the origin and its front towards +z.

#include "engine/models/shape.h"

namespace engine {

struct Paint {
	Color side, deck, dark, light, wood;
	Color roof;                          // of houses and platforms
	Color glass{0.08f, 0.11f, 0.15f, 1}; // lit from inside at night
};

// A gun in its house or behind its shield; small ones stand on a pedestal.
struct GunPlan {
	float calibre = 127; // millimetres
	int barrels = 1;
	enum Form { Turret, Shield, Open, Dome } form = Turret;
	bool finder = false;   // a rangefinder whose ends look out of the back
	float longBarrel = 47; // in calibres
};
float TurretWidth(const GunPlan &plan);
// Returns where the shots leave.
Vec3 BuildGun(ShapeBuilder &builder, const GunPlan &plan, const Paint &paint);
Vec3 BuildTorpedoTubes(ShapeBuilder &builder, int tubes, const Paint &paint);

struct HousePlan {
	float length = 10, width = 8, height = 3;
	float front = 0, back = 0; // how deep the ends are cut
	bool round = false;
	float slope = 0; // the top is narrower by this share
	enum Windows { None, Rows, Bridge } windows = None;
	bool rim = true; // a bulwark round the roof
};
void BuildHouse(ShapeBuilder &builder, const HousePlan &plan, const Paint &paint);

struct FunnelPlan {
	float length = 8, width = 5, height = 12;
	float rake = 0;   // metres by which the top lies further aft
	bool cap = false; // a slanting cowl, as on most ships of the 1930s
	bool flat = false;
};
void BuildFunnel(ShapeBuilder &builder, const FunnelPlan &plan, const Paint &paint);

// Bridge towers by the look that navies were known for.
struct TowerPlan {
	enum Form { Plain, Pagoda, Column, Castle, Step, Tripod, Cage } form = Column;
	float height = 25, width = 10, length = 12;
	int tiers = 5;
	float gallery = 1; // how far the storeys of a pagoda reach out
};
// Returns where a mast has room between the directors, from the tower's middle: on it, or close behind.
float BuildTower(ShapeBuilder &builder, const TowerPlan &plan, const Paint &paint);

struct MastPlan {
	float height = 20;
	int legs = 1; // 3: a tripod
	float rake = 0;
	int yards = 1;
	bool lattice = false;
	float foot = 0; // metres by which the pole reaches down into what it stands on

	Vec3 HindLeg() const { return {height * 0.13f, 0, -height * 0.16f - rake * 0.2f}; } // of a tripod, to starboard
};
void BuildMast(ShapeBuilder &builder, const MastPlan &plan, const Paint &paint);

void BuildDirector(ShapeBuilder &builder, float width, const Paint &paint);
void BuildRadar(ShapeBuilder &builder, float width, const Paint &paint);
void BuildBoat(ShapeBuilder &builder, float length, const Paint &paint);
void BuildCrane(ShapeBuilder &builder, float reach, const Paint &paint);
void BuildCatapult(ShapeBuilder &builder, float length, const Paint &paint);
void BuildSearchlight(ShapeBuilder &builder, const Paint &paint);
void BuildVent(ShapeBuilder &builder, float size, const Paint &paint);
void BuildWinch(ShapeBuilder &builder, float size, const Paint &paint);

} // namespace engine
