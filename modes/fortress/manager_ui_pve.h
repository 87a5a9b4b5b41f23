#pragma once
// The front door of the fortress mode: the stages that are open, with their difficulties and the exchange of badges,
// and the result of a game. It outlives scenes, as the level does. It stores, sends and grants nothing.

#include "battle/control/battle_partners.h"
#include "core/kit/singleton.h"
#include "modes/fortress/pve_info.h"

class Manager_UI_PVE : public Orvendale::Singleton<Manager_UI_PVE>, public FortressMode {
public:
	static constexpr float kCoverTime = 0.3f;

	::PveInfo PveInfo;
	Obj CurrentLevel;

	void OnCreated() override;
	void OnStep() override;

	void Open(const std::string &type); // "Result", or else the stages
	void Close();
	void Abandon() override;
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
	void ShowDifficulty(int difficulty);
	void ShowTickets();
	void ShowBadges();
	void ShowEntry(const Obj &entry, size_t firstRow);
	void ShowInfo(const Obj &panel);
	void ShowReward(const Obj &panel);
	void EndLevel();
	Routine _Stage_Battle();

	Obj m_Root, MapInfo, m_Tickets;
	std::string m_PlayerId; // who has opened it last
	std::string Current_Stage;
	int Current_DifficultyType = 0;
	int m_ShownSeconds = -1; // until the next ticket
	Ref<BattlePve> Current_BattlePve;
	std::vector<size_t> sort_Event; // the first rows of the listed stages: the free ones, then those that are over
	std::vector<Obj> stageButtonList;
};
