// The views that the player steers by hand, following a ship and panning over the sea, and what a tap means.

#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/control/util_control_camera.h"
#include "battle/control/util_control_input.h"
#include "battle/units/ship/unit_control_ship.h"

namespace {

constexpr float kDegreesAPixel = 0.1f, kMostTilt = 40;
constexpr float kNearestInLengths = 0.7f;
constexpr float kPanningEntry = 0.5f; // seconds
constexpr float kWellInSight = 0.3f;  // of the free camera's distance, from its pivot
constexpr float kDoubleTap = 0.35f;

// Beyond the rim of the battle area she is out of sight of the enemy, and still fires. So she is ordered no nearer to
// it than she needs for a turn.
Vec3 OffTheRim(Vec3 point, const UnitControl_Ship &ship)
{
	const float most = std::max(0.f, kBattleAreaReach - ship.m_PredictionStatus->m_MaxSteeringRadius);
	return {std::clamp(point.x, -most, most), point.y, std::clamp(point.z, -most, most)};
}

} // namespace

// --- Following a ship

void UtilControl_Camera::ExploreModeUpdate()
{
	const Handle<UnitControl_Ship> ship = m_CamModeGameSequence == CamModeGameSequence::End ? nullptr : GetExploreModeTarget();
	if(!ship)
		return;
	Follow(*ship);
	Zoom(exploreZoom, 0.1f, 40, m_ExpoloreMinZoom, std::max(m_ExploreMaxZoom, m_ExpoloreMinZoom));
	const Vec3 drag = m_Game.m_InputControl->m_InputTargetDelta;
	rotX += drag.x * kDegreesAPixel;
	rotY = std::clamp(rotY - drag.y * kDegreesAPixel, -kMostTilt, kMostTilt);
	m_CamX->SetLocalEuler({0, rotX, 0});
	m_CamY->SetLocalEuler({rotY, 0, 0});
	TakeTap();
}

// Angles and distance stay as they were when a ship was followed last.
void UtilControl_Camera::Follow(const UnitControl_Ship &ship)
{
	const PredictionStatus &hull = *ship.m_PredictionStatus;
	m_ExpoloreMinZoom = kNearestInLengths * hull.m_Length;
	if(m_CamRoot->GetParent() != &ship.GetObject()) {
		m_CamRoot->SetParent(&ship.GetObject());
		m_CamRoot->SetLocalPosition(hull.m_BodyCenter + kUp * m_ExploreUp);
	}
	if(m_Cam->GetParent() != m_CamZoom)
		m_Cam->SetParent(m_CamZoom);
	PlaceLocally(*m_Cam, {});
}

void UtilControl_Camera::Zoom(float &distance, float byPinch, float byWheel, float least, float most)
{
	const UtilControl_Input &input = *m_Game.m_InputControl;
	distance = std::clamp(distance - input.m_InputTargetZoomDelta * (input.m_TouchPlatform ? byPinch : byWheel), least, most);
	m_CamZoom->SetLocalPosition(zoomVec * distance);
}

// --- Panning

void UtilControl_Camera::PanningModeUpdate()
{
	if(m_CamModeGameSequence == CamModeGameSequence::End || !CamModePlayTypeCheck(CamModePlayType::Panning)) {
		lastModeType = GetCamModePlayType();
		m_Panning = false;
		return;
	}
	if(!std::exchange(m_Panning, true))
		EnterPanning();
	MovePivot(m_Company.SailAlong(kWellInSight * manualZoom));
	if(m_Cam->GetParent() == m_CamZoom) // the casual view may have taken it
		PlaceLocally(*m_Cam, m_PanningEntry.Advance({}));
	if(!m_PanningModeLock) {
		Pan(m_Game.m_InputControl->m_InputPoint, m_Game.m_InputControl->m_InputTargetDelta);
		Zoom(manualZoom, 0.3f, 120, m_PanningMinZoom, m_PanningMaxZoom);
	}
	TakeTap();
}

