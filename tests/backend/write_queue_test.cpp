// What the player does reaches the back end once, whatever happens on the way.

#include <random>
#include <semaphore>
#include <thread>

#include "core/records/lookup.h"
#include "engine/data/json.h"
#include "rules/resources.h"
#include "services/embedded/database.h"
#include "services/embedded/embedded_back_end.h"
#include "services/embedded/write_handler.h"
#include "services/player_data.h"
#include "backend/queued_function.h"
#include "tests/backend/back_end_run.h"

namespace {

// A purchase: what it costs and brings is worked out on both sides.
const WriteHandler buy({"Test", "Buy"}, [](WriteCall &write) {
	// Must match what Buy does in the game, or the two sides drift apart. The refusal comes after
	// the changes, so a refused write has to leave neither the cost nor the gain behind.
	write.Spend("Resource_001", write.Number("Price"));
	write.Gain("Paint_001", 1);
	write.Require(!write.Flag("Forbidden"), "it is forbidden");
});

// Stores the time that the write carries, not the time of its arrival.
const WriteHandler tell({"Test", "Tell"},
                        [](WriteCall &write) { write.Player.PlayerData.StorePartAdsTime = write.Time("Time"); });

// Acts on both sides of the queue: Buy changes the game's records at once and queues the same
// purchase for the back end, and Stored reads what arrived there. Since gold falls and paint rises
// by known amounts, a write that is lost or applied twice shows in the numbers. The member player
// belongs to the first world, so after Start or Stored a test must go through
// Manager_Playfab::Instance().
class WriteQueueTest : public BackEndRun {
protected:
	Manager_Playfab &player = SignInToEnd("writer");
	// Declared after player, as members are initialised in this order and the gold can be read
	// only once somebody is signed in.
	const int wealth = Gold(); // of a new account

	// A forbidden purchase is carried out in the game all the same; only the back end's answer
	// takes it back. Buy(5) costs 5 gold and brings 1 paint.
	void Buy(int price, bool forbidden = false)
	{
		const DateTime now = World::Get().Clock.UtcNow();
		ChangeResource(ResourceStack("Resource_001"), -price, true, now);
		ChangeResource(ResourceStack("Paint_001"), 1, false, now);
		Queue({"Test", "Buy", {{"Price", std::to_string(price)}, {"Forbidden", forbidden ? "true" : "false"}}});
	}
	void Queue(SendData write)
	{
		Manager_Playfab::Instance()->SendDataList.push_back(std::make_shared<SendData>(std::move(write)));
	}
	// Writes wait in SendDataList until they are bundled into a call on FunctionStack, so both
	// must be empty before nothing is on its way.
	bool Settle(double seconds = 20)
	{
		return RunUntil([&] { return player.SendDataList.empty() && player.FunctionStack.empty(); }, seconds);
	}
	static int Gold() { return ResourceCount("Resource_001"); }
	static int Paint() { return ResourceCount("Paint_001"); }
	// What the back end has, seen by a new run.
	std::pair<int, int> Stored()
	{
		// Drops the old world with its manager and signs in from the same folder, so whatever the
		// back end hasn't taken by now is missing from the result.
		Start();
		SignInToEnd("writer");
		return {Gold(), Paint()};
	}
};

} // namespace

TEST_F(WriteQueueTest, ABatchGoesWhenItIsDueFullOrAskedFor)
{
	Buy(1);
	Pass(9.5);
	// Still waiting after 9.5 seconds and gone after 10.5: a batch is due about ten seconds after
	// its first write.
	EXPECT_EQ(player.SendDataList.size(), 1u);
	Pass(1);
	EXPECT_TRUE(player.SendDataList.empty());
	ASSERT_TRUE(Settle());

	World::Get().Clock.TimeScale = 0; // the timer stands, a full batch doesn't wait for it
	for(int i = 0; i < 9; i++)
		Buy(1);
	Pass(12);
	// Nine writes wait however long the timer stands; the tenth makes the batch full.
	EXPECT_EQ(player.SendDataList.size(), 9u);
	Buy(1);
	Pass(0.1);
	EXPECT_TRUE(player.SendDataList.empty());

	Buy(1);
	player.ImmediateSendData = true;
	Pass(0.1);
	EXPECT_TRUE(player.SendDataList.empty());
	World::Get().Clock.TimeScale = 1;
	ASSERT_TRUE(Settle());
	// One purchase by the timer, ten in the full batch and one asked for make twelve.
	EXPECT_EQ(Stored(), std::pair(wealth - 12, 12));
}

