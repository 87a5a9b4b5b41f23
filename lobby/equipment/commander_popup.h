#pragma once
// One commander of the catalogue with skills and history. One who serves the player is fed here; any other
// can be recruited.

#include "core/game.h"
#include "core/records/catalogue.h"
#include "core/records/owned.h"

class FeedingPanel;

class CommanderPopup : public Component {
public:
	// Fills the popup and opens it.
	void Commander_PopupRefresh(std::string Index);
	void Commander_TypeClick(Obj Target);
	void Commander_SkillClick(Obj Target);
	// `food` is the row's number.
	void Commander_LevelUpResourceClick(int food) { Feed(food, 1); }
	void Commander_LevelUpResourceClick_All(int food);
	void NavalCommand_CommanderPurchase();

private:
	Obj Window() const { return Find("Popup_CommanderInfomation/Image_Popup"); }
	Handle<FeedingPanel> Feeding() const;
	void ShowCard() const;
	void ShowRecruiting() const;
	void ShowTab();
	void ShowSkills();
	void DescribeSkill() const;
	void Commander_HistoryRefresh() const;
	void Feed(int food, int count);

	Ref<CommanderStatus> Current_CommanderStatus;
	Ref<CommanderData> Current_CommanderData; // none: not recruited yet
	Obj RT_CommanderType_Select, RT_CommanderSkill_Select;
};
