// What the engine's objects and routines cost beside the plain C++ that does the same work.

#include <benchmark/benchmark.h>

#include <cstring>

#include <pugixml.hpp>

#include "engine/core/type.h"
#include "engine/core/world.h"
#include "engine/tree/tree.h"

using namespace engine;

namespace {

// Counts in both ways the engine can drive it: a step called on the component, and a routine that
// resumes once a frame.
class Worker : public Component {
public:
	int Steps = 0;
	// Gives the component some weight to copy; CloneBaseline takes its size from sizeof(Worker),
	// so a change here reaches both sides.
	char Values[64] = {};
	void OnStep() override { Steps++; }
	Routine Wait()
	{
		while(true) {
			Steps++;
			co_await NextFrame();
		}
	}
};

struct PlainWorker {
	virtual ~PlainWorker() = default;
	virtual void Step() { steps++; }
	int steps = 0;
};

constexpr int kObjects = 10000;

void FrameOfStepsAndRoutines(benchmark::State &state)
{
	World world;
	for(int i = 0; i < kObjects; i++) {
		auto worker = NewObject("worker")->Add<Worker>();
		worker->StartRoutine(worker->Wait());
	}
	// One frame goes by untimed, so that what is done just once for new objects and routines stays
	// out of the result.
	world.Frame();
	for(auto _ : state)
		world.Frame();
}
BENCHMARK(FrameOfStepsAndRoutines)->Unit(benchmark::kMicrosecond);

void FrameBaseline(benchmark::State &state)
{
	// Each routine holds a bare pointer to its worker. The workers live on the heap, so the
	// pointers stay good while this vector grows, and being declared first they outlive the
	// routines.
	std::vector<std::unique_ptr<PlainWorker>> workers;
	std::vector<Routine> routines;
	World world;
	// The worker is passed as a parameter, not captured: a coroutine keeps its parameters in its
	// own frame, but not the captures of its lambda.
	auto wait = [](PlainWorker *worker) -> Routine {
		while(true) {
			worker->steps++;
			co_await std::suspend_always();
		}
	};
	for(int i = 0; i < kObjects; i++) {
		workers.push_back(std::make_unique<PlainWorker>());
		routines.push_back(wait(workers.back().get()));
	}
	for(auto _ : state) {
		for(auto &worker : workers)
			worker->Step();
		for(Routine &routine : routines)
			routine.Advance();
	}
}
BENCHMARK(FrameBaseline)->Unit(benchmark::kMicrosecond);

// A projectile: 12 nodes with 6 components among them.
Obj MakeTemplate()
{
	// Parts 0 to 5 hang on the root and parts 6 to 10 on its children 0 to 4, which makes 12 nodes
	// with the root. The root and its children 1 to 5 get the components.
	Obj root = NewObject("shell");
	for(int i = 0; i < 11; i++)
		NewObject("part", i < 6 ? root : root->GetChild(i % 6));
	for(int i = 0; i < 6; i++)
		(i == 0 ? root : root->GetChild(i))->Add<Worker>();
	root->SetActive(false);
	return root;
}

constexpr int kClones = 640;

void Clones(benchmark::State &state)
{
	World world;
	Obj original = MakeTemplate();
	for(auto _ : state) {
		std::vector<Obj> copies;
		copies.reserve(kClones);
		for(int i = 0; i < kClones; i++)
			copies.push_back(Clone(original));
		// Clearing away the copies and the frame after it are kept off the clock, since cloning is
		// what is measured.
		state.PauseTiming();
		for(const Obj &copy : copies)
			Destroy(copy.get());
		world.Frame();
		state.ResumeTiming();
	}
}
BENCHMARK(Clones)->Unit(benchmark::kMicrosecond);

void CloneBaseline(benchmark::State &state)
{
	std::vector<char> object(sizeof(Object)), component(sizeof(Worker));
	for(auto _ : state) {
		std::vector<std::unique_ptr<char[]>> copies;
		// Each copy takes 18 blocks, 12 the size of an object and 6 the size of a component, as in
		// MakeTemplate. With 640 copies that is 11,520 allocations, and the two must change
		// together.
		copies.reserve(kClones * 18);
		for(int i = 0; i < kClones; i++) {
			for(int part = 0; part < 18; part++) {
				const std::vector<char> &original = part < 12 ? object : component;
				copies.emplace_back(new char[original.size()]);
				std::memcpy(copies.back().get(), original.data(), original.size());
			}
		}
		benchmark::DoNotOptimize(copies.data());
		state.PauseTiming();
		copies.clear();
		state.ResumeTiming();
	}
}
BENCHMARK(CloneBaseline)->Unit(benchmark::kMicrosecond);

void FindByFivePartPath(benchmark::State &state)
{
	World world;
	Obj root = NewObject("Manager_UI"), at = root;
	// On each level the wanted child is made after ten others, so a search in that order compares
	// 11 names a level, 55 in all.
	for(const char *name : {"Popup_Option", "Image_Popup", "Group_Performance", "Group_Sound", "MasterVolume"}) {
		for(int i = 0; i < 10; i++)
			NewObject("Other_" + std::to_string(i), at);
		at = NewObject(name, at);
	}
	for(auto _ : state)
		benchmark::DoNotOptimize(root->Find("Popup_Option/Image_Popup/Group_Performance/Group_Sound/MasterVolume"));
}
BENCHMARK(FindByFivePartPath);

// Each of the 600 rows is five nodes, itself and four children, which gives 3,000 below the
// screen's root.
std::string TreeOf3000()
{
	std::string xml = "<o name=\"Screen\" left=\"0\">";
	for(int i = 0; i < 600; i++)
		xml += "<o name=\"Row_" + std::to_string(i) +
		       "\" left=\"0\" right=\"0\" top=\"0\" h=\"40\"><Image sprite=\"ui_general/Row\"/>"
		       "<o name=\"Icon\" left=\"4\" w=\"32\" h=\"32\"><Image sprite=\"ui_general/Icon\" color=\"#ffffff\"/></o>"
		       "<o name=\"Name\" left=\"40\" w=\"200\" h=\"32\"><Text text=\"Name\" size=\"20\"/></o>"
		       "<o name=\"Count\" right=\"40\" w=\"80\" h=\"32\"><Text text=\"12\" align=\"Right\"/></o>"
		       "<o name=\"Select\" active=\"false\"/></o>";
	return xml + "</o>";
}

void LoadTreeOf3000(benchmark::State &state)
{
	World world;
	std::string xml = TreeOf3000();
	for(auto _ : state) {
		Obj root = BuildTree(xml);
		state.PauseTiming();
		Destroy(root.get());
		world.Frame();
		state.ResumeTiming();
	}
}
BENCHMARK(LoadTreeOf3000)->Unit(benchmark::kMicrosecond);

// Parses the same text as LoadTreeOf3000 but builds no objects; the difference between the two is
// the engine's share.
void ParseTreeOf3000(benchmark::State &state)
{
	std::string xml = TreeOf3000();
	for(auto _ : state) {
		pugi::xml_document document;
		benchmark::DoNotOptimize(document.load_string(xml.c_str()));
	}
}
BENCHMARK(ParseTreeOf3000)->Unit(benchmark::kMicrosecond);

} // namespace
