/*
 * Tests a recruiting or retirement in full before touching the player's records, so a refusal
 * leaves them as they were. A recruit stamps RecruitTime and earns account experience. Retired
 * crews turn into books by their proficiency and leave the list last.
 */
#include "rules/academy.h"

#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/account.h"
#include "rules/account_level.h"
#include "rules/countdowns.h"
#include "rules/items.h"
#include "rules/resources.h"

bool HasRoomForCrew() { return int(Player().CrewList.size()) < Player().PlayerData.CrewInventory; }

Ref<PossessionCrew> Recruit(const std::string &index, const std::string &id, DateTime utcNow)
{
	constexpr int kAccountExperience = 10;
	PlayerRecords &player = Player();
	if(RecruitSecondsLeft(utcNow) > 0 || !HasRoomForCrew() || id.empty() || FindInstance(player.CrewList, id))
		return nullptr;
	Ref<PossessionCrew> crew = MakeCrew(index, id);
	AddCrew(crew);
	player.BuildingData.AcademyData.RecruitTime = utcNow;
	AddAccountExperience(kAccountExperience);
	player.AnalyticsStatus["GetCrew"]++;
	player.AnalyticsStatus["RecruitCount"]++;
	return crew;
}

int RetirementReward(const std::vector<std::string> &crewIds)
{
	// Each crew gives 1.06 to the power of its proficiency, rounded, less one: nothing at 0, 1 at
	// 12, 9 at 40. Unknown ids add nothing.
	int books = 0;
	for(const std::string &id : crewIds)
		if(const Ref<PossessionCrew> &crew = FindInstance(Player().CrewList, id))
			books += RoundToInt(std::pow(1.06f, float(crew->Proficiency))) - 1;
	return books;
}

bool Retire(const std::vector<std::string> &crewIds, DateTime utcNow)
{
	auto mayGo = [&](const std::string &id) {
		const Ref<PossessionCrew> &crew = FindInstance(Player().CrewList, id);
		// An id named twice would be paid for twice.
		return crew && !crew->isLock && std::ranges::count(crewIds, id) == 1;
	};
	if(crewIds.empty() || !std::ranges::all_of(crewIds, mayGo))
		return false;
	// Before the removal, because the reward looks the crews up in the list.
	ChangeResource(ResourceStack(kBooks), RetirementReward(crewIds), false, utcNow);
	for(const std::string &id : crewIds)
		RemoveCrew(id);
	Player().AnalyticsStatus["RetireCrew"] += int(crewIds.size());
	return true;
}
