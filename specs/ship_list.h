#pragma once

// Calculates every ship that the player owns, for the lobby, and finds the strongest, whose picture stands for the
// player. A ship whose type is not in the game (any more, or yet) is left out and keeps its record.
void CalculateShips();

// Names every type of ship and aircraft in the player's language again, and so the player's own. After a change of it.
void RenameUnits();
