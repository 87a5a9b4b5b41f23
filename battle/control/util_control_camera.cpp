/*
 * Builds the camera's rig, steps its modes in a fixed order, and answers where things lie in the
 * picture. Each frame places the listener and drops departed ships, moves the ready and play
 * phases on, lets the modes steer, and last notes where the camera has come to stand. Those notes
 * serve the next frame's listener and the sums of ViewCheck, ViewPoint and Frame. The chosen play
 * type and the followed ship together decide which mode is in charge.
 */
#include "battle/control/util_control_camera.h"

#include "battle/control/battle_partners.h"
#include "battle/control/camera_automation.h"
#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/control/util_control_input.h"
#include "battle/effects/custom_ocean.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/kit/manager_audio.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "engine/core/layers.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"

namespace {

constexpr float kRigTilt = 50;

} // namespace

// --- Set-up

UtilControl_Camera::UtilControl_Camera(Manager_Game &game, Handle<Camera> mainCam)
    : m_Camera(mainCam), m_Cam(&mainCam->GetObject()), m_CamFov(mainCam->fieldOfView), m_Game(game),
      m_Listener(m_Cam->Find("IngameListener")), m_PlayMask(mainCam->layerMask),
      m_Company(game.m_GroupInfo_AllyMain, m_PanningArea)
{
	m_Camera->postProcessing = Player().OptionData.PostProcessing;
	// Off the camera, so that Refresh_Status can place it by itself.
	m_Listener->SetParent(nullptr);
	SetCam(game.ScaleFactor());
	// The first Refresh_Status already reads m_CamPos.
	SetCamTransformInfo();
	for(const Ref<UnitControl> &unit : game.m_StageLevelUnit)
		if(unit->UnitType == UnitType::Ship && unit->Survivability != 0 && unit->m_Legion != Legion::Neutral)
			(unit->m_Legion == Legion::Ally ? allyShip : enemyShip).push_back(unit->UC_Ship);
	// Collect adds two points for a ship, her bow and her stern.
	m_SelectTargetPoints.reserve(2 * (allyShip.size() + enemyShip.size()));
	m_Automation = std::make_unique<CameraAutomation>(*this);
}

// The flag is static and would outlast this camera.
UtilControl_Camera::~UtilControl_Camera() { Custom_Ocean::isCameraAutomatic = false; }

// To be called once: it scales the distances in place, so at a factor of 2 the standard 220
// becomes 440, and a second call would make it 880.
void UtilControl_Camera::SetCam(float scaleFactor)
{
	for(float *distance : {&m_ExploreStandardZoom, &m_ExpoloreMinZoom, &m_ExploreMaxZoom, &m_ExploreUp, &m_PanningStandardZoom,
	                       &m_PanningMinZoom, &m_PanningMaxZoom})
		*distance *= scaleFactor;
	m_CamRoot = NewObject("CamRoot");
	m_CamX = NewObject("CamX", m_CamRoot);
	m_CamY = NewObject("CamY", m_CamX);
	m_CamZoom = NewObject("CamZoom", m_CamY);
	m_CamZoom->SetLocalEuler({kRigTilt, 0, 0});
	// From the pivot back to the camera. It is read before the rig is turned, since it serves as a
	// local direction from then on.
	zoomVec = -m_CamZoom->Forward();
	exploreZoom = m_ExploreStandardZoom;
	m_CamZoom->SetLocalPosition(zoomVec * exploreZoom);
	m_CamRoot->SetPosition(m_Company.GetPoint());
}

// --- A frame

void UtilControl_Camera::Step()
{
	Refresh_Status();
	if(!m_Game.m_IsInit)
		return;
	ReadyUpdate();
	ExploreModeUpdate();
	PanningModeUpdate();
	PlayUpdate();
	if(m_CamModeGameSequence == CamModeGameSequence::Play) {
		PaddingModeUpdate();
		// The automation is stepped under the other play types too, and told whether it is in
		// charge.
		m_Automation->Step(CamModePlayTypeCheck(CamModePlayType::Automation));
	}
	CasualModeUpdate();
	EndUpdate();
	// After all moves of the frame, or the notes would lag behind the picture.
	SetCamTransformInfo();
	Custom_Ocean::isCameraAutomatic = CamModePlayTypeCheck(CamModePlayType::Automation);
}

