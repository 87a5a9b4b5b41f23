#pragma once
// The widget over one ship or shore target: name, health and troubles in the colour of her side,
// or the progress of her salvage. Off the screen it shrinks to a mark at the edge. Its invisible
// area for taps lies along the hull.

#include "battle/hud/follow/follow_widget.h"
#include "engine/ui/text.h"

class UnitControl;

class IngameFollowUnitControlUI : public FollowWidget {
public:
	Color m_AllyColor, m_AllyUncontrolalbleColor, m_EnemyColor;
	Color m_AllyExtraColor; // the selection of an own ship, and a finished salvage
	UnitControl *m_UnitControl = nullptr;

	void Init(UnitControl *unitControl);
	bool GetScreenOut() const { return m_ScreenOut; }
	bool IsShown() const { return m_IsInit && m_Group->GetAlpha() > 0; }

	// --- Making way for other plates. Places are on the follow layer.
	bool HasPlate() const { return IsShown() && !m_IsEnduce && !m_ScreenOut; }
	Rect GetPlateArea(bool withName) const; // as it lies when it is not lifted
	std::pair<Vec2, Vec2> GetHull() const;  // from bow to stern
	bool IsBelow() const { return m_IsBelow; }
	void MakeWay(float lift, bool isBelow);
	bool IsNamed() const { return m_IsNamed; }
	void ShowName(bool isNamed);

	// --- Likewise for marks at the edge
	bool HasMark() const { return IsShown() && m_ScreenOut; }
	float GetMarkWay() const { return m_MarkWay; } // along the frame, when it is not moved
	float GetMarkShift() const { return m_MarkShift; }
	void ShiftMark(float shift);

private:
	void InitEdgeMark(Color side, Color selection);
	void InitInfo(Color side, Color selection);
	void InitEnduce();

	void Follow() override;
	void FollowInfo();
	void FollowEnduce();
	Vec2 Place(CanvasGroup &variant);
	void FitToHull(Vec2 place);
	void ScalePlate(float scale);
	void ShowHealth();
	void ShowMarks(bool selected);
	void ShowProgress();

	bool m_IsEnduce = false;
	bool m_ScreenOut = false;
	float m_MarkWay = 0, m_MarkShift = 0;
	Handle<CanvasGroup> m_ScreenEdgeGroup;
	Handle<Image> m_ScreenEdgeSelect;

	// --- Name and health
	Obj m_SelectButton;
	Vec2 m_SelectSize{0}; // as it is laid out
	Handle<CanvasGroup> m_InfoGroup, m_InfoSelect, m_InfoFleetModeGroup, m_InfoFleetLeaderGroup;
	Handle<CanvasGroup> m_Flood, m_Fire, m_Torpedo, m_MainGun;
	Handle<Image> m_Value, m_Remove; // the second trails behind, to show what was just lost
	Handle<CanvasGroup> m_NameGroup;
	float m_NameWidth = 0, m_NameScale = 1;
	float m_Scale = 1;
	float m_PlateRest = 0, m_Lift = 0;
	bool m_IsNamed = true, m_IsBelow = false;
	int m_Health = -1;
	float m_TrailFrom = 0;
	float m_HoldUntil = 0; // game time
	float m_ShrinkLeft = 0;

	// --- Salvage
	Handle<CanvasGroup> m_EnduceGroup;
	Handle<Image> m_EnduceProgress;
	Handle<Text> m_EnduceProgressValue;
	int m_Progress = -1;
};
