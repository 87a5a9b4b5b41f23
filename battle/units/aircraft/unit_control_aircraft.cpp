// An aircraft's set-up, its step, how it is readied for a sortie and whom it goes for.
#include "battle/units/aircraft/unit_control_aircraft.h"

#include "battle/control/battle_partners.h"
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_audio.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/effects/ribbon.h"

// Builds an aircraft once and then reuses it sortie after sortie. Init ties it to its carrier and
// model and parks it; Scramble arms it and makes it live; SetEnd takes it out of play and parks it
// again. Between those, OnStep passes control through take-off, mission, landing and status, and
// m_FlightPlan decides which of the first three acts. The leader refreshes the squadron's status
// and chooses the target, which the others copy from the leader's fields.
COMPONENT(UnitControl_Aircraft, m_WayGuide)

namespace {

constexpr Vec3 kParkingPlace{0, 10000, 0};
constexpr float kQuietDive = 0.01f; // the volume of the siren outside a dive

MainCategory CategoryOf(std::string_view code)
{
	constexpr std::pair<std::string_view, MainCategory> kCodes[] = {{"F", MainCategory::F},   {"T", MainCategory::TB},
	                                                                {"D", MainCategory::DB},  {"FB", MainCategory::FB},
	                                                                {"SC", MainCategory::SC}, {"AGR", MainCategory::AGR}};
	for(const auto &[known, category] : kCodes)
		if(known == code)
			return category;
	// An unknown code is no error: MissionOf has no mission for Other, so such an aircraft stays
	// in Plan once it gets there.
	return MainCategory::Other;
}

// On deck the two kinds of bomber stand in each other's place.
std::string DeckPlaceOf(const std::string &code) { return code == "T" ? "D" : code == "D" ? "T" : code; }

bool IsFought() { return Manager_Game::Instance()->m_GameSequence == SequenceType::Play; }

} // namespace

// --- Set-up.

void UnitControl_Aircraft::Init(Legion legion, int legionGroup, int unitNum, int squadronGroup, int squadronNum,
                                const O_AircraftSpecStatus &aircraftSpecStatus, Vec3 spawnCenter, Quat spawnRot, Obj body,
                                UnitControl_Ship *motherShip)
{
	if(m_WayGuide && !LevelEditor::Present())
		m_WayGuide->SetActive(false);
	m_ThisT = &GetObject();
	// The scatter lasts only for an aircraft without a home, since Park below moves the others
	// away.
	const Vec3 scatter{random::Range(-20.f, 20.f), random::Range(10.f, 12.f), random::Range(-20.f, 20.f)};
	m_ThisT->SetPose(spawnCenter + scatter, spawnRot);
	m_Legion = legion;
	m_LegionGroup = legionGroup;
	m_Number = unitNum;
	m_SquadronGroup = squadronGroup;
	m_SquardronNumber = squadronNum;
	m_SpecStatus = std::make_shared<O_AircraftSpecStatus>(aircraftSpecStatus);
	m_MainCategory = CategoryOf(m_SpecStatus->Category);
	// Must follow the spec and category above, because the leader's place on deck is looked up by
	// m_SpecStatus->Category.
	SetMotherShip(motherShip);

	m_Live = false;
	m_Surviverity = 0;
	// Without a carrier afloat it skips the deck and begins at Plan, where the mission takes over
	// once it is live.
	if(HasHome())
		Park();
	else
		m_FlightPlan = FlightPlan::Plan;
	SetMoveStatus();
	SetResourceStatus(body);
	m_Init = true;
}

void UnitControl_Aircraft::SetMotherShip(UnitControl_Ship *motherShip)
{
	m_MotherShip = motherShip;
	// Without a ship or her body the deck points keep their former values.
	if(!motherShip || !motherShip->m_UnitBody)
		return;
	m_TakeOffPoint = motherShip->m_UnitBody->Find("Pos_TakeOff");
	m_LandingPoint = motherShip->m_UnitBody->Find("Pos_Landing");
	if(IsLeader())
		m_DackUnit = motherShip->m_UnitBody->TryFind("DeckPlanes/Pos_" + DeckPlaceOf(m_SpecStatus->Category));
}

void UnitControl_Aircraft::SetDackUnit(bool isActive) const
{
	if(m_DackUnit)
		m_DackUnit->SetActive(isActive);
}

bool UnitControl_Aircraft::HasHome() const
{
	return m_MotherShip &&
	       (m_MotherShip->m_SlotStatus == ShipSlotStatus::Play || m_MotherShip->m_SlotStatus == ShipSlotStatus::Stay);
}

void UnitControl_Aircraft::Park()
{
	SetPlan(FlightPlan::Stay);
	m_ThisT->SetPosition(kParkingPlace);
}

