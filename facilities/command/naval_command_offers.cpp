// What the naval command offers: emblems and frames, perks and commanders.

#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "engine/tree/tree.h"
#include "facilities/command/manager_naval_command.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/commander_popup.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/ships/list_view.h"
#include "rules/naval_command.h"

using namespace StaticFunction;

namespace {

// A category's place here is the number of its group in the scene, counted from 0: Beast goes to
// group 2. A new name in the middle would shift all that follow. Frames are left out because
// ShowFrames draws them.
constexpr const char *kEmblemCategories[] = {"Fleet", "Veteran", "Beast", "Event", "NationalFlag", "Pattern", "ShipType"};
constexpr const char *kCommanderTypes[] = {"Historical", "Scenario", "Common"};
// The most cells that are drawn, for the frames and for each type of commander. Rows of the tables
// beyond them get no cell.
constexpr size_t kFrameCells = 10, kCommanderCells = 24;
constexpr float kGap = 16;
constexpr Vec2 kEmblemShelf{463, 96}, kCommanderShelf{1200, 352}, kFrameRow{264, 104}; // the size of a row

// Cells in rows of four under a heading, one such group below the other.
class Shelves {
public:
	Shelves(Obj content, Vec2 row) : m_Content(content), m_Width(row.x), m_RowHeight(row.y) {}

	// Call it in the order in which the groups should stand, as each one is placed below the
	// height used so far.
	void Add(const Obj &group, int cells)
	{
		constexpr float kHeading = 95;
		// Rounds up to whole rows of four. Five emblems need 2 rows, so the group is 2 * 96 + 16 +
		// 95 = 303 high and the next one starts at 319. No cells give 0 rows, and the max keeps
		// the gap from going negative, which leaves the heading's 95.
		const int rows = (cells + 3) / 4;
		const float height = float(rows) * m_RowHeight + float(std::max(rows - 1, 0)) * kGap + kHeading;
		group->Layout()->SetSizeDelta({m_Width, height});
		group->Layout()->SetAnchoredPosition({0, -m_Height});
		m_Height += height + kGap;
		// Resized with each group, so the scrolled area is right after whichever group comes last.
		m_Content->Layout()->SetSizeDelta({m_Width, m_Height});
	}

private:
	Obj m_Content;
	float m_Width, m_RowHeight, m_Height = 0;
};

template<class T>
Records<T> RowsWith(const Records<T> &table, std::string T::*field, std::string_view value)
{
	// Keeps the table's order, which decides the number of each row's cell.
	Records<T> rows;
	std::ranges::copy_if(table, std::back_inserter(rows), [&](const Ref<T> &row) { return (*row).*field == value; });
	return rows;
}

Records<PlayerEmblemStatus> IconsOf(std::string_view category)
{
	return RowsWith(Tables().PlayerEmblemStatusList, &PlayerEmblemStatus::Category, category);
}

// Made from the card when it is first needed.
Obj CellOf(const Obj &parent, size_t place, const char *card)
{
	Obj cell = parent->TryFind(Numbered(int(place)));
	if(!cell) {
		cell = engine::BuildCard(card, &*parent);
		// The number is how the next draw finds this cell again. Without it every redraw would
		// build another card.
		cell->SetName(Numbered(int(place)));
	}
	return cell;
}

bool IsWorn(const std::string &index)
{
	// The stored string holds both a frame and an emblem, so one test serves either kind.
	const PlayerIcon icon(Player().m_PlayerIcon);
	return index == icon.Frame || index == icon.Emblem;
}

Ref<WarEffortStatus> PerkOf(const Obj &cell)
{
	// A cell's position in the tree is its key: the parent's place in kPerkGroups and the cell's
	// own number as the tier. Policy/00 is thus the first tier of Policy. The result can be null
	// where a group has no perk on a tier, so callers test it.
	return PerkAt(int(std::ranges::find(kPerkGroups, cell->GetParent()->GetName()) - std::begin(kPerkGroups)), NumberOf(cell));
}

int Stars() { return Player().BuildingData.NavalCommandData.BattleStar; }

void ShowMissingStars(const Obj &price, int needed)
{
	// Fills the same Resource panel as ShowPrice, so that the stars still needed stand where the
	// price would be.
	SetPicture(price, "Image_Icon", "ui_general", "UI_Icon_BattleStar");
	SetText(price, "Text_Cur", Format(Stars(), "n0"), Red);
	SetText(price, "Text_Price", Format(needed, "n0"));
	Show(price, "Image_Check", false);
	Show(price, "Image_Fail");
}

// One who is not in service is shown as a newcomer, under a cover.
void ShowCommander(const Obj &card, const std::string &index, const Ref<CommanderData> &owned)
{
	// The frame needs a record to draw, so one is made up for this call. It is never added to the
	// player's commanders.
	CommanderData stranger;
	stranger.Index = index;
	stranger.Proficiency = 10;
	CommanderFrameSetting(card, owned ? *owned : stranger, bool(owned));
	Show(card, "Image_Proficiency", bool(owned));
	Show(card, "Image_Exp", bool(owned));
	Show(card, "Image_Cover", !owned);
	// The index is captured by value, since the tap comes after this call has ended. The popup
	// opens for those not in service too.
	OnTap(card, "", [index] { Screen<CommanderPopup>()->Commander_PopupRefresh(index); });
}

} // namespace

