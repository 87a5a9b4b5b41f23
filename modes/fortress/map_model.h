#pragma once
// What stands for a unit on the chart: the first ships of a fleet that are still afloat, or an installation. They are
// the game's own models, each melted into one mesh and brought to the size of a cell.

#include "core/game.h"
#include "modes/fortress/unit_status.h"

namespace Hexmarch {

class MapModel : public Component {
public:
	void Show(const UnitSpecStatus_PVE &status);
	void Face(Vec3 direction); // a fleet turns that way
	void OnStep() override;

private:
	void SetHeading(float degrees);

	float m_Heading = 0, m_Course = 0; // counterclockwise from the east
	bool m_IsShown = false;
};

} // namespace Hexmarch
