#pragma once
// Views onto something larger than themselves, and lists of any length.

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/ui/graphic.h"
#include "engine/ui/listeners.h"
#include "engine/ui/pointer.h"

namespace engine {

// Moves its content by drags and the wheel; it drifts on and springs back from its ends. One
// finger moves it at a time. A view inside another one leaves to that what it cannot do itself:
// a row of cards that runs across lets the page around it be scrolled down.
class ScrollRect : public Component {
public:
	LayoutRect *GetContent() const;
	void SetContent(LayoutRect *element);
	void SetDirections(bool across, bool down);
	bool ScrollsDown() const { return down; }

	Vec2 GetVelocity() const { return m_Velocity; } // units a second
	void SetVelocity(Vec2 velocity);                // what the wheel began ends, too
	// The view that follows a finger or a wheel that goes this way: this one, or one around it.
	ScrollRect &FindMover(Vec2 way);
	bool IsDragged() const { return m_Dragged; }
	// 0 shows the left and lower end, 1 the right and upper one.
	Vec2 GetNormalisedPosition() const;
	void SetNormalisedPosition(Vec2 position);

	// Called with every move of the content, whoever moves it.
	void AddListener(Listener listener) { m_Listeners.Add(std::move(listener)); }
	void RemoveAllListeners() { m_Listeners.Clear(); }

	void OnCreated() override;
	void OnDisabled() override;
	void OnLateStep() override;
	void OnPointerPress(PointerEvent &event) override;
	void OnBeginDrag(PointerEvent &event) override;
	void OnDrag(PointerEvent &event) override;
	void OnEndDrag(PointerEvent &event) override;
	void OnScroll(PointerEvent &event) override;

protected:
	RECORD_ACCESS;
	virtual void Settle(float seconds); // without a finger on it
	virtual void Released() {}          // by the finger that dragged it
	virtual void Moved();
	void MoveContent(Vec2 position);
	Rect ContentArea() const;                   // in the view's own space
	Vec2 Overshoot(Vec2 shift = Vec2(0)) const; // how far the content must go to fill the view again
	Vec2 Directions() const { return {across ? 1.f : 0.f, down ? 1.f : 0.f}; }

	mutable Obj content; // the child "Content" unless the layout names another
	bool across = false, down = true;
	bool elastic = true;
	bool inertia = true;
	std::string change;
	Vec2 m_Velocity{0};

private:
	void Roll(float seconds);
	bool IsDraggedBy(const PointerEvent &event) const { return m_Dragged && event.pointer == m_Finger; }

	bool m_Dragged = false;
	int m_Finger = 0; // that drags it
	Vec2 m_Told{0};   // where the content was when the listeners last heard of it
	Vec2 m_DragStart{0}, m_ContentStart{0}, m_Last{0};
	Vec2 m_Rolling{0}; // how far the wheel still has to move the content
	Listeners m_Listeners;
};

// A scroll view that comes to rest on one of its content's children.
class ScrollSnap : public ScrollRect {
public:
	int GetPage() const { return m_Page; }
	int PageCount() const { return int(Pages().size()); }
	void SetPage(int page, bool atOnce = false);
	void OnScroll(PointerEvent &event) override;

protected:
	void Settle(float seconds) override;
	void Released() override;

private:
	std::vector<Obj> Pages() const;
	Vec2 PagePosition(int page) const;
	int m_Page = 0;
};

// Shows where a view stands, and moves it by its handle. Hidden while there is nothing to scroll.
class ScrollBar : public Component {
public:
	void OnLateStep() override;
	void OnPointerPress(PointerEvent &event) override;
	void OnDrag(PointerEvent &event) override;

private:
	RECORD_ACCESS;
	int Axis() const { return view && view->ScrollsDown() ? 1 : 0; }
	float Shown() const; // the part of the content that the view has room for
	void Follow(Vec2 position);

	Handle<ScrollRect> view;
	Obj handle;
	Vec2 m_Grip{0}; // from the handle's middle to where a finger took it
};

// A list of any length that has objects only for the rows in view. To show a list: ClearCells,
// SetCount, Refill. A row's object is a copy of `cell`, lies below "Content", is named after
// the row ("000") and is drawn by the filler, which is called with row -1 to give it up.
class RecyclingList : public ScrollRect {
public:
	using Filler = std::function<void(Obj cell, int row)>;
	// Or a layout names a handler as `fill`. Before each call the cell's controls lose the listeners of its last row.
	void SetFiller(Filler filler) { m_Filler = std::move(filler); }

	// The element that the rows are copies of; hidden itself.
	void SetCell(Obj original);

	void ClearCells();
	int GetCount() const { return count; }
	void SetCount(int rows) { count = rows; }
	void Refill(int firstRow = 0);
	void Refresh();             // draws the rows in view again
	Obj GetCell(int row) const; // none when it is out of view

	void OnCreated() override;
	void OnLateStep() override;

protected:
	void Moved() override;

private:
	RECORD_ACCESS;
	void Fill(Obj cell, int row);
	void Arrange();
	Obj TakeCell();
	Vec2 CellSize() const;
	Vec2 CellPosition(int row) const;
	int Lanes() const;

	Obj cell;
	std::string fill;
	int count = 0;
	int lanes = 1; // rows side by side; 0: as many as fit
	Vec2 gap{8};
	Vec2 padding{0};
	Vec2 m_FilledSize{0}; // of the view when it was filled last
	Filler m_Filler;
	std::map<int, Obj> m_Cells;
	std::vector<Obj> m_Spare;
};

} // namespace engine
