#pragma once
// The numbers that travel with a shot from its launch to the check of its hit. For a shell this
// is where range counts: a long shot falls steeply, and so threatens the deck more than the belt.
#include "core/game.h"
#include "core/records/enums.h"

struct O_DiveBomberSpec;
struct O_MainGunSpec;

struct AttackSpec {
	int m_Damage = 0;
	float m_FuseRate = 0; // a shell that pierces by more than this goes right through
	int m_CriticalBonus = 0, m_NearDamage = 0, m_NonPierce = 0;
	float m_FallAngle = 0; // below the horizontal
	float m_BeltPenetration = 0, m_DeckPenetration = 0;
	float m_BeltArmorRate = 0, m_DeckArmorRate = 0; // how much thicker the plates are at that angle

	void SetData(const O_MainGunSpec &gun, int gunType, Vec3 shootPoint, Vec3 targetPoint);
	void SetData(const O_DiveBomberSpec &bomb); // bombs and rockets
};

// How a shot ended.
struct HitResult {
	HitType m_HitType = HitType::Out;
	PierceStatus m_HitPierceStatus = PierceStatus::NonPierce;
	Vec3 m_HitPoint{0}, m_HitNormal{0, 1, 0};
};
