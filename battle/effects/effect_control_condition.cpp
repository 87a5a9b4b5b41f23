/*
 * Init ties the component to one ship, prunes the children down to the effects that suit her
 * category and guns, and prepares silent loops for her troubles. After that OnStep reads her slot
 * status each frame. In Play the Show methods bring every effect into line with her records, on
 * Destroy her end starts once and the living effects stop, and in any other status everything is
 * stopped. Because the state is read afresh each frame, other code need not report a change here.
 */
#include "battle/effects/effect_control_condition.h"

#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/control/util_control_camera.h"
#include "battle/effects/effect_control_audio.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/effects/ribbon.h"

COMPONENT(EffectControl_Condition, m_Sonar_Interval)

namespace {

Manager_Game &Game() { return *Manager_Game::Instance(); }

std::string_view DestroyEffectOf(const UnitControl_Ship &ship)
{
	// An empty name means that the unit has no such effect, and KeepOnly then removes all the
	// choices. Extra units get one only as a surface fort or a CG; among the others, whatever is
	// not DD, SS or CL takes the BB effect.
	const MainCategory category = ship.m_MainCategory;
	if(ship.m_UnitType == UnitType::Extra) {
		if(category == MainCategory::FT && ship.m_SpecStatus->ObjectResourceIndex.find("SurfaceFort") != std::string::npos)
			return "FT_SurfaceFort_01_Death";
		return category == MainCategory::CG ? "CG_Destroy_01" : "";
	}
	if(category == MainCategory::DD || category == MainCategory::SS)
		return "DD_Ship_Sink";
	return category == MainCategory::CL ? "CA_Ship_Sink" : "BB_Ship_Sink";
}

std::string SizeOf(MainCategory category) { return category == MainCategory::BB ? "BB" : category == MainCategory::CL ? "CA" : "DD"; }

std::string_view TurretEffectOf(const O_MainGunSpec &guns)
{
	constexpr std::string_view kByCalibre[] = {"DD_Breakdown_MainGun", "CA_Breakdown_MainGun", "BB_Breakdown_MainGun"};
	// Only the first calibre counts, so a ship with mixed guns shows one kind of breakdown on all
	// her gun mounts.
	return guns.UseCheck ? kByCalibre[size_t(CalibreClassOf(guns.Size.at(0)))] : "";
}

// A radius of 0 hides it.
void ShowRing(const Obj &ring, float radius)
{
	if(!ring)
		return;
	ring->SetActive(radius != 0);
	if(radius == 0)
		return;
	// The scale is the diameter: a radius of 30 gives 60.
	ring->SetLocalScale(Vec3(2 * radius));
	// The world angle is reset on each call, so the ring stays level while the hull rolls and
	// turns.
	ring->SetEuler(kZero);
}

} // namespace

void EffectControl_Condition::Trouble::Set(bool lasting)
{
	effect.SetPlaying(lasting);
	// This is called every frame, so the sound is touched only on a change; otherwise the loop
	// would start over each time. There may be no sound at all, since PlayLoop gives none in
	// casual mode.
	if(!sound || sound->IsPlaying() == lasting)
		return;
	if(lasting)
		sound->Play();
	else
		sound->Stop();
}

// --- Set-up

