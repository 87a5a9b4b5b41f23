// Lets each class meet her equal and her counter, over many seeds, and prints how the first of the two fared:
// how often she won and how long it took, what the weapons hit, the carriers' share of her side's damage, and how many
// flights of fighters and bombers came home or were lost.
//
//     duels_report [LEVEL [SEEDS [OWN ENEMY]]]       OWN and ENEMY: models, "BB_us_Iowa DD_us_Fletcher"

#include <cstdio>

#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/manager_game.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/battle_log.h"
#include "battle/units/ship/unit_control_ship.h"
#include "tools/run/game_run.h"
#include "tools/run/skirmish.h"

namespace {

// Every battle of a duel adds to one Tally, and only Report divides the sums by the number of
// seeds. For each seed Report sets the random generator and calls Fight, which plays the battle
// frame by frame with a FlightWatch looking on. Hit points and battle logs are read once play has
// ended. The weapon counters and flights take in both sides, while the damage counts the own side
// alone.
struct Duel {
	std::string own, enemy;
};

const Duel kDuels[] = {
        {"BB_us_Colorado", "BB_us_Colorado"},    {"BB_us_Iowa", "BB_jp_Yamato"},       {"BB_us_New_York", "BB_jp_Fuso"},
        {"CL_us_Brooklyn", "CL_us_Brooklyn"},    {"CL_jp_Takao", "CL_de_Prinz_Eugen"}, {"CL_us_Omaha", "CL_jp_Sendai"},
        {"DD_us_Fletcher", "DD_us_Fletcher"},    {"DD_us_Farragut", "DD_jp_Mutsuki"},  {"BB_us_Colorado", "CL_jp_Tone"},
        {"CL_uk_Southampton", "DD_us_Fletcher"}, {"DD_jp_Kagero", "BB_us_Colorado"},   {"CV_us_Yorktown", "BB_jp_Nagato"},
        {"CV_us_Langley", "BB_jp_Fuso"},         {"CV_us_Yorktown", "CV_jp_Soryu"},    {"CV_us_Yorktown", "DD_jp_Kagero"},
        {"SS_us_Gato", "BB_jp_Kongo"},           {"DD_us_Benson", "SS_us_Gato"}};

struct Flights {
	int flown = 0, home = 0, lost = 0; // the others are still in the air at the end
};

struct Tally {
	int won = 0, lost = 0;
	double damage = 0, carriersDamage = 0; // of the own side
	Flights fighters, bombers;
	float seconds = 0;
	float ownLeft = 0, enemyLeft = 0; // shares of their hit points
	BattleLog_Counters log;

	void Add(const BattleLog &more)
	{
		using Log = BattleLog_Counters;
		for(int Log::*counter :
		    {&Log::MainGun_ShootCount, &Log::MainGun_HitCount, &Log::SecondaryGun_ShootCount, &Log::SecondaryGun_HitCount,
		     &Log::Torpedo_ShootCount, &Log::Torpedo_HitCount, &Log::DepthCharge_ShootCount, &Log::DepthCharge_HitCount,
		     &Log::Aircraft_TorpedoBomber_Damage, &Log::Aircraft_DiveBomber_Damage})
			log.*counter += more.*counter;
	}
};

// Each aircraft flies again and again, so its life is followed from frame to frame.
class FlightWatch {
public:
	explicit FlightWatch(Tally &tally) : m_Tally(tally) {}

