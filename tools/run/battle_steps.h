#pragma once
// Battles for journeys and tests, without the screens that lead to them. The steps, after `start scene=Managers`
// or in the lobby:
//
//     battle 1_5_Normal_2            a layout of the campaign, with fleet 0; waits until the loading panel has gone
//     battle Battlefront_1_1 1       a front's last battle, with fleet 1; -1 takes the layout's own ships
//     battle DailyMission_001        also Bermuda_01, BattleEscort_1_1 and Ranked (against the next opponent)
//     battle Fortress                as on the fortress map, against the fleet's own likeness
//     sink enemies                   or `allies`, or a group's number; `sink 1 2`: only two of it
//     damage 0 60                    unit 0 loses that many percent of her hit points
//     timeleft 5                     the battle's clock jumps
//     touch 3                        taps unit 3 where she is in the picture
//     focus off                      the game goes into the background
//     watch Sequence = Result        waits until the battle says so; see kReadings
//     watch Order/2 = Attack

#include <string>

#include "core/game.h"

class UnitControl;

// False when the launch was refused.
bool LaunchBattle(const std::string &name, int fleetNum);
// As if the first unit of the other side had hit her.
void Sink(UnitControl &unit);
