#pragma once
// The battle's camera. The player pans over the sea, follows a ship, or leaves it to the command view or to the
// automation; when the battle is decided it plays the closing shots. It also keeps the selected unit, turns taps
// into orders, and tells the panels where in the picture something lies. All its moves take real time.
//
// Declared here once and written in one file a concern: util_control_camera, camera_steering, camera_views.
#include "battle/control/camera_company.h"
#include "battle/control/camera_framing.h"
#include "battle/units/battle_space.h"
#include "core/records/enums.h"

namespace engine {
class Camera;
}
class CameraAutomation;
class Manager_Game;
class UnitControl;
class UnitControl_Ship;
struct ResultInfo;

class UtilControl_Camera : public OwnsItsRoutines { // they run on the controller, whose it is
public:
	enum class ViewOutType { None, Rate, Fixed }; // what ViewPoint makes of points outside the picture
	enum class EndPlayMode { None, AbandonMission, WinLose };

	Handle<Camera> m_Camera;
	Obj m_Cam;
	float m_CamFov = 0;
	Vec3 m_CamPos{0}, m_CamForward{0}, m_CamUp{0};
	std::vector<Handle<UnitControl_Ship>> allyShip, enemyShip; // without those that have left the battle

	// --- The rig: a pivot on the sea, a turn, a tilt, and the distance.
	Obj m_CamRoot, m_CamX, m_CamY, m_CamZoom;
	float m_ExploreStandardZoom = 220, m_ExpoloreMinZoom = 100, m_ExploreMaxZoom = 300, m_ExploreUp = 15;
	float m_PanningStandardZoom = 2000, m_PanningMinZoom = 500, m_PanningMaxZoom = 5000;
	Vec4 m_PanningArea{-460, -480, 460, 480}; // least x and z, greatest x and z
	bool m_PanningModeLock = false;

	bool doubleTabSelectCancle = false; // a second tap in quick succession drops the selection
	ViewOutType m_ViewOutType = ViewOutType::Rate;
	CamModePlayType m_CamModePlayType = CamModePlayType::Panning; // as chosen; following a ship goes before it

	// --- How far the battle is, for the camera
	CamModeGameSequence m_CamModeReady = CamModeGameSequence::Ready;
	CamModeGameSequence m_CamModeGameSequence = CamModeGameSequence::Ready; // Ready also while paused
	CamModeGameSequence m_CamModeEnd = CamModeGameSequence::Ready;
	EndPlayMode m_EndPlayMode = EndPlayMode::None;
	int m_EndWinLoseSequence = -1;

	UtilControl_Camera(Manager_Game &game, Handle<Camera> mainCam);
	UtilControl_Camera(const UtilControl_Camera &) = delete;
	~UtilControl_Camera();

	void Step(); // once a frame, after the ships have moved

	// --- The play type
	void SetCamModePlayType(CamModePlayType type, bool save = false);
	CamModePlayType GetCamModePlayType() const;
	bool CamModePlayTypeCheck(CamModePlayType type);
	void PanningModeLock(bool isLock) { m_PanningModeLock = isLock; }
	void SetCamRootPoint(Vec3 pos) { m_CamRoot->SetPosition(pos); }
	Vec3 GetCamRootPoint() const { return m_CamRoot->GetPosition(); }
	void ReturnToFleet(); // the free camera glides back over the player's fleet and stays with it
	CamModeGameSequence GetCamModeEnd() const { return m_CamModeEnd; }

	// --- The selected unit and the followed ship. Choosing the same one again lets go of it.
	Ref<UnitControl> GetSelectUnit_Main();
	void SetSelectUnit_Main(const Ref<UnitControl> &main);
	void SetDeselectUnit_Main();
	Handle<UnitControl_Ship> GetExploreModeTarget();
	void SetExploreModeTarget(Handle<UnitControl_Ship> shipControl);
	void SetManualModePoint(Vec3 inputPos); // a tap on the battlefield

	// --- Between the world and the picture
	void SetCamTransformInfo();
	Vec3 GetInputSurfacePoint(Vec3 input) const;
	bool ViewCheck(Vec3 pos) const;
	Vec3 ViewPoint(Vec3 pos) const; // -1 and 1 are the picture's edges

	// --- Framing
	void CollectShipsInPlay(); // their bows and sterns, into m_SelectTargetPoints
	void Collect(const UnitControl_Ship &ship);
	PositionAndRotation Frame(float pitch, float yaw) const; // of those points; where the camera stands when there are none
	std::vector<Vec3> m_SelectTargetPoints;

private:
	// A view of all ships in play, which glides anew whenever one of them has gone.
	struct Overview {
		EasedMove move;
		size_t lastPoints = SIZE_MAX;
	};

	void SetCam(float scaleFactor);
	void Refresh_Status();
	void ReadyUpdate();
	void PlayUpdate();
	void ShowPlayType();

	// --- camera_steering.cpp
	void ExploreModeUpdate();
	void Follow(const UnitControl_Ship &ship);
	void PanningModeUpdate();
	void EnterPanning();
	Handle<UnitControl_Ship> ChooseCompany();
	void MovePivot(Vec3 way);
	void Pan(Vec3 point, Vec3 drag);
	void Zoom(float &distance, float byPinch, float byWheel, float least, float most);
	void TakeTap();
	Routine TapUnlessDoubled(Vec3 inputPos);
	void Tap(Vec3 inputPos);

	// --- camera_views.cpp
	bool ShowOverview(Overview &view, float pitch);
	void PaddingModeUpdate();
	void CasualModeUpdate();
	void EndUpdate();
	void BeginEnd();
	void WinLoseModeUpdate();
	void SetEndWinLose();
	void FrameUnit(const UnitControl *unit, float seconds);
	void KeepFocus();
	void AbandonMissionModeUpdate();

	Manager_Game &m_Game;
	Obj m_Listener;
	uint32_t m_PlayMask = 0;
	Vec2 fovTan{1}; // of half the field of view, across and up
	Vec3 zoomVec{0};

	Ref<UnitControl> selectUnit_Main;
	float inputSkipTime = 0; // until when a second tap cancels the first

	Handle<UnitControl_Ship> m_ExploreModeTarget;
	float rotX = 0, rotY = 0, exploreZoom = 0;

	bool m_Panning = false;
	CamModePlayType lastModeType = CamModePlayType::None;
	float manualZoom = 0;
	EasedMove m_PanningEntry;
	CameraCompany m_Company;

	Overview m_Command, m_Casual;
	std::unique_ptr<CameraAutomation> m_Automation;

	Ref<ResultInfo> m_LastEvent;
	Obj m_FocusOrigin;
	float m_Pitch = 0, m_Yaw = 0;
	EasedMove m_EndMove;
};
