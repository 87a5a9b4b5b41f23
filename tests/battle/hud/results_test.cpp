/*
 * Opens the result screen over a running battle and reads what it tells. The tests first arrange
 * the record, the battle logs or the player's standing, because the screen is filled from them
 * when it is opened; later changes need it to be opened again. Journey steps then look for texts,
 * icons and buttons, and some of them go on to the next screen.
 */
#include "battle/hud/results/ingame_normal_result_ui.h"
#include "battle/units/battle_log.h"
#include "core/records/in_force.h"
#include "engine/data/format.h"
#include "specs/calculate_ship.h"
#include "tests/battle/hud/hud_run.h"

namespace {

using enum ObjectiveResultType;

// The battle itself is never fought to its end: type and outcome are written into the record,
// which lets one skirmish stand for several modes.
class BattleResults : public HudRun {
protected:
	// Shows the result of the skirmish as that of another mode, as its record stands.
	void ShowAs(BattleType type, ObjectiveResultType result)
	{
		Record().BattleType = type;
		Record().ResultType = result;
		Hud().OpenResult();
		Pass(0.2);
	}
};

void StandAt(PvpOpponentStatus &card, int score)
{
	card.PlacementComplete = true;
	card.RankScore = score;
	// The number worked out from the card has to be stored first, as both table lookups below read
	// it.
	card.RankMaxNum = card.GetRankNum();
	card.RankMain = Tables().BattlePvp.GetRankRow(card.RankMaxNum).RankMain;
	card.RankSub = Tables().BattlePvp.GetRankRow(card.RankMaxNum).RankSub;
}

} // namespace

TEST_F(BattleResults, CardsShowOnlyWhatThisBattleGave)
{
	Pass(kFrame);
	for(const Ref<PossessionShip> &ship : Player().ShipList) {
		// Leftovers of an earlier battle. The cards must not show them as gains of this one, hence
		// the +0 expected below.
		ship->levelDelta = 2;
		ship->expDelta = 777;
	}
	Open("1_5_Normal_2");
	std::vector<std::string> cards;
	for(size_t slot = 0; slot < Group(0).m_Member.size(); slot++)
		if(Group(0).m_Member[slot]->m_SlotStatus != ShipSlotStatus::Empty)
			cards.push_back("ShipSlot_0" + std::to_string(slot));
	ASSERT_GE(cards.size(), 3u);
	auto owned = [&](size_t unit) -> PossessionShip & { return *Unit(unit).UC_Ship->m_CalculateShip->m_PossessionShip; };
	owned(1).levelDelta = 3;
	owned(2).Level = 100;
	ShowAs(BattleType::BattleFront, Fail);
	// A ship at level 100 shows the mark for the highest level instead of experience, and the
	// empty first slot still tells its kind.
	Steps("see Defeat\ngone Victory\ntext " + cards[0] + "/Info/Exp 'EXP +0 ('\nreads " + cards[0] +
	      "/Info/Damage/Value '0 (0%)'\n" + "reads " + cards[1] + "/Info/LevelUp 'Level up (+3)'\nsee " + cards[2] +
	      "/Info/MaxLevel\ngone " + cards[2] + "/Info/Exp\n" + "see ShipSlot_00/Empty\nreads ShipSlot_00/SlotNumber/Number CV");
}

TEST_F(BattleResults, AShipThatCameSunkStillTellsWhatSheCouldTake)
{
	OpenSkirmish();
	UnitControl_Ship &sunk = *Group(0).m_Member[1];
	// Has to be read before the ship is set up again below, where she comes in sunk.
	const std::string full = Format(sunk.m_UnitControl->GetSurvivabilityMax(), "n0");
	sunk.Init(Legion::Ally, 0, 1, sunk.m_CalculateShip); // as the sortie's next battle takes her along
	ShowAs(BattleType::BattleFront, Success);
	Steps("see ShipSlot_01/Sunk\nreads ShipSlot_01/Info/HP '0 / " + full + "'");
}

TEST_F(BattleResults, WhoeverOnlyWatchedGetsNoCard)
{
	OpenSkirmish();
	// With no own group there is nothing to make cards from, yet the outcome still has to be
	// shown.
	Manager_Game::Instance()->m_GroupInfo_AllyMain = nullptr;
	ShowAs(BattleType::BattleFront, Fail);
	Steps("see Defeat\ngone ShipSlot");
}

