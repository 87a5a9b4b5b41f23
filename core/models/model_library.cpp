/*
 * Draws models as data from a bundle and a name, and turns that data into objects that scenes can
 * clone. DrawModel chooses the way by the bundle: warships go through FindShip to a plan, aircraft
 * through FindAircraft to a line of one common file, signal flags through BuildFlag, and the rest
 * through DrawPlace to a file of their own. Parsed files stay in g_Files, which MisspeltModelWords
 * goes through afterwards. FindModel keeps the drawn data and a template object per key, and
 * Model::OnCreated clones that template below its own object.
 */
#include "core/models/model_library.h"

#include <map>

#include "core/models/flags.h"
#include "core/models/ship_yard.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/draw/renderer.h"
#include "engine/models/aircraft.h"
#include "engine/models/island.h"
#include "engine/models/model_object.h"
#include "engine/models/place.h"

COMPONENT(Model, bundle, name, material, castShadows)

namespace {

// A null entry stands for a file that is missing or could not be read. Entries are not removed or
// replaced, so the pointers that FindParts hands out stay good.
std::map<std::string, std::unique_ptr<Part>> g_Files;

// A model's file; one that was looked for is remembered, whether it was there or not.
const Part *FindParts(const std::string &path)
{
	auto [entry, added] = g_Files.try_emplace(path);
	std::string resource = "models/" + path + ".xml";
	if(added && HasResource(resource)) {
		Part part;
		if(ReadParts(ReadResource(resource), resource, part))
			entry->second = std::make_unique<Part>(std::move(part));
	}
	return entry->second.get();
}

const std::vector<ShipPlan> &Plans()
{
	static const std::vector<ShipPlan> plans = FromJson<std::vector<ShipPlan>>(ReadResource("ships.json"), "ships.json");
	return plans;
}

std::string Cut(std::string_view text, std::string_view ending)
{
	return std::string(text.substr(0, text.size() - (text.ends_with(ending) ? ending.size() : 0)));
}

// Paint schemes that ships can wear: each replaces the looks of her navy.
struct Scheme {
	const char *name;
	std::vector<std::pair<const char *, const char *>> looks;
};
const std::vector<Scheme> kSchemes{
        {"Dazzle",
         {{"side", "7c93a6"},
          {"lowerfrom", "9999"}, // the stripes reach down to the water
          {"stripes", ".05 .12 .12 .17 .2 .29 .29 .33 .37 .43 .43 .5 .55 .6 .6 .68 .72 .78 .78 .83 .88 .94"},
          {"dark", "1e2d3c"}}},
        {"Arctic",
         {{"side", "c4cdd2"}, {"lower", "8fa0ab"}, {"lowerfrom", "0"}, {"stripes", ""}, {"deck", "8e979b"}, {"light", "dfe4e6"}}},
        {"Ghost",
         {{"side", "46605f"},
          {"stripes", ""},
          {"deck", "2c3b3a"},
          {"light", "76a39c"},
          {"dark", "152322"},
          {"bottom", "16302d"},
          {"lower", "2b4442"}}},
};

// The ship's own line, which counts before those of her class and her navy.
Part &OwnLook(Part &looks, const std::string &ship)
{
	for(Part &look : looks.parts)
		if(look.Text("ship") == ship)
			return look;
	Part &look = looks.parts.emplace_back();
	look.Set("ship", ship);
	return look;
}

ModelNode DrawShip(const ShipPlan &plan, const std::string &scheme)
{
	static const Part kNoLooks;
	const Part *looks = FindParts("looks");
	if(!looks)
		looks = &kNoLooks;
	const auto paint = std::ranges::find(kSchemes, scheme, &Scheme::name);
	if(paint == kSchemes.end())
		return BuildShip(plan, *looks);
	// Painted on a copy, because the file in g_Files serves the other ships too. The copy has to
	// live until BuildShip returns, since ShipLooks points into it.
	Part painted = *looks;
	for(const auto &[name, value] : paint->looks)
		OwnLook(painted, plan.Name).Set(name, value);
	return BuildShip(plan, painted);
}

// "BB_us_Iowa", "BB_us_Iowa_Dazzle"; any other name that begins with a class gets a ship of that class.
ModelNode FindShip(const std::string &name)
{
	// The name must end after the model or go on with an underscore, so a longer name with the
	// same beginning is not taken for this ship. In "BB_us_Iowa_Dazzle" the model has 10 letters
	// and the scheme starts at 11; min keeps that start within the name when nothing follows.
	for(const ShipPlan &plan : Plans())
		if(std::string model = plan.Model();
		   name.starts_with(model) && (name.size() == model.size() || name[model.size()] == '_'))
			return DrawShip(plan, name.substr(std::min(name.size(), model.size() + 1)));
	std::string type = name.substr(0, 2), nation = name.size() > 5 ? name.substr(3, 2) : "";
	// The first ship of the class is a stopgap. The first one of the right nation replaces her,
	// after which the condition no longer holds, so the order in ships.json decides.
	const ShipPlan *nearest = nullptr;
	for(const ShipPlan &plan : Plans())
		if(plan.Type == type && (!nearest || (plan.Nation == nation && nearest->Nation != nation)))
			nearest = &plan;
	return nearest ? DrawShip(*nearest, "") : ModelNode();
}

// The same kind in the same navy will do for a tier that has no drawing.
const Part *NearestAircraft(const std::string &name)
{
	const Part *all = FindParts("aircraft");
	if(!all)
		return nullptr;
	// Without the tier: "Aircraft_US_F_3" becomes "Aircraft_US_F". The first plane that begins so
	// is kept in reserve while the search goes on for the exact name.
	const std::string kind = name.substr(0, name.rfind('_'));
	const Part *nearest = nullptr;
	for(const Part &plane : all->parts) {
		std::string other = plane.Text("name");
		if(other == name)
			return &plane;
		if(!nearest && other.starts_with(kind))
			nearest = &plane;
	}
	return nearest;
}

ModelNode FindAircraft(const std::string &name)
{
	const Part *nearest = NearestAircraft(name);
	if(!nearest)
		return {};
	AircraftPlan plan = ReadAircraft(*nearest);
	plan.mark = name.find("_JP_") != std::string::npos ? "jp" : "us";
	return BuildAircraft(plan);
}

// What a shell leaves of an installation: lower, broken and burnt, without its guns.
ModelNode Wreck(const ModelNode &whole)
{
	Shape ruin;
	whole.Flatten(ruin);
	Vec3 min, max;
	ruin.GetBounds(min, max);
	for(ShapeVertex &vertex : ruin.vertices) {
		Vec3 &place = vertex.position;
		// The noise is asked by x and z alone, so vertices that share a place move together and
		// the surfaces do not tear.
		float broken = Noise(Vec2(place.x, place.z) * 0.23f, 5, 2);
		// What lies up to 2 m stays. Above that, heights shrink by a factor between 0.1 and 0.8:
		// with a noise of 0.2 it is 0.48, and a point at 12 comes down to 6.8.
		if(place.y > 2)
			place = {place.x + broken * 1.6f, 2 + (place.y - 2) * std::clamp(0.38f + broken * 0.5f, 0.1f, 0.8f),
			         place.z - broken * 1.3f};
		// Uses the height after the move, since place refers to the vertex. If the whole was 20
		// high, soot goes from 0.5 at the ground to 0.18 at 8; the max keeps a flat model from
		// dividing by zero.
		float soot = Lerp(0.5f, 0.18f, place.y / std::max(max.y * 0.4f, 1.f));
		vertex.colour = {vertex.colour.r * soot + 0.02f, vertex.colour.g * soot + 0.015f, vertex.colour.b * soot + 0.01f, 0};
	}
	ModelNode wreck;
	wreck.shape = std::make_shared<Shape>(std::move(ruin));
	wreck.layer = whole.layer;
	if(const ModelNode *foot = whole.Find("Foot")) // it leans with the slope, as the installation did
		wreck.children.push_back(*foot);
	return wreck;
}

// Some works are built round a ship: one whose guns are theirs, or one that they salvage.
ModelNode DrawPlace(const std::string &path)
{
	const Part *part = FindParts(path);
	ModelNode place = part ? BuildPlace(*part, &FindParts) : ModelNode();
	if(part && part->Has("component"))
		place.components.push_back(part->Text("component"));
	// Without a file there are no children, so part is not null inside the loop.
	for(ModelNode &node : place.children)
		if(node.name == "ShipPosition" || node.name == "ShipPos")
			node.children.push_back(FindShip(part->Text("ship")));
	return place;
}

// Islands show their outline and name to a camera that is high enough; the component on the
// child "Land" does that and looks for these three.
void AddOutline(ModelNode &island, const Part &file)
{
	for(const Part &part : file.parts)
		if(part.kind == "land" && file.Has("outline")) {
			ModelNode &label = island.Add("Land");
			label.components = {"IslandMeshCreator"};
			ModelNode &outline = label.Add("Island_Outline");
			outline.material = "materials/IslandOutline";
			outline.lineWidth = 0.03f; // a few pixels, as the component keeps it on screen
			for(Vec2 corner : Island(ReadIsland(part)).Coast())
				outline.line.push_back({corner.x, 0.3f, corner.y});
			label.Add("Island_Inside").components = {"MeshRenderer", "MeshVolume"};
			label.Add("Island_Text").components = {"TextMesh"};
		}
}

// Name and components do not count: DrawModel names a model that was not found, and may give it
// components, and it is still empty.
bool IsEmpty(const ModelNode &model) { return !model.shape && model.children.empty(); }

} // namespace

