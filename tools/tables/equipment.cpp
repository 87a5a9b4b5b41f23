// Parts, modules, crews, commanders, paint and flags, synergies, consumables, war efforts and tactics:
// everything that changes a ship's values by an effect.

#include "core/records/catalogue.h"
#include "core/records/owned.h"
#include "engine/data/format.h"
#include "tools/tables/plans.h"
#include "tools/tables/workbench.h"

namespace {

// Positions count from 0 and names from 1, so position 0 gives "Crew_001". Callers pass the size
// of the list before they add the new entry.
std::string Numbered(const char *name, size_t position) { return name + Format(int(position) + 1, "000"); }

// Built from category and type alone, so all skills with the same kind of effect share one name,
// and likewise one icon.
std::string SkillName(const EffectLine &effect) { return "Skill_Name_" + effect.Category + "_" + effect.Type; }

std::string SkillIcon(const EffectLine &effect) { return "Icon_Skill_" + effect.Category + "_" + effect.Type; }

// Screens show these amounts with all the digits that they have.
float Tidy(float amount) { return std::round(amount * 10) / 10; }

bool Has(const std::vector<std::string> &list, const char *text) { return std::ranges::count(list, text) > 0; }

// --- Parts and modules

std::string Parts(Workbench &bench)
{
	// An amount of 10 grows by 0.8 a level.
	constexpr float kLevelShare = 0.08f; // of the amount, a level
	constexpr size_t kLines = 3;         // that screens read, empty ones too
	std::vector<PartStatus> parts;
	for(const PartPlan &plan : bench.Read<std::vector<PartPlan>>("parts.json")) {
		PartStatus part;
		part.Index = plan.Index;
		// The part's type is the text before the first underscore, "MainGun" for "MainGun_002". An
		// index without one is taken whole.
		part.EquipmentType = plan.Index.substr(0, plan.Index.find('_'));
		part.NameIndex = "Equipment_Name_" + plan.Index;
		part.DescriptionIndex = "Equipment_Description_" + part.EquipmentType;
		part.Resource = "Equipment_" + plan.Index;
		// Only these three classes are read; any other word in the plan's list is passed over.
		part.EquipBB = Has(plan.Fits, "BB");
		part.EquipCL = Has(plan.Fits, "CL");
		part.EquipDD = Has(plan.Fits, "DD");
		for(const std::string &text : plan.Effects) {
			EffectLine effect = ParseEffect(text);
			part.Category.push_back(effect.Category);
			part.Type.push_back(effect.Type);
			part.Calculate.push_back(effect.Calculate);
			part.Value.push_back(effect.Value);
			// Amounts below zero stay the same at every level.
			part.IncreaseValue.push_back(effect.Value > 0 ? effect.Value * kLevelShare : 0);
		}
		// Every list gets the same length, so that a line can be read at one position in all of
		// them. A fourth effect would be cut off.
		for(auto *list : {&part.Category, &part.Type, &part.Calculate})
			list->resize(kLines);
		part.Value.resize(kLines);
		part.IncreaseValue.resize(kLines);
		parts.push_back(part);
	}
	return ToJson(parts);
}
const TableMaker parts("PartStatus", Parts);

std::string Modules(Workbench &bench)
{
	std::vector<ModernizationStatus> modules;
	for(const ModulePlan &plan : bench.Read<std::vector<ModulePlan>>("modules.json")) {
		EffectLine effect = ParseEffect(plan.Effect);
		ModernizationStatus module;
		// The number is the place in the plan. A module put in the middle would shift the indexes
		// of those after it; crews, commanders and consumables are numbered in the same way.
		module.Index = Numbered("Modernization_", modules.size());
		module.NameIndex = Numbered("Modernization_Name_", modules.size());
		module.Resource = module.Index;
		module.From = plan.From;
		module.Equip = plan.Equip;
		module.Category = effect.Category;
		module.Type = effect.Type;
		module.ValueType = effect.Calculate;
		// Five grades, each adding half of the first amount: 4 becomes 4, 6, 8, 10 and 12.
		for(int grade = 0; grade < 5; ++grade)
			module.Grade.push_back(effect.Value * (1 + 0.5f * grade));
		modules.push_back(module);
	}
	return ToJson(modules);
}
const TableMaker modules("ModernizationStatusList", Modules);

// --- Crews and commanders

std::string Crews(Workbench &bench)
{
	std::vector<CrewStatus> crews;
	for(const CrewPlan &plan : bench.Read<std::vector<CrewPlan>>("crews.json")) {
		CrewStatus crew;
		crew.Index = Numbered("Crew_", crews.size());
		crew.NameIndex = Numbered("Crew_Name_", crews.size());
		crew.DescriptionIndex = Numbered("Crew_Description_", crews.size());
		crew.Resource = crew.Index;
		for(const std::string &text : plan.Effects) {
			EffectLine effect = ParseEffect(text);
			// A crew's first skill never grows, because no skill name has been added yet. This
			// must be asked before the push below, or the first skill would count as a later one.
			bool grows = !crew.SkillName.empty() && !plan.With.empty();
			// An empty line stands in when the skill doesn't grow, so the term lists keep step
			// with the others.
			EffectLine with = grows ? ParseEffect(plan.With) : EffectLine();
			crew.SkillName.push_back(SkillName(effect));
			crew.SkillResource.push_back(SkillIcon(effect));
			crew.SkillCategory.push_back(effect.Category);
			crew.SkillType.push_back(effect.Type);
			crew.SkillCalculate.push_back(effect.Calculate);
			crew.SkillValue.push_back(effect.Value);
			crew.SkillTermCategory.push_back(with.Category);
			crew.SkillTermType.push_back(with.Type);
			crew.SkillTermValue.push_back(with.Value);

			std::string description = bench.DescribeEffect(effect);
			if(grows) {
				// The key names both the effect and what it grows with, so crews with the same
				// pair share one text and different pairs never overwrite each other.
				std::string grown = description + "_With_" + with.Category + "_" + with.Type;
				bench.ComposeText(grown,
				                  {description, "Skill_Grows_Before", "~" + bench.StatText(with.Type), "Skill_Grows_After"});
				description = grown;
			}
			crew.SkillDescription.push_back(description);
		}
		crews.push_back(crew);
	}
	return ToJson(crews);
}
const TableMaker crews("CrewStatus", Crews);

// "[Destroyers] [Front row] Torpedo: damage +#1% for every enemy sunk"
std::string DescribeSkill(Workbench &bench, const CommanderSkillPlan &skill, const EffectLine &effect)
{
	std::string plain = bench.DescribeEffect(effect);
	// The key holds every part that changes the text, and empty parts leave nothing behind.
	// Leaving one out would let two different skills write to the same key.
	std::string key = "Command_" + skill.For + skill.Line + skill.Per + "_" + plain;
	// Pieces that begin with "=" are put in as they stand; the others are keys of texts.
	std::vector<std::string> pieces;
	if(!skill.For.empty())
		pieces.insert(pieces.end(), {"=[", "Skill_For_" + skill.For, "=] "});
	if(!skill.Line.empty())
		pieces.insert(pieces.end(), {"=[", "Skill_Line_" + skill.Line, "=] "});
	pieces.push_back(plain);
	if(!skill.Per.empty())
		pieces.insert(pieces.end(), {"= ", "Skill_Per_" + skill.Per});
	bench.ComposeText(key, pieces);
	return key;
}

std::string Commanders(Workbench &bench)
{
	constexpr size_t kMostBattles = 3;
	std::vector<CommanderStatus> commanders;
	for(const CommanderPlan &plan : bench.Read<std::vector<CommanderPlan>>("commanders.json")) {
		// Checked first, so that every commander's skill lists below have the same four positions.
		if(plan.Skills.size() != 4)
			throw DataError("commanders.json: a commander has three strengths and a weakness");
		CommanderStatus commander;
		commander.Index = Numbered("Commander_", commanders.size());
		commander.Type = plan.Type;
		commander.Country = plan.Country;
		commander.UnlockResource = plan.Resource;
		commander.UnlockPrice = plan.Price;
		commander.Name = Numbered("Commander_Name_", commanders.size());
		commander.Resource = commander.Index;
		commander.Background = Numbered("Commander_History_", commanders.size());
		commander.Rank = plan.Rank;
		// Battles are counted from 1 under the commander's own number: the second commander's
		// first is "Commander_Battle_002_1". More than three would be cut off below.
		for(int battle = 1; battle <= plan.Battles; ++battle)
			commander.MajorBattle.push_back(Numbered("Commander_Battle_", commanders.size()) + "_" + std::to_string(battle));
		commander.MajorBattle.resize(kMostBattles); // an empty one clears the line that another commander left
		for(const CommanderSkillPlan &skill : plan.Skills) {
			EffectLine effect = ParseEffect(skill.Effect);
			// Any amount below zero is named a weakness, wherever it stands among the four, but it
			// keeps the icon of its effect.
			commander.SkillName.push_back(effect.Value < 0 ? "Skill_Name_Weakness" : SkillName(effect));
			commander.SkillResource.push_back(SkillIcon(effect));
			commander.SkillDescription.push_back(DescribeSkill(bench, skill, effect));
			commander.SkillTargetLine.push_back(skill.Line);
			commander.SkillTarget.push_back(skill.For);
			commander.SkillCategory.push_back(effect.Category);
			commander.SkillType.push_back(effect.Type);
			commander.SkillCalculateType.push_back(effect.Calculate);
			commander.SkillValue.push_back(effect.Value);
			commander.SkillTerm.push_back(skill.Per);
			// Left empty for every skill, and pushed only so that this list is as long as the
			// rest.
			commander.SkillTermTarget.push_back("");
		}
		commanders.push_back(commander);
	}
	return ToJson(commanders);
}
const TableMaker commanders("CommanderStatus", Commanders);

// --- Paint, signals and flags

CamouflageStatus Wear(const WearPlan &plan, const std::string &index, const std::string &name)
{
	CamouflageStatus wear;
	wear.Index = index;
	wear.NameIndex = name;
	wear.DescriptionIndex = name + "_Description";
	wear.ShipResourceIndex = plan.Model;
	// Without an effect, the category, type and amount keep their defaults, and the wear changes
	// looks only.
	if(!plan.Effect.empty()) {
		EffectLine effect = ParseEffect(plan.Effect);
		wear.Category = effect.Category;
		wear.Type = effect.Type;
		wear.Calculate = effect.Calculate;
		wear.Value = effect.Value;
	}
	wear.ResourceIndex = plan.Resource;
	wear.Price = plan.Price;
	return wear;
}

// The client tells the three kinds apart by the words Flag and Signal in their name keys.
std::string Customization(Workbench &bench)
{
	auto plan = bench.Read<CustomizationPlan>("customization.json");
	std::vector<CamouflageStatus> wears;
	// The first entry is made from an empty plan: it has no effect, no price and no ship of its
	// own.
	wears.push_back(Wear({}, "Default", "Camouflage_Name_Default"));
	for(const ShipPlan &ship : bench.Ships()) {
		// Ships that players can't own get no paint.
		if(ship.Npc)
			continue;
		for(const WearPlan &scheme : plan.Schemes) {
			CamouflageStatus paint =
			        Wear(scheme, "Camouflage_" + ship.Model() + "_" + scheme.Name, "Camouflage_Name_" + scheme.Name);
			// Each scheme is repeated for every ship, so both the ship and the model of the
			// painted ship are set here, in place of the model that Wear took from the plan.
			// Signals and flags are left without a ship.
			paint.ShipIndex = ship.Index();
			paint.ShipResourceIndex = ship.Model() + "_" + scheme.Name;
			wears.push_back(paint);
		}
	}
	for(const WearPlan &signal : plan.Signals)
		wears.push_back(Wear(signal, "1_Signal_" + signal.Name, "Signal_Name_" + signal.Name));
	for(const WearPlan &flag : plan.Flags)
		wears.push_back(Wear(flag, "1_Flag_" + flag.Name, "Flag_Name_" + flag.Name));
	return ToJson(wears);
}
const TableMaker customization("CamouflageStatus", Customization);

// --- Synergies, consumables and war efforts

std::string Synergies(Workbench &bench)
{
	std::vector<SynergyStatus> synergies;
	for(const BonusPlan &plan : bench.Read<BonusesPlan>("bonuses.json").Synergies) {
		EffectLine effect = ParseEffect(plan.Effect);
		SynergyStatus synergy;
		synergy.Index = "Synergy_" + plan.Name;
		synergy.NameIndex = "Synergy_Name_" + plan.Name;
		synergy.DescriptionIndex = "Synergy_Description_" + plan.Name;
		// The text has room for three steps, so it fits plans whose Steps hold three amounts.
		bench.ComposeText(synergy.DescriptionIndex, {bench.EffectName(effect), "= +#1 / +#2 / +#3"});
		synergy.Resource = synergy.Index;
		synergy.Target = plan.For;
		synergy.Category = effect.Category;
		synergy.Type = effect.Type;
		synergy.Cal = effect.Calculate;
		// The amounts come from the plan's steps; the one in the effect is parsed but not used.
		synergy.Value = plan.Steps;
		synergies.push_back(synergy);
	}
	return ToJson(synergies);
}
const TableMaker synergies("SynergyStatus", Synergies);

std::string Consumables(Workbench &bench)
{
	std::vector<ConsumableStatus> consumables;
	for(const BonusPlan &plan : bench.Read<BonusesPlan>("bonuses.json").Consumables) {
		EffectLine effect = ParseEffect(plan.Effect);
		ConsumableStatus consumable;
		// Has to agree with the index that Materials in earnings.cpp builds for the same position,
		// since the stored material and its effect are found by it.
		consumable.Index = Numbered("Consumable_", consumables.size());
		consumable.Name = Numbered("Consumable_Name_", consumables.size());
		consumable.Description = bench.DescribeEffect(effect);
		consumable.ConsumableType = "Battle";
		consumable.ResourceIndex = consumable.Index;
		consumable.MainType = effect.Category;
		consumable.SubType = effect.Type;
		consumable.CalType = effect.Calculate;
		// Ten levels, each adding 15% of the first amount: 10 becomes 10, 11.5, 13 and at last
		// 23.5. Tidy keeps one decimal.
		for(int level = 0; level < 10; ++level)
			consumable.Value.push_back(Tidy(effect.Value * (1 + 0.15f * level)));
		consumable.BookFactor = consumable.PriumFactor = consumable.LeniumFactor = 1;
		consumables.push_back(consumable);
	}
	return ToJson(consumables);
}
const TableMaker consumables("ConsumableStatus", Consumables);

std::string WarEfforts(Workbench &bench)
{
	const char *const groups[] = {"Policy", "Strategy", "Technology"};
	std::vector<WarEffortStatus> efforts;
	for(const BonusPlan &plan : bench.Read<BonusesPlan>("bonuses.json").WarEfforts) {
		WarEffortStatus effort;
		effort.Index = "WarEffort_" + plan.Name;
		effort.NameIndex = "WarEffort_Name_" + plan.Name;
		// The name's first character picks the group, so it must be 0, 1 or 2. An empty name makes
		// at() throw, but any other character would read outside the array.
		effort.WarEffortType = groups[plan.Name.at(0) - '0'];
		effort.Resource = effort.Index;
		effort.Target = plan.For;
		effort.Value = plan.Amount;
		effort.Description = "WarEffort_Description_" + plan.Name;
		// Only efforts that have a waiting text are described by time: an amount of 300 is shown
		// as 5 minutes, while Value stays at 300.
		if(const std::string wait = "WarEffort_Wait_" + plan.Name; bench.HasText(wait)) // the rules count it in seconds
			bench.ComposeText(effort.Description, {wait, "=" + Format(plan.Amount / 60), "WarEffort_Minutes"});
		// An effect replaces the amount as the value. The amount then only decides which
		// description is used.
		if(!plan.Effect.empty()) {
			EffectLine effect = ParseEffect(plan.Effect);
			effort.Category = effect.Category;
			effort.Type = effect.Type;
			effort.Calculate = effect.Calculate;
			effort.Value = effect.Value;
			// With no amount, the text is built from the effect and the ships it is for. Otherwise
			// the description set above stays.
			if(plan.Amount == 0)
				effort.Description = DescribeSkill(bench, {plan.Effect, plan.For, "", ""}, effect);
		}
		efforts.push_back(effort);
	}
	return ToJson(efforts);
}
const TableMaker warEfforts("WarEffortStatus", WarEfforts);

std::string Tactics(Workbench &bench)
{
	auto tactics = bench.Read<std::vector<TacticsStatus>>("tactics.json");
	for(TacticsStatus &tactic : tactics) {
		// The underscore is kept: an index ending in "_01" gives "Tactic_Name_01". An index
		// without an underscore makes substr throw.
		std::string number = tactic.Index.substr(tactic.Index.find('_'));
		tactic.Name = "Tactic_Name" + number;
		tactic.Description = "Tactic_Description" + number;
	}
	return ToJson(tactics);
}
const TableMaker tactics("TacticsStatus", Tactics);

} // namespace
