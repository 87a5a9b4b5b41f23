/*
 * Follow takes the camera's selected unit, remembers her and her widget, and draws her way point,
 * target line and buttons from the state of her ship. Taps go the other way: the handlers change
 * the ship, her group or the camera, and a later Follow shows the result, so no copy of the orders
 * is kept here. While nothing is selected select_UC is null, and a handler that uses it has to
 * check it first. Init finds the elements that all of this draws on and must come before.
 */
#include "battle/hud/follow/ingame_follow_manual_ui.h"

#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/util_control_camera.h"
#include "battle/hud/follow/ingame_follow_control_ui.h"
#include "battle/hud/follow/ingame_follow_unit_control_ui.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "engine/ui/pointer.h"

COMPONENT(IngameFollowManualUI, m_Forced_View_WayPoint_Current, m_AllyLineColor, m_AllyUncontrolalbleLineColor, m_EnemyLineColor,
          m_AllyControlColor, m_AllyUncontrolalbleMainColor, m_EnemyControlColor)
HANDLERS(IngameFollowManualUI, DeselectPoint, DeselectTarget, Control_Deselect, Control_ExploreCam, Control_FleetMode)

namespace {

constexpr float kLineWidth = 9;
constexpr std::string_view kLevelWithoutFollowing = "1_0_Normal_2"; // the tutorial steers the camera there

// Whatever is not on the Ally side gets the enemy colour, so a neutral unit does too.
Color BySide(const UnitControl &unit, Color own, Color allied, Color enemy)
{
	if(unit.m_Legion != Legion::Ally)
		return enemy;
	return unit.UnitControlable ? own : allied;
}

// A button that switches something is dim while that is off.
void ShowSwitch(CanvasGroup &button, bool isOffered, bool isOn)
{
	// A button that is not offered vanishes and takes no taps, while one that is merely off still
	// takes the tap that switches it on.
	button.SetAlpha(!isOffered ? 0 : isOn ? 1 : 0.25f);
	SetInput(button, isOffered);
}

} // namespace

void IngameFollowManualUI::Marker::Find(Object &root)
{
	Group = root.Get<CanvasGroup>();
	Line = root.Find<Image>("Line");
	Hide();
}

void IngameFollowManualUI::Marker::Show(Vec2 place, const Object &widget, bool takesInput)
{
	MoveTo(Group->GetObject(), place);
	// The line is the way from the marker to the widget: a marker at (100, 50) and a widget at
	// (40, 90) give (-60, 40). This holds only while both positions are measured in the same
	// space.
	DrawLine(Line->GetObject(), Vec2(widget.GetLocalPosition()) - place, kLineWidth);
	Group->SetAlpha(1);
	SetInput(*Group, takesInput);
}

void IngameFollowManualUI::Marker::Hide() { SetShown(*Group, false); }

void IngameFollowManualUI::Init()
{
	InitWidget(0, false);
	m_WayPoint.Find(*Find("WayPoint"));
	m_WayTarget.Find(*Find("WayTarget"));

	const Obj control = Find("Control");
	// Outlines are recognised by name, so one added to the layout is tinted by Follow only if its
	// name contains "OutLine".
	for(const Obj &child : control->Children())
		if(child->GetName().find("OutLine") != std::string::npos)
			m_ControlOutLine.push_back(child->Get<Image>());
	m_ExploreCamButton = control->Find<CanvasGroup>("ExploreCam");
	m_FleetModeButton = control->Find<CanvasGroup>("FleetMode");
	m_FleetLeader = control->Find<Image>("FleetMode/Leader");
	m_FleetMember = control->Find<Image>("FleetMode/Member");
	m_FleetModeAlarmGroup = Find<CanvasGroup>("FleetModeAlarm");
	m_FleetModeAlarm = Find<Text>("FleetModeAlarm/Text");
	Show(control, "ExploreCam", CurrentBattle().LevelStatus->Index != kLevelWithoutFollowing);
	m_IsInit = true;
}

void IngameFollowManualUI::Follow()
{
	UnitControl *selected = BattleCamera().GetSelectUnit_Main().get();
	// The exchange runs in any case, so select_UC becomes null when the selection is lost, but the
	// widget is looked up only for a new unit. Until then select_FS keeps the previous widget,
	// which is not used because Follow returns early.
	if(std::exchange(select_UC, selected) != selected && selected)
		select_FS = Manager_UI_Ingame::Instance()->m_FollowControlUI->GetFollowUC(selected)->GetRoot();
	SetShown(*m_Group, selected != nullptr);
	if(!selected)
		return;

	ShowOrders();
	for(const Handle<Image> &outline : m_ControlOutLine)
		outline->SetColor(BySide(*selected, m_AllyControlColor, m_AllyUncontrolalbleMainColor, m_EnemyControlColor));
	ShowFleetButton();
	ShowCameraButton();
}

