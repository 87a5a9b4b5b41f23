#pragma once
// The two popups of the fortress map.

#include "core/game.h"
#include "modes/fortress/unit_status.h"

namespace Hexmarch {

// The lobby's fleet picker, with what the chosen fleet would be on the map.
class Popup_FleetSelect : public Component {
public:
	void Open();
	void Close();

private:
	void FleetConfirm();
};

class Popup_Hire : public Component {
public:
	void Open(MapUnitType unitType);
	void Close();
	void Hire();

private:
	MapUnitType UnitType = MapUnitType::Radar;
};

} // namespace Hexmarch
