// An account is whole after what happens to a computer: a damaged file, a full disk, a wrong clock.

#include <csignal>
#include <fstream>
#include <sys/resource.h>

#include "engine/data/json.h"
#include "rules/resources.h"
#include "services/embedded/embedded_back_end.h"
#include "services/embedded/write_handler.h"
#include "services/cloud_answer.h"
#include "tests/backend/back_end_run.h"

namespace {

constexpr WriteKind kFind{"Test", "Find"};
// Constructing the handler makes the back end know this kind of write. One write touches a
// resource, a time, a daily counter and a mail, so that each can be checked later. The ads time
// follows the time told by the game, while the mail's limit follows the time of the back end.
const WriteHandler find(kFind, [](WriteCall &write) {
	write.Gain("Paint_001", 1);
	write.Player.PlayerData.StorePartAdsTime = write.Time("Time").AddHours(8);
	write.Player.LimitData.DailyLimit.LimitList["Found"]++;
	write.Player.MailDataList.emplace_back(std::make_shared<MailData>())->LimitTime = write.Now.AddDays(7);
});

// No file can grow while it lasts.
struct FullDisk {
	rlimit Before{};
	FullDisk()
	{
		// Writing beyond the limit raises SIGXFSZ, which would end the test process. When it is
		// ignored, the write fails with an error instead, as it does on a full disk.
		std::signal(SIGXFSZ, SIG_IGN);
		getrlimit(RLIMIT_FSIZE, &Before);
		// Only the soft limit drops to 0. The hard limit must stay, because a process without
		// privileges could not raise it again in the destructor.
		const rlimit none{0, Before.rlim_max};
		setrlimit(RLIMIT_FSIZE, &none);
	}
	~FullDisk() { setrlimit(RLIMIT_FSIZE, &Before); }
};

class AccountFileTest : public BackEndRun {
protected:
	const std::string m_File = m_Folder + "/accounts.db";

	// Queues the writes and sends them without waiting for the answer.
	void Find(int times)
	{
		for(int i = 0; i < times; i++)
			QueueWrite(kFind, {{"Time", WriteTime()}});
		Manager_Playfab::Instance()->SendWritesNow();
	}
	// The time is set before the start, so that the sign-in already happens at it.
	Manager_Playfab &StartAt(DateTime now)
	{
		m_Now = now;
		Start();
		return SignInToEnd("somebody");
	}
	// Waits for the error popup, confirms it and waits until the player object is gone, which is
	// the sign-out. It returns false if either never comes.
	bool LeaveAfterError()
	{
		if(!RunUntil([] { return Manager_Playfab::Instance()->ErrorPopupSetup(); }))
			return false;
		Manager_Playfab::Instance()->ErrorPopupClick();
		return RunUntil([] { return !Manager_Playfab::Instance(); });
	}
	// Asks the back end directly, with no game signed in. The answer is delivered during the one
	// frame that is run; after an error the result stays empty.
	LoginResult Login(const std::string &name = "somebody")
	{
		LoginResult result;
		BackEnd().Login(SignInMethod::CustomId, name, {[&](const LoginResult &answer) { result = answer; }, [](auto &) {}});
		m_World->Frame();
		return result;
	}
};

} // namespace

