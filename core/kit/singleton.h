#pragma once
// The base of every manager: a component that exists once and is reached from anywhere as
// Manager_Game::Instance(). It reads none before the manager is there and after it has gone,
// with its scene or by SetDestroy.

#include "core/game.h"

namespace Orvendale {

template<class T>
class Singleton : public Component {
public:
	static const Handle<T> &Instance() { return s_Instance; }
	static void SetInstance(T *instance) { s_Instance = instance; }

	// Ends the manager with its whole object. The next copy that a scene brings registers again.
	void SetDestroy()
	{
		StopAllRoutines();
		s_Instance = nullptr;
		Destroy(&GetObject());
	}

	static unsigned GetRandomSeedHalf() { return unsigned(random::Range(0, 2147483647)); }

protected:
	enum class Lives { WithScene, ThroughScenes };

	// The first thing a manager does when it is created. False for a second copy: that one
	// destroys its own object and has to stop there.
	//     if(!Register(Lives::ThroughScenes)) return;
	bool Register(Lives lives)
	{
		if(s_Instance && s_Instance != static_cast<T *>(this)) {
			Destroy(&GetObject());
			return false;
		}
		s_Instance = static_cast<T *>(this);
		if(lives == Lives::ThroughScenes)
			World::Get().Keep(&GetObject());
		return true;
	}

private:
	static inline Handle<T> s_Instance;
};

} // namespace Orvendale
