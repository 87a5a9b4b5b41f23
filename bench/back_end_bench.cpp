// Signing in with 300 ships, a batch of ten writes applied or refused for such a player, and the check of their file;
// and what ranked play asks about 1,000 other players.

#include <benchmark/benchmark.h>

#include <filesystem>

#include "backend/manager_playfab.h"
#include "engine/data/json.h"
#include "engine/data/user_folder.h"
#include "rules/ranked_writes.h"
#include "services/embedded/account_file.h"
#include "services/embedded/account_store.h"
#include "services/embedded/title_content.h"
#include "services/embedded/write_handler.h"

namespace {

// Build fills the list up to this total, not by it: a player who begins with one ship gets 299
// more, and 299 * 4 = 1196 parts.
constexpr int kShips = 300, kPartsPerShip = 4;

const WriteHandler build({"Bench", "Build"}, [](WriteCall &write) {
	// The list must already hold a ship, as front() of an empty one is undefined.
	const PossessionShip first = *write.Player.ShipList.front();
	for(int i = int(write.Player.ShipList.size()); i < kShips; i++) {
		auto ship = std::make_shared<PossessionShip>(first);
		ship->InstanceId = "5F2A9C1E-7B64-4D1B-9E0A-" + std::to_string(i);
		write.Player.ShipList.push_back(ship);
		for(int part = 0; part < kPartsPerShip; part++) {
			write.Player.PartList.push_back(std::make_shared<PossessionPart>());
			// The part is the single last digit, which keeps the ids of these parts apart. With
			// more than ten parts a ship they would clash: ship 1, part 11 and ship 11, part 1
			// would both end in -111.
			write.Player.PartList.back()->InstanceId = ship->InstanceId + std::to_string(part);
		}
	}
});
const WriteHandler earn({"Bench", "Earn"}, [](WriteCall &write) { write.Gain("Resource_001", 1); });

const WriteHandler cheat({"Bench", "Cheat"}, [](WriteCall &write) {
	// The gain comes before the refusal, so what gets refused is a write that has already done
	// something.
	write.Gain("Resource_001", 1);
	write.Refuse("it is forbidden");
});

const WriteHandler crowd({"Bench", "Crowd"}, [](WriteCall &write) {
	constexpr int kPlayers = 1000;
	// A reference to the player's own record, which also serves as the template for the others.
	// Each gets a JSON snapshot with its own score, from 0 to 3996 in steps of 4, and the player
	// is left with the last.
	PvpInfo &state = write.Player.PvpInfoData = FromJson<PvpInfo>(ReadSample("rival").Records.Get("PvpInfo"));
	for(int i = 0; i < kPlayers; i++) {
		Account other;
		state.Player.RankScore = i * 4;
		other.Stored["PvpInfo"] = ToJson(state);
		write.Store.Create(other, SignInMethod::CustomId, "player " + std::to_string(i));
	}
	// Set after the loop, or all the others would carry this player's id and battle count too.
	state.Player.PlayerID = write.Player.m_PlayfabID;
	state.BattleCount = 1000000;
});

struct Port {
	const std::string folder = std::filesystem::temp_directory_path() / "kelvarin-bench";
	std::unique_ptr<World> world;
	int batch = 0;
	bool isAnswered = false;

	Port()
	{
		SetLogSink([](LogLevel, const std::string &) {});
		std::filesystem::remove_all(folder);
		SetUserFolder(folder);
		SignIn();
		Write("Build", 1);
	}
	~Port()
	{
		// The world goes before its folder, and the log sink last, so that messages from the
		// shutdown stay muted as well.
		world.reset();
		std::filesystem::remove_all(folder);
		SetLogSink(nullptr);
	}
	void SignIn()
	{
		// Assigning alone would build the new world while the old one still lived.
		world.reset();
		world = std::make_unique<World>();
		world->Clock.SetUtc(DateTime::Of(2026, 5, 1));
		Handle<Manager_Playfab> player = NewObject("Manager_Playfab")->Add<Manager_Playfab>();
		while(!player->m_LoginSequenceComplete)
			world->Frame();
	}
	void Write(const std::string &action, int count)
	{
		// Build takes batch number 1, so a following Write("Earn", 2) sends Batch 2 with two equal
		// entries in Data.
		std::string data;
		for(int i = 0; i < count; i++)
			data += (i ? "," : "") + ToJson(SendData{"Bench", action, {}});
		isAnswered = false;
		// Only a result sets isAnswered, an error does not. The callback keeps this, so the Port
		// must stay where it is until the answer has come.
		BackEnd().ExecuteCloudScript("ServerCall", "{\"Batch\":" + std::to_string(++batch) + ",\"Data\":[" + data + "]}",
		                             {[this](const CloudScriptResult &) { isAnswered = true; }, [](const ServiceError &) {}});
	}
};

// The waits are part of the game's own time, which passes as fast as the frames do.
void SignInWith300Ships(benchmark::State &state)
{
	Port port;
	for(auto _ : state)
		port.SignIn();
}

// Each answer is delivered before the next batch leaves, as in the game. Its way is not the back end's time.
void BatchOfTen(benchmark::State &state, const char *action)
{
	Port port;
	for(auto _ : state) {
		port.Write(action, 10);
		state.PauseTiming();
		while(!port.isAnswered)
			port.world->Frame();
		state.ResumeTiming();
	}
}

void CheckAndCopyOfTheFile(benchmark::State &state)
{
	Port port;
	// The check then runs with no world alive beside it.
	port.world.reset();
	for(auto _ : state)
		PrepareAccountFile(port.folder + "/accounts.db");
}

void AmongRankedPlayers(benchmark::State &state, WriteKind kind)
{
	Port port;
	port.Write("Crowd", 1);
	// Built once and without a batch number, unlike in Port::Write. The target lies inside the
	// crowd's range, between 2948 and 2952. No frame runs in the loop, so the call alone is timed.
	const std::string batch =
	        "{\"Data\":[" + ToJson(SendData{std::string(kind.DataType), "", {{"Check", "1"}, {"Target", "2950"}}}) + "]}";
	for(auto _ : state)
		BackEnd().ExecuteCloudScript("ServerCall", batch, {[](const CloudScriptResult &) {}, [](const ServiceError &) {}});
}

BENCHMARK_CAPTURE(AmongRankedPlayers, search, kRankedSearch)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AmongRankedPlayers, ranking, kRankedPlace)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AmongRankedPlayers, boards, kRankedBoards)->Unit(benchmark::kMillisecond);
// The last argument must be the name of a handler above; the one before it is just the label in
// the report.
BENCHMARK_CAPTURE(BatchOfTen, refusals, "Cheat")->Unit(benchmark::kMillisecond);
BENCHMARK(CheckAndCopyOfTheFile)->Unit(benchmark::kMillisecond);
BENCHMARK(SignInWith300Ships)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BatchOfTen, writes, "Earn")->Unit(benchmark::kMillisecond);

} // namespace
