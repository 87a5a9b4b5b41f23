// The accounts that players and developers start from hold together.

#include <gtest/gtest.h>

#include <set>

#include "services/embedded/title_content.h"
#include "services/player_data.h"
#include "tests/content/delivered.h"

namespace {

class AccountsTest : public testing::TestWithParam<const char *> {
protected:
	AccountsTest()
	{
		// Keys that FindRecord does not know are passed over, and a record that the sample lacks
		// keeps its default. The tests then see the account as it was stored.
		for(const auto &[key, json] : ReadSample(GetParam()).Records)
			if(const StoredRecord *record = FindRecord(key))
				ReadRecord(*record, m_All.Player, json);
	}

	template<class T>
	bool Owns(const Records<T> &list, const std::string &id)
	{
		// An empty id or "0" marks a free place and passes; anything else must be found in the
		// list.
		return id.empty() || id == "0" || FindInstance(list, id);
	}

	Delivered m_All;
	PlayerRecords &P = m_All.Player;
};

TEST_P(AccountsTest, WhatIsOwnedIsKnownAndFitsTogether)
{
	const GameTables &tables = m_All.Tables;
	for(const auto &material : P.MaterialList)
		EXPECT_TRUE(FindIndex(tables.MaterialStatusList, material->Index)) << material->Index;
	// Shared by both lists, so a carrier may not have the id of a ship either.
	std::set<std::string> ids;
	for(const auto *ships : {&P.ShipList, &P.CarrierList})
		for(const auto &ship : *ships) {
			EXPECT_TRUE(ids.insert(ship->InstanceId).second) << ship->InstanceId;
			EXPECT_TRUE(FindIndex(tables.ShipSpecStatusList, ship->Index)) << ship->Index;
			for(const std::string &crew : ship->CrewList)
				EXPECT_TRUE(Owns(P.CrewList, crew)) << ship->Index;
			std::set<std::string> kinds;
			for(const std::string &part : ship->EquipList) {
				// A carrier's equipment is not looked for among the parts, so she is let through
				// here.
				EXPECT_TRUE(ship->Category == "CV" || Owns(P.PartList, part)) << ship->Index;
				const auto &owned = FindInstance(P.PartList, part);
				// Nothing is found for a free place, and the check stops before it reads the
				// category. Two parts of the same category on one ship fail, because the second
				// insert finds the first.
				EXPECT_TRUE(!owned || kinds.insert(owned->Category).second) << ship->Index << " has two of a kind: " << part;
			}
			EXPECT_EQ(ship->CustomTactics.Index, "Custom") << ship->Index;
			// Pairs of references, so neither names nor tables are copied. Each name is sought in
			// its own table, and an empty one means nothing is worn.
			const std::pair<const std::string &, const Records<CamouflageStatus> &> worn[] = {
			        {ship->EquipCamouflage, tables.CamouflageStatusList},
			        {ship->EquipSignal, tables.SignalStatusList},
			        {ship->EquipFlag, tables.FlagStatusList}};
			for(const auto &[index, list] : worn)
				EXPECT_TRUE(index.empty() || FindIndex(list, index)) << ship->Index << ": " << index;
			O_CalculateShip calculated;
			calculated.SetData(ship);
			EXPECT_GT(calculated.GetShipBattleScore(), 0) << ship->Index;
		}
	for(const auto &part : P.PartList) {
		// The link is checked from the other side too: the ship a part names must exist among the
		// ships, not the carriers.
		EXPECT_TRUE(Owns(P.ShipList, part->EquipShipID) && FindIndex(tables.PartStatusList, part->Index)) << part->Index;
		EXPECT_TRUE(part->Level >= 1 && part->Level <= 10) << part->Index;
	}
	for(const auto &crew : P.CrewList)
		EXPECT_TRUE(Owns(P.ShipList, crew->EquipShipID) && FindIndex(tables.CrewStatusList, crew->Index)) << crew->Index;
}

// The formation has nine columns and seven rows. A ship's place is that of her bow; the longer she is, the more
// columns lie behind it.
TEST_P(AccountsTest, FleetsHoldShipsInPlacesOfTheirOwn)
{
	constexpr int kColumns = 9, kRows = 7;
	if(P.BuildingData.NavalCommandData.Level == 0)
		return; // not converted yet: there is no port
	const std::vector<int> &limit = m_All.Tables.BuildingStatus.NavalCommandStatus.FleetLimit;
	// The limit is looked up by the port's level. More fleets than it allows may be stored, but
	// not fewer.
	EXPECT_GE(int(P.FleetDataList.size()), limit.at(size_t(P.BuildingData.NavalCommandData.Level)));
	for(size_t number = 0; number < P.FleetDataList.size(); ++number) {
		const FleetData &fleet = *P.FleetDataList[number];
		// Made anew for each fleet, since places are only shared within one formation.
		std::set<std::pair<int, int>> places;
		ASSERT_EQ(fleet.ShipList.size(), size_t(FleetData::kSlots));
		for(size_t slot = 0; slot < fleet.ShipList.size(); ++slot) {
			if(fleet.ShipList[slot] == "0")
				continue;
			// Slot 0 belongs to the carrier and is looked up in her own list. The assertion guards
			// the reads through the pointer that follow.
			const auto &ship = FindInstance(slot == 0 ? P.CarrierList : P.ShipList, fleet.ShipList[slot]);
			ASSERT_TRUE(ship) << fleet.ShipList[slot];
			// Ships count their fleets from 1, while the list counts from 0.
			EXPECT_EQ(ship->Fleet, int(number) + 1);
			const std::string &type = ship->Category;
			int bow = fleet.ShipPosition_X[slot], row = fleet.ShipPosition_Y[slot];
			int length = type == "CV" ? 5 : type == "BB" ? 4 : type == "DD" ? 2 : 3;
			// The stern lies in column bow - length + 1, which must not be below 0. A battleship
			// of 4 with her bow in column 3 fills 3 to 0 and passes with 3 - 4 = -1; with her bow
			// in column 2 she would stick out.
			EXPECT_TRUE(bow < kColumns && bow - length >= -1 && row >= 0 && row < kRows) << ship->Index;
			// Walks from bow to stern; a column that another ship of the fleet already holds makes
			// emplace fail.
			for(int column = bow; column > bow - length; column--)
				EXPECT_TRUE(places.emplace(column, row).second) << ship->Index;
		}
	}
}

// Runs both tests above once for each of the six samples.
INSTANTIATE_TEST_SUITE_P(Samples, AccountsTest, testing::Values("new", "old", "terms", "leaving", "veteran", "captain"));

// Pins down the feature each of these samples is there for. A sample that lost it would still pass
// the tests above, and its case would no longer be covered.
TEST(SampleAccounts, EachShowsItsCase)
{
	EXPECT_TRUE(ReadSample("new").Name.empty());
	EXPECT_FALSE(ReadSample("old").Records.Contains("BuildingData"));
	EXPECT_FALSE(ReadSample("terms").Records.Contains("Terms"));
	EXPECT_TRUE(FromJson<AccountInfo>(ReadSample("leaving").Records.Get("AccountInfo")).DeletePropose);
	EXPECT_EQ(FromJson<Records<FleetData>>(ReadSample("veteran").Records.Get("FleetDataList")).size(), 10u);
}

} // namespace
