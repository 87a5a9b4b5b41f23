#include "engine/core/pool.h"

#include <new>

namespace engine {
namespace {

// The address sanitizer finds the use of what is gone only in memory that comes from the system.
#ifdef __SANITIZE_ADDRESS__
constexpr bool kPooled = false;
#else
constexpr bool kPooled = true;
#endif

constexpr size_t kStep = 32, kLargest = 1024, kBlock = 64 * 1024;

struct Piece {
	Piece *next;
};
Piece *s_Free[kLargest / kStep + 1]; // by size

// Never given back to the system: the next scene needs as much.
Piece *CutBlock(size_t size)
{
	char *block = static_cast<char *>(::operator new(kBlock));
	Piece *first = nullptr;
	for(size_t i = kBlock / size; i-- > 0;)
		first = new(block + i * size) Piece{first};
	return first;
}

} // namespace

void *Pooled::operator new(size_t size)
{
	if(!kPooled || size > kLargest)
		return ::operator new(size);
	size_t steps = (size + kStep - 1) / kStep;
	Piece *&free = s_Free[steps];
	if(!free)
		free = CutBlock(steps * kStep);
	Piece *piece = free;
	free = piece->next;
	return piece;
}

void Pooled::operator delete(void *memory, size_t size)
{
	if(!kPooled || size > kLargest) {
		::operator delete(memory);
		return;
	}
	Piece *&free = s_Free[(size + kStep - 1) / kStep];
	free = new(memory) Piece{free};
}

} // namespace engine
