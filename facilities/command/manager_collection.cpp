/*
 * Shows the collection book in three tabs, for ships, parts and crews, and for a tapped ship a
 * page over the viewer. Collection_TypeClick chooses the tab; for ships,
 * Collection_WarshipTypeClick then fills TargetShipList with one class, and CurrentInfomationNum
 * is a place in it while the page is open. Cells take their marks from the book's entries: without
 * an entry they are covered, with news they carry a red dot. A first look or a claimed reward
 * changes the entry locally, then queues its write and asks for the dots again. Opening a page
 * hides the book, and Collection_WarShipInfomationEnd brings it back.
 */
#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/text_components.h"
#include "core/texts/texts.h"
#include "facilities/command/manager_dictionary.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/crew_popup.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/prices.h"
#include "lobby/ships/list_view.h"
#include "lobby/ships/ship_stats.h"
#include "rules/collection_book.h"
#include "rules/growth.h"
#include "rules/ship.h"
#include "specs/calculate_ship.h"
#include "specs/equipment_spec.h"

// The collection book: every ship, part and crew of the game, covered until the player has had one. A ship's page
// lies over the viewer, which shows her on the open sea.
class Manager_Collection : public Component {
public:
	Obj RT_Collection;
	Obj Stage; // of the viewer

	void Collection_Start();
	Routine Collection_EndPresentation();
	void Collection_TypeClick(Obj Target);
	void Collection_WarshipTypeClick(Obj Target);

	void Collection_DirClick(std::string Dir);
	void Collection_DetailStatus();
	void Collection_RewardClick();
	void Collection_AimMode();
	void Collection_WarshipUIEnable(bool isEnable);
	Routine Collection_WarShipInfomationEnd();

private:
	Obj Page() const { return RT_Collection->Find("Group_ShipInfomation"); }
	Obj ShipList() const;
	// CurrentInfomationNum must be a place in TargetShipList, or at() throws. It is set from a
	// tapped row or by Collection_DirClick, which checks both ends.
	const O_ShipSpecStatus &Ship() const { return *TargetShipList.at(size_t(CurrentInfomationNum)); }
	void ShowEquipment();
	void ShowCrews();
	void Collection_EquipmentInfomation(const std::string &Index, const Obj &Target) const;
	void Collection_CrewInfomation(const std::string &Index) const;
	void MarkSeen(const char *type, const std::string &index) const;
	void Collection_RedDotRefresh() const;
	void Collection_WarshipInfomation(int place);
	void Collection_ShipInfoRefresh() const;
	void ShowReward() const;
	void ShowBook(bool isShown) const;
	void ShowAiming(bool isAiming) const;

	// The buttons of the chosen tab and ship class. ShipList reads the name of the second, so a
	// class must be chosen before it is called.
	Obj RT_Collection_TypeSelect, RT_Collection_SubTypeSelect;
	Records<O_ShipSpecStatus> TargetShipList; // of the chosen class
	int CurrentInfomationNum = 0;             // the place of the ship in the viewer
};
COMPONENT(Manager_Collection, RT_Collection, Stage)
HANDLERS(Manager_Collection, Collection_TypeClick, Collection_WarshipTypeClick, Collection_DirClick, Collection_DetailStatus,
         Collection_RewardClick, Collection_AimMode, Collection_WarshipUIEnable)

