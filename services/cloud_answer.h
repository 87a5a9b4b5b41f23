#pragma once
// What a cloud function answers, as both sides read it.

#include <string>
#include <vector>

// Codes that the game treats in a way of their own; 1 to 4 ask to send the call again.
enum class AnswerCode : int {
	Success = 0,
	TryAgain = 1,
	LastTryAgain = 4,
	OutOfOrder = 900,       // the batch before this call is missing: it is sent again after that one
	DuplicateSignIn = 1000, // the account is in use on another device
	Maintenance = 1001,     // announced
	UpdateRequired = 1002,
	UnderMaintenance = 1003
};

// The code of a request that failed because the account can't be stored. The error's name tells why:
// "StorageFull", "StorageLocked" or "StorageDamaged".
constexpr int kStorageFault = 1500;

// What goes with every call. Batches of writes bear rising numbers, anew in each sign-in: the back end applies each
// once, and nothing before the batch that it follows.
struct CallParameter {
	std::string AppVersion, UUID;
	int CallVersion = 0;
	int Batch = 0; // 0: the call is none
	int After = 0; // the nearest earlier batch whose end the game doesn't know yet
};

// Keys that travel beside those of the player's records.
constexpr const char *kIconKey = "PlayerIcon";
constexpr const char *kRefusedKey = "Refused";     // in the answer to a batch: how many of its writes were
constexpr const char *kLastBatchKey = "LastBatch"; // at a sign-in: the last one that arrived in the one before
// At a sign-in, when the file of accounts was damaged: the time of the copy that took its place; empty for none.
constexpr const char *kRestoredKey = "RestoredFrom";
// At a sign-in, when fields of the account couldn't be read and are set back: the name of the file that has them.
constexpr const char *kUnreadKey = "UnreadIn";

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
