#pragma once
// A viewer that flies freely and stays level: W, S or the arrows up and down go ahead and back, A and D aside, E and Q
// up and down; the arrows left and right turn it, and so does a drag with the left button.
#include "core/game.h"

class CamController : public Component {
public:
	float linSpeed = 10;          // units a second
	float rotSpeed = 70;          // degrees a second
	bool simForwardInput = false; // it flies ahead by itself

	void OnStep() override;

private:
	void UpdateDragging(float frameTime);
	void UpdateKillRoll();

	Vec2 _lastMousePos{-1};
	bool _dragging = false;
};
