#pragma once
// What the widgets of the follow layer share: they move late in the frame, when ships and camera
// have, and hide for good once the battle is decided.

#include "battle/hud/hud_panel.h"
#include "engine/ui/graphic.h"

class UnitControl;

class FollowWidget : public Component {
public:
	Obj GetRoot() const { return GetHost(); }
	bool GetInit() const { return m_IsInit; }

	void OnLateStep() final;

	Handle<CanvasGroup> m_Group;
	bool m_IsInit = false;

protected:
	void InitWidget(float alpha, bool takesInput); // wakes it, too
	virtual void Follow() = 0;                     // once a frame after Init, until the battle's end
};

// --- Places on the follow layer, in canvas units from the middle of the screen.
Vec2 HalfCanvas();
// Outside the screen a point keeps its direction from the middle.
Vec2 PlaceOf(Vec3 worldPoint);
Vec2 InsideCanvas(Vec2 place, float margin = 0);
float TopBarEdge(); // above it are the clock, the fleets' bars and an objective of up to two lines
// The place itself while it is on the screen, else where its mark stands at the edge.
Vec2 MarkPlace(Vec2 place);
// All marks stand on one frame. A way along it begins in the lower left corner and goes up.
float WayAlongFrame(Vec2 markPlace);
Vec2 PlaceOnFrame(float way);
float FrameLength();
void MoveTo(Object &element, Vec2 place);
// Turns an element so that its upper end points that way.
void PointAlong(Object &element, Vec2 way);
// Lays a line, whose pivot is its lower end, along that way.
void DrawLine(Object &line, Vec2 way, float width);

// The icon of a unit's category; nothing for one that has none.
void ShowCategory(Image &image, const UnitControl &unit);
// Marks a health bar at every 10,000 points, with copies of the bar's "Slicer/Mask".
void ShowTicks(Object &healthBar, int maximum);
// An element and so many numbered copies beside it that there are `count` in all.
std::vector<Obj> Multiply(const Obj &original, int count);
