#pragma once
// A signed-in run in which a test makes up a battle and lets it go on, without interface and camera.

#include <gtest/gtest.h>

#include "battle/control/manager_game.h"
#include "battle/units/ship/unit_control_ship.h"
#include "tools/run/game_run.h"
#include "tools/run/skirmish.h"

class SkirmishRun : public testing::Test {
protected:
	SkirmishRun() { Restart(); }
	void Restart()
	{
		m_Run.Start({{"account", "captain"}, {"scene", "Managers"}, {"time", "2026-05-01T12:00"}});
		AwaitSignIn();
	}
	void TearDown() override { EXPECT_EQ(ErrorCount(), m_ErrorsBefore) << LastError(); }

	// It has run for a moment, so that every unit has looked around.
	void Open(const Skirmish &skirmish)
	{
		skirmish.Open();
		Pass(0.3);
	}
	void Open(const std::vector<std::string> &lines, int level = 50) { Open(Skirmish(level, lines)); }

	static Manager_Game &Game() { return *Manager_Game::Instance(); }
	// Numbered as they were placed, installations last.
	static UnitControl &Unit(size_t number) { return *Game().m_StageLevelUnit.at(number); }
	static UnitControl_Ship &Ship(size_t number) { return *Unit(number).UC_Ship; }

	static void Pass(double seconds) { World::Get().Run(seconds); }
	template<class Test>
	static bool Within(float seconds, Test test)
	{
		for(const float end = GameTime() + seconds; GameTime() < end; World::Get().Frame())
			if(test())
				return true;
		return false;
	}

private:
	const int m_ErrorsBefore = ErrorCount();
	JourneyRuns m_Run;
};
