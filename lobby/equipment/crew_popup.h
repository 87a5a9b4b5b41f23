#pragma once
// One crew: its story and skills, its lock, and the food that raises its proficiency.

#include "core/game.h"
#include "core/records/owned.h"

class FeedingPanel;

class CrewPopup : public Component {
public:
	// Fills the popup and opens it. A record without an id stands for a crew that is not owned: that can only be read.
	void Crew_CrewPopupRefresh(Ref<PossessionCrew> possessionCrew);
	void Crew_TypeClick(Obj Target);
	void Crew_LockChange(bool isLock);
	// `food` is the row's number.
	void Crew_LevelUpResourceClick(int food) { Feed(food, 1); }
	void Crew_LevelUpResourceClick_All(int food);

private:
	Obj Window() const { return Find("Popup_CrewInfomation/Image_Popup"); }
	bool IsOwned() const { return !Current_CrewData->InstanceId.empty(); }
	void ShowTab() const;
	Handle<FeedingPanel> Feeding() const;
	void Feed(int food, int count);

	Ref<PossessionCrew> Current_CrewData;
	Obj RT_CrewType_Select;
};
