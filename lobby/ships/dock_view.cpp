#include "lobby/ships/dock_view.h"

#include "core/kit/manager_bundle_data.h"
#include "engine/draw/camera.h"
#include "engine/ui/graphic.h"
#include "lobby/frame/manager_ui.h"

COMPONENT(DockView, SignalContainer, FlagContainer)

namespace {

constexpr float kModelScale = 0.01f; // the container has its own
constexpr Vec3 kPieceScale{1, 2, 1}; // flags are made for this pose

// She is seen from her starboard bow, a little from above, and swings slowly at her anchor.
constexpr float kBearing = 248, kSwing = 7, kSwingSpeed = 0.2f, kPitch = 7;
constexpr float kFrameShare = 0.92f; // of the frame's width that her length takes
constexpr float kFlattest = 3.2f;    // length by height of the stubbiest ship with her masts

void JoinLayer(Object &object, int layer)
{
	object.Layer = layer;
	for(const Obj &child : object.Children())
		JoinLayer(*child, layer);
}

// The container's child of that name, made now if it is asked for the first time; none if there is no such model.
Obj Fetch(Object &container, const std::string &bundle, const std::string &name)
{
	if(Obj known = container.TryFind(name))
		return known;
	Obj original = Manager_BundleData::Instance()->GetGameObject(bundle, name);
	if(!original)
		return {};
	Obj copy = Clone(original, &container);
	copy->SetName(name);
	copy->SetLocalPosition(kZero);
	JoinLayer(*copy, container.Layer);
	return copy;
}

// "BB_us_Iowa" lies in "shipobject_us".
std::string BundleOf(const std::string &model)
{
	size_t start = model.find('_') + 1;
	std::string nation = model.substr(start, model.find('_', start) - start);
	std::ranges::transform(nation, nation.begin(), [](char letter) { return char(std::tolower(letter)); });
	return "shipobject_" + nation;
}

void PutPiece(Object &piece, Object &place)
{
	piece.SetParent(&place, false);
	piece.SetLocalEuler({90, 0, 0});
	piece.SetLocalScale(kPieceScale);
}

// Its pieces are on the model.
Obj SetInUse(const Object &container)
{
	for(const Obj &set : container.Children())
		if(set->ChildCount() == 0)
			return set;
	return {};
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
	lobby.ShipContainer->Find("Render_Camera")->SetActive(isOpen);
	lobby.ShipContainer->SetActive(isOpen);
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
	ShipObj = ResourceName.empty() ? nullptr : Fetch(*Manager_UI::Instance()->ShipContainer, BundleOf(ResourceName), ResourceName);
	if(!ShipObj)
		return;
	ShipObj->SetLocalScale(Vec3(kModelScale));
	ShipObj->SetActive(true);
}

void DockView::Hang(Object &container, const char *mountName, const std::string &name)
{
	Obj mount = ShipObj ? ShipObj->Find(mountName) : nullptr;
	Obj worn = SetInUse(container);
	if(!mount || (worn && worn->GetName() == name))
		return;
	if(worn) {
		for(const Obj &point : mount->Children())
			if(Obj piece = point->GetChild(0))
				PutPiece(*piece, *worn);
		worn->SetActive(false);
	}

	Obj set = name.empty() ? nullptr : Fetch(container, "object_signalflag", name);
	if(!set)
		return;
	set->SetActive(true);
	std::vector<Obj> pieces = set->Children();
	for(size_t i = 0; i < pieces.size(); i++) {
		Obj point = mount->Find("Pos" + std::to_string(i + 1));
		point->SetLocalScale(kOne);
		PutPiece(*pieces[i], *point);
	}
	mount->SetActive(true);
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
