#pragma once
// What a won battle pays more than its base: modifiers of experience, resources and wreck finds, gathered from
// the same buff lines that change a ship's stats. Only the front line and escorts have any.

#include "specs/calculate_ship.h"

class RewardSpecStatus {
public:
	// Percentages compound with each other; flat amounts are added after them.
	struct Cal_Value {
		// While lines come in, the factor in percent (0: none yet); from the first CalValue on, what it adds.
		float Multiple = 0;
		float Plus_Minus = 0;

		void SetData(const O_ModuleValue::BuffData &buffData);
		void SetData(float PremiumRate);
		float CalValue(float value);
		// One whose lines have all come in, and which adds that percentage and that amount.
		static Cal_Value Adding(float percent, float amount);

	private:
		bool multipleCheck = false;
	};

	Cal_Value ShipExp, CrewExp, Gold, Prium, Lenium, WreckChance;

	void SetBuffStatus(const O_ModuleValue::BuffData &buffData);
	// Starts anew from the ships that sailed, in the order of their slots, sunk ones included.
	void StatusMerge(const std::vector<const O_CalculateShip *> &members, int premiumCount);
	// The modified amount of "ShipExp", "CrewExp", "Gold", "Prium", "Lenium" or "WreckChance".
	float GetValue(std::string_view type, float value);

private:
	void AddLayer(const O_CalculateShip &member, const O_ModuleValue &layer);
	void AddWarEfforts(std::initializer_list<std::string_view> indexes);
};

struct RequireExperience {
	std::vector<int> ShipExp;
	std::vector<std::vector<int>> PartsExp;
	std::vector<int> CommanderExp;
};

struct UnitGachaStatus {
	std::string ShipName, Category, Index;
	int Grade = 0;
	bool Premium = false;

	UnitGachaStatus() = default;
	explicit UnitGachaStatus(const UnitSpecStatus &origin)
	    : ShipName(origin.ShipName), Category(origin.Category), Index(origin.Index), Grade(origin.Grade), Premium(origin.Premium)
	{}
};
