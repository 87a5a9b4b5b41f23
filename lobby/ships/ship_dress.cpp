/*
 * Lets the player try on, buy and wear the three kinds of dress in kDressKinds. Begin must run
 * first, because it fills each list's offers and chosen row, on which the other methods build. A
 * tap changes only the choice and the preview; buying and equipping act on the choice of the kind
 * tapped last, queue a write once the rule has accepted them, and then redraw rows and panel. The
 * number in a row's name is its index in Offers, which links a tapped object to its item.
 */
#include "lobby/ships/ship_dress.h"

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/frame/manager_ui.h"
#include "rules/ship.h"
#include "specs/ship_spec.h"

using namespace StaticFunction;

COMPONENT(ShipDress)
HANDLERS(ShipDress, Ship_CustomizationSlotClick, Ship_CustomizationPurchase, Ship_CustomizationEquip)

namespace {

constexpr int kRows = 20;
// In the order of kDressKinds, as m_LastKind picks the entry. These are stems: buying from kind 1
// gives UI_Menu_Port_01_03_Signals_Notice, and wearing from it ends in _Equip instead.
constexpr const char *kNotices[] = {"UI_Menu_Port_01_03_Camouflages", "UI_Menu_Port_01_03_Signals", "UI_Menu_Port_01_03_Flag"};

const Ref<PossessionShip> &Ship() { return Manager_UI::Instance()->Current_ShipData; }

std::string GroupOf(size_t kind) { return std::string("Group_") + kDressKinds[kind].Name; }

void DrawRow(const Obj &row, const CamouflageStatus &item, bool isOwned, bool isWorn)
{
	SetText(row, "Text_Name", LocalizationText(item.NameIndex), White.WithAlpha(isOwned ? 1 : 0.6f));
	SetColor(row, "Image_BG", isOwned ? Gray.WithAlpha(0.25f) : Black.WithAlpha(0.6f));
	Show(row, "Image_Equip", isWorn);
	const Ref<MaterialStatus> &currency = FindIndex(Tables().MaterialStatusList, item.ResourceIndex);
	Show(row, "Image_Resource", bool(currency));
	if(currency)
		SetPicture(row, "Image_Resource", "ui_material", currency->ImageResource);
}

} // namespace

Dress DressOf(const PossessionShip &ship)
{
	auto modelOf = [&](const DressKind &kind) {
		// An index missing from the table gives an empty model name rather than a failure.
		const Ref<CamouflageStatus> &item = FindIndex(Tables().*kind.Table, ship.*kind.Worn);
		return item ? item->ShipResourceIndex : "";
	};
	Dress dress{modelOf(kDressKinds[0]), modelOf(kDressKinds[1]), modelOf(kDressKinds[2])};
	// The default paint stands for the ship's own model, as does a paint without one, so Model is
	// filled from her spec. The other two parts may stay empty.
	if(ship.EquipCamouflage == kDressKinds[0].Default || dress.Model.empty())
		dress.Model = FindIndex(Tables().ShipSpecStatusList, ship.Index)->ObjectResourceIndex;
	return dress;
}

// She wears the first of a list that lacks what her record names.
void ShipDress::Begin()
{
	// Counts down so that kind 0 is selected last and m_LastKind ends at 0, which makes the info
	// panel open on the first list.
	for(size_t kind = m_Lists.size(); kind-- > 0;) {
		const Records<CamouflageStatus> &offers = m_Lists[kind].Offers = kDressKinds[kind].OffersFor(Ship()->Index);
		const auto worn = std::ranges::find(offers, (*Ship()).*kDressKinds[kind].Worn, &CamouflageStatus::Index);
		// A worn item at index 5 gives row 5, and one at index 23 gives row 19, the last that is
		// drawn.
		const int row = worn == offers.end() ? 0 : std::min(int(worn - offers.begin()), kRows - 1);
		Select(kind, Tab()->Find(GroupOf(kind) + "/Scroll View/Content/" + Numbered(row)));
	}
	Ship_CustomizationRefresh();
}

void ShipDress::Ship_CustomizationRefresh()
{
	for(size_t kind = 0; kind < m_Lists.size(); kind++)
		ShowOffers(kind);
	ShowChoice();
}

void ShipDress::ShowOffers(size_t kind)
{
	const Records<CamouflageStatus> &offers = m_Lists[kind].Offers;
	const Obj group = Tab()->Find(GroupOf(kind)), rows = group->Find("Scroll View/Content");
	ShowMarks(rows, "", int(offers.size()));
	int owned = 0;
	for(int row = 0; row < std::min(int(offers.size()), kRows); row++) {
		const CamouflageStatus &item = *offers[size_t(row)];
		// The default counts as owned without asking OwnsDress, so it is drawn bright and included
		// in the count: the default and two bought of seven give 3 of 7.
		const bool isOwned = item.Index == kDressKinds[kind].Default || OwnsDress(Ship()->Index, item.Index);
		DrawRow(rows->Find(Numbered(row)), item, isOwned, item.Index == (*Ship()).*kDressKinds[kind].Worn);
		owned += isOwned;
	}
	SetText(group, "Text_Count", OutOf(owned, int(offers.size())));
}