namespace {

using StaticFunction::White;

// Ties the name of a class button to the category in the ship table. A button without a row here
// gets only the notice in Collection_WarshipTypeClick.
struct ShipClass {
	const char *tab, *category;
};
constexpr ShipClass kClasses[] = {{"BattleShip", "BB"}, {"Cruiser", "CL"}, {"Destroyer", "DD"}, {"Aircraft", "CV"}};
constexpr const char *kEquipment[] = {"MainGun", "SecondaryGun", "Torpedo", "AAGun", "Armor", "Module"};
// The most slots that one category of parts gets in its block.
constexpr int kBlockSlots = 32;
constexpr int kTopGrade = 5; // the book shows everything at its best

Manager_Collection &Book() { return *Screen<Manager_Collection>(); }
Manager_Dictionary &Viewer() { return *Book().Stage->Get<Manager_Dictionary>(); }

const FacilityScreen s_Book("Collection", {.start = [] { Book().Collection_Start(); },
                                           .end = [] { return Book().Collection_EndPresentation(); },
                                           .root = [] { return Book().RT_Collection; }});
// Going back runs a routine instead of just closing the page, because the viewer, the lobby and
// the book have to be put back too.
const BackRow s_Page(78, "ShipModeling", {.closing = [](BackAction &) { return Book().Collection_WarShipInfomationEnd(); }});

void ShowLobbyDot() { Show(Lobby().RT_Lobby, "Group_Right/Collection/Image_RedDot", HasBookNews()); }
const LobbyDots s_Dot(ShowLobbyDot);

void ShowEntryMarks(const Obj &cell, const char *type, const std::string &index)
{
	// No entry means that the player never had it. Such a cell is covered and cannot have a dot,
	// as only an entry can be news.
	const Ref<CollectionStatus> entry = BookEntry(type, index);
	Show(cell, "Image_Cover", !entry);
	Show(cell, "Image_Cover/Text", !entry);
	SetText(cell, "Image_Cover/Text", LocalizationText("UI_Collection_Undiscovered"));
	Show(cell, "Image_RedDot", entry && IsNews(type, *entry));
}

void ShowCount(const Obj &group, int found, int all)
{
	// An empty group shows 0% instead of dividing by zero; 7 of 30 shows 23%.
	SetText(group, "Text_Count", OutOf(found, all) + " (" + Format(all ? RoundToInt(float(found) / float(all) * 100) : 0) + "%)");
}

void DrawShipEntry(const Obj &cell, const O_ShipSpecStatus &ship)
{
	if(ship.Category == "CV")
		CarrierFrameSetting(cell, ship.Index);
	else
		ShipFrameSetting(cell, ship.Index);
	// The cards are made for ships a player owns, and these lines tell of one owned ship. TryFind
	// passes over a card that lacks one of them.
	for(const char *onlyOfOwned : {"Image_Level/Text_Level", "Text_Completeness", "Group_Equip"})
		if(const Obj line = cell->TryFind(onlyOfOwned))
			line->SetActive(false);
	ShowEntryMarks(cell, "WarShip", ship.Index);
}

// Made when a part first needs it: most of a block's slots never hold one.
Obj SlotOf(const Obj &block, int place, const Obj &original)
{
	// The place with three digits is the slot's name: place 7 is "007". Found by that name, a slot
	// is cloned once and used again whenever the tab is drawn.
	const std::string name = Format(place, "000");
	if(const Obj known = block->TryFind(name))
		return known;
	const Obj slot = Clone(original, block);
	slot->SetName(name);
	slot->SetActive(true);
	return slot;
}

} // namespace

void Manager_Collection::Collection_Start()
{
	OpenFacility("Collection", RT_Collection);
	Lobby().ResourceSetting("");
	Collection_TypeClick(RT_Collection->Find("Group_Type/Warship"));
	// The cells carry their own marks; this sets the dots of the lobby, the tabs and the classes.
	Collection_RedDotRefresh();
	StartRoutine(FadeInFacility(RT_Collection));
}

Routine Manager_Collection::Collection_EndPresentation()
{
	// Letting go of the chosen tab allows the next start to choose the ships again.
	return FadeOutFacility(RT_Collection, {this, [this] { DropTab(RT_Collection, RT_Collection_TypeSelect); }});
}

void Manager_Collection::Collection_TypeClick(Obj Target)
{
	if(!SwitchTab(RT_Collection, RT_Collection_TypeSelect, Target))
		return;
	if(Target->GetName() == "Equipment")
		return ShowEquipment();
	if(Target->GetName() == "Crew")
		return ShowCrews();
	// Forgotten first, or the click below would pass for a repeat when battleships were the last
	// class shown, and the list would not be drawn.
	RT_Collection_SubTypeSelect = nullptr;
	Collection_WarshipTypeClick(RT_Collection->Find("Group_Warship/Group_Class/BattleShip"));
}

Obj Manager_Collection::ShipList() const
{
	return RT_Collection->Find(RT_Collection_SubTypeSelect->GetName() == "Aircraft" ? "Group_Warship/CarrierScrollView"
	                                                                                : "Group_Warship/ScrollView");
}

