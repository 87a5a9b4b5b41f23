/*
 * Registers the fields of the battle-mode records and turns the tables' rows into the O_ copies.
 * The converting constructors do the reshaping once: separate fields per difficulty become lists
 * indexed by difficulty, empty route nodes and zero links are dropped, and an escort row gains a
 * key. The lookup and the reward sums then work on the copies alone, so GetPath can read the nodes
 * of a converted route without a null check.
 */
#include "core/records/battle_modes.h"

// Names stand in the order of the struct's fields, which is also the order of the stored JSON
// members. A field added to a struct belongs at the same place here. A record that extends another
// names just its base, as it has no fields of its own.
RECORD(BattleFront_Path, Index, Number, Type, StartDeploy, Scene, Level, NextNumber, MissionText, BGM)
RECORD(BattleFront_Reward, Gold, Prium, Lenium, WreckChance, WreckMax)
RECORD(BattleFront, Index, Name, Description, Objective, Background, Normal, NormalArea, NormalRange, NormalLevel,
       NormalBattleScore, Hard, HardArea, HardRange, HardLevel, HardBattleScore, Impossible, ImpossibleArea, ImpossibleRange,
       ImpossibleLevel, ImpossibleBattleScore, Reward, Exp, DialogIndex)
RECORD(BattleFront_Main, Index, Name, Description, Objective, Background, Normal, NormalArea, Hard, HardArea, Impossible,
       ImpossibleArea, Reward, Exp, DialogIndex)
RECORD(BattleDaily_Reward, Goal, Total, BasicTargetInfo, BasicObject, BasicObjectCount, BasicTargetCount, BasicAreaCount,
       BonusTargetInfo, BonusObject, BonusObjectCount, BonusTargetCount, BonusAreaCount, BasicIndex, BonusIndex, Basic, Bonus)
RECORD(BattleDaily_BermudaReward, ContainerRate, KeyRate, Gold, Prium, Lenium, WreckChance, UpRate)
RECORD(BattleDaily, Index, Name, Description, Time, DailyReward, Difficulty, EnemyLevel, GradeMin, GradeMax, ShipExp,
       ShipAdditionalExp, CrewExp, CrewAdditionalExp, BermudaReward, UnlockDiamond, Scene)
RECORD(BattleEscort, Chapter, Stage, PlayerLevel, UnlockPrice, Level, Scene, EnemyLevel)
RECORD(O_BattleFront_Path, Number, Type, StartDeploy, Scene, Level, NextNumber, MissionText, BGM)
RECORD_EXTENDS(O_BattleFront_Reward, BattleFront_Reward)
RECORD(O_BattleFront, Index, Name, Description, Objective, Background, DifficultyPrefab, DifficultyRange, DifficultyLevel,
       DifficultyBattleScore, NormalPath, HardPath, ImpossiblePath, Reward, Exp, DialogIndex)
RECORD_EXTENDS(O_BattleDaily_Reward, BattleDaily_Reward)
RECORD_EXTENDS(O_BattleDaily_BermudaReward, BattleDaily_BermudaReward)
RECORD(O_BattleDaily, Index, Name, Description, Time, DailyLevel, DailyReward, Difficulty, EnemyLevel, GradeMin, GradeMax,
       ShipExp, ShipAdditionalExp, CrewExp, CrewAdditionalExp, BermudaReward, UnlockDiamond, Scene)
RECORD(O_BattleEscort, Index, Chapter, Stage, PlayerLevel, UnlockPrice, Level, Scene, EnemyLevel)

namespace {

// Keeps the order of the nodes but leaves out empty entries, so a position in the route need not
// be the same position in the area.
Records<O_BattleFront_Path> PathOf(const Records<BattleFront_Path> &area)
{
	Records<O_BattleFront_Path> path;
	for(const Ref<BattleFront_Path> &node : area)
		if(node)
			path.push_back(std::make_shared<O_BattleFront_Path>(*node));
	return path;
}

// Sums reward times achieved count over the entries both lists have; the surplus of the longer
// list is ignored and an empty list gives 0. Rewards {100, 50, 20} with achieved {2, 1} give 200 +
// 50 = 250.
int RewardFor(const std::vector<int> &rewards, const std::vector<int> &achieved)
{
	int total = 0;
	for(size_t i = 0; i < achieved.size() && i < rewards.size(); ++i)
		total += rewards[i] * achieved[i];
	return total;
}

} // namespace

