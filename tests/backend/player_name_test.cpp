/*
 * Checks what a new name has to pass: a permission given for that very change, and letters that
 * are well-formed UTF-8.
 */
#include "rules/player_name.h"
#include "tests/lobby/lobby_run.h"

using PlayerNameTest = LobbyRun;

TEST_F(PlayerNameTest, AChangeNeedsItsOwnPermission)
{
	SwitchService("answers", "NameChangerComfirm 5");
	player.NameChanger("Rodney");
	player.SetCloudScript("LimitCheck"); // succeeds, but says nothing about names
	Pass(5);
	EXPECT_EQ(player.m_PlayerName, "Veteran");

	SwitchService("answers", "on");
	player.NameChanger("Rodney");
	EXPECT_TRUE(RunUntil([&] { return player.m_PlayerName == "Rodney"; }));
}

TEST(PlayerName, OnlyWellFormedLettersPass)
{
	using namespace std::string_view_literals;
	EXPECT_EQ(CheckName("이순신"), NameFault::None);
	// The sv suffix keeps the zero bytes in the text. EB needs two following bytes from 80 to BF,
	// and E0 81 81 is an overlong spelling of A.
	for(std::string_view name : {"Yi\xEB<\""sv, "Yi\xEB\0\0"sv, "Yi\xEB\x80"sv, "Yi\xE0\x81\x81"sv})
		EXPECT_EQ(CheckName(name), NameFault::Special);
}
