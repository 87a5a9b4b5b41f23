#pragma once
// The running game: its scenes, its clock and the order of a frame. There is one world at
// a time; a test makes its own and drives it frame by frame, without a window.
//
// A frame: input and clicks; first runs; physics steps; steps; routines; late steps;
// layout and drawing; routines waiting for the end of the frame and the removal of what
// was destroyed. Parts of the engine that need a place in it add a System.

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/object.h"
#include "engine/core/scheduler.h"

namespace engine {

enum class Phase { Input, FirstRun, Physics, Step, Routines, LateStep, Layout, Draw, EndOfFrame, Count };

// Runs in every frame, by its order: below 0 before what the world itself does in that phase, else after it.
// Declared once at file level:
//     const System layout(Phase::Layout, 0, &ArrangeCanvases);
// `start` runs when a world is made and `stop` when it ends: each world begins with fresh systems.
// A system that has nothing to do in every frame gives null for its call.
struct System {
	using Call = void (*)();
	System(Phase phase, int order, Call call, Call start = nullptr, Call stop = nullptr);
};

class Scene {
public:
	const std::string &GetName() const { return m_Name; }
	std::vector<Obj> Roots() const; // a snapshot

private:
	friend class World;
	friend class Object;
	std::string m_Name;
	std::vector<Object *> m_Roots;
};

// A scene change that goes on over several frames.
class SceneLoad {
public:
	float Progress() const { return m_Progress; } // 0.9 when only the switch is left
	bool IsDone() const { return m_Done; }
	bool AllowActivation = true; // false: wait at 0.9

private:
	friend class World;
	std::string m_Name;
	float m_Progress = 0;
	bool m_Done = false;
};

class World {
public:
	World();
	~World();
	World(const World &) = delete;
	static World &Get();
	static bool Exists();

	engine::Clock Clock;
	engine::Scheduler Routines;

	// One frame that took this long.
	void Frame(double realSeconds = 1.0 / 30);
	// Frames of a fixed length until that much game time has passed.
	void Run(double seconds, double frame = 1.0 / 30);

	// --- Scenes. Their object trees lie in the packaged content; a name nobody has is an empty scene.
	Scene &ActiveScene() { return m_Active; }
	// The change happens at the end of the frame.
	void LoadScene(std::string_view name);
	std::shared_ptr<SceneLoad> LoadSceneAsync(std::string_view name);
	// The object and all below it outlive scene changes.
	void Keep(Object *object);
	// What fills a scene with its objects when it is loaded; scene files by default.
	using SceneFiller = std::function<void(const std::string &name)>;
	void SetSceneFiller(SceneFiller filler) { m_Filler = std::move(filler); }

	// --- Look-ups over all scenes, those that survive scene changes included.
	// "Root/Child": from a root's name down, inactive ones included.
	Obj Find(std::string_view path) const;
	// The first active one, at any depth.
	Obj FindName(std::string_view name) const;
	std::vector<Obj> FindAllTag(std::string_view tag) const;
	std::vector<Obj> AllRoots() const;
	template<class T>
	Handle<T> FindComponent(bool includeInactive = false) const
	{
		for(const Obj &root : AllRoots())
			if(Handle<T> found = root->template GetBelow<T>(includeInactive))
				return found;
		return {};
	}
	template<class T>
	std::vector<Handle<T>> FindComponents(bool includeInactive = false) const
	{
		std::vector<Handle<T>> all;
		for(const Obj &root : AllRoots())
			for(Handle<T> &found : root->template GetAllBelow<T>(includeInactive))
				all.push_back(found);
		return all;
	}

	// --- Application events, sent to every active component.
	void SendPause(bool paused);
	void SendFocus(bool focused);
	void Quit(); // asks the main loop to end
	bool IsQuitting() const { return m_Quitting; }

private:
	friend class Object;
	friend class Component;
	friend void Destroy(Object *object, float delay);
	friend void Destroy(Component *component, float delay);

	struct StepList {
		std::vector<Component *> components;
		int gaps = 0;
	};
	struct Delayed {
		Handle<Object> object;
		Handle<Component> component;
		double due;
	};

	void RunPhase(Phase phase);
	template<Callback callback>
	void RunSteps();
	void RunFirstRuns();
	void ContinueLoad();
	void Activate(Component &component);
	void Deactivate(Component &component);
	void JoinSteps(Component &component);
	void LeaveSteps(Component &component);
	void MarkDestroyed(Object &object);
	void MarkDestroyed(Component &component);
	void RemoveDestroyed();
	void SwitchTo(const std::string &name);
	template<class Call>
	void TellAll(Call call);

	Scene m_Active;
	Scene m_Kept; // roots that survive scene changes
	SceneFiller m_Filler;
	std::shared_ptr<SceneLoad> m_Loading;
	StepList m_Steps[int(Callback::Count)];
	std::vector<Handle<Component>> m_FirstRuns;
	std::vector<Object *> m_DestroyedObjects;
	std::vector<Component *> m_DestroyedComponents;
	std::vector<Delayed> m_Delayed;
	std::string m_NextScene;
	bool m_SceneWaits = false;
	bool m_Quitting = false;
};

// Of the exception that is being handled.
void LogException(const char *what);

// Runs a call-back the way the engine runs all of them: an exception is logged and ends only that call.
template<class F>
void Guarded(const char *what, F &&call)
{
	try {
		call();
	} catch(...) {
		LogException(what);
	}
}

} // namespace engine
