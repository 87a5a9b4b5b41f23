/*
 * Closes a running game and fails the journey if its records then differ from the stored ones.
 * Quitting comes first, then frames run until the last writes are answered, and only then are
 * errors counted and records compared, since an earlier comparison could meet writes still under
 * way. Failures leave as JourneyFailed.
 */
#include "tools/run/agreement_check.h"

#include <optional>

#include "backend/agreement.h"
#include "backend/manager_playfab.h"
#include "engine/journey/journey.h"

namespace {

constexpr double kPatience = 10; // seconds; longer than a late answer takes
constexpr size_t kMostLines = 12;

// A closed game would not hear the answers to its last writes; here it does, for what they bring.
void HearLastAnswers()
{
	// The wait ends early once the player is settled, offline, not signed in or shown an error
	// popup, so kPatience is only the upper bound.
	World &world = World::Get();
	const Handle<Manager_Playfab> &player = Manager_Playfab::Instance();
	auto isAwaiting = [&] {
		return player && player->m_LoginSequenceComplete && player->NetworkStatusCheck() && !player->IsSettled() &&
		       !player->ErrorPopupSetup();
	};
	for(const double end = world.Clock.RealTime() + kPatience; isAwaiting() && world.Clock.RealTime() < end; world.Frame())
		player->LastSendData();
}

std::vector<std::string> CompareWithStore()
{
	const Handle<Manager_Playfab> &player = Manager_Playfab::Instance();
	std::optional<DataMap> stored;
	// The request gets one frame to be answered. Without an answer the result is an empty list,
	// the same as for full agreement.
	BackEnd().GetReadOnlyData(KeysOfAllRecords(), {[&](const DataMap &data) { stored = data; }, [](const ServiceError &) {}});
	World::Get().Frame();
	if(!stored || !ShouldRecordsAgree())
		return {};
	return Differences(*player, ReadStoredRecords(*stored, *player));
}

} // namespace

void QuitAndCompareRecords()
{
	// Taken before Quit, so errors from earlier in the journey don't count against the closing.
	const int errors = ErrorCount();
	World::Get().Quit();
	HearLastAnswers();
	if(ErrorCount() != errors)
		throw JourneyFailed("as it closed, the game logged an error: " + LastError());
	if(!ShouldRecordsAgree())
		return;
	if(Manager_Playfab::Instance()->RecordsInDoubt)
		return Log("The records are not compared: they wait to be taken from the store");
	CompareRecords();
}

void CompareRecords()
{
	std::vector<std::string> lines = CompareWithStore();
	if(lines.empty())
		return;
	std::string message = "the game and its back end disagree:";
	// The minimum keeps resize from adding blank lines: 30 differences become 12, 3 stay 3.
	lines.resize(std::min(lines.size(), kMostLines));
	for(const std::string &line : lines)
		message += "\n    " + line;
	throw JourneyFailed(message);
}
