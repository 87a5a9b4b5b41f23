// A table that names a picture nobody has drawn shows a white field in the game.

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "core/models/model_library.h"
#include "engine/data/resources.h"
#include "engine/ui/picture.h"

using namespace engine;

namespace {

// A row says which field of which table holds picture names, and in which bundle those pictures
// must be found.
struct Named {
	const char *table, *field, *bundle;
};

// A table appears once for each of its picture fields, so a new picture field needs a row of its
// own here to be checked.
constexpr Named kNamed[] = {
        {"MaterialStatus", "ImageResource", "ui_material"},
        {"PartStatus", "Resource", "ui_part"},
        {"ModernizationStatusList", "Resource", "ui_modernization"},
        {"WarEffortStatus", "Resource", "ui_wareffort"},
        {"CommanderStatus", "Resource", "ui_commander_crew"},
        {"CommanderStatus", "Background", "ui_commander_crew"},
        {"CrewStatus", "Resource", "ui_commander_crew"},
        {"SynergyStatus", "Resource", "ui_synergy"},
        {"PlayerEmblemStatus", "EmblemIndex", "ui_player"},
        {"EventStatus", "ImageResource", "ui_event"},
        {"EventStatus", "Resource", "ui_event"},
        {"TutorialStatus", "Image", "ui_tutorial"},
        {"StorePackageStatusList", "ResourceIndex", "ui_store"},
        {"BattleFront", "Background", "ui_stage"},
        {"DialogTable", "CharacterLeft", "ui_dialog"},
        {"DialogTable", "CharacterRight", "ui_dialog"},
        {"DialogTable", "BackgroundIndex", "ui_dialog"},
        {"DialogTable", "ImageName", "ui_dialog"},
};

// Walks the whole JSON tree, so the field is found at any depth, inside lists as well as objects.
// The set drops repeated names.
void Collect(const nlohmann::json &node, const char *field, std::set<std::string> &names)
{
	// Values that are not texts, such as null or a number, are passed over without an error.
	if(node.is_object() && node.contains(field) && node[field].is_string())
		names.insert(node[field]);
	if(node.is_structured())
		for(const nlohmann::json &inner : node)
			Collect(inner, field, names);
}

} // namespace

TEST(Pictures, EveryOneThatATableNamesIsThere)
{
	for(const Named &each : kNamed) {
		std::set<std::string> names;
		Collect(nlohmann::json::parse(ReadResource("backend/tables/" + std::string(each.table) + ".json")), each.field, names);
		// Without this a renamed field would give no names, and the loop below would pass without
		// checking anything.
		EXPECT_GT(names.size(), 0u) << each.table << " has no " << each.field;
		for(const std::string &name : names) {
			// An empty name and "Clear" are not looked up as pictures.
			if(name.empty() || name == "Clear")
				continue;
			Sprite sprite = FindSprite(each.bundle, name);
			// Finding the sprite is enough when it has no maker; one with a maker also needs a
			// portrait under the same name.
			EXPECT_TRUE(sprite && (!sprite->maker || HasPortrait(name))) << each.table << " names " << each.bundle << "/" << name;
		}
	}
}
