/*
 * Turns the text map of a board into a level to play, or into a small drawing of it. FindBoard
 * fetches a plan by name; both builders walk its letters with ForEachCell and place things by
 * PlaceOfCell. BuildLevel lays the painted chart, fills in the objective and makes a cell for each
 * letter, with a unit where the plan has one. DrawBoard puts signs for the same letters over a
 * chart scaled to its frame. Boards and forces are read on first use and kept.
 */
#include "modes/fortress/level.h"

#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/draw/renderer.h"
#include "engine/tree/tree.h"
#include "engine/ui/graphic.h"
#include "modes/fortress/chart.h"
#include "modes/fortress/fortress_hud.h"
#include "modes/fortress/manager_fortress.h"

namespace {

struct Force {
	std::string Name;
	std::vector<std::vector<std::string>> Ships; // by difficulty
};

} // namespace

using Hexmarch::AI_Type, Hexmarch::BoardPlan;
RECORD_ENUM(AI_Type, Wait, Move, Action, Patrol, Roaming, Battle)
RECORD(BoardPlan::Placed, Mark, Type, Player, AI, Force, IsObjective, MovementPoints)
RECORD(BoardPlan, Name, Map, Units, Objective, HireType, HireCount)
RECORD(Force, Name, Ships)

namespace Hexmarch {
namespace {

constexpr float kChartDetail = 22; // pixels to a length of the map: as the camera sees it on 720 lines

template<class Visit>
void ForEachCell(const BoardPlan &plan, Visit visit)
{
	for(size_t row = 0; row < plan.Map.size(); row++)
		for(size_t column = 0; column < plan.Map[row].size(); column++)
			visit(glm::ivec2(column, row), plan.Map[row][column]);
}

HexType GroundAt(const BoardPlan &plan, glm::ivec2 coord, char mark)
{
	bool isByLand = false;
	ForEachCell(plan, [&](glm::ivec2 other, char otherMark) {
		// Centres closer than a hexagon's width are those of the cell itself and its direct
		// neighbours: for a regular hexagon of width 1 the neighbours lie 0.87 away, the next
		// cells at least 1.5.
		isByLand |=
		        glm::distance(PlaceOfCell(coord), PlaceOfCell(other)) < MyOtherHexagon::dimensions.x && plan.IsLand(otherMark);
	});
	return plan.IsLand(mark) ? HexType::Land : isByLand ? HexType::Coast : HexType::Sea;
}

bool IsFlag(const BoardPlan &plan, char mark)
{
	return mark == BoardPlan::kPoint && plan.Objective == ObjectiveStatus_ClearType::DefencePoint;
}

// The compass rose has the water that lies farthest from all else.
Vec2 OpenWater(const BoardPlan &plan)
{
	const Rect area = ChartArea(plan);
	Vec2 best{0};
	float most = 0;
	ForEachCell(plan, [&](glm::ivec2 coord, char) {
		const Vec2 place = PlaceOfCell(coord), inset = glm::min(place - area.Min(), area.Max() - place);
		// The room is the distance to the chart's edge less one row, or to the nearest cell that
		// isn't plain water, whichever is smaller. With the edge 3 away, rows of 1 and an island
		// at 1.5, it is 1.5. A cell that isn't water lies 0 from itself and can't win.
		float room = std::min(inset.x, inset.y) - kCellPitch.y;
		ForEachCell(plan, [&](glm::ivec2 other, char mark) {
			if(mark != BoardPlan::kWater)
				room = std::min(room, glm::distance(place, PlaceOfCell(other)));
		});
		// Of equal places the first wins. Where none has room, the zero point of the map remains.
		if(room > most)
			std::tie(best, most) = std::tie(place, room);
	});
	return best;
}

void LayChart(const BoardPlan &plan, Object &map)
{
	const Rect area = ChartArea(plan);
	const Obj chart = map.Find("Chart");
	chart->SetPosition({area.Center(), chart->GetPosition().z});
	chart->SetLocalScale({area.Size(), 1});
	chart->Get<MeshRenderer>()->GetMaterial()->SetTexture(PaintChart(plan, kChartDetail));
	map.Find("Rose")->SetPosition({OpenWater(plan), 0});
}

const std::vector<std::string> &ShipsOf(const std::string &force, DifficultyType difficulty)
{
	static const auto forces = FromJsonFile<std::vector<Force>>(ResourcePath("fortress/forces.json"));
	const auto found = std::ranges::find(forces, force, &Force::Name);
	if(found == forces.end() || found->Ships.empty())
		throw DataError("fortress/forces.json has no force " + force);
	// A force with fewer lists than there are difficulties goes on using its last: with 2 lists,
	// difficulty 3 takes index 1.
	return found->Ships[std::min(size_t(difficulty), found->Ships.size() - 1)];
}

Handle<Fortress_Object> PlaceUnit(const BoardPlan::Placed &placed, DifficultyType difficulty, int level, Vec3 position)
{
	// The unit is set down at a position and told what the plan says, but takes no cell here.
	const Handle<Fortress_Object> unit = BuildCard("fortress/unit", Fortress().UnitRoot)->Get<Fortress_Object>();
	unit->GetObject().SetPosition(position);
	unit->CustomUnitType = placed.Type;
	unit->CustomUnit = ShipsOf(placed.Force, difficulty);
	unit->CustomUnitLevel = level;
	unit->CustomAI = placed.AI;
	unit->PlayerNumber = placed.Player;
	unit->MovementPoints = placed.MovementPoints;
	return unit;
}

} // namespace

const BoardPlan::Placed *BoardPlan::UnitAt(char mark) const
{
	// A Mark longer than one letter can't match, and of equal marks the first counts. A letter
	// repeated on the map gives a unit at each place, from the same entry.
	const auto found = std::ranges::find(Units, std::string(1, mark), &Placed::Mark);
	return found == Units.end() ? nullptr : &*found;
}

bool BoardPlan::IsLand(char mark) const { return mark == kLand || (UnitAt(mark) && UnitAt(mark)->Type != MapUnitType::Fleet); }

const BoardPlan &FindBoard(const std::string &name)
{
	// Read once, so the references handed out stay valid until the program ends.
	static const auto boards = FromJsonFile<std::vector<BoardPlan>>(ResourcePath("fortress/boards.json"));
	const auto found = std::ranges::find(boards, name, &BoardPlan::Name);
	if(found == boards.end())
		throw DataError("fortress/boards.json has no board " + name);
	return *found;
}

Obj BuildLevel(const BoardPlan &plan, DifficultyType difficulty, int enemyLevel)
{
	const Obj level = BuildCard("fortress/level");
	LayChart(plan, *Fortress().Map);
	ObjectiveStatus &objective = Fortress().ObjectiveStatus_Target;
	objective.ObjectiveType = plan.Objective;
	objective.HireType = plan.HireType;
	objective.HireCount = plan.HireCount;
	ForEachCell(plan, [&](glm::ivec2 coord, char mark) {
		const Obj object = BuildCard("fortress/cell", &Board().GetObject());
		MyOtherHexagon &cell = *object->Get<MyOtherHexagon>();
		object->SetName("Cell_" + std::to_string(coord.x) + "_" + std::to_string(coord.y));
		// This has to come before PlaceUnit, which sets the unit down at the cell's position.
		object->SetPosition({PlaceOfCell(coord), 0});
		cell.OffsetCoord = coord;
		cell.GroundType = GroundAt(plan, coord, mark);
		cell.SpownPoint = mark == BoardPlan::kSpawn;
		object->Find("Point")->SetActive(IsFlag(plan, mark));
		// Listed whatever the objective is, while the flag above shows just when points are to be
		// defended.
		if(mark == BoardPlan::kPoint)
			objective.DefencePoint.push_back(&cell);
		if(const BoardPlan::Placed *placed = plan.UnitAt(mark)) {
			const Handle<Fortress_Object> unit = PlaceUnit(*placed, difficulty, enemyLevel, cell.Position());
			// An objective unit of player 0 is to be defended, one of another player to be
			// destroyed.
			if(placed->IsObjective)
				(placed->Player == 0 ? objective.DefenceTarget : objective.KillTarget).push_back(unit);
		}
	});
	return level;
}

Obj DrawBoard(const BoardPlan &plan, Object &frame)
{
	const Rect area = ChartArea(plan);
	const Vec2 room = frame.Layout()->GetSize() / area.Size();
	// The smaller ratio keeps the whole chart inside the frame. An area of 20 by 15 in a frame of
	// 600 by 300 has the ratios 30 and 20, so the drawing is 400 by 300, painted at 30 pixels to a
	// length.
	const float scale = std::min(room.x, room.y);
	const Obj drawing = BuildCard("fortress/drawing", &frame), blank = drawing->Find("Sign");
	drawing->Layout()->SetSize(area.Size() * scale);
	drawing->Get<RawImage>()->SetTexture(PaintChart(plan, 1.5f * scale));
	drawing->Get<RawImage>()->SetUv({0, 1, 1, -1}); // the interface takes the first row for the top one
	auto draw = [&](glm::ivec2 coord, Sprite picture, Color color, Vec2 size) {
		const Obj sign = Clone(blank, drawing);
		sign->Get<Image>()->SetSprite(picture);
		sign->Get<Image>()->SetColor(color);
		sign->Layout()->SetSize(size * scale);
		// Signs are measured from the centre of the chart, in the same scale as the drawing.
		sign->Layout()->SetAnchoredPosition((PlaceOfCell(coord) - area.Center()) * scale);
		sign->SetActive(true);
	};
	ForEachCell(plan, [&](glm::ivec2 coord, char mark) {
		const Vec2 size(MyOtherHexagon::dimensions);
		if(mark == BoardPlan::kSpawn)
			draw(coord, FindSprite("ui_pve/Hex_Spawn"), {}, size);
		if(IsFlag(plan, mark))
			draw(coord, FindSprite("ui_pve/Hex_Point"), {}, size);
		if(const BoardPlan::Placed *unit = plan.UnitAt(mark)) {
			draw(coord, FindSprite("ui_pve/Token"), {}, Vec2(size.y));
			draw(coord, GetIcon(unit->Type, false), LegionColor(unit->Player), Vec2(size.y * 0.7f));
		}
	});
	return drawing;
}

} // namespace Hexmarch
