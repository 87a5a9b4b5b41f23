/*
 * Draws the models that tables, stages and files name, and checks that the game will find in them
 * what it looks up by path. Most tests work on plain model nodes from a bundle and a name; the
 * last one goes through the object tree, where a hidden template is kept and cloned. Names come
 * from the same resources that the game data uses, so a new entry there is covered without a
 * change here.
 */
#include "core/models/model_library.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "core/records/ship_plan.h"
#include "core/records/stage_level.h"
#include "core/records/unit_spec.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/draw/renderer.h"
#include "engine/physics/volume.h"

namespace {

// Finds the bundle a unit's model is drawn from. For units with the dictionary mark, the two
// letters after the first three name the navy: "BB_us_Iowa" gives "shipobject_us". Such a name
// needs at least three characters, or substr throws.
std::string BundleOf(const UnitSpecStatus &unit)
{
	const std::string &name = unit.ObjectResourceIndex;
	if(name.starts_with("Aircraft_"))
		return "object_aircraft_ally";
	return unit.Dictionary ? "shipobject_" + name.substr(3, 2) : "object_npc";
}

} // namespace

// A unit without a body has no hit volumes, no guns and no place for the camera.
TEST(ModelLibrary, EveryUnitOfTheTablesHasABody)
{
	std::string tables = "backend/tables/UnitSpecStatus.json";
	ASSERT_TRUE(HasResource(tables)) << "the build makes it";
	auto units = FromJson<std::vector<UnitSpecStatus>>(ReadResource(tables), tables);
	EXPECT_GT(units.size(), 100u);
	for(const UnitSpecStatus &unit : units) {
		ModelNode model = DrawModel(BundleOf(unit), unit.ObjectResourceIndex);
		ASSERT_TRUE(model.shape) << unit.ObjectResourceIndex;
		EXPECT_FALSE(model.shape->IsEmpty()) << unit.ObjectResourceIndex;
		EXPECT_TRUE(HasPortrait(unit.ResourceIndex)) << unit.ResourceIndex;
		const ModelNode *fitted = model.Find("ShipPosition"); // a fort may be built round a ship
		for(const std::string &gun : unit.MainGun.ResourceIndex) {
			bool found = false;
			// With a ship inside, the guns hang in the groups of its first child, and otherwise in
			// those of the model itself.
			for(const ModelNode &group : (fitted ? fitted->children.at(0) : model).children)
				found |= group.name.find("Main") != std::string::npos && group.Find(gun + "/Pos_Gunfire");
			EXPECT_TRUE(found) << unit.ObjectResourceIndex << " has no " << gun;
		}
	}
}

TEST(ModelLibrary, EverythingThatStagesPlaceIsThereAndIslandsHaveAnOutline)
{
	// Stages share their surroundings, and the set has each name drawn only once.
	std::set<std::string> seen;
	LevelEdit_Data stages = FromJson<LevelEdit_Data>(ReadResource("LevelEdit/LevelEdit_Data.json"));
	for(const auto &stage : stages.StageLevelStatusList)
		seen.insert(stage->EnvironmentInfo.Index.begin(), stage->EnvironmentInfo.Index.end());
	EXPECT_FALSE(seen.empty());
	for(const std::string &name : seen) {
		ModelNode island = DrawModel("object_environment", name);
		EXPECT_TRUE(island.shape) << name;
		// Only islands need an outline; other names pass on the first half.
		EXPECT_TRUE(!name.starts_with("Island_") || island.Find("Land/Island_Outline")) << name;
	}
}

TEST(ModelLibrary, PaintedAndUnknownShipsKeepTheirHull)
{
	for(std::string name : {"BB_us_Iowa", "DD_us_Fletcher"}) {
		ModelNode plain = DrawModel("shipobject_us", name), dazzle = DrawModel("shipobject_us", name + "_Dazzle");
		ASSERT_TRUE(dazzle.shape);
		EXPECT_EQ(dazzle.name, name + "_Dazzle");
		Vec3 min, max, otherMin, otherMax;
		plain.shape->GetBounds(min, max);
		dazzle.shape->GetBounds(otherMin, otherMax);
		// Equal bounds and a different first colour: paint may change how a ship looks, not her
		// size.
		EXPECT_EQ(max, otherMax);
		EXPECT_NE(plain.shape->vertices[0].colour, dazzle.shape->vertices[0].colour) << name;
	}
	// A ship that no plan describes still gets a body, but a name that fits nothing gets none.
	EXPECT_TRUE(DrawModel("shipobject_fr", "DD_fr_Unbuilt").shape);
	EXPECT_TRUE(DrawModel("object_npc", "CG_Battery_01_Die").shape);
	EXPECT_FALSE(DrawModel("object_npc", "Nothing").shape);
}

