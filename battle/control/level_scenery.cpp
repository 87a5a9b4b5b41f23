/*
 * Dresses a battle's scene by the names of its stage and layout: weather, sea, sounds, island
 * labels and extra walls. The rows of skies.json that fit a layout are laid over one another into
 * one LevelSky, which is then laid over the scene's own components. The clouds come last, because
 * they read the environment that results. A name without an entry is no error: the scene's own
 * values stay, or the result is empty.
 */
#include "battle/control/level_scenery.h"

#include "battle/effects/custom_cloud.h"
#include "battle/effects/custom_ocean.h"
#include "battle/effects/island_mesh_creator.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/stage_level.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"
#include "engine/data/parse.h"
#include "engine/data/resources.h"
#include "engine/draw/camera.h"
#include "engine/draw/environment.h"
#include "engine/draw/text_mesh.h"
#include "engine/sound/source.h"
#include "engine/tree/tree.h"

RECORD(LevelSky, Hour, Haze, Clouds, Overcast, Sea, Sound)

namespace {

template<class T>
void Overlay(T &value, const T &given)
{
	// A default value means "not given", so a row can't set a field back to 0 or to an empty text
	// once an earlier row has filled it.
	if(given != T())
		value = given;
}

LevelSky FindSky(const std::string &layout)
{
	LevelSky sky;
	for(const auto &[beginning, row] : LevelSkies()) {
		// The added underscores let only whole parts of a name fit: "A_1" fits "A_1" and "A_1_2"
		// but not "A_12", as "A_12_" doesn't begin with "A_1_".
		if(!(layout + '_').starts_with(beginning + '_'))
			continue;
		Overlay(sky.Hour, row.Hour);
		Overlay(sky.Haze, row.Haze);
		Overlay(sky.Clouds, row.Clouds);
		Overlay(sky.Overcast, row.Overcast);
		Overlay(sky.Sea, row.Sea);
		Overlay(sky.Sound, row.Sound);
	}
	return sky;
}

// Clouds throw their shadows by an object of that name. It is no light: one would take the place of the hour's own sun.
void ShowClouds()
{
	const Obj sun = World::Get().FindName("Directional Light");
	const Handle<CustomCloud_v2> clouds = World::Get().FindComponent<CustomCloud_v2>(true);
	if(!sun || !clouds)
		return;
	sun->SetRotation(LookRotation(-GetEnvironment().toSun));
	// This multiplies what the scene holds, so it must run once a scene: 0.8 at half cover becomes
	// 0.4, and a second call would make it 0.2.
	clouds->cloudAmount *= GetEnvironment().clouds;
	clouds->GetObject().SetActive(true);
}

} // namespace

const OrderedMap<LevelSky> &LevelSkies()
{
	static const auto skies = FromJsonFile<OrderedMap<LevelSky>>(ResourcePath("scenes/battle/skies.json"));
	return skies;
}

void SetLevelSky(const std::string &layout)
{
	const LevelSky sky = FindSky(layout);
	if(const Handle<Atmosphere> air = World::Get().FindComponent<Atmosphere>()) {
		Overlay(air->hour, sky.Hour);
		Overlay(air->hazeDistance, sky.Haze);
		Overlay(air->overcast, sky.Overcast);
		if(sky.Clouds > 0)
			air->clouds = sky.Clouds;
		air->Apply();
	}
	if(const Handle<Custom_Ocean> ocean = World::Get().FindComponent<Custom_Ocean>(); ocean && !sky.Sea.empty())
		ocean->SetSea(sky.Sea);
	if(const Handle<Camera> camera = Camera::Main(); camera && !sky.Sound.empty())
		if(const Handle<SoundSource> air = camera->Get<SoundSource>())
			air->SetClip(FindClip("Audio/Ambience/" + sky.Sound));
	ShowClouds();
}

// A stage's name leads to them, or that of a single layout where they differ.
std::vector<std::string> IslandNames(const StageLevelStatus &level)
{
	GameTables &tables = Tables();
	for(const std::string &key : {"Islands_" + level.Stage, "Islands_" + level.Stage + "_" + level.Way})
		if(tables.LocalizingIndex.Find(tables.LocalizingDataList, key)) {
			const std::string names = LocalizationText(key);
			const std::vector<std::string_view> each = Split(names, '/');
			// The pieces are views into names, so they are copied into strings before names goes
			// out of scope.
			return {each.begin(), each.end()};
		}
	return {};
}

void NameIslands(const StageLevelStatus &level, const Object &environment)
{
	const std::vector<std::string> names = IslandNames(level);
	auto name = names.begin();
	// Names and islands are paired in order. Islands beyond the last name keep their labels, and
	// surplus names are dropped.
	for(const Handle<IslandMeshCreator> &island : environment.GetAllBelow<IslandMeshCreator>(true))
		if(name != names.end()) {
			const Handle<TextMesh> label = island->Find<TextMesh>("Island_Text");
			label->text = *name++;
			label->shadow = {0, 0.05f, 0.1f, 0.8f};
			label->anchor = {0.5f, 0}; // beyond a small island, not on it
			// Little larger than the ships' names at the heights from which a battle is led.
			label->characterSize = 0.25f;
			island->textSizeMultiply = 3;
		}
}

Obj BuildEnvironmentSuport(const StageLevelStatus &level)
{
	// The stage's card wins over the layout's where both exist.
	for(const std::string &name : {level.Stage, level.Index})
		if(const std::string card = "LevelEdit/EnvironmentSuport/" + name; HasResource(card + ".xml"))
			return BuildCard(card);
	return {};
}
