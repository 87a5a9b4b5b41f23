// Reading 5 MB of JSON straight into records, beside the same text merely parsed.

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

#include "core/records/owned.h"
#include "engine/data/json.h"

namespace {

// Times JSON work on one text of ship records: checking its syntax, reading it into records, and
// writing records out again. The text is made on the first call and kept for the later ones. Ships
// are added until their number times an estimated 620 bytes reaches five million, which takes
// 8,065 of them. The rates are reckoned from the text's real length, not from the estimate, so the
// three can be compared.
const std::string &Ships()
{
	static const std::string text = [] {
		Records<PossessionShip> ships;
		while(ships.size() * 620 < 5'000'000) {
			auto ship = std::make_shared<PossessionShip>();
			ship->InstanceId = "5F2A9C1E-7B64-4D1B-9E0A-" + std::to_string(100000000000 + ships.size());
			ship->Index = "BB_" + std::to_string(ships.size() % 90);
			ship->Category = "BB";
			ship->Level = int(ships.size() % 100);
			ship->HullStress = float(ships.size()) / 7;
			ship->EquipList.assign(4, "0");
			ship->CrewList = {"4CFB01D2-0B77-4BD1-8A55-04A7A7F4C001", "0"};
			ship->ModernizationList.assign(5, "");
			ship->EquipCamouflage = "Default";
			ship->CustomTactics.Shiptype = {"BB", "CL"};
			ships.push_back(ship);
		}
		return ToJson(ships);
	}();
	return text;
}

void JsonBareParse(benchmark::State &state)
{
	// accept only tells whether the text is valid; it builds no document.
	for(auto _ : state)
		benchmark::DoNotOptimize(nlohmann::json::accept(Ships()));
	state.SetBytesProcessed(int64_t(state.iterations() * Ships().size()));
}

void JsonIntoRecords(benchmark::State &state)
{
	for(auto _ : state)
		benchmark::DoNotOptimize(FromJson<Records<PossessionShip>>(Ships()));
	state.SetBytesProcessed(int64_t(state.iterations() * Ships().size()));
}

void JsonFromRecords(benchmark::State &state)
{
	// Read once before the loop, so that only the writing is timed.
	auto ships = FromJson<Records<PossessionShip>>(Ships());
	for(auto _ : state)
		benchmark::DoNotOptimize(ToJson(ships));
	// Counts the length of the source text, not of what ToJson returned.
	state.SetBytesProcessed(int64_t(state.iterations() * Ships().size()));
}

BENCHMARK(JsonBareParse)->Unit(benchmark::kMillisecond);
BENCHMARK(JsonIntoRecords)->Unit(benchmark::kMillisecond);
BENCHMARK(JsonFromRecords)->Unit(benchmark::kMillisecond);

} // namespace
