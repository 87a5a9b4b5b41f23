/*
 * Gathers the buff lines that bear on battle rewards into six modifiers and applies them to base
 * amounts. StatusMerge empties the object, lets the battle type decide which sources count, and
 * sends their lines through SetBuffStatus to the modifiers; lines that belong to a ship first pass
 * the filter in AddLayer. GetValue then picks a modifier by name. All lines must be in before the
 * first GetValue, because that call turns the modifier's factor into an increase for good.
 */
#include "specs/reward_spec.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "specs/surroundings.h"

namespace {

constexpr float kPremiumRate = 10; // percent a premium ship

} // namespace

void RewardSpecStatus::Cal_Value::SetData(const O_ModuleValue::BuffData &buffData)
{
	// Multiple 0 stands for no percentage yet, so the first line starts from 100. Lines of 10 and
	// 20 percent take it from 100 to 110 to 132, not to 130.
	if(buffData.CalType == "Per_Multiply")
		Multiple = (Multiple == 0 ? 100 : Multiple) * (buffData.Value * 0.01f + 1);
	else
		Plus_Minus += buffData.Value;
}

void RewardSpecStatus::Cal_Value::SetData(float PremiumRate)
{
	// A rate of 0 still lifts an empty Multiple to 100, which CalValue takes off again, so nothing
	// is added.
	Multiple = (PremiumRate * 0.01f + 1) * (Multiple == 0 ? 100 : Multiple);
}

float RewardSpecStatus::Cal_Value::CalValue(float value)
{
	// Turns the factor into an increase: 132 becomes 32, and with a flat 5 a value of 200 gives 5
	// + 1.32 * 200 = 269. An untouched 0 must stay 0, or the value would be cancelled out.
	if(!multipleCheck && Multiple != 0)
		Multiple -= 100;
	// Without this mark every further call would take off another 100.
	multipleCheck = true;
	return Plus_Minus + (Multiple * 0.01f + 1) * value;
}

RewardSpecStatus::Cal_Value RewardSpecStatus::Cal_Value::Adding(float percent, float amount)
{
	Cal_Value value;
	value.Multiple = percent;
	value.Plus_Minus = amount;
	// The percentage is already an increase, so CalValue must not take 100 off it.
	value.multipleCheck = true;
	return value;
}

void RewardSpecStatus::SetBuffStatus(const O_ModuleValue::BuffData &line)
{
	bool experience = line.Category == "EXP";
	if(!experience && line.Category != "Reward")
		return;
	if(line.Type == "WarshipEXP" || (experience && line.Type == "All"))
		ShipExp.SetData(line);
	// Not an else: an "EXP" line for "All" raises ship and crew experience alike.
	if(line.Type == "CrewEXP" || (experience && line.Type == "All"))
		CrewExp.SetData(line);
	if(experience)
		return;
	if(line.Type == "Gold")
		Gold.SetData(line);
	else if(line.Type == "Prium")
		Prium.SetData(line);
	else if(line.Type == "Lenium")
		Lenium.SetData(line);
	else if(line.Type == "WreckChance")
		WreckChance.SetData(line);
}

void RewardSpecStatus::AddLayer(const O_CalculateShip &member, const O_ModuleValue &layer)
{
	// A line counts only if it passes both checks for this ship, the one on her line and the one
	// on her type and leadership.
	for(const O_ModuleValue::BuffData &line : layer.BuffList)
		if(line.GetBuffLineCheck(member.m_LineX) && line.GetBuffTargetCheck(*member.m_ShipSpecStatus, member.m_Leader))
			SetBuffStatus(line);
}

// Research pays once for the fleet, whoever sails in it.
void RewardSpecStatus::AddWarEfforts(std::initializer_list<std::string_view> indexes)
{
	// Only efforts that the player owns and that are asked for are collected. Their lines skip the
	// checks in AddLayer, as no ship is involved.
	O_ModuleValue lines;
	for(const std::string &owned : Player().BuildingData.NavalCommandData.WarEffortList)
		if(std::find(indexes.begin(), indexes.end(), owned) != indexes.end())
			if(const auto &entry = FindIndex(Tables().WarEffortStatusList, owned))
				lines.SetData(*entry);
	for(const O_ModuleValue::BuffData &line : lines.BuffList)
		SetBuffStatus(line);
}

void RewardSpecStatus::StatusMerge(const std::vector<const O_CalculateShip *> &members, int premiumCount)
{
	*this = {};
	const BattleInfo_Fleet *battle = HeldBattle();
	BattleType mode = battle ? battle->BattleType : BattleType::None;
	if(mode == BattleType::Escort)
		return AddWarEfforts({kConvoySchool});
	// With no battle held the mode is None, so the modifiers stay empty and GetValue returns its
	// input.
	if(mode != BattleType::BattleFront)
		return;

	auto fromAll = [&](O_ModuleValue O_CalculateShip::*layer) {
		for(const O_CalculateShip *member : members)
			AddLayer(*member, member->*layer);
	};
	// What the fleet has in common is on every ship, but counts once.
	auto fromFirst = [&](O_ModuleValue O_CalculateShip::*layer) {
		if(!members.empty())
			AddLayer(*members[0], members[0]->*layer);
	};
	fromAll(&O_CalculateShip::mv_Camouflage);
	fromAll(&O_CalculateShip::mv_NationalFlag);
	fromAll(&O_CalculateShip::mv_SignalFlag);
	AddWarEfforts({kPrizeLaw, kWarCouncil});
	fromAll(&O_CalculateShip::mv_Modernization);
	fromFirst(&O_CalculateShip::mv_Consumable);
	fromAll(&O_CalculateShip::mv_Crew);
	fromFirst(&O_CalculateShip::mv_Commander);
	fromFirst(&O_CalculateShip::mv_Synerge);
	// Three premium ships give 30 percent, compounded with what the lines gave. Experience gets
	// nothing from it.
	for(Cal_Value *value : {&Gold, &Prium, &Lenium, &WreckChance})
		value->SetData(float(premiumCount) * kPremiumRate);
}

float RewardSpecStatus::GetValue(std::string_view type, float value)
{
	if(type == "ShipExp")
		return ShipExp.CalValue(value);
	if(type == "CrewExp")
		return CrewExp.CalValue(value);
	if(type == "Gold")
		return Gold.CalValue(value);
	if(type == "Prium")
		return Prium.CalValue(value);
	if(type == "Lenium")
		return Lenium.CalValue(value);
	if(type == "WreckChance")
		return WreckChance.CalValue(value);
	// An unknown type is no error: its value comes back unchanged.
	return value;
}
