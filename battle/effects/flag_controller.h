#pragma once
// Lets a flag wave: an ensign, plain or with cloth that hangs by the wind's strength, or strings of
// signal flags. On a ship the wind is steady; in the harbour it comes in gusts.
#include <array>

#include "core/game.h"

namespace engine {
class Material;
}

class Flag_Controller : public Component {
public:
	void OnCreated() override;
	void OnStep() override;

	bool isHigh = false;                // the child "High", whose cloth follows three points, in place of "Low"
	bool isLobby = false;               // gusts; only with isHigh
	bool isSignal = false;              // its children are strings, theirs are flags
	float maxSpeed = 30, curSpeed = 20; // of the wind

private:
	struct Signal {
		Ref<Material> material;
		float offset; // so that no two wave alike
	};
	struct Bone {
		Obj point, fold, extend;
	};
	struct Gust {
		float direction = 0, speed = 0, time = 10; // what it comes to, and how long it blows
		float startDirection = 0, startSpeed = 0;
		float timer = 0;
	};

	void CollectSignals();
	void ChooseCloth();
	void StartGust(float startSpeed);
	void Blow(float seconds);

	std::vector<Signal> m_Signals;
	Ref<Material> flagMat;
	Obj high;
	std::array<Bone, 3> m_Bones;
	Gust m_Gust;
	float wave = 0;
};