// --- Emblems and frames

void Manager_NavalCommand::NavalCommand_EmblemSetting()
{
	// Starts from the emblem that is worn. A later choice is kept, even when the page is drawn
	// again.
	if(CurIconIndex.empty())
		CurIconIndex = PlayerIcon(Player().m_PlayerIcon).Emblem;
	ShowEmblems();
	ShowFrames();
	NavalCommand_UserIconRefresh();
}

void Manager_NavalCommand::ShowEmblems()
{
	const Obj content = Icons()->Find("Group_IconList/Scroll View/Content");
	Shelves shelves(content, kEmblemShelf);
	for(int i = 0; const char *category : kEmblemCategories) {
		// The number moves on even for an empty category, so the later ones still find their own
		// groups. The empty one is hidden and takes no space on the shelves.
		const Obj group = content->Find("Group_" + Numbered(i++));
		const auto rows = IconsOf(category);
		group->SetActive(!rows.empty());
		if(rows.empty())
			continue;
		SetText(group, "Text_Title", LocalizationText(std::string("Emblem_Category_") + category));
		for(size_t k = 0; k < rows.size(); k++)
			ShowIconCell(CellOf(group->Find("IconGroup"), k, "scenes/main/cards/command/player_icon"), *rows[k]);
		shelves.Add(group, int(rows.size()));
	}
}

void Manager_NavalCommand::ShowFrames()
{
	const Obj list = Icons()->Find("Group_FrameList/Scroll View/Content");
	const auto frames = IconsOf("Frame");
	for(size_t k = 0; k < kFrameCells; k++) {
		const Obj cell = list->Find("Group_" + Numbered(int(k)));
		// These cells are already in the scene, unlike the emblems', so those left over are
		// hidden.
		cell->SetActive(k < frames.size());
		if(k >= frames.size())
			continue;
		ShowIconCell(cell, *frames[k]);
		SetText(cell, "Text_Name", LocalizationText(frames[k]->Name));
	}
	// Only the height grows with the number of frames: three give 264 by 312.
	list->Layout()->SetSizeDelta(kFrameRow * Vec2(1, std::min(frames.size(), kFrameCells)));
}

