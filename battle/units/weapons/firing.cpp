// The firing cycle of a mount group: a turret fires in the first frame in which it is loaded, on
// target and in range, and begins to load again at that moment.
#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/battle_log.h"
#include "battle/units/ship/unit_control_ship.h"
#include "battle/units/weapons/weapon.h"

namespace {

constexpr float kPointBlank = 0.2f; // up to this share of their range, shells scatter by this share of their radius
// Seconds: between two tubes of one mount, and between the starts of two salvos in one group.
constexpr float kTubeInterval = 0.1f, kSalvoInterval = 1;

EffectControl_Global &Effects() { return *Manager_Game::Instance()->m_GlobalEffectControl; }

} // namespace

// --- Targets

void UnitControl_Weapon::SetTarget()
{
	// One target serves the whole group, taken within m_ShootRange, so RefreshStatus must have
	// filled in the range before.
	UnitControl_AI &ai = *Ship().m_UC_AI;
	m_Target_UC = m_ShootType == ShootType::Torpedo ? ai.GetTorpedoTarget(ai.m_Target_UC, m_ShootRange)
	                                                : ai.GetMainGunTarget(ai.m_Target_UC, m_ShootRange);
}

void UnitControl_Weapon::SetTarget(const Turret &turret, const Stance &stance)
{
	// Each mount chooses for itself. m_StandardF is kept in the weapon root's axes, so the
	// stance's rotation turns it into the world direction in which this mount rests.
	m_Target_UC = Ship().m_UC_AI->GetSecondaryGunTarget(stance.shootPos, m_ShootRange, stance.rotation * turret.m_StandardF);
}

// --- The cycle

// Aims the turret; when it can fire, starts its next load.
bool UnitControl_Weapon::ReadyToFire(Turret &turret, const Stance &stance)
{
	const float now = GameTime();
	const bool loaded = turret.m_ReloadTime < now;
	// The marker and the aim are worked out before the test below, so a turret that is still
	// loading already follows its target.
	SetPredictionPoint(stance, loaded);
	const bool aimed = TurretReady(turret, stance);
	if(!loaded || !aimed || !RangeReady())
		return false;
	// Counted from the shot, not from the moment it was loaded: loaded at 100, on target at 107
	// and with an interval of 20, it is ready again at 127. Waiting saves up no shots.
	turret.m_ReloadTime = now + turret.m_ReloadInterval;
	Ship().GetModule(turret.m_ModuleNum).SetReload(turret.m_ReloadTime);
	return true;
}

void UnitControl_Weapon::ReadyControl()
{
	if(!m_IsReady)
		return;
	// Comes before all else: at the first step it gives the turrets a real reload time in place of
	// kNever, and the range by which targets are chosen.
	RefreshStatus();
	UnitControl_Ship &ship = Ship();
	const Stance stance = GetStance();
	bool hasChosen = false;
	for(Turret &turret : m_Turrets) {
		ModuleStatus &module = ship.GetModule(turret.m_ModuleNum);
		if(!module.RepairEndCheck()) {
			// The due time moves along with the clock, so the remaining time stands still: five
			// seconds left at the hit are still five seconds left after the repair.
			turret.m_ReloadTime += FrameTime(); // nobody loads a broken mount
			module.SetReload(turret.m_ReloadTime);
			continue;
		}
		// Chosen once in a step, and only when the first working mount is reached. A group with
		// all its mounts broken asks for no target.
		if(!std::exchange(hasChosen, true))
			SetTarget();
		if(!ReadyToFire(turret, stance))
			continue;
		// Torpedoes are only queued here. TorpedoShoot launches them, so a salvo goes on even when
		// this method is no longer called for the group.
		if(m_ShootType == ShootType::Torpedo)
			turret.salvosWaiting++;
		else
			MainGunShoot(turret);
		if(ship.m_UC_AI->m_Target_UC == m_Target_UC)
			ship.m_UC_AI->RefreshTarget(false);
	}
}

