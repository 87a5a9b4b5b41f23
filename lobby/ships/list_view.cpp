/*
 * Fills recycled list cells and paints the on and off looks of the controls around lists. ShowList
 * hands the list one filler that resets a cell, lets the caller draw it and then binds the tap to
 * the row it now shows. RedrawList refreshes the list, so a draw function that reads the caller's
 * state, such as the current pick, shows the change. The counters and choice buttons work on named
 * children of the window or button they are given.
 */
#include "lobby/ships/list_view.h"

#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/texts/text_components.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"

namespace {

// Takes off what the cell's last row has left on it.
void PrepareCell(const Object &cell)
{
	for(const char *mark : {"Image_Cover", "Image_Cover/Text", "Image_isSelect", "Image_RedDot"})
		if(Obj element = cell.TryFind(mark))
			element->SetActive(false);
	// These are switched back on because the draw for an earlier row may have hidden them; a card
	// without one of them is left alone.
	for(const char *detail :
	    {"Image_Level/Text_Level", "Image_Proficiency/Text", "Text_Health", "Text_Completeness", "Group_Equip"})
		if(Obj element = cell.TryFind(detail))
			element->SetActive(true);
}

void Paint(const Obj &button, Color plate, Color sign)
{
	button->Get<Graphic>()->SetColor(plate);
	for(const char *path : {"Text", "Image_Icon"})
		if(Obj element = button->TryFind(path))
			element->Get<Graphic>()->SetColor(sign);
}

} // namespace

void ShowList(Obj view, size_t count, DrawCell draw, TapCell tap)
{
	Handle<RecyclingList> list = view->Get<RecyclingList>();
	Orvendale::FontChange(view);
	list->ClearCells();
	list->SetFiller([draw = std::move(draw), tap = std::move(tap)](Obj cell, int row) {
		if(row < 0)
			return;
		PrepareCell(*cell);
		draw(cell, row);
		if(Handle<Button> button = cell->Get<Button>()) {
			// A reused cell still carries the listener of its former row, so without this one tap
			// would report that row too.
			button->RemoveAllListeners();
			button->AddListener([tap, row] { tap(row); });
		}
	});
	list->SetCount(int(count));
	list->Refill();
	if(Obj reason = view->TryFind("Text_Empty"))
		reason->SetActive(count == 0);
}

void RedrawList(Obj view) { view->Get<RecyclingList>()->Refresh(); }

void ShowPreview(const Obj &window, const char *details, bool isPicked)
{
	Show(window, "Preview", isPicked);
	Show(window, details, isPicked);
	Show(window, "Group_Hint", !isPicked);
}

void ShowPickCount(const Obj &window, int picked, int most, bool canConfirm)
{
	for(const char *path : {"Image_Active/Text_Value", "Image_Inactive/Text_Value"})
		SetText(window, path, OutOf(picked, most));
	ShowFaces(window, canConfirm);
}

void ShowPickCount(Obj window, const std::vector<std::string> &slots, const std::vector<std::string> &picks, int most)
{
	int changed = 0;
	// Compares place by place up to the end of the shorter list: slots a, b, c against picks a, x,
	// y give 2.
	for(size_t i = 0; i < std::min(slots.size(), picks.size()); i++)
		changed += slots[i] != picks[i];
	ShowPickCount(window, changed, most, changed > 0);
}

void DrawChoice(Obj button, bool isChosen)
{
	using StaticFunction::Black, StaticFunction::White;
	Paint(button, isChosen ? White : Black, isChosen ? Black : White);
}

void DrawLockPair(Obj pair, bool isLock)
{
	DrawChoice(pair->Find(isLock ? "Image_Lock" : "Image_Unlock"), true);
	Paint(pair->Find(isLock ? "Image_Unlock" : "Image_Lock"), StaticFunction::Black.WithAlpha(0.6f),
	      StaticFunction::White.WithAlpha(0.25f));
}
