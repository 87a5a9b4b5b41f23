/*
 * Sets up volumes in a fresh world and asks about them with rays, segments, balls, triggers and
 * the screen pointer, then bakes a navigation surface over islands and plans paths on it. Expected
 * values follow from plain geometry: a box has its centre at its object's position and is 1 unit
 * wide unless a size is set. Queries have to see moves, switches and removals within the same
 * frame, whereas navigation knows only what stood there when Bake ran.
 */
#include "engine/physics/queries.h"

#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/draw/camera.h"
#include "engine/physics/navigation.h"
#include "engine/ui/pointer.h"

using namespace engine;

namespace {

class PhysicsTest : public testing::Test {
protected:
	// Gives each volume its own object, on the layer and at the position asked for. The returned
	// handle is the component, so callers can set its size in the same statement.
	template<class T>
	Handle<T> Place(const char *name, Vec3 position, const char *layer = "Default")
	{
		Obj object = NewObject(name);
		object->Layer = LayerNumber(layer);
		object->SetPosition(position);
		return object->Add<T>();
	}
	static std::string Hit(const RayHit &hit) { return hit ? hit.object->GetName() : "none"; }

	World m_World;
};

// A hill: a pyramid of four faces on a square base, open below.
Ref<Mesh> Hill(float halfWidth, float height)
{
	auto mesh = std::make_shared<Mesh>();
	float w = halfWidth;
	for(Vec3 corner : {Vec3(-w, 0, -w), Vec3(-w, 0, w), Vec3(w, 0, w), Vec3(w, 0, -w), Vec3(0, height, 0)})
		mesh->vertices.push_back({corner});
	// The corners of every face run in the order that turns its front outward. There is no face
	// for the base, so from within or below only back sides are seen.
	mesh->triangles = {0, 1, 4, 1, 2, 4, 2, 3, 4, 3, 0, 4};
	mesh->Changed();
	return mesh;
}

} // namespace

TEST_F(PhysicsTest, ARayMeetsEachKindOfVolumeExactly)
{
	Place<BoxVolume>("box", {10, 0, 0})->size = {2, 4, 6};
	Place<SphereVolume>("sphere", {20, 0, 0})->radius = 3;
	Handle<CapsuleVolume> capsule = Place<CapsuleVolume>("capsule", {30, 0, 0});
	capsule->axis = Axis::Z;
	capsule->radius = 1;
	capsule->height = 10;
	Place<MeshVolume>("hill", {40, 0, 0})->shape = Hill(5, 10);

	std::vector<RayHit> hits = RaycastAll({0, 0, 0}, {1, 0, 0});
	ASSERT_EQ(hits.size(), 4u);
	const char *names[] = {"box", "sphere", "capsule", "hill"};
	// Each distance is the centre less the half extent along x: 10 - 1 for the box, 20 - 3 for the
	// sphere, 30 - 1 for the capsule lying along z, and 40 - 5 for the foot of the hill. Hits come
	// nearest first, although nothing here sorts them.
	float distances[] = {9, 17, 29, 35};
	for(int i = 0; i < 4; i++) {
		EXPECT_EQ(Hit(hits[i]), names[i]);
		EXPECT_NEAR(hits[i].distance, distances[i], 1e-3f) << names[i];
		EXPECT_LT(hits[i].normal.x, 0) << names[i];
	}
	// Past the cylinder's side lies its round end.
	RayHit end = Raycast({30, 0, -20}, {0, 0, 1});
	// The height of 10 includes both round ends, so the capsule begins at z = -5, which is 15 from
	// the start at -20.
	EXPECT_NEAR(end.distance, 15, 1e-3f);
	EXPECT_NEAR(end.normal.z, -1, 1e-3f);
	EXPECT_EQ(Hit(Raycast({30.9f, 0, -20}, {0, 0, 1})), "capsule");
	EXPECT_EQ(Hit(Raycast({31.1f, 0, -20}, {0, 0, 1})), "none");
}

TEST_F(PhysicsTest, AShellLeavesTheVolumeItStartsIn)
{
	// The start lies inside all three of the ship's own volumes, and none of them may be reported,
	// neither on entry nor on the way out.
	Place<BoxVolume>("own ship", {0, 0, 0})->size = {4, 4, 20};
	Place<CapsuleVolume>("own hull", {0, 0, 0})->height = 4;
	Place<SphereVolume>("own bubble", {0, 0, 0})->radius = 5;
	Place<BoxVolume>("target", {0, 0, 50});
	EXPECT_EQ(Hit(RaycastSegment({0, 0, 0}, {0, 0, 100})), "target");
	EXPECT_EQ(RaycastAll({0, 0, 0}, {0, 0, 1}).size(), 1u);
}

