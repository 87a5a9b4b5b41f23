/*
 * Produces the stage records for exercises, the foggy sea, convoys and ranked battles, in that
 * order. Each map starts as a Layout, which already holds the land and the player's fleet;
 * enemies, allies and objectives are then added, and Add stores the finished Stage. What varies
 * comes from modes.json, while the exercises' positions are written here.
 */
#include "tools/tables/mode_stages.h"

#include "tools/tables/layout.h"
#include "tools/tables/plans.h"

namespace {

constexpr int kRoutes = 3; // of an exercise
constexpr Vec3 kEnemyStart{0, 0, 200};

void Add(Records<StageLevelStatus> &stages, const Layout &layout)
{
	// Copies the record, but its groups are held by pointer and stay shared with the layout.
	// Fields such as Time must be set before this.
	stages.push_back(std::make_shared<StageLevelStatus>(layout.Stage));
}

// Barges at three distances, and behind them works ashore that are harder to hit.
Layout Gunnery(const Workbench &bench)
{
	Layout layout(bench, "Daily_Gunnery", DifficultyType::Normal, 0, "Atoll");
	// The rows lie at z -20, 100 and 220, which is 210, 330 and 450 from where the player starts.
	for(int route = 0; route < kRoutes; ++route)
		MustBeSunk(
		        layout.Afloat(Legion::Enemy, std::vector<std::string>(4, "TA_Barge_01"), {0, 0, -20.0f + 120.0f * float(route)}));
	const Vec3 shores[kRoutes] = {{-260, 0, 60}, {270, 0, 20}, {160, 0, 110}};
	for(const Vec3 &shore : shores)
		MustBeSunk(layout.Ashore(Legion::Enemy, {"TA_OilTank_00", "TA_OilTank_00"}, shore));
	return layout;
}

// Salvage vessels lie beside capsized hulls. They begin when the player comes near, and raiders come to each.
Layout Salvage(const Workbench &bench)
{
	Layout layout(bench, "Daily_Salvage", DifficultyType::Normal, 0, "Reef");
	const Vec3 wrecks[kRoutes] = {{-150, 0, -90}, {150, 0, -10}, {-20, 0, 190}};
	const char *const raiders[kRoutes] = {"DD1x3", "DD2x2 CL1", "DD2x2 CL2"};
	ShipPicker picker(bench, {"de", "jp"}, 0);
	for(int route = 0; route < kRoutes; ++route) {
		// The raiders start 150 beyond their wreck and head back towards it: the first wreck at z
		// -90 has them at 60.
		Vec3 place = wrecks[route] + Vec3(0, 0, 150);
		StageLevel_GroupInfo &group = layout.Fleet(Legion::Enemy, picker.Pick(raiders[route]), place, -kForward);
		MustBeSunk(group);
		// Set for the second and third raiders only; the first group keeps the default.
		group.SpownStay = route > 0;
	}
	for(const Vec3 &wreck : wrecks) {
		StageLevel_GroupInfo &group = layout.Afloat(Legion::Ally, {"TA_Salvage_01", "TA_Salvage_01"}, wreck);
		// Undoes the sideways turn that Afloat gives every second thing.
		group.MemberForward.assign(group.Member.size(), kForward); // their hulls roll about the world's z
		group.ObjectiveType = StageLevel_ObjectiveType::EnduceValue;
		group.ObjectiveCount = int(group.Member.size());
		group.ObjectiveAlarm = true;
	}
	return layout;
}

// Three convoys cross the map, each with an escort that turns on whoever comes near.
Layout Commerce(const Workbench &bench)
{
	// An escort starts 70 behind its convoy and sails 640, so its goal lies 570 along the route,
	// 170 past the convoy's goal at 400.
	constexpr float kConvoyWay = 400, kEscortWay = 640;
	Layout layout(bench, "Daily_Commerce", DifficultyType::Normal, 0, "Open");
	const Vec3 starts[kRoutes] = {{-240, 0, -40}, {240, 0, 110}, {-240, 0, 260}};
	const char *const escorts[kRoutes] = {"DD1x3", "DD2x3", "DD2x2 CL2"};
	ShipPicker picker(bench, {"jp", "fr"}, 0);
	auto send = [&](const std::vector<std::string> &ships, int route, float behind, float way) {
		// Odd routes run the other way, which is why the second start is on the opposite side of
		// the map.
		Vec3 forward = route % 2 ? -kRight : kRight, start = starts[route] - forward * behind;
		SailsTo(layout.Fleet(Legion::Enemy, ships, start, forward), start + forward * way, 1);
	};
	for(int route = 0; route < kRoutes; ++route)
		send({"Transport_jp_Kinai_Maru", "Transport_us_Liberty_Ship", "Transport_jp_Kinai_Maru"}, route, 0, kConvoyWay);
	for(int route = 0; route < kRoutes; ++route)
		send(picker.Pick(escorts[route]), route, 70, kEscortWay);
	return layout;
}

// Their grade is drawn when the battle starts: the name lacks its last digit.
std::vector<std::string> Ghosts(const std::string &fleet)
{
	std::vector<std::string> ghosts;
	for(size_t at = 0; at < fleet.size(); at += 4) // "DD3 CL1"
		ghosts.insert(ghosts.end(), size_t(fleet[at + 2] - '0'), fleet.substr(at, 2) + "_Ghost_00");
	return ghosts;
}

} // namespace

