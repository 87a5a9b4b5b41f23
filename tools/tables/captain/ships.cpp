// For the ship window and the fleet screen: sisters to give up, ships, a carrier and commanders that serve in no
// fleet, and paint.

#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "tools/tables/captain/captain.h"

namespace {

const CaptainAddition ships([](Captain &captain) {
	captain.Ship("Cruiser_uk_Southampton", 28);
	captain.Ship("Cruiser_uk_Southampton", 3);
	captain.Ship("BattleShip_de_Scharnhorst", 30, 3);
	captain.Ship("Destroyer_jp_Kagero", 21, 2);
	captain.Ship("Destroyer_us_Fletcher", 8);
	if(!FindIndex(captain.Player.CarrierList, "Carrier_jp_Hosho"))
		captain.Ship("Carrier_jp_Hosho", 12);

	for(const auto &[index, proficiency] : {std::pair{"Commander_003", 30}, {"Commander_004", 10}})
		if(!FindIndex(captain.Player.CommanderDataList, index))
			captain.Player.CommanderDataList.push_back(
			        std::make_shared<CommanderData>(CommanderData{.Index = index, .Proficiency = proficiency}));

	captain.Stock(kGoldPaint, 30);
	captain.Stock(kSilverPaint, 60);
	captain.Stock("Consumable_001", 5);
	captain.Stock("Consumable_002", 3);
	captain.Stock("Consumable_004", 8);
});

} // namespace
