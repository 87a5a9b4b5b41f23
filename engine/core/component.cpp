/*
 * Hands a component's look-ups to its object, and its switching and routines to the World, so
 * names and look-ups need m_Object set first.
 */
#include "engine/core/component.h"

#include "engine/core/clone_scope.h"
#include "engine/core/world.h"

namespace engine {

Obj Component::GetHost() const { return m_Object; }

const std::string &Component::GetName() const { return m_Object->GetName(); }

Obj Component::Find(std::string_view path) const { return m_Object->Find(path); }

bool Component::IsActive() const { return m_Enabled && !m_Destroyed && m_Object && m_Object->IsActive(); }

void Component::SetEnabled(bool enabled)
{
	if(m_Enabled == enabled)
		return;
	m_Enabled = enabled;
	// Under a hidden object only the flag changes, and nothing is activated here.
	if(enabled && m_Object && m_Object->IsActive())
		World::Get().Activate(*this);
	else if(!enabled)
		World::Get().Deactivate(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) { return World::Get().Routines.Start(std::move(routine), *this); }

void Component::StopRoutine(RoutineHandle &handle) { World::Get().Routines.Stop(handle); }

void Component::StopAllRoutines() { World::Get().Routines.StopAllOf(*this); }

Listener::Listener(const Listener &other)
{
	// Skipped in a clone, which leaves the defaults: no owner, no call.
	if(!detail::CloneScope::IsOpen())
		*this = other;
}

} // namespace engine
