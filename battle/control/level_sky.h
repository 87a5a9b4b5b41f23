#pragma once
// A battle's hour and weather. They are only looked at, so the layouts that the back end delivers know nothing of them.

#include <string>

void SetLevelSky(const std::string &layout);
