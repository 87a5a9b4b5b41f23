// What prices ask for, and what is to be had for them.

#include <gtest/gtest.h>

#include <set>

#include "rules/fitting.h"
#include "rules/items.h"
#include "specs/ship_spec.h"
#include "tests/content/delivered.h"

namespace {

// Holds the delivered tables against what players need from them: whatever a price names must stay
// on offer, and each mod must raise the stat that it is for. The first test only gathers names
// into two sets and compares them. The second builds modules with the rules' own functions and
// measures ships before and after a buff. Both read through T, a reference into m_All, which
// therefore has to be declared first.
class GoodsTest : public testing::Test {
protected:
	Delivered m_All;
	const GameTables &T = m_All.Tables;
};

TEST_F(GoodsTest, WhatAPriceAsksForCanBeHadAgainAndAgain)
{
	std::set<std::string> asked, offered;
	for(const auto &research : T.BuildingStatus.LabStatus.AircraftResearchStatusList)
		asked.insert(research->ResourceIndex.begin(), research->ResourceIndex.end());
	for(const auto &commander : T.CommanderStatusList)
		asked.insert(commander->UnlockResource);
	for(const auto &emblem : T.PlayerEmblemStatusList)
		asked.insert(emblem->ResourceIndex);
	for(const auto *wears : {&T.CamouflageStatusList, &T.FlagStatusList, &T.SignalStatusList})
		for(const auto &wear : *wears)
			asked.insert(wear->ResourceIndex);
	for(const auto &material : T.MaterialStatusList)
		if(material->Interaction != "Useable")
			asked.insert(material->Interaction); // a box asks for its key
	// Rows that ask for nothing leave an empty name, which is no good to look for.
	asked.erase("");

	for(const auto &quest : T.QuestStatusList)
		offered.insert(quest->RewardIndex.begin(), quest->RewardIndex.end());
	// Only packages without a purchase limit count as a lasting source; a limited one can be
	// bought out.
	for(const auto &package : T.StorePackageStatusList)
		if(package->PurchaseLimitCount == 0)
			offered.insert(package->BaseComponentIndex.begin(), package->BaseComponentIndex.end());

	// Proves that the lists were read at all, since the loop below would pass over an empty set.
	EXPECT_TRUE(asked.contains("Resource_401"));
	for(const std::string &good : asked)
		EXPECT_TRUE(offered.contains(good)) << good << " runs out for good";
}

// What a mod is made from may be of any class.
TEST_F(GoodsTest, EveryModChangesEachShipThatHasItsStat)
{
	const Ref<ModernizationData> wearer = MakeModule(T.ModernizationStatusList[0]->Index, 1);
	AddModule(wearer);
	for(const auto &row : T.ModernizationStatusList) {
		const Ref<ModernizationData> consumed = MakeModule(row->Index, 1);
		AddModule(consumed);
		// Slot 0 is taken again by each row. A refusal has to end the test, because the slot is
		// read on the next line.
		ASSERT_TRUE(ChangeMod(wearer->InstanceId, 0, consumed->InstanceId));
		const ModernizationModData &mod = *wearer->ModList[0];
		for(const auto &entry : T.ShipSpecStatusList)
			for(int level : {50, 100}) {
				// A new ship for each measure, so that buffs of earlier rows don't add up.
				O_ShipSpecStatus ship = *O_CalculateShip().SetShipSpecOrigin(entry->Index, level, 1);
				const float before = ship.GetStatus(mod.Category, mod.Type);
				// A stat of 0 means that the ship lacks it, and then a mod has nothing to raise.
				if(!entry->Dictionary || before == 0)
					continue;
				LayerOrigin origin;
				ship.SetBuffStatus(mod.Category, mod.Type, mod.ValueType, mod.Value, origin);
				EXPECT_GT(ship.GetStatus(mod.Category, mod.Type), before)
				        << row->Index << " on " << entry->Index << " at level " << level;
			}
	}
}

} // namespace
