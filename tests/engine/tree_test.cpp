/*
 * Builds object trees from XML text and cards and compares the objects, component fields and links
 * with what the text says. TreeProbe is the component that the text fills; its creation callback
 * records what it could see at that moment. The fixture's World holds the objects that BuildTree
 * and the card calls make. The log sink and the content overlay reach beyond one test, so the
 * tests that set them put them back before they end.
 */
#include <fstream>

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/core/world.h"
#include "engine/data/resources.h"
#include "engine/data/user_folder.h"
#include "engine/tree/tree.h"

using namespace engine;

namespace {

struct Row {
	std::string Title;
	int Count = 0;
	Obj Target;
};

enum class Side { Port, Starboard };

} // namespace

class TreeProbe : public Component {
public:
	int Capacity = 0;
	std::string m_Label;
	Side Where = Side::Port;
	Vec3 Offset{0};
	std::vector<int> Numbers;
	std::vector<Row> Rows;
	Handle<TreeProbe> Friend;
	std::vector<Obj> Parts;
	// Not in the COMPONENT list below, as the probe writes it itself in OnCreated.
	std::string SeenWhenCreated;
	void OnCreated() override { SeenWhenCreated = m_Label + (Friend ? "+friend" : ""); }
};

// The text names a field with a small first letter and without m_, so m_Label is set by label. A
// list of records takes one child element for each record: two <rows> make Rows two long.
RECORD(Row, Title, Count, Target)
RECORD_ENUM(Side, Port, Starboard)
COMPONENT(TreeProbe, Capacity, m_Label, Where, Offset, Numbers, Rows, Friend, Parts)

namespace {

class TreeTest : public testing::Test {
protected:
	World world;
};

// Static, so that the log sinks can write to it without a capture.
std::string s_Logged;

} // namespace

TEST_F(TreeTest, ComponentsHaveTheirValuesAndLinksBeforeTheyAreCreated)
{
	// The probe's links name objects that come later in the text, so they can be found only when
	// the whole tree stands, and OnCreated has to wait for that.
	Obj root = BuildTree(R"(
		<o name="Mail" tag="Panel" position="1 2 3">
			<TreeProbe capacity="50" label="Inbox" where="Starboard" offset="0, 1.5, 2" numbers="3; 1; 4"
				friend="Second" parts="First; Second/Deep">
				<rows title="a" target="First"/>
				<rows title="b" count="2" target="Second/Deep"/>
			</TreeProbe>
			<o name="First"/>
			<o name="Second" active="false"><TreeProbe/><o name="Deep"/></o>
		</o>)");
	ASSERT_TRUE(root);
	auto probe = root->Get<TreeProbe>();
	EXPECT_EQ(probe->Capacity, 50);
	EXPECT_EQ(probe->Where, Side::Starboard);
	EXPECT_EQ(probe->Offset, Vec3(0, 1.5f, 2));
	EXPECT_EQ(probe->Numbers, (std::vector<int>{3, 1, 4}));
	ASSERT_EQ(probe->Rows.size(), 2u);
	EXPECT_EQ(probe->Rows[0].Target, root->Find("First"));
	EXPECT_EQ(probe->Rows[1].Target, root->Find("Second/Deep"));
	EXPECT_EQ(probe->Parts[1], root->Find("Second/Deep"));
	// Both halves must be there: "Inbox" shows that the fields came before OnCreated, "+friend"
	// that the links did.
	EXPECT_EQ(probe->SeenWhenCreated, "Inbox+friend");
	EXPECT_EQ(root->GetPosition(), Vec3(1, 2, 3));
	EXPECT_EQ(world.FindAllTag("Panel"), std::vector<Obj>{root});
	EXPECT_FALSE(root->Find("Second")->IsActive());
}

