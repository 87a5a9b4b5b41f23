/*
 * Turns lists of ship and target names into the groups of a stage record. The Layout constructor
 * loads the land and puts the player's fleet in first; later calls append sailing groups to
 * FleetInfo, and fixed ones to ExtraInfo. Each of these returns the stored group, so that the
 * caller can give it an objective with MustBeSunk, MustSurvive or SailsTo. These three write the
 * same objective fields, so the last call decides.
 */
#include "tools/tables/layout.h"

#include <cmath>
#include <sstream>

namespace {

constexpr Vec3 kPlayerStart{0, 0, -230};

struct Row {
	const char *type;
	float ahead; // of the fleet's middle
	float apart;
};
// Must have a row for each type that ClassOf returns, because RowOf dereferences its search result
// without looking for the end.
constexpr Row kFormation[] = {{"SS", 85, 40},  {"DD", 45, 24}, {"CL", 10, 28}, {"BB", -30, 32},
                              {"CV", -90, 40}, {"TV", 0, 26},  {"AT", -40, 26}};

// Matches only the start of the name, so "DD_Ghost_00" is a destroyer through "DD_". Of the short
// forms only BB_, CL_ and DD_ are known; a name that fits nothing throws.
const char *ClassOf(const std::string &ship)
{
	const std::pair<const char *, const char *> words[] = {
	        {"BattleShip", "BB"}, {"Cruiser", "CL"}, {"Destroyer", "DD"}, {"Carrier", "CV"}, {"Submarine", "SS"},
	        {"Transport", "TV"},  {"Tug", "AT"},     {"BB_", "BB"},       {"CL_", "CL"},     {"DD_", "DD"}};
	for(auto [word, type] : words)
		if(ship.rfind(word, 0) == 0)
			return type;
	throw DataError("no place in a formation for " + ship);
}

const Row &RowOf(const std::string &ship)
{
	const char *type = ClassOf(ship);
	return *std::find_if(std::begin(kFormation), std::end(kFormation),
	                     [&](const Row &row) { return std::string(row.type) == type; });
}

// Short numbers: a tenth of a unit is a metre.
Vec3 Tidy(Vec3 place) { return glm::round(place * 10.0f) / 10.0f; }

Ref<StageLevel_GroupInfo> MakeGroup(Legion legion, Vec3 place, Vec3 forward)
{
	auto group = std::make_shared<StageLevel_GroupInfo>();
	group->Legion = legion;
	group->RootPoint = place;
	group->RootForward = forward;
	group->Level = 1;
	group->SurvivabilityRate = group->DamageRate = 1;
	return group;
}

} // namespace

ShipPicker::ShipPicker(const Workbench &bench, std::vector<std::string> navies, int start)
    : m_Bench(bench), m_Navies(std::move(navies)), m_Next(start)
{}

// A word is two letters of class, one digit of grade from 1 to 5, and optionally a separator and a
// count: "DD2x3" asks for three ships of class DD and grade 2, and "CL1" for one.
std::vector<std::string> ShipPicker::Pick(const std::string &fleet)
{
	std::vector<std::string> ships;
	std::istringstream words(fleet);
	for(std::string word; words >> word;) {
		if(word.size() < 3 || word[2] < '1' || word[2] > '5')
			throw DataError("a fleet is written by class and grade, not as \"" + fleet + "\"");
		int count = word.size() > 4 ? std::stoi(word.substr(4)) : 1;
		for(int i = 0; i < count; ++i)
			ships.push_back(PickOne(word.substr(0, 2), word[2] - '0'));
	}
	return ships;
}

// Few navies have every class at every grade: then any other's ship does, or else the next lower grade.
std::string ShipPicker::PickOne(const std::string &type, int grade)
{
	for(; grade > 0; --grade)
		for(bool anyNavy : {false, true}) {
			std::vector<const ShipPlan *> fitting;
			for(const ShipPlan &ship : m_Bench.Ships())
				if(ship.Type == type && ship.Grade == grade &&
				   (anyNavy || std::count(m_Navies.begin(), m_Navies.end(), ship.Nation)))
					fitting.push_back(&ship);
			// One counter runs through all classes and calls, so a picker keeps moving on: with
			// three fitting ships and a counter at 4, the next are numbers 1, 2 and 0. The start
			// value shifts where the round begins.
			if(!fitting.empty())
				return fitting[size_t(m_Next++) % fitting.size()]->Index();
		}
	throw DataError("there is no ship of class " + type);
}

// A new picker starts from 0 on each call, so the same bench gives the same four ships.
std::vector<std::string> StandIns(const Workbench &bench) { return ShipPicker(bench, {"us"}, 0).Pick("BB3 CL3 DD3x2"); }

