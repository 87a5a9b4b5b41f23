// How a battle is decided, and what happens from then until its result is shown.

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/battle_partners.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/util_control_camera.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/ship/unit_control_ship.h"
#include "rules/battle_earnings.h"

namespace {

using enum ObjectiveResultType;

// After the player's fleet an exercise has two groups for each of its routes: 1 goes with 4, 2 with 5 and 3 with 6.
constexpr size_t kFirstPartner = 1 + Exercise::kRoutes;
constexpr float kEscortAlertRange = 325;
constexpr const char *kFirstTutorialEnd = "01000205", *kFirstTutorialEpilogue = "01000006";

std::string FillIn(std::string text, const std::array<int, 5> &counts)
{
	for(size_t number = 0; number < counts.size(); number++) {
		const std::string mark = "#" + std::to_string(number + 1);
		// Each replacement takes one mark out, so the search ends. With counts 1, 4 and 6, "Route
		// #1: #2/#3" becomes "Route 1: 4/6".
		for(size_t at; (at = text.find(mark)) != text.npos;)
			text.replace(at, mark.size(), std::to_string(counts[number]));
	}
	return text;
}

// The index is taken by value, so that the routine has its own copy while it waits. Without a
// director it ends at once, and the wait asks for the director anew each time, as it may be gone
// by then.
Routine PlayDialog(std::string index)
{
	if(DialogDirector *director = DialogDirector::Present())
		director->DialogStart(index, false);
	co_await While([] { return DialogDirector::Present() && DialogDirector::Present()->IsDialog(); });
}

} // namespace

// --- The exercises' scripts

void Manager_Game::SetControl()
{
	// SetObjective_Daily refreshes nothing itself and reads the groups as this loop leaves them.
	for(const Ref<LegionUnitGroupInfo> &group : m_GroupInfo)
		group->RefreshGroupInfo();
	if(m_BattleInfo->BattleType == BattleType::Daily03)
		AlertConvoys();
	else if(m_BattleInfo->BattleType == BattleType::Daily02)
		ReleaseReserves();
}

// A convoy's escort keeps its course until somebody comes near. From then on it fights, and has to be sunk.
void Manager_Game::AlertConvoys()
{
	auto seesIntruder = [](const UnitControl_Ship *ship) {
		return ship->m_UC_AI && ship->m_UC_AI->GetInvadeUnit(kEscortAlertRange);
	};
	for(size_t number = kFirstPartner; number < m_GroupInfo.size(); number++) {
		LegionUnitGroupInfo &escort = *m_GroupInfo[number];
		// The test for an empty group comes first because the first member is used next. One ship
		// that sees an intruder is enough to alert the whole group.
		if(escort.m_Member.empty() || escort.m_Member[0]->GetWayPoint(true) == kNoPoint ||
		   std::ranges::none_of(escort.m_Member, seesIntruder))
			continue;
		escort.m_GroupInfo->ObjectiveType = StageLevel_ObjectiveType::DestroyCount;
		escort.m_GroupInfo->ObjectiveCount = int(escort.m_Member.size());
		for(UnitControl_Ship *ship : escort.m_Member)
			ship->SetManualTarget_Point(kNoPoint);
	}
}

// The first salvage begins by itself. The raiders of the others wait until the player has begun theirs.
void Manager_Game::ReleaseReserves()
{
	// Gives null for a missing or empty group, so number + kRoutes may run past the end of the
	// list.
	auto firstOf = [this](size_t number) {
		return number < m_GroupInfo.size() && !m_GroupInfo[number]->m_Member.empty() ? m_GroupInfo[number]->m_Member[0].get()
		                                                                             : nullptr;
	};
	for(size_t number = 0; number < m_GroupInfo.size(); number++) {
		// With three routes, group 2 waits on group 5: its ships are released once the first ship
		// of group 5 has its EnduceTrigger set.
		const UnitControl_Ship *first = firstOf(number), *salvage = firstOf(number + Exercise::kRoutes);
		if(!first)
			continue;
		if(number == kFirstPartner) {
			if(!first->m_UnitControl->EnduceTrigger)
				first->m_UnitControl->SetEnduceCheck(true);
		} else if(first->m_SlotStatus == ShipSlotStatus::Stay && salvage && salvage->m_UnitControl->EnduceTrigger)
			for(UnitControl_Ship *ship : m_GroupInfo[number]->m_Member)
				ship->SetStayControl(true);
	}
}

// --- The decision

