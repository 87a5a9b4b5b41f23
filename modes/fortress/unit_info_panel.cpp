#include "modes/fortress/unit_info_panel.h"

#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "engine/ui/controls.h"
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

} // namespace

void UnitInfoPanel::Watch(CellGrid &cellGrid)
{
	m_CellGrid = &cellGrid;
	cellGrid.GameStarted += [this] { OnTurnEnded(); };
	cellGrid.TurnEnded += [this] { OnTurnEnded(); };
	cellGrid.GameEnded += [this] { ShowPlayer("Fortress_Player_Wins", m_CellGrid->CurrentPlayerNumber); };
	cellGrid.UnitAdded += [this](Unit &unit) { RegisterUnit(unit); };
	ShowPlayer("Fortress_Player", 0);
}

void UnitInfoPanel::RegisterUnit(Unit &unit)
{
	unit.UnitHighlighted += [this](const Unit &sender) { OnUnitHighlighted(sender); };
	unit.UnitDehighlighted += [this](const Unit &) { OnUnitDehighlighted(); };
	unit.UnitAttacked += [this](const AttackEventArgs &attack) { OnUnitAttacked(*attack.Defender); };
	unit.UnitDestroyed += [this](const AttackEventArgs &) { OnUnitDehighlighted(); }; // the pointer can't leave it any more
}

void UnitInfoPanel::OnTurnEnded()
{
	NextTurnButton->SetInteractable(IsHumansTurn());
	ShowPlayer("Fortress_Player", m_CellGrid->CurrentPlayerNumber);
}

void UnitInfoPanel::OnUnitHighlighted(const Unit &unit)
{
	OnUnitDehighlighted();
	GetObject().SetActive(true);
	AddCopy(FullHPBar, HPText)->SetLocalScale({Clamp01(float(unit.HitPoints) / float(std::max(unit.TotalHitPoints, 1))), 1, 1});
	AddCopy(EmptyHPBar, HPText);
	ShowMarkers(AttackText, unit.AttackFactor);
	ShowMarkers(DefenceText, unit.DefenceFactor);
	ShowMarkers(RangeText, unit.AttackRange);
}

void UnitInfoPanel::OnUnitDehighlighted()
{
	for(const Obj &line : {AttackText, DefenceText, RangeText, HPText})
		for(const Obj &marker : line->Children())
			Destroy(marker);
	GetObject().SetActive(false);
}

void UnitInfoPanel::OnUnitAttacked(const Unit &unit)
{
	if(IsHumansTurn() && unit.HitPoints > 0)
		OnUnitHighlighted(unit);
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
