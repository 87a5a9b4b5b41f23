// A text with placeholders among 10,000, beside a bare hash look-up and copy.

#include <benchmark/benchmark.h>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/text_components.h"
#include "core/texts/texts.h"

namespace {

constexpr int kTexts = 10'000;

// 7919 shares no factor with 10,000, so the numbers 0 to 9,999 each give a different key, in a
// scattered order: 0, 7919, 5838, 3757 and so on. The largest product, about 79 million, still
// fits an int.
std::string Key(int i) { return "UI_Menu_Some_Screen_Text_" + std::to_string(i * 7919 % kTexts); }
const char *const kText = "The fleet of #1 comes back with #2 in 3 hours.";

std::vector<std::string> Keys()
{
	std::vector<std::string> keys;
	for(int i = 0; i < kTexts; ++i)
		keys.push_back(Key(i));
	return keys;
}

// Both tables are made once: what was freed and used again lies scattered in memory.
void TextBareLookup(benchmark::State &state)
{
	static const std::vector<std::string> keys = Keys();
	static const std::unordered_map<std::string, std::string> texts = [] {
		std::unordered_map<std::string, std::string> all;
		for(const std::string &key : keys)
			all[key] = kText;
		return all;
	}();
	size_t i = 0;
	for(auto _ : state)
		benchmark::DoNotOptimize(std::string(texts.find(keys[i++ % kTexts])->second));
}

void TextWithPlaceholders(benchmark::State &state)
{
	// The keys and tables outlive the call, while the records are put in force anew each time.
	static const std::vector<std::string> keys = Keys();
	static GameTables tables;
	static PlayerRecords player;
	RecordsInForce inForce(tables, player);
	player.OptionData.m_Language = "ChnT";
	// The library may call this function several times to find its number of passes. The static
	// list is filled just once, or it would grow by 10,000 texts with every call.
	if(tables.LocalizingDataList.empty())
		for(const std::string &key : keys)
			tables.LocalizingDataList.push_back(
			        std::make_shared<LocalizingData>(LocalizingData{key, kText, kText, kText, kText, kText, kText}));
	size_t i = 0;
	// Made before the loop, so that building the two values isn't timed.
	const std::string admiral = "Nelson", gold = "1,200";
	for(auto _ : state)
		benchmark::DoNotOptimize(LocalizationText(keys[i++ % kTexts], admiral, gold));
}

// What changing the language costs a screen of 2,000 texts: to be under 50 ms.
void TextLanguageChange(benchmark::State &state)
{
	GameTables tables;
	PlayerRecords player;
	RecordsInForce inForce(tables, player);
	for(const std::string &key : Keys())
		tables.LocalizingDataList.push_back(std::make_shared<LocalizingData>(
		        LocalizingData{key, "함대가 돌아왔습니다", "The fleet is back", "", "", "Die Flotte ist zurück", ""}));
	World world;
	std::vector<Handle<Orvendale::LocalizationText>> texts;
	Obj canvas = NewObject("Canvas");
	canvas->Add<Canvas>();
	for(int i = 0; i < 2'000; ++i) {
		Obj element = NewObject("Text", canvas);
		element->Add<Text>();
		texts.push_back(element->Add<Orvendale::LocalizationText>());
		// The first 2,000 numbers give 2,000 different keys, spread over the whole table.
		texts.back()->Key = Key(i);
	}
	bool korean = false;
	for(auto _ : state) {
		// Switching on every pass makes each refresh a real change of language, and both languages
		// have a text for each key.
		korean = !korean;
		player.OptionData.m_Language = korean ? "Kor" : "Deu";
		for(const auto &text : texts)
			text->LocalizationRefresh();
		world.Frame();
	}
}

BENCHMARK(TextLanguageChange)->Unit(benchmark::kMillisecond);
BENCHMARK(TextBareLookup);
BENCHMARK(TextWithPlaceholders);

} // namespace
