// The lobby of an admiral with every building at its height: a frame at 1280 x 720, and the
// time from the order to load it until it stands, without the waits that the loading screen keeps.

#include <benchmark/benchmark.h>

#include <filesystem>

#include "backend/manager_playfab.h"
#include "engine/data/user_folder.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "lobby/equipment/ship_presentation.h"
#include "lobby/frame/home_buildings.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/frame/manager_ui.h"
#include "modes/sortie/battle_entry.h"
#include "rules/building.h"
#include "rules/items.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/ship_window.h"

namespace {

class SignedInRun {
public:
	SignedInRun()
	{
		std::filesystem::remove_all(m_Folder);
		SetUserFolder(m_Folder);
		world.Clock.SetUtc(DateTime::Of(2026, 5, 1, 10));
		world.LoadScene("OpeningScene"); // brings the managers
		world.Frame();
		Manager_Playfab::Instance()->m_SignID = "veteran";
		Manager_Playfab::Instance()->SignIn();
		while(!Manager_Playfab::Instance()->m_LoginSequenceComplete)
			world.Frame();
	}
	~SignedInRun() { std::filesystem::remove_all(m_Folder); }
	void OpenLobby()
	{
		world.LoadScene("MainScene");
		world.Frame();
		world.Frame();
		Manager_UI::Instance()->LobbySetting();
		world.Frame();
	}

