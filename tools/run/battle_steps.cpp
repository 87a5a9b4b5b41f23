/*
 * Lets a journey launch a battle by name, interfere with it and wait for its state. The steps in
 * s_Steps receive their words as text and reach the battle through Game(), Unit() and Group(),
 * which look everything up anew in the Manager_Game singleton, so no step keeps a pointer to a
 * battle that may have ended. LaunchBattle and Sink do the work of the steps "battle" and "sink"
 * and can also be called without a journey. Watching goes through kReadings, a table that turns a
 * name into a function returning text.
 */
#include "tools/run/battle_steps.h"

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/result_info.h"
#include "battle/control/util_control_camera.h"
#include "battle/control/util_control_time.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/battle_log.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "engine/draw/camera.h"
#include "engine/journey/player.h"
#include "modes/sortie/manager_battle.h"

namespace {

// The battle info has to be in the loading manager before the launch is asked for. A negative
// fleetNum sets its last argument to true and is still passed on to the launch itself.
bool LaunchOnFront(const Ref<O_BattleFront> &front, DifficultyType difficulty, const O_BattleFront_Path &node, int fleetNum)
{
	Manager_UI_Loading &loading = *Manager_UI_Loading::Instance();
	loading.BI_Ingame = std::make_shared<BattleInfo_Ingame>(front, difficulty, fleetNum < 0);
	if(Handle<Manager_Battle> sortie = Manager_Battle::Instance())
		sortie->BF_FirstBattle = false;
	return loading.SetLevelStart_BattleFront(0, node.Scene, node.Level, fleetNum, true);
}

// Turns a missing or half-built battle into a failed journey instead of a null access. Watch tests
// the same condition itself, because there a battle that isn't ready is a reason to wait and not
// to fail.
Manager_Game &Game()
{
	if(!Manager_Game::Instance() || !Manager_Game::Instance()->m_IsInit)
		throw JourneyFailed("no battle is running");
	return *Manager_Game::Instance();
}

// The number is the place in m_StageLevelUnit, counted from 0: with 8 units, 7 is the last and 8
// fails the journey.
UnitControl &Unit(const std::string &number)
{
	const size_t place = size_t(ToNumber(number));
	if(place >= Game().m_StageLevelUnit.size())
		throw JourneyFailed("the battle has no unit " + number);
	return *Game().m_StageLevelUnit[place];
}

const LegionUnitGroupInfo &Group(const std::string &number) { return *Game().m_GroupInfo.at(size_t(ToNumber(number))); }

// --- What a journey can watch

std::string NumberOf(const UnitControl *unit) { return unit ? Format(unit->UC_Ship->m_Number) : "none"; }

// A target unit goes before a target point, so a ship that has both reads as "Attack". kNoPoint
// marks that no point is set.
std::string OrderOf(const UnitControl_Ship &ship)
{
	return ship.m_ManualTarget_UC ? "Attack" : ship.m_ManualTarget_Point != kNoPoint ? "Sail" : "none";
}

// Her place in the formation is given relative to the leader, so the leader's transform carries it
// into the world before the distance to her real position is taken.
float OffStation(const UnitControl_Ship &ship)
{
	const LegionUnitGroupInfo &group = *ship.m_LegionGroupInfo;
	return glm::distance(group.m_FleetLeader->m_ThisT->ToWorld(group.GetFleetFormationLLDir(&ship)), ship.m_ThisT->GetPosition());
}

// Of a squadron's leader.
std::string FlightPlanOf(const std::string &squadron)
{
	return std::string(EnumName(Game().m_GroupSquadron.at(size_t(ToNumber(squadron)))->Member.at(0)->m_FlightPlan));
}

// Plain function pointers suffice because the lambdas below capture nothing.
struct Reading {
	std::string_view name; // one that ends in "/" is followed by a unit's or a group's number
	std::string (*read)(const std::string &number);
};
using Number = const std::string &;
// A name that takes a number must keep its closing "/", because Watch looks it up with the slash
// included. Readers without a number ignore their argument, which is then the whole word. Health/
// is scaled to percent, so a share of 0.4 reads as 40, while Damage/ is in hit points summed over
// the group.
constexpr Reading kReadings[] = {
        {"Sequence", [](Number) { return std::string(EnumName(Game().m_GameSequence)); }},
        {"Result", [](Number) { return std::string(EnumName(Game().m_LevelObjectiveResult)); }},
        {"Layout", [](Number) { return Game().m_LevelStatus.Index; }},
        {"Camera", [](Number) { return std::string(EnumName(Game().m_CamControl->GetCamModePlayType())); }},
        {"CameraX", [](Number) { return Format(Game().m_CamControl->m_CamPos.x); }},
        {"CameraY", [](Number) { return Format(Game().m_CamControl->m_CamPos.y); }},
        {"CameraZ", [](Number) { return Format(Game().m_CamControl->m_CamPos.z); }},
        {"Selected", [](Number) { return NumberOf(Game().m_CamControl->GetSelectUnit_Main().get()); }},
        {"Order/", [](Number unit) { return OrderOf(*Unit(unit).UC_Ship); }},
        {"Health/", [](Number unit) { return Format(Unit(unit).GetSurvivabilityPer() * 100); }},
        {"Afloat/", [](Number group) { return Format(Group(group).liveListEnd); }},
        {"Progress/", [](Number group) { return Format(Group(group).ObjectiveValue); }},
        {"Damage/", [](Number group) { return Format(Group(group).SurvivabilityMax - Group(group).SurvivabilityCurrent); }},
        {"Helm/", [](Number unit) { return std::string(EnumName(Unit(unit).UC_Ship->m_ControlType)); }},
        {"OffStation/", [](Number unit) { return Format(OffStation(*Unit(unit).UC_Ship)); }},
        {"Layer/", [](Number unit) { return std::string(EnumName(Unit(unit).YaxisType)); }},
        {"Flight/", FlightPlanOf},
        {"Landed/", [](Number unit) { return Format(Unit(unit).UC_Ship->reloadStack); }},
        {"ShotDown/", [](Number unit) { return Format(Unit(unit).m_BattleLog->Aircraft_Loss); }},
        {"ShellHits/", [](Number unit) { return Format(Unit(unit).m_BattleLog->MainGun_HitCount); }},
        {"TorpedoHits/", [](Number unit) { return Format(Unit(unit).m_BattleLog->Torpedo_HitCount); }},
        {"ChargeHits/", [](Number unit) { return Format(Unit(unit).m_BattleLog->DepthCharge_HitCount); }},
        {"X/", [](Number unit) { return Format(Unit(unit).GetCurrentPos().x); }},
        {"Z/", [](Number unit) { return Format(Unit(unit).GetCurrentPos().z); }}};

// --- The steps

void Battle(JourneyPlayer &player, const JourneyWords &words)
{
	player.Await("nobody signs in",
	             [] { return Manager_Playfab::Instance() && Manager_Playfab::Instance()->m_LoginSequenceComplete; });
	if(!LaunchBattle(words[0], words.size() > 1 ? int(ToNumber(words[1])) : 0))
		throw JourneyFailed("the battle can't be launched");
	const Manager_UI_Loading &loading = *Manager_UI_Loading::Instance();
	// Both waits are needed, in this order: after an earlier battle the scene type may still be
	// Ingame, and the second wait alone would be over at once.
	player.Await("it isn't loaded", [&] { return loading.m_SceneType == SceneType::Loading; });
	player.Await("it doesn't open", [&] { return loading.m_SceneType == SceneType::Ingame; });
	player.Wait(0.2);
}

void SinkUnits(JourneyPlayer &player, const JourneyWords &words)
{
	// The first word is either a side or the number of a group; anything but "enemies" and
	// "allies" is read as a number.
	auto isMeant = [&](const UnitControl &unit) {
		if(words[0] == "enemies" || words[0] == "allies")
			return unit.m_Legion == (words[0] == "allies" ? Legion::Ally : Legion::Enemy);
		return unit.UC_Ship->m_LegionGroup == int(ToNumber(words[0]));
	};
	// Without a second word the limit is the number of all units, which can't run out. The
	// countdown stands last in the condition, so only units that are in play and meant use it up:
	// with `sink 1 2` and three such ships in group 1, the third finds 0 left and is spared.
	int left = words.size() > 1 ? int(ToNumber(words[1])) : int(Game().m_StageLevelUnit.size());
	for(const Ref<UnitControl> &unit : Game().m_StageLevelUnit)
		if(unit->UC_Ship->m_SlotStatus == ShipSlotStatus::Play && isMeant(*unit) && left-- > 0)
			Sink(*unit);
	player.Frame();
}

void Damage(JourneyPlayer &, const JourneyWords &words)
{
	// The share is of her maximum, not of what she has left: 60 with a maximum of 5000 deals 3000,
	// even if she is already damaged. Fractions are cut off.
	UnitControl &unit = Unit(words[0]);
	unit.UC_Ship->SetDamage(int(unit.SurvivabilityMax * ToNumber(words[1]) / 100));
}

void TimeLeft(JourneyPlayer &, const JourneyWords &words) { Game().m_TimeControl->m_Time = float(ToNumber(words[0])); }

void TouchUnit(JourneyPlayer &player, const JourneyWords &words)
{
	const UtilControl_Camera &camera = *Game().m_CamControl;
	const UnitControl &unit = Unit(words[0]);
	// She may come into view only after a while, and she moves meanwhile, so her position is read
	// again for the tap.
	player.Await("she is not in the picture", [&] { return camera.ViewCheck(unit.GetCurrentPos()); });
	player.Tap(Vec2(camera.m_Camera->WorldToScreen(Level(unit.GetCurrentPos()))));
}

void Watch(JourneyPlayer &player, const JourneyWords &words)
{
	// For "Order/2" the cut is 6, which gives the name "Order/" and the number "2". Without a
	// slash, find returns npos and adding 1 wraps it to 0, which stands for a name without a
	// number.
	const size_t cut = words[0].find('/') + 1;
	const Reading *reading = std::ranges::find(kReadings, cut == 0 ? words[0] : words[0].substr(0, cut), &Reading::name);
	if(reading == std::end(kReadings))
		throw JourneyFailed("a battle tells no '" + words[0] + "'");
	// Kept outside the condition so that the failure can tell the last value seen, or that there
	// never was a battle to read.
	std::string last = "no battle";
	const bool holds = player.Becomes([&] {
		if(!Manager_Game::Instance() || !Manager_Game::Instance()->m_IsInit)
			return false;
		last = reading->read(words[0].substr(cut));
		// "=" and "!=" compare text, so the expected word must be spelled just as the reading is
		// formatted. The other operators convert both sides to numbers and suit numeric readings
		// only.
		return words[1] == "="    ? last == words[2]
		       : words[1] == "!=" ? last != words[2]
		                          : Compares(ToNumber(last), words[1], ToNumber(words[2]));
	});
	if(!holds)
		throw JourneyFailed("it is " + last);
}

void Focus(JourneyPlayer &, const JourneyWords &words) { World::Get().SendFocus(words[0] == "on"); }

// The two numbers are the fewest and the most words a step takes. The handlers index their words
// relying on them; only the optional second word of "battle" and "sink" is checked for there.
const JourneyStep s_Steps[] = {{"focus", 1, 1, Focus},   {"battle", 1, 2, Battle},     {"sink", 1, 2, SinkUnits},
                               {"damage", 2, 2, Damage}, {"timeleft", 1, 1, TimeLeft}, {"touch", 1, 1, TouchUnit},
                               {"watch", 3, 3, Watch}};

} // namespace