TEST_F(PhysicsTest, ASegmentEndsAndLayersFilter)
{
	Place<BoxVolume>("ally", {0, 0, 10}, "AllyShip");
	Place<BoxVolume>("enemy", {0, 0, 20}, "EnemyShip");
	Place<BoxVolume>("ghost", {0, 0, 5}, "Ignore Raycast");
	// The ally's front face is at 9.5, so a segment of length 9 falls short of it. The ghost at 5
	// is passed over because of its layer.
	EXPECT_EQ(Hit(RaycastSegment({0, 0, 0}, {0, 0, 9})), "none");
	EXPECT_EQ(Hit(RaycastSegment({0, 0, 0}, {0, 0, 100})), "ally");
	// A given mask replaces the default one: the ally stands in front, but its layer is not in the
	// mask, so the ray goes on to the enemy.
	EXPECT_EQ(Hit(RaycastSegment({0, 0, 0}, {0, 0, 100}, LayerBits({"EnemyShip", "Island"}))), "enemy");
	EXPECT_EQ(Hit(RaycastSegment({0, 0, 0}, {0, 0, 0})), "none");
}

TEST_F(PhysicsTest, HitsAreWhereVolumesAreNow)
{
	Obj fleet = NewObject("fleet");
	Handle<BoxVolume> ship = Place<BoxVolume>("ship", {0, 0, 10});
	ship->GetObject().SetParent(fleet);
	ASSERT_EQ(Hit(Raycast(kZero, kForward)), "ship");
	fleet->SetPosition({100, 0, 0}); // the parent moves, in the same frame
	EXPECT_EQ(Hit(Raycast(kZero, kForward)), "none");
	EXPECT_EQ(Hit(Raycast({100, 0, 0}, kForward)), "ship");

	// A quarter turn about y carries the ship from 10 ahead of the fleet to 10 at its right, at x
	// = 110.
	fleet->SetEuler({0, 90, 0});
	EXPECT_EQ(Hit(Raycast({100, 0, 0}, kRight)), "ship");
	ship->SetEnabled(false);
	EXPECT_EQ(Hit(Raycast({100, 0, 0}, kRight)), "none");
	ship->SetEnabled(true);
	fleet->SetActive(false);
	EXPECT_EQ(Hit(Raycast({100, 0, 0}, kRight)), "none");
	fleet->SetActive(true);
	EXPECT_EQ(Hit(Raycast({100, 0, 0}, kRight)), "ship");
	Place<BoxVolume>("behind it", {150, 0, 0});
	// No frame runs between the removal and the query, so a destroyed volume has to leave the
	// queries at once and let the ray through to the next one.
	Destroy(&ship->GetObject());
	EXPECT_EQ(Hit(Raycast({100, 0, 0}, kRight)), "behind it");
}

TEST_F(PhysicsTest, SizesFollowTheObjectsScaleAndLaterWrites)
{
	Handle<BoxVolume> box = Place<BoxVolume>("box", {0, 0, 100});
	box->GetObject().SetLocalScale({1, 1, 10});
	// The depth is size times scale: 1 * 10 puts the face at 100 - 5 = 95, a size of 2 at 90 and a
	// size of 4 at 80.
	EXPECT_NEAR(Raycast(kZero, kForward).distance, 95, 1e-3f);
	m_World.Frame();
	box->size = {1, 1, 2};
	m_World.Frame();
	EXPECT_NEAR(Raycast(kZero, kForward).distance, 90, 1e-3f);
	box->size = {1, 1, 4};
	// Size is a plain field, so a write to it is announced here by Changed() when the very next
	// query has to see it; the write before took effect over a frame.
	box->Changed();
	EXPECT_NEAR(Raycast(kZero, kForward).distance, 80, 1e-3f);
	EXPECT_TRUE(box->Contains({0, 0, 85}));
	EXPECT_NEAR(box->GetBounds().Size().z, 40, 1e-3f);
}

