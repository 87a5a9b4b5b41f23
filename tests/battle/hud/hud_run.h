#pragma once
// A battle with its interface, looked at and touched with the steps of a journey.

#include "battle/control/util_control_camera.h"
#include "battle/hud/manager_ui_ingame.h"
#include "engine/ui/text.h"
#include "tests/battle/control/battle_run.h"
#include "tools/run/skirmish.h"

class HudRun : public BattleRun {
protected:
	static Manager_UI_Ingame &Hud() { return *Manager_UI_Ingame::Instance(); }
	static UnitControl &Unit(size_t number) { return *Game().m_StageLevelUnit.at(number); }
	static void Steps(const std::string &steps) { EXPECT_NO_THROW(PlayJourney(steps, "test", nullptr, "")) << steps; }

	// Until the loading panel has left the battle that was launched.
	void AwaitOpening()
	{
		ASSERT_TRUE(RunUntil([] { return Loading().m_SceneType == SceneType::Loading; }));
		ASSERT_TRUE(RunUntil([] { return Loading().m_SceneType == SceneType::Ingame; }));
		Pass(0.3);
	}
	void Open(const std::string &name, int fleetNum = 1)
	{
		ASSERT_TRUE(LaunchBattle(name, fleetNum)) << name;
		AwaitOpening();
	}
	// Two ships side by side, and two enemies too far away to hit them soon.
	void OpenSkirmish()
	{
		Skirmish(50, {"own 0 -400 0 BB_us_Iowa DD_us_Fletcher@12,0", "enemy 0 450 0 CL_jp_Takao DD_jp_Kagero"}).Launch();
		AwaitOpening();
	}
	void Start()
	{
		Hud().GameStart();
		Pass(0.3);
	}
};