	void Look(const Manager_Game &game)
	{
		for(const Ref<LegionAircraftSquadronInfo> &squadron : game.m_GroupSquadron)
			for(const UnitControl_Aircraft *aircraft : squadron->Member) {
				// An aircraft seen for the first time enters the map as not flying, so one that is
				// already live counts as a start. The reference lets the last line of the loop
				// store this frame's state for the next look.
				bool &flew = m_Flying[aircraft];
				Flights &flights = squadron->Type == MainCategory::F ? m_Tally.fighters : m_Tally.bombers;
				// Only the change from not live to live counts: an aircraft that stays up for 300
				// frames adds one, and one that goes up twice adds two.
				flights.flown += !flew && aircraft->m_Live;
				if(flew && !aircraft->m_Live)
					(aircraft->m_Surviverity > 0 ? flights.home : flights.lost)++;
				flew = aircraft->m_Live;
			}
	}

private:
	Tally &m_Tally;
	// Keyed by address, so a watch must not outlast its battle.
	std::map<const UnitControl_Aircraft *, bool> m_Flying;
};

// Hit points are summed before dividing, so big ships weigh more: 300 of 400 and 0 of 100 give
// 0.6, not 0.375. The side needs at least one unit, as its full strength is the divisor.
float ShareLeft(const Manager_Game &game, Legion legion)
{
	float left = 0, full = 0;
	for(const Ref<UnitControl> &unit : game.m_StageLevelUnit)
		if(unit->m_Legion == legion) {
			left += float(unit->Survivability);
			full += float(unit->SurvivabilityMax);
		}
	return left / full;
}

void Fight(const Duel &duel, int level, Tally &tally)
{
	Manager_Game &game = Skirmish(level, {"own 0 -230 0 " + duel.own, "enemy 0 200 180 " + duel.enemy}).Open();
	const float start = GameTime();
	// The watch is made in the loop's header and so starts empty for each battle. It looks before
	// each frame, which catches aircraft that are live from the outset.
	for(FlightWatch watch(tally); game.m_GameSequence == SequenceType::Play; World::Get().Frame())
		watch.Look(game);
	tally.seconds += GameTime() - start;
	// A win needs every enemy unit at exactly zero. A battle that ends with both sides afloat is
	// neither won nor lost, so the two counts may add up to less than the seeds.
	tally.won += ShareLeft(game, Legion::Enemy) == 0;
	tally.lost += ShareLeft(game, Legion::Ally) == 0;
	tally.ownLeft += ShareLeft(game, Legion::Ally);
	tally.enemyLeft += ShareLeft(game, Legion::Enemy);
	for(const Ref<UnitControl> &unit : game.m_StageLevelUnit)
		if(const BattleLog *log = unit->GetBattleLog()) {
			tally.Add(*log);
			const int damage = unit->m_Legion == Legion::Ally ? log->GetTotalDamage() : 0;
			tally.damage += damage;
			tally.carriersDamage += unit->m_MainCategory == MainCategory::CV ? damage : 0;
		}
}

void Report(const Duel &duel, int level, int seeds)
{
	Tally tally;
	for(int seed = 1; seed <= seeds; seed++) {
		// Each duel runs through the same seeds from 1 upwards.
		random::Seed(unsigned(seed));
		Fight(duel, level, tally);
	}
	const BattleLog_Counters &log = tally.log;
	// A double, so that dividing the integer counters by it keeps the fraction.
	const double battles = seeds;
	std::printf("%-16s %-18s won %2d lost %2d in %3.0f s, left %3.0f%% : %3.0f%%", duel.own.c_str(), duel.enemy.c_str(),
	            tally.won, tally.lost, tally.seconds / battles, 100 * tally.ownLeft / battles, 100 * tally.enemyLeft / battles);
	// The rate is taken over all battles together, the shots per battle: 30 hits from 120 shots in
	// 10 battles print as 25% of 12. Weapons that never fired are left out, which also keeps zero
	// from the divisor.
	auto printHits = [&](const char *weapon, int hits, int shots) {
		if(shots > 0)
			std::printf("  %s %.0f%% of %.0f", weapon, 100.0 * hits / shots, shots / battles);
	};
	printHits("shells", log.MainGun_HitCount, log.MainGun_ShootCount);
	printHits("secondaries", log.SecondaryGun_HitCount, log.SecondaryGun_ShootCount);
	printHits("torpedoes", log.Torpedo_HitCount, log.Torpedo_ShootCount);
	printHits("charges", log.DepthCharge_HitCount, log.DepthCharge_ShootCount);
	// Bombers may have flown without any damage to the own side's credit, hence the divisor of at
	// least 1.
	if(tally.bombers.flown > 0)
		std::printf("  carriers %.0f%% of the damage, torpedoes %.0f, bombs %.0f",
		            100 * tally.carriersDamage / std::max(tally.damage, 1.0), log.Aircraft_TorpedoBomber_Damage / battles,
		            log.Aircraft_DiveBomber_Damage / battles);
	// Unlike the shots, these are totals over all seeds.
	auto printFlights = [](const char *kind, const Flights &flights) {
		if(flights.flown > 0)
			std::printf("  of %d %s %d came home, %d were lost", flights.flown, kind, flights.home, flights.lost);
	};
	printFlights("fighters", tally.fighters);
	printFlights("bombers", tally.bombers);
	std::printf("\n");
}

} // namespace

int main(int count, char **arguments)
{
	const int level = count > 1 ? std::atoi(arguments[1]) : 50;
	const int seeds = count > 2 ? std::atoi(arguments[2]) : 10;
	// atoi gives 0 for a word that is no number, so the lower bounds reject that too. A count of 4
	// means OWN without ENEMY.
	if(level < 1 || seeds < 1 || count == 4 || count > 5) {
		std::fprintf(stderr, "duels_report [LEVEL [SEEDS [OWN ENEMY]]]\n");
		return 2;
	}
	try {
		JourneyRuns run;
		run.Start({{"account", "captain"}, {"scene", "Managers"}});
		if(count == 5)
			Report({arguments[3], arguments[4]}, level, seeds);
		else
			for(const Duel &duel : kDuels)
				Report(duel, level, seeds);
	} catch(const std::exception &error) {
		std::fprintf(stderr, "%s\n", error.what());
		return 1;
	}
	// Errors that were logged without an exception also make the run fail.
	return ErrorCount() == 0 ? 0 : 1;
}
