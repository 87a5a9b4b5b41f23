/*
 * Init builds one of two variants, the info plate with health and marks or the progress display,
 * and a mark for the screen's edge that both share. m_IsEnduce is settled there and decides which
 * handles are set, so methods of one variant must not be called for the other. Follow projects the
 * unit onto the screen and shows either the variant at her place or the mark on the frame.
 * MakeWay, ShiftMark and ShowName take their goals from outside and approach them step by step in
 * real time.
 */
#include "battle/hud/follow/ingame_follow_unit_control_ui.h"

#include "battle/control/util_control_camera.h"
#include "battle/hud/follow/ingame_follow_control_ui.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"

COMPONENT(IngameFollowUnitControlUI, m_AllyColor, m_AllyUncontrolalbleColor, m_AllyExtraColor, m_EnemyColor)

namespace {

constexpr float kDimmed = 0.25f;
constexpr float kTrailHold = 0.8f, kTrailShrink = 0.15f; // seconds
constexpr float kMakeWayTime = 0.25f;                    // likewise
// The plate rises with the height that so many units of the world have on the screen, and so stays clear of the masts.
constexpr float kMastHeight = 5;
constexpr float kLeastHeight = 50, kGreatestHeight = 500;
// Below this height ships in formation lie closer together than their plates are wide.
constexpr float kRoomyMast = 27, kSmallestPlate = 0.7f;

// In whole units, so that nothing is laid out again for a change that nobody could see.
void SetHeight(LayoutRect &element, float height)
{
	height = std::round(height);
	if(height != element.GetHeight())
		element.SetSize({element.GetWidth(), height});
}

} // namespace

void IngameFollowUnitControlUI::Init(UnitControl *unitControl)
{
	m_UnitControl = unitControl;
	const ShipSlotStatus status = unitControl->UC_Ship->m_SlotStatus;
	// A ship whose slot is empty or destroyed gets no widget: the object is switched off before
	// anything is looked up, and m_IsInit is not set.
	if(unitControl->UnitType == UnitType::Ship && (status == ShipSlotStatus::Destroy || status == ShipSlotStatus::Empty))
		return GetObject().SetActive(false);
	InitWidget(0, false);

	const bool isAlly = unitControl->m_Legion == Legion::Ally, isOwn = isAlly && unitControl->UnitControlable;
	// Only units that the player controls have a separate colour for the selection; for the others
	// it is the colour of their side.
	const Color side = isOwn ? m_AllyColor : isAlly ? m_AllyUncontrolalbleColor : m_EnemyColor;
	const Color selection = isOwn ? m_AllyExtraColor : side;
	m_IsEnduce = unitControl->GetObjectiveType() == StageLevel_ObjectiveType::EnduceValue;
	Show(GetHost(), "EnduceGroup", m_IsEnduce);
	Show(GetHost(), "InfoGroup", !m_IsEnduce);
	Show(GetHost(), "SelectButton", !m_IsEnduce);
	InitEdgeMark(side, selection);
	m_IsEnduce ? InitEnduce() : InitInfo(side, selection);
	m_IsInit = true;
}

void IngameFollowUnitControlUI::InitEdgeMark(Color side, Color selection)
{
	const Obj mark = Find("ScreenEdge");
	m_ScreenEdgeGroup = mark->Get<CanvasGroup>();
	ShowCategory(*mark->Find<Image>("Category"), *m_UnitControl);
	SetColor(mark, "Category", side);
	m_ScreenEdgeSelect = mark->Find<Image>("Select");
	m_ScreenEdgeSelect->SetColor(selection);
	m_ScreenEdgeSelect->SetEnabled(false);
}

