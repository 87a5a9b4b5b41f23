#pragma once
// The developers' log. Players never see it; tests count its errors.

#include <string>

namespace engine {

enum class LogLevel { Info, Warning, Error };

void Log(const std::string &line);
void LogWarning(const std::string &line);
void LogError(const std::string &line);
// Once a run for each text: for what would otherwise repeat every frame.
void LogOnce(const std::string &line);

// A name that leads nowhere: a text key, picture, sound or handler. For a player the game goes on, and it is a
// warning, once; where the game is checked it is an error.
void LogSlip(const std::string &line);
void SetSlipsAreErrors(bool strict);

// How many errors were logged since the start, and the last of them.
int ErrorCount();
std::string LastError();
// What stands before a line of that level: "error: ".
const char *LogLabel(LogLevel level);
// Takes the lines in place of the standard error stream; null restores it.
using LogSink = void (*)(LogLevel level, const std::string &line);
void SetLogSink(LogSink sink);

} // namespace engine
