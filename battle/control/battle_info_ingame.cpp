/*
 * Prepares one battle, from the choice of its kind to its level and goal. A constructor stores the
 * row or opponent and sets BattleType; the Init method of the same kind then copies a layout from
 * the tables, adjusts levels and rates, and sets the objective. Each Init reads what its own
 * constructor stored, so the two must match. The layout is a deep copy, which leaves the tables
 * unchanged for the next battle.
 */
#include "battle/control/battle_info_ingame.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "engine/data/copy.h"
#include "engine/data/json.h"
#include "rules/battle_earnings.h"
#include "specs/ship_spec.h"

namespace {

constexpr const char *kSinkAll = "Battle_GoalType_00", *kUsualMusic = "Bgm_Ingame_Battle_01";
constexpr int kBermudaSeas = 6;

// The key serves twice: to find the row, and as the text that SetObjective shows.
struct Objective {
	std::string_view key;
	Legion legion;
	StageLevel_ObjectiveType type;
};
constexpr Objective kObjectives[] = {
        {kSinkAll, Legion::Enemy, StageLevel_ObjectiveType::DestroyCount},
        {"Battle_GoalType_01", Legion::Ally, StageLevel_ObjectiveType::TargetPointCount},
        {"Battle_GoalType_02", Legion::Ally, StageLevel_ObjectiveType::LiveCount},
        {"Battle_GoalType_03", Legion::Ally, StageLevel_ObjectiveType::TargetPointCount},
        {"Battle_GoalType_04", Legion::Enemy, StageLevel_ObjectiveType::DestroyCount},
        {"UI_Menu_Departure_DailyExercises_01_BattleObject", Legion::Enemy, StageLevel_ObjectiveType::DestroyCount},
        {"UI_Menu_Departure_DailyExercises_02_BattleObject", Legion::Enemy, StageLevel_ObjectiveType::DestroyCount},
        {"UI_Menu_Departure_DailyExercises_03_BattleObject", Legion::Ally, StageLevel_ObjectiveType::EnduceValue}};

// The routes of an exercise grow harder.
struct Route {
	int level;
	float raiderSurvivability, raiderDamage, convoySurvivability;
};
// On the second route raiders get level 45, survivability 1.4 and damage 1.2, while a convoy there
// gets survivability 2.
constexpr Route kRoutes[Exercise::kRoutes] = {{15, 1.2f, 1.1f, 1.5f}, {45, 1.4f, 1.2f, 2}, {75, 1.6f, 1.3f, 2.5f}};

// The field picks whether the key is compared with Index or Stage. Callers overwrite levels, rates
// and members, hence the deep copy.
Ref<StageLevelStatus> CopyStage(std::string StageLevelStatus::*field, const std::string &key)
{
	const Ref<StageLevelStatus> &stage = FindBy(Tables().StageLevelStatusList, field, key);
	if(!stage)
		throw DataError("there is no layout " + key);
	return DeepCopy(stage);
}

// The exercises work out group numbers by arithmetic, so a layout that is too short or has an
// empty group must stop here instead of being read past its end.
StageLevel_GroupInfo &GroupAt(const Records<StageLevel_GroupInfo> &groups, size_t place)
{
	if(place >= groups.size() || groups[place]->Member.empty())
		throw DataError("the layout of the exercise has too few groups");
	return *groups[place];
}

void Rate(StageLevel_GroupInfo &group, int level, float survivability, float damage)
{
	group.Level = level;
	group.SurvivabilityRate = survivability;
	group.DamageRate = damage;
}

// Every group takes its level from the stage, so stage.Level has to be final before this call.
void RateAll(const StageLevelStatus &stage, float rate)
{
	for(const auto *groups : {&stage.FleetInfo, &stage.ExtraInfo})
		for(const Ref<StageLevel_GroupInfo> &group : *groups)
			Rate(*group, stage.Level, rate, rate);
}

// A ghost's name lacks its last digit, which is her grade.
void DrawGrade(std::string &member, const O_BattleDaily &row)
{
	for(const char *ghost : {"DD_Ghost_00", "CL_Ghost_00", "BB_Ghost_00"})
		if(member.find(ghost) != member.npos) {
			// Range leaves out its upper bound, hence the + 1: grades 1 to 3 turn a "DD_Ghost_00"
			// into "DD_Ghost_001", "DD_Ghost_002" or "DD_Ghost_003".
			member = ghost + std::to_string(random::Range(row.GradeMin, row.GradeMax + 1));
			return;
		}
}

} // namespace

