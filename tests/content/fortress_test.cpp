// Walks the stages of the fortress mode and their boards, and measures the texts of the map's interface.

#include <gtest/gtest.h>

#include "core/texts/text_components.h"
#include "core/texts/texts.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/picture.h"
#include "modes/fortress/level.h"
#include "modes/fortress/manager_fortress.h"
#include "modes/fortress/pve_info.h"
#include "tests/content/delivered.h"

using namespace Hexmarch;

namespace {

class FortressContent : public testing::Test {
protected:
	// What the camera sees and how much room the texts have both depend on the screen, so its size
	// is set before each test.
	FortressContent() { SetScreenSize(1280, 720); }

	Delivered m_Delivered;
	World m_World;
	const Records<BattlePve> m_Rows = FromJsonFile<Records<BattlePve>>(ResourcePath("fortress/stages.json"));
};

// How near to a cell a fleet can come by water from where it is deployed.
int Approach(const Cell &goal)
{
	// Spreads out over the water from the first cell where a fleet may be deployed, so the board
	// must have one. The list is both the queue and the record of what was reached. 0 means that a
	// fleet can enter the goal, and 1 that it can lie beside it, as with a gun on the coast.
	CellList reached{*std::ranges::find_if(Board().Cells, [](const Cell *cell) { return Hex(*cell).SpownPoint; })};
	int nearest = reached[0]->GetDistance(goal);
	// Goes by index because the list grows while it is walked.
	for(size_t i = 0; i < reached.size(); i++)
		for(Cell *next : reached[i]->GetNeighbours(Board().Cells))
			if(!Hex(*next).IsLand() && !std::ranges::count(reached, next)) {
				reached.push_back(next);
				nearest = std::min(nearest, next->GetDistance(goal));
			}
	return nearest;
}

void CheckUnit(const BoardPlan &plan, Fortress_Object &unit)
{
	SCOPED_TRACE(unit.Cell->GetName());
	const bool isFleet = unit.CustomUnitType == MapUnitType::Fleet;
	const bool isDefence = plan.Objective == ObjectiveStatus_ClearType::DefenceTarget ||
	                       plan.Objective == ObjectiveStatus_ClearType::DefencePoint;
	// Comes before Init, so that an unknown ship is reported by name. A failed assertion leaves
	// this function only, and the caller goes on to the next unit.
	for(const std::string &ship : unit.CustomUnit)
		ASSERT_TRUE(FindIndex(Tables().ShipSpecStatusList, ship)) << ship;
	EXPECT_LE(unit.CustomUnit.size(), size_t(FleetData::kSlots));
	unit.Init(0);
	EXPECT_TRUE(unit.Pattern_Path_Current);
	EXPECT_GT(unit.UnitSpecStatus->GetSurvivability(), 0);
	// Just one of the two may hold: fleets lie on water and all other units stand on land.
	EXPECT_NE(Hex(*unit.Cell).IsLand(), isFleet);
	if(unit.PlayerNumber == kNeutral) {
		EXPECT_NE(unit.CustomUnitType, MapUnitType::CoastGun) << "it would never fire";
		// A neutral unit waits to be hired, so some fleet must be able to come right beside it.
		EXPECT_EQ(Approach(*unit.Cell), 1);
	} else if(isFleet) {
		EXPECT_TRUE(unit.CustomAI == AI_Type::Wait || unit.CustomAI == AI_Type::Action || unit.CustomAI == AI_Type::Battle);
		EXPECT_EQ(Approach(*unit.Cell), 0);
	} else
		EXPECT_FALSE(isDefence && unit.PlayerNumber > 0) << "only bombers might reach it";
}

void CheckObjective(const BattlePve &row)
{
	ObjectiveStatus objective;
	// The current state is taken from the board first, and ObjectiveCheck then works on it. The
	// stage's row repeats the type and the target for display, and must agree with them.
	objective.SetStatus_Current(Fortress().ObjectiveStatus_Target, Board());
	objective.ObjectiveCheck(Board());
	EXPECT_EQ(row.Objective.Type, EnumName(objective.ObjectiveType));
	EXPECT_EQ(row.Objective.Value, objective.ObjectiveTarget);
	// Adds up the neutral units of the kinds that the objective asks for. There must be enough of
	// them, and the points a fresh turn status holds must pay for them all together.
	int offered = 0, price = 0;
	for(const Handle<Unit> &unit : Board().Units)
		if(unit->PlayerNumber == kNeutral && std::ranges::count(objective.HireType, MapUnit(unit)->Type())) {
			offered++;
			price += TurnUnitStatus::GetHireCost(MapUnit(unit)->Type());
		}
	EXPECT_GE(offered, objective.HireTarget);
	EXPECT_LE(price, TurnUnitStatus().SP);
}

} // namespace

