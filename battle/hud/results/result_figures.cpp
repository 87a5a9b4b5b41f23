/*
 * Turns one ship's battle log into the figures that a weapon's result page shows. The constructor
 * picks the log's entries by weapon type: raw amounts go into Bars, finished texts into Values,
 * and the totals among the texts are summed from the bars. The page reads both lists by position,
 * so their order decides where a figure appears.
 */
#include "battle/hud/results/result_figures.h"

#include "core/kit/elements.h"
#include "core/texts/texts.h"

namespace {

std::string Whole(int value) { return Format(value, "n0"); }

// Of fires or floodings: their damage, and how many there were.
std::string Lasting(int damage, int count) { return Whole(damage) + " (" + Whole(count) + ")"; }

// No shots give a plain 0, which also avoids dividing by zero. 3 hits of 8 shots read as 37.50%.
std::string Accuracy(int hits, int shots)
{
	return shots == 0 ? "0" : OutOf(hits, shots) + " (" + Format(float(hits) * 100 / float(shots), "f2") + "%)";
}

// What the hits could have done, and how much less or more they did.
std::string ArmourEffect(int potential, int actual)
{
	if(potential == 0)
		return "0";
	// The distance from 1, either way: 2000 possible and 1500 dealt make 0.25, shown as 25% with
	// the Blocked text, and 2500 dealt make 25% with the Over text. Equal amounts read as 0% Over.
	const float share = std::abs(1 - float(actual) / float(potential));
	return Whole(potential) + " (" + Format(share * 100, "f0") + "% " +
	       LocalizationText(actual < potential ? "Statistic_Hull_Blocked" : "Statistic_Hull_Over") + ")";
}

} // namespace

ResultFigures::ResultFigures(const BattleLog &log, Result_StandardUI::DetailType type)
{
	// Sums the bars as they stand at the call, so each case must set Bars before Values. Fire and
	// flood damage has no bar and enters through besides: bars of 300, 200 and 100 with 50 of fire
	// make 650.
	auto total = [this](int besides = 0) {
		for(const Bar &bar : Bars)
			besides += bar.Amount;
		return besides;
	};
	using enum Result_StandardUI::DetailType;
	switch(type) {
	case MainGun:
		Bars = {{log.MainGun_Damage_P}, {log.MainGun_Damage_OP}, {log.MainGun_Damage_NP}};
		Values = {Lasting(log.MainGun_Fire_Damage, log.MainGun_Fire_Count),
		          Accuracy(log.MainGun_HitCount, log.MainGun_ShootCount), Whole(total(log.MainGun_Fire_Damage))};
		break;
	case Torpedo:
		Bars = {{log.Torpedo_Damage}};
		Values = {Lasting(log.Torpedo_Flood_Damage, log.Torpedo_Flood_Count),
		          Accuracy(log.Torpedo_HitCount, log.Torpedo_ShootCount), Whole(total(log.Torpedo_Flood_Damage))};
		break;
	case SecondaryGun:
		Bars = {{log.SecondaryGun_Damage_P}, {log.SecondaryGun_Damage_OP}, {log.SecondaryGun_Damage_NP}};
		Values = {Accuracy(log.SecondaryGun_HitCount, log.SecondaryGun_ShootCount), Whole(total())};
		break;
	case AAGun:
		Bars = {{log.AAGun_Damage}};
		Values = {Whole(log.AAGun_ShotDownCount)};
		break;
	case Hull:
		Bars = {{log.Hull_Damage}, {log.Hull_Damage_Debuff}};
		Values = {ArmourEffect(log.Hull_Damage_Potential + log.Hull_Damage_DebuffPotential, total()), Whole(total())};
		break;
	case FlightDeck:
		Bars = {{log.Aircraft_Fighter_Damage, "(" + Whole(log.Aircraft_Fighter_ShotDownCount) + ")"},
		        {log.Aircraft_TorpedoBomber_Damage},
		        {log.Aircraft_DiveBomber_Damage}};
		Values = {OutOf(log.Aircraft_Loss, log.Aircraft_Capacity - log.Aircraft_Loss), Whole(log.Aircraft_Sorty), Whole(total())};
		break;
	case DepthCharge:
		Bars = {{log.DepthCharge_Damage}};
		Values = {Accuracy(log.DepthCharge_HitCount, log.DepthCharge_ShootCount), Whole(log.DepthCharge_DestroyCount)};
		break;
	}
}

std::string DamageShare(int own, int sum)
{
	// A sum of 0 is answered before the division.
	return sum == 0 ? "0 (0%)" : Whole(own) + " (" + Whole(RoundToInt(float(own) * 100 / float(sum))) + "%)";
}
