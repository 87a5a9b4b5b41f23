#pragma once
// The computer's side of the fortress map. It acts as the player does: it chooses an action and clicks a cell. Each
// turn is decided from the map as it stands, by a tactic drawn from those that fit; it keeps no plan.

#include "modes/fortress/map_objects.h"

namespace Hexmarch {

class CustomAiPlayer : public Player {
public:
	enum class AI_Action {
		Charge,
		Approach,
		Aggressive,
		Defence,
		Containment,
		Trcikery,
		Assassin,
		All_In,
		Crawl,
		Preemptive,
		Intercept,
		Total,
		Feint
	};
	enum class Step { Move, MainGun, MainGunNear, Torpedo, AirStrike, Fighters };

	void Play(CellGrid &cellGrid) override;
	// The water nearest to the acting unit that lies within that range of the target.
	static MyOtherHexagon *GetMovePoint_Water(MyOtherHexagon *moveTarget, int range);

private:
	Routine PlayTurn(Handle<Fortress_Object> unit);
	Routine _Play_Guns(int actionPoints);
	Routine _Play_Fleet(AI_Type type);
	Routine PlaySteps(std::vector<Step> steps, Handle<Fortress_Object> target, MyOtherHexagon *moveTarget);

	RoutineHandle m_Turn;
};

} // namespace Hexmarch
