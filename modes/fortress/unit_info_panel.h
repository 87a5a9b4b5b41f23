#pragma once
// The unit under the pointer: what it can still take as a bar; attack and defence as shares of the map's strongest, and
// range in cells, as rows of markers. It keeps to those that the player sees.

#include "modes/fortress/map_objects.h"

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
	void OnStep() override;

private:
	void RegisterUnit(Unit &unit);
	void OnTurnEnded();
	void OnUnitHighlighted(Fortress_Object &unit);
	void OnUnitDehighlighted();
	void ShowMarkers(const Obj &line, int value) const;
	void ShowPlayer(const char *key, int playerNumber) const;
	bool IsHumansTurn() const;

	Handle<CellGrid> m_CellGrid;
	Handle<Fortress_Object> m_Unit;
	std::pair<int, int> m_Strength; // of its hull and armour, as they are shown
};

} // namespace Hexmarch
