// A ship is armed from the names of her model's nodes, and works her weapons once a frame.
#include "battle/units/weapons/armament.h"

#include <span>

#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/battle_log.h"
#include "battle/units/ship/unit_control_ship.h"
#include "battle/units/weapons/weapon.h"
#include "engine/draw/renderer.h"

// Sits beside a hull's renderer and turns her turrets' nodes when a camera is about to show them.
class TurretPoser : public Component {
public:
	// Traverse works out a turret's yaw but, unless the group carries a camera, only marks its
	// node as stale. The node is turned here, so a hull that is not drawn leaves its turrets'
	// nodes as they were.
	void OnAboutToDraw(Camera &) override
	{
		if(m_Ship)
			m_Ship->PoseTurrets();
	}

	Handle<UnitControl_Ship> m_Ship;
};
COMPONENT(TurretPoser)

namespace {

using enum WeaponMount;

// Where a group stands: the end of its node's name, and which way its turrets rest (x to starboard, y ahead; zero: as built).
struct Station {
	std::string_view place;
	// A pointer to the member that holds the group, so that one table serves both to fill the
	// groups in Mount and to collect them in GroupsAt.
	Armament::Group Armament::*field;
	WeaponMount mount;
	Vec2 look;
};
constexpr float kDiagonal = 1.8f; // about 61 degrees off the keel

// Each in the order of firing.
constexpr Station kMainGuns[] = {
        {"F", &Armament::m_MainGunF, Longitudinal, {0, 1}},
        {"FR", &Armament::m_MainGunFR, DiagonalWide, {kDiagonal, 1}},
        {"FL", &Armament::m_MainGunFL, DiagonalWide, {-kDiagonal, 1}},
        {"B", &Armament::m_MainGunB, Longitudinal, {0, -1}},
        {"BR", &Armament::m_MainGunBR, DiagonalWide, {kDiagonal, -1}},
        {"BL", &Armament::m_MainGunBL, DiagonalWide, {-kDiagonal, -1}},
        {"R", &Armament::m_MainGunR, Transverse, {1, 0}},
        {"L", &Armament::m_MainGunL, Transverse, {-1, 0}},
        {"M", &Armament::m_MainGunM, Center, {0, 0}},
};
// The diagonal groups are mounted as Diagonal here, where the main guns have DiagonalWide.
constexpr Station kSecondaryGuns[] = {
        {"F", &Armament::m_SecondaryGunF, Longitudinal, {0, 1}},
        {"FR", &Armament::m_SecondaryGunFR, Diagonal, {kDiagonal, 1}},
        {"FL", &Armament::m_SecondaryGunFL, Diagonal, {-kDiagonal, 1}},
        {"B", &Armament::m_SecondaryGunB, Longitudinal, {0, -1}},
        {"BR", &Armament::m_SecondaryGunBR, Diagonal, {kDiagonal, -1}},
        {"BL", &Armament::m_SecondaryGunBL, Diagonal, {-kDiagonal, -1}},
        {"R", &Armament::m_SecondaryGunR, Transverse, {1, 0}},
        {"L", &Armament::m_SecondaryGunL, Transverse, {-1, 0}},
        {"M", &Armament::m_SecondaryGunM, Center, {0, 0}},
};
constexpr Station kTorpedoes[] = {
        {"F", &Armament::m_TorpedoF, Longitudinal, {0, 1}},
        {"HF", &Armament::m_TorpedoHF, Hold, {0, 1}},
        {"FR", &Armament::m_TorpedoFR, Diagonal, {kDiagonal, 1}},
        {"FL", &Armament::m_TorpedoFL, Diagonal, {-kDiagonal, 1}},
        {"B", &Armament::m_TorpedoB, Longitudinal, {0, -1}},
        {"HB", &Armament::m_TorpedoHB, Hold, {0, -1}},
        {"BR", &Armament::m_TorpedoBR, Diagonal, {kDiagonal, -1}},
        {"BL", &Armament::m_TorpedoBL, Diagonal, {-kDiagonal, -1}},
        {"R", &Armament::m_TorpedoR, Transverse, {1, 0}},
        {"HR", &Armament::m_TorpedoHR, Hold, {1, 0}},
        {"L", &Armament::m_TorpedoL, Transverse, {-1, 0}},
        {"HL", &Armament::m_TorpedoHL, Hold, {-1, 0}},
        {"M", &Armament::m_TorpedoM, Center, {0, 0}},
};
// These values index both kAAGuns and the lists in SetAASectors, so the table below has to keep
// this order.
enum Sector { Front, Back, Starboard, Port, SectorCount };
constexpr Station kAAGuns[SectorCount] = {
        {"F", &Armament::m_AAGunF, Longitudinal, {0, 1}},
        {"B", &Armament::m_AAGunB, Longitudinal, {0, -1}},
        {"R", &Armament::m_AAGunR, Transverse, {1, 0}},
        {"L", &Armament::m_AAGunL, Transverse, {-1, 0}},
};

constexpr int kDepthChargeLaunchers = 6;
constexpr float kDropInterval = 1;

// --- Arming

Vec3 LookOf(const Station &station, const UnitControl_Ship &ship)
{
	// The look is turned into the battle's axes but not brought to length one. The middle
	// station's zero look stays a zero vector, which leaves the turrets resting as built.
	return ship.m_ThisT->Forward() * station.look.y + ship.m_ThisT->Right() * station.look.x;
}

// Makes a group of a node that is named for one of the stations.
void Mount(UnitControl_Ship &ship, Object &node, std::string_view prefix, ShootType shootType, std::span<const Station> stations)
{
	// What follows the prefix must equal the place exactly: MainFR goes to FR and never to F, and
	// a name with anything more behind it matches no station. If two nodes carry the same name,
	// the later one replaces the group of the first.
	const std::string_view name = node.GetName();
	for(const Station &station : stations)
		if(name.starts_with(prefix) && name.substr(prefix.size()) == station.place)
			ship.*station.field = std::make_shared<UnitControl_Weapon>(*ship.m_UnitControl, shootType, station.mount,
			                                                           LookOf(station, ship), node);
}

void FindAAMounts(Object &node, std::vector<Obj> &mounts)
{
	// A mount needs both the mark in its name and a muzzle. The search goes through the whole
	// tree, but an inactive child is left out with everything below it.
	if(node.GetName().find("_AA") != std::string::npos && FindMuzzle(node))
		mounts.push_back(&node);
	for(const Obj &child : node.Children())
		if(child->IsActiveSelf())
			FindAAMounts(*child, mounts);
}

// How far the group's muzzles reach towards the bow (1) or the stern (-1).
float Reach(const Armament::Group &group, const Object &root, float end)
{
	// Multiplying by end lets one maximum serve both directions: muzzles at -3 and -5 with end -1
	// become 3 and 5, and the result is turned back to -5. Without a group, or with no muzzle on
	// that side of the middle, the reach is 0.
	float reach = 0;
	if(group)
		for(const UnitControl_Weapon::Turret &turret : group->m_Turrets)
			reach = std::max(reach, root.ToLocal(turret.m_Muzzle->GetPosition()).z * end);
	return reach * end;
}

// Mounts beyond the main guns cover bow and stern, the others their side.
void SetAASectors(UnitControl_Ship &ship, Object &root)
{
	std::vector<Obj> mounts, sectors[SectorCount];
	FindAAMounts(root, mounts);
	// A ship without a forward main gun has her front limit at 0, so each mount ahead of the
	// middle covers the bow; the same holds for the stern.
	const float front = Reach(ship.m_MainGunF, root, 1), back = Reach(ship.m_MainGunB, root, -1);
	for(const Obj &mount : mounts) {
		const Vec3 place = root.ToLocal(mount->GetPosition());
		// Bow and stern are tested before the sides. A mount exactly on the centre line between
		// the limits counts to port.
		sectors[place.z > front ? Front : place.z < back ? Back : place.x > 0 ? Starboard : Port].push_back(mount);
	}
	// A sector without mounts gets no group, and GroupsAt later passes over its empty field.
	for(int sector = 0; sector < SectorCount; sector++)
		if(const Station &station = kAAGuns[sector]; !sectors[sector].empty())
			ship.*station.field = std::make_shared<UnitControl_Weapon>(*ship.m_UnitControl, ShootType::AAGun, station.mount,
			                                                           LookOf(station, ship), root, sectors[sector]);
}

// Three pairs, each with one to starboard and one to port, that throw at 45 degrees.
void SetDepthChargeLaunchers(UnitControl_Ship &ship, Object &root)
{
	Obj rack = NewObject("DepthCharge", &root);
	rack->SetLocalScale(kOne / root.GetScale()); // their places are in the battle's units, not the model's
	// The whole-number division puts launchers 0 and 1 at 0, 2 and 3 at -1, and 4 and 5 at -2;
	// even numbers face starboard, odd ones port.
	for(int number = 0; number < kDepthChargeLaunchers; number++) {
		Obj launcher = NewObject("DepthChargeGun", rack);
		launcher->SetLocalPosition({0, 0.3f, -float(number / 2)});
		launcher->SetLocalEuler({0, number % 2 == 0 ? 90 : -90, 0});
		// DropCharge takes the launcher's first child as the muzzle, so this has to stay the first
		// one added.
		NewObject("PosFire", launcher)->SetLocalEuler({-45, 0, 0});
		ship.m_DepthChargeM.push_back(launcher);
	}
}

// The lists hold plain pointers while the armament's fields own the groups. A field that is given
// a new group later would leave its list pointing at the old one, so the lists have to be
// collected again after such a change.
std::vector<UnitControl_Weapon *> GroupsAt(const Armament &armament, std::span<const Station> stations)
{
	std::vector<UnitControl_Weapon *> groups;
	for(const Station &station : stations)
		if(const Armament::Group &group = armament.*station.field)
			groups.push_back(group.get());
	return groups;
}

// Has to run last in arming: a group that is made afterwards would be missing from the lists, and
// StepWeapons and PoseTurrets would pass it over.
void FinishArming(UnitControl_Ship &ship, Object &root)
{
	ship.m_MainGuns = GroupsAt(ship, kMainGuns);
	ship.m_SecondaryGuns = GroupsAt(ship, kSecondaryGuns);
	ship.m_Torpedoes = GroupsAt(ship, kTorpedoes);
	ship.m_AAGuns = GroupsAt(ship, kAAGuns);
	if(Handle<MeshRenderer> hull = root.GetBelow<MeshRenderer>(true)) {
		hull->announced = true;
		hull->GetObject().Add<TurretPoser>()->m_Ship = &ship;
	}
}

// --- Anti-air fire and depth charges

// One aircraft of the squadron takes the fire of the whole ship, wherever her mounts point.
void AAGunShoot(UnitControl_Ship &ship, const LegionAircraftSquadronInfo &squadron)
{
	const O_AAGunSpec &guns = ship.m_SpecStatus->AAGun;
	Handle<UnitControl_Aircraft> victim = squadron.GetLiveMember();
	if(!victim || ship.aaHitTime > GameTime() || guns.RoundPerMin <= 0)
		return;
	// The time of the next shot is set before the hit is worked out, because the aircraft is given
	// that time too.
	ship.aaHitTime = GameTime() + guns.GetReload();
	victim->HitCheck_AAGun(*ship.m_UnitControl, guns.Accuracy, guns.Damage, ship.aaHitTime);
}

void AAGun(UnitControl_Ship &ship)
{
	// Whoever is not an ally fires at the allies.
	const Legion foe = ship.m_Legion == Legion::Ally ? Legion::Enemy : Legion::Ally;
	// Left at zero when no squadron is in range, which TurretReady takes as having no target: the
	// turrets then swing back to rest.
	Vec3 direction = kZero;
	if(LegionAircraftSquadronInfo *squadron = ship.m_UC_AI->GetAAGunTarget(foe, ship.m_SpecStatus->AAGun.Range)) {
		direction = squadron->Member[0]->currentPoint - ship.m_UnitControl->GetCurrentPos();
		AAGunShoot(ship, *squadron);
	}
	for(UnitControl_Weapon *sector : ship.m_AAGuns)
		sector->ReadyControl_AAGun(direction);
}

void DropCharge(UnitControl_Ship &ship, const Object &launcher)
{
	// The charge falls somewhere between half and all of the range: with a range of 40, from 20 to
	// 40 away in the direction the launcher faces.
	const float distance = ship.m_SpecStatus->DepthCharge.Range * random::Range(0.5f, 1.f);
	const Vec3 dropPoint = Level(launcher.GetPosition()) + Normalise(Level(launcher.Forward())) * distance;
	const Object &muzzle = *launcher.GetChild(0);
	EffectControl_Global &effects = *Manager_Game::Instance()->m_GlobalEffectControl;
	effects.UseFire(ship.m_UnitControl.get(), ShootType::DepthCharge, 0, muzzle.GetPosition(), muzzle.GetRotation(), true);
	effects.UseShoot(*ship.m_UnitControl, ShootType::DepthCharge, 0, muzzle.GetPosition(), dropPoint);
	// The shot counts only for a ship of the player's own fleet while the player commands her.
	if(BattleLog *log = ship.m_UnitControl->GetCommandedLog())
		log->SetDepthCharge_Shoot();
}

// A pattern that has begun runs to its end, whatever becomes of the submarine.
void DepthCharge(UnitControl_Ship &ship, bool mayFire)
{
	const O_DepthChargeSpec &charges = ship.m_SpecStatus->DepthCharge;
	Armament::Pattern &pattern = ship.m_Pattern;
	const float now = GameTime();
	if(!pattern.running) {
		// Leave to fire is asked only before a pattern begins, so a ship that may no longer start
		// one still finishes the one she has.
		if(!mayFire || charges.RoundPerMin <= 0)
			return;
		// The targets are sought anew before the list is read, even while the reload is still
		// running.
		ship.m_UC_AI->SetDepthChargeTarget(*ship.m_UnitControl, charges.GetReadyRange());
		if(pattern.reloadTime >= now || ship.m_UC_AI->m_DepthChargeTargets.empty())
			return;
		// The fields not named here fall back to their defaults, so nothing is left over from the
		// last pattern or its reload.
		pattern = {.running = true};
	}
	if(pattern.shootTime >= now)
		return;
	// The end is noticed one interval after the last charge, and the reload counts from there: six
	// launchers drop over about five seconds, and the reload starts at about the sixth. A ship
	// without launchers ends her pattern at once and merely reloads.
	if(pattern.launcher == ship.m_DepthChargeM.size()) {
		pattern = {.reloadTime = now + charges.GetReload()};
		return;
	}
	DropCharge(ship, *ship.m_DepthChargeM[pattern.launcher++]);
	pattern.shootTime = now + kDropInterval;
}

} // namespace

