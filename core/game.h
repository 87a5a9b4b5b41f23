#pragma once
// What every file of the game starts from: the engine's objects, routines, records and clock.

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/world.h"
#include "engine/data/record.h"

using namespace engine;
