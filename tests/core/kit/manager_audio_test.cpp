/*
 * Plays music and interface sounds against made-up surroundings, which tell the manager the scene
 * and whether dialogs exist or are open. The fixture hands these over before it creates the
 * manager, and tests change them between frames to see the volume follow. The last test covers
 * sets of numbered sources on their own.
 */
#include "core/kit/manager_audio.h"

#include <gtest/gtest.h>

using BGM = Manager_Audio::BGM_Type;

namespace {

struct TestSurroundings final : AudioSurroundings {
	SceneType scene = SceneType::Opening;
	bool hasScene = true, hasDialogs = false, isDialogOpen = false;
	bool GetScene(SceneType &now) const override
	{
		now = scene;
		return hasScene;
	}
	bool HasDialogs() const override { return hasDialogs; }
	bool IsDialogOpen() const override { return isDialogOpen; }
};

class ManagerAudioTest : public ::testing::Test {
protected:
	TestSurroundings surroundings;
	World world;
	Handle<Manager_Audio> audio;
	void SetUp() override
	{
		Manager_Audio::SetSurroundings(&surroundings);
		audio = Make();
	}
	// The pointer is shared by all managers and would otherwise outlive the fixture's
	// surroundings.
	void TearDown() override { Manager_Audio::SetSurroundings(nullptr); }
	static Handle<Manager_Audio> Make()
	{
		Obj object = NewObject("Manager_Audio");
		NewObject("AudioBGM", object)->Add<SoundSource>();
		object->Add<SoundSource>();
		return object->Add<Manager_Audio>();
	}
	void Pass(double seconds)
	{
		// Ten steps of 0.1 add up to slightly less than 1, so without the margin a whole second
		// would take an eleventh frame.
		for(double passed = 0; passed < seconds - 0.01; passed += 0.1)
			world.Frame(0.1);
	}
};

} // namespace

TEST_F(ManagerAudioTest, TheTitleMusicFadesIn)
{
	Pass(0.3);
	EXPECT_TRUE(audio->GetInit());
	ASSERT_TRUE(audio->m_BGM->GetClip());
	EXPECT_NE(audio->m_BGM->GetClip()->name.find("Title"), std::string::npos);
	float start = audio->m_BGM->volume;
	EXPECT_LT(start, 0.3f);
	Pass(0.4);
	// The volume rises by 1 a second, so 0.4 seconds add 0.4.
	EXPECT_NEAR(audio->m_BGM->volume, start + 0.4f, 0.01f);
	Pass(1);
	EXPECT_EQ(audio->m_BGM->volume, 1);

	audio->SetBGMType(BGM::Loading);
	Pass(0.3);
	EXPECT_FALSE(audio->m_BGM->IsPlaying());
	// A second manager does not take the place of the first.
	EXPECT_FALSE(Make() == Manager_Audio::Instance());
	EXPECT_EQ(Manager_Audio::Instance(), audio);
}

TEST_F(ManagerAudioTest, DialogsHoldTheMusicDown)
{
	surroundings.hasDialogs = true;
	Pass(0.3);
	// Where dialogs exist the fade begins at 0.4 or more, not near silence as at the title.
	EXPECT_GE(audio->m_BGM->volume, 0.4f);
	Pass(1);
	EXPECT_EQ(audio->m_BGM->volume, 1);
	surroundings.isDialogOpen = true;
	Pass(1);
	EXPECT_FLOAT_EQ(audio->m_BGM->volume, 0.4f);
}

TEST_F(ManagerAudioTest, OneInterfaceSoundAtATime)
{
	// Without a scene the manager never gets initialised, yet interface sounds have to work.
	surroundings.hasScene = false;
	Pass(0.3);
	EXPECT_FALSE(audio->GetInit());
	audio->SoundOneShot("No such sound");
	EXPECT_FALSE(audio->m_UI->IsPlaying());
	// The flag swallows one sound and clears itself, so the same call is heard the second time.
	audio->isSkip = true;
	audio->SoundOneShot("SFX_LevelUp");
	EXPECT_FALSE(audio->m_UI->IsPlaying());
	audio->SoundOneShot("SFX_LevelUp");
	EXPECT_TRUE(audio->m_UI->IsPlaying());
	audio->SoundOneShot("Button_Normal"); // dropped
	Pass(audio->UISound["SFX_LevelUp"]->length + 0.2);
	EXPECT_FALSE(audio->m_UI->IsPlaying());
}

TEST(AudioSet, HoldsTheSourcesThatAreThere)
{
	World world;
	Handle<SoundSource> one = NewObject("Fire1")->Add<SoundSource>(), three = NewObject("Fire3")->Add<SoundSource>();
	// There is no "Fire2": the set has to pass over the empty handle and still reach the third
	// source.
	auto pool = [&](const std::string &name) { return name == "Fire1" ? one : name == "Fire3" ? three : Handle<SoundSource>(); };
	AudioSet set("Fire", 3, pool);
	EXPECT_EQ(set.AudioSources.size(), 2u);
	EXPECT_TRUE(set.GetData());
	EXPECT_FALSE(AudioSet("Fire", 0, pool).GetData());
}
