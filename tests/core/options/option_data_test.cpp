/*
 * Checks how player options take effect and how they are stored. VolumeRefresh pushes the volume
 * fields to the mixer, and GraphicRefresh turns the platform and Resolution into a screen size.
 * Both work on global state, so the fixture puts platform, screen and mixer back after each test.
 * The last test goes through JSON and OptionDataSaveType instead and needs neither device.
 */
#include "core/records/option_data.h"

#include <gtest/gtest.h>

#include "core/options/option_data_save_type.h"
#include "engine/data/json.h"
#include "engine/draw/device.h"
#include "engine/draw/environment.h"
#include "engine/platform/platform.h"
#include "engine/sound/mixer.h"

namespace {

class OptionDataTest : public ::testing::Test {
protected:
	~OptionDataTest() override
	{
		// Platform, screen and mixer outlive a test, so later tests would otherwise start from
		// what this one left behind.
		SetPlatform(Platform::Desktop);
		SetScreenSize(1280, 720);
		OptionData(true).VolumeRefresh();
	}
	static float Volume(const char *parameter)
	{
		float decibels = 0;
		EXPECT_TRUE(Mixer::Find("Audio/InGame/Mixer/InGame")->GetParameter(parameter, decibels));
		return decibels;
	}
};

} // namespace

TEST_F(OptionDataTest, VolumesReachTheMixerInDecibels)
{
	OptionData options(true);
	options.VolumeRefresh();
	EXPECT_EQ(Volume("Master_Vol"), 0);
	EXPECT_EQ(Volume("BGM_Vol"), -5);
	options.MusicVolume = options.MasterVolume = 50;
	options.UISFXVolume = options.BattleSFXVolume = 0;
	options.VolumeRefresh();
	// Half volume is 20 * log10(0.5) = -6.02 dB.
	EXPECT_NEAR(Volume("Master_Vol"), -6.02f, 0.01f);
	EXPECT_NEAR(Volume("BGM_Vol"), -10.64f, 0.01f);
	// The logarithm of zero has no finite value, so volume 0 is expected at a floor of -80 dB.
	EXPECT_EQ(Volume("UI_Vol"), -80);
	EXPECT_EQ(Volume("SFX_Vol"), -80);
	options.MusicVolume = 0;
	options.VolumeRefreshBGM();
	EXPECT_EQ(Volume("BGM_Vol"), -80);
}

TEST_F(OptionDataTest, TheResolutionIsTheShorterSide)
{
	const struct {
		Platform platform;
		// The width keeps the 2400:1080 proportion: height 720 gives 720 * 2400 / 1080 = 1600, and
		// 900 gives 2000.
		int resolution, width, height;
	} cases[] = {{Platform::Desktop, 720, 1600, 720},
	             {Platform::Desktop, 0, 1600, 720}, // a record that lacks it: no screen without height
	             {Platform::Apple, 720, 2000, 900},
	             {Platform::Apple, 900, 2400, 1080},
	             {Platform::Apple, 1080, 2400, 1080}};
	for(auto &[platform, resolution, width, height] : cases) {
		SetPlatform(platform);
		// GraphicRefresh changes the screen, so each case has to start again from the full size.
		SetScreenSize(2400, 1080);
		OptionData options;
		options.Resolution = resolution;
		options.GraphicRefresh();
		EXPECT_EQ(GetScreen().width, width) << resolution;
		EXPECT_EQ(GetScreen().height, height) << resolution;
		EXPECT_GT(GetDrawQuality().targetFrameRate, 0);
	}
}

TEST_F(OptionDataTest, StoredRecordsReadWhatTheyHold)
{
	OptionData options = FromJson<OptionData>(R"({"m_Language":"Deu","Frame":45})");
	EXPECT_EQ(options.Frame, 45);
	EXPECT_FALSE(options.isAutoSupply);
	// Fields missing from the record read as zero or false, not as the values that
	// OptionData(true) sets.
	EXPECT_EQ(options.MasterVolume, 0);

	std::string saved = OptionDataSaveType::Write(OptionData(true));
	// The start and end of the text are compared, so the order in which the fields are written
	// matters too.
	EXPECT_TRUE(saved.starts_with(R"({"NightNoti":true,"ProductionNoti":true,)")) << saved;
	EXPECT_TRUE(saved.ends_with(R"("Resolution":720,"Frame":30})")) << saved;
	EXPECT_EQ(OptionDataSaveType::Read(saved).Frame, 0);
}
