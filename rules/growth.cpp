/*
 * Raises parts, crews and commanders in exchange for goods, and recruits commanders. Functions
 * that tell a price or a gain change nothing, and the ones that act use the same figures, so what
 * is shown and what is charged agree. In each action `Pay` is the last condition, so a request
 * refused for another reason costs nothing. Once paid, the records are changed, and the ship that
 * bears a part or crew is recalculated at the end.
 */
#include "rules/growth.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/items.h"
#include "rules/war_effort.h"
#include "specs/ship_list.h"

namespace {
constexpr int kGoldPerFedPart = 100, kRecruitProficiency = 10;

int OfGrade(const Records<ValueContainer> &table, int grade, int position)
{
	// Rows are found by the grade written as text. A grade without a row yields 0.
	const Ref<ValueContainer> &row = FindBy(table, &ValueContainer::Type, std::to_string(grade));
	return row ? Nearest(row->Price, position) : 0;
}

// Once in all, and once by the number reached.
void Count(const char *all, const char *reached, int number)
{
	Player().AnalyticsStatus[all]++;
	// Reaching level 5 adds to the total and to a key such as "AchievePartLevel(5)".
	Player().AnalyticsStatus[reached + ("(" + std::to_string(number) + ")")]++;
}

void RecalculateBearer(const std::string &shipId)
{
	if(const Ref<PossessionShip> &ship = FindShip(shipId))
		RecalculateShip(ship);
}

template<class Eater>
bool Feed(const Ref<Eater> &eater, std::string_view food, int count, DateTime utcNow)
{
	// Food that is unknown gives no experience and is refused before anything is paid.
	if(!eater || count < 1 || FoodExperience(food) == 0 || !Pay({{food, count}}, utcNow))
		return false;
	eater->ProficiencyUp(count * FoodExperience(food));
	// At the top there is nothing left to grow towards, so the remainder is dropped.
	if(eater->Proficiency >= kTopProficiency)
		eater->Experience = 0;
	return true;
}
} // namespace

int PartExperienceNeeded(int grade, int level) { return OfGrade(Tables().ExpTable.Part, grade, level); }

// A fed part gives by its grade and level; its own experience and improvement are lost.
PartGrowth GrowthOf(const PossessionPart &part, const std::vector<std::string> &fedIds)
{
	PartGrowth growth{.Level = part.Level};
	// The position is the level less 1, since levels count from 1. Ids that find no part add
	// nothing.
	for(const std::string &id : fedIds)
		if(const Ref<PossessionPart> &fed = FindInstance(Player().PartList, id))
			growth.Gained += OfGrade(Tables().PartTable.Exp, fed->Grade, fed->Level - 1);
	growth.Experience = part.Experience + growth.Gained;
	// One feeding may raise several levels. If level 1 needs 100 and level 2 needs 150, then 270
	// leads to level 3 with 20 left over.
	while(growth.Level < kTopPartLevel && growth.Experience >= PartExperienceNeeded(part.Grade, growth.Level))
		growth.Experience -= PartExperienceNeeded(part.Grade, growth.Level++);
	if(growth.Level >= kTopPartLevel)
		growth.Experience = 0;
	return growth;
}

Price PartFeedingPrice(size_t fedParts) { return {{kGold, kGoldPerFedPart * int(fedParts)}}; }

bool FeedPart(const std::string &id, const std::vector<std::string> &fedIds, DateTime utcNow)
{
	// Holds its own reference, not one into the list, because parts are removed from that list
	// further down.
	const Ref<PossessionPart> part = FindInstance(Player().PartList, id);
	auto isFood = [&](const std::string &fedId) {
		const Ref<PossessionPart> &fed = FindInstance(Player().PartList, fedId);
		// A part can't eat itself, and an id given twice would count its experience twice.
		return fed && !fed->isLock && fed != part && std::ranges::count(fedIds, fedId) == 1;
	};
	if(!part || part->Level >= kTopPartLevel || fedIds.empty() || fedIds.size() > kMostFedParts ||
	   !std::ranges::all_of(fedIds, isFood) || !Pay(PartFeedingPrice(fedIds.size()), utcNow))
		return false;
	// Worked out before the fed parts are removed, as it reads their grades and levels.
	const PartGrowth growth = GrowthOf(*part, fedIds);
	// Goes up one level at a time so that every level passed is counted.
	while(part->Level < growth.Level)
		Count("PartLevelUpCount", "AchievePartLevel", ++part->Level);
	part->Experience = growth.Experience;
	std::ranges::for_each(fedIds, RemovePart);
	RecalculateBearer(part->EquipShipID);
	return true;
}

