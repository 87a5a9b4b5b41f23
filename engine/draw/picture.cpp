/*
 * Chooses where the cameras of a frame draw and turns the result into the finished picture. The
 * first call of WorldPicture in a frame decides between the device's own picture and a separate
 * scene buffer; later calls get the same answer. FinishWorld is ordered right after the cameras:
 * it brings the scene buffer into the picture, with or without the glow, and resets the flags for
 * the next frame. All of this runs on the one shared s_Finish.
 */
#include "engine/draw/picture.h"

#include "engine/core/world.h"
#include "engine/draw/camera.h"
#include "engine/draw/environment.h"

namespace engine {

namespace {

constexpr int kSamples = 4;
constexpr int kGlowPart = 4; // the glow is worked out in a picture this much smaller

// The triangle of DrawScreen reaches from -1 to 3, so vUv runs from 0 to 2, of which the screen
// shows 0 to 1.
constexpr const char *kScreenVertex = R"(
layout(location = 0) in vec2 aPosition;
out vec2 vUv;
void main()
{
	vUv = aPosition * 0.5 + 0.5;
	gl_Position = vec4(aPosition, 0.0, 1.0);
}
)";

// What is brighter than the rest of the picture, from four places for each pixel.
constexpr const char *kBrightFragment = R"(
uniform sampler2D uPicture;
uniform vec2 uPixel;
in vec2 vUv;
out vec4 oColor;
vec3 Bright(vec2 place)
{
	vec3 color = texture(uPicture, place).rgb;
	float light = max(color.r, max(color.g, color.b));
	return color * clamp((light - 0.8) * 4.0, 0.0, 1.0);
}
void main()
{
	oColor = vec4((Bright(vUv + uPixel) + Bright(vUv - uPixel) + Bright(vUv + uPixel * vec2(1, -1))
		+ Bright(vUv - uPixel * vec2(1, -1))) * 0.25, 1.0);
}
)";

// The weights add up to 1 (0.227 + 2 x 0.316 + 2 x 0.0705), so blurring spreads light without
// adding any. One pass blurs along uPixel only, which is why they come in pairs.
constexpr const char *kBlurFragment = R"(
uniform sampler2D uPicture;
uniform vec2 uPixel;
in vec2 vUv;
out vec4 oColor;
void main()
{
	vec3 sum = texture(uPicture, vUv).rgb * 0.227;
	sum += (texture(uPicture, vUv + uPixel * 1.385).rgb + texture(uPicture, vUv - uPixel * 1.385).rgb) * 0.316;
	sum += (texture(uPicture, vUv + uPixel * 3.231).rgb + texture(uPicture, vUv - uPixel * 3.231).rgb) * 0.0705;
	oColor = vec4(sum, 1.0);
}
)";

// The glow fills only what is left up to white: 0.4 of glow on 0.8 adds 0.4 x 0.2 x 0.75 = 0.06.
// At the very corners dot(corner, corner) is 0.5, which leaves 85 percent of the light.
constexpr const char *kFinishFragment = R"(
uniform sampler2D uPicture, uGlow;
in vec2 vUv;
out vec4 oColor;
void main()
{
	vec3 color = texture(uPicture, vUv).rgb;
	vec3 glow = texture(uGlow, vUv).rgb;
	color += glow * (1.0 - color) * 0.75;
	// Deeper shadows, richer colours, and corners that lead the eye to the middle.
	color = mix(color, color * color * (3.0 - 2.0 * color), 0.3);
	float grey = dot(color, vec3(0.3, 0.55, 0.15));
	color = mix(vec3(grey), color, 1.18);
	vec2 corner = vUv - 0.5;
	oColor = vec4(color * (1.0 - dot(corner, corner) * 0.3), 1.0);
}
)";

struct Finish {
	// Scene has the size of the picture; the other two are the small ones that the glow passes
	// back and forth.
	std::unique_ptr<Framebuffer> scene, bright, blurred;
	int samples = 1;
	bool begun = false;          // a camera has drawn in this frame
	bool inUse = false;          // the cameras of this frame draw here and not into the picture itself
	bool postProcessing = false; // at least one of them asks for it
};
Finish s_Finish;
bool s_WorldHidden = false;

void DrawScreen()
{
	// One triangle larger than the screen covers it without the seam that two would have along the
	// diagonal.
	static const float corners[] = {-1, -1, -1, 3, 3, -1};
	static const uint32_t order[] = {0, 1, 2};
	static Geometry triangle({{0, 2, VertexPart::Float, 0}}, 2 * sizeof(float));
	static bool filled = false;
	if(!std::exchange(filled, true)) {
		triangle.SetVertices(corners, sizeof(corners));
		triangle.SetIndices(order, std::size(order));
	}
	Device::Get()->SetState({});
	triangle.Draw();
}

// The step counts pixels of the source: 2.5 across a source 400 wide is 0.00625. Source and target
// must be different buffers, since OpenGL leaves reading from the one being drawn undefined.
void Filter(Shader &shader, const Framebuffer &from, const Framebuffer &to, Vec2 step)
{
	to.Bind();
	shader.Use();
	from.GetColor()->Bind(0);
	shader.Set("uPixel", step / Vec2(from.Width(), from.Height()));
	DrawScreen();
}

