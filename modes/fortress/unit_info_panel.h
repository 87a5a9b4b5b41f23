#pragma once
// What the board itself knows of the unit under the pointer: hit points as a bar; attack, defence and range as rows of
// markers. It hears of the units that join the board after it has begun to watch: the fleets that the player deploys.

#include "modes/fortress/framework/cell_grid.h"

namespace engine {
class Button;
}

namespace Hexmarch {

class UnitInfoPanel : public Component {
public:
	// --- Set in its card
	Obj FullMarkerImage, EmptyMarkerImage, FullHPBar, EmptyHPBar; // templates
	Obj InfoText, HPText, AttackText, DefenceText, RangeText;
	Handle<Button> NextTurnButton;

	void Watch(CellGrid &cellGrid);

private:
	void RegisterUnit(Unit &unit);
	void OnTurnEnded();
	void OnUnitHighlighted(const Unit &unit);
	void OnUnitDehighlighted();
	void OnUnitAttacked(const Unit &unit);
	void ShowMarkers(const Obj &line, int value) const;
	void ShowPlayer(const char *key, int playerNumber) const;
	bool IsHumansTurn() const;

	Handle<CellGrid> m_CellGrid;
};

} // namespace Hexmarch
