// The equipment's popups where a journey can't look: the window path, the waiting writes, the cells of a list.

#include "backend/answer_views.h"
#include "core/records/lookup.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"
#include "lobby/equipment/carrier_build.h"
#include "lobby/equipment/crew_popup.h"
#include "lobby/equipment/module_popup.h"
#include "lobby/equipment/part_popup.h"
#include "lobby/equipment/ship_presentation.h"
#include "lobby/equipment/ship_slots.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/ship_window.h"
#include "rules/fitting.h"
#include "rules/growth.h"
#include "rules/items.h"
#include "tests/lobby/lobby_run.h"

namespace {

// Every test here starts with the port window open, since the popups under test open over it and
// several tests expect the path to lead back to Lobby_Port.
class EquipmentPopups : public LobbyRun {
protected:
	EquipmentPopups() { frame->WindowChange(true, "Port", true); }

	// Her window is open on its equipment, and she has a part in her first slot.
	PossessionShip &OpenFittedShip()
	{
		// An EquipList entry of "0" is an empty slot. The result is dereferenced unchecked, so the
		// account must own a ship with its first slot filled.
		const auto ship = *std::ranges::find_if(player.ShipList, [](const auto &each) { return each->EquipList[0] != "0"; });
		Screen<ItemLists>()->ShipSorting();
		Screen<ShipWindow>()->Ship_ShipClick(ship);
		Tap("Group_ShipInfomation/Group_Type/Equipment");
		return *ship;
	}
	void Tap(const std::string &path)
	{
		// Time passes on both sides of the click, so that a popup opened by the previous step has
		// settled and whatever this click starts has run before the test looks.
		Pass(0.3);
		frame->Find<Button>(path)->Click();
		Pass(0.3);
	}
	long Waiting(WriteKind kind) const
	{
		return std::ranges::count_if(player.SendDataList, [&](const auto &write) { return kind.Matches(*write); });
	}
};

} // namespace

TEST_F(EquipmentPopups, AReplacementLeavesOneWriteAndNoTypeTaken)
{
	PossessionShip &ship = OpenFittedShip();
	// The second round replaces the part that the first one put on, so two changes are made before
	// the queue is counted.
	for(int round = 0; round < 2; round++) {
		const std::string before = ship.EquipList[0];
		Screen<PartSlots>()->Ship_PartChange(0);
		// The records stand apart while the choice is open, and must be back together once the
		// last popup has closed.
		EXPECT_TRUE(RecordsApart::Any());
		Screen<ItemLists>()->PartSorting_Sort(round == 0);
		Tap("Popup_ShipEquipList/Image_Popup/ScrollView/Content/000");
		Tap("Popup_ShipEquipList/Image_Popup/Image_Active");
		Tap("Popup_PartCompare/Image_Popup/Confirm");
		EXPECT_NE(ship.EquipList[0], before);
		EXPECT_NE(ship.EquipList[0], "0");
	}
	EXPECT_EQ(frame->CurrentWindow, "Lobby_Port_ShipInfomation");
	EXPECT_TRUE(frame->Ship_EquipItemType.empty());
	EXPECT_FALSE(RecordsApart::Any());
	// Two replacements leave one write, and it carries the slots as they are after the second, so
	// the first is not sent separately.
	EXPECT_EQ(Waiting(kPartChangeWrite), 1);
	EXPECT_TRUE(WaitingWrite(kPartChangeWrite, {{"TargetList", ship.EquipList}}));
}

TEST_F(EquipmentPopups, APartGrowsBesideAChosenSlotThatWasEmptied)
{
	PossessionShip &ship = OpenFittedShip();
	// The part is looked up before the release, because afterwards the slot no longer holds its
	// id.
	const Ref<PossessionPart> part = FindInstance(player.PartList, ship.EquipList[0]);
	Screen<PartSlots>()->Ship_PartRelease(0);
	Screen<PartPopup>()->Part_PartClick(part);
	Screen<PartPopup>()->Part_ImprovementConfirm();
	// The improvement redraws the ship's window with slot 0 still chosen but empty, so there is no
	// part whose effects could be listed.
	EXPECT_FALSE(IsShown("Group_ShipInfomation/Group_Equipment/Group_Part/Group_Effect"));
	EXPECT_EQ(Waiting(kPartImproveWrite), 1);
}

TEST_F(EquipmentPopups, MealsOfOneFoodShareAWriteAndAStrangerIsOnlyRead)
{
	CrewPopup &popup = *Screen<CrewPopup>();
	popup.Crew_CrewPopupRefresh(player.CrewList[0]);
	Tap("Popup_CrewInfomation/Image_Popup/Group_Type/Proficiency");
	// Food 1 is given three times and food 2 once. Meals merge by food even with another food in
	// between, which makes two writes, one of them with a Count of 3.
	for(int food : {1, 2, 1, 1})
		popup.Crew_LevelUpResourceClick(food);
	EXPECT_EQ(Waiting(kCrewFoodWrite), 2);
	EXPECT_TRUE(WaitingWrite(kCrewFoodWrite, {{"ResourceIndex", "Resource_303"}, {"Count", 3}}));

	// This crew is never added to player.CrewList, so the popup has a record to show but nothing
	// owned to raise or lock.
	const auto stranger = std::make_shared<PossessionCrew>();
	stranger->Index = "Crew_003";
	popup.Crew_CrewPopupRefresh(stranger);
	Tap("Popup_CrewInfomation/Image_Popup/Group_Type/Proficiency");
	EXPECT_FALSE(IsShown("Popup_CrewInfomation/Image_Popup/Group_Exp"));
	EXPECT_FALSE(IsShown("Popup_CrewInfomation/Image_Popup/Lock"));
	EXPECT_EQ(frame->CurrentWindow, "Lobby_Port_CrewInfomation");
}

