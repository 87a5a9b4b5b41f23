#pragma once

#include <string>

namespace engine {

// The open window shows this SVG drawing in its bar and among the running programs.
void SetWindowIcon(const std::string &file);

} // namespace engine