void UnitControl_Aircraft::SetResourceStatus(Obj body)
{
	// Casual mode leaves tipEff, engineSE and diveSE unset, which is why their users test them
	// first.
	if(Manager_Game::Instance()->m_EditControl.m_CasualMode)
		Destroy(Find("Condition"));
	else
		SetEffects();

	UnitBody = body;
	UnitBody->SetParent(m_ThisT);
	UnitBody->SetLocalPosition(kZero);
	UnitBody->SetLocalEuler(kZero);
	UnitBodyBound = UnitBody->Get<MeshRenderer>()->GetBounds();
	// Comes after SetEffects, because a Prop_Trail part clones tipEff.
	for(const Obj &part : UnitBody->Children())
		TakeModelPart(part);
	SetTrail(false);
}

void UnitControl_Aircraft::SetEffects()
{
	aaHitCloseEff = ParticleGroup(Find("Condition/FX_AA_Exp"));
	aaHitEff = ParticleGroup(Find("Condition/FX_AA_Hit"));
	m_FallPlace = Find("Condition/FX_Plane_Fall");
	m_FallPlace->SetParent(m_ThisT->GetParent()); // it stays where the aircraft fell
	fallEff = ParticleGroup(m_FallPlace);
	tipEff = m_ThisT->TryFind("Condition/FX_Plane_Tips");
	if(tipEff)
		tipEff->SetActive(false);

	EffectControl_Audio &audio = *Manager_Game::Instance()->m_AudioControl;
	engineSE = audio.PlayLoop("FX_Plane_Engine_Idle_0", *m_ThisT);
	if(m_MainCategory == MainCategory::DB)
		diveSE = audio.PlayLoop("FX_Plane_Dive_0", *m_ThisT);
	if(diveSE) {
		// The range runs from quiet to the loop's own volume, so that must be read before the next
		// line overwrites it. A loop at 0.6 gives 0.01 to 0.6; one at 0.005 gives 0.01 to 0.01.
		diveVolume = {kQuietDive, std::max(kQuietDive, diveSE->volume)};
		diveSE->volume = kQuietDive;
	}
}

void UnitControl_Aircraft::TakeModelPart(Obj part)
{
	const std::string &name = part->GetName();
	auto has = [&](const char *word) { return name.find(word) != std::string::npos; };
	if(name == "Prop_Turn") {
		PropOBJ.push_back(part);
		if(Component *ownTurning = part->Get("RotateProp"))
			ownTurning->SetEnabled(false);
	} else if(name == "Pos_Gunfire") {
		GunPoint.push_back(part);
	} else if(name == "Pos_Bomb") {
		// The exact name has to be tested before the word Bomb below, or the release point would
		// be taken for a visible weapon.
		BombPoint.push_back(part);
	} else if(has("Bomb") || has("Torpedo")) {
		WeaponDeco.push_back(part);
	} else if(name == "Prop_Trail") {
		if(!tipEff)
			return;
		const Obj trail = Clone(tipEff, m_ThisT);
		// The clone hangs on the aircraft and not on the body, so the body's scale is applied by
		// hand: a part at 4 on a body scaled by 0.5 belongs at 2.
		trail->SetLocalPosition(part->GetLocalPosition() * UnitBody->GetLocalScale());
		trail->SetActive(true);
		TrailEff.emplace_back(trail);
	} else if(name == "Trail") {
		part->SetActive(true);
		// The trail's own time is kept because SetTrail sets it to 0 when switching off.
		TrailR.push_back({part->Get<TrailRenderer>(), part->Get<TrailRenderer>()->time});
	} else if(has("Gear")) {
		LandingGearOBJ.push_back({part, has("GearF")});
	} else {
		// A part whose name matches nothing above is hidden, so a new kind of visible part needs a
		// branch here.
		part->SetActive(false);
	}
}

void UnitControl_Aircraft::SetTrail(bool active)
{
	// OnStep asks for trails at every step; only a change gets past this line.
	if(std::exchange(m_TrailsOn, active) == active)
		return;
	for(ParticleGroup &tip : TrailEff)
		tip.SetPlaying(active);
	for(const Contrail &contrail : TrailR) {
		contrail.renderer->time = active ? contrail.time : 0;
		contrail.renderer->SetEnabled(active);
	}
}

void UnitControl_Aircraft::ShowWeapons(bool shown)
{
	for(const Obj &weapon : WeaponDeco)
		weapon->SetActive(shown);
}

// --- Its step.

UnitControl_Aircraft &UnitControl_Aircraft::Leader() const { return *m_SquadronInfo->Member[0]; }

