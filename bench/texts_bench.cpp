// A text with placeholders among 10,000, beside a bare hash look-up and copy.

#include <benchmark/benchmark.h>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"

namespace {

constexpr int kTexts = 10'000;

std::string Key(int i) { return "UI_Menu_Some_Screen_Text_" + std::to_string(i * 7919 % kTexts); }
const char *const kText = "The fleet of #1 comes back with #2 in 3 hours.";

std::vector<std::string> Keys()
{
	std::vector<std::string> keys;
	for(int i = 0; i < kTexts; ++i)
		keys.push_back(Key(i));
	return keys;
}

void TextBareLookup(benchmark::State &state)
{
	std::unordered_map<std::string, std::string> texts;
	std::vector<std::string> keys = Keys();
	for(const std::string &key : keys)
		texts[key] = kText;
	size_t i = 0;
	for(auto _ : state)
		benchmark::DoNotOptimize(std::string(texts.find(keys[i++ % kTexts])->second));
}

void TextWithPlaceholders(benchmark::State &state)
{
	GameTables tables;
	PlayerRecords player;
	RecordsInForce inForce(tables, player);
	player.OptionData.m_Language = "ChnT";
	std::vector<std::string> keys = Keys();
	for(const std::string &key : keys)
		tables.LocalizingDataList.push_back(std::make_shared<LocalizingData>(LocalizingData{key, "", "", "", "", "", kText}));
	size_t i = 0;
	const std::string admiral = "Nelson", gold = "1,200";
	for(auto _ : state)
		benchmark::DoNotOptimize(LocalizationText(keys[i++ % kTexts], admiral, gold));
}

BENCHMARK(TextBareLookup);
BENCHMARK(TextWithPlaceholders);

} // namespace
