// Draws a sea with ships from blocks, for looking at light and water: sea_view OUT.png [hour] [height] [distance]
#include <sys/resource.h>
#include <cairo.h>
#include <chrono>
#include <cstdio>
#include <cstdlib>

#include "engine/core/layers.h"
#include "engine/core/type.h"
#include "engine/core/world.h"
#include "engine/draw/camera.h"
#include "engine/draw/environment.h"
#include "engine/draw/text_mesh.h"

using namespace engine;

// Lofts the hull from 40 slices mirrored to both sides, then appends boxes and cylinders to the
// same mesh. Hull quads share no vertices, so each keeps its own flat normal and colour: 40 slices
// of 2 sides and 4 strips make 1280 vertices.
static Ref<Mesh> MakeShip()
{
	auto mesh = std::make_shared<Mesh>();
	auto place = [](Vec3 at, Vec3 size, Vec3 turn = kZero) {
		return glm::translate(Mat4(1), at) * glm::mat4_cast(Euler(turn)) * glm::scale(Mat4(1), size);
	};
	const Color grey{0.50f, 0.56f, 0.62f}, deck{0.70f, 0.58f, 0.42f}, dark{0.24f, 0.27f, 0.31f}, red{0.46f, 0.17f, 0.15f};
	const int kSlices = 40;
	// Hull loft
	auto section = [&](float t, std::vector<Vec3> &ring) {
		float z = (t - 0.5f) * 240;
		float wide = t < 0.75f ? 1 : 1 - std::pow((t - 0.75f) / 0.25f, 1.7f);
		if(t < 0.2f)
			wide = 0.72f + 0.28f * std::sqrt(t / 0.2f);
		// The floor of 0.02 leaves the hull a half width of 0.34 at t = 1 instead of none. The
		// deck edge rises from 9 to 14 towards that end.
		float beam = 17 * std::max(wide, 0.02f), sheer = 9 + 5 * t * t * t;
		ring = {{0, -8, z}, {beam * 0.75f, -6, z}, {beam * 0.9f, 1, z}, {beam, sheer, z}};
	};
	std::vector<Vec3> a, b;
	for(int i = 0; i < kSlices; i++) {
		section(float(i) / kSlices, a);
		section(float(i + 1) / kSlices, b);
		for(float side : {1.f, -1.f})
			for(size_t j = 0; j < 4; j++) {
				Vec3 flip{side, 1, 1};
				// Strip 3 has no next point in the ring, so it runs from the deck edge to the
				// centre line, where x is 0; both sides together close the deck.
				Vec3 p0 = a[j] * flip, p1 = b[j] * flip, p2 = j < 3 ? b[j + 1] * flip : b[j] * Vec3(0, 1, 1),
				     p3 = j < 3 ? a[j + 1] * flip : a[j] * Vec3(0, 1, 1);
				uint32_t first = uint32_t(mesh->vertices.size());
				// Mirroring x reverses the cross product, so the sign turns the second side's
				// normal outwards again; the second row of order does the same for its triangles.
				Vec3 n = Normalise(glm::cross(p3 - p0, p1 - p0)) * (side > 0 ? 1.f : -1.f);
				if(j == 3)
					n = kUp;
				uint32_t paint = PackColor(j == 3 ? deck : j == 0 ? red : grey);
				for(Vec3 p : {p0, p3, p2, p1})
					mesh->vertices.push_back({p, n, {}, paint});
				const uint32_t order[2][6] = {{0, 1, 2, 0, 2, 3}, {0, 2, 1, 0, 3, 2}};
				for(uint32_t k : order[side < 0])
					mesh->triangles.push_back(first + k);
			}
	}
	const Mesh &box = *Mesh::Find("Box"), &tube = *Mesh::Find("Cylinder");
	mesh->Append(box, place({0, 14, 5}, {18, 10, 70}), grey);
	mesh->Append(box, place({0, 24, 25}, {12, 14, 14}), grey);
	mesh->Append(box, place({0, 34, 25}, {8, 10, 8}), grey);
	mesh->Append(box, place({0, 32, 29.2f}, {8.4f, 1.6f, 0.6f}), {1, 0.85f, 0.55f, 0.0f});
	mesh->Append(box, place({0, 22, 0}, {10, 8, 12}), grey);
	mesh->Append(tube, place({0, 30, -6}, {9, 20, 9}, {-8, 0, 0}), grey);
	mesh->Append(tube, place({0, 40, -7.4f}, {9.4f, 3, 9.4f}, {-8, 0, 0}), dark);
	mesh->Append(tube, place({0, 48, 24}, {1, 30, 1}), dark);
	mesh->Append(box, place({0, 52, 24}, {12, 0.6f, 0.6f}), dark);
	// Four turrets; the inner pair at 52 and -48 stands 6 higher than the outer, on bases twice as
	// tall.
	for(float z : {75.f, 52.f, -48.f, -72.f}) {
		float up = z == 52 || z == -48 ? 6 : 0;
		mesh->Append(tube, place({0, 13 + up, z}, {15, 6 + up, 15}), grey);
		mesh->Append(box, place({0, 17.5f + up, z}, {15, 6, 15}), grey);
		// Barrels point away from midships by the sign of z. Turning 84 degrees rather than 90
		// leaves them six degrees off the horizontal.
		for(float x : {-4.f, 0.f, 4.f})
			mesh->Append(tube,
			             place({x, 18.5f + up, z + (z > 0 ? 15 : -15)}, {1.3f, 22, 1.3f}, {84.f * (z > 0 ? 1.f : -1.f), 0, 0}),
			             dark);
	}
	for(int i = 0; i < 6; i++)
		for(float x : {-11.f, 11.f})
			mesh->Append(box, place({x, 17, -20 + i * 9.f}, {5, 4, 5}), grey);
	mesh->Changed();
	return mesh;
}

