#include "tools/tables/campaign.h"

#include <cmath>
#include <sstream>

#include "specs/stage_table.h"
#include "tools/tables/layout.h"
#include "tools/tables/plans.h"

namespace {

constexpr int kDifficulties = 3, kHighestLevel = 100;
constexpr int kHarderLevels[kDifficulties] = {0, 20, 40};
constexpr Vec3 kEnemyStart{0, 0, 200};

struct Node {
	std::string type;
	std::vector<int> next;
	bool extra = false;

	bool IsFought() const { return type == "BattleArea" || type == "MissionArea" || type == "Destination"; }
};

std::vector<Node> ReadRoute(const std::vector<std::string> &texts)
{
	std::vector<Node> route;
	for(const std::string &text : texts) {
		Node node;
		std::istringstream words(text);
		words >> node.type;
		node.extra = node.type == "Extra";
		if(node.extra)
			words >> node.type;
		for(int next; words >> next;)
			node.next.push_back(next);
		route.push_back(node);
	}
	return route;
}

// A stage's last battle is a duel; what is fought for a mission keeps the player on edge.
const char *MusicOf(const std::string &type)
{
	return type == "Destination"   ? "Bgm_Ingame_Battle_03"
	       : type == "MissionArea" ? "Bgm_Ingame_Battle_02"
	                               : "Bgm_Ingame_Battle_01";
}

BattleFront_Path PathOf(const std::string &route, int number, const Node &node)
{
	BattleFront_Path path;
	path.Index = route;
	path.Number = number;
	path.Type = node.type;
	path.StartDeploy = node.extra ? "Extra" : "";
	path.NextNumber = node.next;
	path.Scene = "IngameScene_Navmesh";
	path.BGM = MusicOf(node.type);
	return path;
}

struct Mission {
	const char *name;
	const char *text;
	void (*lay)(Layout &layout, const std::vector<std::string> &enemies);
};

StageLevel_GroupInfo &Enemies(Layout &layout, const std::vector<std::string> &ships, Vec3 place = kEnemyStart)
{
	return layout.Fleet(Legion::Enemy, ships, place, -kForward);
}

// Ships that are in the way, but whose end decides nothing.
void Guards(Layout &layout, const std::vector<std::string> &ships)
{
	StageLevel_GroupInfo &guards = Enemies(layout, ships);
	MustBeSunk(guards);
	guards.ObjectiveAlarm = false;
}

void LaySink(Layout &layout, const std::vector<std::string> &enemies) { MustBeSunk(Enemies(layout, enemies)); }

// Merchantmen cross the player's front; who sinks the raiders has brought them through as well.
void LayConvoy(Layout &layout, const std::vector<std::string> &enemies)
{
	LaySink(layout, enemies);
	StageLevel_GroupInfo &convoy =
	        layout.Fleet(Legion::Ally, {"Transport_us_Liberty_Ship", "Transport_us_T2_Tanker", "Transport_us_Liberty_Ship"},
	                     {-200, 0, -150}, kRight);
	SailsTo(convoy, {140, 0, -150}, 2);
}

// The last transport has broken down: a tug takes in tow what lies astern of her.
void LayProtect(Layout &layout, const std::vector<std::string> &enemies)
{
	constexpr float kTowLine = 17;
	LaySink(layout, enemies);
	StageLevel_GroupInfo &convoy = layout.Fleet(
	        Legion::Ally, {"Transport_us_T2_Tanker", "Tug_us_Navajo", "Transport_us_Liberty_Ship"}, {0, 0, -110}, kRight);
	convoy.MemberPosition[2] = convoy.MemberPosition[1] - kForward * kTowLine;
	MustSurvive(convoy, 1);
}

void LayBreak(Layout &layout, const std::vector<std::string> &enemies)
{
	LaySink(layout, enemies);
	SailsTo(layout.Player(), {0, 0, 400}, 2);
	// A blockade has mines, and a gap that its ships watch.
	for(float side : {-90.f, 90.f})
		layout.Mines({side, 0, 120}, 75, 25);
}

// Only the heaviest ship counts; her escort is there to stop the player.
void LayHunt(Layout &layout, const std::vector<std::string> &enemies)
{
	Guards(layout, {enemies.begin(), enemies.end() - 1});
	MustBeSunk(Enemies(layout, {enemies.back()}, kEnemyStart + Vec3(0, 0, 70)));
}

// The farther from home, the better a harbour is defended. Its works don't come to meet anybody, so they lie nearer
// than their guards.
void LayShore(Layout &layout, const std::vector<std::string> &enemies)
{
	constexpr int kFortFrom = 30, kAirfieldFrom = 48, kFortressShipFrom = 60, kBomberBaseFrom = 75;
	const int level = layout.Stage.Level;
	Guards(layout, {enemies.begin(), enemies.begin() + long(enemies.size() + 1) / 2}); // the guns ashore do for the rest
	std::vector<std::string> works{"TA_Base_01", "TA_OilTank_00", "CG_Battery_01"};
	if(level >= kFortFrom)
		works.push_back("CG_Battery_02");
	if(level >= kAirfieldFrom)
		works.insert(works.begin(), level >= kBomberBaseFrom ? "AF_LandBase_02" : "AF_LandBase_01"); // needs the most room
	MustBeSunk(layout.Ashore(Legion::Enemy, works, {130, 0, 60}));
	if(level >= kFortFrom)
		MustBeSunk(
		        layout.Afloat(Legion::Enemy, {level >= kFortressShipFrom ? "BB_Medusa_002" : "FT_SurfaceFort_01"}, {-60, 0, 90}));
}

constexpr Mission kMissions[] = {{"", "Battle_GoalType_00", LaySink},           {"Convoy", "Battle_GoalType_01", LayConvoy},
                                 {"Protect", "Battle_GoalType_02", LayProtect}, {"Break", "Battle_GoalType_03", LayBreak},
                                 {"Hunt", "Battle_GoalType_04", LayHunt},       {"Shore", "Battle_GoalType_04", LayShore}};

const Mission &FindMission(std::string_view name)
{
	for(const Mission &mission : kMissions)
		if(name == mission.name)
			return mission;
	throw DataError("no mission is called " + std::string(name));
}

// One stage of one difficulty: its route's nodes and the layouts that they are fought on.
class StageMaker {
public:
	StageMaker(const Workbench &bench, const FrontsPlan &plan, int chapter, int stage, Campaign &campaign)
	    : m_Bench(bench), m_Plan(plan), m_Chapter(plan.Chapters[size_t(chapter)]), m_Stage(m_Chapter.Stages[size_t(stage)]),
	      m_Name(std::to_string(chapter + 1) + "_" + std::to_string(stage + 1)), m_Campaign(campaign)
	{
		for(int before = 0; before < chapter; ++before)
			m_Number += int(plan.Chapters[size_t(before)].Stages.size());
		m_Number += stage;
		auto isShort = [](const std::vector<std::string> &fleets) { return fleets.size() < 2; };
		if(m_Stage.Fleets.size() != kDifficulties || std::ranges::any_of(m_Stage.Fleets, isShort))
			throw DataError("stage " + m_Name + " needs two fleets or more for each difficulty");
		if(!m_Stage.OnTheWay.empty() && m_Stage.OnTheWay.size() != kDifficulties)
			throw DataError("stage " + m_Name + " changes the levels on the way for some difficulties only");
	}

