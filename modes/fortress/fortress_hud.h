#pragma once
// The map's interface. It only reads the game, once a frame: status, fleets, banners and actions, the strip that
// shows who is next, and a panel over every unit in sight. None of what follows the units takes touches.

#include "core/game.h"
#include "modes/fortress/unit_status.h"

namespace engine {
struct Picture;
}

namespace Hexmarch {

Color GetColor(std::string_view type); // white for a name that it doesn't know
Color LegionColor(int playerNumber);
Color LegionNameColor(int playerNumber);
const Picture *GetIcon(MapUnitType type, bool outLine);

class Fortress_Aircraft;

class FortressHud {
public:
	explicit FortressHud(Obj canvas);
	~FortressHud();
	void Refresh();
	void Follow();              // after units and camera have moved
	void Aim(Vec2 screenPoint); // turns the torpedo's arrow
	// A panel like those of the units, for whoever points out one squadron; none hides it.
	void FollowSquadron(const Fortress_Aircraft *aircraft);

private:
	struct Panels;
	std::unique_ptr<Panels> m_Panels;
};

} // namespace Hexmarch
