/*
 * Plays through the campaign by arithmetic and notes what the player owns at each step. Career
 * puts a beginner's records in force, climbs the steps that Ladder picks, and wins the previous
 * step's sorties until the fleet's level suffices. The first sortie for each step is followed by a
 * stay in port: build, merge, choose a fleet, perfect it. The helpers all work on the records in
 * force through Player(), so they need a RecordsInForce to be alive. Commission uses the same
 * fleet forming for ready-made plans.
 */
#include "tools/run/career.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "rules/battle_earnings.h"
#include "rules/dockyard.h"
#include "rules/fleet.h"
#include "rules/items.h"
#include "rules/materials.h"
#include "rules/ship.h"
#include "rules/sortie.h"
#include "specs/calculate_ship.h"
#include "specs/reward_spec.h"
#include "tools/tables/sample_account.h"

namespace {

constexpr size_t kFleetShips = 6;
constexpr size_t kOfAClass = 2;
constexpr float kWorthAChange = 1.2f; // a newcomer has all her levels to make up
// Ends the training for a step even if the level is still out of reach, so the simulation can't
// run forever.
constexpr int kMostSorties = 50;
constexpr DateTime kNoEvent{};

FleetData &Fleet() { return *Player().FleetDataList.at(0); }

float SpeedOf(const Ref<PossessionShip> &ship)
{
	return FindIndex(Tables().ShipSpecStatusList, ship->Index)->Hull.Maneuverability;
}

// The fastest leads: a fleet makes its flagship's speed.
void FormFleet(const Records<PossessionShip> &ships)
{
	// Everybody leaves first, so ships that aren't chosen end up with no fleet, which is how
	// PerfectFleet recognises them. A carrier takes slot 0 and the others fill up from 1.
	for(const Ref<PossessionShip> &ship : Player().ShipList)
		LeaveFleet(*ship);
	int slot = 1;
	for(const Ref<PossessionShip> &ship : ships)
		PlaceInFleet(Fleet(), 1, ship->Category == "CV" ? 0 : slot++, *ship);
	if(!ships.empty())
		Fleet().FlagShipID = std::ranges::max(ships, {}, SpeedOf)->InstanceId;
}

Records<PossessionShip> Sailing()
{
	Records<PossessionShip> ships = ShipsOf(Fleet());
	// Empty slots come as null and are dropped, so callers may dereference each ship and take the
	// size as the number of ships.
	std::erase(ships, nullptr);
	return ships;
}

// The mean, rounded: a total of 32 over 6 ships gives 5. The fleet must not be empty.
int FleetLevel() { return RoundToInt(float(StaticFunction::FleetTotalLevel(0)) / float(Sailing().size())); }

// --- At sea

int CountEnemies(const std::string &layout)
{
	const StageLevelStatus &stage = *FindIndex(Tables().StageLevelStatusList, layout);
	size_t count = 0;
	// Only enemy groups with ObjectiveAlarm set are counted, each with all its members.
	for(const auto *groups : {&stage.FleetInfo, &stage.ExtraInfo})
		for(const Ref<StageLevel_GroupInfo> &group : *groups)
			count += group->Legion == Legion::Enemy && group->ObjectiveAlarm ? group->Member.size() : 0;
	return int(count);
}

void WinSortie(const CampaignStep &step)
{
	RewardSpecStatus plain;
	int wrecks = 0;
	for(const Ref<O_BattleFront_Path> &node : step.Way()) {
		if(node->Level.empty())
			continue;
		BattleDeeds deeds;
		deeds.Type = BattleType::BattleFront;
		deeds.Front = step.Front.get();
		deeds.Difficulty = step.Difficulty;
		deeds.DestroyEnemyCount = CountEnemies(node->Level);
		GrowFleet(deeds, Fleet(), plain);
		PayFront(deeds, plain);
		// A chance of 30 adds a wreck when the draw is below 30. Once the front's maximum is
		// reached no number is drawn any more, so reordering this condition would change what a
		// given seed leads to.
		wrecks += wrecks < step.Front->Reward.WreckMax && random::Range(0.f, 100.f) < WreckChance(deeds, plain);
	}
	ResourceStack(kWreck).Count += wrecks;
}

// --- In port

int BuildShips()
{
	// Wrecks are broken up first, so that their yield can help to pay for ships. The loop then
	// builds until Pay refuses, asking the price anew each time.
	const Trade breakUp = BreakUpOf(*FindIndex(Tables().MaterialStatusList, kWreck));
	MakeTrade(breakUp, breakUp.Most, kNoEvent);
	int built = 0;
	for(; Pay(BuildPrice("Ship"), kNoEvent); built++)
		AddShip(MakeShip(DrawShip("Ship")));
	return built;
}

void MergeSisters()
{
	// Works on a copy of the list, which is kept in step by the erase. The inner loop runs from
	// the back, so an erase shifts only places it has already passed: with sisters at 0, 2 and 3,
	// the first takes in 3 and then 2.
	Records<PossessionShip> ships = Player().ShipList;
	for(size_t elder = 0; elder < ships.size(); elder++)
		for(size_t younger = ships.size() - 1; younger > elder; younger--)
			if(ships[younger]->Index == ships[elder]->Index &&
			   RaiseCompleteness(ships[elder], ships[younger]->InstanceId, kNoEvent))
				ships.erase(ships.begin() + long(younger));
}

// Hit points tell a ship's size and grade in one number. Stars can be made up for.
float WorthAt(const PossessionShip &ship, int level)
{
	// The factor for ships already in the fleet keeps it from changing over trifles: one with 1000
	// hit points counts as 1200, so a newcomer with 1100 stays out and one with 1300 gets in.
	const int hitPoints = O_CalculateShip().SetShipSpecOrigin(ship.Index, level, 1)->Hull.Survivability;
	return float(hitPoints) * (ship.Fleet > 0 ? kWorthAChange : 1);
}

// Of every stage that she can be up to at that level.
int RangeAskedAt(int level)
{
	int range = 0;
	for(int difficulty = 0; difficulty < CampaignStage::kStars; difficulty++)
		for(const CampaignStep &step : CampaignSteps(difficulty))
			if(step.Level() <= level)
				range = std::max(range, step.RangeAsked());
	return range;
}

// Two of each class as far as she has them, then the best of the rest. More cruisers reach farther.
void ChooseFleet(int level)
{
	Records<PossessionShip> owned = Player().ShipList;
	std::ranges::stable_sort(owned, std::greater(), [&](const Ref<PossessionShip> &ship) { return WorthAt(*ship, level); });
	const int range = RangeAskedAt(level);
	// Tries 2 cruisers, then 3, up to 6, and stops at the first fleet whose radius suffices. If
	// none does, the last one formed stays.
	for(size_t cruisers = kOfAClass; cruisers <= kFleetShips; cruisers++) {
		Records<PossessionShip> chosen;
		// The first pass keeps to the limits for each class, the second fills the empty places
		// with anyone. Ships of the same Index are never taken twice, so a fleet may stay smaller
		// than six.
		for(bool anyClass : {false, true})
			for(const Ref<PossessionShip> &ship : owned) {
				const size_t most = anyClass ? kFleetShips : ship->Category == "CL" ? cruisers : kOfAClass;
				if(chosen.size() < kFleetShips && !FindIndex(chosen, ship->Index) &&
				   size_t(std::ranges::count(chosen, ship->Category, &PossessionShip::Category)) < most)
					chosen.push_back(ship);
			}
		FormFleet(chosen);
		if(StaticFunction::FleetTotalOperationRadius(0) >= range)
			return;
	}
}

// Those who stay behind become test reports, which go where a star is cheapest.
void PerfectFleet()
{
	// The loop runs over a copy because dismantling changes the player's own list.
	for(const Ref<PossessionShip> &ship : Records<PossessionShip>(Player().ShipList))
		if(ship->Fleet == 0)
			Dismantle("Ship", {ship->InstanceId}, kNoEvent);
	// A ship that can't be raised gets the highest price, so she is picked only when no other is
	// left. The raise then fails, and so ends the loop, as it does when the reports run out.
	auto price = [](const Ref<PossessionShip> &ship) {
		return CanRaiseCompleteness(*ship) ? CompletenessPrice(*ship) : std::numeric_limits<int>::max();
	};
	while(RaiseCompleteness(std::ranges::min(Sailing(), {}, price), kTestReports, kNoEvent)) {
	}
}

std::vector<CampaignStep> Ladder()
{
	std::vector<CampaignStep> ladder;
	for(int difficulty = 0; difficulty < CampaignStage::kStars; difficulty++) {
		// Fixed before the difficulty's own steps are added: if Normal ends at level 60, a Hard
		// with 50, 58, 65 and 70 adds only 65 and 70. This takes the last step so far as the
		// highest.
		const int reached = ladder.empty() ? 0 : ladder.back().Level();
		for(const CampaignStep &step : CampaignSteps(difficulty))
			if(step.Level() > reached)
				ladder.push_back(step);
	}
	return ladder;
}

} // namespace