// The listener hangs over what the player looks at, as far from it as the camera is.
void UtilControl_Camera::Refresh_Status()
{
	const Screen &screen = GetScreen();
	Vec3 pivot = m_Cam->GetParent() == m_CamZoom ? m_CamRoot->GetPosition()
	                                             : GetInputSurfacePoint(Vec3(screen.width, screen.height, 0) / 2.f);
	// With the horizon or the sky in the middle of the picture there is no sea point, and the
	// camera's own position stands in.
	if(pivot == kNoPoint)
		pivot = Level(m_CamPos);
	m_Listener->SetPosition({pivot.x, glm::distance(m_CamPos, pivot), pivot.z});

	for(auto *ships : {&allyShip, &enemyShip})
		std::erase_if(*ships, [](const UnitControl_Ship *ship) { return ship->m_UnitControl->ObjectiveComplete; });
}

void UtilControl_Camera::ReadyUpdate()
{
	// End is final: once the ready phase is over, neither branch leads out of it.
	if(m_Game.m_EditControl.m_CasualMode || m_Game.m_GameSequence != SequenceType::Ready)
		m_CamModeReady = CamModeGameSequence::End;
	else if(m_CamModeReady == CamModeGameSequence::Ready)
		m_CamModeReady = CamModeGameSequence::Play;
}

void UtilControl_Camera::PlayUpdate()
{
	if(m_CamModeReady != CamModeGameSequence::End)
		return;
	if(m_Game.m_GameSequence >= SequenceType::End) {
		m_CamModeGameSequence = CamModeGameSequence::End;
		return;
	}
	// Chosen anew each frame, so switching casual mode off brings back the mask the camera started
	// with.
	m_Camera->layerMask = m_Game.m_EditControl.m_CasualMode ? LayerBits({"Tactics"}) : m_PlayMask;
	// A pause falls back to Ready, which makes Step pass over the command view and the automation.
	m_CamModeGameSequence = m_Game.m_GamePauseState ? CamModeGameSequence::Ready : CamModeGameSequence::Play;
}

// --- The play type

void UtilControl_Camera::SetCamModePlayType(CamModePlayType type, bool)
{
	m_CamModePlayType = type;
	// A followed ship goes before the chosen type, so she is let go for the new one to count. The
	// type is set first, because letting go also shows it.
	if(m_ExploreModeTarget)
		SetExploreModeTarget(nullptr);
}

CamModePlayType UtilControl_Camera::GetCamModePlayType() const
{
	return m_ExploreModeTarget ? CamModePlayType::Explore : m_CamModePlayType;
}

bool UtilControl_Camera::CamModePlayTypeCheck(CamModePlayType type)
{
	// Asking may change the type: None turns into Panning and stays so.
	if(m_CamModePlayType == CamModePlayType::None)
		m_CamModePlayType = CamModePlayType::Panning;
	return type == GetCamModePlayType();
}

void UtilControl_Camera::ShowPlayType()
{
	if(BattleInterface *interface = BattleInterface::Present(); interface && interface->GetInit())
		interface->ShowCameraMode(GetCamModePlayType());
}

// --- The selected unit and the followed ship

Ref<UnitControl> UtilControl_Camera::GetSelectUnit_Main()
{
	// A unit that is no longer detected loses the selection when somebody asks for it, and the
	// followed ship is let go with it.
	if(selectUnit_Main && !selectUnit_Main->DetectCheck)
		SetDeselectUnit_Main();
	return selectUnit_Main;
}

void UtilControl_Camera::SetSelectUnit_Main(const Ref<UnitControl> &main)
{
	// Null neither clears the selection nor makes a sound. Going from one unit to another leaves a
	// followed ship followed.
	if(!main)
		return;
	Manager_Audio::Instance()->SoundOneShot("Button_Normal");
	if(main == selectUnit_Main)
		SetDeselectUnit_Main();
	else
		selectUnit_Main = main;
}

