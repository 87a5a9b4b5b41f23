#pragma once
// A fortress game is left only by its result. For a journey that can't play for one:
//
//     rout enemies         or `allies`: in the player's turn, all units of that side are lost

// Whether a fortress map waits for the player's move.
bool CanRout();
