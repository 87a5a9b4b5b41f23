#include "battle/control/camera_automation.h"

#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/prediction_status.h"
#include "battle/control/util_control_camera.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/ship/unit_control_ship.h"
#include "battle/units/weapons/weapon.h"
#include "engine/input/input.h"
#include "engine/core/layers.h"
#include "engine/physics/queries.h"

namespace {

enum Side { kAlly, kEnemy, kAllShips };
enum Category { kGroupShot, kTargetShot, kShipShot };
constexpr float kSideWeights[] = {70, 20, 10}, kCategoryWeights[] = {20, 40, 40}, kShipShotWeights[] = {1, 1, 1};

constexpr float kAhead = 2;        // seconds by which a shot waits for a ship where she will be
constexpr float kAfterSinking = 2; // that a shot stays with a ship that has sunk
constexpr float kAfterMission = 2; // that the camera stays with a squadron
constexpr float kAboutToFire = 3;  // that decide between her groups of guns
constexpr float kWorthWaiting = 5; // that a shot waits for the salvo
constexpr float kNear = 6;         // of her lengths, from which a ship is more than a speck
constexpr float kWellInside = 0.8f;

float Draw(float least, float most) { return EffectRandom().Range(least, most); }
int DrawVariant(int count) { return EffectRandom().Range(0, count); }
float SimilarPitch(float pitch) { return std::clamp(pitch + Draw(-10, 10), 15.f, 50.f); }

int SelectExcept(std::span<const float> weights, int excepted)
{
	auto weightOf = [&](int place) { return place == excepted ? 0 : weights[size_t(place)]; };
	float total = 0;
	for(int place = 0; place < int(weights.size()); place++)
		total += weightOf(place);
	float left = Draw(0, total);
	int chosen = -1;
	for(int place = 0; place < int(weights.size()) && left >= 0; place++)
		if(weightOf(place) > 0) {
			left -= weightOf(place);
			chosen = place;
		}
	return chosen;
}

} // namespace

CameraAutomation::CameraAutomation(UtilControl_Camera &camera)
    : m_Camera(camera), m_CamAutoPaddingMode(NewObject("CamAutoPaddingMode")), m_PredictionPoint(NewObject("CamView"))
{}

int CameraAutomation::Select(std::span<const float> weights, int lastSelectNum)
{
	const int another = SelectExcept(weights, lastSelectNum);
	return another >= 0 ? another : SelectExcept(weights, -1);
}

// --- Playing

void CameraAutomation::Step(bool isChosen)
{
	if(!isChosen) {
		m_Shot.left = 0;
		return;
	}
	if(Object &eye = *m_Camera.m_Cam; eye.GetParent() != m_CamAutoPaddingMode) {
		Place(*m_CamAutoPaddingMode, PoseOf(eye));
		eye.SetParent(m_CamAutoPaddingMode, false);
		m_Wobble = {};
	}
	if(m_AutomationModeFocus == CamModeFocusType::PlaneFocus)
		return AutomationModePlaneFocus();
	AutomationModeShipFocus();
	AutomationModeCamShake();
}

// Behind the leader of one of the player's squadrons, until that has nothing more to do or a tap asks for another.
void CameraAutomation::AutomationModePlaneFocus()
{
	const bool isBusy = m_Squadron && m_Squadron->Target && m_Squadron->GetLiveMember();
	m_SquadronIdle = isBusy ? 0 : m_SquadronIdle + World::Get().Clock.RealDelta();
	if(!m_Squadron || m_SquadronIdle > kAfterMission || input::PointerUp()) {
		m_Squadron = NextSquadron();
		m_SquadronIdle = 0;
	}
	if(m_Squadron)
		m_Squadron->Member[0]->CamTargetView(*m_CamAutoPaddingMode);
}

// The one in the air that comes after the squadron followed last; none while all are on deck.
LegionAircraftSquadronInfo *CameraAutomation::NextSquadron() const
{
	std::vector<LegionAircraftSquadronInfo *> flying;
	size_t next = 0;
	for(const UnitControl_Ship *ship : m_Camera.allyShip)
		for(LegionAircraftSquadronInfo *squadron : ship->m_SquadronInfo) {
			if(ship->m_UnitControl->UnitControlable && squadron->GetLiveMember())
				flying.push_back(squadron);
			if(squadron == m_Squadron)
				next = flying.size();
		}
	return flying.empty() ? nullptr : flying[next % flying.size()];
}

