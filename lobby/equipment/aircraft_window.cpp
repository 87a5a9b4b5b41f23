/*
 * Shows one type of aircraft in a window and lets arrows step to its neighbours in the sorted
 * list. Aircraft_AircraftClick opens the window, and both it and the arrows fill it through
 * Aircraft_AircraftInfomation. Only the Index of the shown row is kept. Its place is looked up
 * again when needed, so a list sorted anew between two taps does no harm.
 */
#include "lobby/equipment/aircraft_window.h"

#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "lobby/equipment/item_lines.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/item_lists.h"

COMPONENT(AircraftWindow)
HANDLERS(AircraftWindow, Aircraft_TypeClick, Aircraft_InfoDirection)

namespace {

constexpr int kShownLevel = 100, kShownCarrierGrade = 1;

const BackRow s_Back(36, "AircraftInfomation", {.closes = "Group_AircraftInfomation"});

const Records<O_AircraftSpecStatus> &List() { return Screen<ItemLists>()->SortAircraftList; }

} // namespace

void AircraftWindow::Aircraft_AircraftClick(const O_AircraftSpecStatus &o_AircraftSpecStatus)
{
	PlaySound();
	Lobby().OpenPopup("AircraftInfomation", Window());
	Obj overview;
	ResetTabs(Window(), overview);
	Aircraft_AircraftInfomation(o_AircraftSpecStatus);
}

void AircraftWindow::Aircraft_AircraftInfomation(const O_AircraftSpecStatus &row)
{
	// A copy, because SetLevelValue changes the values and the row itself is shared with the list.
	O_AircraftSpecStatus aircraft = row;
	aircraft.SetLevelValue(kShownLevel, kShownCarrierGrade);
	// Must be set before the arrows are drawn below, since Position searches for it.
	m_Index = row.Index;

	const Obj title = Find("Top/Group_Back"), overview = Window()->Find("Group_Overview");
	SetText(title, "Text_Window", LocalizationText(row.NameIndex));
	SetText(title, "Text_BuildingLevel", StaticFunction::GetAircraftCategory(row.Category));
	Show(title, "Image_BuildingInfo", false);

	SetPicture(overview, "Image_Aircraft", "ui_aircraft", row.ResourceIndex);
	SetText(overview, "Panel/Text_Description", LocalizationText(row.DescriptionIndex));
	ShowMarks(overview, "Image_Grade", row.Grade);
	ShowAircraftGroups(overview->Find("Group_Status"), aircraft);
	Show(overview, "Image_Left", Position() > 0);
	// The right arrow also needs a place in the list. Position gives -1 for a missing row, and -1
	// + 1 would otherwise pass as a place.
	Show(overview, "Image_Right", Position() >= 0 && Position() + 1 < int(List().size()));
}

int AircraftWindow::Position() const
{
	const auto found = std::ranges::find_if(List(), [this](const auto &row) { return row->Index == m_Index; });
	return found == List().end() ? -1 : int(found - List().begin());
}

// The overview is the only tab that opens.
void AircraftWindow::Aircraft_TypeClick(Obj Target)
{
	PlaySound();
	if(Target->GetName() == "NoseArt")
		Toast("Text_WIP");
}

void AircraftWindow::Aircraft_InfoDirection(bool isLeft)
{
	// A step left from place 0 gives -1, which as a size_t is a huge number. The one comparison
	// below so stops at both ends.
	const size_t next = size_t(Position() + (isLeft ? -1 : 1));
	if(next >= List().size())
		return;
	PlaySound();
	Aircraft_AircraftInfomation(*List()[next]);
}

Routine AircraftWindow::Close()
{
	if(Window()->IsActiveSelf())
		co_await Lobby().UIObjEndPresentation(Window());
}
