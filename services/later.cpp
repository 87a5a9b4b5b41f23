#include "services/later.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "engine/core/world.h"

namespace {

struct Waiting {
	double due;
	std::function<void()> call;
};
std::vector<Waiting> s_Waiting;

void RunDue()
{
	double now = engine::World::Get().Clock.RealTime();
	auto later =
	        std::stable_partition(s_Waiting.begin(), s_Waiting.end(), [&](const Waiting &waiting) { return waiting.due <= now; });
	std::vector<Waiting> due(std::make_move_iterator(s_Waiting.begin()), std::make_move_iterator(later));
	s_Waiting.erase(s_Waiting.begin(), later);
	// What these ask for is answered in the next frame: the list has moved on.
	for(Waiting &waiting : due)
		engine::Guarded("an answer from outside", waiting.call);
}

// A new run doesn't hear the answers that an ended one was waiting for.
const engine::System answers(engine::Phase::Input, 0, &RunDue, nullptr, [] { s_Waiting.clear(); });

} // namespace

void Later(double seconds, std::function<void()> call)
{
	s_Waiting.push_back({engine::World::Get().Clock.RealTime() + seconds, std::move(call)});
}
