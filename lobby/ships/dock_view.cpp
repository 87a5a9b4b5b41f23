#include "lobby/ships/dock_view.h"

#include "engine/draw/camera.h"
#include "engine/ui/graphic.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/ships/shown_models.h"

COMPONENT(DockView, SignalContainer, FlagContainer)

namespace {

constexpr float kModelScale = 0.01f; // the container has its own

// She is seen from her starboard bow, a little from above, and swings slowly at her anchor.
constexpr float kBearing = 248, kSwing = 7, kSwingSpeed = 0.2f, kPitch = 7;
constexpr float kFrameShare = 0.92f; // of the frame's width that her length takes
constexpr float kFlattest = 3.2f;    // length by height of the stubbiest ship with her masts

// A window is still clear in the frame that builds it, which is long enough without drawing the ship.
Routine ShowInNextFrame(Obj camera)
{
	co_await NextFrame();
	camera->SetActive(true);
}

} // namespace

void DockView::Open(Handle<RawImage> picture, Obj frame)
{
	m_Camera = Manager_UI::Instance()->ShipContainer->Find<Camera>("Render_Camera");
	// A picture hands the camera its target when it is painted anew, and only a change makes it so.
	picture->SetCamera(nullptr);
	picture->SetCamera(m_Camera);
	m_Picture = picture;
	m_Frame = frame ? frame : Obj(&picture->GetObject());
	Switch(true);
}

void DockView::Close()
{
	m_Picture = nullptr;
	Switch(false);
}

void DockView::Switch(bool isOpen)
{
	const Manager_UI &lobby = *Manager_UI::Instance();
	lobby.NavalBase->Find("DockedShip/Directional Light")->SetActive(!isOpen);
	lobby.NavalBase->Find("InfoLight")->SetActive(isOpen);
	const Obj camera = lobby.ShipContainer->Find("Render_Camera");
	camera->SetActive(false);
	lobby.ShipContainer->SetActive(isOpen);
	if(isOpen)
		StartRoutine(ShowInNextFrame(camera));
}

void DockView::Wear(const Dress &dress)
{
	if(!ShipObj || ShipObj->GetName() != dress.Model) {
		Ship_SignalChange("");
		Ship_FlagChange("");
		Ship_ShipObjChange(dress.Model);
	}
	Ship_SignalChange(dress.Signal);
	Ship_FlagChange(dress.Flag);
}

void DockView::Ship_ShipObjChange(const std::string &ResourceName)
{
	if(ShipObj)
		ShipObj->SetActive(false);
	ShipObj = FetchShip(*Manager_UI::Instance()->ShipContainer, ResourceName);
	if(!ShipObj)
		return;
	ShipObj->SetLocalScale(Vec3(kModelScale));
	ShipObj->SetActive(true);
}

void DockView::Hang(Object &container, const char *mountName, const std::string &name)
{
	if(const Obj mount = ShipObj ? ShipObj->Find(mountName) : nullptr)
		HangFlags(container, *mount, name);
}

// The camera steps back until she fits the frame, and looks past her as far as that lies off the picture's middle.
void DockView::OnLateStep()
{
	Handle<MeshRenderer> hull = m_Picture && ShipObj ? ShipObj->GetBelow<MeshRenderer>() : nullptr;
	if(!hull)
		return;
	Rect picture = m_Picture->Layout().GetScreenRect(), frame = m_Frame->Layout()->GetScreenRect();
	Bounds bounds = hull->GetBounds();
	float focalLength = picture.height / 2 / std::tan(m_Camera->fieldOfView / 2 * kDegToRad); // in pixels
	float distance = bounds.Size().z * focalLength / std::min(frame.width * kFrameShare, frame.height * kFlattest);
	float bearing = kBearing + kSwing * std::sin(World::Get().Clock.Time() * kSwingSpeed);
	Vec2 aside = glm::atan((frame.Center() - picture.Center()) / focalLength) * kRadToDeg;

	Vec3 eye = bounds.center - Euler(kPitch, bearing, 0) * kForward * distance;
	m_Camera->GetObject().SetPose(eye, Euler(kPitch + aside.y, bearing - aside.x, 0));
}
