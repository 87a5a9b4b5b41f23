#include "battle/control/camera_company.h"

#include "battle/control/legion_unit_group_info.h"
#include "battle/units/battle_space.h"
#include "battle/units/ship/unit_control_ship.h"

namespace {

constexpr float kCatchUp = 0.5f; // seconds in which most of the way to the company is made

Vec3 PlaceOf(const UnitControl_Ship &ship) { return Level(ship.m_UnitControl->GetCurrentPos()); }

} // namespace

CameraCompany::CameraCompany(Ref<LegionUnitGroupInfo> fleet, Vec4 area) : m_Fleet(std::move(fleet)), m_Area(area)
{
	if(!m_Fleet)
		return;
	m_Point = m_Fleet->m_GroupInfo->RootPoint;
	m_Seen.reserve(m_Fleet->m_Member.size());
}

bool CameraCompany::IsSeen(const UnitControl_Ship *ship)
{
	return ship && ship->m_SlotStatus == ShipSlotStatus::Play && ship->m_UnitControl->DetectCheck;
}

void CameraCompany::Join(Handle<UnitControl_Ship> ship, float sight)
{
	m_Ship = ship;
	m_Point = FindPoint(sight);
	m_WayLeft = kZero;
	m_IsJoined = true;
}

void CameraCompany::JoinFrom(Vec3 pivot, float sight)
{
	Join(nullptr, sight);
	m_WayLeft = m_Point - Level(pivot);
}

// A jump, as when a loss moves the middle, becomes a glide.
Vec3 CameraCompany::SailAlong(float sight)
{
	if(!m_IsJoined)
		return kZero;
	const Vec3 point = FindPoint(sight);
	m_WayLeft += point - std::exchange(m_Point, point);
	const Vec3 way = m_WayLeft * std::min(World::Get().Clock.RealDelta() / kCatchUp, 1.f);
	m_WayLeft -= way;
	return way;
}

// Beyond the area it waits for its company to come back.
Vec3 CameraCompany::FindPoint(float sight)
{
	const Vec3 company = FindCompany(sight);
	return {std::clamp(company.x, m_Area.x, m_Area.z), 0, std::clamp(company.z, m_Area.y, m_Area.w)};
}

// When the middle of the fleet is empty sea, the ship nearest to it becomes the company. With nobody left it stays.
Vec3 CameraCompany::FindCompany(float sight)
{
	if(IsSeen(m_Ship.get()))
		return PlaceOf(*m_Ship);
	m_Ship = nullptr;
	m_Seen.clear();
	Vec3 middle = kZero;
	for(const Handle<UnitControl_Ship> &ship : m_Fleet ? m_Fleet->m_Member : m_Seen)
		if(IsSeen(ship.get())) {
			m_Seen.push_back(ship);
			middle += PlaceOf(*ship);
		}
	if(m_Seen.empty())
		return m_Point;
	middle /= float(m_Seen.size());
	auto toMiddle = [middle](const UnitControl_Ship *ship) { return glm::distance(PlaceOf(*ship), middle); };
	const Handle<UnitControl_Ship> nearest = *std::ranges::min_element(m_Seen, {}, toMiddle);
	if(toMiddle(nearest.get()) <= sight)
		return middle;
	m_Ship = nearest;
	return PlaceOf(*m_Ship);
}
