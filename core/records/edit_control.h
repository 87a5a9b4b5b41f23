#pragma once
// One battle's switches: its scale, what developers turn off, and how it is presented.

#include "core/records/enums.h"

struct EditControl {
	float m_ScaleFactor = 1; // of the scene, for every ship, aircraft, weapon and effect
	bool m_IsEditLevel = true;
	bool m_IsPlayTime = true; // the battle's clock runs
	bool m_IsSink = true;     // false: no hit sinks a ship
	ShootType m_WeaponRangeType = ShootType::None;
	float m_WeaponTurnRate = 0;
	bool m_IsDebugRay = true;
	float m_InputAssistRange = 10;
	bool m_CasualMode = false;
	bool m_IsPhotographingMode = true;
	bool m_IsHidePlayUI = true;
	bool m_IsButtonDebug = true;
	bool m_IsHideWeapon = true;
	bool m_IsHideShoot = true;
	bool m_IsHideUtility = true;
	bool m_IsHideEffect = true;
	bool m_IsHideAudio = true;
	int m_AudioPoolCount = 0;
	bool m_IsViewEffectMode = true;
	WeaponEffectType m_WeaponEffect_Type = WeaponEffectType::New;
	float m_WaterEffectUp = 0.1f;
	bool m_IsNoneStop = true;
	bool m_IsAvoidance = true;
	float m_PaddingLeft = 15;
	float m_PaddingRight = 15;
	float m_PaddingUp = 30;
	float m_PaddingDown = 30;

	// Steps through the weapons whose range rings are shown.
	void WeaponRangeTypeControl();
};
