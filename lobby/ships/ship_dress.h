#pragma once
// The ship window's tab of paint, signal flags and ensigns. Each of the three lists has a chosen row, and she
// is seen in all three; words, price and buttons are about the row that was tapped last.

#include <array>

#include "core/records/catalogue.h"
#include "core/records/owned.h"
#include "lobby/ships/dock_view.h"

// What she wears.
Dress DressOf(const PossessionShip &ship);

class ShipDress : public Component {
public:
	void Begin(); // with what she wears chosen
	void Ship_CustomizationRefresh();
	void Ship_CustomizationSlotClick(Obj Target);
	void Ship_CustomizationPurchase();
	void Ship_CustomizationEquip();

private:
	struct List {
		Records<CamouflageStatus> Offers;
		Obj Chosen; // a row
	};

	Obj Tab() const { return Find("Group_ShipInfomation/Group_Customization"); }
	void ShowOffers(size_t kind);
	void Select(size_t kind, Obj row);
	const CamouflageStatus &ChosenItem(size_t kind) const;
	void ShowChoice() const;

	std::array<List, 3> m_Lists; // in the order of kDressKinds
	size_t m_LastKind = 0;
};
