// What an aircraft does besides flying: propellers and gear, guns and loads, the hits it takes, and the camera
// that chases it.
#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/control/util_control_input.h"
#include "battle/effects/effect_control_audio.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/battle_log.h"
#include "battle/units/projectiles/projectile.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/core/smooth_damp.h"

namespace {

constexpr float kPropellerStep = 50; // degrees a frame
constexpr float kGunRange = 50, kGunCone = 10;
constexpr float kFlashInterval = 0.1f;

constexpr float kCamMinDistance = 20, kCamMaxDistance = 50;
constexpr float kCamSmoothTime = 0.3f;
constexpr float kCamHold = 2; // seconds for which it keeps looking at a target that is none any more

Manager_Game &Game() { return *Manager_Game::Instance(); }
bool IsFought() { return Game().m_GameSequence == SequenceType::Play; }

// Gives the camera's target, which follows the aircraft's after a while.
template<class Target>
Handle<Target> HoldTarget(Handle<Target> &shown, const Handle<Target> &current, float &changeTime)
{
	// A changeTime of 0 means that no switch is pending. Only the first difference starts the
	// clock, so further changes during the hold don't prolong it. When it runs out, shown takes
	// whatever is current by then, which may be none.
	if(shown != current && changeTime == 0)
		changeTime = GameTime() + kCamHold;
	if(changeTime < GameTime()) {
		shown = current;
		changeTime = 0;
	}
	return shown;
}

} // namespace

// Propellers and gear move in every phase of the game; what follows them waits until the battle is
// being played. The category then picks a single weapon routine.
void UnitControl_Aircraft::Status()
{
	TurnPropellers();
	MoveGear();
	if(!IsFought())
		return;
	ShowFlak();
	switch(m_MainCategory) {
	case MainCategory::F:
		FireGuns();
		break;
	case MainCategory::TB:
		Release(ShootType::AirTorpedo);
		break;
	case MainCategory::DB:
		SoundDive();
		Release(ShootType::AirBomb);
		break;
	default:
		m_Attack.Advance();
		break;
	}
}

void UnitControl_Aircraft::TurnPropellers()
{
	propAngle = Repeat(propAngle + kPropellerStep + FrameTime(), 360);
	for(const Obj &propeller : PropOBJ)
		propeller->SetLocalRotation(AngleAxis(propAngle, kForward));
}

// A swing takes a second, and the gear is seen only while it is quite out.
void UnitControl_Aircraft::MoveGear()
{
	// The old state is noted before the value moves, so the parts are switched only on the frame
	// that reaches or leaves exactly 1. Clamp01 makes that comparison reliable. Drawing in from 1,
	// they vanish on the first frame; coming out from 0, they appear after the full second. Fixed
	// gear stays visible either way.
	const bool wasOut = landingGearValue == 1;
	const bool drawsIn = m_FlightPlan >= FlightPlan::Launch && m_FlightPlan <= FlightPlan::Return;
	landingGearValue = m_FlightPlan == FlightPlan::Stay ? 1 : Clamp01(landingGearValue + (drawsIn ? -FrameTime() : FrameTime()));
	if(wasOut != (landingGearValue == 1))
		for(const Gear &gear : LandingGearOBJ)
			gear.part->SetActive(gear.fixed || !wasOut);
}

void UnitControl_Aircraft::ShowFlak()
{
	// m_IsAAGunHit is the time until which the aircraft counts as under fire, and aaHitCloseTime
	// holds back the next burst.
	if(m_IsAAGunHit < GameTime() || aaHitCloseTime >= GameTime())
		return;
	aaHitCloseTime = GameTime() + EffectRandom().Range(0.4f, 0.7f);
	aaHitCloseEff.Burst();
	const Vec3 offset{EffectRandom().Range(-2.f, 2.f), EffectRandom().Range(-0.5f, 0.5f), EffectRandom().Range(-2.f, 2.f)};
	Game().m_AudioControl->PlayAudioSE("FX_AA_Exp_0", 3, currentPoint + offset);
}

