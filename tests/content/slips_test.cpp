// A digit too few or too many in a table shows nowhere else: game and back end read the same one. So whatever runs by
// level or grade has to do so steadily, and what lies side by side has to be worth about the same.

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <regex>
#include <set>

#include "core/texts/text_files.h"
#include "tests/content/delivered.h"
#include "tools/tables/plans.h"

namespace {

using Json = nlohmann::ordered_json;
using Row = std::vector<double>;

Json Source(const std::string &file) { return Json::parse(ReadResource("backend/" + file + ".json"), nullptr, true, true); }

// The numbers of each list, and those that its rows have in the same place.
void Collect(const Json &node, const std::string &path, std::map<std::string, Row> &all)
{
	for(const auto &[key, inner] : node.items()) {
		const Json places = inner.flatten();
		if(node.is_array())
			for(const auto &[place, value] : places.items())
				if(value.is_number() && value != 0)
					all[path + "/*" + place].push_back(std::abs(value.get<double>()));
		if(inner.is_structured())
			Collect(inner, path + "/" + key, all);
	}
}

// The largest step between neighbours, up or down.
double LargestStep(const Row &row)
{
	double largest = 1;
	for(size_t i = 1; i < row.size(); i++)
		largest = std::max(largest, std::max(row[i], row[i - 1]) / std::min(row[i], row[i - 1]));
	return largest;
}

bool IsSteady(const Row &row)
{
	constexpr double kAlike = 5; // numbers so near each other may come in any order
	const auto [least, most] = std::ranges::minmax(row);
	const bool isOrdered = std::ranges::is_sorted(row) || std::ranges::is_sorted(row, std::greater());
	return most < kAlike * least || (isOrdered && LargestStep(row) < 10);
}

} // namespace

TEST(Slips, PricesTimesAndGainsGrowWithTheirLevels)
{
	// Materials, exercises, seasons, goals and odds side by side, and the first convoy, which one new ship can escort.
	const std::regex unordered("CarrierResourceCount|ShipPercentage|ResearchStatusList/./|carriers/Rewards/\\*|modes/Daily/\\*|"
	                           "/\\*/Stages/0/Level|/Offers/./|/Seasons/\\*|Limit$|Goal$");
	for(const char *file : {"BuildingStatus", "ShipTable", "PartTable", "carriers", "modes", "store", "events", "quests"}) {
		std::map<std::string, Row> all;
		Collect(Source(file), file, all);
		EXPECT_GT(all.size(), 5u);
		for(const auto &[path, row] : all)
			EXPECT_TRUE(std::regex_search(path, unordered) || IsSteady(row)) << path << ": " << testing::PrintToString(row);
	}
}

TEST(Slips, LargerPackagesAreNoWorseABargainAndRewardsOfOneListAreWorthAboutTheSame)
{
	const Json store = Source("store");
	std::map<std::string, double> prices = {{"Resource_002", 1}}; // of one, in diamonds
	Row daily;
	for(const auto &[text, price] : store["Daily"].items()) {
		const Goods goods = ParseGoods(text);
		prices[goods.Index] = price.get<double>() / goods.Count;
		daily.push_back(price);
	}
	EXPECT_LT(std::ranges::max(daily), 10 * std::ranges::min(daily));
	for(const auto &[name, row] : store["Resources"].items()) {
		double last = 0;
		for(const Json &offer : row["Offers"]) {
			const double price = offer[1].get<double>() / offer[0].get<double>();
			EXPECT_TRUE(last == 0 || (price <= last && price > last / 2)) << name << ": " << offer;
			last = price;
		}
		const auto sold = prices.find(row["Material"]);
		EXPECT_TRUE(sold == prices.end() || (sold->second > last / 2 && sold->second < last * 2)) << name;
	}

	constexpr double kUneven = 8;
	const Json events = Source("events"), quests = Source("quests"), modes = Source("modes");
	std::vector<Json> lists = {events["Attendance"], events["Flagship"], quests["Daily"]["Chests"], quests["Weekly"]["Chests"]};
	for(const Json &season : events["Seasons"])
		lists.push_back(season["Rewards"]);
	for(const Json &chapter : modes["Escort"])
		lists.push_back(chapter["Stages"]);
	for(const Json &list : lists) {
		Row worth;
		const Json places = list.flatten();
		for(const auto &[place, text] : places.items())
			if(text.is_string())
				if(const Goods goods = ParseGoods(text); prices.contains(goods.Index))
					worth.push_back(prices[goods.Index] * goods.Count);
		EXPECT_GT(worth.size(), 3u);
		EXPECT_LT(LargestStep(worth), kUneven) << list << " is worth " << testing::PrintToString(worth);
	}
}

TEST(Slips, EveryLanguageShowsTheSameValues)
{
	auto marks = [](const std::string &text) {
		std::set<char> found;
		for(size_t at = text.find('#'); at != text.npos; at = text.find('#', at + 1))
			found.insert(text[at + 1]);
		return found;
	};
	auto expectAlike = [&](const std::string &key, const auto &row) {
		for(const std::string &text : {row.Kor, row.Jpn, row.Rus, row.Deu, row.ChnT})
			EXPECT_EQ(marks(text), marks(row.Eng)) << key << ": " << text;
	};
	const Delivered all;
	for(const auto &row : all.Tables.LocalizingDataList)
		if(!row->Key.starts_with("Skill_Grows_")) // halves of a line, which each language divides in its own way
			expectAlike(row->Key, *row);
	for(const auto &[key, row] : ReadTextFiles("scenes/opening/texts"))
		expectAlike(key, row);
}
