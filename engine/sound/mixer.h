#pragma once
// Volumes that belong together. Each sound plays in a group, each group below another or at
// the top. Groups have parameters in decibels, which the player's options set; snapshots lay
// moods over them: everything but the music muffled, say. See content/audio/game.mixer.

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/record.h"

namespace engine {

class Mixer {
public:
	// By its path: "Audio/InGame/Mixer/InGame". Empty and logged when there is none.
	static Ref<Mixer> Find(std::string_view path);
	static void Reset(); // all as they were at the start

	// False when there is no such parameter. Held between -80, which is silence, and 20.
	bool SetParameter(std::string_view name, float decibels);
	bool GetParameter(std::string_view name, float &decibels) const;

	// Goes over to a snapshot in that many real seconds; false when there is none of that name.
	bool TransitionTo(std::string_view snapshot, float seconds);

	// What a sound in that group is multiplied by, and how much of its treble is left: 0..1.
	float Volume(std::string_view group) const;
	float Treble(std::string_view group) const;

private:
	friend class SoundStage;
	struct Mood {
		float decibels = 0, treble = 1;
	};
	struct Group {
		std::string name, above, parameter;
		float decibels = 0; // its parameter
		Mood from, now;
	};
	using Snapshot = std::map<std::string, Mood, std::less<>>; // by group

	static std::vector<Ref<Mixer>> &All();
	static std::vector<Ref<Mixer>> Read(std::string_view text, const std::string &file);
	const Group *FindGroup(std::string_view name) const;
	void Advance(float realSeconds);

	std::string m_Path;
	std::vector<Group> m_Groups;
	std::map<std::string, Snapshot, std::less<>> m_Snapshots;
	std::string m_Snapshot;
	float m_Elapsed = 0, m_Duration = 0;
};

} // namespace engine
