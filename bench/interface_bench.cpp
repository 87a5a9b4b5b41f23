// The interface of a large screen: 3,000 elements, half of them hidden. An unchanged frame
// must cost less than a tenth of one in which everything is painted anew.

#include <benchmark/benchmark.h>

#include "engine/core/world.h"
#include "engine/draw/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

// Builds a screen of 500 cards with five parts each, in a world of its own, and times
// Interface::Prepare on it after everything has changed, after the root has moved, and when
// nothing was touched; a fourth benchmark asks what lies under one point. Each benchmark makes its
// own LargeScreen, whose constructor opens a windowless device and runs a few frames before the
// clock starts. ChangeAll runs with the clock stopped, so only the work it causes in Prepare is
// counted.
struct LargeScreen {
	static constexpr int kCards = 500, kPartsOfCard = 5;
	struct Drawing { // ends after the world
		~Drawing() { Device::Close(); }
	} drawing;
	World world;
	std::vector<Handle<Text>> texts;
	std::vector<Handle<Image>> images;
	Obj root;

	LargeScreen()
	{
		Device::Open({.window = false});
		SetScreenSize(1280, 720);
		root = NewObject("Screen");
		root->Add<Canvas>();
		const char *const icons[] = {"Star", "Timer", "Lock", "Icon_Anchor", "Battle"};
		for(int card = 0; card < kCards; card++) {
			Obj panel = NewObject("Card", root);
			panel->Add<Image>()->SetSprite(FindSprite("ui_general", "Panel_Inner"));
			// Twenty-five cards to a row: card 27 stands in column 2 of row 1, at left 100 and
			// bottom 35. Card 499, the last, ends at 1248 by 697, still within 1280 by 720.
			panel->Layout()->SetEdges(
			        {.left = std::to_string(card % 25 * 50), .bottom = std::to_string(card / 25 * 35), .w = "48", .h = "32"});
			for(int part = 0; part < kPartsOfCard; part++) {
				Obj child = NewObject("Part", panel);
				if(part < 3) {
					images.push_back(child->Add<Image>());
					images.back()->SetSprite(FindSprite("ui_general", icons[(card + part) % 5]));
				} else {
					texts.push_back(child->Add<Text>());
					texts.back()->SetFontSize(12);
					texts.back()->SetText("Lv. " + std::to_string(card));
				}
				child->Layout()->SetSize({24, 16});
			}
			panel->SetActive(card % 2 == 0);
		}
		for(int frame = 0; frame < 3; frame++)
			world.Frame();
	}
	// Every element changes its look and comes back into view.
	void ChangeAll()
	{
		root->SetActive(false);
		for(const Handle<Text> &text : texts) {
			// The size goes to 13 and back, so the text ends as it was although each call brought
			// a different value.
			text->SetFontSize(13);
			text->SetFontSize(12);
		}
		// The cards' own backgrounds are not in this list; only switching the root off and on
		// reaches them.
		for(const Handle<Image> &image : images) {
			image->SetFill(0.5f);
			image->SetFill(1);
		}
		root->SetActive(true);
	}
};

void InterfaceRebuild(benchmark::State &state)
{
	LargeScreen screen;
	for(auto _ : state) {
		state.PauseTiming();
		screen.ChangeAll();
		state.ResumeTiming();
		Interface::Get().Prepare();
	}
	// Runs after the loop, outside the timing, so that the counter is read after a whole frame.
	screen.world.Frame();
	state.counters["draw calls"] = Device::Get()->DrawCalls();
}

// As in a battle, where every marker follows its ship.
void InterfaceAllMoved(benchmark::State &state)
{
	LargeScreen screen;
	Vec3 place = screen.root->GetPosition();
	for(auto _ : state) {
		place.x += 1;
		screen.root->SetPosition(place);
		Interface::Get().Prepare();
	}
}

void InterfaceUnchanged(benchmark::State &state)
{
	LargeScreen screen;
	screen.world.Frame();
	for(auto _ : state)
		Interface::Get().Prepare();
}

void InterfaceHitTest(benchmark::State &state)
{
	LargeScreen screen;
	screen.world.Frame();
	for(auto _ : state)
		benchmark::DoNotOptimize(HitTest({600, 300}));
}

BENCHMARK(InterfaceRebuild)->Unit(benchmark::kMicrosecond);
BENCHMARK(InterfaceAllMoved)->Unit(benchmark::kMicrosecond);
BENCHMARK(InterfaceUnchanged)->Unit(benchmark::kMicrosecond);
BENCHMARK(InterfaceHitTest)->Unit(benchmark::kMicrosecond);

} // namespace