TEST_F(PhysicsTest, AMeshIsMetFromItsFrontOnly)
{
	Handle<MeshVolume> hill = Place<MeshVolume>("hill", kZero, "Island");
	hill->shape = Hill(10, 10);
	RayHit down = Raycast({2, 100, 0}, {0, -1, 0});
	// The slope falls from 10 at the middle to 0 at x = 10, which leaves 8 at x = 2.
	EXPECT_NEAR(down.point.y, 8, 1e-3f);
	EXPECT_GT(down.normal.y, 0.5f);
	EXPECT_EQ(Hit(Raycast({2, 1, 0}, kUp)), "none") << "from within";
	// A copy stands in its own place, mirrored by its scale and solid from the same side.
	Obj copy = Clone(&hill->GetObject(), {50, 0, 0}, {1, 0, 0, 0});
	// A negative scale reverses the order of the corners, and without a correction the outside
	// would count as the back. The point is 2 from the middle, where the height of 8 is doubled to
	// 16.
	copy->SetLocalScale({-1, 2, 1});
	EXPECT_NEAR(Raycast({52, 100, 0}, {0, -1, 0}).point.y, 16, 1e-3f);
}

TEST_F(PhysicsTest, ABallMeetsWhatARayMisses)
{
	Place<BoxVolume>("box", {3, 0, 20});
	Place<BoxVolume>("around the start", {0, 0, 0})->size = {3, 3, 3};
	EXPECT_EQ(Hit(Raycast(kZero, kForward)), "none");
	RayHit hit = SphereCast(kZero, 3, kForward);
	EXPECT_EQ(Hit(hit), "box");
	// The box's near edge is 2.5 to the side and its front is at 19.5. A ball of radius 3 touches
	// that edge when its centre is still sqrt(9 - 6.25), about 1.66, before the front, so it
	// travels about 17.84. A radius of 2 does not reach 2.5 and misses.
	EXPECT_NEAR(hit.distance, 19.5f - std::sqrt(9 - 2.5f * 2.5f), 0.05f);
	EXPECT_EQ(Hit(SphereCast(kZero, 2, kForward)), "none");
}

namespace {
// Writes the trigger events as one text, so a single comparison checks their order, number and
// sender: "+" for entering, "." for staying, "-" for leaving.
class Net : public Component {
public:
	std::string log;
	void OnTriggerEnter(Component &volume) override { log += "+" + volume.GetName(); }
	void OnTriggerStay(Component &) override { log += "."; }
	void OnTriggerExit(Component &volume) override { log += "-" + volume.GetName(); }
};
} // namespace
COMPONENT(Net)

TEST_F(PhysicsTest, TriggersTellWhoComesAndGoes)
{
	Handle<BoxVolume> box = Place<BoxVolume>("net", kZero);
	Handle<Net> net = box->GetObject().Add<Net>();
	Handle<SphereVolume> wreck = Place<SphereVolume>("wreck", {10, 0, 0});
	// A frame as long as one physics step gives one round of trigger events, so the first frame of
	// contact logs the entry and the second one stay.
	const double step = Clock::kPhysicsStep;
	m_World.Frame(step);
	EXPECT_EQ(net->log, "");
	wreck->GetObject().SetPosition({0.8f, 0, 0});
	m_World.Frame(step);
	m_World.Frame(step);
	EXPECT_EQ(net->log, "+wreck.");
	wreck->GetObject().SetPosition({10, 0, 0});
	m_World.Frame(step);
	EXPECT_EQ(net->log, "+wreck.-wreck");
}

// --- Navigation.

namespace {
// Sums the straight pieces between corners. A path of none or one corner has length 0.
float LengthOf(const std::vector<Vec3> &corners)
{
	float length = 0;
	for(size_t i = 1; i < corners.size(); i++)
		length += glm::distance(corners[i - 1], corners[i]);
	return length;
}
} // namespace

class NavigationTest : public PhysicsTest {
protected:
	// Has to run after the islands are placed and before any path is asked for.
	void Bake()
	{
		m_Surface = Place<NavigationSurface>("surface", kZero);
		m_Surface->Bake();
	}
	Handle<NavigationSurface> m_Surface;
};

