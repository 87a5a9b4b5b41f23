#pragma once
// Working copies of equipment parts and crews: a table row whose effects are scaled once, by what the
// player's own piece has grown to.

#include "core/records/catalogue.h"

struct O_PartStatus : PartStatus {
	O_PartStatus() = default;
	explicit O_PartStatus(const PartStatus &origin) : PartStatus(origin) {}
	void SetValue(int grade, int level, int enhancelevel);
};

// The proficiency from which a crew has each skill. Every crew starts with at least the first one's.
constexpr int kCrewSkillProficiency[] = {10, 75};

struct O_CrewStatus : CrewStatus {
	float proficiency = 0;

	O_CrewStatus() = default;
	explicit O_CrewStatus(const CrewStatus &origin) : CrewStatus(origin) {}
	void SetProficiency(float rate);
	float GetProficiency() const { return proficiency; }
	const std::string &GetIndex() const { return Index; }
};
