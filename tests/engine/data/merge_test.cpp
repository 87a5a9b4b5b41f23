/*
 * Tests Merge, which brings a present state up to a newly received one without losing what changed
 * in the meantime. It compares three states: the base both started from, the present one, and the
 * truth that arrived. With a null base the truth wins outright. Records that exist on both sides
 * are updated in place, so references held elsewhere stay valid and see the new values.
 */
#include "engine/data/merge.h"

#include <gtest/gtest.h>

#include "engine/data/json.h"

using namespace engine;

namespace {

// Count and Level are both whole numbers but merge differently: changes to Count add up, while
// Level takes the value of the side that changed it.
struct Stack {
	std::string Index;
	int Count = 0;
	int Level = 0;
};
// Held by value in Harbour::Slots, where entries are matched by their place; Stacks are matched by
// Index.
struct Slot {
	std::string Index;
	int Grade = 0;
};
struct Harbour {
	std::vector<Ref<Stack>> Stacks;
	std::vector<Slot> Slots;
	OrderedMap<int> Counters;
	std::vector<std::string> Done;
	Ref<Slot> Chosen;
};

} // namespace

RECORD(Stack, Index, Count, Level)
RECORD(Slot, Index, Grade)
RECORD(Harbour, Stacks, Slots, Counters, Done, Chosen)

static Harbour Read(const char *json) { return FromJson<Harbour>(json); }

TEST(Merge, TakesTheNewStateOverInTheSameObjects)
{
	Harbour now =
	        Read(R"({"Stacks":[{"Index":"a","Count":1},{"Index":"b","Count":2}],"Counters":{"x":1,"y":2},"Chosen":{"Grade":3}})");
	// These references stand for other holders of the records and later show that the objects were
	// updated, not replaced.
	Ref<Stack> b = now.Stacks[1];
	Ref<Slot> chosen = now.Chosen;
	Harbour truth =
	        Read(R"({"Stacks":[{"Index":"b","Count":7},{"Index":"c","Count":1}],"Counters":{"z":4},"Chosen":{"Grade":4}})");

	Merge<Harbour>(now, nullptr, truth);

	EXPECT_EQ(ToJson(now), ToJson(truth));
	// The record with Index "b" moves from second place to first and is still the same object.
	EXPECT_EQ(now.Stacks[0], b);
	EXPECT_EQ(b->Count, 7);
	EXPECT_EQ(chosen->Grade, 4);
	EXPECT_NE(now.Stacks[1], truth.Stacks[1]) << "nothing may be shared with the answer";
}

TEST(Merge, KeepsWhatChangedSinceTheBase)
{
	struct Case {
		const char *what, *base, *now, *truth, *expected;
	};
	// Some cases in numbers: a Count of 10 spent down to 7 while the truth rose to 110 gives 7 +
	// (110 - 10) = 107. Counter x gives 3 + (5 - 1) = 7; y is missing from the base, which counts
	// as 0, so 1 + 2 = 3. Of the entries, "a" was removed here and stays away, "sent" arrives, and
	// "new" follows after the truth's entries. A record given up here stays empty even though the
	// truth changed it.
	const Case cases[] = {
	        {"counts by difference", R"({"Stacks":[{"Index":"a","Count":10}]})", R"({"Stacks":[{"Index":"a","Count":7}]})",
	         R"({"Stacks":[{"Index":"a","Count":110}]})", R"({"Stacks":[{"Index":"a","Count":107}]})"},
	        {"stacks made on both sides", R"({})", R"({"Stacks":[{"Index":"a","Count":7}]})",
	         R"({"Stacks":[{"Index":"a","Count":3}]})", R"({"Stacks":[{"Index":"a","Count":10}]})"},
	        {"values by the later change", R"({"Stacks":[{"Index":"a","Level":1},{"Index":"b","Level":1}]})",
	         R"({"Stacks":[{"Index":"a","Level":2},{"Index":"b","Level":1}]})",
	         R"({"Stacks":[{"Index":"a","Level":1},{"Index":"b","Level":5}]})",
	         R"({"Stacks":[{"Index":"a","Level":2},{"Index":"b","Level":5}]})"},
	        {"entries added and removed", R"({"Stacks":[{"Index":"a"},{"Index":"b"}]})",
	         R"({"Stacks":[{"Index":"b"},{"Index":"new"}]})", R"({"Stacks":[{"Index":"a"},{"Index":"b"},{"Index":"sent"}]})",
	         R"({"Stacks":[{"Index":"b"},{"Index":"sent"},{"Index":"new"}]})"},
	        {"a busy slot that took new work", R"({"Stacks":[{"Index":"a"},{"Index":"b"}]})",
	         R"({"Stacks":[{"Index":"c"},{"Index":"b"}]})", R"({"Stacks":[{"Index":"a"},{"Index":"b"}]})",
	         R"({"Stacks":[{"Index":"c"},{"Index":"b"}]})"},
	        {"slots by their place", R"({"Slots":[{},{"Index":"s"}]})", R"({"Slots":[{"Index":"t"},{"Index":"s"}]})",
	         R"({"Slots":[{},{}]})", R"({"Slots":[{"Index":"t"},{}]})"},
	        {"counters", R"({"Counters":{"x":1}})", R"({"Counters":{"x":3,"y":1}})", R"({"Counters":{"x":5,"y":2}})",
	         R"({"Counters":{"x":7,"y":3}})"},
	        {"plain lists", R"({"Done":["1"]})", R"({"Done":["1","2"]})", R"({"Done":["1"]})", R"({"Done":["1","2"]})"},
	        {"a record given up", R"({"Chosen":{"Grade":1}})", R"({})", R"({"Chosen":{"Grade":2}})", R"({})"},
	};
	for(const Case &test : cases) {
		Harbour base = Read(test.base), now = Read(test.now);
		Merge(now, &base, Read(test.truth));
		// The expected text is read and written again, so members it leaves out get the same
		// defaults as in the result.
		EXPECT_EQ(ToJson(now), ToJson(Read(test.expected))) << test.what;
	}
}

TEST(Merge, AnEmptyEntryDoesNotTurnOneRecordIntoAnother)
{
	Harbour now = Read(R"({"Stacks":[{"Index":"a","Count":1},null,{"Index":"b","Count":2}]})");
	Ref<Stack> a = now.Stacks[0];
	// The two records swap places around a null. Matching by place would write "b" into the object
	// that others hold as "a".
	Merge<Harbour>(now, nullptr, Read(R"({"Stacks":[{"Index":"b","Count":3},null,{"Index":"a","Count":4}]})"));
	EXPECT_EQ(a->Index, "a");
	EXPECT_EQ(a->Count, 4);
}