void IngameFollowUnitControlUI::InitInfo(Color side, Color selection)
{
	const Obj info = Find("InfoGroup");
	m_InfoGroup = info->Get<CanvasGroup>();
	m_InfoSelect = info->Find<CanvasGroup>("Select");
	m_InfoFleetModeGroup = info->Find<CanvasGroup>("FleetMode");
	m_InfoFleetLeaderGroup = info->Find<CanvasGroup>("FleetLeader");
	m_Flood = info->Find<CanvasGroup>("Flood");
	m_Fire = info->Find<CanvasGroup>("Fire");
	m_Torpedo = info->Find<CanvasGroup>("Torpedo");
	m_MainGun = info->Find<CanvasGroup>("MainGun");

	SetColor(info, "Select", selection);
	SetColor(info, "Objective", selection);
	Show(info, "Objective", m_UnitControl->GetObjectiveAlarm());
	Image &category = *info->Find<Image>("Category");
	ShowCategory(category, *m_UnitControl);
	category.SetColor(side);
	SetText(info, "Name", LocalizationText(m_UnitControl->UC_Ship->m_SpecStatus->NameIndex));
	const Handle<Text> name = info->Find<Text>("Name");
	if(!category.IsEnabled())
		name->SetAlign(Align::Center);
	m_NameGroup = name->Get<CanvasGroup>();
	m_NameScale = name->GetObject().GetLocalScale().x;
	// This is the width at the name's own scale: a preferred width of 200 at 0.5 counts as 100.
	// GetPlateArea uses it without the plate's scale, because ScalePlate keeps the name's size.
	m_NameWidth = name->GetPreferredWidth() * m_NameScale;
	name->Layout().SetSize(glm::max(name->Layout().GetSize(), Vec2(name->GetPreferredWidth(), 0))); // all of it takes taps
	// MakeWay adds the lift to this height, so it has to be read before the plate is first moved.
	m_PlateRest = info->Layout()->GetAnchoredPosition().y;

	m_Value = info->Find<Image>("HealthBar/Value");
	m_Remove = info->Find<Image>("HealthBar/Remove");
	m_Value->SetColor(side);
	m_Value->SetFill(m_UnitControl->GetSurvivabilityPer());
	// Both bars start level, so there is no trail before the first loss.
	m_Remove->SetFill(m_Value->GetFill());
	ShowTicks(*info->Find("HealthBar"), m_UnitControl->GetSurvivabilityMax());

	m_SelectButton = Find("SelectButton");
	// The size from the layout is kept before the height is overwritten, since FitToHull needs its
	// x and y as the two ends of the button's height. Until then the button is square, and for
	// anything but a ship it stays so.
	m_SelectSize = m_SelectButton->Layout()->GetSize();
	SetHeight(*m_SelectButton->Layout(), m_SelectSize.x);
}

void IngameFollowUnitControlUI::InitEnduce()
{
	m_EnduceGroup = Find<CanvasGroup>("EnduceGroup");
	m_EnduceProgress = Find<Image>("EnduceGroup/Progress/Lim");
	m_EnduceProgressValue = Find<Text>("EnduceGroup/Progress/Value");
}

void IngameFollowUnitControlUI::Follow() { m_IsEnduce ? FollowEnduce() : FollowInfo(); }

void IngameFollowUnitControlUI::FollowInfo()
{
	const UnitControl &unit = *m_UnitControl;
	const bool isSeen = unit.m_Legion != Legion::Neutral && unit.YaxisType != YaxisStatus::Dive && unit.DetectCheck &&
	                    unit.UC_Ship->m_SlotStatus == ShipSlotStatus::Play;
	SetShown(*m_Group, isSeen);
	if(!isSeen)
		return;

	const bool selected = BattleCamera().GetSelectUnit_Main().get() == &unit;
	const IngameFollowControlUI &layer = *Manager_UI_Ingame::Instance()->m_FollowControlUI;
	// The parent is changed only when the selection does, and before Place, which writes a
	// position relative to it.
	if(const Obj &parent = selected ? layer.m_FollowUnitSelect : layer.m_FollowUnit; GetObject().GetParent() != parent)
		GetObject().SetParent(parent);

	const Vec2 place = Place(*m_InfoGroup);
	m_ScreenEdgeSelect->SetEnabled(selected);
	m_SelectButton->SetActive(!m_ScreenOut);
	if(!m_ScreenOut)
		FitToHull(place);
	ShowHealth();
	ShowMarks(selected);
}

void IngameFollowUnitControlUI::FollowEnduce()
{
	const bool isAfloat = m_UnitControl->UC_Ship->m_SlotStatus == ShipSlotStatus::Play;
	m_Group->SetAlpha(isAfloat ? 1 : 0);
	if(!isAfloat)
		return;
	Place(*m_EnduceGroup);
	ShowProgress();
}

