/*
 * Checks and carries out orders on the player's docks, ships and parts, all through the shared
 * player records and game tables. An order tests its conditions first, with the payment last, and
 * only then changes the records. A build takes two steps: PayBuild takes the resources and leaves
 * the dock to be filled through SetDockJob, and FinishDockJob empties it again. An overhaul is set
 * up here as well, from StartOverhaul to FinishDockJob or CancelOverhaul. Dismantling works out
 * its yield before it removes the items.
 */
#include "rules/dockyard.h"

#include <set>

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/account.h"
#include "rules/countdowns.h"
#include "rules/events.h"
#include "rules/fitting.h"
#include "rules/fleet.h"
#include "rules/items.h"
#include "rules/ship.h"
#include "rules/war_effort.h"
#include "specs/ship_list.h"
#include "specs/values.h"

namespace {

constexpr int kShipTimeBoost = 7, kPartTimeBoost = 8, kOverhaulBoost = 9;

constexpr EnvelopeKind kEnvelopeKinds[] = {{"Part", "MainGun", "Statistic_MainGun", &DockyardStatus::DailyMainCannon},
                                           {"Part", "SecondaryGun", "Statistic_SecondaryGun", &DockyardStatus::DailySubCannon},
                                           {"Part", "Torpedo", "Statistic_Torpedo", &DockyardStatus::DailyTorpedo},
                                           {"Part", "AAGun", "Statistic_AntiAircraft", &DockyardStatus::DailyAntiAir},
                                           {"Part", "Armor", "Equipment_Name_Armor", &DockyardStatus::DailyArmor},
                                           {"Part", "Module", "Equipment_Name_Module", &DockyardStatus::DailyModule},
                                           {"Ship", "BB", "Text_Shiptype_BB_Full", &DockyardStatus::DailyBattleShip},
                                           {"Ship", "CL", "Text_Shiptype_CL_Full", &DockyardStatus::DailyCruiser},
                                           {"Ship", "DD", "Text_Shiptype_DD_Full", &DockyardStatus::DailyDestroyer}};

DockyardData &Yard() { return Player().BuildingData.DockyardData; }
const DockyardStatus &Table() { return Tables().BuildingStatus.DockyardStatus; }
// A negative slot turns into a huge number here and fails the test like one past the end.
bool HasDock(int slot) { return size_t(slot) < Yard().SlotDataList.size(); }
bool IsAnalysed(const std::string &id) { return Player().BuildingData.LabData.AnalysisShipID == id; }

bool MayDismantle(std::string_view type, const std::string &id)
{
	const Ref<PossessionPart> &part = FindInstance(Player().PartList, id);
	return type == "Ship" ? MayGiveUp(id) : type == "Part" && part && !part->isLock;
}

template<class T>
int GradeOf(const Records<T> &items, const std::string &id)
{
	const Ref<T> &item = FindInstance(items, id);
	return item ? item->Grade : 0;
}

} // namespace

bool HasRoomFor(std::string_view type, int count)
{
	const PlayerRecords &player = Player();
	return type == "Ship" ? int(player.ShipList.size()) + count <= player.PlayerData.ShipInventory
	                      : int(player.PartList.size()) + count <= player.PlayerData.PartInventory;
}

// --- Dry docks

bool IsDockFree(int slot) { return HasDock(slot) && !DockJob(slot); }

// The pointer borrows the slot's record. SetDockJob replaces that record, so read what is needed
// from the job before calling it.
const DockyardSlotData *DockJob(int slot)
{
	const DockyardSlotData *dock = HasDock(slot) ? Yard().SlotDataList[size_t(slot)].get() : nullptr;
	return StaticFunction::isEmptyDrydock(dock) ? nullptr : dock;
}

const ProduceResource &BuildRow(std::string_view type)
{
	// Prices and build times go through here, so an unknown type throws from them too.
	const Ref<ProduceResource> &row = FindBy(Table().ProduceResource, &ProduceResource::Type, type);
	if(!row)
		throw std::invalid_argument("no dock builds a " + std::string(type));
	return *row;
}

