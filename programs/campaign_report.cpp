// Fights the campaign and the other modes without a screen, over several seeds, and prints how often a fleet wins and
// how long it takes. It is the thing to run after a change to fronts.json, modes.json or tools/tables/units.cpp.
//
//     campaign_report [SECTION...] [STAGE...] [seeds=8] [fps=30]
//
// Each seed is another player of tools/run/career.h. A stage is "2-5", a chapter "2-"; several reports can run side by
// side. The sections:
//
//     career                   what she owns at each stage, and how many sorties it took her
//     normal hard impossible   sorties of the fleet that she has at the stage's level
//     weaker                   with these, also of the one that she had at half of it, or on the difficulty below
//     halved                   with normal, also of the same ships at half their levels
//     finest                   with impossible, also of the best ships that there are
//     on-the-way               with these, in place of the sorties: how often she wins with other levels in the battles
//                              before the last, to choose OnTheWay of fronts.json by
//     classes                  fleets of one class against each other and mixed ones, at the levels 20, 60
//                              and 100; name one for less
//     bermuda escorts exercises

#include <cstdio>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/journey/journey.h"
#include "specs/ship_spec.h"
#include "tools/run/game_run.h"
#include "tools/run/sea_trial.h"
#include "tools/run/skirmish.h"

namespace {

constexpr const char *kSections[] = {"career", "normal",  "hard",    "impossible", "weaker",   "halved",
                                     "finest", "classes", "bermuda", "escorts",    "exercises"};
constexpr const char *kSearch = "on-the-way"; // only by name

struct Request {
	std::vector<std::string> Sections, Stages;
	int Seeds = 8, Fps = 30;

	bool Wants(std::string_view section) const { return Sections.empty() || std::ranges::count(Sections, section); }
	// "2-" stands for a whole chapter.
	bool WantsStage(const std::string &name) const
	{
		auto isMeant = [&](const std::string &stage) { return stage.ends_with('-') ? name.starts_with(stage) : name == stage; };
		return Stages.empty() || std::ranges::any_of(Stages, isMeant);
	}
	// False for a word that makes no sense.
	bool Take(const std::string &word)
	{
		if(std::isdigit(word[0]))
			Stages.push_back(word);
		else if(std::ranges::count(kSections, word) || word == kSearch)
			Sections.push_back(word);
		else if(std::sscanf(word.c_str(), "seeds=%d", &Seeds) != 1 && std::sscanf(word.c_str(), "fps=%d", &Fps) != 1)
			return false;
		return Seeds > 0 && Fps > 0;
	}
};

void Print(const TrialTally &tally)
{
	const double battles = tally.Battles;
	std::printf("  won %3.0f%% (battles %3.0f%%), left %3.0f%%, %.1f sunk a battle, %3.0f s", 100.0 * tally.Rate(),
	            100 * tally.Victories / battles, 100.0 * tally.Left / tally.Tries, tally.ShipsLost / battles,
	            tally.Seconds / battles);
}

void PrintLengths(const TrialTally &tally)
{
	std::printf(" (of %d: %d brief, %d long, %d out of time)", tally.Battles, tally.Brief, tally.Long, tally.TimedOut);
}

void EndLine()
{
	std::printf("\n");
	std::fflush(stdout);
}

class Report {
public:
	explicit Report(const Request &request) : m_Request(request)
	{
		for(int seed = 1; seed <= request.Seeds; seed++)
			m_Careers.emplace_back(unsigned(seed));
	}

	void Careers() const
	{
		for(size_t number = 0; number < m_Careers[0].Milestones().size(); number++) {
			double sorties = 0, built = 0, gold = 0, ships = 0, battleships = 0, levels = 0, grades = 0, stars = 0;
			for(const Career &career : m_Careers) {
				const Milestone &place = career.Milestones()[number];
				sorties += place.Sorties;
				built += place.ShipsBuilt;
				gold += place.Gold;
				for(const FleetShip &ship : place.Fleet) {
					const O_ShipSpecStatus &spec = *FindIndex(Tables().ShipSpecStatusList, ship.Index);
					ships++;
					battleships += spec.Category == "BB";
					levels += ship.Level;
					grades += spec.Grade;
					stars += ship.Completeness;
				}
			}
			const double players = double(m_Careers.size());
			PrintName(m_Careers[0].Milestones()[number].Step);
			std::printf("  after %.1f sorties: %.1f ships, %.1f of them battleships, level %.1f, grade %.1f, %.1f stars; %.0f "
			            "built, %.0f gold",
			            sorties / players, ships / players, battleships / players, levels / ships, grades / ships, stars / ships,
			            built / players, gold / players);
			EndLine();
		}
	}

	void Sorties(int difficulty) const
	{
		for(const CampaignStep &step : CampaignSteps(difficulty)) {
			if(!m_Request.WantsStage(step.Name()))
				continue;
			const TrialTally own = OverSeeds([&](const Career &career) { return TrySortie(career.For(step).Fleet, step); });
			PrintName(step);
			Print(own);
			PrintLengths(own);
			if(m_Request.Wants("weaker")) {
				std::printf(" | weaker");
				Print(OverSeeds([&](const Career &career) { return TrySortie(career.Before(step).Fleet, step); }));
			}
			if(m_Request.Wants("halved") && difficulty == int(DifficultyType::Normal)) {
				std::printf(" | halved");
				Print(OverSeeds([&](const Career &career) { return TrySortie(AtHalfItsLevel(career.For(step).Fleet), step); }));
			}
			if(m_Request.Wants("finest") && difficulty == int(DifficultyType::Impossible)) {
				std::printf(" | finest");
				Print(OverSeeds([&](const Career &) { return TrySortie(FinestFleet(step.Level()), step); }));
			}
			EndLine();
		}
	}

