#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/controls.h"
#include "facilities/command/manager_dictionary.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/crew_popup.h"
#include "lobby/equipment/item_lines.h"
#include "lobby/equipment/item_popup.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/ships/list_view.h"
#include "lobby/ships/ship_stats.h"
#include "rules/collection_book.h"
#include "specs/calculate_ship.h"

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
	const O_ShipSpecStatus &Ship() const { return *TargetShipList.at(size_t(CurrentInfomationNum)); }
	void ShowEquipment();
	void ShowCrews();
	void MarkSeen(const char *type, const std::string &index) const;
	void Collection_RedDotRefresh() const;
	void Collection_WarshipInfomation(int place);
	void Collection_ShipInfoRefresh() const;
	void ShowBook(bool isShown) const;
	void ShowAiming(bool isAiming) const;

	Obj RT_Collection_TypeSelect, RT_Collection_SubTypeSelect;
	Records<O_ShipSpecStatus> TargetShipList; // of the chosen class
	int CurrentInfomationNum = 0;             // the place of the ship in the viewer
};
COMPONENT(Manager_Collection, RT_Collection, Stage)
HANDLERS(Manager_Collection, Collection_TypeClick, Collection_WarshipTypeClick, Collection_DirClick, Collection_DetailStatus,
         Collection_RewardClick, Collection_AimMode, Collection_WarshipUIEnable)

namespace {

using StaticFunction::White;

struct ShipClass {
	const char *tab, *category, *word; // the word stands in her index
};
constexpr ShipClass kClasses[] = {{"BattleShip", "BB", "BattleShip"},
                                  {"Cruiser", "CL", "Cruiser"},
                                  {"Destroyer", "DD", "Destroyer"},
                                  {"Aircraft", "CV", "Carrier"}};
constexpr const char *kEquipment[] = {"MainGun", "SecondaryGun", "Torpedo", "AAGun", "Armor", "Module"};
constexpr int kTopLevel = 100, kTopGrade = 5, kTopPartLevel = 10;

Manager_Collection &Book() { return *Screen<Manager_Collection>(); }
Manager_Dictionary &Viewer() { return *Book().Stage->Get<Manager_Dictionary>(); }

const FacilityScreen s_Book("Collection",
                            {.start = [] { Book().Collection_Start(); },
                             .end = [] { return Book().Collection_EndPresentation(); },
                             .root = []() -> Obj { return Screen<Manager_Collection>() ? Book().RT_Collection : nullptr; }});
const BackRow s_Page(78, "ShipModeling", {.closing = [](BackAction &) { return Book().Collection_WarShipInfomationEnd(); }});

void ShowEntryMarks(const Obj &cell, const char *type, const std::string &index)
{
	const Ref<CollectionStatus> entry = BookEntry(type, index);
	Show(cell, "Image_Cover", !entry);
	SetText(cell, "Image_Cover/Text", LocalizationText("UI_Collection_Undiscovered"));
	Show(cell, "Image_RedDot", entry && IsNews(type, *entry));
}

void ShowCount(const Obj &group, size_t found, size_t all)
{
	SetText(group, "Text_Count",
	        OutOf(int(found), int(all)) + " (" + Format(all ? RoundToInt(float(found) / float(all) * 100) : 0) + "%)");
}

void DrawShipEntry(const Obj &cell, const O_ShipSpecStatus &ship)
{
	if(ship.Category == "CV")
		CarrierFrameSetting(cell, ship.Index);
	else
		ShipFrameSetting(cell, ship.Index);
	for(const char *onlyOfOwned : {"Image_Level/Text_Level", "Text_Completeness"})
		if(const Obj line = cell->TryFind(onlyOfOwned))
			line->SetActive(false);
	ShowEntryMarks(cell, "WarShip", ship.Index);
}

} // namespace

void Manager_Collection::Collection_Start()
{
	OpenFacility("Collection", RT_Collection);
	Lobby().ResourceSetting("");
	Collection_TypeClick(RT_Collection->Find("Group_Type/Warship"));
	Collection_RedDotRefresh();
	StartRoutine(FadeInFacility(RT_Collection));
}

