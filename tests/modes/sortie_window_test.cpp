// The sortie window where a journey would need many battles to get: out of range, out of supplies, before the lobby.

#include "engine/tree/tree.h"
#include "lobby/frame/manager_ui.h"
#include "modes/sortie/fleet_picker.h"
#include "modes/sortie/manager_battle.h"
#include "rules/fleet.h"
#include "rules/resources.h"
#include "tests/battle/control/battle_run.h"

namespace {

// Tells each scene for a frame.
struct Storyteller : Component, DialogDirector {
	std::vector<std::string> Told;
	// No frame has this number, so no scene is running before the first one is asked for.
	int Frame = -1;
	void DialogStart(const std::string &Index, bool) override
	{
		Told.push_back(Index);
		Frame = World::Get().Clock.Frame();
	}
	// True only in the frame in which a scene was started, so whoever waits for the end of a scene
	// goes on in the next one.
	bool IsDialog() const override { return World::Get().Clock.Frame() == Frame; }
	bool IsTutorialStart() const override { return false; }
	void ForcedDestroy() override {}
};

class SortieWindowTest : public BattleRun {
protected:
	static Manager_Battle &Window() { return *Manager_Battle::Instance(); }
	static Obj Chart(const std::string &path) { return Window().Find("Group_StageInfomation/" + path); }

