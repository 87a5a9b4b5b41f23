#pragma once
// Volumes that belong together. Each sound plays in a group, each group below another or
// at the top. Groups have parameters in decibels, which the player's options set, and
// snapshots lay moods over them: everything but the music muffled, say.

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/record.h"

namespace engine {

class Mixer {
public:
	// By its path in the packaged content: "Audio/InGame/Mixer/InGame".
	static Ref<Mixer> Find(std::string_view path);

	std::string Name;

	// False when there is no such parameter. Held between -80, which is silence, and 20.
	bool SetParameter(std::string_view name, float decibels);
	bool GetParameter(std::string_view name, float &decibels) const;

	// Goes over to a snapshot in that many real seconds; false when there is none of that name.
	bool TransitionTo(std::string_view snapshot, float seconds);
	const std::string &GetSnapshot() const { return m_Target; }

	// What a sound in that group is multiplied by, all groups above it included.
	float Volume(std::string_view group) const;
	// How much of its treble is left, 0..1.
	float Treble(std::string_view group) const;

	struct Setting {
		float decibels = 0;
		float treble = 1;
	};
	struct Group {
		std::string name, parent;
		std::string parameter;
		float parameterDecibels = 0;
		Setting from, now; // of the snapshots
	};
	struct Snapshot {
		std::string name;
		std::map<std::string, Setting, std::less<>> groups;
	};
	std::vector<Group> Groups;
	std::vector<Snapshot> Snapshots;
	void Advance(float realSeconds);

private:
	const Group *FindGroup(std::string_view name) const;
	std::string m_Target;
	float m_Elapsed = 0, m_Duration = 0;
};

} // namespace engine
