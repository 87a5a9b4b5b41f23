#pragma once
// The academy's screen. Its clocks are drawn by recruit_times.cpp.

#include "core/game.h"

class Manager_Academy : public Component {
public:
	Obj RT_Academy;
};
