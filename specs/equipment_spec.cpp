/*
 * Scales the effects of a fresh copy of a part or crew in place, so each method may run only once
 * per copy.
 */
#include "specs/equipment_spec.h"

namespace {

constexpr int kTopPartLevel = 10, kTopEnhancement = 5;
constexpr int kLevelsPerEnhancement = 3;

float GradeFactor(int grade)
{
	constexpr float factors[] = {0.4f, 0.55f, 0.7f, 0.85f};
	return grade >= 1 && grade <= 4 ? factors[grade - 1] : 1;
}

} // namespace

void O_PartStatus::SetValue(int grade, int level, int enhancelevel)
{
	level = std::clamp(level, 0, kTopPartLevel);
	enhancelevel = std::clamp(enhancelevel, 0, kTopEnhancement);
	// Level 1 without enhancement gives 0 steps and the plain value; level 10 with enhancement 5
	// gives 10 + 15 - 1 = 24.
	float steps = float(level + kLevelsPerEnhancement * enhancelevel - 1);
	for(size_t i = 0; i < Value.size(); i++) {
		Value[i] += IncreaseValue[i] * steps;
		// Drawbacks stay whole, however poor the piece.
		if(Value[i] >= 0)
			Value[i] *= GradeFactor(grade);
	}
}

void O_CrewStatus::SetProficiency(float rate)
{
	proficiency = rate;
	for(float &value : SkillValue)
		value = value * rate * 0.01f;
}
