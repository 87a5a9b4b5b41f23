#pragma once

#include "backend/manager_playfab.h"

// The game's side of the back end, for code that runs only while there is one.
inline Manager_Playfab &Client() { return *Manager_Playfab::Instance(); }
