#pragma once
// Puts a plume on each of a ship's funnels. When she dives, sinks or is taken in tow they thin
// out, for good.
#include "core/game.h"

namespace engine {
class LineRenderer;
}
class UnitControl_Ship;

class EffectControl_Smoke : public Component {
public:
	void Init(UnitControl_Ship &unit);
	void OnStep() override;

	Obj m_EffectObject;                         // the plume; the first child when none is set
	std::vector<Handle<LineRenderer>> m_Volume; // one a funnel

private:
	Handle<UnitControl_Ship> m_Unit;
};

// How much a node of that name smokes; 0 for one that is no funnel.
float FunnelStrength(std::string_view pointName);
