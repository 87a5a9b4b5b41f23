#pragma once
// One ship at anchor, for the windows that show her off: a stage of its own, far from the harbour
// and always in daylight. Models, signal sets and ensigns are made when they are first shown and stay
// for the next visit. There is one camera: it draws for whoever opened the view last.

#include "core/game.h"

namespace engine {
class Camera;
class RawImage;
} // namespace engine

// What a ship is seen in, by the names of the three models. No set or ensign is hung for an empty name.
struct Dress {
	std::string Model = {}, Signal = {}, Flag = {};
};

class DockView : public Component {
public:
	Obj SignalContainer, FlagContainer; // hold each set and ensign, with its pieces unless they are hung

	// Draws into `picture` from now on; the ship keeps inside `frame`, or else fills the picture.
	void Open(Handle<RawImage> picture, Obj frame = {});
	void KeepInside(Obj frame) { m_Frame = frame; }
	void Close();
	void Wear(const Dress &dress);

	// The steps of a change of dress. Pieces hang on the model, so they come off before that changes.
	void Ship_ShipObjChange(const std::string &ResourceName);
	void Ship_SignalChange(const std::string &SignalName) { Hang(*SignalContainer, "Signal", SignalName); }
	void Ship_FlagChange(const std::string &FlagName) { Hang(*FlagContainer, "Flag", FlagName); }

	void OnLateStep() override;

	Obj ShipObj; // the model shown

private:
	void Hang(Object &container, const char *mountName, const std::string &name);
	void Switch(bool isOpen);

	Handle<Camera> m_Camera;
	Handle<RawImage> m_Picture;
	Obj m_Frame;
};