void ShipDress::Ship_CustomizationSlotClick(Obj Target)
{
	PlaySound();
	// The row does not say its kind, so that is found from the group Target lies below.
	for(size_t kind = 0; kind < m_Lists.size(); kind++)
		if(Target->IsBelow(Tab()->Find(GroupOf(kind))))
			Select(kind, Target);
	ShowChoice();
}

void ShipDress::Select(size_t kind, Obj row)
{
	Choose(m_Lists[kind].Chosen, row);
	m_LastKind = kind;
}

const CamouflageStatus &ShipDress::ChosenItem(size_t kind) const
{
	// Reads the index back from the chosen row's name, the reverse of the Numbered call in Begin;
	// at() throws for a row beyond the offers.
	return *m_Lists[kind].Offers.at(size_t(NumberOf(m_Lists[kind].Chosen)));
}

void ShipDress::ShowChoice() const
{
	// Changes a copy, so trying things on leaves her record alone. All three choices go on it, not
	// just the last tapped, so she is seen in the whole combination.
	PossessionShip preview = *Ship();
	for(size_t kind = 0; kind < m_Lists.size(); kind++) {
		preview.*kDressKinds[kind].Worn = ChosenItem(kind).Index;
		SetColor(m_Lists[kind].Chosen, "Image_isSelect", kind == m_LastKind ? Blue : White);
	}
	Screen<DockView>()->Wear(DressOf(preview));

	const CamouflageStatus &item = ChosenItem(m_LastKind);
	const Obj info = Tab()->Find("Group_Info");
	SetText(info, "Text_Description", LocalizationText(item.DescriptionIndex));
	SetText(info, "Text_Effect",
	        item.Category.empty() ? "" : PartEffectDescription(item.Category, item.Type, item.Calculate, item.Value));

	const bool isOwned = OwnsDress(Ship()->Index, item.Index), isWorn = item.Index == (*Ship()).*kDressKinds[m_LastKind].Worn;
	const bool isForSale = !isOwned && !item.ResourceIndex.empty();
	// The short circuit keeps ResourceConditionSet from being called for an item that is not for
	// sale, which may have no currency.
	const bool canPay = isForSale &&
	                    Manager_UI::Instance()->ResourceConditionSet(info->Find("ResourceFrame"), item.ResourceIndex, item.Price);
	Show(info, "ResourceFrame", isForSale);
	Show(info, "Image_Active", canPay);
	Show(info, "Image_Inactive", isForSale && !canPay);
	Show(info, "Image_Equip", isOwned && !isWorn);
	Show(info, "Image_Equiped", isOwned && isWorn);
}

void ShipDress::Ship_CustomizationPurchase()
{
	const CamouflageStatus &item = ChosenItem(m_LastKind);
	const DateTime now = WriteTime();
	if(!BuyDress(Ship()->Index, item.Index, now))
		return;
	QueueWrite(kCamouflagePurchase, {{"TargetIndex", Ship()->Index}, {"TargetCamouflage", item.Index}, {"StartTime", now}});

	Manager_Playfab &back = *Manager_Playfab::Instance();
	back.Firebase_ConsumeResource("Ship_CustomPurchase", item.ResourceIndex, item.Price);
	Manager_UI::Instance()->ResourceRefresh();
	PlaySound("Button_Purchase");
	back.AlarmPopup(kNotices[m_LastKind] + std::string("_Notice"));
	// Ownership has changed, so rows and count are redrawn as well as the panel, which stays on
	// the same item because the choice is kept.
	Ship_CustomizationRefresh();
}

void ShipDress::Ship_CustomizationEquip()
{
	const std::string &item = ChosenItem(m_LastKind).Index;
	const char *kind = kDressKinds[m_LastKind].Name;
	if(!WearDress(Ship(), kind, item))
		return;
	QueueWrite(
	        kCamouflageEquip,
	        {{"TargetIndex", Ship()->Index}, {"TargetID", Ship()->InstanceId}, {"TargetType", kind}, {"TargetCamouflage", item}});

	PlaySound("Button_Equip");
	Manager_Playfab::Instance()->AlarmPopup(kNotices[m_LastKind] + std::string("_Equip"));
	Ship_CustomizationRefresh();
}
