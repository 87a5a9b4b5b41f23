/*
 * Drives the ship window and the dock view through a running lobby and checks what they show. The
 * fixture opens Formation and then the ship's information. A test changes the player's records or
 * the ship directly, makes the window draw itself again, and reads texts and objects back by their
 * path. Because the records are changed behind the window's back, nothing new can be expected on
 * it before that redraw.
 */
#include "lobby/ships/ship_window.h"

#include "facilities/command/fleet_ships.h"
#include "lobby/ships/dock_view.h"
#include "rules/items.h"
#include "tests/lobby/lobby_run.h"

namespace {

// On the first warship of the first fleet.
class ShipWindowRun : public LobbyRun {
protected:
	ShipWindowRun()
	{
		frame->LobbyButtonClick("Formation");
		Pass(0.5);
		Screen<FleetShips>()->Formation_ShipInfomation(1);
		Pass(0.3);
	}
	void OpenTab(const std::string &name) { window->Ship_TypeClick(window->Window()->Find("Group_Type/" + name)); }

	// Set before the constructor's body runs, so the window is looked up before the clicks that
	// open it.
	Handle<ShipWindow> window = Screen<ShipWindow>();
};

} // namespace

TEST_F(ShipWindowRun, ModsAddUpByTheirFirstLines)
{
	PossessionShip &ship = *frame->Current_ShipData;
	const Ref<ModernizationData> module = MakeModule(player.ModernizationStatusList[0]->Index, 1);
	module->ModList.clear();
	// The two Damage values become one row, 2 + 1.25 = 3.25, while the two Range values, of
	// opposite sign, keep a row each. Row 03 must therefore stay hidden.
	for(auto [type, value] : {std::pair{"Damage", 2.f}, {"Range", -0.5f}, {"Damage", 1.25f}, {"Range", 1.f}})
		module->ModList.push_back(std::make_shared<ModernizationModData>(false, 1, "MainGun", type, "Per_Multiply", value));
	AddModule(module);
	ship.ModernizationList = {module->InstanceId, "", "", "", ""};
	OpenTab("Modernization");

	const std::string rows = "Group_ShipInfomation/Group_Modernization/Group_ModEffect/Scroll View/Content/";
	EXPECT_EQ(TextOf(rows + "00/Text_Value"), "+3.25%");
	EXPECT_EQ(TextOf(rows + "01/Text_Value"), "-0.5%");
	EXPECT_EQ(TextOf(rows + "02/Text_Value"), "+1%");
	EXPECT_FALSE(IsShown(rows + "03"));
}

TEST_F(ShipWindowRun, FittingsThatWeakenHerCostBattleScore)
{
	const Ref<ModernizationData> module = MakeModule(player.ModernizationStatusList[0]->Index, 1);
	// Replaces the first mod and leaves the others that the module was made with.
	module->ModList[0] = std::make_shared<ModernizationModData>(false, 1, "MainGun", "Damage", "Per_Multiply", -90.f);
	AddModule(module);
	frame->Current_ShipData->ModernizationList = {module->InstanceId, "", "", "", ""};
	window->ShowAgain();
	const std::string difference = TextOf("Group_ShipInfomation/Group_Overview/Group_Status/Text_UpScore");
	// Tests the sign alone, so the weight of damage in the score may change.
	EXPECT_TRUE(difference.starts_with("(-")) << difference;
}

TEST_F(ShipWindowRun, FlagsMoveWithAChangeOfModel)
{
	DockView &dock = *Screen<DockView>();
	const std::string first = dock.ShipObj->GetName(), second = player.CamouflageStatusList.back()->ShipResourceIndex;
	const std::string flag = player.FlagStatusList.back()->ShipResourceIndex;
	auto piecesOn = [&](const std::string &model) { return frame->ShipContainer->Find(model + "/Flag/Pos1")->ChildCount(); };
	dock.Wear({.Model = first, .Flag = flag});
	dock.Wear({.Model = second, .Flag = flag});
	EXPECT_EQ(piecesOn(first), 0);
	EXPECT_EQ(piecesOn(second), 1);
	// Without a flag the model stays and its flag piece must go.
	dock.Wear({.Model = second});
	EXPECT_EQ(piecesOn(second), 0);
}

TEST_F(ShipWindowRun, HomeGivesTheDockViewUp)
{
	// Without this the checks after HomeButton would also pass for a camera that had never been
	// on.
	ASSERT_TRUE(frame->ShipContainer->Find("Render_Camera")->IsActive());
	frame->HomeButton();
	Pass(1);
	EXPECT_EQ(frame->CurrentWindow, "Lobby");
	EXPECT_FALSE(frame->ShipContainer->Find("Render_Camera")->IsActive());
	EXPECT_FALSE(frame->NavalBase->Find("InfoLight")->IsActive());
	EXPECT_TRUE(frame->NavalBase->Find("DockedShip/Directional Light")->IsActiveSelf());
}
