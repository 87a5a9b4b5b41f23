/*
 * Tests cameras, materials, meshes and the pictures they end in. Drawing prepares a world with a
 * screen of 640 by 360 and a camera ten units back that clears to blue, and needs no graphics
 * device. DrawnPixels adds a device without a window and reads colours from the finished picture;
 * its tests are skipped where no device opens. Reading a pixel runs a frame first, so whatever a
 * test changes is in the picture, and time moves on with each look. The mesh tests call the
 * simplifier and the sieve directly and compare triangles instead of colours.
 */
#include <gtest/gtest.h>

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/core/world.h"
#include "engine/data/resources.h"
#include "engine/draw/camera.h"
#include "engine/draw/environment.h"
#include "engine/draw/sieve.h"
#include "engine/draw/text_mesh.h"
#include "engine/effects/particles.h"
#include "engine/effects/ribbon.h"
#include "engine/text/utf8.h"
#include "engine/ui/atlas.h"

using namespace engine;

namespace {

class Drawing : public testing::Test {
protected:
	Drawing()
	{
		SetScreenSize(640, 360);
		Obj eye = NewObject("Eye");
		eye->Tag = "MainCamera";
		camera = eye->Add<Camera>();
		camera->clear = ClearMode::Color;
		camera->background = {0, 0, 1, 1};
		eye->SetPosition({0, 0, -10});
	}
	Handle<MeshRenderer> AddBox(Vec3 place, Color color)
	{
		auto box = NewObject("Box")->Add<MeshRenderer>();
		box->mesh = "Box";
		box->GetObject().SetPosition(place);
		auto paint = std::make_shared<Material>("unlit");
		paint->SetColor(color);
		box->SetSharedMaterial(paint);
		return box;
	}

	// Members are built before the constructor's body runs, so the world is there when the eye is
	// made in it.
	World world;
	Handle<Camera> camera;
};

class DrawnPixels : public Drawing {
protected:
	void SetUp() override
	{
		if(!Device::Open({.width = 640, .height = 360, .window = false, .everyFrame = true}))
			GTEST_SKIP() << "no OpenGL 3.3 here";
	}
	// GoogleTest calls this after a skipped SetUp too, so it also runs when no device was opened.
	void TearDown() override { Device::Close(); }
	// Draws a frame and gives the colour where the point lands. Screen y counts upwards but the
	// rows of the picture downwards: a point at (320, 180) is read from row 179, column 320. The
	// point has to lie on the screen, as the index is not checked. Alpha is set to 1 so that the
	// result can be compared with kRed and the others.
	Color PixelAt(Vec3 point)
	{
		world.Frame();
		std::vector<uint8_t> pixels = Device::Get()->Picture().Read();
		Vec3 place = camera->WorldToScreen(point);
		size_t index = size_t(360 - 1 - int(place.y)) * 640 + size_t(place.x);
		return {pixels[index * 4] / 255.f, pixels[index * 4 + 1] / 255.f, pixels[index * 4 + 2] / 255.f, 1};
	}
};

const Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

Handle<TrailRenderer> AddRedWake(float width)
{
	const Handle<TrailRenderer> wake = NewObject("Ship")->Add<TrailRenderer>();
	wake->material = "materials/effects/Mark";
	// Far longer than a test runs, so no part of the wake fades with age while it is looked at.
	wake->time = 1000;
	wake->startWidth = wake->endWidth = width;
	wake->startColor = wake->endColor = kRed;
	wake->flat = true;
	return wake;
}

} // namespace

TEST_F(Drawing, PointsFindTheirPlaceOnScreenAndBack)
{
	for(bool orthographic : {false, true}) {
		camera->orthographic = orthographic;
		camera->GetObject().SetEuler({20, 135, 10});
		EXPECT_NEAR(camera->WorldToScreen(camera->GetObject().ToWorld({0, 0, 7})).x, 320, 0.01f);
		Vec3 right = camera->WorldToScreen(camera->GetObject().ToWorld({1, 2, 7}));
		EXPECT_GT(right.x, 320);
		EXPECT_GT(right.y, 180);
		EXPECT_NEAR(right.z, 7, 1e-4f);
		EXPECT_NEAR(glm::distance(camera->ScreenToWorld(right), camera->GetObject().ToWorld({1, 2, 7})), 0, 1e-3f);
		// The ray is followed from the near plane, so 7 minus nearPlane reaches depth 7 when rays
		// are parallel. In perspective this ray is slanted: the point is about 7.35 from the eye,
		// and counting depth as length ends a little short of it, hence the wider tolerance.
		EXPECT_NEAR(glm::distance(camera->ScreenRay(right).At(7 - camera->nearPlane), camera->GetObject().ToWorld({1, 2, 7})), 0,
		            orthographic ? 1e-3f : 0.7f);
	}
}

