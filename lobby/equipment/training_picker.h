#pragma once
// Who trains at the academy: any crew that serves on no ship, as many as it has places.

#include "core/game.h"

class TrainingPicker : public Component {
public:
	// Fills the popup from the stored list and opens it.
	void Academy_TrainingListRefresh();
	void Academy_TrainingChange();
	void Academy_TrainingRelease(Obj Target); // a place of the academy's screen, named by its number

private:
	Obj Window() const { return Find("Popup_AcademyTraining/Image_Popup"); }
	void Academy_TrainingCrewClick(const std::string &id);
	void ShowChoice() const;

	std::vector<std::string> TrainingCrewList; // ids, in the order chosen
};
