#pragma once
// One of the player's parts: its lock, its level, which rises by other parts that it is fed, and its
// improvement, which costs plates and metals. The parts to feed are chosen in a second popup above it.

#include "core/game.h"
#include "core/records/owned.h"

class PartPopup : public Component {
public:
	void Part_PartClick(Ref<PossessionPart> possessionPart);
	void Part_TypeClick(Obj Target);
	void Part_LockChange(bool isLock);
	void Part_LevelUpResourceSetting();
	void Part_LevelUpResourceRefresh();
	void Part_LevelUpConfirm();
	void Part_ImprovementConfirm();

private:
	Obj Window() const { return Find("Popup_PartInfomation/Image_Popup"); }
	Obj Picker() const { return Find("Popup_PartLevelUpSelect/Image_Popup"); }
	void Part_PartPopupRefresh() const;
	void Part_OverviewRefresh() const;
	void Part_ImprovementRefresh() const;
	void Part_LevelUpResourceClick(const std::string &id);
	void ShowChoice() const;
	void ShowGrown() const;

	Ref<PossessionPart> Current_PartData;
	Obj RT_PartType_Select;
	std::vector<std::string> Part_LevelUpResourceList; // ids, in the order chosen
};
