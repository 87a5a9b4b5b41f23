/*
 * Lists for RECORD the fields of BattlePve and of the structs nested in it, which come first
 * because it holds them as members.
 */
#include "core/records/fortress.h"

// The rows of a stage share a Title, so FindBy on Title gives just the first of them. To reach one
// row, compare Difficulty as well.
RECORD(BattlePve::BattlePve_Map, ResourceSmall, ResourceInfo)
RECORD(BattlePve::BattlePve_Objective, Type, Value)
RECORD(BattlePve::BattlePve_BadgeChange, Rate, Type)
RECORD(BattlePve::BattlePve_EXP, Fleet, CoastGun, Base, Fortress)
RECORD(BattlePve::BattlePve_Reward, Type, Index, LimitFree, LimitPurchase, CostType, CostValue)
RECORD(BattlePve, Index, Difficulty, Title, Description, Schedule, ScheduleStart, ScheduleEnd, Map, Objective, StartSP,
       EnemyLevel, StageLevel, BadgeChangeWin, BadgeChangeLose, ShipExp, CrewExp, Reward)
