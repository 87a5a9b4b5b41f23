#include "rules/growth.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"

namespace {
constexpr int kFirstProficiency = 9; // where the experience table starts
constexpr int kCommanderFactor = 5;

int OfGrade(const Records<ValueContainer> &table, int grade, int position)
{
	const Ref<ValueContainer> &row = FindBy(table, &ValueContainer::Type, std::to_string(grade));
	return row ? Nearest(row->Price, position) : 0;
}
} // namespace

int PartExperienceNeeded(int grade, int level) { return OfGrade(Tables().ExpTable.Part, grade, level); }

int ExperienceNeeded(const PossessionCrew &crew) { return Nearest(Tables().ExpTable.Crew, crew.Proficiency - kFirstProficiency); }

int ExperienceNeeded(const CommanderData &commander)
{
	return kCommanderFactor * Nearest(Tables().ExpTable.Crew, commander.Proficiency - kFirstProficiency);
}