void UtilControl_Camera::SetDeselectUnit_Main()
{
	selectUnit_Main = nullptr;
	SetExploreModeTarget(nullptr);
}

Handle<UnitControl_Ship> UtilControl_Camera::GetExploreModeTarget()
{
	if(m_ExploreModeTarget && m_ExploreModeTarget->m_SlotStatus != ShipSlotStatus::Play)
		SetExploreModeTarget(nullptr);
	return m_ExploreModeTarget;
}

void UtilControl_Camera::SetExploreModeTarget(Handle<UnitControl_Ship> shipControl)
{
	// Null, the ship already followed and a ship out of play all end the following.
	const bool follows = shipControl && shipControl != m_ExploreModeTarget && shipControl->m_SlotStatus == ShipSlotStatus::Play;
	m_ExploreModeTarget = follows ? shipControl : nullptr;
	ShowPlayType();
}

// --- Between the world and the picture

void UtilControl_Camera::SetCamTransformInfo()
{
	m_CamPos = m_Cam->GetPosition();
	m_CamForward = m_Cam->Forward();
	m_CamUp = m_Cam->Up();
	// The field of view is the upright one. At 60 degrees and an aspect of 16:9 this gives about
	// 1.03 across and 0.58 up.
	fovTan = Vec2(m_Camera->GetAspect(), 1) * std::tan(m_CamFov / 2 * kDegToRad);
}

Vec3 UtilControl_Camera::GetInputSurfacePoint(Vec3 input) const
{
	Vec3 point;
	return SeaUnder(*m_Camera, Vec2(input), point) ? point : kNoPoint;
}

bool UtilControl_Camera::ViewCheck(Vec3 pos) const
{
	const Vec3 seen = m_Cam->ToLocal(pos);
	// Depth is tested first, which rules out points behind the camera and a division by 0. With
	// 1.03 and 0.58, a point 100 ahead is seen at 50 to the side, but not at 60 up.
	return seen.z > 0 && std::abs(seen.x) / seen.z < fovTan.x && std::abs(seen.y) / seen.z < fovTan.y;
}

// With Rate, whoever clamps the answer ends on the picture's edge in the point's direction.
Vec3 UtilControl_Camera::ViewPoint(Vec3 pos) const
{
	const Vec3 seen = m_Cam->ToLocal(pos);
	// The least depth keeps points beside or behind the camera finite: they land far outside, on
	// their own side.
	Vec2 view = Vec2(seen) / std::max(seen.z, 0.0001f) / fovTan;
	const Vec2 reach = glm::abs(view);
	if(m_ViewOutType == ViewOutType::Fixed)
		view = glm::clamp(view, -1.f, 1.f);
	else if(m_ViewOutType == ViewOutType::Rate && reach.x > std::max(reach.y, 1.f))
		view.y /= reach.x;
	else if(m_ViewOutType == ViewOutType::Rate && reach.y > 1)
		view.x /= reach.y;
	return Vec3(view, 0);
}

// --- Framing

void UtilControl_Camera::CollectShipsInPlay()
{
	m_SelectTargetPoints.clear();
	for(const auto *ships : {&allyShip, &enemyShip})
		for(const UnitControl_Ship *ship : *ships)
			if(ship->m_SlotStatus == ShipSlotStatus::Play)
				Collect(*ship);
}

// Adds to the points without clearing them, so whoever frames a single ship has to empty the list
// first.
void UtilControl_Camera::Collect(const UnitControl_Ship &ship)
{
	for(bool bow : {true, false})
		m_SelectTargetPoints.push_back(ship.m_PredictionStatus->BodyVolume(bow));
}

PositionAndRotation UtilControl_Camera::Frame(float pitch, float yaw) const
{
	if(m_SelectTargetPoints.empty())
		return PoseOf(*m_Cam);
	return TargetPositionAndRotation(m_SelectTargetPoints, Euler(pitch, yaw, 0), fovTan, m_Game.m_EditControl);
}
