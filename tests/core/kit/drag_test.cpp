/*
 * Drives the dragging of ship cards and the scrolling of lists with injected pointer input,
 * stepping the world one frame after each event. The fixture builds a small formation screen whose
 * stub of the grid decides which columns are free and records the moves it is told of. Tests
 * press, move and let go, then compare that record with the card's position, the frame's colour
 * and the screen's edit mode. Two of them break a drag off, by hiding the grid or by pressing
 * again without a release.
 */
#include "core/kit/drag.h"

#include <gtest/gtest.h>

#include "core/helpers/static_function.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"

namespace {

// One row of six cells of 100 x 100, and a card of two cells on the second.
class TestGrid : public FormationGrid {
public:
	int taken = 4; // a column where another ship stands
	std::vector<Vec3> moved;
	int ShipLength(int) const override { return 2; }
	// Column 0 passes here, so the refusal that a test expects there has to come from outside this
	// stub.
	bool Formation_ShipPositionCheck(int, int x, int) override { return x != taken; }
	void Formation_ShipPosition_DragSet(int slot, int x, int y) override { moved.push_back({slot, x, y}); }
};

} // namespace
COMPONENT(TestGrid)

namespace {

class DragTest : public ::testing::Test {
protected:
	// Members are built in the order of their declaration, so the screen has its size before the
	// world and the canvas exist.
	struct Start {
		Start() { SetScreenSize(1280, 720); }
	} start;
	World world;
	Obj canvas = NewObject("Canvas");
	Obj grid, card, picture;
	Handle<TestGrid> screen;

	Obj Element(const std::string &name, Object *parent, Vec2 size)
	{
		Obj element = NewObject(name, parent);
		element->Add<Image>()->Layout().SetSizeDelta(size);
		return element;
	}
	void SetUp() override
	{
		canvas->Add<Canvas>();
		screen = canvas->Add<TestGrid>();
		grid = NewObject("Grid", canvas);
		grid->Add<LayoutRect>();
		for(int column = 0; column < 6; ++column) {
			Obj cell = Element(std::to_string(column) + "0", grid, {100, 100});
			cell->SetLocalPosition({column * 100, 0, 0});
			cell->Add<DropZone>();
		}
		card = Element("Ship_03", grid, {80, 80});
		card->SetLocalPosition({100, 0, 0});
		Obj background = Element("Image_BG", card, {80, 80});
		// Neither the background nor the frame takes the pointer, which leaves the picture as the
		// part of the card that can be seized.
		background->Get<Graphic>()->SetTouchable(false);
		Element("Image_Frame", background, {80, 80})->Get<Graphic>()->SetTouchable(false);
		picture = Element("Image_Move", background, {80, 80});
		// Cells are named column first, so "10" is the cell at x = 100, where the card stands.
		picture->Add<Dragable>()->ReturnParent = grid->Find("10");
		world.Frame();
	}
	// The middle of a column on the screen.
	Vec2 At(int column) { return {640 + column * 100, 360}; }
	// Presses at the first column, visits each one for a frame and lets go at the last. The list
	// must not be empty, as its first and last entries are read unchecked.
	void Drag(std::initializer_list<int> columns)
	{
		input::InjectMouse(At(*columns.begin()), true);
		world.Frame();
		for(int column : columns) {
			input::InjectMouseMove(At(column));
			world.Frame();
		}
		last = card->Find("Image_BG/Image_Frame")->Get<Graphic>()->GetColor();
		input::InjectMouse(At(columns.end()[-1]), false);
		world.Frame();
	}
	Color last; // of the frame, before the card was dropped
};

} // namespace

TEST_F(DragTest, ACardMovesToAFreeCell)
{
	Drag({1, 2, 3});
	EXPECT_EQ(last, Orvendale::StaticFunction::GetColor("Gray", 0.25f));
	ASSERT_EQ(screen->moved.size(), 1u);
	// Slot 3, column 3, row 0. The card then rests at 3 * 100 = 300.
	EXPECT_EQ(screen->moved[0], Vec3(3, 3, 0));
	EXPECT_NEAR(card->GetLocalPosition().x, 300, 0.01f);
	EXPECT_EQ(card->GetParent(), grid);
	EXPECT_FALSE(screen->isFormationEditMode);
	EXPECT_TRUE(picture->Get<Graphic>()->IsTouchable());
}

