#pragma once
// The camera left to itself. Like a broadcast it picks a new shot every few seconds, by weighted chance: rather the
// player's side, rather a damaged ship, rather one in action. The camera hangs under a rig that the shot moves, and
// wobbles a little there, as if held by hand.
#include "battle/control/camera_framing.h"

class LegionAircraftSquadronInfo;
class UnitControl_Ship;
class UtilControl_Camera;

class CameraAutomation {
public:
	explicit CameraAutomation(UtilControl_Camera &camera);
	void Step(bool isChosen); // once a frame while the battle is fought

	// What it films. It never goes over to aircraft by itself.
	CamModeFocusType m_AutomationModeFocus = CamModeFocusType::ShipFocus;

	// A place by its weight, and not the last one while another has any; -1 when all are 0.
	static int Select(std::span<const float> weights, int lastSelectNum);

private:
	// How the rig moves from `start` to `end`, which are in the ship's space while it travels with her.
	enum class Motion { Still, Glide, GlideAndTurn };
	struct Shot {
		Motion motion = Motion::Still;
		PositionAndRotation start, end;
		bool isFraming = false; // of ships from afar
		Obj facing;             // what it keeps looking at
		float length = 0, left = 0;
	};

	// --- Choosing
	void NextShot();
	bool ShowsAnyShip(float left);
	bool ShowsShip(const UnitControl_Ship &ship, float seconds);
	void SetAutomationCamMode();
	void FleetDrift(bool keepsHeight);
	void SetAutomationOther();
	void GroupShot();
	void Drift(float pitch, float yaw, float endPitch);
	void ShipShot();
	void CloseShot();
	void HighShot();
	void TrackingShot();
	void TargetShot();
	void OverTheShoulder(Obj target, bool wide);

	// --- Setting the rig up
	Vec3 Offset(Vec2 across, Vec2 up, Vec2 along) const; // drawn in beams, beams and lengths
	Vec3 FromPose(const UnitControl_Ship &ship, float secondsAhead, Vec3 offset);
	Vec3 FromPose(float secondsAhead, Vec3 offset); // of the shot's ship
	void TravelWithShip();
	void StayNear(Vec3 place);
	void Glide(Vec3 start, Vec3 end);
	void Last(float least, float most);

	// --- Playing
	void AutomationModeShipFocus();
	void MoveRig(float left);
	void AutomationModeCamShake();
	void AutomationModePlaneFocus();
	LegionAircraftSquadronInfo *NextSquadron() const;

	UtilControl_Camera &m_Camera;
	Obj m_CamAutoPaddingMode; // the rig
	Obj m_PredictionPoint;
	Handle<UnitControl_Ship> m_FocusShip;
	Shot m_Shot;
	int m_LegionType = 0, m_HealthType = 0, m_CategoryType = 0, m_SubCategoryType01 = 0; // the last choices
	std::vector<float> m_HealthFilterValue;
	LegionAircraftSquadronInfo *m_Squadron = nullptr;
	float m_SquadronIdle = 0; // seconds since it lost its target or its members
	EasedMove m_Wobble;
	PositionAndRotation m_WobbleEnd;
};
