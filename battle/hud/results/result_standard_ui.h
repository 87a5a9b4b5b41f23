#pragma once
// The result of a front-line or ranked battle in two pages: a card for each slot of the fleet, and
// each ship's figures by weapon. It is filled once: its cards are copies of the first, and its bars
// are shortened from the length that the layout gives them.

#include "battle/hud/hud_panel.h"

class Result_StandardUI {
public:
	enum class InfoType { Overview, Detail };
	enum class DetailType { MainGun, Torpedo, SecondaryGun, AAGun, Hull, FlightDeck, DepthCharge };

	Result_StandardUI() = default;
	explicit Result_StandardUI(Obj root) : m_Root(root) {}

	void SetData(bool view);
	void SwitchInfoType();
	void SwitchDetailInfoType(const Object *tab);

private:
	void SetInfoType();
	void SetDetailInfoType(DetailType type);
	void ShowCards();

	Obj m_Root;
	InfoType m_InfoType = InfoType::Overview;
};