void UnitControl_Aircraft::SoundDive()
{
	if(!diveSE)
		return;
	const bool dives = m_FlightPlan == FlightPlan::Assult && forward.y < 0;
	// The sound swells slowly and dies quickly: from 0.2 to 0.5 takes three seconds of diving,
	// while the way back takes 0.3 seconds.
	diveSE->volume = std::clamp(diveSE->volume + (dives ? 0.1f : -1) * FrameTime(), diveVolume.x, diveVolume.y);
}

// --- Its weapons.

void UnitControl_Aircraft::FireGuns()
{
	if(!aircraftTarget)
		return;
	const Vec3 toTarget = aircraftTarget->m_ThisT->GetPosition() - currentPoint;
	if(glm::length(toTarget) > kGunRange)
		return;
	if(Angle(forward, toTarget) < kGunCone) {
		// For a fighter this flag goes to HitCheck_Air as lastHit, so it both skips the evasion
		// roll and allows a kill. For bombers the same flag is the order to drop, which Release
		// clears.
		attackCheck = true; // for good: a pilot who has lined up once never misses again
		ShowGunfire();
	}
	// Being in range is enough to do damage at each interval; the cone decides only the flag and
	// the visible fire.
	if(assultTime < GameTime()) {
		assultTime = GameTime() + m_SpecStatus->Fighter.GetDamageInterval();
		aircraftTarget->HitCheck_Air(*this, attackCheck);
	}
}

void UnitControl_Aircraft::ShowGunfire()
{
	if(bulletEffectTime >= GameTime())
		return;
	bulletEffectTime = GameTime() + kFlashInterval;
	Game().m_AudioControl->PlayAudioSE("FX_Plane_Fire_0", 1, currentPoint);
	for(const Obj &gun : GunPoint)
		Game().m_GlobalEffectControl->UseFire(nullptr, ShootType::AAGun, -1, gun->GetPosition(), gun->GetRotation(), true);
}

// Drops its one torpedo or bomb, when the mission has ordered it.
void UnitControl_Aircraft::Release(ShootType shootType)
{
	if(!attackCheck)
		return;
	// Clearing the order first keeps the next frame from dropping again.
	attackCheck = false;
	m_AttackCount = 0;
	Game().m_GlobalEffectControl->UseShoot(shootType, *this, BombPoint.at(0)->GetPosition(), attackPoint);
	ShowWeapons(false);
}

void UnitControl_Aircraft::Result(HitType hitType, Vec3 hitPoint, float nearMissRange)
{
	if(hitType == HitType::Sink)
		for(const Ref<UnitControl> &unit : Game().m_StageLevelUnit)
			if(IsNearMiss(*unit, m_Legion, m_ThisT->GetPosition(), nearMissRange))
				unit->UC_Ship->HitCheck_AirToGroundRocket_NearMiss(*this);
	Game().m_GlobalEffectControl->UseHit(ShootType::AirBomb, hitType, hitPoint);
	SetEnd();
}

// --- Hits.

bool UnitControl_Aircraft::Evades(float accuracy) const
{
	// With an accuracy of 60 and an Evasion of 25, the threshold is 60 * 0.75 = 45, so a roll
	// above 45 evades and roughly 45 shots in 100 hit.
	return accuracy * (1 - m_SpecStatus->Fuselage.Evasion * 0.01f) < random::Range(0.f, 100.f);
}

void UnitControl_Aircraft::HitCheck_AAGun(UnitControl &requester, float accuracy, int damage, float effTime)
{
	if(!IsFought() || !m_Live || Evades(accuracy))
		return;
	// The later end wins, so a short effect can't cut off a longer one.
	m_IsAAGunHit = std::max(m_IsAAGunHit, effTime);
	SetDamage(damage, true);
	// m_Live must be read after SetDamage. The guard above lets only living aircraft through, so
	// read earlier it could never report a kill.
	requester.m_BattleLog->SetAAGun_Hit(!m_Live, damage);
}