TEST_F(FortressContent, StagesHaveThreeRowsAndAllThatTheyName)
{
	// Each stage is three rows in a run, one for each difficulty, and the checks below rely on
	// that.
	ASSERT_TRUE(!m_Rows.empty() && m_Rows.size() % 3 == 0);
	for(size_t i = 0; i < m_Rows.size(); i++) {
		BattlePve &row = *m_Rows[i];
		SCOPED_TRACE(row.Index);
		SetSchedule(row);
		EXPECT_LT(row.ScheduleStart, row.ScheduleEnd);
		// i - i % 3 is the first row of the stage: rows 3, 4 and 5 all take their title from row
		// 3.
		EXPECT_EQ(row.Title, m_Rows[i - i % 3]->Index);
		EXPECT_EQ(row.Difficulty, EnumName(DifficultyType(i % 3)));
		// The levels are stored as text and compared as numbers, since "10" would sort before "9".
		// The first row of a stage has no easier one to compare with.
		EXPECT_TRUE(i % 3 == 0 || std::stoi(row.EnemyLevel) > std::stoi(m_Rows[i - 1]->EnemyLevel));
		EXPECT_TRUE(m_Delivered.HasText(row.Title) && m_Delivered.HasText(row.Description));
		EXPECT_TRUE(FindSprite("ui_pve", row.Map.ResourceSmall) &&
		            FindSprite("ui_pve/UI_IMG_Resource_Badge_" + row.Reward.CostType));
		EXPECT_EQ(row.Map.ResourceInfo, row.StageLevel);
		const std::string &reward = row.Reward.Index;
		// A reward that is neither a ship nor a part is looked for among the modernizations, so a
		// misspelt type fails there.
		EXPECT_TRUE(row.Reward.Type == "Ship"   ? bool(FindIndex(Tables().ShipSpecStatusList, reward))
		            : row.Reward.Type == "Part" ? bool(FindIndex(Tables().PartStatusList, reward))
		                                        : bool(FindIndex(Tables().ModernizationStatusList, reward)));
	}
}

TEST_F(FortressContent, BoardsCanBePlayed)
{
	for(const Ref<BattlePve> &row : m_Rows) {
		const BoardPlan &plan = FindBoard(row->StageLevel);
		SCOPED_TRACE(row->Index);
		for(const std::string &line : plan.Map) {
			// Lines of equal length make the board a full rectangle. A mark in it is either a unit
			// of the plan or one of the four others allowed.
			ASSERT_EQ(line.size(), plan.Map[0].size());
			for(const char mark : line)
				EXPECT_TRUE(plan.UnitAt(mark) || std::string("~#SP").find(mark) != std::string::npos) << mark;
		}
		// The units can only be checked once the level is built and the board has been set up from
		// it.
		BuildLevel(plan, EnumParse<DifficultyType>(row->Difficulty), std::stoi(row->EnemyLevel));
		Board().Init();
		EXPECT_TRUE(Board().Cells.size() >= 100 && Board().Cells.size() <= 200);
		int fleets = 0;
		for(const Handle<Unit> &unit : Board().Units) {
			CheckUnit(plan, *MapUnit(unit));
			fleets += MapUnit(unit)->CustomUnitType == MapUnitType::Fleet;
		}
		EXPECT_TRUE(fleets >= 2 && fleets <= 5);
		CheckObjective(*row);

		// The camera stands still while fleets are deployed, and the interface covers the rim of its picture.
		Fortress().PlaceCamera();
		auto isSpawnInView = [](const Cell *cell) {
			// The viewport runs from 0 to 1 with its middle at 0.5, so less than 0.3 from there
			// means between 0.2 and 0.8 both ways. At least three cells for deployment must lie
			// within.
			const Vec2 place = glm::abs(Vec2(Fortress().GameCamera->WorldToViewport(cell->Position())) - 0.5f);
			return Hex(*cell).SpownPoint && place.x < 0.3f && place.y < 0.3f;
		};
		EXPECT_GE(std::ranges::count_if(Board().Cells, isSpawnInView), 3);
		// All boards use the same world, so each is left and a frame is run before the next one is
		// built.
		Fortress().Leave();
		m_World.Frame();
	}
}

