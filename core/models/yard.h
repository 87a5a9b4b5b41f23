#pragma once
// The work on one ship, shared by the files that build her kinds. Everything is put down
// from above: a part stands on whatever was built beneath it, so that looks need no heights.

#include "core/models/ship_yard.h"

class Yard {
public:
	// A coarse ship is the same without what nobody sees from afar.
	Yard(const ShipPlan &plan, const Part &looks, bool fine);
	ModelNode Build();

private:
	struct Roof {
		float front, back, half; // z of both ends, half the width
		float top;
	};
	// The bridge: z of both ends, and of a mast that stands on it or close behind; heights.
	struct Tower {
		float front = 0, back = 0, mast = 0;
		float foot = 0, top = 0;
	};
	struct Taken {
		float x, z, radius;
	};
	struct Fitting {
		Ref<const Shape> shape;
		Vec3 muzzle{0};
	};
	// What a mount on the beam leaves of the deck's width.
	struct Niche {
		float front, back, half;
	};
	enum class Weapon { Main, Second, Torpedo };

	HullPlan MakeHull() const;
	HullPaint MakeHullPaint() const;
	bool Is(std::string_view type) const { return m_Plan.Type == type; }
	float PlaceOf(float at) const { return m_Hull.PlaceOf(at); }
	float Ground(float x, float z) const;
	// On the centreline, the lower of two roofs when something that long stands over the edge of one.
	float GroundBelow(float z, float length) const;
	float LowestDeck(float front, float back) const;
	float LowestGround(float front, float back) const;
	bool IsFree(float x, float z, float radius) const;
	void Take(float x, float z, float radius) { m_Taken.push_back({x, z, radius}); }
	void PlaceAt(Vec3 place, float yaw = 0);
	// Where the body stands now. A coarse ship has no windows.
	void AddHouse(HousePlan house);
	void Finish();

	// --- Warships.
	void BuildWarship();
	void BuildHouses();
	void BuildRecessed(float front, float back, float width, float top, const HousePlan &look);
	void BuildLowHouses(float front, float back, float width, HousePlan look);
	Roof BuildDeckhouse(float front, float back, float width, float top, const HousePlan &look);
	void BuildBridge();
	void BuildAftControl();
	void BuildFunnels();
	void BuildMasts();
	bool HasRoomForLegs(const MastPlan &mast, Vec3 foot) const;
	void AddMast(const MastPlan &mast, Vec3 foot, float radar);
	void BuildBoats();
	bool HasRoomForBoats(const Roof &roof, float x, float z, float length) const;
	void BuildVents();
	void BuildForecastle();
	void BuildExtras();
	void BuildExtra(const Part &part, float side);

	// --- Guns and torpedo tubes.
	void ReserveGuns();
	void ReserveTurret(const MountPlan &mount, size_t place);
	void ReserveBeams();
	void BuildMounts(Weapon weapon);
	const std::vector<MountPlan> &MountsOf(Weapon weapon) const;
	GunPlan GunFor(Weapon weapon, const MountPlan &mount, int up, float side) const;
	bool IsCasemate(Weapon weapon, const MountPlan &mount, int up, float side) const;
	bool FacesAft(Weapon weapon, float at) const;
	float BesideOf(const MountPlan &tubes, float z) const;
	void BuildTubes(const MountPlan &mount, float at, float side);
	void BuildGunMount(Weapon weapon, size_t kind, float at, int up, float side);
	void AddRing(Vec3 place, float radius);
	void BuildAntiAir();

	// --- Carriers.
	void BuildCarrier();
	float HalfDeck() const; // half the width of the flight deck
	bool HasIsland() const { return m_Island.half > 0; }
	void BuildHangar(float deck);
	void BuildGalleries(float deck);
	void BuildFlightDeck(float top);
	void MarkFlightDeck(const Roof &deck, float bow, float shoulder);
	void BuildIsland(float deck);
	void BuildCarrierGun(size_t kind, const GunPlan &gun, float at, float side);
	void BuildSideFunnels(float deck);
	void BuildDeckPark(float deck);
	// An aircraft that only stands there.
	Ref<const Shape> Parked(float length, float span, bool floats) const;

	// --- The rest.
	void BuildSubmarine();
	void BuildMerchant();
	void BuildCargoMasts(bool holds);
	void BuildPipes();
	void BuildTug();

	// --- Nodes that the game looks for.
	ModelNode &Group(const std::string &name);
	Fitting GunOf(const GunPlan &plan, const std::string &key) const;
	void AddGun(const std::string &group, const std::string &name, const GunPlan &gun, Vec3 place, float yaw);
	void AddAntiAir(Vec3 place, float yaw, int barrels, float calibre);
	void AddSmoke(Vec3 place);
	void AddSignals(const Shape &body);
	float TopBelowSignals(const Shape &body, Vec2 place) const;
	std::vector<Vec2> SignalPlaces() const;
	void AddEnsign();
	float ToHull(Vec3 place) const;
	void AddScrews();
	void AddScorches();
	void AddViewpoints();

	const ShipPlan &m_Plan;
	ShipLooks m_Looks;
	Paint m_Paint;
	Hull m_Hull;
	bool m_Fine;
	ShapeBuilder m_Body;
	ModelNode m_Ship;
	std::vector<Roof> m_Roofs;
	std::vector<Taken> m_Taken; // places that something else needs, turning circles included
	std::vector<Niche> m_Niches;
	float m_Storey = 2.6f; // height of one deck of the superstructure
	float m_Level = 4;     // how much higher a turret stands that fires over another
	float m_TowerTop = 25;
	float m_MastTop = 30;
	Tower m_Tower;
	float m_Foremast; // z
	struct {
		float x = 0, half = 0; // half its width; 0 where there is none
		float yard = 0;        // how high its mast's yard is
	} m_Island;
	float m_FlightDeck = 0;
	int m_AntiAirCount = 0;
};
