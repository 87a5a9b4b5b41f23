#pragma once
// Looks at the world and draws what it sees, into the picture or into a texture. A run that
// makes no pixels still runs the "about to draw" callbacks for the announced renderers that each
// camera sees, so that a game without pictures takes the same course.

#include "engine/draw/renderer.h"

namespace engine {

enum class ClearMode { Sky, Color, Depth, Nothing };

struct Ray {
	Vec3 origin{0};
	Vec3 direction{0, 0, 1};
	Vec3 At(float distance) const { return origin + direction * distance; }
};

class Camera : public Component {
public:
	float fieldOfView = 60; // vertical, degrees
	bool orthographic = false;
	float orthographicSize = 5; // half the height of what is seen
	float nearPlane = 0.3f, farPlane = 1000;
	uint32_t layerMask = ~0u;               // a bit for each object layer
	std::vector<std::string> only, without; // the same by names, for scene files
	int order = 0;                          // higher is drawn later
	ClearMode clear = ClearMode::Sky;
	Color background{0.19f, 0.3f, 0.47f, 0};
	Vec4 viewport{0, 0, 1, 1}; // x, y from the bottom left, width, height: parts of the picture
	bool postProcessing = false;
	bool shadows = true;
	float aspect = 0; // width by height; 0: that of the picture

	// The picture that the camera draws into instead of the screen. It keeps its contents
	// when the camera is switched off, and shows at least one frame of a camera that was on.
	void SetTarget(Ref<Framebuffer> target) { m_Target = std::move(target); }
	const Ref<Framebuffer> &GetTarget() const { return m_Target; }

	// --- The first active camera tagged "MainCamera".
	static Handle<Camera> Main();
	static std::vector<Handle<Camera>> All(); // the active ones, in drawing order

	// --- Matrices, as the graphics card wants them (see View). One that was set no longer follows the object or the fields.
	Mat4 WorldToView() const;
	Mat4 Projection() const;
	void SetWorldToView(const Mat4 &matrix) { m_View = matrix, m_HasView = true; }
	void SetProjection(const Mat4 &matrix) { m_Projection = matrix, m_HasProjection = true; }
	// The projection with its near plane laid on a plane in view space: what lies behind it is not drawn.
	Mat4 ObliqueProjection(Vec4 viewPlane) const;

	// --- Between the world and the screen. Screen points are in pixels from the bottom left,
	// z is the distance before the camera; viewport points count 0..1.
	Vec3 WorldToScreen(Vec3 point) const;
	Vec3 ScreenToWorld(Vec3 point) const;
	Vec3 WorldToViewport(Vec3 point) const;
	Vec3 ViewportToWorld(Vec3 point) const;
	Ray ScreenRay(Vec2 point) const;
	float GetAspect() const;
	bool Sees(const Bounds &bounds) const; // whether they reach into the picture, however far off

	// Draws at once, into its target. Also allowed inside an "about to draw" callback.
	void Render();
	// Draws the mirror image that a flat surface shows to this camera, with another camera that
	// has a target of its own. What lies less than `clip` above the surface is left out.
	void RenderMirrored(Camera &mirror, Vec3 point, Vec3 normal, float clip = 0);
	// While set, front faces are taken to run the other way: for cameras that see a mirror image.
	static bool invertCulling;

	void OnCreated() override;
	void OnEnabled() override;
	void OnDisabled() override;
	~Camera() override;
	Vec4 PixelRect() const; // x, y, width and height of what it fills

private:
	bool Draws() const;
	View MakeView() const;
	void FindVisible(const View &view, bool onlyAnnounced);
	void Announce();

	Ref<Framebuffer> m_Target;
	Mat4 m_View{1}, m_Projection{1};
	bool m_HasView = false, m_HasProjection = false;
	bool m_DrawnSinceOn = false;
	std::vector<Renderer *> m_Visible; // kept for its memory
};

} // namespace engine
