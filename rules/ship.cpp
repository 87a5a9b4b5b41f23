#include "rules/ship.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/dockyard.h"
#include "rules/fitting.h"
#include "rules/fleet.h"
#include "rules/items.h"
#include "rules/price.h"
#include "specs/ship_list.h"
#include "specs/ship_spec.h"

namespace {

// Her fleet and her fittings are no obstacle: the back end may not have heard yet that she has left them.
bool GiveUpSister(const PossessionShip &ship, const std::string &id)
{
	const Ref<PossessionShip> &sister = FindInstance(Player().ShipList, id);
	if(!sister || sister.get() == &ship || sister->Index != ship.Index || !MayGiveUp(id) || IsOnEscort(*sister))
		return false;
	RemoveShip(id);
	return true;
}

const Ref<CamouflageData> &WardrobeOf(const std::string &shipIndex)
{
	return FindBy(Player().CamouflageDataList, &CamouflageData::ShipIndex, shipIndex);
}

} // namespace

bool IsDocked(const PossessionShip &ship)
{
	return std::ranges::any_of(Player().BuildingData.DockyardData.SlotDataList, [&](const Ref<DockyardSlotData> &dock) {
		return !StaticFunction::isEmptyDrydock(dock.get()) && dock->Index == ship.InstanceId;
	});
}

// --- Completeness

bool CanRaiseCompleteness(const PossessionShip &ship) { return ship.Category != "CV" && ship.Completeness < kTopCompleteness; }

int CompletenessPrice(const PossessionShip &ship)
{
	const Ref<ValueContainer> &row =
	        FindBy(Tables().ShipTable.CompletenessResource, &ValueContainer::Type, std::to_string(ship.Completeness));
	return row ? Nearest(row->Price, ship.Grade - 1) : 0;
}

bool RaiseCompleteness(const Ref<PossessionShip> &ship, const std::string &price, DateTime utcNow)
{
	// The caller's reference may be an entry of the list that the sister leaves.
	const Ref<PossessionShip> raised = ship;
	if(!CanRaiseCompleteness(*raised) ||
	   !(price == kTestReports ? Pay({{price, CompletenessPrice(*raised)}}, utcNow) : GiveUpSister(*raised, price)))
		return false;
	SetCompleteness(*raised, raised->Completeness + 1);
	RecalculateShip(raised);
	Player().AnalyticsStatus["ShipCompletenessCount"]++;
	Player().AnalyticsStatus["ShipCompletenessCount(" + std::to_string(raised->Completeness) + ")"]++;
	return true;
}

// --- Dress

const std::array<DressKind, 3> kDressKinds{{
        {"Camouflage", "Default", &PossessionShip::EquipCamouflage, &GameTables::CamouflageStatusList},
        {"Signal", "1_Signal_00", &PossessionShip::EquipSignal, &GameTables::SignalStatusList},
        {"Flag", "1_Flag_00", &PossessionShip::EquipFlag, &GameTables::FlagStatusList},
}};

Records<CamouflageStatus> DressKind::OffersFor(const std::string &shipIndex) const
{
	const bool isCutToHer = Table == &GameTables::CamouflageStatusList;
	Records<CamouflageStatus> offers;
	for(const Ref<CamouflageStatus> &row : Tables().*Table)
		if(!isCutToHer || row->ShipIndex == shipIndex || row->Index == Default)
			offers.push_back(row);
	return offers;
}

bool OwnsDress(const std::string &shipIndex, const std::string &item)
{
	const Ref<CamouflageData> &wardrobe = WardrobeOf(shipIndex);
	return wardrobe && std::ranges::count(wardrobe->CamouflageList, item);
}

bool BuyDress(const std::string &shipIndex, const std::string &item, DateTime utcNow)
{
	Ref<CamouflageStatus> offer;
	for(const DressKind &kind : kDressKinds)
		if(!offer)
			offer = FindIndex(kind.OffersFor(shipIndex), item);
	if(!offer || offer->ResourceIndex.empty() || !FindIndex(Tables().ShipSpecStatusList, shipIndex) ||
	   OwnsDress(shipIndex, item) || !Pay({{offer->ResourceIndex, offer->Price}}, utcNow))
		return false;

	Ref<CamouflageData> wardrobe = WardrobeOf(shipIndex);
	if(!wardrobe) {
		wardrobe = Player().CamouflageDataList.emplace_back(std::make_shared<CamouflageData>());
		wardrobe->ShipIndex = shipIndex;
		for(const DressKind &kind : kDressKinds)
			wardrobe->CamouflageList.push_back(kind.Default);
	}
	wardrobe->CamouflageList.push_back(item);
	return true;
}

bool WearDress(const Ref<PossessionShip> &ship, std::string_view kindName, const std::string &item)
{
	const auto kind = std::ranges::find(kDressKinds, kindName, &DressKind::Name);
	if(kind == kDressKinds.end() || !FindIndex(kind->OffersFor(ship->Index), item) || !OwnsDress(ship->Index, item))
		return false;
	(*ship).*kind->Worn = item;
	RecalculateShip(ship);
	return true;
}
