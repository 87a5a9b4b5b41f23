/*
 * Checks that a fade starts from the opacity reached so far, ends exactly on its target and then
 * leaves the opacity to its field.
 */
#include "core/kit/fade_canvas.h"

#include <gtest/gtest.h>

TEST(FadeCanvas, TurnsBackFromWhatItHasReached)
{
	World world;
	Obj object = NewObject("Cover");
	Handle<CanvasGroup> group = object->Add<CanvasGroup>();
	object->Add<Image>();
	Handle<FadeCanvas> cover = object->Add<FadeCanvas>();
	cover->FadeIn(1);
	for(int i = 0; i < 4; i++)
		world.Frame(0.125);
	EXPECT_FLOAT_EQ(group->GetAlpha(), 0.5f);
	cover->FadeOut(1);
	for(int i = 0; i < 4; i++)
		world.Frame(0.125);
	// Half the time covers half the way that was left: 0.5 + 0.5 * 0.5.
	EXPECT_FLOAT_EQ(group->GetAlpha(), 0.75f);
	cover->FadeIn(0); // no time, no change
	world.Frame(0.125);
	EXPECT_TRUE(cover->isFading);
	EXPECT_FLOAT_EQ(group->GetAlpha(), 0.75f);
	cover->FadeIn(0.3f);
	for(int i = 0; i < 3; i++)
		world.Frame(0.125);
	EXPECT_EQ(group->GetAlpha(), 0);
	EXPECT_FALSE(cover->isFading);
	cover->opacity = 0.4f;
	world.Frame();
	EXPECT_EQ(group->GetAlpha(), 0.4f);
}
