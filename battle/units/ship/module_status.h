#pragma once
// What a hit can break on a ship, and what goes on hurting her afterwards. Both records only compare readings
// of the game's clock, so an idle one costs nothing.

#include "battle/units/battle_space.h"
#include "core/records/enums.h"
#include "engine/draw/bounds.h"

class UnitControl;

// A turret, a torpedo mount or the engine room.
struct ModuleStatus {
	Obj Root;
	ModuleType Type = ModuleType::MainGun;
	float Repair = 0, RepairInterval = 0;
	float Reload = 0, ReloadInterval = 0;
	// Where it can be struck, in its node's space. Only a ray inside the struck ship asks, so the world knows nothing of them.
	std::vector<Bounds> Boxes;

	ModuleStatus(Obj root, ModuleType type) : Root(root), Type(type) {}
	bool HitModuleCheck(const Object *checkModule) const { return Root == checkModule; }

	void SetModuleBreak(float damageControlPerSec);
	float GetRepair() const { return Repair; }
	float GeLastRepair_Float() const { return Repair - GameTime(); }
	int GeLastRepair_Int() const;
	float GetLastRepairRate() const; // the share still to go
	bool RepairEndCheck() const { return Repair < GameTime(); }

	void SetReload(float reload);
	float GetReload() const { return Reload; }
	float GetLastReload_Float() const { return Reload - GameTime(); }
	int GetLastReload_Int() const;
	float GetReloadRate() const; // the share still to go
	bool ReloadEndCheck() const { return Reload < GameTime(); }
};

// Where a ray inside a ship met one of her modules.
struct ModuleHit {
	int moduleNum = -1;
	Vec3 point{0}, normal{0};
	explicit operator bool() const { return moduleNum >= 0; }
};

// A fire, a flooding, or the notice of a broken weapon. Starting it again replaces the one that runs.
struct DebuffStatus {
	::UnitControl *UnitControl = nullptr; // who caused it
	DebuffType Type;
	int Stack = 0;
	float EndTime = 0;  // 0 while it does not run
	float Interval = 0; // when the next tick is due
	int DamageOrigin = 0, Damage = 0;
	float Effect = 0; // of a flooding: the percentage of her top speed that the ship keeps

	explicit DebuffStatus(DebuffType type) : Type(type) {}
	void SetData(::UnitControl *requester, int stack, float time, int damageOrigin, int damage, float effect);
	// Ends it when its time is up.
	void SetEnd()
	{
		if(EndTime != 0 && EndTime < GameTime())
			EndTime = 0;
	}
	// True while there is no such debuff.
	bool GetEndCheck()
	{
		SetEnd();
		return EndTime == 0;
	}
	int GetStack();
	int GetTime(); // whole seconds left
	// True once for each second that has passed.
	bool IntervalCheck();
};