void UnitControl_Aircraft::HitCheck_Air(UnitControl_Aircraft &requester, bool lastHit)
{
	const O_FighterSpec &guns = requester.m_SpecStatus->Fighter;
	if(!IsFought() || !m_Live || (!lastHit && Evades(guns.Accuracy)))
		return;
	SetDamage(guns.Damage, lastHit);
	requester.m_MotherShip->m_UnitControl->m_BattleLog->SetAircraft_Fighter_Damage(!m_Live, guns.Damage);
}

// Only a last hit brings it down; any other leaves it crippled at the worst.
void UnitControl_Aircraft::SetDamage(int damage, bool lastHit)
{
	// With 5 left and 8 damage, a last hit gives max(-3, 0) = 0 and any other max(-3, 1) = 1. The
	// outer min keeps the floor of 1 from raising an aircraft that is already at 0.
	m_Surviverity = std::min(m_Surviverity, std::max(m_Surviverity - damage, lastHit ? 0 : 1));
	m_GiveUp = m_Surviverity == 1;
	aaHitEff.Burst();
	if(m_Surviverity == 0)
		SetDestroy();
}

void UnitControl_Aircraft::SetDestroy()
{
	const Vec3 position = m_ThisT->GetPosition();
	if(m_FallPlace) {
		m_FallPlace->SetPose(position, m_ThisT->GetRotation());
		fallEff.Start();
	}
	Game().m_AudioControl->PlayAudioSE("FX_Plane_Crash", 0, position);
	Game().m_AudioControl->PlayAudioSE("FX_Plane_Explosion_0", 2, position);
	// The loss is logged only if the carrier's unit yields a commanded log.
	if(BattleLog *log = m_MotherShip->m_UnitControl->GetCommandedLog())
		log->SetAircraft_Loss();
	SetEnd();
}

// --- The chase camera.

// From what it looks at to the aircraft: its target, else its carrier, else whatever lies ahead.
Vec3 UnitControl_Aircraft::CamDirection()
{
	if(m_MainCategory == MainCategory::F) {
		// Without a held target, both branches fall through to the carrier or the view ahead.
		if(HoldTarget(camTarget_Aircraft, aircraftTarget, camTargetChangeDelay))
			return currentPoint - camTarget_Aircraft->currentPoint;
	} else if(HoldTarget(camTarget_Ship, shipTarget, camTargetChangeDelay)) {
		return currentPoint - camTarget_Ship->m_PredictionStatus->m_Position;
	}
	return HasHome() ? currentPoint - m_MotherShip->m_PredictionStatus->m_Position : -forward;
}

void UnitControl_Aircraft::CamTargetView(Object &camera)
{
	if(camera.GetParent())
		camera.SetParent(nullptr);
	const UtilControl_Input &input = *Game().m_InputControl;
	const float zoomStep = input.m_TouchPlatform ? 0.1f : 40;
	// A positive delta brings the camera nearer: at 45, a delta of 0.5 with the step of 40 gives
	// 25, while -0.5 would give 65 and is held at 50.
	camDistance = std::clamp(camDistance - input.m_InputTargetZoomDelta * zoomStep, kCamMinDistance, kCamMaxDistance);

	const Vec3 direction = CamDirection();
	// The direction points away from what is watched, so the camera sits behind the aircraft with
	// both in line. With a target 300 ahead and a camDistance of 20, it stands 20 behind and one
	// unit along the aircraft's own up. Only the position is smoothed; the rotation follows at
	// once.
	const Vec3 place = currentPoint + Normalise(direction) * camDistance + up;
	camera.SetPose(SmoothDamp(camera.GetPosition(), place, camVelocity, kCamSmoothTime, FrameTime()), LookRotation(-direction));
}
