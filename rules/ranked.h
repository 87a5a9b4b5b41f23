#pragma once
// What the game and the back end ask of the ranked records in force, beside the records' own operations.

constexpr int kOpponentSlots = 5;

// Every account holds a state; it is blank until the player's first visit.
bool HasRankedState();
// The player has that fleet, and a warship in it.
bool CanFightRanked(int fleetNum);
bool HasFleetToFight(); // any that can; the fortress map asks for the same

// The back end leaves a slot empty where it finds no player. The computer's fleet follows the player's own.
enum class Computer { WhereMissing, Anew };
void AddComputerOpponents(Computer which);