TEST_F(Drawing, ADestroyedCameraIsGoneAtOnce)
{
	const Handle<Camera> other = NewObject("Other")->Add<Camera>();
	Destroy(&camera->GetObject());
	// No frame runs after Destroy, so the list and the main camera have to be up to date at once.
	EXPECT_EQ(Camera::All(), std::vector{other});
	EXPECT_FALSE(Camera::Main());
}

TEST_F(DrawnPixels, AWindowThatWasPulledToAStripHasAPicture)
{
	const int errors = ErrorCount();
	// Wider than the largest texture that cards commonly allow, so the picture cannot simply be
	// made as large as the window.
	SetScreenSize(50000, 360);
	EXPECT_EQ(ErrorCount(), errors) << LastError();
}

TEST_F(DrawnPixels, ASpriteStandsUpright)
{
	AddTextureFinder([](std::string_view name) {
		// The first row is the upper one. The sprite is 4 high, so the points at 1 and -1 lie in
		// the middle of its two halves, and without smoothing each shows one pure colour.
		const uint32_t rows[] = {PackColor(kRed), PackColor(kGreen)};
		return name == "red over green" ? std::make_shared<Texture>(1, 2, rows, TextureSetup{.smooth = false}) : nullptr;
	});
	const Handle<SpriteRenderer> picture = NewObject("Picture")->Add<SpriteRenderer>();
	picture->sprite = "red over green";
	picture->size = {4, 4};
	EXPECT_EQ(PixelAt({0, 1, 0}), kRed);
	EXPECT_EQ(PixelAt({0, -1, 0}), kGreen);
}

TEST_F(Drawing, AboutToDrawComesOnlyForWhatACameraSees)
{
	struct Watcher : Component {
		int seen = 0;
		void OnAboutToDraw(Camera &) override { seen++; }
	};
	auto watch = [&](Vec3 place) {
		auto box = AddBox(place, kRed);
		box->announced = true;
		return box->GetObject().Add<Watcher>();
	};
	// One box is in view, one stands behind the camera at z -10, and the third is in view but on
	// layer 9, the one bit that the mask below leaves out.
	auto before = watch({0, 0, 0}), behind = watch({0, 0, -20}), hidden = watch({1, 0, 0});
	hidden->GetObject().Layer = 9;
	camera->layerMask = ~(1u << 9);
	world.Frame();
	EXPECT_EQ(before->seen, 1);
	EXPECT_EQ(behind->seen, 0);
	EXPECT_EQ(hidden->seen, 0);
}

TEST_F(Drawing, CamerasWithTexturesWorkWithoutPictures)
{
	auto target = std::make_shared<Framebuffer>(64, 32, FramebufferSetup{.mipmaps = true});
	camera->SetTarget(target);
	// The box wears the very texture that its camera draws into, and no device is open. The sizes
	// must still hold: 64 by 32 gives an aspect of 2, not that of the screen.
	AddBox({0, 0, 0}, kRed)->GetSharedMaterial()->SetTexture(target->GetColor());
	world.Frame();
	EXPECT_EQ(camera->GetAspect(), 2);
	EXPECT_EQ(target->GetColor()->Width(), 64);
}

TEST_F(Drawing, AMaterialIsSharedUntilARendererAsksForItsOwn)
{
	auto first = AddBox({0, 0, 0}, kRed), second = AddBox({2, 0, 0}, kRed);
	second->SetSharedMaterial(first->GetSharedMaterial());
	first->GetSharedMaterial()->SetColor(kGreen);
	// Asking for its own material gives the second box a copy that starts with the shared values,
	// here green. From then on its shared material is that copy, so blue does not reach the first
	// box.
	EXPECT_EQ(second->GetMaterial()->GetColor(), kGreen);
	second->GetMaterial()->SetColor(kBlue);
	EXPECT_EQ(first->GetSharedMaterial()->GetColor(), kGreen);
	EXPECT_EQ(second->GetSharedMaterial()->GetColor(), kBlue);
}

TEST_F(Drawing, ACloneBendsAMeshOfItsOwn)
{
	auto first = AddBox({0, 0, 0}, kRed);
	const Ref<Mesh> own = first->GetOwnMesh();
	auto second = Clone(&first->GetObject())->Get<MeshRenderer>();
	// A clone goes on using the mesh of the first until it asks for its own. The first must keep
	// the same mesh when asked again, or pointers to it would go stale.
	EXPECT_EQ(second->GetMesh(), own);
	EXPECT_NE(second->GetOwnMesh(), own);
	EXPECT_EQ(first->GetOwnMesh(), own);
}

