// How what the player owns grows: ships by level, crews and commanders by proficiency.

#include "core/records/owned.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "engine/data/json.h"
#include "rules/common_writes.h"
#include "specs/calculate_ship.h"

namespace {

constexpr int kTopLevel = 100, kTopProficiency = 100;
constexpr int kFirstProficiency = 9; // where the experience table starts
constexpr int kCommanderFactor = 5;  // commanders need that many times a crew's experience

void Count(const std::string &counter) { Player().AnalyticsStatus[counter]++; }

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

// Turns experience into points of proficiency. `who` is "Crew" or "Commander".
void GainProficiency(int &proficiency, int &experience, int factor, const std::string &who)
{
	while(proficiency != kTopProficiency) {
		int step = factor * Nearest(Tables().ExpTable.Crew, proficiency - kFirstProficiency);
		if(step <= 0 || experience < step)
			return;
		experience -= step;
		proficiency++;
		Count(who + "LevelUpCount");
		if(proficiency % 20 == 0 && proficiency <= kTopProficiency)
			Count("Achieve" + who + "Proficiency(" + std::to_string(proficiency) + ")");
	}
}

} // namespace

// --- Ships

PossessionShip::PossessionShip(const std::string &id, const std::string &index, int level)
    : InstanceId(id), Index(index), isLock(random::Range(-1, 1) == 0), Level(level), Experience(random::Range(0, 10000)),
      Completeness(1), EquipList(4), CrewList(2), ModernizationList(5), EquipCamouflage("Default")
{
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
	for(const auto &calculated : Player().CalculateShipList)
		if(calculated && calculated->m_PossessionShip.get() == this)
			return calculated->SetData(calculated->m_PossessionShip);
}

int PossessionShip::LevelUpCheck() { return std::exchange(levelDelta, 0); }
int PossessionShip::ExpUpCheck() { return std::exchange(expDelta, 0); }

void PossessionShip::HullStressRefresh(float delta) { HullStress = std::clamp(HullStress + delta, 0.f, 100.f); }

float PossessionShip::HullStressDebuff() const { return std::isnan(HullStress) ? 1 : 1 + HullStress * -0.2f / 100; }

// --- Crews and commanders

PossessionCrew::PossessionCrew(const std::string &index, const std::string &instanceid)
    : InstanceId(instanceid), Index(index), EquipShipID("0")
{
	// The first of its kind is kept safe.
	isLock = !FindIndex(Player().CollectionData.CrewCollection, index);
	Proficiency = Nearest(Tables().BuildingStatus.AcademyStatus.BaseProficiency, Player().BuildingData.AcademyData.Level);
}

void PossessionCrew::ProficiencyUp(int gainExp)
{
	lastProficiency = Proficiency;
	lastExp = Experience;
	Experience += gainExp;
	GainProficiency(Proficiency, Experience, 1, "Crew");
	if(Proficiency == kTopProficiency)
		Experience = 0;
}

void CommanderData::ProficiencyUp(int gainExp)
{
	lastProficiency = Proficiency;
	lastExp = Experience;
	Experience += gainExp; // kept at the top, where a crew's is dropped
	GainProficiency(Proficiency, Experience, kCommanderFactor, "Commander");
}

// --- Fleets, and what the loading screen told

bool FleetData::EmptyCheck()
{
	for(const std::string &id : ShipList) {
		checkShip = FindInstance(Player().ShipList, id);
		if(checkShip)
			return false;
	}
	return true;
}

void ToolTipStatus::OpenCheck(int openCount, int tooltipNum)
{
	OpenNumber = std::max(OpenNumber, openCount);
	ViewCount.resize(std::max(ViewCount.size(), size_t(OpenNumber)));
	ViewCount[size_t(tooltipNum)]++;
	QueueWrite(kToolTipWrite, {{"ToolTipStatus", ToJson(*this)}});
}
