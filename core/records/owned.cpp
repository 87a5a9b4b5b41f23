/*
 * Lists for RECORD the fields of what a player owns, and defines how a blank fleet, a tactic made
 * by the player and a copied module come about. The lists leave out the members that the header
 * marks as not stored, such as a ship's levelDelta or a fleet's checkShip.
 */
#include "core/records/owned.h"

#include "core/records/empty_slot.h"

#include "engine/data/copy.h"

RECORD(TacticsStatus, Index, Category, Name, Description, Shiptype, Priority, Distance)
RECORD(PossessionShip, InstanceId, Index, Category, Grade, isLock, Fleet, Level, Experience, Completeness, HullStress, EquipMax,
       EquipList, CrewMax, CrewList, ModernizationList, EquipCamouflage, EquipSignal, EquipFlag, Tactics, CustomTactics)
RECORD(PossessionPart, InstanceId, Index, Category, isLock, Grade, Level, Experience, EnhanceLevel, EquipShipID, PurchaseDate,
       LastUpdateDate)
RECORD(PossessionCrew, InstanceId, Index, isLock, Proficiency, Experience, EquipShipID)
RECORD(CommanderData, Index, Fleet, Proficiency, Experience)
RECORD(CVTacticsData, Index, FighterTarget, TorpedoTarget, TorpedoPriority, DiveTarget, DivePriority)
RECORD(ModernizationModData, isLock, Grade, Category, Type, ValueType, Value)
RECORD(ModernizationData, Index, InstanceId, isLock, EquipShipId, Grade, ModList)
RECORD(FleetData, FlagShipID, Commander, FormationTactics, ConsumableList, ShipList, ShipPosition_X, ShipPosition_Y,
       CustomTactics)
RECORD(ToolTipStatus, OpenNumber, ViewCount)

TacticsStatus::TacticsStatus(const std::string &type) : Index("Custom"), Category(type), Name("Custom"), Description("Custom") {}

FleetData FleetData::MakeEmpty()
{
	FleetData fleet;
	fleet.FormationTactics = "Tactic_100";
	fleet.ConsumableList.assign(kConsumables, kEmptySlot);
	// Ships and positions are matched by slot, so the three lists need the same length: slot 3 is
	// ShipList[3] at ShipPosition_X[3], ShipPosition_Y[3].
	fleet.ShipList.assign(kSlots, kEmptySlot);
	fleet.ShipPosition_X.assign(kSlots, -1);
	fleet.ShipPosition_Y.assign(kSlots, -1);
	fleet.CustomTactics = TacticsStatus("Squadron");
	return fleet;
}

// Copying the Refs in ModList would leave both modules changing the same lines, hence DeepCopy.
// Clone and copy assignment come through here too, so a field added to the struct but not to this
// list would arrive with its default value.
ModernizationData::ModernizationData(const ModernizationData &origin)
    : Index(origin.Index), InstanceId(origin.InstanceId), isLock(origin.isLock), EquipShipId(origin.EquipShipId),
      Grade(origin.Grade), ModList(DeepCopy(origin.ModList))
{}
