// The clock of the fortress map, the turns that it hands out, and the naval battles in between.

#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/battle_partners.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/hud/results/ingame_normal_result_ui.h"
#include "battle/units/ship/unit_control_ship.h"
#include "battle/units/unit_control.h"
#include "core/kit/elements.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "modes/fortress/fortress_hud.h"
#include "modes/fortress/manager_fortress.h"
#include "modes/fortress/map_model.h"
#include "modes/fortress/players.h"

namespace Hexmarch {
namespace {

constexpr double kLoadingFade = 0.15; // until the loading panel covers the map

UnitSpecStatus_PVE::BattleOutcome OutcomeOf(const LegionUnitGroupInfo &group)
{
	UnitSpecStatus_PVE::BattleOutcome outcome;
	for(const Handle<UnitControl_Ship> &ship : group.m_Member)
		outcome.push_back(ship && ship->m_SlotStatus == ShipSlotStatus::Play ? ship->m_UnitControl->GetSurvivability() : 0);
	return outcome;
}

const FortressHandBack handBack([](LegionUnitGroupInfo *ally, LegionUnitGroupInfo *enemy) {
	if(Manager_Fortress::Instance() && Turn().BattleSequence == SequenceType::Play)
		Turn().SetBattleEnd(OutcomeOf(*ally), OutcomeOf(*enemy), Manager_UI_Loading::Instance()->BI_Ingame->AbandonCheck);
});

FortressSide SideOf(const Handle<Fortress_Object> &unit)
{
	const UnitSpecStatus_PVE &status = *unit->UnitSpecStatus;
	return {unit, status.PlayerNumber, *status.FleetInfo, status.CurrentStatus.Live, status.GetSurvivabilityRate(true)};
}

float TurnCount(const Handle<Fortress_Object> &unit) { return unit->UnitSpecStatus->CurrentStatus.GetTurnCount(); }

} // namespace

// Equal times keep the board's order.
void Manager_Fortress::Control_TimeLineSort()
{
	_TimeLine_Sort.clear();
	for(const Handle<Unit> &listed : CellGrid->Units) {
		const Handle<Fortress_Object> unit = MapUnit(listed);
		_TimeLine_Sort.insert(std::ranges::upper_bound(_TimeLine_Sort, TurnCount(unit), {}, TurnCount), unit);
	}
}

Routine Manager_Fortress::Control_UnitTurnAction()
{
	while(TurnUnitStatus.GameSequence != SequenceType::Play)
		co_await NextFrame();
	while(true) {
		const float clock = World::Get().Clock.Delta();
		TurnUnitStatus.PlayTime += clock;
		RunFlights(clock);
		// The order is made anew in every frame, also while a turn holds this pass up.
		for(size_t i = 0; i < _TimeLine_Sort.size(); i++) {
			const Handle<Fortress_Object> unit = _TimeLine_Sort[i];
			_TurnStatus = TurnStatus::Flow;
			if(!unit)
				continue;
			unit->UnitSpecStatus->SetDebuff();
			if(unit->UnitSpecStatus->CurrentStatus.Delay_Refresh(clock) <= 0)
				co_await PlayTurn(unit);
		}
		co_await NextFrame();
	}
}

void Manager_Fortress::RunFlights(float clock)
{
	auto isGone = [](const auto &flight) { return !flight; };
	for(const Handle<Fortress_Torpedo> &salvo : Torpedos)
		if(salvo->Move(clock) || salvo->Attack())
			Destroy(&salvo->GetObject());
	std::erase_if(Torpedos, isGone);
	for(const Handle<Fortress_Aircraft> &squadron : Aircraft)
		if(squadron->Play(clock))
			Destroy(&squadron->GetObject());
	if(std::erase_if(Aircraft, isGone) == 0)
		return;
	for(const Handle<Unit> &unit : CellGrid->Units)
		std::erase_if(MapUnit(unit)->Fighter, isGone);
	SetDetection();
}

Routine Manager_Fortress::PlayTurn(Handle<Fortress_Object> unit)
{
	::TurnUnitStatus &turn = TurnUnitStatus;
	_TurnStatus = TurnStatus::Start;
	turn.SetTurnUnit(unit);
	CellGrid->RefreshTurn(*unit);
	SelectActingUnit();
	do {
		co_await NextFrame();
		if(turn.Target && !turn.ActionWait && !unit->IsUnderWay())
			co_await FightBattle();
	} while(unit && (_TurnStatus != TurnStatus::End || turn.IsActionRunning()));
	if(unit)
		unit->OnTurnEnd();
	turn.SetTurnUnit(nullptr);
	ClearMarks();
	CellGrid->SetState<CellGridStateBlockInput>();
}

Routine Manager_Fortress::FightBattle()
{
	::TurnUnitStatus &turn = TurnUnitStatus;
	Clock &clock = World::Get().Clock;
	const FortressEncounter encounter{SideOf(turn.Unit), SideOf(turn.Target)};
	turn.BattleSequence = SequenceType::Play;
	if(!StartBattle(encounter))
		turn.BattleSequence = SequenceType::End;
	Popup_Surrender->SetActive(false);
	m_CanvasRoot->SetActive(false);
	for(const double covered = clock.RealTime() + kLoadingFade; clock.RealTime() < covered;)
		co_await NextFrame();
	Map->SetActive(false);
	GameCamera->GetObject().SetActive(false);
	while(turn.BattleSequence == SequenceType::Play)
		co_await NextFrame();
	clock.TimeScale = 1;
	ShowMap();
	SettleBattle();
}

// The cell goes to whoever is left. A defender who lives holds it, and the attacker falls back.
void Manager_Fortress::SettleBattle()
{
	const Handle<Fortress_Object> attacker = TurnUnitStatus.Unit, defender = std::exchange(TurnUnitStatus.Target, nullptr);
	for(Fortress_Object *unit : {defender.get(), attacker.get()}) {
		unit->Model->Show(*unit->UnitSpecStatus);
		unit->HitCheck();
	}
	if(attacker && defender)
		attacker->FallBack();
	if(defender)
		defender->Occupy(*defender->Cell);
	if(attacker)
		SelectActingUnit();
}

// --- Actions

void Manager_Fortress::SetTurnActionType(TurnActionType actionType)
{
	if(!TurnUnitStatus.Unit)
		return ClearMarks();
	if(actionType != TurnActionType::Cancel && !TurnUnitStatus.SelectActionEnabled(actionType))
		return;
	TurnUnitStatus.SelectTurnAction(actionType);
	SelectActingUnit();
}

void Manager_Fortress::SelectActingUnit() { CellGrid->SetState<CellGridStateUnitSelected>(TurnUnitStatus.Unit); }

void Manager_Fortress::ClearMarks()
{
	for(const Handle<Unit> &unit : CellGrid->Units) {
		MapUnit(unit)->SetTargetUI("");
		MapUnit(unit)->HireCheck = false;
	}
	CellGrid->UnMarkCells();
}

void Manager_Fortress::ActionClick(std::string actionType)
{
	if(!MayPlayerAct())
		return;
	PlaySound();
	SetTurnActionType(EnumParse<TurnActionType>(actionType));
}

void Manager_Fortress::TurnEndClick()
{
	if(!MayPlayerAct())
		return;
	PlaySound();
	TurnEnd();
}

void Manager_Fortress::SetTorpedoAim()
{
	if(!m_Aim)
		m_Aim = StartRoutine(_SetTorpedoAim());
}

// The salvo goes when the pointer is let go.
Routine Manager_Fortress::_SetTorpedoAim()
{
	do {
		co_await NextFrame();
		if(TurnUnitStatus.ActionType != TurnActionType::Torpedo)
			co_return;
		m_Hud->Aim(input::PointerPosition());
	} while(input::PointerHeld());
	if(!input::PointerUp())
		co_return; // another window has taken the mouse
	TurnUnitStatus.Unit->Attack_Ready_Torpedo();
	TurnUnitStatus.Unit->Attack_Ready_TorpedoShoot(std::exchange(torpedoCount, 1));
}

void Manager_Fortress::SetTorpedoCount(int count)
{
	if(TurnUnitStatus.Unit)
		torpedoCount =
		        std::max(1, std::min(torpedoCount + count, TurnUnitStatus.Unit->UnitSpecStatus->CurrentStatus.TorpedoCapacity));
}

} // namespace Hexmarch