void UnitControl_Aircraft::OnStep()
{
	// A fallen leader still goes on, since the squadron's status is refreshed through it.
	if(m_Prepared && !m_Live && !IsLeader())
		return;
	const Manager_Game *game = Manager_Game::Instance();
	if(!m_Init || !game || game->m_GameSequence == SequenceType::Ready)
		return;
	if(IsLeader())
		m_SquadronInfo->Refresh_SquadronStatus();
	if(!m_Prepared) {
		Prepare();
		return;
	}
	if(!m_Live)
		return;

	// Any of the steps may end the sortie.
	SetTrail(true);
	// The order lets a change of plan take effect within the same step: when TakeOff sets Plan,
	// the mission flies at once, and when the mission sets Approach, Landing follows.
	TakeOff();
	if(m_Live)
		m_Mission.Advance();
	if(m_Live)
		Landing();
	if(m_Live)
		Status();
	if(m_WayGuide && m_WayGuide->IsActive() && m_FlightPlan != FlightPlan::Stay)
		m_WayGuide->SetPosition(wayPoint);
}

void UnitControl_Aircraft::Prepare()
{
	m_Prepared = true;
	// The mission is chosen by category once and kept, so this must wait for Init, which OnStep
	// ensures through m_Init.
	m_Mission = Mission();
	m_Mission.Advance();
	if(m_MainCategory == MainCategory::FB)
		m_Attack = FlatBomber_Attack();
	else if(m_MainCategory == MainCategory::SC)
		m_Attack = SpecialCargo_Attack();
	m_Attack.Advance();
}

// --- A sortie.

void UnitControl_Aircraft::Scramble()
{
	m_IsAAGunHit = 0;
	m_Live = true;
	m_GiveUp = false;
	m_Surviverity = m_SpecStatus->Fuselage.Survivability;
	// Set before the target is sought, as SetShipTarget puts it back to 0 when there is no
	// fighting. It also stops a string of bombs left from the last sortie, which runs on only
	// while the count is 0.
	m_AttackCount = 1;
	UnitBody->SetActive(true);
	squadronTarget = nullptr;
	targetUC = nullptr;

	// A rocket gets no Ready plan; it waits until SpecialCargo_Attack gives it Assult.
	if(m_MainCategory == MainCategory::AGR) {
		JoinCargoAircraft();
		return;
	}
	if(m_MainCategory == MainCategory::F)
		SetAircraftTarget();
	else
		SetShipTarget();
	m_FlightPlan = FlightPlan::Ready;
}

// A rocket does not take off: the cargo aircraft with its own number carries it.
void UnitControl_Aircraft::JoinCargoAircraft()
{
	// Rocket number 2 goes to Member[2] of the first SC squadron with at least three members. If
	// there is none, it stays uncarried.
	for(const LegionAircraftSquadronInfo *squadron : m_MotherShip->m_SquadronInfo)
		if(squadron->Type == MainCategory::SC && size_t(m_Number) < squadron->Member.size()) {
			squadron->Member[size_t(m_Number)]->m_CargoAircraft = this;
			return;
		}
}

void UnitControl_Aircraft::SetEnd()
{
	m_Live = false;
	m_IsAAGunHit = 0;
	m_FlightSequence = FlightSequence::None;
	// Zero means that no turn has been given yet; a time left over would let the next sortie start
	// out of turn.
	takeOffTime = 0;
	UnitBody->SetActive(false);
	ShowWeapons(true);
	// Before Park, so that no trail is drawn to the parking place.
	SetTrail(false);
	if(engineSE)
		engineSE->Stop();
	Park();
}

// --- Targets. The leader asks her carrier; the others take hers.

void UnitControl_Aircraft::SetAircraftTarget()
{
	if(!IsFought()) {
		aircraftTarget = nullptr;
	} else if(IsLeader()) {
		squadronTarget = m_MotherShip->m_UC_AI->GetFigherTarget(squadronTarget);
		aircraftTarget = squadronTarget ? squadronTarget->GetLiveMember() : nullptr;
	} else {
		squadronTarget = Leader().squadronTarget;
		aircraftTarget = Leader().aircraftTarget;
	}
	TargetOBJ = aircraftTarget ? aircraftTarget->UnitBody : nullptr;
	// A squadron with no live member is forgotten, so the next request to the carrier starts from
	// none.
	if(!aircraftTarget)
		squadronTarget = nullptr;
}

void UnitControl_Aircraft::SetShipTarget()
{
	if(!IsFought()) {
		m_AttackCount = 0;
		SetShipTarget(nullptr);
	} else if(IsLeader()) {
		SetShipTarget(m_MotherShip->m_UC_AI->GetAttackerTarget(m_MainCategory, targetUC));
	} else {
		// targetUC is not copied, so on a follower it does not tell the squadron's target.
		shipTarget = Leader().shipTarget;
		TargetOBJ = Leader().TargetOBJ;
	}
}

void UnitControl_Aircraft::SetShipTarget(UnitControl *uc_Target)
{
	targetUC = uc_Target;
	shipTarget = uc_Target ? uc_Target->UC_Ship : nullptr;
	TargetOBJ = shipTarget ? shipTarget->m_UnitBody : nullptr;
}
