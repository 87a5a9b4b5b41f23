// Modules and debuffs, and the boxes in which a ship's modules can be struck.
#include "battle/units/ship/module_status.h"

#include "battle/control/manager_game.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/draw/renderer.h"

namespace {

// Turrets of larger guns have a barbette that goes down to the waterline, and a wider one.
constexpr float kCruiserCalibre = 203.2f, kBattleshipCalibre = 304.8f;

// A span of 0, as before the first reload, yields 0 instead of a division by zero. Nothing is
// clamped, so the share turns negative once the time has passed.
float ShareOf(float left, float whole) { return whole > 0 ? left / whole : 0; }

Bounds Box(Vec3 center, Vec3 size) { return {center, glm::abs(size) * 0.5f}; }

std::optional<Bounds> MeshBounds(const Object &node)
{
	const Handle<MeshRenderer> renderer = node.Get<MeshRenderer>();
	return renderer && renderer->GetMesh() ? std::optional(renderer->GetMesh()->GetBounds()) : std::nullopt;
}

// Under the funnels, in the model's units.
Bounds EngineRoom(const Object &body, const O_HullSpec &hull, float scale)
{
	Vec3 sum{0};
	int funnels = 0;
	for(const Obj &child : body.Children())
		if(child->GetName().find("Pos_Smoke") != std::string::npos) {
			sum += child->GetPosition() - body.GetPosition();
			funnels++;
		}
	// With no funnel found the sum is zero and the divisor 1, so the room lies amidships.
	const Vec3 offset = Level(sum / float(std::max(funnels, 1)));
	const float along = glm::length(offset) * Sign(glm::dot(offset, body.Forward()));
	// Spec sizes are divided by the scale to match the node's space. With a draft of 10 the box
	// reaches from 3.5 above the node's origin to 6.5 below it, before scaling.
	return Box(Vec3(0, -0.15f * hull.Draft, along) / scale, Vec3(0.4f * hull.Beam, hull.Draft, 0.15f * hull.Length) / scale);
}

Bounds TorpedoRoom(const O_HullSpec &hull, float scale)
{
	return Box(Vec3(0, 0, -0.15f * hull.Length) / scale, Vec3(0.35f * hull.Beam, 0.7f * hull.Draft, 0.15f * hull.Length) / scale);
}

// The barbette under a turret, and its gun house.
std::vector<Bounds> TurretBoxes(const Bounds &mesh, float calibre, float heightAboveWater)
{
	const Vec3 size = mesh.Size();
	const float height = calibre < kCruiserCalibre ? size.y : heightAboveWater;
	const float width = size.x * (calibre < kCruiserCalibre ? 0.6f : calibre < kBattleshipCalibre ? 0.75f : 0.85f);
	// The length from the mesh's rear to the front edge of the barbette, which leaves the barrels
	// out. With a mesh 10 long centred at 2 and a width of 4 it is 5, so the house spans -3 to 2.
	const float house = size.z / 2 - (std::abs(mesh.center.z) - width / 2);
	return {Box({0, -height / 2, 0}, {width, height, width}),
	        Box({0, mesh.center.y, (width - house) / 2}, {0.9f * size.x, size.y, house})};
}

struct BoxEntry {
	float along; // in lengths of the ray's direction
	Vec3 normal;
};

// Where a ray enters a box; none when it misses, or starts inside.
std::optional<BoxEntry> Enter(const Bounds &box, Vec3 origin, Vec3 direction)
{
	BoxEntry entry{-1, kZero};
	float exit = std::numeric_limits<float>::max();
	for(int axis = 0; axis < 3; axis++) {
		const float offset = box.center[axis] - origin[axis];
		// A ray parallel to these two faces never crosses them: it misses unless it starts between
		// them, and dividing by zero is avoided.
		if(direction[axis] == 0) {
			if(std::abs(offset) > box.extents[axis])
				return {};
			continue;
		}
		// With the centre 10 away, an extent of 2 and a direction of 4, the ray is between the
		// faces from 2 to 3.
		const float middle = offset / direction[axis], half = box.extents[axis] / std::abs(direction[axis]);
		exit = std::min(exit, middle + half);
		// The ray is inside only after it has passed the entry face of every axis, so the latest
		// entry counts, and the earliest exit.
		if(middle - half > entry.along) {
			entry = {middle - half, kZero};
			entry.normal[axis] = -Sign(direction[axis]);
		}
	}
	return entry.along >= 0 && entry.along <= exit ? std::optional(entry) : std::nullopt;
}

} // namespace

// --- A module.

