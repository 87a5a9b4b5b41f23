/*
 * Turns stage numbers, a front's difficulty and a fleet's layout into what the sortie pages show,
 * with each ship's badge found by her slot number.
 */
#include "modes/sortie/sortie_parts.h"

#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "engine/data/format.h"
#include "engine/ui/graphic.h"
#include "lobby/equipment/cards.h"
#include "rules/formation.h"
#include "specs/calculate_ship.h"
#include "specs/ship_list.h"
#include "specs/ship_spec.h"

namespace {

constexpr float kCell = 32, kBadgeHeight = 30;

} // namespace

std::string SpacedName(CampaignStage stage) { return Format(stage.Chapter + 1) + " - " + Format(stage.Stage + 1); }

std::string EnemyLevel(const O_BattleFront &front, int difficulty)
{
	return LevelText(front.DifficultyLevel.at(size_t(difficulty)));
}

void ShowFormation(const Obj &grid, const FleetData &fleet)
{
	const FleetLineup lineup = FleetLineup::Of(fleet);
	for(size_t slot = 0; slot < fleet.ShipList.size(); slot++) {
		const Obj badge = grid->Find("Ship_" + Numbered(int(slot)));
		const Ref<O_CalculateShip> ship = CalculationOf(fleet.ShipList[slot]);
		// Set for every slot, so a badge left over from another fleet is hidden when its slot has
		// no ship.
		badge->SetActive(ship != nullptr);
		if(!ship)
			continue;
		// Half a cell leads to the cell's middle, and y is negated because rows count downwards:
		// column 2, row 1 becomes (2.5, -1.5), which the scaling by 32 turns into (80, -48).
		const Vec2 cell(float(fleet.ShipPosition_X.at(slot)) + 0.5f, -float(fleet.ShipPosition_Y.at(slot)) - 0.5f);
		badge->Layout()->SetAnchoredPosition(cell * kCell);
		badge->Find("Image_BG")->Layout()->SetSize({float(lineup.Length(int(slot))) * kCell, kBadgeHeight});
		SetPicture(badge, "Image_BG/Image_Type", "ui_general", ship->m_ShipSpecStatus->GetCategoryIcon());
	}
}
