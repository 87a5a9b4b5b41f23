// The production facilities of a captain with over 300 ships, most of them free, and as many parts. A tab is to open in
// under 5 ms, with an undrawn frame, and a ship's card is to be filled in under 0.1 ms. The slowest tab, dismantling,
// takes 0.6 ms and a card 4 microseconds.

#include <benchmark/benchmark.h>

#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "engine/draw/device.h"
#include "engine/journey/player.h"
#include "engine/tree/tree.h"
#include "engine/ui/controls.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/manager_ui.h"
#include "tools/run/game_run.h"

namespace {

// Plays a scripted start that gives one captain hundreds of ships and parts, then times opening
// each listed tab of the production buildings and filling a single ship card. AtHome sets up the
// device and the run, hands the player to the benchmark's body and takes it all down again.
// OpenTab is driven by the table kTabs, one benchmark to a row, while FillShipCard is registered
// by the macro at the end.
constexpr const char *kStart = R"(
	set ShipList/[InstanceId=Destroyer_us_Fletcher-2]/HullStress 20
	copy ShipList/[InstanceId=Destroyer_us_Fletcher-2] 280
	copy PartList/0 280
	start account=captain scene=MainScene time=2026-05-01T12:00
	hover Lobby/Battle
)";

// The body runs its own timing loop; whatever it does before that loop is not measured. A failed
// journey, in the start or in the body, ends as a skipped benchmark with its message.
void AtHome(benchmark::State &state, const std::function<void(JourneyPlayer &player)> &bench)
{
	if(!Device::Open({.window = false, .everyFrame = false}))
		return state.SkipWithError("no OpenGL 3.3 here");
	try {
		// The player points to the runs and so is declared after them. Both are gone when the try
		// block ends, also on a failure, before the device is closed.
		JourneyRuns runs;
		JourneyPlayer player(&runs, "");
		player.PlayAll(kStart, "start");
		bench(player);
		state.counters["ships"] = double(Player().ShipList.size());
	} catch(const JourneyFailed &failure) {
		state.SkipWithError(failure.what());
	}
	Device::Close();
}

// The way is played once, untimed. After that the two buttons are pressed in turn, so each must be
// within reach once the other has been pressed.
struct Tab {
	const char *name;
	const char *way;             // from the home
	const char *opens, *another; // buttons: this tab's, and one that leaves it
};

constexpr const char *kDockyard = "tap Group_Center/Dockyard", *kLab = "tap Group_Center/Lab";
// The name becomes part of the benchmark's name. A way may hold several steps, parted by line
// breaks. For the two lists that open as popups, the button that leaves is the popup's own Close.
constexpr Tab kTabs[] = {
        {"Daily", kDockyard, "Dockyard/Group_Type/Daily", "Dockyard/Group_Type/Emergency"},
        {"Emergency", kDockyard, "Dockyard/Group_Type/Emergency", "Dockyard/Group_Type/Daily"},
        {"DryDock", kDockyard, "Dockyard/Group_Type/DryDock", "Dockyard/Group_Type/Daily"},
        {"Carriers", kDockyard, "Dockyard/Group_Type/CarrierBuild", "Dockyard/Group_Type/Daily"},
        {"DismantleShips", kDockyard, "Dockyard/Group_Type/Dismantle", "Dockyard/Group_Type/Daily"},
        {"DismantleParts", "tap Group_Center/Dockyard\n tap Dockyard/Group_Type/Dismantle",
         "Dockyard/Group_Dismantle/Group_Type/Equipment", "Dockyard/Group_Dismantle/Group_Type/WarShip"},
        {"OverhaulList",
         "tap Group_Center/Dockyard\n tap Dockyard/Group_Type/DryDock\n tap Group_DryDock/.../01\n"
         "tap Group_DryDock/Group_Type/Overhaul",
         "Dockyard/Group_DryDock/Group_Overhaul/Group_Empty", "Popup_DockyardOverhaulList/Image_Popup/Image_TopBG/Close"},
        {"Consumables", kLab, "Lab/Group_Type/Consumable", "Lab/Group_Type/Analysis"},
        {"Aircraft", kLab, "Lab/Group_Type/Aircraft", "Lab/Group_Type/Analysis"},
        {"Analysis", kLab, "Lab/Group_Type/Analysis", "Lab/Group_Type/Consumable"},
        {"AnalysisList", "tap Group_Center/Lab\n tap Lab/Group_Type/Analysis", "Lab/Group_Analysis/Group_Before/Image_Empty",
         "Popup_AnalysisShipList/Image_Popup/Image_TopBG/Close"},
        {"Modules", kLab, "Lab/Group_Type/Modernization", "Lab/Group_Type/Analysis"},
        {"Plates", "tap Group_Center/Factory", "Factory/Group_Type/Plate", "Factory/Group_Type/Consumable"},
        {"Goods", "tap Group_Center/Factory", "Factory/Group_Type/Consumable", "Factory/Group_Type/Plate"},
        {"TrainLine", "tap Group_Center/Train", "TrainStation/Group_Train/01", "TrainStation/Group_Train/00"},
};

void OpenTab(benchmark::State &state, const Tab &tab)
{
	AtHome(state, [&](JourneyPlayer &player) {
		player.PlayAll(tab.way, tab.name);
		// What is timed is this whole step: finding the button, the click, and the one frame that
		// follows.
		auto press = [&](const char *button) {
			Manager_UI::Instance()->Find<Button>(button)->Click();
			player.Frame();
		};
		auto leave = [&] {
			player.Wait(0.5);
			press(tab.another);
			player.Wait(0.5);
		};
		player.Wait(0.5);
		press(tab.opens); // draws the portraits
		// Each round begins and ends with the tab open, which is why it is left first, with the
		// clock stopped.
		for(auto _ : state) {
			state.PauseTiming();
			leave();
			state.ResumeTiming();
			press(tab.opens);
		}
	});
}

// Runs while statics are initialised, before main. The table is constexpr and therefore ready by
// then. The count is fixed at 20, so the library does not add rounds to fill its minimum time, in
// which the untimed leaving would not count.
const bool s_Added = [] {
	for(const Tab &tab : kTabs)
		benchmark::RegisterBenchmark(("OpenTab/" + std::string(tab.name)).c_str(), OpenTab, tab)
		        ->Iterations(20)
		        ->Unit(benchmark::kMillisecond);
	return true;
}();

// Each of her ships in turn, on one card.
void FillShipCard(benchmark::State &state)
{
	AtHome(state, [&](JourneyPlayer &) {
		const Obj card = BuildCard("ui/card/ship", &Manager_UI::Instance()->GetObject());
		const Records<PossessionShip> &ships = Player().ShipList;
		// Shows each ship once before the clock starts, so that work done only at a ship's first
		// showing is not measured.
		for(const Ref<PossessionShip> &ship : ships)
			ShipFrameSetting(card, *ship, true);
		// Counts on without end, and the remainder wraps it: with 300 ships, the call numbered 300
		// from zero shows the first again. The list must not be empty.
		size_t next = 0;
		for(auto _ : state)
			ShipFrameSetting(card, *ships[next++ % ships.size()], true);
	});
}

} // namespace

BENCHMARK(FillShipCard)->Iterations(5000)->Unit(benchmark::kMicrosecond);
