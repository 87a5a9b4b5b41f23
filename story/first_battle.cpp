// The scenes of a new player's first sortie. After some of their lines the talk stops, and the player is led to one
// control or ship. Where that is missing the lesson is passed over.

#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/util_control_camera.h"
#include "battle/hud/follow/ingame_follow_control_ui.h"
#include "battle/hud/follow/ingame_follow_info_ui.h"
#include "battle/hud/follow/ingame_follow_manual_ui.h"
#include "battle/hud/follow/ingame_follow_unit_control_ui.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/hud/panels/ingame_normal_ready_ui.h"
#include "battle/units/ship/unit_control_ship.h"
#include "battle/units/unit_control.h"
#include "core/kit/elements.h"
#include "engine/ui/canvas.h"
#include "modes/sortie/manager_battle.h"
#include "story/manager_dialog.h"

namespace {

using Ship = Handle<UnitControl_Ship>;

constexpr Vec2 kCircle{162};
// kStandstill is the clock's time scale while the player is being taught; the other two are real
// seconds.
constexpr float kStandstill = 0.0001f, kPanTime = 0.5f, kLookTime = 3;
constexpr float kFirstRun = 10, kMoveRun = 20, kRejoinRun = 5;
constexpr float kMoveDistance = 200, kAstern = 50;
constexpr float kLead = 40; // by which the camera is ahead of a ship under orders

Manager_Game &Game() { return *Manager_Game::Instance(); }
IngameFollowControlUI &Widgets() { return *Manager_UI_Ingame::Instance()->m_FollowControlUI; }

// Null for a missing group or a slot beyond its end, which CanPointAt then turns into a lesson
// passed over.
Ship Member(const Ref<LegionUnitGroupInfo> &group, size_t slot)
{
	return group && slot < group->m_Member.size() ? group->m_Member[slot] : nullptr;
}

Ship FirstDestroyer()
{
	for(const Ship &ship : Game().m_GroupInfo_AllyMain->m_Member)
		if(ship && ship->m_MainCategory == MainCategory::DD && ship->m_SlotStatus == ShipSlotStatus::Play)
			return ship;
	return nullptr;
}

// PickShip dereferences both the unit control and its widget, so a lesson must ask here before it
// calls that.
bool CanPointAt(const Ship &ship)
{
	if(ship && ship->m_UnitControl && Widgets().GetFollowUC(ship->m_UnitControl.get()))
		return true;
	Log("The first battle lacks a ship that its lesson needs");
	return false;
}

// Changes the camera only where it differs, so LetBattleRun can call this in each frame. An
// explore target is let go first.
void Select(const Ship &ship)
{
	UtilControl_Camera &camera = *Game().m_CamControl;
	if(camera.GetExploreModeTarget())
		camera.SetExploreModeTarget(nullptr);
	if(camera.GetSelectUnit_Main() != ship->m_UnitControl)
		camera.SetSelectUnit_Main(ship->m_UnitControl);
}

Routine PanTo(Vec3 point)
{
	const Vec3 start = Game().m_CamControl->GetCamRootPoint();
	for(float progress = 0; progress < 1;) {
		co_await NextFrame();
		// Real time, because the battle's clock all but stands still during a lesson. The last
		// step may overshoot, say to 1.2, and is cut to 1 so that the camera lands exactly on the
		// point.
		progress += World::Get().Clock.RealDelta() / kPanTime;
		Game().m_CamControl->SetCamRootPoint(glm::mix(start, point, std::min(progress, 1.f)));
	}
}

} // namespace

Routine Manager_Dialog::_DialogStart_IngameTutorial()
{
	// Held here for the whole scene, so the list being walked stays alive across the waits even if
	// Dialog is set to another table.
	const Ref<DialogTable> scene = Dialog;
	for(int number = 0; const Ref<DialogStatus> &line : scene->DialogList) {
		// Lessons hide the dialog group, so it is shown again before each line.
		Show(GetHost(), "Group_Dialog");
		co_await Say(line);
		co_await AfterLine(number++);
	}
	// The sail lesson sets isEnd, and then no closing touch is awaited.
	if(!isEnd)
		co_await Touch();
	End();
}

