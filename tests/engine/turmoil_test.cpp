// Objects that make, move, hide, copy and destroy each other in the middle of their own
// callbacks and routines leave a world that is whole, and empty in the end. The sanitizers watch.

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/world.h"

using namespace engine;

namespace {

// Handles of destroyed objects compare equal to null; Anyone sweeps them out before it picks.
std::vector<Obj> s_Crowd;
int s_Depth = 0; // of things done because of other things

Obj Anyone()
{
	std::erase(s_Crowd, nullptr);
	return s_Crowd.empty() ? nullptr : s_Crowd[size_t(random::Range(0, int(s_Crowd.size())))];
}

bool Chance(int oneIn) { return random::Range(0, oneIn) == 0; }

void DoSomething();

class Troublemaker : public Component {
public:
	void Stir(int oneIn)
	{
		// A deed can set off callbacks that stir again. DoSomething raises s_Depth on its way in,
		// so deeds nest three deep at most, and a depth of 3 from outside silences every
		// component.
		if(s_Depth < 3 && Chance(oneIn))
			DoSomething();
	}
	Routine Wait(int times)
	{
		for(int i = 0; i < times; i++) {
			Stir(8);
			// The routine replaced here may be the very one that is running this line, by way of
			// Work.
			if(Chance(12))
				m_ByHand = Wait(2);
			if(Chance(3))
				co_await NextFrame();
			else if(Chance(2))
				co_await Seconds(0.05);
			else if(Chance(2))
				co_await EndOfFrame();
			else
				co_await Until([this] {
					Stir(6);
					return Chance(3);
				});
		}
	}
	Routine Work()
	{
		co_await Wait(3);
		co_await EndOf{m_Running};
		m_Running = StartRoutine(Wait(2));
	}

	void OnCreated() override { Stir(4); }
	void OnEnabled() override
	{
		Stir(4);
		if(Chance(3))
			m_Running = StartRoutine(Work());
	}
	void OnFirstRun() override { Stir(4); }
	void OnStep() override
	{
		Stir(20);
		// This routine is advanced here by the component and not started with StartRoutine, so
		// both ways of running one are mixed.
		if(m_ByHand.IsDone())
			m_ByHand = Work();
		m_ByHand.Advance();
	}
	void OnDisabled() override { Stir(6); }
	void OnDestroyed() override { Stir(6); }

	RoutineHandle m_Running;
	Routine m_ByHand;
};

void DoSomething()
{
	s_Depth++;
	Obj one = Anyone(), other = Anyone();
	// An object must not be hung below its own descendant, or the tree would close into a ring.
	const bool fits = one && other && !other->IsBelow(one);
	// Without anyone to act on, the choice is 0, which makes a new object. So do 10 to 15, which
	// have no case: seven numbers of sixteen.
	switch(one ? random::Range(0, 16) : 0) {
	default:
		if(s_Crowd.size() < 200) {
			s_Crowd.push_back(NewObject("One", other));
			s_Crowd.back()->Add<Troublemaker>();
		}
		break;
	case 1:
		if(s_Crowd.size() < 150)
			s_Crowd.push_back(Clone(one, fits ? other.get() : nullptr));
		break;
	case 2:
		Destroy(one.get(), Chance(2) ? 0.1f : 0);
		break;
	case 3:
	case 4:
		one->SetActive(!one->IsActiveSelf());
		break;
	case 5:
		one->SetParent(fits ? other.get() : nullptr, Chance(2));
		break;
	case 6:
		one->SetSiblingIndex(random::Range(0, 3));
		break;
	case 7:
		Destroy(one->Get<Troublemaker>().get());
		break;
	case 8:
		if(Handle<Troublemaker> component = one->Get<Troublemaker>())
			component->SetEnabled(!component->IsEnabled());
		break;
	case 9:
		if(Handle<Troublemaker> component = one->Get<Troublemaker>())
			component->StopAllRoutines();
	}
	s_Depth--;
}

} // namespace
COMPONENT(Troublemaker)

TEST(Turmoil, LeavesNothingBehind)
{
	const int errors = ErrorCount();
	for(unsigned seed = 1; seed <= 10; seed++) {
		// The same seed gives the same choices, so a seed named in a failure can be run again.
		random::Seed(seed);
		World world;
		for(int frame = 0; frame < 400; frame++) {
			for(int i = 0; i < 4; i++)
				DoSomething();
			if(frame == 200)
				world.LoadScene("Next");
			world.Frame();
		}
		s_Depth = 3; // now they keep still
		for(const Obj &root : world.AllRoots())
			Destroy(root.get());
		// Destroyed objects are gone after a frame, not at once.
		world.Frame();
		EXPECT_TRUE(world.AllRoots().empty()) << "seed " << seed;
		EXPECT_EQ(world.Routines.Count(), 0) << "seed " << seed;
		s_Depth = 0;
	}
	EXPECT_EQ(ErrorCount(), errors) << LastError();
}
