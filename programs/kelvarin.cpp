// The game: in a window for a player, or without one for written journeys.

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <exception>
#include <string>
#include <thread>
#include <vector>

#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/data/user_folder.h"
#include "engine/draw/device.h"
#include "engine/draw/pace.h"
#include "engine/sound/output.h"
#include "engine/ui/window_icon.h"
#include "tools/run/agreement_check.h"
#include "tools/run/game_run.h"

namespace {

constexpr const char *kHelp = "kelvarin [--verbose] [name=value...]      play; --verbose shows the log as it is written\n"
                              "    screen=1600x900  language=English  account=veteran  time=2026-05-01T22:00\n"
                              "    platform=phone  scene=MainScene  seed=7\n"
                              "kelvarin [--pictures FOLDER] --journey FILE...   play written journeys, without a window\n";

// Seconds since the computer started, its sleep included: the harbour works on meanwhile.
double Now()
{
	timespec time{};
	clock_gettime(CLOCK_BOOTTIME, &time);
	return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

bool s_Verbose = false;

// The terminal is for errors; all lines of the last run lie in the user's folder.
void LogForPlayer(LogLevel level, const std::string &line)
{
	static std::FILE *const file = std::fopen((UserFolder() + "/log.txt").c_str(), "w");
	const char *label = LogLabel(level);
	if(file) {
		std::fprintf(file, "%s%s\n", label, line.c_str());
		std::fflush(file);
	}
	if(s_Verbose || level == LogLevel::Error)
		std::fprintf(stderr, "%s%s\n", label, line.c_str());
}

int Play(const RunOptions &options)
{
	if(!engine::Device::Open({.width = options.Width, .height = options.Height}))
		return 1;
	SetLogSink(LogForPlayer);
	SetWindowIcon(ResourcePath("ui/ui_title/Icon.svg"));
	std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }); // a closed terminal ends the game as a closed window does
	GameRun run(options);
	engine::OpenSoundDevice();
	double due = Now(), last = due;
	while(!run.World.IsQuitting()) {
		// Sleep always ends a little late, which must not add up; and what a stall has cost is not caught up.
		due = std::max(due + engine::FrameLength(), Now());
		std::this_thread::sleep_for(std::chrono::duration<double>(due - Now()));
		const double now = Now();
		run.World.Frame(now - last);
		last = now;
	}
	return 0;
}

volatile std::sig_atomic_t s_Signal = 0;
volatile double s_SignalTime = 0;

void EndBySignal()
{
	std::signal(s_Signal, SIG_DFL);
	std::raise(s_Signal);
}

// A journey clears up behind itself. A second Ctrl-C ends it at once, but not the echo of the first: whoever runs the
// journey passes on what the terminal has already sent to both.
void StopBySignal(int signal)
{
	constexpr double kEcho = 1;
	if(s_Signal == 0) {
		s_Signal = signal;
		s_SignalTime = Now();
		engine::StopJourney();
	} else if(Now() - s_SignalTime > kEcho)
		EndBySignal();
}

int PlayJourneys(const std::vector<std::string> &files, const std::string &pictures)
{
	std::signal(SIGINT, StopBySignal);
	std::signal(SIGTERM, StopBySignal);
	engine::Device::Open({.window = false, .everyFrame = false});
	for(const std::string &file : files) {
		JourneyRuns runs;
		engine::PlayJourney(engine::ReadFile(file), file, &runs, pictures);
		QuitAndCompareRecords();
		std::printf("%s: done\n", file.c_str());
	}
	return 0;
}

} // namespace

int main(int count, char **words)
try {
	RunOptions options;
	std::vector<std::string> journeys;
	std::string pictures = "pictures";
	bool journey = false;
	for(int i = 1; i < count; i++) {
		std::string word = words[i];
		if(word == "--help") {
			std::fputs(kHelp, stdout);
			return 0;
		}
		if(word == "--journey")
			journey = true;
		else if(word == "--verbose")
			s_Verbose = true;
		else if(word == "--pictures" && i + 1 < count)
			pictures = words[++i];
		else if(journey)
			journeys.push_back(word);
		else if(size_t equals = word.find('='); equals != word.npos)
			options.Set(word.substr(0, equals), word.substr(equals + 1));
		else {
			std::fputs(kHelp, stderr);
			return 2;
		}
	}
	if(journey && journeys.empty()) {
		std::fputs("Which journey? Name a file, such as tests/journeys/start.txt\n", stderr);
		return 2;
	}
	return journey ? PlayJourneys(journeys, pictures) : Play(options);
} catch(const std::exception &problem) {
	std::fprintf(stderr, "%s\n", problem.what());
	if(s_Signal != 0)
		EndBySignal(); // so that a script that plays one journey after another ends too
	return 1;
}
