// The ways in that phones offer, with a run that poses as one.

#include "engine/data/preferences.h"
#include "engine/platform/platform.h"
#include "engine/tree/tree.h"
#include "tests/backend/back_end_run.h"

namespace {

// Poses as a phone whose accounts can be signed in to. The platform and the secure store aren't
// part of the world that the base class takes down, so the destructor resets them, or a later test
// would start as a phone with a kept Apple user.
class PlatformSignInTest : public BackEndRun {
protected:
	PlatformSignInTest() { SwitchService("accounts", "available"); }
	~PlatformSignInTest() override
	{
		SecureStore::Set("AppleUserId", "");
		SetPlatform(Platform::Desktop);
	}

	// The object stays inactive until the flag is set, because the manager begins to sign in as
	// soon as it wakes. The platform has to be set before that too.
	Manager_Playfab &SignInOn(Platform platform)
	{
		SetPlatform(platform);
		Obj object = NewObject("Manager_Playfab");
		object->SetActive(false);
		Handle<Manager_Playfab> player = object->Add<Manager_Playfab>();
		player->m_CustomLoginOnly = false;
		object->SetActive(true);
		return *player;
	}
};

} // namespace

TEST_F(PlatformSignInTest, AGooglePlayerIsRemembered)
{
	// The choice kept from an earlier run spares the player the question; signing out must clear
	// it again.
	Preferences::Set("locallog", "Google");
	Manager_Playfab &player = SignInOn(Platform::Android);
	ASSERT_TRUE(RunUntil([&] { return player.m_LoginSequenceComplete; }));
	EXPECT_EQ(player.m_LocalLogin, "Google_Confirm");
	EXPECT_TRUE(player.isGoogleLinked);
	player.SignOut();
	ASSERT_TRUE(RunUntil([] { return !Manager_Playfab::Instance(); }));
	EXPECT_EQ(Preferences::GetText("locallog"), "");
}

TEST_F(PlatformSignInTest, AGuestIsAskedEveryTimeAndStaysAGuest)
{
	// Just enough of the opening scene for the manager to find the choice by its path. It starts
	// invisible and locked, so an alpha of 1 further down can only come from the sign-in.
	BuildTree(
	        R"(<o name="Manager_UI_Opening"><o name="Sequence"><o name="Login"><o name="SelectLogin"> <CanvasGroup alpha="0" interactable="false"/>
		<o name="Group_BG"><o name="GoogleSignin"/><o name="AppleSignin"/></o></o></o></o></o>)");
	Preferences::Set("locallog", "Local");
	// The login fails from the start, so the guest's first attempts within the three seconds below
	// come to nothing and must be repeated once the answers are back.
	SwitchService("answers", "Login fail");
	Manager_Playfab &player = SignInOn(Platform::Android);
	auto &choice = *World::Get().Find("Manager_UI_Opening/Sequence/Login/SelectLogin")->Get<CanvasGroup>();
	ASSERT_TRUE(RunUntil([&] { return choice.GetAlpha() == 1; }));
	EXPECT_TRUE(choice.IsInteractable());
	// Takes the place of a tap on the guest's button.
	player.m_LocalLogin = "Local";
	Pass(3);
	SwitchService("answers", "on");
	ASSERT_TRUE(RunUntil([&] { return player.m_LoginSequenceComplete; }));
	EXPECT_EQ(player.m_LocalLogin, "Local_Confirm");
	EXPECT_FALSE(player.isGoogleLinked);
	EXPECT_FALSE(player.isCall);
}

TEST_F(PlatformSignInTest, AnAppleCredentialSignsIn)
{
	Manager_Playfab &player = SignInOn(Platform::Apple);
	ASSERT_TRUE(RunUntil([&] { return player.m_LoginSequenceComplete; }));
	EXPECT_TRUE(player.isAppleSignComplete);
	EXPECT_EQ(player.m_LocalLogin, "Apple_Confirm") << "no guest";
}

TEST_F(PlatformSignInTest, AKeptAppleCredentialIsUsedAgain)
{
	// With a user id in the store the sign-in takes the kept credential, which the email at the
	// end gives away.
	SecureStore::Set("AppleUserId", "kept");
	SecureStore::Set("AppleEmail", "kept@example.com");
	SecureStore::Set("IdentityToken", "kept-token");
	Manager_Playfab &player = SignInOn(Platform::Apple);
	ASSERT_TRUE(RunUntil([&] { return player.m_LoginSequenceComplete; }));
	EXPECT_EQ(player.AppleEmail, "kept@example.com");
}

TEST_F(PlatformSignInTest, AFailedGoogleSignInReturnsToTheChoice)
{
	// Overrides the constructor's "available", so that the Google sign-in fails although Google is
	// the remembered choice.
	SwitchService("accounts", "on");
	Preferences::Set("locallog", "Google");
	Manager_Playfab &player = SignInOn(Platform::Android);
	EXPECT_TRUE(RunUntil([&] { return player.m_LoginProgressReset; }));
	// A callback still counted as awaited would mean that the failed attempt hasn't ended.
	EXPECT_EQ(player.isCallBackWait, 0);
}
