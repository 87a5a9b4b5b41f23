// Supplies that arrive by the hour.

#include "core/records/goods.h"
#include "rules/resources.h"
#include "rules/common_writes.h"
#include "services/embedded/write_handler.h"

namespace {

// The game counted the hours when it wrote this; by now another may have passed, which the
// next delivery brings.
const WriteHandler recharge(kSupplyWrite, [](WriteCall &write) {
	SupplyDelivery delivery = DueSupplies(write.Time("EndTime"));
	for(int amount : delivery.Amounts)
		write.Gain(kSupplies, amount);
	DateTime &charged = write.Player.BuildingData.NavalCommandData.ResourceChargeTime;
	charged = charged.AddHours(delivery.Hours);
});

} // namespace
