#pragma once
// All models of the game by bundle and name, drawn on first use:
//
//     shipobject_XX       warships of the catalogue: "BB_us_Iowa", painted ones "BB_us_Iowa_Dazzle"
//     object_npc          other ships, ghosts, shore installations; "..._Die": their wreck
//     object_aircraft_*   "Aircraft_US_F_3"
//     object_environment  islands and rocks
//     object_signalflag   "Flag_us", "Signal_03"
//     harbour, ...        any other folder of content/models
//
// Ships come from their plans (content/ships.json) and looks, everything else from files
// under content/models/. A ship that nobody planned gets the body of another of her class.
//
// Ships, aircraft and installations are drawn in metres and carry the scale of the battle
// scenes on their root; whoever wants another size sets that scale. Islands are in scene units.

#include "core/game.h"
#include "engine/models/model.h"

constexpr float kModelScale = 0.1f; // EditControl::m_ScaleFactor of the battle scenes

// Of a warship of the catalogue: "BB_us_Iowa" lies in "shipobject_us".
std::string ShipBundleOf(std::string_view model);

// The model as data, or one without shape and children when there is none.
ModelNode DrawModel(std::string_view bundle, std::string_view name);

// What the files of the models drawn so far say in vain, such as "models/looks.xml: look towwer".
std::vector<std::string> MisspeltModelWords();

// Whether there is a ship or an aircraft of that name, or one much like it, to be pictured on cards.
bool HasPortrait(const std::string &name);

// A template to clone. It waits, out of sight, for as long as the world lives; none when there is no such model.
Obj FindModel(std::string_view bundle, std::string_view name);

// Puts a model below its object, for scenes: <Model bundle="harbour" name="Mole"/>. With a
// material, all of it shares that one, to be tinted together.
class Model : public Component {
public:
	std::string bundle, name, material;
	bool castShadows = true;
	void OnCreated() override;
};
