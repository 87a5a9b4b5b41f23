#pragma once
// Where an element of the interface lies: a rectangle tied to fractions of its parent's.
// Object::Layout() gives it. All lengths are canvas units, y runs up from the bottom.
//
// The anchored position and the object's local position are two views of one value: the
// first is measured from the anchors, the second from the parent's pivot. Setting either
// works, and every getter is right at once, without waiting for a frame.
//
// In layouts an object gives its rectangle by the edges it keeps to, as attributes of <o>:
//
//     <o name="Close" right="20" top="20" w="64" h="64">      64 x 64, 20 in from the upper right corner
//     <o name="Top" left="0" right="0" top="0" h="72">        a strip along the top
//     <o name="Popup" w="900" h="560">                        in the middle; x="..." y="..." move it off the centre
//     <o name="Half" left="50%" right="16">                   from the middle to 16 before the right edge
//     <o name="Group_Info">                                   fills its parent
//
// `left`, `right`, `top` and `bottom` are distances inwards from the parent's edges, also as
// "25%" or "25%+8". An axis with a size keeps it and hangs on the one edge named, or on the
// centre; an axis without a size stretches between its edges. `pivot="0,1"` moves the point
// that is placed, turned and scaled (the middle otherwise); the rectangle stays where it is.

#include <string_view>

#include "engine/core/component.h"
#include "engine/core/math.h"

namespace engine {

struct Rect {
	float x = 0, y = 0, width = 0, height = 0; // lower-left corner and size
	Vec2 Min() const { return {x, y}; }
	Vec2 Max() const { return {x + width, y + height}; }
	Vec2 Size() const { return {width, height}; }
	Vec2 Center() const { return {x + width / 2, y + height / 2}; }
	bool Contains(Vec2 point) const { return point.x >= x && point.y >= y && point.x < x + width && point.y < y + height; }
	// What both cover; without a size when they are apart.
	Rect Overlap(const Rect &other) const;
	bool operator==(const Rect &) const = default;
};

struct LayoutEdges {
	std::string_view left{}, right{}, top{}, bottom{}, w{}, h{}, x{}, y{}, pivot{};
};

class LayoutRect : public Component {
public:
	Vec2 GetAnchorMin() const { return m_AnchorMin; }
	Vec2 GetAnchorMax() const { return m_AnchorMax; }
	Vec2 GetPivot() const { return m_Pivot; }
	// The size beyond what the anchors span: the size itself when they are one point.
	Vec2 GetSizeDelta() const { return m_SizeDelta; }
	Vec2 GetAnchoredPosition() const;
	// From the lower-left anchor to the lower-left corner, and the same for the upper right.
	Vec2 GetOffsetMin() const { return GetAnchoredPosition() - m_SizeDelta * m_Pivot; }
	Vec2 GetOffsetMax() const { return GetAnchoredPosition() + m_SizeDelta * (Vec2(1) - m_Pivot); }

	// Offsets stay as they are when anchors change.
	void SetAnchorMax(Vec2 anchor) { SetAnchors(m_AnchorMin, anchor); }
	void SetAnchors(Vec2 min, Vec2 max);
	void SetPivot(Vec2 pivot);
	void SetSizeDelta(Vec2 size);
	void SetAnchoredPosition(Vec2 position);
	void SetOffsetMin(Vec2 offset);
	void SetOffsetMax(Vec2 offset);
	// Whatever the anchors are; the pivot stays in its place.
	void SetSize(Vec2 size);

	Vec2 GetSize() const { return m_Size; }
	float GetWidth() const { return m_Size.x; }
	float GetHeight() const { return m_Size.y; }
	// In the element's own space, where the pivot is (0, 0).
	Rect GetRect() const { return {-m_Pivot.x * m_Size.x, -m_Pivot.y * m_Size.y, m_Size.x, m_Size.y}; }

	// The box around the element on the screen, in pixels.
	Rect GetScreenRect() const;
	// A point on the screen in the element's own space.
	Vec2 FromScreen(Vec2 point) const;
	bool ContainsScreen(Vec2 point) const { return GetRect().Contains(FromScreen(point)); }

	// What a layout says about an element: the attributes above, as they are written there.
	void SetEdges(const LayoutEdges &edges);

	// Whether an object is an element, or hangs on one.
	static bool Holds(const Object *object);
	// Grows whenever an element anywhere has moved, turned or been scaled.
	static unsigned CountMoves();

	void OnAttached() override;
	void OnParentChanged() override;
	void OnEnabled() override;
	void OnDisabled() override;

private:
	friend class Canvas;
	Vec2 FindAnchorPoint() const;
	void Place(Vec2 anchored);
	void Arrange(bool reshaped = false); // after a change of this or the parent's rectangle

	Vec2 m_AnchorMin{0.5f}, m_AnchorMax{0.5f}, m_Pivot{0.5f};
	Vec2 m_SizeDelta{100};
	Vec2 m_Size{100};
	Vec2 m_AnchorPoint{0}; // where the anchored position counts from, in the parent's own space
	// The anchored position as it was set and where that put the object: while it is still
	// there, the value reads back exactly.
	Vec2 m_Anchored{0}, m_Placed{0};
	Object *m_Parent = nullptr; // only compared
	bool m_Described = false;   // by a layout
};

} // namespace engine
