/*
 * Drives two particle collision handlers in a bare World and checks which sounds they start. The
 * welding test calls the handler directly on a hand-built site, while the splash test lets real
 * particles fall and looks for the sources they leave behind. Both depend on time passing between
 * the steps.
 */
#include <gtest/gtest.h>

#include "engine/effects/particles.h"
#include "engine/sound/source.h"
#include "engine/tree/tree.h"
#include "lobby/harbour/building_site.h"

TEST(HarbourSounds, OneWeldAtATimeAndOnlyWhenSparksHit)
{
	World world;
	Obj object = NewObject("Site");
	// The object stays inactive until all its clips are set, so that the component first wakes
	// with its sources in place.
	object->SetActive(false);
	Handle<NavalBase_Collision> site = object->Add<NavalBase_Collision>();
	auto source = [&](const char *clip) {
		Handle<SoundSource> made = NewObject("Source", object)->Add<SoundSource>();
		made->SetClip(FindClip(std::string("Audio/Ambience/") + clip));
		return made;
	};
	Handle<SoundSource> *const welds[] = {&site->weldingClip01, &site->weldingClip02, &site->weldingClip03, &site->weldingClip04,
	                                      &site->weldingClip05};
	for(Handle<SoundSource> *weld : welds)
		*weld = source("Welding_01");
	site->constructionClip = source("Harbour_Site");
	site->hammeringClip01 = site->hammeringClip02 = site->hammeringClip03 = source("Hammer_01");
	site->jackHammerClip = source("JackHammer");
	object->SetActive(true);

	auto sounding = [&] { return std::count_if(welds, welds + 5, [](auto *weld) { return (*weld)->IsPlaying(); }); };
	world.Frame();
	// A hit in the first frame comes too early and stays silent; the site is ready by the time 1.2
	// seconds have run.
	site->OnParticleCollision(*object);
	EXPECT_EQ(sounding(), 0);
	world.Run(1.2);
	EXPECT_TRUE(site->isSoundReady);
	// Two hits in the same frame still start a single weld.
	site->OnParticleCollision(*object);
	site->OnParticleCollision(*object);
	EXPECT_EQ(sounding(), 1);
	EXPECT_TRUE(site->constructionClip->IsPlaying());
}

TEST(HarbourSounds, SplashesSoundWhereTheyFallAndGo)
{
	World world;
	// At a speed of 20, a fall of 2 takes about a tenth of a second, so all three shells have
	// landed within the half second below.
	BuildTree(R"(<o name="Shell_BB_DD" position="0 2 0"> <Dictionary_Collision/>
		<ParticleSystem loop="false" speed="20 20" shape="Cone" angle="2" shapeRotation="90 0 0" lifetime="3 3" hits="Water"> <bursts count="3"/> </ParticleSystem> </o>)");
	world.Run(0.5);
	std::vector<Handle<SoundSource>> splashes = world.FindComponents<SoundSource>();
	ASSERT_EQ(splashes.size(), 3u);
	EXPECT_GE(splashes[0]->volume, 0.4f);
	EXPECT_NEAR(splashes[0]->GetObject().GetPosition().y, 0, 0.01f);
	world.Run(5.5);
	// The handle turns false because the source is gone, not merely silent.
	EXPECT_FALSE(splashes[0]);
}