	// The key of the route that was made.
	std::string Make(int difficulty)
	{
		std::string name = RouteName(difficulty), key = m_Name + "_" + EnumName(DifficultyType(difficulty));
		std::vector<Node> route = ReadRoute(m_Plan.Routes.Get(name));
		ShipPicker picker(m_Bench, m_Chapter.Navies, m_Number);
		const long first = long(m_Campaign.Stages.size());
		for(size_t number = 0; number < route.size(); ++number) {
			const Node &node = route[number];
			BattleFront_Path path = PathOf(key, int(number), node);
			if(node.IsFought()) {
				const Mission &mission = FindMission(node.type == "MissionArea" ? m_Stage.Mission : "");
				path.MissionText = mission.text;
				const bool last = node.type == "Destination";
				const auto stage = LayBattle(mission, picker, difficulty, int(number), last);
				path.Level = stage->Index;
				// The stage is known by the level of its first layout: that of the strongest.
				m_Campaign.Stages.insert(last ? m_Campaign.Stages.begin() + first : m_Campaign.Stages.end(), stage);
			}
			m_Campaign.Paths.push_back(std::make_shared<BattleFront_Path>(path));
		}
		return key;
	}

	std::string RouteName(int difficulty) const
	{
		int longest = int(m_Plan.Routes.size()) - 1;
		return "Route_" + std::to_string(std::min(m_Stage.Route + difficulty, longest));
	}

private:
	Ref<StageLevelStatus> LayBattle(const Mission &mission, ShipPicker &picker, int difficulty, int way, bool last) const
	{
		Layout layout(m_Bench, m_Name, DifficultyType(difficulty), way, m_Stage.Sea);
		layout.Stage.Level = std::min(m_Stage.Level + kHarderLevels[difficulty], kHighestLevel);
		if(!last && !m_Stage.OnTheWay.empty())
			layout.Stage.Level = std::clamp(layout.Stage.Level + m_Stage.OnTheWay[size_t(difficulty)], 1, kHighestLevel);
		const std::vector<std::string> &fleets = m_Stage.Fleets[size_t(difficulty)];
		mission.lay(layout, picker.Pick(last ? fleets.back() : fleets[size_t(way) % (fleets.size() - 1)]));
		return std::make_shared<StageLevelStatus>(layout.Stage);
	}

