/*
 * Brings a test into a battle that is being fought. The fixture signs a captain in by a scripted
 * journey, a launch fills the loading manager's record, and Begin waits until the new battle
 * stands. The helpers go through the singletons, so they speak of the battle now running, not of
 * one held by the test. The number of errors at the start is compared again when the test is torn
 * down.
 */
#pragma once
// A captain's battles, launched as a mode would launch them.

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/util_control_camera.h"
#include "battle/units/ship/unit_control_ship.h"
#include "tests/frame_run.h"
#include "tools/run/battle_steps.h"
#include "tools/run/game_run.h"
#include "tools/run/skirmish.h"

inline bool ShowsOwnShip()
{
	const Manager_Game &game = *Manager_Game::Instance();
	return std::ranges::any_of(game.m_GroupInfo_AllyMain->m_Member, [&](const UnitControl_Ship *ship) {
		return ship->m_SlotStatus == ShipSlotStatus::Play && game.m_CamControl->ViewCheck(ship->m_UnitControl->GetCurrentPos());
	});
}

class BattleRun : public FrameRun {
protected:
	// After such steps of a journey as change his account.
	explicit BattleRun(const std::string &changes = "")
	{
		PlayJourney(changes + "\nstart account=captain scene=Managers time=2026-05-01T12:00", "test", &m_Runs, "");
		AwaitSignIn();
	}
	~BattleRun() override { EXPECT_EQ(ErrorCount(), expectedErrors) << LastError(); }

	static Manager_UI_Loading &Loading() { return *Manager_UI_Loading::Instance(); }
	static BattleInfo_Ingame &Record() { return *Loading().BI_Ingame; }
	static Manager_Game &Game() { return *Manager_Game::Instance(); }
	static LegionUnitGroupInfo &Group(size_t number) { return *Game().m_GroupInfo.at(number); }

	// Until the battle that was launched stands, and its first frame is fought.
	void Begin()
	{
		// One test may fight several battles. Unless the old one is seen to go, its own m_IsInit
		// would pass for that of the new one. With no battle before, the handle is empty from the
		// start.
		const Handle<Manager_Game> last = Manager_Game::Instance();
		ASSERT_TRUE(RunUntil([&] { return !last && Manager_Game::Instance() && Game().m_IsInit; }));
		Pass(0.1);
		if(Game().m_GameSequence == SequenceType::Ready)
			Game().PlaySequence();
		Pass(kFrame);
	}
	void Fight(const std::string &name, int fleetNum = 1)
	{
		ASSERT_TRUE(LaunchBattle(name, fleetNum)) << name;
		Begin();
	}
	void SinkGroup(size_t number, int most = 99)
	{
		// Ships out of play don't use up the number, because most-- comes last in the condition.
		for(UnitControl_Ship *ship : Group(number).m_Member)
			if(ship->m_SlotStatus == ShipSlotStatus::Play && most-- > 0)
				Sink(*ship->m_UnitControl);
		Pass(kFrame);
	}
	bool ReachesResult(double seconds = 10)
	{
		return RunUntil([] { return Game().m_GameSequence == SequenceType::Result; }, seconds);
	}

	// Counted before the constructor's body runs, so an error during the sign-in fails the test
	// too.
	int expectedErrors = ErrorCount();

private:
	JourneyRuns m_Runs;
};
