#include "battle/control/level_scenery.h"

#include "core/records/stage_level.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/draw/environment.h"
#include "engine/tree/tree.h"

struct LevelSky {
	float Hour = 0;
	float Haze = 0;    // 0: the scene's
	float Clouds = -1; // below 0: the hour's
};

RECORD(LevelSky, Hour, Haze, Clouds)

void SetLevelSky(const std::string &layout)
{
	static const auto skies = FromJsonFile<OrderedMap<LevelSky>>(ResourcePath("scenes/battle/skies.json"));
	const Handle<Atmosphere> air = World::Get().FindComponent<Atmosphere>();
	const auto fitting =
	        std::ranges::find_if(skies, [&](const auto &row) { return (layout + '_').starts_with(row.first + '_'); });
	if(!air || fitting == skies.end())
		return;
	const LevelSky &sky = fitting->second;
	air->hour = sky.Hour;
	air->clouds = sky.Clouds;
	if(sky.Haze > 0)
		air->hazeDistance = sky.Haze;
	air->Apply();
}

Obj BuildEnvironmentSuport(const StageLevelStatus &level)
{
	for(const std::string &name : {level.Stage, level.Index})
		if(const std::string card = "LevelEdit/EnvironmentSuport/" + name; HasResource(card + ".xml"))
			return BuildCard(card);
	return {};
}
