// The game as a veteran meets it without a graphics card, at 1280 x 720. Every screen is opened for the first time and
// then looked at: no frame of its opening may take 100 ms, and it must draw 30 frames a second, a battle 25. The title
// shows within 1 s of the command, the lobby loads within 1 s and a battle within 2. Fifty sorties leave the memory
// within 5 % of what it was after five, and under 1 GB.

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/manager_game.h"
#include "battle/hud/manager_ui_ingame.h"
#include "bench/bench_run.h"
#include "engine/data/json.h"
#include "lobby/frame/manager_ui.h"
#include "tools/run/battle_steps.h"

namespace {

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// Times the frames that journeys play, up to their last pixel.
struct FrameWatch {
	bool isOn = false;
	double begun = 0, last = 0, longest = 0;
} s_Watch;

void BeginFrame() { s_Watch.begun = s_Watch.isOn ? Now() : 0; }

void EndFrame()
{
	if(!s_Watch.isOn)
		return;
	Device::Get()->Finish();
	s_Watch.last = Now() - s_Watch.begun;
	s_Watch.longest = std::max(s_Watch.longest, s_Watch.last);
}

const System s_Begin(Phase::Input, -1000, &BeginFrame), s_End(Phase::EndOfFrame, 1000, &EndFrame);

// A veteran at home, with every frame drawn and watched.
void Play(benchmark::State &state, const std::function<void(JourneyPlayer &player)> &bench)
{
	AfterSteps(state, kVeteranAtHome, [&](JourneyPlayer &player) {
		Device::Get()->SetEveryFrame(true);
		s_Watch = {.isOn = true};
		player.Wait(0.2);
		bench(player);
	});
	s_Watch = {};
}

// --- Screens

// What is tapped from the home on. The last tap opens the screen.
struct ScreenWay {
	const char *name;
	std::vector<const char *> taps;
};

const ScreenWay kScreens[] = {
        {"Harbour", {}},
        {"Options", {"Top/Option"}},
        {"Mail", {"Group_Right/Mail"}},
        {"Events", {"Group_Right/Event"}},
        {"Quests", {"Lobby/Group_Quest"}},
        {"Store", {"Group_Right/Store"}},
        {"StoreResources", {"Group_Right/Store", "Store/Group_Type/Resource"}},
        {"Collection", {"Group_Right/Collection"}},
        {"CollectionEquipment", {"Group_Right/Collection", "Group_Type/Equipment"}},
        {"CollectionCrews", {"Group_Right/Collection", "Group_Type/Crew"}},
        {"ShipViewer", {"Group_Right/Collection", "Group_Warship/ScrollView/Content/000"}},
        {"Command", {"Group_Center/Command"}},
        {"WarEffort", {"Group_Center/Command", "Group_Type/WarEffort"}},
        {"Commanders", {"Group_Center/Command", "Group_Type/Commander"}},
        {"Academy", {"Group_Center/Academy"}},
        {"Crews", {"Group_Center/Academy", "Group_Type/CrewList"}},
        {"Training", {"Group_Center/Academy", "Group_Type/Training"}},
        {"Formation", {"Group_Center/Formation"}},
        {"FormationShips", {"Group_Center/Formation", "Scroll View/Content/01/.../Change"}},
        {"Tactics", {"Group_Center/Formation", "Group_Infomation/Image_Tactics"}},
        {"Dockyard", {"Group_Center/Dockyard"}},
        {"UrgentOrders", {"Group_Center/Dockyard", "Group_Type/Emergency"}},
        {"DryDock", {"Group_Center/Dockyard", "Group_Type/DryDock"}},
        {"CarrierBuilding", {"Group_Center/Dockyard", "Group_Type/CarrierBuild"}},
        {"Dismantling", {"Group_Center/Dockyard", "Group_Type/Dismantle"}},
        {"Port", {"Group_Center/Port"}},
        {"PortShips", {"Group_Center/Port", "Group_Type/Ship"}},
        {"PortAircraft", {"Group_Center/Port", "Group_Type/Aircraft"}},
        {"PortParts", {"Group_Center/Port", "Group_Type/Part"}},
        {"PortMaterials", {"Group_Center/Port", "Group_Type/Material"}},
        {"Escorts", {"Group_Center/Port", "Group_Type/Escort"}},
        {"ShipWindow", {"Group_Center/Port", "Group_Carrier/ScrollView/Content/000"}},
        {"TrainStation", {"Group_Center/Train"}},
        {"Lab", {"Group_Center/Lab"}},
        {"LabAircraft", {"Group_Center/Lab", "Group_Type/Aircraft"}},
        {"Factory", {"Group_Center/Factory"}},
        {"Sortie", {"Lobby/Battle"}},
        {"Stages", {"Lobby/Battle", "Group_Main/Group_Stage"}},
        {"SeaChart", {"Lobby/Battle", "Group_Main/Group_Stage", "Group_Infomation/Image_Active"}},
        {"FleetPicker",
         {"Lobby/Battle", "Group_Main/Group_Stage", "Group_Infomation/Image_Active", "Group_SelectFleet/Image_Active"}},
        {"FoggySea", {"Lobby/Battle", "Group_Main/Group_Bermuda"}},
        {"Ranked", {"Lobby/Battle", "Group_Main/Group_PvP"}},
        {"FortressStages", {"Lobby/Battle", "Group_Main/Group_PvE"}},
};

void OpenScreen(benchmark::State &state, const ScreenWay &way)
{
	Play(state, [&](JourneyPlayer &player) {
		for(const char *tap : way.taps) {
			const Vec2 point = player.AwaitReachable(tap);
			s_Watch.longest = 0;
			player.Tap(point);
		}
		player.Wait(0.8);
		if(!way.taps.empty())
			state.counters["longest frame, ms"] = s_Watch.longest * 1000;
		MeasureFrames(state);
	});
}

const bool s_Added = [] {
	for(const ScreenWay &way : kScreens)
		benchmark::RegisterBenchmark(("Screen/" + std::string(way.name)).c_str(), OpenScreen, way)
		        ->Iterations(15)
		        ->Unit(benchmark::kMillisecond)
		        ->UseRealTime();
	return true;
}();

// --- Loading

// Seconds from the frame that changes to the scene until its first picture has been drawn as it should stand.
double TimeLoading(JourneyPlayer &player, const std::function<bool()> &hasBegun, const std::function<bool()> &stands)
{
	player.Await("it isn't loaded", hasBegun);
	const double begun = Now() - s_Watch.last;
	player.Await("it doesn't open", stands);
	player.Frame();
	return Now() - begun;
}

double LoadBattle(JourneyPlayer &player, const char *layout)
{
	if(!LaunchBattle(layout, 0))
		throw JourneyFailed("the battle can't be launched");
	return TimeLoading(
	        player, [] { return bool(Manager_Game::Instance()); },
	        [] { return Manager_UI_Ingame::Instance() && Manager_UI_Ingame::Instance()->m_IsInit; });
}

// From its start until the fleets have met, with the interface and in the view that keeps every ship in the picture.
void CampaignBattle(benchmark::State &state, const char *layout)
{
	Play(state, [&](JourneyPlayer &player) {
		state.counters["loading, s"] = LoadBattle(player, layout);
		player.PlayAll("tap GameStart\n watch Sequence = Play\n tap CameraUI/Panel/Command", "battle");
		Manager_Game::Instance()->m_EditControl.m_IsSink = false;
		s_Watch.isOn = false;
		Device::Get()->SetEveryFrame(false);
		player.Wait(40);
		Device::Get()->SetEveryFrame(true);
		s_Watch = {.isOn = true};
		MeasureFrames(state);
		state.counters["longest frame, ms"] = s_Watch.longest * 1000;
		if(Manager_Game::Instance()->m_GameSequence != SequenceType::Play)
			throw JourneyFailed("the battle has ended");
	});
}

// The first time, from the title.
void LoadLobby(benchmark::State &state)
{
	constexpr const char *kSignIn = "start account=veteran time=2026-05-01T12:00\n tap Sequence/Login/Account/SignIn";
	WithDevice(state, Pixels::EveryFrame, [&] {
		for(auto _ : state) {
			JourneyRuns runs;
			JourneyPlayer player(&runs, "");
			player.PlayAll(kSignIn, "start");
			s_Watch = {.isOn = true};
			state.SetIterationTime(TimeLoading(
			        player, [] { return World::Get().ActiveScene().GetName() == "MainScene"; },
			        [] { return Manager_UI::Instance() && Manager_UI::Instance()->isMainSceneLoaded; }));
		}
	});
	s_Watch = {};
}

// The program beside this one starts for the first time, takes a picture and ends.
void ShowTitle(benchmark::State &state)
{
	namespace fs = std::filesystem;
	const fs::path folder = fs::temp_directory_path() / ("kelvarin-title-" + std::to_string(getpid()));
	fs::create_directories(folder);
	std::string words[] = {fs::read_symlink("/proc/self/exe").replace_filename("kelvarin"), "--pictures", folder, "--journey",
	                       folder / "title.txt"};
	WriteFile(words[4], "start\n wait 3\n picture title.png");
	char *arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(), words[4].data(), nullptr};
	for(auto _ : state) {
		pid_t game = 0;
		int result = 0;
		if(posix_spawn(&game, arguments[0], nullptr, nullptr, arguments, environ) != 0 || waitpid(game, &result, 0) < 0 || result)
			state.SkipWithError("the game doesn't start");
	}
	fs::remove_all(folder);
}

