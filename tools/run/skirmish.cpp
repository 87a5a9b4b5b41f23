/*
 * Makes a battle out of lines of text. Place reads a line into Stage, and HandOver wraps a copy of
 * Stage in a BattleInfo_Ingame and leaves it with Manager_UI_Loading. The scene is then started
 * either by Launch, behind the loading panel, or by Open, which plays frames itself until the
 * battle is under way. OpenBattle takes the same road with a battle made elsewhere. The journey
 * steps share one planned skirmish, which engage uses up.
 */
#include "tools/run/skirmish.h"

#include <sstream>

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/manager_game.h"
#include "battle/hud/manager_ui_ingame.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"
#include "engine/draw/camera.h"
#include "engine/journey/player.h"
#include "rules/items.h"
#include "specs/calculate_ship.h"
#include "specs/ship_spec.h"

namespace {

constexpr const char *kBattleScene = "IngameScene_Navmesh";
constexpr float kSeconds = 900;
constexpr float kWedgeApart = 20, kWedgeBack = 14;
constexpr float kConvoyWay = 400;

void PlayUntil(const std::function<bool()> &test)
{
	// The test comes before the frame, so nothing is played if it holds already. After 900 frames
	// the wait is given up with an exception.
	constexpr int kMostFrames = 900;
	for(int frame = 0; !test(); frame++) {
		if(frame == kMostFrames)
			throw std::runtime_error("the battle doesn't come about");
		World::Get().Frame();
	}
}

// A unit is named by her model, or by her key in the tables.
std::string IndexOf(const std::string &name)
{
	// A name that is both a model and a key is taken as the model.
	const Ref<O_ShipSpecStatus> &byModel = FindBy(Tables().ShipSpecStatusList, &O_ShipSpecStatus::ObjectResourceIndex, name);
	if(!byModel && !FindIndex(Tables().ShipSpecStatusList, name))
		throw DataError("there is no unit " + name);
	return byModel ? byModel->Index : name;
}

Ref<StageLevel_GroupInfo> ReadGroup(std::istream &members, Legion legion, Vec3 place, Vec3 forward, int level)
{
	auto group = std::make_shared<StageLevel_GroupInfo>();
	group->Legion = legion;
	group->RootPoint = place;
	group->RootForward = forward;
	group->Level = level;
	group->SurvivabilityRate = group->DamageRate = 1;
	for(std::string word; members >> word;) {
		// The wedge grows on both sides by turns: number 0 stands at its point, 1 at (-20, -14), 2
		// at (20, -14), 3 at (-40, -28). A ship with "@30,0" stands there instead, but still uses
		// up her number.
		const int number = int(group->Member.size()), rank = (number + 1) / 2;
		Vec3 offset{float(number % 2 ? -rank : rank) * kWedgeApart, 0, float(-rank) * kWedgeBack};
		const size_t at = word.find('@');
		if(at != word.npos && std::sscanf(word.c_str() + at, "@%f,%f", &offset.x, &offset.z) != 2)
			throw DataError("no place: " + word);
		group->Member.push_back(IndexOf(word.substr(0, at)));
		group->MemberPosition.push_back(offset);
		group->MemberForward.push_back(forward);
	}
	// An enemy group has to be sunk to the last ship; a friendly one needs one left alive.
	group->ObjectiveType = legion == Legion::Enemy ? StageLevel_ObjectiveType::DestroyCount : StageLevel_ObjectiveType::LiveCount;
	group->ObjectiveCount = legion == Legion::Enemy ? int(group->Member.size()) : 1;
	group->ObjectiveAlarm = legion == Legion::Enemy;
	return group;
}

// A carrier that is lent to the player brings one squadron of each type and any orders. Here she has as many squadrons
// as her like on the other side, and keeps the same distance.
void FitOut(PossessionShip &carrier)
{
	O_CalculateShip enemy;
	// A ship computed for the same index and level tells which squadrons to bring.
	enemy.SetData(carrier.Index, carrier.Level, 1, 1, 1);
	carrier.EquipList.clear();
	for(const Ref<O_AircraftSpecStatus> &squadron : enemy.m_SquadronSpecStatus)
		carrier.EquipList.push_back(squadron->Index);
	ResetCarrierOrders(carrier.CustomTactics);
}

} // namespace

Skirmish::Skirmish(int level, const std::vector<std::string> &lines)
{
	// The tables have to be there before Place looks up units, and the level has to be set before
	// the groups copy it.
	AwaitSignIn();
	Stage.Level = level;
	Stage.Time = kSeconds;
	for(const std::string &line : lines)
		Place(line);
}

