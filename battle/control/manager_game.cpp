/*
 * Brings a battle up, steps it and answers questions about it. Init waits for the hand-over
 * record, builds the level and then creates clock and camera; until it sets m_IsInit, OnStep does
 * nothing. After that each step refreshes the time, runs the groups' scripts and, in Play, asks
 * for the objective's result. The first decision starts SetResult and moves the sequence on, which
 * ends the checks. The camera runs in a routine of its own.
 */
#include "battle/control/manager_game.h"

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/result_info.h"
#include "battle/control/util_control_camera.h"
#include "battle/control/util_control_input.h"
#include "battle/control/util_control_time.h"
#include "battle/effects/effect_control_audio.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/unit_control.h"
#include "engine/data/copy.h"
#include "engine/draw/camera.h"
#include "engine/physics/navigation.h"

COMPONENT(Manager_Game, m_EditControl, m_NavMeshSurface, m_AudioRoot, m_EffectRoot, m_WayPointTarget, m_SeaMine, m_Ship, m_Plane)

namespace {

constexpr float kPausedTime = 0.0001f;

bool IsBattleHandedOver()
{
	const Handle<Manager_Playfab> &player = Manager_Playfab::Instance();
	const Handle<Manager_UI_Loading> &loading = Manager_UI_Loading::Instance();
	return player && player->m_LoginSequenceComplete && loading && loading->BI_Ingame->LevelStatus;
}

} // namespace

// --- Start-up

void Manager_Game::OnCreated()
{
	SetInstance(this);
	SetRunningBattle([]() -> const BattleView * { return Instance().get(); });
	StartRoutine(Init());
}

Routine Manager_Game::Init()
{
	co_await NextFrame();
	co_await Until([] { return IsBattleHandedOver(); });
	TakeOver(Manager_UI_Loading::Instance()->BI_Ingame);
	m_AudioControl = std::make_shared<EffectControl_Audio>();
	m_AudioControl->Init(*m_AudioRoot);
	m_GlobalEffectControl = std::make_shared<EffectControl_Global>();
	m_GlobalEffectControl->Init(*m_EffectRoot);
	BuildLevel();
	co_await NextFrame();

	m_InputControl = Get<UtilControl_Input>();
	// The time limit comes from m_LevelStatus, so TakeOver must have run. LeadCamera uses
	// m_CamControl without a check and is therefore started only after it exists.
	m_TimeControl = std::make_shared<UtilControl_Time>(m_LevelStatus.Time);
	m_CamControl = std::make_shared<UtilControl_Camera>(*this, Camera::Main());
	StartRoutine(LeadCamera());
	SetGrid();
	co_await SetNavMesh();
	// Set last, because OnStep uses the helpers without checking them.
	m_IsInit = true;
}

void Manager_Game::TakeOver(Ref<BattleInfo_Ingame> battle)
{
	m_BattleInfo = std::move(battle);
	m_EditControl.m_IsEditLevel = m_BattleInfo->LevelCustom;
	m_EditControl.m_IsPlayTime = m_EditControl.m_IsSink = true;
	m_EditControl.m_WeaponRangeType = ShootType::MainGun;
	m_EditControl.m_IsPhotographingMode = m_EditControl.m_IsHidePlayUI = false;

	m_LevelStatus = DeepCopy(*m_BattleInfo->LevelStatus);
	m_LevelObjectiveInfo = m_BattleInfo->ObjectiveInfo;
	m_LevelObjectiveTargetLegion = m_BattleInfo->ObjectiveTargetLegion;
	m_LevelObjectiveTargetType = m_BattleInfo->ObjectiveTargetType;
}

// Routines run after the ships have moved and before the markers that follow them are placed.
Routine Manager_Game::LeadCamera()
{
	while(true) {
		co_await NextFrame();
		Guarded("the battle's camera", [this] { m_CamControl->Step(); });
	}
}

void Manager_Game::Unload()
{
	// Unload may come before Init has got as far as the audio.
	if(m_AudioControl)
		m_AudioControl->Unload();
}

// --- Sequence and pause

