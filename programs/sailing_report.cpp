// Watches how ships sail and how their shells fly, and prints in figures what a player would see from above.
// It is the thing to run after a change to battle/units/ship/ or battle/units/projectiles/.
//
//     sailing_report [SECTION...] [every=1]      every=10 takes one sample of ten
//
// The sections:
//
//     points     how many of 48 points around her a ship reaches that was under way
//     coasts     how many of 600 trips lead over land, where she follows a coast and is then sent to the far side
//     shores     how many of 384 orders to the water close by an island don't end
//     convoys    how often a ship right astern of a slow convoy is late at a point ahead of it
//     fleets     campaign battles of two sample accounts: own ships inside each other, over land, or lying still
//     orders     how many ships of those fleets miss the point that they alone are sent to, at sea and in battle
//     flagships  how often those fleets run into each other when the player sends their flagship somewhere
//     gunnery    the hits of a cruiser on a battleship at four frame rates

#include <cstdio>

#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/units/battle_log.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/journey/journey.h"
#include "engine/physics/navigation.h"
#include "engine/physics/queries.h"
#include "tools/run/career.h"
#include "tools/run/game_run.h"
#include "tools/run/skirmish.h"

namespace {

constexpr int kLevel = 50;
constexpr const char *kShips[] = {"BB_us_Iowa", "BB_jp_Nagato", "CL_us_Brooklyn", "DD_us_Fletcher"};
constexpr float kLong = 10;                                   // seconds that nobody overlooks
const std::string kBystander = "works 480 480 0 TA_Barge_01"; // far away and unarmed: it keeps the battle going

int s_Every = 1;

// Whether that sample is one of those asked for.
bool IsTaken(int sample) { return sample % s_Every == 0; }

void EndLine()
{
	std::printf("\n");
	std::fflush(stdout);
}

UnitControl_Ship &OwnShip() { return *Manager_Game::Instance()->m_StageLevelUnit[0]->UC_Ship; }

bool IsOverLand(const UnitControl_Ship &ship)
{
	constexpr float kAboveAllHills = 100;
	return bool(Raycast(ship.m_UnitControl->GetCurrentPos() + kUp * kAboveAllHills, -kUp, kAboveAllHills, LayerBits({"Island"})));
}

Vec3 Bearing(float degrees) { return Euler(0, degrees, 0) * kForward; }

// Plays on until she has reached the point that she was sent to. `watch` is called every frame.
template<class Watch>
bool ReachesHerPoint(const UnitControl_Ship &ship, float seconds, Watch watch)
{
	for(const float end = GameTime() + seconds; GameTime() < end; World::Get().Frame()) {
		if(ship.GetManualTarget_Point() == kNoPoint)
			return true;
		watch();
	}
	return false;
}

// --- From above

// The two hulls seen from above, as boxes.
bool AreInEachOther(const PredictionStatus &one, const PredictionStatus &other)
{
	const Vec3 apart = other.BodyCenterWorld() - one.BodyCenterWorld();
	auto reach = [](const PredictionStatus &hull, Vec3 axis) {
		return (hull.m_Length * std::abs(glm::dot(hull.m_Forward, axis)) + hull.m_Beam * std::abs(glm::dot(hull.m_Right, axis))) /
		       2;
	};
	return std::ranges::all_of(std::array{one.m_Forward, one.m_Right, other.m_Forward, other.m_Right}, [&](Vec3 axis) {
		return std::abs(glm::dot(apart, axis)) < reach(one, axis) + reach(other, axis);
	});
}

// The longest time without a break in which something went on.
struct Spell {
	float now = 0, longest = 0;
	void Add(bool goesOn, float seconds)
	{
		now = goesOn ? now + seconds : 0;
		longest = std::max(longest, now);
	}
};

// What is seen of one battle from above. It looks a few times a second.
class Lookout {
public:
	void Look(float seconds)
	{
		const Records<UnitControl> &units = Manager_Game::Instance()->m_StageLevelUnit;
		for(size_t i = 0; i < units.size(); i++) {
			const UnitControl_Ship &ship = *units[i]->UC_Ship;
			if(!Sails(ship))
				continue;
			m_Ashore[i].Add(IsOverLand(ship), seconds);
			m_Still[i].Add(ship.m_MoveSpeed < kCrawl * ship.m_SpecStatus->Hull.Maneuverability, seconds);
			for(size_t k = i + 1; k < units.size(); k++) {
				const UnitControl_Ship &other = *units[k]->UC_Ship;
				const bool areFriends = Sails(other) && other.m_Legion == Legion::Ally && ship.m_Legion == Legion::Ally;
				const bool isTow = ship.GetTrailerShip() == &other || other.GetTrailerShip() == &ship;
				m_Touching[{i, k}].Add(
				        areFriends && !isTow && AreInEachOther(*ship.m_PredictionStatus, *other.m_PredictionStatus), seconds);
			}
		}
	}
	float Ashore() const { return Longest(m_Ashore); }
	float Touching() const { return Longest(m_Touching); }
	float Still() const { return Longest(m_Still); }

private:
	static constexpr float kCrawl = 0.1f; // of her speed