void Manager_Collection::Collection_WarshipTypeClick(Obj Target)
{
	PlaySound();
	const ShipClass *kind = std::ranges::find(kClasses, Target->GetName(), &ShipClass::tab);
	// Leaves before the button is stored, so the class shown so far remains the chosen one.
	if(kind == std::end(kClasses))
		return Toast("Text_WIP");
	// Stores the new button and compares the old one in a single step. A second tap on the same
	// class leaves the list as it is.
	if(std::exchange(RT_Collection_SubTypeSelect, Target) == Target)
		return;
	const Obj group = RT_Collection->Find("Group_Warship");
	for(const ShipClass &each : kClasses)
		DrawChoice(group->Find("Group_Class")->Find(each.tab), &each == kind);
	TargetShipList.clear();
	// Only ships flagged with Dictionary belong in the book, and the total shown is the length of
	// this list.
	std::ranges::copy_if(Tables().ShipSpecStatusList, std::back_inserter(TargetShipList),
	                     [&](const auto &ship) { return ship->Dictionary && ship->Category == kind->category; });
	ShowCount(group, DiscoveredShips(kind->category), int(TargetShipList.size()));
	// Carriers and warships have scroll views of their own; just the one that ShipList names for
	// the chosen class stays visible.
	for(const char *list : {"ScrollView", "CarrierScrollView"})
		Show(group, list, group->Find(list) == ShipList());
	// The cells hold their own copy of the list, so they keep drawing the rows they were made for
	// even after TargetShipList is refilled. A tap passes on only the place, which counts in
	// TargetShipList.
	ShowList(
	        ShipList(), TargetShipList.size(),
	        [ships = TargetShipList](Obj cell, int row) { DrawShipEntry(cell, *ships.at(size_t(row))); },
	        [this](int row) { Collection_WarshipInfomation(row); });
}

void Manager_Collection::ShowEquipment()
{
	const Obj group = RT_Collection->Find("Group_Equipment"), view = group->Find("ScrollView");
	int all = 0;
	for(const char *category : kEquipment) {
		const Obj block = view->Find("Content")->Find(category);
		int count = 0;
		for(const Ref<O_PartStatus> &part : Tables().PartStatusList) {
			// The count goes up only for parts of this category, as the first test cuts the second
			// one off. It goes on past the last slot: 40 parts fill the slots 000 to 031 and still
			// add 40 to the total.
			if(part->EquipmentType != category || count++ >= kBlockSlots)
				continue;
			const Obj slot = SlotOf(block, count - 1, view->Find("Slot"));
			PartFrameSetting(slot, *part, 0);
			ShowEntryMarks(slot, "Part", part->Index);
			// The tap keeps its slot, so that afterwards the marks of this one cell can be drawn
			// again, and a copy of the index.
			OnTap(slot, "", [this, slot, index = part->Index] { Collection_EquipmentInfomation(index, slot); });
		}
		all += count;
	}
	Orvendale::FontChange(view);
	ShowCount(group, int(BookChapter("Part").size()), all);
}

void Manager_Collection::Collection_EquipmentInfomation(const std::string &Index, const Obj &Target) const
{
	// Marked before the cell is drawn again, so that the cell already shows the entry as seen.
	MarkSeen("Part", Index);
	ShowEntryMarks(Target, "Part", Index);
	Part_SimpleInfomation(Index, kTopGrade, kTopPartLevel, kTopEnhancement);
}

void Manager_Collection::ShowCrews()
{
	const Obj group = RT_Collection->Find("Group_Crew");
	ShowRecords(
	        group->Find("ScrollView"), Tables().CrewStatusList,
	        [](const Obj &cell, const O_CrewStatus &crew) {
		        CrewFrameSetting(cell, crew, 0);
		        ShowEntryMarks(cell, "Crew", crew.Index);
	        },
	        [this](const Ref<O_CrewStatus> &crew) { Collection_CrewInfomation(crew->Index); });
	ShowCount(group, int(BookChapter("Crew").size()), int(Tables().CrewStatusList.size()));
}

void Manager_Collection::Collection_CrewInfomation(const std::string &Index) const
{
	MarkSeen("Crew", Index);
	// A tap here brings the crew but not the cell, so the visible cells are all redrawn to bring
	// the mark up to date.
	RedrawList(RT_Collection->Find("Group_Crew/ScrollView"));
	// The popup wants a crew in someone's possession, and the player may have none of this kind.
	// The sample has top proficiency and never enters the player's list.
	const auto sample = std::make_shared<PossessionCrew>();
	sample->Index = Index;
	sample->Proficiency = kTopProficiency;
	sample->EquipShipID = "0";
	Screen<CrewPopup>()->Crew_CrewPopupRefresh(sample);
}

