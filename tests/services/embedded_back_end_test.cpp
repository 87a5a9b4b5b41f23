/*
 * Tests the embedded back end through its own calls, without a signed-in game. Await turns a call
 * with callbacks into a plain result by running frames until the answer arrives; Login and Call
 * are built on it. Accounts lie in accounts.db in the test's folder, and some tests open this file
 * a second time to act as another program or to look at what was stored. Calls work on the account
 * that signed in last, so a Login has to come first.
 */
#include "services/embedded/embedded_back_end.h"

#include <csignal>
#include <sys/wait.h>

#include "core/records/lookup.h"
#include "engine/data/json.h"
#include "services/cloud_answer.h"
#include "services/embedded/account_store.h"
#include "services/embedded/database.h"
#include "services/embedded/title_content.h"
#include "services/embedded/write_handler.h"
#include "tests/backend/back_end_run.h"
#include "tests/content/delivered.h"

namespace {

// Adds one for each write carried out, so the stored number can be compared with the number of
// answers.
const WriteHandler count({"Test", "Count"}, [](WriteCall &write) { write.Player.AnalyticsStatus["Counted"]++; });

// Talks to the back end without a game before it.
class EmbeddedBackEndTest : public BackEndRun {
protected:
	// The answer must not arrive inside the call, because callers may rely on their own code
	// finishing first. After an error or when no answer comes, a default result is returned and
	// the test goes on.
	template<class T>
	T Await(std::function<void(Reply<T>)> request)
	{
		std::optional<T> answer;
		request({[&](const T &result) { answer = result; }, [](const ServiceError &error) { FAIL() << error.Report(); }});
		EXPECT_FALSE(answer) << "an answer never comes inside the call";
		RunUntil([&] { return answer.has_value(); });
		return answer.value_or(T());
	}
	LoginResult Login(const std::string &name)
	{
		return Await<LoginResult>([&](auto reply) { BackEnd().Login(SignInMethod::CustomId, name, reply); });
	}
	// The answer is JSON within JSON: FunctionResult holds the outer result, whose CustomData is
	// again a text with the records. The outer one stays in last, where tests read its error code
	// and call version.
	DataMap Call(const char *function, const std::string &parameter = "{}")
	{
		auto result = Await<CloudScriptResult>([&](auto reply) { BackEnd().ExecuteCloudScript(function, parameter, reply); });
		EXPECT_FALSE(result.Error);
		last = FromJson<CustomExeCuteCloudScriptResult>(result.FunctionResult);
		return last.CustomData.empty() ? DataMap() : FromJson<DataMap>(last.CustomData);
	}
	CustomExeCuteCloudScriptResult last;
};

} // namespace

TEST_F(EmbeddedBackEndTest, DaysAndWeeksTurnAtMidnight)
{
	const Delivered tables; // each day deals envelopes from them
	Login("somebody");
	Call("AccountSetting", R"({"Mail":""})");
	auto limits = [&] { return FromJson<LimitData>(Call("LimitCheck")["LimitData"]); };
	// Each period is stored by its first midnight. Friday, 1 May 2026 belongs to the week of
	// Monday, 27 April; on 4 May a new day and a new week begin, but the month stays.
	EXPECT_EQ(limits().DailyLimit.LastCheckTime, DateTime::Of(2026, 5, 1));
	EXPECT_EQ(limits().WeeklyLimit.LastCheckTime, DateTime::Of(2026, 4, 27)) << "a Monday";
	m_World->Clock.SetUtc(DateTime::Of(2026, 5, 4));
	EXPECT_EQ(limits().DailyLimit.LastCheckTime, DateTime::Of(2026, 5, 4));
	EXPECT_EQ(limits().WeeklyLimit.LastCheckTime, DateTime::Of(2026, 5, 4));
	EXPECT_EQ(limits().MonthlyLimit.LastCheckTime, DateTime::Of(2026, 5, 1));
}

TEST_F(EmbeddedBackEndTest, ANameBelongsToOnePlayer)
{
	auto rename = [&](const char *name) {
		// -1 means that no answer has come yet, 0 is success and anything above is the error's
		// code.
		int code = -1;
		BackEnd().UpdateDisplayName(name,
		                            {[&](const Done &) { code = 0; }, [&](const ServiceError &error) { code = error.Code; }});
		RunUntil([&] { return code >= 0; });
		return code;
	};
	Login("first");
	EXPECT_EQ(rename("Nelson"), 0);
	Login("second");
	// Names that differ only in capitals count as the same.
	EXPECT_EQ(rename("NELSON"), kNameNotAvailable);
	EXPECT_EQ(rename("Yi"), 0);
	EXPECT_EQ(Login("first").DisplayName, "Nelson");
}