TEST(Meshes, SmallOnesOnScreenAreSimplerButKeepTheirShape)
{
	World world;
	auto mesh = std::make_shared<Mesh>();
	for(int i = 0; i < 12; i++)
		mesh->Append(*Mesh::Find("Sphere"), glm::translate(Mat4(1), Vec3(i * 2, 0, 0)), {float(i % 2), 0, 0, 1});
	mesh->Changed();
	EXPECT_EQ(Mesh::ForPixels(mesh, 10), mesh); // it may still be changing
	world.Run(1);                               // without a picture
	EXPECT_EQ(Mesh::ForPixels(mesh, 1000), mesh);

	size_t last = mesh->triangles.size();
	for(float pixels : {100.f, 40.f, 15.f}) {
		Ref<Mesh> simple = Mesh::ForPixels(mesh, pixels);
		EXPECT_LT(simple->triangles.size(), last) << pixels;
		EXPECT_GT(simple->triangles.size(), 30u) << pixels;
		// The tolerance grows as the picture shrinks: 0.48 units at 100 pixels, 1.2 at 40 and 3.2
		// at 15.
		EXPECT_LT(glm::distance(simple->GetBounds().Min(), mesh->GetBounds().Min()), 48 / pixels);
		last = simple->triangles.size();
	}
	mesh->triangles.resize(600 * 3);
	// After a change the simpler meshes made before must not be handed out: 10 pixels give the
	// mesh itself again.
	mesh->Changed();
	EXPECT_EQ(Mesh::ForPixels(mesh, 10), mesh);
}

TEST(Meshes, FromAfarADeckKeepsItsPaintBesideNarrowEdges)
{
	World world;
	const Color planks{0.7f, 0.5f, 0.3f, 1}, steel{0.4f, 0.45f, 0.5f, 1};
	auto deck = std::make_shared<Mesh>();
	// Sixty rows of planks 10 wide, with a steel strip of 0.3 on either side. Steel is 0.6 of
	// 10.6, so the true mean red is about 0.683, within the 0.03 allowed around the planks' 0.7.
	for(int z = 0; z < 60; z++)
		for(auto [x, wide, paint] : {std::tuple(-5.f, 0.3f, steel), {0.f, 10.f, planks}, {5.f, 0.3f, steel}})
			deck->Append(*Mesh::Find("Plane"), glm::scale(glm::translate(Mat4(1), Vec3(x, 0, z * 2)), Vec3(wide, 1, 2)), paint);
	// With equal uv everywhere, the corners of planks and steel differ in colour and place alone.
	for(Vertex &corner : deck->vertices)
		corner.uv = {};
	deck->Changed();
	world.Run(1);
	for(float pixels : {100.f, 40.f, 15.f}) {
		const Ref<Mesh> simple = Mesh::ForPixels(deck, pixels);
		EXPECT_NE(simple, deck);
		float seen = 0, all = 0;
		for(size_t i = 0; i < simple->triangles.size(); i += 3) {
			const Vertex *corners[] = {&simple->vertices[simple->triangles[i]], &simple->vertices[simple->triangles[i + 1]],
			                           &simple->vertices[simple->triangles[i + 2]]};
			const Vec3 sides[] = {corners[1]->position - corners[0]->position, corners[2]->position - corners[0]->position};
			// This is twice the area of the triangle, but the factor cancels out when seen is
			// divided by all.
			const float area = glm::length(glm::cross(sides[0], sides[1]));
			// Red is the lowest byte of a packed colour. Each corner counts for a third of its
			// triangle, which gives the mean over the surface instead of one over the corners.
			for(const Vertex *corner : corners)
				seen += float(corner->color & 255) / 255 * area / 3;
			all += area;
		}
		EXPECT_NEAR(seen / all, planks.r, 0.03f) << pixels;
	}
}

// As the foam round a hull, whose shader moves half of them outwards.
TEST(Meshes, CornersInOnePlaceStayApartWhenTheyAreApartOnAPicture)
{
	World world;
	auto band = std::make_shared<Mesh>();
	// Each step adds two corners in the same place that differ only in v. The 200 triangles
	// between the steps have no area as they stand, so a simplifier that went by position alone
	// would let the whole band vanish.
	for(uint32_t i = 0; i <= 100; i++) {
		for(float v : {0.f, 1.f})
			band->vertices.push_back({{0, 0, i}, kRight, {float(i) / 100, v}});
		for(uint32_t corner : {0, 1, 3, 0, 3, 2})
			if(i < 100)
				band->triangles.push_back(i * 2 + corner);
	}
	band->Changed();
	world.Run(1);
	const Ref<Mesh> simple = Mesh::ForPixels(band, 15);
	EXPECT_LT(simple->triangles.size(), band->triangles.size());
	EXPECT_GT(simple->triangles.size(), 60u);
	for(const Vertex &corner : simple->vertices)
		EXPECT_EQ(corner.normal, kRight);
}

