/*
 * Takes a type of aircraft from its first payment into the player's list. PayResearchStage raises
 * ResearchProgress from 0 to 4, FlyTest adds up the material spent at stage 4 until it moves on to
 * 5, and TakeIntoService then swaps the research record for an entry in AircraftList. The record
 * is made with the first payment, and the later steps rely on it.
 */
#include "rules/aircraft_research.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "specs/aircraft_spec.h"

namespace {

constexpr int kFirstResearchedGrade = 2;

Records<AircraftResearchData> &Researches() { return Player().BuildingData.LabData.AirCraftResearchDataList; }

} // namespace

AircraftResearchData ResearchOf(const std::string &index)
{
	const Ref<AircraftResearchData> &research = FindIndex(Researches(), index);
	return research ? *research : AircraftResearchData{index};
}

Price ResearchPrices(const std::string &index)
{
	const Ref<O_AircraftSpecStatus> &aircraft = FindIndex(Tables().AircraftSpecStatusList, index);
	const Records<AircraftResearchStatus> &rows = Tables().BuildingStatus.LabStatus.AircraftResearchStatusList;
	// A grade below 2 gives a negative difference, which becomes huge as size_t and is refused by
	// the same test.
	if(!aircraft || size_t(aircraft->Grade - kFirstResearchedGrade) >= rows.size())
		return {};
	const AircraftResearchStatus &row = *rows[size_t(aircraft->Grade - kFirstResearchedGrade)];
	Price prices;
	for(size_t stage = 0; stage < kResearchStages; stage++)
		prices.push_back({row.ResourceIndex.at(stage), row.ResourceCount.at(stage)});
	return prices;
}

bool MayBeginResearch(const std::string &index)
{
	const Ref<O_AircraftSpecStatus> &aircraft = FindIndex(Tables().AircraftSpecStatusList, index);
	auto isForerunner = [&](const Ref<AircraftData> &owned) {
		const Ref<O_AircraftSpecStatus> &type = FindIndex(Tables().AircraftSpecStatusList, owned->Index);
		return type && type->Country == aircraft->Country && type->Category == aircraft->Category &&
		       type->Grade == aircraft->Grade - 1;
	};
	return aircraft && !FindIndex(Player().AircraftList, index) && std::ranges::any_of(Player().AircraftList, isForerunner);
}

bool PayResearchStage(const std::string &index, DateTime utcNow)
{
	const Price prices = ResearchPrices(index);
	const int stage = ResearchOf(index).ResearchProgress;
	// Pay stands last because it takes the price; the tests before it must have passed by then.
	if(prices.empty() || stage >= kTestFlightStage || (stage == 0 && !MayBeginResearch(index)) ||
	   !Pay({prices[size_t(stage)]}, utcNow))
		return false;
	if(!FindIndex(Researches(), index))
		Researches().push_back(std::make_shared<AircraftResearchData>(AircraftResearchData{index}));
	FindIndex(Researches(), index)->ResearchProgress++;
	return true;
}

int MostTestMaterial(const std::string &index)
{
	const Price prices = ResearchPrices(index);
	const AircraftResearchData research = ResearchOf(index);
	if(prices.empty() || research.ResearchProgress != kTestFlightStage)
		return 0;
	const ResourcePrice &whole = prices[kTestFlightStage];
	// With 50 needed, 30 flown and 35 in store, the next flight takes 20 at most.
	return std::max(std::min(ResourceCount(whole.Index), whole.Count - research.TestFlightCount), 0);
}

float TestFlightChance(int grade, int count)
{
	// Grade 3 with 10 pieces: 7.08 * 3.5 / 9 is about 2.753, told as 2.75.
	return float(RoundToInt(std::pow(float(count), 0.85f) * 3.5f / float(grade * grade) * 100)) * 0.01f;
}

bool FlyTest(const std::string &index, int count, bool isLucky, DateTime utcNow)
{
	// MostTestMaterial is 0 outside the test flights, so past this test the prices and the
	// research record exist.
	if(count < 1 || count > MostTestMaterial(index))
		return false;
	const ResourcePrice whole = ResearchPrices(index)[kTestFlightStage];
	Pay({{whole.Index, count}}, utcNow);
	AircraftResearchData &research = *FindIndex(Researches(), index);
	// Luck fills the count to the whole amount, so both ways to succeed meet in the next test.
	research.TestFlightCount = isLucky ? whole.Count : research.TestFlightCount + count;
	if(research.TestFlightCount >= whole.Count)
		research.ResearchProgress++;
	return true;
}

bool TakeIntoService(const std::string &index)
{
	// A copy of the pointer, since erase shifts the list that a reference would point into.
	const Ref<AircraftResearchData> research = FindIndex(Researches(), index);
	if(!research || research->ResearchProgress < kResearchStages)
		return false;
	if(!FindIndex(Player().AircraftList, index))
		Player().AircraftList.push_back(std::make_shared<AircraftData>(AircraftData{index}));
	std::erase(Researches(), research);
	return true;
}