// Players buy it for any ship of theirs, and it is known by its stripes.
TEST(ModelLibrary, DazzleStripesReachFromDeckToWater)
{
	for(const auto &ship : FromJson<std::vector<ShipPlan>>(ReadResource("ships.json"), "ships.json")) {
		const ModelNode dazzle = DrawModel(ShipBundleOf(ship.Model()), ship.Model() + "_Dazzle");
		// Her sides are white there, where shadows may lie on them; all the rest is blue, black or red.
		const bool striped = std::ranges::any_of(dazzle.shape->vertices, [&](const ShapeVertex &vertex) {
			// Looks at the band just above the water, on the outer fifth of her half beam, for a
			// colour whose red is bright enough and nearly as strong as its blue.
			return vertex.position.y > 0 && vertex.position.y < 1.1f && std::abs(vertex.position.x) > ship.Beam * 0.4f &&
			       vertex.colour.r > 0.2f && vertex.colour.r > vertex.colour.b * 0.9f;
		});
		EXPECT_TRUE(striped) << ship.Name;
	}
}

// A misspelt word would leave a plain ship behind, and nobody would notice.
TEST(ModelLibrary, EveryWordOfTheModelsIsAskedFor)
{
	// Words count as asked for once a model has been drawn with them, so everything has to be
	// drawn before the list is read at the end.
	for(const auto &ship : FromJson<std::vector<ShipPlan>>(ReadResource("ships.json"), "ships.json"))
		DrawModel(ShipBundleOf(ship.Model()), ship.Model());
	for(const auto &plane : FromJson<std::vector<UnitSpecStatus>>(ReadResource("backend/tables/UnitSpecStatus.json")))
		DrawModel(BundleOf(plane), plane.ObjectResourceIndex);
	for(const std::string &file : ListResources("models", ".xml"))
		if(const std::filesystem::path path(file); path.parent_path().filename() != "cards") // which are object trees
			DrawModel(path.parent_path().filename().string(), path.stem().string());
	EXPECT_EQ(MisspeltModelWords(), std::vector<std::string>());
}

TEST(ModelLibrary, TemplatesWaitUnseenAndTheirCopiesShareMeshes)
{
	World world;
	Obj original = FindModel("shipobject_jp", "BB_jp_Yamato");
	ASSERT_TRUE(original);
	EXPECT_FALSE(original->IsActive());
	// A second request returns the same template and does not build another.
	EXPECT_EQ(FindModel("shipobject_jp", "BB_jp_Yamato"), original);
	world.LoadScene("Another");
	ASSERT_TRUE(original) << "it outlives scenes";
	Obj first = Clone(original), second = Clone(original);
	EXPECT_TRUE(first->IsActive());
	EXPECT_EQ(first->GetName(), "BB_jp_Yamato");
	// Copies share one mesh, so a fleet of one class does not need the memory for each ship.
	EXPECT_EQ(first->Get<MeshRenderer>()->GetMesh(), second->Get<MeshRenderer>()->GetMesh());
	// The first mount of the group ahead and of the one astern must have renderers of their own,
	// apart from the hull's.
	Handle<MeshRenderer> turrets[2] = {first->Find("MainF")->GetChild(0)->Get<MeshRenderer>(),
	                                   first->Find("MainB")->GetChild(0)->Get<MeshRenderer>()};
	EXPECT_TRUE(turrets[0] && turrets[1]);

	Obj island = Clone(FindModel("object_environment", "Island_01"));
	EXPECT_EQ(island->Layer, LayerNumber("Island"));
	EXPECT_TRUE(island->Get<MeshVolume>());
	EXPECT_FALSE(FindModel("shipobject_jp", "Nonsense"));
}