void Manager_NavalCommand::ShowIconCell(const Obj &cell, const PlayerEmblemStatus &row)
{
	SetPicture(cell, "Image_Icon", "ui_player", row.EmblemIndex);
	Show(cell, "Image_isEquip", IsWorn(row.Index));
	Show(cell, "Image_Cover", !OwnsIcon(row.Index));
	// The lock stands only where the condition is unmet as well. A cover without a lock marks an
	// icon whose condition is met but which is not yet owned.
	Show(cell, "Image_Lock", !OwnsIcon(row.Index) && !PlayerIconConditionCheck(row));
	Show(cell, "Image_Frame", row.Index == CurIconIndex);
	OnTap(cell, "", [this, index = row.Index] { NavalCommand_IconClick(index); });
}

void Manager_NavalCommand::NavalCommand_IconClick(const std::string &Index)
{
	PlaySound();
	// The exchange returns the former choice, so a tap on the icon already shown only makes the
	// sound.
	if(std::exchange(CurIconIndex, Index) != Index)
		NavalCommand_EmblemSetting();
}

void Manager_NavalCommand::NavalCommand_UserIconRefresh()
{
	const Ref<PlayerEmblemStatus> &row = FindIndex(Tables().PlayerEmblemStatusList, CurIconIndex);
	// An index that the table does not know leaves the panel as it was.
	if(!row)
		return;
	const Obj panel = Icons();
	const Price price = IconPrice(*row);
	// Being worn counts as being owned, so what the player wears is never offered for purchase.
	const bool isWorn = IsWorn(row->Index), isOwned = isWorn || OwnsIcon(row->Index);
	const bool isWithinReach = PlayerIconConditionCheck(*row) && CanPay(price);
	SetPicture(panel, "Image_Icon", "ui_player", row->EmblemIndex);
	SetText(panel, "Text_Name", LocalizationText(row->Name));
	SetText(panel, "Text_Description", LocalizationText(row->Description));
	// The text's number is the price where there is one, otherwise the value that the condition
	// asks for.
	SetText(panel, "Text_Condition",
	        LocalizationText(row->UnlockConditionDescriptionIndex,
	                         price.empty() ? row->UnlockConditionValue : row->ResourcePrice),
	        isOwned || isWithinReach ? Blue : Red);
	// The outer pair follows ownership and the inner pairs follow wearing and reach, so one of
	// four buttons is seen: equip, equipped, purchase or cannot purchase.
	Show(panel, "Image_Equip", isOwned);
	Show(panel, "Image_Equip/Image_Equip", !isWorn);
	Show(panel, "Image_Equip/Image_Equipped", isWorn);
	Show(panel, "Image_Purchase", !isOwned);
	Show(panel, "Image_Purchase/Image_Purchase", isWithinReach);
	Show(panel, "Image_Purchase/Image_Unpurchase", !isWithinReach);
	Show(panel, "Resource", !isOwned && !price.empty());
	if(!price.empty())
		ShowPrice(panel->Find("Resource"), price.front());
}

void Manager_NavalCommand::NavalCommand_IconPurchase()
{
	// The purchase is tried on the records here first. If it is refused, nothing is queued,
	// reported or announced.
	if(!BuyIcon(CurIconIndex, WriteTime()))
		return;
	QueueWrite(kIconPurchaseWrite, {{"EmblemIndex", CurIconIndex}});
	ReportSpending("NavalCommand_IconPurchase", IconPrice(*FindIndex(Tables().PlayerEmblemStatusList, CurIconIndex)));
	PlaySound("Button_Purchase");
	Toast("UI_Menu_HQ_01_03_Notice");
	// Ownership changes the covers in the list as well as the panel's buttons, so the whole page
	// is drawn again.
	NavalCommand_EmblemSetting();
}

void Manager_NavalCommand::NavalCommand_EquipIcon()
{
	// One button serves both kinds, and the index tells which half of the picture to change.
	if(!IsEmblem(CurIconIndex))
		return NavalCommand_EquipFrame(CurIconIndex);
	// Begins with what is worn, so that changing the emblem keeps the frame.
	PlayerIcon icon(Player().m_PlayerIcon);
	icon.Emblem = CurIconIndex;
	Wear(icon);
}

