#pragma once
// How loud the game is, as its loudspeakers would have it: 1 at most.

#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>

#include "engine/core/world.h"
#include "engine/data/file.h"
#include "engine/sound/output.h"

struct Loudness {
	double left = 0, right = 0;
};

// From the call of `start` on, for so many seconds.
inline Loudness Listen(float seconds, const std::function<void()> &start)
{
	const std::string path =
	        (std::filesystem::temp_directory_path() / ("loudness_" + std::to_string(getpid()) + ".wav")).string();
	EXPECT_TRUE(engine::RecordSound(path));
	start();
	engine::World::Get().Run(seconds);
	engine::CloseSoundDevice();
	const std::string file = engine::ReadFile(path);
	std::filesystem::remove(path);
	std::vector<int16_t> samples((file.size() - 44) / 2);
	std::memcpy(samples.data(), file.data() + 44, samples.size() * 2);
	EXPECT_NEAR(double(samples.size()) / 2 / 44100, seconds, 0.1);
	Loudness loudness;
	for(size_t i = 0; i + 1 < samples.size(); i += 2) {
		loudness.left += std::pow(samples[i] / 32768.0, 2);
		loudness.right += std::pow(samples[i + 1] / 32768.0, 2);
	}
	return {std::sqrt(loudness.left * 2 / double(samples.size())), std::sqrt(loudness.right * 2 / double(samples.size()))};
}
