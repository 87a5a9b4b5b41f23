/*
 * Checks that fields, enum values and flag lists can be reached through their descriptions at run
 * time, and that OrderedMap keeps the order in which keys came in.
 */
#include "engine/data/record.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {
// Mate is 3, so Captain becomes 4, the number that the test writes through an int pointer.
enum class Rank { None, Mate = 3, Captain };
struct Sailor {
	std::string Name;
	::Rank Rank = ::Rank::Mate;
};
struct Officer : Sailor {
	std::vector<bool> Duties;
	std::vector<Ref<Sailor>> Crew;
	OrderedMap<int> Ports;
};
} // namespace
RECORD_ENUM(Rank, None, Mate, Captain)
RECORD(Sailor, Name, Rank)
RECORD_EXTENDS(Officer, Sailor, Duties, Crew, Ports)

TEST(Record, FieldsAreReachedByName)
{
	Officer officer;
	const RecordType &type = RecordOf<Officer>();
	// Sailor's two fields come before Officer's own three, which puts Rank at index 1.
	ASSERT_EQ(type.fields.size(), 5u);
	EXPECT_STREQ(type.fields[1].name, "Rank");
	EXPECT_EQ(type.Find("rank"), nullptr);

	*static_cast<int *>(type.Find("Rank")->In(&officer)) = 4;
	EXPECT_EQ(officer.Rank, Rank::Captain);
	EXPECT_STREQ(EnumName(officer.Rank), "Captain");
	EXPECT_EQ(EnumParse<Rank>("Mate"), Rank::Mate);
	EXPECT_EQ(EnumParse("Cook", Rank::Captain), Rank::Captain);

	const ValueType &duties = type.Find("Duties")->type();
	duties.appendFlag(&officer.Duties, true);
	EXPECT_TRUE(duties.flagAt(&officer.Duties, 0));
}

TEST(OrderedMap, KeepsItsOrderThroughRemovals)
{
	OrderedMap<int> map;
	for(const char *key : {"c", "a", "b", "a"})
		++map[key];
	EXPECT_TRUE(map.Remove("c"));
	EXPECT_FALSE(map.Remove("c"));
	// A key that comes back after its removal goes to the end: c, a, b becomes a, b, c.
	map["c"] = 7;
	std::string order;
	for(auto &[key, value] : map)
		order += key + std::to_string(value);
	EXPECT_EQ(order, "a2b1c7");
	EXPECT_EQ(map.Get("b"), 1);
	EXPECT_EQ(map.Get("x", 5), 5);
}
