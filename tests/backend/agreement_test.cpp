// The device and the back end come apart loudly in the checks, and not for long in play.

#include "backend/agreement.h"

#include <random>

#include "backend/answer_views.h"
#include "backend/queued_function.h"
#include "engine/journey/journey.h"
#include "rules/account_level.h"
#include "rules/events.h"
#include "rules/resources.h"
#include "services/embedded/write_handler.h"
#include "specs/ship_list.h"
#include "tests/backend/back_end_run.h"
#include "tools/run/agreement_check.h"

namespace {

// What a player can do, the same on both sides. No merge gets all of it right.
void (*const kDeeds[])(int) = {
        [](int amount) { Player().PlayerData.Quest_DailyPoint += amount; },
        [](int amount) { AddAccountExperience(amount); },
        [](int amount) { Player().PlayerData.HighDamage["Best"] = std::max(Player().PlayerData.HighDamage["Best"], amount); },
        [](int amount) { ResourceStack("Plate_00" + std::to_string(1 + amount % 3)).Count += amount; },
        [](int amount) { Player().LimitData.DailyLimit.LimitList["Limit" + std::to_string(amount % 4)]++; },
        [](int) { Player().MailDataList.push_back(std::make_shared<MailData>()); },
        [](int) { Player().MailDataList.resize(std::max<size_t>(Player().MailDataList.size(), 1) - 1); },
        [](int amount) { Player().m_PlayerIcon = "Frame_00/Emblem_" + std::to_string(amount); }};
// Places in kDeeds, counted from 0; they have to follow when the table is reordered.
constexpr size_t kNewStack = 3, kNewIcon = 7;

constexpr WriteKind kDeed{"Test", "Deed"};
const WriteHandler deed(kDeed, [](WriteCall &write) {
	kDeeds[write.Number("Deed")](write.Number("Amount"));
	write.Require(write.Player.CalculateShipList.size() == write.Player.ShipList.size(), "no ship is calculated");
	// Refuses after the deed is done, so the back end has changes to undo, not just a call to turn
	// away.
	write.Require(!write.Flag("Forbidden"), "it is forbidden");
});

constexpr WriteKind kFarDate{"Test", "FarDate"};
// Four million days are almost 11,000 years, which makes a date past the year 9999.
const WriteHandler farDate(kFarDate, [](WriteCall &write) { write.Player.PlayerData.StorePartAdsTime = write.Now.AddDays(4e6); });

bool s_Picking = false;
const RecordsApart picking([] { return s_Picking; });

class AgreementTest : public BackEndRun {
protected:
	// Signed in before each test body. After Start() a test goes on with the player of its new
	// SignInToEnd, not with this reference.
	Manager_Playfab &player = SignInToEnd("somebody");

	// The device carries the deed out in any case; only the back end looks at Forbidden, so a
	// forbidden one leaves the two sides apart.
	void Do(size_t which, int amount, bool forbidden = false)
	{
		kDeeds[which](amount);
		QueueWrite(kDeed, {{"Deed", which}, {"Amount", amount}, {"Forbidden", forbidden}});
	}
	void Pass(double seconds)
	{
		FrameRun::Pass(seconds);
		player.m_ErrorPopupSetup = false; // as after the popup
		World::Get().Clock.TimeScale = 1;
	}
	bool Settle()
	{
		player.LastSendData();
		return RunUntil([&] { return player.IsSettled(); }, 60);
	}
	std::vector<std::string> Apart()
	{
		DataMap stored;
		// The answer arrives through the callback, so a frame has to run before the map is read.
		BackEnd().GetReadOnlyData(KeysOfAllRecords(), {[&](const DataMap &data) { stored = data; }, nullptr});
		m_World->Frame();
		return Differences(player, ReadStoredRecords(stored, player));
	}
};

} // namespace

TEST_F(AgreementTest, ADifferenceFailsAJourneyAndIsNamed)
{
	// Changed without a queued write, so only the device knows of it; the old count is kept for
	// the message.
	const std::string stored = std::to_string(std::exchange(ResourceStack("Resource_001").Count, 70));
	player.ShipList[0]->Level = 9;
	try {
		QuitAndCompareRecords();
		FAIL() << "nothing was found";
	} catch(const JourneyFailed &failure) {
		const std::string message = failure.what();
		EXPECT_NE(message.find("MaterialList/Resource_001/Count is 70 on the device and " + stored + " in store"), message.npos);
		EXPECT_NE(message.find("ShipList/" + player.ShipList[0]->InstanceId + "/Level is 9"), message.npos);
	}
	// The same differences still stand, but an owed credit keeps the comparison from failing.
	player.OweCredit("Battle");
	EXPECT_NO_THROW(QuitAndCompareRecords());
}

TEST_F(AgreementTest, ARefusedLastWriteFailsAJourney)
{
	Do(0, 1, true);
	EXPECT_THROW(QuitAndCompareRecords(), JourneyFailed);
}

TEST_F(AgreementTest, WhatIsOnlyLookedAtOrMadeUpIsNoDifference)
{
	// Asking for a record that isn't there yet may add an empty one on the device; that must not
	// count.
	EventRecord("Flagship");
	ResourceStack("Plate_003");
	player.PvpInfo_Opponent = {std::make_shared<PvpOpponentStatus>()};
	player.PvpInfo_Opponent[0]->PlayerName = "Computer";
	player.m_Terms.Value01 = player.m_Terms.Value02 = player.m_Terms.Value03 = true;
	player.TermsClear();
	Pass(2);
	EXPECT_EQ(Apart(), std::vector<std::string>());

	// A refused write brings the records of the store; the opponent, who was made up on the
	// device, has to outlive that.
	Do(0, 1, true);
	ASSERT_TRUE(Settle() && RunUntil([&] { return !player.RecordsInDoubt; }));
	ASSERT_EQ(player.PvpInfo_Opponent.size(), 1u);
	EXPECT_EQ(player.PvpInfo_Opponent[0]->PlayerName, "Computer");
}