// --- Memory

double ResidentMegabytes()
{
	double size = 0, resident = 0;
	std::ifstream("/proc/self/statm") >> size >> resident;
	return resident * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

// From the home through both battles of the first stage and back. To save an hour, only two frames are drawn at each stop.
void FiftyRounds(benchmark::State &state)
{
	constexpr const char *kBattle = "heed until Group_Sail/Image_Active\n tap Group_Sail/Image_Active\n tap GameStart\n wait 10";
	constexpr const char *kVictory = "sink enemies\n within 60 hover Manager_UI_Ingame/.../Confirm";
	constexpr const char *kLeave = "tap Manager_UI_Ingame/.../Confirm";
	constexpr const char *kStops[] = {
	        "tap Lobby/Battle\n tap Group_Main/Group_Stage\n tap Group_ChapterType/00\n tap Group_StageType/00\n"
	        "tap Group_Infomation/Image_Active\n tap Group_SelectFleet/Image_Active\n tap "
	        "Popup_FleetSelect/Image_Popup/Image_Active",
	        kBattle,
	        kVictory,
	        kLeave,
	        kBattle,
	        kVictory,
	        kLeave,
	        "heed until Group_BFResult/Image_Close\n tap Group_BFResult/Image_Close\n heed until Group_StageType/00\n"
	        "tap Top/Home\n heed until Lobby/Battle"};
	Play(state, [&](JourneyPlayer &player) {
		int rounds = 0;
		for(auto _ : state) {
			for(const char *steps : kStops) {
				Device::Get()->SetEveryFrame(false);
				player.PlayAll(steps, "round");
				Device::Get()->SetEveryFrame(true);
				player.Frame();
				player.Frame();
			}
			if(++rounds == 5)
				state.counters["MB after 5"] = ResidentMegabytes();
		}
		state.counters["MB after 50"] = ResidentMegabytes();
	});
}

} // namespace

BENCHMARK_CAPTURE(CampaignBattle, early, "1_5_Normal_2")->Iterations(150)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(CampaignBattle, late, "Battlefront_2_8")->Iterations(150)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(LoadLobby)->Iterations(1)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(ShowTitle)->Iterations(1)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(FiftyRounds)->Iterations(50)->Unit(benchmark::kMillisecond)->UseRealTime();
