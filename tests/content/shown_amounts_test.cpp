// The texts into which screens put the tables' amounts, at every level and in every language.

#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "core/helpers/static_function.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "lobby/buildings/building_effects.h"
#include "lobby/equipment/item_lines.h"
#include "specs/ship_spec.h"
#include "tests/content/delivered.h"

namespace {

using StaticFunction::PartEffectDescription;

// By what they belong to.
using Lines = std::map<std::string, std::set<std::string>>;

// Puts the amounts into their descriptions and files the result under the row's name, which a
// failure then prints. Equal texts fall together in the set.
void AddBonuses(Lines &lines)
{
	for(const auto &consumable : Tables().ConsumableStatusList)
		for(float value : consumable->Value)
			lines[consumable->Index].insert(LocalizationText(consumable->Description, value));
	for(const auto &perk : Tables().WarEffortStatusList)
		lines[perk->Index].insert(LocalizationText(perk->Description, perk->Value));
	// With at(), a synergy of fewer than three values throws instead of reading past its end.
	for(const auto &synergy : Tables().SynergyStatusList)
		lines[synergy->Index].insert(
		        LocalizationText(synergy->DescriptionIndex, synergy->Value.at(0), synergy->Value.at(1), synergy->Value.at(2)));
	for(const auto &boost : Tables().Event.BoostEventStatusList)
		lines[boost->Name].insert(LocalizationText(boost->Name + "_Short", boost->Value));
}

// Crew skills have fixed amounts, while those of commanders grow with proficiency and are tried at
// four points of it.
void AddSkills(Lines &lines)
{
	for(const auto &crew : Tables().CrewStatusList)
		for(size_t skill = 0; skill < crew->SkillValue.size(); skill++)
			lines[crew->Index].insert(LocalizationText(crew->SkillDescription[skill], Format(crew->SkillValue[skill], "0.##"),
			                                           Format(crew->SkillTermValue[skill])));
	// The product is cut to a whole number before it is divided: a skill of 1.5 at proficiency 37
	// gives 55.5, then 55, and is shown as 0.55. Uneven proficiencies such as 37 and 83 bring out
	// digits that 10 and 100 could hide.
	for(const auto &commander : Tables().CommanderStatusList)
		for(size_t skill = 0; skill < commander->SkillValue.size(); skill++)
			for(float proficiency : {10.f, 37.f, 83.f, 100.f})
				lines[commander->Index].insert(LocalizationText(commander->SkillDescription[skill],
				                                                std::floor(commander->SkillValue[skill] * proficiency) / 100));
}

void AddFittings(Lines &lines)
{
	// Each grade is described twice: a value of 5 is also tried as 0.5.
	for(const auto &module : Tables().ModernizationStatusList)
		for(float value : module->Grade)
			for(float amount : {value, value * 0.1f}) // as its own effect, and as a mod of another
				lines[module->Index].insert(PartEffectDescription(module->Category, module->Type, module->ValueType, amount));
	// Paints, flags and signals without a category have no effect to describe.
	for(const auto *list : {&Tables().CamouflageStatusList, &Tables().FlagStatusList, &Tables().SignalStatusList})
		for(const auto &paint : *list)
			if(!paint->Category.empty())
				lines[paint->NameIndex].insert(
				        PartEffectDescription(paint->Category, paint->Type, paint->Calculate, paint->Value));
}

// Takes the finished values from BuildingEffects, for levels 1 to 10, instead of putting them
// together here.
void AddBuildings(Lines &lines)
{
	for(const char *building : {"NavalCommand", "Port", "TrainStation", "Factory", "Dockyard", "Academy", "Lab"})
		for(int level = 1; level <= 10; level++)
			for(const BuildingEffect &effect : BuildingEffects(building, level))
				lines[building].insert(effect.Value);
}

} // namespace

TEST(ShownAmounts, AreRoundAndLeaveNoMarkOrKeyBehind)
{
	// Endless digits, a mark that was not filled, a key, no number at all, a change by nothing, a wait in seconds.
	const std::regex slip(R"(\d\.\d{4}|#\d|[A-Za-z]_[A-Za-z0-9]|\b(NaN|nan|inf|Infinity)\b|[-+]0(?![.\d])|\d{3} s\b)");
	Delivered all;
	for(const char *language : {"Kor", "Eng", "Jpn", "Rus", "Deu", "ChnT"}) {
		all.Player.OptionData.m_Language = language;
		// Made anew for each language, so that no text is judged under the name of another one.
		Lines lines;
		for(auto add : {AddBonuses, AddSkills, AddFittings, AddBuildings})
			add(lines);
		// Stops when too few owners were gathered, as the loops below would then prove little.
		ASSERT_GT(lines.size(), 100u);
		// An empty text is asked for separately, because the pattern finds nothing in it. Of the
		// others, "+0" is a slip but "+0.5" is not, since a dot follows the zero, and "0.3333"
		// fails for its four decimals.
		for(const auto &[owner, texts] : lines)
			for(const std::string &text : texts)
				EXPECT_FALSE(text.empty() || std::regex_search(text, slip)) << owner << " in " << language << ": " << text;
	}
}

// Gathers the speeds of ships' and aircraft's torpedoes and converts only the slowest and the
// fastest. That covers those between as long as TorpedoKnots rises with its argument.
TEST(ShownAmounts, TorpedoesRunAsFastAsRealOnes)
{
	Delivered all;
	std::vector<float> speeds;
	for(const auto &ship : all.Tables.ShipSpecStatusList)
		speeds.insert(speeds.end(), ship->Torpedo.TorpedoSpeed.begin(), ship->Torpedo.TorpedoSpeed.end());
	// The speed of an aircraft that carries no torpedo has no meaning and could spoil the minimum.
	for(const auto &aircraft : all.Tables.AircraftSpecStatusList)
		if(aircraft->TorpedoBomber.UseCheck)
			speeds.push_back(aircraft->TorpedoBomber.TorpedoSpeed);
	// Needs at least one speed, since minmax is undefined for an empty range.
	const auto [slowest, fastest] = std::ranges::minmax(speeds);
	EXPECT_GT(TorpedoKnots(slowest), 30);
	EXPECT_LT(TorpedoKnots(fastest), 60);
}
