#pragma once
// A ship's strengths as every screen shows them: the six scores as a chart and as bars, and the table of all her numbers.

#include "core/game.h"

class O_CalculateShip;

// Into an element with a MeshGraphic, over the picture "Radar".
void RaderChartRefresh(Obj chart, float RadarSize, const O_CalculateShip &ship);
// The six bars below `group` (ui/card/stat_bar). With a `base`, each shows what she has beyond it.
void ShowScoreBars(Obj group, const O_CalculateShip &ship, const O_CalculateShip *base = nullptr);
// Chart and bars of a ui/card/ship_stats.
void ShowShipScores(Obj card, const O_CalculateShip &ship);
// Fills the "Content" of a ui/card/stat_table; with isUpValue each row tells how far it differs from the base.
void Ship_DetailStatusSetting(Obj Parent, const O_CalculateShip &BaseSpec, const O_CalculateShip &CurrentShip, bool isUpValue);