// The row's Index is not carried over, and NextNumber is filtered in the body instead of copied.
O_BattleFront_Path::O_BattleFront_Path(const BattleFront_Path &origin)
    : Number(origin.Number), Type(origin.Type), StartDeploy(origin.StartDeploy), Scene(origin.Scene), Level(origin.Level),
      MissionText(origin.MissionText), BGM(origin.BGM)
{
	// Skipping zeros closes the gaps: {4, 0, 6} becomes {4, 6}, so a link's position in the row is
	// lost.
	for(int next : origin.NextNumber)
		if(next != 0)
			NextNumber.push_back(next);
}

float O_BattleFront_Reward::DifficultyRate(DifficultyType gameDifficulty) const
{
	// Normal shares the fallback 1 with any value outside the enum.
	return gameDifficulty == DifficultyType::Hard ? 2 : gameDifficulty == DifficultyType::Impossible ? 3 : 1;
}

// The braced lists run Normal, Hard, Impossible like DifficultyType, so its number 0, 1 or 2 is
// the index into them. Changing the order of one means changing the enum and GetPath's array too.
O_BattleFront::O_BattleFront(const BattleFront &origin)
    : Index(origin.Index), Name(origin.Name), Description(origin.Description), Objective(origin.Objective),
      Background(origin.Background), DifficultyPrefab{origin.Normal, origin.Hard, origin.Impossible},
      DifficultyRange{origin.NormalRange, origin.HardRange, origin.ImpossibleRange}, DifficultyLevel{origin.NormalLevel,
                                                                                                     origin.HardLevel,
                                                                                                     origin.ImpossibleLevel},
      DifficultyBattleScore{origin.NormalBattleScore, origin.HardBattleScore, origin.ImpossibleBattleScore},
      NormalPath(PathOf(origin.NormalArea)), HardPath(PathOf(origin.HardArea)),
      ImpossiblePath(PathOf(origin.ImpossibleArea)), Reward{origin.Reward}, Exp(origin.Exp), DialogIndex(origin.DialogIndex)
{}

Ref<O_BattleFront_Path> O_BattleFront::GetPath(int difficulty, const std::string &levelIndex) const
{
	const Records<O_BattleFront_Path> *paths[] = {&NormalPath, &HardPath, &ImpossiblePath};
	// Must come before paths is indexed, and its upper limit must follow the size of that array.
	if(difficulty < 0 || difficulty > 2)
		return nullptr;
	for(const Ref<O_BattleFront_Path> &node : *paths[difficulty])
		if(node->Level == levelIndex)
			return node;
	return nullptr;
}

// Entry i of check is how many units achieved objective i, in the order of Basic.
int O_BattleDaily_Reward::GetDailyReward_Basic(const std::vector<int> &check) const { return RewardFor(Basic, check); }

int O_BattleDaily_Reward::GetDailyReward_Bonus(const std::vector<int> &check) const { return RewardFor(Bonus, check); }

// DailyLevel has no source in the row and keeps the marks from its declaration.
O_BattleDaily::O_BattleDaily(const BattleDaily &origin)
    : Index(origin.Index), Name(origin.Name), Description(origin.Description), Time(origin.Time), DailyReward{origin.DailyReward},
      Difficulty(origin.Difficulty), EnemyLevel(origin.EnemyLevel), GradeMin(origin.GradeMin), GradeMax(origin.GradeMax),
      ShipExp(origin.ShipExp), ShipAdditionalExp(origin.ShipAdditionalExp), CrewExp(origin.CrewExp),
      CrewAdditionalExp(origin.CrewAdditionalExp), BermudaReward{origin.BermudaReward}, UnlockDiamond(origin.UnlockDiamond),
      Scene(origin.Scene)
{}

// The row has no key, so one is made from its two numbers. The underscore between them keeps
// chapter 1, stage 12 ("1_12") apart from chapter 11, stage 2 ("11_2").
O_BattleEscort::O_BattleEscort(const BattleEscort &origin)
    : Index("BattleEscort_" + std::to_string(origin.Chapter) + "_" + std::to_string(origin.Stage)), Chapter(origin.Chapter),
      Stage(origin.Stage), PlayerLevel(origin.PlayerLevel), UnlockPrice(origin.UnlockPrice), Level(origin.Level),
      Scene(origin.Scene), EnemyLevel(origin.EnemyLevel)
{}