// Shows either the variant or the mark at the edge.
Vec2 IngameFollowUnitControlUI::Place(CanvasGroup &variant)
{
	const Vec2 unit = PlaceOf(m_UnitControl->GetCurrentPos()), place = MarkPlace(unit);
	// Any difference counts as out of the screen, so this relies on MarkPlace giving back a point
	// inside its frame unchanged.
	m_ScreenOut = place != unit;
	m_MarkWay = m_ScreenOut ? WayAlongFrame(place) : 0;
	// A unit that comes back into view loses her shift, so the next mark starts from its own place
	// on the frame.
	m_MarkShift = m_ScreenOut ? m_MarkShift : 0;
	MoveTo(GetObject(), m_ScreenOut ? PlaceOnFrame(m_MarkWay + m_MarkShift) : place);
	SetShown(variant, !m_ScreenOut);
	m_ScreenEdgeGroup->SetAlpha(m_ScreenOut ? 1 : 0);
	return place;
}

void IngameFollowUnitControlUI::ShiftMark(float shift)
{
	constexpr float kSpeed = 200;
	// A shift from 0 to 50 takes a quarter of a second.
	m_MarkShift = MoveTowards(m_MarkShift, shift, World::Get().Clock.RealDelta() * kSpeed);
}

void IngameFollowUnitControlUI::FitToHull(Vec2 place)
{
	// The length on the screen of a fixed height in the world tells how near the camera is. A mast
	// of 21 gives a widget height of 71 and asks for a plate scale of 21 / 27, about 0.78.
	const Vec2 mastTop = PlaceOf(m_UnitControl->GetCurrentPos() + BattleCamera().m_CamUp * kMastHeight);
	const float mast = std::abs(mastTop.y - place.y);
	SetHeight(*GetObject().Layout(), std::min(mast + kLeastHeight, kGreatestHeight));
	ScalePlate(mast / kRoomyMast);
	if(m_UnitControl->UnitType != UnitType::Ship)
		return;
	const Vec2 keel = PlaceOf(m_UnitControl->GetTransform()->GetPosition()) - place;
	PointAlong(*m_SelectButton, keel);
	// The button grows with the keel vector on the screen: for a size of (40, 120) a length of 0
	// gives a height of 40, and 60 gives 80.
	SetHeight(*m_SelectButton->Layout(), Lerp(m_SelectSize.x, m_SelectSize.y, glm::length(keel) / m_SelectSize.y));
}

// In steps, for the same reason as above. The name keeps its size, or nobody could read it.
void IngameFollowUnitControlUI::ScalePlate(float scale)
{
	constexpr float kSteps = 20;
	// A scale of 0.78 becomes 16 steps of 20, or 0.8. Clamping after the rounding keeps the limits
	// exact.
	scale = std::clamp(std::round(scale * kSteps) / kSteps, kSmallestPlate, 1.f);
	if(std::exchange(m_Scale, scale) == scale)
		return;
	m_InfoGroup->GetObject().SetLocalScale(Vec3(scale));
	// The name lies below the plate and takes on its scale, so the division cancels that: 0.8 * (1
	// / 0.8) is 1 again.
	m_NameGroup->GetObject().SetLocalScale(Vec3(m_NameScale / scale));
}

// The lower half is the health bar, the upper one the name.
Rect IngameFollowUnitControlUI::GetPlateArea(bool withName) const
{
	const LayoutRect &plate = *m_InfoGroup->GetObject().Layout();
	// The lift is taken off again, so the area is that of the plate at rest, however far it has
	// risen at the moment.
	const Vec2 middle = Vec2(GetObject().GetLocalPosition() + plate.GetObject().GetLocalPosition()) - Vec2(0, m_Lift);
	const Vec2 half = plate.GetSize() / 2.f;
	const float width = withName ? std::max(plate.GetWidth() * m_Scale, m_NameWidth) : plate.GetWidth() * m_Scale;
	// Only the lower half shrinks with the plate. For a height of 40 at scale 0.8 the area starts
	// 16 below the middle and is 16 high, or 36 with the name.
	return {middle.x - width / 2, middle.y - half.y * m_Scale, width, half.y * m_Scale + (withName ? half.y : 0)};
}

std::pair<Vec2, Vec2> IngameFollowUnitControlUI::GetHull() const
{
	const Vec3 middle = m_UnitControl->GetCurrentPos();
	const Vec3 half = m_UnitControl->GetTransform()->Forward() * (m_UnitControl->UC_Ship->m_SpecStatus->Hull.Length / 2);
	return {PlaceOf(middle + half), PlaceOf(middle - half)};
}