TEST(Meshes, TheSieveKeepsOnlyTrianglesThatCanLeaveAPixel)
{
	// In a picture of 10 x 10 the centres of pixels lie at -0.1, 0.1, 0.3 and so on. z below -1 is nearer than the view.
	const struct {
		const char *what;
		// Sift gets the identity matrix, so these are already places in the picture, where x and y
		// run from -1 to 1.
		Vec3 corners[3];
		Cull cull;
		// With smooth edges a pixel is judged by more than its centre. The mast from 0.12 to 0.28
		// slips between the centres at 0.1 and 0.3, yet must then be kept.
		bool smoothEdges, isKept;
	} cases[] = {{"a front", {{0, 0, 0}, {0, 0.5f, 0}, {0.5f, 0, 0}}, Cull::Back, false, true},
	             {"a back", {{0, 0, 0}, {0.5f, 0, 0}, {0, 0.5f, 0}}, Cull::Back, false, false},
	             {"a back in a mirror", {{0, 0, 0}, {0.5f, 0, 0}, {0, 0.5f, 0}}, Cull::Front, false, true},
	             {"a back of cloth", {{0, 0, 0}, {0.5f, 0, 0}, {0, 0.5f, 0}}, Cull::None, false, true},
	             {"beside the view", {{2, 0, 0}, {2, 0.5f, 0}, {3, 0, 0}}, Cull::Back, false, false},
	             {"around the view", {{-9, -9, 0}, {0, 90000, 0}, {9, -9, 0}}, Cull::Back, false, true},
	             {"cut by the near plane", {{0, 0, -2}, {0.5f, 0, 0}, {0, 0.5f, 0}}, Cull::Back, false, true},
	             {"a speck on a centre", {{0.09f, 0.09f, 0}, {0.1f, 0.12f, 0}, {0.11f, 0.09f, 0}}, Cull::Back, false, true},
	             {"a mast between centres", {{0.12f, 0, 0}, {0.2f, 0.9f, 0}, {0.28f, 0, 0}}, Cull::Back, false, false},
	             {"that mast with smooth edges", {{0.12f, 0, 0}, {0.2f, 0.9f, 0}, {0.28f, 0, 0}}, Cull::Back, true, true}};
	Sieve sieve;
	for(const auto &each : cases) {
		Mesh mesh;
		for(Vec3 corner : each.corners)
			mesh.vertices.push_back({corner});
		mesh.triangles = {0, 1, 2};
		sieve.SetPicture({10, 10}, each.smoothEdges);
		// A kept triangle comes back as its three indices, a dropped one as none.
		EXPECT_EQ(sieve.Sift(mesh, Mat4(1), each.cull).size(), each.isKept ? 3u : 0u) << each.what;
	}
}

// What is destroyed is still drawn in that frame.
TEST_F(DrawnPixels, AHullThatGoesTakesHerWaterlineAlong)
{
	struct Leaver : Component {
		// The late step comes before the drawing of the same frame, so the hull is already
		// destroyed when its waterline is due.
		void OnLateStep() override { Destroy(&GetObject()); }
	};
	const int errors = ErrorCount();
	Object &hull = AddBox(kZero, kRed)->GetObject();
	hull.Add(*FindComponentType("Waterline"));
	// One whole frame with the waterline in place, so that the next one takes away something that
	// was already drawn.
	world.Frame();
	hull.Add<Leaver>();
	world.Frame();
	EXPECT_EQ(ErrorCount(), errors) << LastError();
}

TEST_F(DrawnPixels, NearThingsCoverFarOnesAndFacesPointOutwards)
{
	AddBox({0, 0, 5}, kGreen);
	AddBox({0, 0, 0}, kRed);
	AddBox({3, 0, 0}, kGreen)->GetObject().SetLocalScale({-1, 1, 1}); // mirrored: its faces still point outwards
	EXPECT_EQ(PixelAt({0, 0, 0}), kRed);
	EXPECT_EQ(PixelAt({3, 0, 0}), kGreen);
	// Nothing stands here. A picture flipped from left to right, or a box thrown to the other side
	// by its negative scale, would show green.
	EXPECT_EQ(PixelAt({-3, 0, 0}), kBlue);
}

