#pragma once
// Showing what the back end has delivered. Its answers do that by themselves, by the name of what asked for
// them: ships are presented, and parts, crews and modules get a popup.

#include <string>
#include <vector>

// Up to five ships by their index; without any, up to five parts with their grades.
void ItemResultSetting(const std::vector<std::string> &TargetShipList, const std::vector<std::string> &TargetPartList,
                       const std::vector<int> &GradeList);