Price BuildPrice(std::string_view type)
{
	const ProduceResource &row = BuildRow(type);
	return {{kStone, row.Stone}, {kWood, row.Wood}, {kGold, row.Gold + RoundToInt(WarEffortValue(kShipyardSubsidy))}};
}

int BuildSeconds(std::string_view type, DateTime utcNow)
{
	const int time = BuildRow(type).Time;
	const EventStatus_Boost *boost = RunningBoost(type == "Ship" ? kShipTimeBoost : kPartTimeBoost, utcNow);
	if(!boost)
		return time;
	// The percentage is rounded up before it is added: 1001 seconds with a value of -25 give 1001
	// - 250 = 751.
	if(boost->Calculate.find("Per") != std::string::npos)
		return time + int(std::ceil(boost->Value * float(time) * 0.01f));
	return StaticFunction::CalculateValue(boost->Calculate, float(time), boost->Value);
}

bool PayBuild(int slot, std::string_view type, DateTime utcNow)
{
	// Pay must stay last: it is the one test that takes something, and a failure after it would
	// leave a refused order paid.
	if(!IsDockFree(slot) || !HasRoomFor(type) || !Pay(BuildPrice(type), utcNow))
		return false;
	StaticFunction::EventPointCalculate(type == "Ship" ? "Shipbuilding_Warship" : "Shipbuilding_Equip", 1, utcNow);
	return true;
}

void SetDockJob(int slot, const DockyardSlotData &job)
{
	// The slot gets a new record instead of a changed one, and an empty job frees the dock. A slot
	// outside the list throws.
	Yard().SlotDataList.at(size_t(slot)) = std::make_shared<DockyardSlotData>(job);
}

bool FinishDockJob(int slot, std::string_view type, DateTime utcNow)
{
	const DockyardSlotData *job = DockJob(slot);
	if(!job || job->Type != type)
		return false;
	// A job that has run out has the price 0 and skips the payment.
	if(const int price = DockQuickPrice(*job, utcNow); price > 0 && !Pay({{kDiamonds, price}}, utcNow))
		return false;
	if(type == "Overhaul") {
		// When the ship is no longer found, the dock is still emptied and the overhaul still
		// counted.
		if(const Ref<PossessionShip> ship = FindShip(job->Index)) {
			// The stress is cleared first so that the recalculation sees the new value.
			ship->HullStress = 0;
			RecalculateShip(ship);
		}
		Player().AnalyticsStatus["OverhaulCount"]++;
	}
	SetDockJob(slot, {});
	return true;
}

int OverhaulSeconds(const PossessionShip &ship, DateTime utcNow)
{
	const float factor = Nearest(Table().OverhaulFactor, ship.Category == "BB" ? 0 : ship.Category == "CL" ? 1 : 2);
	// The research is added before the boost acts, so the boost works on the sum: a factor of 2, a
	// table time of 100 and research of -30 give it 170.
	const float time = WarEffortValue(kOverhaulRoutine) + factor * float(Nearest(Table().OverhaulTime, Yard().Level));
	const EventStatus_Boost *boost = RunningBoost(kOverhaulBoost, utcNow);
	return std::max(boost ? StaticFunction::CalculateValue(boost->Calculate, time, boost->Value) : int(time), 0);
}

bool StartOverhaul(int slot, const std::string &shipId, DateTime utcNow)
{
	const Ref<PossessionShip> &ship = FindInstance(Player().ShipList, shipId);
	if(!IsDockFree(slot) || !ship || ship->HullStress < 1 || IsDocked(*ship) || IsAnalysed(shipId) || IsOnEscort(*ship))
		return false;
	// The end is fixed here: a boost that starts or stops later does not move it.
	SetDockJob(slot, {.Type = "Overhaul",
	                  .Index = shipId,
	                  .EndTime = utcNow.AddSeconds(OverhaulSeconds(*ship, utcNow)),
	                  .StartTime = utcNow});
	return true;
}

bool CancelOverhaul(int slot)
{
	if(!DockJob(slot) || DockJob(slot)->Type != "Overhaul")
		return false;
	// Only the dock changes: the ship keeps its hull stress.
	SetDockJob(slot, {});
	return true;
}

