/*
 * Checks which copy of a manager counts as the instance, and for how long, with one manager that
 * lives through scenes and one that goes with its scene.
 */
#include "core/kit/singleton.h"

#include <gtest/gtest.h>

namespace {

class Manager_Harbour : public Orvendale::Singleton<Manager_Harbour> {
public:
	void OnCreated() override { first = Register(Lives::ThroughScenes); }
	bool first = false;
};
class Manager_Tide : public Orvendale::Singleton<Manager_Tide> {
public:
	void OnCreated() override { Register(Lives::WithScene); }
};

} // namespace
COMPONENT(Manager_Harbour)
COMPONENT(Manager_Tide)

TEST(Singleton, TheFirstCopyStaysAndTheSecondGoesWithItsObject)
{
	World world;
	Handle<Manager_Harbour> manager = NewObject("Harbour")->Add<Manager_Harbour>();
	NewObject("Tide")->Add<Manager_Tide>();
	EXPECT_EQ(Manager_Harbour::Instance(), manager);
	EXPECT_TRUE(Manager_Tide::Instance());

	world.LoadScene("Next");
	world.Frame();
	EXPECT_FALSE(Manager_Tide::Instance());
	Obj second = NewObject("Harbour");
	second->Add<Manager_Harbour>();
	// The object is gone as soon as the component has been added, without waiting for a frame.
	EXPECT_FALSE(second);
	EXPECT_EQ(Manager_Harbour::Instance(), manager);

	manager->SetDestroy();
	EXPECT_FALSE(Manager_Harbour::Instance());
	// Once the instance has been destroyed, the next copy registers as the first again.
	EXPECT_TRUE(NewObject("Harbour")->Add<Manager_Harbour>()->first);
}
