#pragma once
// What every plain record starts from.
//
// Records carry data and no behaviour that needs the running game: their public fields are
// the members of the stored JSON, in order. A record list holds shared records, because
// screens keep hold of an entry while the list around it changes; an entry may be empty.

#include <string>
#include <vector>

#include "engine/data/record.h"

using namespace engine;

template<class T>
using Records = std::vector<Ref<T>>;