	void OnTheWay(int difficulty) const
	{
		for(const CampaignStep &step : CampaignSteps(difficulty)) {
			if(!m_Request.WantsStage(step.Name()))
				continue;
			PrintName(step);
			for(int difference : {-24, -16, -8, 0, 8}) {
				for(const Ref<O_BattleFront_Path> &node : step.Way())
					if(!node->Level.empty() && node->Type != "Destination")
						FindIndex(Tables().StageLevelStatusList, node->Level)->Level = std::max(step.Level() + difference, 1);
				const TrialTally own = OverSeeds([&](const Career &career) { return TrySortie(career.For(step).Fleet, step); });
				std::printf("  %+d: %.0f%%", difference, 100 * own.Rate());
			}
			EndLine();
		}
	}

	void Classes() const
	{
		const char *const fleets[] = {"BB BB BB BB BB BB", "CL CL CL CL CL CL", "DD DD DD DD DD DD",
		                              "BB BB CL CL DD DD", "BB BB BB BB DD DD", "BB BB BB CL CL DD CV"};
		constexpr size_t kOfOneClass = 3;
		for(auto [level, grade] : {std::pair(20, 2), {60, 3}, {100, 5}})
			for(size_t own = 0; own < kOfOneClass && m_Request.WantsStage(std::to_string(level)); own++)
				for(const char *enemy : std::span(fleets).subspan(own + 1)) {
					std::printf("level %3d  %s against %-20s", level, fleets[own], enemy);
					Print(OverSeeds([&](const Career &) { return TryMeeting(fleets[own], enemy, level, grade); }));
					EndLine();
				}
	}

	void Bermuda() const
	{
		constexpr int kMostBattles = 20;
		for(const Ref<O_BattleDaily> &depth : Tables().BattleBermudaList) {
			const TrialTally runs = OverSeeds([&](const Career &career) {
				return TryBermuda(career.AtLevel(depth->EnemyLevel).Fleet, depth, kMostBattles);
			});
			std::printf("%s level %2d  %d runs: %d won their first battle, %d were beaten, after %.1f victories on average",
			            depth->Index.c_str(), depth->EnemyLevel, runs.Tries, runs.Successes, runs.Battles - runs.Victories,
			            double(runs.Victories) / runs.Tries);
			EndLine();
		}
	}

	void Escorts() const
	{
		for(const Ref<O_BattleEscort> &escort : Tables().BattleEscortList) {
			std::printf("%s level %2d", escort->Index.c_str(), escort->EnemyLevel);
			Print(OverSeeds([&](const Career &career) { return TryEscort(career.AtLevel(escort->EnemyLevel).Fleet, escort); }));
			std::printf(" | half of its ships");
			Print(OverSeeds([&](const Career &career) {
				return TryEscort(LighterHalf(career.AtLevel(escort->EnemyLevel).Fleet), escort);
			}));
			EndLine();
		}
	}

	void Exercises() const
	{
		for(const Ref<O_BattleDaily> &exercise : Tables().BattleDailyList)
			for(int level : {5, 35, 75}) {
				std::printf("%s level %2d", exercise->Index.c_str(), level);
				for(bool isLed : {false, true}) {
					const ExercisePay pay = OverSeeds(
					        [&](const Career &career) { return TryExercise(career.AtLevel(level).Fleet, exercise, isLed); });
					const double seeds = m_Request.Seeds;
					std::printf("  %s %6.0f + %4.0f", isLed ? "led" : "left alone", pay.Basic / seeds, pay.Bonus / seeds);
				}
				EndLine();
			}
	}

private:
	static void PrintName(const CampaignStep &step)
	{
		std::printf("%-4s %-10s level %3d", step.Name().c_str(), EnumName(DifficultyType(step.Difficulty)), step.Level());
	}

	template<class Try, class Sum = std::invoke_result_t<Try, const Career &>>
	Sum OverSeeds(Try attempt) const
	{
		Sum sum;
		for(unsigned seed = 1; const Career &career : m_Careers) {
			random::Seed(seed++);
			sum += attempt(career);
		}
		return sum;
	}

	const Request &m_Request;
	std::vector<Career> m_Careers;
};

void Run(const Request &request)
{
	JourneyRuns run;
	run.Start({{"account", "captain"}, {"scene", "Managers"}});
	AwaitSignIn();
	SetTrialFrame(1.0 / request.Fps);
	const Report report(request);
	if(request.Wants("career"))
		report.Careers();
	for(int difficulty = 0; const char *section : {"normal", "hard", "impossible"}) {
		if(request.Wants(section))
			std::ranges::count(request.Sections, kSearch) ? report.OnTheWay(difficulty) : report.Sorties(difficulty);
		difficulty++;
	}
	if(request.Wants("classes"))
		report.Classes();
	if(request.Wants("bermuda"))
		report.Bermuda();
	if(request.Wants("escorts"))
		report.Escorts();
	if(request.Wants("exercises"))
		report.Exercises();
}

} // namespace

int main(int count, char **arguments)
{
	Request request;
	for(int number = 1; number < count; number++)
		if(!request.Take(arguments[number])) {
			std::fprintf(stderr, "campaign_report [SECTION...] [STAGE...] [seeds=8] [fps=30]\nsections:");
			for(const char *section : kSections)
				std::fprintf(stderr, " %s", section);
			std::fprintf(stderr, "\n");
			return 2;
		}
	try {
		Run(request);
	} catch(const std::exception &error) {
		std::fprintf(stderr, "%s\n", error.what());
		return 1;
	}
	return ErrorCount() == 0 ? 0 : 1;
}