TEST_F(WriteQueueTest, WhatFailsOnTheWayIsAppliedOnce)
{
	for(const char *fault : {"fail", "lost", "malformed", "late", "twice"}) {
		SCOPED_TRACE(fault);
		const int gold = Gold();
		ASSERT_TRUE(SwitchService("answers", std::string("ServerCall ") + fault));
		Buy(10);
		player.ImmediateSendData = true;
		// The outcome isn't asserted, as some faults may be overcome without a popup. Eight
		// seconds give the fault time to work either way.
		RunUntil([&] { return player.m_ErrorPopupSetup; }, 8);
		SwitchService("answers", "on");
		player.m_ErrorPopupSetup = false; // as after the popup
		World::Get().Clock.TimeScale = 1;
		// A write after the fault must neither push out the batch before it nor be taken for its
		// repetition.
		Buy(1);
		player.ImmediateSendData = true;
		ASSERT_TRUE(Settle());
		// The game's own count must not move when the batch is sent again: 10 and 1 make 11 in
		// each round.
		EXPECT_EQ(Gold(), gold - 11);
	}
	const int gold = Gold(), paint = Paint();
	EXPECT_EQ(Stored(), std::pair(gold, paint));
}

// A pause sends the next batch while the answer to the first is still awaited.
TEST_F(WriteQueueTest, TwinsOnTheirWayTogetherAreBothAppliedOnce)
{
	int bought = 0;
	for(const char *fault : {"late", "lost"}) {
		SCOPED_TRACE(fault);
		SwitchService("answers", std::string("ServerCall ") + fault);
		Buy(1);
		player.ImmediateSendData = true;
		// Only when the first batch has left does the next purchase go into a batch of its own,
		// which the pause then sends after it.
		ASSERT_TRUE(RunUntil([&] { return !player.FunctionStack.empty() && player.FunctionStack.front()->IsSent; }));
		Buy(1);
		World::Get().SendPause(true);
		World::Get().SendPause(false);
		SwitchService("answers", "on");
		RunUntil([&] { return player.m_ErrorPopupSetup; }, 8);
		player.m_ErrorPopupSetup = false;
		World::Get().Clock.TimeScale = 1;
		// Sends what the fault left behind, so the third purchase isn't the only thing that moves
		// the queue.
		player.LastSendData();
		Buy(1);
		player.ImmediateSendData = true;
		ASSERT_TRUE(Settle());
		bought += 3;
	}
	EXPECT_EQ(Stored(), std::pair(wealth - bought, bought));
}

// The first one's answer comes last. What follows must not be taken for one that was applied already.
TEST_F(WriteQueueTest, TwinsAnsweredOutOfOrderAreAllApplied)
{
	SwitchService("answers", "ServerCall late");
	Buy(1);
	player.ImmediateSendData = true;
	ASSERT_TRUE(RunUntil([&] { return !player.FunctionStack.empty() && player.FunctionStack.front()->IsSent; }));
	SwitchService("answers", "on");
	// Each pause sends one more batch, and these are answered while the first one's answer is
	// still out.
	for(int i = 0; i < 3; i++) {
		Buy(1);
		World::Get().SendPause(true);
		World::Get().SendPause(false);
		Pass(0.1);
	}
	ASSERT_TRUE(Settle());
	// Comes after the late answer. If that answer set back the count of what was applied, this
	// purchase would be skipped. With the first and the three pauses it makes five.
	Buy(1);
	player.ImmediateSendData = true;
	ASSERT_TRUE(Settle());
	EXPECT_EQ(Stored(), std::pair(wealth - 5, 5));
}