void UnitControl_Weapon::ReadyControl_SecondaryGun()
{
	if(!m_IsReady)
		return;
	RefreshStatus();
	UnitControl_Ship &ship = Ship();
	const Stance stance = GetStance();
	for(Turret &turret : m_Turrets) {
		// Unlike in ReadyControl, the reload time of a broken mount is left alone, so it loads on
		// and may fire as soon as it is repaired.
		if(!ship.GetModule(turret.m_ModuleNum).RepairEndCheck())
			continue;
		// Overwrites the group's m_Target_UC for this mount. Its shot has to follow before the
		// next mount chooses, since SecondaryGunShoot reads the target from there.
		SetTarget(turret, stance);
		if(ReadyToFire(turret, stance))
			SecondaryGunShoot(turret);
	}
}

void UnitControl_Weapon::ReadyControl_AAGun(Vec3 direction)
{
	// A sector already at rest, with no direction to turn to, costs nothing more. With a direction
	// of zero but not yet at rest, it goes on, so that the mounts can turn back.
	if(!m_IsReady || (m_AtRest && direction == kZero))
		return;
	RefreshStatus();
	TurretReady(direction);
	TurretFireReady();
}

// --- Shots

void UnitControl_Weapon::MainGunShoot(Turret &turret)
{
	// The node may lag behind the turret's number, so it is turned before the muzzle's place and
	// rotation are read from it.
	Pose(turret);
	const Vec3 muzzle = turret.m_Muzzle->GetPosition(), right = turret.m_Turret->Right();
	const Quat rotation = turret.m_Muzzle->GetRotation();
	const float barrelWidth = Manager_Game::Instance()->m_EditControl.m_ScaleFactor;
	// With a precision of 100 and a range of 1000, a target at 200 gives a radius of 20, one at
	// 600 gives 60, and one at 1000 the full 100.
	const float impactArea = Lerp(kPointBlank * turret.m_Precision, turret.m_Precision,
	                              InverseLerp(kPointBlank * m_ShootRange, m_ShootRange, m_TargetRange));
	for(int barrel = 0; barrel < turret.m_Barrel; barrel++) {
		const Vec3 side = RandomHeading();
		// The distance is drawn evenly from zero to the radius, not evenly over the area, so
		// shells fall more thickly near the marker.
		const Vec3 point = m_PredictionPoint + side * random::Range(0.f, 100.f) * 0.01f * impactArea;
		const Vec3 shootPos = muzzle + right * (barrelWidth * float(barrel) - 0.5f * barrelWidth * float(turret.m_Barrel));
		Effects().UseFire(m_UnitControl, ShootType::MainGun, turret.m_GunType, shootPos, rotation, barrel == 0);
		Effects().UseShoot(*m_UnitControl, ShootType::MainGun, turret.m_GunType, shootPos, point);
		// Stands inside the loop, so the log counts shells: a turret with three barrels enters
		// three.
		if(BattleLog *log = m_UnitControl->GetCommandedLog())
			log->SetMainGun_Shoot(Ship().m_SpecStatus->MainGun.Damage[size_t(turret.m_GunType)]);
	}
}

// No shell flies: a roll decides at once.
void UnitControl_Weapon::SecondaryGunShoot(Turret &turret)
{
	Pose(turret);
	const Vec3 muzzle = turret.m_Muzzle->GetPosition();
	// Measured from the ship, not from the muzzle, so all her mounts roll with the same distance
	// to one target.
	const float distance = glm::distance(m_UnitControl->GetCurrentPos(), m_Target_UC->DetectPoint);
	Effects().UseFire(m_UnitControl, ShootType::SecondaryGun, turret.m_GunType, muzzle, turret.m_Muzzle->GetRotation(),
	                  &turret == &m_Turrets[0]);
	// Needs a target. The distance goes in as a share of the range: 1500 of 6000 is 0.25. Only a
	// hit shows an effect at the target.
	if(m_Target_UC->UC_Ship->HitCheck_SecondaryGun(Ship(), turret.m_GunType, distance / m_ShootRange))
		Effects().UseHit(m_UnitControl->SecondaryGunEffect.get(), m_Target_UC->GetSecondaryGunHitPoint(muzzle));
	// Entered once for each mount that fires, hit or miss, however many barrels it has.
	if(BattleLog *log = m_UnitControl->GetCommandedLog())
		log->SetSecondaryGun_Shoot(Ship().m_SpecStatus->SecondaryGun.Damage[size_t(turret.m_GunType)]);
}