TEST_F(TreeTest, RepeatsCountPadAndNest)
{
	// Counters start at 0, and count="j" names the inner one so that i still means the outer. With
	// i = 2 and j = 1 the name is 002/3_15 and the capacity 1.
	Obj root = BuildTree(R"(
		<o name="Grid">
			<o repeat="3" name="{i:000}">
				<o repeat="2" count="j" name="{i+1}_{j*10+5:00}"><TreeProbe capacity="{j}"/></o>
			</o>
		</o>)");
	ASSERT_TRUE(root);
	EXPECT_EQ(root->ChildCount(), 3);
	EXPECT_EQ(root->Find("002/3_15")->Get<TreeProbe>()->Capacity, 1);
	EXPECT_TRUE(root->Find("000/1_05"));
}

TEST_F(TreeTest, FaultsNameTheirPlaceAndLeaveNothingBehind)
{
	SetLogSink([](LogLevel, const std::string &line) { s_Logged += line + "\n"; });
	struct Case {
		const char *xml, *expected;
	};
	for(Case fault : {Case{"<o name='a'><o name='b'><Nonsense/></o></o>", "'Nonsense'"},
	                  {"<o name='a'><TreeProbe capacity='many'/></o>", "'many'"},
	                  {"<o name='a'><TreeProbe speed='1'/></o>", "'speed'"},
	                  {"<o name='a' colour='1'/>", "'colour'"},
	                  {"<o name='a' active='yes'/>", "'yes'"},
	                  {"<o name='a'><TreeProbe enabled='no'/></o>", "'no'"},
	                  {"<o name='a'><o use='card/none'/></o>", "'card/none'"},
	                  {"<o name='{x}'/>", "{x}"},
	                  {"<o name='a'", "character"}}) {
		s_Logged.clear();
		EXPECT_FALSE(BuildTree(fault.xml, nullptr, "some.xml")) << fault.xml;
		EXPECT_NE(s_Logged.find("some.xml"), s_Logged.npos) << s_Logged;
		EXPECT_NE(s_Logged.find(fault.expected), s_Logged.npos) << s_Logged;
	}
	SetLogSink(nullptr);
	// Objects that wait to be destroyed go in this frame, before the roots are counted.
	world.Frame();
	EXPECT_TRUE(world.AllRoots().empty());
}

// A card's own object may stand on another card; a model that wears it keeps its name and place.
TEST_F(TreeTest, CardsThatStandOnOthersBringAllOfThemAndEnd)
{
	// upper hands size 5 to lower in place of its 2, and its own TreeProbe element adds the label
	// to the probe that lower brings. hen and egg use each other, so building either would go on
	// for ever.
	const std::pair<const char *, const char *> cards[] = {
	        {"lower",
	         "<card size='2'><o name='Lower' position='1 1 1'><TreeProbe capacity='{size}'/><o name='Deep'/></o></card>"},
	        {"upper", "<card><o use='lower' size='5' name='Upper'><TreeProbe label='upper'/></o></card>"},
	        {"hen", "<card><o use='egg'/></card>"},
	        {"egg", "<card><o><o use='hen'/></o></card>"}};
	// Each stream is a temporary that closes its file at the end of the statement, so the text is
	// complete before a card is read.
	for(const auto &[name, text] : cards)
		std::ofstream(UserFolder() + "/" + name + ".xml") << text;
	SetContentOverlay(UserFolder());

	const Obj worn = NewSleepingObject("Model", nullptr), made = BuildCard("upper");
	ApplyCard("upper", *worn);
	for(const Obj &object : {worn, made}) {
		EXPECT_EQ(object->Get<TreeProbe>()->Capacity, 5);
		EXPECT_EQ(object->Get<TreeProbe>()->m_Label, "upper");
		EXPECT_TRUE(object->Find("Deep"));
	}
	EXPECT_EQ(made->GetName(), "Upper");
	EXPECT_EQ(worn->GetName(), "Model");
	EXPECT_EQ(worn->GetPosition(), kZero);

	SetLogSink([](LogLevel, const std::string &line) { s_Logged = line; });
	for(const char *card : {"hen", "egg"}) {
		s_Logged.clear();
		EXPECT_FALSE(BuildCard(card));
		ApplyCard(card, *worn);
		EXPECT_NE(s_Logged.find("no end"), s_Logged.npos) << s_Logged;
	}
	SetLogSink(nullptr);
	SetContentOverlay("");
}
