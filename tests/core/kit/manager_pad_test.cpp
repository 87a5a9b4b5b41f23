/*
 * Runs the fetching of asset packs from the check to the popup and the finished list, with a
 * switchable service in place of the store. The fixture builds the popup from its card beside a
 * bundle manager, which receives the names of the packs once they are there.
 */
#include "core/kit/manager_pad.h"

#include <gtest/gtest.h>

#include "core/kit/manager_bundle_data.h"
#include "engine/platform/platform.h"
#include "engine/tree/tree.h"
#include "engine/ui/canvas.h"
#include "services/switches.h"

namespace {

class ManagerPadTest : public ::testing::Test {
protected:
	World world;
	Handle<Manager_Pad> pad;
	void SetUp() override
	{
		SetPlatform(Platform::Android);
		NewObject("Bundles")->Add<Manager_BundleData>();
		Obj object = BuildCard("scenes/opening/cards/manager_pad");
		pad = object->Get<Manager_Pad>();
		// The empty name must be passed over: the tests below expect two packs from these three
		// entries.
		pad->ondemandAssetPackNameList = {"ui_ship", "", "ui_part"};
		pad->isUISetting = true;
	}
	// Platform and services are global and would carry over into other tests.
	void TearDown() override
	{
		ResetServices();
		SetPlatform(Platform::Desktop);
	}
	bool IsShown() { return pad->UITransform->Get<CanvasGroup>()->GetAlpha() > 0; }
	void Pass(double seconds)
	{
		for(double passed = 0; passed < seconds; passed += 0.1)
			world.Frame(0.1);
	}
};

} // namespace

TEST_F(ManagerPadTest, ThePacksBundlesCanBeLoadedWithoutTheStore)
{
	Manager_BundleData &bundles = *Manager_BundleData::Instance();
	pad->ondemandAssetPackNameList = {"ui_ship", "ui_part"};
	bundles.StartRoutine(bundles.Refresh_Delay());
	// Starting the routine does not fill the list at once; that takes some frames.
	EXPECT_TRUE(bundles.List_AssetBundle.empty());
	Pass(0.2);
	EXPECT_EQ(bundles.List_AssetBundle, pad->ondemandAssetPackNameList);
}

TEST_F(ManagerPadTest, MissingPacksAreFetchedOnceARun)
{
	SwitchService("packs", "missing");
	pad->AssetBundleStart();
	Pass(1);
	EXPECT_TRUE(IsShown());
	EXPECT_FALSE(pad->isAllBundleLoaded);
	// Until this call the popup stays open and nothing counts as loaded.
	pad->DownloadStart();
	Pass(5);
	EXPECT_FALSE(IsShown());
	EXPECT_TRUE(pad->isAllBundleLoaded);
	EXPECT_EQ(Manager_BundleData::Instance()->List_AssetBundle, (std::vector<std::string>{"ui_ship", "ui_part"}));

	pad->AssetBundleStart(); // the title again
	// The popup must not even flash up, so it is looked for after two frames and not after a
	// second.
	world.Frame(0.1);
	world.Frame(0.1);
	EXPECT_FALSE(IsShown());
}

TEST_F(ManagerPadTest, WhatIsThereNeedsNoPopup)
{
	pad->AssetBundleStart();
	Pass(1);
	EXPECT_TRUE(pad->isAllBundleLoaded);
	EXPECT_FALSE(IsShown());
	EXPECT_EQ(pad->CompleteAssetPackList.size(), 2u);
}
