/*
 * Checks how a ship is raised in completeness, dressed and given orders, on an account with two
 * cruisers of the same type and small hand-made tables. Each rule function returns whether it
 * acted, and the tests read the cost and the effect from the ship and the player. Refusals are
 * mostly tried before the success, so that a refusal which took resources or changed the ship
 * would spoil the numbers that follow.
 */
#include "rules/ship.h"

#include <gtest/gtest.h>

#include "rules/items.h"
#include "rules/resources.h"
#include "rules/tactics.h"
#include "tests/specs/account.h"

namespace {

const DateTime kNow = DateTime::Of(2026, 5, 1, 22);

struct OneShip : testing::Test, TestAccount {
	Ref<PossessionShip> ship, sister;

	OneShip()
	{
		AddType("Cruiser", "CL");
		AddType("Carrier", "CV");
		ship = MakeShip("Cruiser");
		sister = MakeShip("Cruiser");
		::AddShip(sister);
		::AddShip(ship);
		// There is one price row for each step below the top. Only the third of the five prices
		// grows with the step, and it is the one the cruiser pays, so a price read from another
		// column would show in the sum.
		for(int step = 1; step < kTopCompleteness; step++)
			Add(tables.ShipTable.CompletenessResource, {std::to_string(step), {1, 2, 10 * step, 4, 5}});
	}
	// An empty shipIndex offers the item to ships of any type, and an empty currency means that it
	// can't be bought.
	void Offer(Records<CamouflageStatus> &table, const char *index, const char *shipIndex = "", const char *currency = "Paint")
	{
		CamouflageStatus &item = Add(table, {});
		item.Index = index;
		item.ShipIndex = shipIndex;
		item.ResourceIndex = currency;
		item.Price = 10;
	}
};

} // namespace

TEST_F(OneShip, ReportsRaiseHerAtTheirPriceAndOpenSlots)
{
	// The first step costs 10, so 9 is one short.
	ResourceStack("Resource_201").Count = 9;
	EXPECT_FALSE(RaiseCompleteness(ship, "Resource_201", kNow));
	ResourceStack("Resource_201").Count = 1000;
	// The pairs are the part and crew slots after each of the four steps. The first step opens no
	// second crew slot; the second one does.
	for(auto [parts, crews] : {std::pair{2, 1}, {2, 2}, {3, 2}, {4, 2}}) {
		ASSERT_TRUE(RaiseCompleteness(ship, "Resource_201", kNow));
		EXPECT_EQ(std::pair(ship->EquipMax, ship->CrewMax), std::pair(parts, crews));
	}
	EXPECT_FALSE(RaiseCompleteness(ship, "Resource_201", kNow));
	// The four steps cost 10 + 20 + 30 + 40 = 100, and the refused fifth takes nothing.
	EXPECT_EQ(ResourceCount("Resource_201"), 900);
	EXPECT_EQ(player.AnalyticsStatus["ShipCompletenessCount"], 4);
	EXPECT_EQ(player.AnalyticsStatus["ShipCompletenessCount(3)"], 1);
}

TEST_F(OneShip, OnlyASpareSisterIsGivenUpAndHerModulesComeFree)
{
	AddType("Other", "CL");
	// The same class, CL, is not enough: the ship given up must be of the same type.
	EXPECT_FALSE(RaiseCompleteness(ship, AddShip("Other")->InstanceId, kNow));
	EXPECT_FALSE(RaiseCompleteness(ship, ship->InstanceId, kNow));
	sister->isLock = true;
	EXPECT_FALSE(RaiseCompleteness(ship, sister->InstanceId, kNow));
	sister->isLock = false;
	// A sister in a dock for overhaul can't be given up. Emptying the slot further down releases
	// her again.
	DockyardSlotData &dock = Add(player.BuildingData.DockyardData.SlotDataList, {});
	dock.Type = "Overhaul";
	dock.Index = sister->InstanceId;
	EXPECT_FALSE(RaiseCompleteness(ship, sister->InstanceId, kNow));
	dock = {};

	ModernizationData &module = Add(player.ModernizationList, {});
	module.EquipShipId = sister->InstanceId;
	ASSERT_TRUE(RaiseCompleteness(FindShip(ship->InstanceId), sister->InstanceId, kNow));
	EXPECT_EQ(ship->Completeness, 2);
	EXPECT_FALSE(FindShip(sister->InstanceId));
	// The module outlives the ship that carried it and is only unfitted. An id left here would
	// point to a ship that no longer exists.
	EXPECT_EQ(module.EquipShipId, "");
}