void Manager_Game::OnStep()
{
	if(!m_IsInit)
		return;
	m_TimeControl->TimeRefresh();
	PlayControl();
	// Called on every step spent in End, not just on the first.
	if(m_GameSequence == SequenceType::End)
		m_AudioControl->GameEnd();
}

void Manager_Game::PlaySequence()
{
	// The cast relies on Ready, Play, End and Result being consecutive values. Result is the last
	// and stays.
	if(m_GameSequence != SequenceType::Result)
		m_GameSequence = SequenceType(int(m_GameSequence) + 1);
}

void Manager_Game::PlayControl()
{
	if(m_GameSequence > SequenceType::Play)
		return;
	// The scripts run in Ready too; only the decision waits for Play.
	SetControl();
	if(m_GameSequence == SequenceType::Ready)
		return;
	m_LevelObjectiveResult = m_BattleInfo->IsDaily() ? SetObjective_Daily() : SetObjective();
	if(m_LevelObjectiveResult == ObjectiveResultType::Checking)
		return;
	StartRoutine(SetResult(m_LevelObjectiveResult));
	// Play becomes End here, so the test at the top keeps SetResult from being started twice.
	PlaySequence();
}

void Manager_Game::GamePauseControl(bool isPause)
{
	if(m_BattleInfo->IsFirstTutorialFront())
		return;
	m_GamePauseState = isPause;
	GameSpeedControl();
}

void Manager_Game::GameSpeedControl() { World::Get().Clock.TimeScale = m_GamePauseState ? kPausedTime : 1; }

bool Manager_Game::GetTimeOver() const { return m_TimeControl->m_Time == 0; }

// --- What units, panels and the camera ask

void Manager_Game::SetShipWidthStandard(float width)
{
	// 0 stands for "no width yet". Widths of 30, 18 and 40 leave a minimum of 18 and a maximum of
	// 40; without the test the minimum would stay 0.
	m_ShipWidthMin = m_ShipWidthMin == 0 ? width : std::min(m_ShipWidthMin, width);
	m_ShipWidthMax = std::max(m_ShipWidthMax, width);
}

Ref<ResultInfo> Manager_Game::GetDestroyInfoCheck(ResultType resultType)
{
	// The type is compared first, so only an event that is handed out gets marked. Two unmarked
	// events of one type come out on two calls, oldest first, and a third call gives null.
	for(const Ref<ResultInfo> &event : m_ResultInfo)
		if(event->ResultType == resultType && !std::exchange(event->Check, true))
			return event;
	return nullptr;
}

Ref<ResultInfo> Manager_Game::GetLastDestroyInfo() const { return m_ResultInfo.empty() ? nullptr : m_ResultInfo.back(); }

Ref<LegionAircraftSquadronInfo> Manager_Game::GetLegionPlaneRandomSquadron(Legion legion) const
{
	// The first fit in list order is taken, so the answer stays the same until the list or a
	// target changes.
	for(const Ref<LegionAircraftSquadronInfo> &squadron : m_GroupSquadron)
		if(squadron->Legion == legion && squadron->Target)
			return squadron;
	return nullptr;
}

Ref<UnitControl> Manager_Game::GetScreenSelectUnit(Legion legion, Vec3 point) const
{
	Ref<UnitControl> nearest;
	// Where several volumes hold the point, the unit with the nearest DetectPoint wins; at equal
	// distance the earlier one in the list stays.
	for(const Ref<UnitControl> &unit : m_StageLevelUnit)
		if(unit->DetectCheck && unit->m_Legion == legion && unit->GetVolumeCheck(point, 0) &&
		   (!nearest || glm::distance(unit->DetectPoint, point) < glm::distance(nearest->DetectPoint, point)))
			nearest = unit;
	return nearest;
}

int Manager_Game::MainGroupCount(ShipSlotStatus status) const
{
	return m_GroupInfo_AllyMain ? m_GroupInfo_AllyMain->GetSlotStatusCount(status) : 0;
}

int Manager_Game::EnemyCount(ShipSlotStatus status) const
{
	int count = 0;
	for(const Ref<LegionUnitGroupInfo> &group : m_GroupInfo)
		count += group->m_Legion == Legion::Enemy ? group->GetSlotStatusCount(status) : 0;
	return count;
}
