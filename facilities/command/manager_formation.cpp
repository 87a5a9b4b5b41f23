/*
 * Runs the fleet formation screen: a list of fleet rows beside a panel with the chosen fleet's
 * commander, consumables, tactics, ships and grid. FleetNum holds the choice counted from 1, while
 * rows and records count from 0. Opening the screen clicks the first row, and a click stores the
 * number and goes through ShowAgain, which redraws list and panel from the player's records.
 * Changed records come in by the same road, a changed commander by the panel's refresh alone.
 * Closing sets FleetNum to -1, which marks that no fleet is on show.
 */
#include "facilities/command/manager_formation.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/drag.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/controls.h"
#include "facilities/command/fleet_commander.h"
#include "facilities/command/fleet_consumables.h"
#include "facilities/command/fleet_ships.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_change.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/ship_window.h"
#include "rules/fleet.h"
#include "rules/formation.h"
#include "rules/items.h"
#include "rules/markers.h"
#include "rules/tactics.h"
#include "specs/calculate_ship.h"
#include "specs/ship_list.h"
#include "story/first_visit.h"

using namespace StaticFunction;

COMPONENT(Manager_Formation, RT_Formation)
HANDLERS(Manager_Formation, Formation_FleetClick)

namespace {

constexpr int kFleetRows = 10;
constexpr Vec2 kCellSize{72, 48};

Manager_Formation &Formation() { return *Screen<Manager_Formation>(); }

const FacilityScreen s_Formation("Formation", {.start = [] { Formation().Formation_Start(); },
                                               .end = [] { return Formation().Formation_EndPresentation(); },
                                               .beforeHome = [] { return Screen<ShipWindow>()->Close(); },
                                               .root = [] { return Formation().RT_Formation; }});

// New records can arrive before the screen exists or after it was closed, so both are ruled out
// before anything is drawn.
const TrueRecordsView s_TrueRecords([] {
	if(Screen<Manager_Formation>() && Formation().FleetNum > 0)
		Formation().ShowAgain();
});

const ItemChange s_Commander(Changed::Commanders, "Formation", [] { Formation().Formation_FleetInfomationRefresh(); });

// A null state means an open fleet that is neither in overhaul nor under escort, and only then do
// icon and battle score show. With 4 fleets, rows 0 to 3 are open and 4 to 9 read as locked. The
// test for a locked row comes first, so the other two are asked only about fleets that exist.
void DrawFleetRow(const Obj &row, int fleet, bool isChosen)
{
	const bool isOpen = fleet < int(Player().FleetDataList.size());
	const char *state = !isOpen                  ? "Text_Locked"
	                    : isOverhaulFleet(fleet) ? "UI_Menu_Shipyard_03_Overhaul"
	                    : isEscortFleet(fleet)   ? "Text_Suppling"
	                                             : nullptr;
	const Color plate = isChosen ? White : Black, sign = isChosen ? Black : White;
	SetColor(row, "", isOpen ? plate : Gray.WithAlpha(0.25f));
	SetColor(row, "Image_Fleet", sign);
	SetColor(row, "Image_Fleet/Text", plate);
	SetColor(row, "Image_Icon", sign);
	SetText(row, "Text_Value", isOpen ? Format(FleetTotalBattleScore(fleet), "n0") : "", sign);
	Show(row, "Image_Icon", !state);
	Show(row, "Text_Value", !state);
	Show(row, "Text_State", state);
	if(state)
		SetText(row, "Text_State", LocalizationText(state), isOpen ? Orange : White.WithAlpha(0.6f));
}

Obj TokenOf(const Obj &panel, int slot) { return panel->Find("Group_Formation/Group_Grid/Ship_" + Numbered(slot)); }

// A token lies on the grid itself, above all cells, at the place of its own.
void PlaceToken(const Obj &token, const FleetLineup &lineup, int slot)
{
	const Obj grid = token->GetParent();
	// A cell's name is its X followed by its Y, so X 3 and Y 1 look for "31". A position without
	// such a cell hides the token, even though ShowShips has just switched it on.
	const Obj cell = grid->TryFind(Format(lineup.ShipPosition_X[size_t(slot)]) + Format(lineup.ShipPosition_Y[size_t(slot)]));
	token->SetActive(bool(cell));
	if(!cell)
		return;
	// One cell wide for each unit of length: a ship of length 3 gets 216 by 48.
	token->Find("Image_BG")->Layout()->SetSizeDelta(kCellSize * Vec2(lineup.Length(slot), 1));
	token->Find<Dragable>("Image_BG/Image_Move")->ReturnParent = cell;
	token->SetPosition(cell->GetPosition());
	token->SetAsLastSibling();
}

} // namespace

void Manager_Formation::Formation_Start()
{
	OpenFacility("Formation", RT_Formation);
	// The panel is filled before the fade begins. This works only while FleetNum doesn't already
	// stand for the first fleet, or the click would return early.
	Formation_FleetClick(RT_Formation->Find("Group_FleetList/00"));
	StartRoutine(FadeInFacility(RT_Formation));
	if(HasMarker("Tutorial_002"))
		FirstVisit::Tutorial("Tutorial_110");
}

Routine Manager_Formation::Formation_EndPresentation()
{
	// Without this reset the next opening would take its click on row 00 for a repeat and draw
	// nothing.
	return FadeOutFacility(RT_Formation, {this, [this] { FleetNum = -1; }});
}

