#pragma once
// The words that battle, screens and records share. Every value is stored and compared as the number given.

#include "core/records/common.h"

// --- Battles and scenes

enum class BattleType { None, BattleFront, Daily01, Daily02, Daily03, Bermuda, Escort, PVP, PVE };
enum class SequenceType { Ready, Play, End, Result };
enum class SceneType { Opening, Loading, Main, Ingame, LevelEdit };
enum class DifficultyType { Normal, Hard, Impossible };
enum class ObjectiveResultType { Success, Fail, Checking };
// What a fleet group's objective counts: ships afloat, ships destroyed, ships at the goal, ships that endured.
enum class StageLevel_ObjectiveType { None, LiveCount, DestroyCount, TargetPointCount, EnduceValue };
enum class ResultType { None, Destroy, Objective };
enum class DamageType { Gun, Torpedo, Flood, Fire, DepthCharge, Aircraft };
enum class WeaponEffectType { Legacy, New };

// --- The battle camera

enum class CamModePlayType { None, Explore, Panning, Command, Automation, Tactics };
enum class CamModeGameSequence { Ready, Play, End };
enum class CamModeFocusType { None, ShipFocus, PlaneFocus };

// --- Units

enum class Legion { Neutral, Ally, Enemy };
enum class UnitType { Extra, Ship, Aircraft, SeaMine, None };
// From CV to AF ships, from F on aircraft.
enum class MainCategory { Other, CV, BB, CL, DD, SS, TV, AT, CG, TA, OA, FT, AF, F, TB, DB, FB, SC, AGR };
enum class ShipSlotStatus { Stay, Play, Destroy, Empty };
enum class YaxisStatus { Dive, Surface, Ground, Air };
enum class ModuleType { MainGun, SecondaryGun, Torpedo, Engine };
enum class DebuffType { MainGun, Torpedo, Fire, Flood };

// --- Weapons and hits

enum class ShootType { None, MainGun, SecondaryGun, Torpedo, AAGun, DepthCharge, AirGun, AirTorpedo, AirBomb, SeaMine };
enum class HitType { Normal, Ground, Sink, Out };
enum class PierceStatus { NonPierce, Pierce, OverPierce };
enum class WeaponMount { Around, Longitudinal, Transverse, DiagonalWide, Diagonal, Center, Hold };

// --- Manoeuvre and aircraft

enum class MoveAxis { Back = -1, Neutral, Forward, Reset };
enum class TurnAxis { Left = -1, Neutral, Right, Reset };
enum class FlightPlan {
	Stay = -1,
	Ready,
	Launch,
	TakeOff,
	Gathering,
	Plan,
	Induce,
	Assult,
	Escape,
	Return,
	Approach,
	Landing,
	End
};
enum class FlightSequence { None, TakeOff, Mission, Landing };

// --- Tactical AI

enum class AI_ControlType { Fleet, Auto, Manual };
// Lowest and highest current survivability, lowest and highest maximum, nearest, farthest.
enum class AI_Priority { LCS, HCS, LMS, HMS, Close, Far };
// The distances serve carrier squadrons, the named stances ships.
enum class AI_BattleRange {
	Distance1,
	Distance2,
	Distance3,
	Distance4,
	Distance5,
	Reckless,
	Offensive,
	Normal,
	Defensive,
	Evasive,
	Persistent
};
enum class AI_TargetCategory { All, All_Warship, All_Other, Leader, CV, BB, CL, DD, SS, F, TB, DB, FB, SC, AGR };
