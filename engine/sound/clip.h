#pragma once
// A sound that can be played. None is recorded: each is described in content/audio/ and
// made when it is first needed, off the main thread. Its length is known from the start, so
// that a game without a sound device takes the same course.

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/record.h"

namespace engine {

class SoundClip {
public:
	virtual ~SoundClip() = default;
	std::string name;         // "Button_Normal"
	float length = 0;         // seconds, played once at pitch 1
	virtual void Prepare() {} // begins to make the samples; playing does so too
	virtual void Release() {} // gives their memory back until the next play
};

// By its path, as "Audio/Main/UISound/Button_Normal"; empty when there is none.
Ref<SoundClip> FindClip(std::string_view path);
// Everything in a folder, sorted by name.
std::vector<Ref<SoundClip>> ClipsIn(std::string_view folder);

} // namespace engine