void UnitControl_Ship::SetWeapon_Ship(Obj findRoot)
{
	const O_ShipSpecStatus &spec = *m_SpecStatus;
	for(const Obj &node : findRoot->Children()) {
		if(spec.MainGun.UseCheck)
			Mount(*this, *node, "Main", ShootType::MainGun, kMainGuns);
		if(spec.SecondaryGun.UseCheck)
			Mount(*this, *node, "Sub", ShootType::SecondaryGun, kSecondaryGuns);
		// Both spellings of the prefix occur, and the longer has to be tried first: TorpF without
		// Tor would leave pF, which is no station.
		if(spec.Torpedo.UseCheck)
			Mount(*this, *node, node->GetName().starts_with("Torp") ? "Torp" : "Tor", ShootType::Torpedo, kTorpedoes);
	}
	// Comes after the loop, because the sectors are divided by the reach of the main guns that
	// were mounted there.
	if(spec.AAGun.UseCheck)
		SetAASectors(*this, *findRoot);
	if(m_MainCategory == MainCategory::DD)
		SetDepthChargeLaunchers(*this, *findRoot);
	FinishArming(*this, *findRoot);
}

// What stands ashore has one group of a kind, whose turrets rest as they were built.
void UnitControl_Ship::SetWeapon_Extra(Obj findRoot)
{
	const O_ShipSpecStatus &spec = *m_SpecStatus;
	for(const Obj &node : findRoot->Children()) {
		// The word may stand anywhere in the name, and a later node with the same word replaces
		// the earlier group. The groups go into the forward fields only so that FinishArming finds
		// them through the same tables.
		auto mount = [&](bool inUse, const char *word, ShootType shootType, Group &group) {
			if(inUse && node->GetName().find(word) != std::string::npos)
				group = std::make_shared<UnitControl_Weapon>(*m_UnitControl, shootType, Longitudinal, kZero, *node);
		};
		mount(spec.MainGun.UseCheck, "Main", ShootType::MainGun, m_MainGunF);
		mount(spec.SecondaryGun.UseCheck, "Sub", ShootType::SecondaryGun, m_SecondaryGunF);
		mount(spec.Torpedo.UseCheck, "Tor", ShootType::Torpedo, m_TorpedoF);
	}
	FinishArming(*this, *findRoot);
}