// --- The day's envelopes

std::span<const EnvelopeKind> EnvelopeKinds() { return kEnvelopeKinds; }

bool AreEnvelopesOffered(DateTime utcNow) { return Yard().DailyProduceTime <= utcNow; }

DailyProduceData *Envelope(int number)
{
	return size_t(number) < Yard().DailyProduceList.size() ? Yard().DailyProduceList[size_t(number)].get() : nullptr;
}

// --- For diamonds

Price EmergencyPrice(int ships) { return {{kDiamonds, Table().QuickProducePrice * ships}}; }

bool PayEmergency(int ships, DateTime utcNow)
{
	// There must be room for all the ships of the order before anything is paid.
	if((ships != 1 && ships != 5) || !HasRoomFor("Ship", ships) || !Pay(EmergencyPrice(ships), utcNow))
		return false;
	StaticFunction::EventPointCalculate("Shipbuilding_Eship", ships, utcNow);
	return true;
}

bool IsPremiumCarrierSold(const StorePackageStatus &package)
{
	// Either sign is enough: the carrier in the list, or the mark that PayPremiumCarrier leaves,
	// which holds even while the carrier is not listed.
	return FindIndex(Player().CarrierList, Nearest(package.BaseComponentIndex, 0)) ||
	       Player().LimitData.AccountLimit.Contains(package.Index);
}

bool PayPremiumCarrier(const std::string &package, DateTime utcNow)
{
	const Ref<StorePackageStatus> &offer = FindIndex(Tables().StorePackageStatusList, package);
	if(!offer || offer->PackageType != "Premium" || offer->PackageSubType.find("CV") == std::string::npos ||
	   IsPremiumCarrierSold(*offer) || !Pay({{kDiamonds, offer->DiamondPrice}}, utcNow))
		return false;
	Player().LimitData.AccountLimit[package] = 1;
	return true;
}

// --- Dismantling

bool MayGiveUp(const std::string &shipId)
{
	const Ref<PossessionShip> &ship = FindInstance(Player().ShipList, shipId);
	return ship && !ship->isLock && !IsDocked(*ship) && !IsAnalysed(shipId);
}

Price DismantleYield(std::string_view type, const std::vector<std::string> &ids)
{
	// The entries are filled by position below, so their order must stay. An unknown type returns
	// them as zeros.
	Price yield{{kWreck, 0}, {kGold, 0}, {kTestReports, 0}};
	const Ref<DisassembleResource> &row = FindBy(Table().DisassembleResourceList, &DisassembleResource::Type, type);
	if(!row)
		return yield;
	for(const std::string &id : ids) {
		const int grade = type == "Ship" ? GradeOf(Player().ShipList, id) : GradeOf(Player().PartList, id);
		// Grades start at 1 and the table rows at 0: grade 3 asks for entry 2.
		yield[0].Count += Nearest(row->Wreck, grade - 1);
		yield[1].Count += Nearest(row->Gold, grade - 1);
		yield[2].Count += Nearest(row->TestReport, grade - 1);
	}
	return yield;
}

bool Dismantle(std::string_view type, const std::vector<std::string> &ids, DateTime utcNow)
{
	// The set drops duplicates, so an id listed twice shows as a smaller size and is refused.
	// Otherwise its yield would be paid twice.
	if(ids.empty() || ids.size() > kMostDismantled || std::set(ids.begin(), ids.end()).size() != ids.size() ||
	   !std::ranges::all_of(ids, [&](const std::string &id) { return MayDismantle(type, id); }))
		return false;
	// The yield reads the grades from the player's lists, so it has to come before the removal.
	for(const ResourcePrice &gain : DismantleYield(type, ids))
		ChangeResource(ResourceStack(gain.Index), gain.Count, false, utcNow);
	std::ranges::for_each(ids, type == "Ship" ? RemoveShip : RemovePart);
	Player().AnalyticsStatus["Dismantle" + std::string(type)] += int(ids.size());
	return true;
}