void CameraAutomation::AutomationModeShipFocus()
{
	if(m_FocusShip && m_FocusShip->m_SlotStatus == ShipSlotStatus::Destroy)
		m_Shot.left = std::min(m_Shot.left, kAfterSinking);
	if(m_Shot.left <= 0)
		NextShot();
	if(m_Shot.length == 0)
		return;
	m_Shot.left = std::max(m_Shot.left - World::Get().Clock.RealDelta(), 0.f);
	MoveRig(m_Shot.left / m_Shot.length);
}

// From the shot's start (1) to its end (0).
void CameraAutomation::MoveRig(float left)
{
	Object &rig = *m_CamAutoPaddingMode;
	const PositionAndRotation pose = Between(m_Shot.end, m_Shot.start, left);
	if(m_Shot.motion != Motion::Still)
		rig.SetLocalPosition(pose.Position);
	if(m_Shot.motion == Motion::GlideAndTurn)
		rig.SetLocalRotation(pose.Rotation);
	if(m_Shot.facing)
		rig.LookAt(m_Shot.facing->GetPosition());
}

// A camera on board stands firm.
void CameraAutomation::AutomationModeCamShake()
{
	Object &eye = *m_Camera.m_Cam;
	if(m_CamAutoPaddingMode->GetParent()) {
		m_Wobble = {};
		return eye.SetLocalPosition(kZero);
	}
	if(m_Wobble.IsOver()) {
		m_Wobble.Start(LocalPoseOf(eye), Draw(0.4f, 0.6f));
		m_WobbleEnd.Position = Vec3(Draw(-1, 1), Draw(-1, 1), 0) * Draw(2, 3) * 0.001f;
		m_WobbleEnd.Rotation = LookRotation(Vec3(0, 0, 1000) - m_WobbleEnd.Position);
	}
	PlaceLocally(eye, m_Wobble.Advance(m_WobbleEnd));
}

// --- Choosing

// A shot that found no target, or shows no ship, is drawn again in the next frame; the camera waits where it is.
void CameraAutomation::NextShot()
{
	Object &rig = *m_CamAutoPaddingMode;
	const PositionAndRotation last = PoseOf(rig);
	SetAutomationCamMode();
	if(m_Shot.length > 0 && (ShowsAnyShip(1) || ShowsAnyShip(0)))
		return MoveRig(1);
	m_Shot = {};
	rig.SetParent(nullptr);
	Place(rig, last);
}

// At the shot's start (1) or its end (0), if all ships keep their courses until then.
bool CameraAutomation::ShowsAnyShip(float left)
{
	MoveRig(left);
	const float seconds = m_CamAutoPaddingMode->GetParent() ? 0 : (1 - left) * m_Shot.length;
	if(m_FocusShip && m_Shot.facing == &m_FocusShip->GetObject())
		m_CamAutoPaddingMode->LookAt(FromPose(*m_FocusShip, seconds, kZero));
	auto isShown = [&](const UnitControl_Ship *ship) {
		return ship->m_SlotStatus == ShipSlotStatus::Play && ShowsShip(*ship, seconds);
	};
	return std::ranges::any_of(m_Camera.allyShip, isShown) || std::ranges::any_of(m_Camera.enemyShip, isShown);
}

// Her bow, bridge or stern is well in the picture, with no island before it; and near, unless she was framed from afar.
bool CameraAutomation::ShowsShip(const UnitControl_Ship &ship, float seconds)
{
	const Vec3 eye = m_CamAutoPaddingMode->GetPosition();
	const PredictionStatus &hull = *ship.m_PredictionStatus;
	for(const Vec3 part : {Vec3(0, 0, hull.m_Length / 2), Vec3(0, hull.m_Beam, 0), Vec3(0, 0, hull.m_Length / -2)}) {
		const Vec3 point = FromPose(ship, seconds, hull.m_BodyCenter + part);
		const Vec3 place = glm::abs(m_Camera.ViewPoint(point));
		const bool isNear = m_Shot.isFraming || glm::distance(eye, point) < kNear * hull.m_Length;
		if(isNear && std::max(place.x, place.y) < kWellInside && !RaycastSegment(eye, point, LayerBits({"Island"})))
			return true;
	}
	return false;
}

void CameraAutomation::SetAutomationCamMode()
{
	m_Shot = {};
	m_FocusShip = nullptr;
	m_CamAutoPaddingMode->SetParent(nullptr);
	m_LegionType = Select(kSideWeights, m_LegionType);
	if(m_LegionType == kAllShips)
		return FleetDrift(false);

	const auto &ships = m_LegionType == kAlly ? m_Camera.allyShip : m_Camera.enemyShip;
	m_HealthFilterValue.clear();
	for(const UnitControl_Ship *ship : ships)
		m_HealthFilterValue.push_back(ship->m_SlotStatus == ShipSlotStatus::Play ? 1 - ship->m_UnitControl->GetSurvivabilityPer()
		                                                                         : 0);
	m_HealthType = Select(m_HealthFilterValue, m_HealthType);
	if(m_HealthType < 0)
		return FleetDrift(true);
	m_FocusShip = ships[size_t(m_HealthType)];
	SetAutomationOther();
}

