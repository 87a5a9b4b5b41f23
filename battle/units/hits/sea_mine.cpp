/*
 * Lays a grid of mines and sets them off under ships. Init has to come first: it fills two lists
 * that share one index, the mine's object and whether it is still live. From then on each step
 * hands the floating units that are still in play to HitCheck, which passes the hit to the ship,
 * retires the mine and shows the burst.
 */
#include "battle/units/hits/sea_mine.h"

#include "battle/control/battle_partners.h"
#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/ship/unit_control_ship.h"

COMPONENT(UnitControl_SeaMine, Area, SpawnInterval, Damage, FloodChance)

void UnitControl_SeaMine::Init(Vec3 pos, Vec3 forward, Vec3 scale)
{
	Object &field = GetObject();
	field.SetActive(true);
	field.SetPose(pos, LookRotation(forward));
	field.SetLocalScale(scale);

	// The mines hang on nothing: the field's uneven scale would stretch them.
	Obj model = field.GetChild(0);
	const Vec3 across = field.Right() * SpawnInterval, along = forward * SpawnInterval;
	// These count gaps, so each line has one mine more. A width of 110 at an interval of 25 gives
	// 4 gaps and 5 mines, with 5 left over at either end.
	const int columns = FloorToInt(scale.x / SpawnInterval), rows = FloorToInt(scale.z / SpawnInterval);
	const Vec3 corner = Level(pos - (across * float(columns) + along * float(rows)) * 0.5f);
	for(int column = 0; column <= columns; column++)
		for(int row = 0; row <= rows; row++)
			SeaMineList.push_back(Clone(model, corner + across * float(column) + along * float(row), field.GetRotation()));
	LiveList.assign(SeaMineList.size(), true);

	model->SetActive(false);
	Area->SetActive(LevelEditor::Present() != nullptr);
	m_IsInit = true;
}

void UnitControl_SeaMine::OnStep()
{
	if(!m_IsInit || !Manager_Game::Instance())
		return;
	for(const Ref<UnitControl> &unit : Manager_Game::Instance()->m_StageLevelUnit) {
		const bool floats = unit->YaxisType == YaxisStatus::Surface || unit->YaxisType == YaxisStatus::Dive;
		if(floats && !unit->ObjectiveComplete && unit->Survivability != 0)
			HitCheck(*unit);
	}
}

// Only a ship whose middle is inside the field can touch its mines.
void UnitControl_SeaMine::HitCheck(UnitControl &unit)
{
	const Object &field = GetObject();
	// The field may be turned, so the offset is taken along its own axes before it is held against
	// half its size.
	const Vec3 offset = field.DirectionToLocal(unit.GetCurrentPos() - field.GetPosition()), half = field.GetLocalScale() * 0.5f;
	if(std::abs(offset.x) > half.x || std::abs(offset.z) > half.z)
		return;
	Manager_Game &game = *Manager_Game::Instance();
	for(size_t mine = 0; mine < SeaMineList.size(); mine++) {
		const Vec3 place = SeaMineList[mine]->GetPosition();
		if(!LiveList[mine] || !unit.GetVolumeCheck(place, 0))
			continue;
		unit.UC_Ship->HitCheck_SeaMine(*this);
		// A spent mine keeps its index in both lists and is only skipped. The loop runs on, so one
		// hull can set off several mines in a step.
		LiveList[mine] = false;
		SeaMineList[mine]->SetActive(false);
		game.m_GlobalEffectControl->UseHit(ShootType::SeaMine, HitType::Normal, game.WaterEffPos(place));
	}
}
