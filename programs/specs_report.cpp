// specs_report [INDEX...]: shows how ships get their numbers. For one ship of each class, or for those named,
// every stat as the table has it, at full level, and after each layer of bonuses that changes anything; then
// all ships by battle score.

#include <cstdio>

#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "tools/sample_fleet.h"

namespace {

constexpr int kLevel = 100, kStars = 5;

// Cells are padded and cut to ten characters, so a long layer name can't push the columns apart.
void Row(const std::string &name, const std::vector<std::string> &cells)
{
	std::printf("  %-25s", name.c_str());
	for(const std::string &cell : cells)
		std::printf(" %10.10s", cell.c_str());
	std::printf("\n");
}

// One column a step: what the ship was after it, a dot where nothing changed.
void PrintSteps(const std::vector<std::string> &names, const std::vector<O_ShipSpecStatus> &steps)
{
	Row("", names);
	for(const StatBlock &block : O_ShipSpecStatus::Blocks())
		for(const Stat &stat : block.stats) {
			std::vector<std::string> cells;
			bool used = false;
			float last = 0;
			for(const O_ShipSpecStatus &step : steps) {
				float value = step.GetStatus(block.name, stat.key);
				// A stat that is zero in every step gets no row.
				used = used || value != 0;
				// The first cell always has its number, even 0. Steps of 0, 5, 5 and 7 print as 0,
				// 5, a dot and 7.
				cells.push_back(cells.empty() || value != last ? Format(value, "0.##") : ".");
				last = value;
			}
			if(used)
				Row(std::string(block.name) + "." + std::string(stat.key), cells);
		}
}

void PrintShip(SampleFleet &fleet, const O_ShipSpecStatus &type)
{
	auto owned = fleet.Fit(type.Index, kLevel);
	// The stars are set before SetGameData, and the completeness factor for the second column is
	// read after it; keep that order.
	owned->Completeness = kStars;
	O_CalculateShip ship;
	ship.SetGameData(0, 1);

	std::vector<std::string> names{"table", "lvl 100 *5"};
	std::vector<O_ShipSpecStatus> steps{type, type};
	steps[1].SetLevelCompletenessValue(kLevel, ship.m_CompletenessFactor);
	LayerOrigin origin;
	for(const O_CalculateShip::Layer &layer : O_CalculateShip::kLayers) {
		names.push_back(layer.name);
		// Each layer changes a copy of the last result, so bonuses pile up in the order of
		// kLayers, and names and steps stay equally long for the columns.
		steps.push_back(steps.back());
		ship.ApplyLayer(layer, steps.back(), origin);
	}
	std::printf("\n%s (%s, grade %d): battle score %d\n", type.Index.c_str(), type.Category.c_str(), type.Grade,
	            ship.m_BattleScore);
	PrintSteps(names, steps);
	for(const auto &squadron : ship.m_SquadronSpecStatus)
		std::printf("  squadron %s: survivability %d, damage %d / %d / %d\n", squadron->Index.c_str(),
		            squadron->Fuselage.Survivability, squadron->Fighter.Damage, squadron->TorpedoBomber.Damage,
		            squadron->DiveBomber.Damage);
}

// Ships as they come from the yard, at full level and completeness; at level 1 in brackets.
void PrintRanking(const GameTables &tables)
{
	std::vector<Ref<O_CalculateShip>> ships;
	for(const auto &type : tables.ShipSpecStatusList) {
		ships.push_back(std::make_shared<O_CalculateShip>());
		ships.back()->SetShipSpecOrigin(type->Index, kLevel, kStars);
	}
	// Stable, so ships with equal scores keep the order of the table.
	std::stable_sort(ships.begin(), ships.end(),
	                 [](const auto &a, const auto &b) { return a->m_BattleScore > b->m_BattleScore; });
	std::printf("\n%-28s %-4s %5s %12s %6s %6s %6s %6s %6s %6s\n", "By battle score", "", "grade", "score", "hull", "gun",
	            "speed", "torp", "air", "AA");
	for(const auto &ship : ships) {
		// A fresh calculator for level 1 with one star; it serves the bracketed score alone.
		O_CalculateShip young;
		const O_ShipSpecStatus &spec = *ship->m_ShipSpecStatus;
		young.SetShipSpecOrigin(spec.Index, 1, 1);
		std::printf("%-28s %-4s %5d %5d (%4d) %6d %6d %6d %6d %6d %6d\n", spec.Index.c_str(), spec.Category.c_str(), spec.Grade,
		            ship->m_BattleScore, young.m_BattleScore, ship->m_DurabilityScore, ship->m_GunScore, ship->m_SpeedScore,
		            ship->m_TorpedoScore, ship->m_AircraftScore, ship->m_AAScore);
	}
}

} // namespace

int main(int count, char **arguments)
{
	SampleFleet fleet;
	// These point into the fleet's tables, so the fleet has to outlive them.
	std::vector<const O_ShipSpecStatus *> shown;
	// Names are all looked up first, so one wrong name ends the program before anything is
	// printed.
	for(int i = 1; i < count; i++)
		if(const auto &type = FindIndex(fleet.tables.ShipSpecStatusList, arguments[i]))
			shown.push_back(type.get());
		else {
			std::fprintf(stderr, "specs_report: no ship is called %s\n", arguments[i]);
			return 1;
		}
	// Picks the highest grade of each category, in the place where the category first appears. The
	// comparison is strict: of grades 3, 5 and 5 the first 5 is kept.
	if(count == 1)
		for(const auto &type : fleet.tables.ShipSpecStatusList) {
			auto same = std::find_if(shown.begin(), shown.end(),
			                         [&](const auto *other) { return other->Category == type->Category; });
			if(same == shown.end())
				shown.push_back(type.get());
			else if(type->Grade > (*same)->Grade)
				*same = type.get();
		}
	for(const O_ShipSpecStatus *type : shown)
		PrintShip(fleet, *type);
	// The ranking covers the whole table, whichever ships were named.
	PrintRanking(fleet.tables);
	return 0;
}
