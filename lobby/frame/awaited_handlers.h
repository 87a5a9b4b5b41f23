#pragma once
// Buttons whose screens are not built yet stand in content/awaited_handlers.txt. They tell the
// player so; any other handler that nobody has is a slip.

#include "engine/data/resources.h"

inline bool IsAwaitedHandler(const std::string &handler)
{
	return engine::ReadResource("awaited_handlers.txt").find("\n" + handler + "\n") != std::string::npos;
}
