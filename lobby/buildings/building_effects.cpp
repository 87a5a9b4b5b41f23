/*
 * Turns the tables of building values into labelled rows of text for one building type and level.
 * BuildingEffects picks the table by the type's name, and each value is looked up for the level
 * and formatted as a count, a percentage or a duration. The level-up panel sets the rows of two
 * levels side by side by index, so the number and order of a type's rows must not depend on the
 * level.
 */
#include "lobby/buildings/building_effects.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "lobby/frame/window_clock.h"
#include "rules/war_effort.h"

namespace {

using Effects = std::vector<BuildingEffect>;

std::string Percent(float value) { return Format(value) + "%"; }

// An effect that the port has at no level is not listed.
Effects PortEffects(const PortStatus &port, int level)
{
	auto number = [level](const auto &byLevel) { return Format(Nearest(byLevel, level), "n0"); };
	// True if some level has a value other than 0. As it asks about all levels and not the current
	// one, a row that is 0% now and 5% later is listed at both.
	auto isUsed = [](const std::vector<float> &byLevel) { return std::ranges::any_of(byLevel, std::identity()); };
	Effects effects{{"UI_PopUp_UpgradeEffect_Port_01", number(port.MaterialStorage)},
	                {"UI_PopUp_UpgradeEffect_Port_02", number(port.StoneWoodStorage)},
	                {"UI_PopUp_UpgradeEffect_Port_03", number(port.StoneWoodStorage)}};
	if(isUsed(port.SupplyTimeReduce))
		effects.push_back({"UI_PopUp_UpgradeEffect_Port_04", "-" + number(port.SupplyTimeReduce) + "%"});
	if(isUsed(port.SupplyBonus))
		effects.push_back({"UI_PopUp_UpgradeEffect_Port_05", number(port.SupplyBonus) + "%"});
	return effects;
}

Effects FactoryEffects(const FactoryStatus &factory, int level)
{
	// The perk raises the odds by a share of themselves: 10 with a perk of 20 gives 10 + 10 * 20 *
	// 0.01 = 12.
	auto withPerk = [perk = WarEffortValue(kNewFurnaces)](float odds) { return odds + odds * perk * 0.01f; };
	const float first = withPerk(Nearest(factory.First, level)), second = withPerk(Nearest(factory.Second, level));
	const float ten = Nearest(factory.TenPlate, level), eight = Nearest(factory.EightPlate, level);
	// The last row of each three is what remains to 100, so the perk's gain is taken from it: 12
	// and 30 leave 58. The perk does not touch the plate odds.
	return {{"UI_PopUp_UpgradeEffect_Factory_03", Percent(first)},
	        {"UI_PopUp_UpgradeEffect_Factory_02", Percent(second)},
	        {"UI_PopUp_UpgradeEffect_Factory_01", Percent(100 - first - second)},
	        {"UI_PopUp_UpgradeEffect_Factory_06", Percent(ten)},
	        {"UI_PopUp_UpgradeEffect_Factory_05", Percent(eight)},
	        {"UI_PopUp_UpgradeEffect_Factory_04", Percent(100 - ten - eight)}};
}

} // namespace

Effects BuildingEffects(std::string_view type, int level)
{
	// Bound by position: the names must follow the order of the fields in BuildingStatus, and a
	// field added there needs a name here.
	const auto &[command, port, station, factory, dockyard, lab, academy] = Tables().BuildingStatus;
	auto number = [level](const auto &byLevel) { return Format(Nearest(byLevel, level), "n0"); };
	auto duration = [level](const auto &byLevel) { return PlainClock(Nearest(byLevel, level)); };
	if(type == "NavalCommand")
		return {{"UI_PopUp_UpgradeEffect_HQ_01", Format(level, "n0")},
		        {"UI_PopUp_UpgradeEffect_HQ_02", number(command.FleetLimit)},
		        {"UI_PopUp_UpgradeEffect_HQ_03", number(command.MaterialPerHour)}};
	if(type == "Port")
		return PortEffects(port, level);
	if(type == "TrainStation")
		return {{"UI_PopUp_UpgradeEffect_Train_01", number(station.Gold)},
		        {"UI_PopUp_UpgradeEffect_Train_02", number(station.Material)},
		        {"UI_PopUp_UpgradeEffect_Train_03", number(station.Prium)},
		        {"UI_PopUp_UpgradeEffect_Train_04", number(station.Lenium)},
		        {"UI_PopUp_UpgradeEffect_Train_05", number(station.Stone)},
		        {"UI_PopUp_UpgradeEffect_Train_06", number(station.Wood)}};
	if(type == "Factory")
		return FactoryEffects(factory, level);
	if(type == "Dockyard")
		return {{"UI_PopUp_UpgradeEffect_Shipyard_01", number(dockyard.Slot)},
		        {"UI_PopUp_UpgradeEffect_Shipyard_02", duration(dockyard.OverhaulTime)}};
	if(type == "Academy")
		return {{"UI_PopUp_UpgradeEffect_Academy_01", duration(academy.RecruitTime)},
		        {"UI_PopUp_UpgradeEffect_Academy_02", number(academy.BaseProficiency) + "%"},
		        {"UI_PopUp_UpgradeEffect_Academy_03", number(academy.TrainingSlot)},
		        {"UI_PopUp_UpgradeEffect_Academy_04", number(academy.TrainingExperience)}};
	if(type == "Lab")
		return {{"UI_PopUp_UpgradeEffect_Lab_01", number(lab.ConsumableReduce) + "%"},
		        {"UI_PopUp_UpgradeEffect_Lab_02", number(lab.ConsumableCount)}};
	return {};
}
