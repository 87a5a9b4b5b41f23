/*
 * Runs the academy screen with its four tabs: a timed recruit, the list of crews, the training
 * places and retirement. A tap on a tab goes through Academy_TypeClick, which finds the tab's row
 * in kTabs and calls its refresh; changes of crews or training reach the same refresh through
 * Redraw. Recruiting and retiring change the player's records first, then queue the write, then
 * draw the tab again. RetireCrewList is shared by the cells, the foot, the question and the
 * confirm of the retire tab, and each refresh of that tab empties it.
 */
#include "facilities/command/manager_academy.h"

#include "backend/answer_views.h"
#include "backend/manager_ad.h"
#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "engine/ui/listeners.h"
#include "lobby/buildings/storage_purchase.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/crew_popup.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/item_lines.h"
#include "lobby/equipment/training_picker.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "rules/academy.h"
#include "rules/account.h"
#include "rules/countdowns.h"
#include "rules/growth.h"
#include "rules/items.h"
#include "story/first_visit.h"

COMPONENT(Manager_Academy, RT_Academy)
HANDLERS(Manager_Academy, Academy_TypeClick, Academy_Recruit, Academy_CrewLimitPurchase, Academy_TrainingSlotClick,
         Academy_RetireCancel, Academy_Retire, Academy_RetireConfirm)

namespace {

// Places drawn on the tab. How many of them are open follows from the academy's level.
constexpr int kTrainingPlaces = 5;
constexpr int kAdHours = 4;
constexpr const char *kRecruitPopup = "Popup_AcademyRecruitResult", *kRetirePopup = "Popup_AcademyRetireFinalConfirm";

Manager_Academy &Academy() { return *Screen<Manager_Academy>(); }
const AcademyStatus &Table() { return Tables().BuildingStatus.AcademyStatus; }
// The academy's tables are indexed by its level, which the lock text of the training places relies
// on as well.
int AtLevel(const std::vector<int> &byLevel) { return Nearest(byLevel, Player().BuildingData.AcademyData.Level); }

// The name must equal that of the tab's button, as TabOf searches by it. A null tutorial means
// that the tab has none.
struct Tab {
	const char *name, *resources, *tutorial;
	void (Manager_Academy::*refresh)();
};
constexpr Tab kTabs[] = {{"Recruit", "", nullptr, &Manager_Academy::Academy_RecruitRefresh},
                         {"CrewList", "", nullptr, &Manager_Academy::Academy_CrewListRefresh},
                         {"Training", "", "Tutorial_108", &Manager_Academy::Academy_TrainingRefresh},
                         {"Retire", "Book", "Tutorial_109", &Manager_Academy::Academy_RetireRefresh}};

// The found row is dereferenced at once, so a button needs its row in kTabs before it may be
// clicked.
const Tab &TabOf(const Obj &button) { return *std::ranges::find(kTabs, button->GetName(), &Tab::name); }

const FacilityScreen s_Academy("Academy", {.start = [] { Academy().Academy_Start(); },
                                           .end = [] { return Academy().Academy_EndPresentation(); },
                                           .root = [] { return Academy().RT_Academy; }});
// The recruit falls due by the passing of time and not by a change of records, hence WithTime.
const LobbyDots s_Dot([] { Show(Lobby().RT_Lobby, "Group_Center/Academy/Image_RedDot", RecruitSecondsLeft(WriteTime()) <= 0); },
                      LobbyDots::WithTime);

const BackRow s_Recruited(11, "AcademyRecruitResult", {.closes = kRecruitPopup});
const BackRow s_Retiring(14, "AcademyRetireConfirm", {.closes = kRetirePopup});

void Redraw()
{
	// Changes can come while the academy is closed or its screen does not exist. On the retire tab
	// this redraw also drops the crews chosen so far.
	if(Screen<Manager_Academy>() && Academy().RT_Academy->IsActive())
		Academy().ShowTab();
}

const ItemChange s_Order(Changed::CrewBar, "Academy", Redraw);
const ItemChange s_Crews(Changed::Crews, "Academy", Redraw);
const ItemChange s_Training(Changed::Training, "Academy", Redraw);
const TrueRecordsView s_TrueRecords(Redraw);
// Calls the refresh of the recruit tab directly, not ShowTab, so a selection on the retire tab
// survives it.
const RefreshTarget s_Ad(30, "Recruit", [](const std::string &) {
	if(Screen<Manager_Academy>())
		Academy().Academy_RecruitRefresh();
});

// Each with the proficiency that unlocks it, and as strong as the recruit has it now.
void ShowSkills(const Obj &group, O_CrewStatus crew, int proficiency)
{
	// The crew came in by value, so the table's row keeps its own proficiency.
	crew.SetProficiency(float(proficiency));
	// The place of a threshold is also the place of its skill. A crew with fewer skills than
	// thresholds has the lines left over hidden.
	for(int skill = 0; const int needed : kCrewSkillProficiency) {
		const Obj line = group->Find(Numbered(skill));
		line->SetActive(size_t(skill) < crew.SkillName.size());
		SetPicture(line, "Image_Icon", "ui_commander_crew", Nearest(crew.SkillResource, skill));
		SetText(line, "Text_Unlock", Format(needed) + "%");
		// Reaching the threshold is enough: at 50 needed, a crew with 49 still sees the lock and
		// one with 50 does not.
		Show(line, "Image_Lock", proficiency < needed);
		SetText(line, "Text_Name", LocalizationText(Nearest(crew.SkillName, skill)));
		SetText(line, "Text_Description",
		        LocalizationText(Nearest(crew.SkillDescription, skill), Format(Nearest(crew.SkillValue, skill), "0.##"),
		                         Format(Nearest(crew.SkillTermValue, skill))));
		skill++;
	}
}

void ShowTrainee(const Obj &place, const PossessionCrew &crew)
{
	CrewFrameSetting(place->Find("Card"), crew, true);
	// At the top there is nothing left to gain, and 0 stands for that: the experience text stays
	// empty, the percentage is 100, and nothing is divided by zero. Below the top, 30 of 120 shows
	// as 25%.
	const int needed = crew.Proficiency < kTopProficiency ? ExperienceNeeded(crew) : 0;
	SetText(place, "Text_Exp", needed > 0 ? OutOf(crew.Experience, needed) : "");
	SetText(place, "Text_Percent",
	        std::to_string(needed > 0 ? RoundToInt(float(crew.Experience) / float(needed) * 100) : 100) + "%");
}

} // namespace