// The names are tried in a fixed order and the first table that knows the name decides, so a name
// shared by two tables would reach only the earlier one.
bool LaunchBattle(const std::string &name, int fleetNum)
{
	Manager_UI_Loading &loading = *Manager_UI_Loading::Instance();
	if(name == "Ranked")
		return loading.SetLevelStart_PVP(0, fleetNum);
	if(name == "Fortress") {
		const std::vector<bool> afloat(FleetData::kSlots, true);
		return loading.SetLevelStart_PVE(0, {{{}, 0, PvpFleetInfo(fleetNum), afloat}, {{}, 1, PvpFleetInfo(fleetNum), afloat}});
	}
	if(const Ref<O_BattleDaily> &row = FindIndex(Tables().BattleDailyList, name))
		return loading.SetLevelStart_BattleDaily(0, row->Scene, name, fleetNum);
	if(const Ref<O_BattleDaily> &row = FindIndex(Tables().BattleBermudaList, name))
		return loading.SetLevelStart_Bermuda(0, row->Scene, name, fleetNum, true);
	if(const Ref<O_BattleEscort> &row = FindIndex(Tables().BattleEscortList, name))
		return loading.SetLevelStart_Escort(0, row->Chapter, row->Stage, fleetNum);
	for(const Ref<O_BattleFront> &front : Tables().BattleFrontList) {
		// A front's own name means the node of type "Destination" on its Normal path. If there is
		// none, or the name isn't this front's, it is looked up as a node in each difficulty,
		// Normal first.
		const auto last = std::ranges::find(front->NormalPath, "Destination", &O_BattleFront_Path::Type);
		if(front->Index == name && last != front->NormalPath.end())
			return LaunchOnFront(front, DifficultyType::Normal, **last, fleetNum);
		for(DifficultyType difficulty : {DifficultyType::Normal, DifficultyType::Hard, DifficultyType::Impossible})
			if(const Ref<O_BattleFront_Path> node = front->GetPath(int(difficulty), name))
				return LaunchOnFront(front, difficulty, *node, fleetNum);
	}
	// An unknown name ends here and looks to the caller like a refused launch.
	return false;
}

// Needs a running battle. One point more than she has left is dealt, yet the result is entered
// only if her hit points really came down to 0. The opponent is the first unit of another legion
// in the list, whether afloat or not, and null if there is none.
void Sink(UnitControl &unit)
{
	Manager_Game &game = *Manager_Game::Instance();
	const auto opponent = std::ranges::find_if(game.m_StageLevelUnit,
	                                           [&](const Ref<UnitControl> &other) { return other->m_Legion != unit.m_Legion; });
	unit.UC_Ship->SetDamage(unit.Survivability + 1);
	if(unit.Survivability == 0)
		game.m_ResultInfo.push_back(std::make_shared<ResultInfo>(
		        ShootType::MainGun, opponent == game.m_StageLevelUnit.end() ? nullptr : opponent->get(), &unit));
}
