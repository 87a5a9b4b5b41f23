// A ship with every source of bonuses filled, beside a plain copy of its specification; and all tables read into
// records, beside the same texts merely parsed.

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

#include "core/records/lookup.h"
#include "specs/load_tables.h"
#include "tools/sample_fleet.h"

namespace {

// The strongest type of a class, sent into battle.
struct Fitted : SampleFleet {
	const O_ShipSpecStatus *type = nullptr;
	O_CalculateShip ship;

	explicit Fitted(const char *category)
	{
		for(const auto &entry : tables.ShipSpecStatusList)
			if(entry->Category == category && entry->Dictionary && (!type || entry->Grade > type->Grade))
				type = entry.get();
		Fit(type->Index);
		ship.SetGameData(0, 1);
	}
};

void ShipPlainCopy(benchmark::State &state)
{
	Fitted fleet("BB");
	for(auto _ : state)
		benchmark::DoNotOptimize(std::make_shared<O_ShipSpecStatus>(*fleet.type));
}

void ShipFull(benchmark::State &state, const char *category)
{
	Fitted fleet(category);
	for(auto _ : state)
		fleet.ship.SetGameData(0, 1);
}

void ShipInBattle(benchmark::State &state)
{
	Fitted fleet("BB");
	for(auto _ : state)
		fleet.ship.SetShipSpec_Ingame(*fleet.type);
}

void TablesBareParse(benchmark::State &state)
{
	OrderedMap<std::string> texts = PackagedTables();
	for(auto _ : state)
		for(const auto &[key, text] : texts)
			benchmark::DoNotOptimize(nlohmann::json::accept(text));
}

void TablesLoaded(benchmark::State &state)
{
	OrderedMap<std::string> texts = PackagedTables();
	for(auto _ : state) {
		GameTables tables;
		PlayerRecords player;
		RecordsInForce inForce(tables, player);
		LoadTexts(texts, tables);
		LoadGameTables(texts, tables);
	}
}

BENCHMARK(ShipPlainCopy);
BENCHMARK_CAPTURE(ShipFull, Battleship, "BB");
BENCHMARK_CAPTURE(ShipFull, Carrier, "CV");
BENCHMARK(ShipInBattle);
BENCHMARK(TablesBareParse)->Unit(benchmark::kMillisecond);
BENCHMARK(TablesLoaded)->Unit(benchmark::kMillisecond);

} // namespace