	void OpenLobby()
	{
		Loading().SetFirstLoadingControl(0);
		// The instance is tested first because the loading screen is of interest only once the
		// lobby exists.
		ASSERT_TRUE(RunUntil([] { return Manager_UI::Instance() && Loading().LoadingEndCheck(); }, 60));
		Manager_UI::Instance()->LobbyButtonClick("Battle");
		Pass(1);
	}
	// On stage 2-8, whose route is replaced by these nodes; none has a battle.
	void Depart(const std::vector<const char *> &types, int range)
	{
		// A case that needs the lobby earlier, to put its own director in place, opens it itself
		// and isn't given a second one.
		if(!Manager_UI::Instance())
			OpenLobby();
		Window().Battle_FrontlineClick();
		Pass(1);
		// A reference into the chosen front, so the route is changed in place. It has to be done
		// after the front is chosen and before the stage's chart is opened.
		Records<O_BattleFront_Path> &route = Window().CurrentBattleFrontInfo->NormalPath;
		route.clear();
		for(const char *type : types) {
			O_BattleFront_Path &node = *route.emplace_back(std::make_shared<O_BattleFront_Path>());
			node.Number = int(route.size()) - 1;
			node.Type = type;
			// The node is already counted in size(), so the last one gets no successor. Three
			// types give 0 to 1, 1 to 2, and an end at 2.
			if(route.size() < types.size())
				node.NextNumber = {node.Number + 1};
		}
		Window().Battle_FrontlineStageInfomationClick();
		Pass(1);
		Window().SetSelectFleetNum(0);
		Window().Battle_FrontlineStageInfomationRefresh();
		// Set last, so that neither the choice of the fleet nor the refresh can overwrite it.
		Window().CurrentOR = range;
	}
	// Sails until the routine has ended, for whatever reason, and returns the node where the fleet
	// lies. EXPECT is used because an ASSERT can't stand in a function that returns a value.
	int Sail()
	{
		Window().Battle_SailStart();
		EXPECT_TRUE(RunUntil([] { return !Window().SailRoutine; }));
		return Window().CurPath->Number;
	}
	// Each call also checks that the alert and the active sail button exclude each other.
	static bool IsStranded()
	{
		const bool alert = Chart("Image_Alert")->IsActive();
		EXPECT_EQ(Chart("Group_Sail/Image_Active")->IsActive(), !alert);
		return alert;
	}
};

TEST_F(SortieWindowTest, AFleetOutOfRangeGoesOnAfterAResupplyOrAnExchange)
{
	// A range of 1 carries the fleet from node 0 to node 1, where supplies can be had. Sailing
	// again without range leaves her there.
	Depart({"Empty", "Replenishment", "ReplaceSquadron", "Destination"}, 1);
	EXPECT_EQ(Sail(), 1);
	EXPECT_TRUE(IsStranded());
	EXPECT_EQ(Sail(), 1);
	const int supplies = ResourceCount("Resource_103");
	Window().Battle_FrontlineReplenishmentClick();
	EXPECT_EQ(ResourceCount("Resource_103"), supplies - StaticFunction::FleetTotalMaterial(0));
	EXPECT_FALSE(IsStranded());

	// The resupply's range is cut to a single step, so that she stops at node 2, where fleets are
	// exchanged.
	Window().CurrentOR = 1;
	EXPECT_EQ(Sail(), 2);
	EXPECT_TRUE(IsStranded());
	Window().Battle_FrontlineReplaceFleetClick();
	Window().SelectFleetConfirm(); // the fleet that is out can't relieve herself
	EXPECT_TRUE(IsStranded());
	Window().Find<FleetPicker>("Popup_FleetSelect")
	        ->SelectFleetClick(Window().Find("Popup_FleetSelect/Image_Popup/Group_FleetList/01"));
	Window().SelectFleetConfirm();
	EXPECT_FALSE(IsStranded());
	EXPECT_EQ(Sail(), 3);
	// The destination has no successor, so another order to sail changes nothing.
	EXPECT_EQ(Sail(), 3);
}

TEST_F(SortieWindowTest, TheLegendIsFoldedEvenWhenThePlayerGoesHomeMeanwhile)
{
	OpenLobby();
	Window().Battle_FrontlineClick();
	Pass(1);
	Window().Battle_FrontlineStageInfomationClick();
	Pass(1);
	const Obj legend = Chart("Group_RouteInfo");
	Manager_UI::Instance()->HomeButton();
	// Only a moment passes, so the legend is asked to open while the window is still being left.
	Pass(0.1);
	Window().Battle_RouteInfoOpen(legend);
	Pass(1);
	EXPECT_FALSE(Window().RT_Battle->IsActive());
	EXPECT_EQ(Window().RouteInfoState, Manager_Battle::Fold::Closed);
	// A width of zero is the folded state, and it must agree with RouteInfoState.
	EXPECT_EQ(legend->Find("Image_RouteInfo")->GetLocalScale(), Vec3(0, 1, 1));
}

TEST_F(SortieWindowTest, AFleetOnAShortcutSailsForSuppliesToo)
{
	Depart({"Empty", "Destination"}, 5);
	const int own = StaticFunction::FleetTotalMaterial(0), other = StaticFunction::FleetTotalMaterial(1);
	// If the second fleet cost nothing, the sum below would hold even when she was left out.
	ASSERT_GT(other, 0);
	Window().ShortcutFleetNum = {1};
	EXPECT_EQ(Window().DepartureCost(0), own + other);
}

TEST_F(SortieWindowTest, TheStoryIsAskedForItsScenes)
{
	OpenLobby(); // it brings a director, whose place the listener takes
	const Handle<Storyteller> story = Manager_Playfab::Instance()->GetObject().Add<Storyteller>();
	DialogDirector::Announce(story.get());
	Depart({"Empty", "Empty", "Destination"}, 5);
	Sail();
	EXPECT_EQ(story->Told, (std::vector<std::string>{"02080001", "02080003", "02080102"}));
	// The same route on Hard must add no scene, hence still three at the end.
	Window().BF_Difficulty = DifficultyType::Hard;
	Sail();
	EXPECT_EQ(story->Told.size(), 3u);
}

TEST_F(SortieWindowTest, TheFirstSortieSailsWithoutALobbyOrAFleet)
{
	// The window's card stands alone here: no OpenLobby(), and no fleet is chosen.
	BuildCard("scenes/main/cards/sortie/window");
	Window().BattleTutorial();
	EXPECT_TRUE(Chart("Group_Sail/Image_Inactive")->IsActive());
	EXPECT_EQ(Sail(), 1);
	EXPECT_EQ(Sail(), 2);
	EXPECT_TRUE(Record().LevelCustom);
	Begin();
	EXPECT_FALSE(Window().Find("Image_BG")->IsActive());
}

TEST_F(SortieWindowTest, TheFoggySeaPassesOverAFleetThatCannotBeSupplied)
{
	OpenLobby();
	Window().Battle_BermudaClick();
	Pass(1);
	const int dear = StaticFunction::FleetTotalMaterial(0), cheap = StaticFunction::FleetTotalMaterial(1);
	Window().BermudaFleetList = {0, 1};
	// Enough for fleet 0 but not for both, and the run doesn't start. With the sum of both it
	// does.
	ResourceStack("Resource_103").Count = dear;
	Window().Battle_BermudaStart();
	EXPECT_FALSE(Window().BermudaTimerRoutine);
	ResourceStack("Resource_103").Count = dear + cheap;
	Window().Battle_BermudaStart();

	// Each wins the last battle that her range allows.
	for(int fleet : {0, 1}) {
		Begin();
		EXPECT_EQ(Record().FleetNum, fleet);
		// With no range left, the next victory ends this fleet's turn and CurrentFleetSequence
		// moves on to the other.
		Window().CurrentBermudaFleetOR = 0;
		SinkGroup(1);
		ASSERT_TRUE(RunUntil([&] { return Window().CurrentFleetSequence > fleet; }));
		// Holds after the first fleet as well, so by then the supplies of both have been taken.
		EXPECT_EQ(ResourceCount("Resource_103"), 0);
	}
	EXPECT_TRUE(Window().isBermudaEnd);
	EXPECT_EQ(Record().BattleCount, 2);
}

} // namespace
