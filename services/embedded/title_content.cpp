/*
 * Serves the game's tables and reads sample accounts, both out of packaged resources. TitleData
 * keeps one finished set of tables and rebuilds it when the season number of the clock's present
 * time differs from the last one used. HasSample and ReadSample form the path with the same
 * helper, so a name that passed the first opens the very file that was listed.
 */
#include "services/embedded/title_content.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/core/world.h"
#include "engine/data/resources.h"
#include "services/embedded/seasons.h"
#include "services/player_data.h"
#include "specs/load_tables.h"

namespace {

constexpr std::string_view kAccounts = "backend/accounts/", kEnding = ".json";

std::string SamplePath(const std::string &name) { return std::string(kAccounts) + name + std::string(kEnding); }

void MoveStoredTimes(DataMap &texts, double seconds)
{
	PlayerRecords records;
	// Every record is read before the first is written back, because MoveTimes works on the whole
	// PlayerRecords.
	for(const auto &[key, json] : texts)
		ReadRecord(*FindRecord(key), records, json);
	MoveTimes(records, seconds);
	for(auto &[key, json] : texts)
		json = WriteRecord(*FindRecord(key), records);
}

} // namespace

std::shared_ptr<const DataMap> TitleData()
{
	static std::shared_ptr<const DataMap> data;
	static int64_t season = -1;
	DateTime now = World::Get().Clock.UtcNow();
	if(SeasonOf(now) != season) {
		season = SeasonOf(now);
		DataMap tables = PackagedTables();
		OpenSeason(tables, now);
		// A new map replaces the old one, so whoever still holds the earlier pointer keeps the
		// earlier season's tables unchanged.
		data = std::make_shared<const DataMap>(std::move(tables));
	}
	return data;
}

// The name comes from outside: only a file of the folder's own list counts.
bool HasSample(const std::string &name)
{
	std::vector<std::string> samples = ListResources(kAccounts, kEnding);
	return std::find(samples.begin(), samples.end(), SamplePath(name)) != samples.end();
}

SampleAccount ReadSample(const std::string &name, DateTime now)
{
	constexpr bool kThrow = true, kComments = true;
	auto file = nlohmann::ordered_json::parse(ReadResource(SamplePath(name)), nullptr, kThrow, kComments);
	SampleAccount sample{file.value("Name", ""), file.value("Icon", ""), {}};
	for(const auto &[key, record] : file.at("Records").items())
		sample.Records[key] = record.dump();
	// A file made ten days before `now` has its times moved by 864000 seconds.
	if(file.contains("Made") && !now.IsZero())
		MoveStoredTimes(sample.Records, now.SecondsSince(DateTime::Parse(file.value("Made", ""))));
	return sample;
}