void Manager_Academy::Academy_Start()
{
	OpenFacility("Academy", RT_Academy);
	// The first tab is drawn before the fade starts, so the screen does not come up empty.
	Academy_TypeClick(RT_Academy->Find("Group_Type/Recruit"));
	StartRoutine(FadeInFacility(RT_Academy));
}

Routine Manager_Academy::Academy_EndPresentation()
{
	// The chosen tab is let go at the end, so that the next start can choose Recruit afresh.
	return FadeOutFacility(RT_Academy, {this, [this] { DropTab(RT_Academy, Academy_Type_Select); }});
}

void Manager_Academy::Academy_TypeClick(Obj Target)
{
	// Without a switch nothing is redrawn, so tapping the open retire tab again keeps its
	// selection.
	if(!SwitchTab(RT_Academy, Academy_Type_Select, Target))
		return;
	const Tab &tab = TabOf(Target);
	ShowTab();
	Lobby().ResourceSetting(tab.resources);
	if(tab.tutorial)
		FirstVisit::Tutorial(tab.tutorial);
}

void Manager_Academy::ShowTab()
{
	// No tab is chosen before the first start, and then there is nothing to draw.
	if(Academy_Type_Select)
		(this->*TabOf(Academy_Type_Select).refresh)();
}

// --- Recruits

void Manager_Academy::Academy_RecruitRefresh()
{
	const Obj group = RT_Academy->Find("Group_Recruit");
	const AcademyData &academy = Player().BuildingData.AcademyData;
	const DateTime now = WriteTime();
	const double left = RecruitSecondsLeft(now);
	SetText(group, "Group_Proficiency/Text_Value", Format(AtLevel(Table().BaseProficiency), "n0") + "%");
	// Seen from RecruitTime itself, the seconds left are the whole wait. It stands behind the time
	// that is really left.
	SetText(group, "Group_Time/Text_Interval", "/ " + DayClock(RecruitSecondsLeft(academy.RecruitTime)));
	SetText(group, "Group_Time/Text_Time", DayClock(left) + " " + LocalizationText("Text_Left"));
	SetText(group, "Group_Empty/Group_Ads/Image_Active/Text", LocalizationText("Text_Minus_Hours", kAdHours));
	ShowFaces(group->Find("Group_Empty"), left <= 0);
	// The ad manager may not exist; the button then simply shows its inactive face.
	const bool hasAd = Manager_Ad::Instance() && Manager_Ad::Instance()->isAdsReady("Recruit");
	// An ad is offered only while there is a wait to shorten and once RecruitAdsTime has passed.
	ShowFaces(group->Find("Group_Empty/Group_Ads"), hasAd && left > 0 && academy.RecruitAdsTime < now);
}