Routine Manager_Collection::Collection_EndPresentation()
{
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
	if(kind == std::end(kClasses))
		return Toast("Text_WIP");
	if(std::exchange(RT_Collection_SubTypeSelect, Target) == Target)
		return;
	const Obj group = RT_Collection->Find("Group_Warship");
	for(const ShipClass &each : kClasses)
		DrawChoice(group->Find("Group_Class")->Find(each.tab), &each == kind);
	TargetShipList.clear();
	std::ranges::copy_if(Tables().ShipSpecStatusList, std::back_inserter(TargetShipList),
	                     [&](const auto &ship) { return ship->Dictionary && ship->Category == kind->category; });
	const auto found = std::ranges::count_if(
	        BookChapter("WarShip"), [&](const auto &entry) { return entry->Index.find(kind->word) != std::string::npos; });
	ShowCount(group, size_t(found), TargetShipList.size());
	for(const char *list : {"ScrollView", "CarrierScrollView"})
		Show(group, list, group->Find(list) == ShipList());
	ShowList(
	        ShipList(), TargetShipList.size(),
	        [ships = TargetShipList](Obj cell, int row) { DrawShipEntry(cell, *ships.at(size_t(row))); },
	        [this](int row) { Collection_WarshipInfomation(row); });
}

void Manager_Collection::ShowEquipment()
{
	const Obj group = RT_Collection->Find("Group_Equipment"), view = group->Find("ScrollView");
	Records<O_PartStatus> parts;
	for(const char *category : kEquipment)
		std::ranges::copy_if(Tables().PartStatusList, std::back_inserter(parts),
		                     [&](const auto &part) { return part->EquipmentType == category; });
	auto draw = [](const Obj &cell, const O_PartStatus &part) {
		PartFrameSetting(cell, part, 0);
		ShowEntryMarks(cell, "Part", part.Index);
	};
	ShowRecords(view, parts, draw, [this, view](const Ref<O_PartStatus> &part) {
		PlaySound();
		MarkSeen("Part", part->Index);
		RedrawList(view);
		Part_SimpleInfomation(part->Index, kTopGrade, kTopPartLevel, kTopGrade);
	});
	ShowCount(group, BookChapter("Part").size(), parts.size());
}

void Manager_Collection::ShowCrews()
{
	const Obj group = RT_Collection->Find("Group_Crew"), view = group->Find("ScrollView");
	auto draw = [](const Obj &cell, const O_CrewStatus &crew) {
		CrewFrameSetting(cell, crew, 0);
		ShowEntryMarks(cell, "Crew", crew.Index);
	};
	ShowRecords(view, Tables().CrewStatusList, draw, [this, view](const Ref<O_CrewStatus> &crew) {
		PlaySound();
		MarkSeen("Crew", crew->Index);
		RedrawList(view);
		const auto sample = std::make_shared<PossessionCrew>();
		sample->Index = crew->Index;
		sample->Proficiency = kTopLevel;
		sample->EquipShipID = "0";
		Screen<CrewPopup>()->Crew_CrewPopupRefresh(sample);
	});
	ShowCount(group, BookChapter("Crew").size(), Tables().CrewStatusList.size());
}

void Manager_Collection::MarkSeen(const char *type, const std::string &index) const
{
	const Ref<CollectionStatus> entry = BookEntry(type, index);
	if(!entry || std::exchange(entry->isOpen, true))
		return;
	QueueWrite(kBookOpenWrite, {{"Type", type}, {"Index", index}});
	Collection_RedDotRefresh();
}

void Manager_Collection::Collection_RedDotRefresh() const
{
	Show(Lobby().RT_Lobby, "Group_Right/Collection/Image_RedDot", HasBookNews());
	Show(RT_Collection, "Group_Type/Warship/Image_RedDot", HasBookNews("WarShip"));
	Show(RT_Collection, "Group_Type/Equipment/Image_RedDot", HasBookNews("Part"));
	Show(RT_Collection, "Group_Type/Crew/Image_RedDot", HasBookNews("Crew"));
	for(const ShipClass &kind : kClasses)
		Show(RT_Collection->Find("Group_Warship/Group_Class")->Find(kind.tab), "Image_RedDot", HasBookNews("WarShip", kind.word));
}

// --- A ship's page

void Manager_Collection::Collection_WarshipInfomation(int place)
{
	PlaySound();
	CurrentInfomationNum = place;
	ShowBook(false);
	Viewer().shipName = Ship().ObjectResourceIndex;
	Viewer().FirstStart();
	Lobby().OpenPopup("ShipModeling", Page());
	Collection_ShipInfoRefresh();
}