void EffectControl_Condition::Init(UnitControl_Ship &ship)
{
	m_ShipControl = &ship;
	GetObject().SetLocalPosition(ship.m_PredictionStatus->m_BodyCenter + kUp * Game().m_EditControl.m_WaterEffectUp);
	GetObject().SetLocalEuler(kZero);
	// A unit may lack any of the three rings, and ShowRing passes over a missing one.
	m_AreaAlarm = GetObject().TryFind("RangeUI");
	m_WeaponRange = GetObject().TryFind("RangeUI_WeaponRange");
	m_AiRange = GetObject().TryFind("RangeUI_AiRange");
	m_TrailerLink = Find("TrailerLink")->GetAllBelow<LineRenderer>(true);

	const std::string size = SizeOf(ship.m_MainCategory);
	m_Destroy_Eff = ParticleGroup(KeepOnly(
	        DestroyEffectOf(ship), {"CG_Destroy_01", "FT_SurfaceFort_01_Death", "DD_Ship_Sink", "CA_Ship_Sink", "BB_Ship_Sink"}));
	// For anything but an SS the child is removed and the group stays empty, which is what
	// ShowSonar checks first.
	m_Sonar_Eff = ParticleGroup(KeepOnly(ship.m_MainCategory == MainCategory::SS ? "FX_Sonar" : "", {"FX_Sonar"}));
	m_Debuff_Flood = {
	        ParticleGroup(KeepOnly(size + "_Breakdown_Flood", {"BB_Breakdown_Flood", "CA_Breakdown_Flood", "DD_Breakdown_Flood"})),
	        TakeLoop("FX_Debuff_Flood_0")};
	m_Debuff_Fire = {
	        ParticleGroup(KeepOnly(size + "_Breakdown_Fire", {"BB_Breakdown_Fire", "CA_Breakdown_Fire", "DD_Breakdown_Fire"})),
	        TakeLoop("FX_Debuff_FIre_0")};
	// Only the sound is set here: the visible part of a breakdown belongs to the single mounts.
	m_Debuff_Break.sound = TakeLoop("FX_Debuff_Break_0");
	SetUpMounts(ModuleType::Torpedo, Find("All_Breakdown_Torpedo"));
	SetUpMounts(ModuleType::MainGun, KeepOnly(TurretEffectOf(ship.m_SpecStatus->MainGun),
	                                          {"DD_Breakdown_MainGun", "CA_Breakdown_MainGun", "BB_Breakdown_MainGun"}));

	// All is stopped before the object is made active, so that nothing flashes up or sounds at the
	// start.
	AllStop(true);
	GetObject().SetActive(true);
	m_IsInit = true;
}

// Of children that stand for each other, all but one are removed.
Obj EffectControl_Condition::KeepOnly(std::string_view chosen, std::initializer_list<std::string_view> choices)
{
	for(std::string_view choice : choices)
		if(choice != chosen)
			Destroy(Find(choice));
	return chosen.empty() ? Obj() : Find(chosen);
}

Handle<SoundSource> EffectControl_Condition::TakeLoop(std::string_view index)
{
	// PlayLoop hands over a source that is already playing, and marks it to play on start if this
	// object is still inactive. Both are undone here, so that the loop waits for Trouble::Set.
	const Handle<SoundSource> loop = Game().m_AudioControl->PlayLoop(index, GetObject());
	if(loop) {
		loop->playOnStart = false;
		loop->Stop();
	}
	return loop;
}

// Each mount gets a copy. These effects are in the model's metres, so a copy keeps its own scale.
void EffectControl_Condition::SetUpMounts(ModuleType type, Obj effect)
{
	if(!effect)
		return;
	const std::vector<ModuleStatus> &modules = m_ShipControl->m_ModuleStatus;
	for(size_t number = 0; number < modules.size(); number++)
		if(modules[number].Type == type) {
			const Obj copy = Clone(effect, modules[number].Root);
			copy->SetLocalPosition(kZero);
			copy->SetLocalEuler(kZero);
			// The number is the position in m_ModuleStatus, not a count of mounts of this type:
			// torpedo mounts at positions 2 and 5 keep 2 and 5. ShowBreakdowns uses it to ask for
			// the module's state.
			m_Mounts.push_back({int(number), ParticleGroup(copy)});
		}
	// The original goes last, since every copy is made from it.
	Destroy(effect);
}

// --- Every frame

void EffectControl_Condition::OnStep()
{
	if(!m_IsInit || !Manager_Game::Instance())
		return;
	const ShipSlotStatus slot = m_ShipControl->m_SlotStatus;
	if(slot != ShipSlotStatus::Play && slot != ShipSlotStatus::Destroy)
		return AllStop(false);
	// Cleared so that the next call of AllStop does its work again.
	isAllStop = false;
	if(slot == ShipSlotStatus::Play)
		SetCondition();
	else if(!std::exchange(m_IsSinked, true)) {
		// m_IsSinked is never cleared, so this runs once for the component, however long the
		// status lasts.
		m_Destroy_Eff.Start();
		StopLivingEffects();
	}
}

void EffectControl_Condition::AllStop(bool forced)
{
	// Repeated calls do nothing until OnStep clears the flag; a forced one goes through
	// regardless.
	if(std::exchange(isAllStop, true) && !forced)
		return;
	m_Destroy_Eff.Stop();
	StopLivingEffects();
}

// The destroy effect is left out on purpose: OnStep calls this right after starting it.
void EffectControl_Condition::StopLivingEffects()
{
	m_Sonar_Eff.Stop();
	for(const Obj &ring : {m_AreaAlarm, m_WeaponRange, m_AiRange})
		ShowRing(ring, 0);
	for(const Handle<LineRenderer> &line : m_TrailerLink)
		line->SetEnabled(false);
	for(Trouble *trouble : {&m_Debuff_Flood, &m_Debuff_Fire, &m_Debuff_Break})
		trouble->Set(false);
	for(Mount &mount : m_Mounts)
		mount.effect.Stop();
}

