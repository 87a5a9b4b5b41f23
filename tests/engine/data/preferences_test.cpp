/*
 * Checks that stored settings outlive a change of user folder, a kill in the middle of writing and
 * a file that is no database. Each test works in a folder named after the process id, and TearDown
 * puts the former user folder back before it deletes that one.
 */
#include "engine/data/preferences.h"

#include <csignal>
#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/data/user_folder.h"
#include "engine/platform/platform.h"

using namespace engine;

namespace {

class PreferencesTest : public ::testing::Test {
protected:
	std::string before = UserFolder(), folder = ::testing::TempDir() + "preferences_" + std::to_string(getpid());
	void SetUp() override { SetUserFolder(folder + "/a"); }
	void TearDown() override
	{
		SetUserFolder(before);
		std::filesystem::remove_all(folder);
	}
	// What a game that is started now finds there.
	void Reopen()
	{
		// The Has call makes the preferences be used once under another folder. Without it the
		// switch away and back would pass unnoticed.
		std::string here = UserFolder();
		SetUserFolder(folder + "/elsewhere");
		Preferences::Has("");
		SetUserFolder(here);
	}
};

} // namespace

TEST_F(PreferencesTest, KeepsValuesForTheNextRun)
{
	Preferences::Set("locallog", "Google'; --");
	Preferences::Set("gone", "soon");
	Preferences::Remove("gone");
	std::string device = DeviceId();
	Reopen();
	EXPECT_EQ(Preferences::GetText("locallog"), "Google'; --");
	EXPECT_FALSE(Preferences::Has("gone"));
	EXPECT_EQ(DeviceId(), device);
}

TEST_F(PreferencesTest, SurvivesAKillWhileWriting)
{
	int ready[2];
	ASSERT_EQ(pipe(ready), 0);
	pid_t child = fork();
	// The child leaves this loop through SIGKILL or _exit alone, so it never runs the rest of the
	// test or TearDown.
	if(child == 0) {
		SetUserFolder(folder + "/killed");
		for(int i = 1;; ++i) {
			Preferences::Set("step", std::to_string(i));
			Preferences::Set("text", std::string(size_t(i % 5000), 'x'));
			if(i == 50 && write(ready[1], "!", 1) != 1)
				_exit(1);
		}
	}
	char signal;
	ASSERT_EQ(read(ready[0], &signal, 1), 1);
	kill(child, SIGKILL);
	waitpid(child, nullptr, 0);
	close(ready[0]);
	close(ready[1]);

	SetUserFolder(folder + "/killed");
	int step = std::stoi(Preferences::GetText("step", "0"));
	EXPECT_GE(step, 50);
	// The kill may fall between the two Set calls: with step 51 stored, the text has 51 letters or
	// still the 50 of the round before.
	int length = int(Preferences::GetText("text").size());
	EXPECT_TRUE(length == step % 5000 || length == (step - 1) % 5000);
}

TEST_F(PreferencesTest, ABrokenFileIsPutAside)
{
	std::filesystem::create_directories(folder + "/b");
	std::ofstream(folder + "/b/preferences.db") << "this has never been a database, not even a small one";
	SetUserFolder(folder + "/b");
	Preferences::Set("a", "kept");
	Reopen();
	EXPECT_EQ(Preferences::GetText("a"), "kept");
	EXPECT_TRUE(std::filesystem::exists(folder + "/b/preferences.broken"));
}
