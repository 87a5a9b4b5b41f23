// A unit's set-up: her place in the battle, her body and what rays meet of it, flags, viewpoints and effects.
#include "battle/units/ship/unit_control_ship.h"

#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/effects/effect_control_condition.h"
#include "battle/effects/effect_control_smoke.h"
#include "battle/effects/effect_control_wake.h"
#include "battle/effects/sunk_control.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/ship/ship_lookout.h"
#include "core/kit/manager_bundle_data.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/draw/renderer.h"
#include "engine/physics/navigation.h"
#include "engine/physics/volume.h"
#include "specs/calculate_ship.h"

// Gives a unit her state through one of three Init overloads: a playing unit with a body, an empty
// slot, or a ship lost earlier. The full one runs in a fixed order, since the record decides the
// unit type, the type decides how the body is built, and the prediction, weapons and effects then
// take their values from that body. The root is what moves and turns; model, hull capsule and
// viewpoints are all placed relative to it.
COMPONENT(UnitControl_Ship, m_EmergencyTurn, m_ViewLog)

namespace {

// A ship turns about a point near her bow: this share of her length ahead of her middle.
constexpr float kPivotAhead = 0.4f;

float BattleScale() { return Manager_Game::Instance()->ScaleFactor(); }

// Rays know a unit by her root, so the volumes of a model are moved there.
template<class Shape, class Resize>
void MoveVolumesToRoot(UnitControl_Ship &unit, Resize resize)
{
	// One factor serves all three axes, so the body must be scaled evenly. Scaling the centre is
	// enough to carry it over to the root, because SetUnitBody has just cleared the body's
	// position and rotation.
	const float scale = unit.m_UnitBody->GetLocalScale().x;
	for(const Handle<Shape> &own : unit.m_UnitBody->GetAll<Shape>()) {
		const Handle<Shape> moved = unit.m_ThisT->Add<Shape>();
		moved->center = own->center * scale;
		resize(*moved, *own, scale);
		// Left enabled, it would lie in the same place as its copy, and a ray could meet both.
		own->SetEnabled(false);
		unit.m_HitVolumes.push_back(moved);
	}
}

// Somewhere off the bow or the stern, looking at her.
PositionAndRotation AnyViewpoint()
{
	Vec3 point{random::Range(20.f, 30.f), random::Range(5.f, 15.f), random::Range(30.f, 50.f)};
	point.x *= Sign(float(random::Range(-1, 1)));
	point.z *= Sign(float(random::Range(-1, 1)));
	point *= BattleScale();
	// The point is relative to the root, so the way back to the origin is its negative.
	return {point, LookRotation(-point)};
}

std::string FlagModel(const Records<CamouflageStatus> &flags, const std::string &index)
{
	// An unknown index gives an empty name, at which SetFlag hoists nothing.
	const Ref<CamouflageStatus> &flag = FindIndex(flags, index);
	return flag ? flag->ShipResourceIndex : "";
}

} // namespace

void UnitControl_Ship::Init(Legion legion, int legionGroup, int num, Vec3 formationPoint, Vec3 formationForward,
                            Ref<O_CalculateShip> calculateShip, Obj unitBody)
{
	TakeSlot(legion, legionGroup, num, ShipSlotStatus::Play);
	SetStatus(std::move(calculateShip));
	m_ThisT->SetLocalPosition(formationPoint);
	m_ThisT->SetRotation(LookRotation(formationForward));
	SetUnitBody(unitBody);

	const O_HullSpec &hull = m_SpecStatus->Hull;
	// Must follow SetUnitBody: for a ship that call moves the body astern of the root, and the
	// shifted position is what is handed over here.
	m_PredictionStatus = std::make_shared<PredictionStatus>(m_ThisT, m_UnitBody->GetLocalPosition(), hull.Length, hull.Beam, 0.f,
	                                                        0.f, 0.f, hull.RudderSpeed, hull.Maneuverability);
	m_Lookout = std::make_shared<ShipLookout>();
	m_UnitControl = std::make_shared<UnitControl>(*this, hull.Survivability);
	SetWeapon();
	SetEffect();
	m_IsInit = true;
}

// The record, the status and the control are blank objects rather than null. m_IsInit stays false,
// which tells this slot from the other two kinds.
void UnitControl_Ship::Init(Legion legion, int legionGroup, int num)
{
	TakeSlot(legion, legionGroup, num, ShipSlotStatus::Empty);
	m_UnitType = UnitType::None;
	m_CalculateShip = std::make_shared<O_CalculateShip>();
	m_SpecStatus = std::make_shared<O_ShipSpecStatus>();
	m_UnitControl = std::make_shared<UnitControl>(*this, 0);
	m_ThisT->SetActive(false);
}