// The rig takes its place at once; the camera glides onto it.
void UtilControl_Camera::EnterPanning()
{
	manualZoom = m_PanningStandardZoom;
	m_Company.Join(ChooseCompany(), kWellInSight * manualZoom);
	m_Cam->SetParent(nullptr);
	m_CamRoot->SetParent(nullptr);
	for(Object *joint : {m_CamRoot.get(), m_CamX.get(), m_CamY.get()})
		PlaceLocally(*joint, {});
	MovePivot(m_Company.GetPoint());
	m_CamZoom->SetLocalPosition(zoomVec * manualZoom);
	m_Cam->SetParent(m_CamZoom);
	m_PanningEntry.Start(LocalPoseOf(*m_Cam), kPanningEntry);
}

// The ship that was followed, else the player's selected one.
Handle<UnitControl_Ship> UtilControl_Camera::ChooseCompany()
{
	const Obj followed = lastModeType == CamModePlayType::Explore ? m_CamRoot->GetParent() : nullptr;
	if(followed && CameraCompany::IsSeen(followed->Get<UnitControl_Ship>().get()))
		return followed->Get<UnitControl_Ship>();
	const Ref<UnitControl> selected = GetSelectUnit_Main();
	return selected && selected->UnitControlable ? selected->UC_Ship : nullptr;
}

void UtilControl_Camera::ReturnToFleet() { m_Company.JoinFrom(m_CamRoot->GetPosition(), kWellInSight * manualZoom); }

void UtilControl_Camera::MovePivot(Vec3 way)
{
	const Vec3 pivot = m_CamRoot->GetPosition() + way;
	m_CamRoot->SetPosition(
	        {std::clamp(pivot.x, m_PanningArea.x, m_PanningArea.z), 0, std::clamp(pivot.z, m_PanningArea.y, m_PanningArea.w)});
}

// The sea under the finger stays under the finger.
void UtilControl_Camera::Pan(Vec3 point, Vec3 drag)
{
	if(drag == kZero)
		return;
	const Vec3 before = GetInputSurfacePoint(point - drag), now = GetInputSurfacePoint(point);
	if(before == kNoPoint || now == kNoPoint)
		return;
	MovePivot(before - now);
	if(m_Game.m_InputControl->m_InputSlipped) // a trembling click is no drag
		m_Company.Leave();
}

// --- Taps

// Who clicks two or three times at one place means it once: he doesn't undo what his first click has done.
void UtilControl_Camera::TakeTap()
{
	UtilControl_Input &input = *m_Game.m_InputControl;
	// It may end this view, and the next one steps in the same frame.
	const Vec3 tap = std::exchange(input.m_InputTargetPoint, UtilControl_Input::kNoTouch);
	if(tap != UtilControl_Input::kNoTouch && (doubleTabSelectCancle || !input.m_InputRepeats))
		SetManualModePoint(tap);
}

void UtilControl_Camera::SetManualModePoint(Vec3 inputPos)
{
	if(!doubleTabSelectCancle)
		return Tap(inputPos);
	inputSkipTime = inputSkipTime == 0 ? GameTime() + kDoubleTap : 0;
	if(inputSkipTime != 0)
		m_Game.StartRoutine(TapUnlessDoubled(inputPos));
}

Routine UtilControl_Camera::TapUnlessDoubled(Vec3 inputPos)
{
	co_await Until([this] { return inputSkipTime < GameTime(); });
	if(std::exchange(inputSkipTime, 0.f) == 0)
		SetDeselectUnit_Main();
	else
		Tap(inputPos);
}

// A unit of the selected one's side is selected in her place. Anything else is an order, if she takes orders.
void UtilControl_Camera::Tap(Vec3 inputPos)
{
	const Vec3 point = GetInputSurfacePoint(inputPos);
	if(point == kNoPoint)
		return;
	const Ref<UnitControl> selected = GetSelectUnit_Main(), enemy = m_Game.GetScreenSelectUnit(Legion::Enemy, point);
	if(const Ref<UnitControl> tapped = m_Game.GetScreenSelectUnit(selected ? selected->m_Legion : Legion::Ally, point))
		SetSelectUnit_Main(tapped);
	else if(!selected)
		SetSelectUnit_Main(enemy);
	else if(selected->UnitControlable && enemy)
		selected->UC_Ship->SetManualTarget_UC(enemy.get());
	else if(selected->UnitControlable)
		selected->UC_Ship->SetManualTarget_Point(OffTheRim(point, *selected->UC_Ship));
}
