// What the back end takes and refuses of the naval command, the academy, the escorts and the book.

#include "engine/core/log.h"
#include "rules/academy.h"
#include "rules/collection_book.h"
#include "rules/escort_orders.h"
#include "rules/naval_command.h"
#include "tests/backend/back_end_run.h"

namespace {

class CommandWrites : public BackEndRun {
protected:
	// Sends one write by itself and waits until the game is settled, so that the next one is
	// judged by the account this one left behind.
	void Send(WriteKind kind, const WriteValues &values)
	{
		Manager_Playfab &player = *Manager_Playfab::Instance();
		QueueWrite(kind, values);
		player.ImmediateSendData = true;
		ASSERT_TRUE(RunUntil([&] { return player.IsSettled(); }));
	}
};

} // namespace

// The captain has 47 stars; her third fleet is out on route 1-1, her fourth in overhaul and her fifth not there.
TEST_F(CommandWrites, OnlyWhatTheRulesAllowIsTaken)
{
	SignInToEnd("captain");
	const DateTime now = WriteTime();
	auto perk = [&](const char *index) { return WriteValues{{"TargetIndex", index}, {"TargetTier", 0}, {"StartTime", now}}; };
	auto recruit = [&](const char *index, const char *id) {
		return WriteValues{{"TargetIndex", index}, {"TargetInstanceId", id}, {"Time", now}};
	};
	// Fleets are counted from 0, so 2, 3 and 4 are the third, fourth and fifth.
	auto escort = [&](int chapter, int stage, int fleet) {
		return WriteValues{{"Chapter", chapter}, {"Stage", stage}, {"Fleet", fleet}, {"StartTime", now}};
	};
	auto ship = [](const char *index) { return WriteValues{{"Type", "WarShip"}, {"Index", index}}; };
	// The order matters, since each row builds on those before it. The frame can't be worn until
	// it is bought, and the crew "New" is recruited before it is retired. Route 1-1 is taken, so
	// the first fleet is refused there and accepted on 1-2. Opening a page of the book twice is
	// accepted, but its reward is given once.
	const std::tuple<WriteKind, WriteValues, bool> writes[] = {
	        {kIconChangeWrite, {{"EmblemString", "Frame_03/Emblem_0100"}}, false},
	        {kIconPurchaseWrite, {{"EmblemIndex", "Frame_03"}}, true},
	        {kIconPurchaseWrite, {{"EmblemIndex", "Frame_02"}}, false},
	        {kIconChangeWrite, {{"EmblemString", "Frame_03/Emblem_0100"}}, true},
	        {kWarEffortWrite, perk("WarEffort_009"), false}, // whatever tier it names
	        {kWarEffortWrite, perk("WarEffort_002"), true},
	        {kRecruitWrite, recruit("Crew_Unknown", "New"), false},
	        {kRecruitWrite, recruit("Crew_001", "Crew_001-1"), false},
	        {kRecruitWrite, recruit("Crew_001", "New"), true},
	        {kRecruitWrite, recruit("Crew_001", "TooSoon"), false},
	        {kRetireWrite, {{"RetireList", std::vector<std::string>{"Crew_001-1"}}}, false},
	        {kRetireWrite, {{"RetireList", std::vector<std::string>{"New"}}}, true},
	        {kEscortStartWrite, escort(5, 1, 0), false},
	        {kEscortStartWrite, escort(1, 1, 0), false},
	        {kEscortStartWrite, escort(1, 2, 2), false},
	        {kEscortStartWrite, escort(1, 2, 3), false},
	        {kEscortStartWrite, escort(1, 2, 4), false},
	        {kEscortStartWrite, escort(1, 2, 0), true},
	        {kBookOpenWrite, ship("BattleShip_jp_Yamato"), false},
	        {kBookOpenWrite, ship("Destroyer_jp_Kagero"), true},
	        {kBookOpenWrite, ship("Destroyer_jp_Kagero"), true},
	        {kBookRewardWrite, ship("Destroyer_jp_Kagero"), true},
	        {kBookRewardWrite, ship("Destroyer_jp_Kagero"), false}};
	for(int row = 0; const auto &[kind, values, isTaken] : writes) {
		// A refusal shows only as a further error, so the count is taken before each write and
		// compared after it.
		const int errors = ErrorCount();
		Send(kind, values);
		EXPECT_EQ(ErrorCount() == errors, isTaken) << "row " << row++ << ": " << LastError();
	}
}

TEST_F(CommandWrites, PlayTimeIsAddedAtTheNextSignInWithoutLongBreaks)
{
	const int before = SignInToEnd("captain").PlayerData.PlayTime;
	// The time between two writes counts as play up to 600 seconds. The gap of 200 counts in full
	// and that of 7200 only as 600, which makes the 800 expected below.
	for(const double gap : {200, 7200}) {
		m_Now = m_Now.AddSeconds(gap);
		m_World->Clock.SetUtc(m_Now);
		// The write itself doesn't matter. It shows that the player is there, and it may be
		// repeated because opening the same page again is accepted.
		Send(kBookOpenWrite, {{"Type", "Crew"}, {"Index", "Crew_002"}});
	}
	// During the session the number in the game stays as it was at the sign-in.
	EXPECT_EQ(Player().PlayerData.PlayTime, before);
	m_Now = m_Now.AddHours(1);
	// The hour before this sign-in doesn't count. The second sign-in shows that the same time
	// isn't added twice.
	for(int signIn = 0; signIn < 2; signIn++) {
		Start();
		EXPECT_NEAR(SignInToEnd("captain").PlayerData.PlayTime - before, 200 + 600, 30) << "signing in takes seconds too";
	}
}
