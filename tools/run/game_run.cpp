#include "tools/run/game_run.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <unistd.h>

#include "backend/manager_playfab.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/data/user_folder.h"
#include "engine/draw/device.h"
#include "engine/platform/platform.h"
#include "engine/tree/tree.h"
#include "lobby/panels/event_board.h"
#include "services/backend_client.h"
#include "services/switches.h"
#include "specs/stage_edits.h"
#include "tools/run/agreement_check.h"

namespace {

DateTime SystemTime()
{
	using namespace std::chrono;
	int64_t since1970 = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
	return {DateTime::Of(1970, 1, 1).milliseconds + since1970};
}

// How far the clock on this machine's wall is ahead of UTC.
int LocalOffset()
{
	std::time_t now = std::time(nullptr);
	std::tm local{};
	localtime_r(&now, &local);
	return int(local.tm_gmtoff);
}

// A language may be named as its system calls it, in English, or by the code that the options keep.
std::string LocaleOf(const std::string &language)
{
	const char *const names[][3] = {{"ko", "Korean", "Kor"},  {"en", "English", "Eng"}, {"ja", "Japanese", "Jpn"},
	                                {"ru", "Russian", "Rus"}, {"de", "German", "Deu"},  {"zh-TW", "Chinese", "ChnT"}};
	for(auto [locale, name, code] : names)
		if(language == name || language == code)
			return locale;
	return language;
}

} // namespace

void RunOptions::Set(const std::string &name, const std::string &value)
{
	if(name == "account")
		Account = value;
	else if(name == "language")
		Language = value;
	else if(name == "scene")
		Scene = value;
	else if(name == "platform" && (value == "desktop" || value == "phone"))
		Platform = value;
	else if(name == "seed" && std::sscanf(value.c_str(), "%u", &Seed) == 1)
		return;
	else if(name == "time" && DateTime::TryParse(value, Time))
		return;
	else if(name == "screen" && std::sscanf(value.c_str(), "%dx%d", &Width, &Height) == 2 && Width > 0 && Height > 0)
		return;
	else
		throw JourneyFailed("a run has no option " + name + "=" + value);
}

GameRun::GameRun(const RunOptions &options)
{
	SetSystemLanguage(LocaleOf(options.Language)); // none: the system's own, whatever the last run spoke
	SetPlatform(options.Platform == "phone" ? engine::Platform::Android : engine::Platform::Desktop);
	World.Clock.SetUtc(options.Time.IsZero() ? SystemTime() : options.Time);
	if(options.Time.IsZero())
		World.Clock.SetLocalOffset(LocalOffset());
	SetScreenSize(options.Width, options.Height);
	if(!options.Account.empty())
		Manager_Playfab::PlayAs(options.Account);
	if(const std::vector<std::string> scenes = ListScenes();
	   std::find(scenes.begin(), scenes.end(), options.Scene) == scenes.end())
		throw std::runtime_error("there is no scene '" + options.Scene + "' in " + ContentFolder() + "/scenes");
	BackEnd(); // where accounts can't be kept the run ends here, and says why
	if(options.Seed != 0)
		random::Seed(options.Seed);
	if(options.Scene != "OpeningScene" && options.Scene != "Managers" && !options.Scene.starts_with("Gallery"))
		World.SetSceneFiller([isFirst = true](const std::string &scene) mutable {
			if(std::exchange(isFirst, false))
				FillScene("Managers"); // which the title screen would have brought
			FillScene(scene);
		});
	World.LoadScene(options.Scene);
	World.Frame();
}

GameRun::~GameRun() = default;

JourneyRuns::JourneyRuns()
{
	std::string pattern = (std::filesystem::temp_directory_path() / "kelvarin-XXXXXX").string();
	if(!mkdtemp(pattern.data()))
		throw std::runtime_error("no temporary folder can be made for the journey");
	m_Options.Folder = pattern;
	m_Options.Seed = 1;
	m_Options.Time = DateTime::Of(2026, 12, 26, 15); // any day will do, as long as it is always the same
	m_Options.Language = "English";                  // likewise, whatever the machine speaks
	// The level editor writes where it has read: into this copy.
	const std::filesystem::path edits = pattern + "/content/" + kStageEditsFile;
	std::filesystem::create_directories(edits.parent_path());
	WriteFile(edits.string(), ReadResource(kStageEditsFile));
	SetContentOverlay(pattern + "/content");
	SetSlipsAreErrors(true);
}

JourneyRuns::~JourneyRuns()
{
	m_Run.reset();
	SetSlipsAreErrors(false);
	EventBoard::OpensByItself = true;
	SetContentOverlay("");
	std::error_code error;
	std::filesystem::remove_all(m_Options.Folder, error);
}

void JourneyRuns::Start(const JourneyOptions &options)
{
	// Only a journey that says board=open is greeted by the day's event board: all others find the home free.
	EventBoard::OpensByItself = false;
	for(const auto &[name, value] : options)
		if(name == "board" && value == "open")
			EventBoard::OpensByItself = true;
		else
			m_Options.Set(name, value);
	m_Run.reset();
	ResetServices();
	SetUserFolder(m_Options.Folder);
	PrepareSample();
	m_Run = std::make_unique<GameRun>(m_Options);
}

// The back end reads a sample once, at the account's first sign-in.
void JourneyRuns::PrepareSample()
{
	if(m_SampleChanges.empty())
		return;
	std::string resource = "backend/accounts/" + m_Options.Account + ".json";
	if(!HasResource(resource))
		resource = "backend/accounts/new.json";
	std::string sample = ReadResource(resource);
	for(const auto &change : std::exchange(m_SampleChanges, {}))
		sample = change(sample);
	const std::filesystem::path file = m_Options.Folder + "/content/" + resource;
	std::filesystem::create_directories(file.parent_path());
	WriteFile(file.string(), sample);
}

void JourneyRuns::Restart(bool withWarning)
{
	if(!m_Run)
		throw JourneyFailed("no game is running");
	DateTime now = m_Run->World.Clock.UtcNow();
	if(withWarning)
		QuitAndCompareRecords();
	m_Run.reset();
	m_Options.Account.clear();
	m_Options.Time = now;
	m_Run = std::make_unique<GameRun>(m_Options);
}

bool JourneyRuns::SwitchService(std::string_view name, std::string_view setting) { return ::SwitchService(name, setting); }