void EffectControl_Condition::SetCondition()
{
	UnitControl_Ship &ship = *m_ShipControl;
	ShowSonar();
	ShowAlarmRing();
	if(ship.m_UnitType == UnitType::Ship) {
		ShowRangeRings();
		ShowTowLines();
	}
	m_Debuff_Flood.Set(!ship.m_DS_Flood.GetEndCheck());
	m_Debuff_Fire.Set(!ship.m_DS_Fire.GetEndCheck());
	ShowBreakdowns();
}

void EffectControl_Condition::ShowSonar()
{
	if(m_Sonar_Eff.IsEmpty())
		return;
	const bool dived = m_ShipControl->DiveCheck();
	m_Sonar_Eff.SetPlaying(dived);
	// m_Sonar_Time is when the next ping is due. With an interval of 10, a ping at second 12
	// allows the next one after second 22. Surfacing does not reset it, so a quick second dive may
	// stay silent at first.
	if(!dived || m_Sonar_Time >= GameTime())
		return;
	m_Sonar_Time = GameTime() + m_Sonar_Interval;
	Game().m_AudioControl->PlayAudioSE("FX_Dive_Sonar_0", 1, m_ShipControl->m_UnitControl->GetCurrentPos());
}

// How near the player has to come: to start an induce, or to drop depth charges.
void EffectControl_Condition::ShowAlarmRing()
{
	const UnitControl &unit = *m_ShipControl->m_UnitControl;
	// The objective goes before the dive, and if neither applies the radius stays 0 and the ring
	// is hidden.
	float radius = 0;
	if(unit.GetObjectiveType() == StageLevel_ObjectiveType::EnduceValue)
		radius = unit.GetEnduceTriggerRange();
	else if(unit.DetectCheck && m_ShipControl->DiveCheck())
		radius = m_ShipControl->m_SpecStatus->DepthCharge.GetReadyRange();
	ShowRing(m_AreaAlarm, radius);
}

// The selected ship shows how far her weapons reach, a carrier how far she keeps off.
void EffectControl_Condition::ShowRangeRings()
{
	const UnitControl_Ship &ship = *m_ShipControl;
	const Ref<UtilControl_Camera> &camera = Game().m_CamControl;
	const bool selected = camera && camera->GetSelectUnit_Main() == ship.m_UnitControl;
	const bool flies = ship.m_MainCategory == MainCategory::CV || ship.m_MainCategory == MainCategory::AF;
	// The two conditions exclude each other, so at most one of these rings shows at a time.
	ShowRing(m_WeaponRange, selected && !flies ? ship.m_SpecStatus->ShootRange(Game().m_EditControl.m_WeaponRangeType) : 0);
	ShowRing(m_AiRange, selected && flies ? ship.m_UC_AI->m_BattleRange : 0);
}

void EffectControl_Condition::ShowTowLines()
{
	const UnitControl_Ship &ship = *m_ShipControl;
	if(!ship.m_Trailer)
		return;
	const bool towed = ship.m_Trailer->m_SlotStatus == ShipSlotStatus::Play;
	// From where her root sat before the tow: it has sailed on without her since.
	const Object &body = *ship.m_UnitBody;
	const Vec3 bow = body.GetPosition() - body.Forward() * ship.m_PredictionStatus->m_BodyCenter.z + kUp * ship.m_SpecStatus->Hull.Draft;
	for(bool right : {true, false}) {
		// The first line is the right one, the second the left. Both ends are set each frame
		// because both ships move.
		LineRenderer &line = *m_TrailerLink.at(right ? 0 : 1);
		line.SetEnabled(towed);
		line.SetPoint(0, bow);
		line.SetPoint(1, ship.m_Trailer->m_PredictionStatus->BodyTrailPointWorld(right));
	}
}

void EffectControl_Condition::ShowBreakdowns()
{
	// Each mount shows its own breakdown, but a single loop sounds for all of them, for as long as
	// at least one is broken.
	bool anyBroken = false;
	for(Mount &mount : m_Mounts) {
		const bool broken = !m_ShipControl->GetModule(mount.moduleNum).RepairEndCheck();
		mount.effect.SetPlaying(broken);
		anyBroken |= broken;
	}
	m_Debuff_Break.Set(anyBroken);
}
