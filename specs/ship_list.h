#pragma once
// The lobby's calculations: one for each ship that the player owns, and the strongest of them, which stands for
// the player. A ship whose type is not in the game (any more, or yet) is left out and keeps its record.

void CalculateShips();

// Names every type of ship and aircraft in the player's language again, and so the player's own. After a change of it.
void RenameUnits();