// A ship that keeps her station has no orders of her own.
void IngameFollowManualUI::ShowOrders()
{
	const UnitControl_Ship &ship = *select_UC->UC_Ship;
	const bool obeys = select_UC->UnitControlable;
	// A leader has the Fleet type as well but still shows her orders; only those who follow her
	// fall under this.
	const bool keepsStation = ship.GetControlType() == AI_ControlType::Fleet && !ship.FleetLeaderCheck();

	const bool showsWay = !keepsStation && (obeys || m_Forced_View_WayPoint_Current);
	// kNoPoint stands both for a way that must not be shown and for a ship without a way point, so
	// a single test hides the marker in both cases. The forced view also lets the way of a unit
	// that the player cannot control be seen.
	const Vec3 wayPoint = showsWay ? ship.GetWayPoint(!m_Forced_View_WayPoint_Current) : kNoPoint;
	wayPoint == kNoPoint ? m_WayPoint.Hide() : m_WayPoint.Show(MarkPlace(PlaceOf(wayPoint)), *select_FS, obeys);

	const UnitControl *target = keepsStation ? nullptr : ship.GetWayTarget();
	if(!target)
		return m_WayTarget.Hide();
	const Handle<IngameFollowUnitControlUI> mark = Manager_UI_Ingame::Instance()->m_FollowControlUI->GetFollowUC(target);
	// A target out of the screen is marked where her widget's mark really stands. That may be
	// shifted along the frame, and the line would end beside it if the place were worked out anew.
	const bool isAtEdge = mark && mark->HasMark();
	// Over a target that she has chosen herself there is no order to take back: a tap there is one to attack.
	m_WayTarget.Show(isAtEdge ? Vec2(mark->GetObject().GetLocalPosition()) : MarkPlace(PlaceOf(target->GetCurrentPos())),
	                 *select_FS, obeys && (isAtEdge || ship.m_ManualTarget_UC));
	m_WayTarget.Line->SetColor(BySide(*select_UC, m_AllyLineColor, m_AllyUncontrolalbleLineColor, m_EnemyLineColor));
}

void IngameFollowManualUI::ShowFleetButton()
{
	const UnitControl_Ship &ship = *select_UC->UC_Ship;
	const LegionUnitGroupInfo &group = *ship.m_LegionGroupInfo;
	// Without a living leader there is no formation to join, so the button goes away and the two
	// icons stay as they were.
	const bool hasFormation = select_UC->UnitType == UnitType::Ship && group.m_GroupInfo->Controlable && group.m_FleetLeaderLive;
	ShowSwitch(*m_FleetModeButton, hasFormation, ship.GetControlType() == AI_ControlType::Fleet);
	if(!hasFormation)
		return;
	m_FleetLeader->SetEnabled(ship.FleetLeaderCheck());
	m_FleetMember->SetEnabled(!ship.FleetLeaderCheck());
}

// A camera that follows goes over to whichever ship is selected, and lets go for what stands ashore.
void IngameFollowManualUI::ShowCameraButton()
{
	UtilControl_Camera &camera = BattleCamera();
	const Handle<UnitControl_Ship> followed = camera.GetExploreModeTarget();
	const bool canFollow = select_UC->UnitType == UnitType::Ship && CurrentSequence() != SequenceType::Ready;
	// The state shown is that the camera follows some ship, not necessarily this one; the branches
	// below then bring it over to her.
	ShowSwitch(*m_ExploreCamButton, canFollow, bool(followed));
	if(followed && select_UC->UnitType == UnitType::Extra)
		camera.SetExploreModeTarget(nullptr);
	else if(followed && canFollow && followed != select_UC->UC_Ship)
		camera.SetExploreModeTarget(select_UC->UC_Ship);
}

void IngameFollowManualUI::DeselectPoint()
{
	LogButton("DeselectPoint");
	PlaySound();
	// kNoPoint takes the order back; it is the same value that hides the marker in ShowOrders. For
	// a unit out of the player's control, or a repeated click, only the sound is played.
	if(select_UC && select_UC->UnitControlable && !IsRepeatedClick())
		select_UC->UC_Ship->SetManualTarget_Point(kNoPoint);
}

void IngameFollowManualUI::DeselectTarget()
{
	LogButton("DeselectTarget");
	PlaySound();
	if(select_UC && select_UC->UnitControlable && !IsRepeatedClick())
		select_UC->UC_Ship->SetManualTarget_UC(nullptr);
}

void IngameFollowManualUI::Control_Deselect()
{
	LogButton("Control_Deselect");
	PlaySound();
	BattleCamera().SetDeselectUnit_Main();
}

void IngameFollowManualUI::Control_ExploreCam()
{
	LogButton("Control_ExploreCam");
	UtilControl_Camera &camera = BattleCamera();
	// If the camera follows any ship at all, the tap releases it, even if that is not the selected
	// one.
	camera.SetExploreModeTarget(select_UC && !camera.GetExploreModeTarget() ? select_UC->UC_Ship : nullptr);
}

void IngameFollowManualUI::ShowFleetNotice(std::string_view who, bool inFormation)
{
	constexpr float kReadingTime = 2; // seconds
	// The key is put together from its parts: "Squadron" while joining gives
	// "Battle_Notice_OrderType_SquadronOn".
	m_FleetModeAlarm->SetText(LocalizationText("Battle_Notice_OrderType_" + std::string(who) + (inFormation ? "On" : "Off")));
	Fade(*m_FleetModeAlarmGroup, 0, 1);
	Fade(*m_FleetModeAlarmGroup, 1, 0, kReadingTime);
}

// The leader's button calls or releases the whole fleet; any other ship's only moves herself.
void IngameFollowManualUI::Control_FleetMode()
{
	LogButton("Control_FleetMode");
	PlaySound();
	if(!select_UC)
		return;
	UnitControl_Ship &ship = *select_UC->UC_Ship;
	const bool isLeader = ship.FleetLeaderCheck(), wasInFormation = ship.GetControlType() == AI_ControlType::Fleet;
	if(isLeader)
		ship.m_LegionGroupInfo->FleetGroupModeChange();
	else
		ship.SetControlType(wasInFormation ? AI_ControlType::Auto : AI_ControlType::Fleet);
	// The type is read again rather than assumed, so a notice appears only if the ship's state has
	// really changed, also when the group made the switch.
	if(const bool isInFormation = ship.GetControlType() == AI_ControlType::Fleet; isInFormation != wasInFormation)
		ShowFleetNotice(isLeader ? "Squadron" : "Individual", isInFormation);
}
