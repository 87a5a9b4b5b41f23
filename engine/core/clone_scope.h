#pragma once
// While one is open, handles that are copied report themselves, so that those which lead
// into the subtree being cloned can be turned to the copy's own parts.

#include <vector>

#include "engine/core/handle.h"

namespace engine::detail {

class CloneScope {
public:
	CloneScope();
	~CloneScope();
	void Pair(Slot *original, Slot *copy);
	void Repoint();
	static bool IsOpen() { return s_Current != nullptr; }

private:
	friend class HandleBase;
	static inline CloneScope *s_Current = nullptr;
	CloneScope *m_Outer;
	std::vector<HandleBase *> m_Copied;
	std::vector<Slot *> m_Originals;
};

} // namespace engine::detail
