#pragma once

// Calculates every ship that the player owns, for the lobby, and finds the strongest, whose picture stands for the
// player. A ship whose type is not in the game (any more, or yet) is left out and keeps its record.
void CalculateShips();
