#pragma once
// The person who plays a journey: waits, looks and touches. Steps are made of these, the game's own too:
//
//     const JourneyStep sink("sink", 1, 1, [](JourneyPlayer &player, const JourneyWords &words) { ... });

#include <functional>
#include <optional>

#include "engine/input/input.h"
#include "engine/journey/journey.h"
#include "engine/journey/uneven_frames.h"

namespace engine {

using JourneyWords = std::vector<std::string>; // of a step, without its verb

class JourneyPlayer {
public:
	JourneyPlayer(JourneyGame *game, std::string pictureFolder);
	void PlayAll(std::string_view steps, const std::string &source);
	void Include(const std::string &name);

	JourneyGame &Game() const;
	// For what the journey leaves behind: pictures, mostly. Makes the folder.
	std::string PathInPictures(const std::string &name) const;
	// The steps that are behind it, a line each; in place of one that plays others stand those.
	const std::string &Played() const { return m_Played; }

	// --- Waiting. An error in the log ends the journey in the frame that brings it.
	void Frame();
	void SetFrames(std::optional<UnevenFrames> frames) { m_UnevenFrames = frames; } // none: each takes 1/30 s
	void Wait(double seconds);
	// Plays on until the test holds; false when patience ends first.
	bool Becomes(const std::function<bool()> &test);
	void Await(const std::string &complaint, const std::function<bool()> &test);
	void AwaitError(const std::string &expected);
	void Excuse(const std::string &errors) { m_Excused = errors; } // until it is empty again

	// --- Touching.
	// Where a touch would reach that element or place now; else false, and what is in the way.
	static bool CanReach(const std::string &place, Vec2 &point, std::string &blocker);
	Vec2 AwaitReachable(const std::string &place);
	// One frame of a finger on a phone, else of the mouse and its button.
	void Touch(Vec2 point, TouchPhase phase, int button = 0);
	void Tap(Vec2 point);

private:
	void Play(JourneyWords words);
	void CheckLog();

	JourneyGame *m_Game;
	std::string m_Pictures;
	std::vector<std::string> m_Sources; // the journey, and what it is including
	std::string m_Played;
	std::optional<UnevenFrames> m_UnevenFrames;
	double m_Patience = 0;
	int m_Errors = 0;
	bool m_ExpectsError = false;
	std::string m_Excused;
};

// Declared once at file level. A line with fewer or more words after the verb is refused.
struct JourneyStep {
	using Play = void (*)(JourneyPlayer &player, const JourneyWords &words);
	JourneyStep(const char *verb, size_t fewestWords, size_t mostWords, Play play);
};

// These throw JourneyFailed for a word that is none of its kind.
double ToNumber(const std::string &word);
// "@640,360", "@50%,50%" or "@12,0,-30"
Vec2 ToScreenPoint(const std::string &place);
// As a person reads it: a space that keeps a number and its unit together looks like any other.
std::string WithPlainSpaces(std::string text);
// The sign is one of = != < <= > >=
bool Compares(double value, const std::string &sign, double with);

} // namespace engine
