#pragma once
// Every bonus of a ship, whatever it comes from, is a line: a stat, an amount, and up to three conditions
// (where the ship stands in the formation, which ships it is for, what its strength follows). All lines of
// one kind of source are a layer: their percentages add up, while those of successive layers compound.

#include "core/records/catalogue.h"
#include "core/records/owned.h"
#include "specs/aircraft_spec.h"
#include "specs/equipment_spec.h"
#include "specs/ship_spec.h"

class O_ModuleValue {
public:
	struct BuffData {
		std::string Line;   // "Front", "Mid" or "Back" of the formation; anything else is no condition
		std::string Target; // code of the ships or aircraft it is for; empty: all
		std::string Category, Type, CalType;
		float Value = 0;
		std::string Term;                   // commanders: the ships that the strength counts in the running battle, one of
		                                    // "AL" allies afloat, "FG" allies sunk, "EL" enemies afloat, "ED" enemies sunk
		std::string TermTarget;             // carried from the table
		std::string TermCategory, TermType; // crews: the stat that the strength follows,
		float TermTargetValue = 0;          // and its value at full strength; 0 is no condition

		bool GetBuffLineCheck(int formationX) const;
		bool GetBuffTargetCheck(const O_ShipSpecStatus &shipSpec, bool leader) const;
		bool GetBuffTargetCheck(const O_AircraftSpecStatus &aircraftSpec) const;
		template<class Spec>
		float GetBuffTermCheck(const Spec &spec) const
		{
			return TermTargetValue == 0 ? 1 : spec.GetStatus(TermCategory, TermType) / TermTargetValue;
		}
		float GetBuffTermCheck() const;
	};

	std::vector<BuffData> BuffList;

	void SetData(const O_PartStatus &partStatus);
	void SetData(const CamouflageStatus &camouflageStatus);
	void SetData(const WarEffortStatus &warEffortStatus);
	void SetData(const ModernizationData &modernizationData);
	void SetData(const ConsumableStatus &consumableStatus, int level);
	void SetData(const O_CrewStatus &crewStatus);
	void SetData(const CommanderStatus &commanderStatus, int rate);
	void SetData(const SynergyStatus &synergyStatus, int stack);

private:
	BuffData &Add(const std::string &category, const std::string &type, const std::string &calType, float value);
};
