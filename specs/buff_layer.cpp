/*
 * Translates each kind of bonus source into lines of one common form, and answers whether and how
 * strongly a line counts. The SetData overloads append to BuffList without clearing it, so several
 * parts or crews can share a layer and the caller must empty it before a new calculation. The
 * checks are asked later, when a line is applied, so that they see the ship's place, its current
 * stats and the state of the battle.
 */
#include "specs/buff_layer.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "specs/commander_skills.h"
#include "specs/surroundings.h"

namespace {

constexpr int kColumnsPerBand = 3; // the formation has 9 columns, the back of the fleet at 0

} // namespace

// The reference points into BuffList and is good only until the next Add, which may move the
// lines. Callers fill in their conditions at once.
O_ModuleValue::BuffData &O_ModuleValue::Add(const std::string &category, const std::string &type, const std::string &calType,
                                            float value)
{
	BuffData &line = BuffList.emplace_back();
	line.Category = category;
	line.Type = type;
	line.CalType = calType;
	line.Value = value;
	return line;
}

void O_ModuleValue::SetData(const O_PartStatus &part)
{
	for(size_t i = 0; i < part.Category.size(); i++)
		Add(part.Category[i], part.Type[i], part.Calculate[i], part.Value[i]);
}

void O_ModuleValue::SetData(const CamouflageStatus &camouflage)
{
	Add(camouflage.Category, camouflage.Type, camouflage.Calculate, camouflage.Value);
}

void O_ModuleValue::SetData(const WarEffortStatus &warEffort)
{
	Add(warEffort.Category, warEffort.Type, warEffort.Calculate, warEffort.Value).Target = warEffort.Target;
}

void O_ModuleValue::SetData(const ModernizationData &module)
{
	const auto &status = FindIndex(Tables().ModernizationStatusList, module.Index);
	if(!status)
		return;
	// Grades count from 1 and the values from 0. A module of grade 0 has no main line, but its
	// options below still count.
	if(module.Grade > 0)
		Add(status->Category, status->Type, status->ValueType, Nearest(status->Grade, module.Grade - 1));
	for(const auto &option : module.ModList)
		if(option)
			Add(option->Category, option->Type, option->ValueType, option->Value);
}

void O_ModuleValue::SetData(const ConsumableStatus &consumable, int level)
{
	Add(consumable.MainType, consumable.SubType, consumable.CalType, Nearest(consumable.Value, level - 1));
}

void O_ModuleValue::SetData(const O_CrewStatus &crew)
{
	// Only the second skill waits for its proficiency; any after it count at once, like the first.
	for(size_t i = 0; i < crew.SkillCategory.size(); i++) {
		// The first one counts from the start.
		if(i == 1 && crew.proficiency < float(kCrewSkillProficiency[i]))
			continue;
		BuffData &line = Add(crew.SkillCategory[i], crew.SkillType[i], crew.SkillCalculate[i], crew.SkillValue[i]);
		line.TermCategory = crew.SkillTermCategory[i];
		line.TermType = crew.SkillTermType[i];
		line.TermTargetValue = crew.SkillTermValue[i];
	}
}

void O_ModuleValue::SetData(const CommanderStatus &commander, int rate)
{
	for(size_t i = 0; i < commander.SkillTargetLine.size(); i++) {
		// The size check comes first because a commander may have more skills than
		// kCommanderSkills has rows; those further skills do not grow.
		const bool grows = i < std::size(kCommanderSkills) && kCommanderSkills[i].Grows;
		if(grows && rate < kCommanderSkills[i].Proficiency)
			continue;
		// A growing skill follows the rate: value 10 at rate 60 gives 6. Others keep their full
		// value.
		const float strength = grows ? float(rate) : 100;
		BuffData &line = Add(commander.SkillCategory[i], commander.SkillType[i], commander.SkillCalculateType[i],
		                     commander.SkillValue[i] * strength * 0.01f);
		line.Line = commander.SkillTargetLine[i];
		line.Target = commander.SkillTarget[i];
		line.Term = commander.SkillTerm[i];
		line.TermTarget = commander.SkillTermTarget[i];
	}
}

void O_ModuleValue::SetData(const SynergyStatus &synergy, int stack)
{
	if(stack < 2)
		return;
	// Stacks of 2 or 3 read entry 0, 4 or 5 entry 1, and 6 or more entry 2.
	int tier = std::min(stack / 2 - 1, 2); // pairs of ships that share it, three at most
	Add(synergy.Category, synergy.Type, synergy.Cal, Nearest(synergy.Value, tier)).Target = synergy.Target;
}

bool O_ModuleValue::BuffData::GetBuffLineCheck(int formationX) const
{
	// "Mid" is band 1 and takes columns 3 to 5. A ship without a place has column -1 and so fails
	// every named band.
	int band = Line == "Back" ? 0 : Line == "Mid" ? 1 : Line == "Front" ? 2 : -1;
	return band < 0 || (formationX >= band * kColumnsPerBand && formationX < (band + 1) * kColumnsPerBand);
}

bool O_ModuleValue::BuffData::GetBuffTargetCheck(const O_ShipSpecStatus &ship, bool leader) const
{
	if(Target.empty() || Target == "AL")
		return true;
	if(Target == "BB" || Target == "CL" || Target == "DD" || Target == "CV")
		return ship.Category == Target;
	if(Target == "UA")
		return ship.Grade < 4;
	// A code that none of the cases knows fits no ship.
	return Target == "FG" && leader;
}

bool O_ModuleValue::BuffData::GetBuffTargetCheck(const O_AircraftSpecStatus &aircraft) const
{
	// All aircraft are "AA" here, while all ships are "AL" above; neither code fits the other
	// kind.
	if(Target.empty() || Target == "AA")
		return true;
	return (Target == "FA" && aircraft.Fighter.UseCheck) || (Target == "TB" && aircraft.TorpedoBomber.UseCheck) ||
	       (Target == "DB" && aircraft.DiveBomber.UseCheck);
}

// The result multiplies the line's value, so a count of 0 cancels the bonus and three ships triple
// it.
float O_ModuleValue::BuffData::GetBuffTermCheck() const
{
	if(Term.empty())
		return 1;
	const BattleView *battle = RunningBattle();
	if(!battle)
		return 1; // in port nobody fights or sinks: the skill is shown as for one ship
	if(Term == "AL")
		return float(battle->MainGroupCount(ShipSlotStatus::Play));
	if(Term == "FG")
		return float(battle->MainGroupCount(ShipSlotStatus::Destroy));
	if(Term == "EL")
		return float(battle->EnemyCount(ShipSlotStatus::Play));
	if(Term == "ED")
		return float(battle->EnemyCount(ShipSlotStatus::Destroy));
	return 1;
}