// She has her record and status but no body, prediction or lookout. Code that walks over units has
// to check m_SlotStatus before it touches those, as ShipLookout::ListFriends does.
void UnitControl_Ship::Init(Legion legion, int legionGroup, int num, Ref<O_CalculateShip> calculateShip)
{
	TakeSlot(legion, legionGroup, num, ShipSlotStatus::Destroy);
	SetStatus(std::move(calculateShip));
	m_UnitControl = std::make_shared<UnitControl>(*this, 0);
	m_IsInit = true;
}

void UnitControl_Ship::TakeSlot(Legion legion, int legionGroup, int num, ShipSlotStatus slotStatus)
{
	m_ThisT = &GetObject();
	m_Legion = legion;
	m_LegionGroup = legionGroup;
	m_Number = num;
	m_SlotStatus = slotStatus;
}

void UnitControl_Ship::SetStatus(Ref<O_CalculateShip> calculateShip)
{
	m_CalculateShip = std::move(calculateShip);
	// Read through the member, for the parameter is empty after the move.
	m_SpecStatus = m_CalculateShip->m_ShipSpecStatus;
	m_ThisT->SetName(m_SpecStatus->Name);
	m_MainCategory = m_SpecStatus->GetCategory();
	m_UnitType = m_SpecStatus->GetUnitType();
	m_UC_AI = std::make_shared<UnitControl_AI>();
}

// --- Her body.

void UnitControl_Ship::SetUnitBody(Obj unitBody)
{
	m_UnitBody = unitBody;
	m_UnitBody->SetParent(m_ThisT);
	// The pose is cleared after the change of parent, so that it counts from the root. The scale
	// is left alone: MoveVolumesToRoot still reads it.
	m_UnitBody->SetLocalPosition(kZero);
	m_UnitBody->SetLocalEuler(kZero);
	if(m_UnitType == UnitType::Extra)
		SetExtraBody();
	else if(m_UnitType == UnitType::Ship)
		SetShipBody();
}

void UnitControl_Ship::SetExtraBody()
{
	MoveVolumesToRoot<BoxVolume>(*this,
	                             [](BoxVolume &moved, const BoxVolume &own, float scale) { moved.size = own.size * scale; });
	MoveVolumesToRoot<SphereVolume>(
	        *this, [](SphereVolume &moved, const SphereVolume &own, float scale) { moved.radius = own.radius * scale; });
	MoveVolumesToRoot<CapsuleVolume>(*this, [](CapsuleVolume &moved, const CapsuleVolume &own, float scale) {
		moved.radius = own.radius * scale;
		moved.height = own.height * scale;
		// A direction, not a length, so it takes no scale.
		moved.axis = own.axis;
	});
}

void UnitControl_Ship::SetShipBody()
{
	const Bounds mesh = m_UnitBody->Get<MeshRenderer>()->GetMesh()->GetBounds();
	m_UnitBodyBounds = {mesh.center * BattleScale(), mesh.extents * BattleScale()};
	const Vec3 size = m_UnitBodyBounds.Size();
	// Move turns the root, so shifting the body astern is what puts the pivot forward. A hull 200
	// long sits 80 back, which leaves the root 20 short of the bow if the mesh is centred.
	m_UnitBody->SetLocalPosition({0, 0, -kPivotAhead * size.z});

	const Handle<CapsuleVolume> hull = m_ThisT->Add<CapsuleVolume>();
	hull->axis = Axis::Z;
	hull->height = size.z;
	hull->radius = 0.5f * size.x;
	// The capsule belongs to the root and needs the same shift as the body. With a beam of 20 the
	// radius is 10 and the centre lies at 5, so it reaches from 5 below the root to 15 above.
	hull->center = {0, 0.5f * hull->radius, -kPivotAhead * size.z};
	m_HitVolumes.push_back(hull);

	if(const Ref<PossessionShip> &owned = m_CalculateShip->m_PossessionShip) {
		SetFlag("Signal", FlagModel(Tables().SignalStatusList, owned->EquipSignal));
		SetFlag("Flag", FlagModel(Tables().FlagStatusList, owned->EquipFlag));
	}
	SetAutoCamPoint();
	SetModule(ModuleType::Engine, m_UnitBody);
	Manager_Game::Instance()->SetShipWidthStandard(size.x);
}

