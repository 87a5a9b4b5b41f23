#pragma once
// The controller of the battle scene. It builds the level from the hand-over record, owns the units, groups and
// squadrons, the clock and the camera, and leads the battle from Ready over Play and End to its Result. Everything
// in a battle reaches it as Manager_Game::Instance().
//
// Declared here once and written in one file a concern: manager_game, level_building, objectives.
#include "core/kit/singleton.h"
#include "core/records/edit_control.h"
#include "core/records/stage_level.h"
#include "specs/surroundings.h"

namespace engine {
class NavigationSurface;
}
class BattleInfo_Ingame;
class EffectControl_Audio;
class EffectControl_Global;
class LegionAircraftSquadronInfo;
class LegionUnitGroupInfo;
class O_CalculateShip;
class UnitControl;
class UnitControl_Ship;
class UtilControl_Camera;
class UtilControl_Input;
class UtilControl_Time;
struct O_ShipSpecStatus;
struct ResultInfo;

class Manager_Game : public Orvendale::Singleton<Manager_Game>, public BattleView {
public:
	// --- Set in the scene
	EditControl m_EditControl;
	Handle<NavigationSurface> m_NavMeshSurface;
	Obj m_AudioRoot, m_EffectRoot;
	Obj m_WayPointTarget, m_SeaMine, m_Ship, m_Plane; // templates

	// --- How far the battle is
	bool m_IsInit = false; // the level stands; camera, clock and input exist
	SequenceType m_GameSequence = SequenceType::Ready;
	bool m_GamePauseState = false;
	bool m_AbandonCheck = false;

	// --- The level and its objective
	StageLevelStatus m_LevelStatus; // a copy of its own, which groups and scripts write to
	Legion m_LevelObjectiveTargetLegion = Legion::Neutral;
	StageLevel_ObjectiveType m_LevelObjectiveTargetType = StageLevel_ObjectiveType::None;
	std::string m_LevelObjectiveInfo; // with "#1" to "#5" for the counts
	ObjectiveResultType m_LevelObjectiveResult = ObjectiveResultType::Checking;
	int m_ObjectiveCountLive = 0, m_ObjectiveCountCurrent = 0, m_ObjectiveCountTarget = 0;
	Obj OBJ_EnvironmentSuport;

	// --- Who fights. A unit's, group's or squadron's number is its place in its list.
	Records<UnitControl> m_StageLevelUnit; // ships and extras; empty and lost slots are no units
	Records<LegionUnitGroupInfo> m_GroupInfo;
	Ref<LegionUnitGroupInfo> m_GroupInfo_AllyMain;
	Ref<LegionUnitGroupInfo> m_GroupInfo_EnemyMain; // none where no enemy group has to be destroyed
	Records<LegionAircraftSquadronInfo> m_GroupSquadron;
	Records<ResultInfo> m_ResultInfo; // what happened, in order; units append to it
	float m_ShipWidthMin = 0, m_ShipWidthMax = 0;

	// --- Helpers. The first two exist before the level is built, the others after it.
	Ref<EffectControl_Audio> m_AudioControl;
	Ref<EffectControl_Global> m_GlobalEffectControl;
	Handle<UtilControl_Input> m_InputControl;
	Ref<UtilControl_Time> m_TimeControl;
	Ref<UtilControl_Camera> m_CamControl;

	void OnCreated() override;
	void OnStep() override;

	bool GetInit() const { return m_IsInit; }
	BattleInfo_Ingame &BattleInfo() const { return *m_BattleInfo; } // the hand-over record that this battle was built from
	void Unload();                                                  // before the next scene is loaded

	// --- Sequence, pause and end
	void PlaySequence();
	void PlayControl();
	void GamePauseControl(bool isPause);
	void GameSpeedControl();
	void SetAbandonCheck(bool check) { m_AbandonCheck = check; }
	bool GetAbandonCheck() const { return m_AbandonCheck; }
	bool GetTimeOver() const;
	const std::string &GetObjectiveInfo(bool firstSetting);

	// --- What units, panels and the camera ask
	Vec3 WaterEffPos(Vec3 pos) const { return {pos.x, m_EditControl.m_WaterEffectUp, pos.z}; }
	void SetShipWidthStandard(float width);
	bool ShootCollisionCheck(float height) const { return height < m_ShipWidthMax * 1.1f; }
	Ref<ResultInfo> GetDestroyInfoCheck(ResultType resultType); // each event once
	Ref<ResultInfo> GetLastDestroyInfo() const;
	Ref<LegionAircraftSquadronInfo> GetLegionPlaneRandomSquadron(Legion legion) const;
	Ref<UnitControl> GetScreenSelectUnit(Legion legion, Vec3 point) const;
	static Vec3 FormationPoint(int axisForward, int axisRight);

	float ScaleFactor() const override { return m_EditControl.m_ScaleFactor; }
	int MainGroupCount(ShipSlotStatus status) const override;
	int EnemyCount(ShipSlotStatus status) const override;

private:
	Routine Init();
	void TakeOver(Ref<BattleInfo_Ingame> battle);
	Routine LeadCamera();

	// --- level_building.cpp
	void BuildLevel();
	void SetGrid();
	Routine SetNavMesh();

	// --- objectives.cpp
	using ObjectiveCounts = std::array<std::array<int, 5>, 3>; // "#1" to "#5" of each line of the objective's text
	void SetControl();
	void AlertConvoys();
	void ReleaseReserves();
	ObjectiveResultType SetObjective();
	ObjectiveResultType SetObjective_Daily() const;
	ObjectiveCounts CountObjective() const;
	Routine SetResult(ObjectiveResultType endResult);
	Routine Settle(ObjectiveResultType endResult);
	void SettleCommon();
	Routine CloseFirstTutorial();

	Ref<BattleInfo_Ingame> m_BattleInfo;
	std::string objectiveInfo;
	ObjectiveCounts m_ShownCounts{}; // that it was written for
};