// Sits on the sea beside its MeshRenderer. Before a camera draws, it renders the mirrored view to
// a small texture and hands that to the sea's shared material.
struct Mirroring : Component {
	Handle<Camera> mirror;
	void OnAboutToDraw(Camera &camera) override
	{
		if(!mirror) {
			Obj eye = NewObject("Mirror");
			mirror = eye->Add<Camera>();
			mirror->SetEnabled(false);
			mirror->clear = ClearMode::Color;
			mirror->background = {1, 1, 1, 1};
			mirror->shadows = false;
			// Leaves out layer 4, which main gives the sea, so the sea isn't drawn into its own
			// reflection.
			mirror->layerMask = ~(1u << 4);
			mirror->SetTarget(std::make_shared<Framebuffer>(256, 256, FramebufferSetup{.mipmaps = true}));
		}
		// The mirror plane passes through the origin and faces up, so the water belongs at y = 0.
		camera.RenderMirrored(*mirror, kZero, kUp, 0.07f);
		Get<MeshRenderer>()->GetSharedMaterial()->SetTexture("_ReflectionTex", mirror->GetTarget()->GetColor());
	}
};
static float g_Scale = 1;
static std::vector<Obj> s_Names;
static World *s_World;
static Obj s_Eye, s_Sea;

static std::vector<uint8_t> Shot(float hour, float height, float distance, float turn)
{
	World &world = *s_World;
	auto air = world.FindComponent<Atmosphere>();
	air->hour = hour;
	air->hazeDistance = 9000 * g_Scale;
	if(g_Scale < 1)
		air->hazeDistance = 1500;
	air->Apply();
	if(getenv("GAME")) {
		auto sea = Material::Find("Ocean/Materials/Base");
		// The higher the camera, the lower the strengths set here. At height 60 and scale 1, value
		// is 0.24 and ratio 0.76, so _Normal_Str_Big becomes 0.58 and _FoamStr 7.6.
		float value = std::clamp(height * g_Scale / 250, 0.1f, 0.9f), ratio = 1 - value;
		sea->SetNumber("_Normal_Str_Big", ratio * ratio);
		sea->SetNumber("_Normal_Str_Small", ratio * 0.35f);
		sea->SetNumber("_Normal_Dist", std::clamp(value * 0.25f, 0.02f, 1.f));
		sea->SetNumber("_RimPower", std::clamp(5 * ratio, 2.5f, 5.f));
		sea->SetNumber("_FoamStr", std::clamp(10 * ratio, 2.5f, 10.f));
	}
	// Steps back by distance from the point looked at, swung round the vertical by turn; at turn 0
	// the camera stands at z = 60 - distance before scaling.
	Vec3 back = Euler(0, turn, 0) * Vec3(0, 0, -distance);
	s_Eye->SetPosition((Vec3(30, height, 60) + back) * g_Scale);
	s_Eye->LookAt(Vec3{30, 5, 60} * g_Scale);
	// Comes after LookAt, since the labels copy the camera's new rotation to stay square to the
	// view.
	for(const Obj &name : s_Names)
		name->SetRotation(s_Eye->GetRotation());
	world.Frame(1.0);
	return Device::Get()->Picture().Read();
}