void Manager_Collection::MarkSeen(const char *type, const std::string &index) const
{
	const Ref<CollectionStatus> entry = BookEntry(type, index);
	// Something undiscovered cannot be marked. The exchange returns the old flag, so the write is
	// queued at the first look only, however often the page is opened.
	if(!entry || std::exchange(entry->isOpen, true))
		return;
	QueueWrite(kBookOpenWrite, {{"Type", type}, {"Index", index}});
	Collection_RedDotRefresh();
}

void Manager_Collection::Collection_RedDotRefresh() const
{
	// Each dot is asked for anew instead of being switched off, since a tab or class keeps its dot
	// as long as another of its entries is news.
	ShowLobbyDot();
	Show(RT_Collection, "Group_Type/Warship/Image_RedDot", HasBookNews("WarShip"));
	Show(RT_Collection, "Group_Type/Equipment/Image_RedDot", HasBookNews("Part"));
	Show(RT_Collection, "Group_Type/Crew/Image_RedDot", HasBookNews("Crew"));
	for(const ShipClass &kind : kClasses)
		Show(RT_Collection->Find("Group_Warship/Group_Class")->Find(kind.tab), "Image_RedDot", HasShipNews(kind.category));
}

// --- A ship's page

void Manager_Collection::Collection_WarshipInfomation(int place)
{
	PlaySound();
	// Set first, because Ship() reads it. The viewer in turn gets the ship's name before it is
	// started.
	CurrentInfomationNum = place;
	ShowBook(false);
	Viewer().shipName = Ship().ObjectResourceIndex;
	Viewer().FirstStart();
	Lobby().OpenPopup("ShipModeling", Page());
	Collection_ShipInfoRefresh();
}

void Manager_Collection::ShowBook(bool isShown) const
{
	// Hides whatever would lie in front of the viewer. RT_Collection itself must stay active, as
	// the ship's page is inside it, so only its picture and the parts of the book are switched.
	Lobby().NavalBase->SetActive(isShown);
	Lobby().TopBarEnable(isShown);
	RT_Collection->Get<Image>()->SetEnabled(isShown);
	for(const char *part : {"Image_Backdrop", "Group_Type", "Group_Warship"})
		Show(RT_Collection, part, isShown);
}

void Manager_Collection::Collection_ShipInfoRefresh() const
{
	const O_ShipSpecStatus &spec = Ship();
	const Obj panel = Page()->Find("Group_Normal"), general = panel->Find("Image_GeneralInfo");
	const bool isCarrier = spec.Category == "CV";
	MarkSeen("WarShip", spec.Index);
	ShowReward();
	// An arrow without a ship behind it is dimmed. Among five ships, place 0 dims the left arrow
	// and place 4 the right one, which matches the ends that Collection_DirClick refuses to pass.
	SetColor(panel, "Image_Left", White.WithAlpha(CurrentInfomationNum > 0 ? 1 : 0.6f));
	SetColor(panel, "Image_Right", White.WithAlpha(CurrentInfomationNum + 1 < int(TargetShipList.size()) ? 1 : 0.6f));
	SetText(panel, "Text_Type", LocalizationText("Text_Shiptype_" + spec.Category + "_Full"));
	SetText(panel, "Text_Name", LocalizationText(spec.NameIndex));
	// A carrier's grade is written as a tier and a warship's is drawn as marks. The other one is
	// emptied, since the page is used again for the next ship.
	ShowMarks(panel, "Text_Name", isCarrier ? 0 : spec.Grade);
	SetText(panel, "Text_Name/Text_Tier", isCarrier ? CarrierTier(spec.Grade) : "");

	// Calculated from the ship's table entry at top level and completeness, so the page works
	// without owning her and does not depend on how far the player's own ship has come.
	O_CalculateShip best;
	best.SetShipSpecOrigin(spec.Index, kTopShipLevel, kTopCompleteness);
	ShowShipScores(general->Find("Scores"), best);
	SetText(general, "Image_TopBG/Text", Format(best.GetShipBattleScore(), "n0"));
	SetText(general, "Text_Description", LocalizationText(spec.DescriptionIndex));
	Ship_DetailStatusSetting(panel->Find("Image_Status/Scroll View/Content"), best, best, false);
}

