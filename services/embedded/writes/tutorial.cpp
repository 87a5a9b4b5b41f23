// The game has added a tutorial's reward by itself, so the answer carries none of it.

#include "rules/markers.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "rules/items.h"
#include "services/embedded/write_handler.h"

namespace {

void TakeOnCrew(WriteCall &write)
{
	const std::string &id = write.Text("TargetInstanceId");
	// The game chooses the id, and crew are looked up by it, so an empty or a repeated one is
	// refused before the crew is made.
	write.Require(!id.empty() && !FindInstance(write.Player.CrewList, id), "the crew's id is not a new one");
	AddCrew(MakeCrew(write.Text("TargetCrewIndex"), id));
}

const WriteHandler complete(kMarkerWrite, [](WriteCall &write) {
	const std::string &index = write.Text("TargetIndex");
	const Ref<TutorialStatus> &tutorial = FindIndex(Tables().TutorialStatusList, index);
	// SetMarker runs first, so a marker that belongs to no tutorial is still set. When it answers
	// false, the reward below isn't given.
	if(!SetMarker(index, index == kStoreMarker ? write.Time("Time") : write.Now) || !tutorial)
		return;
	if(tutorial->RewardType == "Material")
		write.Gain(tutorial->RewardIndex, tutorial->RewardCount, true);
	else if(tutorial->RewardType == "Crew")
		TakeOnCrew(write);
});

} // namespace
