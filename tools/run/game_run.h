#pragma once
// One run of the game, from its start to its end: who plays it, in what language, on what
// screen, at what time. The program makes one for the player, journeys and tests make theirs.

#include <functional>
#include <memory>
#include <string>

#include "core/game.h"
#include "engine/journey/journey.h"

struct RunOptions {
	std::string Account;  // a sample account; "" keeps whoever played last
	std::string Language; // as the system would report it: "Korean", or a code like "Kor"
	std::string Scene = "OpeningScene";
	std::string Platform = "desktop"; // or "phone": the branches for phones are taken
	DateTime Time;                    // zero: now
	int Width = 1280, Height = 720;
	unsigned Seed = 0;  // 0: another course at every run
	std::string Folder; // the user's data; "" is the folder in their home

	// From words like language=Kor, screen=2400x1080. Throws JourneyFailed for one it doesn't know.
	void Set(const std::string &name, const std::string &value);
};

class GameRun {
public:
	explicit GameRun(const RunOptions &options);
	~GameRun();
	GameRun(const GameRun &) = delete;

	engine::World World;
};

// Journeys start, end and restart runs. Each journey has a data folder of its own, empty at first, and
// takes the same course every time. A name that leads nowhere is an error while it lasts.
class JourneyRuns : public JourneyGame {
public:
	JourneyRuns();
	~JourneyRuns() override;
	void Start(const JourneyOptions &options) override;
	void Restart(bool withWarning) override;
	bool SwitchService(std::string_view name, std::string_view setting) override;
	// The sample account of the next start, as JSON, passes through this first.
	void ChangeSample(std::function<std::string(const std::string &)> change) { m_SampleChanges.push_back(std::move(change)); }

private:
	void PrepareSample();

	std::vector<std::function<std::string(const std::string &)>> m_SampleChanges;
	RunOptions m_Options;
	std::unique_ptr<GameRun> m_Run;
};
