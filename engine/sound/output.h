#pragma once
// Where the sound goes. A run is silent until its program asks for the device; tests and
// journeys never do, and play all the same.

#include <string>

namespace engine {

// Without a device the game goes on silently, after one line in the log.
bool OpenSoundDevice();
void CloseSoundDevice();

// Writes what a player would hear to a WAV file, frame by frame of the engine's clock, until
// the device is closed or the world ends. Takes the place of the device.
bool RecordSound(const std::string &path);

} // namespace engine