TEST_F(NavigationTest, AgentsPlanAroundIslandsAndNeverMove)
{
	Handle<NavigationAgent> agent = Place<NavigationAgent>("ship", {-100, 3, 0});
	EXPECT_FALSE(agent->SetDestination({100, 0, 0})) << "nothing is baked yet";
	Place<BoxVolume>("island", kZero, "Island")->size = {40, 60, 100};
	Place<BoxVolume>("shoal", {-60, -40, 0}, "Island")->size = {40, 60, 100}; // its top lies under water
	Place<BoxVolume>("cloud", {0, 0, 0}, "Cloud")->size = {900, 10, 900};
	Bake();

	ASSERT_TRUE(agent->SetDestination({100, 0, 0}));
	const std::vector<Vec3> &corners = agent->Corners();
	ASSERT_GE(corners.size(), 4u);
	EXPECT_LE(corners.size(), 6u);
	EXPECT_EQ(corners.front(), Vec3(-100, 0, 0));
	EXPECT_EQ(corners.back(), Vec3(100, 0, 0));
	// Paths keep 4 units clear of the island, whose half sizes are 20 and 50, so the turning
	// points are at x = 24 and z = 54. From x = 100 that is a leg of 76 by 54 on each side and 48
	// along the island, about 234.5 in all.
	float shortest = 2 * std::hypot(76.f, 54.f) + 48;
	EXPECT_NEAR(LengthOf(corners), shortest, shortest * 0.03f);
	// The agent floats at height 3 while its path lies at height 0, and planning must not move its
	// object.
	EXPECT_EQ(agent->GetObject().GetPosition(), Vec3(-100, 3, 0));
}

TEST_F(NavigationTest, APathEndsAsNearAsWaterGoes)
{
	Place<BoxVolume>("island", kZero, "Island")->size = {40, 60, 40};
	// A lagoon that nothing leads into.
	for(float side : {-1.f, 1.f}) {
		Place<BoxVolume>("reef", {200 + side * 50, 0, 0}, "Island")->size = {10, 20, 110};
		Place<BoxVolume>("reef", {200, 0, side * 50}, "Island")->size = {110, 20, 10};
	}
	Bake();
	std::vector<Vec3> ashore = PlanPath({-100, 0, 0}, {-5, 0, 0});
	ASSERT_EQ(ashore.size(), 2u);
	// The goal lies inside the island, so the path ends at its near side: 20 of half width and 4
	// of clearance.
	EXPECT_NEAR(ashore.back().x, -24, 3);
	std::vector<Vec3> lagoon = PlanPath({-100, 0, 100}, {200, 0, 0});
	ASSERT_GE(lagoon.size(), 2u);
	EXPECT_LT(glm::distance(lagoon.back(), Vec3(200, 0, 0)), 75);
	// The four reefs overlap at their corners and close the ring. Their inner faces are 45 from
	// the middle, so an end farther away than that lies outside the lagoon.
	EXPECT_GT(glm::distance(lagoon.back(), Vec3(200, 0, 0)), 45);
	// Beyond the edge of the map, which itself is no coast.
	std::vector<Vec3> out = PlanPath({-300, 0, 0}, {-900, 0, 0});
	ASSERT_EQ(out.size(), 2u);
	// The map ends at 500, and no clearance is kept from its rim, unlike from a coast.
	EXPECT_NEAR(out.back().x, -500, 1);
	EXPECT_EQ(NearestWater({499, 0, 499}), Vec3(499, 0, 499));
}

TEST_F(NavigationTest, TheWayToTheNearestCoastIsKnownEverywhere)
{
	EXPECT_GT(OffShore(kZero), 1e6f) << "nothing is baked yet";
	Place<BoxVolume>("island", kZero, "Island")->size = {40, 60, 40};
	Place<BoxVolume>("shoal", {-60, -40, 0}, "Island")->size = {40, 60, 100}; // its top lies under water
	Bake();
	EXPECT_EQ(OffShore({-10, 0, 5}), 0);
	EXPECT_NEAR(OffShore({-60, 0, 0}), 40, 2);
	// The nearest land is the island's corner at (20, -20), 30 and 40 away, which makes 50.
	EXPECT_NEAR(OffShore({50, 0, -60}), 50, 4);
	// Places outside the map are measured from the nearest point on its rim: 500 - 20 = 480.
	EXPECT_NEAR(OffShore({600, 0, 0}), 480, 3) << "as from the rim";
}

TEST_F(PhysicsTest, ThePointerReachesVolumesThroughTheCamera)
{
	Obj eye = NewObject("camera");
	eye->SetPosition({0, 0, -10});
	Handle<Camera> camera = eye->Add<Camera>();
	Place<BoxVolume>("cell", {2, 1, 0});
	m_World.Frame();
	// The place goes from the world to the screen and back through the pointer's ray, so both
	// directions have to agree on the origin and the direction of the screen's axes.
	Vec3 place = camera->WorldToScreen({2, 1, 0});
	Obj found = HitTest({place.x, place.y});
	EXPECT_TRUE(found && found->GetName() == "cell");
	EXPECT_FALSE(HitTest({5, 5}));
}