void Manager_Academy::Academy_Recruit()
{
	// One moment serves the check, the new record and the write, so the three cannot disagree
	// about whether the recruit was due.
	const DateTime now = WriteTime();
	if(RecruitSecondsLeft(now) > 0)
		return;
	if(!HasRoomForCrew())
		return ToastNoRoom("Crew");
	// Read before Recruit, which may raise it: the display at the end is given the level held
	// before.
	const int level = Player().PlayerData.Level;
	// The id is made here and sent along with the write, so the back end stores the crew under the
	// same one.
	const Ref<PossessionCrew> crew = Recruit(DrawCrew(), StaticFunction::GenerateGUID("Crew"), now);
	QueueWrite(kRecruitWrite, {{"TargetIndex", crew->Index}, {"TargetInstanceId", crew->InstanceId}, {"Time", now}});
	PlaySound("SFX_Acquired");
	Academy_RecruitResultSetting(*crew);
	Academy_RecruitRefresh();
	Manager_Playfab::Instance()->ShowAccountExperience(level);
}

void Manager_Academy::Academy_RecruitResultSetting(const PossessionCrew &crew)
{
	const Obj popup = Find(kRecruitPopup), window = popup->Find("Image_Popup");
	// The crew's record has only her Index and her progress; names, descriptions and skills come
	// from the table's row.
	const Ref<O_CrewStatus> &row = FindIndex(Tables().CrewStatusList, crew.Index);
	Lobby().OpenPopup("AcademyRecruitResult", popup);
	CrewFrameSetting(window->Find("CrewSlot"), crew, false);
	SetText(window, "Text_Name", LocalizationText(row->NameIndex));
	SetText(window, "Text_Description", LocalizationText(row->DescriptionIndex));
	ShowSkills(window->Find("Group_Skill"), *row, crew.Proficiency);
}

// --- All crews

void Manager_Academy::Academy_CrewListRefresh()
{
	ItemLists &lists = *Screen<ItemLists>();
	const Obj group = RT_Academy->Find("Group_CrewList");
	lists.CrewSort_UISet(group->Find("Bar"));
	// Sorted without a filter, unlike for retirement: this tab lists crews that are equipped or in
	// training too.
	lists.CrewSorting();
	ShowRecords(
	        group->Find("ScrollView"), lists.SortCrewList,
	        [](const Obj &cell, const PossessionCrew &crew) { CrewFrameSetting(cell, crew, true); },
	        [](const Ref<PossessionCrew> &crew) { Screen<CrewPopup>()->Crew_CrewPopupRefresh(crew); });
	ShowStorage(group->Find("Image_LimitPurchase"), "Crew");
}

void Manager_Academy::Academy_CrewLimitPurchase() { OfferStorage("Crew"); }

// --- Training

void Manager_Academy::Academy_TrainingRefresh()
{
	const Obj group = RT_Academy->Find("Group_Training");
	const std::vector<std::string> &trainees = Player().BuildingData.AcademyData.TrainingList;
	const std::vector<int> &byLevel = Table().TrainingSlot;
	const int open = AtLevel(byLevel);
	SetText(group, "Text_Exp",
	        LocalizationText("UI_Menu_Academy_03_EXP", Format(AtLevel(Table().TrainingExperience), "n0")) + " / " +
	                LocalizationText("Text_Battle"));
	SetText(group, "Text_Count", OutOf(int(trainees.size()), open));
	for(int i = 0; i < kTrainingPlaces; i++) {
		const Obj place = group->Find(Numbered(i));
		// The table holds the number of places for each level, so the first level with i + 1
		// places opens place i. With 1, 1, 2, 3 the place i = 1 looks for 2, finds it at index 2
		// and shows "Lv 2". Open places get the text too, but their lock is hidden.
		const auto opens = std::ranges::find(byLevel, i + 1);
		// Trainees take the places in the order of their list. A place beyond the open ones gets
		// no crew, so a place is locked, empty or taken, never two of these.
		const Ref<PossessionCrew> crew =
		        i < open && size_t(i) < trainees.size() ? FindInstance(Player().CrewList, trainees[size_t(i)]) : nullptr;
		SetText(place, "Group_Lock/Text", "Lv " + std::to_string(opens == byLevel.end() ? -1 : opens - byLevel.begin()));
		Show(place, "Group_Lock", i >= open);
		Show(place, "Group_Empty", i < open && !crew);
		Show(place, "Group_Crew", bool(crew));
		if(crew)
			ShowTrainee(place->Find("Group_Crew"), *crew);
	}
}

