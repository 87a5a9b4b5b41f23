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
