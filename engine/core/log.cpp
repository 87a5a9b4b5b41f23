/*
 * Sends each line through Write, which counts errors before it passes the line to the sink or to
 * stderr, so a sink does not hide them from ErrorCount. LogOnce and LogSlip first ask IsNew
 * whether the text was seen.
 */
#include "engine/core/log.h"

#include <cstdio>
#include <mutex>
#include <set>

namespace engine {
namespace {
LogSink s_Sink = nullptr;
int s_Errors = 0;
bool s_SlipsAreErrors = false;
std::string s_LastError;

void Write(LogLevel level, const std::string &line)
{
	// Recursive, because a sink runs under the lock and may itself log on the same thread.
	static std::recursive_mutex lock; // pictures are drawn, and may fail, on several threads at once
	const std::lock_guard guard(lock);
	if(level == LogLevel::Error) {
		s_Errors++;
		s_LastError = line;
	}
	if(s_Sink) {
		s_Sink(level, line);
		return;
	}
	std::fprintf(stderr, "%s%s\n", LogLabel(level), line.c_str());
}

bool IsNew(const std::string &line)
{
	static std::set<std::string> seen;
	return seen.insert(line).second;
}

} // namespace

void Log(const std::string &line) { Write(LogLevel::Info, line); }

void LogWarning(const std::string &line) { Write(LogLevel::Warning, line); }

void LogError(const std::string &line) { Write(LogLevel::Error, line); }

void LogOnce(const std::string &line)
{
	if(IsNew(line))
		Log(line);
}

void LogSlip(const std::string &line)
{
	// When strict, repeats are not filtered, so each one counts as an error.
	if(s_SlipsAreErrors)
		LogError(line);
	else if(IsNew(line))
		LogWarning(line);
}

void SetSlipsAreErrors(bool strict) { s_SlipsAreErrors = strict; }

int ErrorCount() { return s_Errors; }

std::string LastError() { return s_LastError; }

const char *LogLabel(LogLevel level)
{
	return level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
}

void SetLogSink(LogSink sink) { s_Sink = sink; }

} // namespace engine