TEST_F(AgreementTest, HealingWaitsForCreditsAndPickersAndKeepsWhatIsHeld)
{
	const Ref<PossessionShip> ship = player.ShipList[0];
	const Ref<O_CalculateShip> calculation = CalculationOf(ship->InstanceId);
	ship->Level = 9;
	player.RecordsInDoubt = true;
	player.OweCredit("Battle");
	Pass(3);
	// Raised before the credit is settled, so that there is no moment with neither hold.
	s_Picking = true;
	player.SettleCredit("Battle");
	Pass(3);
	EXPECT_EQ(ship->Level, 9);
	s_Picking = false;
	Pass(3);
	EXPECT_EQ(ship->Level, 1);
	// Healing writes into the objects that are there; replacing them would leave a holder with an
	// outdated ship.
	EXPECT_EQ(player.ShipList[0], ship);
	EXPECT_EQ(CalculationOf(ship->InstanceId), calculation);
}

// In each frame a call is answered that was made while the true records were on their way.
TEST_F(AgreementTest, HealingTakesNoRecordsThatAreOlderThanTheLastCall)
{
	player.RecordsInDoubt = true;
	for(int frame = 0; frame < 100; frame++) {
		player.SetCloudScript("AppVersionCheck");
		// Emptied, so that what holds healing back is a call having been made, not one still
		// waiting.
		player.FunctionStack.clear();
		World::Get().Frame(kFrame);
	}
	EXPECT_TRUE(player.RecordsInDoubt);
	Pass(3);
	EXPECT_FALSE(player.RecordsInDoubt);
}

TEST_F(AgreementTest, ARefusedWriteLeavesNoTraceBesideAcceptedOnes)
{
	const std::string icon = player.m_PlayerIcon;
	const int plates = ResourceCount("Plate_001");
	// Amounts 3 and 6 both go to Plate_001, since 1 + 3 % 3 and 1 + 6 % 3 are both 1, which makes
	// the 9 checked at the end.
	Do(kNewStack, 3);
	Do(kNewIcon, 1, true);
	QueueWrite(kFarDate);
	Do(kNewStack, 6);
	ASSERT_TRUE(Settle());
	EXPECT_EQ(player.m_PlayerIcon, icon);
	// A new start reads the records from the store, so the device's memory can't hide a trace.
	Start();
	EXPECT_TRUE(SignInToEnd("somebody").PlayerData.StorePartAdsTime.IsZero());
	EXPECT_EQ(Player().m_PlayerIcon, icon);
	EXPECT_EQ(ResourceCount("Plate_001"), plates + 9);
}

// A pause sends the second batch while the first one's failure is not yet known.
TEST_F(AgreementTest, ABatchWaitsForTheOneBeforeItUnlessThatIsGivenUp)
{
	int amount = 0;
	for(const char *fault : {"fail", "error"}) {
		SCOPED_TRACE(fault);
		// In each round the older batch meets the fault and the newer one is answered. Were the
		// older one repeated last, the icon would end with amount 1 instead of 2, and in the
		// second round with 3 instead of 4.
		for(const char *answers : {fault, "on"}) {
			SwitchService("answers", answers);
			Do(kNewIcon, ++amount);
			player.SendWritesNow();
		}
		Pass(1);
		Do(0, 1);
		ASSERT_TRUE(Settle());
		Pass(3);
		EXPECT_EQ(player.m_PlayerIcon, "Frame_00/Emblem_" + std::to_string(amount));
		EXPECT_EQ(Apart(), std::vector<std::string>());
	}
}

TEST_F(AgreementTest, WhateverHappensBothSidesAreEqualAtEveryQuietMoment)
{
	const char *seed = getenv("SEED");
	// Without SEED the run starts from 1 each time; a failure found with another seed can be
	// repeated by setting it.
	std::mt19937 random(seed ? unsigned(atoi(seed)) : 1);
	auto chance = [&](unsigned of) { return random() % of == 0; };
	const char *faults[] = {"on", "fail", "lost", "late", "twice"};
	for(int round = 0; round < 25; round++) {
		for(int step = 0; step < 10; step++) {
			Do(random() % std::size(kDeeds), 1 + int(random() % 50), chance(12));
			player.ImmediateSendData = chance(2);
			if(chance(4))
				SwitchService("answers", faults[random() % std::size(faults)]);
			if(chance(6))
				player.SendWritesNow();
			if(chance(10)) {
				m_World->Clock.SetUtc(World::Get().Clock.UtcNow().AddDays(1));
				player.SetCloudScript("LimitCheck", "", true);
			}
			Pass(double(random() % 50) / 50);
		}
		// Equality is expected only once answers come normally again and both the queue and the
		// doubt are gone.
		SwitchService("answers", "on");
		Pass(8);
		Do(0, 1);
		ASSERT_TRUE(Settle() && RunUntil([&] { return !player.RecordsInDoubt; })) << "round " << round;
		ASSERT_EQ(Apart(), std::vector<std::string>()) << "round " << round;
	}
}