// Its stand-in for afar has another tower beside it. The floor's triangles are far larger than the shadow map.
TEST_F(DrawnPixels, ALargeThingIsShownAndShadedAsItIsWhereDetailIsAskedFor)
{
	const auto tower = std::make_shared<Mesh>(), twoTowers = std::make_shared<Mesh>();
	tower->Append(*Mesh::Find("Box"));
	for(float place : {0.f, 1.f})
		twoTowers->Append(*Mesh::Find("Box"), glm::translate(Mat4(1), Vec3(0, 0, place)));
	tower->Changed();
	twoTowers->Changed();
	// At three times the size the second tower would stand 3 further along z, from 1.5 to 4.5. The
	// last two points below lie where its shadow and its walls would be.
	tower->coarser = twoTowers;
	tower->coarserBelow = 0.22f;
	const Handle<MeshRenderer> shown = AddBox({0, 1.5f, 0}, kRed), floor = AddBox(kZero, kGreen);
	shown->SetMesh(tower);
	shown->GetObject().SetLocalScale({3, 3, 3});
	floor->mesh = "Plane";
	floor->SetSharedMaterial(std::make_shared<Material>("lit"));
	floor->GetSharedMaterial()->SetColor({0.5f, 0.5f, 0.5f, 1});
	floor->castShadows = false;
	floor->GetObject().SetLocalScale({60, 1, 60});
	// The light falls towards +x, 50 degrees down. The tower is 3 high and ends at x 1.5, so its
	// shadow reaches to about x 4 and covers (2.5, 0, 0), but not the points 2.5 to either side of
	// it.
	NewObject("Sun")->Add<Light>()->GetObject().SetEuler({50, 90, 0});
	camera->GetObject().SetPosition({5, 7, -3});
	camera->GetObject().LookAt({1, 0, 0});

	GetDrawQuality().detailBias = 6;
	const Color lit = PixelAt({2.5f, 0, -2.5f});
	EXPECT_LT(PixelAt({2.5f, 0, 0}).g, lit.g * 0.9f);
	EXPECT_NEAR(PixelAt({2.5f, 0, 2.5f}).g, lit.g, 0.03f); // no second shadow
	EXPECT_GT(PixelAt({1, 2.5f, 4}).g, 0.2f);              // nor a second tower
	// The quality settings outlive this test, so the bias is put back for the next ones. The
	// checks above are expectations, not assertions, so a failure still gets here.
	GetDrawQuality().detailBias = 1;
}

// The shadow map knows it only at rest.
TEST_F(DrawnPixels, WavingClothDoesNotLieInItsOwnShadow)
{
	const Handle<MeshRenderer> cloth = AddBox(kZero, kRed);
	cloth->mesh = "Quad";
	cloth->GetObject().SetLocalScale({6, 6, 6});
	cloth->SetSharedMaterial(std::make_shared<Material>("flag"));
	cloth->GetSharedMaterial()->SetNumber("_WaveStrength", 1);
	NewObject("Sun")->Add<Light>()->GetObject().SetEuler({20, 0, 0});
	// One point in each quarter of the cloth, which reaches 3 units from its middle. Each is read
	// without and then with the cloth's shadow, and the two colours must be equal.
	for(const Vec3 point : {Vec3(-2, 2, 0), {2, 2, 0}, {-2, -2, 0}, {2, -2, 0}}) {
		cloth->castShadows = false;
		const Color lit = PixelAt(point);
		cloth->castShadows = true;
		EXPECT_EQ(PixelAt(point), lit);
	}
}

// Open sea is drawn before what stands in it, a crowded one after.
TEST_F(DrawnPixels, TheSeaHidesWhatHasSunkHoweverMuchOfItShows)
{
	const Handle<MeshRenderer> sea = NewObject("Sea")->Add<MeshRenderer>();
	sea->mesh = "Sea";
	sea->material = "Ocean/Materials/Light/Sea";
	AddBox({-2, 2, 0}, kRed);
	AddBox({-2, -2, 0}, kRed);
	camera->GetObject().SetPosition({0, 5, -10});
	camera->GetObject().LookAt(kZero);
	// The first round leaves the sea open; the second puts eight walls in front of it, all to the
	// right of x 1, so they do not cover the boxes at x -2.
	for(int walls : {0, 8}) {
		for(int wall = 0; wall < walls; wall++)
			AddBox({6, 3, wall}, kGreen)->GetObject().SetLocalScale({10, 10, 1});
		world.Frame(); // the last picture decides
		EXPECT_EQ(PixelAt({-2, 2, 0}), kRed) << walls;
		// Red would mean that the sunken box shows through, blue that no sea was drawn there at
		// all.
		const Color water = PixelAt({-2, -2, 0});
		EXPECT_NE(water, kRed) << walls;
		EXPECT_NE(water, kBlue) << walls;
	}
}

