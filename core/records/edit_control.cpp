/*
 * Steps the weapon range selection through a closed cycle that starts and ends at None.
 */
#include "core/records/edit_control.h"

RECORD(EditControl, m_ScaleFactor, m_IsEditLevel, m_IsPlayTime, m_IsSink, m_WeaponRangeType, m_WeaponTurnRate, m_IsDebugRay,
       m_InputAssistRange, m_CasualMode, m_IsPhotographingMode, m_IsHidePlayUI, m_IsButtonDebug, m_IsHideWeapon, m_IsHideShoot,
       m_IsHideUtility, m_IsHideEffect, m_IsHideAudio, m_AudioPoolCount, m_IsViewEffectMode, m_WeaponEffect_Type, m_WaterEffectUp,
       m_IsNoneStop, m_IsAvoidance, m_PaddingLeft, m_PaddingRight, m_PaddingUp, m_PaddingDown)

void EditControl::WeaponRangeTypeControl()
{
	// Relies on the enum's numbers: None (0) goes to MainGun (1), then up by one to DepthCharge
	// (5), then back to None. AirGun and later values restart at MainGun.
	if(m_WeaponRangeType == ShootType::DepthCharge)
		m_WeaponRangeType = ShootType::None;
	else if(m_WeaponRangeType >= ShootType::MainGun && m_WeaponRangeType < ShootType::DepthCharge)
		m_WeaponRangeType = ShootType(int(m_WeaponRangeType) + 1);
	else
		m_WeaponRangeType = ShootType::MainGun;
}
