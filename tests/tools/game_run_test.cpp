/*
 * Checks the journey runner: settings given to Start hold for that journey, seeded uneven frames
 * repeat their count, and a set step with an unknown field name throws JourneyFailed.
 */
#include <gtest/gtest.h>

#include "engine/platform/platform.h"
#include "tools/run/game_run.h"

TEST(JourneyRuns, ALanguageLastsForOneJourney)
{
	const std::string system = SystemLanguage();
	JourneyRuns().Start({{"scene", "GallerySteps"}, {"language", "Korean"}});
	EXPECT_EQ(SystemLanguage(), "ko");
	JourneyRuns().Start({{"scene", "GallerySteps"}});
	EXPECT_EQ(SystemLanguage(), system);
}

TEST(JourneyRuns, UnevenFramesComeAgainWithTheirSeed)
{
	const auto framesInAMinute = [](const std::string &steps) {
		// A new world for each run keeps earlier frames out of the count.
		World world;
		PlayJourney(steps + "\nwait 60", "test", nullptr, "");
		return world.Clock.Frame();
	};
	const int frames = framesInAMinute("frames uneven 7");
	EXPECT_LT(frames, 1700);
	EXPECT_EQ(framesInAMinute("frames uneven 7"), frames);
	EXPECT_NE(framesInAMinute("frames uneven 8"), frames);
	// 60 seconds of even frames at 30 a second; the later setting replaces the earlier.
	EXPECT_EQ(framesInAMinute("frames uneven 7\nframes even"), 1800);
}

TEST(JourneyRuns, AStepThatSetsAFieldKnowsItsName)
{
	JourneyRuns runs;
	const auto play = [&](const std::string &steps) { PlayJourney(steps, "test", &runs, ""); };
	// Each path has one misspelt name, at varying depths.
	for(const char *slip : {"ShipLst/0/isLock true", "ShipList/0/isLok true", "PlayerData/Levl 3", "BuildingData/LabDat/Level 1"})
		EXPECT_THROW(play(std::string("set ") + slip), JourneyFailed) << slip;
	for(const char *right : {"ShipList/0/isLock true", "ShipList/[Index=DD_001]/CrewList/0 Id", "BattleData/BattleStar/01_07 2"})
		EXPECT_NO_THROW(play(std::string("set ") + right)) << right;
}
