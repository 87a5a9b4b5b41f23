// The views that keep ships in the picture by themselves: the command view, the casual one, and the closing shots.

#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/control/result_info.h"
#include "battle/control/util_control_camera.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/draw/camera.h"

namespace {

constexpr float kGlide = 2; // seconds
constexpr float kCommandPitch = 40, kCasualPitch = 90;
constexpr float kBetweenBars = 0.76f; // of the picture's height, which the interface leaves free
constexpr float kClosingPadding = 60, kSlowMotion = 0.1f;
constexpr float kClosingFill = 0.4f, kShortestHull = 12; // her length, of the picture's width

float Draw(float least, float most) { return EffectRandom().Range(least, most); }

} // namespace

// --- All ships in play

// False when there are none.
bool UtilControl_Camera::ShowOverview(Overview &view, float pitch)
{
	if(m_Cam->GetParent())
		m_Cam->SetParent(nullptr);
	CollectShipsInPlay();
	if(m_SelectTargetPoints.empty())
		return false;
	if(m_SelectTargetPoints.size() < std::exchange(view.lastPoints, m_SelectTargetPoints.size()))
		view.move.Start(PoseOf(*m_Cam), kGlide);
	const Vec2 freeView = fovTan * Vec2(1, kBetweenBars);
	Place(*m_Cam,
	      view.move.Advance(TargetPositionAndRotation(m_SelectTargetPoints, Euler(pitch, 0, 0), freeView, m_Game.m_EditControl)));
	return true;
}

void UtilControl_Camera::PaddingModeUpdate()
{
	if(!CamModePlayTypeCheck(CamModePlayType::Command))
		m_Command = {};
	else if(ShowOverview(m_Command, kCommandPitch))
		TakeTap();
}

void UtilControl_Camera::CasualModeUpdate()
{
	if(m_Game.m_EditControl.m_CasualMode)
		ShowOverview(m_Casual, kCasualPitch);
	else
		m_Casual = {};
}

// --- The closing shots

void UtilControl_Camera::EndUpdate()
{
	if(m_CamModeGameSequence != CamModeGameSequence::End)
		return;
	if(m_Game.m_EditControl.m_CasualMode)
		m_CamModeEnd = CamModeGameSequence::End;
	if(m_CamModeEnd == CamModeGameSequence::Ready)
		BeginEnd();
	if(m_CamModeEnd != CamModeGameSequence::Play)
		return;
	if(m_EndPlayMode == EndPlayMode::WinLose)
		WinLoseModeUpdate();
	else
		AbandonMissionModeUpdate();
}

void UtilControl_Camera::BeginEnd()
{
	m_CamModeEnd = CamModeGameSequence::Play;
	m_Cam->SetParent(nullptr);
	if(m_Game.GetTimeOver() || m_Game.m_AbandonCheck) {
		m_EndPlayMode = EndPlayMode::AbandonMission;
		m_EndMove.Start(PoseOf(*m_Cam), kGlide);
	} else {
		m_EndPlayMode = EndPlayMode::WinLose;
		m_EndWinLoseSequence = 0;
		m_LastEvent = m_Game.GetLastDestroyInfo();
	}
}

void UtilControl_Camera::AbandonMissionModeUpdate()
{
	CollectShipsInPlay();
	if(m_EndMove.IsOver() || m_SelectTargetPoints.empty())
		m_CamModeEnd = CamModeGameSequence::End;
	else
		Place(*m_Cam, m_EndMove.Advance(Frame(kCommandPitch, 0)));
}

// Only the first shot, of a sinking, glides; the others are cuts.
void UtilControl_Camera::WinLoseModeUpdate()
{
	if(m_EndMove.IsOver()) {
		SetEndWinLose();
		m_EndWinLoseSequence++;
	}
	if(m_CamModeEnd == CamModeGameSequence::End)
		return;
	KeepFocus();
	const PositionAndRotation framing = Frame(m_Pitch, m_Yaw), gliding = m_EndMove.Advance(framing);
	Place(*m_Cam, m_LastEvent->ResultType == ResultType::Destroy && m_EndWinLoseSequence == 1 ? gliding : framing);
}

// The unit of the last event. When she was sunk: in slow motion, and then who sank her.
void UtilControl_Camera::SetEndWinLose()
{
	const ResultType type = m_LastEvent ? m_LastEvent->ResultType : ResultType::None;
	const int lastShot = type == ResultType::Destroy ? 2 : 1;
	if(type == ResultType::None || m_EndWinLoseSequence > lastShot)
		m_CamModeEnd = CamModeGameSequence::End;
	else if(m_EndWinLoseSequence == lastShot)
		m_EndMove.Start({}, 2);
	else if(m_EndWinLoseSequence == 0) {
		m_Game.m_EditControl.m_PaddingLeft = m_Game.m_EditControl.m_PaddingRight = kClosingPadding;
		m_Game.m_EditControl.m_PaddingUp = m_Game.m_EditControl.m_PaddingDown = 0;
		FrameUnit(m_LastEvent->Target, 3);
		if(type == ResultType::Destroy && m_LastEvent->Target)
			World::Get().Clock.TimeScale = kSlowMotion;
	} else {
		FrameUnit(m_LastEvent->Shooter, 1);
		World::Get().Clock.TimeScale = 1;
	}
}

// From some side, drifting a little round her. With nobody to show, the closing shots are over.
void UtilControl_Camera::FrameUnit(const UnitControl *unit, float seconds)
{
	if(!unit) {
		m_CamModeEnd = CamModeGameSequence::End;
		return;
	}
	const UnitControl_Ship &ship = *unit->UC_Ship;
	m_FocusOrigin = ship.m_UnitBody ? ship.m_UnitBody : Obj(&ship.GetObject());
	KeepFocus();
	// The camera keeps clear of the fight, and a longer lens brings her near.
	const float length = glm::distance(ship.m_PredictionStatus->BodyVolume(true), ship.m_PredictionStatus->BodyVolume(false));
	const float share = std::min(std::max(length, kShortestHull) / kClosingFill / (2 * kClosingPadding), 1.f);
	m_Camera->fieldOfView = 2 * std::atan(fovTan.y * share) / kDegToRad;
	m_Yaw = Draw(0, 360);
	m_EndMove.Start(Frame(Draw(10, 50), m_Yaw), seconds);
	m_Pitch = Draw(10, 50);
	m_Yaw += Draw(-20, 20);
}

void UtilControl_Camera::KeepFocus()
{
	if(m_FocusOrigin)
		m_SelectTargetPoints.assign(1, m_FocusOrigin->GetPosition());
}