ObjectiveResultType Manager_Game::SetObjective()
{
	// GetObjectiveInfo also calls this, just to fill the counts; an early return leaves them as
	// they were.
	if(m_AbandonCheck || GetTimeOver())
		return Fail;
	int targets = 0, succeeded = 0, failed = 0, live = 0, current = 0, needed = 0;
	for(const Ref<LegionUnitGroupInfo> &group : m_GroupInfo) {
		group->RefreshGroupInfo();
		const ObjectiveResultType result = group->ObjectiveResult;
		// A Controlable group that fails ends the battle even without an ObjectiveAlarm, so this
		// comes before that test.
		if(group->m_GroupInfo->Controlable && result == Fail)
			return Fail;
		if(!group->m_GroupInfo->ObjectiveAlarm)
			continue;
		// Groups of the target legion are added up and judged together. A group of another legion
		// decides by itself, and the first in the list to have a result wins.
		if(group->m_Legion == m_LevelObjectiveTargetLegion) {
			targets++;
			succeeded += result == Success;
			failed += result == Fail;
			live += group->liveListEnd;
			current += group->ObjectiveValue;
			needed += group->ObjectiveCount;
		} else if(result != Checking)
			return result;
	}
	m_ObjectiveCountLive = live;
	m_ObjectiveCountCurrent = current;
	m_ObjectiveCountTarget = needed;
	// Without targets, 0 would equal 0 and the battle would be won on its first check; with 1 it
	// stays Checking. Two targets with one Success and one Fail stay Checking as well, because all
	// of them must agree.
	targets = std::max(targets, 1);
	return succeeded == targets ? Success : failed == targets ? Fail : Checking;
}

// An exercise can't be lost: it ends, and pays for what was achieved until then.
ObjectiveResultType Manager_Game::SetObjective_Daily() const
{
	// Giving up, running out of time and losing the fleet all return Success, which here means
	// only that the exercise is over.
	if(m_AbandonCheck || GetTimeOver() || !m_GroupInfo_AllyMain || m_GroupInfo_AllyMain->liveListEnd == 0)
		return Success;
	if(m_BattleInfo->BattleType == BattleType::Daily01) {
		auto isTarget = [](const Ref<UnitControl> &unit) {
			return !unit->UnitControlable && unit->UC_Ship->m_SlotStatus != ShipSlotStatus::Destroy;
		};
		return std::ranges::any_of(m_StageLevelUnit, isTarget) ? Checking : Success;
	}
	// Group 0 is the player's fleet and is left out. Success and Fail both count as finished.
	for(size_t number = 1; number < std::min(m_GroupInfo.size(), Exercise::kGroups); number++)
		if(m_GroupInfo[number]->ObjectiveResult == Checking)
			return Checking;
	return Success;
}

// --- The objective's text

Manager_Game::ObjectiveCounts Manager_Game::CountObjective() const
{
	// The other three numbers and the other two lines are 0. Here "#1" is the current count and
	// "#2" the target, whereas an exercise has its route's number in "#1".
	if(!m_BattleInfo->IsDaily())
		return {{{m_ObjectiveCountCurrent, m_ObjectiveCountTarget}}};
	const Exercise &exercise = *FindExercise(m_BattleInfo->BattleDaily->Index);
	ObjectiveCounts counts;
	for(size_t route = 0; route < Exercise::kRoutes; route++) {
		// at() throws for a missing group, so the list must hold both groups of each route, even
		// if they are empty.
		const LegionUnitGroupInfo &basic = *m_GroupInfo.at(exercise.FirstBasicGroup + route);
		const LegionUnitGroupInfo &bonus = *m_GroupInfo.at(exercise.FirstBonusGroup + route);
		// Lost ships are set against members here, not against ObjectiveCount, which AlertConvoys
		// writes for an escort only once it is alerted.
		if(exercise.Type == BattleType::Daily03)
			counts[route] = {int(route) + 1, basic.GetLostCount(), int(basic.m_Member.size()), bonus.GetLostCount(),
			                 int(bonus.m_Member.size())};
		else
			counts[route] = {int(route) + 1, basic.ObjectiveValue, basic.ObjectiveCount, bonus.ObjectiveValue,
			                 bonus.ObjectiveCount};
	}
	return counts;
}

