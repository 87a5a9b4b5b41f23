// The captain has things to fit and to feed, and the means to research an aircraft and to open boxes.

#include "engine/data/format.h"
#include "rules/fitting.h"
#include "specs/equipment_spec.h"
#include "tools/tables/captain/captain.h"

namespace {

const CaptainAddition equipment([](Captain &captain) {
	int count = 0;
	for(const Ref<O_PartStatus> &part : Tables().PartStatusList)
		captain.Part(part->Index, 1 + count++ % 4);
	for(int crew = 1; crew <= 12; crew++)
		captain.Crew("Crew_" + Format(crew, "000")).Proficiency = 10 + 6 * crew;
	for(const Ref<ModernizationStatus> &module : Tables().ModernizationStatusList)
		captain.Module(module->Index, 1 + count++ % 3);

	const std::string flagship = "BattleShip_jp_Nagato-1";
	FitParts(flagship, {"MainGun_002-1", "0", "0", "0"});
	FitCrews(flagship, {"Crew_012-1", "0"});

	constexpr std::pair<const char *, int> kStock[] = {{"Resource_303", 20}, {"Resource_304", 8},  {"Resource_305", 3},
	                                                   {"Resource_401", 12}, {"Resource_501", 60}, {"Resource_502", 45},
	                                                   {"Resource_503", 10}, {"Wreck_001", 40},    {"Box_001", 3},
	                                                   {"Key_001", 1},       {"Plate_002", 24}};
	for(const auto &[material, amount] : kStock)
		captain.Stock(material, amount);
});

} // namespace