TEST_F(AccountFileTest, AfterAnyDamageTheGameGoesOnFromTheCopy)
{
	SignInToEnd("somebody");
	Find(3);
	const std::string materials = Login().ReadOnlyData.Get("MaterialList");
	Start();
	const std::string sound = ReadFile(m_File);
	constexpr size_t kPage = 4096;
	// Three coarse damages come first: an empty file, 5000 bytes that are no database, and a file
	// cut in half.
	std::vector<std::string> damages{"", std::string(5000, 'x'), sound.substr(0, sound.size() / 2)};
	for(const char *word : {"Paint_001", "somebody"})
		for(size_t place = 0; (place = sound.find(word, place + 1)) != sound.npos;)
			damages.emplace_back(sound)[place]++;
	// Then each page in turn is overwritten with zeros, so that every part of the file is hit
	// once.
	for(size_t page = 0; page < sound.size(); page += kPage)
		damages.emplace_back(sound).replace(page, kPage, kPage, '\0');

	// The damaged files that the back end noticed, in the order in which it should have put them
	// aside.
	std::vector<std::string> putAside;
	for(const std::string &damaged : damages) {
		WriteFile(m_File, damaged);
		const DataMap records = Login().ReadOnlyData;
		ASSERT_EQ(records.Get("MaterialList"), materials) << "damage " << &damaged - damages.data();
		if(!records.Get(kRestoredKey).empty()) // not where the damage met unused room
			putAside.push_back(damaged);
		Start();
	}
	// If most damages went unnoticed, the comparison of the materials would prove little.
	ASSERT_GT(putAside.size(), damages.size() / 2);
	// The second file put aside gets the number 2, and the last one bears the count of all.
	// Comparing inside EXPECT_TRUE keeps a failure from printing two whole databases.
	EXPECT_TRUE(ReadFile(m_File + ".damaged2") == putAside[1]) << "none is overwritten";
	EXPECT_TRUE(std::filesystem::exists(m_File + ".damaged" + std::to_string(putAside.size())));
}

// A kill in the middle of a repair leaves no file. The copy must outlast it.
TEST_F(AccountFileTest, AFileWithoutAccountsGivesWayToItsCopy)
{
	SignInToEnd("somebody");
	Find(3);
	const std::string materials = Login().ReadOnlyData.Get("MaterialList");
	const std::function<void()> losses[] = {[&] { std::filesystem::remove(m_File); },
	                                        [&] { Database(m_File).Run("DELETE FROM accounts"); }};
	// The second round damages the file that the first one restored, so the copy has to be of use
	// again after a repair. The two losses differ: first there is no file at all, then a sound
	// database with no accounts in it.
	for(const auto &lose : losses) {
		Start();
		lose();
		const DataMap records = Login().ReadOnlyData;
		EXPECT_EQ(records.Get("MaterialList"), materials);
		EXPECT_FALSE(records.Get(kRestoredKey).empty()) << "the player hears of it";
	}
}

// As an update leaves it that gives a field another type.
TEST_F(AccountFileTest, AFieldOfAnotherTypeTakesItsDefaultAndNothingElse)
{
	// Each row names a record, a path in its JSON, a value of the wrong type to store there and
	// the value expected after reading. The last row replaces a whole list by a number.
	struct {
		const char *Key, *Path, *Stored, *Default;
	} const changes[] = {{"PlayerData", "$.Level", R"("ten")", "0"},
	                     {"OptionData", "$.m_Language", "[1]", R"("")"},
	                     {"ShipList", "$[3].Level", R"({"Now":[5]})", "0"},
	                     {"ShipList", "$[3].EquipList[0]", "true", R"("")"},
	                     {"QuestData", "$", "7", "[]"}};
	for(const auto &change : changes) {
		SCOPED_TRACE(change.Key + std::string(change.Path));
		const std::string before = Login("veteran").ReadOnlyData.Get(change.Key);
		Start();
		// SQLite builds both the stored and the expected record, so they differ only at the path
		// and not in how the JSON is written. json(?) inserts the value as JSON; without it, it
		// would become a string.
		auto with = [&](const char *value) {
			Database file(m_File);
			Query changed(file, "SELECT json_set(?, ?, json(?))", before, change.Path, value);
			return changed.Next() ? changed.Text(0) : "";
		};
		const std::string old = with(change.Stored);
		{
			Database file(m_File);
			// The sum has to change along with the value. Otherwise the record would count as
			// damaged and the account would come back from the copy, which is another case.
			Query(file, "UPDATE records SET value = ?1, sum = checksum(account, key, ?1) WHERE key = ?2", old, change.Key).Run();
		}
		const DataMap records = Login("veteran").ReadOnlyData;
		EXPECT_EQ(records.Get(change.Key), with(change.Default));
		// The record as it was before the default went in is kept in a database of its own, whose
		// name is told to the player.
		const std::string aside = records.Get(kUnreadKey);
		ASSERT_TRUE(aside.starts_with("accounts.db.unread"));
		Database kept(m_Folder + "/" + aside);
		Query value(kept, "SELECT value FROM records WHERE key = ?", change.Key);
		EXPECT_TRUE(value.Next() && value.Text(0) == old) << "nothing is lost";
		Start();
		EXPECT_FALSE(Login("veteran").ReadOnlyData.Contains(kUnreadKey)) << "it is told once";
	}
	Start();
	SignInToEnd("veteran");
}