const std::string &Manager_Game::GetObjectiveInfo(bool firstSetting)
{
	if(firstSetting)
		SetObjective(); // for its counts
	if(m_BattleInfo->BattleType == BattleType::None || m_BattleInfo->BattleType == BattleType::PVE)
		return objectiveInfo;
	const ObjectiveCounts counts = CountObjective();
	// The shown counts start at 0, so 0 of 0 would look already written; the test for an empty
	// text makes the first call write it.
	if(counts == m_ShownCounts && !objectiveInfo.empty())
		return objectiveInfo;
	m_ShownCounts = counts;
	objectiveInfo = FillIn(m_LevelObjectiveInfo, counts[0]);
	for(size_t route = 1; m_BattleInfo->IsDaily() && route < counts.size(); route++)
		objectiveInfo += "\n" + FillIn(m_LevelObjectiveInfo, counts[route]);
	return objectiveInfo;
}

// --- From the decision to the result

Routine Manager_Game::SetResult(ObjectiveResultType endResult)
{
	// Settling comes before the waits, so it doesn't depend on how long the camera's ending takes.
	co_await Settle(endResult);
	// Gives PlayControl the time to move from Play to End, so that PlaySequence below leads on to
	// Result.
	co_await NextFrame();
	co_await Until([this] { return m_CamControl->m_CamModeEnd == CamModeGameSequence::End; });
	World::Get().Clock.TimeScale = 1;

	const std::string &endDialog = m_BattleInfo->EndDialog;
	if(DialogDirector::Present() && endDialog == kFirstTutorialEnd) {
		co_await CloseFirstTutorial();
		co_return;
	}
	if(endResult == Success && !endDialog.empty())
		co_await PlayDialog(endDialog);
	PlaySequence();
}

Routine Manager_Game::Settle(ObjectiveResultType endResult)
{
	BattleInfo_Ingame &battle = *m_BattleInfo;
	// A battle that can't be settled only takes its result and skips SettleCommon. The lines below
	// need m_GroupInfo_AllyMain to be set.
	if(!battle.CanSettle(*this)) {
		battle.TakeResult(endResult, m_AbandonCheck);
		co_return;
	}
	battle.SetResult_RewardSpec(*m_GroupInfo_AllyMain);
	switch(battle.BattleType) {
	case BattleType::BattleFront:
		m_GroupInfo_AllyMain->SetGroupResult();
		battle.SetResult_BattleFront(endResult, m_AbandonCheck);
		break;
	case BattleType::Daily01:
	case BattleType::Daily02:
	case BattleType::Daily03:
		battle.SetResult_BattleDaily(endResult, m_AbandonCheck);
		break;
	case BattleType::Bermuda:
		m_GroupInfo_AllyMain->SetGroupResult();
		battle.SetResult_Bermuda(endResult, m_AbandonCheck);
		break;
	case BattleType::Escort:
		battle.SetResult_Escort(endResult, m_AbandonCheck);
		break;
	case BattleType::PVP:
		// The only settlement here that is waited for; SettleCommon runs when it is done.
		co_await battle.SetResult_Pvp(endResult, m_AbandonCheck);
		break;
	case BattleType::PVE:
		battle.SetResult_Pve(endResult, m_AbandonCheck);
		break;
	case BattleType::None:
		break;
	}
	SettleCommon();
}

void Manager_Game::SettleCommon()
{
	auto sunk = [this](MainCategory category) {
		return int(std::ranges::count_if(m_StageLevelUnit, [category](const Ref<UnitControl> &unit) {
			return unit->m_Legion == Legion::Enemy && unit->m_MainCategory == category && unit->Survivability == 0;
		}));
	};
	using enum MainCategory;
	// The counts are told apart only by their place in the call. Just enemies whose Survivability
	// is exactly 0 are in them.
	m_BattleInfo->SetResult_DestroyShip(sunk(CV), sunk(BB), sunk(CL), sunk(DD), sunk(SS));
	m_BattleInfo->SetResult_FleetConsumable();
	m_BattleInfo->SetResult_DockyardCarrier();
}

// Won or lost, the story goes on in the port. There is no result to show.
Routine Manager_Game::CloseFirstTutorial()
{
	co_await PlayDialog(kFirstTutorialEnd);
	if(BattleInterface *interface = BattleInterface::Present())
		interface->Darken();
	co_await PlayDialog(kFirstTutorialEpilogue);

	Manager_Playfab::Instance()->Firebase_CustomEvent("FirstTutorial_End");
	CompleteFirstTutorial();
	QueueWrite(kFirstTutorialWrite);
	if(SortieDirector *sortie = SortieDirector::Present())
		sortie->ForcedDestroy();
	// The dialog director goes only after both dialogs, because PlayDialog waits on it.
	if(DialogDirector *director = DialogDirector::Present())
		director->ForcedDestroy();
	World::Get().Clock.TimeScale = 1;
	Manager_UI_Loading::Instance()->SetFirstLoadingControl(0);
}