BattleInfo_Ingame::BattleInfo_Ingame(Ref<O_BattleFront> battleFront, ::DifficultyType difficulty, bool levelCustom)
    : BattleFront(std::move(battleFront)), DifficultyType(difficulty), LevelCustom(levelCustom)
{
	BattleType = ::BattleType::BattleFront;
	if(LevelEditor::Present())
		return; // no dialog would come to start its trial
	// The first front sets the tutorial even for a player who has completed it; other fronts do so
	// only until it is completed.
	if(IsFirstTutorialFront() || !std::ranges::count(Player().PlayerData.CompleteTutorialIndex, kFirstTutorialWrite.DataType)) {
		TutorialIndex = kFirstTutorialWrite.DataType;
		TutorialReadyStart = false;
	}
}

// A row that is neither an exercise nor a Bermuda run sets no BattleType here.
BattleInfo_Ingame::BattleInfo_Ingame(Ref<O_BattleDaily> battleDaily) : BattleDaily(std::move(battleDaily))
{
	if(const Exercise *exercise = FindExercise(BattleDaily->Index))
		BattleType = exercise->Type;
	else if(BattleDaily->Index.find("Bermuda") != std::string::npos)
		BattleType = ::BattleType::Bermuda;
}

BattleInfo_Ingame::BattleInfo_Ingame(Ref<O_BattleEscort> battleEscort) : BattleEscort(std::move(battleEscort))
{
	BattleType = ::BattleType::Escort;
}

// The opponent is deep-copied, so later changes to the caller's data don't reach the battle.
BattleInfo_Ingame::BattleInfo_Ingame(const PvpFleetInfo &enemy)
    : BattlePVP(std::make_shared<PvpFleetInfo>(DeepCopy(enemy))),
      BattlePvp_Placement(Player().PvpInfoData.Player.PlacementComplete)
{
	BattleType = ::BattleType::PVP;
}

BattleInfo_Ingame::BattleInfo_Ingame(const FortressEncounter &pveInfo) : BattlePVE(std::make_shared<FortressEncounter>(pveInfo))
{
	BattleType = ::BattleType::PVE;
	// Both pointers lead into the battle's own copy, not into the argument, and hold as long as
	// BattlePVE does.
	BattlePVE_Ally = &BattlePVE->Unit;
	BattlePVE_Enemy = &BattlePVE->Target;
	// Number 0 is the player's side. If Unit has another number, the player is the target, and the
	// two change places.
	if(pveInfo.Unit.PlayerNumber != 0)
		std::swap(BattlePVE_Ally, BattlePVE_Enemy);
}

bool BattleInfo_Ingame::IsFirstTutorialFront() const { return BattleFront && BattleFront->Index == "Battlefront_1_0"; }

// Only a front has a LevelPath, so other battles, and trials in the editor, play the usual music.
std::string BattleInfo_Ingame::GetBGM() const { return LevelPath && !LevelEditor::Present() ? LevelPath->BGM : kUsualMusic; }

// --- The level

void BattleInfo_Ingame::SetBattleFrontInit(const std::string &levelIndex)
{
	if(!BattleFront)
		throw DataError("no front is being sailed");
	Log(levelIndex);
	// The path may be null; the objective then falls back to sinking all. SetDialogs reads
	// LevelPath too, so it comes after this.
	LevelPath = BattleFront->GetPath(GetDifficultyValue(), levelIndex);
	LevelStatus = CopyStage(&StageLevelStatus::Index, levelIndex);
	RateAll(*LevelStatus, LevelStatus->GetDifficultyFactor());
	SetObjective(LevelPath ? LevelPath->MissionText : kSinkAll);
	SetDialogs();
}

// A dialog's code ends in two digits for the place on the route and two for the moment: 04 before the battle, 05 after.
void BattleInfo_Ingame::SetDialogs()
{
	const Records<O_BattleFront_Path> &route = RouteOf(*BattleFront, GetDifficultyValue());
	const int place = LevelPath ? int(std::ranges::find(route, LevelPath) - route.begin()) : 0;
	StartDialog = EndDialog = "";
	for(const std::string &dialog : BattleFront->DialogIndex) {
		// Keeps the last four digits: a code ending in 0305 gives 305, which is place 3 times 100
		// plus 5, the dialog after that battle. Places count from 0, and text that isn't a number
		// gives 0, which matches neither moment.
		const long code = std::atol(dialog.c_str()) % 10000;
		if(code == place * 100 + 4)
			StartDialog = dialog;
		else if(code == place * 100 + 5)
			EndDialog = dialog;
	}
}

void BattleInfo_Ingame::SetBattleDailyInit()
{
	if(BattleType == ::BattleType::Bermuda)
		SetBermudaLevel();
	else if(IsDaily())
		SetExerciseLevel();
	else
		throw DataError("the row is neither an exercise nor a run");
}

