#pragma once
// The academy: a free recruit now and then, the list of all crews, the places in which some train, and retirement.
// Its clocks are drawn by recruit_times.cpp.

#include "core/game.h"

struct PossessionCrew;

class Manager_Academy : public Component {
public:
	Obj RT_Academy;

	void Academy_Start();
	Routine Academy_EndPresentation();
	void Academy_TypeClick(Obj Target);
	void ShowTab();

	void Academy_RecruitRefresh();
	void Academy_Recruit();

	void Academy_CrewListRefresh();
	void Academy_CrewLimitPurchase();

	void Academy_TrainingRefresh();
	void Academy_TrainingSlotClick(Obj Target);

	void Academy_RetireRefresh();
	void Academy_RetireCancel();
	void Academy_Retire();
	void Academy_RetireConfirm();

private:
	void Academy_RecruitResultSetting(const PossessionCrew &crew);
	void Academy_RetireCrewClick(const std::string &id);
	void ShowRetirement() const;

	Obj Academy_Type_Select;
	std::vector<std::string> RetireCrewList; // ids, in the order chosen
	int m_Retirable = 0;                     // how many the list offers
};
