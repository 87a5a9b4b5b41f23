/*
 * Turns stars into a factor and applies worded effects to values; input outside the rules leaves
 * the value unscaled or unchanged, save for its fraction.
 */
#include "specs/values.h"

#include <cmath>

float StaticFunction::GetCompletenessFactor(int completeness)
{
	// One star gives 1, three give 2 and five give 3.
	return completeness >= 1 && completeness <= 5 ? 0.5f + 0.5f * float(completeness) : 1;
}

int StaticFunction::CalculateValue(std::string_view Calculate, float OriginValue, float EffectValue)
{
	size_t joint = Calculate.find('_');
	if(joint == std::string_view::npos)
		return int(OriginValue);
	std::string_view unit = Calculate.substr(0, joint);
	std::string_view operation = Calculate.substr(joint + 1);
	operation = operation.substr(0, operation.find('_'));
	if(unit != "Per" && unit != "Int")
		return int(OriginValue);
	if(operation == "Plus")
		return int(OriginValue + float(int(EffectValue)));
	if(operation == "Minus")
		return int(OriginValue - float(int(EffectValue)));
	// 10% of 101 is 10.1, which rounds up to 11 and gives 112.
	if(unit == "Per" && operation == "Multiply")
		return int(OriginValue + std::ceil(OriginValue * EffectValue * 0.01f));
	return int(OriginValue);
}
