#pragma once
// A game without a window: one world with the managers of a signed-in run, on a folder of its own.

#include <filesystem>

#include "backend/manager_playfab.h"
#include "engine/data/user_folder.h"
#include "services/switches.h"
#include "tests/frame_run.h"

class BackEndRun : public FrameRun {
protected:
	BackEndRun()
	{
		std::filesystem::remove_all(m_Folder);
		SetUserFolder(m_Folder);
		ResetServices();
		Start();
	}
	~BackEndRun() override
	{
		m_World.reset();
		ResetServices();
		std::filesystem::remove_all(m_Folder);
		SetUserFolder(m_FolderBefore);
	}

	void Start()
	{
		m_World.reset();
		m_World = std::make_unique<World>();
		m_World->Clock.SetUtc(m_Now);
	}
	// A manager that signs in by itself.
	Manager_Playfab &SignIn(const std::string &account)
	{
		Obj object = NewObject("Manager_Playfab");
		object->SetActive(false);
		Handle<Manager_Playfab> player = object->Add<Manager_Playfab>();
		player->m_SignID = account;
		object->SetActive(true);
		return *player;
	}
	Manager_Playfab &SignInToEnd(const std::string &account)
	{
		Manager_Playfab &player = SignIn(account);
		EXPECT_TRUE(RunUntil([&] { return player.m_LoginSequenceComplete; }));
		return player;
	}

	const std::string m_FolderBefore = UserFolder();
	const std::string m_Folder = std::filesystem::temp_directory_path() / ("kelvarin-test-" + std::to_string(getpid()));
	DateTime m_Now = DateTime::Of(2026, 5, 1, 12).AddSeconds(0.4); // nobody plays on the full second
	std::unique_ptr<World> m_World;
};