// A ship that is not discovered has neither mark.
void Manager_Collection::ShowReward() const
{
	const Obj reward = Page()->Find("Group_Normal/Image_GeneralInfo/Image_Reward");
	const Ref<CollectionStatus> entry = BookEntry("WarShip", Ship().Index);
	SetText(reward, "Image_Diamond/Text", Format(kDiscoveryDiamonds));
	// The confirm mark stands for a reward still to be had, the cover for one already taken, so
	// they never show together.
	Show(reward, "Image_isConfirm", entry && !entry->isReward);
	Show(reward, "Image_Diamond/Image_Cover", entry && entry->isReward);
}

void Manager_Collection::Collection_DirClick(std::string Dir)
{
	// Any word but "Left" means right. The list does not wrap round: a step past either end does
	// nothing, not even a sound.
	const int place = CurrentInfomationNum + (Dir == "Left" ? -1 : 1);
	if(place < 0 || place >= int(TargetShipList.size()))
		return;
	PlaySound();
	// Must come before the name is read, or the viewer would be given the ship that is being left.
	CurrentInfomationNum = place;
	Viewer().shipName = Ship().ObjectResourceIndex;
	Viewer().ShipChange();
	Collection_ShipInfoRefresh();
}

void Manager_Collection::Collection_DetailStatus()
{
	PlaySound();
	// The general info being visible means that this click opens the details. It is read before
	// either panel is switched.
	const bool isDetailed = Page()->Find("Group_Normal/Image_GeneralInfo")->IsActiveSelf();
	Show(Page(), "Group_Normal/Image_GeneralInfo", !isDetailed);
	Show(Page(), "Group_Normal/Image_Status", isDetailed);
	// True just while the status list can be seen. Collection_WarshipUIEnable follows the same
	// rule when the page is hidden and shown again.
	Viewer().isUIDrag = isDetailed;
}

void Manager_Collection::Collection_RewardClick()
{
	// ClaimDiscovery decides and changes the records. When it refuses, there is no write, no sound
	// and no reported gain.
	if(!ClaimDiscovery(Ship().Index, WriteTime()))
		return;
	QueueWrite(kBookRewardWrite, {{"Type", "WarShip"}, {"Index", Ship().Index}});
	PlaySound("SFX_Acquired");
	ReportGain("Collection_First", {{kDiamonds, kDiscoveryDiamonds}});
	MaterialResultSetting({kDiamonds}, {kDiscoveryDiamonds});
	ShowReward();
	Collection_RedDotRefresh();
}

// The viewer doesn't turn round in a transition, so the page must not either.
void Manager_Collection::Collection_AimMode()
{
	if(Viewer().IsInTransition())
		return;
	PlaySound();
	// The normal panel is visible only outside the aim mode, so its state tells which way to
	// switch. It has to be read before ShowAiming changes it.
	ShowAiming(Page()->Find("Group_Normal")->IsActiveSelf());
	Viewer().AimMode();
}

void Manager_Collection::ShowAiming(bool isAiming) const
{
	SetColor(Page(), "Image_Aim", White.WithAlpha(isAiming ? 1 : 0.25f));
	Show(Page(), "Image_NoUI", !isAiming);
	Show(Page(), "Group_Normal", !isAiming);
}

// The end of a drag that turns the ship is no tap.
void Manager_Collection::Collection_WarshipUIEnable(bool isEnable)
{
	if(Viewer().isMove)
		return;
	PlaySound();
	Page()->SetActive(isEnable);
	// The whole page disappears, so the means to bring it back has to lie outside it, directly
	// under RT_Collection.
	Show(RT_Collection, "NoUI_Skip", !isEnable);
	// With the page hidden this is false even if the status list was open; showing the page again
	// restores it.
	Viewer().isUIDrag = isEnable && Page()->Find("Group_Normal/Image_Status")->IsActiveSelf();
}

Routine Manager_Collection::Collection_WarShipInfomationEnd()
{
	co_await Lobby().UIObjEndPresentation(Page());
	// The player may go back in the aim mode or with the page hidden. Both are undone here, or the
	// next ship's page would open in that state.
	ShowAiming(false);
	Show(RT_Collection, "NoUI_Skip", false);
	Viewer().ModelingEnd();
	// The book returns only once the page has gone and the viewer has ended, so they are not seen
	// on top of each other.
	ShowBook(true);
	// Ships looked at with the arrows were marked as seen without their cells being drawn, so the
	// dots are brought up to date here.
	RedrawList(ShipList());
}