// Hoists the pieces of a flag's model, each at its own place of the holder.
void UnitControl_Ship::SetFlag(const char *type, const std::string &model)
{
	const Obj holder = m_UnitBody->TryFind(type);
	if(model.empty() || !holder)
		return;
	const Obj origin = Manager_BundleData::Instance()->GetGameObject("object_signalflag", model);
	if(!origin)
		return;
	const Obj flag = Clone(origin);
	// Listed before the loop, which takes the pieces away from the flag one by one.
	const std::vector<Obj> pieces = flag->Children();
	flag->SetParent(m_UnitBody); // what makes its pieces wave
	for(size_t i = 0; i < pieces.size(); i++) {
		const Obj &piece = pieces[i];
		// Places count from 1: the first piece goes to Pos1. A piece without a place is destroyed,
		// or it would hang loose under the body.
		const Obj place = holder->TryFind("Pos" + std::to_string(i + 1));
		if(!place) {
			Destroy(piece);
			continue;
		}
		piece->SetParent(place);
		piece->SetLocalPosition(kZero);
		piece->SetLocalEuler({90, 0, 0});
		piece->SetLocalScale({1, 2, 1});
	}
	holder->SetActive(true);
}

void UnitControl_Ship::SetAutoCamPoint()
{
	// Needs the body's final position, so it runs after SetShipBody has shifted it. Only direct
	// children with the tag count.
	for(const Obj &child : m_UnitBody->Children())
		if(child->Tag == "MainCamera")
			m_AutoCamPoint.push_back(
			        {m_UnitBody->GetLocalPosition() + child->GetLocalPosition() * BattleScale(), child->GetLocalRotation()});
	if(m_AutoCamPoint.empty())
		m_AutoCamPoint = {AnyViewpoint(), AnyViewpoint(), AnyViewpoint()};
}

PositionAndRotation UnitControl_Ship::GetAutoCamPoint() const
{
	return Nearest(m_AutoCamPoint, EffectRandom().Range(0, int(m_AutoCamPoint.size())));
}

void UnitControl_Ship::SetUnitBodyDestroy(Obj unitBodyDestroy)
{
	if(!unitBodyDestroy)
		return;
	m_UnitBodyDestroy = unitBodyDestroy;
	m_UnitBodyDestroy->SetParent(m_ThisT);
	// Takes over the body's present pose, so the body has to be set up first. Without a wreck
	// m_UnitBodyDestroy stays empty.
	m_UnitBodyDestroy->SetPose(m_UnitBody->GetPosition(), m_UnitBody->GetRotation());
	m_UnitBodyDestroy->SetActive(false);
}

// --- What she carries.

void UnitControl_Ship::SetWeapon()
{
	if(m_UnitType == UnitType::Ship)
		SetWeapon_Ship(m_UnitBody);
	else if(m_SpecStatus->Index == "BB_Medusa_002") // a ship that stands on a base
		SetWeapon_Ship(m_UnitBody->Find("ShipPosition")->GetChild(0));
	else
		SetWeapon_Extra(m_UnitBody);
}

// Nodes of the template that this unit won't use are destroyed, and their handles stay empty.
// Whoever uses one checks it first, as BodyBalance does with the wake. Outside casual mode a unit
// that is no ship still gets her condition effects.
void UnitControl_Ship::SetEffect()
{
	const bool shown = !Manager_Game::Instance()->m_EditControl.m_CasualMode;
	if(shown && m_UnitType == UnitType::Ship) {
		m_EC_Smoke = Find<EffectControl_Smoke>("FunnelSmoke");
		m_EC_Smoke->Init(*this);
		m_EC_Wake = Find<EffectControl_Wake>("ShipWake");
		m_EC_Wake->Init(*this);
	} else {
		Destroy(Find("FunnelSmoke"));
		Destroy(Find("ShipWake"));
	}
	if(!shown) {
		Destroy(Find("Condition"));
		return;
	}
	m_EC_Condition = Find<EffectControl_Condition>("Condition");
	m_EC_Condition->Init(*this);
	m_SunkControl = m_UnitBody->Get<SunkControl>();
	if(m_SunkControl)
		m_SunkControl->Init(*this);
}

// Call it after Init, which sets the root and the unit type. The second agent gets a child object
// of its own, apart from the one on the root.
void UnitControl_Ship::SetNavMeshAgent()
{
	if(m_UnitType != UnitType::Ship)
		return;
	m_PathMain = m_ThisT->Add<NavigationAgent>();
	m_PathSub = NewObject("PathSub", m_ThisT)->Add<NavigationAgent>();
}