TEST_F(AccountFileTest, AnAccountFromBeforeSomeSlotsAndSettingsGetsThem)
{
	Login("veteran");
	Start();
	{
		Database file(m_File);
		// Removes fields from a stored record. The same expression stands for the new value and
		// inside its sum, so the two agree.
		auto strip = [&](const char *key, const char *paths) {
			const std::string change = std::string("json_remove(value, ") + paths + ")";
			Query(file,
			      ("UPDATE records SET value = " + change + ", sum = checksum(account, key, " + change + ") WHERE key = ?")
			              .c_str(),
			      key)
			        .Run();
		};
		strip("OptionData", "'$.MasterVolume', '$.RepairNoti'");
		strip("ShipList", "'$[0].EquipList[3]', '$[0].CrewList', '$[0].ModernizationList'");
		strip("FleetDataList", "'$[0].ConsumableList', '$[0].ShipList[6]', '$[0].ShipPosition_X[6]', '$[0].ShipPosition_Y[6]'");
	}
	const Manager_Playfab &player = SignInToEnd("veteran");
	EXPECT_EQ(player.OptionData.MasterVolume, 100);
	EXPECT_TRUE(player.OptionData.RepairNoti);
	const PossessionShip &ship = *player.ShipList.at(0);
	// The slot cut from the end is there again. Crew, consumables and ships mark an empty slot
	// with "0", modules with an empty string, and a fleet place without a ship lies at -1.
	EXPECT_EQ(ship.EquipList.size(), 4u);
	EXPECT_EQ(ship.CrewList, std::vector<std::string>(2, "0"));
	EXPECT_EQ(ship.ModernizationList, std::vector<std::string>(5));
	const FleetData &fleet = *player.FleetDataList.at(0);
	EXPECT_EQ(fleet.ConsumableList, std::vector<std::string>(3, "0"));
	EXPECT_EQ(fleet.ShipList.size(), 7u);
	EXPECT_EQ(fleet.ShipList.back(), "0");
	EXPECT_EQ(fleet.ShipPosition_X.back(), -1);
}

TEST_F(AccountFileTest, AFolderThatCannotBeWrittenGetsAPlainSentence)
{
	try {
		// The back end creates no folder, so opening the file throws. The sentence names the
		// folder and not the file.
		EmbeddedBackEnd nowhere(m_Folder + "/missing/accounts.db");
		FAIL() << "it was opened";
	} catch(const std::runtime_error &error) {
		EXPECT_TRUE(std::string(error.what()).starts_with("The game can't save in " + m_Folder + "/missing."));
	}
}