Price ImprovementPrice(const PossessionPart &part)
{
	const PartTable &table = Tables().PartTable;
	// Grades up to 2 use the first plate, 3 and 4 the second, and higher ones the third. The
	// amounts are read at the present improvement level, so they are the cost of the next step.
	const char *plate = part.Grade <= 2 ? kPlateGrades[0] : part.Grade <= 4 ? kPlateGrades[1] : kPlateGrades[2];
	return {{plate, OfGrade(table.Plate, part.Grade, part.EnhanceLevel)},
	        {kPrium, OfGrade(table.Prium, part.Grade, part.EnhanceLevel)},
	        {kLenium, OfGrade(table.Lenium, part.Grade, part.EnhanceLevel)}};
}

bool ImprovePart(const std::string &id, DateTime utcNow)
{
	const Ref<PossessionPart> &part = FindInstance(Player().PartList, id);
	if(!part || part->EnhanceLevel >= kTopEnhancement || !Pay(ImprovementPrice(*part), utcNow))
		return false;
	Count("PartImprovementCount", "PartImprovementCount", ++part->EnhanceLevel);
	RecalculateBearer(part->EquipShipID);
	return true;
}

int FoodExperience(std::string_view food)
{
	const auto found = std::ranges::find(kFoods, food);
	if(found == std::end(kFoods))
		return 0;
	const int base = Nearest(Tables().ExpTable.FoodResourceExp, int(found - kFoods));
	// The perk is a percentage, rounded up: a base of 50 with a perk of 5 gives 2.5, hence 3, and
	// 53 in all.
	return base + int(std::ceil(WarEffortValue(kGoodGalley) * float(base) * 0.01f));
}

int HelpingsFor(std::string_view food, int experience)
{
	const int each = FoodExperience(food);
	// Rounds up, then limits to the stock: 250 wanted at 100 each makes 3, or 2 if only 2 are
	// there. The inner maximum keeps the upper bound from falling below 0, which `clamp` doesn't
	// allow.
	return each > 0 ? std::clamp((experience + each - 1) / each, 0, std::max(ResourceCount(food), 0)) : 0;
}

bool FeedCrew(const std::string &id, std::string_view food, int count, DateTime utcNow)
{
	const Ref<PossessionCrew> &crew = FindInstance(Player().CrewList, id);
	if(!Feed(crew, food, count, utcNow))
		return false;
	RecalculateBearer(crew->EquipShipID);
	return true;
}

bool FeedCommander(const std::string &index, std::string_view food, int count, DateTime utcNow)
{
	// Unlike a crew, a commander has no ship recalculated afterwards.
	return Feed(FindIndex(Player().CommanderDataList, index), food, count, utcNow);
}

bool RecruitCommander(const std::string &index, DateTime utcNow)
{
	const Ref<CommanderStatus> &row = FindIndex(Tables().CommanderStatusList, index);
	// One already recruited is refused before the payment, so the list holds each commander once.
	if(!row || FindIndex(Player().CommanderDataList, index) || !Pay({{row->UnlockResource, row->UnlockPrice}}, utcNow))
		return false;
	CommanderData &commander = *Player().CommanderDataList.emplace_back(std::make_shared<CommanderData>());
	commander.Index = index;
	commander.Proficiency = kRecruitProficiency;
	Player().AnalyticsStatus["GetCommander"]++;
	return true;
}
