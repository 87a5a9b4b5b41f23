#pragma once
// A minefield: mines on a grid over the rectangle of its object. They belong to no side, and each
// goes off once, under the first hull that touches it.
#include "core/game.h"

class UnitControl;

class UnitControl_SeaMine : public Component {
public:
	void Init(Vec3 pos, Vec3 forward, Vec3 scale);
	void OnStep() override;

	int GetDamage() const { return Damage; }
	float GetFloodChance() const { return FloodChance; }
	bool GetInit() const { return m_IsInit; }

	Obj Area; // marks the rectangle in the level editor
	float SpawnInterval = 25;
	int Damage = 1000;
	float FloodChance = 50;
	std::vector<Obj> SeaMineList;
	std::vector<bool> LiveList;
	bool m_IsInit = false;

private:
	void HitCheck(UnitControl &unit);
};
