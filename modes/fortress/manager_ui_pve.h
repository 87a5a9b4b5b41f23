#pragma once
// The front door of the fortress mode: the stages that are open, with their difficulties and the exchange of badges,
// and the result of a game. It outlives scenes, as the level does. It stores, sends and grants nothing.

#include "core/kit/singleton.h"
#include "core/records/enums.h"
#include "core/records/fortress.h"

enum class StageSchedule { Ready, Free, Close };
void SetSchedule(BattlePve &row);
StageSchedule ScheduleType(const BattlePve &row);
int ExchangeLimit(const BattlePve &row);

// The player's tickets, badges and purchases, for one run of the game.
struct PveInfo {
	static constexpr int kTickets = 3, kBadgeLimit = 10000;
	struct Stage {
		bool Purchase = false;
		std::map<std::string, int> Exchanges; // by difficulty
	};

	DateTime NextChargeTime = World::Get().Clock.UtcNow().AddDays(1);
	int Ticket = 1;
	std::map<std::string, int> Badges{{"Bronze", kBadgeLimit}, {"Silver", kBadgeLimit}, {"Gold", kBadgeLimit}};
	std::map<std::string, Stage> Stages; // by title

	void Refresh(); // a ticket that is due
	bool PurchaseCheck(const BattlePve &row) { return Stages[row.Title].Purchase; }
	int &Exchanges(const BattlePve &row) { return Stages[row.Title].Exchanges[row.Difficulty]; }
	bool IsOpen(const BattlePve &row);
	bool CanExchange(const BattlePve &row);
	void GetReward(const BattlePve &row); // one exchange, if it can be had
};

class Manager_UI_PVE : public Orvendale::Singleton<Manager_UI_PVE> {
public:
	static constexpr float kCoverTime = 0.3f;

	::PveInfo PveInfo;
	Obj CurrentLevel;

	void OnCreated() override;
	void OnStep() override;

	void Open(const std::string &type); // "Result", or else the stages
	void Close();
	void Abandon(); // the level too, when the player leaves for the title
	bool EventEmpty();

	void Stage_Select(const std::string &stage, int difficulty);
	void Difficulty_Select(int difficulty);
	void MapInfo_Open();
	void MapInfo_Close();
	void Stage_Purchase();
	void Stage_Reward();
	void Stage_Battle();
	void Stage_BattleResult(ObjectiveResultType result);
	void Stage_BattleEnd();
	void PVE_Backbutton();
	void PVE_HomeButton();

private:
	void SortEvents();
	void Refresh(int difficulty);
	void ShowTickets();
	void ShowBadges();
	void ShowEntry(const Obj &entry, size_t firstRow);
	void ShowInfo(const Obj &panel);
	void ShowReward(const Obj &panel);
	void EndLevel();
	Routine _Stage_Battle();

	Obj m_Root, MapInfo, m_Tickets;
	std::string Current_Stage;
	int Current_DifficultyType = 0;
	Ref<BattlePve> Current_BattlePve;
	std::vector<size_t> sort_Event; // the first rows of the listed stages: the free ones, then those that are over
	std::vector<Obj> stageButtonList;
};