// A shot about one ship.
void CameraAutomation::SetAutomationOther()
{
	m_Camera.m_SelectTargetPoints.clear();
	m_Camera.Collect(*m_FocusShip);
	m_CategoryType = Select(kCategoryWeights, m_CategoryType);
	if(m_CategoryType == kGroupShot)
		GroupShot();
	else if(m_CategoryType == kTargetShot)
		TargetShot();
	else
		ShipShot();
}

void CameraAutomation::FleetDrift(bool keepsHeight)
{
	m_Camera.CollectShipsInPlay();
	const float pitch = Draw(15, 50);
	Drift(pitch, Draw(0, 360), keepsHeight ? SimilarPitch(pitch) : Draw(15, 50));
}

// From behind a ship towards those who are about to fire at her, or along her heading.
void CameraAutomation::GroupShot()
{
	const PredictionStatus &course = *m_FocusShip->m_PredictionStatus;
	Vec3 towards = kZero;
	for(const UnitControl_Ship *other : m_LegionType == kAlly ? m_Camera.enemyShip : m_Camera.allyShip)
		if(other->m_SlotStatus == ShipSlotStatus::Play && other->MainGunTargetCheck(*m_FocusShip)) {
			m_Camera.Collect(*other);
			towards += other->m_PredictionStatus->BodyCenterWorld() - course.BodyCenterWorld();
		}
	if(towards == kZero)
		towards = course.m_Forward;
	const float pitch = Draw(10, 50);
	Drift(pitch, std::atan2(towards.x, towards.z) * kRadToDeg + Draw(-20, 20), SimilarPitch(pitch));
}

// Between two framings of what was collected.
void CameraAutomation::Drift(float pitch, float yaw, float endPitch)
{
	m_Shot.motion = Motion::GlideAndTurn;
	m_Shot.isFraming = true;
	m_Shot.start = m_Camera.Frame(pitch, yaw);
	m_Shot.end = m_Camera.Frame(endPitch, yaw + Draw(-20, 20));
	Last(4, 6);
}

void CameraAutomation::ShipShot()
{
	m_SubCategoryType01 = Select(kShipShotWeights, m_SubCategoryType01);
	m_Shot.facing = &m_FocusShip->GetObject();
	if(m_SubCategoryType01 == 0)
		CloseShot();
	else if(m_SubCategoryType01 == 1)
		HighShot();
	else
		TrackingShot();
}

void CameraAutomation::CloseShot()
{
	Object &rig = *m_CamAutoPaddingMode;
	const Object &ship = m_FocusShip->GetObject();
	auto offAhead = [this](float seconds) { return FromPose(seconds, Offset({-3, 3}, {1, 3}, {1, 3})); };
	switch(const int variant = DrawVariant(6)) {
	case 0: { // from on board
		const Vec3 offset = Offset({-2, 2}, {1, 2}, {-2, 2});
		StayNear(ship.ToWorld(offset));
		rig.SetRotation(LookRotation(ship.DirectionToWorld(-offset)));
		TravelWithShip();
		m_Shot.facing = nullptr;
		break;
	}
	case 1:
	case 2: // from ahead of her to astern, turning after her or not
		TravelWithShip();
		Glide(Offset({-2, 2}, {1, 2}, {1, 3}), Offset({-2, 2}, {1, 2}, {-3, -1}));
		rig.LookAt(ship.GetPosition());
		if(variant == 2)
			m_Shot.facing = nullptr;
		break;
	case 3: // she passes by
		rig.SetPosition(FromPose(kAhead, Offset({-3, 3}, {1, 3}, {-3, 3})));
		break;
	case 4: // she sails into the picture
		StayNear(FromPose(0, Offset({-3, 3}, {2, 3}, {-2, -1})));
		rig.LookAt(offAhead(kAhead));
		m_Shot.facing = nullptr;
		break;
	default:
		Glide(offAhead(kAhead), offAhead(0));
	}
	Last(4, 6);
}

void CameraAutomation::HighShot()
{
	const float yaw = Draw(0, 360);
	const PositionAndRotation framing = m_Camera.Frame(Draw(45, 80), yaw);
	Place(*m_CamAutoPaddingMode, framing);
	m_Shot.isFraming = true;
	const int variant = DrawVariant(3);
	if(variant == 0) {
		TravelWithShip();
		m_Shot.facing = nullptr;
	} else if(variant == 2)
		Glide(framing.Position, m_Camera.Frame(Draw(45, 80), yaw + Draw(-20, 20)).Position);
	Last(6, 8);
}

