#pragma once
// One group of a battle: the ships or extras of one entry of the stage's layout. It keeps the leader and her path,
// the formation that the others hold around her, who is still afloat, and the group's own objective, whose result
// is always seen from the player's side.
#include "battle/units/ship/way_point_data.h"
#include "core/game.h"
#include "core/records/stage_level.h"

class UnitControl_Ship;

class LegionUnitGroupInfo {
public:
	Obj Root;
	Obj GoalPoint; // the marker of a group that has to reach a place
	Vec3 GoalBound{0.5f};
	Legion m_Legion = Legion::Neutral;
	Ref<StageLevel_GroupInfo> m_GroupInfo;          // in the controller's copy of the layout
	std::vector<Handle<UnitControl_Ship>> m_Member; // by slot, empty and lost ones included

	// --- Leader and formation
	Handle<UnitControl_Ship> m_FleetLeader;
	bool m_FleetLeaderLive = false;
	WayPointData m_FleetLeaderPath;
	std::vector<Vec3> m_FleetFormationPoint;
	Vec4 m_FleetFormationBorder{0}; // in the leader's space: largest x, smallest x, largest z, smallest z
	Vec2 m_FleetFormationArea{0};
	Vec3 m_FleetFormationCenter{0};
	std::vector<Vec3> m_FleetFormationLL_Dir; // each member's place in the leader's space
	std::vector<float> m_FleetFormationLL_Dis;
	Vec3 FleetCenter{0};
	float FleetTurnRadius = 0;
	Vec3 FleetTurnCenter{0};
	float FleetMoveSpeed = 0, FleetTurnSpeed = 0, FleetLeaderMoveSpeed = 0, FleetLeaderTurnSpeed = 0;

	// --- Who is afloat. A ship in tow has left the group's legion and counts nowhere.
	int emptyCount = 0;
	std::vector<int> liveList; // places in m_Member; the first liveListEnd count
	int liveListTarget = 0;    // members of the group's legion
	int liveListEnd = 0;       // those of them afloat
	int SurvivabilityCurrent = 0, SurvivabilityMax = 0;

	// --- The objective
	int ObjectiveValue = 0, ObjectiveCount = 0;
	ObjectiveResultType ObjectiveResult = ObjectiveResultType::Checking;

	LegionUnitGroupInfo(Ref<StageLevel_GroupInfo> groupInfo, std::vector<Handle<UnitControl_Ship>> ships);
	LegionUnitGroupInfo(const LegionUnitGroupInfo &) = delete; // its members point to it

	void SetFleetLeader(UnitControl_Ship &leader, std::span<const Vec3> path);
	void SetFleetTarget(std::span<const Vec3> path); // fewer than two points change nothing
	const WayPointData &GetLeaderPath() const { return m_FleetLeaderPath; }
	// A ship's offset from the fleet: x to the side, z ahead.
	static Vec3 SetFleetFormationDelta(Vec3 shipPos, Vec3 fleetPos, Vec3 fleetForward, Vec3 fleetRight);

	// --- A member's place. Who is no member has the number -1 and stands at zero.
	int GetFleetGroupNum(const UnitControl_Ship *requester) const;
	Vec3 GetFleetFormationPoint(const UnitControl_Ship *requester) const;
	Vec3 GetFleetFormationLLDir(const UnitControl_Ship *requester) const;
	float GetFleetFormationLLDis(const UnitControl_Ship *requester) const;

	void FleetGroupModeChange(); // between following the leader and each on her own
	void SetSinkFleetLeader();

	void RefreshGroupInfo();
	int GetLiveCount() const { return liveListEnd; }
	int GetLostCount() const { return int(m_Member.size()) - liveListEnd; }
	ObjectiveResultType GetGroupObjectiveResult() const { return ObjectiveResult; }
	StageLevel_ObjectiveType GetGroupObjective() const { return m_GroupInfo->ObjectiveType; }
	int GetTotalBattleScore() const;
	int GetSlotStatusCount(ShipSlotStatus shipSlotStatus) const;
	void SetGroupResult() const; // how the ships came out of the battle, into the hand-over record

private:
	void Enlist(UnitControl_Ship &ship, int afloat);
	void PlaceGoal();
	void ReleaseFromFleet();
	void SetLiveList();
	int ObjectiveProgress();
	void SetGroupObjectiveResult();
	void JudgeArrivals(int arrived);
};
