#pragma once
// Popups that only show: an item as the tables have it, and the list of what was just gained. In the lobby
// each is a window that the back action closes; elsewhere it lies over the screen and closes by itself.
// Opening one that is shown fills it anew.

#include <string>
#include <vector>

// Only in the lobby, whose dock shows her. `Grade` is her completeness.
void Ship_SimpleInfomation(const std::string &Index, int Level, int Grade);
void Aircraft_SimpleInfomation(const std::string &Index);
void Part_SimpleInfomation(const std::string &PartIndex, int Grade, int Level, int Enhanced);
void Modernization_SimpleInfomation(const std::string &Index, int Grade); // a new one, without mods
void Crew_SimpleInfomation(const std::string &CrewIndex, int Proficiency = 100);
void Material_SimpleInfomation(const std::string &Index);

// Entry i of both lists is one reward.
void MaterialResultSetting(const std::vector<std::string> &IndexList, const std::vector<int> &ValueList);