std::string ShipBundleOf(std::string_view model)
{
	const size_t start = model.find('_') + 1;
	std::string bundle = "shipobject_";
	for(const char letter : model.substr(start, model.find('_', start) - start))
		bundle += char(std::tolower(static_cast<unsigned char>(letter)));
	return bundle;
}

ModelNode DrawModel(std::string_view bundle, std::string_view name)
{
	std::string wanted(name);
	ModelNode model;
	if(bundle.starts_with("shipobject_"))
		model = FindShip(wanted);
	else if(bundle.starts_with("object_aircraft"))
		model = FindAircraft(wanted);
	else if(bundle == "object_signalflag")
		model = BuildFlag(name);
	else {
		std::string path = std::string(bundle) + "/" + Cut(name, "_Die");
		model = DrawPlace(path);
		// A model that is not empty proves that the file was found, so the pointer can be
		// followed.
		if(bundle == "object_environment" && !IsEmpty(model))
			AddOutline(model, *FindParts(path));
		if(bundle == "object_npc" && IsEmpty(model) && !name.ends_with("_Die"))
			model = FindShip(wanted);
		if(name.ends_with("_Die") && !IsEmpty(model))
			model = Wreck(model);
	}
	model.name = name;
	bool ship = bundle.starts_with("shipobject_") || bundle == "object_npc";
	if(ship)
		model.components.push_back("SunkControl");
	if(ship || bundle.starts_with("object_aircraft"))
		model.scale = Vec3(kModelScale);
	return model;
}

