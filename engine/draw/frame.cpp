/*
 * Draws what a camera sees. DrawView gathers air, sun, waves and lamps into frame values, draws a
 * shadow map where one is wanted, fills a draw list from the visible renderers and draws that into
 * the camera's target. DrawOver is the plain variant, with fixed light and neither shadows nor
 * sky, for whatever target is bound. Frame values are shared by all drawing and the shadow map
 * sets its own, so each pass must set them just before its list is drawn.
 */
#include "engine/draw/frame.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/world.h"
#include "engine/draw/environment.h"
#include "engine/draw/picture.h"
#include "engine/draw/shaders.h"
#include "engine/draw/shores.h"

namespace engine {

namespace {

// Colours are given as they look in the finished picture; squaring brings them close to amounts of
// light, 0.5 becoming 0.25. Strength multiplies after that, and rest carries an unrelated number
// in the free fourth place.
Vec4 Squared(Color color, float strength = 1, float rest = 0)
{
	return {color.r * color.r * strength, color.g * color.g * strength, color.b * color.b * strength, rest};
}

// --- Shadows of the sun

constexpr float kLeastForShadow = 8; // pixels of the map: the shadows of small guns are lost in their ship's

// The reach is half the side of the square that the map covers, before DrawShadows rounds it up.
struct ShadowArea {
	Vec3 middle{0};
	float reach = 0; // 0: nothing worth a shadow is in sight
};

// Seen from straight above or at a slant without perspective, everything is equally near.
ShadowArea AreaOfFlatView(const View &view)
{
	Mat4 toWorld = glm::inverse(view.worldToView);
	Vec3 forward = -Vec3(toWorld[2]);
	// How steeply the view looks down. The lower limit keeps a flat view from stretching its area
	// more than fourfold.
	float slant = std::max(-forward.y, 0.25f);
	float width = 1 / view.projection[0][0], depth = 1 / view.projection[1][1] / slant;
	// The middle is where the line of sight meets height 0: from 100 up with a slant of 0.5 that
	// is 200 along it. The reach goes to the corners of the visible rectangle there.
	return {view.eye + forward * std::max(view.eye.y / slant, 0.f), std::sqrt(width * width + depth * depth)};
}

// One map serves the things that are large in the picture. It is laid around the middle of
// those, no wider than the map has pixels for.
ShadowArea ChooseShadowArea(const View &view, const std::vector<Renderer *> &visible)
{
	if(view.projection[3][3] == 1)
		return AreaOfFlatView(view);
	constexpr float kLeastPart = 0.04f; // of the picture's height
	float scale = std::abs(view.projection[1][1]) * 0.5f;
	Vec3 sum{0};
	float weights = 0, farthest = 0;
	static std::vector<std::pair<Vec3, float>> spheres;
	spheres.clear();
	for(const Renderer *renderer : visible) {
		if(!renderer->castShadows)
			continue;
		Bounds bounds = renderer->GetBounds();
		float distance = std::max(glm::distance(bounds.center, view.eye), 0.01f), radius = bounds.Radius();
		// The share of the picture's height that it fills: with a scale of 1, a radius of 10 at a
		// distance of 100 makes 0.2. It is also the weight in the middle.
		float part = std::min(radius * 2 * scale / distance, 1.f);
		// What is huge around the eye is left out too, as its radius would stretch the map over
		// everything.
		if(part < kLeastPart || radius > distance * 4)
			continue;
		sum += bounds.center * part;
		weights += part;
		spheres.emplace_back(bounds.center, radius);
	}
	// Without this the division by weights below would be by zero.
	if(spheres.empty())
		return {};
	Vec3 middle = sum / weights;
	for(auto &[center, radius] : spheres)
		farthest = std::max(farthest, glm::distance(center, middle) + radius);
	// The limit keeps the map fine for near things: with the middle 100 away, it reaches 90 at
	// most.
	return {middle, std::min(farthest, glm::distance(middle, view.eye) * 0.9f)};
}

// Draws the map and returns the way from the world into it.
Mat4 DrawShadows(const Camera &camera, const ShadowArea &area, Vec3 toSun)
{
	const int size = Device::Get()->HasTime() ? 2048 : 1024;
	static std::unique_ptr<Framebuffer> map;
	if(!map || map->Width() != size)
		map = std::make_unique<Framebuffer>(size, size, FramebufferSetup{.color = false, .readableDepth = true});

	// Steps in size and place keep the edges of shadows still while the camera moves.
	float reach = std::exp2(std::ceil(std::log2(area.reach) * 4) / 4), pixel = reach * 2 / float(size), depth = reach * 4;
	View view;
	// Only the direction matters here; the projection below moves the box to the area. With the
	// sun almost overhead, the usual up would lie along the line of sight and give no valid
	// matrix.
	view.worldToView = glm::lookAtRH(kZero, -toSun, std::abs(toSun.y) > 0.99f ? kRight : kUp);
	Vec3 middle = Vec3(view.worldToView * Vec4(area.middle, 1));
	// An area of 100 is rounded up to 2^6.75, about 107.6, which makes a pixel of a 2048 map about
	// 0.105 wide. The map moves in whole steps of that, so its raster stays fixed to the world.
	middle.x = std::floor(middle.x / pixel) * pixel;
	middle.y = std::floor(middle.y / pixel) * pixel;
	// The box is deep both ways, so that things well outside the area can still throw their
	// shadows into it.
	view.projection = glm::orthoRH_NO(middle.x - reach, middle.x + reach, middle.y - reach, middle.y + reach, -middle.z - depth,
	                                  -middle.z + depth);
	view.shadows = true;
	view.pixelHeight = size;
	view.leastPixels = kLeastForShadow;
	const Mat4 matrix = view.projection * view.worldToView;

	static DrawList list;
	list.Begin(view);
	// All renderers, not just the visible ones: something beside the picture may cast a shadow
	// into it.
	for(Renderer *renderer : Renderer::All()) {
		if(!renderer->castShadows || !(camera.layerMask >> renderer->GetObject().Layer & 1))
			continue;
		Bounds box = renderer->GetBounds().Transformed(matrix);
		// In the map's own space, which runs from -1 to 1. Depth is not tested.
		if(std::abs(box.center.x) - box.extents.x < 1 && std::abs(box.center.y) - box.extents.y < 1)
			renderer->Submit(list);
	}
	FrameValues values{};
	values.viewProjection = matrix;
	SetFrameValues(values);
	map->Bind();
	Device::Get()->SetClip();
	Device::Get()->Clear(nullptr, true);
	// Pushes the stored depths back a little, or lit surfaces would shade themselves in stripes.
	// It must be off again before the picture is drawn.
	glEnable(GL_POLYGON_OFFSET_FILL);
	glPolygonOffset(2.5f, 4);
	list.Draw();
	glDisable(GL_POLYGON_OFFSET_FILL);
	map->GetDepth()->Bind(kShadowUnit);
	// Turns -1..1 into 0..1, as reading a texture and comparing its depth need it.
	return glm::translate(Mat4(1), Vec3(0.5f)) * glm::scale(Mat4(1), Vec3(0.5f)) * matrix;
}

// --- Light and air

const Light *FindSun(uint32_t layers)
{
	// The first match wins, which is the one enabled earliest.
	for(const Light *light : Light::All())
		if(light->kind == LightKind::Sun && light->layerMask & layers)
			return light;
	return nullptr;
}

// The strongest lamps, seen from the camera. Returns whether there is any.
bool SetPointLights(FrameValues &values, Vec3 eye)
{
	static std::vector<std::pair<float, const Light *>> lamps;
	lamps.clear();
	for(const Light *light : Light::All())
		if(light->kind == LightKind::Point && light->intensity > 0)
			lamps.emplace_back(glm::distance(light->GetObject().GetPosition(), eye) / (light->range * light->intensity), light);
	// Smallest first: a lamp 100 away with range 10 and intensity 2 scores 5 and goes before one
	// 60 away with intensity 1, which scores 6. Those beyond the places available are dropped.
	std::sort(lamps.begin(), lamps.end());
	for(size_t i = 0; i < std::min(lamps.size(), std::size(values.pointPlaces)); i++) {
		const Light &light = *lamps[i].second;
		values.pointPlaces[i] = {light.GetObject().GetPosition(), 1 / (light.range * light.range)};
		values.pointLights[i] = Squared(light.color, light.intensity);
	}
	return !lamps.empty();
}

FrameValues DescribeAir(const View &view, const Environment &air, const Light *sun, const Vec4 &rect)
{
	FrameValues values{};
	values.viewProjection = view.projection * view.worldToView;
	values.eye = {view.eye, World::Get().Clock.Time()};
	values.toSun = {Normalise(air.toSun), 0};
	values.sunLight = Squared(air.sunLight, air.sunStrength, air.lamps);
	// A sun of the scene replaces direction and colour, but its intensity is still multiplied by
	// the strength in the air, so that night and overcast dim it too.
	if(sun) {
		values.toSun = {-sun->GetObject().Forward(), 0};
		values.sunLight = Squared(sun->color, sun->intensity * air.sunStrength, air.lamps);
	}
	values.skyLight = Squared(air.skyLight);
	values.groundLight = Squared(air.groundLight);
	values.zenith = Squared(air.zenith);
	values.horizon = Squared(air.horizon);
	values.sunGlow = Squared(air.sunGlow);
	values.haze = Squared(air.haze, 1, air.hazeStart);
	values.shores = GetShores();
	Mat4 toWorld = glm::inverse(view.worldToView);
	// Scaled by the projection, so that in perspective forward + x * right + y * up, with x and y
	// from -1 to 1, points through that spot of the picture.
	values.right = toWorld[0] / view.projection[0][0];
	values.up = toWorld[1] / view.projection[1][1];
	values.forward = -toWorld[2];
	// The last number is one over the length of the haze, 1/1410 for 90 to 1500; the minimum
	// prevents a division by zero.
	values.picture = {rect.z, rect.w, view.farPlane, 1 / std::max(air.hazeEnd - air.hazeStart, 1e-3f)};
	return values;
}

Vec4 DescribeWaves(const std::vector<Renderer *> &visible)
{
	// The first sea found speaks for all. Its wave sizes are multiplied by its scale, and without
	// a sea all is zero.
	for(const Renderer *renderer : visible)
		if(const Ref<Material> &sea = renderer->GetSharedMaterial(); sea && sea->queue == Queue::Sea) {
			const float metre = sea->GetNumber("_Scale");
			return {sea->GetNumber("_WaveLength") * metre, sea->GetNumber("_WaveHeight") * metre, metre,
			        renderer->GetObject().GetPosition().y};
		}
	return Vec4(0);
}

// --- The world

const Ref<Material> &SkyMaterial(float clouds)
{
	static const Ref<Material> sky = [] {
		auto material = std::make_shared<Material>("sky");
		material->queue = Queue::Sky;
		material->cull = Cull::None;
		material->depthWrite = false;
		material->SetTexture("_MainTex", std::string_view("cloud"));
		return material;
	}();
	// One material serves every sky, and a list reads its numbers only when it draws, so the
	// latest call counts.
	sky->SetNumber("_Clouds", clouds);
	return sky;
}

void AddSky(DrawList &list, float clouds)
{
	// The pointer leads into the list's own vertices, which may move when more is added: fill the
	// corners at once.
	Vertex *corner = list.AddQuads(SkyMaterial(clouds), 1, list.Eye());
	for(Vec3 place : {Vec3(-1, -1, 0), Vec3(-1, 1, 0), Vec3(1, 1, 0), Vec3(1, -1, 0)})
		*corner++ = {place};
}

void ClearTarget(const Camera &camera, const Vec4 &rect)
{
	Device &device = *Device::Get();
	glViewport(int(rect.x), int(rect.y), int(rect.z), int(rect.w));
	// Clearing ignores the viewport but keeps to the clip, so this has to come before it, or the
	// pictures of other cameras on the same target would go as well.
	device.SetClip(int(rect.x), int(rect.y), int(rect.z), int(rect.w));
	bool color = camera.clear == ClearMode::Color;
	if(camera.clear != ClearMode::Nothing)
		device.Clear(color ? &camera.background : nullptr, true);
}

// Cameras can be drawn while another one is; each level has a list of its own.
class ListLoan {
public:
	ListLoan()
	{
		// The lists are held by pointer, so those already lent stay where they are when the vector
		// grows. Loans must end in reverse order, as scopes do.
		if(s_Depth == int(s_Lists.size()))
			s_Lists.push_back(std::make_unique<DrawList>());
		m_List = s_Lists[size_t(s_Depth++)].get();
	}
	~ListLoan() { s_Depth--; }
	DrawList &operator*() const { return *m_List; }

private:
	static inline std::vector<std::unique_ptr<DrawList>> s_Lists;
	static inline int s_Depth = 0;
	DrawList *m_List;
};

void Fill(DrawList &list, const View &view, const std::vector<Renderer *> &renderers)
{
	list.Begin(view);
	for(Renderer *renderer : renderers) {
		// The list applies these to whatever is added next, so they are set anew before each
		// renderer.
		list.SetSorting(renderer->sortingLayer, renderer->sortingOrder);
		renderer->Submit(list);
	}
}

} // namespace

void DrawView(const Camera &camera, const View &seen, const std::vector<Renderer *> &visible)
{
	View view = seen;
	Vec4 rect = camera.PixelRect();
	const Light *sun = FindSun(camera.layerMask);
	const Environment air = sun && sun->hour >= 0 ? EnvironmentAt(sun->hour) : GetEnvironment();
	FrameValues values = DescribeAir(view, air, sun, rect);
	values.waves = view.waves = DescribeWaves(visible);
	if(values.shores.w > 0)
		view.shaderParts |= kLand;
	if(SetPointLights(values, view.eye))
		view.shaderParts |= kPointLights;

	const DrawQuality &quality = GetDrawQuality();
	// Without a Light for a sun, the sun of the air casts the shadows.
	if(camera.shadows && quality.shadows && quality.level > 0 && (!sun || sun->shadows)) {
		ShadowArea area = ChooseShadowArea(view, visible);
		if(area.reach > 0) {
			values.toShadow = DrawShadows(camera, area, Vec3(values.toSun));
			view.shaderParts |= kShadowed;
		}
	}

	ListLoan loan;
	DrawList &list = *loan;
	// The list copies the view, so the shader parts must be complete by now.
	Fill(list, view, visible);
	if(camera.clear == ClearMode::Sky)
		AddSky(list, air.clouds);

	bool covers = camera.viewport == Vec4(0, 0, 1, 1) && (camera.clear == ClearMode::Sky || camera.clear == ClearMode::Color);
	const Framebuffer &target = camera.GetTarget() ? *camera.GetTarget() : WorldPicture(covers);
	// Drawing the shadows left their map bound and their frame values set, so target and values
	// are both set after it.
	target.Bind();
	ClearTarget(camera, rect);
	SetFrameValues(values);
	list.Draw(&target);
	// Otherwise whatever is drawn next would be confined to this camera's rectangle.
	Device::Get()->SetClip();
	if(camera.GetTarget())
		target.Resolve();
}

void DrawOver(const View &view, const std::vector<Renderer *> &renderers)
{
	FrameValues values{};
	values.viewProjection = view.projection * view.worldToView;
	values.eye = {view.eye, World::Get().Clock.Time()};
	values.toSun = {Normalise(Vec3(-0.5f, 0.8f, -0.6f)), 0};
	values.sunLight = {0.8f, 0.8f, 0.8f, 0};
	values.skyLight = {0.45f, 0.5f, 0.55f, 0};
	values.groundLight = {0.25f, 0.25f, 0.25f, 0};
	values.picture = {view.pixelHeight, view.pixelHeight, view.farPlane, 0};

	ListLoan loan;
	DrawList &list = *loan;
	Fill(list, view, renderers);
	// Passes no colour, so that the picture stays and only depth starts afresh.
	Device::Get()->Clear(nullptr, true);
	SetFrameValues(values);
	// Without a target the list keeps no copy of the picture for materials that distort what is
	// behind them.
	list.Draw();
}

} // namespace engine
