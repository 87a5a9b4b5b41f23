// How what the player owns grows: ships by level, crews and commanders by proficiency.

#include "core/records/owned.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "specs/calculate_ship.h"
#include "specs/experience.h"
#include "specs/ship_spec.h"

namespace {

constexpr int kTopLevel = 100;

void Count(const std::string &counter) { Player().AnalyticsStatus[counter]++; }

// Called once for each level gained, not once for each gain, so no ten is jumped over. A BB that
// reaches 100 raises three counters, at 90 two and at 91 one.
void CountShipLevel(const PossessionShip &ship)
{
	Count("ShipLevelUpCount");
	if(ship.Level % 10 != 0 || ship.Level > kTopLevel)
		return;
	Count("AchieveShipLevel(" + std::to_string(ship.Level) + ")");
	if(ship.Level != kTopLevel)
		return;
	if(ship.Category == "BB")
		Count("AchieveShipBattleshipLevel(100)");
	else if(ship.Category == "CL")
		Count("AchieveShipCruiserLevel(100)");
	else if(ship.Category == "DD")
		Count("AchieveShipDestroyerLevel(100)");
}

int PointPrice(int proficiency)
{
	constexpr int kFirstProficiency = 9; // where the table starts
	// The price is that of the next point: a learner at 30 finds what leads to 31 in entry 21.
	return Nearest(Tables().ExpTable.Crew, proficiency - kFirstProficiency);
}

// Turns experience into points of proficiency. `who` is "Crew" or "Commander".
template<class Learner>
void Learn(Learner &learner, int gainExp, const std::string &who)
{
	// The state before the gain is kept here, as the loop changes both numbers.
	learner.lastProficiency = learner.Proficiency;
	learner.lastExp = learner.Experience;
	learner.Experience += gainExp;
	// One gain can bring several points. With prices of 100 and 150, a gain of 300 from nothing
	// gives two and leaves 50. A price of 0 or less ends the loop, or points would come for free.
	while(learner.Proficiency != kTopProficiency) {
		const int needed = ExperienceNeeded(learner);
		if(needed <= 0 || learner.Experience < needed)
			return;
		learner.Experience -= needed;
		const int reached = ++learner.Proficiency;
		Count(who + "LevelUpCount");
		if(reached % 20 == 0 && reached <= kTopProficiency)
			Count("Achieve" + who + "Proficiency(" + std::to_string(reached) + ")");
	}
}

} // namespace

// --- Ships

PossessionShip::PossessionShip(const std::string &id, const std::string &index, int level)
    : InstanceId(id), Index(index), isLock(random::Range(-1, 1) == 0), Level(level), Experience(random::Range(0, 10000)),
      Completeness(1), EquipList(4), CrewList(2), ModernizationList(5), EquipCamouflage("Default")
{
	// An index that the catalogue doesn't know leaves category and grade unset; the ship is made
	// all the same.
	if(const auto &spec = FindIndex(Tables().ShipSpecStatusList, index)) {
		Category = spec->Category;
		Grade = spec->Grade;
	}
	std::vector<const TacticsStatus *> tactics;
	for(const auto &tactic : Tables().TacticsStatusList)
		if(tactic && tactic->Category == "Warship")
			tactics.push_back(tactic.get());
	if(tactics.empty())
		return;
	// This is the ship's own copy of the row, so the other distance for CV and AF below leaves the
	// table as it is.
	CustomTactics = *tactics[size_t(random::Range(0, int(tactics.size())))];
	Tactics = CustomTactics.Index;
	if(Category == "CV" || Category == "AF")
		CustomTactics.Distance = "Distance5";
}

void PossessionShip::LevelUp(int gainExp)
{
	levelDelta = 0;
	expDelta = gainExp;
	Experience += gainExp;
	while(Level != kTopLevel) {
		// Ships use the level itself as the index, with no offset as for crews: the step from 5 to
		// 6 stands in entry 5.
		int step = Nearest(Tables().ExpTable.Ship, Level);
		if(step <= 0 || Experience < step)
			break;
		Experience -= step;
		Level++;
		levelDelta++;
		CountShipLevel(*this);
	}
	if(Level == kTopLevel)
		Experience = 0;
	if(levelDelta == 0)
		return;
	// The ship is matched by address, not by id, and the search ends at the first match. Its
	// numbers are set up again only after a level was gained, since experience alone returns
	// above.
	for(const auto &calculated : Player().CalculateShipList)
		if(calculated && calculated->m_PossessionShip.get() == this)
			return calculated->SetData(calculated->m_PossessionShip);
}

// Reading clears the number, so each gain is told once. Another LevelUp before that replaces it
// and does not add to it.
int PossessionShip::LevelUpCheck() { return std::exchange(levelDelta, 0); }
int PossessionShip::ExpUpCheck() { return std::exchange(expDelta, 0); }

void PossessionShip::HullStressRefresh(float delta) { HullStress = std::clamp(HullStress + delta, 0.f, 100.f); }

// A factor from 1 without strain to 0.8 at full strain: a HullStress of 50 gives 1 - 0.1 = 0.9. A
// value that is not a number counts as no strain.
float PossessionShip::HullStressDebuff() const { return std::isnan(HullStress) ? 1 : 1 + HullStress * -0.2f / 100; }

// --- Crews and commanders

PossessionCrew::PossessionCrew(const std::string &index, const std::string &instanceid)
    : InstanceId(instanceid), Index(index), EquipShipID("0")
{
	// The first of its kind is kept safe.
	isLock = !FindIndex(Player().CollectionData.CrewCollection, index);
	Proficiency = Nearest(Tables().BuildingStatus.AcademyStatus.BaseProficiency, Player().BuildingData.AcademyData.Level);
}

int ExperienceNeeded(const PossessionCrew &crew) { return PointPrice(crew.Proficiency); }

// Each point costs a commander five times what it costs a crew at the same proficiency.
int ExperienceNeeded(const CommanderData &commander)
{
	constexpr int kCommanderFactor = 5;
	return kCommanderFactor * PointPrice(commander.Proficiency);
}

void PossessionCrew::ProficiencyUp(int gainExp)
{
	Learn(*this, gainExp, "Crew");
	if(Proficiency == kTopProficiency)
		Experience = 0;
}

// What is left over at the top is kept, where a crew's is dropped.
void CommanderData::ProficiencyUp(int gainExp) { Learn(*this, gainExp, "Commander"); }

// --- Fleets, and the tips that were seen

bool FleetData::EmptyCheck()
{
	// A ship counts only if it is owned and in the catalogue. checkShip is left at the ship that
	// ended the search, or at the last lookup if none did; an empty list counts as empty.
	for(const std::string &id : ShipList) {
		checkShip = FindInstance(Player().ShipList, id);
		if(checkShip && FindIndex(Tables().ShipSpecStatusList, checkShip->Index))
			return false;
	}
	return true;
}

void ToolTipStatus::OpenCheck(int openCount, int tooltipNum)
{
	// Neither number shrinks: after 5, a call with 3 keeps five counters. tooltipNum counts from 0
	// and must stay below the largest openCount so far.
	OpenNumber = std::max(OpenNumber, openCount);
	ViewCount.resize(std::max(ViewCount.size(), size_t(OpenNumber)));
	ViewCount[size_t(tooltipNum)]++;
}