TEST_F(EquipmentPopups, ADiscardAsksFirstAndClosesBothWindows)
{
	const size_t modules = player.ModernizationList.size();
	Screen<ModulePopup>()->Modernization_Click(player.ModernizationList[0]);
	Tap("Popup_ModernizationInfomation/Image_Popup/Group_Overview/Group_Discard/Image_Active");
	// The first tap only opens the question; the module goes when Confirm is tapped.
	EXPECT_EQ(player.ModernizationList.size(), modules);
	Tap("Popup_ModernizationDiscard/Image_Popup/Confirm");
	EXPECT_EQ(player.ModernizationList.size(), modules - 1);
	EXPECT_EQ(frame->CurrentWindow, "Lobby_Port");
	EXPECT_FALSE(IsShown("Popup_ModernizationInfomation"));
	EXPECT_FALSE(frame->IsInputLocked());
}

TEST_F(EquipmentPopups, APresentationShowsItsOwnShipsAndNoOthers)
{
	ShipPresentation &presentation = *Screen<ShipPresentation>();
	// A ship that comes from the store starts no presentation, while the same kind of list from
	// the dockyard or the carrier build does.
	ReceivedView::Run({{player.ShipList[0]}, {}, {}, {}}, "Store");
	EXPECT_FALSE(presentation.IsRunning());

	ReceivedView::Run({{player.ShipList[1], player.CarrierList[0]}, {}, {}, {}}, "DockyardDaily");
	// The ship and the carrier are shown one after the other, and each has its own sign of grade:
	// stars for the ship, a tier for the carrier.
	for(const char *grade : {"Group_Star", "Text_Tier"}) {
		ASSERT_TRUE(presentation.IsRunning());
		presentation.ShipPresentationSkip();
		Pass(1.5);
		EXPECT_TRUE(IsShown(std::string("Popup_ShipPresentation/") + grade));
		// Back is pressed before each close, yet the second round must still find the presentation
		// running, so the two presses together may use up only one item.
		frame->BackButton();
		Tap("Popup_ShipPresentation/Image_Close");
	}
	EXPECT_FALSE(presentation.IsRunning());
	EXPECT_EQ(frame->CurrentWindow, "Lobby_Port");
	EXPECT_TRUE(frame->NavalBase->IsActive());
}

TEST_F(EquipmentPopups, ACarrierThatArrivesDuringTheWayBackShortensThePathOnce)
{
	Screen<CarrierBuild>()->CarrierBuild_DetailRefresh("Carrier_us_Ranger");
	Pass(0.3);
	frame->BackButton();
	// No time passes between the back button and the arrival, so the presentation starts while the
	// window is still closing. The path must lose one step, ending at Lobby_Port and not at Lobby.
	ReceivedView::Run({{player.CarrierList[0]}, {}, {}, {}}, "CarrierBuild");
	Pass(0.5);
	EXPECT_EQ(frame->CurrentWindow, "Lobby_Port");
	EXPECT_TRUE(IsShown("Popup_ShipPresentation"));
}

TEST_F(EquipmentPopups, ThreeHundredPartsScrollThroughAScreenfulOfCells)
{
	for(int i = 0; i < 300; i++)
		AddPart(MakePart("Armor_001", 1, m_Now));
	Screen<PartPopup>()->Part_PartClick(player.PartList[0]);
	Screen<PartPopup>()->Part_LevelUpResourceSetting();
	const Handle<RecyclingList> list = frame->Find<RecyclingList>("Popup_PartLevelUpSelect/Image_Popup/ScrollView");
	// A frame has to pass after the move before the children are counted, because the list hands
	// out its cells as it updates.
	auto scrollTo = [&](float position) {
		list->SetNormalisedPosition({0, position});
		Pass(kFrame);
		return list->Find("Content")->ChildCount();
	};
	// Position 1 is the top of the list and 0 its end. The top alone may show fewer cells than a
	// place between two rows, so the largest count over the first small steps becomes the limit
	// for the rest.
	auto screenful = scrollTo(1);
	for(float position = 1; position > 0.96f; position -= 0.003f) // until a row is cut at either edge
		screenful = std::max(screenful, scrollTo(position));
	EXPECT_LE(int(screenful), 24);
	for(float position = 0.95f; position > 0; position -= 0.031f)
		EXPECT_LE(scrollTo(position), screenful);
	scrollTo(0);
	// The last part has a cell once the list stands at its end, so the few cells do reach all the
	// entries.
	EXPECT_TRUE(list->GetCell(list->GetCount() - 1));
}
