// What a picture costs at 1280 x 720: the reflecting sea alone, four warships off an island
// on it, and the same frame when nobody asks for the picture.

#include <benchmark/benchmark.h>

#include "core/models/model_library.h"
#include "engine/core/layers.h"
#include "engine/draw/camera.h"
#include "engine/draw/environment.h"

namespace {

// Shows itself upside down in the water, as the game's sea does.
class Mirror : public Component {
public:
	// Must be set, with a target of its own, before the first frame is drawn.
	Handle<Camera> eye;
	void OnAboutToDraw(Camera &camera) override
	{
		// The mirror image has to be rendered first, since the sea's material then takes its
		// colour texture from that target. The water is the level plane through the origin.
		camera.RenderMirrored(*eye, kZero, kUp, 0.07f);
		Get<MeshRenderer>()->GetSharedMaterial()->SetTexture("_ReflectionTex", eye->GetTarget()->GetColor());
	}
};

void AddSea()
{
	Obj sea = NewObject("Sea");
	sea->Layer = LayerNumber("Water");
	auto surface = sea->Add<MeshRenderer>();
	surface->mesh = "Sea";
	surface->material = "Ocean/Materials/Heavy/Sea";
	surface->castShadows = false;
	surface->announced = true;

	auto eye = NewObject("Mirror")->Add<Camera>();
	// Switched off as a camera in its own right: it renders when Mirror asks for it.
	eye->SetEnabled(false);
	eye->clear = ClearMode::Color;
	eye->background = {1, 1, 1, 1};
	eye->shadows = false;
	// Leaves out the layer the sea is on. Otherwise the sea would be drawn into the very texture
	// it reads from, which OpenGL leaves undefined.
	eye->layerMask = ~LayerBits({"Water"});
	eye->SetTarget(std::make_shared<Framebuffer>(256, 256, FramebufferSetup{.mipmaps = true}));
	sea->Add<Mirror>()->eye = eye;
}

void AddCamera()
{
	Obj eye = NewObject("Eye");
	eye->Tag = "MainCamera";
	eye->SetPosition({-18, 6, -28});
	eye->LookAt({3, 0.5f, 6});
	auto camera = eye->Add<Camera>();
	camera->fieldOfView = 40;
	camera->nearPlane = 0.1f;
}

void AddModel(const char *bundle, const char *name, Vec3 place, float heading)
{
	Obj model = Clone(FindModel(bundle, name), place, Euler(0, heading, 0));
	// Shows the copy whether or not the library's model is active.
	model->SetActive(true);
}

void AddFleet()
{
	// Each ship lies 24 further off than the one before and is turned 9 degrees more, from 58 to
	// 85, on alternating sides.
	AddModel("shipobject_us", "BB_us_Iowa", {-6, 0, 0}, 58);
	AddModel("shipobject_jp", "BB_jp_Yamato", {22, 0, 24}, 67);
	AddModel("shipobject_uk", "CL_uk_Belfast", {-2, 0, 48}, 76);
	AddModel("shipobject_de", "DD_de_Z23", {26, 0, 72}, 85);
	AddModel("object_environment", "Island_03", {90, 0, 110}, 0);
}

void Draw(benchmark::State &state, World &world)
{
	// Three frames pass untimed, which keeps the work of the first ones out of the average.
	for(int i = 0; i < 3; i++)
		world.Frame();
	for(auto _ : state) {
		world.Frame();
		// Waits for the graphics work to end; without it the clock could stop with drawing still
		// queued.
		Device::Get()->Finish();
	}
	state.counters["draw calls"] = Device::Get()->DrawCalls();
	state.counters["frames a second"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
}

void SeaScene(benchmark::State &state, bool fleet, bool drawn)
{
	// With drawn false the world still runs its frames, but no picture is asked for.
	if(!Device::Open({.window = false, .everyFrame = drawn})) {
		state.SkipWithError("no OpenGL 3.3 here");
		return;
	}
	World world;
	AddSea();
	AddCamera();
	if(fleet)
		AddFleet();
	Draw(state, world);
	Device::Close();
}

BENCHMARK_CAPTURE(SeaScene, sea_alone, false, true)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(SeaScene, four_warships, true, true)->Unit(benchmark::kMillisecond)->UseRealTime();
// The same fleet as in four_warships, so the difference between the two is the price of the
// picture. The flags are fleet, then drawn.
BENCHMARK_CAPTURE(SeaScene, nothing_drawn, true, false)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
