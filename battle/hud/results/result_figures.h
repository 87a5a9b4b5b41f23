#pragma once
// What the result's statistics say about one ship and one weapon, from her log.

#include <string>
#include <vector>

#include "battle/hud/results/result_standard_ui.h"
#include "battle/units/battle_log.h"

struct ResultFigures {
	struct Bar {
		int Amount;
		std::string Remark = ""; // written after the amount
	};
	std::vector<Bar> Bars;
	std::vector<std::string> Values;

	ResultFigures(const BattleLog &log, Result_StandardUI::DetailType type);
};

// "300 (25%)"
std::string DamageShare(int own, int sum);
