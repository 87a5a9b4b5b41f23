#pragma once
// One set of tactics as the AI reads it: whom to go for, in which order to look at them, and how far to keep
// off. The tables and the player's own tactics say the same in words; unknown words are passed over.

#include <string>
#include <vector>

#include "core/records/enums.h"

struct CVTacticsData;
struct TacticsStatus;

struct AI_TacticsStatus {
	std::vector<AI_TargetCategory> Target_CategoryTypeList; // the most wanted first
	AI_Priority Target_Priority = AI_Priority::Close;
	AI_BattleRange Target_Distance = AI_BattleRange::Normal;
	bool ai_BattleRangeStatic = false; // always the far end of the range's band

	static AI_TargetCategory GetShipType_Equal(MainCategory category);
	static AI_TargetCategory GetShipType_Counter(MainCategory category);
	static AI_BattleRange ReadBattleRange(const std::string &word);
	// A distance by itself, not a share of her weapons' range.
	static bool IsFixed(AI_BattleRange kind) { return kind <= AI_BattleRange::Distance5; }

	// For a ship of that category.
	void AiSetting_Custom(MainCategory category, const TacticsStatus &tacticsStatus);
	// For a squadron of that kind.
	void AiSetting(MainCategory type, const CVTacticsData &cvData);
	void AiSetting_Fighter(const std::vector<std::string> &target_Category);
	void AiSetting_Attacker(const std::vector<std::string> &target_Category, const std::string &target_Priority);

	float Get_AI_BattleRange(float standardRange) const;
};
