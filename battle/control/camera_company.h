#pragma once
// Whom the free camera sails along with until the player drags it: the ship that he was looking at, else his fleet.
// It tells the way to make and not the place to be at, so that whoever has moved the camera aside finds it still there.
#include "core/game.h"

class LegionUnitGroupInfo;
class UnitControl_Ship;

class CameraCompany {
public:
	// `area`: where the camera may go, by its least x and z and its greatest.
	CameraCompany(Ref<LegionUnitGroupInfo> fleet, Vec4 area);

	// `sight`: how far from the pivot a ship is still well in the picture.
	void Join(Handle<UnitControl_Ship> ship, float sight); // none: the fleet
	void JoinFrom(Vec3 pivot, float sight);                // the fleet, from somewhere else
	void Leave() { m_IsJoined = false; }
	Vec3 GetPoint() const { return m_Point; }
	Vec3 SailAlong(float sight); // the way to make in this frame

	static bool IsSeen(const UnitControl_Ship *ship);

private:
	Vec3 FindPoint(float sight);
	Vec3 FindCompany(float sight);

	Ref<LegionUnitGroupInfo> m_Fleet; // none in a battle that the player only watches
	Vec4 m_Area;
	Handle<UnitControl_Ship> m_Ship; // none: the middle of the fleet
	Vec3 m_Point{0};                 // where the company was in the last frame
	Vec3 m_WayLeft{0};
	std::vector<Handle<UnitControl_Ship>> m_Seen; // kept for its memory
	bool m_IsJoined = false;
};
