/*
 * Drives the one world a frame at a time: the clock moves on, then the phases run in a fixed
 * order, with systems before and after the engine's own work. Components pass through OnCreated,
 * OnEnabled and one first run before they join the step lists. Destruction has two halves: marking
 * takes things out of the steps and asks their routines to stop, while farewell callbacks and
 * freeing wait for RemoveDestroyed. Scene changes are noted when asked for and carried out at the
 * end of a frame. Callbacks may change the lists while they are walked, hence the gaps, copies and
 * index loops.
 */
#include "engine/core/world.h"

#include "engine/core/log.h"

#include <algorithm>

namespace engine {
namespace {

World *s_World = nullptr;

struct SystemEntry {
	int order;
	System::Call call, start, stop;
};

// In the order in which they run.
std::vector<SystemEntry> &Systems(Phase phase)
{
	static std::vector<SystemEntry> systems[int(Phase::Count)];
	return systems[int(phase)];
}

} // namespace

System::System(Phase phase, int order, Call call, Call start, Call stop)
{
	std::vector<SystemEntry> &systems = Systems(phase);
	// Inserts before the first larger order, so equal orders keep the order of registration: a new
	// 0 among -1, 0, 5 lands between 0 and 5.
	auto later = [order](const SystemEntry &other) { return other.order > order; };
	systems.insert(std::find_if(systems.begin(), systems.end(), later), {order, call, start, stop});
}

void LogException(const char *what)
{
	try {
		// Throws the current exception again to learn its type, so this may only be called while
		// one is being handled; otherwise the program terminates.
		throw;
	} catch(const std::exception &error) {
		LogError(std::string(what) + ": " + error.what());
	} catch(...) {
		LogError(std::string(what) + ": unknown exception");
	}
}

std::vector<Obj> Scene::Roots() const
{
	std::vector<Obj> roots;
	// Destroyed roots stay in the list until RemoveDestroyed takes them out, so they are skipped
	// here.
	for(Object *root : m_Roots)
		if(!root->IsDestroyed())
			roots.push_back(root);
	return roots;
}

// --- Life.

World::World()
{
	if(s_World)
		throw std::logic_error("there is one world at a time");
	// Set before the systems start, because their start calls may already need World::Get().
	s_World = this;
	for(int phase = 0; phase < int(Phase::Count); phase++)
		for(const SystemEntry &system : Systems(Phase(phase)))
			if(system.start)
				system.start();
}

World::~World()
{
	for(Scene *scene : {&m_Active, &m_Kept})
		for(Object *root : std::vector<Object *>(scene->m_Roots))
			MarkDestroyed(*root);
	// Farewells and stop calls may still use World::Get(), so s_World is cleared only after both.
	// Phases stop in the reverse of their starting order.
	RemoveDestroyed();
	for(int phase = int(Phase::Count) - 1; phase >= 0; phase--)
		for(const SystemEntry &system : Systems(Phase(phase)))
			if(system.stop)
				system.stop();
	s_World = nullptr;
}

World &World::Get()
{
	if(!s_World)
		throw std::logic_error("there is no world yet");
	return *s_World;
}

bool World::Exists() { return s_World != nullptr; }

// --- A frame.

void World::Frame(double realSeconds)
{
	Clock.Advance(realSeconds);
	RunPhase(Phase::Input);
	RunPhase(Phase::FirstRun);
	// Runs as often as the clock has physics steps to give, which may be not at all in a short
	// frame.
	while(Clock.TakePhysicsStep())
		RunPhase(Phase::Physics);
	RunPhase(Phase::Step);
	RunPhase(Phase::Routines);
	RunPhase(Phase::LateStep);
	RunPhase(Phase::Layout);
	RunPhase(Phase::Draw);
	RunPhase(Phase::EndOfFrame);
}

void World::Run(double seconds, double frame)
{
	// In doubles, ten steps of 0.1 add up to just under 1; the small slack keeps such rounding
	// from costing an extra frame.
	double end = Clock.PreciseTime() + seconds - 1e-9;
	while(Clock.PreciseTime() < end && !m_Quitting)
		Frame(frame);
}

void World::RunPhase(Phase phase)
{
	const std::vector<SystemEntry> &systems = Systems(phase);
	size_t next = 0;
	// Negative orders run before the engine's own part of the phase, zero and above after it: of
	// -5, 0 and 3, only -5 comes first.
	for(; next < systems.size() && systems[next].order < 0; next++)
		if(systems[next].call)
			Guarded("a system", systems[next].call);
	switch(phase) {
	case Phase::FirstRun:
		RunFirstRuns();
		break;
	case Phase::Physics:
		RunSteps<Callback::PhysicsStep>();
		break;
	case Phase::Step:
		RunSteps<Callback::Step>();
		break;
	case Phase::Routines:
		Routines.RunDue();
		break;
	case Phase::LateStep:
		RunSteps<Callback::LateStep>();
		break;
	case Phase::EndOfFrame:
		Routines.RunEndOfFrame();
		RemoveDestroyed();
		ContinueLoad();
		break;
	default:
		break;
	}
	for(; next < systems.size(); next++)
		if(systems[next].call)
			Guarded("a system", systems[next].call);
}

void World::RunFirstRuns()
{
	// The queue is taken out first: a component that a first run switches on is queued for the
	// next frame instead of growing the list under this loop.
	std::vector<Handle<Component>> waiting = std::move(m_FirstRuns);
	m_FirstRuns.clear();
	for(const Handle<Component> &handle : waiting) {
		Component *component = handle.get();
		// One that was switched off meanwhile is queued again when it comes back.
		if(!component || component->m_FirstRunDone || !component->m_Running)
			continue;
		component->m_FirstRunDone = true;
		Guarded("a first run", [component] { component->OnFirstRun(); });
		// The first run may have switched the component off; then it joins when it is activated
		// again.
		if(component->m_Running)
			JoinSteps(*component);
	}
}

template<Callback callback>
void World::RunSteps()
{
	StepList &list = m_Steps[int(callback)];
	// Those that join during the walk have their turn in the next frame.
	size_t i = 0, count = list.components.size();
	// The try block surrounds the inner loop, so it is entered again only after an exception. If
	// the component at place 2 throws, it is logged and the walk goes on at 3.
	while(i < count) {
		try {
			for(; i < count; i++) {
				Component *component = list.components[i];
				if(!component)
					continue;
				if constexpr(callback == Callback::PhysicsStep)
					component->OnPhysicsStep();
				else if constexpr(callback == Callback::Step)
					component->OnStep();
				else
					component->OnLateStep();
			}
		} catch(...) {
			// The place may be null by now: a component that leaves the steps during its own call
			// clears it before the exception arrives.
			LogException(list.components[i] ? list.components[i]->m_Type->name.c_str() : "a step");
			i++;
		}
	}
	// Closes the gaps only when there are at least 64 and they fill a quarter of the list: 64 of
	// 256 places are enough, 64 of 300 are not.
	if(list.gaps < 64 || list.gaps * 4 < int(list.components.size()))
		return;
	std::erase(list.components, nullptr);
	// Every place after a gap has moved, and LeaveSteps relies on the stored index to clear the
	// right one.
	for(size_t place = 0; place < list.components.size(); place++)
		list.components[place]->m_StepIndex[int(callback)] = int(place);
	list.gaps = 0;
}

// --- Components coming and going.

void World::Activate(Component &component)
{
	if(component.m_Destroyed)
		return;
	// OnCreated comes once and before the check for being enabled, so a disabled component gets it
	// too. The checks follow it because it may disable or destroy its own component.
	if(!component.m_Created) {
		component.m_Created = true;
		Guarded(component.m_Type->name.c_str(), [&] { component.OnCreated(); });
	}
	if(component.m_Running || !component.m_Enabled || component.m_Destroyed || !component.m_Object->m_Active)
		return;
	component.m_Running = true;
	Guarded(component.m_Type->name.c_str(), [&] { component.OnEnabled(); });
	if(!component.m_Running || !component.m_Type->hasFirstRun)
		return;
	// Only the first activation goes through the queue; one that comes back after its first run
	// steps again directly.
	if(component.m_FirstRunDone)
		JoinSteps(component);
	else
		m_FirstRuns.push_back(&component);
}

void World::Deactivate(Component &component)
{
	if(!component.m_Running)
		return;
	// Cleared before OnDisabled, so that a nested Deactivate from inside the callback returns at
	// once.
	component.m_Running = false;
	LeaveSteps(component);
	Guarded(component.m_Type->name.c_str(), [&] { component.OnDisabled(); });
}

void World::JoinSteps(Component &component)
{
	for(int callback = 0; callback < int(Callback::Count); callback++) {
		// A place of 0 or more means that it is already in this list; a second entry would step it
		// twice a frame.
		if(!component.m_Type->has[callback] || component.m_StepIndex[callback] >= 0)
			continue;
		component.m_StepIndex[callback] = int(m_Steps[callback].components.size());
		m_Steps[callback].components.push_back(&component);
	}
}

void World::LeaveSteps(Component &component)
{
	for(int callback = 0; callback < int(Callback::Count); callback++) {
		int &place = component.m_StepIndex[callback];
		if(place < 0)
			continue;
		// Leaves a gap instead of erasing: a walk may be under way, and the indices stored in the
		// other components must stay right.
		m_Steps[callback].components[size_t(place)] = nullptr;
		m_Steps[callback].gaps++;
		place = -1;
	}
}

// --- Destruction.

void Destroy(Object *object, float delay)
{
	if(!object || object->IsDestroyed())
		return;
	World &world = World::Get();
	if(delay <= 0) {
		world.MarkDestroyed(*object);
		return;
	}
	// The first delay stands: Destroy(object, 5) followed by Destroy(object, 1) still waits for 5
	// seconds.
	for(const World::Delayed &waiting : world.m_Delayed)
		if(waiting.object == object)
			return;
	world.m_Delayed.push_back({object, {}, world.Clock.PreciseTime() + delay});
}

void Destroy(Component *component, float delay)
{
	if(!component || component->IsDestroyed())
		return;
	World &world = World::Get();
	if(delay <= 0) {
		world.MarkDestroyed(*component);
		return;
	}
	for(const World::Delayed &waiting : world.m_Delayed)
		if(waiting.component == component)
			return;
	world.m_Delayed.push_back({{}, component, world.Clock.PreciseTime() + delay});
}

void World::MarkDestroyed(Object &object)
{
	if(object.m_Destroyed)
		return;
	// Only the top object is listed, since RemoveDestroyed walks down from it. A child destroyed
	// earlier has its own entry, and marking passes over it.
	m_DestroyedObjects.push_back(&object);
	auto mark = [this](auto &&self, Object &each) -> void {
		if(each.m_Destroyed)
			return;
		each.m_Destroyed = true;
		detail::VacateSlot(each.m_Slot);
		for(Component *component : each.m_Components) {
			if(component->m_Destroyed)
				continue;
			component->m_Destroyed = true;
			detail::VacateSlot(component->m_Slot);
			LeaveSteps(*component);
		}
		for(Object *child : each.m_Children)
			self(self, *child);
	};
	mark(mark, object);
	// A second pass, so that whatever runs while routines end already sees the whole tree as
	// destroyed.
	auto stop = [this](auto &&self, Object &each) -> void {
		Routines.StopHostedBy(each);
		for(Object *child : each.m_Children)
			self(self, *child);
	};
	stop(stop, object);
}

void World::MarkDestroyed(Component &component)
{
	if(component.m_Destroyed)
		return;
	// m_Running stays set: Deactivate in RemoveDestroyed needs it to call OnDisabled before the
	// farewell.
	component.m_Destroyed = true;
	detail::VacateSlot(component.m_Slot);
	LeaveSteps(component);
	Routines.StopAllOf(component);
	m_DestroyedComponents.push_back(&component);
}

void World::RemoveDestroyed()
{
	for(size_t i = 0; i < m_Delayed.size(); i++) {
		Delayed waiting = m_Delayed[i];
		if(waiting.due > Clock.PreciseTime())
			continue;
		// Stepping back makes the loop look at the entry that moved into this place; at 0 the
		// index wraps round and the loop's increment brings it back to 0.
		m_Delayed.erase(m_Delayed.begin() + std::ptrdiff_t(i--));
		// An entry holds either an object or a component; Destroy ignores the null one, and also a
		// target that has gone meanwhile.
		Destroy(waiting.object.get());
		Destroy(waiting.component.get());
	}

	auto sayGoodbye = [this](Component &component) {
		Deactivate(component);
		if(std::exchange(component.m_Created, false)) // once, also when an object above it goes in the same frame
			Guarded(component.m_Type->name.c_str(), [&] { component.OnDestroyed(); });
	};
	auto walk = [&](auto &&self, Object &object) -> void {
		// By index, with the size read anew each time, because a farewell may add components or
		// children to this object.
		for(size_t i = 0; i < object.m_Components.size(); i++)
			sayGoodbye(*object.m_Components[i]);
		for(size_t i = 0; i < object.m_Children.size(); i++)
			self(self, *object.m_Children[i]);
		Routines.StopHostedBy(object); // of what was added after the end
	};
	while(!m_DestroyedComponents.empty() || !m_DestroyedObjects.empty()) {
		// A farewell may destroy more, also what it has just made below its own object: all are said before anything goes.
		for(size_t said = 0, left = 0; said < m_DestroyedComponents.size() || left < m_DestroyedObjects.size();)
			if(said < m_DestroyedComponents.size())
				sayGoodbye(*m_DestroyedComponents[said++]);
			else
				walk(walk, *m_DestroyedObjects[left++]);
		// The lists are emptied before anything is freed, so whatever is destroyed during the
		// freeing gets another round of the outer loop.
		const std::vector<Component *> components = std::exchange(m_DestroyedComponents, {});
		const std::vector<Object *> objects = std::exchange(m_DestroyedObjects, {});

		// Components go before objects: this reads their object, and one taken out here is no
		// longer in the list of an object deleted below.
		for(Component *component : components) {
			std::erase(component->m_Object->m_Components, component);
			Object::Free(component);
		}
		// A child that was destroyed before its parent is in the list too: take each out of
		// its parent first, then delete them all.
		for(Object *object : objects)
			std::erase(object->Siblings(), object);
		for(Object *object : objects)
			delete object;
	}
}

// --- Scenes.

void World::LoadScene(std::string_view name)
{
	// Only noted, since the caller may belong to the scene that goes. A second call in the same
	// frame replaces the name.
	m_NextScene = name;
	m_SceneWaits = true;
}

std::shared_ptr<SceneLoad> World::LoadSceneAsync(std::string_view name)
{
	m_Loading = std::make_shared<SceneLoad>();
	m_Loading->m_Name = name;
	return m_Loading;
}

void World::ContinueLoad()
{
	if(m_SceneWaits) {
		// Cleared before the switch, so that a LoadScene made while the new scene is filled counts
		// for the next frame.
		m_SceneWaits = false;
		SwitchTo(m_NextScene);
	}
	if(!m_Loading)
		return;
	// Unloading and building happen in one go at the end; before that, whoever shows a
	// progress bar sees it move.
	constexpr float kReady = 0.9f, kStep = 0.3f;
	SceneLoad &load = *m_Loading;
	if(load.m_Progress < kReady) {
		// From 0, the progress reads 0.3, 0.6 and 0.9 at the end of three frames, and the switch
		// comes in the fourth at the earliest. It rests at 0.9 until AllowActivation is set.
		load.m_Progress = std::min(load.m_Progress + kStep, kReady);
		return;
	}
	if(!load.AllowActivation)
		return;
	// Taken out first, because filling the scene may ask for another load, which must not be
	// overwritten afterwards.
	std::shared_ptr<SceneLoad> done = std::move(m_Loading);
	m_Loading = nullptr;
	SwitchTo(done->m_Name);
	done->m_Progress = 1;
	done->m_Done = true;
}

void World::SwitchTo(const std::string &name)
{
	for(Object *root : std::vector<Object *>(m_Active.m_Roots))
		MarkDestroyed(*root);
	// The old scene is gone, farewells included, before the name changes and the filler runs. Kept
	// objects are not touched.
	RemoveDestroyed();
	m_Active.m_Name = name;
	Clock.SceneLoaded();
	if(m_Filler)
		Guarded("loading a scene", [&] { m_Filler(name); });
}

void World::Keep(Object *object)
{
	if(!object)
		return;
	if(object->m_Parent)
		object->SetParent(nullptr);
	// Must come before SetScene, which changes the scene whose roots are meant. For an object
	// already kept, this also prevents a second entry.
	std::erase(object->m_Scene->m_Roots, object);
	object->SetScene(&m_Kept);
	m_Kept.m_Roots.push_back(object);
}

// --- Look-ups.

std::vector<Obj> World::AllRoots() const
{
	std::vector<Obj> roots = m_Active.Roots();
	for(const Obj &kept : m_Kept.Roots())
		roots.push_back(kept);
	return roots;
}

Obj World::Find(std::string_view path) const
{
	// "A/B/C" looks for a root "A" and then for "B/C" below it. If that fails, the next root named
	// "A" is tried.
	size_t slash = path.find('/');
	std::string_view name = path.substr(0, slash);
	for(const Scene *scene : {&m_Active, &m_Kept})
		for(Object *root : scene->m_Roots)
			if(!root->m_Destroyed && root->m_Name == name)
				if(Obj found = slash == path.npos ? Obj(root) : root->TryFind(path.substr(slash + 1)))
					return found;
	return {};
}

Obj World::FindName(std::string_view name) const
{
	auto search = [name](auto &&self, const std::vector<Obj> &objects) -> Obj {
		for(const Obj &object : objects) {
			// An inactive object hides everything below it from the search, which goes depth first
			// and through the active scene before the kept one.
			if(!object->IsActive())
				continue;
			if(object->GetName() == name)
				return object;
			if(Obj found = self(self, object->Children()))
				return found;
		}
		return {};
	};
	return search(search, AllRoots());
}

std::vector<Obj> World::FindAllTag(std::string_view tag) const
{
	std::vector<Obj> found;
	auto walk = [&](auto &&self, Object *object) -> void {
		if(!object->m_Active || object->m_Destroyed)
			return;
		if(object->Tag == tag)
			found.push_back(object);
		for(Object *child : object->m_Children)
			self(self, child);
	};
	for(const Obj &root : AllRoots())
		walk(walk, root);
	return found;
}

// --- Application events.

template<class Call>
void World::TellAll(Call call)
{
	// Each handle is checked again at its turn, since an earlier call may have destroyed or
	// switched off a later component.
	for(const Handle<Component> &component : FindComponents<Component>())
		if(component && component->IsActive())
			Guarded(component->GetType().name.c_str(), [&] { call(*component); });
}

void World::SendPause(bool paused)
{
	TellAll([paused](Component &component) { component.OnApplicationPause(paused); });
}

void World::SendFocus(bool focused)
{
	TellAll([focused](Component &component) { component.OnApplicationFocus(focused); });
}

void World::Quit()
{
	if(m_Quitting)
		return;
	// Set before the components are told, so that a Quit from inside OnApplicationQuit does
	// nothing; Run ends after the current frame.
	m_Quitting = true;
	TellAll([](Component &component) { component.OnApplicationQuit(); });
}

} // namespace engine