TEST_F(DragTest, ItReturnsFromWhereItDoesNotFit)
{
	Drag({1, 3, 4}); // another ship
	EXPECT_EQ(last, Orvendale::StaticFunction::GetColor("Red", 1));
	// This press finds the card at column 1 only if the refused drop has brought it back there.
	Drag({1, 0}); // half of it would hang over the edge
	EXPECT_EQ(last, Orvendale::StaticFunction::GetColor("Red", 1));
	EXPECT_TRUE(screen->moved.empty());
	EXPECT_NEAR(card->GetLocalPosition().x, 100, 0.01f);
}

TEST_F(DragTest, AScreenThatClosesUnderTheFingerLeavesNothingHanging)
{
	input::InjectMouse(At(1), true);
	world.Frame();
	for(int column : {2, 3}) {
		input::InjectMouseMove(At(column));
		world.Frame();
	}
	EXPECT_TRUE(screen->isFormationEditMode);
	grid->SetActive(false);
	// No frame passes in between: hiding the grid has to end the edit mode by itself.
	EXPECT_FALSE(screen->isFormationEditMode);
	grid->SetActive(true);
	// The drag is over by now, so this release must not count as a drop.
	input::InjectMouse(At(3), false);
	world.Frame();
	EXPECT_TRUE(screen->moved.empty());
	EXPECT_NEAR(card->GetLocalPosition().x, 100, 0.01f);
	EXPECT_TRUE(picture->Get<Graphic>()->IsTouchable());
}

TEST_F(DragTest, ADragWhoseEndWasMissedEndsWithTheNextPress)
{
	input::InjectMouse(At(1), true);
	world.Frame();
	for(int column : {2, 3}) {
		input::InjectMouseMove(At(column));
		world.Frame();
	}
	// A second press without a release before it. The card stays at column 3, where the drag had
	// brought it, and does not follow the pointer to column 5.
	input::InjectMouse(At(5), true);
	world.Frame();
	EXPECT_FALSE(screen->isFormationEditMode);
	EXPECT_NEAR(card->GetLocalPosition().x, 300, 0.01f);
}

TEST_F(DragTest, AListScrollsWhenTheDragBeginsOnAButton)
{
	Obj view = Element("View", canvas, {400, 200});
	Obj content = Element("Content", view, {400, 2000});
	Handle<ScrollRect> list = view->Add<ScrollRect>();
	list->SetContent(content->Layout());
	Obj button = Element("Button", content, {2000, 2000});
	button->Add<EventTriggerDrag>();
	Obj elsewhere = Element("Elsewhere", canvas, {10, 10});
	elsewhere->Add<EventTriggerDrag>();
	world.Frame();
	// With no list above it the component has removed itself within the frame.
	EXPECT_FALSE(elsewhere->Get<EventTriggerDrag>());
	Destroy(elsewhere);

	float before = content->GetLocalPosition().y;
	input::InjectMouse({640, 360}, true);
	world.Frame();
	// The pointer goes from 360 to 440 in four steps, and the list has to follow for more than 20
	// of these 80.
	for(int i = 1; i < 5; ++i) {
		input::InjectMouseMove({640, 360 + i * 20});
		world.Frame();
	}
	EXPECT_TRUE(EventTriggerDrag::IsUIDrag());
	EXPECT_GT(content->GetLocalPosition().y, before + 20);

	// A row may leave the list on the way.
	button->SetActive(false);
	before = content->GetLocalPosition().y;
	input::InjectMouseMove({640, 480});
	world.Frame();
	EXPECT_GT(content->GetLocalPosition().y, before + 20);
	input::InjectMouse({640, 480}, false);
	world.Frame();
	EXPECT_FALSE(EventTriggerDrag::IsUIDrag());
}