TEST_F(OneShip, DressIsBoughtOnceForHerKind)
{
	Offer(tables.CamouflageStatusList, "Default", "", "");
	Offer(tables.CamouflageStatusList, "Stripes", "Cruiser");
	Offer(tables.CamouflageStatusList, "DeckPaint", "Carrier");
	Offer(tables.FlagStatusList, "Ensign");
	// Each item costs 10, so 25 pays for two, and only if the refused purchases take nothing.
	ResourceStack("Paint").Count = 25;
	EXPECT_FALSE(WearDress(ship, "Camouflage", "Stripes"));
	EXPECT_FALSE(BuyDress("Cruiser", "DeckPaint", kNow));
	EXPECT_FALSE(BuyDress("Cruiser", "Default", kNow));
	EXPECT_TRUE(BuyDress("Cruiser", "Stripes", kNow));
	EXPECT_FALSE(BuyDress("Cruiser", "Stripes", kNow));
	EXPECT_TRUE(BuyDress("Carrier", "Ensign", kNow));
	EXPECT_FALSE(BuyDress("Cruiser", "Ensign", kNow)) << "five are left";
	// The list of a type begins with three entries that nobody bought; a purchase is added behind
	// them.
	EXPECT_EQ(player.CamouflageDataList[0]->CamouflageList,
	          (std::vector<std::string>{"Default", "1_Signal_00", "1_Flag_00", "Stripes"}));

	// An item is worn only in its own category, even when it is owned.
	EXPECT_FALSE(WearDress(sister, "Flag", "Stripes"));
	// What was bought belongs to the type, so the sister wears it without another payment, while
	// the first ship keeps what she had on.
	EXPECT_TRUE(WearDress(sister, "Camouflage", "Stripes"));
	EXPECT_EQ(sister->EquipCamouflage, "Stripes");
	EXPECT_EQ(ship->EquipCamouflage, "Default");
}

TEST_F(OneShip, OrdersAreKnownCodesAndPresetsOfHerKind)
{
	for(const char *category : {"Warship", "Squadron"})
		Add(tables.TacticsStatusList, TacticsStatus(category)).Index = category;
	OwnedTactics owner(*ship);
	// A preset for squadrons is refused for a ship that takes those for warships.
	EXPECT_FALSE(owner.Apply("Squadron"));
	EXPECT_TRUE(owner.Apply("Warship"));

	TacticsStatus orders;
	EXPECT_TRUE(owner.SetCustom(orders));
	EXPECT_EQ(ship->CustomTactics.Index, "Custom");
	// One unknown code is enough to refuse the whole order, although BB is known.
	orders.Shiptype = {"BB", "Whale"};
	EXPECT_FALSE(owner.SetCustom(orders));
	orders.Shiptype = {"BB", "CV", "CL", "DD", "Equal"};
	EXPECT_FALSE(owner.SetCustom(orders));
}

TEST_F(OneShip, ACarrierWithoutOrdersGetsThoseOfTheReset)
{
	const Ref<PossessionShip> carrier = MakeShip("Carrier");
	carrier->CustomTactics = TacticsStatus("Warship");
	// This carrier has no entry in CVTacticsDataList yet, so Of gives the values of a reset. The
	// entry appears once the orders are changed.
	const CarrierTactics orders = CarrierTactics::Of(*carrier);
	EXPECT_EQ(orders.Ship.Distance, "Distance3");
	ASSERT_TRUE(ChangeCarrierTactics(*carrier, orders));
	EXPECT_EQ(player.CVTacticsDataList.at(0)->FighterTarget, std::vector<std::string>{"Irrelevant"});
}