	static bool Sails(const UnitControl_Ship &ship)
	{
		return ship.m_UnitType == UnitType::Ship && ship.m_SlotStatus == ShipSlotStatus::Play && !ship.DiveCheck();
	}
	template<class Spells>
	static float Longest(const Spells &spells)
	{
		float longest = 0;
		for(const auto &[who, spell] : spells)
			longest = std::max(longest, spell.longest);
		return longest;
	}

	std::map<size_t, Spell> m_Ashore, m_Still;
	std::map<std::pair<size_t, size_t>, Spell> m_Touching;
};

// Over many battles or trips.
struct Sightings {
	int count = 0, touching = 0, ashore = 0, still = 0;
	float longestTouch = 0, longestAshore = 0, longestStill = 0;

	void Add(const Lookout &seen)
	{
		count++;
		touching += seen.Touching() >= kLong;
		ashore += seen.Ashore() > 0;
		still += seen.Still() >= kLong;
		longestTouch = std::max(longestTouch, seen.Touching());
		longestAshore = std::max(longestAshore, seen.Ashore());
		longestStill = std::max(longestStill, seen.Still());
	}
	void PrintLandAndRest() const
	{
		std::printf("over land in %d (up to %.0f s), still for %.0f s in %d (up to %.0f s)", ashore, longestAshore, kLong, still,
		            longestStill);
		EndLine();
	}
};

// --- Points near a ship

bool ReachesPoint(const std::string &model, float distance, float bearing)
{
	constexpr float kRunUp = 40, kPatience = 240;
	Skirmish(kLevel, {"own 0 -150 0 " + model, kBystander}).Open();
	OwnShip().SetManualTarget_Point({0, 0, 400});
	World::Get().Run(kRunUp);
	OwnShip().SetManualTarget_Point(OwnShip().m_ThisT->ToWorld(Bearing(bearing) * distance));
	return ReachesHerPoint(OwnShip(), kPatience, [] {});
}

void ReportPoints()
{
	constexpr int kBearings = 12;
	for(const char *model : kShips) {
		int points = 0, reached = 0, sample = 0;
		for(float distance : {20.f, 40.f, 60.f, 80.f})
			for(int bearing = 0; bearing < kBearings; bearing++)
				if(IsTaken(sample++)) {
					points++;
					reached += ReachesPoint(model, distance, float(bearing) * 360 / kBearings);
				}
		std::printf("points   %-16s reaches %2d of %d", model, reached, points);
		EndLine();
	}
}

// --- Trips around an island

// At sea, that far off the coast of the island that lies at the origin.
Vec3 OffTheCoast(float bearing, float off)
{
	constexpr float kFarOut = 200, kHeight = 100;
	const Vec3 out = Bearing(bearing);
	float coast = kFarOut;
	while(coast > 0 && !Raycast(out * coast + kUp * kHeight, -kUp, kHeight, LayerBits({"Island"})))
		coast--;
	return out * (coast + off);
}

Lookout SailToTheFarSide(const std::string &model, const std::string &island)
{
	constexpr float kOff = 12, kPatience = 150;
	Skirmish(kLevel, {"own 0 -300 0 " + model, "land 0 0 0 " + island, kBystander}).Open();
	UnitControl_Ship &ship = OwnShip();
	const float side = random::Range(0, 2) ? 1.f : -1.f;
	const float start = random::Range(0.f, 360.f);
	const Vec3 place = OffTheCoast(start, kOff), next = OffTheCoast(start + side * 30, kOff);
	const std::vector<Vec3> way = PlanPath(place, next); // the straight line may lead over a headland
	ship.m_ThisT->SetPose(place, LookRotation(way.at(1) - way.at(0)));
	ship.SetManualTarget_Point(OffTheCoast(start + side * 90, kOff));
	World::Get().Run(random::Range(10.f, 40.f));

	const Vec3 now = ship.m_ThisT->GetPosition();
	const float across = glm::degrees(std::atan2(now.x, now.z)) + 180 + random::Range(-30.f, 30.f);
	ship.SetManualTarget_Point(OffTheCoast(across, kOff));
	Lookout lookout;
	ReachesHerPoint(ship, kPatience, [&] { lookout.Look(FrameTime()); });
	return lookout;
}

void ReportCoasts()
{
	constexpr int kTrips = 600, kIslands = 8;
	Sightings trips;
	for(int sample = 0; sample < kTrips; sample++) {
		if(!IsTaken(sample))
			continue;
		random::Seed(unsigned(sample + 1));
		const char *model = kShips[size_t(random::Range(0, int(std::size(kShips))))];
		trips.Add(SailToTheFarSide(model, "Island_0" + std::to_string(random::Range(1, kIslands + 1))));
	}
	std::printf("coasts   %d trips: ", trips.count);
	trips.PrintLandAndRest();
}

// --- Points close by a shore

void ReportShores()
{
	constexpr int kOrders = 384, kIslands = 8;
	constexpr float kWidth = 20, kPatience = 300;
	int orders = 0, open = 0, sample = 0;
	while(sample < kOrders) {
		if(!IsTaken(sample++))
			continue;
		random::Seed(unsigned(sample));
		const std::string model = kShips[sample % std::size(kShips)];
		const std::string island = "Island_0" + std::to_string(random::Range(1, kIslands + 1));
		Skirmish(kLevel, {"own 0 -250 0 " + model, "land 0 0 0 " + island, kBystander}).Open();
		const float bearing = random::Range(0.f, 360.f);
		OwnShip().SetManualTarget_Point(OffTheCoast(bearing, random::Range(0.f, kWidth)));
		orders++;
		open += !ReachesHerPoint(OwnShip(), kPatience, [] {});
	}
	std::printf("shores   %d of %d orders to within %.0f off a coast go on after %.0f s", open, orders, kWidth, kPatience);
	EndLine();
}

// --- Past a slow convoy

struct Passage {
	float seconds = 0; // to a point ahead, or all that she was given
	bool touches = false;
};

Passage SailAhead(const std::string &model, float distance, float patience, const std::string &convoy = {})
{
	constexpr float kStart = -400;
	Skirmish sea(kLevel, {"own 0 " + std::to_string(kStart) + " 0 " + model, kBystander});
	if(!convoy.empty())
		sea.Place(convoy);
	sea.Open();
	OwnShip().SetManualTarget_Point({0, 0, kStart + distance});
	const float start = GameTime();
	Lookout lookout;
	ReachesHerPoint(OwnShip(), patience, [&] { lookout.Look(FrameTime()); });
	return {GameTime() - start, lookout.Touching() > 0};
}

void ReportConvoys()
{
	constexpr float kLate = 30, kPatience = 400;
	int orders = 0, late = 0, touching = 0, sample = 0;
	for(const char *model : {"BB_us_Iowa", "CL_us_Brooklyn", "DD_us_Fletcher"})
		for(float distance : {150.f, 250.f, 350.f, 450.f, 600.f})
			for(const char *aside : {"0", "2", "-6"}) {
				if(!IsTaken(sample++))
					continue;
				const float most = SailAhead(model, distance, kPatience).seconds + kLate;
				const Passage passage = SailAhead(model, distance, most,
				                                  std::string("convoy ") + aside + " -365 0 TV_us_Liberty_Ship TV_us_T2_Tanker");
				orders++;
				late += passage.seconds >= most;
				touching += passage.touches;
			}
	std::printf("convoys  %d of %d orders past a convoy take %.0f s longer than with the sea to herself, %d hulls touch", late,
	            orders, kLate, touching);
	EndLine();
}

// --- Fleets in the campaign

// Opens one with the account's first fleet. With `sea` that takes the place of the map.
Manager_Game &OpenCampaignBattle(const CampaignStep &step, const std::string &level, const Skirmish *sea = nullptr)
{
	const auto battle = std::make_shared<BattleInfo_Ingame>(step.Front, DifficultyType(step.Difficulty), false);
	battle->SetBattleFrontInit(level);
	if(sea)
		battle->LevelStatus = sea->Stage.Clone();
	battle->SetFleet(0, false); // not on a sortie: she is unhurt in each of them
	return OpenBattle(battle);
}

// Calls `use` so many times for each battle on the way through the campaign, always with another seed.
template<class Use>
void ForCampaignBattles(int times, Use use)
{
	int sample = 0;
	for(const CampaignStep &step : CampaignSteps(int(DifficultyType::Normal)))
		for(const Ref<O_BattleFront_Path> &node : step.Way())
			for(int time = 0; time < times && !node->Level.empty(); time++)
				if(IsTaken(sample++)) {
					random::Seed(unsigned(sample));
					use(step, node->Level);
				}
}

Lookout WatchBattle(const CampaignStep &step, const std::string &level)
{
	constexpr int kFramesBetweenLooks = 6;
	Manager_Game &game = OpenCampaignBattle(step, level);
	Lookout lookout;
	float lastLook = GameTime();
	for(int frame = 1; game.m_GameSequence == SequenceType::Play; frame++) {
		World::Get().Frame();
		if(frame % kFramesBetweenLooks == 0)
			lookout.Look(GameTime() - std::exchange(lastLook, GameTime()));
	}
	return lookout;
}

void ReportFleets(const std::string &account)
{
	Sightings battles;
	ForCampaignBattles(1, [&](const CampaignStep &step, const std::string &level) { battles.Add(WatchBattle(step, level)); });
	std::printf("fleets   %-8s %d battles: inside each other for %.0f s in %d (up to %.0f s), ", account.c_str(), battles.count,
	            kLong, battles.touching, battles.longestTouch);
	battles.PrintLandAndRest();
}

// --- Orders to one ship of a fleet

std::vector<UnitControl_Ship *> Followers()
{
	std::vector<UnitControl_Ship *> ships;
	for(UnitControl_Ship *ship : Manager_Game::Instance()->m_GroupInfo_AllyMain->m_Member)
		if(ship->m_SlotStatus == ShipSlotStatus::Play && !ship->FleetLeaderCheck())
			ships.push_back(ship);
	return ships;
}

void ReportOrdersAtSea(const std::string &account)
{
	constexpr int kBearings = 12;
	constexpr float kRunUp = 30, kPatience = 240;
	const CampaignStep step = CampaignSteps(int(DifficultyType::Normal)).front();
	const Skirmish sea(kLevel, {"own 0 -200 0", kBystander});
	int orders = 0, missed = 0, sample = 0;
	for(size_t member = 0, members = 1; member < members; member++)
		for(float distance : {60.f, 120.f})
			for(int bearing = 0; bearing < kBearings; bearing++) {
				if(!IsTaken(sample++))
					continue;
				random::Seed(unsigned(sample));
				OpenCampaignBattle(step, step.Way().back()->Level, &sea);
				World::Get().Run(kRunUp);
				members = Followers().size();
				UnitControl_Ship &ship = *Followers()[member];
				ship.SetManualTarget_Point(ship.m_ThisT->ToWorld(Bearing(float(bearing) * 360 / kBearings) * distance));
				orders++;
				missed += !ReachesHerPoint(ship, kPatience, [] {});
			}
	std::printf("orders   %-8s at sea: %d of %d not at their point after %.0f s", account.c_str(), missed, orders, kPatience);
	EndLine();
}

// A minute of a battle in which one ship has been sent somewhere.
struct OrderInBattle {
	bool comesNearer = false;
	Lookout seen;
};

OrderInBattle OrderOneShip(const CampaignStep &step, const std::string &level)
{
	constexpr float kUntilOrder = 15, kMinute = 60;
	OpenCampaignBattle(step, level).m_EditControl.m_IsSink = false;
	World::Get().Run(kUntilOrder);
	const std::vector<UnitControl_Ship *> ships = Followers();
	UnitControl_Ship &ship = *ships[size_t(random::Range(0, int(ships.size())))];
	const Vec3 start = ship.m_ThisT->GetPosition();
	const Vec3 point = NearestWater(start + Bearing(random::Range(0.f, 360.f)) * random::Range(60.f, 150.f));
	ship.SetManualTarget_Point(point);
	OrderInBattle order;
	order.comesNearer = ReachesHerPoint(ship, kMinute, [&] { order.seen.Look(FrameTime()); }) ||
	                    glm::distance(ship.m_ThisT->GetPosition(), point) < glm::distance(start, point);
	return order;
}

void ReportOrdersInBattle(const std::string &account)
{
	constexpr int kTimes = 3;
	int orders = 0, farther = 0, touching = 0;
	ForCampaignBattles(kTimes, [&](const CampaignStep &step, const std::string &level) {
		const OrderInBattle order = OrderOneShip(step, level);
		orders++;
		farther += !order.comesNearer;
		touching += order.seen.Touching() >= kLong;
	});
	std::printf("orders   %-8s in battle: %d of %d farther from their point a minute later, ", account.c_str(), farther, orders);
	std::printf("friends inside each other for %.0f s in %d", kLong, touching);
	EndLine();
}

// --- Orders to the flagship

Lookout OrderTheFlagship(const CampaignStep &step, const std::string &level)
{
	constexpr float kUntilOrder = 15, kWatch = 180;
	Manager_Game &game = OpenCampaignBattle(step, level);
	game.m_EditControl.m_IsSink = false;
	World::Get().Run(kUntilOrder);
	UnitControl_Ship &ship = *game.m_GroupInfo_AllyMain->m_FleetLeader;
	const Vec3 way = Bearing(random::Range(0.f, 360.f)) * random::Range(60.f, 250.f);
	ship.SetManualTarget_Point(NearestWater(ship.m_ThisT->GetPosition() + way));
	Lookout seen;
	for(const float end = GameTime() + kWatch; GameTime() < end && game.m_GameSequence == SequenceType::Play;) {
		World::Get().Frame();
		seen.Look(FrameTime());
	}
	return seen;
}

void ReportFlagships(const std::string &account)
{
	Sightings orders;
	ForCampaignBattles(1, [&](const CampaignStep &step, const std::string &level) { orders.Add(OrderTheFlagship(step, level)); });
	std::printf("flagship %-8s %d orders: friends inside each other for %.0f s in %d (up to %.0f s), ", account.c_str(),
	            orders.count, kLong, orders.touching, orders.longestTouch);
	orders.PrintLandAndRest();
}

// --- Gunnery

void ReportGunnery()
{
	constexpr int kDuels = 60;
	for(int fps : {60, 30, 15, 10}) {
		int shots = 0, hits = 0;
		for(int seed = 0; seed < kDuels; seed++) {
			if(!IsTaken(seed))
				continue;
			random::Seed(unsigned(seed + 1));
			Manager_Game &game = Skirmish(kLevel, {"own 0 -100 0 CL_us_Brooklyn", "enemy 0 100 180 BB_us_Colorado"}).Open();
			while(game.m_GameSequence == SequenceType::Play)
				World::Get().Frame(1.0 / fps);
			const BattleLog &log = *game.m_StageLevelUnit[0]->m_BattleLog;
			shots += log.MainGun_ShootCount;
			hits += log.MainGun_HitCount;
		}
		std::printf("gunnery  %2d frames a second: %.1f%% of %d shells hit", fps, 100.0 * hits / shots, shots);
		EndLine();
	}
}

// ---

constexpr const char *kSections[] = {"points", "coasts", "shores", "convoys", "fleets", "orders", "flagships", "gunnery"};

void Run(const std::vector<std::string> &sections)
{
	auto wants = [&](std::string_view section) { return sections.empty() || std::ranges::count(sections, section); };
	JourneyRuns run;
	auto signIn = [&](const char *account) {
		run.Start({{"account", account}, {"scene", "Managers"}});
		AwaitSignIn();
	};
	signIn("captain");
	if(wants("points"))
		ReportPoints();
	if(wants("coasts"))
		ReportCoasts();
	if(wants("shores"))
		ReportShores();
	if(wants("convoys"))
		ReportConvoys();
	if(wants("gunnery"))
		ReportGunnery();
	if(wants("fleets"))
		for(const char *account : {"captain", "veteran"}) {
			signIn(account);
			ReportFleets(account);
		}
	if(wants("orders"))
		for(const char *account : {"captain", "veteran"}) {
			signIn(account);
			ReportOrdersAtSea(account);
			ReportOrdersInBattle(account);
		}
	if(wants("flagships"))
		for(const char *account : {"captain", "veteran"}) {
			signIn(account);
			ReportFlagships(account);
		}
}

} // namespace

int main(int count, char **arguments)
{
	std::vector<std::string> sections;
	for(const char *word : std::span(arguments, size_t(count)).subspan(1)) {
		if(std::ranges::count(kSections, std::string_view(word)))
			sections.push_back(word);
		else if(std::sscanf(word, "every=%d", &s_Every) != 1 || s_Every < 1) {
			std::fprintf(stderr, "sailing_report [SECTION...] [every=1]\nsections:");
			for(const char *section : kSections)
				std::fprintf(stderr, " %s", section);
			std::fprintf(stderr, "\n");
			return 2;
		}
	}
	try {
		Run(sections);
	} catch(const std::exception &error) {
		std::fprintf(stderr, "%s\n", error.what());
		return 1;
	}
	return ErrorCount() == 0 ? 0 : 1;
}