// Picks what follows a line, counted from 0, so case 9 comes after the tenth line. This is no
// coroutine itself: it hands the chosen routine to the caller, who awaits it. Without the manager
// that a lesson needs, the talk simply advances.
Routine Manager_Dialog::AfterLine(int line)
{
	if(Dialog->Index == "01000001" && line == 4 && Manager_Battle::Instance())
		return PointAtSailButton();
	if(Dialog->Index != "01000204" || !Manager_Game::Instance())
		return Advance();
	switch(line) {
	case 0:
		return PointAtEnemy();
	case 5:
		return PointAtStartButton();
	case 9:
		return OrderShip(Member(Game().m_GroupInfo_AllyMain, 0), false);
	case 13:
		return OrderShip(FirstDestroyer(), true);
	case 14:
		return PointAtFleetMode();
	default:
		return Advance();
	}
}

Routine Manager_Dialog::PointAtSailButton()
{
	co_await Touch();
	const Handle<Manager_Battle> sortie = Manager_Battle::Instance();
	const Obj button = sortie->RT_Battle->Find("Group_StageInfomation/Group_Sail");
	ShowFaces(button, true);
	isEnd = true; // the sortie goes on from here
	Listener sail(sortie.get(), [] { Manager_Battle::Instance()->Battle_SailStart(); });
	co_await Press(button, std::move(sail));
}

Routine Manager_Dialog::PointAtEnemy()
{
	// Set before the first wait and before the ship is checked, so that ReleaseBattle gives
	// sinking back even when this lesson is passed over.
	m_HoldsBattle = true;
	Game().m_EditControl.m_IsSink = false;
	co_await Touch();
	const Ship enemy = Member(Game().m_GroupInfo_EnemyMain, 2);
	if(!CanPointAt(enemy))
		co_return;
	// PickShip returns with the enemy selected, and only then is the enemy's info panel pointed
	// at.
	co_await PickShip(enemy);
	Highlight(Shape::Box, Widgets().m_FollowInfo->m_Enemy.GetRoot(), Guide::Focus);
	co_await RealSeconds(kLookTime);
	HideHighlights();
}

Routine Manager_Dialog::PointAtStartButton()
{
	co_await Touch();
	Manager_UI_Loading::Instance()->BI_Ingame->TutorialReadyStart = true;
	const Handle<IngameNormalReadyUI> ready = Manager_UI_Ingame::Instance()->m_NormalReadyUI;
	Listener start([] { Manager_UI_Ingame::Instance()->m_NormalReadyUI->GameStart(); });
	co_await Press(ready->GetRoot()->Find("GameStart"), std::move(start));
	Game().m_CamControl->ReturnToFleet(); // from the enemy
	// No ship is forced on the camera here, so the player may select freely during this run.
	co_await LetBattleRun(kFirstRun, nullptr);
}

