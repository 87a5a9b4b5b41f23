#pragma once
// Builds a ship's model from her plan: the plan says what stands where, the looks say how
// her navy built it. What the rest of the game looks for in a ship's model:
//
//   node                       what it is
//   the body itself            carries the mesh of hull and superstructure; length along z, origin amidships on the waterline
//   MainF/FR/FL B/BR/BL R L M  groups of main turrets by where they stand; each child is a turret named like its kind
//   SubF .. SubM               the same for secondary guns ("Sub_1", "Sub_2")
//   TorF .. TorM, TorHF, TorHB torpedo mounts; H: tubes fixed in the hull
//   .../Pos_Gunfire            on each turret: where shots leave, forwards along them
//   *_AA_* (anywhere)          light anti-air mounts, also with Pos_Gunfire
//   Pos_Smoke, _B, _C          on the funnels: small, big and middling smoke
//   Pos_WakeF, Pos_WakeB       bow and stern at the waterline
//   Signal/Pos1..4, Flag/Pos1  halyards and ensign staff, switched off until something is hoisted
//   Shafts/Shafts_n            propellers, turned by the sinking component
//   Decal/n                    scorched places, shown one by one as the ship is damaged
//   tagged "MainCamera"        viewpoints for the battle's automatic camera
//   Pos_TakeOff, Pos_Landing   on carriers, and DeckPlanes/Pos_F, _D, _T, _FB, _SC, _AGR with a parked aircraft each

#include "core/records/ship_plan.h"
#include "engine/models/fittings.h"
#include "engine/models/hull.h"
#include "engine/models/model.h"
#include "engine/models/part.h"

// How ships of a navy, a class and a name look, from content/models/looks.xml. The nearest
// description wins: the ship's own, her class in her navy, her class, her navy.
class ShipLooks {
public:
	explicit ShipLooks(const Part &all, const ShipPlan &plan);
	std::string Text(std::string_view name, std::string_view fallback = "") const;
	template<typename T>
	T Choose(std::string_view name, std::initializer_list<std::pair<std::string_view, T>> forms, T fallback) const
	{
		const Part *part = From(name);
		return part ? part->Choose(name, forms, fallback) : fallback;
	}
	float Number(std::string_view name, float fallback) const;
	Color Colour(std::string_view name, Color fallback) const;
	std::vector<float> Numbers(std::string_view name) const;
	bool Has(std::string_view name) const;
	// Fittings that only this ship or class has.
	std::vector<const Part *> Extras() const;

private:
	const Part *From(std::string_view name) const;
	std::vector<const Part *> m_Parts; // nearest first
};

Paint PaintOf(const ShipLooks &looks);
ModelNode BuildShip(const ShipPlan &plan, const Part &looks);