void Manager_Formation::Formation_FleetClick(Obj Target)
{
	PlaySound();
	const int fleet = NumberOf(Target);
	// Locked rows and the fleet already on show change nothing, though the click is still heard.
	if(fleet >= int(Player().FleetDataList.size()) || fleet == FleetIndex())
		return;
	FleetNum = fleet + 1;
	ShowAgain();
	// Only a change of fleet resets the scrolling; a redraw through ShowAgain leaves the list
	// where the player had it.
	Panel()->Find<ScrollRect>("Scroll View")->SetNormalisedPosition({0, 1});
}

void Manager_Formation::ShowAgain()
{
	// Must come before the drawing, since Fleet() throws on an index past the end of the list.
	if(FleetIndex() >= int(Player().FleetDataList.size()))
		LeaveLostFleet();
	Formation_Refresh();
	Formation_FleetInfomationRefresh();
}

// The back end has refused the level that brought her. Picks that were made for her don't go into another fleet.
void Manager_Formation::LeaveLostFleet()
{
	FleetNum = 1;
	Screen<FleetShips>()->DropPicks();
	Screen<FleetConsumables>()->DropPicks();
	Screen<FleetCommander>()->DropPick();
}

void Manager_Formation::Formation_Refresh()
{
	for(int fleet = 0; fleet < kFleetRows; fleet++)
		DrawFleetRow(RT_Formation->Find("Group_FleetList/" + Numbered(fleet)), fleet, fleet == FleetIndex());
}

void Manager_Formation::Formation_FleetInfomationRefresh()
{
	ShowCommander();
	Screen<FleetConsumables>()->ShowSlots();
	ShowTactics();
	ShowShips();
	ShowFlagship();
	ShowFleetSynergies(Panel()->Find("Group_Synergy"), FleetIndex());
	SetText(Panel(), "Group_Formation/Image_Range/Text_Value", Format(FleetTotalOperationRadius(FleetIndex()), "n0"));
	SetText(Panel(), "Group_Formation/ResourceFrame/Text_Cur", Format(FleetTotalMaterial(FleetIndex()), "n0"));
}

void Manager_Formation::ShowCommander() const
{
	const Ref<CommanderData> &commander = FindIndex(Player().CommanderDataList, Fleet().Commander);
	Show(Panel(), "Group_Commander/CommanderSlot", bool(commander));
	Show(Panel(), "Group_Commander/Image_Empty", !commander);
	if(commander)
		CommanderFrameSetting(Panel()->Find("Group_Commander/CommanderSlot"), *commander, false);
}

void Manager_Formation::ShowTactics() const
{
	SetText(Panel(), "Image_Tactics/Text", LocalizationText(OwnedTactics(Fleet()).AppliedName()));
}

void Manager_Formation::ShowShips() const
{
	// Ships and their places on the grid are both read from this one lineup, so they match slot by
	// slot.
	const FleetLineup lineup = FleetLineup::Of(Fleet());
	int count = 0;
	for(int slot = 0; slot < FleetData::kSlots; slot++) {
		const Ref<O_CalculateShip> ship = CalculationOf(lineup.ShipList[size_t(slot)]);
		const Obj place = Panel()->Find("Scroll View/Content/" + Numbered(slot)), token = TokenOf(Panel(), slot);
		Show(place, "Group_Ship", bool(ship));
		Show(place, "Group_Empty", !ship);
		token->SetActive(bool(ship));
		if(!ship)
			continue;
		count++;
		// Slot 0 is the carrier's and has a frame of its own; its token reads "CV", the others
		// their slot number.
		if(slot == 0)
			CarrierFrameSetting(place->Find("Group_Ship/CarrierSlot"), *ship, *ship->m_PossessionShip, false);
		else
			ShipFrameSetting(place->Find("Group_Ship/ShipSlot"), *ship, *ship->m_PossessionShip, false);
		SetPicture(token, "Image_BG/Image_Category", "ui_general", ship->m_ShipSpecStatus->GetCategoryIcon());
		SetText(token, "Image_BG/Text_Slot", slot == 0 ? "CV" : Format(slot));
		PlaceToken(token, lineup, slot);
	}
	SetText(Panel(), "Group_Formation/Text_Title", LocalizationText("UI_Menu_Fleet_Formation", count, FleetData::kSlots));
}

void Manager_Formation::ShowFlagship() const
{
	// Goes over the tokens of empty slots too, which ShowShips has hidden. The flagship's flag is
	// opaque, the others keep a quarter of their opacity.
	for(int slot = 0; slot < FleetData::kSlots; slot++) {
		const bool isFlagship = Fleet().ShipList[size_t(slot)] == Fleet().FlagShipID;
		SetColor(TokenOf(Panel(), slot), "Image_BG/Image_FlagShip/Image_Flag", White.WithAlpha(isFlagship ? 1 : 0.25f));
	}
}

FleetData &Manager_Formation::Fleet() const { return *Player().FleetDataList.at(size_t(FleetIndex())); }

// True means that the fleet is on escort and the player has been told, so a caller has only to
// stop.
bool Manager_Formation::RefuseOnEscort() const
{
	if(!isEscortFleet(FleetIndex()))
		return false;
	Toast("UI_Menu_Fleet_Warning_02");
	return true;
}