// A dived submarine has only her torpedoes.
void UnitControl_Ship::StepWeapons()
{
	// Guns are worked in any phase but Ready, so also after Play has ended, as long as the ship's
	// own slot is in play.
	const bool inAction = Manager_Game::Instance()->m_GameSequence != SequenceType::Ready && m_SlotStatus == ShipSlotStatus::Play;
	const bool onTheSurface = inAction && !DiveCheck();
	if(onTheSurface) {
		for(UnitControl_Weapon *group : m_MainGuns)
			group->ReadyControl();
		for(UnitControl_Weapon *group : m_SecondaryGuns)
			group->ReadyControl_SecondaryGun();
	}
	for(UnitControl_Weapon *group : m_Torpedoes) {
		// Called in every state, before and outside the test for action; only the readying of the
		// next shot waits for it.
		group->TorpedoShoot();
		if(inAction)
			group->ReadyControl();
	}
	if(onTheSurface && m_SpecStatus->AAGun.UseCheck)
		AAGun(*this);
	// Not held back when she is out of action, since a pattern under way must go on; the flag only
	// decides whether a new one may begin.
	if(m_SpecStatus->DepthCharge.UseCheck)
		DepthCharge(*this, onTheSurface);
}

void Armament::PoseTurrets()
{
	// Pose clears the stale mark, so when a second camera shows the ship in the same frame no node
	// is turned twice.
	for(const auto *groups : {&m_MainGuns, &m_SecondaryGuns, &m_Torpedoes, &m_AAGuns})
		for(UnitControl_Weapon *group : *groups)
			group->PoseTurrets();
}

bool Armament::MainGunTargetCheck(const UnitControl_Ship &target) const
{
	return std::ranges::any_of(m_MainGuns,
	                           [&target](const UnitControl_Weapon *group) { return bool(group->GetAimedCheck(target)); });
}

UnitControl_Weapon *Armament::MainGunAimWeapon(UnitControl_Weapon *result, float limitTime) const
{
	// Without main guns the answer is none, even if the caller brought a result along.
	if(m_MainGuns.empty())
		return nullptr;
	// Each group is handed what the one before returned, in the order of firing. A single group
	// that returns none settles it for the whole ship, and the rest are not asked.
	for(UnitControl_Weapon *group : m_MainGuns) {
		result = group->GetTargetCheck(result, limitTime);
		if(!result)
			break;
	}
	return result;
}