void Skirmish::Place(const std::string &line)
{
	std::istringstream words(line);
	std::string kind;
	Vec3 place{0};
	float heading = 0;
	if(!(words >> kind >> place.x >> place.z >> heading))
		throw DataError("a skirmish can't place '" + line + "'");
	const Quat turn = Euler(0, heading, 0);
	const Vec3 forward = turn * kForward;
	// Takes the rest of the line as units. The reference it returns is to the group, not to its
	// Ref in the list, so it stays good when the list grows.
	auto add = [&](Records<StageLevel_GroupInfo> &groups, Legion legion) -> StageLevel_GroupInfo & {
		return *groups.emplace_back(ReadGroup(words, legion, place, forward, Stage.Level));
	};

	if(kind == "own") {
		add(Stage.FleetInfo, Legion::Ally).Controlable = true;
	} else if(kind == "ally" || kind == "enemy") {
		add(Stage.FleetInfo, kind == "ally" ? Legion::Ally : Legion::Enemy);
	} else if(kind == "works") {
		add(Stage.ExtraInfo, Legion::Enemy).LeaderNum = -1;
	} else if(kind == "convoy") {
		StageLevel_GroupInfo &convoy = add(Stage.FleetInfo, Legion::Ally);
		// Replaces the LiveCount that ReadGroup gives a friendly group. The point to reach lies
		// 400 ahead of where the convoy starts.
		convoy.ObjectiveType = StageLevel_ObjectiveType::TargetPointCount;
		convoy.WayTargetPoint = place + forward * kConvoyWay;
		convoy.WayTargetUse = true;
	} else if(kind == "land") {
		// The four lists run in parallel, so each gets one entry for a line.
		StageLevel_EnvironmentInfo &land = Stage.EnvironmentInfo;
		words >> land.Index.emplace_back();
		land.Position.push_back(place);
		land.Rotation.push_back(turn);
		land.Scale.push_back(kOne);
	} else if(kind == "mines") {
		Vec3 &size = Stage.SeaMineInfo.Scale.emplace_back(kOne);
		words >> size.x >> size.z;
		Stage.SeaMineInfo.Position.push_back(place);
		Stage.SeaMineInfo.Forward.push_back(forward);
	} else {
		throw DataError("a skirmish has no '" + kind + "'");
	}
}

void Skirmish::HandOver() const
{
	// The first front is the prologue's, which has rules of its own.
	auto battle = std::make_shared<BattleInfo_Ingame>(Tables().BattleFrontList.at(1), DifficultyType::Normal, true);
	// A copy, so that the battle leaves the Stage as it is and a skirmish can be opened again.
	battle->LevelStatus = Stage.Clone();
	battle->ObjectiveTargetLegion = Legion::Enemy;
	battle->ObjectiveTargetType = StageLevel_ObjectiveType::DestroyCount;
	battle->ObjectiveInfo = LocalizationText("Battle_GoalType_00");
	battle->SetFleet(-1, false);
	for(const Ref<PossessionShip> &ship : battle->FleetShipList)
		if(ship && ship->Category == "CV")
			FitOut(*ship);
	Manager_UI_Loading::Instance()->BI_Ingame = battle;
}

void Skirmish::Launch() const
{
	HandOver();
	Manager_UI_Loading::Instance()->SetLevelStart(0, kBattleScene);
}

Manager_Game &Skirmish::Open(bool casual) const
{
	// The battle is handed over before StartUnwatched plays the first frames of the new scene.
	World::Get().LoadScene(kBattleScene);
	HandOver();
	return StartUnwatched(casual);
}

void AwaitSignIn()
{
	PlayUntil([] { return Manager_Playfab::Instance() && Manager_Playfab::Instance()->m_LoginSequenceComplete; });
}

Manager_Game &StartUnwatched(bool casual)
{
	// Held by reference, so that the waits below notice when the new scene's game takes its place.
	const Handle<Manager_Game> &game = Manager_Game::Instance();
	// Casual mode is set and the interface removed between the game's appearance and the end of
	// its start, which the second wait looks for.
	PlayUntil([&] { return game && !game->m_IsInit; });
	game->m_EditControl.m_CasualMode = casual;
	Destroy(&Manager_UI_Ingame::Instance()->GetObject());
	PlayUntil([&] { return game->m_IsInit; });
	game->StopAllRoutines(); // the camera's
	Camera::Main()->SetEnabled(!casual);
	World::Get().Clock.TimeScale = 1;
	World::Get().Frame();
	game->PlaySequence();
	return *game;
}

Manager_Game &OpenBattle(Ref<BattleInfo_Ingame> battle)
{
	World::Get().LoadScene(kBattleScene);
	Manager_UI_Loading::Instance()->BI_Ingame = std::move(battle);
	return StartUnwatched(true);
}

// --- In journeys

namespace {

std::optional<Skirmish> s_Planned;

Skirmish &Planned()
{
	if(!s_Planned)
		throw JourneyFailed("no skirmish has been begun");
	return *s_Planned;
}

void PlaceLine(JourneyPlayer &, const JourneyWords &words)
{
	std::string line;
	for(const std::string &word : words)
		line += word + " ";
	Planned().Place(line);
}

void Engage(JourneyPlayer &player, const JourneyWords &words)
{
	Planned().Launch();
	// The loading side has a copy of the Stage by now. Another battle needs a new "skirmish" step.
	s_Planned.reset();
	const Manager_UI_Loading &loading = *Manager_UI_Loading::Instance();
	// Without this wait, a journey that engages from within a battle could take the old scene's
	// Ingame for the new one.
	player.Await("it isn't loaded", [&] { return loading.m_SceneType == SceneType::Loading; });
	if(!words.empty() && words[0] == "casual") {
		const Handle<Manager_Game> &game = Manager_Game::Instance();
		player.Await("its scene doesn't come", [&] { return game && !game->m_IsInit; });
		game->m_EditControl.m_CasualMode = true;
	}
	player.Await("it doesn't open", [&] { return loading.m_SceneType == SceneType::Ingame; });
}

// The numbers are the fewest and the most words after the name: "place" needs a kind, x, z, a
// heading and at least one word more. A second "skirmish" replaces the plan.
const JourneyStep s_Steps[] = {
        {"skirmish", 1, 1, [](JourneyPlayer &, const JourneyWords &words) { s_Planned.emplace(int(ToNumber(words[0]))); }},
        {"place", 5, 20, PlaceLine},
        {"engage", 0, 1, Engage}};

} // namespace
