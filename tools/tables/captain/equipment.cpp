// The captain has things to fit and to feed, and the means to research an aircraft and to open boxes.

#include "core/records/goods.h"
#include "engine/data/format.h"
#include "rules/fitting.h"
#include "specs/equipment_spec.h"
#include "tools/tables/captain/captain.h"

namespace {

const CaptainAddition equipment([](Captain &captain) {
	// Runs on through both loops. Parts get grades 1, 2, 3, 4, 1 and so on; modules go on from
	// where the parts stopped, with grades 1 to 3.
	int count = 0;
	for(const Ref<O_PartStatus> &part : Tables().PartStatusList)
		captain.Part(part->Index, 1 + count++ % 4);
	// Proficiency climbs from 16 for the first crew to 82 for the twelfth.
	for(int crew = 1; crew <= 12; crew++)
		captain.Crew("Crew_" + Format(crew, "000")).Proficiency = 10 + 6 * crew;
	for(const Ref<ModernizationStatus> &module : Tables().ModernizationStatusList)
		captain.Module(module->Index, 1 + count++ % 3);

	// These ids exist because FormFleets made the ship and the loops above made the gun and the
	// crew, so the fitting must come after them.
	const std::string flagship = "BattleShip_jp_Nagato-1";
	FitParts(flagship, {"MainGun_002-1", "0", "0", "0"});
	FitCrews(flagship, {"Crew_012-1", "0"});

	constexpr std::pair<const char *, int> kStock[] = {
	        {kFoods[1], 20},       {kFoods[2], 8}, {kFoods[3], 3}, {kFuel, 12},    {kPartDrawings, 60},  {kShipDrawings, 45},
	        {kMasterDrawings, 10}, {kWreck, 40},   {kCrate, 3},    {kCrateKey, 1}, {kPlateGrades[1], 24}};
	for(const auto &[material, amount] : kStock)
		captain.Stock(material, amount);
});

} // namespace
