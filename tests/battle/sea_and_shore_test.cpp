/*
 * Checks the scenery of a battle in a bare world with one camera: sea, clouds, island names, shore
 * targets and funnel smoke. A test builds the few objects it needs from markup or a card and lets
 * frames run, because the effects adjust themselves frame by frame. Several of them depend on the
 * camera's height, so the tests move the eye and need another frame before they read the outcome.
 * Managers made here are entered as global instances and have to be taken out again at the end.
 */
#include <gtest/gtest.h>

#include "backend/manager_playfab.h"
#include "battle/control/manager_game.h"
#include "battle/effects/custom_cloud.h"
#include "battle/effects/custom_ocean.h"
#include "battle/effects/island_mesh_creator.h"
#include "engine/draw/camera.h"
#include "engine/draw/environment.h"
#include "engine/draw/text_mesh.h"
#include "engine/effects/ribbon.h"
#include "engine/tree/tree.h"

namespace {

class SeaTest : public testing::Test {
protected:
	// Declared before the camera, so it is there when the tree is built and is destroyed after the
	// handle to it.
	World world;
	Obj eye = BuildTree(R"(<o name="Eye" tag="MainCamera" position="0 25 0" rotation="60 0 0"> <Camera/> </o>)");
};

} // namespace

TEST_F(SeaTest, TheSeaLooksCalmerFromAboveAndMirrorsAtHighQuality)
{
	Obj manager = NewObject("Manager_Playfab");
	// Put to sleep before the component is added, so the instance has to be set by hand below.
	manager->SetActive(false);
	Handle<Manager_Playfab> player = manager->Add<Manager_Playfab>();
	player->SetInstance(player.get());
	player->m_OptionDataComplete = true;
	player->OptionData.GraphicQuality = 1;
	Obj sea = BuildTree(
	        R"(<o name="Ocean" layer="Water"> <MeshRenderer mesh="Sea" material="Ocean/Materials/Heavy/Sea"/> <Custom_Ocean/> </o>)");
	Handle<Custom_Ocean> ocean = sea->Get<Custom_Ocean>();
	// Asks the renderer for its material each time, as a change of quality can put another one in
	// its place.
	auto value = [&](const char *name) { return sea->Get<Renderer>()->GetSharedMaterial()->GetNumber(name); };

	for(int i = 0; i < 4; i++)
		world.Frame();
	EXPECT_EQ(sea->Get<Renderer>()->GetSharedMaterial(), Material::Find("Ocean/Materials/Light/Sea"));
	EXPECT_FLOAT_EQ(value("_Normal_Str_Big"), 0.81f);
	EXPECT_FLOAT_EQ(value("_RimPower"), 4.5f);
	EXPECT_FALSE(ocean->HasReflection());
	eye->SetPosition({0, 400, 0});
	player->OptionData.GraphicQuality = 2;
	world.Frame();
	// From 400 up the waves are almost flat: 0.01 against 0.81 at a height of 25.
	EXPECT_NEAR(value("_Normal_Str_Big"), 0.01f, 1e-5f);
	EXPECT_FLOAT_EQ(value("_FoamStr"), 2.5f);
	EXPECT_TRUE(ocean->HasReflection());
	// This flag belongs to the class, not to one sea, so it is set back right after the frame,
	// before it can reach other tests.
	Custom_Ocean::isCameraAutomatic = true;
	world.Frame();
	Custom_Ocean::isCameraAutomatic = false;
	EXPECT_FALSE(ocean->HasReflection());
	Manager_Playfab::SetInstance(nullptr);
}

TEST_F(SeaTest, CloudSettingsAreHeldInTheirRanges)
{
	BuildTree(R"(<o name="Directional Light" rotation="50 0 0"> <Light/> </o>)");
	auto make = [](const char *settings) {
		return BuildTree(std::string(R"(<o> <o name="Cloud"> <ParticleSystem/> </o> <o name="Shadow"> <ParticleSystem/> </o>
			<o name="Alt" layer="Cloud"> <BoxVolume size="2000 1 2000"/> </o>
			<CustomCloud_v2 cloudParticle="Cloud" cloudParticle_Shadow="Shadow" shadowAlt="Alt" )") +
		                 settings + "/> </o>")
		        ->Get<CustomCloud_v2>();
	};
	Handle<CustomCloud_v2> low = make(R"(cloudHeight="30" shadowHeight="40" cloudAmount="250")"),
	                       none = make(R"(cloudHeight="0")");
	world.Run(0.3);
	// A shadow asked for at 40 would lie above its cloud at 30, so it is held below, at 27.
	EXPECT_FLOAT_EQ(low->shadowHeight, 27);
	EXPECT_EQ(low->cloudAmount, 100);
	EXPECT_EQ(none->shadowHeight, 20);
	// A height of zero isn't taken as it stands but becomes 50.
	EXPECT_EQ(none->cloudHeight, 50);
	// With the same seed, the shadows scatter just as their clouds do.
	EXPECT_EQ(low->cloudPs->seed, low->cloudPs_Shadow->seed);
	EXPECT_EQ(low->cloudPs->max, 20);
	EXPECT_NE(low->cloudParticle_Shadow->GetPosition().z, 0); // the slanting light throws them aside
	EXPECT_FALSE(low->cloudPs->isSeen);                       // the camera is beneath
	EXPECT_GT(low->cloudPs->Count(), 0);                      // and finds them there when it rises
}

