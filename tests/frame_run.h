#pragma once
// A test that lets the world run. It counts in real time, so that a game that is paused still comes to an end.

#include <gtest/gtest.h>

#include "core/game.h"

class FrameRun : public testing::Test {
protected:
	static constexpr double kFrame = 1.0 / 30;

	static bool RunUntil(const std::function<bool()> &test, double seconds = 20)
	{
		for(double time = kFrame / 2; time < seconds; time += kFrame) {
			if(test())
				return true;
			World::Get().Frame(kFrame);
		}
		return test();
	}
	static void Pass(double seconds)
	{
		RunUntil([] { return false; }, seconds);
	}
};