// Fits the groups of the layout to the routes, by their order in the lists. A layout with its
// groups in another order would give routes the wrong strength.
void BattleInfo_Ingame::SetExerciseLevel()
{
	LevelStatus = CopyStage(&StageLevelStatus::Stage, FindExercise(BattleDaily->Index)->Stage);
	const Records<StageLevel_GroupInfo> &fleets = LevelStatus->FleetInfo, &extras = LevelStatus->ExtraInfo;
	for(size_t number = 0; number < Exercise::kRoutes; number++) {
		const Route &route = kRoutes[number];
		// With three routes, the second one (number 1) sets extra groups 1 and 4 to level 45 and
		// leaves their rates alone.
		if(BattleType == ::BattleType::Daily01)
			GroupAt(extras, number).Level = GroupAt(extras, number + Exercise::kRoutes).Level = route.level;
		else if(BattleType == ::BattleType::Daily02) {
			// Fleet group 0 isn't a raider, so the raiders start at 1. Those of the first route
			// have SpownStay off, the later ones on. The extra group is rated only where it is
			// allied.
			StageLevel_GroupInfo &raiders = GroupAt(fleets, 1 + number), &salvage = GroupAt(extras, number);
			raiders.SpownStay = number > 0;
			Rate(raiders, route.level, route.raiderSurvivability, route.raiderDamage);
			if(salvage.Legion == Legion::Ally)
				Rate(salvage, route.level, 1, 1);
		} else
			for(size_t group : {1 + number, 1 + number + Exercise::kRoutes})
				Rate(GroupAt(fleets, group), route.level, route.convoySurvivability, 1);
	}
	SetObjective(BattleDaily->DailyReward.Total);
}

void BattleInfo_Ingame::SetBermudaLevel()
{
	LevelStatus = CopyStage(&StageLevelStatus::Index, "Bermuda_Normal_" + std::to_string(random::Range(1, kBermudaSeas + 1)));
	// Set before RateAll, which hands the level to every group. The grades are drawn only for
	// groups that aren't allied.
	LevelStatus->Level = BattleDaily->EnemyLevel;
	for(const Ref<StageLevel_GroupInfo> &group : LevelStatus->FleetInfo)
		if(group->Legion != Legion::Ally)
			for(std::string &member : group->Member)
				DrawGrade(member, *BattleDaily);
	RateAll(*LevelStatus, 1);
	SetObjective(kSinkAll);
}

void BattleInfo_Ingame::SetBattleEscortInit()
{
	// Several layouts can share a stage, and one of them is drawn. The list holds the tables' own
	// entries, so the one drawn is copied before it is changed.
	Records<StageLevelStatus> maps;
	for(const Ref<StageLevelStatus> &stage : Tables().StageLevelStatusList)
		if(stage->Stage == BattleEscort->Level)
			maps.push_back(stage);
	if(maps.empty())
		throw DataError("there is no layout for " + BattleEscort->Level);
	LevelStatus = DeepCopy(maps[size_t(random::Range(0, int(maps.size())))]);
	LevelStatus->Level = BattleEscort->EnemyLevel;
	RateAll(*LevelStatus, LevelStatus->GetDifficultyFactor());
	SetObjective(kSinkAll);
}

void BattleInfo_Ingame::SetBattlePvpInit(const BattlePvp_LevelStatus &levelStatus)
{
	// Ships without data or without a spec don't count, so the goal doesn't ask for them to be
	// sunk.
	auto isKnown = [](const Ref<PvpShipInfo> &ship) {
		return ship && ship->ShipData && FindIndex(Tables().ShipSpecStatusList, ship->ShipData->Index);
	};
	SetDuelLevel(levelStatus, int(std::ranges::count_if(BattlePVP->ShipInfo, isKnown)));
}

void BattleInfo_Ingame::SetBattlePveInit(const BattlePvp_LevelStatus &levelStatus)
{
	// Only targets that still live are counted.
	SetDuelLevel(levelStatus, int(std::count(BattlePVE_Enemy->Live.begin(), BattlePVE_Enemy->Live.end(), true)));
}

void BattleInfo_Ingame::SetDuelLevel(const BattlePvp_LevelStatus &levelStatus, int opponents)
{
	LevelStatus = CopyStage(&StageLevelStatus::Index, levelStatus.Level);
	// The count goes to the first enemy group alone; a layout without one keeps its own numbers.
	const auto enemy = std::ranges::find(LevelStatus->FleetInfo, Legion::Enemy, &StageLevel_GroupInfo::Legion);
	if(enemy != LevelStatus->FleetInfo.end())
		(*enemy)->ObjectiveCount = opponents;
	SetObjective(kSinkAll);
}

// A key that isn't in the table changes only the text, and the target legion and type stay as they
// were.
void BattleInfo_Ingame::SetObjective(const std::string &key)
{
	if(const Objective *known = std::ranges::find(kObjectives, key, &Objective::key); known != std::end(kObjectives)) {
		ObjectiveTargetLegion = known->legion;
		ObjectiveTargetType = known->type;
	}
	ObjectiveInfo = LocalizationText(key);
}