std::vector<std::string> MisspeltModelWords()
{
	std::vector<std::string> unread;
	for(const auto &[path, file] : g_Files) {
		std::vector<std::string> words;
		if(file)
			file->ListMisspelt(words);
		for(const std::string &word : words)
			unread.push_back("models/" + path + ".xml: " + word);
	}
	return unread;
}

bool HasPortrait(const std::string &name)
{
	if(name.starts_with("Aircraft_"))
		return NearestAircraft(name);
	// Asks without drawing anything. A known class at the beginning is enough, since FindShip then
	// falls back on another ship of it.
	return FindParts("object_npc/" + name) ||
	       std::any_of(Plans().begin(), Plans().end(), [&](const ShipPlan &plan) { return name.starts_with(plan.Type + "_"); });
}

Obj FindModel(std::string_view bundle, std::string_view name)
{
	static std::map<std::string, Obj> templates;
	static std::map<std::string, ModelNode> drawn; // outlives the world: journeys and tests play in many
	static Obj shelf;
	std::string key = std::string(bundle) + "/" + std::string(name);
	// An entry whose object has gone with its world counts as missing and is made again from the
	// drawn data.
	if(auto found = templates.find(key); found != templates.end() && found->second)
		return found->second;
	// An empty result is kept as well, so a missing model is looked for only once.
	auto known = drawn.find(key);
	if(known == drawn.end())
		known = drawn.emplace(key, DrawModel(bundle, name)).first;
	const ModelNode &model = known->second;
	if(IsEmpty(model)) {
		LogOnce("no model " + std::string(name) + " in " + std::string(bundle));
		return {};
	}
	// Templates hang below an inactive object so that they are neither drawn nor run. A new world
	// needs a new shelf.
	if(!shelf) {
		shelf = NewObject("Models");
		shelf->SetActive(false);
		World::Get().Keep(shelf);
	}
	return templates[key] = MakeObject(model, shelf);
}

void Model::OnCreated()
{
	Obj original = FindModel(bundle, name);
	if(!original)
		return;
	// The template is shared, so materials and shadows are changed on the clone only.
	Obj model = Clone(original, &GetObject());
	for(Handle<MeshRenderer> &renderer : model->GetAllBelow<MeshRenderer>(true)) {
		// Parts with a material of their own keep it. Shadows can be switched off here but not on.
		if(!material.empty() && renderer->material.empty())
			renderer->SetSharedMaterial(Material::Find(material));
		renderer->castShadows &= castShadows;
	}
}