void CameraAutomation::TrackingShot()
{
	Glide(FromPose(kAhead, Offset({-3, 3}, {2, 3.5f}, {1, 3})), FromPose(0, Offset({-3, 3}, {1, 3}, {1, 3})));
	Last(4, 6);
}

// At whom she is after, or at whom her guns are about to fire.
void CameraAutomation::TargetShot()
{
	constexpr int kPursued = 0, kAimedAt = 2;
	const UnitControl_Weapon *guns = m_FocusShip->MainGunAimWeapon(nullptr, kAboutToFire);
	const bool firesSoon = guns && guns->m_Turrets[0].m_ReloadTime - GameTime() < kWorthWaiting;
	const UnitControl *targets[] = {m_FocusShip->m_UC_AI->m_Target_UC, nullptr, firesSoon ? guns->m_Target_UC : nullptr};
	const float weights[] = {float(targets[kPursued] != nullptr), 0, float(targets[kAimedAt] != nullptr)};
	m_SubCategoryType01 = Select(weights, m_SubCategoryType01);
	if(m_SubCategoryType01 < 0)
		return;
	OverTheShoulder(targets[m_SubCategoryType01]->GetTransform(), m_SubCategoryType01 == kPursued);
	if(m_SubCategoryType01 == kPursued)
		Last(4, 6);
	else
		Last(7, 8);
}

// The rig stands on the ship's far side from the target: on board in the first three variants, else in the water.
void CameraAutomation::OverTheShoulder(Obj target, bool wide)
{
	Object &rig = *m_CamAutoPaddingMode;
	const int variant = DrawVariant(6);
	const Vec3 bearing = m_FocusShip->GetObject().ToLocal(target->GetPosition());
	Vec3 start = wide && variant == 0 ? Offset({0.7f, 2}, {1, 3}, {0, 1.5f}) : Offset({0.7f, 1.2f}, {1, 3}, {0, 1});
	start *= Vec3(-Sign(bearing.x), 1, -Sign(bearing.z));
	const Vec3 end = start * Vec3(Draw(0.8f, 1.2f), Draw(0.8f, 1.2f), -Draw(0, 1));

	if(variant < 3)
		TravelWithShip();
	if(variant == 0 || variant == 3)
		StayNear(FromPose(variant == 0 ? 0 : kAhead, start));
	else if(variant < 3)
		Glide(start, end);
	else if(variant == 4)
		rig.SetPosition(FromPose(kAhead, start));
	else
		Glide(FromPose(kAhead, start), FromPose(0, end));
	rig.LookAt(target->GetPosition());
	m_Shot.facing = variant == 2 || variant == 4 ? nullptr : target;
}

// --- Setting the rig up

Vec3 CameraAutomation::Offset(Vec2 across, Vec2 up, Vec2 along) const
{
	const O_HullSpec &hull = m_FocusShip->m_SpecStatus->Hull;
	return {hull.Beam * Draw(across.x, across.y), hull.Beam * Draw(up.x, up.y), hull.Length * Draw(along.x, along.y)};
}

Vec3 CameraAutomation::FromPose(const UnitControl_Ship &ship, float secondsAhead, Vec3 offset)
{
	ship.m_PredictionStatus->TimePrediction(*m_PredictionPoint, secondsAhead);
	return m_PredictionPoint->ToWorld(offset);
}

Vec3 CameraAutomation::FromPose(float secondsAhead, Vec3 offset) { return FromPose(*m_FocusShip, secondsAhead, offset); }

void CameraAutomation::TravelWithShip() { m_CamAutoPaddingMode->SetParent(&m_FocusShip->GetObject()); }

// The rig stays where the last shot left it, unless nothing of the ship would be seen from there.
void CameraAutomation::StayNear(Vec3 place)
{
	if(glm::distance(m_CamAutoPaddingMode->GetPosition(), place) > m_FocusShip->m_SpecStatus->Hull.Length)
		m_CamAutoPaddingMode->SetPosition(place);
}

void CameraAutomation::Glide(Vec3 start, Vec3 end)
{
	m_Shot.motion = Motion::Glide;
	m_Shot.start.Position = start;
	m_Shot.end.Position = end;
	m_CamAutoPaddingMode->SetLocalPosition(start);
}

void CameraAutomation::Last(float least, float most) { m_Shot.left = m_Shot.length = Draw(least, most); }
