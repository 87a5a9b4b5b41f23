// The filter bars above the lists: how they look, and what a tap on them does.

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "engine/ui/text.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"

COMPONENT(ItemLists)
HANDLERS(ItemLists, ShipSort_GradeClick, ShipSort_TypeClick, ShipSorting_Fleet, ShipSorting_Sort, CarrierSort_GradeClick,
         CarrierSorting_Fleet, CarrierSorting_Sort, AircraftSort_GradeClick, AircraftSort_TypeClick, AircraftSorting_Sort,
         PartSorting_Grade, PartSorting_Type, PartSorting_Fleet, PartSorting_Sort, CrewSorting_Sort, ModernizationSort_GradeClick,
         ModernizationSort_Fleet, ModernizationSort_Sort)

namespace {

void DrawCodes(const Obj &group, const std::string &state)
{
	// With the state "3_5" the buttons "3" and "5" are lit. "All" is compared whole, so it is lit
	// only while no code is chosen.
	for(const Obj &button : group->Children()) {
		const std::string &code = button->GetName();
		DrawChoice(button, code == "All" ? state == code : state.find(code) != state.npos);
	}
}

void WriteNumerals(const Obj &group)
{
	// atoi gives 0 for a name that doesn't start with a number, such as "All", so that button
	// keeps its text.
	for(const Obj &button : group->Children())
		if(int grade = std::atoi(button->GetName().c_str()))
			button->Find<Text>("Text")->SetText(StaticFunction::ToRoman(grade));
}

void DrawOrder(const Obj &bar, bool ascending, bool isFleetFirst = false)
{
	// Sought with TryFind because a bar may do without this button: the aircraft and crew bars
	// pass no fleet state at all.
	if(Obj fleet = bar->TryFind("Sort/Image_isFleet"))
		DrawChoice(fleet, isFleetFirst);
	DrawChoice(bar->Find("Sort/Image_Ascending"), ascending);
	DrawChoice(bar->Find("Sort/Image_Descending"), !ascending);
}

} // namespace

std::string ToggleCode(const std::string &state, const std::string &code)
{
	// The first code tapped replaces "All" instead of joining it, and a tap on "All" drops
	// whatever was chosen.
	if(state == "All" || code == "All")
		return code;
	if(state == code)
		return "All";
	// The added "_" puts a separator before the first code too, so a code is cut out together with
	// its own. From "3_5", a tap on 3 turns "_3_5" into "_5" and returns "5"; a tap on 4 finds
	// nothing and returns "3_5_4".
	std::string codes = "_" + state;
	size_t place = codes.find("_" + code);
	return place == codes.npos ? state + "_" + code : codes.erase(place, code.size() + 1).substr(1);
}

void ItemLists::Toggle(std::string &state, Obj button, Changed bar)
{
	PlaySound();
	// The state changes before the news goes out, so a screen that sorts and draws on hearing it
	// finds the new choice.
	state = ToggleCode(state, button->GetName());
	ItemChange::Tell(bar);
}

void ItemLists::Switch(bool &flag, bool value, Changed bar)
{
	PlaySound();
	flag = value;
	// Told even when the value is the same as before, as when the lit order button is tapped
	// again.
	ItemChange::Tell(bar);
}

// A ship carries one part of a type: while her picker is open, those that she has are not offered.
void ItemLists::PartSorting_Type(Obj button)
{
	const Codes &taken = Manager_UI::Instance()->Ship_EquipItemType;
	// A taken type ends in the toast below: PartSort_Type stays as it was and no ItemChange is
	// told.
	if(std::ranges::find(taken, button->GetName()) == taken.end())
		return Toggle(PartSort_Type, button, Changed::PartBar);
	PlaySound();
	Toast("UI_Menu_Port_01_02_Equipped_Equipment_Warning");
}

void ItemLists::ShipSort_UISet(Obj bar) const
{
	DrawCodes(bar->Find("Grade"), ShipSort_Grade);
	DrawCodes(bar->Find("Type"), ShipSort_Type);
	DrawOrder(bar, ShipSort_Ascending, ShipSort_isFleet);
}

void ItemLists::CarrierSort_UISet(Obj bar) const
{
	DrawCodes(bar->Find("Grade"), CarrierSort_Grade);
	WriteNumerals(bar->Find("Grade"));
	DrawOrder(bar, CarrierSort_Ascending, CarrierSort_isFleet);
}

void ItemLists::AircraftSort_UISet(Obj bar) const
{
	DrawCodes(bar->Find("Grade"), AircraftSort_Grade);
	DrawCodes(bar->Find("Type"), AircraftSort_Type);
	DrawOrder(bar, AircraftSort_Ascending);
}

void ItemLists::PartSort_UISet(Obj bar) const
{
	DrawCodes(bar->Find("Grade"), PartSort_Grade);
	DrawCodes(bar->Find("Type"), PartSort_Type);
	// This has to follow DrawCodes. PartSort_Type outlives the screen and may still hold a type
	// that is now taken, which would otherwise be lit; here it is drawn as not chosen and turned
	// red.
	for(const std::string &taken : Manager_UI::Instance()->Ship_EquipItemType)
		if(Obj button = bar->TryFind("Type/" + taken)) {
			DrawChoice(button, false);
			button->Get<Image>()->SetColor(StaticFunction::Red);
		}
	DrawOrder(bar, PartSort_Ascending, PartSort_isFleet);
}

void ItemLists::CrewSort_UISet(Obj bar) const { DrawOrder(bar, CrewSort_Ascending); }

void ItemLists::ModernizationSort_UISet(Obj bar) const
{
	DrawCodes(bar->Find("Grade"), ModernizationSort_Grade);
	// The numerals only change the button's text. The names stay plain numbers, which DrawCodes
	// and the taps go by.
	WriteNumerals(bar->Find("Grade"));
	DrawOrder(bar, ModernizationSort_Ascending, ModernizationSort_isFleet);
}