Layout::Layout(const Workbench &bench, const std::string &stage, DifficultyType difficulty, int way, const std::string &sea,
               const std::vector<std::string> &playerShips)
    : m_Land(bench.Read<OrderedMap<std::vector<std::string>>>("seas.json").Get(sea))
{
	constexpr float kTime = 900;
	Stage.Stage = stage;
	Stage.Difficulty = difficulty;
	Stage.Way = std::to_string(way);
	// Ranked in modes.cpp writes names of this form by hand, such as "PVP_Normal_0", so a change
	// here has to be made there too.
	Stage.Index = stage + "_" + EnumName(difficulty) + "_" + Stage.Way;
	Stage.Time = kTime;
	Stage.EnvironmentInfo = m_Land.GetInfo();
	// Has to be the first fleet, because Player() returns the front of FleetInfo.
	StageLevel_GroupInfo &player =
	        Fleet(Legion::Ally, playerShips.empty() ? StandIns(bench) : playerShips, kPlayerStart, kForward);
	player.Controlable = true;
	MustSurvive(player, 1);
	// Comes after MustSurvive, which switches the alarm on.
	player.ObjectiveAlarm = false; // the battle's own rule
}

// Counts the ships of each row first, since a row can be centred only when its size is known.
// Three destroyers get sides of -24, 0 and 24, and the outer two fall back by a quarter of that,
// to 39 ahead instead of 45. The positions aren't turned by `forward` here.
StageLevel_GroupInfo &Layout::Fleet(Legion legion, const std::vector<std::string> &ships, Vec3 place, Vec3 forward)
{
	const auto group = MakeGroup(legion, place, forward);
	std::map<const Row *, int> sizes, placed;
	for(const std::string &ship : ships)
		sizes[&RowOf(ship)]++;
	for(const std::string &ship : ships) {
		const Row &row = RowOf(ship);
		int number = placed[&row]++;
		float side = (float(number) - float(sizes[&row] - 1) / 2) * row.apart;
		group->Member.push_back(ship);
		group->MemberPosition.push_back(Tidy({side, 0, row.ahead - std::abs(side) * 0.25f}));
		group->MemberForward.push_back(forward);
	}
	Stage.FleetInfo.push_back(group);
	return *group;
}

StageLevel_GroupInfo &Layout::AddFixed(Legion legion, Vec3 place)
{
	const auto group = MakeGroup(legion, place, kForward);
	group->LeaderNum = -1;
	Stage.ExtraInfo.push_back(group);
	return *group;
}

StageLevel_GroupInfo &Layout::Afloat(Legion legion, const std::vector<std::string> &things, Vec3 place)
{
	constexpr float kApart = 24;
	StageLevel_GroupInfo &group = AddFixed(legion, place);
	for(size_t i = 0; i < things.size(); ++i) {
		group.Member.push_back(things[i]);
		// Centred on the place: four things lie at -36, -12, 12 and 36, with every second one 8
		// further on and turned. The land isn't consulted.
		group.MemberPosition.push_back({(float(i) - float(things.size() - 1) / 2) * kApart, 0, i % 2 ? 8.0f : 0.0f});
		group.MemberForward.push_back(i % 2 ? kRight : kForward);
	}
	return group;
}

StageLevel_GroupInfo &Layout::Ashore(Legion legion, const std::vector<std::string> &things, Vec3 place)
{
	// FindGround measures in map coordinates while members are kept relative to their group, so
	// each root is added here and `place` is taken off again below. Only fixed groups are avoided,
	// not fleets or mines.
	std::vector<Vec3> taken;
	for(const auto &other : Stage.ExtraInfo)
		for(const Vec3 &spot : other->MemberPosition)
			taken.push_back(other->RootPoint + spot);
	StageLevel_GroupInfo &group = AddFixed(legion, place);
	for(const std::string &thing : things) {
		constexpr float kFoot = 3, kRunway = 8;
		Vec3 spot = m_Land.FindGround(place, taken, thing.rfind("AF_", 0) == 0 ? kRunway : kFoot);
		// Keeps the next thing of this same group off the spot.
		taken.push_back(spot);
		group.Member.push_back(thing);
		group.MemberPosition.push_back(Tidy(spot - place));
		group.MemberForward.push_back(-kForward); // guns look out to where the player comes from
	}
	return group;
}

// Position, Forward and Scale run in parallel, so each field adds one entry to all three.
void Layout::Mines(Vec3 place, float wide, float deep)
{
	Stage.SeaMineInfo.Position.push_back(place);
	Stage.SeaMineInfo.Forward.push_back(kForward);
	Stage.SeaMineInfo.Scale.push_back({wide, 1, deep});
}

// Takes the count from the members present now, so it must be called after the group is filled.
void MustBeSunk(StageLevel_GroupInfo &group)
{
	group.ObjectiveType = StageLevel_ObjectiveType::DestroyCount;
	group.ObjectiveCount = int(group.Member.size());
	group.ObjectiveAlarm = true;
}

void MustSurvive(StageLevel_GroupInfo &group, int count)
{
	group.ObjectiveType = StageLevel_ObjectiveType::LiveCount;
	group.ObjectiveCount = count;
	group.ObjectiveAlarm = true;
}

// Needs a goal apart from the group's root, as the direction between them becomes RootForward. The
// members' own headings stay as they were.
void SailsTo(StageLevel_GroupInfo &group, Vec3 goal, int count)
{
	group.ObjectiveType = StageLevel_ObjectiveType::TargetPointCount;
	group.ObjectiveCount = count;
	group.ObjectiveAlarm = true;
	group.WayTargetPoint = goal;
	group.WayTargetUse = true;
	// The goal's mark faces the way.
	group.RootForward = Normalise(goal - group.RootPoint);
}