	const Workbench &m_Bench;
	const FrontsPlan &m_Plan;
	const FrontChapterPlan &m_Chapter;
	const FrontStagePlan &m_Stage;
	std::string m_Name;
	int m_Number = 0; // counted from the first chapter's first stage
	Campaign &m_Campaign;
};

BattleFront_Reward RewardOf(int number)
{
	BattleFront_Reward reward;
	reward.Gold = 1000 + 60 * number;
	reward.Prium = 4 + number * 3 / 4;
	reward.Lenium = number < 10 ? 0 : 2 + (number - 10) * 3 / 4; // red crystal lies farther out
	reward.WreckChance = 75;
	reward.WreckMax = 3 + number / 8;
	return reward;
}

// For each enemy sunk. In the first chapter one sortie has to bring a fleet three or four levels on, later one or two.
int ExperienceAt(int level) { return 10 * RoundToInt(20 * std::pow(float(level), 0.38f)); }

// The first battle of all is fought before the player has a port, with a fleet that is lost afterwards.
void AddPrologue(const Workbench &bench, const FrontsPlan &plan, Campaign &campaign)
{
	Layout layout(bench, "1_0", DifficultyType::Normal, 2, "Open",
	              {"BattleShip_us_Iowa", "Cruiser_us_Baltimore", "Cruiser_uk_Belfast", "Destroyer_us_Fletcher",
	               "Destroyer_us_Gearing"});
	layout.Stage.Level = 40;
	MustBeSunk(Enemies(layout, {"BattleShip_de_Scharnhorst", "Cruiser_de_Leipzig", "Destroyer_de_Z1", "Destroyer_de_Z1",
	                            "Destroyer_de_Z1"}));
	campaign.Stages.push_back(std::make_shared<StageLevelStatus>(layout.Stage));

	BattleFront_Main front;
	front.Index = "Battlefront_1_0";
	front.Name = "Stage_Name_1_0";
	front.Description = "Stage_Description_1_0";
	front.Objective = "Stage_Objective_Sink";
	front.Background = "Stage_1";
	front.Normal = "Route_0";
	front.NormalArea = "1_0_Normal";
	front.DialogIndex = {"01000001", "01000103", "01000204", "01000205", "01000006"};
	campaign.Fronts.push_back(front);

	std::vector<Node> route = ReadRoute(plan.Routes.Get(front.Normal));
	for(size_t number = 0; number < route.size(); ++number) {
		BattleFront_Path path = PathOf(front.NormalArea, int(number), route[number]);
		if(route[number].IsFought()) {
			path.MissionText = "Battle_GoalType_00";
			path.Level = layout.Stage.Index;
		}
		campaign.Paths.push_back(std::make_shared<BattleFront_Path>(path));
	}
}

} // namespace

Campaign MakeCampaign(const Workbench &bench)
{
	auto plan = bench.Read<FrontsPlan>("fronts.json");
	const auto scenes = bench.Read<OrderedMap<std::vector<std::string>>>("dialogs.json");
	Campaign campaign;
	AddPrologue(bench, plan, campaign);
	int number = 0;
	for(size_t chapter = 0; chapter < plan.Chapters.size(); ++chapter)
		for(size_t stage = 0; stage < plan.Chapters[chapter].Stages.size(); ++stage, ++number) {
			StageMaker maker(bench, plan, int(chapter), int(stage), campaign);
			std::string name = std::to_string(chapter + 1) + "_" + std::to_string(stage + 1);
			BattleFront_Main front;
			front.Index = "Battlefront_" + name;
			front.Name = "Stage_Name_" + name;
			front.Description = "Stage_Description_" + name;
			const std::string &mission = plan.Chapters[chapter].Stages[stage].Mission;
			front.Objective = "Stage_Objective_" + (mission.empty() ? "Sink" : mission);
			front.Background = "Stage_" + std::to_string(chapter + 1);
			front.Normal = maker.RouteName(0);
			front.NormalArea = maker.Make(0);
			front.Hard = maker.RouteName(1);
			front.HardArea = maker.Make(1);
			front.Impossible = maker.RouteName(2);
			front.ImpossibleArea = maker.Make(2);
			for(const auto &[scene, lines] : scenes)
				if(scene.starts_with(TwoDigits(chapter + 1) + TwoDigits(stage + 1)))
					front.DialogIndex.push_back(scene);
			front.Reward = RewardOf(number);
			front.Exp = ExperienceAt(plan.Chapters[chapter].Stages[stage].Level);
			campaign.Fronts.push_back(front);
		}
	return campaign;
}
