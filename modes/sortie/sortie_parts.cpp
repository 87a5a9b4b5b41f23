#include "modes/sortie/sortie_parts.h"

#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "engine/ui/graphic.h"
#include "specs/calculate_ship.h"
#include "specs/ship_list.h"
#include "specs/ship_spec.h"

namespace {

constexpr float kCell = 32, kBadgeHeight = 30;

float CellsOf(const std::string &category) { return category == "CV" ? 5 : category == "BB" ? 4 : category == "DD" ? 2 : 3; }

} // namespace

std::string SpacedName(CampaignStage stage) { return Format(stage.Chapter + 1) + " - " + Format(stage.Stage + 1); }

std::string EnemyLevel(const O_BattleFront &front, int difficulty)
{
	return "Lv. " + Format(front.DifficultyLevel.at(size_t(difficulty)), "n0");
}

void ShowMaterialIcon(const Obj &row, std::string_view material)
{
	if(const Ref<MaterialStatus> &status = FindIndex(Tables().MaterialStatusList, material))
		SetPicture(row, "Image_Icon", "ui_material", status->ImageResource);
}

void ShowReward(const Obj &row, std::string_view material, std::string amount)
{
	ShowMaterialIcon(row, material);
	SetText(row, "Text", std::move(amount));
}

void ShowFormation(const Obj &grid, const FleetData &fleet)
{
	for(size_t slot = 0; slot < fleet.ShipList.size(); slot++) {
		const Obj badge = grid->Find("Ship_" + Numbered(int(slot)));
		const Ref<O_CalculateShip> ship = CalculationOf(fleet.ShipList[slot]);
		badge->SetActive(ship != nullptr);
		if(!ship)
			continue;
		const Vec2 cell(float(fleet.ShipPosition_X.at(slot)) + 0.5f, -float(fleet.ShipPosition_Y.at(slot)) - 0.5f);
		badge->Layout()->SetAnchoredPosition(cell * kCell);
		badge->Find("Image_BG")->Layout()->SetSize({CellsOf(ship->m_ShipSpecStatus->Category) * kCell, kBadgeHeight});
		SetPicture(badge, "Image_BG/Image_Type", "ui_general", ship->m_ShipSpecStatus->GetCategoryIcon());
	}
}

// The lines between the markers of a route, which are its object's children: the main way whole, a shortcut dashed.
class RouteLines : public Component {
public:
	std::vector<int> main, shortcut; // the markers that each passes
	float width = 4;

	void OnCreated() override
	{
		constexpr Color kShade{0.03f, 0.07f, 0.12f, 0.55f}, kMain{0.92f, 0.96f, 1, 1}, kShortcut{0.94f, 0.71f, 0.29f, 1};
		AddWay(main, width * 2.2f, kShade, false);
		AddWay(main, width, kMain, false);
		AddWay(shortcut, width, kShortcut, true);
		Get<MeshGraphic>()->SetMesh(std::move(m_Points), std::move(m_Triangles), std::move(m_Colors));
	}

private:
	void AddWay(const std::vector<int> &markers, float thickness, Color color, bool isDashed)
	{
		for(size_t i = 1; i < markers.size(); i++) {
			const Vec2 from = Find(Numbered(markers[i - 1]))->GetLocalPosition();
			const Vec2 leg = Vec2(Find(Numbered(markers[i]))->GetLocalPosition()) - from;
			const int pieces = isDashed ? int(glm::length(leg) / (3 * thickness)) | 1 : 1;
			const Vec2 piece = leg / float(pieces);
			for(int dash = 0; dash < pieces; dash += 2)
				AddStroke(from + piece * float(dash), piece, thickness, color);
		}
	}

	// Its sides fade out, so that a slanting line has no steps.
	void AddStroke(Vec2 from, Vec2 along, float thickness, Color color)
	{
		const Vec2 across = glm::normalize(Vec2(-along.y, along.x)) * thickness;
		const int first = int(m_Points.size());
		for(float side : {-0.7f, -0.35f, 0.35f, 0.7f}) {
			m_Points.insert(m_Points.end(), {from + across * side, from + along + across * side});
			m_Colors.insert(m_Colors.end(), 2, std::abs(side) < 0.5f ? color : color.WithAlpha(0));
		}
		for(int corner = first; corner < first + 6; corner += 2)
			m_Triangles.insert(m_Triangles.end(), {corner, corner + 1, corner + 3, corner, corner + 3, corner + 2});
	}

	std::vector<Vec2> m_Points;
	std::vector<int> m_Triangles;
	std::vector<Color> m_Colors;
};

COMPONENT(RouteLines, main, shortcut, width)
