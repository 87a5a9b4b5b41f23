#pragma once
// Whole files, in and out.

#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

// Text that is not what it should be. The message names the source, the path inside it and what was expected.
struct DataError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// Throws DataError when it cannot be read.
std::string ReadFile(const std::string &path);
// Replaces the file in one step: a reader, or a crash on the way, meets the old one or the new one.
void WriteFile(const std::string &path, std::string_view content);

} // namespace engine
