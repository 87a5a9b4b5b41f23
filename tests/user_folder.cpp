// No test touches what belongs to the user who runs it: all of them start in a folder of this run's own, also
// after one that has used another and removed it.

#include <filesystem>

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/data/user_folder.h"

namespace {

class OwnUserFolder : public ::testing::EmptyTestEventListener {
	const std::string m_Folder = ::testing::TempDir() + "kelvarin_tests_" + std::to_string(getpid());
	void OnTestProgramStart(const ::testing::UnitTest &) override { engine::SetUserFolder(m_Folder); }
	void OnTestEnd(const ::testing::TestInfo &) override { engine::SetUserFolder(m_Folder); }
	void OnTestProgramEnd(const ::testing::UnitTest &) override { std::filesystem::remove_all(m_Folder); }
};
const bool s_Listens = (::testing::UnitTest::GetInstance()->listeners().Append(new OwnUserFolder), true);

} // namespace