TEST_F(DrawnPixels, WavesCutNothingOutOfAWake)
{
	const Handle<MeshRenderer> sea = NewObject("Sea")->Add<MeshRenderer>();
	sea->mesh = "Sea";
	const Handle<TrailRenderer> wake = AddRedWake(5);
	// The wake runs from -14 to 14 and is looked at from -10 to 10 only, which keeps its ends out
	// of the test.
	for(float way = -14; way <= 14; way++) {
		wake->GetObject().SetPosition({way, 0.05f, 0});
		world.Frame();
	}
	for(const char *name : {"Sea", "Sea_Storm"})
		for(Vec3 eye : {Vec3(0, 5, -20), Vec3(0, 12, -16), Vec3(0, 60, -10)}) {
			sea->SetSharedMaterial(Material::Find(std::string("Ocean/Materials/Light/") + name));
			camera->GetObject().SetPosition(eye);
			camera->GetObject().LookAt(kZero);
			for(float place = -10; place <= 10; place += 2)
				EXPECT_EQ(PixelAt({place, 0, 0}), kRed) << name << " " << eye.y << " " << place;
		}
}

TEST_F(DrawnPixels, ATrailFadesInOverItsLead)
{
	const Handle<TrailRenderer> wake = AddRedWake(2);
	camera->GetObject().SetPosition({0, 12, -10});
	camera->GetObject().LookAt(kZero);
	for(float way = -9; way <= 0; way++) {
		wake->GetObject().SetPosition({way, 0, 0});
		world.Frame();
	}
	EXPECT_EQ(PixelAt({1, 0, 0}), kBlue);
	// The lead reaches 6 units ahead of the wake's end at x 0, and the colour fades evenly along
	// it: 2 units out a red of 4/6 is left, 4 units out 2/6, and at 7 nothing.
	wake->lead = {6, 0, 0};
	EXPECT_EQ(PixelAt({-1, 0, 0}), kRed);
	EXPECT_NEAR(PixelAt({2, 0, 0}).r, 0.67, 0.1);
	EXPECT_NEAR(PixelAt({4, 0, 0}).r, 0.33, 0.1);
	EXPECT_EQ(PixelAt({7, 0, 0}), kBlue);
}

TEST_F(DrawnPixels, ASignOnTheWaterFadesWhereItWouldBeTooWide)
{
	camera->GetObject().SetPosition({0, 12, -10});
	camera->GetObject().LookAt(kZero);
	const Handle<LineRenderer> sign = NewObject("Sign")->Add<LineRenderer>();
	sign->material = "materials/effects/Mark";
	sign->points = {{-5, 0, 0}, {5, 0, 0}};
	sign->startColor = sign->endColor = kRed;
	sign->flat = true;
	sign->mostPixels = 500;
	EXPECT_EQ(PixelAt(kZero), kRed);
	// A line wider than the limit is not drawn thinner but fades, here until only the background
	// is left.
	sign->mostPixels = 1;
	EXPECT_EQ(PixelAt(kZero), kBlue);
}

TEST_F(DrawnPixels, TransparentThingsFollowTheirSortingOrder)
{
	auto far = AddBox({0, 0, 5}, kGreen), near = AddBox({0, 0, 0}, kRed);
	for(auto &box : {far, near}) {
		box->GetSharedMaterial()->queue = Queue::Transparent;
		// Without the depth test the order of drawing alone decides which box is seen.
		box->GetSharedMaterial()->depthTest = box->GetSharedMaterial()->depthWrite = false;
	}
	EXPECT_EQ(PixelAt({0, 0, 0}), kRed);
	far->sortingOrder = 1;
	EXPECT_EQ(PixelAt({0, 0, 0}), kGreen);
	// The layer counts before the order: the near box has order 0 against 1, but its higher layer
	// puts it on top.
	near->sortingLayer = 1;
	EXPECT_EQ(PixelAt({0, 0, 0}), kRed);
}

