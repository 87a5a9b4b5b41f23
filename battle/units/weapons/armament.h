#pragma once
// What a ship shoots with: her mount groups by where they stand (front, back, right, left, middle;
// H for tubes fixed in the hull), each empty where her model has no such node.
#include "battle/units/weapons/impact_point.h"

class UnitControl_Weapon;

struct Armament {
	using Group = Ref<UnitControl_Weapon>;
	Group m_MainGunF, m_MainGunFR, m_MainGunFL, m_MainGunB, m_MainGunBR, m_MainGunBL, m_MainGunR, m_MainGunL, m_MainGunM;
	Group m_SecondaryGunF, m_SecondaryGunFR, m_SecondaryGunFL, m_SecondaryGunB, m_SecondaryGunBR, m_SecondaryGunBL,
	        m_SecondaryGunR, m_SecondaryGunL, m_SecondaryGunM;
	Group m_TorpedoF, m_TorpedoHF, m_TorpedoFR, m_TorpedoFL, m_TorpedoB, m_TorpedoHB, m_TorpedoBR, m_TorpedoBL, m_TorpedoR,
	        m_TorpedoHR, m_TorpedoL, m_TorpedoHL, m_TorpedoM;
	Group m_AAGunF, m_AAGunB, m_AAGunR, m_AAGunL;
	std::vector<Obj> m_DepthChargeM; // launchers

	// The groups that she has, in the order in which they fire.
	std::vector<UnitControl_Weapon *> m_MainGuns, m_SecondaryGuns, m_Torpedoes, m_AAGuns;
	KnownLeads m_Leads;
	float aaHitTime = 0; // when her anti-air guns are loaded again

	// Depth charges go in patterns: one from each launcher, a second apart.
	struct Pattern {
		bool running = false;
		size_t launcher = 0;  // the next one
		float shootTime = 0;  // when that is due
		float reloadTime = 0; // when another pattern may start
	} m_Pattern;

	// Turns all nodes to where their turrets point.
	void PoseTurrets();

	// --- For the camera.
	bool MainGunTargetCheck(const UnitControl_Ship &target) const; // about to fire at that ship
	UnitControl_Weapon *MainGunAimWeapon(UnitControl_Weapon *result, float limitTime) const;
};
