#pragma once
// The record by which everything in a battle refers to a ship, a submarine or a shore target: its side, its hit
// points, whether it is seen, and how far it has come with its own objective. Its unit owns it for the whole
// battle, so that whatever lives in the battle's scene may keep a plain pointer to it.

#include "battle/units/battle_space.h"
#include "core/records/enums.h"

class BattleLog;
class UnitControl_Ship;
struct UnitEffect;

class UnitControl {
public:
	Ref<BattleLog> m_BattleLog;
	int m_Level = 0;
	Legion m_Legion = Legion::Neutral;
	MainCategory m_MainCategory = MainCategory::Other;
	::UnitType UnitType = ::UnitType::None;
	Handle<UnitControl_Ship> UC_Ship;
	bool ObjectiveComplete = false; // it takes no more damage and no more orders
	bool UnitControlable = false;   // the player commands it
	bool DetectCheck = false;
	Vec3 DetectPoint{0}; // where it was last seen
	YaxisStatus YaxisType = YaxisStatus::Surface;
	int SurvivabilityOrigin = 0; // when the battle began
	int Survivability = 0;
	int SurvivabilityMax = 0;
	// Effects and sounds, from the table; any may be none.
	Ref<UnitEffect> StatusEffect;
	std::vector<Ref<UnitEffect>> MainGunEffect; // one for each kind of gun
	Ref<UnitEffect> SecondaryGunEffect, TorpedoEffect, AAGunEffect;
	// The induce objective: it starts when a player's ship comes near, and the hit points grow with its progress.
	bool EnduceTrigger = false;
	int EnduceProgress = 0; // percent
	float EnduceProgressInterval = 0;

	UnitControl() = default;
	UnitControl(UnitControl_Ship &ship, int survivability);
	UnitControl(const UnitControl &) = delete;
	UnitControl &operator=(const UnitControl &) = delete;

	// Only the player's own fleet keeps statistics; none for all others.
	BattleLog *GetBattleLog() const;
	// The log in which its deeds count: none either while the player does not command it.
	BattleLog *GetCommandedLog() const { return UnitControlable ? GetBattleLog() : nullptr; }
	Obj GetTransform() const;
	Vec3 GetCurrentPos() const;
	bool GetVolumeCheck(Vec3 point, float volumeDelta) const;
	// Where a secondary gun's shot from that place is seen to strike.
	Vec3 GetSecondaryGunHitPoint(Vec3 shootPoint) const;
	Legion GetLegion() const { return m_Legion; }
	MainCategory GetMainCategory() const { return m_MainCategory; }
	// A target or an objective's prop: it has no armour, neither burns nor floods, and is not harmed by near misses.
	bool IsObject() const { return m_MainCategory == MainCategory::TA || m_MainCategory == MainCategory::OA; }
	void SetUnitControlable() { UnitControlable = true; }
	bool GetUnitControlable() const { return UnitControlable; }

	// --- Being seen.
	void SetDetectPoint(bool detect);
	bool GetDetectCheck() const { return DetectCheck; }
	Vec3 GetDetectPoint() const { return DetectPoint; }
	void SetYaxisType();
	YaxisStatus GetYaxisType() const { return YaxisType; }

	// --- Hit points.
	// False when the damage does not count as such: the objective is complete, or it only sets an induce back.
	bool SetDamage(int damage);
	void SetSurvivabilityOrigin(int value) { SurvivabilityOrigin = Survivability = value; }
	int GetSurvivabilityOrigin() const { return SurvivabilityOrigin; }
	int GetSurvivability() const { return Survivability; }
	int GetSurvivabilityMax() const { return SurvivabilityMax; }
	float GetSurvivabilityPer() const { return ShareOfMax(Survivability); }
	float GetSurvivabilityOriginPer() const { return ShareOfMax(SurvivabilityOrigin); }
	float GetHullStress() const; // 0 to 10

	// --- Objectives.
	StageLevel_ObjectiveType GetObjectiveType() const;
	bool GetObjectiveAlarm() const;
	void SetObjectiveComplete() { ObjectiveComplete = true; }
	bool GetObjectiveComplete() const { return ObjectiveComplete; }
	// With the unit's place in the space of its group's goal marker.
	void SetTargetPointCheck(Vec3 localPoint, Vec3 bound);
	void SetEnduceCheck(bool force = false);
	bool GetEnduceTregger() const { return EnduceTrigger; }
	int GetEnduceProgress() const { return EnduceProgress; }
	float GetEnduceTriggerRange() const;

private:
	void SetEffect();
	void CompleteObjective();
	void AdvanceEnduce();
	float ShareOfMax(int survivability) const;

	bool m_Ashore = false;
};
