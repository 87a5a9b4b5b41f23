#pragma once
// The train station's screen. Its clocks are drawn by train_times.cpp.

#include "core/game.h"

class Manager_TrainStation : public Component {
public:
	Obj RT_TrainStation;
	Obj RT_TrainStation_TrainSlotSelect; // named by its line
};
