#pragma once
// The home port behind the lobby's interface: tinted and lit for the hour, with the sea that
// fits its docks, the player's best ship at the quay, and two sounds that breathe.
//
// The hour is read once each time the port appears, and again when the lobby lays it out.
// The names of its objects are known to the scene (content/scenes/main/cards/harbour/port.xml).

#include "core/game.h"
#include "lobby/harbour/drifting_volume.h"

class FadeCanvas;

namespace engine {
class Light;
class Material;
class ParticleSystem;
} // namespace engine

class NavalBase_Controller : public Component {
public:
	std::string flagShip; // the docked ship's model; "" none

	// --- Set in the scene
	bool useSystemTime = true;
	float customTime = 10; // the hour otherwise
	// Key colours of the day, each for buildings and light, for the sea, and for the ship's stage.
	Color redTime, whiteTime, blueTime, darkTime;
	Color redOcean, whiteOcean, blueOcean, darkOcean;
	Color redCut, whiteCut, blueCut, darkCut;

	Handle<FadeCanvas> fadeCanvas; // the cover from under which the port appears; found below if none is set

	float curTime = 0;
	Color timeColor, oceanColor, renderCutColor;
	bool isTrainArrive = false; // a train stands there, and is heard

	void FlagShipChange(const std::string &flagshipname);
	void FadeOutCam();
	void Refresh(); // the hour, the lights and the sea, once more

	void OnEnabled() override;
	void OnStep() override;
	void OnLateStep() override;
	void OnDisabled() override;

private:
	struct Hour { // what the time of day decides
		float baseLight, shipLight;
		bool baseColor, shipColor; // the light takes the colour of the time
		bool lamps;
		Color clouds;
	};

	Hour SetColors();
	void SetLights(const Hour &hour);
	void SetLamps(bool on);
	void SetSea();
	void ShowFlagShip();
	Obj FindShipModel();
	bool IsShown(const char *path) const;

	bool m_IsSet = false;
	DriftingVolume m_Ocean, m_Train;
	Obj m_Sea;
	Color m_SeaBefore;
	Obj m_Ship;
};
