/*
 * Base fixture that signs an account in, loads the main scene and leaves tests with the player's
 * records and a frame ready to click.
 */
#pragma once
// An admiral's lobby, as it stands after the sign-in.

#include "core/kit/manager_bundle_data.h"
#include "engine/tree/tree.h"
#include "engine/ui/text.h"
#include "lobby/frame/manager_ui.h"
#include "tests/backend/back_end_run.h"

class LobbyRun : public BackEndRun {
protected:
	// The sign-in has to come first, since player is a reference bound in the initialiser; frame
	// can be fetched only after the scene has loaded.
	LobbyRun() : player(SignInToEnd("veteran"))
	{
		NewObject("Manager_BundleData")->Add<Manager_BundleData>();
		BuildTree(R"(<o name="Manager_Audio"> <SoundSource/> <Manager_Audio/> <o name="AudioBGM"> <SoundSource/> </o> </o>)");
		m_World->LoadScene("MainScene");
		m_World->Frame();
		m_World->Frame();
		frame = Manager_UI::Instance();
		frame->LobbySetting();
		Pass(0.5);
	}
	bool IsShown(const std::string &path) const { return frame->Find(path)->IsActive(); }
	std::string TextOf(const std::string &path) const { return frame->Find(path)->Get<Text>()->GetText(); }

	Manager_Playfab &player;
	Handle<Manager_UI> frame;
};
