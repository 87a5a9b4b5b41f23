#pragma once
// The port's last tab: a chart for each chapter with its three convoy routes. A fleet is sent out, earns by the cycle,
// and is called home, or has to fight once the risk is full. Its clocks are drawn by escort_times.cpp.

#include "core/game.h"
#include "core/records/catalogue.h"

class PortEscorts : public Component {
public:
	void Port_EscortRefresh();
	void Port_EscortChapterClick(Obj Target);
	void Port_EscortQuestion();
	void Port_EscortDeploy(int Stage);
	void Port_EscortDeployConfirm();
	void Port_EscortCancelSetting(int Stage);
	void Port_EscortCancel();
	void Port_EscortBattle(int Stage);

private:
	void ShowChapter();

	Obj RT_Port_EscortChapterSelect;
	Ref<EscortStatus> CurrentEscortStatus; // being deployed or ceased
};
