#pragma once
// The result of a front-line or ranked battle in two pages: a card for each slot of the fleet, and
// each ship's figures by weapon. It is filled once: its cards are copies of the first, its bars are
// shortened from the length that the layout gives them, and a ship tells her gains only once.

#include "battle/hud/results/result_screen.h"

class Result_StandardUI : public ResultScreen {
public:
	enum class InfoType { Overview, Detail };
	enum class DetailType { MainGun, Torpedo, SecondaryGun, AAGun, Hull, FlightDeck, DepthCharge };

	// Before the battle: what the ships gained in others, whose results show no cards, is not this one's.
	static void ForgetEarlierGains();

	void SwitchInfoType();
	void SwitchDetailInfoType(const Object *tab);

private:
	void Fill() override;
	void SetInfoType();
	void SetDetailInfoType(DetailType type);
	void ShowCards();

	InfoType m_InfoType = InfoType::Overview;
};