void Manager_Academy::Academy_TrainingSlotClick(Obj Target)
{
	PlaySound();
	// A locked place gives the sound and nothing else.
	if(NumberOf(Target) < AtLevel(Table().TrainingSlot))
		Screen<TrainingPicker>()->Academy_TrainingListRefresh();
}

// --- Retirement

void Manager_Academy::Academy_RetireRefresh()
{
	ItemLists &lists = *Screen<ItemLists>();
	const Obj group = RT_Academy->Find("Group_Retire");
	// Emptied before the cells are drawn, since each of them looks here for its mark.
	RetireCrewList.clear();
	lists.CrewSort_UISet(group->Find("Bar"));
	lists.CrewSorting({.UnlockCheck = true, .NotEquip = true, .isTraining = true});
	// Kept as a number because the sorted list is shared and may hold something else when the foot
	// is next drawn.
	m_Retirable = int(lists.SortCrewList.size());
	ShowRecords(
	        group->Find("ScrollView"), lists.SortCrewList,
	        [this](const Obj &cell, const PossessionCrew &crew) {
		        CrewFrameSetting(cell, crew, true);
		        Show(cell, "Image_isSelect", std::ranges::count(RetireCrewList, crew.InstanceId) > 0);
	        },
	        [this](const Ref<PossessionCrew> &crew) { Academy_RetireCrewClick(crew->InstanceId); });
	ShowRetirement();
}

void Manager_Academy::ShowRetirement() const
{
	const Obj foot = RT_Academy->Find("Group_Retire/Group_Bottom");
	SetText(foot, "Text_Reward", Format(RetirementReward(RetireCrewList), "n0"));
	SetText(foot, "Text_Count", OutOf(int(RetireCrewList.size()), m_Retirable));
	ShowFaces(foot, !RetireCrewList.empty());
	Show(foot, "Cancel", !RetireCrewList.empty());
}

void Manager_Academy::Academy_RetireCrewClick(const std::string &id)
{
	PlaySound();
	// A click toggles: erase returns how many ids it removed, and 0 means that the crew was not
	// chosen yet.
	if(std::erase(RetireCrewList, id) == 0)
		RetireCrewList.push_back(id);
	// Only the cells and the foot are redrawn. Academy_RetireRefresh would empty the selection
	// that was just changed.
	RedrawList(RT_Academy->Find("Group_Retire/ScrollView"));
	ShowRetirement();
}

void Manager_Academy::Academy_RetireCancel()
{
	PlaySound();
	// The refresh alone cancels, as it starts with an empty selection.
	Academy_RetireRefresh();
}

void Manager_Academy::Academy_Retire()
{
	// This only asks, with the number of crews and their reward; the records stay untouched until
	// the confirm.
	PlaySound();
	const Obj popup = Find(kRetirePopup);
	SetText(popup, "Image_Popup/Text_Title",
	        LocalizationText("UI_Menu_Academy_04_Retire_Description", Format(int(RetireCrewList.size()), "n0")));
	SetText(popup, "Image_Popup/Text_Reward", Format(RetirementReward(RetireCrewList), "n0"));
	Lobby().OpenPopup("AcademyRetireConfirm", popup);
}

void Manager_Academy::Academy_RetireConfirm()
{
	Lobby().BackButton();
	// Reckoned before Retire, because the reward is looked up by the ids of crews who are gone
	// afterwards.
	const int books = RetirementReward(RetireCrewList);
	// The question is already closed here. A refusal queues no write, reports no gain and keeps
	// the selection.
	if(!Retire(RetireCrewList, WriteTime()))
		return;
	QueueWrite(kRetireWrite, {{"RetireList", RetireCrewList}});
	ReportGain("Academy_Retire", {{kBooks, books}});
	Toast("UI_Menu_Academy_04_Retire_Notice");
	// Comes last, since it empties the list of ids that the write above is made from.
	Academy_RetireRefresh();
}
