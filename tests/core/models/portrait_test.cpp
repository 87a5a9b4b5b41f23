/*
 * Paints portraits into small pixel buffers and checks that the model covers enough of them while
 * a corner stays clear.
 */
#include <gtest/gtest.h>

#include "engine/ui/picture.h"

using namespace engine;

TEST(Portraits, EveryModelFillsItsPictureAndLeavesTheRestClear)
{
	for(const char *path : {"ui_ship/BB_us_Iowa", "ui_ship/SS_de_VIIC", "ui_aircraft/Aircraft_US_F_3"}) {
		Sprite sprite = FindSprite(path);
		ASSERT_TRUE(sprite && sprite->maker) << path;
		constexpr int kWidth = 160, kHeight = 64;
		std::vector<uint8_t> pixels = sprite->maker(sprite->name)(kWidth, kHeight);
		ASSERT_EQ(pixels.size(), size_t(kWidth * kHeight * 4));
		int painted = 0;
		// Every fourth byte is alpha. More than 512 of the 10240 pixels have to be mostly opaque.
		for(size_t i = 3; i < pixels.size(); i += 4)
			painted += pixels[i] > 128;
		EXPECT_GT(painted, kWidth * kHeight / 20) << path;
		EXPECT_EQ(pixels[3], 0) << path; // a corner
	}
	EXPECT_EQ(FindSprite("ui_aircraft/Img_AP_Aircraft_Fighter")->maker, nullptr); // a file goes before
	EXPECT_FALSE(FindSprite("ui_general/Nothing"));
}