FleetPlan FinestFleet(int level)
{
	// Listed from heavy to light, which LighterHalf relies on: of these 7 it keeps the last 3, a
	// cruiser and both destroyers. The carrier has completeness 1, unlike the rest.
	FleetPlan fleet{{"Carrier_us_Midway", level, 1}};
	for(const char *index : {"BattleShip_us_Iowa", "BattleShip_jp_Yamato", "Cruiser_us_Baltimore", "Cruiser_uk_Neptune",
	                         "Destroyer_us_Gearing", "Destroyer_fr_Mogador"})
		fleet.push_back({index, level, kTopCompleteness});
	return fleet;
}

FleetPlan LighterHalf(const FleetPlan &fleet) { return {fleet.end() - long(fleet.size() / 2), fleet.end()}; }

FleetPlan AtHalfItsLevel(FleetPlan fleet)
{
	// Rounds up, so 15 becomes 8 and level 1 stays 1 instead of falling to 0.
	for(FleetShip &ship : fleet)
		ship.Level = (ship.Level + 1) / 2;
	return fleet;
}

// Ships owned before stay in the list, but FormFleet takes them out of their fleets.
void Commission(const FleetPlan &ships)
{
	Records<PossessionShip> made;
	for(const FleetShip &plan : ships)
		AddShip(made.emplace_back(MakeShip(plan.Index, plan.Completeness, plan.Level)));
	FormFleet(made);
}

