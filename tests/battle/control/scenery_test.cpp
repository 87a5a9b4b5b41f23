/*
 * Loads battlefronts into a battle world and checks the scenery they bring: the material of the
 * sea, the clip on the camera's sound source, the strength of the sun, the clouds and the island
 * labels. Each test names a front to Fight and then reads the world that results, so the lookups
 * have to come after it.
 */
#include "battle/effects/custom_cloud.h"
#include "engine/draw/camera.h"
#include "engine/draw/environment.h"
#include "engine/draw/text_mesh.h"
#include "engine/sound/source.h"
#include "tests/battle/control/battle_run.h"

namespace {

class Scenery : public BattleRun {
protected:
	static std::string Water() { return World::Get().Find("Ocean")->Get<Renderer>()->GetSharedMaterial()->name; }
	static Ref<SoundClip> Air() { return Camera::Main()->Get<SoundSource>()->GetClip(); }
};

TEST_F(Scenery, AFrontHasItsWaterAndAStormItsSoundAndItsGreyLight)
{
	Fight("Battlefront_1_2");
	// The first front is the yardstick for the next two, so its values are kept before another
	// Fight replaces the scenery.
	const Ref<SoundClip> calm = Air();
	const float sunny = GetEnvironment().sunStrength;
	EXPECT_EQ(Water(), "Sea");
	Fight("Battlefront_3_7");
	EXPECT_EQ(Water(), "Sea_Storm");
	EXPECT_NE(Air(), calm);
	EXPECT_LT(GetEnvironment().sunStrength, sunny * 0.7f);
	Fight("Battlefront_3_6");
	EXPECT_EQ(Water(), "Sea_North");
	EXPECT_EQ(Air(), calm);
}

TEST_F(Scenery, CloudsDriftOverTheMapAndThrowTheirShadowsAwayFromTheSun)
{
	Fight("Battlefront_1_2");
	Pass(0.5);
	const CustomCloud_v2 &clouds = *World::Get().FindComponent<CustomCloud_v2>();
	int overTheMap = 0;
	for(int cloud = 0; cloud < clouds.cloudPs->Count(); cloud++) {
		// Particle positions are local to their system, so they go through ToWorld before the test
		// against a square of 1000 by 1000 around the origin.
		const Vec3 place = clouds.cloudParticle->ToWorld(clouds.cloudPs->GetPosition(cloud));
		overTheMap += std::abs(place.x) < 500 && std::abs(place.z) < 500;
	}
	EXPECT_GT(overTheMap, 3);
	// A negative dot product means more than 90 degrees between the shadow's offset and the
	// direction to the sun.
	const Vec3 thrown = clouds.cloudParticle_Shadow->GetPosition() - clouds.cloudParticle->GetPosition();
	EXPECT_LT(glm::dot(thrown, GetEnvironment().toSun), 0);
}

TEST_F(Scenery, TwoIslandsOfOneModelHaveTwoNames)
{
	Fight("Battlefront_1_8"); // an atoll
	std::set<std::string> names;
	// insert yields false for a name that is already in the set, so a duplicate fails and prints
	// itself.
	for(const Handle<TextMesh> &label : World::Get().Find("EnvironmentRoot")->GetAllBelow<TextMesh>(true))
		EXPECT_TRUE(!label->text.empty() && names.insert(label->text).second) << label->text;
	EXPECT_EQ(names.size(), 7u);
}

} // namespace
