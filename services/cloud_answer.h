#pragma once
// What a cloud function answers, as both sides read it.

#include <string>
#include <vector>

// Codes that the game treats in a way of their own; 1 to 4 ask to send the call again.
enum class AnswerCode : int {
	Success = 0,
	TryAgain = 1,
	LastTryAgain = 4,
	DuplicateSignIn = 1000, // the account is in use on another device
	Maintenance = 1001,     // announced
	UpdateRequired = 1002,
	UnderMaintenance = 1003
};

struct CustomExeCuteCloudScriptResult {
	int ErrorCode = 0;
	std::string Description; // for the player: the version needed, the end of the maintenance
	std::string LackItemIndex;
	std::vector<std::string> RefreshItemList;
	std::string BattleStatus;
	std::vector<std::string> BattleRewardList;
	std::string CustomData; // a JSON object of JSON texts: changed records by key
	int RefreshCallVersion = 0;
};