void Manager_Collection::ShowBook(bool isShown) const
{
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
	const Ref<CollectionStatus> entry = BookEntry("WarShip", spec.Index);
	const bool isCarrier = spec.Category == "CV";
	MarkSeen("WarShip", spec.Index);
	Show(general, "Image_Reward/Image_isConfirm", entry && !entry->isReward);
	Show(general, "Image_Reward/Image_Claimed", entry && entry->isReward);
	SetColor(panel, "Image_Left", White.WithAlpha(CurrentInfomationNum > 0 ? 1 : 0.6f));
	SetColor(panel, "Image_Right", White.WithAlpha(CurrentInfomationNum + 1 < int(TargetShipList.size()) ? 1 : 0.6f));
	SetText(panel, "Text_Type", LocalizationText("Text_Shiptype_" + spec.Category + "_Full"));
	SetText(panel, "Text_Name", LocalizationText(spec.NameIndex));
	ShowMarks(panel, "Group_Grade", isCarrier ? 0 : spec.Grade);
	SetText(panel, "Text_Tier", isCarrier ? CarrierTier(spec.Grade) : "");

	O_CalculateShip best;
	best.SetShipSpecOrigin(spec.Index, kTopLevel, kTopGrade);
	ShowShipScores(general->Find("Scores"), best);
	SetText(general, "Text_Score/Text_Value", Format(best.GetShipBattleScore(), "n0"));
	SetText(general, "Text_Description", LocalizationText(spec.DescriptionIndex));
	Ship_DetailStatusSetting(panel->Find("Image_Status/Scroll View/Content"), best, best, false);
}

void Manager_Collection::Collection_DirClick(std::string Dir)
{
	const int place = CurrentInfomationNum + (Dir == "Left" ? -1 : 1);
	if(place < 0 || place >= int(TargetShipList.size()))
		return;
	PlaySound();
	CurrentInfomationNum = place;
	Viewer().shipName = Ship().ObjectResourceIndex;
	Viewer().ShipChange();
	Collection_ShipInfoRefresh();
}

void Manager_Collection::Collection_DetailStatus()
{
	PlaySound();
	const bool isDetailed = Page()->Find("Group_Normal/Image_GeneralInfo")->IsActiveSelf();
	Show(Page(), "Group_Normal/Image_GeneralInfo", !isDetailed);
	Show(Page(), "Group_Normal/Image_Status", isDetailed);
	Viewer().isUIDrag = isDetailed;
}

void Manager_Collection::Collection_RewardClick()
{
	if(!ClaimDiscovery(Ship().Index, WriteTime()))
		return;
	QueueWrite(kBookRewardWrite, {{"Type", "WarShip"}, {"Index", Ship().Index}});
	PlaySound("SFX_Acquired");
	ReportGain("Collection_First", {{"Resource_002", kDiscoveryDiamonds}});
	MaterialResultSetting({"Resource_002"}, {kDiscoveryDiamonds});
	Collection_ShipInfoRefresh();
	Collection_RedDotRefresh();
}

// The viewer doesn't turn round in a transition, so the page must not either.
void Manager_Collection::Collection_AimMode()
{
	if(Viewer().IsInTransition())
		return;
	PlaySound();
	ShowAiming(Page()->Find("Group_Normal")->IsActiveSelf());
	Viewer().AimMode();
}

void Manager_Collection::ShowAiming(bool isAiming) const
{
	SetColor(Page(), "Image_Aim/Image_Icon", isAiming ? StaticFunction::Orange : White);
	Show(Page(), "Image_NoUI", !isAiming);
	Show(Page(), "Group_Normal", !isAiming);
}

void Manager_Collection::Collection_WarshipUIEnable(bool isEnable)
{
	if(Viewer().isMove)
		return;
	PlaySound();
	Page()->SetActive(isEnable);
	Show(RT_Collection, "NoUI_Skip", !isEnable);
}

Routine Manager_Collection::Collection_WarShipInfomationEnd()
{
	co_await Lobby().UIObjEndPresentation(Page());
	ShowAiming(false);
	Show(RT_Collection, "NoUI_Skip", false);
	Viewer().ModelingEnd();
	ShowBook(true);
	RedrawList(ShipList());
}