// With every draw of copies a card may change the values that stand in for what only copies have.
TEST_F(DrawnPixels, ASpriteStaysInItsPlaceWhateverADrawOfCopiesLeaves)
{
	AddBox({-3, 0, 0}, kGreen)->GetSharedMaterial()->SetShader("flag"); // always drawn as copies
	NewObject("Sprite")->Add<SpriteRenderer>()->color = kRed;
	// Epoxy's function pointers first lead to a resolver that replaces them when called. Saved
	// before this frame, the pointer would still be the resolver.
	world.Frame(); // the first call finds the function
	static const auto draw = glDrawElementsInstanced;
	// A lambda can become a plain function pointer only if it captures nothing, which is why draw
	// is static. The values set here are what a later draw reads for attributes 4 to 7 where no
	// array is enabled.
	glDrawElementsInstanced = [](GLenum mode, GLsizei count, GLenum type, const void *indices, GLsizei copies) {
		draw(mode, count, type, indices, copies);
		for(GLuint place = 4; place < 8; place++)
			glVertexAttrib4f(place, 9, 9, 9, 9);
	};
	const Color seen = PixelAt(kZero);
	// The pointer belongs to the whole program, so it is put back before anything is checked.
	glDrawElementsInstanced = draw;
	EXPECT_EQ(seen, kRed);
}

TEST_F(DrawnPixels, SmokeIsAsBrightHoweverLargeItsPictureIs)
{
	Handle<MeshRenderer> smoke = AddBox({0, 0, 0}, {0.5f, 0.5f, 0.5f, 1});
	smoke->GetSharedMaterial()->SetNumber("_Daylight", 1);
	Color small = PixelAt({0, 0, 0});
	// Well below white, so that a larger and brighter cloud would still show a difference.
	EXPECT_LT(small.r, 0.7f);
	smoke->GetObject().SetLocalScale(Vec3(2));
	EXPECT_NEAR(PixelAt({0, 0, 0}).r, small.r, 0.02f);
}

// From the sky a splash is read as well as from near by; among the ships a far one is no larger than it is.
TEST_F(DrawnPixels, ABurstGrowsWithTheHeightFromWhichItIsSeen)
{
	auto burst = NewObject("Burst")->Add<ParticleSystem>();
	burst->playOnStart = false;
	burst->SetSharedMaterial(std::make_shared<Material>("unlit"));
	burst->color = kRed;
	burst->size = {10, 10};
	burst->lifetime = {100, 100};
	burst->speed = {0, 0};
	burst->growsAbove = 50;
	burst->Emit(1);
	// The particle reaches 5 units from its middle, so red at 8 needs more than 1.6 times its
	// size. Both views are about 100 away, but only the first is above growsAbove: height must
	// count, not distance.
	const Vec3 beside{8, 0, 0};
	camera->GetObject().SetPose({0, 100, 0}, Euler(90, 0, 0));
	EXPECT_GT(PixelAt(beside).r, 0.9f);
	camera->GetObject().SetPose({0, 5, -100}, Quat(1, 0, 0, 0));
	EXPECT_LT(PixelAt(beside).r, 0.1f);
	EXPECT_GT(PixelAt({4, 0, 0}).r, 0.9f);
}

TEST_F(DrawnPixels, TextInTheWorldIsCentredOnItsPlace)
{
	Handle<TextMesh> text = NewObject("Name")->Add<TextMesh>();
	text->text = "HOH"; // the same from both sides
	text->characterSize = 0.5f;
	world.Frame();
	std::vector<uint8_t> pixels = Device::Get()->Picture().Read();
	Vec2 low(640), high(0);
	for(int i = 0; i < 640 * 360; i++)
		if(pixels[size_t(i) * 4] > 128) {
			low = glm::min(low, Vec2(i % 640, i / 640));
			high = glm::max(high, Vec2(i % 640, i / 640));
		}
	EXPECT_NEAR((low.x + high.x) / 2, 320, 2);
	EXPECT_NEAR((low.y + high.y) / 2, 180, (high.y - low.y) * 0.25f); // but for what hangs below a line
	// Also catches a picture without text: low.x stays 640 and high.x 0, whose middle is 320 as
	// well, but whose width is -640.
	EXPECT_GT(high.x - low.x, 20);
}

TEST_F(DrawnPixels, TextInTheWorldKeepsItsLastLettersWhenItsFirstFillTheAtlas)
{
	Handle<TextMesh> text = NewObject("Name")->Add<TextMesh>();
	// Anchored at its lower edge, the text grows upwards, so the last line stays in place when
	// others are put above it.
	text->anchor = {0.5f, 0};
	text->fontSize = 100;
	text->text = "I";
	world.Frame();
	const std::vector<uint8_t> alone = Device::Get()->Picture().Read();
	// New letters each time, on a line far out of sight.
	char32_t ideograph = 0x4e00;
	// Runs until the atlas counts a new generation. Forty unused letters a round make sure that it
	// fills up, and in each round the last letter must look as it did alone.
	for(const int generation = Atlas::Get().Generation(); Atlas::Get().Generation() == generation;) {
		text->text.clear();
		for(int i = 0; i < 40; i++)
			AppendCodePoint(text->text, ideograph++);
		text->text += "\n\n\n\n\n\nI";
		world.Frame();
		ASSERT_TRUE(Device::Get()->Picture().Read() == alone);
	}
}