// A turn's three, each after three cells.
TEST_F(FortressContent, TorpedoesTakeAQuarterToAHalfOfAnEqualFleetOfSeven)
{
	for(const char *flagship : {"BattleShip_jp_Yamato", "BattleShip_de_Bismarck", "BattleShip_uk_Queen_Elizabeth"})
		for(const int level : {1, 50, 100}) {
			PvpFleetInfo ships;
			ships.SetFleet_Bot(level, {flagship, "BattleShip_jp_Nagato", "Cruiser_jp_Takao", "Cruiser_us_Brooklyn",
			                           "Cruiser_jp_Mogami", "Destroyer_jp_Shimakaze", "Destroyer_us_Fletcher"});
			const UnitSpecStatus_PVE shooter(0, 0, ships, MapUnitType::Fleet);
			// The target starts as a copy of the shooter, so the fleets are equal. The shooter
			// itself stays whole, and all three torpedoes strike with the same strength.
			UnitSpecStatus_PVE target = shooter;
			for(int torpedo = 0; torpedo < 3; torpedo++)
				target.TorpedoHit(shooter, 1, 3);
			// The rate is what is left of the fleet: at 0.6 it has lost 0.4, which lies within the
			// bounds.
			const float lost = 1 - target.GetSurvivabilityRate(false);
			EXPECT_TRUE(lost >= 0.25f && lost <= 0.5f) << flagship << " at level " << level << ": " << lost;
		}
}

TEST_F(FortressContent, TheMapsTextsHaveRoomInSixLanguages)
{
	BuildLevel(FindBoard("Outposts"), DifficultyType::Normal, 1);
	const Obj canvas = Fortress().m_CanvasRoot;
	canvas->SetActive(true);
	// Puts the words into the real text field and asks that field whether they fit, so its own
	// size and font count.
	auto fits = [&](const char *path, const std::string &words) {
		const Handle<Text> text = canvas->Find<Text>(path);
		text->SetText(words);
		EXPECT_TRUE(text->HasRoom()) << path << ": " << words;
	};
	for(const char *language : {"Kor", "Eng", "Jpn", "Rus", "Deu", "ChnT"}) {
		// The order matters: the language decides the fonts, the canvas is laid out with them, and
		// only then are the texts refreshed and measured.
		m_Delivered.Player.OptionData.m_Language = language;
		for(const auto &font : canvas->GetAllBelow<Orvendale::TextFontChanger>(true))
			font->OnCreated();
		ArrangeNow(*canvas);
		for(const auto &key : canvas->GetAllBelow<Orvendale::LocalizationText>(true)) {
			key->LocalizationRefresh();
			EXPECT_TRUE(key->Key.empty() || key->Get<Text>()->HasRoom()) << language << ": " << key->Key;
		}
		TurnUnitStatus turn;
		// Runs up to AddUnit, so that must stay the last action; one added after it would go
		// unmeasured. The same holds for Hire among the objectives below.
		for(int action = 0; action <= int(TurnActionType::AddUnit); action++) {
			turn.ActionType = TurnActionType(action);
			fits("CurrentTurnAction/HowToAction", turn.HowToAction());
		}
		// A copy, so that trying out all the types leaves the stage's own objective alone.
		ObjectiveStatus objective = Fortress().ObjectiveStatus_Target;
		for(int type = 0; type <= int(ObjectiveStatus_ClearType::Hire); type++) {
			objective.ObjectiveType = ObjectiveStatus_ClearType(type);
			fits("GameStatus/Objective/Value", objective.GetObjectiveStatus());
		}
		for(const MapUnitType type : {MapUnitType::CoastGun, MapUnitType::Radar, MapUnitType::Airport, MapUnitType::Drydock}) {
			fits("Follow/FollowInfo_Object/Hire/Status/Name", UnitTypeName(type));
			fits("Popup_Hire/Image_Popup/Description", TurnUnitStatus::GetHire_Description(type));
		}
		fits("UnitInfo/InfoText", LocalizationText("Fortress_Player_Wins", 1));
	}
}
