#pragma once
// What starts each time the lobby is laid out, in this order: countdowns of facilities that
// run until the lobby goes, the tutorial that is due, the day's event board. Whoever has one
// announces it:
//
//     const LobbyTask trains(10, [](Manager_UI &frame) { return TrainStationTask(frame); });

#include "core/game.h"

class Manager_UI;

class LobbyTask {
public:
	LobbyTask(int order, Routine (*run)(Manager_UI &frame));
	static void StartAll(Manager_UI &frame);
	// Countdowns rest while the game is paused, and while the window path lacks their window.
	static bool MayDraw(std::string_view window);
};