TEST_F(DrawnPixels, ATextureKeepsThePictureOfACameraThatWasOnForOneFrame)
{
	Device::Get()->SetEveryFrame(false);
	AddBox({0, 0, 0}, kRed);
	auto target = std::make_shared<Framebuffer>(32, 32);
	camera->SetTarget(target);
	world.Frame();
	// From here on nothing draws into the target, so the red at the end can only have been kept
	// from the first frame.
	camera->GetObject().SetActive(false);
	world.Frame();

	// A second camera looks at a screen that shows the texture.
	Device::Get()->SetEveryFrame(true);
	auto screen = AddBox({0, 50, 0}, {1, 1, 1, 1});
	screen->GetSharedMaterial()->SetTexture(target->GetColor());
	// The target is taken off before the camera is switched on again, or the next frame would draw
	// over the kept picture.
	camera->SetTarget({});
	camera->GetObject().SetPosition({0, 50, -10});
	camera->GetObject().SetActive(true);
	EXPECT_EQ(PixelAt({0, 50, -0.5f}), kRed);
}

TEST_F(DrawnPixels, APictureCanBeDrawnHoweverManySamplesTheCardOffers)
{
	const int errors = ErrorCount();
	// More samples than many cards have; the framebuffer has to get by with fewer without logging
	// an error.
	const Framebuffer picture(32, 32, {.samples = 16});
	picture.Bind();
	Device::Get()->Clear(&kGreen, true);
	picture.Resolve();
	EXPECT_EQ(picture.Read()[1], 255);
	EXPECT_EQ(ErrorCount(), errors) << LastError();
}

TEST_F(DrawnPixels, AMirrorShowsWhatStandsAboveItsSurfaceAndNothingBelow)
{
	AddBox({0, 1, 0}, kRed);
	AddBox({2, -1, 0}, kGreen);
	camera->GetObject().SetPosition({0, 5, -5});
	camera->GetObject().LookAt(kZero);
	auto mirror = NewObject("Mirror")->Add<Camera>();
	// Switched off, it takes no part in ordinary frames and draws only when RenderMirrored is
	// called.
	mirror->SetEnabled(false);
	mirror->clear = ClearMode::Color;
	mirror->background = kBlue;
	mirror->SetTarget(std::make_shared<Framebuffer>(640, 360));
	camera->RenderMirrored(*mirror, kZero, kUp);

	// The mirror image of a point lies where a viewer sees that point through the surface.
	camera->clear = ClearMode::Nothing;
	camera->SetTarget(mirror->GetTarget());
	auto seen = [&](Vec3 point) {
		Vec3 place = camera->WorldToScreen(point);
		std::vector<uint8_t> pixels = mirror->GetTarget()->Read();
		size_t index = (size_t(359 - int(place.y)) * 640 + size_t(place.x)) * 4;
		return Color{pixels[index] / 255.f, pixels[index + 1] / 255.f, pixels[index + 2] / 255.f, 1};
	};
	// The red box at height 1 shows at -1. The green one below the surface must appear neither at
	// its mirrored place, height 1, nor at its own.
	EXPECT_EQ(seen({0, -1, 0}), kRed);
	EXPECT_EQ(seen({2, 1, 0}), kBlue);
	EXPECT_EQ(seen({2, -1, 0}), kBlue);
}

TEST(Materials, OnesThatAreSharedByLightAndHeavySeasHaveBoth)
{
	for(const std::string &file : ListResources("Ocean/Materials/Heavy", ".xml")) {
		std::string name = file.substr(file.rfind('/') + 1);
		EXPECT_TRUE(HasResource("Ocean/Materials/Light/" + name)) << name;
		Ref<Material> sea = Material::Find(file.substr(0, file.size() - 4));
		ASSERT_TRUE(sea) << file;
		EXPECT_EQ(sea->GetShader(), "sea");
		EXPECT_GT(sea->GetNumber("_WaveHeight"), 0); // also when it comes from the base
	}
	// With an empty list the loop above would pass without having checked anything.
	EXPECT_GE(ListResources("Ocean/Materials/Heavy", ".xml").size(), 4u);
}