// Everything at once, at random: purchases, refusals, faults, pauses, the network, deliveries and the turn of the day.
TEST_F(WriteQueueTest, WhateverHappensBothSidesAgree)
{
	// A failing course can be repeated or others tried by setting SEED; without it the course is
	// the same on each run.
	const char *seed = getenv("SEED");
	std::mt19937 random(seed ? unsigned(atoi(seed)) : 1);
	auto chance = [&](int of) { return random() % unsigned(of) == 0; };
	int spent = 0, bought = 0;
	for(int step = 0; step < 150; step++) {
		const int price = 1 + int(random() % 5);
		const bool forbidden = chance(8);
		Buy(price, forbidden);
		// A forbidden purchase counts for nothing in the end, though the game shows it until the
		// answer comes.
		spent += forbidden ? 0 : price;
		bought += !forbidden;
		player.ImmediateSendData = chance(3);
		if(chance(4)) {
			const char *faults[] = {"on", "fail", "lost", "late", "twice", "malformed", "3 busy"};
			SwitchService("answers", "ServerCall " + std::string(faults[random() % std::size(faults)]));
		}
		if(chance(6)) {
			World::Get().SendPause(true);
			World::Get().SendPause(false);
		}
		if(chance(8))
			SwitchService("network", chance(2) ? "off" : "on");
		// Moves the clock on by up to 19 hours, so days turn in the middle of open batches.
		if(chance(10))
			m_World->Clock.SetUtc(World::Get().Clock.UtcNow().AddHours(double(random() % 20)));
		if(chance(20))
			player.SetCloudScript("LimitCheck", "", true);
		// Between 0 and 1.98 seconds, so some steps meet a call halfway and others find it
		// answered.
		Pass(double(random() % 100) / 50);
		player.m_ErrorPopupSetup = false; // as after the popup
		player.m_ErrorCode = 0;
		World::Get().Clock.TimeScale = 1;
	}
	SwitchService("network", "on");
	SwitchService("answers", "on");
	player.LastSendData();
	// One more purchase, now without faults, brings along whatever is still held back. It is the 1
	// in the sums below.
	Buy(1);
	player.ImmediateSendData = true;
	ASSERT_TRUE(Settle(60));
	EXPECT_EQ(std::pair(Gold(), Paint()), std::pair(wealth - 1 - spent, 1 + bought));
	Database file(m_Folder + "/accounts.db");
	for(const char *key : {"PlayerData", "BuildingData", "MaterialList", "AnalyticsStatus", "QuestData", "LimitData"}) {
		Query stored(file, "SELECT value FROM records WHERE key = ?", key);
		ASSERT_TRUE(stored.Next());
		// Compares the whole records as text, so a difference in a field that no purchase touches
		// shows up as well.
		EXPECT_EQ(WriteRecord(*FindRecord(key), player), stored.Text(0));
	}
	EXPECT_EQ(Stored(), std::pair(wealth - 1 - spent, 1 + bought));
}

TEST_F(WriteQueueTest, APauseJustBeforeABatchLeavesSendsItOnce)
{
	Buy(1);
	player.ImmediateSendData = true;
	// The batch has been taken up as a call but may not have left yet. The pause sends too, and
	// both must not send the same purchase.
	ASSERT_TRUE(RunUntil([&] { return player.CurFunctionRunStack == 1; }));
	World::Get().SendPause(true);
	Pass(0.2);
	World::Get().SendPause(false);
	Pass(2);
	EXPECT_EQ(Stored(), std::pair(wealth - 1, 1));
}

TEST_F(WriteQueueTest, WritesWaitForTheNetwork)
{
	SwitchService("network", "off");
	// More than a full batch of ten, so neither the timer nor the size may push writes out without
	// a network.
	for(int i = 0; i < 15; i++)
		Buy(1);
	EXPECT_FALSE(Settle(30));
	World::Get().SendPause(true);
	World::Get().SendPause(false);
	Pass(1);
	// A missing network is waited out quietly, even across a pause.
	EXPECT_FALSE(player.m_ErrorPopupSetup);
	SwitchService("network", "on");
	ASSERT_TRUE(Settle());
	EXPECT_EQ(Stored(), std::pair(wealth - 15, 15));
}

TEST_F(WriteQueueTest, WhatCannotBeStoredNowIsSentAgain)
{
	Buy(5);
	player.ImmediateSendData = true;
	{
		Database other(m_Folder + "/accounts.db");
		// An open transaction on a second connection keeps the back end from writing to the file.
		// It ends with the braces, before the second attempt.
		Transaction busy(other);
		ASSERT_TRUE(RunUntil([&] { return player.m_ErrorPopupSetup; }));
	}
	World::Get().Clock.TimeScale = 1;
	Buy(5);
	player.ImmediateSendData = true;
	ASSERT_TRUE(Settle());
	// Both purchases arrive, the first on its second attempt.
	EXPECT_EQ(Stored(), std::pair(wealth - 10, 2));
}