void Manager_NavalCommand::NavalCommand_EquipFrame(const std::string &FrameIndex)
{
	PlayerIcon icon(Player().m_PlayerIcon);
	icon.Frame = FrameIndex;
	Wear(icon);
}

void Manager_NavalCommand::Wear(const PlayerIcon &icon)
{
	// Wearing the same pair again ends here, without a write or a sound, and so does a pair that
	// WearIcon refuses.
	if(icon.Stored() == Player().m_PlayerIcon || !WearIcon(icon))
		return;
	// Sends the whole pair and not just the changed half, so the last write alone settles what is
	// worn.
	ReplaceWrite(kIconChangeWrite, "", {{"EmblemString", icon.Stored()}});
	Lobby().PlayerRefresh();
	NavalCommand_EmblemSetting();
	PlaySound("Button_Equip");
}

// --- Perks

void Manager_NavalCommand::NavalCommand_WarEffortListRefresh()
{
	const Obj page = RT_NavalCommand->Find("Group_WarEffort"), tree = page->Find("Scroll View/Content");
	// The stars are set against what the highest tier needs, as tiers count from 0.
	SetText(page, "Image_BattleStar/Text_Value", OutOf(Stars(), StarsForTier(kPerkTiers - 1)));
	for(int tier = 0; tier < kPerkTiers; tier++) {
		const Obj mark = tree->Find("BattleStar/" + Numbered(tier));
		SetText(mark, "Text", Format(StarsForTier(tier), "n0"));
		mark->Get<CanvasGroup>()->SetAlpha(Stars() < StarsForTier(tier) ? 0.5f : 1);
	}
	for(const char *group : kPerkGroups) {
		int defined = 0, researched = 0;
		for(int tier = 0; tier < kPerkTiers; tier++) {
			const Obj cell = tree->Find(group)->Find(Numbered(tier));
			const Ref<WarEffortStatus> perk = PerkOf(cell);
			// A tier without a perk in this group is hidden and left out of the count. With perks
			// on five tiers and two researched, the group counts 2 out of 5.
			cell->SetActive(bool(perk));
			if(!perk)
				continue;
			defined++;
			researched += IsResearched(perk->Index);
			SetPicture(cell, "Image_Icon", "ui_wareffort", perk->Resource);
			// Lock and cover are separate: the lock is about stars, the cover about research. A
			// perk that is open but not researched has only the cover.
			Show(cell, "Image_Lock", Stars() < StarsForTier(tier));
			Show(cell, "Image_Cover", !IsResearched(perk->Index));
		}
		SetText(page->Find(group), "Text_Count", OutOf(researched, defined));
	}
}

void Manager_NavalCommand::NavalCommand_WarEffortClick(Obj Target)
{
	PlaySound();
	// The stored cell is what ShowPerk and the research button read, so it must be set before
	// either runs.
	Choose(NavalCommand_WarEffort_Select, Target);
	ShowPerk();
}

void Manager_NavalCommand::ShowPerk()
{
	const Ref<WarEffortStatus> perk = PerkOf(NavalCommand_WarEffort_Select);
	if(!perk)
		return;
	const Obj panel = RT_NavalCommand->Find("Group_WarEffort/Group_WarEffortInfo");
	const int tier = NumberOf(NavalCommand_WarEffort_Select);
	const bool isDone = IsResearched(perk->Index), isOpen = Stars() >= StarsForTier(tier);
	SetPicture(panel, "Image_BG/Image_Icon", "ui_wareffort", perk->Resource);
	SetText(panel, "Text_Name", LocalizationText(perk->NameIndex));
	SetText(panel, "Text_Description", LocalizationText(perk->Description, perk->Value));
	if(!isOpen)
		ShowMissingStars(panel->Find("Resource"), StarsForTier(tier));
	// The price is shown only if the tier is open. Otherwise ShowPrice is not reached, and the
	// stars written just above stay in the panel.
	const bool canPay = isOpen && ShowPrice(panel->Find("Resource"), NextPerkPrice(tier));
	Show(panel, "Resource", !isDone);
	// Exactly one of the three buttons is shown: inactive when researched, purchase when it can be
	// paid, normal in the remaining case.
	Show(panel, "Image_Purchase", !isDone && canPay);
	Show(panel, "Image_Normal", !isDone && !canPay);
	Show(panel, "Image_Inactive", isDone);
}

