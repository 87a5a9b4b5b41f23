#pragma once
// The laboratory's screen: levels of consumables, the tree of aircraft, the analysis of a ship and the modules that
// came of it.

#include "core/game.h"

class Manager_Lab : public Component {
public:
	Obj RT_Lab;
	Obj RT_Type_Select;
	Obj Lab_Consumable_Select;
	Obj RT_AircraftNation_Select;

	void Lab_Start();
	Routine Lab_EndPresentation();
	void Lab_TypeClick(Obj Target);
	void ShowTab();

	void Lab_ConsumableClick(Obj Target);
	void Lab_ConsumableLevelUp();

	void Lab_AircraftNationClick(Obj Target);
	void Lab_AircraftResearchRefresh();
	void Lab_AircraftResearchClick(const std::string &Index);

	void Lab_AnalysisRefresh();
	void Lab_AnalysisTargetShipClick();
	void Lab_AnalysisShipConfirm();
	void Lab_AnalysisStart(); // asks first; a call while it asks starts
	void Lab_AnalysisConfirm();
	void ShowAnalysisTime();
	void ShowAnalysisDots() const; // on the home and on its tab

	void Lab_ModernizationRefresh();

private:
	void Lab_ConsumableRefresh() const;
	void Lab_ConsumableInfoRefresh() const;
	void Lab_AircraftRefresh();

	std::string m_PickedShip;   // in the list
	std::string m_AnalysisShip; // taken from there, and not yet started
};