// It refuses the first batch, whose answer the game doesn't live to hear.
TEST_F(WriteQueueTest, AClosingGameWaitsForALockToEnd)
{
	// Makes sure that the other thread holds the lock before anything is bought.
	std::binary_semaphore isLocked{0};
	std::thread other([&] {
		Database file(m_Folder + "/accounts.db");
		Transaction busy(file);
		isLocked.release();
		std::this_thread::sleep_for(std::chrono::seconds(4));
	});
	isLocked.acquire();
	Buy(1);
	player.ImmediateSendData = true;
	// EXPECT and not ASSERT, as an early return would destroy a thread that wasn't joined, and
	// that ends the program.
	EXPECT_TRUE(RunUntil([&] { return !player.FunctionStack.empty() && player.FunctionStack.front()->IsSent; }));
	Buy(1);
	// Has to outlast the rest of the four seconds and then store both batches, since no later
	// frame will send them.
	World::Get().Quit();
	other.join();
	EXPECT_EQ(Stored(), std::pair(wealth - 2, 2));
}

TEST_F(WriteQueueTest, ALastingLockHoldsNoSignOutUp)
{
	Buy(1);
	// Measured in real time, because waiting for a lock on a file doesn't follow the game's clock.
	const auto began = std::chrono::steady_clock::now();
	{
		Database other(m_Folder + "/accounts.db");
		Transaction busy(other);
		player.SignOut();
		ASSERT_TRUE(RunUntil([] { return !Manager_Playfab::Instance(); }));
	}
	EXPECT_LT(std::chrono::steady_clock::now() - began, std::chrono::seconds(15));
	SignInToEnd("writer");
	// The sign-out gave up waiting, yet the purchase must not be lost: it has arrived by the next
	// sign-in.
	EXPECT_EQ(Gold(), wealth - 1);
}

TEST_F(WriteQueueTest, ASecondSignInStopsTheFirst)
{
	EmbeddedBackEnd elsewhere(m_Folder + "/accounts.db");
	// The same account signs in through another back end on the same file, which makes the first
	// session out of date.
	elsewhere.Login(SignInMethod::CustomId, "writer", {[](const LoginResult &) {}, [](const ServiceError &) {}});
	Buy(1);
	player.ImmediateSendData = true;
	ASSERT_TRUE(RunUntil([&] { return player.m_ErrorPopupSetup; }));
	EXPECT_EQ(player.m_ErrorCode, 1000);
	player.ErrorPopupClick();
	EXPECT_TRUE(RunUntil([] { return !Manager_Playfab::Instance(); }, 3)) << "there is nothing left to send";
}

TEST_F(WriteQueueTest, ARefusedWriteGivesTheTrueRecordsAndKeepsTheRest)
{
	const int gold = Gold();
	Buy(5);
	Buy(1000, true);
	Buy(1000000);
	Buy(7);
	player.ImmediateSendData = true;
	RunUntil([&] { return player.SendDataList.empty(); });
	Buy(3); // done while the answer is on its way
	// Kept to see that the answer corrects the record in place. A screen that holds it would
	// otherwise go on showing an old one.
	const Ref<MaterialData> held = FindIndex(player.MaterialList, "Resource_001");
	ASSERT_TRUE(RunUntil([&] { return player.FunctionStack.empty(); }));
	// 5, 7 and 3 are paid. The forbidden 1000 and the 1000000 beyond the player's means are given
	// back, and the late 3 must survive the correction although the answer knows nothing of it.
	EXPECT_EQ(Gold(), gold - 15);
	EXPECT_EQ(Paint(), 3);
	EXPECT_EQ(held, FindIndex(player.MaterialList, "Resource_001"));
	ASSERT_TRUE(Settle());
	EXPECT_EQ(Stored(), std::pair(gold - 15, 3));
}

TEST_F(WriteQueueTest, ABatchThatBreaksTheScriptIsGivenUp)
{
	// Stands for a screen that waits until the writes named Test are answered.
	player.SendDataReturnStayList = {"Test"};
	SwitchService("answers", "ServerCall error");
	Buy(5);
	player.ImmediateSendData = true;
	ASSERT_TRUE(RunUntil([&] { return player.m_ErrorPopupSetup; }));
	// Sending it again would break the script again, so the batch is dropped and doesn't block
	// those behind it.
	EXPECT_TRUE(player.FunctionStack.empty());
	EXPECT_TRUE(player.SendDataReturnStayList.empty()) << "a screen would wait for ever";
}

