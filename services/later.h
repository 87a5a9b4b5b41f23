#pragma once
// How outside services answer: on the main thread, in a later frame, never inside the call
// that asked. Calls that are due in the same frame run in the order in which they were made.

#include <functional>

// Real seconds from now; 0 is the next frame.
void Later(double seconds, std::function<void()> call);
