/*
 * Keeps the list of enabled cameras, converts points between world, view and screen, and draws the
 * active cameras in the Draw phase. DrawCameras takes them by order; Render finds the announced
 * renderers in view, lets their components react, then makes the view anew, collects all visible
 * renderers and hands them to DrawView. The geometry rests on WorldToView and Projection, which
 * stored matrices can replace. RenderMirrored sets both on a second camera and flips the shared
 * invertCulling while it draws.
 */
#include "engine/draw/camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/layers.h"
#include "engine/core/world.h"
#include "engine/draw/environment.h"
#include "engine/draw/frame.h"
#include "engine/draw/picture.h"
#include "engine/ui/layout_rect.h"

namespace engine {

RECORD_ENUM(ClearMode, Sky, Color, Depth, Nothing)
COMPONENT(Camera, fieldOfView, orthographic, orthographicSize, nearPlane, farPlane, layerMask, only, without, order, clear,
          background, postProcessing, shadows, aspect)

bool Camera::invertCulling = false;

namespace {

constexpr float kLeastInMirror = 4; // pixels: waves break up what is smaller

std::vector<Camera *> s_Cameras;

void AddInOrder(std::vector<Handle<Camera>> &cameras)
{
	// upper_bound puts a camera behind those of equal order: orders 0, 5, 0 give the two zeros as
	// they were enabled, then 5.
	auto orderOf = [](const Handle<Camera> &camera) { return camera->order; };
	for(const Handle<Camera> camera : s_Cameras)
		if(camera) // one that was destroyed leaves the list at the frame's end
			cameras.insert(std::ranges::upper_bound(cameras, camera->order, {}, orderOf), camera);
}

// The part of space that a view shows, as planes that look inward.
class Frustum {
public:
	explicit Frustum(const Mat4 &viewProjection)
	{
		// GLM stores columns, so the transpose makes rows[i] a row. A point is inside when -w <= x
		// <= w, which gives rows 3 + 0 and 3 - 0. Only the sign matters, so the planes are not
		// normalised.
		Mat4 rows = glm::transpose(viewProjection);
		m_Planes[0] = rows[3] + rows[0];
		m_Planes[1] = rows[3] - rows[0];
		m_Planes[2] = rows[3] + rows[1];
		m_Planes[3] = rows[3] - rows[1];
		m_Planes[4] = rows[3] + rows[2];
	}
	bool Touches(const Bounds &bounds) const
	{
		// Tests the box's corner farthest along the plane's normal. For plane (1, 0, 0, 1) and
		// center x -2, extent 0.5 gives -0.5 and is out, 1.5 gives 0.5 and stays.
		for(const Vec4 &plane : m_Planes)
			if(glm::dot(Vec3(plane), bounds.center) + glm::dot(glm::abs(Vec3(plane)), bounds.extents) + plane.w < 0)
				return false;
		return true;
	}

private:
	Vec4 m_Planes[5]; // no far one: an oblique near plane bends it
};

} // namespace

// --- Which cameras there are

Camera::~Camera() { std::erase(s_Cameras, this); }

void Camera::OnCreated()
{
	// Names in only replace the mask; without is taken away last and wins.
	if(!only.empty())
		layerMask = LayerBits(only);
	layerMask &= ~LayerBits(without);
}

void Camera::OnEnabled()
{
	s_Cameras.push_back(this);
	m_DrawnSinceOn = false;
}

void Camera::OnDisabled() { std::erase(s_Cameras, this); }

std::vector<Handle<Camera>> Camera::All()
{
	std::vector<Handle<Camera>> cameras;
	AddInOrder(cameras);
	return cameras;
}

Handle<Camera> Camera::Main()
{
	for(const Handle<Camera> camera : s_Cameras)
		if(camera && camera->GetObject().Tag == "MainCamera")
			return camera;
	return {};
}

// --- Geometry

Vec4 Camera::PixelRect() const
{
	Vec2 size = m_Target ? Vec2(m_Target->Width(), m_Target->Height()) : Vec2(GetScreen().width, GetScreen().height);
	return viewport * Vec4(size, size);
}

float Camera::GetAspect() const
{
	Vec4 rect = PixelRect();
	return aspect > 0 ? aspect : rect.z / rect.w;
}

Mat4 Camera::WorldToView() const
{
	if(m_HasView)
		return m_View;
	const Object &object = GetObject();
	Mat4 turn = glm::mat4_cast(glm::conjugate(object.GetRotation()));
	// Before a camera lies +z in the world and -z on the card.
	return glm::scale(Mat4(1), {1, 1, -1}) * turn * glm::translate(Mat4(1), -object.GetPosition());
}

Mat4 Camera::Projection() const
{
	if(m_HasProjection)
		return m_Projection;
	float ratio = GetAspect();
	if(orthographic)
		return glm::orthoRH_NO(-orthographicSize * ratio, orthographicSize * ratio, -orthographicSize, orthographicSize,
		                       nearPlane, farPlane);
	return glm::perspectiveRH_NO(fieldOfView * kDegToRad, ratio, nearPlane, farPlane);
}

Mat4 Camera::ObliqueProjection(Vec4 viewPlane) const
{
	Mat4 projection = Projection();
	// The far corner on the side the plane faces. The scale makes its plane distance 2, and with w
	// = 1 the new depth is 2 - 1 = 1, still on the far plane.
	Vec4 corner = glm::inverse(projection) * Vec4(Sign(viewPlane.x), Sign(viewPlane.y), 1, 1);
	Vec4 near = viewPlane * (2 / glm::dot(viewPlane, corner));
	// Depth plus w now equals the scaled plane's distance, so the near clip falls on viewPlane.
	for(int column = 0; column < 4; column++)
		projection[column][2] = near[column] - projection[column][3];
	return projection;
}

Vec3 Camera::WorldToViewport(Vec3 point) const
{
	Vec4 view = WorldToView() * Vec4(point, 1);
	Vec4 clip = Projection() * view;
	Vec2 place = Vec2(clip) / (clip.w == 0 ? 1e-6f : clip.w);
	return {place * 0.5f + 0.5f, -view.z};
}

Vec3 Camera::ViewportToWorld(Vec3 point) const
{
	Mat4 projection = Projection();
	Vec2 side = (Vec2(point) * 2.f - 1.f) / Vec2(projection[0][0], projection[1][1]);
	// In perspective the width in view grows with the depth; side is for depth 1 until here.
	if(!orthographic)
		side *= point.z;
	return Vec3(glm::inverse(WorldToView()) * Vec4(side, -point.z, 1));
}

Vec3 Camera::WorldToScreen(Vec3 point) const
{
	Vec4 rect = PixelRect();
	Vec3 place = WorldToViewport(point);
	return {rect.x + place.x * rect.z, rect.y + place.y * rect.w, place.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const
{
	Vec4 rect = PixelRect();
	return ViewportToWorld({(point.x - rect.x) / rect.z, (point.y - rect.y) / rect.w, point.z});
}

Ray Camera::ScreenRay(Vec2 point) const
{
	Vec3 near = ScreenToWorld({point, nearPlane});
	return {near, Normalise(ScreenToWorld({point, nearPlane + 1}) - near)};
}

bool Camera::Sees(const Bounds &bounds) const { return Frustum(Projection() * WorldToView()).Touches(bounds); }

// --- Drawing

View Camera::MakeView() const
{
	View view;
	view.worldToView = WorldToView();
	view.projection = Projection();
	view.eye = Vec3(glm::inverse(view.worldToView)[3]);
	view.pixelHeight = std::max(int(PixelRect().w), 1);
	view.farPlane = farPlane;
	view.mirrored = invertCulling;
	if(view.mirrored)
		view.leastPixels = kLeastInMirror;
	return view;
}

void Camera::FindVisible(const View &view, bool onlyAnnounced)
{
	m_Visible.clear();
	Frustum frustum(view.projection * view.worldToView);
	for(Renderer *renderer : Renderer::All()) {
		if((onlyAnnounced && !renderer->announced) || !(layerMask >> renderer->GetObject().Layer & 1))
			continue;
		Bounds bounds = renderer->GetBounds();
		// Stands in for the far plane as a ball around the eye: at farPlane 100 a center 103 away
		// with radius 5 reaches to 98 and stays.
		if(glm::distance(bounds.center, view.eye) - bounds.Radius() >= farPlane || !frustum.Touches(bounds))
			continue;
		// What hangs on an element of the interface is drawn with it.
		if(!LayoutRect::Holds(&renderer->GetObject()))
			m_Visible.push_back(renderer);
	}
}

// Callbacks may switch objects, add to them, and draw with another camera.
void Camera::Announce()
{
	for(Renderer *renderer : m_Visible) {
		const std::vector<Component *> &components = renderer->GetObject().Components();
		// Counts by index and asks the size anew each time, since a callback that adds a component
		// may move the vector's memory.
		for(size_t i = 0; i < components.size(); i++)
			if(Component *component = components[i]; component->IsActive())
				Guarded("about to draw", [&] { component->OnAboutToDraw(*this); });
	}
}

bool Camera::Draws() const
{
	if(!m_Target)
		return DrawsThisFrame() && !IsWorldHidden();
	// A texture shows at least one picture of its camera, also in a run that draws nothing else.
	return DrawsThisFrame() || (!m_DrawnSinceOn && Device::Get());
}

void Camera::Render()
{
	FindVisible(MakeView(), true);
	Announce();
	if(!Draws())
		return;
	m_DrawnSinceOn = true;
	// Made anew because the callbacks may have moved the camera or what it sees.
	View view = MakeView();
	FindVisible(view, false);
	DrawView(*this, view, m_Visible);
}

void Camera::RenderMirrored(Camera &mirror, Vec3 point, Vec3 normal, float clip)
{
	if(!Draws() && mirror.m_DrawnSinceOn)
		return;
	// The plane lies clip along the normal from point; the normal must have length 1. With normal
	// (0, 1, 0), point height 2 and clip 0 the distance is -2, and height 5 lands at 5 - 2 * (5 -
	// 2) = -1.
	float distance = -glm::dot(normal, point) - clip;
	Mat4 reflection(1);
	for(int column = 0; column < 3; column++)
		reflection[column] -= Vec4(normal * (2 * normal[column]), 0);
	reflection[3] -= Vec4(normal * (2 * distance), 0);

	mirror.nearPlane = nearPlane;
	mirror.farPlane = farPlane;
	mirror.SetWorldToView(WorldToView() * reflection);
	Mat4 toView = mirror.WorldToView();
	Vec3 viewNormal = Normalise(Vec3(toView * Vec4(normal, 0)));
	Vec3 viewPoint = Vec3(toView * Vec4(point + normal * clip, 1));
	// Built from this camera's Projection, not the mirror's, which may still hold the last oblique
	// one.
	mirror.SetProjection(ObliqueProjection({viewNormal, -glm::dot(viewPoint, viewNormal)}));

	// A reflection turns the winding of triangles round. Flipping, not setting, lets a mirror seen
	// in a mirror come out right, and putting it back keeps later cameras unaffected.
	bool inverted = std::exchange(invertCulling, !invertCulling);
	mirror.Render();
	invertCulling = inverted;
}

namespace {

void DrawCameras()
{
	static std::vector<Handle<Camera>> cameras; // kept for its memory
	cameras.clear();
	AddInOrder(cameras);
	// Asked again here, since an earlier camera's callbacks may have destroyed or switched off a
	// later one.
	for(const Handle<Camera> &camera : cameras)
		if(camera && camera->IsActive())
			camera->Render();
	cameras.clear();
}

const System drawCameras(Phase::Draw, kDrawCameras, &DrawCameras);

} // namespace

} // namespace engine
