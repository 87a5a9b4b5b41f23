// No test touches what belongs to the user who runs it: all of them start with an empty folder of their own.

#include <filesystem>

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/data/user_folder.h"

namespace {

class OwnUserFolder : public ::testing::Environment {
	const std::string m_Folder = ::testing::TempDir() + "kelvarin_tests_" + std::to_string(getpid());
	void SetUp() override { engine::SetUserFolder(m_Folder); }
	void TearDown() override { std::filesystem::remove_all(m_Folder); }
};
const auto *const s_Environment = ::testing::AddGlobalTestEnvironment(new OwnUserFolder);

} // namespace
