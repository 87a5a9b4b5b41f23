// What the lobby's screens cost a player who owns much, apart from their pixels (those are screens_bench.cpp's), and
// the two scenes in it that move. A tab is to open in under 5 ms, a ship's card to be filled in under 0.1 ms.

#include "bench/bench_run.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "engine/input/input.h"
#include "engine/tree/tree.h"
#include "engine/ui/controls.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/ship_presentation.h"
#include "lobby/frame/home_buildings.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/ships/item_lists.h"
#include "modes/sortie/battle_entry.h"
#include "rules/building.h"
#include "rules/items.h"

namespace {

constexpr size_t kShips = 300;

// Over 300 ships, most of them free, and as many parts.
constexpr const char *kRichCaptain = R"(
	set ShipList/[InstanceId=Destroyer_us_Fletcher-2]/HullStress 20
	copy ShipList/[InstanceId=Destroyer_us_Fletcher-2] 280
	copy PartList/0 280
	start account=captain scene=MainScene time=2026-05-01T12:00
	hover Lobby/Battle
)";

// --- Tabs and lists

struct Tab {
	const char *name;
	const char *way;             // from the home
	const char *opens, *another; // buttons: this tab's, and one that leaves it
};

constexpr const char *kDockyard = "tap Group_Center/Dockyard", *kLab = "tap Group_Center/Lab";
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
        {"BookEquipment", "tap Group_Right/Collection", "Collection/Group_Type/Equipment", "Collection/Group_Type/Crew"},
        {"TrainLine", "tap Group_Center/Train", "TrainStation/Group_Train/01", "TrainStation/Group_Train/00"},
};

void OpenTab(benchmark::State &state, const Tab &tab)
{
	AfterSteps(state, kRichCaptain, [&](JourneyPlayer &player) {
		player.PlayAll(tab.way, tab.name);
		auto press = [&](const char *button) {
			Lobby().Find<Button>(button)->Click();
			player.Frame();
		};
		auto leave = [&] {
			player.Wait(0.5);
			press(tab.another);
			player.Wait(0.5);
		};
		player.Wait(0.5);
		press(tab.opens); // draws the portraits
		for(auto _ : state) {
			state.PauseTiming();
			leave();
			state.ResumeTiming();
			press(tab.opens);
		}
	});
}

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
	AfterSteps(state, kRichCaptain, [&](JourneyPlayer &) {
		const Obj card = BuildCard("ui/card/ship", &Lobby().GetObject());
		const Records<PossessionShip> &ships = Player().ShipList;
		for(const Ref<PossessionShip> &ship : ships)
			ShipFrameSetting(card, *ship, true);
		size_t next = 0;
		for(auto _ : state)
			ShipFrameSetting(card, *ships[next++ % ships.size()], true);
	});
}

void SortShips(benchmark::State &state)
{
	AfterSteps(state, kRichCaptain, [&](JourneyPlayer &) {
		for(int number = 0; const Ref<PossessionShip> &ship : Player().ShipList)
			ship->Level = number++ * 37 % 100 + 1;
		ItemLists &lists = *::Screen<ItemLists>();
		lists.ShipSort_Grade = "1_2_3_4_5";
		lists.ShipSort_Type = "BB_CL_DD";
		lists.ShipSort_isFleet = true;
		for(auto _ : state)
			lists.ShipSorting();
		state.counters["listed"] = double(lists.SortShipList.size());
	});
}

// Ten full fleets, whose ships are the last of 300. The portraits are drawn before the clock starts.
void FillFleetPicker(benchmark::State &state)
{
	AfterSteps(state, kVeteranAtHome, [&](JourneyPlayer &) {
		while(Player().ShipList.size() < kShips)
			AddShip(MakeShip(DrawShip("Ship")));
		Player().FleetDataList.assign(10, nullptr);
		Player().BuildingData.PortData.EscortList.clear();
		auto ship = Player().ShipList.rbegin();
		for(Ref<FleetData> &fleet : Player().FleetDataList) {
			fleet = std::make_shared<FleetData>(FleetData::MakeEmpty());
			fleet->ShipList[0] = Player().CarrierList.at(0)->InstanceId;
			for(size_t slot = 1; slot < fleet->ShipList.size(); slot++)
				fleet->ShipList[slot] = (*ship++)->InstanceId;
		}
		FleetPicker &picker = ::Screen<BattleEntry>()->Picker();
		const FleetPicker::Errand errand{.Terms = [](const Obj &, int) { return true; }};
		picker.SelectFleetRefresh(errand);
		for(auto _ : state)
			picker.SelectFleetRefresh(errand);
	});
}

// Seven level-ups and ten escorts among 300 ships. The countdowns run once, or 101 times side by side: a hundredth
// of the difference is what they cost.
void Countdowns(benchmark::State &state)
{
	AfterSteps(state, kVeteranAtHome, [&](JourneyPlayer &) {
		Records<PossessionShip> &ships = Player().ShipList;
		while(ships.size() < kShips)
			ships.insert(ships.begin(), MakeShip(ships[0]->Index));
		for(const HomeBuilding &building : HomeBuildings())
			BuildingOf(building.type).LevelUpStartTime = World::Get().Clock.UtcNow();
		Records<EscortData> &escorts = Player().BuildingData.PortData.EscortList;
		escorts.clear();
		for(int fleet = 0; fleet < 10; fleet++) {
			escorts.push_back(std::make_shared<EscortData>(1 + fleet / 3, 1 + fleet % 3));
			escorts.back()->Fleet = fleet;
		}
		for(int64_t more = 1; more < state.range(0); more++)
			LobbyTask::StartAll(Lobby());
		for(auto _ : state)
			World::Get().Frame();
	});
}

// --- Scenes that move

void DrawFrames(benchmark::State &state, JourneyPlayer &player)
{
	Device::Get()->SetEveryFrame(true);
	player.Wait(0.5); // the first pictures make the shaders
	MeasureFrames(state);
}

// The cuts of a battleship's film, or its closing shot with confetti and fireworks.
void ShipFilmFrame(benchmark::State &state)
{
	AfterSteps(state, kVeteranAtHome, [&](JourneyPlayer &player) {
		::Screen<ShipPresentation>()->ShipPresentationStart("BattleShip_us_Iowa");
		player.Wait(state.range(0) != 0 ? 14 : 2);
		DrawFrames(state, player);
	});
}

Routine KeepFiring()
{
	for(bool isDown = true;; isDown = !isDown) {
		input::InjectMouse({640, 420}, isDown);
		co_await NextFrame();
	}
}

// The book's fourth battleship fires her nine barrels as often as she can.
void ViewerSalvoFrame(benchmark::State &state)
{
	AfterSteps(state, kVeteranAtHome, [&](JourneyPlayer &player) {
		player.PlayAll("tap Group_Right/Collection\n tap Group_Warship/ScrollView/Content/003\n wait 1\n tap Image_Aim", "book");
		Lobby().StartRoutine(KeepFiring());
		player.Wait(3);
		DrawFrames(state, player);
	});
}

} // namespace

BENCHMARK(FillShipCard)->Iterations(5000)->Unit(benchmark::kMicrosecond);
BENCHMARK(FillFleetPicker)->Unit(benchmark::kMillisecond);
BENCHMARK(Countdowns)->Arg(1)->Arg(101)->Unit(benchmark::kMillisecond);
BENCHMARK(ShipFilmFrame)->ArgName("closing")->Arg(0)->Arg(1)->Iterations(200)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(ViewerSalvoFrame)->Iterations(150)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(SortShips)->Unit(benchmark::kMicrosecond);