// sea_view OUT.png WIDTH hour,height,distance,turn ... (up to 4)
int main(int count, char **arguments)
{
	int width = atoi(arguments[2]), high = width * 9 / 16;
	if(!Device::Open({.width = width, .height = high, .window = false}))
		return 1;
	if(getenv("SCALE"))
		g_Scale = float(atof(getenv("SCALE")));
	Material::Find("Ocean/Materials/Base")->SetNumber("_Scale", g_Scale);
	World world;
	s_World = &world;
	NewObject("Air")->Add<Atmosphere>();
	Obj sea = s_Sea = NewObject("Sea");
	sea->Layer = 4;
	auto surface = sea->Add<MeshRenderer>();
	surface->mesh = "Sea";
	surface->material = "Ocean/Materials/Base";
	surface->castShadows = false;
	Ref<Mesh> ship = MakeShip();
	for(int i = 0; i < 4; i++) {
		Obj object = NewObject("Ship");
		object->Add<MeshRenderer>()->SetMesh(ship);
		object->SetPosition({float(i % 2) * 260 - 60 + i * 20, 0, float(i) * 240});
		object->SetEuler({0, 58 + i * 9.f, 0});
		auto name = NewObject("Name", object)->Add<TextMesh>();
		name->text = i % 2 ? "Karlsholm · 순양함" : "<color=#FFCC55>Nordstern</color> 戰艦";
		name->fontSize = 100;
		name->shadow.a = 0.7f;
		name->characterSize = 1.2f;
		name->GetObject().SetLocalPosition({0, 80, 0});
		s_Names.push_back(name->GetHost());
	}
	Obj eye = s_Eye = NewObject("Eye");
	eye->Tag = "MainCamera";
	auto camera = eye->Add<Camera>();
	camera->fieldOfView = 40;
	camera->nearPlane = 1 * g_Scale;
	camera->farPlane = 12000 * g_Scale;
	if(g_Scale < 1) {
		camera->nearPlane = 0.1f;
		camera->farPlane = 1500;
	}
	// Scales the ships but not the sea. Roots suffice, because the labels are children and follow;
	// the island isn't there yet and gets its own pass below.
	for(const Obj &root : world.AllRoots())
		if(root->Get<MeshRenderer>() && root->GetName() != "Sea") {
			root->SetPosition(root->GetPosition() * g_Scale);
			root->SetLocalScale(Vec3(g_Scale));
		}
	// An island
	{
		auto mesh = std::make_shared<Mesh>();
		const int n = 48;
		for(int y = 0; y <= n; y++)
			for(int x = 0; x <= n; x++) {
				Vec2 p = Vec2(x, y) / float(n) * 2.f - 1.f;
				// The sines bend the distance by angle, so the coast, where r is 1, is lobed and
				// not round.
				float a = std::atan2(p.y, p.x),
				      r = glm::length(p) * (1.25f + 0.18f * std::sin(a * 3) + 0.1f * std::sin(a * 7 + 1));
				float h = (1 - r) * 1.2f;
				// At the centre r is 0 and h starts at 1.2, giving 0.72 + 0.216 = 0.936, a height
				// of about 206; past the coast the ground falls below the water.
				h = h > 0 ? h * h * 0.5f + h * 0.3f * (0.6f + 0.4f * std::sin(p.x * 9) * std::cos(p.y * 11)) : h * 0.4f;
				Color c = h < 0.03f   ? Color{0.87f, 0.80f, 0.6f}
				          : h < 0.26f ? Color{0.42f, 0.56f, 0.28f}
				                      : Color{0.52f, 0.5f, 0.45f};
				// The upward normal is a placeholder until RecalculateNormals has the triangles to
				// work from.
				mesh->vertices.push_back({{p.x * 260, h * 220, p.y * 200}, kUp, {}, PackColor(c)});
			}
		for(int y = 0; y < n; y++)
			for(int x = 0; x < n; x++) {
				uint32_t i = uint32_t(y * (n + 1) + x);
				for(uint32_t k : {i, i + n + 1, i + n + 2, i, i + n + 2, i + 1})
					mesh->triangles.push_back(k);
			}
		mesh->RecalculateNormals();
		mesh->Changed();
		Obj island = NewObject("Island");
		island->Layer = LayerNumber("Island");
		island->Add<MeshRenderer>()->SetMesh(mesh);
		island->SetPosition({620, 0, 700});
	}
	if(!getenv("NOMIRROR"))
		sea->Add<Mirroring>();
	camera->postProcessing = getenv("POST");
	for(const Obj &root : world.AllRoots())
		if(root->GetName() == "Island") {
			root->SetPosition(root->GetPosition() * g_Scale);
			root->SetLocalScale(Vec3(g_Scale));
		}
	// Three shots make two columns and (3 + 1) / 2 = 2 rows; the unused cell stays zero, which is
	// black.
	int shots = count - 3, columns = shots > 1 ? 2 : 1, rows = (shots + columns - 1) / columns;
	std::vector<uint8_t> sheet(size_t(width * high * columns * rows * 4));
	for(int i = 0; i < shots; i++) {
		// Defaults for what the argument leaves out: sscanf fills from the left and leaves the
		// rest as they are, so "18" changes the hour alone.
		float hour = 11, height = 60, distance = 420, turn = 34;
		std::sscanf(arguments[3 + i], "%f,%f,%f,%f", &hour, &height, &distance, &turn);
		std::vector<uint8_t> shot = Shot(hour, height, distance, turn);
		// Red and blue change places, 0 with 2, because cairo keeps a pixel as a 32-bit word whose
		// lowest byte, the first in memory on little-endian machines, is blue.
		for(int y = 0; y < high; y++)
			for(int x = 0; x < width; x++)
				for(int c = 0; c < 4; c++)
					sheet[size_t((((i / columns) * high + y) * width * columns + (i % columns) * width + x) * 4 +
					             (c == 3 ? 3 : 2 - c))] = shot[size_t((y * width + x) * 4 + c)];
	}
	// Cairo works on the sheet's own memory and doesn't copy it, so the vector must live until the
	// file is written.
	cairo_surface_t *image = cairo_image_surface_create_for_data(sheet.data(), CAIRO_FORMAT_RGB24, width * columns, high * rows,
	                                                             width * columns * 4);
	cairo_surface_write_to_png(image, arguments[1]);

	// The picture is already written, so these switches touch the timing below and not the PNG.
	if(getenv("NOSEA"))
		sea->SetActive(false);
	if(getenv("NOSHADOW"))
		camera->shadows = false;
	if(getenv("NOSHIP"))
		for(auto &r : world.FindComponents<MeshRenderer>())
			if(r->GetObject().GetName() == "Ship")
				r->GetObject().SetActive(false);
	if(getenv("NOSKY"))
		camera->clear = ClearMode::Color;
	int frames = 40;
	// One frame goes unmeasured, so whatever the switches cause just once stays out of the mean.
	world.Frame();
	Device::Get()->Finish();
	rusage before;
	getrusage(RUSAGE_SELF, &before);
	auto start = std::chrono::steady_clock::now();
	for(int i = 0; i < frames; i++) {
		world.Frame();
		Device::Get()->Finish();
	}
	double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
	rusage after;
	getrusage(RUSAGE_SELF, &after);
	// User time alone, without the system's. The microsecond part may be negative: from 1.9 s to
	// 2.1 s is 1 - 0.8 = 0.2.
	double cpu = (after.ru_utime.tv_sec - before.ru_utime.tv_sec) + (after.ru_utime.tv_usec - before.ru_utime.tv_usec) * 1e-6;
	std::printf("%.1f ms processor a frame, ", cpu / frames * 1000);
	std::printf("%.1f frames a second, %d draw calls, ship %zu vertices\n", frames / seconds, Device::Get()->DrawCalls(),
	            ship->vertices.size());
}
