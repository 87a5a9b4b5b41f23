#pragma once

#include "core/game.h"

// Every screen shows the same width of the home port, whatever its shape.
void FitHarbour(const Object &port);
