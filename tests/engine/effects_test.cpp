/*
 * Checks particle systems and trails by running a world without a picture and counting what is
 * alive. The fixture's particles live for one second and do not start by themselves, so the counts
 * follow from rates, bursts and elapsed time. The last part builds every packaged effect and
 * watches the error count.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/effects/particles.h"
#include "engine/data/resources.h"
#include "engine/effects/ribbon.h"
#include "engine/tree/tree.h"

using namespace engine;

namespace {

struct Effects : testing::Test {
	World world;
	Handle<ParticleSystem> Make(Object *parent = nullptr)
	{
		Obj object = NewObject("Particles", parent);
		// Switched off while it is set up, so that the component does not become active before
		// playOnStart is false.
		object->SetActive(false);
		Handle<ParticleSystem> system = object->Add<ParticleSystem>();
		system->playOnStart = false;
		system->lifetime = {1, 1};
		object->SetActive(true);
		return system;
	}
};

struct HitCounter : Component {
	int hits = 0;
	Vec3 point{0};
	void OnParticleCollision(Object &other) override
	{
		// Called once for each object that was hit, while the hits themselves are in the list, so
		// they are counted there.
		for(const ParticleCollision &collision : Get<ParticleSystem>()->GetCollisions(other)) {
			hits++;
			point = collision.point;
		}
	}
};

} // namespace

// Shells share one emitter: a second hit must not take the first one's smoke away.
TEST_F(Effects, EmittingAddsToWhatIsThereAndNeedsNoPlaying)
{
	Handle<ParticleSystem> system = Make();
	system->Emit(10);
	world.Run(0.5);
	system->GetObject().SetPosition({50, 0, 0});
	system->Emit(5);
	EXPECT_EQ(system->Count(), 15);
	EXPECT_FALSE(system->IsPlaying());
	world.Run(0.6);
	// After 1.1 seconds the first ten are past their one second, while the five emitted at 0.5 are
	// only 0.6 old.
	EXPECT_EQ(system->Count(), 5);
	system->max = 8;
	system->Emit(100);
	// Five are alive already, so only three of the hundred find room.
	EXPECT_EQ(system->Count(), 8);
}

TEST_F(Effects, PlayStopAndClearReachTheChildrenWhenAsked)
{
	Handle<ParticleSystem> parent = Make(), child = Make(&parent->GetObject());
	parent->rate = child->rate = 30;
	parent->Play(false);
	world.Run(0.5);
	// 30 a second for half a second.
	EXPECT_NEAR(parent->Count(), 15, 1);
	EXPECT_EQ(child->Count(), 0);
	parent->Play();
	EXPECT_TRUE(child->IsPlaying());
	world.Run(0.5);
	parent->Stop(false);
	EXPECT_TRUE(child->IsPlaying());
	int left = parent->Count();
	EXPECT_GT(left, 0);
	parent->Stop();
	parent->Clear();
	EXPECT_EQ(parent->Count() + child->Count(), 0);
	EXPECT_FALSE(child->IsPlaying());
}

TEST_F(Effects, BurstsComeOnceARoundAndAnEffectWithoutRoundsEnds)
{
	Handle<ParticleSystem> system = Make();
	system->duration = 2;
	system->lifetime = {10, 10};
	// Three at the start of a round and four after one second. Rounds last 2 seconds, so there are
	// 3 at 0.9, 7 at 1.9 and, with the second round complete, 14 at 3.9.
	system->bursts = {{0, 3, 0}, {1, 4, 0}};
	system->Play();
	world.Run(0.9);
	EXPECT_EQ(system->Count(), 3);
	world.Run(1.0);
	EXPECT_EQ(system->Count(), 7);
	world.Run(2.0);
	EXPECT_EQ(system->Count(), 14);
	system->Stop();
	system->Clear();
	system->loop = false;
	system->lifetime = {0.5f, 0.5f};
	system->Play();
	world.Run(1.7);
	// The last particles are gone at 1.5, but the round goes on until 2.
	EXPECT_TRUE(system->IsPlaying());
	world.Run(1.0);
	EXPECT_FALSE(system->IsPlaying());
}

TEST_F(Effects, OneSeedGivesOnePictureAndPrewarmFillsIt)
{
	Handle<ParticleSystem> clouds = Make(), shadows = Make();
	for(Handle<ParticleSystem> system : {clouds, shadows}) {
		system->seed = 77;
		system->rate = 10;
		system->duration = 5;
		system->lifetime = {2, 3};
		system->prewarm = true;
		system->shape = EmitterShape::Box;
		system->shapeScale = {100, 1, 100};
		system->Play();
		// Ten a second that live for at least 2 seconds make about 20 at once, without any time
		// having passed.
		EXPECT_GT(system->Count(), 18);
	}
	EXPECT_EQ(clouds->Count(), shadows->Count());
	EXPECT_EQ(clouds->GetBounds().center, shadows->GetBounds().center);
}

TEST_F(Effects, SplashesTellWhereTheyMetTheWater)
{
	Handle<ParticleSystem> system = Make();
	Handle<HitCounter> counter = system->GetObject().Add<HitCounter>();
	system->GetObject().SetPosition({3, 2, 4});
	system->shape = EmitterShape::Point;
	system->speed = {0, 0};
	system->gravity = 1;
	system->hits = ParticleHits::Water;
	system->Emit(3);
	world.Run(0.9);
	// A fall of 2 units takes about 0.64 seconds. At 0.9 the particles have not reached their age
	// of 1, so it is the water that removed them.
	EXPECT_EQ(counter->hits, 3);
	EXPECT_EQ(counter->point, Vec3(3, 0, 4));
	EXPECT_EQ(system->Count(), 0);
}

TEST_F(Effects, TrailsForgetAfterTheirTime)
{
	Handle<TrailRenderer> trail = NewObject("Shell")->Add<TrailRenderer>();
	trail->time = 0.5f;
	for(int i = 0; i < 30; i++) {
		trail->GetObject().SetPosition({float(i), 0, 0});
		world.Frame(0.1);
	}
	// Points come 0.1 seconds apart and last 0.5, so about five are left of thirty.
	EXPECT_NEAR(trail->Count(), 5, 1);
	trail->time = 0;
	world.Frame(0.1);
	EXPECT_EQ(trail->Count(), 0);
}

// A misspelt field or material shows only when that one hit happens.
TEST_F(Effects, EveryPackagedEffectIsSound)
{
	int errors = ErrorCount(), systems = 0;
	for(const char *folder : {"effects", "scenes/battle/cards"})
		for(const std::string &file : ListResources(folder, ".xml")) {
			if(folder != std::string_view("effects") && !file.ends_with("_effects.xml"))
				continue;
			SCOPED_TRACE(file);
			Obj effect = BuildCard(file.substr(0, file.size() - 4));
			ASSERT_TRUE(effect);
			for(Handle<ParticleSystem> &system : effect->GetAllBelow<ParticleSystem>(true)) {
				systems++;
				EXPECT_TRUE(system->GetSharedMaterial());
				// An effect made of bursts gets its first one, others a single particle, so each
				// system is used without waiting for its moment.
				system->Emit(system->bursts.empty() ? 1 : system->bursts[0].count);
				EXPECT_GT(system->Count(), 0);
			}
		}
	world.Run(0.2);
	// Guards against folders that were not found, where the loops would check nothing.
	EXPECT_GT(systems, 50);
	EXPECT_EQ(ErrorCount(), errors) << LastError();
}

TEST_F(Effects, ABurstWithoutPlayingKeepsToItsSeed)
{
	Handle<ParticleSystem> first = Make(), second = Make();
	for(Handle<ParticleSystem> system : {first, second}) {
		system->seed = 5;
		system->shape = EmitterShape::Box;
		system->shapeScale = {100, 1, 100};
		system->Emit(3);
	}
	world.Frame();
	// Shows that the particles are scattered, since two systems left at the origin would agree
	// whatever their seed.
	EXPECT_NE(first->GetBounds().center, Vec3(0));
	EXPECT_EQ(first->GetBounds().center, second->GetBounds().center);
}