TEST_F(EmbeddedBackEndTest, CapitalsAndOuterBlanksInASignInNameMatterOnlyBetweenAccountsThatDifferInNothingElse)
{
	const std::string admiral = Login("Адмирал").PlayerId, captain = Login("Captain").PlayerId;
	EXPECT_EQ(Login("адмирал").PlayerId, admiral);
	EXPECT_EQ(Login("captain").PlayerId, captain);
	EXPECT_EQ(Login("captain").DisplayName, ReadSample("captain").Name) << "the sample account";
	// The wide blank U+3000 is ignored like an ordinary one.
	for(const char *typed : {"Captain ", " captain", "captain \u3000 "})
		EXPECT_EQ(Login(typed).PlayerId, captain) << "'" << typed << "'";
	EXPECT_EQ(Login("veteran ").DisplayName, ReadSample("veteran").Name);

	// Creates the account directly in the store. A sign-in would find the account that already
	// exists under a similar name and never make a second one. Typed exactly, each name still
	// leads to its own account.
	const auto addOlder = [&](const char *name) {
		Account older;
		AccountStore(m_Folder + "/accounts.db").Create(older, SignInMethod::CustomId, name);
		EXPECT_EQ(Login(name).PlayerId, older.Id());
		return older.Id();
	};
	addOlder("captain");
	addOlder("Captain ");
	// Three accounts now differ only in capitals and blanks, and the exact spelling decides.
	EXPECT_EQ(Login("Captain").PlayerId, captain);
	const std::string nelson = addOlder("nelson");
	addOlder("Nelson ");
	// No account has exactly this name. The one that differs in capitals is preferred to the one
	// that differs in a blank.
	EXPECT_EQ(Login("Nelson").PlayerId, nelson) << "a blank was typed by accident";
}

TEST_F(EmbeddedBackEndTest, AnAccountGoesAWeekAfterThePlayerAskedForIt)
{
	const std::string id = Login("somebody").PlayerId;
	Call("AccountSetting", R"({"Mail":""})");
	Call("DeleteAccountPropose", R"({"Propose":true})");
	// Both times are counted from the day of the request. Signing in shortly before the week is
	// over neither loses the account nor withdraws the request.
	m_World->Clock.SetUtc(m_Now.AddDays(6.9));
	EXPECT_EQ(Login("somebody").PlayerId, id);
	m_World->Clock.SetUtc(m_Now.AddDays(7.1));
	const LoginResult anew = Login("somebody");
	EXPECT_NE(anew.PlayerId, id);
	EXPECT_TRUE(anew.ReadOnlyData.empty());
}

TEST_F(EmbeddedBackEndTest, ASecondSignInEndsTheFirst)
{
	// A second back end on the same file stands for another computer. Its answer isn't needed: the
	// sign-in counts as soon as it is stored.
	EmbeddedBackEnd elsewhere(m_Folder + "/accounts.db");
	Login("somebody");
	elsewhere.Login(SignInMethod::CustomId, "somebody", {[](const LoginResult &) {}, [](const ServiceError &) {}});
	Call("LimitCheck");
	EXPECT_EQ(last.ErrorCode, int(AnswerCode::DuplicateSignIn));
}

// A second process writes without end and tells after each answer how many there were.
TEST_F(EmbeddedBackEndTest, WhatWasAnsweredSurvivesAKill)
{
	Login("somebody");
	Call("AccountSetting", R"({"Mail":""})");
	int total = 0;
	for(int round = 0; round < 12; round++) {
		// The back end is dropped before the fork, because an open SQLite connection must not be
		// carried over into a child process.
		SetBackEnd(nullptr);
		int answers[2];
		ASSERT_EQ(pipe(answers), 0);
		const pid_t child = fork();
		if(child == 0) {
			Login("somebody");
			// The byte goes out only after Call has returned, so each byte stands for a write that
			// was answered.
			for(char one = 1;; (void)!write(answers[1], &one, 1))
				Call("ServerCall", R"({"Data":[{"DataType":"Test","ActionType":"Count","Value":{}}],"CallVersion":)" +
				                           std::to_string(last.RefreshCallVersion) + "}");
		}
		// The parent must close its writing end, or the last loop would wait forever: a pipe ends
		// only when nobody can write to it.
		close(answers[1]);
		char one;
		// Waits for the first answer, so that the kill can't come before the child has written
		// anything.
		int heard = int(read(answers[0], &one, 1));
		usleep(useconds_t(rand() % 15000));
		kill(child, SIGKILL);
		waitpid(child, nullptr, 0);
		// Bytes sent before the kill are still in the pipe and have to be counted too.
		while(read(answers[0], &one, 1) == 1)
			heard++;
		close(answers[0]);

		const int stored = FromJson<OrderedMap<int>>(Login("somebody").ReadOnlyData["AnalyticsStatus"]).Get("Counted");
		Database file(m_Folder + "/accounts.db");
		Query check(file, "PRAGMA integrity_check");
		ASSERT_TRUE(check.Next() && check.Text(0) == "ok");
		ASSERT_GT(heard, 0);
		ASSERT_GE(stored, total + heard);
		// The kill may fall between storing a write and telling of it, so one more than was heard
		// is allowed. With 40 before and 25 heard, 65 or 66 is right.
		ASSERT_LE(stored, total + heard + 1);
		// Goes on from the stored number, which includes a write that was never told.
		total = stored;
	}
}
