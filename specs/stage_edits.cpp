/*
 * Keeps the designers' work as two lists, whole levels to store and indexes to drop, and replays
 * them over a generated table. LayOver stores first and drops last, so Save and Remove keep an
 * index from standing in both lists. Storing finds its place by stage, difficulty and way, whereas
 * dropping goes by index alone.
 */
#include "specs/stage_edits.h"

#include "engine/data/json.h"
#include "engine/data/resources.h"

RECORD(StageEdits, Saved, Removed)

namespace {

void Drop(Records<StageLevelStatus> &table, const std::string &index)
{
	std::erase_if(table, [&](const Ref<StageLevelStatus> &entry) { return entry->Index == index; });
}

} // namespace

void StageEdits::Save(const StageLevelStatus &level)
{
	StoreLevel(Saved, level);
	// Saving takes back an earlier removal; otherwise LayOver, which drops last, would delete the
	// level again.
	std::erase(Removed, level.Index);
}

void StageEdits::Remove(const std::string &index)
{
	Drop(Saved, index);
	// Noted even if Saved never held it, because the level may come from the generated table.
	if(!std::ranges::count(Removed, index))
		Removed.push_back(index);
}

void StageEdits::LayOver(Records<StageLevelStatus> &table) const
{
	for(const Ref<StageLevelStatus> &level : Saved)
		StoreLevel(table, *level);
	for(const std::string &index : Removed)
		Drop(table, index);
}

// Each level ends in a comma and a null closes the list, so that any level's line can go without another change.
std::string StageEdits::ToText() const
{
	std::string text = "// Written by the level editor. Delete a level's line to get the generated one back.\n{\"Saved\": [\n";
	for(const Ref<StageLevelStatus> &level : Saved)
		text += ToJson(*level) + ",\n";
	return text + "null],\n\"Removed\": " + ToJson(Removed) + "}\n";
}

StageEdits ReadStageEdits()
{
	StageEdits edits = FromJsonFile<StageEdits>(ResourcePath(kStageEditsFile));
	// The null that ToText puts at the end of the list must go, since LayOver dereferences each
	// entry.
	std::erase(edits.Saved, nullptr);
	return edits;
}

void StoreLevel(Records<StageLevelStatus> &table, const StageLevelStatus &level)
{
	const auto same = std::ranges::find_if(table, [&](const Ref<StageLevelStatus> &entry) {
		return entry->Stage == level.Stage && entry->Difficulty == level.Difficulty && entry->Way == level.Way;
	});
	// The table gets its own clone, so later edits to the caller's level don't reach it.
	if(same == table.end())
		table.push_back(level.Clone());
	else
		*same = level.Clone();
}