// The first ship is sent off to the side; the destroyer falls in astern of the second group.
Routine Manager_Dialog::OrderShip(Ship ship, bool isRejoining)
{
	co_await Touch();
	// The second group's root is read below for either order, so both need two groups, even the
	// one that only sends a ship aside.
	if(!CanPointAt(ship) || Game().m_GroupInfo.size() < 2)
		co_return;
	co_await PickShip(ship);
	const Obj group = Game().m_GroupInfo[1]->Root;
	// The rejoining ship's goal lies 50 behind the second group along its heading; the other's
	// lies 200 from where it is now, along kRight.
	const Vec3 goal = isRejoining ? group->GetPosition() - kAstern * group->Forward()
	                              : ship->m_UnitControl->GetCurrentPos() + kMoveDistance * kRight;
	co_await PanTo(goal);
	Highlight(Shape::Circle, nullptr, Guide::Touch); // where it was: the goal has come beneath it
	OnFrameTouch({this, [this] { DialogClick(); }});
	co_await Touch();
	HideHighlights();
	// The order is given only after the touch, so the ship sets off when the player has confirmed
	// the goal.
	ship->SetManualTarget_Point(goal);
	const Vec3 place = ship->m_UnitControl->GetCurrentPos();
	// With the goal 200 away, the camera stops 40 from the ship on the line towards it instead of
	// staying at the goal.
	co_await PanTo(place + Normalise(goal - place) * kLead); // or the player would watch empty sea
	// Only the destroyer is held selected during her run; after the first order the player may
	// look elsewhere.
	const Ship selected = isRejoining ? ship : nullptr;
	co_await LetBattleRun(isRejoining ? kRejoinRun : kMoveRun, selected);
}

Routine Manager_Dialog::PointAtFleetMode()
{
	co_await Touch();
	Show(GetHost(), "Group_Dialog", false);
	// If no destroyer is left, only the pointing is skipped: the camera's return and the release
	// below must happen in either case, because this lesson ends the hold on the battle.
	if(const Ship destroyer = FirstDestroyer(); CanPointAt(destroyer)) {
		co_await PanTo(destroyer->m_UnitControl->GetCurrentPos());
		Highlight(Shape::Circle, Widgets().m_FollowManual->m_FleetModeButton->GetHost(), Guide::Focus, kCircle);
		co_await RealSeconds(kLookTime);
		HideHighlights();
	}
	Game().m_CamControl->ReturnToFleet();
	ReleaseBattle();
}

// Needs a ship that has passed CanPointAt. The camera arrives before the highlight is placed on
// her widget, and she is selected only after the player's touch.
Routine Manager_Dialog::PickShip(Ship ship)
{
	Show(GetHost(), "Group_Dialog", false);
	co_await PanTo(ship->m_UnitControl->GetCurrentPos());
	Highlight(Shape::Circle, Widgets().GetFollowUC(ship->m_UnitControl.get())->GetRoot(), Guide::Touch, kCircle);
	OnFrameTouch({this, [this] { DialogClick(); }});
	co_await Touch();
	HideHighlights();
	Select(ship);
}

// The highlight's frame takes the touch, so the control's own handler isn't relied upon: the
// action is called here, once the highlight is gone.
Routine Manager_Dialog::Press(Obj control, Listener action)
{
	Show(GetHost(), "Group_Dialog", false);
	Highlight(Shape::Box, control, Guide::Touch);
	OnFrameTouch({this, [this] { DialogClick(); }});
	co_await Touch();
	HideHighlights();
	action();
}

// The player has the battle alone meanwhile.
Routine Manager_Dialog::LetBattleRun(float seconds, Ship selected)
{
	Clock &clock = World::Get().Clock;
	clock.TimeScale = 1;
	Show(GetHost(), "NoClickUI", false);
	// The end is set in real time, so the run lasts as many seconds whatever the battle's time
	// scale is.
	for(const double end = clock.RealTime() + seconds; clock.RealTime() < end;) {
		// Repeated in each frame, so that a selection changed by the player springs back to this
		// ship.
		if(selected)
			Select(selected);
		co_await NextFrame();
	}
	// Undoes the two changes made above, so that the next line is spoken over a battle that is
	// held again.
	Show(GetHost(), "NoClickUI");
	clock.TimeScale = kStandstill;
}

// Can be called more than once: the exchange lets only the first call after a hold act. The world
// or the game manager may already be gone by then, so each is checked before it is touched.
void Manager_Dialog::ReleaseBattle()
{
	if(!std::exchange(m_HoldsBattle, false) || !World::Exists())
		return;
	World::Get().Clock.TimeScale = 1;
	if(Manager_Game::Instance())
		Game().m_EditControl.m_IsSink = true;
}