TEST_F(SeaTest, IslandsShowTheirNameFromAbove)
{
	// All of it lies on the negative side, where no positive coordinate tells its size.
	Obj island = BuildTree(R"(<o name="Island"> <o name="Land"> <IslandMeshCreator isSelected="true"/>
		<o name="Island_Outline"> <LineRenderer material="materials/IslandOutline" worldSpace="false" points="-10 0 -10; -10 0 -2; -2 0 -2; -2 0 -10"/> </o>
		<o name="Island_Inside"> <MeshRenderer/> <MeshVolume/> </o> <o name="Island_Text"> <TextMesh text="Skerry"/> </o> </o> </o>)");
	eye->SetPosition({0, 50, 0});
	for(int i = 0; i < 4; i++)
		world.Frame();
	Handle<MeshRenderer> inside = island->Find("Land/Island_Inside")->Get<MeshRenderer>();
	// The outline is a square of four corners, which makes two triangles with three indices
	// apiece.
	EXPECT_EQ(inside->GetMesh()->triangles.size(), 6u);
	for(const Vertex &vertex : inside->GetMesh()->vertices)
		EXPECT_TRUE(std::abs(vertex.uv.x) <= 0.5f && std::abs(vertex.uv.y) <= 0.5f);
	Handle<TextMesh> name = island->Find("Land/Island_Text")->Get<TextMesh>();
	// The name fades with the height of the eye: gone at 25, half there at 50 and full at 100.
	EXPECT_FLOAT_EQ(name->color.a, 0.5f);
	EXPECT_FLOAT_EQ(name->color.g, 49 / 255.f);
	EXPECT_FLOAT_EQ(inside->GetSharedMaterial()->GetColor().a, 0.1f);
	eye->SetPosition({0, 25, 0});
	world.Frame();
	EXPECT_EQ(name->color.a, 0);

	// It would lie across a battle's closing shots.
	Handle<Manager_Game> game = NewSleepingObject("Manager_Game")->Add<Manager_Game>();
	game->SetInstance(game.get());
	eye->SetPosition({0, 100, 0});
	// The eye stays at 100, where the name would be full, so it can only be the end of the battle
	// that hides it.
	for(auto [sequence, opacity] : {std::pair(SequenceType::Play, 1.f), {SequenceType::End, 0.f}}) {
		game->m_GameSequence = sequence;
		world.Frame();
		EXPECT_EQ(name->color.a, opacity);
	}
	// The instance would otherwise still point at an object of this test's world.
	Manager_Game::SetInstance(nullptr);
}

TEST_F(SeaTest, ShoreTargetsStandOnTheSlope)
{
	BuildTree(R"(<o name="Hill" layer="Island" position="0 10 0" rotation="0 0 30"> <BoxVolume size="100 1 100"/> </o>)");
	Obj battery = BuildTree(R"(<o name="Battery"> <o> <LandTarget/> </o> </o>)");
	Obj afloat = BuildTree(R"(<o name="Afloat" position="500 2 0"> <o> <LandTarget/> </o> </o>)");
	world.Frame();
	world.Frame();
	// The hill's middle is at 10 and the battery began at 0, so it has been lifted onto the slope.
	// The component sits on a child, but it is the parent that moves.
	EXPECT_GT(battery->GetPosition().y, 9);
	// Leaning with a slope of 30 degrees, its upward direction keeps cos 30, about 0.87, of its
	// height.
	EXPECT_NEAR(battery->Up().y, std::cos(30 * kDegToRad), 0.01f);
	// No ground lies under this one, 500 away from a hill 100 wide, so it stays exactly where it
	// was put.
	EXPECT_EQ(afloat->GetPosition(), Vec3(500, 2, 0));
}

TEST_F(SeaTest, SmokeTrailsBehindAShipUnderWay)
{
	Obj smoke = BuildCard("scenes/battle/cards/funnel_smoke");
	Handle<LineRenderer> line = smoke->Get<LineRenderer>();
	// The first frame lays the line's points out before the ship moves.
	world.Frame();
	ASSERT_EQ(line->points.size(), 6u);
	smoke->SetPosition({0, 0, 100});
	world.Frame(0.05);
	// The children move with the smoke at once, while the line's points lag. The difference is how
	// far a point still has to go.
	auto behind = [&](int point) { return smoke->GetChild(point)->GetPosition().z - line->GetPoint(point).z; };
	// The first point is fixed to the funnel and doesn't lag.
	EXPECT_EQ(behind(0), 0);
	EXPECT_FLOAT_EQ(behind(1), 80); // it took a fifth of the way: 0.05 s x 16 / 4
	// It took a quarter of the step of the point before it: a twentieth of the 100, so 95 are
	// left.
	EXPECT_FLOAT_EQ(behind(2), 95);
}
