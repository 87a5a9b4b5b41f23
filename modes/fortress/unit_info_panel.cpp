#include "modes/fortress/unit_info_panel.h"

#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "engine/ui/controls.h"
#include "modes/fortress/manager_fortress.h"
#include "modes/fortress/players.h"

using Hexmarch::UnitInfoPanel;
COMPONENT(UnitInfoPanel, FullMarkerImage, EmptyMarkerImage, FullHPBar, EmptyHPBar, InfoText, HPText, AttackText, DefenceText,
          RangeText, NextTurnButton)

namespace Hexmarch {
namespace {

constexpr int kMarkers = 7;
constexpr float kMarkerStep = 0.14f; // these are parts of a line
constexpr Vec2 kMarkerMin{0, 0.1f}, kMarkerMax{0.13f, 0.6f};

Obj AddCopy(const Obj &original, const Obj &line)
{
	const Obj copy = Clone(original, line);
	copy->SetActive(true);
	return copy;
}

std::pair<int, int> StrengthOf(const Fortress_Object &unit)
{
	return {unit.UnitSpecStatus->GetSurvivability(), unit.UnitSpecStatus->GetArmor()};
}

// What can never act, such as a radar, has none.
int Attack(const UnitSpecStatus_PVE &status)
{
	return status.CurrentStatus.ActionPoint > 0 ? status.MainGun_N.TotalDamage() + status.SecondaryGun_N.TotalDamage() : 0;
}

// Whoever has any of it gets a marker.
int ShareOfStrongest(const Fortress_Object &unit, int (*valueOf)(const UnitSpecStatus_PVE &))
{
	int strongest = 1;
	for(const Handle<Unit> &other : Board().Units)
		strongest = std::max(strongest, valueOf(*MapUnit(other)->UnitSpecStatus));
	return CeilToInt(float(kMarkers) * float(valueOf(*unit.UnitSpecStatus)) / float(strongest));
}

} // namespace

void UnitInfoPanel::Watch(CellGrid &cellGrid)
{
	m_CellGrid = &cellGrid;
	cellGrid.GameStarted += [this] { OnTurnEnded(); };
	cellGrid.TurnEnded += [this] { OnTurnEnded(); };
	cellGrid.GameEnded += [this] { ShowPlayer("Fortress_Player_Wins", m_CellGrid->CurrentPlayerNumber); };
	cellGrid.UnitAdded += [this](Unit &unit) { RegisterUnit(unit); };
	for(const Handle<Unit> &unit : cellGrid.Units)
		RegisterUnit(*unit);
	ShowPlayer("Fortress_Player", 0);
}

void UnitInfoPanel::RegisterUnit(Unit &unit)
{
	unit.UnitHighlighted += [this](Unit &sender) {
		if(MapUnit(&sender)->IsSeenBy(Turn().DetectionNumber))
			OnUnitHighlighted(*MapUnit(&sender));
	};
	unit.UnitDehighlighted += [this](const Unit &) { OnUnitDehighlighted(); };
	unit.UnitDestroyed += [this](const AttackEventArgs &) { OnUnitDehighlighted(); }; // the pointer can't leave it any more
}

void UnitInfoPanel::OnTurnEnded()
{
	NextTurnButton->SetInteractable(IsHumansTurn());
	ShowPlayer("Fortress_Player", m_CellGrid->CurrentPlayerNumber);
}

// The pointer may rest on a unit that is being fired at.
void UnitInfoPanel::OnStep()
{
	if(m_Unit && StrengthOf(*m_Unit) != m_Strength)
		OnUnitHighlighted(*m_Unit);
}

void UnitInfoPanel::OnUnitHighlighted(Fortress_Object &unit)
{
	OnUnitDehighlighted();
	GetObject().SetActive(true);
	m_Unit = &unit;
	m_Strength = StrengthOf(unit);
	SetText(InfoText, "", UnitTypeName(unit.Type()));
	AddCopy(FullHPBar, HPText)->SetLocalScale({unit.UnitSpecStatus->GetSurvivabilityRate(false), 1, 1});
	AddCopy(EmptyHPBar, HPText);
	ShowMarkers(AttackText, ShareOfStrongest(unit, Attack));
	ShowMarkers(DefenceText, ShareOfStrongest(unit, [](const UnitSpecStatus_PVE &status) { return status.GetArmor(); }));
	ShowMarkers(RangeText, unit.UnitSpecStatus->MainGun_N.UseCheck ? unit.UnitSpecStatus->CurrentStatus.MainGunPoint : 0);
}

void UnitInfoPanel::OnUnitDehighlighted()
{
	for(const Obj &line : {AttackText, DefenceText, RangeText, HPText})
		for(const Obj &marker : line->Children())
			Destroy(marker);
	m_Unit = nullptr;
	GetObject().SetActive(false);
}

void UnitInfoPanel::ShowMarkers(const Obj &line, int value) const
{
	for(int i = 0; i < kMarkers; i++) {
		const Vec2 along{kMarkerStep * float(i), 0};
		AddCopy(i < value ? FullMarkerImage : EmptyMarkerImage, line)
		        ->Layout()
		        ->SetAnchors(along + kMarkerMin, along + kMarkerMax);
	}
}

void UnitInfoPanel::ShowPlayer(const char *key, int playerNumber) const
{
	SetText(InfoText, "", LocalizationText(key, playerNumber + 1));
}

bool UnitInfoPanel::IsHumansTurn() const { return dynamic_cast<const HumanPlayer *>(m_CellGrid->CurrentPlayer().get()); }

} // namespace Hexmarch