void ModuleStatus::SetModuleBreak(float damageControlPerSec)
{
	if(Type == ModuleType::Engine)
		return;
	if(Type == ModuleType::SecondaryGun || damageControlPerSec <= 0) {
		Repair = RepairInterval = kNever;
		return;
	}
	// At 5 a second the repair takes 20 seconds.
	RepairInterval = 100 / damageControlPerSec;
	Repair = GameTime() + RepairInterval;
}

int ModuleStatus::GeLastRepair_Int() const { return RoundToInt(GeLastRepair_Float()); }
float ModuleStatus::GetLastRepairRate() const { return ShareOf(GeLastRepair_Float(), RepairInterval); }

// Takes a moment on the game's clock, not a duration; the interval is measured from now, so the
// share to go starts at 1.
void ModuleStatus::SetReload(float reload)
{
	Reload = std::min(reload, kNever);
	ReloadInterval = Reload - GameTime();
}

int ModuleStatus::GetLastReload_Int() const { return RoundToInt(GetLastReload_Float()); }
float ModuleStatus::GetReloadRate() const { return ShareOf(GetLastReload_Float(), ReloadInterval); }

// --- A debuff.

void DebuffStatus::SetData(::UnitControl *requester, int stack, float time, int damageOrigin, int damage, float effect)
{
	UnitControl = requester;
	Stack = stack;
	EndTime = time;
	// The first tick is due as soon as the clock moves on, not a second later.
	Interval = GameTime();
	DamageOrigin = damageOrigin;
	Damage = damage;
	Effect = effect;
}

int DebuffStatus::GetStack()
{
	SetEnd();
	return Stack;
}

int DebuffStatus::GetTime()
{
	constexpr float kLongest = 1e6f; // one that never ends still has a number
	// Capped before the cast, since a float too large for an int has no defined conversion.
	return GetEndCheck() ? 0 : int(std::min(EndTime - GameTime(), kLongest));
}

bool DebuffStatus::IntervalCheck()
{
	if(GetEndCheck() || Interval >= GameTime())
		return false;
	// Counted from the due time, not from now, so late frames do not stretch the seconds: due at
	// 10 and seen at 10.02, the next is due at 11.
	Interval += 1;
	return true;
}

// --- A ship's modules.

int UnitControl_Ship::SetModule(ModuleType moduleType, Obj module)
{
	const float scale = Manager_Game::Instance()->ScaleFactor();
	const std::optional<Bounds> mesh = MeshBounds(*module);
	std::vector<Bounds> &boxes = m_ModuleStatus.emplace_back(module, moduleType).Boxes;
	switch(moduleType) {
	case ModuleType::Engine:
		if(m_MainCategory == MainCategory::CV || m_MainCategory == MainCategory::BB || m_MainCategory == MainCategory::CL)
			boxes = {EngineRoom(*module, m_SpecStatus->Hull, scale)};
		break;
	case ModuleType::Torpedo:
		if(m_MainCategory == MainCategory::SS)
			boxes = {TorpedoRoom(m_SpecStatus->Hull, scale)};
		else if(mesh)
			boxes = {*mesh};
		break;
	case ModuleType::MainGun:
		if(mesh)
			boxes = TurretBoxes(*mesh, m_SpecStatus->MainGun.Size[0],
			                    (module->GetPosition().y - m_ThisT->GetPosition().y) / scale);
		break;
	case ModuleType::SecondaryGun: // hit by chance
		break;
	}
	// The index is the module's number, the same one that FindHitModule reports.
	return int(m_ModuleStatus.size()) - 1;
}

int UnitControl_Ship::GetModuleCount(ModuleType moduleType) const
{
	return int(std::ranges::count(m_ModuleStatus, moduleType, &ModuleStatus::Type));
}

ModuleHit UnitControl_Ship::FindHitModule(Vec3 origin, Vec3 direction) const
{
	ModuleHit nearest;
	float nearestAlong = std::numeric_limits<float>::max();
	for(size_t i = 0; i < m_ModuleStatus.size(); i++) {
		const ModuleStatus &module = m_ModuleStatus[i];
		if(module.Boxes.empty())
			continue;
		const Vec3 localOrigin = module.Root->ToLocal(origin);
		// Left unnormalised, so distances along it also hold for the world ray and compare between
		// modules of different scale. At scale 2 a box 3 local units off is met at 6 for a
		// direction of length 1.
		const Vec3 localDirection = module.Root->DirectionToLocal(direction) / module.Root->GetScale();
		for(const Bounds &box : module.Boxes)
			if(const auto entry = Enter(box, localOrigin, localDirection); entry && entry->along < nearestAlong) {
				nearestAlong = entry->along;
				nearest = {int(i), origin + direction * entry->along, module.Root->DirectionToWorld(entry->normal)};
			}
	}
	return nearest;
}
