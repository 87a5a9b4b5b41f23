#include "core/kit/drag.h"

#include <cstdlib>

#include "core/helpers/static_function.h"

COMPONENT(Dragable, ReturnParent)
COMPONENT(DropZone)
COMPONENT(EventTriggerDrag)

namespace {

constexpr const char *kCardStem = "Ship_";

// From "Ship_03".
int SlotOf(const Object &card) { return std::atoi(card.GetName().c_str() + card.GetName().find('_') + 1); }

struct Cell {
	int x, y;
};
Cell CellOf(const Object &cell) { return {cell.GetName()[0] - '0', cell.GetName()[1] - '0'}; }

// While one card is dragged the others let the pointer through to the cells beneath them.
void SetCardsTouchable(Object &grid, bool touchable)
{
	for(const Obj &card : grid.Children()) {
		if(!card->GetName().starts_with(kCardStem))
			continue;
		for(const char *part : {"", "Image_BG/Image_Move", "Image_BG/Image_FlagShip"})
			if(Obj element = card->TryFind(part))
				if(Handle<Graphic> graphic = element->Get<Graphic>())
					graphic->SetTouchable(touchable);
	}
}

} // namespace

// --- Dragable

Obj Dragable::Card() const { return GetObject().GetParent()->GetParent(); }

void Dragable::ColorFrame(std::string_view color, float alpha) const
{
	if(Obj frame = Card()->Find("Image_BG/Image_Frame"))
		frame->Get<Graphic>()->SetColor(Orvendale::StaticFunction::GetColor(color, alpha));
}

void Dragable::OnBeginDrag(PointerEvent &)
{
	Handle<FormationGrid> grid = GetObject().GetAbove<FormationGrid>();
	if(!grid || grid->isFormationEditMode)
		return;
	m_Grid = grid;
	m_Grid->isFormationEditMode = true;
	SetCardsTouchable(*Card()->GetParent(), false);
	Card()->SetAsLastSibling(); // on top of the others
}

void Dragable::OnDrag(PointerEvent &event)
{
	if(m_Grid)
		Card()->SetPosition({event.position.x, event.position.y, 0});
}

void Dragable::OnEndDrag(PointerEvent &)
{
	if(m_Grid)
		Drop();
}

// A screen that closes under the finger gets no end of the drag. The card goes back.
void Dragable::OnDisabled()
{
	if(!m_Grid)
		return;
	m_Grid->isFormationEditMode = false;
	ChangeParent = nullptr;
	if(!GetObject().IsDestroyed())
		Drop();
}

void Dragable::Drop()
{
	Obj card = Card(), grid = card->GetParent();
	if(ChangeParent) {
		int slot = SlotOf(*card);
		auto [x, y] = CellOf(*ChangeParent);
		if(m_Grid->Formation_ShipPositionCheck(slot, x, y)) {
			Log(std::to_string(x) + " / " + std::to_string(y));
			m_Grid->Formation_ShipPosition_DragSet(slot, x, y);
			ReturnParent = ChangeParent;
		}
		ChangeParent = nullptr;
	}
	if(ReturnParent) {
		card->SetParent(ReturnParent, false);
		card->SetParent(grid);
	}
	ColorFrame("Gray", 1);
	SetCardsTouchable(*grid, true);
	m_Grid->isFormationEditMode = false;
	m_Grid = nullptr;
}

// --- DropZone

void DropZone::OnPointerEnter(PointerEvent &event)
{
	Handle<FormationGrid> grid = GetObject().GetAbove<FormationGrid>();
	Handle<Dragable> card = event.dragged ? event.dragged->Get<Dragable>() : nullptr;
	if(!grid || !grid->isFormationEditMode || !card)
		return;
	bool fits = false;
	if(GetName() != "OutLine") {
		auto [x, y] = CellOf(GetObject());
		int slot = SlotOf(*card->Card());
		fits = x >= grid->ShipLength(slot) - 1 && grid->Formation_ShipPositionCheck(slot, x, y);
	}
	card->ChangeParent = fits ? &GetObject() : nullptr;
	card->ColorFrame(fits ? "Gray" : "Red", fits ? 0.25f : 1);
}

// --- EventTriggerDrag

void EventTriggerDrag::OnCreated()
{
	if(!GetObject().GetAbove<ScrollRect>())
		Destroy(this);
}

// From here on the pointer drags the list itself: what was pressed may scroll out of it and be given up.
void EventTriggerDrag::OnBeginDrag(PointerEvent &event)
{
	s_List = &GetObject().GetAbove<ScrollRect>()->FindMover(event.position - event.pressPosition);
	s_List->OnBeginDrag(event);
	event.dragged = &s_List->GetObject();
}
