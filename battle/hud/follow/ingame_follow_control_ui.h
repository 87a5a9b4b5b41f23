#pragma once
// The layer of all that stands at the place of something in the battle: a widget for each ship,
// a marker for each squadron, the orders of the selected ship and the numbers of hits. It makes
// them once, when the battle is set up, and turns taps on widgets into selections and orders.

#include "battle/hud/hud_panel.h"
#include "engine/ui/layout_rect.h"

class IngameFollowConditionUI;
class IngameFollowInfoUI;
class IngameFollowManualUI;
class IngameFollowPlaneUI;
class IngameFollowUnitControlUI;
class IngameFollowUnitDamageUI;
class UnitControl;

class IngameFollowControlUI : public HudPanel {
public:
	Obj m_FollowUnit;                           // holds widgets and markers
	Obj m_FollowUnitSelect;                     // holds the selected unit's widget, above the others
	Obj m_FollowUnitControlUI, m_FollowPlaneUI; // what they are copies of
	Handle<IngameFollowManualUI> m_FollowManual;
	Handle<IngameFollowUnitDamageUI> m_FollowUnitDamage;
	Handle<IngameFollowConditionUI> m_FollowCondition;
	Handle<IngameFollowInfoUI> m_FollowInfo;
	bool onlySelectShip = false; // a tap never orders an attack

	std::vector<Handle<IngameFollowUnitControlUI>> m_FollowUC; // in the order of the battle's units
	std::vector<Handle<IngameFollowPlaneUI>> m_FollowPlane;

	void Init();
	Handle<IngameFollowUnitControlUI> GetFollowUC(const UnitControl *target) const; // none when it has no widget

	// Shows a number where the unit was last seen.
	void SetDamage(const UnitControl *requester, int damage, bool hitBelt, bool nearMiss, PierceStatus pierceStatus,
	               bool moduleHit);
	void SetDamage(const UnitControl *requester, int damage);

	// A tap on any widget or its plate. Widgets overlap, so it goes to the one nearest to the finger.
	void GetSelectUnit();

private:
	void Refresh() override;
	void AddUnitWidgets();
	void AddSquadronMarkers();
	void SpreadPlates();
	void SpreadMarks();
	UnitControl *FindTappedUnit(Vec2 screenPoint) const;

	bool m_Ended = false;

	// --- Plates of ships that lie close together
	struct Plate {
		IngameFollowUnitControlUI *Widget;
		bool IsSelected;
		std::pair<Vec2, Vec2> Hull; // bow and stern
		Rect Area;                  // what is taken so far
		bool IsBelow = false;
	};
	const Plate *FindObstacle(const Plate &plate, const Rect &area) const;
	Rect MakeRoom(const Plate &plate, Rect area, float direction) const;
	int CountCovered(const Plate &plate, const Rect &area) const; // other ships

	std::vector<Plate> m_Plates; // kept so that no frame allocates

	// --- Marks at the edge that stand side by side
	struct MarkRow {
		float Middle; // along their frame
		int Count;
	};
	std::vector<IngameFollowUnitControlUI *> m_Marks; // likewise
	std::vector<MarkRow> m_MarkRows;
};