TEST_F(AccountFileTest, WritesOutlastAFullDiskAndASignOut)
{
	SignInToEnd("somebody");
	const DateTime found = WriteTime();
	SetLogSink([](LogLevel, const std::string &) {});
	// The result is kept and asserted only after the log sink is restored, because a failed ASSERT
	// leaves the test at once and would skip that.
	bool left = false;
	{
		const FullDisk full;
		Find(10);
		// A second batch is sent while the first can't be stored. Both must be kept through the
		// sign-out, in all 10 + 6 = 16 writes.
		Find(6);
		left = LeaveAfterError();
	}
	SetLogSink(nullptr);
	ASSERT_TRUE(left);
	EXPECT_EQ(SignInToEnd("somebody").PlayerData.StorePartAdsTime, found.AddHours(8));
	EXPECT_EQ(ResourceCount("Paint_001"), 16);
}

TEST_F(AccountFileTest, KeptWritesThatHadArrivedAreNotAppliedAgain)
{
	SignInToEnd("veteran");
	const int paint = ResourceCount("Paint_001");
	// The first two writes are carried out but their answer is lost, so the game still holds them
	// when the third fails. After the next sign-in the sum must be 3; applying the first two again
	// would make it 5.
	SwitchService("answers", "ServerCall lost");
	Find(2);
	SwitchService("answers", "ServerCall fail");
	Find(1);
	ASSERT_TRUE(LeaveAfterError());
	SwitchService("answers", "on");
	SignInToEnd("veteran");
	EXPECT_EQ(ResourceCount("Paint_001"), paint + 3);
}

TEST_F(AccountFileTest, AWrongClockGivesAndTakesNothing)
{
	// Just after this midnight a day and a week have begun, so a clock set back by minutes lands
	// in the day and the week before.
	const DateTime midnight = DateTime::Of(2026, 5, 4); // of a Monday
	StartAt(midnight.AddMinutes(1)).SetCloudScript("DeleteAccountPropose", R"({"Propose":true})");
	Find(1);
	// The values after this second sign-in are the measure for all the clocks below.
	const AccountInfo info = StartAt(midnight.AddMinutes(2)).m_AccountInfo;
	ASSERT_TRUE(info.DeletePropose);
	const DateTime mailEnds = Player().MailDataList.back()->LimitTime;
	const size_t mails = Player().MailDataList.size();
	const int supplies = ResourceCount("Resource_103");

	// The clock goes back over midnight, then back by decades, then forward to shortly after the
	// start. None of these may renew the daily counter or the supplies.
	for(DateTime now : {midnight.AddMinutes(-1), DateTime::Of(2000, 1, 1), midnight.AddMinutes(10)}) {
		SCOPED_TRACE(now.ToString());
		Manager_Playfab &player = StartAt(now);
		Pass(1);
		EXPECT_EQ(ResourceCount("Resource_103"), supplies);
		EXPECT_EQ(player.LimitData.DailyLimit.LimitList.Get("Found"), 1);
		// The wait for ads moves with the clock, so about eight hours are left at any of these
		// times. The 900 seconds allow for the minutes that have passed: at ten past midnight it
		// is nine minutes less.
		EXPECT_NEAR(player.PlayerData.StorePartAdsTime.SecondsSince(now), 8 * 3600, 900);
		EXPECT_EQ(player.m_AccountInfo.JoinDate, info.JoinDate);
		EXPECT_EQ(player.m_AccountInfo.DeleteDate, info.DeleteDate);
		ASSERT_EQ(player.MailDataList.size(), mails);
		EXPECT_EQ(player.MailDataList.back()->LimitTime, mailEnds);
	}
}

TEST_F(AccountFileTest, WritesKeepTheirTimeAfterAClockIsSetBackByHours)
{
	SignInToEnd("somebody");
	Find(1);
	StartAt(m_Now.AddHours(-5));
	const DateTime found = WriteTime();
	QueueWrite(kFind, {{"Time", found}});
	Pass(3);
	Manager_Playfab::Instance()->SendWritesNow();
	// m_Now is already the clock that was set back, so this sign-in comes one minute later on it
	// and not five hours later.
	EXPECT_EQ(StartAt(m_Now.AddMinutes(1)).PlayerData.StorePartAdsTime, found.AddHours(8));
}
