/*
 * Reads and writes whole files and reports failures as a DataError with the path and the system's
 * reason. New content goes to a neighbouring ".new" file, which then takes the real name.
 */
#include "engine/data/file.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <memory>

#include <unistd.h>

namespace engine {
namespace {

using File = std::unique_ptr<FILE, int (*)(FILE *)>;

[[noreturn]] void Fail(const std::string &path) { throw DataError(path + ": " + std::strerror(errno)); }

} // namespace

std::string ReadFile(const std::string &path)
{
	File file(std::fopen(path.c_str(), "rb"), &std::fclose);
	if(!file)
		Fail(path);
	std::string content;
	char block[65536];
	while(size_t count = std::fread(block, 1, sizeof block, file.get()))
		content.append(block, count);
	// A count of zero means the end or an error; only this check tells them apart.
	if(std::ferror(file.get()))
		Fail(path);
	return content;
}

void WriteFile(const std::string &path, std::string_view content)
{
	const std::string fresh = path + ".new";
	File file(std::fopen(fresh.c_str(), "wb"), &std::fclose);
	if(!file)
		Fail(fresh);
	// The flush hands the library's buffer to the system and fsync sends it on to the disk, both
	// before the rename gives up the old content.
	bool written = std::fwrite(content.data(), 1, content.size(), file.get()) == content.size() && std::fflush(file.get()) == 0 &&
	               fsync(fileno(file.get())) == 0;
	if(!written)
		Fail(fresh);
	file.reset();
	if(std::rename(fresh.c_str(), path.c_str()) != 0)
		Fail(path);
}

} // namespace engine
