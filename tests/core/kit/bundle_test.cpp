/*
 * Checks how pictures are found by bundle and name, what comes back when there is none, and when
 * bundles are loaded. Each test makes its World first and then adds the manager to an object.
 */
#include "core/kit/manager_bundle_data.h"

#include <gtest/gtest.h>

#include "engine/platform/platform.h"

TEST(BundleData, AnswersByBundleAndName)
{
	World world;
	Handle<Manager_BundleData> bundles = NewObject("Bundles")->Add<Manager_BundleData>();
	Sprite icon = bundles->GetImage("ui_general", "UI_Icon_ShipType_BB");
	ASSERT_TRUE(icon);
	EXPECT_EQ(icon->name, "UI_Icon_ShipType_BB");
	EXPECT_EQ(bundles->GetImage("ui_general", "UI_Icon_ShipType_BB"), icon);
	EXPECT_EQ(bundles->GetImage("ui_general", ""), bundles->DefaultSprite);
	// An unknown bundle is answered like an unknown name, with the default picture.
	EXPECT_EQ(bundles->GetImage("ui_nothing", "Any"), bundles->DefaultSprite);
	EXPECT_NE(bundles->GetImage("ui_ship", "BB_us_Iowa"), bundles->DefaultSprite); // drawn from her model
	EXPECT_EQ(bundles->GetImage("ui_ship", "Nonsense"), bundles->DefaultSprite);
	EXPECT_NE(bundles->GetImage("ui_aircraft", "Aircraft_US_F_3"), bundles->DefaultSprite);
	EXPECT_EQ(bundles->GetImage("ui_aircraft", "Nonsense"), bundles->DefaultSprite);
	EXPECT_FALSE(bundles->GetGameObject("object_npc", ""));
	EXPECT_EQ(bundles->GetTexture("ui_general", "UI_Icon_ShipType_BB"), icon);

	// Two pictures from one bundle may add only one entry, as the second finds it loaded.
	size_t loaded = bundles->List_AssetBundle.size();
	bundles->GetImage("ui_modernization", "Line_01");
	bundles->GetImage("ui_modernization", "Line_02");
	EXPECT_EQ(bundles->List_AssetBundle.size(), loaded + 1);
}

TEST(BundleData, APhoneStartsWithNone)
{
	World world;
	SetPlatform(Platform::Android);
	EXPECT_TRUE(NewObject("Bundles")->Add<Manager_BundleData>()->List_AssetBundle.empty());
	// The platform outlives the test, so it must be set back for those that follow.
	SetPlatform(Platform::Desktop);
}
