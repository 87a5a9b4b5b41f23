#pragma once
// What the embedded back end has for everybody, from the packaged content: the game's tables
// by key, and sample accounts to start from.

#include <memory>
#include <string>

#include "core/records/common.h"
#include "services/backend_client.h"

std::shared_ptr<const DataMap> TitleData();

// A player as they are written down: "new" is what every player starts with. The times of a file that
// says when it was "Made" count from `now`, when that is given.
struct SampleAccount {
	std::string Name; // empty: nobody named it yet
	std::string Icon;
	DataMap Records; // JSON by key
};
bool HasSample(const std::string &name);
SampleAccount ReadSample(const std::string &name, DateTime now = {});
