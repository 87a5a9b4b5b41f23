/*
 * Tests reading and writing records as JSON, using small types declared here. The RECORD lines
 * list the members by name, and reading and writing both follow them. One test demands the
 * identical text after a round trip, another that absent or null members keep their defaults, and
 * a third pins the wording of the errors, which lead with the file name and the path to the value.
 */
#include "engine/data/json.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// The values have gaps and a negative one, so a mix-up of value and position in the list would
// show.
enum class Paint { Grey = -1, White, Black = 5 };
struct Gun {
	std::string Name = "Mk1";
	float Range = 2.5f;
	std::vector<int> Damage;
};
struct Hulk {
	std::string Index;
	::Gun Gun;
	::Paint Paint = ::Paint::White;
	bool isLock = true;
	int64_t Score = 0;
	DateTime Built;
	std::vector<Ref<::Gun>> Spares;
	std::vector<bool> Lamps;
	OrderedMap<std::string> Notes;
	OrderedMap<std::vector<int>> Logs;
	Vec3 Place{1, 2, 3};
	Quat Turn{1, 0, 0, 0};
};

// Gives the message of the DataError, or an empty text when reading succeeds, so comparing with ""
// tells whether it failed.
std::string ErrorOf(const char *text, UnknownMembers unknown = UnknownMembers::Ignore)
{
	Hulk hulk;
	try {
		ReadJson(ValueOf<Hulk>(), &hulk, text, "hulk.json", unknown);
	} catch(const DataError &error) {
		return error.what();
	}
	return "";
}

} // namespace
RECORD_ENUM(Paint, Grey, White, Black)
RECORD(Gun, Name, Range, Damage)
RECORD(Hulk, Index, Gun, Paint, isLock, Score, Built, Spares, Lamps, Notes, Logs, Place, Turn)

TEST(Json, ReadsWhatItWrites)
{
	// Members stand in RECORD order without spaces, as the writer puts them. The Score is 2^53 +
	// 1, which a double cannot hold, so it must be read as an integer throughout.
	const std::string text =
	        R"({"Index":"a\"\\\n\u0001é","Gun":{"Name":"","Range":0.1,"Damage":[3,-4]},"Paint":5,"isLock":false,)"
	        R"("Score":9007199254740993,"Built":"2026-05-01T22:00:00","Spares":[null,{"Name":"x","Range":1e+20,"Damage":[]}],)"
	        R"("Lamps":[true,false],"Notes":{"z":"1","a":"2"},"Logs":{"b":[1],"a":[]},"Place":{"x":0,"y":-1,"z":0.5},)"
	        R"("Turn":{"x":0,"y":1,"z":0,"w":0}})";
	Hulk hulk = FromJson<Hulk>(text);
	EXPECT_EQ(hulk.Paint, Paint::Black);
	EXPECT_FALSE(hulk.Spares[0]);
	EXPECT_EQ(ToJson(hulk), text);
}

TEST(Json, KeepsDefaultsAndPassesOverTheUnknown)
{
	Hulk hulk = FromJson<Hulk>(
	        R"({"New":{"Gun":[{"Name":1}]},"Paint":"Grey","Gun":{"Damage":null,"Range":3},"Place":[7,8],"isLock":null})");
	EXPECT_EQ(hulk.Paint, Paint::Grey);
	EXPECT_EQ(hulk.Gun.Name, "Mk1");
	EXPECT_EQ(hulk.Gun.Range, 3);
	// A vector may also be given as a list; with two numbers, x and y are set and z keeps its
	// default 3.
	EXPECT_EQ(hulk.Place, Vec3(7, 8, 3));
	EXPECT_TRUE(hulk.isLock);
	EXPECT_EQ(FromJson<std::vector<std::string>>(R"(["a",null])").size(), 2u);
	// In a list null still takes a place, here as false, so later entries do not move.
	EXPECT_EQ(FromJson<std::vector<bool>>("[null,true]"), (std::vector<bool>{false, true}));
}

TEST(Json, NamesFilePathAndExpectation)
{
	EXPECT_EQ(ErrorOf(R"({"Spares":[{},{"Damage":[1,"x"]}]})"),
	          "hulk.json: Spares[1].Damage[1]: expected a whole number, found a text");
	EXPECT_EQ(ErrorOf(R"({"Logs":{"a":[],"b":3}})"), "hulk.json: Logs.b: expected a list, found a number");
	// The largest 32-bit int is 2147483647, and the largest float about 3.4e38, so both numbers
	// are refused instead of being cut down.
	EXPECT_EQ(ErrorOf(R"({"Gun":{"Damage":[3000000000]}})"), "hulk.json: Gun.Damage[0]: 3000000000 is out of range");
	EXPECT_EQ(ErrorOf(R"({"Gun":{"Range":1e39}})"), "hulk.json: Gun.Range: 1e39 is out of range");
	EXPECT_EQ(ErrorOf(R"({"Lamps":[1]})"), "hulk.json: Lamps[0]: expected true or false, found a number");
	EXPECT_EQ(ErrorOf(R"({"Paint":"Pink"})"), "hulk.json: Paint: \"Pink\" is no Paint");
	EXPECT_EQ(ErrorOf(R"({"Gunn":1})", UnknownMembers::Refuse), "hulk.json: Hulk has no \"Gunn\"");
	EXPECT_EQ(ErrorOf("[]"), "hulk.json: expected an object, found a list");
	// The wrong bracket is the ninth character of the second line.
	EXPECT_NE(ErrorOf("{\n\"Gun\": {]").find("line 2, column 9"), std::string::npos);
	EXPECT_NE(ErrorOf(""), "");
	// Text after the first complete value is an error too.
	EXPECT_NE(ErrorOf("{} {}"), "");
}

TEST(Json, TextCutInsideACharacterStaysReadable)
{
	// Two bytes of a three-byte character, then a byte that never occurs in UTF-8: each of the
	// three becomes U+FFFD.
	std::string cut = std::string("\xED\x95\x9C").substr(0, 2) + "\xFF";
	EXPECT_EQ(FromJson<std::string>(ToJson(cut)), "\xEF\xBF\xBD\xEF\xBF\xBD\xEF\xBF\xBD");
}