// Mounts of one group that were loaded together launch one after the other.
void UnitControl_Weapon::TorpedoShoot()
{
	const float now = GameTime();
	for(Turret &turret : m_Turrets) {
		// A mount begins a salvo when it is idle, has one waiting, and the group's last start is
		// over a second old. Three mounts queued at 50 start at 50, just after 51 and just after
		// 52.
		if(turret.nextTube < 0 && turret.salvosWaiting > 0 && m_TorpedoShootTime < now) {
			m_TorpedoShootTime = now + kSalvoInterval;
			turret.salvosWaiting--;
			turret.nextTube = 0;
			turret.nextTubeTime = now;
		}
		// The first tube is due at once, so it leaves in the frame in which the salvo starts.
		if(turret.nextTube < 0 || now < turret.nextTubeTime)
			continue;
		LaunchTube(turret);
		// Counted from now, so a slow frame stretches the salvo. A mount launches at most one tube
		// in a call.
		turret.nextTubeTime = now + kTubeInterval;
		// After the last tube the mount is idle again and may take up the next waiting salvo.
		if(++turret.nextTube >= turret.m_Barrel)
			turret.nextTube = -1;
	}
}

// The fan is laid from left to right. All its runs end on one line, so the outer ones are longer.
void UnitControl_Weapon::LaunchTube(Turret &turret)
{
	Pose(turret);
	const O_TorpedoSpec &torpedo = Ship().m_SpecStatus->Torpedo;
	const size_t gunType = size_t(turret.m_GunType);
	const float step = turret.m_Barrel > 1 ? turret.m_SalvoAngle / float(turret.m_Barrel - 1) : 0;
	// Five tubes over 20 degrees go at -10, -5, 0, 5 and 10.
	const float angle = -0.5f * turret.m_SalvoAngle + step * float(turret.nextTube);
	const Vec3 muzzle = turret.m_Muzzle->GetPosition();
	// Worked out anew for each tube, from the marker as it is now, and kept level whatever the
	// height of the muzzle.
	const Vec3 ahead = Normalise(Level(m_PredictionPoint - muzzle));
	// The full range is always run, past the marker if need be. With a range of 1000, a tube at 10
	// degrees goes 1000 ahead and 176 aside, a run of about 1015.
	const Vec3 run = (ahead + RightOf(ahead) * std::tan(angle * kDegToRad)) * torpedo.Range[gunType];
	Effects().UseFire(m_UnitControl, ShootType::Torpedo, turret.m_GunType, muzzle, turret.m_Muzzle->GetRotation(), true);
	Effects().UseShoot(*m_UnitControl, ShootType::Torpedo, turret.m_GunType, muzzle, muzzle + run);
	if(BattleLog *log = m_UnitControl->GetCommandedLog())
		log->SetTorpedo_Shoot(torpedo.Damage[gunType]);
}

// Only for the eye: the damage is the ship's, whatever her mounts do.
void UnitControl_Weapon::TurretFireReady()
{
	const float now = GameTime();
	for(Turret &turret : m_Turrets) {
		// Zero means not drawn yet. A first delay by chance for each mount keeps them from
		// flashing in step.
		if(turret.fireTimer == 0)
			turret.fireTimer = now + EffectRandom().Range(0.5f, 1.f);
		// The timer runs out even while the mount is off target, so it may flash as soon as it
		// comes on.
		if(!turret.m_AimReady || now <= turret.fireTimer)
			continue;
		turret.fireTimer = now + EffectRandom().Range(0.5f, 1.5f);
		Pose(turret);
		Effects().UseFire(m_UnitControl, ShootType::AAGun, 0, turret.m_Muzzle->GetPosition(), turret.m_Muzzle->GetRotation(),
		                  &turret == &m_Turrets[0]);
	}
}
