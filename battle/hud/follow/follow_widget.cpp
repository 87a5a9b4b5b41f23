/*
 * Runs the frame loop of the follow layer's widgets and does the geometry they are placed with. A
 * widget's Init has to call InitWidget, which fetches the group, before it sets m_IsInit. From
 * then on OnLateStep calls Follow until the sequence reaches End, then hides the group and
 * switches the component off.
 */
#include "battle/hud/follow/follow_widget.h"

#include "battle/control/util_control_camera.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/hud/panels/ingame_resolution_ui.h"
#include "core/kit/elements.h"

// Marks the elements that are drawn as lines from one thing to another.
class UILine : public Component {};
COMPONENT(UILine)

namespace {

Rect MarkFrame()
{
	// Points this far out end in the corners of the frame: a half canvas of 960 by 540 gives
	// (-935, -412) and (935, 444), so 1870 by 856.
	const Vec2 least = MarkPlace(HalfCanvas() * -2.f), most = MarkPlace(HalfCanvas() * 2.f);
	return {least.x, least.y, most.x - least.x, most.y - least.y};
}

} // namespace

void FollowWidget::InitWidget(float alpha, bool takesInput)
{
	GetObject().SetActive(true);
	m_Group = Get<CanvasGroup>();
	m_Group->SetAlpha(alpha);
	SetInput(*m_Group, takesInput);
}

void FollowWidget::OnLateStep()
{
	if(!m_IsInit)
		return;
	if(CurrentSequence() < SequenceType::End)
		return Follow();
	SetShown(*m_Group, false);
	SetEnabled(false);
}

Vec2 HalfCanvas() { return Manager_UI_Ingame::Instance()->m_ResolutionUI->GetResolution() / 2.f; }

Vec2 PlaceOf(Vec3 worldPoint) { return Vec2(BattleCamera().ViewPoint(worldPoint)) * HalfCanvas(); }

Vec2 InsideCanvas(Vec2 place, float margin)
{
	const Vec2 reach = HalfCanvas() - margin;
	return glm::clamp(place, -reach, reach);
}

float TopBarEdge()
{
	constexpr float kHeight = 60;
	return HalfCanvas().y - kHeight;
}

Vec2 MarkPlace(Vec2 place)
{
	constexpr float kMargin = 25;
	constexpr float kTopMargin = 96;     // below the clock, the fleets' bars and the buttons
	constexpr float kBottomMargin = 128; // above the buttons and the cards
	const Vec2 inside = InsideCanvas(place, kMargin);
	const float height = HalfCanvas().y;
	return inside == place ? place : Vec2(inside.x, std::clamp(inside.y, kBottomMargin - height, height - kTopMargin));
}

float WayAlongFrame(Vec2 markPlace)
{
	// The way goes up the left side, along the top, down the right side and back along the bottom.
	// In a frame of 1870 by 856 the middle of the right side lies at 2 * 856 + 1870 - 428 = 3154.
	const Rect frame = MarkFrame();
	const Vec2 place = markPlace - frame.Min();
	if(place.x <= 0)
		return place.y;
	if(place.y >= frame.height)
		return frame.height + place.x;
	return place.x >= frame.width ? 2 * frame.height + frame.width - place.y : FrameLength() - place.x;
}

Vec2 PlaceOnFrame(float way)
{
	const Rect frame = MarkFrame();
	const float half = FrameLength() / 2;
	// Undoes WayAlongFrame: the clamps hold one coordinate at a side while the other runs. For
	// 3154 in a frame of 1870 by 856, x is 5452 - 3154, cut to 1870, and y is 2726 + 856 - 3154 =
	// 428.
	const Vec2 place{std::clamp(way < half ? way - frame.height : FrameLength() - way, 0.f, frame.width),
	                 std::clamp(way < half ? way : half + frame.height - way, 0.f, frame.height)};
	return frame.Min() + place;
}

float FrameLength() { return 2 * (MarkFrame().width + MarkFrame().height); }

void MoveTo(Object &element, Vec2 place) { element.SetLocalPosition({place, 0}); }

void PointAlong(Object &element, Vec2 way)
{
	// Half the angle from straight up, as a quaternion needs it: a way to the right is -90
	// degrees, so -45 here.
	const float turn = std::atan2(-way.x, way.y) / 2;
	element.SetLocalRotation(Quat(std::cos(turn), 0, 0, std::sin(turn)));
}

void DrawLine(Object &line, Vec2 way, float width)
{
	PointAlong(line, way);
	line.Layout()->SetSize({width, glm::length(way)});
}

void ShowCategory(Image &image, const UnitControl &unit)
{
	const Sprite icon = Manager_UI_Ingame::GetShipCategoryIcon(unit);
	image.SetSprite(icon);
	image.SetEnabled(icon != nullptr);
}

void ShowTicks(Object &healthBar, int maximum)
{
	constexpr int kPointsATick = 10000;
	const Obj slicer = healthBar.Find("Slicer");
	const int count = maximum / kPointsATick;
	while(slicer->ChildCount() < count)
		Clone(slicer->GetChild(0), slicer);

	float width = healthBar.Layout()->GetWidth();
	if(width == 0)
		width = healthBar.GetParent()->Layout()->GetWidth();
	// Ticks left over from a higher maximum are switched off, not removed. With a maximum of
	// 35,000 and a width of 70, three stand at 20, 40 and 60. A maximum of zero gives no ticks, so
	// the division is not reached.
	for(int i = 0; i < slicer->ChildCount(); i++) {
		const Obj tick = slicer->GetChild(i);
		tick->Get<Image>()->SetEnabled(i < count);
		if(i < count)
			MoveTo(*tick, {float(i + 1) * width * kPointsATick / float(maximum), 0});
	}
}

std::vector<Obj> Multiply(const Obj &original, int count)
{
	std::vector<Obj> all{original};
	for(int i = 1; i < count; i++) {
		all.push_back(Clone(original, original->GetParent()));
		all.back()->SetName(original->GetName() + "_" + Numbered(i));
	}
	return all;
}
