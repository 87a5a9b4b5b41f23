#pragma once
// A carrier from the laying of her keel to her launch: the price, her progress with a reward at each tenth of
// the way, and what shortens the wait.

#include "core/game.h"
#include "core/records/catalogue.h"

class CountPicker;

class CarrierBuild : public Component {
public:
	// Fills the popup and opens it, without a chosen category.
	void CarrierBuild_DetailRefresh(std::string Index);
	void CarrierBuild_BuildStart();
	void CarrierBuild_CategoryClick(Obj Target);
	void CarrierBuild_ResourceRefresh();
	void CarrierBuild_ResourceConfirm();
	void CarrierBuild_ProgressRewardClick(Obj Target);
	void CarrierBuild_BuildConfirm();

	void ShowTime(); // every frame while it is open
	// The launched carrier has arrived: the popup leaves, unless the player has closed it meanwhile.
	void Launched();

private:
	Obj Window() const { return Find("Popup_CarrierBuild/Image_Popup"); }
	bool IsOnSlip() const;
	void ShowState();
	void ShowStart() const;
	void ShowCategories() const;
	void ShowCategory() const;
	void ShowLaunch() const;
	void ShowProgress(DateTime now) const;
	std::string ChosenCategory() const; // a material or a kind of battle; empty: none
	Handle<CountPicker> Units() const;

	Ref<CarrierBuildStatus> CurrentCarrierBuildStatus;
	Obj RT_CarrierBuildCategory_Select; // named by its place in the table
	int m_ShownSeconds = -1;
};