void PostProcess(const Framebuffer &scene, const Framebuffer &picture)
{
	static Shader bright("bright", kScreenVertex, kBrightFragment), blur("blur", kScreenVertex, kBlurFragment),
	        finish("finish", kScreenVertex, kFinishFragment);
	Filter(bright, scene, *s_Finish.bright, {1, 1});
	Filter(blur, *s_Finish.bright, *s_Finish.blurred, {1, 0});
	Filter(blur, *s_Finish.blurred, *s_Finish.bright, {0, 1});
	// The second pair steps 2.5 times as far and widens the glow without more samples. After an
	// even number of blurs the result is back in bright, where the last step reads it.
	Filter(blur, *s_Finish.bright, *s_Finish.blurred, {2.5f, 0});
	Filter(blur, *s_Finish.blurred, *s_Finish.bright, {0, 2.5f});
	picture.Bind();
	finish.Use();
	scene.GetColor()->Bind(0);
	s_Finish.bright->GetColor()->Bind(1);
	// The scene needs no such line, as a sampler never set reads unit 0.
	finish.Set("uGlow", 1);
	DrawScreen();
}

void Clear(const Framebuffer &picture)
{
	const Color black{0, 0, 0, 1};
	picture.Bind();
	Device::Get()->SetClip();
	Device::Get()->Clear(&black, true);
}

// After the cameras, before the interface.
void FinishWorld()
{
	if(!DrawsThisFrame())
		return;
	const Framebuffer &picture = Device::Get()->Picture();
	// No camera has drawn, so nobody has cleared the picture either, and it would keep what it
	// held before.
	if(!std::exchange(s_Finish.begun, false))
		Clear(picture);
	if(std::exchange(s_Finish.inUse, false)) {
		// Must come before the scene is read: its samples have to be merged into plain pixels
		// first.
		s_Finish.scene->Resolve();
		if(s_Finish.postProcessing)
			PostProcess(*s_Finish.scene, picture);
		else
			s_Finish.scene->CopyTo(picture);
	}
	// The passes above may leave another buffer bound, and what is drawn next belongs on the
	// picture.
	picture.Bind();
}

const System finishWorld(Phase::Draw, kDrawCameras + 1, &FinishWorld);

bool AnyPostProcessing()
{
	auto cameras = Camera::All();
	// Cameras with a target of their own do not draw into this picture, so their wish does not
	// count.
	return std::any_of(cameras.begin(), cameras.end(),
	                   [](const auto &camera) { return !camera->GetTarget() && camera->postProcessing; });
}

void MakeBuffers(int width, int height, int samples)
{
	// Buffers are made anew only when size or sample count changes, not every frame.
	if(s_Finish.scene && s_Finish.samples == samples && s_Finish.scene->Width() == width && s_Finish.scene->Height() == height)
		return;
	s_Finish.samples = samples;
	s_Finish.scene = std::make_unique<Framebuffer>(width, height, FramebufferSetup{.samples = samples});
	// The 1 added keeps a side from becoming 0: a width of 3 gives 3 / 4 + 1 = 1. No depth is
	// needed, as these only take full-screen passes.
	for(auto *small : {&s_Finish.bright, &s_Finish.blurred})
		*small = std::make_unique<Framebuffer>(width / kGlowPart + 1, height / kGlowPart + 1, FramebufferSetup{.depth = false});
}

} // namespace

void SetWorldHidden(bool isHidden) { s_WorldHidden = isHidden; }

// What the first pictures of a scene cost is better paid beneath the loading screen than when that fades.
bool IsWorldHidden()
{
	constexpr float kWarmUp = 0.3f; // seconds
	// Even when hiding was asked for earlier, the world is still drawn for the first 0.3 seconds
	// of a scene.
	return s_WorldHidden && World::Get().Clock.TimeSinceSceneLoad() > kWarmUp;
}

// Needs a device. Covered leaves out the clearing, so such a caller must fill every pixel itself.
// Only the first call of a frame clears, or later cameras would wipe out what earlier ones drew.
const Framebuffer &WorldPicture(bool covered)
{
	Device &device = *Device::Get();
	const Framebuffer &picture = device.Picture();
	if(std::exchange(s_Finish.begun, true))
		return s_Finish.inUse ? *s_Finish.scene : picture;
	int samples = device.HasTime() && GetDrawQuality().level > 0 ? kSamples : 1;
	s_Finish.postProcessing = device.HasTime() && AnyPostProcessing();
	// With a single sample and no camera asking for post-processing, the cameras draw straight
	// into the picture, which saves the copy at the end.
	s_Finish.inUse = samples > 1 || s_Finish.postProcessing;
	if(s_Finish.inUse)
		MakeBuffers(picture.Width(), picture.Height(), samples);
	const Framebuffer &target = s_Finish.inUse ? *s_Finish.scene : picture;
	if(!covered)
		Clear(target);
	return target;
}

} // namespace engine
