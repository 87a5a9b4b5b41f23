#pragma once
// Memory for objects and components, which come and go in their thousands: a piece that is given
// back is the next one of its size to be handed out, while the processor still has it at hand.
// For the main thread only.

#include <cstddef>

namespace engine {

class Pooled {
public:
	static void *operator new(size_t size);
	static void operator delete(void *memory, size_t size);
};

} // namespace engine
