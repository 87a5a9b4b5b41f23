#pragma once
// A commander's skills, in the order of the tables: three strengths and a weakness.

struct CommanderSkill {
	int Proficiency; // that its description asks for; one that grows counts only from there
	bool Grows;      // with the proficiency; the others are at full strength from the start
};
constexpr CommanderSkill kCommanderSkills[] = {{10, false}, {20, true}, {40, true}, {10, false}};