TEST_F(BattleResults, TheLongestBarOfAPageFillsThreeQuartersOfItsRoom)
{
	OpenSkirmish();
	Unit(0).m_BattleLog->SetTorpedo_Hit(1000, false);
	Unit(1).m_BattleLog->SetTorpedo_Hit(3000, false);
	const Obj page = Hud().m_NormalResultUI->GetRoot()->Find("Standard/Detail/Torpedo_Info");
	auto width = [&](const std::string &row) { return page->Find(row + "/Bar01")->Layout()->GetWidth(); };
	// Measured before the result opens, because that is what changes the bars' widths.
	const float room = width("Ship00");
	ShowAs(BattleType::BattleFront, Success);
	// The longest bar gets the room divided by 1.3 and the others their share of it. In a room of
	// 390 the 3000 fill 300 and the 1000 fill 100, which is 390 / 3.9.
	EXPECT_NEAR(width("Ship00"), room / 3.9f, 0.5f);
	EXPECT_NEAR(width("Ship01"), room / 1.3f, 0.5f);
	// 3,000 of 4,000 is 75%. The page chosen under Detail is remembered over the visit to
	// Overview.
	Steps("reads ShipSlot_01/Info/Damage/Value '3,000 (75%)'\ntap Switch_Info/Detail\ntap Detail/Torpedo\n"
	      "tap Switch_Info/Overview\ngone Torpedo_Info\ntap Switch_Info/Detail\nreads Torpedo_Info/Ship01/Bar01/Value 3,000");
}

TEST_F(BattleResults, TheRankedScreenTellsPointsAndTiers)
{
	OpenSkirmish();
	BattlePvp &table = Tables().BattlePvp;
	PvpOpponentStatus &now = Player().PvpInfoData.Player;
	// A copy, because the player's own standing is overwritten through the reference above and is
	// put back at the end.
	const PvpOpponentStatus stored = now;
	PvpOpponentStatus &before = (Loading().PvpInfo_Ingame = std::make_shared<PvpInfo>())->Player;
	auto fight = [&](int from, int to) {
		StandAt(before, from);
		StandAt(now, to);
		ShowAs(BattleType::PVP, to > from ? Success : Fail);
	};

	table.Season = 3;
	fight(1220, 1253);
	// 1253 - 1220 is 33. Progress counts within the step of 100 points, so 1253 stands at 53.
	Steps("gone RankUp\nreads Rank/CurrentRank/Point '1,253 points'\nreads RankScoreDelta '33 points won'\n"
	      "reads Progress/Value '53 / 100 (1,253)'");
	// The loss crosses the border between two ranks, so the icons before and after have to differ.
	fight(1010, 985);
	Steps("gone Season/Rank\nreads PreviousRank/Point '1,010 points'\nreads RankScoreDelta '25 points lost'");
	EXPECT_NE(FindShown("PreviousRank/Icon")->Get<Image>()->GetSprite(),
	          FindShown("CurrentRank/Icon")->Get<Image>()->GetSprite());

	// The second win of the placement, which began on the row of 300 points.
	StandAt(now, 300);
	now.WinCount = 2;
	before.PlacementComplete = false;
	ShowAs(BattleType::PVP, Success);
	// During the placement wins count 100 points apiece: 300 + 2 x 100 is 500 now and 400 before
	// this win.
	Steps("reads PreviousRank/Point '400 points'\nreads CurrentRank/Point '500 points'\nreads RankScoreDelta '100 points won'");
	ShowAs(BattleType::PVP, Fail);
	Steps("gone RankUp\nreads CurrentRank/Point '300 points'\nreads RankScoreDelta '0 points won'");

	// Without a season the plain page comes up, and confirming it leads on to the standard result.
	table.Season = 0;
	fight(1220, 1253);
	Steps("gone Season\nreads Preseason/RankScore '1253 points'\ntap Pvp/Confirm\ngone Pvp\nsee Standard/Victory");
	now = stored;
}

TEST_F(BattleResults, AnEscortShowsItsThreeRewardsOrNone)
{
	OpenSkirmish();
	Record().BattleEscort_RewardType = {"Resource_001", "Unheard_Of", "EXP_Warship"};
	Record().BattleEscort_RewardCount = {1200, 2, 3};
	ShowAs(BattleType::Escort, Success);
	// An unknown reward leaves its slot without an icon and doesn't disturb the slots beside it.
	Steps("reads Slot01/Value 1,200\nsee Slot01/Icon\ngone Slot02/Icon");
	EXPECT_EQ(FindShown("Slot03/Icon")->Get<Image>()->GetSprite(), FindSprite("ui_general/Icon_EXP_Warship"));

	// Two kinds now stand against three counts, and no slot may be shown. An outcome still being
	// checked appears as a defeat.
	Record().BattleEscort_RewardType.pop_back();
	ShowAs(BattleType::Escort, Checking);
	Steps("see Escort/Defeat\ngone Slot01");
}

TEST_F(BattleResults, AFortressBattleStaysForItsMapAndOneOfNoModeLeaves)
{
	OpenSkirmish();
	ShowAs(BattleType::None, Success);
	Steps("gone Victory\nsee Pve/Confirm");

	ShowAs(BattleType::PVE, Success);
	Steps("see Pve/Victory\ntap Pve/Confirm\nsee FadeUI/Cover\nwithin 1.3 gone FadeUI/Cover");
	// The cover has come and gone, but the battle's scene is still loaded.
	EXPECT_EQ(Loading().m_SceneType, SceneType::Ingame);

	ShowAs(BattleType::None, Success);
	Steps("tap Pve/Confirm");
	// Without a mode the same button leaves for the main scene, which may take a while to load.
	EXPECT_TRUE(RunUntil([] { return Loading().m_SceneType == SceneType::Main; }, 60));
}
