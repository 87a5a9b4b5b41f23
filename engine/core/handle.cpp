#include "engine/core/handle.h"

#include <deque>
#include <string>
#include <vector>

#include "engine/core/clone_scope.h"
#include "engine/core/type.h"

namespace engine {
namespace detail {
namespace {
// Slots are never given back to the system: a handle may look at one for as long as the program runs.
std::deque<Slot> &AllSlots()
{
	static auto *slots = new std::deque<Slot>;
	return *slots;
}
std::vector<Slot *> &FreeSlots()
{
	static auto *slots = new std::vector<Slot *>;
	return *slots;
}
} // namespace

Slot *TakeSlot(void *tenant)
{
	std::vector<Slot *> &free = FreeSlots();
	Slot *slot;
	if(free.empty())
		slot = &AllSlots().emplace_back();
	else {
		slot = free.back();
		free.pop_back();
	}
	slot->tenant = tenant;
	return slot;
}

void VacateSlot(Slot *slot)
{
	slot->tenant = nullptr;
	slot->generation++;
}

void ReturnSlot(Slot *slot)
{
	slot->generation++; // a handle made during the tenant's farewell must not see the next one
	FreeSlots().push_back(slot);
}

void ThrowNone(const std::type_info &type)
{
	throw NoneError(std::string("nothing there: a handle to ") + TypeName(type) + " is none");
}

void HandleBase::NoteCopied() { CloneScope::s_Current->m_Copied.push_back(this); }

CloneScope::CloneScope() : m_Outer(s_Current)
{
	s_Current = this;
	HandleBase::s_Cloning = true;
}

CloneScope::~CloneScope()
{
	s_Current = m_Outer;
	HandleBase::s_Cloning = m_Outer != nullptr;
	for(Slot *slot : m_Originals)
		slot->copy = nullptr;
}

void CloneScope::Pair(Slot *original, Slot *copy)
{
	original->copy = copy;
	m_Originals.push_back(original);
}

void CloneScope::Repoint()
{
	for(HandleBase *handle : m_Copied) {
		if(!handle->m_Slot || handle->m_Slot->generation != handle->m_Generation || !handle->m_Slot->copy)
			continue;
		handle->m_Slot = handle->m_Slot->copy;
		handle->m_Generation = handle->m_Slot->generation;
	}
	m_Copied.clear();
}

} // namespace detail
} // namespace engine
