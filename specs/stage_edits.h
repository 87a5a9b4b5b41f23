#pragma once
// What designers have changed in the stage table with the level editor. The table is made anew by every build,
// so their work is kept apart from it, in content/backend/stages.json, and laid over it.

#include "core/records/stage_level.h"

struct StageEdits {
	Records<StageLevelStatus> Saved;  // whole levels
	std::vector<std::string> Removed; // indexes

	void Save(const StageLevelStatus &level);
	void Remove(const std::string &index);
	// Doing it twice changes nothing more.
	void LayOver(Records<StageLevelStatus> &table) const;
	// The file's text, with a level a line: deleting the line gives the generated level back.
	std::string ToText() const;
};

inline constexpr const char *kStageEditsFile = "backend/stages.json";
StageEdits ReadStageEdits();

// A copy of the level takes the place of the entry with its stage, difficulty and way, or else goes to the end.
void StoreLevel(Records<StageLevelStatus> &table, const StageLevelStatus &level);
