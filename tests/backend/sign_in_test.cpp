/*
 * Follows the sign-in to its end from an empty, a damaged and an already used accounts file, and
 * through faults and refusals on the way. Start() makes a new world with the clock at m_Now but
 * keeps the folder, so a second sign-in within a test finds what the first one stored.
 */
#include <fstream>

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

TEST_F(SignInTest, ADamagedFileIsPutAside)
{
	std::ofstream(m_Folder + "/accounts.db") << std::string(5000, 'x');
	SignInToEnd("somebody");
	// The same size shows that the old content was moved and not overwritten by the new file.
	EXPECT_EQ(std::filesystem::file_size(m_Folder + "/accounts.db.damaged"), 5000u);
}

TEST_F(SignInTest, ASampleWhoseNameIsTakenAsksForAnother)
{
	SignInToEnd("somebody");
	// Takes the name that the veteran sample would bring along. The sample must then come without
	// a name but with its progress, which the level above 1 shows.
	BackEnd().UpdateDisplayName("Veteran", {[](const Done &) {}, [](const ServiceError &) { FAIL(); }});
	Start();
	EXPECT_EQ(SignInToEnd("veteran").m_PlayerName, "");
	EXPECT_GT(Manager_Playfab::Instance()->PlayerData.Level, 1);
}

TEST_F(SignInTest, AClockThatIsSetRightStopsNothing)
{
	const DateTime today = m_Now;
	// The first run stores times that lie 400 days ahead. Once the clock is right again they must
	// be pulled back, or charging and the daily limits would stand still for over a year.
	m_Now = today.AddDays(400);
	Start();
	SignInToEnd("somebody");
	m_Now = today;
	Start();
	Manager_Playfab &player = SignInToEnd("somebody");
	EXPECT_LE(player.BuildingData.NavalCommandData.ResourceChargeTime, today.AddDays(1));
	EXPECT_EQ(player.LimitData.DailyLimit.LastCheckTime, today.Date());
	EXPECT_LE(player.LimitData.WeeklyLimit.LastCheckTime, today.AddDays(7));
}

TEST_F(SignInTest, FaultsOnTheWayAreOvercome)
{
	for(const char *fault :
	    {"AppVersionCheck 3", "PlatformSetting fail", "AccountSetting error", "LimitCheck malformed", "Login fail"}) {
		SCOPED_TRACE(fault);
		Start();
		ASSERT_TRUE(SwitchService("answers", fault));
		Manager_Playfab &player = SignIn("somebody");
		// Long enough for several attempts. The sign-in must neither get through nor trouble the
		// player with a popup, and must finish by itself when the fault is gone.
		Pass(8);
		EXPECT_FALSE(player.m_LoginSequenceComplete);
		EXPECT_FALSE(player.m_ErrorPopupSetup);
		SwitchService("answers", "on");
		EXPECT_TRUE(RunUntil([&] { return player.m_LoginSequenceComplete; }));
	}
}

TEST_F(SignInTest, AnUpdateNoticeComesBackUntilTheGameIsUpdated)
{
	SwitchService("answers", "AppVersionCheck 1002 2.0");
	Manager_Playfab &player = SignIn("somebody");
	auto noticed = [&] { return player.m_UM_Type == Manager_Playfab::AppVersionCheckType::Update; };
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(RunUntil(noticed));
		EXPECT_EQ(player.m_ErrorCode, 1002);
		// Cleared before the check is repeated, or the next round would take the old notice for a
		// new one.
		player.m_UM_Type = {};
		player.UM_Check();
	}
	SwitchService("answers", "on");
	EXPECT_TRUE(RunUntil([&] { return player.m_LoginSequenceComplete; }));
}