Records<StageLevelStatus> MakeModeStages(const Workbench &bench)
{
	auto plan = bench.Read<ModesPlan>("modes.json");
	Records<StageLevelStatus> stages;
	for(const DailyPlan &exercise : plan.Daily) {
		// A name other than the first two falls through to Commerce.
		const auto lay = exercise.Name == "Daily_Gunnery" ? Gunnery : exercise.Name == "Daily_Salvage" ? Salvage : Commerce;
		Layout layout = lay(bench);
		// Replaces the 900 that the Layout constructor sets.
		layout.Stage.Time = exercise.Time;
		Add(stages, layout);
	}
	for(size_t number = 0; number < plan.BermudaSeas.size(); ++number) {
		Layout layout(bench, "Bermuda", DifficultyType::Normal, int(number) + 1, plan.BermudaSeas[number]);
		// BermudaFleets needs an entry for each sea; at() throws if it is shorter.
		MustBeSunk(layout.Fleet(Legion::Enemy, Ghosts(plan.BermudaFleets.at(number)), kEnemyStart, -kForward));
		Add(stages, layout);
	}
	for(size_t chapter = 0; chapter < plan.Escort.size(); ++chapter) {
		// Starting at the chapter's number lets neighbouring chapters open with different ships
		// where several fit.
		ShipPicker picker(bench, {"de", "jp", "ru"}, int(chapter));
		Layout layout(bench, EscortStage(chapter), DifficultyType::Normal, 0, plan.Escort[chapter].Sea);
		layout.Fleet(Legion::Ally, {"Transport_us_Liberty_Ship", "Transport_us_T2_Tanker"}, {0, 0, -130}, kRight);
		MustBeSunk(layout.Fleet(Legion::Enemy, picker.Pick(plan.Escort[chapter].Raiders), kEnemyStart, -kForward));
		Add(stages, layout);
	}
	// The opponent's own fleet takes the place of this one.
	int way = 0;
	// Ways count from 0 in the order of plan.Ranked. Ranked in modes.cpp numbers its levels by
	// walking the same list, so the two must keep the same order. The rate is used only there.
	for(const auto &[sea, rate] : plan.Ranked) {
		Layout layout(bench, "PVP", DifficultyType::Normal, way++, sea);
		MustBeSunk(layout.Fleet(Legion::Enemy, StandIns(bench), kEnemyStart, -kForward));
		Add(stages, layout);
	}
	return stages;
}
