/*
 * Runs the two windows of the fortress map: one picks a fleet to deploy, the other offers a
 * neutral unit for hire. Both fill in their values when opened and pass the choice on only after
 * closing themselves. Prices and means come from the turn's state, which is asked again before a
 * hire.
 */
#include "modes/fortress/popups.h"

#include "core/kit/elements.h"
#include "engine/data/format.h"
#include "engine/ui/graphic.h"
#include "lobby/frame/lobby.h"
#include "modes/fortress/fortress_hud.h"
#include "modes/fortress/manager_fortress.h"
#include "modes/sortie/fleet_picker.h"
#include "rules/fleet.h"
#include "rules/ranked.h"

using Hexmarch::Popup_FleetSelect, Hexmarch::Popup_Hire;
COMPONENT(Popup_FleetSelect)
HANDLERS(Popup_FleetSelect, Close)
COMPONENT(Popup_Hire)
HANDLERS(Popup_Hire, Close, Hire)

namespace Hexmarch {
namespace {

// The cost is only shown: deploying is free.
bool ShowMapValues(const Obj &panel, int fleet)
{
	// A temporary status, built only to read the values the fleet would have on the map.
	const UnitSpecStatus_PVE unit(0, 0, PvpFleetInfo(fleet), MapUnitType::Fleet);
	const Obj info = panel->Find("Group_PveInfo");
	SetText(info, "Group_Status/Current/Current_Value", OutOf(unit.Hull.Survivability, unit.Hull.Armor));
	SetText(info, "Group_Status/Damage/Damage_Value", OutOf(unit.MainGun_N.TotalDamage(), unit.Torpedo.Damage));
	SetText(info, "Group_Status/TurnSpeed/TurnSpeed_Value", Format(unit.CurrentStatus.TurnSpeed, "0.##"));
	SetText(info, "Group_SP/Value", Turn().GetSP_Text());
	// A tenth of the fleet's material, rounded: 12340 shows as 1234, with digits grouped.
	SetText(info, "Group_SP/Cost", Format(RoundToInt(float(StaticFunction::FleetTotalMaterial(fleet)) * 0.1f), "n0"));
	Show(info, "Group_SP/Check", Turn().GetHireCheck(MapUnitType::Fleet));
	return true;
}

} // namespace

void Popup_FleetSelect::Open()
{
	GetObject().SetActive(true);
	// If the picker reports failure, the window is hidden again at once.
	if(!Get<FleetPicker>()->SelectFleetRefresh({.Taken = Turn().PlayFleet,
	                                            .Terms = ShowMapValues,
	                                            .Confirm = {this, [this] { FleetConfirm(); }},
	                                            .AsSnapshot = true}))
		GetObject().SetActive(false);
}

void Popup_FleetSelect::Close()
{
	PlaySound();
	GetObject().SetActive(false);
}

void Popup_FleetSelect::FleetConfirm()
{
	const int fleet = Get<FleetPicker>()->ChosenFleet();
	// A fleet already in play is refused, and the window stays open for another choice.
	if(std::ranges::count(Turn().PlayFleet, fleet)) {
		PlaySound();
		return Toast("Fortress_AlreadyDeployed");
	}
	Close();
	if(CanFightRanked(fleet)) // she is the player's, and has a warship
		Fortress().SelectUnit(fleet);
}

void Popup_Hire::Open(MapUnitType unitType)
{
	UnitType = unitType;
	const Obj panel = Find("Image_Popup");
	// Decides which of the two buttons is shown, so exactly one of them is visible.
	const bool canPay = Turn().GetHireCheck(unitType);
	SetText(panel, "Image_TopBG/Text", UnitTypeName(unitType));
	panel->Find<Image>("Icon")->SetSprite(GetIcon(unitType, false));
	SetText(panel, "Description", TurnUnitStatus::GetHire_Description(unitType));
	SetText(panel, "SP/Value", Turn().GetSP_Text());
	SetText(panel, "SP/Cost", Format(TurnUnitStatus::GetHireCost(unitType), "n0"));
	Show(panel, "SP/Check", canPay);
	Show(panel, "Hire", canPay);
	Show(panel, "Hire_Deactive", !canPay);
	GetObject().SetActive(true);
}

void Popup_Hire::Close()
{
	PlaySound();
	GetObject().SetActive(false);
}

void Popup_Hire::Hire()
{
	Close();
	// Checked again because the unit, its HireCheck or the means to pay may have changed while the
	// window was open.
	if(Turn().hireUnit && Turn().hireUnit->HireCheck && Turn().GetHireCheck(UnitType))
		Turn().SetHire(UnitType);
}

} // namespace Hexmarch
