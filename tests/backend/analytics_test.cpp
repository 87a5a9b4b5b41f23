/*
 * Checks that the player's events end up in analytics.log beside the accounts, and that signing in
 * on a back end with the development title's id leaves that log as it was while the player's own
 * counters go on.
 */
#include <fstream>
#include <sstream>

#include "services/embedded/embedded_back_end.h"
#include "tests/backend/back_end_run.h"

namespace {

class DevelopmentTitle : public EmbeddedBackEnd {
public:
	using EmbeddedBackEnd::EmbeddedBackEnd;
	// The id is all that differs from the embedded back end; folder and accounts stay the same.
	std::string GetTitleId() const override { return "kelvarin-dev"; }
};

} // namespace

TEST_F(BackEndRun, EventsAreWrittenExceptOnTheDevelopmentTitle)
{
	Handle<Manager_Playfab> player = &SignIn("");
	auto written = [this] {
		std::stringstream text;
		text << std::ifstream(m_Folder + "/analytics.log").rdbuf();
		return text.str();
	};
	player->Firebase_BattleResult("1-5", true);
	player->Firebase_GetResource("Mail", "Resource_001", 200);
	const std::string before = written();
	EXPECT_NE(before.find(R"("event":"level_end","level_name":"1-5","success":"True"})"), before.npos) << before;
	EXPECT_NE(before.find(R"("item_name":"Mail","currency_name":"Resource_001","value":200})"), before.npos) << before;

	Start();
	SetBackEnd(std::make_unique<DevelopmentTitle>(m_Folder + "/accounts.db"));
	player = &SignIn("");
	player->Firebase_CustomEvent("Accept_Term");
	// Compares the whole log, so a single added event would fail the test.
	EXPECT_EQ(written(), before);
	player->AnalyticsStatusAdd("BattleCount", -1); // the player's own counters go on
	player->AnalyticsStatusAdd("BattleCount", 3);
	EXPECT_EQ(player->AnalyticsStatus["BattleCount"], 2);
}
