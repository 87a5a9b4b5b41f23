/*
 * Reads mixers from text files on first use and works out how loud and how bright each group
 * sounds. Groups stand in a vector and name the one above them, so a sound's volume is a product
 * taken up that chain. TransitionTo records where each group's mood stands and picks a goal;
 * Advance then has to be called with the time passed, moving every group towards it. Parameters
 * are kept apart from moods, so neither overwrites the other.
 */
#include "engine/sound/mixer.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/sound/dsp.h"
#include "engine/sound/words.h"

namespace engine {

std::vector<Ref<Mixer>> &Mixer::All()
{
	static std::vector<Ref<Mixer>> mixers;
	if(mixers.empty())
		for(const std::string &file : ListResources("audio", ".mixer")) {
			try {
				// Read into a list of its own first, so a file that throws midway adds none of its
				// mixers, while the other files still load.
				std::vector<Ref<Mixer>> read = Read(ReadResource(file), file);
				mixers.insert(mixers.end(), read.begin(), read.end());
			} catch(const DataError &error) {
				LogError(error.what());
			}
		}
	return mixers;
}

// An empty list makes the next All() read the files again, which brings back their first snapshots
// and drops the parameters set since.
void Mixer::Reset() { All().clear(); }

std::vector<Ref<Mixer>> Mixer::Read(std::string_view text, const std::string &file)
{
	std::vector<Ref<Mixer>> mixers;
	for(const WordLine &line : ReadWordLines(text, file)) {
		if(line.kind == "mixer") {
			mixers.push_back(std::make_shared<Mixer>());
			mixers.back()->m_Path = line.Word(0);
			continue;
		}
		if(mixers.empty())
			line.Fail("'" + std::string(line.kind) + "' stands before the first mixer");
		Mixer &mixer = *mixers.back();
		if(line.kind == "group") {
			Group group;
			group.name = line.Word(0);
			for(auto &[name, value] : line.pairs)
				(name == "above" ? group.above : group.parameter) = value;
			// A group may only name one already read, so the chains that Volume and Treble climb
			// can't run in a circle.
			if(!group.above.empty() && !mixer.FindGroup(group.above))
				line.Fail("no group '" + group.above + "' stands above");
			mixer.m_Groups.push_back(group);
		} else if(line.kind == "snapshot") {
			Snapshot &snapshot = mixer.m_Snapshots[std::string(line.Word(0))];
			for(auto &[group, value] : line.pairs) {
				if(!mixer.FindGroup(group))
					line.Fail("there is no group '" + std::string(group) + "'");
				std::vector<std::string_view> parts = Split(value, ':');
				// "-12:.3" gives -12 decibels and 0.3 of the treble; "-12" alone leaves the treble
				// whole.
				snapshot[std::string(group)] = {line.Number(parts[0]), parts.size() > 1 ? line.Number(parts[1]) : 1};
			}
			// The first snapshot in the file is the one to begin with. It is entered once filled,
			// because TransitionTo applies its values at once.
			if(mixer.m_Snapshot.empty())
				mixer.TransitionTo(line.Word(0), 0);
		} else
			line.Fail("'" + std::string(line.kind) + "' is no part of a mixer");
	}
	return mixers;
}

Ref<Mixer> Mixer::Find(std::string_view path)
{
	for(const Ref<Mixer> &mixer : All())
		if(mixer->m_Path == path)
			return mixer;
	LogOnce("there is no mixer '" + std::string(path) + "'");
	return nullptr;
}

bool Mixer::SetParameter(std::string_view name, float decibels)
{
	for(Group &group : m_Groups)
		if(group.parameter == name) {
			group.decibels = std::clamp(decibels, -80.f, 20.f);
			return true;
		}
	return false;
}

bool Mixer::GetParameter(std::string_view name, float &decibels) const
{
	for(const Group &group : m_Groups)
		if(group.parameter == name) {
			decibels = group.decibels;
			return true;
		}
	return false;
}

bool Mixer::TransitionTo(std::string_view snapshot, float seconds)
{
	auto found = m_Snapshots.find(snapshot);
	if(found == m_Snapshots.end())
		return false;
	m_Snapshot = snapshot;
	m_Elapsed = 0;
	m_Duration = seconds;
	// Starting from the present mood lets a transition break off another one without a jump.
	for(Group &group : m_Groups)
		group.from = group.now;
	Advance(0);
	return true;
}

void Mixer::Advance(float realSeconds)
{
	auto snapshot = m_Snapshots.find(m_Snapshot);
	if(snapshot == m_Snapshots.end() || m_Elapsed > m_Duration)
		return;
	// Going from 0 to -20 decibels in 2 seconds, 0.5 seconds make a part of 0.25 and so -5
	// decibels. Without a duration the part is 1 straight away.
	m_Elapsed += realSeconds;
	float part = m_Duration > 0 ? std::min(m_Elapsed / m_Duration, 1.f) : 1;
	for(Group &group : m_Groups) {
		auto mood = snapshot->second.find(group.name);
		// A group that the snapshot leaves out goes back to 0 decibels and full treble.
		Mood to = mood == snapshot->second.end() ? Mood() : mood->second;
		group.now.decibels = group.from.decibels + (to.decibels - group.from.decibels) * part;
		group.now.treble = group.from.treble + (to.treble - group.from.treble) * part;
	}
}

const Mixer::Group *Mixer::FindGroup(std::string_view name) const
{
	for(const Group &group : m_Groups)
		if(group.name == name)
			return &group;
	return nullptr;
}

float Mixer::Volume(std::string_view name) const
{
	float volume = 1;
	for(const Group *group = FindGroup(name); group; group = FindGroup(group->above))
		volume *= dsp::Gain(group->decibels) * dsp::Gain(group->now.decibels);
	return volume;
}

float Mixer::Treble(std::string_view name) const
{
	float treble = 1;
	for(const Group *group = FindGroup(name); group; group = FindGroup(group->above))
		treble *= group->now.treble;
	return treble;
}

} // namespace engine
