#include "rules/tactics.h"

#include "core/helpers/static_function.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/items.h"

using namespace StaticFunction;

namespace {

// One of the lists from which the player chooses a code.
struct Options {
	std::string (*codeAt)(int order);
	int count;

	bool Has(const std::string &code) const
	{
		for(int order = 0; order < count; order++)
			if(codeAt(order) == code)
				return true;
		return false;
	}
	bool Allows(const std::string &code) const { return code.empty() || Has(code); }
	bool Allows(const std::vector<std::string> &targets) const
	{
		return targets.size() <= kTacticsTargets && std::ranges::all_of(targets, [this](auto &code) { return Allows(code); });
	}
};
constexpr Options kShipTargets{GetTacticsShipType, 8}, kFighterTargets{GetFighterTacticsType, 4};
constexpr Options kPriorities{GetTacticsPriority, 6}, kDistances{GetTacticsDistance, 6},
        kCarrierDistances{GetCVTacticsDistance, 5};

void TakeOrders(TacticsStatus &own, const TacticsStatus &orders)
{
	own.Shiptype = orders.Shiptype;
	own.Priority = orders.Priority;
	own.Distance = orders.Distance;
}

} // namespace

Records<TacticsStatus> OwnedTactics::Presets() const
{
	Records<TacticsStatus> presets = Tables().TacticsStatusList;
	std::erase_if(presets, [this](const Ref<TacticsStatus> &row) { return row->Category != Category; });
	return presets;
}

std::string OwnedTactics::AppliedName() const
{
	if(IsCustomApplied())
		return Custom.Name;
	const Ref<TacticsStatus> &preset = FindIndex(Tables().TacticsStatusList, Applied);
	return preset ? preset->Name : "";
}

bool OwnedTactics::Apply(const std::string &index)
{
	const Ref<TacticsStatus> &preset = FindIndex(Tables().TacticsStatusList, index);
	if(index != "Custom" && !(preset && preset->Category == Category))
		return false;
	Applied = index;
	return true;
}

bool OwnedTactics::SetCustom(const TacticsStatus &orders)
{
	if(!kShipTargets.Allows(orders.Shiptype) || !kPriorities.Allows(orders.Priority) || !kDistances.Allows(orders.Distance))
		return false;
	TakeOrders(Custom, orders);
	return true;
}

bool IsComplete(const TacticsStatus &orders)
{
	return !orders.Shiptype.empty() && !orders.Shiptype[0].empty() && !orders.Priority.empty() && !orders.Distance.empty();
}

CarrierTactics CarrierTactics::Default(const PossessionShip &carrier)
{
	CarrierTactics orders{carrier.CustomTactics, {}};
	ResetCarrierOrders(orders.Ship);
	orders.Squadrons.Index = carrier.Index;
	orders.Squadrons.FighterTarget = {"Irrelevant"};
	return orders;
}

CarrierTactics CarrierTactics::Of(const PossessionShip &carrier)
{
	CarrierTactics orders = Default(carrier);
	if(kCarrierDistances.Has(carrier.CustomTactics.Distance))
		orders.Ship = carrier.CustomTactics;
	if(const Ref<CVTacticsData> &squadrons = FindIndex(Player().CVTacticsDataList, carrier.Index))
		orders.Squadrons = *squadrons;
	return orders;
}

bool ChangeCarrierTactics(PossessionShip &carrier, const CarrierTactics &orders)
{
	const CVTacticsData &air = orders.Squadrons;
	if(!kShipTargets.Allows(orders.Ship.Shiptype) || !kPriorities.Allows(orders.Ship.Priority) ||
	   !kCarrierDistances.Has(orders.Ship.Distance) || !kFighterTargets.Allows(air.FighterTarget) ||
	   !kShipTargets.Allows(air.TorpedoTarget) || !kPriorities.Allows(air.TorpedoPriority) ||
	   !kShipTargets.Allows(air.DiveTarget) || !kPriorities.Allows(air.DivePriority))
		return false;
	TakeOrders(carrier.CustomTactics, orders.Ship);
	Ref<CVTacticsData> stored = FindIndex(Player().CVTacticsDataList, carrier.Index);
	if(!stored)
		stored = Player().CVTacticsDataList.emplace_back(std::make_shared<CVTacticsData>());
	*stored = air;
	stored->Index = carrier.Index;
	return true;
}
