// The charts show the routes that the tables have.

#include <gtest/gtest.h>

#include "core/kit/elements.h"
#include "engine/tree/tree.h"
#include "engine/ui/graphic.h"
#include "rules/battle_earnings.h"
#include "rules/fleet.h"
#include "tests/content/delivered.h"

// Builds the card of charts once and holds it against the route of each front at three
// difficulties, leaving out empty routes. Each node must have a marker under its number, with the
// sprite of its type, and a plus exactly where it is an "Extra" one. The ranges of the routes are
// checked along the way.
TEST(RoutesTest, EveryNodeHasItsMarker)
{
	const Delivered all;
	World world;
	const Obj charts = BuildCard("scenes/main/cards/sortie/routes", BuildTree("<o> <Canvas/> </o>"));
	bool rangeMatters = false;
	for(const Ref<O_BattleFront> &front : all.Tables.BattleFrontList)
		for(size_t difficulty = 0; difficulty < 3; difficulty++) {
			const Records<O_BattleFront_Path> &route = RouteOf(*front, int(difficulty));
			if(route.empty())
				continue;
			SCOPED_TRACE(front->Index + " " + front->DifficultyPrefab[difficulty]);
			const Obj chart = charts->Find(front->DifficultyPrefab[difficulty]);
			ASSERT_TRUE(chart);
			// Equal counts, together with the search by number below, leave no room for a marker
			// without a node.
			ASSERT_EQ(size_t(chart->ChildCount()), route.size());
			for(const Ref<O_BattleFront_Path> &node : route) {
				const Obj marker = chart->Find(Numbered(node->Number));
				EXPECT_EQ(marker->Get<Image>()->GetSprite(), FindSprite("ui_stage", "Node_" + node->Type)) << node->Number;
				EXPECT_EQ(bool(marker->TryFind("Image_Plus")), node->StartDeploy == "Extra") << node->Number;
			}
			// Fleets have a range of 5 at the least, and cruisers of 6.
			rangeMatters |= !StaticFunction::isRouteRange(front->DifficultyRange[difficulty], 5);
			EXPECT_TRUE(StaticFunction::isRouteRange(front->DifficultyRange[difficulty], 6));
		}
	// At least one route has to refuse a range of 5, or range would never decide anything.
	EXPECT_TRUE(rangeMatters);
}
