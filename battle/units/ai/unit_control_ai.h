#pragma once
// A unit's own mind: it keeps a list of whom she can see, chooses her main target by her tactics, tells each
// weapon and squadron what to go for, and names the point to steer to. The list is refreshed every other frame
// or so and read by every turret, so it is sorted only when an order is asked for, starting from the last one.

#include <span>

#include "battle/units/ai/tactics_status.h"
#include "battle/units/unit_control.h"

class LegionAircraftSquadronInfo;
class PredictionStatus;

// The vertical layers that a weapon reaches.
class AxisPass {
public:
	constexpr AxisPass(std::initializer_list<YaxisStatus> layers)
	{
		for(YaxisStatus layer : layers)
			m_Bits |= 1u << unsigned(layer);
	}
	bool Passes(const UnitControl &unit) const { return m_Bits >> unsigned(unit.YaxisType) & 1; }

private:
	unsigned m_Bits = 0;
};

inline constexpr AxisPass kAxisPass_Standard{YaxisStatus::Surface, YaxisStatus::Ground}; // main targets, guns and bombs
inline constexpr AxisPass kAxisPass_Torpedo{YaxisStatus::Surface};
inline constexpr AxisPass kAxisPass_DepthCharge{YaxisStatus::Dive};

// One value for each unit or squadron of the battle, and the order of those that have one.
class TargetRanking {
public:
	static constexpr float kNoCandidate = std::numeric_limits<float>::lowest();

	void Reset(size_t count); // nobody is a candidate
	void Set(size_t index, float value) { m_Values[index] = value; }
	float Value(size_t index) const { return index < m_Values.size() ? m_Values[index] : kNoCandidate; }
	// Ascending; equal ones by index.
	std::span<const int> Sorted();

private:
	std::vector<float> m_Values;
	std::vector<int> m_Order; // all indices, those without a value first
	size_t m_FirstCandidate = 0;
	bool m_IsSorted = false;
};

class UnitControl_AI {
public:
	float m_BattleRange = 0;           // how far she wants to keep from her target
	Vec3 m_TaretDeceptionPointRate{0}; // to which side her guns misjudge that target
	UnitControl *m_Target_UC = nullptr;
	Vec3 m_Target_Point{0}; // the player's way point, or kNoPoint
	float refreshTime = 0;  // when the target is chosen again
	Vec3 m_CurrentShipWayPoint{0};
	std::vector<UnitControl_Ship *> m_DepthChargeTargets;
	AI_TacticsStatus AI_Main;
	// Of a carrier's or an airfield's squadrons.
	AI_TacticsStatus AI_FIghter, AI_TorpedoBomber, AI_DIveBomber, AI_FlatBomber, AI_SpecialCargo, AI_AirToGroundRocket;

	// --- Tactics.
	void Init_AI(const UnitControl &requester);
	void SetBattleRange(const UnitControl &requester);

	// --- The main target.
	// Looks around, and so decides whether the requester herself is seen.
	void SetTargetSortInfo(UnitControl &requester);
	void SetTarget(const UnitControl &requester, UnitControl *manualTarget_UC, Vec3 manualTarget_Point);
	void SetTarget_Force(UnitControl *manualTarget_UC, Vec3 manualTarget_Point);
	// A new choice: at once when forced, else in two seconds unless her tactics are persistent.
	void RefreshTarget(bool forceRefresh);
	UnitControl *GetTarget_UC() const { return m_Target_UC; }
	Vec3 GetTarget_Point() const { return m_Target_Point; }
	// The best candidate by some tactics, else the nearest.
	UnitControl *GetTarget_UC(const AI_TacticsStatus &tacticsStatus, AxisPass axisPass);

	// --- Targets of weapons and squadrons; none when nothing qualifies. One that is handed in is kept while it will do.
	UnitControl *GetMainGunTarget(UnitControl *targetUC, float shootRange);
	UnitControl *GetTorpedoTarget(UnitControl *targetUC, float shootRange);
	UnitControl *GetSecondaryGunTarget(Vec3 shootPos, float shootRange, Vec3 forward);
	LegionAircraftSquadronInfo *GetAAGunTarget(Legion targetLegion, float shootRange);
	void SetDepthChargeTarget(const UnitControl &requester, float readyRange); // fills m_DepthChargeTargets
	static UnitControl *GetTorpedoTraceTarget(Legion legion, Vec3 pos, float traceDis);
	LegionAircraftSquadronInfo *GetFigherTarget(LegionAircraftSquadronInfo *squadronTarget);
	UnitControl *GetAttackerTarget(MainCategory mainCategory, UnitControl *targetUC);
	UnitControl *GetInvadeUnit(float range) const;

	// --- Where to steer.
	Vec3 GetShipWayPoint(const UnitControl_Ship &requester, const UnitControl_Ship *target, float battleRange);
	Vec3 GetShipWayPoint() const { return m_CurrentShipWayPoint; }
	static Vec3 ShipWayCheck(const PredictionStatus &ship, Vec3 target, float battleRange);

private:
	float ListUnits(const UnitControl &requester, Vec3 position); // gives the distance of the nearest
	void ListSquadrons(const UnitControl &requester, Vec3 position);
	void DropInvalidTarget();
	TargetRanking &RankingOf(AI_Priority priority);
	UnitControl *Nearest(AxisPass axisPass, float range);
	UnitControl *KeepOrNearest(UnitControl *targetUC, AxisPass axisPass, float range);

	static Vec3 SubmarineWayCheck(const UnitControl_Ship &requester, const UnitControl_Ship &target);
	Vec3 RandomWayCheck(const UnitControl_Ship &requester, float leastSeconds, float mostSeconds);

	TargetRanking m_ByCurrentHp, m_ByMaxHp, m_ByDistance, m_ByDistance_Air;
	float m_DepthChargeTargetInterval = 0;
	Vec3 m_PatrolPoint{0};
	float randomWayInterval = 0; // until when a patrol keeps its point
};
