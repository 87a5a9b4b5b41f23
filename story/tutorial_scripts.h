#pragma once
// The ten tutorials that lead the player by the hand, as tables of numbered steps. A number that a script
// doesn't list shows the next line of its scene.

#include "core/game.h"

struct TutorialStep {
	enum Kind {
		DimIntro,
		Talk,      // whatever was pointed at is put away, and the next line follows
		Countdown, // the popup with the task; `Next` names another tutorial's
		Touch,     // only the control in the frame can be touched
		TouchOn,   // the same at once, after another one
		Look,      // a touch anywhere goes on
		Glance,    // goes on by itself
		EndPopup,
		PresentShip,
		ShipResult,
		Reward,
		CrewReward,
		Close,
		Chain, // leaves the screen and starts `Next`
		Finish // complete and gone at once
	};

	int Number;
	Kind What;
	// The control: below a facility's root, "Lobby" for the home, "" for the lobby's frame. On the home, what lies
	// below "Group_Center" gets a circle.
	const char *Screen = "", *Path = "";
	void (*Action)(Obj control) = nullptr; // of the touch
	void (*Before)() = nullptr;
	float Delay = 0;
	Vec2 Size{0}; // of the frame; the control's by default
	const char *Next = nullptr;
	int NextSequence = 0;
	bool isActionLast = false; // after the next step has begun
	bool isTwoFaced = false;   // it is touched even while another face shows in its place

	Obj FindControl() const; // none while it is not there
};

struct TutorialScript {
	const char *Index;
	const char *Counter; // of the stage that has to be won first, if any
	std::vector<TutorialStep> Steps;
};

const std::vector<TutorialScript> &TutorialScripts(); // in the order in which they come due
