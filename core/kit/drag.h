#pragma once
// Dragging: cards over a grid of cells, and lists that scroll when the drag begins on a button.

#include "core/game.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll.h"

// What the cards ask of the screen whose grid they lie on. It sits above the grid.
//
// The grid holds the cells, named by two digits, column and row, and the cards, named
// "Ship_00" and so on by their slot. A card of several cells covers those to the left of
// the cell it is dropped on.
class FormationGrid : public Component {
public:
	bool isFormationEditMode = false; // a card is being dragged
	virtual int ShipLength(int Slot) const = 0;
	virtual bool Formation_ShipPositionCheck(int RemoveSlot, int Cur_X, int Cur_Y) = 0; // the row is free there
	virtual void Formation_ShipPosition_DragSet(int Slot, int Cur_X, int Cur_Y) = 0;    // keeps the new place
};

// On a card's picture: lets the card be dragged to another cell. Dropped anywhere else it returns.
class Dragable : public Component {
public:
	Obj ReturnParent; // the card's cell
	Obj ChangeParent; // the cell under it that would take it

	Obj Card() const;
	void ColorFrame(std::string_view color, float alpha) const;
	void OnBeginDrag(PointerEvent &event) override;
	void OnDrag(PointerEvent &event) override;
	void OnEndDrag(PointerEvent &event) override;
	void OnDisabled() override;

private:
	void Drop();
	Handle<FormationGrid> m_Grid; // while it is dragged
};

// On a cell, and on the grid's "OutLine": shows whether the card above it fits there.
class DropZone : public Component {
public:
	void OnPointerEnter(PointerEvent &event) override;
};

// On what is pressed inside a list: hands its drags to the list.
class EventTriggerDrag : public Component {
public:
	// A list is being dragged that way: what lies behind it ignores the same finger.
	static bool IsUIDrag() { return s_List && s_List->IsDragged(); }

	void OnCreated() override;
	void OnBeginDrag(PointerEvent &event) override;
	void OnDrag(PointerEvent &) override {} // who takes no drags is not asked when one begins

private:
	static inline Handle<ScrollRect> s_List; // dragged last
};
