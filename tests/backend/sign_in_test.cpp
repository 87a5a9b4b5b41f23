#include "core/records/lookup.h"
#include "tests/backend/back_end_run.h"

using SignInTest = BackEndRun;

TEST_F(SignInTest, ANewPlayerGetsTheFirstRecords)
{
	Manager_Playfab &player = SignInToEnd("somebody");
	EXPECT_EQ(player.m_PlayerName, "");
	EXPECT_EQ(player.PlayerData.Level, 1);
	EXPECT_GT(FindIndex(player.MaterialList, "Resource_001")->Count, 0);
	EXPECT_EQ(player.CalculateShipList.size(), player.ShipList.size() + player.CarrierList.size());
	EXPECT_TRUE(player.m_OptionDataComplete);
	EXPECT_FALSE(player.isCall);
}