TEST_F(WriteQueueTest, AnUpdateNoticeLeavesThePlayerAndTheWrites)
{
	SwitchService("answers", "ServerCall 1002 2.0");
	Buy(5);
	player.ImmediateSendData = true;
	auto noticed = [&] { return player.m_UM_Type == Manager_Playfab::AppVersionCheckType::Update; };
	ASSERT_TRUE(RunUntil(noticed));
	player.UM_Check();
	// Cleared so that noticed() tells a new notice from the one just closed.
	player.m_UM_Type = {};
	Pass(5);
	EXPECT_FALSE(noticed()) << "not before the next batch";
	// The refused batch stays on the stack and goes out again with a later one, so the three
	// purchases of 5 all arrive in the end.
	EXPECT_EQ(player.FunctionStack.size(), 1u);

	Buy(5);
	player.ImmediateSendData = true;
	ASSERT_TRUE(RunUntil(noticed));
	player.UM_Check();
	SwitchService("answers", "on");
	Buy(5);
	player.ImmediateSendData = true;
	ASSERT_TRUE(Settle());
	EXPECT_EQ(Stored(), std::pair(wealth - 15, 3));
}

// The first batch is let in only after the second was written.
TEST_F(WriteQueueTest, LateWritesKeepTheirTimes)
{
	SwitchService("answers", "ServerCall 1002 2.0");
	Buy(1);
	player.ImmediateSendData = true;
	ASSERT_TRUE(RunUntil([&] { return player.m_UM_Type == Manager_Playfab::AppVersionCheckType::Update; }));
	player.UM_Check();
	SwitchService("answers", "on");
	// Through text and back, because the write carries its time as text. The clock starts at a
	// fraction of a second, which might not survive that and would spoil the comparison.
	const DateTime told = DateTime::Parse(World::Get().Clock.UtcNow().ToString());
	Queue({"Test", "Tell", {{"Time", told.ToString()}}});
	// By the time the batch is stored it is an hour later; the record must still hold the time of
	// the deed.
	m_World->Clock.SetUtc(told.AddHours(1));
	player.ImmediateSendData = true;
	ASSERT_TRUE(Settle());
	Start();
	EXPECT_EQ(SignInToEnd("writer").PlayerData.StorePartAdsTime, told);
}

TEST_F(WriteQueueTest, PauseQuitAndSignOutSendWhatWaits)
{
	Buy(1);
	World::Get().SendPause(true);
	World::Get().SendPause(false);
	EXPECT_EQ(Stored(), std::pair(wealth - 1, 1));

	Buy(1);
	// Called directly, so this leaves out whatever else closing the world does.
	Manager_Playfab::Instance()->OnApplicationQuit();
	EXPECT_EQ(Stored(), std::pair(wealth - 2, 2));

	// The player goes on while the answers are awaited.
	SwitchService("answers", "ServerCall 3");
	Buy(1);
	Manager_Playfab::Instance()->SignOut();
	Pass(2);
	SwitchService("answers", "on");
	// Bought while the sign-out is under way. It must still go along, so four purchases have
	// arrived by now.
	Buy(1);
	EXPECT_TRUE(RunUntil([] { return !Manager_Playfab::Instance(); }));
	EXPECT_EQ(Stored(), std::pair(wealth - 4, 4));

	// The second batch waits for the first one's answer, longer than the sign-out does.
	SwitchService("answers", "ServerCall late");
	Buy(1);
	Manager_Playfab::Instance()->LastSendData();
	// Without this wait the next purchase could join the first batch, and there would be no second
	// one to hold back.
	ASSERT_TRUE(RunUntil([] { return Manager_Playfab::Instance()->FunctionStack.front()->IsSent; }));
	Buy(1);
	Manager_Playfab::Instance()->SignOut();
	EXPECT_TRUE(RunUntil([] { return !Manager_Playfab::Instance(); }));
	EXPECT_EQ(Stored(), std::pair(wealth - 6, 6));
}

// The day's turn is turned away, and nothing is written after it.
TEST_F(WriteQueueTest, WhatWasTurnedAwayHoldsNobodyUp)
{
	// No call is named in front, so this also meets LimitCheck and not just the writes.
	SwitchService("answers", "1002 2.0");
	player.SetCloudScript("LimitCheck");
	ASSERT_TRUE(RunUntil([&] { return player.m_UM_Type == Manager_Playfab::AppVersionCheckType::Update; }));
	player.UM_Check();
	SwitchService("answers", "on");
	// A different call must get through although LimitCheck was turned away and hasn't been
	// repeated.
	player.SetCloudScript("PlatformSetting", R"({"Mail":""})", true);
	EXPECT_TRUE(RunUntil(
	        [&] { return player.CurFunctionStatusCheck("PlatformSetting") == Manager_Playfab::FunctionStatus::Success; }));
}
