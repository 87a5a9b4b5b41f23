#pragma once
// Sound files for looking at and listening to what the game makes.

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// 16 bits a sample; two channels lie side by side.
void WriteWav(const std::string &path, const std::vector<int16_t> &samples, int channels);

} // namespace engine