void Manager_NavalCommand::NavalCommand_WarEffort()
{
	const Ref<WarEffortStatus> perk = PerkOf(NavalCommand_WarEffort_Select);
	const int tier = NumberOf(NavalCommand_WarEffort_Select);
	// Read before the research, because the next perk's price may differ once this one is counted.
	const ResourcePrice price = NextPerkPrice(tier);
	// Taken once, so that the records here and the queued write carry the same start time.
	const DateTime now = WriteTime();
	if(!perk || !ResearchPerk(perk->Index, now))
		return;
	QueueWrite(kWarEffortWrite, {{"TargetIndex", perk->Index}, {"TargetTier", tier}, {"StartTime", now}});
	ReportSpending("NavalCommand_WarEffort", {price});
	PlaySound("Button_Purchase");
	Toast("UI_Menu_HQ_02_Notice");
	// The list has to follow too, for the perk's cover and the group's count have changed.
	NavalCommand_WarEffortListRefresh();
	ShowPerk();
}

// --- Commanders

void Manager_NavalCommand::NavalCommand_CommanderListRefresh()
{
	const Obj list = RT_NavalCommand->Find("Group_Commander/Group_CommanderList"), content = list->Find("Scroll View/Content");
	// Until a button is pressed the filter is Default, which matches neither state below and so
	// shows everyone.
	const std::string filter = NavalCommand_CommanderSort_Select ? NavalCommand_CommanderSort_Select->GetName() : "Default";
	for(const char *button : {"Default", "isOpen", "isNotOpen"})
		DrawChoice(list->Find("Group_Sort")->Find(button), filter == button);

	Shelves shelves(content, kCommanderShelf);
	for(int i = 0; const char *type : kCommanderTypes) {
		const Obj group = content->Find("Group_" + Numbered(i++));
		const auto rows = RowsWith(Tables().CommanderStatusList, &CommanderStatus::Type, type);
		group->SetActive(!rows.empty());
		if(rows.empty())
			continue;
		int serving = 0, shown = 0;
		for(size_t k = 0; k < std::min(rows.size(), kCommanderCells); k++) {
			// Null for a commander who is not in service. That alone decides the filter, the cover
			// and the count.
			const Ref<CommanderData> owned = FindIndex(Player().CommanderDataList, rows[k]->Index);
			const Obj cell = CellOf(group->Find("SlotGroup"), k, "scenes/main/cards/command/commander");
			// Compares the filter with the opposite state. Under isOpen, one in service is tested
			// against isNotOpen and shown, while one who is not is tested against isOpen and
			// hidden.
			cell->SetActive(filter != (owned ? "isNotOpen" : "isOpen"));
			ShowCommander(cell->Find("Card"), rows[k]->Index, owned);
			serving += bool(owned);
			// Asks for the cell's own switch, whatever the state of its parents.
			shown += cell->IsActiveSelf();
		}
		SetText(group, "Text_Title", LocalizationText(std::string("UI_Menu_HQ_03_") + type));
		// The count ignores the filter, but the shelf's height follows it. With 6 of 10 in service
		// and isNotOpen chosen, the text still counts 6 out of 10, while the shelf has room for 4
		// cells: one row, 352 + 95 = 447 high.
		SetText(group, "Text_Count", OutOf(serving, int(rows.size())));
		shelves.Add(group, shown);
	}
}

void Manager_NavalCommand::NavalCommand_Sort(Obj Target)
{
	PlaySound();
	// Only stored here, as the refresh draws all three buttons from the filter's name.
	NavalCommand_CommanderSort_Select = Target;
	NavalCommand_CommanderListRefresh();
}