std::string CampaignStep::Name() const
{
	// Drops what comes before the first underscore: an Index ending in "_2_5" after a single word
	// gives "2-5".
	std::string name = Front->Index.substr(Front->Index.find('_') + 1);
	std::ranges::replace(name, '_', '-');
	return name;
}

Records<O_BattleFront_Path> CampaignStep::Way() const
{
	const Records<O_BattleFront_Path> &route = RouteOf(*Front, Difficulty);
	// Follows the first successor of each node, whose number is its place in the route, until a
	// node has none. The route must not lead back into itself.
	Records<O_BattleFront_Path> way{route.at(0)};
	while(!way.back()->NextNumber.empty())
		way.push_back(route.at(size_t(way.back()->NextNumber[0])));
	return way;
}

// Tries 1, 2, 3 and so on until the rule accepts one, so some range has to satisfy it.
int CampaignStep::RangeAsked() const
{
	int range = 1;
	while(!StaticFunction::isRouteRange(Front->DifficultyRange.at(size_t(Difficulty)), range))
		range++;
	return range;
}

std::vector<CampaignStep> CampaignSteps(int difficulty)
{
	std::vector<CampaignStep> steps;
	for(const Ref<O_BattleFront> &front : std::span(Tables().BattleFrontList).subspan(1))
		steps.push_back({front, difficulty});
	return steps;
}

Career::Career(unsigned seed)
{
	// These records live only as long as the constructor. What is to outlast it is copied into the
	// milestones.
	PlayerRecords player = Beginner();
	const RecordsInForce inForce(Tables(), player);
	random::Seed(seed);
	FormFleet(player.ShipList);
	int built = 0;
	for(const CampaignStep &step : Ladder()) {
		int sorties = 0;
		// The first step finds no milestone and is noted with the beginner's ships and 0 sorties.
		// Each later one takes at least one sortie, even if the level is already high enough, so
		// that the stay in port happens.
		while(!m_Milestones.empty() && sorties < kMostSorties && (sorties == 0 || FleetLevel() < step.Level())) {
			WinSortie(m_Milestones.back().Step);
			if(sorties++ > 0)
				continue; // the fleet that she is training stays together
			built += BuildShips();
			MergeSisters();
			ChooseFleet(step.Level());
			PerfectFleet();
		}
		FleetPlan fleet;
		for(const Ref<PossessionShip> &ship : Sailing())
			fleet.push_back({ship->Index, ship->Level, ship->Completeness});
		m_Milestones.push_back({step, fleet, sorties, built, ResourceCount(kGold), StaticFunction::FleetTotalOperationRadius(0)});
	}
}

const Milestone &Career::AtLevel(int level) const
{
	const auto found = std::ranges::find_if(m_Milestones, [&](const Milestone &place) { return place.Step.Level() >= level; });
	return found == m_Milestones.end() ? m_Milestones.back() : *found;
}

// Steps that Ladder left out have no milestone of their own and fall back to the first place with
// their level.
const Milestone &Career::For(const CampaignStep &step) const
{
	for(const Milestone &place : m_Milestones)
		if(place.Step.Front == step.Front && place.Step.Difficulty == step.Difficulty)
			return place;
	return AtLevel(step.Level());
}

const Milestone &Career::Before(const CampaignStep &step) const
{
	if(step.Difficulty > 0)
		return For({step.Front, step.Difficulty - 1});
	// Doubling the milestone's level avoids halving an odd one. For level 15, places at 7 and 8
	// are both 1 off, and the earlier is taken.
	return *std::ranges::min_element(m_Milestones, {},
	                                 [&](const Milestone &place) { return std::abs(2 * place.Step.Level() - step.Level()); });
}
