#pragma once
// How the player commands the selected ship: her way point and her target, each joined to her
// widget by a line and cancelled by a tap, and the buttons that let go of her, follow her with
// the camera and take her into the formation or out of it. The orders themselves are the ship's.

#include "battle/hud/follow/follow_widget.h"
#include "engine/ui/text.h"

class UnitControl;

class IngameFollowManualUI : public FollowWidget {
public:
	bool m_Forced_View_WayPoint_Current = false; // also where a ship sails of her own accord
	Color m_AllyLineColor, m_AllyUncontrolalbleLineColor, m_EnemyLineColor;
	Color m_AllyControlColor, m_AllyUncontrolalbleMainColor, m_EnemyControlColor;
	Handle<CanvasGroup> m_FleetModeButton;

	void Init();

	void DeselectPoint();
	void DeselectTarget();
	void Control_Deselect();
	void Control_ExploreCam();
	void Control_FleetMode();

private:
	struct Marker {
		Handle<CanvasGroup> Group;
		Handle<Image> Line;

		void Find(Object &root);
		void Show(Vec2 place, const Object &widget, bool takesInput);
		void Hide();
	};

	void Follow() override;
	void ShowOrders();
	void ShowFleetButton();
	void ShowCameraButton();
	void ShowFleetNotice(std::string_view who, bool inFormation);

	Marker m_WayPoint, m_WayTarget;
	std::vector<Handle<Image>> m_ControlOutLine;
	Handle<CanvasGroup> m_ExploreCamButton;
	Handle<Image> m_FleetLeader, m_FleetMember;
	Handle<CanvasGroup> m_FleetModeAlarmGroup;
	Handle<Text> m_FleetModeAlarm;
	UnitControl *select_UC = nullptr;
	Obj select_FS; // her widget
};