void IngameFollowUnitControlUI::MakeWay(float lift, bool isBelow)
{
	// Stored before the early return, so that it is right even when the lift stays the same.
	m_IsBelow = isBelow;
	if(m_Lift == lift)
		return;
	LayoutRect &plate = *m_InfoGroup->GetObject().Layout();
	// The speed is one plate height in 0.25 seconds, so a plate of 40 moves at 160 a second.
	m_Lift = MoveTowards(m_Lift, lift, World::Get().Clock.RealDelta() / kMakeWayTime * plate.GetHeight());
	plate.SetAnchoredPosition({plate.GetAnchoredPosition().x, m_PlateRest + m_Lift});
}

void IngameFollowUnitControlUI::ShowName(bool isNamed)
{
	m_IsNamed = isNamed;
	// Taps are switched at once, while the name itself takes up to 0.25 seconds to fade.
	SetInput(*m_NameGroup, isNamed);
	m_NameGroup->SetAlpha(
	        MoveTowards(m_NameGroup->GetAlpha(), isNamed ? 1.f : 0.f, World::Get().Clock.RealDelta() / kMakeWayTime));
}

// Hits in quick succession hold the trail where it is, so that it shows what they took together.
void IngameFollowUnitControlUI::ShowHealth()
{
	if(m_Health != m_UnitControl->GetSurvivability()) {
		m_Health = m_UnitControl->GetSurvivability();
		m_Value->SetFill(m_UnitControl->GetSurvivabilityPer());
		// The trail starts from where it stands now, not from the last health. If hits take the
		// bar from 1 to 0.8 and, within the hold, to 0.6, the trail stays at 1 until 0.8 seconds
		// after the second, then shrinks to 0.6.
		m_TrailFrom = m_Remove->GetFill();
		m_HoldUntil = GameTime() + kTrailHold;
		m_ShrinkLeft = kTrailShrink;
	}
	if(GameTime() <= m_HoldUntil || m_ShrinkLeft == 0)
		return;
	// The floor of 0 makes the last step land exactly on the health bar, and lets the test above
	// end the work for good until the next change. With half the time left, a trail from 1 to 0.6
	// stands at 0.8.
	m_ShrinkLeft = std::max(m_ShrinkLeft - FrameTime(), 0.f);
	m_Remove->SetFill(Lerp(m_Value->GetFill(), m_TrailFrom, m_ShrinkLeft / kTrailShrink));
}

void IngameFollowUnitControlUI::ShowMarks(bool selected)
{
	UnitControl_Ship &ship = *m_UnitControl->UC_Ship;
	const bool sails = m_UnitControl->UnitType == UnitType::Ship, leads = sails && ship.FleetLeaderCheck();
	m_InfoSelect->SetAlpha(sails && selected ? 1 : 0);
	const float formation = ship.GetControlType() == AI_ControlType::Fleet ? 1 : kDimmed;
	// A ship shows either the leader's mark or the member's, bright in formation and dim outside
	// it; what does not sail shows neither.
	m_InfoFleetLeaderGroup->SetAlpha(leads ? formation : 0);
	m_InfoFleetModeGroup->SetAlpha(sails && !leads ? formation : 0);

	// Where there is no room for her name, only what troubles her now is marked.
	const float rest = kDimmed * m_NameGroup->GetAlpha();
	// A debuff that has ended fades with the name: at half the name's alpha its mark stands at
	// 0.125. One that still runs is fully visible whatever the name does.
	auto showDebuff = [rest](CanvasGroup &mark, DebuffStatus &debuff) { mark.SetAlpha(debuff.GetEndCheck() ? rest : 1); };
	showDebuff(*m_Flood, ship.m_DS_Flood);
	showDebuff(*m_Fire, ship.m_DS_Fire);
	showDebuff(*m_Torpedo, ship.m_DS_Torpedo);
	showDebuff(*m_MainGun, ship.m_DS_MainGun);
}

void IngameFollowUnitControlUI::ShowProgress()
{
	// Until the trigger is set the progress counts as 0, whatever value the unit holds, and is
	// drawn half transparent. Exactly 100 brings the other colour.
	const int percent = m_UnitControl->EnduceTrigger ? m_UnitControl->EnduceProgress : 0;
	if(std::exchange(m_Progress, percent) == percent)
		return;
	const Color color = percent == 100 ? m_AllyExtraColor : m_AllyColor;
	m_EnduceProgress->SetFill(float(percent) / 100);
	m_EnduceProgress->SetColor(color.WithAlpha(percent == 0 ? 0.5f : 1));
	m_EnduceProgressValue->SetText(Format(percent) + "%");
	m_EnduceProgressValue->SetColor(color);
}
