#pragma once
// The train station's screen: four lines, and for the chosen one the cargo, the split and the duration of its run.
// Its clocks are drawn by train_times.cpp.

#include "core/game.h"

struct TrainData;

class Manager_TrainStation : public Component {
public:
	Obj RT_TrainStation;
	Obj RT_TrainStation_TrainSlotSelect;  // named by its line
	Obj RT_TrainStation_RewardSlotSelect; // named by its cargo; none while the line has a run
	int Time = 7200;                      // of the run, in seconds

	void TrainStation_Start();
	Routine TrainStation_EndPresentation();
	void TrainStation_Refresh();
	void TrainStation_TrainSlotClick(Obj Target);
	void TrainStation_SlotUnlock();
	void TrainStation_InfoRefresh();
	void TrainStation_TimeClick(std::string Dir);
	void TrainStation_RewardSlotClick(Obj Target);
	void TrainStation_RewardSlider(Obj slider);

	void TrainStation_TrainStart();
	void TrainStation_ConfirmSetting();
	// A watched ad triples the next unloading, of whichever line and however much later.
	static bool isAds();
	static void TrainStation_AdsConfirm();
	void TrainStation_Confirm() { Unload(false); }
	void TrainStation_Restart() { Unload(true); }
	void TrainStation_TrainCancelSetting();
	void TrainStation_TrainCancel();

private:
	int Line() const; // -1 while none is chosen
	TrainData PlannedRun(const Obj &cargo) const;
	void ChooseLine(Obj tile);
	void TrainStation_SlotPurchaseSetting(std::string_view Type);
	void OfferPremiumLine();
	void TrainStation_TimeRefresh() const;
	void TrainStation_RewardCalculate() const;
	void Unload(bool isRestart);

	bool m_IsSettingSliders = false; // they call their handler then too
};