	World world;

private:
	const std::string m_Folder = std::filesystem::temp_directory_path() / "kelvarin-bench";
};

void MeasureFrames(benchmark::State &state, bool isDrawn, const std::function<void(SignedInRun &run)> &prepare)
{
	if(!Device::Open({.window = false, .everyFrame = isDrawn})) {
		state.SkipWithError("no OpenGL 3.3 here");
		return;
	}
	{
		SignedInRun run;
		run.OpenLobby();
		prepare(run);
		run.world.Run(3);
		for(auto _ : state) {
			run.world.Frame(1.0 / 30);
			Device::Get()->Finish();
		}
		state.counters["draw calls"] = Device::Get()->DrawCalls();
		state.counters["frames/s"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
	}
	Device::Close();
}

void LobbyFrame(benchmark::State &state)
{
	MeasureFrames(state, state.range(0) != 0, [](SignedInRun &) {});
}

// About two thirds of the harbour's frame, which is not drawn beneath it.
void ShipWindowFrame(benchmark::State &state)
{
	MeasureFrames(state, true, [](SignedInRun &run) {
		Manager_UI::Instance()->LobbyButtonClick("Port");
		run.world.Run(1);
		::Screen<ItemLists>()->ShipSorting();
		::Screen<ShipWindow>()->Ship_ShipClick(::Screen<ItemLists>()->SortShipList.front());
	});
}

// The cuts of a battleship's film, or its closing shot with confetti and fireworks: 17 and 15 ms.
void ShipFilmFrame(benchmark::State &state)
{
	MeasureFrames(state, true, [&](SignedInRun &run) {
		::Screen<ShipPresentation>()->ShipPresentationStart("BattleShip_us_Iowa");
		run.world.Run(state.range(0) != 0 ? 12 : 0);
	});
}

void Tap(SignedInRun &run, const char *path)
{
	Manager_UI::Instance()->Find<Button>(path)->Click();
	run.world.Run(1);
}

// The book's fourth battleship, with nine barrels.
void OpenViewer(SignedInRun &run)
{
	Manager_UI::Instance()->LobbyButtonClick("Collection");
	run.world.Run(1);
	Tap(run, "Collection/Group_Warship/ScrollView/Content/003");
}

// She fires as often as she can.
Routine KeepFiring()
{
	for(bool isDown = true;; isDown = !isDown) {
		input::InjectMouse({640, 420}, isDown);
		co_await NextFrame();
	}
}

void ViewerFrame(benchmark::State &state) { MeasureFrames(state, true, OpenViewer); }

void ViewerSalvoFrame(benchmark::State &state)
{
	MeasureFrames(state, true, [](SignedInRun &run) {
		OpenViewer(run);
		Tap(run, "Collection/Group_ShipInfomation/Image_Aim");
		Manager_UI::Instance()->StartRoutine(KeepFiring());
	});
}

// From the tap to the end of the frame, with or without its pixels. The parts' pictures are drawn before.
void OpenBookEquipment(benchmark::State &state)
{
	Device::Open({.window = false, .everyFrame = state.range(0) != 0});
	{
		SignedInRun run;
		run.OpenLobby();
		Manager_UI::Instance()->LobbyButtonClick("Collection");
		run.world.Run(1);
		Tap(run, "Collection/Group_Type/Equipment");
		for(auto _ : state) {
			state.PauseTiming();
			Tap(run, "Collection/Group_Type/Crew");
			Device::Get()->Finish();
			state.ResumeTiming();
			Manager_UI::Instance()->Find<Button>("Collection/Group_Type/Equipment")->Click();
			run.world.Frame(1.0 / 30);
			Device::Get()->Finish();
		}
	}
	Device::Close();
}

void SortShips(benchmark::State &state)
{
	constexpr size_t kShips = 300;
	SignedInRun run;
	Records<PossessionShip> &ships = Player().ShipList;
	for(size_t i = 0; ships.size() < kShips; i++) {
		ships.push_back(std::make_shared<PossessionShip>(*ships[i]));
		ships.back()->Level = int(i * 37 % 100) + 1;
	}
	ItemLists &lists = *NewObject("Lists")->Add<ItemLists>();
	lists.ShipSort_Grade = "1_2_3_4_5";
	lists.ShipSort_Type = "BB_CL_DD";
	lists.ShipSort_isFleet = true;
	for(auto _ : state)
		lists.ShipSorting();
	state.counters["listed"] = double(lists.SortShipList.size());
}

void OpenLobby(benchmark::State &state)
{
	Device::Open({.window = false});
	{
		SignedInRun run;
		for(auto _ : state) {
			run.OpenLobby();
			Device::Get()->Finish();
		}
	}
	Device::Close();
}

// Ten full fleets, whose ships are the last of 300. The portraits are drawn before the clock starts.
void FillFleetPicker(benchmark::State &state)
{
	Device::Open({.window = false});
	{
		SignedInRun run;
		run.OpenLobby();
		while(Player().ShipList.size() < 300)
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
	}
	Device::Close();
}

// Seven level-ups and ten escorts among 300 ships. The countdowns run once, or 101 times side by side: a hundredth
// of the difference is what they cost.
void Countdowns(benchmark::State &state)
{
	SignedInRun run;
	PlayerRecords &player = *Manager_Playfab::Instance();
	while(player.ShipList.size() < 300)
		player.ShipList.insert(player.ShipList.begin(), MakeShip(player.ShipList[0]->Index));
	for(const HomeBuilding &building : HomeBuildings())
		BuildingOf(building.type).LevelUpStartTime = run.world.Clock.UtcNow();
	Records<EscortData> &escorts = player.BuildingData.PortData.EscortList;
	escorts.clear();
	for(int fleet = 0; fleet < 10; fleet++) {
		escorts.push_back(std::make_shared<EscortData>(1 + fleet / 3, 1 + fleet % 3));
		escorts.back()->Fleet = fleet;
	}
	run.OpenLobby();
	for(int64_t more = 1; more < state.range(0); more++)
		LobbyTask::StartAll(*Manager_UI::Instance());
	for(auto _ : state)
		run.world.Frame(1.0 / 30);
}

} // namespace

BENCHMARK(FillFleetPicker)->Unit(benchmark::kMillisecond);
BENCHMARK(LobbyFrame)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Countdowns)->Arg(1)->Arg(101)->Unit(benchmark::kMillisecond);
BENCHMARK(ShipWindowFrame)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(ShipFilmFrame)->ArgName("closing")->Arg(0)->Arg(1)->Iterations(200)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(ViewerFrame)->Iterations(90)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(ViewerSalvoFrame)->Iterations(150)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(OpenBookEquipment)->ArgName("drawn")->Arg(0)->Arg(1)->Iterations(5)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(SortShips)->Unit(benchmark::kMicrosecond);
BENCHMARK(OpenLobby)->Iterations(1)->Unit(benchmark::kMillisecond)->UseRealTime(); // the first time: models are drawn anew
